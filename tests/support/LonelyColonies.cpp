#include "tests/support/LonelyColonies.h"

#include "engine/core/Time.h"
#include "game/residents/ResidentRoutine.h"
#include "tests/support/FullColony.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace Vantreth
{
namespace
{
using Ground = LonelyColony::Ground;
using Duty = SettlerWorkFocus;
using enum ResourceKind;

constexpr const char* YoungTown = "PSOFHK";

void GiveDuty(LonelyColony& colony, Duty duty)
{
    colony.ForEach([&](SettlerSaveData& resident, int) { resident.WorkFocus = duty; });
}

void FillHands(LonelyColony& colony, ResourceKind kind)
{
    colony.ForEach([&](SettlerSaveData& resident, int) {
        resident.CarriedResourceKind = kind;
        resident.CarriedResourceAmount = 4;
    });
}

void Feed(LonelyColony& colony)
{
    colony.Store(Food, 0.25f);
    colony.Store(Water, 0.25f);
}

void Starve(LonelyColony& colony)
{
    colony.Record.Food = colony.Record.Water = 0;
    colony.ForEach([](SettlerSaveData& resident, int) { resident.Hunger = resident.Thirst = 20; });
}

void FillStores(LonelyColony& colony)
{
    Feed(colony);
    colony.Store(Wood, 0.25f);
    colony.Store(Stone, 0.25f);
}

constexpr LonelyColonyRow Rows[] = {
    // ---- Towns of all kinds
    {"Two", 4,
     [](LonelyColony& colony) {
         colony.Raise(YoungTown);
         Feed(colony);
     }},
    // What is paid for is begun soon, whatever else there is to do.
    {"PlansAtNoon", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOF");
         Feed(colony);
         colony.PlannedAtNoon = "SGK";
     }},
    {"PlansBesideMarkedTrees", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Wood, 2);
         colony.Raise("PSOF");
         Feed(colony);
         colony.Marked = 12;
         colony.PlannedAtNoon = "GW";
     }},
    {"Thirty", 1, [](LonelyColony& colony) { colony.Record = FullColony(12345, Time::Utc()); }},
    {"ThirtyInARaid", 1, [](LonelyColony& colony) { colony.Record = FullColonyInRaid(12345, Time::Utc()); }},
    {"ThirtyOnASlowDevice", 1,
     [](LonelyColony& colony) {
         colony.Record = FullColonyInRaid(12345, Time::Utc());
         colony.Speed = 2;
     }},
    {"AtTheShore", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Shore, 4);
         colony.Raise("PSSOFHK");
         Feed(colony);
     }},
    {"AfterDaysOfAbsence", 1,
     [](LonelyColony& colony) {
         colony.Raise(YoungTown);
         Feed(colony);
         colony.Record.LastSaveUnix -= 4 * 86'400;
     }},
    {"AllRoutines", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Meadow, 8);
         colony.Raise("PSSSSOFFHK");
         Feed(colony);
         colony.ForEach([](SettlerSaveData& resident, int number) {
             resident.RoutineCustomized = true;
             for (int slot = 0; slot < ScheduleSlotCount; ++slot)
                 resident.ScheduleBlocks.push_back((number + slot / 2) % 4);
         });
     }},

    // ---- Work
    {"FullHands", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOFHKp");
         FillStores(colony);
         FillHands(colony, Wood);
     }},
    {"FullStores", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOFHKp");
         FillStores(colony);
         GiveDuty(colony, Duty::Wood);
     }},
    {"InPlenty", 1,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Meadow, 10);
         colony.Raise("PSSSSSOFH");
         colony.Record.Wood = colony.Record.Stone = 2100;
         colony.Record.Food = colony.Record.Water = 500;
         colony.Record.PendingWoodRegrowth = 100;
     }},
    {"DutiesWithoutWork", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Meadow, 7);
         colony.Raise("PSSSSHfo");
         Feed(colony);
         colony.Marked = 4;
         colony.ForEach([](SettlerSaveData& resident, int number) { resident.WorkFocus = Duty(number); });
     }},
    {"AmongTrees", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Wood, 3, 1);
         colony.Raise("PSSOH");
         Feed(colony);
         GiveDuty(colony, Duty::Wood);
     }},
    {"AmongRocks", 2,
     [](LonelyColony& colony) {
         colony = LonelyColony(Ground::Rocks, 3, 14);
         colony.Raise("PSSOH");
         Feed(colony);
         GiveDuty(colony, Duty::Stone);
     }},
    {"FlexibleDays", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOFFHK");
         Feed(colony);
         colony.ForEach([](SettlerSaveData& resident, int) { resident.ScheduleBlocks.assign(ScheduleSlotCount, 0); });
     }},
    {"CooksWithoutFood", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOHK");
         colony.Store(Water, 0.25f);
         colony.Record.Food = 3;
         GiveDuty(colony, Duty::Cooking);
     }},
    {"WalledOffWorkplaces", 2,
     [](LonelyColony& colony) {
         colony.Raise("KPSOHK");
         Feed(colony);
         colony.WallIn(BuildingKind::Kitchen);
         GiveDuty(colony, Duty::Cooking);
     }},
    {"WalledOffHome", 2,
     [](LonelyColony& colony) {
         colony.Raise("SPSOFHK");
         Feed(colony);
         colony.WallIn(BuildingKind::Shelter);
     }},

    // ---- Food, water and health
    {"ThirstyBesideFullStores", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOF");
         colony.Store(IronOre, 1);
         FillHands(colony, Wood);
         Starve(colony);
     }},
    {"ThirstyWithoutAStockpile", 2,
     [](LonelyColony& colony) {
         colony.Raise("SOF");
         FillHands(colony, Wood);
         Starve(colony);
     }},
    {"ThirstyBesideWalledOffStores", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOF");
         FillHands(colony, Stone);
         Starve(colony);
         colony.WallIn(BuildingKind::Stockpile);
     }},
    {"ThirstyWoodcutters", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOF");
         Starve(colony);
         GiveDuty(colony, Duty::Wood);
     }},
    {"WeakFromThirst", 2,
     [](LonelyColony& colony) {
         colony.Raise("POF");
         Starve(colony);
         colony.ForEach([](SettlerSaveData& resident, int) {
             resident.Health = 15;
             resident.Thirst = resident.Hunger = 1;
         });
     }},
    {"SeverelyIll", 4,
     [](LonelyColony& colony) {
         colony.Raise(YoungTown);
         Feed(colony);
         colony.Record.Season = SeasonKind::Winter;
         colony.ForEach([](SettlerSaveData& resident, int) {
             resident.Warmth = 20;
             resident.Illness = IllnessKind::Fever;
             resident.IllnessSeverity = 85;
             resident.IllnessStartedUnix = 1;
         });
     }},
    {"Homeless", 2,
     [](LonelyColony& colony) {
         colony.Raise("POFs");
         Feed(colony);
         GiveDuty(colony, Duty::Wood);
         colony.ForEach([](SettlerSaveData& resident, int) { resident.Energy = 12; });
     }},
    {"TheLastFood", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSO");
         Starve(colony);
         colony.Record.ColonyRations = RationPolicy::Generous;
         colony.Record.Food = 1;
         colony.Record.Water = 30;
         colony.ForEach([](SettlerSaveData& resident, int) { resident.Hunger = 10; });
     }},
    {"FallowFields", 2,
     [](LonelyColony& colony) {
         colony.Raise("PSOFFH");
         Feed(colony);
         for (const auto& building : colony.Record.Buildings) building->FarmStage = FarmPlotStage::Fallow;
     }},
};
}

std::span<const LonelyColonyRow> LonelyColonies() { return Rows; }

std::optional<LonelyColony> FindLonelyColony(const std::string& name)
{
    std::string text;
    if (const int number = std::atoi(name.c_str()); number > 0) return DrawLonelyColony(number, text);
    const auto row = std::ranges::find(Rows, name, &LonelyColonyRow::Name);
    if (row == std::end(Rows)) return {};
    LonelyColony colony;
    row->Make(colony);
    return colony;
}
}
