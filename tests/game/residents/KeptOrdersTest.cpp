#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/StillAnimals.h"

#include <functional>

// What the player asks for is done, whatever comes between, and goes before what people choose themselves.
using namespace Vantreth;

namespace
{
struct KeptOrders : PeopleAtWork
{
    KeptOrders()
    {
        Build(BuildingKind::Stockpile, {34, 30});
        for (SettlerAgent* resident : {&Ada, &Rowan}) WorkAllDay(*resident);
    }

    static SettlerState& StateOf(SettlerAgent& resident) { return SettlerState::Of(resident); }
    static void GiveLoad(SettlerAgent& resident, ResourceKind kind = ResourceKind::Stone)
    {
        resident.Record.CarriedResourceKind = kind;
        resident.Record.CarriedResourceAmount = 2;
    }
    WildlifeAgent& Deer(GridPosition tile)
    {
        return PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition(tile));
    }
};
}

TEST_F(KeptOrders, WhoeverHoldsALoadStoresItAndThenDoesWhatItWasTold)
{
    Rowan.SetOnExpedition(true);
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 27}, 50);
    WildlifeAgent& deer = Deer({26, 28});
    const Vector3 place = World.GetStandingPosition({27, 30});
    WildlifeCarcass& carcass =
        StillWildlife(Game).SpawnCarcass({"", WildlifeKind::Deer, 7, place.x, place.y, place.z, 6, Time::Utc()});
    struct Row
    {
        std::function<bool()> Order;
        const char* Answer;
        std::function<bool()> IsAtIt;
    };
    const Row rows[] = {
        {[&] { return Ada.TryMoveByPlayer(Tile(27, 34), Message); }, "Ada stores 2 stone, then goes there.",
         [&] {
             return TileOf(Ada) == GridPosition{27, 34};
         }},
        {[&] { return Ada.TryHarvestCarcass(&carcass, Message); }, "Ada stores 2 stone, then field dresses the deer.",
         [&] { return Ada.IsFieldDressing(); }},
        {[&] { return Ada.TryHunt(&deer, Message); }, "Ada stores 2 stone, then hunts the deer.",
         [&] { return Ada.ActiveHuntTarget() == &deer; }},
        {[&] {
             return Ada.TryAssignConstruction(&Plan(BuildingKind::Shelter, {26, 33}), Message);
         },
         "Ada stores 2 stone, then builds the shelter.",
         [&] { return Ada.ConstructionTarget() && Ada.ConstructionTarget()->ConstructionProgress() > 0.05f; }},
        {[&] { return Ada.TryAssignContinuousResource(&tree, Message); },
         "Ada stores 2 stone, then gathers wood until given another order.", [&] { return tree.Remaining() < 50; }},
    };
    for (const Row& row : rows)
    {
        Place(Ada, Middle);
        GiveLoad(Ada);
        const int before = Game.Inventory->Get(ResourceKind::Stone);
        ASSERT_TRUE(row.Order()) << Message;
        EXPECT_EQ(Message, row.Answer);
        EXPECT_TRUE(Until([&] { return Ada.CarriedResourceAmount() == 0; }, 15)) << Ada.CurrentActivity();
        EXPECT_EQ(Game.Inventory->Get(ResourceKind::Stone), before + 2) << row.Answer;
        EXPECT_TRUE(Until(row.IsAtIt, 25)) << row.Answer << " " << Ada.CurrentActivity();
    }
}

TEST_F(KeptOrders, AgainstAPredatorItGoesAtOnceWithItsLoad)
{
    WildlifeAgent& boar = PutAnimal(Game, WildlifeKind::Boar, World.GetStandingPosition({27, 30}));
    GiveLoad(Ada);
    ASSERT_TRUE(Ada.TryHunt(&boar, Message)) << Message;
    EXPECT_TRUE(Until([&] { return boar.HealthPercent() < 1; }, 10)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.CarriedResourceAmount(), 2);
}

