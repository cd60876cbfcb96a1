#include "engine/core/Time.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/residents/SettlerBody.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
struct FightsAndPace : PeopleAtWork
{
    WildlifeAgent& PutTiger(GridPosition tile)
    {
        return PutAnimal(Game, WildlifeKind::Tiger, World.GetStandingPosition(tile));
    }
};
}

TEST_F(FightsAndPace, EachWeaponHasItsReachItsPaceAndItsForce)
{
    struct Weapon
    {
        bool IsBow, IsSword;
        float Reach, Seconds, Damage;
    };
    constexpr Weapon Weapons[] = {
        {false, false, 1.15f, 1.05f, 24}, {true, false, 4.6f, 0.9f, 22}, {false, true, 1.28f, 0.82f, 34}};
    Step = 0.01;
    Ada.Record.Level = 11;
    Ada.Record.GuardianRank = 2;
    for (const Weapon& weapon : Weapons)
    {
        Ada.Record.HasHuntingBow = weapon.IsBow;
        Ada.Record.HasIronSword = weapon.IsSword;
        Place(Ada, Middle);
        WildlifeAgent& tiger = PutTiger({36, 30});
        const auto loses = [&](float before) { return Until([&] { return tiger.Health() < before; }, 15); };
        ASSERT_TRUE(Ada.TryHunt(&tiger, Message)) << Message;
        ASSERT_TRUE(loses(tiger.MaxHealth())) << Ada.CurrentActivity();
        const double firstBlow = Time::Scaled();
        EXPECT_NEAR(glm::distance(Ada.Object().Position(), tiger.Object().Position()), weapon.Reach, 0.1f);
        EXPECT_NEAR(tiger.MaxHealth() - tiger.Health(), weapon.Damage * 1.2f * SettlerState::Of(Ada).CombatMultiplier,
                    0.01f);
        ASSERT_TRUE(loses(tiger.Health()));
        EXPECT_NEAR(Time::Scaled() - firstBlow, weapon.Seconds, 0.011);
        tiger.Object().Destroy();
    }
}

TEST_F(FightsAndPace, AttackersFallOneAfterTheOther)
{
    Ada.Record.HasIronSword = true;
    Rowan.SetUpdating(false);
    for (int i = 0; i < 4; ++i)
    {
        const Vector3 place = Ada.Object().Position() + Vector3(0.9f, 0, 0.3f * static_cast<float>(i) - 0.45f);
        RaiderSaveData record;
        record.X = place.x;
        record.Y = place.y;
        record.Z = place.z;
        record.Health = 5;
        Game.Raiders->Spawn(record).SetUpdating(false);
    }
    const double begin = Time::Scaled();
    ASSERT_TRUE(Game.Raiders->RallyResidents(Message)) << Message;
    ASSERT_TRUE(Until([&] { return Game.Raiders->ActiveCount() == 0; }, 20)) << Ada.CurrentActivity();
    EXPECT_GT(Time::Scaled() - begin, 3 * 0.82);
}

TEST_F(FightsAndPace, TwoWhoSeekEachOtherAroundAWallMeet)
{
    for (int x = 26; x <= 35; ++x) World.GetTile({x, 30})->SetOccupied(true);
    Place(Ada, {30, 31});
    WildlifeAgent& tiger = PutTiger({31, 29});
    ASSERT_TRUE(Ada.TryHunt(&tiger, Message)) << Message;
    // Whichever way she takes, it comes from the other side.
    EXPECT_TRUE(Until(
        [&] {
            const int x = TileOf(Ada).X;
            if (x == 30 || x == 31) tiger.Object().SetPosition(World.GetStandingPosition({61 - x, 29}));
            return tiger.Health() < tiger.MaxHealth();
        },
        40))
        << Ada.CurrentActivity() << " " << TileOf(Ada).X;
}

