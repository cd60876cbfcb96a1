/*
 * Turns the quest's current objective into a step of play. DoTask looks up the definition for the
 * current stage and hands it to a function here or to a step shared with others. The functions
 * here keep nothing between calls: they read the colony afresh, return the Wait for a missing
 * building, material or guild first, and go on once it is there. Counts are read before a press,
 * so that the condition given to Try can tell whether it worked. The returned text says what is
 * being waited for, and an empty Wait asks for another look soon.
 */
#include "engine/core/SceneObject.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingKind.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Family.h"
#include "tests/drive/play/Household.h"
#include "tests/drive/play/Steps.h"

#include <algorithm>

// What each task asks for, in the order of the story.
namespace Vantreth
{
namespace
{
VantrethGame& Colony() { return ColonyPlayer::Colony(); }
bool IsPageOpen() { return Colony().Hud->IsAnyPageOpen(); }

// ---- The land and its animals

bool IsHunting(const SettlerAgent* resident)
{
    // Dressing the animal and carrying its meat count too, so the next hunt begins once the food
    // has been put down. A null resident is not hunting.
    return resident &&
           (resident->HasActiveHuntOrder() || resident->IsFieldDressing() || resident->CarriedGameFood() > 0);
}

// Keeps one hunt going at a time and sends the first settler who is fit, awake and empty-handed.
Wait Hunt(ColonyPlayer& me)
{
    if (std::ranges::any_of(Colony().Settlers(), IsHunting)) return "the hunt";
    for (SettlerAgent* hunter : Colony().Settlers())
    {
        WorldTile* approach = nullptr;
        if (!hunter || !hunter->CanAcceptHuntOrder() || hunter->IsSleeping() || hunter->CarriedResourceAmount() > 0)
            continue;
        const Handle<WildlifeAgent> prey = Colony().Wildlife->FindNearestReachableHuntable(hunter, approach);
        // The first fit hunter decides: if nothing is in reach for that one, the others are not
        // asked.
        if (!prey) return "an animal comes near";
        me.Send(*hunter, "hunt", &prey->Object(), [&] { return IsHunting(hunter); });
        me.ClearView();
        return "the hunt";
    }
    return "a hunter is fit";
}

// The price is asked anew on each call, and gathering goes on until HaveStored has nothing left to
// wait for.
Wait SecureLand(ColonyPlayer& me)
{
    int wood = 0, stone = 0;
    Colony().World->GetExpansionCost(wood, stone);
    if (const Wait missing = HaveStored(me, wood, stone)) return missing;
    const int radius = Colony().World->UnlockRadius();
    me.ClearView();
    me.Try("SECURE LAND", [&] { return Colony().World->UnlockRadius() > radius; });
    return {};
}

// Deals with the first hostile animal that is not defeated. Whoever already has a combat target is
// skipped, so each further call sends one more fighter, until nobody fit is left and the fight is
// merely waited for.
Wait DefeatPredator(ColonyPlayer& me)
{
    for (const Handle<WildlifeAgent>& animal : Colony().Wildlife->Animals())
    {
        if (!animal || animal->IsDefeated || !animal->IsHostile()) continue;
        for (SettlerAgent* fighter : Colony().Settlers())
        {
            if (!fighter || !fighter->CanAcceptHuntOrder() || fighter->HasCombatTarget() || fighter->IsSleeping())
                continue;
            me.Send(*fighter, "fight a predator", &animal->Object(), [&] { return fighter->HasCombatTarget(); });
            me.ClearView();
            return "the fight";
        }
        return "the fight";
    }
    // They follow new land.
    if (Colony().Threats->TerritoryTier() == 0) return SecureLand(me);
    return "a predator comes";
}

// ---- The guild

Wait HaveGuild(ColonyPlayer& me)
{
    const BeaconNetworkSystem& guild = *Colony().Beacon;
    if (guild.HasGuild()) return {};
    // Twenty wood and five stone have to be there before the page is opened.
    if (const Wait missing = HaveStored(me, 20, 5)) return missing;
    me.ClearView();
    // The second press depends on the first having opened a page.
    if (me.Try("BEACON\n", IsPageOpen)) me.Try("FOUND GUILD", [&] { return guild.HasGuild(); });
    me.ClearView();
    return {};
}

// Sends one gift per call at most. The Wait is returned whether or not it went through, as the
// next call starts with the same tests.
Wait SendAid(ColonyPlayer& me)
{
    if (const Wait missing = HaveGuild(me)) return missing;
    if (const Wait missing = HaveStored(me, 15, 10)) return missing;
    const BeaconNetworkSystem& guild = *Colony().Beacon;
    const int sent = guild.GuildAidContributions();
    me.ClearView();
    if (me.Try("BEACON\n", IsPageOpen) && me.Try("GUILD AID\n", [] { return Player::Sees("GUILD AID NETWORK"); }))
        me.Try("SEND ", [&] { return guild.GuildAidContributions() > sent; });
    me.ClearView();
    return "new calls for help";
}

Wait JoinRally(ColonyPlayer& me)
{
    if (const Wait missing = HaveGuild(me)) return missing;
    const BeaconNetworkSystem& guild = *Colony().Beacon;
    if (guild.GuildRallyStrikeCooldown() > 0) return "the rally regroups";
    const int strikes = guild.GuildRallyContributions();
    me.ClearView();
    // The button is looked up by the rally's own name in capitals, so it follows whichever rally
    // is on.
    if (me.Try("BEACON\n", IsPageOpen))
        me.Try(ToUpper(guild.GuildRallyName()), [&] { return guild.GuildRallyContributions() > strikes; });
    me.ClearView();
    return {};
}

Wait FinishEndeavour(ColonyPlayer& me)
{
    if (const Wait missing = HaveGuild(me)) return missing;
    const BeaconNetworkSystem& guild = *Colony().Beacon;
    // A complete endeavour is claimed; an unfinished one is worked on according to its name below.
    if (guild.GuildMobilizationComplete())
    {
        const int claimed = guild.GuildMobilizationsClaimed();
        me.ClearView();
        if (me.Try("BEACON\n", IsPageOpen) && me.Try("GUILD AID\n", [] { return Player::Sees("GUILD AID NETWORK"); }))
            me.Try("CLAIM ENDEAVOUR", [&] { return guild.GuildMobilizationsClaimed() > claimed; });
        me.ClearView();
        return "the next endeavour";
    }
    const std::string name = guild.GuildMobilizationName();
    if (name == "Timber Relief") return KeepGathering(me, ResourceKind::Wood);
    if (name == "Stoneward Repairs") return KeepGathering(me, ResourceKind::Stone);
    // A name not listed here ends in SendAid, so the texts compared have to match the guild's
    // names exactly.
    return name == "Frontier Provisioning" ? Hunt(me) : SendAid(me);
}

// ---- Care, homes and meals

Wait HouseEverybody(ColonyPlayer& me)
{
    if (Colony().Residents->UnhousedResidentCount() == 0) return "everybody finds a bed";
    // Two settlers to a Shelter, rounded up: seven settlers give (7 + 1) / 2 = 4.
    return HaveBuilt(me, BuildingKind::Shelter, (static_cast<int>(Colony().Settlers().size()) + 1) / 2);
}

// Building, medicine and patient are sought in this order, so a pack is in stock before somebody
// is picked for treatment.
Wait TreatInClinic(ColonyPlayer& me)
{
    if (const Wait missing = HaveBuilt(me, BuildingKind::Clinic)) return missing;
    if (const Wait missing = HaveCrafted(me, CraftRecipeId::MedicinePack)) return missing;
    const ColonyServicesSystem& services = *Colony().Services;
    SettlerAgent* patient = services.FindMostInjured();
    if (!patient) return "somebody needs care";
    const int treated = services.PatientsTreated();
    if (me.Select(*patient)) me.Try("CLINIC TREATMENT", [&] { return services.PatientsTreated() > treated; });
    me.ClearView();
    return {};
}

Wait PlanRoutine(ColonyPlayer& me)
{
    // The first settler is the one whose routine is planned; there has to be at least one.
    SettlerAgent& resident = *Colony().Settlers().front();
    if (me.OpenJobs(resident) && me.Try("ROUTINE / JOBS", IsPageOpen))
        me.Try("EARLY WORKER", [&] { return resident.RoutineCustomized(); });
    me.ClearView();
    return {};
}

Wait FurnishRoom(ColonyPlayer& me)
{
    for (const BuildingKind kind : {BuildingKind::Bedroll, BuildingKind::DiningTable})
        if (const Wait missing = HaveBuilt(me, kind)) return missing;
    return "the roof is built";
}

Wait WorkAtSites(ColonyPlayer& me)
{
    if (const Wait missing = HaveBuilt(me, BuildingKind::LumberCamp)) return missing;
    return KeepOnDuty(me, SettlerWorkFocus::Wood);
}

// Two GuardTowers are the whole preparation; after that the step just waits.
Wait DefendColony(ColonyPlayer& me)
{
    if (const Wait missing = HaveBuilt(me, BuildingKind::GuardTower, 2)) return missing;
    return "raiders are driven off";
}

Wait WorkAt(ColonyPlayer& me, BuildingKind workplace, SettlerWorkFocus duty)
{
    if (const Wait missing = HaveBuilt(me, workplace)) return missing;
    return KeepOnDuty(me, duty);
}

Wait DoWorkshopProjects(ColonyPlayer& me)
{
    // The goal is one more than the stock: with 3 parts it asks for 4, and once 4 are there for 5.
    // A fixed number could be met by parts made earlier, and no new work would be done.
    const int made = Colony().Production->CraftedCount(CraftRecipeId::TimberParts);
    return HaveCrafted(me, CraftRecipeId::TimberParts, made + 1);
}
}

Wait DoTask(ColonyPlayer& me)
{
    // The stage is the index into Quests(), so the quests have to stand in the order of the
    // stages.
    const QuestDefinition& task = Quests()[static_cast<std::size_t>(Colony().Quests->Stage())];
    switch (task.Objective)
    {
    case QuestObjective::GatherWood: return KeepGathering(me, ResourceKind::Wood);
    case QuestObjective::GatherStone: return KeepGathering(me, ResourceKind::Stone);
    case QuestObjective::FounderBond: return GrowBond(me);
    case QuestObjective::Build: return HaveBuilt(me, task.Building, task.Target);
    // Whoever works needs a break.
    case QuestObjective::HappinessBreak: KeepGathering(me, ResourceKind::Wood); return "a break";
    case QuestObjective::HuntWildlife: return Hunt(me);
    case QuestObjective::Expand: return SecureLand(me);
    case QuestObjective::DefeatHostile: return DefeatPredator(me);
    case QuestObjective::FamilyStage: return RaiseFamily(me);
    case QuestObjective::RefineIron: return HaveCrafted(me, CraftRecipeId::IronIngot, task.Target);
    case QuestObjective::Housing: return HouseEverybody(me);
    case QuestObjective::ClinicCare: return TreatInClinic(me);
    case QuestObjective::PersonalMemories: return GrowBond(me);
    case QuestObjective::GuildAid: return SendAid(me);
    case QuestObjective::GuildRally: return JoinRally(me);
    case QuestObjective::GuildMobilization: return FinishEndeavour(me);
    case QuestObjective::RaiderDefense: return DefendColony(me);
    case QuestObjective::ResidentRoutine: return PlanRoutine(me);
    case QuestObjective::RelationshipRepair: return MendQuarrel(me);
    case QuestObjective::FavoriteMeal: return ServeFavorite(me);
    case QuestObjective::FurnishedRoom: return FurnishRoom(me);
    case QuestObjective::FarmLabor: return WorkAt(me, BuildingKind::Farm, SettlerWorkFocus::Farming);
    case QuestObjective::ChildCare: return CareForChild(me);
    case QuestObjective::WorkshopLabor: return DoWorkshopProjects(me);
    case QuestObjective::ResourceSiteLabor: return WorkAtSites(me);
    case QuestObjective::CookingLabor: return WorkAt(me, BuildingKind::Kitchen, SettlerWorkFocus::Cooking);
    case QuestObjective::WaterLabor: return WorkAt(me, BuildingKind::Well, SettlerWorkFocus::Water);
    // An objective with no case here gives a Wait that is not for chance, so PlayOn fails once its
    // patience has run out.
    default: return "somebody who knows how this is done";
    }
}
}
