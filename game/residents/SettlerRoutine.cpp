#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/surface/VantrethAtmosphere.h"

#include <algorithm>

// When a resident works, plays and sleeps, which jobs it prefers, and the duty that it keeps to.
namespace Vantreth
{
namespace
{
using enum ResidentScheduleMode;
constexpr int Levels = 4;

struct RoutineTemplate
{
    const char* Name;
    // From midnight on.
    ResidentScheduleMode Blocks[ScheduleSlotCount];
};
constexpr RoutineTemplate Templates[] = {
    {"Balanced", {Sleep, Sleep, Work, Work, Work, Work, Recreation, Sleep}},
    {"Early worker", {Sleep, Work, Work, Work, Work, Recreation, Recreation, Sleep}},
    {"Night worker", {Recreation, Sleep, Sleep, Recreation, Work, Work, Work, Work}},
    {"Flexible", {}},
};

struct Job
{
    const char* Name;
    ResidentPriorityLevel Usual;
};
constexpr Job Jobs[JobPriorityCount] = {
    {"Build", ResidentPriorityLevel::High},      {"Haul / Collect", ResidentPriorityLevel::High},
    {"Farming", ResidentPriorityLevel::Normal},  {"Wood", ResidentPriorityLevel::Normal},
    {"Stone", ResidentPriorityLevel::Normal},    {"Hunting", ResidentPriorityLevel::Low},
    {"Crafting", ResidentPriorityLevel::Normal}, {"Cooking", ResidentPriorityLevel::Normal},
    {"Water", ResidentPriorityLevel::Normal},
};

std::size_t SlotIndex(int slot) { return static_cast<std::size_t>(std::clamp(slot, 0, ScheduleSlotCount - 1)); }
std::size_t JobIndex(ResidentJobKind kind)
{
    return static_cast<std::size_t>(std::clamp(static_cast<int>(kind), 0, JobPriorityCount - 1));
}

void MarkRoutineCustomized(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    VantrethGame& game = *state.Game;
    state.CompletedSleepSlot = state.CompletedRecreationSlot = -1;
    state.NextJobCheck = 0;
    if (!std::exchange(resident.Record.RoutineCustomized, true))
    {
        resident.RecordMemory("A Routine of My Own", "The colony shaped work and rest around individual needs.", 5);
        if (game.Chronicle)
            game.Chronicle->Record("A Daily Rhythm",
                                   resident.DisplayName() + " received an individual routine and work priorities.",
                                   ChronicleCategory::Community, true);
    }
    if (game.Quests) game.Quests->NotifyResidentPlanChanged();
    game.RequestSave();
}
}

// ---- The day

int SettlerAgent::ScheduleSlotForTime(float timeOfDay)
{
    return std::min(FloorToInt(Remainder(timeOfDay, 1) * ScheduleSlotCount), ScheduleSlotCount - 1);
}

int SettlerAgent::CurrentScheduleSlot() const
{
    const VantrethAtmosphere* atmosphere = state->Game ? state->Game->Atmosphere.Get() : nullptr;
    return ScheduleSlotForTime(atmosphere ? atmosphere->TimeOfDay() : 0.25f);
}

ResidentScheduleMode SettlerAgent::GetScheduleBlock(int slot) const
{
    return static_cast<ResidentScheduleMode>(Record.ScheduleBlocks[SlotIndex(slot)]);
}

std::string SettlerAgent::ScheduleSlotLabel(int slot)
{
    const int start = 3 * static_cast<int>(SlotIndex(slot));
    return Fill("{0:00}:00–{1:00}:00", start, (start + 3) % 24);
}

std::string SettlerAgent::ScheduleModeName(ResidentScheduleMode mode)
{
    return mode == Work ? "Work" : mode == Recreation ? "Recreation" : mode == Sleep ? "Sleep" : "Anything";
}

std::string SettlerAgent::CurrentScheduleSummary() const
{
    return ScheduleSlotLabel(CurrentScheduleSlot()) + " · " + ScheduleModeName(CurrentScheduleMode());
}

std::array<int, ScheduleSlotCount> SettlerAgent::ScheduleForTemplate(ResidentRoutineTemplate routine)
{
    std::array<int, ScheduleSlotCount> blocks{};
    std::ranges::transform(RowOf(Templates, routine).Blocks, blocks.begin(),
                           [](ResidentScheduleMode mode) { return static_cast<int>(mode); });
    return blocks;
}

// ---- Jobs

std::string SettlerAgent::JobName(ResidentJobKind kind)
{
    const int index = static_cast<int>(kind);
    return index >= 0 && index < JobPriorityCount ? Jobs[index].Name : "Work";
}

std::string SettlerAgent::PriorityName(int priority)
{
    return priority == 1 ? "Low" : priority == 2 ? "Normal" : priority == 3 ? "High" : "Off";
}

std::array<int, JobPriorityCount> SettlerAgent::DefaultPriorities()
{
    std::array<int, JobPriorityCount> priorities{};
    std::ranges::transform(Jobs, priorities.begin(), [](const Job& job) { return static_cast<int>(job.Usual); });
    return priorities;
}

int SettlerAgent::GetJobPriority(ResidentJobKind kind) const { return Record.JobPriorities[JobIndex(kind)]; }

// ---- What the player plans

void SettlerAgent::CycleScheduleBlock(int slot)
{
    int& block = Record.ScheduleBlocks[SlotIndex(slot)];
    block = (block + 1) % Levels;
    MarkRoutineCustomized(*this);
}

void SettlerAgent::CycleJobPriority(ResidentJobKind kind)
{
    int& priority = Record.JobPriorities[JobIndex(kind)];
    priority = (priority + 1) % Levels;
    MarkRoutineCustomized(*this);
}

void SettlerAgent::ApplyRoutineTemplate(ResidentRoutineTemplate routine)
{
    const auto blocks = ScheduleForTemplate(routine);
    Record.ScheduleBlocks.assign(blocks.begin(), blocks.end());
    MarkRoutineCustomized(*this);
    // Whoever is away or held captive stays where it is.
    if (IsOnExpedition()) return;
    state->Does(Doing::Other, std::string(RowOf(Templates, routine).Name) + " routine set");
}

// ---- The duty

void SettlerAgent::SetWorkFocus(SettlerWorkFocus focus)
{
    SettlerState& own = *state;
    SettlerWorkplace(*this).ReleaseWorkplaces();
    SettlerGathering(*this).LeaveGatherJob();
    if (own.Game->JobBoard) own.Game->JobBoard->EndDuty(*this);

    own.Order = {};
    own.LeftTree = nullptr;
    Record.WorkFocus = focus;
    own.MustGetWell = own.IsSentToBed = own.IsRallied = false;
    own.EndBreak();
    own.NextJobCheck = 0;
    SettlerBody(*this).PutBreakOff();
    own.Way.End();
    own.Game->RequestSave();
    if (IsOnExpedition()) return;
    if (focus == SettlerWorkFocus::None) own.Does({});
    else if (!CarriesLoad(*this)) own.Does(OnDuty(focus), Fill("Starting {0} duty", DutyName(focus)));
}
}