TEST_F(FightsAndPace, BehindClosedWallsTheyAwaitTheAttackerWhereItComes)
{
    for (int x = -4; x <= 4; ++x)
        for (int z = -4; z <= 4; ++z)
            if (std::max(std::abs(x), std::abs(z)) == 4)
                World.GetTile({Middle.X + x, Middle.Z + z})->SetOccupied(true, true);
    RaiderAgent& raider = SceneObject::Create("Raider").Add<RaiderAgent>();
    raider.Object().SetPosition(World.GetStandingPosition({40, 31}));
    ASSERT_TRUE(Ada.TryDefendAgainst(&raider, Message)) << Message;
    EXPECT_TRUE(Until([&] { return TileOf(Ada) == GridPosition{33, 31}; }, 8)) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, WhoeverIsStruckAtRestDefendsItselfAndTheIllGoBackToBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    ASSERT_TRUE(Ada.StartIllness(IllnessKind::Fever, 80, false));
    ASSERT_TRUE(Until([&] { return Ada.IsSleeping(); }, 20));
    const auto defendsItself = [&] {
        // Once it is defeated, only a carcass is left.
        const Handle<WildlifeAgent> tiger = &PutTiger(TileOf(Ada));
        Ada.TakeDamage(5, tiger);
        const bool isSafe = Until([&] { return !tiger || tiger->IsDefeated; }, 20);
        if (tiger) tiger->Object().Destroy();
        return isSafe;
    };
    EXPECT_TRUE(defendsItself()) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 20)) << Ada.CurrentActivity();

    // Also whoever is well enough to be called, and to dress what it has killed.
    Ada.Record.IllnessSeverity = 40;
    const Handle<WildlifeAgent> tiger = &PutTiger({34, 32});
    ASSERT_TRUE(Ada.TryHunt(tiger, Message)) << Message;
    EXPECT_TRUE(Until([&] { return !tiger || tiger->IsDefeated; }, 20)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 10)) << Ada.CurrentActivity();

    for (const auto rest : {ResidentPause::Kind::Break, ResidentPause::Kind::Warmth})
    {
        SettlerBody(Ada).Wake({});
        SettlerState::Of(Ada).Begin(rest, 1e9, {Doing::Resting, "Resting for a while"});
        EXPECT_TRUE(defendsItself()) << Ada.CurrentActivity();
    }
}

TEST_F(FightsAndPace, NobodySleepsOnBesideSomebodyWhoIsAttacked)
{
    Place(Rowan, {31, 30});
    SettlerState::Of(Rowan).Begin(ResidentPause::Kind::Break, 1e9, {Doing::Resting, "Resting for a while"});
    WildlifeAgent& tiger = PutTiger({30, 31});
    // Only whoever has just been sent elsewhere leaves her alone.
    SettlerState::Of(Rowan).RoutineWaitsUntil = 1e9;
    Ada.TakeDamage(5, &tiger);
    EXPECT_FALSE(Rowan.HasCombatTarget());
    SettlerState::Of(Rowan).RoutineWaitsUntil = 0;
    Ada.TakeDamage(5, &tiger);
    EXPECT_TRUE(Until([&] { return Rowan.CurrentActivity() == "Fighting Tiger"; }, 2)) << Rowan.CurrentActivity();
}

TEST_F(FightsAndPace, NobodyDressesGameWhileTheNextAttackerStandsBesideIt)
{
    const Handle<WildlifeAgent> first = &PutTiger({31, 30}), second = &PutTiger({33, 30});
    Place(Rowan, {32, 31});
    Ada.TakeDamage(5, first);
    EXPECT_TRUE(Until([&] { return !first || first->IsDefeated; }, 20)) << Ada.CurrentActivity();
    for (const SettlerAgent* fighter : {&Ada, &Rowan})
        EXPECT_EQ(fighter->WorkObject(), &second->Object()) << fighter->CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.IsFieldDressing() || Rowan.IsFieldDressing(); }, 20));
    EXPECT_FALSE(second);

    // Nor while raiders are inside.
    const Handle<WildlifeAgent> third = &PutTiger({31, 30});
    RaiderSaveData record;
    record.X = 20;
    Game.Raiders->Spawn(record).SetUpdating(false);
    Ada.TakeDamage(5, third);
    EXPECT_TRUE(Until([&] { return !third || third->IsDefeated; }, 20)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Game.Raiders->ActiveCount() == 0; }, 40)) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, WhoeverHasRunIntoItsOpponentStepsBack)
{
    WildlifeAgent& tiger = PutTiger(Middle);
    Ada.TakeDamage(5, &tiger);
    Play(1);
    EXPECT_GT(glm::distance(Ada.Object().Position(), tiger.Object().Position()), 0.7f);
}

