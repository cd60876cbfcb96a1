/*
 * Plays short stretches of game time and checks how a resident's needs, health and illnesses move.
 * Each test settles somebody with chosen values, sets the stock, weather or shelter around them,
 * then lets Frame or Play run the simulation and reads the result back. A Talk or Sleep pause of
 * 1e9 seconds is used to hold the resident still, so that the rates can be measured without
 * errands in between. The tests write straight into the resident's record and state, which the
 * simulation goes on using in the next frame.
 */
#include "game/society/ColonyChronicleSystem.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "tests/game/residents/ResidentFixture.h"

namespace Vantreth
{
namespace
{
TEST_F(ResidentTest, HungerAndThirstCostHealthOnlyAfterTheLessons)
{
    // An empty stock keeps her from eating or drinking, so the values after the frame come from
    // the lesson's lower limits alone.
    Game.Inventory->Restore(0, 0, 0, 0, 0, 0, 0, 0);
    Teach(Lesson::Wood);
    // All four start at 1, far below what the lesson allows; one frame lifts each to its own
    // limit, for example hunger from 1 to 36.
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.Hunger = r.Thirst = r.Energy = r.Health = 1; });
    Frame();
    EXPECT_EQ(ada.Hunger(), 36);
    EXPECT_EQ(ada.Thirst(), 38);
    EXPECT_NEAR(ada.Energy(), 34, 0.1);
    EXPECT_EQ(ada.Health(), 72);

    Teach(Lesson::Over);
    ada.Record.Hunger = ada.Record.Thirst = 0;
    ada.Record.Health = 80;
    // The long pause keeps her from looking after herself while hunger and thirst stand at 0.
    StateOf(ada).Begin(ResidentPause::Kind::Talk, 1e9, {Doing::Talking, "Talking"});
    Play(10);
    // Both needs at 0 together cost 0.7 health a second, so ten seconds take 7 from 80.
    EXPECT_NEAR(ada.Health(), 80 - 7, 0.2);
    // Two starts, one on each side of the limit of 26. From 28 the loss would lead to 21 but stops
    // at 26; from 20 nothing is lost, and nothing is raised to 26 either.
    for (const float health : {28, 20})
    {
        ada.Record.Health = health;
        Play(10);
        EXPECT_EQ(ada.Health(), std::min(health, 26.0f)) << "it leaves the strength to fetch water";
    }
}

TEST_F(ResidentTest, WhoeverIsHungryOrThirstyTakesFromTheStock)
{
    // One unit of food and one of water, just enough for a single meal and a single drink.
    Game.Inventory->Restore(0, 0, 1, 0, 0, 0, 1, 0);
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.Hunger = 30, r.Thirst = 38; });
    Frame();
    // The meal brings 38 hunger points (30 to 68) and the drink 52 thirst points (38 to 90), both
    // within one frame.
    EXPECT_NEAR(ada.Hunger(), 68, 0.1);
    EXPECT_NEAR(ada.Thirst(), 90, 0.1);
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), 0);
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Water), 0);
    EXPECT_TRUE(WantsSave());

    // Far hungrier than before, but the stock is used up, so both values can only sink below 10.
    ada.Record.Hunger = ada.Record.Thirst = 10;
    Play(20);
    EXPECT_LT(std::max(ada.Hunger(), ada.Thirst()), 10) << "there is nothing left";
}

TEST_F(ResidentTest, ColdNeedsBadWeatherAndIsToldOnce)
{
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.Warmth = 21; });
    Play(4);
    // Without a weather system warmth rises slowly, by 0.14 in four seconds, which makes 21.14 the
    // start of the next measurement.
    EXPECT_NEAR(ada.Warmth(), 21 + 4 * 0.035, 0.05);
    Add<WeatherSystem>(Game.Weather).Configure(Game);
    Game.Weather->SetWeather(WeatherKind::ColdSnap, 1e9);
    // Takes away any message still waiting, so that the one read below must come from the cold.
    Toast();
    Play(10);
    // The cold snap takes 0.24 a second, ten seconds lead from 21.14 to about 18.74, and the
    // warning falls within that stretch.
    EXPECT_NEAR(ada.Warmth(), 21.14 - 10 * 0.24, 0.2);
    EXPECT_EQ(Toast(), "Ada is freezing. A burning hearth or a bed in a Shelter helps.");
    Play(2);
    EXPECT_EQ(Toast(), "");
}