TEST_F(KeptOrders, AfterATalkAFightOrANightItGoesOnWithItsOrder)
{
    Build(BuildingKind::Shelter, {30, 36});
    // Or he would go on with her work.
    Rowan.SetOnExpedition(true);
    PlacedBuilding& workshop = Plan(BuildingKind::Workshop, {26, 33});
    ASSERT_TRUE(Ada.TryAssignConstruction(&workshop, Message)) << Message;
    const auto isAtIt = [&] { return Ada.ConstructionTarget() == &workshop; };
    ASSERT_TRUE(Until(isAtIt, 5));
    EXPECT_FALSE(Ada.CanJoinAmbientSocial()) << "nobody draws it into a talk";

    Ada.BeginSocial({Doing::Talking, "Talking"}, {}, 2, 2);
    EXPECT_FALSE(isAtIt());
    EXPECT_TRUE(Until(isAtIt, 5)) << Ada.CurrentActivity();

    WildlifeAgent& boar = PutAnimal(Game, WildlifeKind::Boar, World.GetStandingPosition({28, 33}));
    boar.TakeDamage(boar.MaxHealth() - 1, nullptr);
    Ada.TakeDamage(5, &boar);
    ASSERT_TRUE(Until([&] { return !isAtIt() || !Ada.HasCombatTarget(); }, 10));
    EXPECT_TRUE(Until([&] { return isAtIt() && !Ada.HasCombatTarget() && !CarriesLoad(Ada); }, 60))
        << Ada.CurrentActivity();

    Ada.Record.Energy = 5;
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
    // Trees would be nearer.
    Grow(ResourceKind::Wood, {31, 34}, 50);
    EXPECT_TRUE(Until(isAtIt, 90)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return workshop.IsComplete(); }, 200)) << Ada.CurrentActivity();
}

TEST_F(KeptOrders, PreyThatNobodyReachesAnyMoreIsLeftUntilAWayIsFree)
{
    for (int z = 0; z < World.Size(); ++z) World.GetTile({Middle.X, z})->SetOccupied(true);
    for (SettlerAgent* resident : {&Ada, &Rowan}) Place(*resident, {Middle.X - 8, Middle.Z});
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({Middle.X - 2, Middle.Z}));
    ASSERT_TRUE(Ada.TryHunt(&deer, Message)) << Message;
    deer.Object().SetPosition(World.GetStandingPosition({Middle.X + 6, Middle.Z}));
    Play(10);
    EXPECT_FALSE(Ada.HasCombatTarget()) << Ada.CurrentActivity();
    World.GetTile(Middle)->SetOccupied(false);
    EXPECT_TRUE(Until([&] { return deer.Health() < deer.MaxHealth(); }, 30)) << Ada.CurrentActivity();
}

TEST_F(KeptOrders, OnlyTheNextOrderOrDutyTakesItsPlace)
{
    Rowan.SetOnExpedition(true);
    PlacedBuilding& first = Plan(BuildingKind::Workshop, {26, 33});
    PlacedBuilding& second = Plan(BuildingKind::Kitchen, {26, 27});
    const auto goesBackTo = [&] {
        Ada.BeginSocial({Doing::Talking, "Talking"}, {}, 1, 1);
        Play(3);
        return Ada.ConstructionTarget();
    };
    ASSERT_TRUE(Ada.TryAssignConstruction(&first, Message)) << Message;
    WildlifeAgent& tiger = PutAnimal(Game, WildlifeKind::Tiger, World.GetStandingPosition({31, 33}));
    ASSERT_TRUE(Ada.TryDefendAgainstPredators(Message)) << Message;
    tiger.TakeDamage(10'000, nullptr);
    Play(1);
    EXPECT_EQ(goesBackTo(), &first) << "an alarm ends nothing";
    ASSERT_TRUE(Ada.TryAssignConstruction(&second, Message)) << Message;
    EXPECT_EQ(goesBackTo(), &second);

    // Going on is no new order: it protects nobody from the evening again.
    WildlifeAgent& deer = Deer({24, 24});
    ASSERT_TRUE(Ada.TryHunt(&deer, Message)) << Message;
    StateOf(Ada).RoutineWaitsUntil = 0;
    goesBackTo();
    EXPECT_EQ(Ada.ActiveHuntTarget(), &deer) << Ada.CurrentActivity();
    EXPECT_EQ(StateOf(Ada).RoutineWaitsUntil, 0);
    Ada.SetWorkFocus(SettlerWorkFocus::Water);
    EXPECT_EQ(StateOf(Ada).Order.Is, ResidentOrder::Kind::None);
}

TEST_F(KeptOrders, AfterATalkItGoesBackToTheTreeToWhichItWasSent)
{
    Build(BuildingKind::LumberCamp, {28, 33});
    ResourceNode& tree = Grow(ResourceKind::Wood, {24, 27}, 50);
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
    Play(2);
    Ada.BeginSocial({Doing::Talking, "Talking"}, {}, 2, 2);
    ASSERT_TRUE(Until([&] { return Ada.GatherTarget() || StateOf(Ada).Workplace.IsHeld(); }, 10));
    EXPECT_EQ(Ada.GatherTarget(), &tree) << Ada.CurrentActivity();
}

TEST_F(KeptOrders, WhoeverCannotReachATreeTakesItFromNobody)
{
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 27}, 50);
    ASSERT_TRUE(Until([&] { return Ada.GatherTarget() == &tree || Rowan.GatherTarget() == &tree; }, 5));
    SettlerAgent& woodcutter = Ada.GatherTarget() ? Ada : Rowan;
    SettlerAgent& other = &woodcutter == &Ada ? Rowan : Ada;
    Place(other, {40, 40});
    Enclose({40, 40});
    EXPECT_FALSE(other.TryAssignContinuousResource(&tree, Message));
    EXPECT_EQ(Message, other.DisplayName() + " cannot reach that resource. " + other.DisplayName() +
                           " is now on wood duty and looks for the next tree.");
    Frame();
    EXPECT_EQ(woodcutter.GatherTarget(), &tree) << woodcutter.CurrentActivity();
}

