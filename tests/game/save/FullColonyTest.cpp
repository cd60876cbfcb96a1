/*
 * Checks the large sample colonies that other tests can start from, in three stages. First they
 * must survive saving and loading unchanged and have their stated sizes. Then the saved data is
 * measured against the land generated from the same seed: dry, unlocked ground and no two
 * buildings on one spot. At last each colony is opened in a running game, which has to accept it
 * as it stands. The seeds are run in turn because each gives another land.
 */
#include "tests/support/FullColony.h"

#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/game/save/SaveFixture.h"
#include "tests/support/BootedColony.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using FullColonyTest = SaveFixture;

// Some with large lakes around the first meadow.
constexpr int Seeds[] = {12345, 1, 2, 3, 4711, 10'000, 555'555, 998'999};

// The saved tile is the middle of the building, moved by its offset, so half the size is taken off
// on each axis. The size comes already turned by the facing; an oblong building would otherwise
// cover the wrong tiles.
Rect GroundOf(const BuildingSaveData& building)
{
    const Vector2 size = BuildingSystem::GetOrientedFootprint(building.Kind, building.FacingQuarterTurns);
    return {static_cast<float>(building.X) + building.PositionOffsetX - size.x / 2,
            static_cast<float>(building.Z) + building.PositionOffsetZ - size.y / 2, size.x, size.y};
}

int CountOf(const VantrethSaveData& colony, BuildingKind kind)
{
    return static_cast<int>(
        std::ranges::count_if(colony.Buildings, [&](const auto& building) { return building->Kind == kind; }));
}
}

TEST_F(FullColonyTest, IsSavedAndLoadedUnchanged)
{
    VantrethSaveData colony = FullColony();
    // Two colonies made from the same seed must be equal to the letter, or tests that use them
    // could not be repeated.
    EXPECT_EQ(WriteJson(FullColony()), WriteJson(colony));
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();
    const std::shared_ptr<VantrethSaveData> loaded = Service::Load();
    ASSERT_TRUE(loaded) << Service::LastFailureReason();
    EXPECT_EQ(WriteJson(*loaded), WriteJson(colony));
}

TEST_F(FullColonyTest, HasItsSizeOnEveryLand)
{
    for (const int seed : Seeds)
    {
        SCOPED_TRACE(seed);
        const VantrethSaveData colony = FullColony(seed);
        EXPECT_EQ(colony.Settlers.size(), 30u);
        // One relationship for each pair: 30 * 29 / 2.
        EXPECT_EQ(colony.ResidentRelationships.size(), 435u);
        EXPECT_EQ(colony.Buildings.size(), 200u);
        EXPECT_EQ(CountOf(colony, BuildingKind::WoodenWall), 100);
        EXPECT_EQ(CountOf(colony, BuildingKind::Stockpile), 20);
        EXPECT_EQ(CountOf(colony, BuildingKind::Farm), 20);
        // Every kind of building has to occur, so that none goes untested when this colony is
        // used.
        for (int kind = 0; kind < BuildingKindCount; ++kind) EXPECT_GT(CountOf(colony, BuildingKind(kind)), 0);
        EXPECT_EQ(colony.Wildlife.size(), 75u);
        EXPECT_EQ(FindImplausible(colony), "");
        const VantrethSaveData raid = FullColonyInRaid(seed);
        // The raiders come in addition to the animals and take the place of none.
        EXPECT_EQ(raid.Wildlife.size(), 75u);
        EXPECT_EQ(raid.Raiders.size(), 6u);
        EXPECT_EQ(FindImplausible(raid), "");
        const VantrethSaveData large = LargeColony(seed);
        EXPECT_EQ(large.Settlers.size(), 114u);
        EXPECT_EQ(large.Buildings.size(), 354u);
        EXPECT_EQ(FindImplausible(large), "");
    }
}