TEST_F(ResidentTest, AnIllnessFollowsItsCare)
{
    SettlerAgent& ada = Settle("Ada");
    // An illness of kind None is refused, even with a severity given.
    EXPECT_FALSE(ada.StartIllness(IllnessKind::None, 30, true));
    ASSERT_TRUE(ada.StartIllness(IllnessKind::WoundInfection, 3, true));
    EXPECT_EQ(Toast(), "Ada is ill: wound infection. Rest, warmth, food, and water help.");
    // A severity of 3 was asked for, but an illness starts with at least 8.
    EXPECT_EQ(ada.IllnessSeverity(), 8);
    // A second illness does not replace the first, however severe it is.
    EXPECT_FALSE(ada.StartIllness(IllnessKind::Fever, 90, true));
    // The return value is the severity taken away: 8 less 7 leaves 1.
    EXPECT_EQ(ada.ReceiveSupportedRest(), 7);
    EXPECT_EQ(ada.IllnessSeverity(), 1);

    Play(10);
    // At work the illness grows by 0.06 a second, from 1 to 1.6 in ten seconds.
    EXPECT_NEAR(ada.IllnessSeverity(), 1.6f, 0.05) << "it works though it is ill";
    // The pause counts as rest, which turns the illness from growing to shrinking.
    StateOf(ada).Begin(ResidentPause::Kind::Talk, 1e9, {Doing::Talking, "Talking"});
    ada.Record.Hunger = 40;
    Play(28);
    EXPECT_FALSE(ada.IsIll()) << "rest has overcome it, though it is hungry";
    EXPECT_EQ(ada.LatestMemorySummary(), "Recovered - Rest and steady supplies overcame the wound infection.");
    EXPECT_EQ(ada.HealthCondition(), "Healthy - clinic protected");
    // Recovering by rest also leaves protection behind, here about 120 seconds; the tolerance
    // covers the time played since the recovery.
    EXPECT_NEAR(ada.IllnessProtectionRemainingSeconds(), 120, 20);

    std::string condition;
    // Treatment is refused to somebody who is not ill.
    EXPECT_FALSE(ada.ApplyClinicTreatment(condition));
    // The protection left from the recovery does not stop an illness that is started directly.
    ada.StartIllness(IllnessKind::Fever, 80, false);
    EXPECT_TRUE(ada.ApplyClinicTreatment(condition));
    EXPECT_EQ(condition, "Fever");
    // Treatment sets the protection to 240 seconds, and no time has passed since, so the value is
    // exact.
    EXPECT_EQ(ada.IllnessProtectionRemainingSeconds(), 240);
}

TEST_F(ResidentTest, TheColdAndHungryFallIllBeforeOthers)
{
    // Counts how many of 300 illness checks strike at a given level of warmth, hunger and thirst.
    // Everything a frame may change is set back before each check, so that the checks do not
    // influence each other.
    const auto countIll = [this](float need) {
        int ill = 0;
        SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) { r.Health = 50; });
        for (int check = 0; check < 300; ++check)
        {
            ada.Record.Warmth = ada.Record.Hunger = ada.Record.Thirst = need;
            ada.Record.Illness = IllnessKind::None;
            ada.Record.IllnessProtectionEndsUnix = 0;
            // A due time of 0 has passed long ago, so the next frame makes a check instead of
            // waiting for its turn.
            StateOf(ada).NextIllnessCheck = 0;
            StateOf(ada).Begin(ResidentPause::Kind::Talk, 1e9, {Doing::Talking, "Talking"});
            Frame();
            ill += ada.IsIll();
        }
        // The next call settles an Ada of its own, so this one has to go first.
        ada.Object().Destroy();
        return ill;
    };
    Game.Inventory->Restore(0, 0, 0, 0, 0, 0, 0, 0);
    // Chances of 0.012 and of 0.21.
    EXPECT_LT(countIll(90), 15);
    // On average 300 checks give about 4 cases at 0.012 and 63 at 0.21, so both limits leave wide
    // room for chance.
    EXPECT_GT(countIll(6), 35);
}

