#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/world/GroundDistance.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/StillAnimals.h"

#include <array>

using namespace Vantreth;

namespace
{
struct WorkAndHauling : PeopleAtWork
{
    WorkAndHauling()
    {
        // One at a time.
        Rowan.SetOnExpedition(true);
        WorkAllDay(Ada);
        Ada.Record.JobPriorities.assign(JobPriorityCount, 0);
    }
    void Carry(ResourceKind kind, int amount)
    {
        Ada.Record.CarriedResourceKind = kind;
        Ada.Record.CarriedResourceAmount = amount;
    }
    bool Says(const std::string& activity, double seconds)
    {
        return Until([&] { return Ada.CurrentActivity().find(activity) != std::string::npos; }, seconds);
    }
};
}

TEST_F(WorkAndHauling, AWoodcutterCutsCarriesAndComesBackUntilTheTreeIsGone)
{
    const PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {33, 30});
    const int before = stockpile.Data->StoredWood;
    Handle<ResourceNode> tree = &Grow(ResourceKind::Wood, {28, 30}, 3);
    ASSERT_TRUE(Ada.TryAssignContinuousResource(tree, Message));
    EXPECT_EQ(Message, "Ada will keep gathering wood until given another order. Food, sleep, warmth, and happiness "
                       "breaks still come first.");
    for (const char* activity : {"Walking to tree", "Travelling", "Chopping wood", "Carrying 1 wood to storage",
                                 "Stocked 1 wood", "Returning to tree", "Chopping wood"})
        EXPECT_TRUE(Says(activity, 12)) << activity << " but " << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return !tree; }, 60)) << Ada.CurrentActivity();
    EXPECT_TRUE(Says("Waiting for wood", 12)) << Ada.CurrentActivity();
    EXPECT_EQ(stockpile.Data->StoredWood, before + 3);
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
}

// Its tree stays marked meanwhile, and a duty takes only unmarked ones.
TEST_F(WorkAndHauling, AfterATalkAWoodcutterGoesBackToItsOwnTree)
{
    Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& tree = Grow(ResourceKind::Wood, {28, 30}, 50);
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message));
    ASSERT_TRUE(Says("Chopping wood", 12));
    for (int i = 0; i < 3; ++i)
    {
        Ada.BeginSocial({Doing::Talking, "Talking"}, World.GetStandingPosition({40, 40}), 2, 0);
        Play(1);
        EXPECT_TRUE(Says("Chopping wood", 30)) << Ada.CurrentActivity();
        EXPECT_EQ(Game.JobBoard->Jobs().size(), 1u);
    }
    // A new duty forgets it.
    Ada.BeginSocial({Doing::Talking, "Talking"}, World.GetStandingPosition({40, 40}), 2, 0);
    Ada.SetWorkFocus(SettlerWorkFocus::Stone);
    EXPECT_FALSE(tree.IsQueued());
}

TEST_F(WorkAndHauling, ATreeWithoutAWayDoesNotKeepAnybodyFromTheOthers)
{
    Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& deepInTheForest = Grow(ResourceKind::Wood, {27, 27});
    Enclose({27, 27});
    ResourceNode& free = Grow(ResourceKind::Wood, {22, 30});
    for (ResourceNode* tree : {&deepInTheForest, &free}) ASSERT_TRUE(Game.JobBoard->Queue(tree, Message)) << Message;
    EXPECT_TRUE(Until([&] { return free.Remaining() < 3; }, 20)) << Ada.CurrentActivity();

    // On duty it is the same.
    ResourceNode& another = Grow(ResourceKind::Wood, {22, 34});
    Ada.Record.CarriedResourceAmount = 0;
    EXPECT_FALSE(Ada.TryAssignContinuousResource(&deepInTheForest, Message));
    EXPECT_EQ(Message, "Ada cannot reach that resource. Ada is now on wood duty and looks for the next tree.");
    free.Harvest(3);
    EXPECT_TRUE(Until([&] { return another.Remaining() < 3; }, 30)) << Ada.CurrentActivity();
}

