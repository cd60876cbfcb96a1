#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/economy/ResourceInventory.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using enum BuildingKind;
using enum PlacementPreviewState;

struct BuildingPlacementTest : testing::Test, SmallColony
{
    BuildingSystem& town = Town();
    std::string message;

    WorldTile& Tile(int x, int z) const { return *Game.World->GetTile({x, z}); }
    Vector3 Center(int x, int z) const { return Tile(x, z).Object().Position(); }

    void SetStock(int wood, int stone) { Game.Inventory->Restore(wood, stone, 0, 0, 0, 0, 0, 0); }
    std::string Stock() const
    {
        return std::to_string(Game.Inventory->Get(ResourceKind::Wood)) + " " +
               std::to_string(Game.Inventory->Get(ResourceKind::Stone));
    }
    void Grow(ResourceKind kind, int amount, int x, int z)
    {
        Game.World->CreateResourceNode(WorldGrid::ToTileId({x, z}), kind, amount, Tile(x, z), false);
    }
    // Where the building was put, none if it was refused. The answer is in `message`.
    PlacedBuilding* Place(BuildingKind kind, int x, int z, const Vector3& offset = {0, 0, 0})
    {
        town.Cancel();
        town.Select(kind);
        WorldTile* tile;
        Vector3 position;
        if (!town.TryPlaceFlexible(&Tile(x, z), Center(x, z) + offset, tile, position, message)) return nullptr;
        PlacedBuilding* building = town.PlacedBuildings().back();
        EXPECT_EQ(building->Tile, tile);
        EXPECT_EQ(building->Object().Position(), position);
        return building;
    }
    PlacementPreviewState Preview(BuildingKind kind, int x, int z)
    {
        town.Cancel();
        town.Select(kind);
        town.UpdatePlacementPreview(&Tile(x, z), Center(x, z));
        return town.ActivePlacementPreviewState();
    }
    std::string DrawWall(GridPosition from, GridPosition to)
    {
        if (town.SelectedBuilding() != WoodenWall) town.Select(WoodenWall);
        int count;
        town.TryPlaceWallLine(Game.World->GetTile(from), Game.World->GetTile(to), count, message);
        return message;
    }
    PlacementPreviewState PreviewWall(GridPosition from, GridPosition to)
    {
        if (town.SelectedBuilding() != WoodenWall) town.Select(WoodenWall);
        town.UpdateWallLinePlacementPreview(Game.World->GetTile(from), Game.World->GetTile(to));
        return town.ActivePlacementPreviewState();
    }
};
}

TEST_F(BuildingPlacementTest, ABlueprintIsPaidForAtOnceAndFacesTheSettlement)
{
    SetStock(12, 3);
    WantsSave();
    const PlacedBuilding* shelter = Place(Shelter, 25, 30, {0.7f, 5, -0.2f});
    ASSERT_TRUE(shelter);
    EXPECT_EQ(message, "Shelter blueprint placed. 12 wood reserved; residents will haul and build it. The "
                       "PLAN badge shows its stage. Entrance faces east toward the settlement.");
    EXPECT_EQ(Stock(), "0 3");
    EXPECT_TRUE(WantsSave());
    EXPECT_FALSE(town.SelectedBuilding());
    EXPECT_EQ(shelter->Object().Name(), "Shelter_25_30");
    EXPECT_NEAR(shelter->Data->PositionOffsetX, 0.49f, 1e-4f);
    EXPECT_NEAR(shelter->Data->PositionOffsetZ, -0.2f, 1e-4f);
    EXPECT_TRUE(shelter->IsBlueprint());
    EXPECT_FALSE(Tile(25, 30).Occupied());
    EXPECT_EQ(town.ShelterCapacity(), 0);
    EXPECT_EQ(town.FindPlacedBuilding(shelter->Data->BuildingId), shelter);

    EXPECT_FALSE(Place(Workshop, 25, 26));
    EXPECT_EQ(message, "Workshop needs 28 wood and 18 stone.");
    EXPECT_EQ(Stock(), "0 3");
}

