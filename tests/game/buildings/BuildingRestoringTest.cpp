/*
 * Checks how buildings come back from a save. Three tests write building records by hand,
 * configure a BuildingSystem with them and compare the buildings it keeps with what was written,
 * so the version and the records must all be set before Restore runs. The last test instead builds
 * one of each kind in a booted colony and expects Loses to name nothing.
 */
#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResourceInventory.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using enum BuildingKind;

struct BuildingRestoringTest : testing::Test, SmallColony
{
    VantrethSaveData record;
    LogCapture log;

    // Each record sits on the heap behind a shared pointer, so the returned reference stays good
    // when later calls make the vector grow. The first test holds two at once.
    BuildingSaveData& Save(BuildingKind kind, int x, int z)
    {
        record.Buildings.push_back(std::make_shared<BuildingSaveData>());
        BuildingSaveData& building = *record.Buildings.back();
        building.Kind = kind;
        building.X = x;
        building.Z = z;
        return building;
    }
    // The records of the town that comes back, in their order.
    const std::vector<std::shared_ptr<BuildingSaveData>>& Restore()
    {
        Add<BuildingSystem>(Game.Buildings).Configure(Game, record);
        return Game.Buildings->Buildings();
    }
};

struct ReopenedTownTest : testing::Test, BootedColony
{};
}

TEST_F(BuildingRestoringTest, ValuesComeBackWithinTheirLimits)
{
    record.Version = 185;
    BuildingSaveData& site = Save(Workshop, 25, 25);
    // The spaces are trimmed, which makes this the id of the next record too; that one is
    // therefore renamed "site_2".
    site.BuildingId = " site ";
    site.UsesFreePosition = true;
    site.PositionOffsetX = 0.8f;
    site.PositionOffsetZ = -0.2f;
    site.FacingQuarterTurns = -1;
    site.Condition = 4;
    // This record has a start time and stays unfinished even though its progress is cut from 7 to
    // 1. The stockpile below sets none and comes back complete, its progress raised from 0.2 to 1.
    site.ConstructionStartedUnix = 99;
    site.ConstructionProgress = 7;
    site.ReservedWood = 12;
    site.DeliveredWood = 20;
    site.ReservedStone = 5;
    site.DeliveredStone = -3;
    site.AssignedBuilderId = "ada";
    BuildingSaveData& finished = Save(Stockpile, 28, 25);
    finished.BuildingId = "site";
    // Zero comes back as 100, while the 4 above is merely raised to 10, so zero does not count as
    // heavy wear.
    finished.Condition = 0;
    finished.ConstructionProgress = 0.2f;
    finished.StockpileLevel = 9;
    finished.StoredWood = -4;
    Save(static_cast<BuildingKind>(77), 31, 25);

    const auto& found = Restore();
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[0]->BuildingId, "site");
    EXPECT_EQ(found[0]->PositionOffsetX, 0.49f);
    EXPECT_EQ(found[0]->PositionOffsetZ, -0.2f);
    EXPECT_EQ(found[0]->FacingQuarterTurns, 3);
    EXPECT_EQ(found[0]->Condition, 10);
    EXPECT_EQ(found[0]->ConstructionProgress, 1);
    EXPECT_FALSE(found[0]->ConstructionComplete);
    EXPECT_EQ(found[0]->DeliveredWood, 12);
    EXPECT_EQ(found[0]->DeliveredStone, 0);
    EXPECT_EQ(found[0]->AssignedBuilderId, "");
    EXPECT_EQ(found[1]->BuildingId, "site_2");
    EXPECT_EQ(found[1]->Condition, 100);
    EXPECT_EQ(found[1]->ConstructionProgress, 1);
    EXPECT_EQ(found[1]->StockpileLevel, 5);
    EXPECT_EQ(found[1]->StoredWood, 0);
    // A kind of a later version is kept as it is.
    EXPECT_EQ(static_cast<int>(found[2]->Kind), 77);
    EXPECT_EQ(found[2]->BuildingId, "legacy_77_31_25");
    EXPECT_EQ(Game.Buildings->CompletedBuildingCount(), 2);
    EXPECT_EQ(Game.Buildings->CountBuildings(Stockpile), 1);
}

