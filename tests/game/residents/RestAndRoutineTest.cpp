#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/residents/BedRest.h"
#include "game/residents/SettlerBody.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/GroundDistance.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/BootedColony.h"
#include "tests/support/Lessons.h"
#include "tests/support/LonelyColony.h"
#include "tests/support/StillAnimals.h"

namespace Vantreth
{
namespace
{
constexpr float Night = 0.9f, Morning = 0.3f, Evening = 0.8f;

void SetHourOf(VantrethGame& game, float hour)
{
    VantrethSaveData record;
    game.Atmosphere->Capture(record);
    record.WorldTimeOfDay = hour;
    game.Atmosphere->Configure(game, record);
}

struct RestAndRoutine : PeopleAtWork
{
    void SetHour(float hour) { SetHourOf(Game, hour); }
    // How far from the middle of the building its sleeper is seen.
    static float DistanceInBed(const SettlerAgent& sleeper, const PlacedBuilding& home)
    {
        return GroundDistance(sleeper.SelectionPresentationWorldPosition(), home.Object().Position());
    }
    static SettlerState& StateOf(SettlerAgent& resident) { return SettlerState::Of(resident); }
    void Fill(ResourceKind kind) { Game.Inventory->Add(kind, 1000, true); }
};

TEST_F(RestAndRoutine, AllNightEverybodySleepsInItsOwnBedAndNobodyAfterIt)
{
    const PlacedBuilding& home = Build(BuildingKind::Shelter, {36, 30});
    SetHour(Night);
    Play(14);
    int asleep = 0;
    for (int second = 0; second < 60; ++second)
    {
        Play(1);
        for (const SettlerAgent* resident : {&Ada, &Rowan})
        {
            if (!resident->IsSleepingInAssignedShelter()) continue;
            ++asleep;
            EXPECT_LT(DistanceInBed(*resident, home), 0.2f);
        }
    }
    EXPECT_GT(asleep, 110);
    EXPECT_NE(TileOf(Ada), WorldGrid::WorldToGrid(home.Object().Position()))
        << "the body lies there, nobody stands there";

    SetHour(Morning);
    Frame();
    Frame();
    EXPECT_FALSE(Ada.IsSleeping() || Rowan.IsSleeping());
}

TEST_F(RestAndRoutine, WhoeverIsCalledAtNightGoesBackToBedAfterTheFight)
{
    Build(BuildingKind::Shelter, {36, 30});
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping() && Rowan.IsSleeping(); }, 30));
    const Handle<WildlifeAgent> tiger = &PutAnimal(Game, WildlifeKind::Tiger, World.GetStandingPosition({30, 30}));
    ASSERT_TRUE(Game.Threats->RallyResidents(Message)) << Message;
    ASSERT_TRUE(Until([&] { return !tiger; }, 20)) << Ada.CurrentActivity();
    // The other one dresses it first.
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping() || Rowan.IsSleeping(); }, 12))
        << Ada.CurrentActivity() << ", " << Rowan.CurrentActivity();
}

TEST_F(RestAndRoutine, NoAlarmCallsWhoeverIsSentToBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    Ada.Record.Health = 50;
    SendToBed(Ada);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 20)) << Ada.CurrentActivity();
    WildlifeAgent& tiger = PutAnimal(Game, WildlifeKind::Tiger, World.GetStandingPosition({26, 30}));
    ASSERT_TRUE(Game.Threats->RallyResidents(Message)) << Message;
    EXPECT_EQ(Message, "1 resident rallied to defend the colony.");
    tiger.TakeDamage(10'000, nullptr);

    RaiderSaveData record;
    record.X = 20;
    const Handle<RaiderAgent> raider = &Game.Raiders->Spawn(record);
    raider->SetUpdating(false);
    ASSERT_TRUE(Game.Raiders->RallyResidents(Message)) << Message;
    EXPECT_EQ(Message, "1 resident rallied against Dust Jackals.");
    EXPECT_TRUE(Ada.IsSleeping()) << Ada.CurrentActivity();

    // The player himself may send her, and afterwards she goes back to bed.
    Rowan.SetOnExpedition(true);
    ASSERT_TRUE(Ada.TryDefendAgainst(raider, Message)) << Message;
    ASSERT_TRUE(Until([&] { return !raider; }, 40)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, NobodySleepsOnWhereItsHomeHasStood)
{
    PlacedBuilding& home = Build(BuildingKind::Shelter, {36, 30});
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30));

    Game.Buildings->BeginMove(&home);
    WorldTile* moved = nullptr;
    Vector3 position;
    const Vector3 goal = Tile(26, 30)->Object().Position();
    ASSERT_TRUE(Game.Buildings->TryMoveSelectedFlexible(Tile(26, 30), goal, moved, position, Message)) << Message;
    Frame();
    EXPECT_FALSE(Ada.IsSleeping());
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
    EXPECT_LT(DistanceInBed(Ada, home), 0.2f);

    ASSERT_TRUE(Game.Buildings->Demolish(&home, Message)) << Message;
    Frame();
    EXPECT_FALSE(Ada.IsSleeping());
}