TEST_F(FightsAndPace, WhoeverIsStruckInATalkEndsItUnlessItIsDown)
{
    WildlifeAgent& tiger = PutTiger({31, 30});
    Ada.BeginSocial({Doing::Talking, "Talking about bread"}, tiger.Object().Position(), 1000, 1000);
    Ada.TakeDamage(5, &tiger);
    EXPECT_TRUE(Until([&] { return tiger.Health() < tiger.MaxHealth(); }, 3)) << Ada.CurrentActivity();
    Ada.TakeDamage(200, &tiger);
    Ada.TakeDamage(5, &tiger);
    Frames(1);
    EXPECT_EQ(Ada.CurrentActivity(), "Recovering from wounds");
}

TEST_F(FightsAndPace, AfterAFightThatOthersHaveWonNobodyRunsOnToWhereItWas)
{
    Build(BuildingKind::Stockpile, {27, 33});
    Ada.Record.CarriedResourceKind = ResourceKind::Wood;
    Ada.Record.CarriedResourceAmount = 3;
    Frames(2);
    const Handle<RaiderAgent> raider = &SceneObject::Create("Raider").Add<RaiderAgent>();
    raider->Object().SetPosition(World.GetStandingPosition({52, 30}));
    ASSERT_TRUE(Ada.TryDefendAgainst(raider, Message)) << Message;
    Play(3);
    const int reached = TileOf(Ada).X;
    EXPECT_GT(reached, 32);
    raider->Object().Destroy();
    Play(1);
    EXPECT_LE(TileOf(Ada).X, reached) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, WhoeverIsTooBadlyHurtForWorkRecoversInBed)
{
    Build(BuildingKind::Shelter, {36, 30});
    Ada.Record.Health = 5;
    EXPECT_TRUE(Until([&] { return Ada.IsSleeping(); }, 40)) << Ada.CurrentActivity();
    // As fast as on a medical break, but out of the way of the next predator.
    EXPECT_TRUE(Until([&] { return Ada.Health() > 26; }, 25)) << Ada.Health();
    EXPECT_TRUE(Until([&] { return !Ada.IsSleeping(); }, 25)) << Ada.Health();
}

TEST_F(FightsAndPace, WhoeverWasCalledFarAwayIdlesAtHomeAgain)
{
    const auto fightAt = [&](GridPosition tile) {
        const Handle<RaiderAgent> raider = &SceneObject::Create("Raider").Add<RaiderAgent>();
        raider->Object().SetPosition(World.GetStandingPosition(tile));
        ASSERT_TRUE(Ada.TryDefendAgainst(raider, Message)) << Message;
        ASSERT_TRUE(Until([&] { return !raider; }, 40)) << Ada.CurrentActivity();
    };
    const auto spends = [&](ResidentScheduleMode day) {
        Ada.Record.ScheduleBlocks.assign(ScheduleSlotCount, static_cast<int>(day));
    };
    // At night her home is walled off.
    Enclose({20, 20});
    Build(BuildingKind::Shelter, {20, 20});
    for (const ResidentScheduleMode day :
         {ResidentScheduleMode::Recreation, ResidentScheduleMode::Work, ResidentScheduleMode::Sleep})
    {
        spends(day);
        Place(Ada, Middle);
        fightAt({45, 30});
        EXPECT_TRUE(Until([&] { return TileOf(Ada) == Middle; }, 20)) << Ada.CurrentActivity();
        Play(25);
    }
    // Also whoever has no bed and takes break after break.
    Ada.Record.Energy = 5;
    fightAt({45, 30});
    EXPECT_TRUE(Until([&] { return TileOf(Ada) == Middle; }, 30)) << Ada.CurrentActivity();
    Play(25);
    Ada.Record.Energy = 100;
    // Whoever was attacked out there, and is at home by now, stays.
    Place(Ada, {45, 30});
    fightAt({46, 30});
    Place(Ada, {31, 30});
    Play(3);
    EXPECT_EQ(TileOf(Ada), (GridPosition{31, 30})) << Ada.CurrentActivity();
    Play(25);
    // A few steps are not worth it.
    Place(Ada, Middle);
    fightAt({33, 30});
    Play(3);
    EXPECT_NE(TileOf(Ada), Middle);
}

