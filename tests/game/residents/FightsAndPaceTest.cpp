#include "engine/core/Time.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "tests/game/residents/PeopleAtWork.h"

using namespace Vantreth;

namespace
{
// Bears any blow and writes down when it came, how strong and from how far.
class Target final : public WildlifeAgent
{
public:
    struct Blow
    {
        double Time;
        float Damage;
        float Distance;
    };
    std::vector<Blow> Blows;
    void TakeDamage(float amount, SettlerAgent* attacker) override
    {
        Blows.push_back({Time::Scaled(), amount, glm::distance(attacker->Object().Position(), Object().Position())});
    }
};

class Captors final : public RaiderIncursionSystem
{
public:
    bool TryCaptureResident(RaiderAgent*, SettlerAgent* resident) override
    {
        resident->SetCaptured("AshVeil", Time::Utc());
        return true;
    }
};

struct FightsAndPace : PeopleAtWork
{
    template <class Opponent>
    Opponent& Put(GridPosition tile)
    {
        SceneObject& object = SceneObject::Create("Opponent");
        object.SetPosition(World.GetStandingPosition(tile));
        return object.Add<Opponent>();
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
        Target& target = Put<Target>({36, 30});
        target.Kind = WildlifeKind::Tiger;
        ASSERT_TRUE(Ada.TryHunt(&target, Message)) << Message;
        ASSERT_TRUE(Until([&] { return target.Blows.size() >= 3; }, 15)) << Ada.CurrentActivity();
        const auto& blows = target.Blows;
        EXPECT_NEAR(blows[0].Distance, weapon.Reach, 0.1f);
        EXPECT_NEAR(blows[2].Time - blows[1].Time, weapon.Seconds, 0.011);
        EXPECT_NEAR(blows[0].Damage, weapon.Damage * 1.2f * SettlerState::Of(Ada).CombatMultiplier, 0.01f);
        target.Object().Destroy();
    }
}

TEST_F(FightsAndPace, NobodyDiesOfItsWounds)
{
    WildlifeAgent& tiger = Put<Target>({31, 30});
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

    RaiderAgent& raider = Put<RaiderAgent>({31, 30});
    Rowan.TakeRaiderDamage(200, &raider);
    EXPECT_EQ(Rowan.Health(), 22);
    EXPECT_EQ(Rowan.CurrentActivity(), "Recovering from an attack");
    if (Game.Raiders) Game.Raiders->Object().Destroy();
    Game.Raiders = &SceneObject::Create("Captors", &Game.Object()).Add<Captors>();
    Rowan.TakeRaiderDamage(200, &raider);
    EXPECT_TRUE(Rowan.IsCaptured());
    Rowan.TakeRaiderDamage(5, &raider);
    EXPECT_EQ(Rowan.Health(), 22);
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