TEST_F(RestAndRoutine, WithoutABedTheNightIsLongAndTheEveningIsFree)
{
    SetHour(Night);
    Play(2);
    EXPECT_EQ(Ada.CurrentActivity(), "Cannot sleep — needs a home or bed");
    const float energy = Ada.Energy();
    Play(10);
    EXPECT_FALSE(Ada.IsSleeping());
    EXPECT_LT(Ada.Energy(), energy);

    SetHour(Evening);
    Play(1);
    EXPECT_EQ(Ada.CurrentActivity(), "Scheduled recreation");
    Play(20);
    EXPECT_EQ(Ada.CurrentActivity(), "Recreation time");
}

// Or a whole town would sit around its last Stockpile until bedtime.
TEST_F(RestAndRoutine, TheEveningIsSpentInCompanyUnlessThePlayerWantsSomebodyElsewhere)
{
    Ada.Record.ScheduleBlocks.assign(ScheduleSlotCount, static_cast<int>(ResidentScheduleMode::Recreation));
    const PlacedBuilding& home = Build(BuildingKind::Shelter, {40, 38});
    const auto isAt = [&](const PlacedBuilding& house) {
        return GroundDistance(Ada.Object().Position(), house.Object().Position()) < 5;
    };
    const auto sitsAtHome = [&] {
        return Ada.CurrentActivity() == "Recreation time" && !Ada.IsTraversingPath() && isAt(home);
    };
    ASSERT_TRUE(Until(sitsAtHome, 60)) << Ada.CurrentActivity();

    constexpr GridPosition Away{28, 28};
    ASSERT_TRUE(Ada.TryMoveByPlayer(World.GetTile(Away), Message)) << Message;
    ASSERT_TRUE(Until([&] { return TileOf(Ada) == Away && !Ada.IsTraversingPath(); }, 20)) << Ada.CurrentActivity();
    const auto leaves = [&] { return Until([&] { return TileOf(Ada) != Away; }, 50); };
    EXPECT_FALSE(leaves()) << Ada.CurrentActivity();
    EXPECT_FALSE(Ada.TryMoveByPlayer(World.GetTile(Away), Message));
    EXPECT_EQ(Message, "Ada is already there.");
    EXPECT_FALSE(leaves()) << Ada.CurrentActivity();
    EXPECT_TRUE(Until(sitsAtHome, 60)) << Ada.CurrentActivity();

    // Nor does anybody sit down halfway to another home.
    const PlacedBuilding& other = Build(BuildingKind::Shelter, {14, 22});
    EXPECT_FALSE(Until([&] { return StateOf(Ada).IsAtRest() && !isAt(home) && !isAt(other); }, 300))
        << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, AYardThatNobodyCanEnterKeepsNobodyFromBedOrHearth)
{
    const PlacedBuilding& home = Build(BuildingKind::Shelter, {36, 30});
    const PlacedBuilding& hearth = Build(BuildingKind::Hearth, {22, 30});
    // Before the door, and on the near side of the fire.
    for (const GridPosition closed :
         {GridPosition{35, 29}, {35, 31}, {34, 30}, GridPosition{23, 29}, {23, 31}, {24, 30}})
        World.GetTile(closed)->SetOccupied(true);

    Ada.Record.Warmth = 30;
    ASSERT_TRUE(Until([&] { return Ada.CurrentActivity() == "Warming by the hearth"; }, 30)) << Ada.CurrentActivity();
    EXPECT_LT(GroundDistance(Ada.Object().Position(), hearth.Object().Position()), 1.5f);
    Ada.Record.Warmth = 90;
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 40)) << Ada.CurrentActivity();
    EXPECT_LT(DistanceInBed(Ada, home), 0.2f);
}

TEST_F(RestAndRoutine, ARefusedOrderOnTheWayToBedPutsNobodyToSleepInTheOpen)
{
    const PlacedBuilding& home = Build(BuildingKind::Shelter, {36, 30});
    Ada.Record.Warmth = 30;
    ASSERT_TRUE(Ada.TryRequestShelterWarmthRest(Message)) << Message;
    Play(0.5);
    const GridPosition far{20, 20};
    Enclose(far);
    ASSERT_FALSE(Ada.TryMoveByPlayer(World.GetTile(far), Message));
    Frame();
    Frame();
    EXPECT_FALSE(Ada.IsSleeping());
    EXPECT_NE(Ada.CurrentActivity(), "Warming by the hearth");

    Ada.Record.Warmth = 30;
    ASSERT_TRUE(Ada.TryRequestShelterWarmthRest(Message)) << Message;
    Play(8);
    EXPECT_TRUE(Ada.IsSleeping());
    EXPECT_LT(DistanceInBed(Ada, home), 0.2f);
}

