#include "tests/support/FullColony.h"

#include "engine/core/Scene.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/game/save/SaveFixture.h"
#include "tests/support/SmallColony.h"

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

// By kind, in units.
constexpr Vector2 Footprints[] = {{1.05f, 1.0f}, {0.96f, 0.96f}, {0.98f, 0.98f}, {0.98f, 0.96f}, {1.0f, 0.98f},
                                  {1.0f, 0.94f}, {1.0f, 0.34f},  {1.0f, 1.0f},   {0.94f, 0.94f}, {1.02f, 1.0f},
                                  {1.0f, 0.96f}, {0.98f, 0.98f}, {1.24f, 1.24f}, {0.82f, 1.0f},  {0.9f, 1.0f},
                                  {1.0f, 0.34f}, {1.0f, 0.9f},   {1.3f, 1.14f}};
static_assert(std::size(Footprints) == BuildingKindCount);

Rect GroundOf(const BuildingSaveData& building)
{
    Vector2 size = Footprints[static_cast<int>(building.Kind)];
    if (building.FacingQuarterTurns % 2 != 0) std::swap(size.x, size.y);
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
        EXPECT_EQ(colony.ResidentRelationships.size(), 435u);
        EXPECT_EQ(colony.Buildings.size(), 200u);
        EXPECT_EQ(CountOf(colony, BuildingKind::WoodenWall), 100);
        EXPECT_EQ(CountOf(colony, BuildingKind::Stockpile), 20);
        EXPECT_EQ(CountOf(colony, BuildingKind::Farm), 20);
        for (int kind = 0; kind < BuildingKindCount; ++kind) EXPECT_GT(CountOf(colony, BuildingKind(kind)), 0);
        EXPECT_EQ(colony.Wildlife.size(), 75u);
        EXPECT_EQ(colony.Raiders.size(), 6u);
        EXPECT_EQ(FindImplausible(colony), "");
    }
}

TEST_F(FullColonyTest, StandsOnDrySecuredGroundOfItsOwn)
{
    for (const int seed : Seeds)
    {
        SCOPED_TRACE(seed);
        const VantrethSaveData colony = FullColony(seed);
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
            for (std::size_t j = 0; j < i; ++j)
            {
                const Rect overlap = Intersection(ground, GroundOf(*colony.Buildings[j]));
                EXPECT_FALSE(overlap.Width > 1e-4f && overlap.Height > 1e-4f) << building.X << "," << building.Z;
            }
        }
    }
}

// The world takes it over as it is, and everybody can walk out of the gate.
TEST_F(FullColonyTest, LivesInItsWorld)
{
    const VantrethSaveData colony = FullColony();
    WorldGrid& world = SceneObject::Create("World").Add<WorldGrid>();
    world.Configure(SmallColony::CreateRoot(), colony);
    VantrethSaveData captured = FullColony();
    world.Capture(captured);
    EXPECT_EQ(WriteJson(captured), WriteJson(colony));
    EXPECT_NEAR(static_cast<double>(world.ActiveResourceNodes().Count()), 900, 50);

    GridPosition gate;
    for (const auto& building : colony.Buildings)
    {
        const GridPosition tile{building->X, building->Z};
        EXPECT_FALSE(world.GetTile(tile)->Resource());
        if (building->Kind == BuildingKind::WoodenGate) gate = tile;
        else if (building->ConstructionComplete) world.GetTile(tile)->SetOccupied(true);
    }
    for (const auto& resident : colony.Settlers)
    {
        const Vector3 place(resident->X, resident->Y, resident->Z);
        EXPECT_TRUE(world.GetTile(WorldGrid::WorldToGrid(place))->IsWalkable()) << resident->DisplayName;
        EXPECT_EQ(place, world.GetStandingPosition(WorldGrid::WorldToGrid(place)));
        EXPECT_FALSE(world.FindPath(place, gate).empty()) << resident->DisplayName;
    }
    Scene::Current().Clear();
}
}