TEST_F(WorkAndHauling, AcrossTheCornerOfATileATreeIsStillWithinReach)
{
    Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& tree = Grow(ResourceKind::Wood, {29, 29});
    Enclose({29, 29}, {Middle});
    Ada.Object().SetPosition(World.GetStandingPosition(Middle) + Vector3(0.4f, 0, 0.4f));
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message));
    EXPECT_TRUE(Says("Chopping wood", 5)) << Ada.CurrentActivity();
    // She looks at what is drawn.
    const Vector3 way = tree.DrawnPosition() - Ada.Object().Position();
    EXPECT_GT(glm::dot(glm::normalize(Vector3(way.x, 0, way.z)), Ada.Object().Forward()), 0.996f);
}

TEST_F(WorkAndHauling, WhatFindsNoRoomStaysInHandUntilThereIsSome)
{
    PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {33, 30});
    const auto leaveRoom = [&](int room) {
        BuildingSaveData& record = *stockpile.Data;
        record.StoredWood += Game.Logistics->RemainingCapacity(record) - room;
    };
    leaveRoom(1);
    Carry(ResourceKind::Wood, 4);
    EXPECT_TRUE(Says("Holding 3/4 wood - storage is full", 10)) << Ada.CurrentActivity();
    Play(3);
    EXPECT_EQ(Ada.CarriedResourceAmount(), 3);
    EXPECT_EQ(Ada.PresentedActivity(), "Storage is full - tap STORAGE");
    EXPECT_FALSE(Ada.TryHunt(&PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({34, 34})), Message));
    EXPECT_EQ(Message, "Ada holds 3 wood, and storage is full. Tap STORAGE to make room.");

    // Food goes first.
    Ada.Record.CarriedGameFood = 6;
    EXPECT_TRUE(Says("Holding 6 food - storage is full", 1)) << Ada.CurrentActivity();
    EXPECT_TRUE(Ada.HasBlockedResourceDelivery());
    EXPECT_EQ(Ada.ResourceDeliveryFailureText(), "Storage is full");
    EXPECT_EQ(Ada.PresentedActivity(), "Storage is full - tap STORAGE");
    leaveRoom(9);
    EXPECT_TRUE(Says("Stocked 6 fresh food", 10)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.LatestMemorySummary(), "A Successful Hunt - Ada returned 6 food from wild game.");
    EXPECT_TRUE(Says("Stocked 3 wood", 10)) << Ada.CurrentActivity();
}

TEST_F(WorkAndHauling, FoodIsToldWithWhatItComesFrom)
{
    Build(BuildingKind::Stockpile, {33, 30});
    const struct
    {
        const char* Name;
        bool IsCrop;
        const char* Under;
        const char* Memory;
    } foods[] = {{"Boar", false, "Returning 6 food from the boar", "Ada returned 6 food from the boar."},
                 {"", false, "Returning 6 food from wild game", "Ada returned 6 food from wild game."},
                 {"Turnips", true, "Returning 6 food from turnips", "Ada delivered 6 food from the turnips harvest."}};
    for (const auto& food : foods)
    {
        Place(Ada, Middle);
        Ada.Record.CarriedGameFood = 6;
        Ada.Record.CarriedGameName = food.Name;
        Ada.Record.CarriedFoodIsCrop = food.IsCrop;
        EXPECT_TRUE(Says(food.Under, 2)) << Ada.CurrentActivity();
        EXPECT_TRUE(Until([&] { return Ada.CarriedGameFood() == 0; }, 10)) << Ada.CurrentActivity();
        EXPECT_EQ(Ada.Memories().back().Detail, food.Memory);
    }
}