TEST_F(RestAndRoutine, WhoeverIsToldToGoOrToHuntAtNightDoesNotSleepOnItForALoad)
{
    Build(BuildingKind::Stockpile, {34, 34});
    Build(BuildingKind::Shelter, {36, 30});
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({30, 26}));
    for (SettlerAgent* resident : {&Ada, &Rowan}) resident->Record.CarriedResourceAmount = 2;
    SetHour(Night);

    const GridPosition place{28, 32};
    ASSERT_TRUE(Ada.TryMoveByPlayer(World.GetTile(place), Message)) << Message;
    EXPECT_EQ(Message, "Ada stores 2 wood, then goes there.");
    ASSERT_TRUE(Rowan.TryHunt(&deer, Message)) << Message;
    EXPECT_TRUE(Until([&] { return Rowan.ActiveHuntTarget() == &deer; }, 10)) << Rowan.CurrentActivity();
    EXPECT_TRUE(Until([&] { return TileOf(Ada) == place; }, 15)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverIsToldToBuildAtNightBuildsAndSleepsAgain)
{
    Build(BuildingKind::Shelter, {36, 30});
    // Also where one block of sleep follows the other, and for whoever has none.
    constexpr std::pair<float, ResidentRoutineTemplate> nights[] = {{0.88f, ResidentRoutineTemplate::Balanced},
                                                                    {0.99f, ResidentRoutineTemplate::Balanced},
                                                                    {0.1f, ResidentRoutineTemplate::Balanced},
                                                                    {0.9f, ResidentRoutineTemplate::Flexible}};
    int x = 21;
    for (const auto& [hour, routine] : nights)
    {
        SCOPED_TRACE(hour);
        Ada.ApplyRoutineTemplate(routine);
        SetHour(hour);
        ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
        SetHour(hour);
        PlacedBuilding& plan = Plan(BuildingKind::Shelter, {x += 3, 36});
        ASSERT_TRUE(Ada.TryAssignConstruction(&plan, Message)) << Message;
        EXPECT_TRUE(Until([&] { return plan.IsComplete(); }, 60)) << Ada.CurrentActivity();
        EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 12)) << Ada.CurrentActivity();
    }
}

TEST_F(RestAndRoutine, WhoeverIsSentToATreeAtNightWorksForAMinuteButADutyWakesNobody)
{
    Build(BuildingKind::Shelter, {36, 30});
    Build(BuildingKind::Stockpile, {34, 34});
    ResourceNode& tree = Grow(ResourceKind::Wood, {24, 30}, 200);
    for (const float hour : {0.88f, 0.95f, 0.05f})
    {
        SCOPED_TRACE(hour);
        SetHour(hour);
        ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 40)) << Ada.CurrentActivity();
        SetHour(hour);
        Ada.SetWorkFocus(SettlerWorkFocus::Wood);
        Play(5);
        EXPECT_TRUE(Ada.IsSleeping()) << Ada.CurrentActivity();

        const int wood = Game.Inventory->Get(ResourceKind::Wood);
        ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
        EXPECT_TRUE(Until([&] { return Game.Inventory->Get(ResourceKind::Wood) > wood; }, 25)) << Ada.CurrentActivity();
        SetHour(hour);
        EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 70)) << Ada.CurrentActivity();
        Ada.SetWorkFocus(SettlerWorkFocus::None);
    }
}

TEST_F(RestAndRoutine, WhoeverFindsTheStoresFullAtNightGoesBackToBedAtOnce)
{
    Build(BuildingKind::Shelter, {36, 30});
    Build(BuildingKind::Stockpile, {34, 34});
    ResourceNode& tree = Grow(ResourceKind::Wood, {24, 30}, 200);
    // On its way there, and with wood in its hands.
    constexpr std::pair<ResidentRoutineTemplate, double> nights[] = {{ResidentRoutineTemplate::Balanced, 1},
                                                                     {ResidentRoutineTemplate::Flexible, 1},
                                                                     {ResidentRoutineTemplate::Balanced, 9}};
    for (const auto& [routine, secondsUntilFull] : nights)
    {
        SCOPED_TRACE(secondsUntilFull);
        Ada.ApplyRoutineTemplate(routine);
        SetHour(Night);
        ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 40)) << Ada.CurrentActivity();
        ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
        Play(secondsUntilFull);
        EXPECT_EQ(Ada.Record.CarriedResourceAmount > 0, secondsUntilFull > 1) << Ada.CurrentActivity();
        Fill(ResourceKind::Stone);
        EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 15)) << Ada.CurrentActivity();
        EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
        Game.Inventory->SpendUpTo(ResourceKind::Stone, 1000000);
    }
}

TEST_F(RestAndRoutine, TheExhaustedSleepBeforeTheyBuildAtNight)
{
    Build(BuildingKind::Shelter, {36, 30});
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
    Ada.Record.Energy = 5;
    PlacedBuilding& plan = Plan(BuildingKind::Shelter, {30, 36});
    ASSERT_TRUE(Ada.TryAssignConstruction(&plan, Message)) << Message;
    Play(0.5);
    EXPECT_TRUE(Ada.IsSleeping()) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return plan.IsComplete(); }, 60)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverHasNoWayHomeSaysSoAllNight)
{
    Build(BuildingKind::Shelter, {36, 30});
    Enclose({36, 30});
    SetHour(Night);
    Play(5);
    for (int look = 0; look < 5; ++look)
    {
        Play(6);
        EXPECT_EQ(Ada.CurrentActivity(), "Cannot reach the assigned bed");
    }
}