TEST_F(KeptOrders, AWalkEndsWithAnExpeditionAndWhereNoWayLeads)
{
    Rowan.SetOnExpedition(true);
    const auto comesBack = [&] {
        Play(1);
        Ada.SetOnExpedition(true);
        Ada.SetOnExpedition(false);
        Place(Ada, Middle);
        Play(3);
    };
    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(36, 36), Message)) << Message;
    comesBack();
    EXPECT_EQ(TileOf(Ada), Middle) << Ada.CurrentActivity();

    ASSERT_TRUE(Ada.TryMoveByPlayer(Tile(36, 36), Message)) << Message;
    Enclose({36, 36});
    Ada.BeginSocial({Doing::Talking, "Talking"}, {}, 1, 1);
    Play(3);
    EXPECT_EQ(StateOf(Ada).Order.Is, ResidentOrder::Kind::None);

    PlacedBuilding& workshop = Plan(BuildingKind::Workshop, {26, 33});
    ASSERT_TRUE(Ada.TryAssignConstruction(&workshop, Message)) << Message;
    comesBack();
    EXPECT_EQ(Ada.ConstructionTarget(), &workshop) << Ada.CurrentActivity();
    EXPECT_TRUE(Ada.IsBuildingByOrder());
}

TEST_F(KeptOrders, WhoeverHasOnlyChosenItMakesWay)
{
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {26, 33});
    ASSERT_TRUE(Until([&] { return Ada.ConstructionTarget() || Rowan.ConstructionTarget(); }, 5));
    SettlerAgent& builder = Ada.ConstructionTarget() ? Ada : Rowan;
    SettlerAgent& other = &builder == &Ada ? Rowan : Ada;
    ASSERT_TRUE(other.TryAssignConstruction(&shelter, Message)) << Message;
    Play(1);
    EXPECT_EQ(other.ConstructionTarget(), &shelter);
    EXPECT_EQ(builder.ConstructionTarget(), nullptr);
    EXPECT_FALSE(builder.TryAssignConstruction(&shelter, Message));
    EXPECT_EQ(Message, "Shelter is already assigned to " + other.DisplayName() + ".");

    // Whoever sleeps blocks nobody.
    other.BeginSocial({Doing::Talking, "Talking"}, {}, 100, 100);
    EXPECT_TRUE(builder.TryAssignConstruction(&shelter, Message)) << Message;
}

TEST_F(KeptOrders, WhoeverIsSentToBuildTakesNoBreakFirst)
{
    PlacedBuilding& shelter = Plan(BuildingKind::Shelter, {26, 33});
    StateOf(Ada).NextRequiredBreak = 0;
    ASSERT_TRUE(Ada.TryAssignConstruction(&shelter, Message)) << Message;
    Play(10);
    EXPECT_FALSE(StateOf(Ada).IsAtRest()) << Ada.CurrentActivity();
    EXPECT_GT(shelter.ConstructionProgress(), 0.01f);
}