TEST_F(BuildingPlacementTest, WhatNeedsARoofIsPutInTheMiddleOfTheTileThatItCovers)
{
    SetStock(100, 100);
    const Vector3 beside(0.4f, 0, -0.3f);
    int x = 22;
    for (const BuildingKind kind : {Bedroll, DiningTable})
    {
        const PlacedBuilding* fresh = Place(kind, x, 30, beside);
        ASSERT_TRUE(fresh) << message;
        EXPECT_EQ(fresh->Data->PositionOffsetX, 0);
        EXPECT_EQ(fresh->Data->PositionOffsetZ, 0);

        // What older colonies have stays until it is moved.
        PlacedBuilding& old = AddBuilding(kind, Center(x, 33) + beside);
        EXPECT_NEAR(old.Data->PositionOffsetX, beside.x, 1e-4f);
        town.BeginMove(&old);
        WorldTile* tile;
        Vector3 position;
        ASSERT_TRUE(town.TryMoveSelectedFlexible(&Tile(x, 33), Center(x, 33) + beside, tile, position, message));
        EXPECT_EQ(old.Data->PositionOffsetX, 0);
        EXPECT_EQ(old.Data->PositionOffsetZ, 0);
        x += 3;
    }
}

TEST_F(BuildingPlacementTest, TreesAndStonesGoOnlyWhenTheStockCanPay)
{
    Grow(ResourceKind::Wood, 10, 30, 26);
    Grow(ResourceKind::Wood, 3, 31, 26);
    Grow(ResourceKind::Stone, 20, 29, 26);
    AddBuilding(Stockpile, Center(26, 26));
    SetStock(11, 10);
    EXPECT_EQ(Preview(Hearth, 30, 26), Blocked);
    EXPECT_FALSE(Place(Hearth, 30, 26));
    EXPECT_EQ(message, "Colony Hearth needs 12 wood and 10 stone.");
    EXPECT_TRUE(Tile(30, 26).Resource());

    SetStock(12, 10);
    EXPECT_EQ(Preview(Hearth, 30, 26), AutoClear);
    EXPECT_EQ(town.ActivePlacementPreviewNaturalCount(), 3);
    ASSERT_TRUE(Place(Hearth, 30, 26));
    EXPECT_TRUE(message.starts_with("Cleared 3 natural obstacles across the footprint and recovered 4 wood and 4 "
                                    "stone. Colony Hearth blueprint placed. "))
        << message;
    EXPECT_EQ(Stock(), "4 4");
    EXPECT_FALSE(Tile(31, 26).Resource());
}

TEST_F(BuildingPlacementTest, WithoutAStockpileItsPriceStaysInStore)
{
    constexpr const char* StockpileFirst = "Build a Stockpile first, or nobody can gather much.";
    SetStock(20, 8);
    for (const int x : {24, 26}) ASSERT_TRUE(Place(Farm, x, 26));
    EXPECT_EQ(Preview(Farm, 28, 26), Blocked);
    EXPECT_FALSE(Place(Farm, 28, 26));
    EXPECT_EQ(message, StockpileFirst);
    SetStock(17, 8);
    EXPECT_EQ(PreviewWall({24, 24}, {25, 24}), Blocked);
    EXPECT_EQ(DrawWall({24, 24}, {25, 24}),
              std::string("Planned 1 snapped wall segment. Line stopped safely: ") + StockpileFirst);
    Grow(ResourceKind::Wood, 9, 25, 24);
    EXPECT_EQ(DrawWall({24, 24}, {25, 24}), StockpileFirst);

    // Whoever has less goes on: a plan on rocks may bring what is missing.
    SetStock(12, 7);
    ASSERT_TRUE(Place(Shelter, 24, 30));
    EXPECT_FALSE(Place(Stockpile, 28, 26));
    EXPECT_EQ(message, "Stockpile needs 8 wood and 8 stone.");

    SetStock(14, 8);
    ASSERT_TRUE(Place(Stockpile, 28, 26));
    EXPECT_TRUE(Place(Farm, 30, 26)) << "the plan of one is enough";
    EXPECT_FALSE(Place(Stockpile, 28, 30));
    EXPECT_EQ(message, "Stockpile needs 8 wood and 8 stone.");
}

TEST_F(BuildingPlacementTest, WhatHardlyOverlapsAnotherBuildingStandsBesideIt)
{
    SetStock(1000, 1000);
    AddBuilding(Shelter, Center(30, 26));
    const float beside = (PlacedBuilding::GetFootprint(Shelter).x + PlacedBuilding::GetFootprint(Farm).x) / 2;
    // A finger that means the free place to the east misses it by a little.
    const PlacedBuilding* field = Place(Farm, 31, 26, {beside - 1.1f, 0, 0.3f});
    ASSERT_TRUE(field);
    EXPECT_NEAR(field->Object().Position().x, Center(30, 26).x + beside, 0.01f) << message;
    EXPECT_NEAR(field->Object().Position().z, Center(30, 26).z + 0.3f, 0.01f);
}