// In a cold winter with full stores and no fire people stood there until they lost their health.
TEST_F(RestAndRoutine, WhoeverFreezesWithoutAFireGoesToItsShelterByItself)
{
    BuildingSaveData& stockpile = *Build(BuildingKind::Stockpile, {33, 34}).Data;
    stockpile.StoredStone += Game.Logistics->RemainingCapacity(stockpile);
    Build(BuildingKind::Shelter, {36, 30});
    Ada.Record.CarriedResourceAmount = 4;
    Ada.Record.Warmth = 25;
    EXPECT_FALSE(Until([&] { return Ada.IsSleeping(); }, 20)) << "it can still work";
    Ada.Record.Warmth = 15;
    ASSERT_TRUE(Until([&] { return Ada.IsSleepingInAssignedShelter(); }, 30)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.Warmth() > ColonyWarmthSystem::ColdWarmth; }, 30)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, ARestAgainstTheColdNeedsColdABedAndAWay)
{
    Ada.Record.Warmth = 35;
    EXPECT_FALSE(Ada.TryRequestShelterWarmthRest(Message));
    EXPECT_EQ(Message, "Ada is warm enough for normal work.");
    Ada.Record.Warmth = 30;
    EXPECT_FALSE(Ada.TryRequestShelterWarmthRest(Message));
    EXPECT_EQ(Message, "Ada needs an assigned Shelter before resting for warmth.");

    Build(BuildingKind::Shelter, {36, 30});
    Ada.Record.CarriedResourceAmount = 2;
    EXPECT_FALSE(Ada.TryRequestShelterWarmthRest(Message));
    EXPECT_EQ(Message, "Ada is storing carried supplies before taking another order.");
    Ada.Record.CarriedResourceAmount = 0;
    Enclose(TileOf(Ada));
    const std::string activity = Ada.CurrentActivity();
    EXPECT_FALSE(Ada.TryRequestShelterWarmthRest(Message));
    EXPECT_EQ(Message, "Ada cannot reach the assigned Shelter. Move it, or open a gate or path.");
    EXPECT_EQ(Ada.CurrentActivity(), activity);
    SetHour(Night);
    EXPECT_TRUE(Until([&] { return Ada.CurrentActivity() == "Cannot reach the assigned bed"; }, 20))
        << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverCannotPutItsLoadDownStillSleepsAndWarmsItself)
{
    Build(BuildingKind::Stockpile, {30, 34});
    Build(BuildingKind::Shelter, {36, 30});
    Build(BuildingKind::Hearth, {26, 30});
    Fill(ResourceKind::Wood);
    ASSERT_TRUE(Game.Warmth->TryStoke(Message)) << Message;
    Game.Inventory->Add(ResourceKind::Wood, 20, true);
    Ada.Record.CarriedResourceAmount = 3;
    Play(5);
    ASSERT_TRUE(Ada.HasBlockedResourceDelivery()) << Ada.CurrentActivity();

    Ada.Record.Warmth = 30;
    Play(12);
    EXPECT_EQ(Ada.CurrentActivity(), "Warming by the hearth");
    Play(16);
    Ada.Record.Warmth = 90;
    SetHour(Night);
    Play(40);
    EXPECT_TRUE(Ada.IsSleepingInAssignedShelter()) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.CarriedResourceAmount(), 3);

    Game.Inventory->Spend(900, 0, 0, 0, 0);
    SetHour(Morning);
    Play(20);
    EXPECT_EQ(Ada.CarriedResourceAmount(), 0) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, TheSeverelyIllWarmThemselvesAndStayInBedUntilTheyAreWell)
{
    Build(BuildingKind::Stockpile, {30, 34});
    Build(BuildingKind::Shelter, {36, 30});
    Build(BuildingKind::Hearth, {26, 30});
    Build(BuildingKind::Kitchen, {30, 26});
    Build(BuildingKind::Well, {34, 34});
    Game.Inventory->Restore(40, 0, 60, 0, 0, 0, 20, 0);
    ASSERT_TRUE(Game.Warmth->TryStoke(Message)) << Message;
    Rowan.SetWorkFocus(SettlerWorkFocus::Wood);
    Ada.SetWorkFocus(SettlerWorkFocus::Cooking);
    WorkAllDay(Ada);
    Play(2);
    ASSERT_EQ(Game.Cooking->ActiveCookId(), Ada.SettlerId()) << Ada.CurrentActivity();

    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 80, false));
    Ada.Record.Warmth = 30;
    Play(12);
    EXPECT_EQ(Game.Cooking->ActiveCookId(), "") << "others can cook";
    EXPECT_EQ(Ada.CurrentActivity(), "Warming by the hearth");

    Ada.Record.Warmth = 90;
    Play(35);
    EXPECT_TRUE(Ada.IsSleepingInAssignedShelter()) << Ada.CurrentActivity();
    Ada.Record.IllnessSeverity = 40;
    Play(50);
    EXPECT_TRUE(Ada.IsSleepingInAssignedShelter()) << "it could work, but is not well: " << Ada.CurrentActivity();

    // Nobody else fetches what it lacks.
    Rowan.Record.Thirst = 100;
    Ada.Record.Thirst = 20;
    Game.Inventory->Restore(40, 0, 60, 0, 0, 0, 0, 0);
    for (int seconds = 0; seconds < 90 && Ada.Thirst() < 50; ++seconds) Play(1);
    EXPECT_GT(Ada.Thirst(), 50) << Ada.CurrentActivity();
    Play(30);
    EXPECT_TRUE(Ada.IsSleepingInAssignedShelter()) << "after one load: " << Ada.CurrentActivity();

    Ada.SetWorkFocus(SettlerWorkFocus::Cooking);
    Play(26);
    EXPECT_EQ(Game.Cooking->ActiveCookId(), Ada.SettlerId()) << "an order goes before: " << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverIsSentToBedSleepsThereOnce)
{
    Build(BuildingKind::Stockpile, {30, 34});
    Build(BuildingKind::Shelter, {36, 30});
    WorkAllDay(Ada);
    // Wounded and cold, she would fall ill now and then.
    StateOf(Ada).NextIllnessCheck = 1e9;
    struct
    {
        std::function<void()> Before;
        const char* Answer;
    } const cases[] = {
        {[] {}, "goes to bed."},
        {[&] { Ada.Record.CarriedResourceAmount = 3; }, "goes to bed after storing 3 wood."},
        {[&] {
             WildlifeAgent& boar = PutAnimal(Game, WildlifeKind::Boar, Ada.Object().Position() + Vector3(3, 0, 0));
             EXPECT_TRUE(Ada.TryHunt(&boar, Message)) << Message;
         },
         "goes to bed after the fight."},
        {[&] { SendToBed(Ada); }, "sleeps on."},
        {[&] {
             StateOf(Ada).Begin(ResidentPause::Kind::Break, 60, {Doing::Resting, "Watching the wildlife"});
         },
         "goes to bed."},
        {[&] { Ada.Record.Warmth = 25; }, "goes to bed."},
    };
    for (const auto& [before, answer] : cases)
    {
        SCOPED_TRACE(answer);
        Place(Ada, Middle);
        Ada.Record.Warmth = Ada.Record.Energy = 90;
        before();
        Play(std::string_view(answer) == "sleeps on." ? 20 : 0.5);
        Ada.Record.Health = 50;
        Game.Inventory->Restore(0, 0, 60, 0, 0, 0, 60, 0);
        ASSERT_TRUE(Game.Services->TryTreatResident(&Ada, Message)) << Message;
        EXPECT_EQ(Message, std::string("Ada recovered 18 health for 2 food and ") + answer);

        ASSERT_TRUE(Until([&] { return Ada.IsSleepingInAssignedShelter(); }, 40)) << Ada.CurrentActivity();
        EXPECT_EQ(Ada.WorkReadinessReason(), "Recovering in bed");
        EXPECT_EQ(Ada.CarriedResourceAmount(), 0);
        Play(20);
        EXPECT_TRUE(Ada.IsSleeping()) << Ada.CurrentActivity();
        Ada.Record.Warmth = 90;
        Play(6);
        EXPECT_FALSE(IsBoundForBed(Ada)) << Ada.CurrentActivity();
    }
}