TEST_F(ResidentTest, WhoeverSleepsIsUnderTheRoofOfItsBed)
{
    Game.Inventory->Restore(100, 0, 0, 0, 0, 0, 0, 0);
    SettlerAgent& ada = Settle("Ada");
    bool isComplete = false;
    // Four tiles, two by two, form the room. Each roof is planned, then claimed by Ada, then
    // finished with one large contribution, as each step builds on the one before.
    for (const GridPosition tile : {GridPosition{31, 30}, {32, 30}, {31, 31}, {32, 31}})
    {
        const int roof = WorldGrid::ToTileId(tile);
        ASSERT_TRUE(Game.World->TryPlanRoof(*Game.World->GetTile(tile)));
        ASSERT_TRUE(Game.World->TryClaimRoofPlan(&ada, roof));
        ASSERT_TRUE(Game.World->ContributeRoofWork(roof, &ada, 1000, isComplete));
    }
    // Two walls on each of the four sides close the room; the corner tiles stay empty.
    for (const GridPosition tile :
         {GridPosition{30, 30}, {30, 31}, {33, 30}, {33, 31}, {31, 29}, {32, 29}, {31, 32}, {32, 32}})
        AddBuilding(BuildingKind::WoodenWall, Game.World->GetStandingPosition(tile));
    Add<RoofRoomSystem>(Game.RoofRooms).Configure(Game);
    Add<WeatherSystem>(Game.Weather).Configure(Game);

    // She stands in the open all the time.
    SettlerSaveData& record = ada.Record;
    // Offsets from her body to the bed: zero leaves her where she stands, the other leads to the
    // roofed tile {31, 30}.
    const Vector3 open{0, 0, 0}, room = Game.World->GetStandingPosition({31, 30}) - ada.Object().Position();
    // Puts her to sleep with the same warmth and comfort every time, so that two calls differ only
    // in where the bed is.
    const auto sleepIn = [&](const Vector3& bed) {
        record.Warmth = 80;
        record.Comfort = 50;
        StateOf(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
        StateOf(ada).Bed.BodyOffset = bed;
    };
    sleepIn(open);
    const float mood = ada.MoodScore();
    sleepIn(room);
    EXPECT_NEAR(ada.MoodScore(), mood + 3, 0.01);

    Game.Weather->SetWeather(WeatherKind::ColdSnap, 1e9);
    Play(10);
    // Under the roof only 12 percent of the cold gets through: 0.288 in ten seconds, against 2.4
    // in the open.
    EXPECT_NEAR(ada.Warmth(), 80 - 10 * 0.24 * 0.12, 0.1);
    EXPECT_GT(ada.Comfort(), 53);
    sleepIn(open);
    Play(10);
    EXPECT_NEAR(ada.Warmth(), 80 - 10 * 0.24, 0.1);
    EXPECT_LT(ada.Comfort(), 47);

    Game.Weather->SetWeather(WeatherKind::LightRain, 1e9);
    // Works like the count in the test above, but asleep, in rain, and with the bed as the only
    // difference.
    const auto countIll = [&](const Vector3& bed) {
        int ill = 0;
        for (int check = 0; check < 300; ++check)
        {
            sleepIn(bed);
            // Has to follow sleepIn, which would put warmth back to 80.
            record.Warmth = record.Hunger = record.Thirst = 6;
            record.Illness = IllnessKind::None;
            StateOf(ada).NextIllnessCheck = 0;
            Frame();
            ill += ada.IsIll();
        }
        return ill;
    };
    // Chances of 0.11 and of 0.23.
    EXPECT_LT(countIll(room), 50);
    // The averages are about 33 cases in the room and 69 in the open, so 50 lies between them.
    EXPECT_GT(countIll(open), 50);
}
}
}