TEST_F(BuildingPlacementTest, ATakenSiteGivesWayToTheNearestFreeOne)
{
    SetStock(1000, 1000);
    ASSERT_TRUE(Place(GuardTower, 30, 26));
    // All neighbours are free: the southern one comes first. Buildings that touch do not overlap.
    EXPECT_EQ(Preview(GuardTower, 30, 26), Nearby);
    const PlacedBuilding* second = Place(GuardTower, 30, 26);
    ASSERT_TRUE(second);
    EXPECT_EQ(second->Tile->Grid(), (GridPosition{30, 25}));
    EXPECT_TRUE(message.starts_with("Placed on the nearest clear ground. Guard Tower blueprint placed.")) << message;
    // Then the western one.
    EXPECT_EQ(Place(GuardTower, 30, 26)->Tile->Grid(), (GridPosition{29, 26}));
    // Several buildings share a tile as long as there is room.
    EXPECT_EQ(Place(WoodenWall, 32, 26)->Tile->Grid(), (GridPosition{32, 26}));
    EXPECT_EQ(Place(Farm, 32, 27, {0, 0, -0.2f})->Tile->Grid(), (GridPosition{32, 27}));

    for (int z = 20; z <= 40; ++z)
        for (int x = 20; x <= 40; ++x) AddBuilding(Farm, Center(x, z));
    EXPECT_EQ(Preview(Shelter, 30, 30), Blocked);
    EXPECT_FALSE(Place(Shelter, 30, 30));
    EXPECT_EQ(message, "That site would overlap the Farm Plot. Leave clear ground between structures. No clear space "
                       "was found within 10 tiles.");
    EXPECT_EQ(Stock().substr(0, 3), std::to_string(1000 - 3 * 24 - 5 - 6));
    town.Cancel();
    town.Select(Farm);
    town.UpdatePlacementPreview(nullptr, {500, 0, 0});
    EXPECT_EQ(town.ActivePlacementPreviewState(), Blocked);
}

TEST_F(BuildingPlacementTest, AWallLineJoinsWhatStandsAndSaysWhyItStops)
{
    const auto planned = [](const std::string& count, const std::string& end) {
        return "Planned " + count + " snapped wall segment" + (count == "1" ? "." : "s.") + end;
    };
    SetStock(12, 0);
    EXPECT_EQ(PreviewWall({24, 25}, {25, 26}), Clear);
    EXPECT_EQ(PreviewWall({24, 25}, {27, 25}), Blocked);
    EXPECT_EQ(DrawWall({24, 25}, {27, 25}), planned("2", " Line stopped safely: Wooden Wall needs 5 wood."));
    Grow(ResourceKind::Wood, 9, 26, 25);
    EXPECT_EQ(DrawWall({24, 25}, {27, 25}), "The line stopped: the next wall needs 5 wood.");
    EXPECT_TRUE(Tile(26, 25).Resource());
    EXPECT_EQ(DrawWall({25, 25}, {24, 25}), "No new wall segments were needed on that line.");
    EXPECT_EQ(PreviewWall({25, 25}, {24, 25}), Clear);

    SetStock(500, 0);
    EXPECT_EQ(PreviewWall({24, 25}, {27, 25}), AutoClear);
    EXPECT_EQ(town.ActivePlacementPreviewSegmentCount(), 2);
    EXPECT_EQ(DrawWall({24, 25}, {27, 25}), planned("2", " Wall placement stays active."));
    // Less what the tree gave.
    EXPECT_EQ(Stock(), "493 0");
    EXPECT_EQ(town.SelectedBuilding(), WoodenWall);

    AddBuilding(Farm, Center(24, 28));
    EXPECT_EQ(DrawWall({24, 26}, {24, 50}), planned("2", " Line stopped safely: That site would overlap the Farm Plot. "
                                                         "Leave clear ground between structures."));
    // From the middle of the map to its edge.
    for (int x = 30; x < 60; ++x)
        if (Tile(x, 28).IsWater())
        {
            const int start = std::max(30, x - 3);
            EXPECT_EQ(DrawWall({start, 28}, {x, 28}), planned(std::to_string(x - start), " Line stopped safely: The "
                                                                                         "complete footprint needs dry "
                                                                                         "land."));
            break;
        }
    EXPECT_EQ(PlacementRules::StraightWallLine({5, 5}, {5, 40}, 20).back(), (GridPosition{5, 24}));
    EXPECT_EQ(PlacementRules::StraightWallLine({5, 5}, {1, 9}, 20).back(), (GridPosition{1, 5}));
}