TEST_F(FightsAndPace, WhoeverIsStruckOnTheHuntTurnsToTheAttacker)
{
    Build(BuildingKind::Stockpile, {27, 33});
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({44, 30}));
    ASSERT_TRUE(Ada.TryHunt(&deer, Message)) << Message;
    WildlifeAgent& tiger = PutTiger({31, 30});
    Ada.TakeDamage(5, &tiger);
    EXPECT_TRUE(Until([&] { return tiger.Health() < tiger.MaxHealth(); }, 5)) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, WhoeverIsCalledOnABreakComesAtOnce)
{
    WildlifeAgent& tiger = PutTiger({34, 30});
    SettlerState::Of(Ada).Begin(ResidentPause::Kind::Break, 1000, {Doing::Resting, "Resting for a while"});
    ASSERT_TRUE(Ada.TryHunt(&tiger, Message)) << Message;
    EXPECT_TRUE(Until([&] { return tiger.Health() < tiger.MaxHealth(); }, 8)) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, WhoeverIsAboutToCollapseDrinksBeforeItRunsAfterARaider)
{
    Build(BuildingKind::Well, {27, 30});
    Build(BuildingKind::Stockpile, {27, 33});
    Game.Inventory->SpendUpTo(ResourceKind::Water, 1000000);
    Ada.Record.Thirst = 3;
    const Handle<RaiderAgent> raider = &SceneObject::Create("Raider").Add<RaiderAgent>();
    raider->Object().SetPosition(World.GetStandingPosition({48, 30}));
    ASSERT_TRUE(Ada.TryDefendAgainst(raider, Message)) << Message;
    EXPECT_TRUE(Until([&] { return Ada.Thirst() > 40; }, 60)) << Ada.CurrentActivity();
    ASSERT_TRUE(raider) << "she has run after it first";

    // Whoever is upon it is fought at once.
    Game.Inventory->SpendUpTo(ResourceKind::Water, 1000000);
    Ada.Record.Thirst = 3;
    raider->Object().SetPosition(Ada.Object().Position() + Vector3(3, 0, 0));
    ASSERT_TRUE(Ada.TryDefendAgainst(raider, Message)) << Message;
    EXPECT_TRUE(Until([&] { return !raider; }, 4)) << Ada.CurrentActivity();
}