TEST_F(KeptOrders, WithMarkedTreesOneBuildsAndTheOtherFells)
{
    for (int x = 25; x < 29; ++x) ASSERT_TRUE(Game.JobBoard->Queue(&Grow(ResourceKind::Wood, {x, 27}, 50), Message));
    const auto fells = [](const SettlerAgent& resident) { return resident.GatherTarget() != nullptr; };
    ASSERT_TRUE(Until([&] { return fells(Ada) && fells(Rowan); }, 10));
    Play(15);
    const PlacedBuilding& gate = Plan(BuildingKind::WoodenGate, {31, 36});
    const PlacedBuilding& workshop = Plan(BuildingKind::Workshop, {26, 33});
    ASSERT_TRUE(Until([&] { return Ada.ConstructionTarget() || Rowan.ConstructionTarget(); }, 60));
    const SettlerAgent& builder = Ada.ConstructionTarget() ? Ada : Rowan;
    const SettlerAgent& woodcutter = &builder == &Ada ? Rowan : Ada;
    EXPECT_TRUE(Until(
        [&] {
            EXPECT_EQ(woodcutter.ConstructionTarget(), nullptr);
            return gate.IsComplete() && workshop.IsComplete();
        },
        200))
        << builder.CurrentActivity();
    EXPECT_EQ(std::ranges::count_if(Game.JobBoard->Jobs(), &GatherJob::IsMarked,
                                    [](const auto& job) -> const GatherJob& { return *job; }),
              4);
}

TEST_F(KeptOrders, WithoutRoomAMarkedTreeSaysWhyNobodyComes)
{
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 27});
    Game.Inventory->Add(ResourceKind::Wood, 1000, true);
    EXPECT_TRUE(TryMark(Game, &tree, Message));
    EXPECT_EQ(Message, "Tree marked. Storage is full. Tap STORAGE to make room.");
    EXPECT_TRUE(tree.IsQueued());

    Game.Logistics->ToggleFilter(*Build(BuildingKind::Stockpile, {31, 36}).Data, ResourceKind::Wood);
    EXPECT_TRUE(TryMark(Game, &Grow(ResourceKind::Wood, {25, 29}), Message));
    EXPECT_EQ(Message, "Tree marked. Storage is full. Tap STORAGE to make room.") << "beside a pantry with room, too";

    Game.Logistics->ToggleFilter(*Game.Buildings->PlacedBuildings().front()->Data, ResourceKind::Wood);
    EXPECT_TRUE(TryMark(Game, &Grow(ResourceKind::Wood, {27, 29}), Message));
    EXPECT_EQ(Message, "Tree marked. No Stockpile accepts wood. Tap STORAGE, then WOOD, to change that.");
}

TEST_F(KeptOrders, WhatNobodyCanReachStaysMarkedUntilSomebodyCan)
{
    ResourceNode& rock = Grow(ResourceKind::Stone, {25, 30});
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        Grow(ResourceKind::Wood, {25 + offset.X, 30 + offset.Z});
    EXPECT_TRUE(TryMark(Game, &rock, Message));
    EXPECT_EQ(Message, "Stone marked. Nobody can reach it now.");
    EXPECT_TRUE(TryMark(Game, Tile(26, 30)->Resource(), Message));
    EXPECT_EQ(Message, "Tree marked. A settler is on the way.");
    // Once the tree is felled, somebody comes.
    EXPECT_TRUE(Until([&] { return Ada.GatherTarget() == &rock || Rowan.GatherTarget() == &rock; }, 60));

    for (SettlerAgent* resident : {&Ada, &Rowan}) resident->SetOnExpedition(true);
    EXPECT_TRUE(TryMark(Game, &Grow(ResourceKind::Wood, {30, 34}), Message));
    EXPECT_EQ(Message, "Tree marked. Nobody can reach it now.");
}

TEST_F(KeptOrders, WhereAllAreOnDutyAMarkedTreeSaysWhetherSomebodyComes)
{
    const auto comesTo = [&](const ResourceNode& tree, double seconds) {
        return Until([&] { return Ada.GatherTarget() == &tree || Rowan.GatherTarget() == &tree; }, seconds);
    };
    Grow(ResourceKind::Wood, {27, 27}, 500);
    Grow(ResourceKind::Wood, {27, 33}, 500);
    Rowan.SetWorkFocus(SettlerWorkFocus::Wood);
    // There is no field.
    Ada.SetWorkFocus(SettlerWorkFocus::Farming);
    Play(5);
    ResourceNode& first = Grow(ResourceKind::Wood, {33, 30}, 50);
    EXPECT_TRUE(TryMark(Game, &first, Message));
    EXPECT_EQ(Message, "Tree marked. A settler is on the way.");
    EXPECT_TRUE(comesTo(first, 10)) << Ada.CurrentActivity();

    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    Play(5);
    ResourceNode& second = Grow(ResourceKind::Wood, {33, 33}, 50);
    EXPECT_TRUE(TryMark(Game, &second, Message));
    EXPECT_EQ(Message, "Tree marked. Every settler is on duty.");
    EXPECT_FALSE(comesTo(second, 30));
}

