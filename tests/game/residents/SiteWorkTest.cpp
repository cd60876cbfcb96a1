/*
 * Sends Ada to work at real buildings and follows what she says she is doing, from the walk to the
 * delivery. Rowan is kept on an expedition unless a test needs a second worker, so that nobody
 * else takes the work. The tests build a site, give Ada the duty for it and play until the
 * expected activity comes or time runs out. The last one leaves the working day aside and asks the
 * searches for a standing place directly, with rocks around the building.
 */
#include "game/appearance/DoingLooks.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/SettlerCombat.h"
#include "tests/game/residents/PeopleAtWork.h"

using namespace Vantreth;

namespace
{
// Every test starts with Ada free to work all day, a stockpile away from the sites, and goods with
// space left for more.
struct SiteWork : PeopleAtWork
{
    SiteWork()
    {
        Rowan.SetOnExpedition(true);
        WorkAllDay(Ada);
        Build(BuildingKind::Stockpile, {34, 34});
        MakeRoom();
    }
    // Some of everything, and a stockpile that is not full.
    void MakeRoom()
    {
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food})
            Game.Inventory->Add(kind, 30 - Game.Inventory->Get(kind), true);
    }
    // The activities on the way, one after the other; the first that does not come.
    std::string Misses(const std::vector<std::string>& activities)
    {
        for (const std::string& activity : activities)
        {
            const auto says = [&] { return Ada.CurrentActivity().find(activity) != std::string::npos; };
            // Names the missing activity along with what Ada does instead, which makes a failed
            // expectation readable.
            if (!Until(says, 40)) return activity + ", but " + Ada.CurrentActivity();
        }
        return "";
    }
};
}

TEST_F(SiteWork, EveryKindOfSiteIsWorkedOnDuty)
{
    struct Case
    {
        BuildingKind Kind;
        SettlerWorkFocus Duty;
        std::vector<std::string> Activities;
    };
    // A trailing space, as in "Cooking ", asks for more text to follow.
    const Case cases[] = {
        {BuildingKind::Well,
         SettlerWorkFocus::Water,
         {"Walking to the Water Well", "Drawing water ", "Carrying 4 water to storage", "Stocked 4 water"}},
        {BuildingKind::LumberCamp,
         SettlerWorkFocus::Wood,
         {"Walking to the Lumber Camp", "Chopping timber at camp ", "Carrying 4 wood", "Stocked 4 wood"}},
        {BuildingKind::Quarry,
         SettlerWorkFocus::Stone,
         {"Walking to the Stone Quarry", "Mining stone at quarry ", "Carrying 4 stone", "Stocked 4 stone"}},
        {BuildingKind::Farm,
         SettlerWorkFocus::Farming,
         {"Walking to plant crops", "Walking to the seed rows", "Planting seed rows", "Waiting for farm work"}},
        {BuildingKind::Kitchen, SettlerWorkFocus::Cooking, {"Walking to cook ", "Cooking ", "Pantry target reached"}},
        {BuildingKind::Workshop,
         SettlerWorkFocus::Industry,
         {"Walking to craft Timber Parts", "Crafting Timber Parts"}},
        {BuildingKind::ResearchTable,
         SettlerWorkFocus::Industry,
         {"Walking to research Hearthkeeping", "Researching Hearthkeeping "}},
    };
    // Research costs insight, and without it the table would have no project to work on.
    Game.Research->AddInsight(100);
    int x = 21;
    for (const Case& site : cases)
    {
        // The sites stand three tiles apart, at x = 24, 27 and so on up to 42 for the seventh.
        PlacedBuilding& building = Build(site.Kind, {x += 3, 27});
        // Each round starts from the same spot, so that the walk to the site can be seen.
        Place(Ada, Middle);
        // The round before has used or delivered goods; too little or too much would stop the next
        // one.
        MakeRoom();
        // Workshop and table need an order first, otherwise Ada would only wait for a project.
        if (site.Kind == BuildingKind::Workshop) Game.Production->TryQueue(0, Message);
        if (site.Kind == BuildingKind::ResearchTable) Game.Research->TryUnlock(0, Message);
        Ada.SetWorkFocus(site.Duty);
        WorkAllDay(Ada);
        EXPECT_EQ(Misses(site.Activities), "");
        // Gives her three seconds to let go of the site before it is torn down. It has to go,
        // because workshop and table share the Industry duty and should not compete.
        Ada.SetWorkFocus(SettlerWorkFocus::None);
        Play(3);
        ASSERT_TRUE(Game.Buildings->Demolish(&building, Message)) << Message;
    }
}

TEST_F(SiteWork, WhoeverWaitsForIndustrySaysForWhat)
{
    // Gives the duty again and plays three seconds, enough for her to look for work and settle on
    // a reason to wait.
    const auto says = [&] {
        Ada.SetWorkFocus(SettlerWorkFocus::Industry);
        Play(3);
        return Ada.CurrentActivity();
    };
    EXPECT_EQ(says(), "Waiting for an Industry project");
    PlacedBuilding& table = Build(BuildingKind::ResearchTable, {27, 27});
    Game.Research->AddInsight(100);
    ASSERT_TRUE(Game.Research->TryUnlock(0, Message)) << Message;

    // Rowan is called back to take the only place at the table. The test waits until the research
    // names him as its worker; before that, Ada could get there first.
    Rowan.SetOnExpedition(false);
    Rowan.SetWorkFocus(SettlerWorkFocus::Industry);
    ASSERT_TRUE(Until([&] { return Game.Research->ActiveWorkerId() == Rowan.SettlerId(); }, 5));
    EXPECT_EQ(says(), "Waiting for the active Research Table worker");
    // Sending him away is followed by giving up his claim, so that the next reason is the blocked
    // way and not a worker.
    Rowan.SetOnExpedition(true);
    Game.Research->ReleaseWork(&Rowan);

    // The table still stands and has a project, but no path leads to it.
    Enclose({27, 27});
    EXPECT_EQ(says(), "Waiting for a way to the Research Table");
    ASSERT_TRUE(Game.Buildings->Demolish(&table, Message)) << Message;
    // The project is still active; now the place to work on it is missing.
    EXPECT_EQ(says(), "Waiting for a Research Table");
}

