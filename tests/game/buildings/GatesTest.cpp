#include "engine/text/Format.h"
#include "game/buildings/models/WoodenGateVisual.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/society/visitors/VisitorAgent.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/SmallTown.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
// A wall from north to south, so long that every way leads through its gate.
struct Gates : PeopleAtWork
{
    static constexpr GridPosition Gateway = Middle;

    Gates()
    {
        for (int z = 0; z < World.Size(); ++z)
            if (z != Gateway.Z) World.GetTile({Gateway.X, z})->SetOccupied(true);
        for (SettlerAgent* resident : {&Ada, &Rowan})
        {
            resident->SetUpdating(false);
            Place(*resident, {Gateway.X + 4, Gateway.Z});
        }
    }
    bool IsOpen() const { return Gate.Object().Child("Completed Model")->Get<WoodenGateVisual>()->IsOpen(); }
    // Across the wall, from its middle.
    float Distance(const Component& somebody) const
    {
        return std::abs(somebody.Object().Position().x - Gate.Object().Position().x);
    }

    PlacedBuilding& Gate = Vantreth::Build(*Game.Buildings, BuildingKind::WoodenGate, Gateway);
};
}

TEST_F(Gates, PreyThatRunsThroughFindsThemOpen)
{
    Step = 0.02;
    for (const float pace : {1.0f, 2.0f})
        for (const WildlifeKind kind : {WildlifeKind::Chicken, WildlifeKind::Rabbit, WildlifeKind::Deer})
        {
            SCOPED_TRACE(Fill("{0} at {1}x", WildlifeNames.Name(kind), pace));
            Time::SetScale(pace);
            WildlifeAgent& prey = PutAnimal(Game, kind, World.GetStandingPosition({Gateway.X + 1, Gateway.Z}));
            Play(1);
            EXPECT_FALSE(IsOpen()) << "it only grazes there";

            prey.Object().SetPosition(World.GetStandingPosition({Gateway.X + 3, Gateway.Z}));
            prey.SetUpdating(true);
            const auto isThrough = [&] {
                EXPECT_TRUE(IsOpen() || Distance(prey) >= 0.4f) << Distance(prey);
                return prey.Object().Position().x < Gate.Object().Position().x - 1.5f;
            };
            prey.TakeDamage(1, &Ada);
            EXPECT_TRUE(Until(isThrough, 20));
            Play(1);
            EXPECT_FALSE(IsOpen()) << "it is gone";
            prey.Object().Destroy();
            Frame();
        }
    Time::SetScale(1);
}

TEST_F(Gates, TheyOpenForGuestsAndTheChildButNotForAttackers)
{
    for (const int z : {24, 27}) Vantreth::Build(*Game.Buildings, BuildingKind::Shelter, {Gateway.X + 5, z});
    ASSERT_TRUE(Until([&] { return Game.Trade->Trader() != nullptr; }, 3));
    VantrethSaveData family;
    family.FamilyStage = FamilyLifeStage::Toddler;
    family.ChildName = "Lyra";
    family.ChildNameConfirmed = true;
    family.FamilyNextStageUnix = Time::Utc() + 1000;
    Game.Family->Configure(Game, family);
    Game.Family->CatchUp();

    RaiderAgent& raider = Game.Raiders->Spawn({});
    WildlifeAgent& tiger = PutAnimal(Game, WildlifeKind::Tiger, {});
    const struct
    {
        const char* Name;
        Component& Who;
        bool IsWelcome;
    } cases[] = {{"trader", *Game.Trade->Trader(), true},
                 {"child", *Game.Family->YoungResidentTransform()->Get<YoungResidentAgent>(), true},
                 {"raider", raider, false},
                 {"tiger", tiger, false}};
    for (const auto& now : cases) now.Who.SetUpdating(false);
    for (const auto& now : cases)
    {
        for (const auto& other : cases) other.Who.Object().SetPosition(World.GetStandingPosition({10, 10}));
        Play(0.6);
        EXPECT_FALSE(IsOpen());
        now.Who.Object().SetPosition(Gate.Object().Position() + Vector3(0.4f, 0, 0));
        Play(0.6);
        EXPECT_EQ(IsOpen(), now.IsWelcome) << now.Name;
    }
}