TEST_F(KeptOrders, AfterABreakItGoesOnWithTheTreeThatItHasBegun)
{
    Rowan.SetOnExpedition(true);
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 30}, 50);
    ASSERT_TRUE(Until([&] { return tree.Remaining() < 50; }, 30)) << Ada.CurrentActivity();
    // It would choose this one now.
    Grow(ResourceKind::Stone, {31, 28}, 50);
    Game.Inventory->Add(ResourceKind::Wood, 30, true);
    SettlerBody(Ada).StartBreak(ResidentPause::Kind::Break);
    Play(0.5);
    EXPECT_EQ(Ada.GatherTarget(), nullptr);
    ASSERT_TRUE(Until([&] { return Ada.GatherTarget() != nullptr; }, 30)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.GatherTarget(), &tree);
}

// Or the board would fill with trees that nobody has asked for, and they would go before all plans.
TEST_F(KeptOrders, WhateverCallsItAwayTheTreeThatItHasChosenIsFreeAgain)
{
    using Resident = SettlerAgent;
    struct Row
    {
        const char* Name;
        void (*Call)(Resident& ada, KeptOrders& colony);
    };
    constexpr Row rows[] = {
        {"break", [](Resident& ada, KeptOrders&) { SettlerBody(ada).StartBreak(ResidentPause::Kind::Break); }},
        {"illness", [](Resident& ada, KeptOrders&) { ada.StartIllness(IllnessKind::Fever, 90, false); }},
        {"cold", [](Resident& ada, KeptOrders&) { ada.Record.Warmth = 5; }},
        {"night", [](Resident& ada, KeptOrders&) { ada.Record.Energy = 5; }},
        {"talk",
         [](Resident& ada, KeptOrders&) {
             ada.BeginSocial({Doing::Talking, "Talking"}, {}, 9, 9);
         }},
        {"child",
         [](Resident& ada, KeptOrders& colony) {
             ada.BeginFamilyCare({Doing::Other, "Comforting Lyra"}, {}, {}, 1, 1, colony.Message);
         }},
        {"wounds", [](Resident& ada, KeptOrders&) { ada.TakeDamage(1000, nullptr); }},
        {"order", [](Resident& ada, KeptOrders& colony) { ada.TryMoveByPlayer(colony.Tile(36, 36), colony.Message); }},
        {"duty", [](Resident& ada, KeptOrders&) { ada.SetWorkFocus(SettlerWorkFocus::Stone); }},
        {"expedition", [](Resident& ada, KeptOrders&) { ada.SetOnExpedition(true); }},
        {"capture", [](Resident& ada, KeptOrders&) { ada.SetCaptured("AshVeil", 1); }},
    };
    Build(BuildingKind::Hearth, {30, 34});
    Build(BuildingKind::Shelter, {34, 34});
    Rowan.SetOnExpedition(true);
    for (const Row& row : rows)
    {
        for (const bool isMarked : {false, true})
        {
            ResourceNode& tree = Grow(ResourceKind::Wood, {27, 30}, 50);
            if (isMarked) Game.JobBoard->Queue(&tree, Message);
            StateOf(Ada).NextJobCheck = 0;
            ASSERT_TRUE(Until([&] { return Ada.GatherTarget() == &tree; }, 30)) << row.Name << Ada.CurrentActivity();
            const SettlerSaveData well = Ada.Record;
            row.Call(Ada, *this);
            Play(1);
            EXPECT_EQ(tree.IsQueued(), isMarked) << row.Name;

            // And all is as it was.
            if (Ada.IsCaptured()) Ada.ReleaseFromCapture(World.GetStandingPosition(Middle), "Ash Veil");
            Ada.SetOnExpedition(false);
            Ada.Record = well;
            Ada.SetWorkFocus(SettlerWorkFocus::None);
            StateOf(Ada).EndPauses();
            Game.JobBoard->Complete(Game.JobBoard->Jobs().empty() ? nullptr : Game.JobBoard->Jobs().front().get());
            World.MarkResourceDepleted(&tree);
            Place(Ada, Middle);
        }
    }
}
