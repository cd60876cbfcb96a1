#pragma once

#include "game/buildings/BuildingKind.h"
#include "game/society/FamilyLifeStage.h"

#include <span>

// The tasks of the colony's story, in the order in which they are taken: a task's place in the table is its stage.
namespace Vantreth
{
// The counter that a task measures.
enum class QuestObjective : int
{
    GatherWood = 0,
    GatherStone = 1,
    FounderBond = 2,
    Build = 3,
    HappinessBreak = 4,
    HuntWildlife = 5,
    MarkTown = 6,
    MarkRoof = 7,
    Expand = 8,
    DefeatHostile = 9,
    FamilyStage = 10,
    RefineIron = 11,
    Housing = 12,
    ClinicCare = 13,
    PersonalMemories = 14,
    GuildAid = 15,
    GuildRally = 16,
    GuildMobilization = 17,
    RaiderDefense = 18,
    ResidentRoutine = 19,
    RelationshipRepair = 20,
    FavoriteMeal = 21,
    FurnishedRoom = 22,
    FarmLabor = 23,
    ChildCare = 24,
    WorkshopLabor = 25,
    ResourceSiteLabor = 26,
    CookingLabor = 27,
    WaterLabor = 28
};

struct QuestReward
{
    int Wood = 0;
    int Stone = 0;
    int Food = 0;
    int Water = 0;
    int Embers = 0;
};

struct QuestDefinition
{
    const char* Title;
    const char* Description;
    // As the player reads it.
    const char* Reward;
    QuestObjective Objective;
    int Target;
    QuestReward Granted;
    BuildingKind Building = BuildingKind::Shelter;
    FamilyLifeStage FamilyStage = FamilyLifeStage::Bonding;
};

std::span<const QuestDefinition> Quests();
}