TEST_F(RestAndRoutine, OnlyPatientsAndWhoeverSleepsOutsideItsBedtimeRecoverInBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    Ada.ApplyRoutineTemplate(ResidentRoutineTemplate::Flexible);
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping() && Rowan.IsSleeping(); }, 30)) << Ada.CurrentActivity();
    for (SettlerAgent* resident : {&Ada, &Rowan})
    {
        EXPECT_EQ(resident->WorkReadinessReason(), "Resting during the scheduled sleep block");
        SendToBed(*resident);
        EXPECT_EQ(resident->WorkReadinessReason(), "Recovering in bed");
    }
    StateOf(Rowan).IsSentToBed = false;
    Rowan.ApplyRoutineTemplate(ResidentRoutineTemplate::NightWorker);
    EXPECT_EQ(Rowan.WorkReadinessReason(), "Recovering in bed");
}

TEST_F(RestAndRoutine, OnlyAnOrderThatIsAcceptedEndsTheWayToBed)
{
    Build(BuildingKind::Shelter, {44, 30});
    WorkAllDay(Ada);
    const GridPosition far{20, 20};
    Enclose(far);
    SendToBed(Ada);
    Play(1);
    Ada.BeginSocial({Doing::Talking, "Talking about bread"}, {}, 2, 2);
    Play(3);
    EXPECT_FALSE(Ada.TryMoveByPlayer(World.GetTile(far), Message));
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();

    Play(30);
    Place(Ada, Middle);
    SendToBed(Ada);
    Play(1);
    ASSERT_TRUE(Ada.TryMoveByPlayer(World.GetTile({26, 30}), Message)) << Message;
    EXPECT_FALSE(Until([&] { return IsBoundForBed(Ada); }, 10)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverHasSleptAsAPatientGoesOnWithItsOrder)
{
    Build(BuildingKind::Shelter, {36, 30});
    WorkAllDay(Ada);
    Rowan.SetOnExpedition(true);
    const PlacedBuilding& plan = Plan(BuildingKind::Workshop, {28, 34});
    ASSERT_TRUE(Ada.TryAssignConstruction(Game.Buildings->PlacedBuildings().back(), Message)) << Message;
    SendToBed(Ada);
    EXPECT_FALSE(Ada.ConstructionTarget());
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 20)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.ConstructionTarget() == &plan && Ada.IsBuildingByOrder(); }, 30))
        << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverCannotReachItsBedRestsOnTheSpot)
{
    Build(BuildingKind::Shelter, {36, 30});
    Enclose({36, 30});
    WorkAllDay(Ada);
    const GridPosition here = TileOf(Ada);
    Ada.Record.Health = 50;
    Game.Inventory->Restore(0, 0, 60, 0, 0, 0, 60, 0);
    ASSERT_TRUE(Game.Services->TryTreatResident(&Ada, Message)) << Message;
    EXPECT_EQ(Message, "Ada recovered 18 health for 2 food and rests on the spot.");
    Play(20);
    EXPECT_EQ(Ada.CurrentActivity(), "Resting for a while");
    EXPECT_EQ(TileOf(Ada), here);
    EXPECT_GT(Ada.Health(), 75);
    Play(10);
    EXPECT_NE(Ada.CurrentActivity(), "Resting for a while");
}

