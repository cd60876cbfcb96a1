#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/DrawnTown.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <map>

using namespace Vantreth;

namespace
{
// In halves of a tile, so that the edge between two tiles has a place of its own.
using Place = std::pair<int, int>;

Place PlaceOf(const Vector3& point) { return {RoundToInt(2 * point.x), RoundToInt(2 * point.z)}; }

std::vector<SceneObject*> PartsOf(const PlacedBuilding& wall, std::string_view name)
{
    std::vector<SceneObject*> parts;
    const SceneObject* connections = wall.Object().Find("Cardinal Wall Connections");
    if (!connections) return parts;
    for (SceneObject* part : connections->Children())
        if (part->Name() == name) parts.push_back(part);
    return parts;
}
}

TEST(Palisade, TwoWallsShareOnePostAndAGateStandsOnItsOwn)
{
    constexpr const char* rows[] = {
        "##.#G#.#", //
        ".###...G", //
        ".#.#####", //
        ".###.#..", //
    };
    SmallColony colony;
    BuildingSystem& town = RaiseTown(colony.Game, {30, 30}, rows);
    colony.Frames();

    std::map<Place, int> postsAt;
    for (const PlacedBuilding* wall : town.PlacedBuildings())
        for (const SceneObject* post : PartsOf(*wall, "Seam Closing Boundary Post"))
            ++postsAt[PlaceOf(post->Position())];
    for (const auto& [place, count] : postsAt) EXPECT_EQ(count, 1) << place.first << ", " << place.second;

    int shared = 0;
    for (const PlacedBuilding* piece : town.PlacedBuildings())
        for (const GridPosition way : {GridPosition{1, 0}, GridPosition{0, 1}})
        {
            const GridPosition tile = piece->Tile->Grid(), beside{tile.X + way.X, tile.Z + way.Z};
            if (!town.HasWallLineAt(beside)) continue;
            const Vector3 edge = piece->Tile->Object().Position() + 0.5f * Vector3(way.X, 0, way.Z);
            const bool hasGate = town.HasGateAt(tile) || town.HasGateAt(beside);
            EXPECT_EQ(postsAt.contains(PlaceOf(edge)), !hasGate) << tile.X << ", " << tile.Z;
            ++shared;
        }
    EXPECT_EQ(shared, 20);
}

TEST(Palisade, NoPieceTurnsIntoTheHouseBesideIt)
{
    SmallTown colony;
    PlacedBuilding& gate = colony.Build(BuildingKind::WoodenGate, {30, 30});
    gate.ApplyFacing(1);
    const PlacedBuilding& hearth = colony.Build(BuildingKind::Hearth, {31, 30});
    ASSERT_EQ(hearth.Data->X, 31);
    colony.Build(BuildingKind::WoodenWall, {29, 30});
    EXPECT_EQ(gate.FacingQuarterTurns(), 1)
        << "turned it would lie across the hearth, which then moves at the next start";

    std::string message;
    ASSERT_TRUE(colony.Town.Demolish(colony.Town.PlacedBuildings()[1], message)) << message;
    EXPECT_EQ(gate.FacingQuarterTurns(), 0) << "now there is room";
}

TEST(Palisade, ALonePieceFollowsItsFacingAndAnUnchangedOneIsNotBuiltAnew)
{
    SmallTown colony;
    const PlacedBuilding& lone = colony.Build(BuildingKind::WoodenWall, {30, 30});
    PlacedBuilding& turned = colony.Build(BuildingKind::WoodenWall, {34, 30});
    turned.ApplyFacing(1);
    colony.Frames();
    for (const PlacedBuilding* wall : {&lone, static_cast<const PlacedBuilding*>(&turned)})
    {
        EXPECT_EQ(PartsOf(*wall, "Connected Palisade Post").size(), 4u);
        ASSERT_EQ(PartsOf(*wall, "Seam Closing Boundary Post").size(), 2u);
        const Vector3 way = PartsOf(*wall, "Seam Closing Boundary Post")[0]->Position() - wall->Object().Position();
        EXPECT_NEAR(std::abs(wall == &lone ? way.x : way.z), 0.5f, 0.01f);
    }

    const int before = lone.Object().Find("Cardinal Wall Connections")->InstanceId();
    colony.Game.Inventory->Restore(100, 0, 0, 0, 0, 0, 0, 0);
    colony.Town.Select(BuildingKind::WoodenWall);
    WorldTile* beside = colony.Game.World->GetTile({35, 30});
    WorldTile* tile = nullptr;
    Vector3 position;
    std::string message;
    ASSERT_TRUE(colony.Town.TryPlaceFlexible(beside, beside->Object().Position(), tile, position, message)) << message;
    colony.Frames();
    EXPECT_EQ(lone.Object().Find("Cardinal Wall Connections")->InstanceId(), before);
    EXPECT_EQ(PartsOf(turned, "Continuous Wall Brace").size(), 2u) << "towards the new piece and away from it";
    const Vector3 way = PartsOf(turned, "Seam Closing Boundary Post")[0]->Position() - turned.Object().Position();
    EXPECT_NEAR(std::abs(way.x), 0.5f, 0.01f) << "the line runs along x now";
}