TEST_F(WorkAndHauling, WhoeverBringsTheOnlyWaterDrinksFirst)
{
    Build(BuildingKind::Stockpile, {36, 30});
    Game.Inventory->SpendUpTo(ResourceKind::Water, 1000000);
    Rowan.SetOnExpedition(false);
    Ada.Record.Thirst = Rowan.Record.Thirst = 20;
    Carry(ResourceKind::Water, 1);
    ASSERT_TRUE(Until([&] { return Ada.CarriedResourceAmount() == 0; }, 20)) << Ada.CurrentActivity();
    Play(1);
    EXPECT_GT(Ada.Thirst(), 50);
    EXPECT_LT(Rowan.Thirst(), 50);
}

TEST_F(WorkAndHauling, WhoeverFetchesWaterForItselfLosesNothingFromItsHands)
{
    Build(BuildingKind::Well, {33, 30});
    Game.Inventory->SpendUpTo(ResourceKind::Water, 1000000);
    const int wood = Game.Inventory->Get(ResourceKind::Wood);
    Ada.Record.Thirst = 20;
    Carry(ResourceKind::Wood, 4);
    EXPECT_TRUE(Until([&] { return Ada.Thirst() > 50; }, 60)) << Ada.CurrentActivity();
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood) + Ada.CarriedResourceAmount(), wood + 4);
}

// A load is never dropped, and hinders only what would put more into the hands.
TEST_F(WorkAndHauling, ALoadThatNobodyTakesGoesAlongToOtherWork)
{
    Carry(ResourceKind::Stone, 4);
    EXPECT_TRUE(Says("Holding 4/4 stone - Build a Stockpile first", 1)) << Ada.CurrentActivity();
    EXPECT_FALSE(Ada.TryAssignContinuousResource(&Grow(ResourceKind::Stone, {27, 27}), Message));
    EXPECT_TRUE(Ada.TryMoveByPlayer(World.GetTile({32, 30}), Message)) << Message;
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {26, 30});
    ASSERT_TRUE(Ada.TryAssignConstruction(&shelter, Message)) << Message;
    EXPECT_TRUE(Says("Building Shelter", 20)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.PresentedActivity(), "Building Shelter");
    EXPECT_TRUE(Until([&] { return shelter.IsComplete(); }, 60)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.CarriedResourceAmount(), 4);

    // By herself, although she is to build nothing, and although another plan lies nearer.
    const PlacedBuilding& field = Plan(BuildingKind::Farm, {27, 32});
    const PlacedBuilding& stockpile = Plan(BuildingKind::Stockpile, {33, 30});
    EXPECT_TRUE(Until([&] { return stockpile.IsComplete(); }, 60)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.CarriedResourceAmount() == 0; }, 10)) << Ada.CurrentActivity();
    EXPECT_EQ(field.Data->DeliveryWork, 0);
}

TEST_F(WorkAndHauling, ForOneFreePlaceOnlyOneSetsOut)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    Grow(ResourceKind::Wood, {20, 30}, 50);
    Grow(ResourceKind::Wood, {20, 33}, 50);
    stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile) - 1;
    Rowan.SetOnExpedition(false);
    WorkAllDay(Rowan);
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    Rowan.SetWorkFocus(SettlerWorkFocus::Wood);
    Play(3);
    EXPECT_EQ(SettlerState::Of(Ada).CurrentJob == nullptr, SettlerState::Of(Rowan).CurrentJob != nullptr);
    EXPECT_EQ((SettlerState::Of(Ada).CurrentJob ? Rowan : Ada).CurrentActivity(), "Storage is full - tap STORAGE");
    stockpile.StoredStone -= 1;
    Play(3);
    EXPECT_TRUE(SettlerState::Of(Ada).CurrentJob && SettlerState::Of(Rowan).CurrentJob);
}