TEST_F(RestAndRoutine, MedicineWakesNobodyAndCallsNobodyBackFromItsWayToBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    for (const bool hasClinic : {false, true})
    {
        if (hasClinic) Build(BuildingKind::Clinic, {30, 34});
        for (const double seconds : {1, 20})
        {
            Place(Ada, Middle);
            Ada.StartIllness(IllnessKind::Fever, 80, false);
            Ada.Record.IllnessSeverity = 100;
            Play(seconds);
            const bool isAsleep = Ada.IsSleeping();
            EXPECT_EQ(isAsleep, seconds > 1) << Ada.CurrentActivity();
            Game.Production->GrantCrafted(CraftRecipeId::MedicinePack, 1);
            ASSERT_TRUE(Game.Services->TryTreatResident(&Ada, Message)) << Message;
            Frame();
            EXPECT_EQ(Ada.IsSleeping(), isAsleep) << Ada.CurrentActivity();
            EXPECT_TRUE(IsBoundForBed(Ada)) << Ada.CurrentActivity();
        }
    }
}

TEST_F(RestAndRoutine, WhoeverIsCuredOnABreakNoLongerRestsForItsIllness)
{
    for (const bool isTreated : {false, true})
    {
        Ada.StartIllness(IllnessKind::Fever, 10, false);
        SettlerBody(Ada).StartBreak(ResidentPause::Kind::Break);
        ASSERT_EQ(Ada.CurrentActivity(), "Resting with fever");
        std::string illness;
        if (isTreated) Ada.BeginSocial({Doing::Other, "Receiving clinic treatment"}, {}, 2, 2);
        if (isTreated) Ada.ApplyClinicTreatment(illness);
        else Ada.Record.IllnessSeverity = 0;
        Play(3);
        EXPECT_EQ(Ada.CurrentActivity(), "Resting for a while");
        StateOf(Ada).EndPauses();
    }
}

TEST_F(RestAndRoutine, NobodyTakesABreakOnItsWayToBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    StateOf(Ada).NextRequiredBreak = 0;
    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 80, false));
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping() || StateOf(Ada).Pause.IsBreak(); }, 20));
    EXPECT_TRUE(Ada.IsSleeping()) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, WhoeverGetsWorseInBedStaysThereUntilItIsWell)
{
    Build(BuildingKind::Shelter, {36, 30});
    Game.Inventory->Restore(0, 0, 60, 0, 0, 0, 60, 0);
    SetHour(Night);
    Play(15);
    ASSERT_TRUE(Ada.IsSleepingInAssignedShelter()) << Ada.CurrentActivity();
    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 80, false));
    Play(1);
    Ada.Record.IllnessSeverity = 40;
    Ada.Record.Health = 10;
    SetHour(Morning);
    Play(30);
    EXPECT_GT(Ada.Health(), 35) << "as on a medical break";
    EXPECT_TRUE(Ada.IsSleepingInAssignedShelter()) << Ada.CurrentActivity();
}

TEST(RestAcrossRestarts, TheIllStayInBed)
{
    BootedColony play(PrivateFolder::InMemory);
    LonelyColony colony;
    colony.Raise("PSOFHK");
    colony.Store(ResourceKind::Food, 0.25f);
    colony.Store(ResourceKind::Water, 0.25f);
    SettlerSaveData& record = *colony.Record.Settlers[0];
    record.Illness = IllnessKind::Fever;
    record.IllnessSeverity = 85;
    ASSERT_TRUE(Service::Save(colony.Record)) << Service::LastFailureReason();
    VantrethGame& game = play.Open();
    play.Step = 0.1;
    play.Play(20);
    ASSERT_TRUE(game.Settlers()[0]->IsSleepingInAssignedShelter()) << game.Settlers()[0]->CurrentActivity();
    game.Settlers()[0]->Record.IllnessSeverity = 40;
    ASSERT_TRUE(game.SaveNow());

    const SettlerAgent& ada = *play.Reopen().Settlers()[0];
    play.Play(30);
    EXPECT_TRUE(ada.IsSleepingInAssignedShelter()) << ada.CurrentActivity();
}