TEST_F(BuildingPlacementTest, OnlyTheFirstPieceOfAWallTellsEverything)
{
    SetStock(500, 500);
    ASSERT_TRUE(Place(WoodenWall, 24, 24));
    EXPECT_TRUE(message.ends_with("tap the gold button below when the line is finished.")) << message;
    WorldTile* tile = nullptr;
    Vector3 position;
    ASSERT_TRUE(town.TryPlaceFlexible(&Tile(25, 24), Tile(25, 24).Object().Position(), tile, position, message));
    EXPECT_EQ(message, "Wooden Wall planned.");
}

TEST_F(BuildingPlacementTest, PiecesOfAWallTurnAlongTheirLine)
{
    SetStock(500, 500);
    DrawWall({24, 24}, {24, 26});
    for (const PlacedBuilding* piece : town.PlacedBuildings()) EXPECT_EQ(piece->FacingQuarterTurns() % 2, 1);
    // A corner keeps both its neighbours.
    DrawWall({25, 24}, {27, 24});
    EXPECT_EQ(town.WallConnectionMask({24, 24}), BuildingSystem::WallEastBit | BuildingSystem::WallNorthBit);
    EXPECT_EQ(town.PlacedBuildings()[0]->FacingQuarterTurns() % 2, 1);
    EXPECT_EQ(town.PlacedBuildings()[4]->FacingQuarterTurns() % 2, 0);

    // A gate turns with the wall that grows on both its sides.
    const PlacedBuilding* gate = Place(WoodenGate, 24, 27);
    ASSERT_TRUE(gate);
    EXPECT_TRUE(message.ends_with("Snapped to the tile center and aligned with neighboring wall pieces.")) << message;
    EXPECT_EQ(gate->FacingQuarterTurns(), 1);
    DrawWall({23, 27}, {23, 27});
    EXPECT_EQ(gate->FacingQuarterTurns(), 1);
    DrawWall({25, 27}, {25, 27});
    EXPECT_EQ(gate->FacingQuarterTurns(), 0);
}

TEST_F(BuildingPlacementTest, AGateTakesThePlaceOfTheWallThatItIsPutOn)
{
    SetStock(100, 100);
    for (int x = 26; x <= 30; ++x) AddBuilding(WoodenWall, Center(x, 26));
    EXPECT_EQ(Preview(WoodenGate, 28, 26), Clear);
    PlacedBuilding* gate = Place(WoodenGate, 28, 26);
    ASSERT_TRUE(gate);
    EXPECT_EQ(gate->Tile->Grid(), (GridPosition{28, 26}));
    EXPECT_TRUE(message.starts_with("Structure removed. Recovered 2 wood. Wooden Gate blueprint placed.")) << message;
    EXPECT_EQ(Stock(), "93 98");
    EXPECT_EQ(town.PlacedBuildings().size(), 5u);
    EXPECT_FALSE(Tile(28, 26).Occupied());

    // The next piece gives way to a gate that moves, and nothing to one that cannot be paid.
    town.BeginMove(gate);
    WorldTile* tile;
    Vector3 position;
    ASSERT_TRUE(town.TryMoveSelectedFlexible(&Tile(29, 26), Center(29, 26), tile, position, message));
    EXPECT_EQ(message, "Structure removed. Recovered 2 wood. Blueprint moved. Snapped into the wall line.");
    EXPECT_EQ(gate->Tile->Grid(), (GridPosition{29, 26}));
    SetStock(8, 8);
    EXPECT_FALSE(Place(WoodenGate, 27, 26));
    EXPECT_TRUE(Tile(27, 26).Occupied());

    // A wall that is put back where it stood stays.
    PlacedBuilding* wall = town.PlacedBuildings().front();
    town.BeginMove(wall);
    ASSERT_TRUE(town.TryMoveSelectedFlexible(wall->Tile, wall->Object().Position(), tile, position, message));
    EXPECT_EQ(message, "Building moved. Snapped into the wall line.");
    EXPECT_EQ(town.PlacedBuildings().size(), 4u);
}