TEST_F(WorkAndHauling, NoLoadKeepsAnybodyFromKitchenOrWorkshop)
{
    Ada.Record.JobPriorities.assign(JobPriorityCount, static_cast<int>(ResidentPriorityLevel::Normal));
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food})
        Game.Inventory->Add(kind, 30, true);
    const struct
    {
        BuildingKind Place;
        SettlerWorkFocus Duty;
        const char* Work;
    } cases[] = {{BuildingKind::Kitchen, SettlerWorkFocus::Cooking, "Cooking "},
                 {BuildingKind::Workshop, SettlerWorkFocus::Industry, "Crafting "}};
    for (const auto& [place, duty, work] : cases)
    {
        PlacedBuilding& building = Build(place, {27, 27});
        Game.Production->TryQueue(0, Message);
        stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile);
        Carry(ResourceKind::Wood, 4);
        for (const SettlerWorkFocus focus : {SettlerWorkFocus::None, duty})
        {
            Ada.SetWorkFocus(focus);
            EXPECT_TRUE(Says(work, 20)) << Ada.CurrentActivity();
        }
        ASSERT_TRUE(Game.Buildings->Demolish(&building, Message)) << Message;
    }
}

// Otherwise people would run for each single free place.
TEST_F(WorkAndHauling, WhoeverBuildsWithALoadFinishesThatBeforeItDelivers)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {26, 30});
    stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile);
    Carry(ResourceKind::Stone, 4);
    EXPECT_TRUE(Says("Holding 4/4 stone - storage is full", 1)) << Ada.CurrentActivity();
    ASSERT_TRUE(Ada.TryAssignConstruction(&shelter, Message)) << Message;
    ASSERT_TRUE(Says("Building Shelter", 20)) << Ada.CurrentActivity();
    stockpile.StoredStone -= 4;
    EXPECT_TRUE(Until([&] { return Ada.CarriedResourceAmount() < 4; }, 60)) << Ada.CurrentActivity();
    EXPECT_TRUE(shelter.IsComplete());
}

TEST_F(WorkAndHauling, WhoeverHasFoundTheStoresFullWaitsForSomeRoom)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile);
    Carry(ResourceKind::Stone, 4);
    EXPECT_TRUE(Says("Holding 4/4 stone - storage is full", 1)) << Ada.CurrentActivity();
    --stockpile.StoredStone;
    EXPECT_FALSE(Until([&] { return Ada.CarriedResourceAmount() < 4; }, 20)) << "for a single free place";
    stockpile.StoredStone -= 3;
    EXPECT_TRUE(Until([&] { return Ada.CarriedResourceAmount() == 0; }, 20)) << Ada.CurrentActivity();
}

// Or a whole town would run for the few places that a meal leaves.
TEST_F(WorkAndHauling, OnlyAsManySetOutAsThereIsRoomForWhatOthersBring)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile);
    Rowan.SetOnExpedition(false);
    for (SettlerAgent* carrier : {&Ada, &Rowan})
    {
        carrier->Record.CarriedResourceKind = ResourceKind::Stone;
        carrier->Record.CarriedResourceAmount = 4;
    }
    Play(1);
    stockpile.StoredStone -= 4;
    Play(0.5);
    EXPECT_NE(Ada.IsTraversingPath(), Rowan.IsTraversingPath());
    stockpile.StoredStone -= 4;
    EXPECT_TRUE(Until([&] { return Ada.CarriedResourceAmount() + Rowan.CarriedResourceAmount() == 0; }, 20));
}

TEST_F(WorkAndHauling, WhatGoesToAnotherStockpileTakesNoRoomFromAnybody)
{
    BuildingSaveData& wood = *Build(BuildingKind::Stockpile, {33, 26}).Data;
    BuildingSaveData& stone = *Build(BuildingKind::Stockpile, {40, 34}).Data;
    wood.StockpileFilterMask = 1 << static_cast<int>(ResourceKind::Wood);
    stone.StockpileFilterMask = 1 << static_cast<int>(ResourceKind::Stone);
    wood.StoredWood += Game.Logistics->RemainingCapacity(wood);
    stone.StoredStone += Game.Logistics->RemainingCapacity(stone);
    Carry(ResourceKind::Wood, 4);
    Rowan.SetOnExpedition(false);
    Rowan.Record.CarriedResourceKind = ResourceKind::Stone;
    Rowan.Record.CarriedResourceAmount = 4;
    Play(1);
    wood.StoredWood -= 4;
    stone.StoredStone -= 4;
    Play(0.2);
    EXPECT_TRUE(Ada.IsTraversingPath()) << Ada.CurrentActivity();
    EXPECT_TRUE(Rowan.IsTraversingPath()) << Rowan.CurrentActivity();
}