TEST_F(FullColonyTest, StandsOnDrySecuredGroundOfItsOwn)
{
    for (const int seed : Seeds)
    {
        SCOPED_TRACE(seed);
        const VantrethSaveData colony = LargeColony(seed);
        // The same seed gives the same land as the colony was made for.
        const SeededWorld::Terrain terrain = SeededWorld::Generate(seed);
        for (std::size_t i = 0; i < colony.Buildings.size(); ++i)
        {
            const BuildingSaveData& building = *colony.Buildings[i];
            const Rect ground = GroundOf(building);
            // A quarter of a tenth less than its size counts.
            for (const float x : {ground.X + 0.025f, ground.Right() - 0.025f})
                for (const float z : {ground.Y + 0.025f, ground.Bottom() - 0.025f})
                {
                    const GridPosition tile{static_cast<int>(std::round(x)), static_cast<int>(std::round(z))};
                    EXPECT_FALSE(IsWaterTerrain(terrain[WorldGrid::ToTileId(tile)])) << building.X << "," << building.Z;
                }
            EXPECT_LE(WorldGrid::GridDistanceFromCenter({building.X, building.Z}), colony.UnlockRadius);
            // Comparing with the earlier buildings only takes each pair once and never a building
            // with itself.
            for (std::size_t j = 0; j < i; ++j)
            {
                const Rect overlap = Intersection(ground, GroundOf(*colony.Buildings[j]));
                // Neighbours may share an edge, which leaves an overlap without width or height.
                // The small margin allows for rounding in the offsets, and both directions must
                // exceed it to count.
                EXPECT_FALSE(overlap.Width > 1e-4f && overlap.Height > 1e-4f) << building.X << "," << building.Z;
            }
        }
    }
}

// The game takes it over as it is: nothing is moved, dropped or without a use, and everybody can walk out of the gate.
TEST(OpenFullColonyTest, LivesByTheRules)
{
    for (const int seed : Seeds)
        for (const auto make : {FullColony, LargeColony})
        {
            SCOPED_TRACE(seed);
            // A new one for each round keeps a colony from meeting what the last one left.
            BootedColony play;
            VantrethSaveData colony = make(seed, Time::Utc());
            ASSERT_TRUE(VantrethSaveService::Save(colony)) << VantrethSaveService::LastFailureReason();
            VantrethGame& game = play.Open();

            const auto& town = game.Buildings->PlacedBuildings();
            // The loop below reads both lists by the same index, so it must not run if a building
            // was dropped. It also relies on the game keeping the saved order.
            ASSERT_EQ(town.size(), colony.Buildings.size());
            std::vector<GridPosition> gates;
            for (std::size_t i = 0; i < town.size(); ++i)
            {
                const BuildingSaveData& saved = *colony.Buildings[i];
                const GridPosition tile{saved.X, saved.Z};
                EXPECT_EQ(town[i]->Tile->Grid(), tile) << BuildingSystem::DisplayName(saved.Kind);
                if (saved.Kind == BuildingKind::WoodenGate) gates.push_back(tile);
                // These two kinds need something that holds a roof within 2 of their tile; for all
                // others the check passes at once.
                const bool needsRoof = saved.Kind == BuildingKind::Bedroll || saved.Kind == BuildingKind::DiningTable;
                EXPECT_TRUE(!needsRoof || game.Buildings->HasRoofSupportNear(tile, 2)) << saved.X << "," << saved.Z;
            }
            EXPECT_NEAR(static_cast<double>(game.World->ActiveResourceNodes().Count()), 900, 100);
            // The opened game counts the beds itself, so this shows that the saved homes suffice
            // for everybody.
            EXPECT_EQ(game.Housing->UnhousedCount(), 0);
            EXPECT_EQ(game.Family->Stage(), FamilyLifeStage::Child);
            EXPECT_TRUE(game.Visitors->HasActiveVisitor());
            EXPECT_TRUE(game.Trade->Trader());
            for (const SettlerAgent* resident : game.Settlers())
            {
                const Vector3 place = resident->Object().Position();
                EXPECT_TRUE(game.World->GetTile(WorldGrid::WorldToGrid(place))->IsWalkable())
                    << resident->DisplayName();
                // One reachable gate is enough. Standing on walkable ground proves little alone,
                // since a resident could still be shut in between walls.
                EXPECT_TRUE(std::ranges::any_of(gates, [&](GridPosition gate) {
                    return game.World->HasWay(place, gate);
                })) << resident->DisplayName();
            }
        }
}
}