TEST_F(BuildingPlacementTest, AMovedBuildingKeepsWhatItIsAndCostsNothing)
{
    SetStock(0, 0);
    PlacedBuilding& shelter = AddBuilding(Shelter, Center(25, 30));
    PlacedBuilding& site = AddBuilding(Clinic, Center(25, 26), false);
    site.Data->DeliveredWood = 7;
    site.Data->AssignedBuilderId = "ada";
    EXPECT_TRUE(Tile(25, 30).Occupied());
    const auto move = [&](PlacedBuilding& building, int x, int z) {
        town.BeginMove(&building);
        town.UpdatePlacementPreview(&Tile(x, z), Center(x, z));
        WorldTile* tile;
        Vector3 position;
        return town.TryMoveSelectedFlexible(&Tile(x, z), Center(x, z), tile, position, message);
    };

    // The lonely tree of the meadow stands there.
    ASSERT_TRUE(move(shelter, 33, 30));
    EXPECT_TRUE(message.starts_with("Cleared 1 natural obstacle across the footprint and recovered ")) << message;
    EXPECT_TRUE(message.ends_with(" wood. Building moved. Entrance faces west toward the settlement.")) << message;
    EXPECT_FALSE(Tile(25, 30).Occupied());
    EXPECT_TRUE(Tile(33, 30).Occupied());
    EXPECT_EQ(shelter.Data->X, 33);
    EXPECT_EQ(town.MovingBuilding(), nullptr);
    // It never stands in its own way.
    ASSERT_TRUE(move(shelter, 33, 30));
    EXPECT_EQ(message, "Building moved. Entrance faces west toward the settlement.");

    ASSERT_TRUE(move(site, 33, 30));
    EXPECT_TRUE(message.starts_with("Moved to the nearest clear ground. Blueprint moved.")) << message;
    EXPECT_EQ(site.Data->DeliveredWood, 7);
    EXPECT_EQ(site.Data->AssignedBuilderId, "");

    town.BeginMove(&site);
    WorldTile* tile;
    Vector3 position;
    EXPECT_FALSE(town.TryMoveSelectedFlexible(nullptr, {}, tile, position, message));
    EXPECT_EQ(message, "Choose a spot inside the generated map. No clear space was found within 10 tiles.");
    EXPECT_EQ(town.MovingBuilding(), &site);
}

TEST_F(BuildingPlacementTest, RemovingGivesPartOfTheMaterialsBack)
{
    const struct
    {
        BuildingKind Kind;
        bool IsComplete;
        int DeliveredWood;
        const char* Answer;
    } cases[] = {{Workshop, true, 0, "Structure removed. Recovered 14 wood and 9 stone."},
                 {Bedroll, true, 0, "Structure removed. Recovered 1 wood."},
                 {Workshop, false, 10, "Blueprint cancelled. Returned 25 wood and 18 stone."},
                 {Workshop, false, 0, "Blueprint cancelled. Returned 28 wood and 18 stone."}};
    for (const auto& now : cases)
    {
        SetStock(0, 0);
        PlacedBuilding& building = AddBuilding(now.Kind, Center(26, 26), now.IsComplete);
        building.Data->DeliveredWood = now.DeliveredWood;
        const Handle<PlacedBuilding> handle = &building;
        EXPECT_TRUE(town.Demolish(&building, message));
        EXPECT_EQ(message, now.Answer);
        EXPECT_TRUE(message.find(Stock().substr(0, Stock().find(' ')) + " wood") != std::string::npos);
        EXPECT_EQ(handle.Get(), nullptr);
        EXPECT_TRUE(town.Buildings().empty());
        EXPECT_EQ(town.CompletedBuildingCount(), 0);
        EXPECT_FALSE(Tile(26, 26).Occupied());
        EXPECT_FALSE(town.Demolish(handle, message));
        EXPECT_EQ(message, "That structure is no longer there.");
    }
}

TEST_F(BuildingPlacementTest, TheOnlyStockpileStaysWhileNoOtherCouldBePaid)
{
    const auto refuses = [&](PlacedBuilding& stockpile) {
        const std::string before = Stock();
        const bool isRefused = !town.Demolish(&stockpile, message);
        if (isRefused)
        {
            EXPECT_EQ(message, "The colony could not pay for another Stockpile. Move this one instead.");
            EXPECT_EQ(Stock(), before);
            EXPECT_EQ(town.Buildings().size(), 1u);
        }
        return isRefused;
    };
    SetStock(0, 0);
    PlacedBuilding& plan = AddBuilding(Stockpile, Center(26, 26), false);
    plan.Data->DeliveredWood = 1;
    EXPECT_TRUE(refuses(plan));
    plan.Data->DeliveredWood = 0;
    EXPECT_FALSE(refuses(plan));

    SetStock(4, 3);
    PlacedBuilding& finished = AddBuilding(Stockpile, Center(26, 26));
    EXPECT_TRUE(refuses(finished));
    SetStock(4, 4);
    EXPECT_FALSE(refuses(finished));
    SetStock(0, 0);
    AddBuilding(Stockpile, Center(24, 26), false);
    EXPECT_FALSE(refuses(AddBuilding(Stockpile, Center(26, 26))));
}
}