// In a successful colony everybody waits for room, and would stand beside his bed like a post.
TEST_F(WorkAndHauling, WhoeverWaitsForRoomDoesSoInCompanyUntilThereIsSome)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 30}).Data;
    const GridPosition home{37, 36}, fire{24, 30};
    Build(BuildingKind::Shelter, home);
    // In a grown town every place has a building at a corner.
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        Build(BuildingKind::GuardTower, {home.X + 3 * offset.X, home.Z + 3 * offset.Z});
    Build(BuildingKind::WoodenGate, {home.X, home.Z - 2});
    Grow(ResourceKind::Wood, {30, 40}, 50);
    Rowan.SetOnExpedition(false);
    Rowan.SetWorkFocus(SettlerWorkFocus::Wood);
    const auto fill = [&] { stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile); };
    fill();
    Carry(ResourceKind::Stone, 4);
    const std::array people{&Ada, &Rowan};
    for (SettlerAgent* resident : people)
    {
        WorkAllDay(*resident);
        SettlerState::Of(*resident).NextSocialTime = 1e9;
    }
    const auto isFree = [&](int x, int z) {
        return !World.Map().Has({x, z}, TileMap::ClosedToWorkers) && !Game.Buildings->HasGateAt({x, z});
    };
    const auto expectOpenSeats = [&] {
        for (const SettlerAgent* resident : people)
        {
            const auto [x, z] = TileOf(*resident);
            EXPECT_TRUE(isFree(x, z) && isFree(x - 1, z) && isFree(x + 1, z) && isFree(x, z - 1) && isFree(x, z + 1))
                << x << ", " << z;
        }
    };
    const auto sitAt = [&](GridPosition place) {
        EXPECT_EQ(Ada.CurrentActivity(), "Holding 4/4 stone - storage is full");
        EXPECT_EQ(Rowan.CurrentActivity(), "Storage is full - tap STORAGE");
        return std::ranges::all_of(people, [&](const SettlerAgent* resident) {
            return !resident->IsTraversingPath() &&
                   GroundDistance(resident->Object().Position(), World.GetStandingPosition(place)) < 5;
        });
    };
    Play(1);

    // With one home and no fire they only move a little.
    std::vector<GridPosition> seats;
    for (int turn = 0; turn < 4; ++turn)
    {
        ASSERT_TRUE(Until(
            [&] {
                return sitAt(home) && TileOf(Ada) == TileOf(Rowan) &&
                       std::ranges::find(seats, TileOf(Ada)) == seats.end();
            },
            70));
        EXPECT_GT(GroundDistance(Ada.Object().Position(), Rowan.Object().Position()), 0.4f);
        expectOpenSeats();
        seats.push_back(TileOf(Ada));
    }

    Build(BuildingKind::Hearth, fire);
    Game.Inventory->Add(ResourceKind::Wood, 50, true);
    ASSERT_TRUE(Game.Warmth->TryStoke(Message)) << Message;
    fill();
    for (const GridPosition place : {fire, home, fire})
    {
        ASSERT_TRUE(Until([&] { return sitAt(place); }, 70)) << place.X;
        expectOpenSeats();
    }

    // Whatever there is to do ends it at once.
    ASSERT_TRUE(Until([&] { return Ada.IsTraversingPath() && Rowan.IsTraversingPath(); }, 40));
    stockpile.StoredStone -= 20;
    Play(3);
    EXPECT_EQ(Ada.CurrentActivity(), "Carrying 4 stone to storage");
    EXPECT_TRUE(SettlerState::Of(Rowan).CurrentJob) << Rowan.CurrentActivity();
}