TEST_F(BuildingRestoringTest, OldTownsFaceTheSettlement)
{
    record.Version = 60;
    Save(Shelter, 36, 31).FacingQuarterTurns = 2;
    EXPECT_EQ(Restore()[0]->FacingQuarterTurns, 1);
}

TEST_F(BuildingRestoringTest, WhatHasNoPlaceMovesOrIsNamedInTheLog)
{
    record.Version = 185;
    // Counted before the restore, because clearing the tree must not pay out its wood.
    const int wood = Game.Inventory->Get(ResourceKind::Wood);
    // A tree has grown where the first one stood.
    Save(Clinic, 33, 30);
    // The first clinic already has this tile, so this one moves and gives up its offset along with
    // the old place.
    Save(Clinic, 33, 30).PositionOffsetX = 0.3f;
    Save(Clinic, 60, 30).BuildingId = "outside";
    // The difference between these two coordinates is 4,000,000,000, more than a 32-bit int can
    // hold.
    Save(Clinic, -2'000'000'000, 2'000'000'000);
    const GridPosition water = [&] {
        // Tiles are tried by id until one is water. Nothing else ends the search, so the map must
        // hold some.
        for (int id = 0;; ++id)
            if (const GridPosition tile = WorldGrid::FromTileId(id); Game.World->GetTile(tile)->IsWater()) return tile;
    }();
    Save(Clinic, water.X, water.Z);

    const auto& found = Restore();
    ASSERT_EQ(found.size(), 3u);
    EXPECT_EQ(found[0]->X, 33);
    EXPECT_FALSE(Game.World->GetTile({33, 30})->Resource());
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood), wood);
    // Ring by ring, from the south-west.
    EXPECT_EQ(found[1]->X, 32);
    EXPECT_EQ(found[1]->Z, 29);
    EXPECT_EQ(found[1]->PositionOffsetX, 0);
    EXPECT_FALSE(Game.World->GetTile({found[2]->X, found[2]->Z})->IsWater());
    EXPECT_TRUE(log.Contains("No place is left for the Clinic \"outside\" at (60, 30)."));
    EXPECT_FALSE(WantsSave());
}

TEST_F(ReopenedTownTest, IsTheSameButForTheClaims)
{
    // ASSERT_TRUE needs a function that returns void, as this lambda does. A failure leaves the
    // lambda, not the whole test.
    const auto build = [](VantrethGame& game) {
        game.Inventory->Add(ResourceKind::Wood, 500, true);
        game.Inventory->Add(ResourceKind::Stone, 500, true);
        BuildingSystem& town = *game.Buildings;
        std::string message;
        // Six kinds to a row, with a tile left between neighbours: kind 7 gets column 1 of row 1,
        // which is (26, 26).
        for (int kind = 0; kind < BuildingKindCount; ++kind)
        {
            if (town.SelectedBuilding() != BuildingKind(kind)) town.Select(BuildingKind(kind));
            WorldTile* tile = game.World->GetTile({24 + 2 * (kind % 6), 24 + 2 * (kind / 6)});
            Vector3 position = tile->Object().Position() + Vector3(0.2f, 0, -0.1f);
            ASSERT_TRUE(town.TryPlaceFlexible(tile, position, tile, position, message)) << message;
        }
        town.Cancel();
        BuildingSaveData& plan = *town.Buildings()[5];
        plan.DeliveredWood = 3;
        plan.DeliveryWork = 0.1f;
        plan.ConstructionProgress = 0.05f;
    };
    EXPECT_EQ(Loses({"Buildings"}, build), "");
}
}
