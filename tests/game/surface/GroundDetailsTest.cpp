/*
 * Counts the visible mesh corners of the ground details under buildings before they are cleared,
 * after that, and once the buildings are gone. Placing or demolishing does not change the details
 * at once: colony.Frames() has to run before the new state can be counted.
 */
#include "engine/draw/MeshRenderer.h"
#include "game/world/WorldGrid.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
// The corners of everything that can be seen on the ground within this area.
int CountDetails(const SceneObject& details, const Rect& area)
{
    // A corner counts once for every triangle that uses it. Positions are compared with the area
    // as they are, so the meshes must be stored in world coordinates.
    int count = 0;
    for (const MeshRenderer* surface : details.GetAll<MeshRenderer>())
    {
        const std::vector<Vector3>& corners = surface->Mesh()->Positions();
        const std::vector<std::uint32_t>& triangles = surface->Mesh()->Triangles();
        for (std::size_t i = 0; i < triangles.size(); i += 3)
        {
            const Vector3 &a = corners[triangles[i]], &b = corners[triangles[i + 1]], &c = corners[triangles[i + 2]];
            // The cross product is twice the area of the triangle. One collapsed to a line or a
            // point shows nothing and is left out.
            if (glm::length(glm::cross(b - a, c - a)) < 1e-9f) continue;
            for (const Vector3& corner : {a, b, c}) count += area.Contains({corner.x, corner.z});
        }
    }
    return count;
}
}

TEST(GroundDetails, NothingGrowsThroughABuildingAndAllComesBackAfterIt)
{
    SmallTown colony;
    const SceneObject& details = *colony.Game.World->Object().Find("Static Biome Detail Batches");
    const Rect everywhere{-30, -30, 60, 60};
    const int before = CountDetails(details, everywhere);

    // 36 places in a square: the three rows with z below 30 get finished shelters, the other three
    // only planned halls, since a plan has to clear the ground too.
    std::vector<PlacedBuilding*> buildings;
    for (int x = 24; x < 36; x += 2)
        for (int z = 24; z < 36; z += 2)
            buildings.push_back(z < 30 ? &colony.Build(BuildingKind::Shelter, {x, z})
                                       : &colony.Plan(BuildingKind::ClanTownHall, {x, z}));
    int below = 0;
    const auto countBelow = [&](const PlacedBuilding& building) {
        // The footprint is taken as turned, because a quarter turn swaps width and depth.
        const Vector2 size = BuildingSystem::GetOrientedFootprint(building.Kind(), building.FacingQuarterTurns());
        const Vector3 middle = building.Object().Position();
        return CountDetails(details, {middle.x - size.x / 2, middle.z - size.y / 2, size.x, size.y});
    };
    // Must be counted before the frames below, while the details are still there.
    for (const PlacedBuilding* building : buildings) below += countBelow(*building);
    EXPECT_GT(below, 500) << "there must be something to clear";

    colony.Frames();
    for (const PlacedBuilding* building : buildings) EXPECT_EQ(countBelow(*building), 0) << building->Object().Name();
    const int cleared = CountDetails(details, everywhere);
    EXPECT_LT(cleared, before);
    // A detail may reach beyond the footprint and vanish as a whole, so more than the corners
    // below may go. With 600 below, fewer than 2400 may be lost.
    EXPECT_GT(cleared, before - 4 * below) << "all around it stays";

    std::string message;
    for (PlacedBuilding* building : buildings) EXPECT_TRUE(colony.Town.Demolish(building, message)) << message;
    colony.Frames();
    EXPECT_EQ(CountDetails(details, everywhere), before);
}