TEST_F(WorkAndHauling, WithFullStoresAWoodcutterBuildsAndKeepsItsDuty)
{
    PlacedBuilding& full = Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& tree = Grow(ResourceKind::Wood, {28, 30}, 50);
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message));
    ASSERT_TRUE(Says("Chopping wood", 12));
    Plan(BuildingKind::Farm, {27, 32});
    const PlacedBuilding& stockpile = Plan(BuildingKind::Stockpile, {33, 34});
    full.Data->StoredStone += Game.Logistics->RemainingCapacity(*full.Data);
    EXPECT_TRUE(Until([&] { return stockpile.IsComplete(); }, 90)) << Ada.CurrentActivity();
    const int left = tree.Remaining();
    EXPECT_TRUE(Until([&] { return tree.Remaining() < left; }, 30)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
}

// The duty comes first again after each load.
TEST_F(WorkAndHauling, WhoeverHasNothingToDoOnDutyBuildsForItAndTakesMarkedTrees)
{
    Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& tree = Grow(ResourceKind::Wood, {28, 30}, 50);
    ASSERT_TRUE(Game.JobBoard->Queue(&tree, Message));
    const PlacedBuilding& field = Plan(BuildingKind::Farm, {27, 32});
    const PlacedBuilding& well = Plan(BuildingKind::Well, {33, 34});
    Ada.SetWorkFocus(SettlerWorkFocus::Water);
    EXPECT_TRUE(Until([&] { return well.IsComplete(); }, 90)) << Ada.CurrentActivity();
    EXPECT_FALSE(field.IsComplete());
    EXPECT_TRUE(Says("Drawing water", 10)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return tree.Remaining() < 50; }, 200)) << Ada.CurrentActivity();
    EXPECT_TRUE(field.IsComplete());
    EXPECT_TRUE(Says("Drawing water", 60)) << Ada.CurrentActivity();
    EXPECT_TRUE(tree.IsQueued());
}

// After "Assign Industry Duty" it would sit there for the rest of the game.
TEST_F(WorkAndHauling, WhoeverWaitsForWorkOnDutyHelpsElsewhereMeanwhile)
{
    PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {33, 30});
    stockpile.Data->StockpileLevel = 5;
    Build(BuildingKind::Kitchen, {27, 27});
    Build(BuildingKind::Workshop, {33, 27});
    ResourceNode& tree = Grow(ResourceKind::Wood, {28, 33}, 500);
    Game.Inventory->Add(ResourceKind::Food, -Game.Inventory->Get(ResourceKind::Food), true);
    Ada.Record.JobPriorities[static_cast<std::size_t>(ResidentJobKind::Wood)] = 1;
    for (const SettlerWorkFocus duty : {SettlerWorkFocus::Cooking, SettlerWorkFocus::Industry})
    {
        const bool isCook = duty == SettlerWorkFocus::Cooking;
        Ada.SetWorkFocus(duty);
        const int left = tree.Remaining();
        EXPECT_TRUE(Until([&] { return tree.Remaining() < left; }, 30)) << Ada.CurrentActivity();
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food})
            Game.Inventory->Add(kind, 30, true);
        EXPECT_TRUE(isCook || Game.Production->TryQueue(0, Message)) << Message;
        EXPECT_TRUE(Says(isCook ? "Cooking " : "Crafting ", 30)) << Ada.CurrentActivity();
        EXPECT_EQ(Ada.WorkFocus(), duty);
    }

    // After the harvest, or while the well fills, many wait at once. A field that lacks water may never be planted.
    const struct
    {
        SettlerWorkFocus Duty;
        BuildingKind Place;
        const char* Work;
    } cases[] = {{SettlerWorkFocus::Farming, BuildingKind::Farm, "Planting "},
                 {SettlerWorkFocus::Water, BuildingKind::Well, "Drawing "}};
    for (const auto& [duty, place, work] : cases)
    {
        Ada.SetWorkFocus(duty);
        const int left = tree.Remaining();
        EXPECT_TRUE(Until([&] { return tree.Remaining() < left; }, 30)) << Ada.CurrentActivity();
        Build(place, {30, 26});
        EXPECT_TRUE(Says(work, 30)) << Ada.CurrentActivity();
        EXPECT_EQ(Ada.WorkFocus(), duty);
    }
}