TEST(RestAcrossRestarts, OfTheIllWhoSleepAtNightOnlyTheSevereStayInBed)
{
    BootedColony play(PrivateFolder::InMemory);
    LonelyColony colony;
    colony.Raise("PSOFHK");
    colony.Store(ResourceKind::Food, 0.25f);
    colony.Store(ResourceKind::Water, 0.25f);
    colony.Record.WorldTimeOfDay = Night;
    for (const int number : {0, 1})
    {
        SettlerSaveData& record = *colony.Record.Settlers[static_cast<std::size_t>(number)];
        record.Illness = IllnessKind::Fever;
        record.IllnessSeverity = number == 0 ? 30 : 85;
    }
    ASSERT_TRUE(Service::Save(colony.Record)) << Service::LastFailureReason();
    play.Open();
    play.Step = 0.1;
    play.Play(25);

    VantrethGame& game = play.Reopen();
    const SettlerAgent& mild = *game.Settlers()[0];
    SettlerAgent& severe = *game.Settlers()[1];
    play.Play(5);
    ASSERT_TRUE(mild.IsSleeping() && severe.IsSleeping()) << mild.CurrentActivity() << ", " << severe.CurrentActivity();
    severe.Record.IllnessSeverity = 40;
    SetHourOf(game, Morning);
    for (int look = 0; look < 3; ++look)
    {
        play.Play(10);
        EXPECT_FALSE(mild.IsSleeping());
        EXPECT_TRUE(severe.IsSleeping()) << severe.CurrentActivity();
    }
}

TEST_F(RestAndRoutine, APlanForTheMildlyIllKeepsThemInNoBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 30, false));
    SetHour(Night);
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 30)) << Ada.CurrentActivity();
    Ada.CycleJobPriority(ResidentJobKind::Wood);
    Play(1);
    SetHour(Morning);
    Play(2);
    EXPECT_FALSE(Ada.IsSleeping()) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, NobodySleepsBesideATreeWhereItsHomeHasAFreeSide)
{
    Build(BuildingKind::Shelter, {36, 30});
    WorldTile *bedside = nullptr, *next = nullptr;
    bool isShelter = false;
    ASSERT_TRUE(Game.Housing->TryFindAssignedRestTile(Ada, bedside, isShelter));
    Grow(ResourceKind::Wood, bedside->Grid());
    ASSERT_TRUE(Game.Housing->TryFindAssignedRestTile(Ada, next, isShelter));
    EXPECT_FALSE(next->Resource());
}

TEST_F(RestAndRoutine, AWorkshopDemolishedUnderItsWorkerLeavesTheNextOneFree)
{
    PlacedBuilding& workshop = Build(BuildingKind::Workshop, {30, 34});
    for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food}) Fill(kind);
    ASSERT_TRUE(Game.Production->TryQueue(0, Message)) << Message;
    Ada.SetWorkFocus(SettlerWorkFocus::Industry);
    Play(2);
    ASSERT_EQ(Game.Production->ActiveWorkerName(), "Ada");

    Game.Buildings->Demolish(&workshop, Message);
    Frame();
    EXPECT_EQ(Game.Production->ActiveWorkerName(), "Awaiting a resident");
    Ada.SetWorkFocus(SettlerWorkFocus::Stone);
    Build(BuildingKind::Workshop, {36, 34});
    Rowan.SetWorkFocus(SettlerWorkFocus::Industry);
    Play(2);
    EXPECT_EQ(Game.Production->ActiveWorkerName(), "Rowan");
}

TEST_F(RestAndRoutine, WhoeverHasNoBedWorksThroughAFlexibleNight)
{
    Build(BuildingKind::Stockpile, {30, 34});
    Grow(ResourceKind::Wood, {32, 30}, 30);
    Ada.Record.ScheduleBlocks.assign(ScheduleSlotCount, static_cast<int>(ResidentScheduleMode::Unrestricted));
    StateOf(Ada).NextRequiredBreak = 1e9;
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    SetHour(Night);
    const auto isSentToRest = [&] { return Ada.CurrentActivity().starts_with("Exhausted"); };
    EXPECT_FALSE(Until(isSentToRest, 40)) << "her energy is " << Ada.Energy();
}

TEST_F(RestAndRoutine, WhoeverTalksOrCaresOnABreakGoesOnWithItAfterwards)
{
    const auto careForChild = [this] {
        std::string answer;
        EXPECT_TRUE(Ada.BeginFamilyCare({Doing::Other, "Comforting Lyra"}, {}, {}, 1, 1, answer)) << answer;
    };
    const std::function<void()> company[] = {[this] {
                                                 Ada.BeginSocial({Doing::Talking, "Talking about bread"}, {}, 6, 6);
                                             },
                                             careForChild};
    for (const auto& begin : company)
    {
        StateOf(Ada).Begin(ResidentPause::Kind::MedicalBreak, 12, {Doing::Resting, "Watching the wildlife"});
        Play(1);
        begin();
        Play(4);
        EXPECT_NE(Ada.CurrentActivity(), "Watching the wildlife");
        Play(3);
        EXPECT_EQ(Ada.CurrentActivity(), "Watching the wildlife");
        EXPECT_EQ(StateOf(Ada).Pause.Is, ResidentPause::Kind::MedicalBreak) << "it heals on as before";
        Play(6);
        EXPECT_FALSE(StateOf(Ada).IsAtRest()) << Ada.CurrentActivity();
    }
}