TEST_F(FightsAndPace, NobodyDiesOfItsWounds)
{
    WildlifeAgent& tiger = PutTiger({31, 30});
    Ada.TakeDamage(-5, &tiger);
    EXPECT_EQ(Ada.Health(), 100);
    EXPECT_FALSE(Ada.HasCombatTarget());
    Ada.Record.HasPaddedArmor = true;
    Ada.TakeDamage(20, &tiger);
    EXPECT_NEAR(Ada.Health(), 87, 0.01f);
    EXPECT_TRUE(Ada.HasCombatTarget());

    // A medicine pack helps in time, but not whoever is down already.
    Game.Production->GrantCrafted(CraftRecipeId::MedicinePack, 1);
    Ada.Record.HasPaddedArmor = false;
    Ada.Record.Health = 40;
    Ada.TakeDamage(20, nullptr);
    EXPECT_NEAR(Ada.Health(), 50, 0.01f);
    EXPECT_EQ(Game.Production->CraftedCount(CraftRecipeId::MedicinePack), 0);
    Ada.TakeDamage(200, &tiger);
    EXPECT_EQ(Ada.Health(), 25);
    EXPECT_EQ(Ada.CurrentActivity(), "Recovering from wounds");
    EXPECT_FALSE(Ada.HasCombatTarget());

    RaiderAgent& raider = SceneObject::Create("Raider").Add<RaiderAgent>();
    raider.Object().SetPosition(World.GetStandingPosition({31, 30}));
    Rowan.TakeRaiderDamage(200, &raider);
    EXPECT_EQ(Rowan.Health(), 22);
    EXPECT_EQ(Rowan.CurrentActivity(), "Recovering from an attack");
    // Some factions take whoever is down along.
    raider.Faction = RaiderFactionKind::AshVeil;
    Rowan.TakeRaiderDamage(200, &raider);
    EXPECT_TRUE(Rowan.IsCaptured());
    Rowan.TakeRaiderDamage(5, &raider);
    EXPECT_EQ(Rowan.Health(), 22);
}

TEST_F(FightsAndPace, AMedicinePackHelpsAgainstRaidersTooButNobodyWhoIsDown)
{
    const auto packs = [&] { return Game.Production->CraftedCount(CraftRecipeId::MedicinePack); };
    Game.Production->GrantCrafted(CraftRecipeId::MedicinePack, 2);
    RaiderAgent& raider = SceneObject::Create("Raider").Add<RaiderAgent>();
    raider.Object().SetPosition(World.GetStandingPosition({31, 30}));
    raider.Faction = RaiderFactionKind::IronDominion;
    Ada.Record.Health = 60;
    Ada.TakeRaiderDamage(14, &raider);
    EXPECT_EQ(packs(), 2);
    Ada.TakeRaiderDamage(14, &raider);
    EXPECT_NEAR(Ada.Health(), 62, 0.01f);
    EXPECT_EQ(packs(), 1);

    // The last one at home is carried off by nobody.
    Rowan.SetOnExpedition(true);
    Ada.TakeRaiderDamage(200, &raider);
    ASSERT_TRUE(Ada.IsDown()) << Ada.CurrentActivity();
    Ada.TakeRaiderDamage(14, &raider);
    EXPECT_NEAR(Ada.Health(), 8, 0.01f);
    EXPECT_EQ(packs(), 1);
}

TEST_F(FightsAndPace, NeedsSlowEverythingDown)
{
    struct Need
    {
        float SettlerSaveData::*Field;
        float Value;
        float Share;
    };
    constexpr Need Needs[] = {
        {&SettlerSaveData::Warmth, 45, 1},
        {&SettlerSaveData::Warmth, 0, 0.58f},
        {&SettlerSaveData::Happiness, 0, 0.78f / 1.06f},
        {&SettlerSaveData::Energy, 0, 0.62f},
        {&SettlerSaveData::Hunger, 0, 0.66f},
        {&SettlerSaveData::Thirst, 0, 0.55f},
    };
    // The colony's morale follows everybody's needs.
    Game.Welfare->Object().Destroy();
    for (const Need& need : Needs) Ada.Record.*need.Field = 100;
    const float best = Ada.GetWorkPace();
    for (const Need& need : Needs)
    {
        Ada.Record.*need.Field = need.Value;
        EXPECT_NEAR(Ada.GetWorkPace() / best, need.Share, 0.001f);
        Ada.Record.*need.Field = 100;
    }
    Ada.Record.Illness = IllnessKind::Fever;
    Ada.Record.IllnessSeverity = 100;
    EXPECT_NEAR(Ada.GetWorkPace() / best, 0.58f, 0.001f);
    Ada.Record.Illness = IllnessKind::None;
    Ada.Record.Level += 10;
    Ada.Record.IndustryRank = 5;
    EXPECT_NEAR(Ada.GetWorkPace() / best, 1.25f, 0.001f);
}