// The first tasks put both founders on a duty, and trees never run out.
TEST_F(WorkAndHauling, WhereAllFellAndMineOneOfThemBuilds)
{
    Build(BuildingKind::Stockpile, {33, 30});
    Grow(ResourceKind::Wood, {28, 30}, 500);
    Grow(ResourceKind::Stone, {28, 33}, 500);
    Rowan.SetOnExpedition(false);
    WorkAllDay(Rowan);
    const auto builds = [](const SettlerAgent& resident) { return resident.ConstructionTarget() != nullptr; };
    const auto setDuties = [&](SettlerWorkFocus ada) {
        Ada.SetWorkFocus(ada);
        Rowan.SetWorkFocus(SettlerWorkFocus::Stone);
        for (SettlerAgent* resident : {&Ada, &Rowan}) WorkAllDay(*resident);
    };
    for (SettlerAgent* resident : {&Ada, &Rowan})
        resident->Record.JobPriorities.assign(JobPriorityCount, static_cast<int>(ResidentPriorityLevel::Normal));
    setDuties(SettlerWorkFocus::Wood);
    Play(5);
    const PlacedBuilding &field = Plan(BuildingKind::Farm, {27, 36}), &second = Plan(BuildingKind::Farm, {33, 36});
    bool doBoth = false;
    EXPECT_TRUE(Until(
        [&] {
            doBoth = doBoth || (builds(Ada) && builds(Rowan));
            return field.IsComplete() && second.IsComplete();
        },
        120))
        << Ada.CurrentActivity();
    EXPECT_FALSE(doBoth) << "one goes on with its duty";
    for (const SettlerAgent* resident : {&Ada, &Rowan})
        EXPECT_TRUE(Until([&] { return resident->GatherTarget() != nullptr; }, 10)) << resident->CurrentActivity();

    setDuties(SettlerWorkFocus::None);
    Plan(BuildingKind::Farm, {27, 39});
    EXPECT_FALSE(Until([&] { return builds(Rowan); }, 20)) << "Ada has no duty";
    Ada.StartIllness(IllnessKind::Fever, 80, false);
    Play(1);
    Ada.Record.IllnessSeverity = 60;
    Plan(BuildingKind::Farm, {33, 39});
    EXPECT_TRUE(Until([&] { return builds(Rowan); }, 30)) << "Ada has to get well first: " << Ada.CurrentActivity();
}

TEST_F(WorkAndHauling, WithoutAnyStockpileNobodyPicksAnythingUp)
{
    PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {33, 30});
    ResourceNode& tree = Grow(ResourceKind::Wood, {28, 30}, 50);
    ASSERT_TRUE(Game.JobBoard->Queue(&tree, Message));
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message));
    ASSERT_TRUE(Says("Chopping wood", 12));
    ASSERT_TRUE(Game.Buildings->Demolish(&stockpile, Message)) << Message;
    EXPECT_TRUE(Says("Build a Stockpile first", 1)) << Ada.CurrentActivity();

    // The tree is still marked when the house is finished.
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {26, 33});
    ASSERT_TRUE(Ada.TryAssignConstruction(&shelter, Message)) << Message;
    ASSERT_TRUE(Until([&] { return shelter.IsComplete(); }, 60)) << Ada.CurrentActivity();
    Play(20);
    EXPECT_TRUE(tree.IsQueued());
    EXPECT_EQ(tree.Remaining(), 50);
    EXPECT_EQ(Ada.CarriedResourceAmount(), 0);

    Build(BuildingKind::Stockpile, {33, 30});
    EXPECT_TRUE(Until([&] { return tree.Remaining() < 50; }, 30)) << Ada.CurrentActivity();
}