TEST_F(RestAndRoutine, TheHomelessSayWhyTheyTakeOneBreakAfterTheOther)
{
    WorkAllDay(Ada);
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    Ada.Record.Energy = 20;
    EXPECT_TRUE(Until([&] { return StateOf(Ada).Pause.IsBreak(); }, 5));
    EXPECT_EQ(Ada.CurrentActivity(), "Exhausted — needs a home or bed");

    Build(BuildingKind::Shelter, {36, 30});
    EXPECT_TRUE(Until([&] { return !Ada.CurrentActivity().starts_with("Exhausted"); }, 30));
    EXPECT_TRUE(Until([&] { return Ada.Energy() > 40; }, 60)) << Ada.CurrentActivity();
}

TEST_F(RestAndRoutine, TheFirstShelterGoesBeforeTheWood)
{
    Build(BuildingKind::Stockpile, {30, 34});
    ResourceNode& tree = Grow(ResourceKind::Wood, {32, 30});
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
    Teach(Game, Lesson::Shelter);
    const PlacedBuilding& home = Plan(BuildingKind::Shelter, {36, 30});
    Frame();
    Frame();
    EXPECT_EQ(Ada.ConstructionTarget(), &home) << Ada.CurrentActivity();
    EXPECT_FALSE(tree.IsQueued());
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
}

TEST_F(RestAndRoutine, MarkedTreesDoNotKeepTheFirstShelterWaiting)
{
    Build(BuildingKind::Stockpile, {30, 34});
    Teach(Game, Lesson::Wood);
    for (const int x : {26, 28, 30, 32, 34, 36})
        ASSERT_TRUE(Game.JobBoard->Queue(&Grow(ResourceKind::Wood, {x, 26}, 20), Message)) << Message;
    ASSERT_TRUE(Until([&] { return Game.WoodGatheredLifetime >= BeginnerTutorialSystem::GatherWoodTarget; }, 60));
    Teach(Game, Lesson::Shelter);
    const PlacedBuilding& home = Plan(BuildingKind::Shelter, {36, 32});
    const auto builds = [&](const SettlerAgent& resident) { return resident.ConstructionTarget() == &home; };
    EXPECT_TRUE(Until([&] { return builds(Ada) || builds(Rowan); }, 25))
        << Ada.CurrentActivity() << ", " << Rowan.CurrentActivity();
    // One is enough.
    Play(5);
    EXPECT_NE(builds(Ada), builds(Rowan));
}

TEST_F(RestAndRoutine, ADutyThatEndsLeavesNoMarkedTreeBehind)
{
    Build(BuildingKind::Stockpile, {30, 34});
    ResourceNode& tree = Grow(ResourceKind::Wood, {34, 30});
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
    Play(0.5);
    Ada.BeginSocial({Doing::Talking, "Talking"}, {}, 2, 2);
    EXPECT_TRUE(tree.IsQueued());
    Ada.SetWorkFocus(SettlerWorkFocus::Stone);
    EXPECT_FALSE(tree.IsQueued());
}

TEST_F(RestAndRoutine, OneWeaponGoesBackForTheOther)
{
    const auto stock = [&] {
        return Game.Production->CraftedCount(CraftRecipeId::HuntingBow) * 10 +
               Game.Production->CraftedCount(CraftRecipeId::IronSword);
    };
    EXPECT_FALSE(Ada.TryToggleIronSword(Message));
    EXPECT_EQ(Message, "Forge an iron sword in the Workshop first.");
    Game.Production->GrantCrafted(CraftRecipeId::HuntingBow, 1);
    Game.Production->GrantCrafted(CraftRecipeId::IronSword, 1);
    EXPECT_TRUE(Ada.TryToggleIronSword(Message));
    EXPECT_TRUE(Ada.TryToggleHuntingBow(Message));
    EXPECT_EQ(Message, "Ada equipped a hunting bow for ranged attacks.");
    EXPECT_EQ(Ada.LoadoutSummary(), "Hunting bow • No armor");
    EXPECT_EQ(stock(), 1);

    const Handle<ProductionSystem> workshop = std::exchange(Game.Production, nullptr);
    EXPECT_FALSE(Ada.TryToggleHuntingBow(Message));
    EXPECT_EQ(Message, "The Workshop cannot take it back yet.");
    EXPECT_TRUE(Ada.HasHuntingBow());
    Game.Production = workshop;
    EXPECT_TRUE(Ada.TryToggleHuntingBow(Message));
    EXPECT_EQ(Message, "Ada returned the hunting bow to Workshop stock.");
    EXPECT_EQ(stock(), 11);
}
}
}