// Once it stood there with a steaming bowl.
TEST_F(SiteWork, WhoeverWaitsForAPausedKitchenSitsDown)
{
    Build(BuildingKind::Kitchen, {27, 27});
    ASSERT_TRUE(Game.Cooking->TryTogglePaused(Message)) << Message;
    Ada.SetWorkFocus(SettlerWorkFocus::Cooking);
    Play(3);
    EXPECT_EQ(Ada.CurrentActivity(), "Waiting — Kitchen cooking is paused");
    // Compares the whole figure: she rests, and every other act keeps its default, so she holds no
    // tool or bowl.
    EXPECT_EQ(FigureOf(Ada.WhatItDoes()), FigureActs{.Rests = true});
}

TEST_F(SiteWork, WhoeverWaitsForAPausedWellSaysSoUntilItIsResumed)
{
    PlacedBuilding& well = Build(BuildingKind::Well, {27, 27});
    ASSERT_TRUE(Game.Hydration->ToggleWell(&well, Message)) << Message;
    // With every job at priority 0, the water duty is all that is left for her to speak of.
    Ada.Record.JobPriorities.assign(JobPriorityCount, 0);
    Ada.SetWorkFocus(SettlerWorkFocus::Water);
    Play(3);
    EXPECT_EQ(Ada.CurrentActivity(), "Waiting — the Water Well is paused");
    // The same call that paused the well resumes it.
    ASSERT_TRUE(Game.Hydration->ToggleWell(&well, Message)) << Message;
    EXPECT_EQ(Misses({"Drawing water "}), "");
}

TEST_F(SiteWork, NobodyStandsInARockWhereAnotherSideIsFree)
{
    // Each building is put up on this one tile in turn, with the rocks around it.
    constexpr GridPosition place{27, 27};
    WorldTile* side = nullptr;
    PlacedBuilding* stockpile = nullptr;
    DeliveryFailureKind failure{};
    // The searches hand their result over through the shared variable side, some by return value
    // and some by reference, so that one loop can check them all.
    const auto atFront = [&](PlacedBuilding& b) { side = WorkSites::FindApproachFromFront(Game, b, Ada); };
    const struct
    {
        const char* Who;
        BuildingKind Kind;
        std::function<void(PlacedBuilding&)> FindSide;
    } cases[] = {
        {"cook", BuildingKind::Kitchen, atFront},
        {"water carrier", BuildingKind::Well,
         [&](PlacedBuilding& well) { side = WorkSites::FindApproach(Game, well, Ada); }},
        {"carrier", BuildingKind::Stockpile,
         [&](PlacedBuilding&) { Game.Logistics->TryFindDelivery(&Ada, ResourceKind::Wood, stockpile, side, failure); }},
        {"builder", BuildingKind::Kitchen,
         [&](PlacedBuilding& site) { Game.Buildings->TryFindConstructionApproach(&site, &Ada, side); }},
        {"roofer", BuildingKind::Workshop,
         [&](PlacedBuilding&) { World.TryFindRoofApproach(WorldGrid::ToTileId(place), &Ada, side); }},
        {"hunter", BuildingKind::Workshop,
         [&](PlacedBuilding& prey) { TryFindReachableWildlifeTile(Ada, prey.Object().Position(), side); }},
        {"whoever is cold", BuildingKind::Hearth,
         [&](PlacedBuilding& hearth) { Game.Warmth->TryFindWarmTile(hearth.Object().Position(), side); }},
    };
    // The roofer's search needs a planned roof on the tile.
    ASSERT_TRUE(World.TryPlanRoof(*World.GetTile(place)));
    // Of two stockpiles the nearer one is taken.
    Place(Ada, {29, 29});
    for (const auto& row : cases)
    {
        SCOPED_TRACE(row.Who);
        PlacedBuilding& building = Build(row.Kind, place);
        std::vector<ResourceNode*> rocks;
        // Rocks go on every tile from which a building can be worked on.
        for (const GridPosition way : WorldGrid::ResourceWorkOffsets)
            rocks.push_back(&Grow(ResourceKind::Stone, {place.X + way.X, place.Z + way.Z}));
        row.FindSide(building);
        // With no free side a place among the rocks is still found, so that work does not stop
        // altogether.
        EXPECT_TRUE(side) << "rocks on all sides";
        // Clears one side at a time and expects exactly that one to be chosen. A reference is
        // needed because the regrown rock takes the old one's place in the list.
        for (ResourceNode*& rock : rocks)
        {
            // Has to be read before the rock is removed, as the tile is asked through it.
            const GridPosition free = rock->Tile()->Grid();
            World.MarkResourceDepleted(rock);
            row.FindSide(building);
            ASSERT_TRUE(side);
            EXPECT_EQ(side->Grid(), free);
            rock = &Grow(ResourceKind::Stone, free);
        }
        // The next row builds and grows on the same tiles, so they must be clear again.
        for (ResourceNode* rock : rocks) World.MarkResourceDepleted(rock);
        ASSERT_TRUE(Game.Buildings->Demolish(&building, Message)) << Message;
    }
}
