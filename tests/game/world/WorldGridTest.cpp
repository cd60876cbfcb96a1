#include "game/world/WorldGrid.h"

#include "engine/core/Scene.h"
#include "engine/draw/MeshRenderer.h"
#include "game/economy/ResourceInventory.h"
#include "game/residents/GatherJobBoard.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldTile.h"

#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Vantreth;

namespace
{
struct WorldGridTest : testing::Test, PlayedGame
{
    WorldGridTest()
    {
        Step = 0.1;
        record.Seed = 12345;
    }

    WorldGrid& Generate()
    {
        VantrethGame* game = VantrethGame::Instance();
        WorldGrid& world = SceneObject::Create("World").Add<WorldGrid>();
        world.Configure(game ? *game : SmallColony::CreateRoot(), record);
        return world;
    }

    // Nothing grows there yet.
    WorldGrid& GenerateBare()
    {
        for (int id = 0; id < SeededWorld::TileCount; ++id) record.DepletedResourceIds.push_back(id);
        return Generate();
    }

    static ResourceNode& Grow(WorldGrid& world, ResourceKind kind, GridPosition tile)
    {
        return world.CreateResourceNode(WorldGrid::ToTileId(tile), kind, 3, *world.GetTile(tile), true);
    }

    VantrethSaveData record;
};

constexpr GridPosition FirstTree{33, 30}, FirstStone{27, 30};
}

TEST_F(WorldGridTest, ATownCentreOffTheMapCountsAsTheNearestTile)
{
    record.HasBaseCenter = true;
    record.BaseX = std::numeric_limits<int>::max();
    record.BaseZ = -3;
    WorldGrid& world = Generate();
    EXPECT_EQ(world.BaseCenter(), (GridPosition{59, 0}));
    VantrethSaveData saved;
    world.Capture(saved);
    EXPECT_EQ(saved.BaseX, record.BaseX);
    EXPECT_EQ(saved.BaseZ, record.BaseZ);
}

TEST_F(WorldGridTest, PointsAndTilesFindEachOther)
{
    WorldGrid& world = Generate();
    struct Case
    {
        Vector3 Point;
        GridPosition Grid;
    };
    constexpr float infinity = std::numeric_limits<float>::infinity();
    const Case cases[] = {
        {{0, 5, 0}, {30, 30}},      {{1, 5, 1}, {30, 30}},        {{-29.5f, 0, -29.5f}, {0, 0}},
        {{-30.1f, 0, 0}, {-1, 30}}, {{infinity, 0, 0}, {-1, -1}}, {{0, 0, 1e20f}, {-1, -1}},
    };
    for (const Case& c : cases) EXPECT_EQ(WorldGrid::WorldToGrid(c.Point), c.Grid) << c.Point.x;
    EXPECT_EQ(world.GetTile({-1, 30}), nullptr);
    EXPECT_EQ(world.GetTile({0, 60}), nullptr);
    EXPECT_EQ(world.GetTile({30, 30})->Grid(), (GridPosition{30, 30}));
    EXPECT_EQ(world.GetStandingPosition({30, 30}).x, WorldGrid::CenterWorld().x);
}

TEST_F(WorldGridTest, SavedValuesAreBroughtIntoTheirRanges)
{
    record.UnlockRadius = 40;
    record.BaseRadius = 1;
    record.GatherRadius = 9;
    record.PendingStoneRegrowth = -4;
    record.HasBaseCenter = true;
    record.BaseX = std::numeric_limits<int>::min();
    WorldGrid& world = Generate();
    EXPECT_EQ(world.UnlockRadius(), 29);
    EXPECT_EQ(world.BaseRadius(), 4);
    EXPECT_EQ(world.GatherRadius(), 8);
    EXPECT_EQ(world.PendingStoneRegrowth(), 0);

    VantrethSaveData saved;
    world.Capture(saved);
    EXPECT_EQ(saved.BaseX, record.BaseX);
    EXPECT_EQ(saved.UnlockRadius, 29);
}

TEST_F(WorldGridTest, WhatIsUsedUpStaysAwayAndWhatGrewBackReturns)
{
    WorldGrid& first = Generate();
    const int tree = WorldGrid::ToTileId(FirstTree);
    first.MarkResourceDepleted(first.GetTile(FirstTree)->Resource());
    EXPECT_EQ(first.GetTile(FirstTree)->Resource(), nullptr);
    EXPECT_EQ(first.PendingWoodRegrowth(), 1);
    first.CreateResourceNode(tree, ResourceKind::Stone, 9, *first.GetTile(FirstTree), true);
    first.Capture(record);
    Scene::Current().Clear();

    // Used up at last, off the map, in the water, under a tree, and a kind that does not grow: all dropped.
    const int stone = WorldGrid::ToTileId(FirstStone);
    for (const ResourceNodeSaveData& wrong :
         {ResourceNodeSaveData{WorldGrid::ToTileId({30, 30}), ResourceKind::Wood, 0},
          {-5, ResourceKind::Wood, 3},
          {3600, ResourceKind::Wood, 3},
          {0, ResourceKind::Wood, 3},
          {stone, ResourceKind::Wood, 3},
          {WorldGrid::ToTileId({30, 30}), ResourceKind::Food, 3}})
        record.DynamicResources.push_back(wrong);

    WorldGrid& second = Generate();
    const ResourceNode* grown = second.GetTile(FirstTree)->Resource();
    ASSERT_TRUE(grown);
    EXPECT_EQ(grown->Kind(), ResourceKind::Stone);
    EXPECT_EQ(grown->Remaining(), 9);
    EXPECT_EQ(second.CaptureDynamicResources().size(), 1u);
    EXPECT_EQ(second.GetTile(FirstStone)->Resource()->Kind(), ResourceKind::Stone);
    EXPECT_EQ(second.GetTile({30, 30})->Resource(), nullptr);
}

TEST_F(WorldGridTest, WoodsDoNotStandInRowsNorInTheWater)
{
    WorldGrid& world = Generate();
    float least = 1, most = -1;
    for (const auto& [id, node] : world.ActiveResourceNodes())
    {
        const WorldTile& tile = *node->Tile();
        EXPECT_EQ(node->Object().Position().x, tile.Object().Position().x);
        const Vector3 shift = node->DrawnPosition() - node->Object().Position();
        const float reach = node->Kind() == ResourceKind::Wood ? 0.2501f : 0.1501f;
        EXPECT_LE(std::max(std::abs(shift.x), std::abs(shift.z)), reach);
        least = std::min(least, shift.x);
        most = std::max(most, shift.x);
        for (const int side : {-1, 0, 1})
        {
            const GridPosition beside{tile.Grid().X + (shift.x < 0 ? -1 : 1), tile.Grid().Z + side};
            const GridPosition before{tile.Grid().X + side, tile.Grid().Z + (shift.z < 0 ? -1 : 1)};
            EXPECT_TRUE(shift.x == 0 || !world.Map().Has(beside, TileMap::NoLand)) << id;
            EXPECT_TRUE(shift.z == 0 || !world.Map().Has(before, TileMap::NoLand)) << id;
        }
    }
    EXPECT_LT(least, -0.2f);
    EXPECT_GT(most, 0.2f);
}

TEST_F(WorldGridTest, OwedTreesGrowBackFarFromTheTownWoodFirst)
{
    WorldGrid& world = Generate();
    world.ApplySeasonVisuals(SeasonKind::Winter);
    std::vector<ResourceNode*> used;
    for (const auto& [id, node] : world.ActiveResourceNodes())
        if (node->Kind() == ResourceKind::Wood && used.size() < 2) used.push_back(node);
    used.push_back(world.GetTile(FirstStone)->Resource());
    const std::size_t before = world.ActiveResourceNodes().Count();
    for (ResourceNode* node : used) world.MarkResourceDepleted(node);

    Play(44);
    EXPECT_EQ(world.ActiveResourceNodes().Count(), before - 3);
    Play(2);
    EXPECT_EQ(world.PendingWoodRegrowth(), 1);
    Play(90);
    EXPECT_EQ(world.PendingWoodRegrowth() + world.PendingStoneRegrowth(), 0);

    const std::vector<ResourceNodeSaveData> grown = world.CaptureDynamicResources();
    ASSERT_EQ(grown.size(), 3u);
    EXPECT_EQ(grown[2].Kind, ResourceKind::Stone);
    for (const ResourceNodeSaveData& node : grown)
    {
        const GridPosition grid = WorldGrid::FromTileId(node.Id);
        EXPECT_EQ(WorldGrid::GridDistanceFromCenter(grid), 7);
        EXPECT_GE(node.Remaining, 14);
        EXPECT_LE(node.Remaining, 21);
        // As bare as its neighbours.
        for (const MeshRenderer* part : world.GetTile(grid)->Resource()->Object().GetAll<MeshRenderer>(true))
            EXPECT_TRUE(part->Object().Name() != "Fine Branch Crown" || part->Object().IsActive());
    }
}

TEST_F(WorldGridTest, WorkersStandBesideTheTreeEachOnASideOfHisOwn)
{
    WorldGrid& world = Generate();
    const ResourceNode* tree = world.GetTile(FirstTree)->Resource();
    GridPosition place;
    std::vector<Vector3> way;
    ASSERT_TRUE(world.TryFindResourceWorkPath(world.GetStandingPosition({30, 30}), tree, 0, place, way));
    EXPECT_EQ(place, (GridPosition{32, 30}));
    EXPECT_EQ(way.size(), 2u);
    // Already there: no way to go, and still a place.
    ASSERT_TRUE(world.TryFindResourceWorkPath(world.GetStandingPosition(place), tree, -7, place, way));
    EXPECT_TRUE(way.empty());

    // On the only free tile, others are closed.
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        world.GetTile({FirstTree.X + offset.X, FirstTree.Z + offset.Z})->SetOccupied(offset != GridPosition{1, 1});
    ASSERT_TRUE(world.TryFindResourceWorkPath(world.GetStandingPosition({34, 31}), tree, 3, place, way));
    EXPECT_EQ(place, (GridPosition{34, 31}));
    EXPECT_TRUE(way.empty());
}

TEST_F(WorldGridTest, WhoeverStandsInTheMiddleOfAWoodWalksOutBetweenTheTrees)
{
    WorldGrid& world = Generate();
    for (int z = 28; z <= 32; ++z)
        for (int x = 28; x <= 32; ++x)
            if (!world.GetTile({x, z})->Resource()) Grow(world, ResourceKind::Wood, {x, z});
    const Vector3 here = world.GetStandingPosition({30, 30});
    for (const ResourceNode* tree : {world.FindClosestAvailableResource(ResourceKind::Wood, here),
                                     world.FindBestGuidedResource(ResourceKind::Wood, here)})
    {
        GridPosition place;
        std::vector<Vector3> way;
        EXPECT_FALSE(world.Map().HasWayBeside({30, 30}, tree->Tile()->Grid(), TileMap::ClosedToWorkers))
            << "around all others";
        ASSERT_TRUE(world.TryFindResourceWorkPath(here, tree, 0, place, way));
        EXPECT_GE(way.size(), 3u);
        EXPECT_FALSE(world.GetTile(place)->Resource());
    }
}

// Everywhere along the shore somebody is shut in between the water and houses. Trees shut nobody in.
TEST_F(WorldGridTest, TheWayOutOfAGapLeadsOverLandToFreeGround)
{
    const WorldGrid& world = Generate();
    int found = 0;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const GridPosition here = WorldGrid::FromTileId(id);
        if (world.Map().Has(here, TileMap::Closed)) continue;
        const Vector3 place = world.GetStandingPosition(here);
        EXPECT_TRUE(world.FindWayOutOfGap(place).empty()) << here.X << " " << here.Z;
        std::vector<WorldTile*> houses;
        for (const GridPosition side : WorldGrid::ResourceWorkOffsets)
            if (WorldTile* tile = world.GetTile({here.X + side.X, here.Z + side.Z});
                tile && !tile->IsWater() && (side.X == 0 || side.Z == 0))
                houses.push_back(tile);
        if (houses.size() == 4) continue;
        for (WorldTile* house : houses) house->SetOccupied(true);
        const std::vector<Vector3> way = world.FindWayOutOfGap(place);
        for (const Vector3& point : way)
            EXPECT_FALSE(world.Map().Has(WorldGrid::WorldToGrid(point), TileMap::NoLand)) << here.X << " " << here.Z;
        for (WorldTile* house : houses) house->SetOccupied(false);
        if (way.empty()) continue;
        EXPECT_FALSE(world.Map().Has(WorldGrid::WorldToGrid(way.back()), TileMap::ClosedToWorkers));
        ++found;
    }
    EXPECT_GT(found, 100);
}

TEST_F(WorldGridTest, ARockBehindTreesIsNearerThanOneFarAwayInTheOpen)
{
    WorldGrid& world = GenerateBare();
    const ResourceNode& near = Grow(world, ResourceKind::Stone, {35, 30});
    const ResourceNode& far = Grow(world, ResourceKind::Stone, {22, 30});
    for (int x = 33; x <= 37; ++x)
        for (int z = 28; z <= 32; ++z)
            if (x == 33 || x == 37 || z == 28 || z == 32) Grow(world, ResourceKind::Wood, {x, z});
    const Vector3 here = world.GetStandingPosition({30, 30});
    EXPECT_EQ(world.FindClosestAvailableResource(ResourceKind::Stone, here), &near);
    EXPECT_EQ(world.FindBestGuidedResource(ResourceKind::Stone, here), &near);

    // With no free tile around it, it waits until a tree has gone.
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        Grow(world, ResourceKind::Wood, {35 + offset.X, 30 + offset.Z});
    EXPECT_EQ(world.FindClosestAvailableResource(ResourceKind::Stone, here), &far);
    EXPECT_EQ(world.FindBestGuidedResource(ResourceKind::Stone, here), &far);
}

TEST_F(WorldGridTest, WorkersGoBetweenTreesOnlyWhereThatIsLessThanHalfAsLong)
{
    WorldGrid& world = GenerateBare();
    const ResourceNode& rock = Grow(world, ResourceKind::Stone, {35, 30});
    const Vector3 here = world.GetStandingPosition({30, 30});
    const auto steps = [&] {
        GridPosition place;
        std::vector<Vector3> way;
        EXPECT_TRUE(world.TryFindResourceWorkPath(here, &rock, 0, place, way));
        return way.size();
    };
    // A row of trees in between, longer and longer.
    for (int z = 29; z <= 31; ++z) Grow(world, ResourceKind::Wood, {33, z});
    EXPECT_EQ(steps(), 7u);
    for (const int z : {28, 32}) Grow(world, ResourceKind::Wood, {33, z});
    EXPECT_EQ(steps(), 4u);
}

TEST_F(WorldGridTest, TerritoryIsPaidForAndEndsAtTheEdge)
{
    record.UnlockRadius = 28;
    WorldGrid& world = Generate();
    ResourceInventory stock;
    std::string message;
    EXPECT_FALSE(world.TryExpand(stock, message));
    EXPECT_EQ(message, "Securing land needs 165 wood and 99 stone.");
    stock.Restore(170, 100, 0, 0, 0, 0, 0, 0);
    EXPECT_TRUE(world.GetTile({1, 30})->Locked());
    EXPECT_TRUE(world.TryExpand(stock, message));
    EXPECT_EQ(world.UnlockRadius(), 29);
    EXPECT_FALSE(world.GetTile({1, 30})->Locked());
    EXPECT_EQ(stock.Get(ResourceKind::Wood), 5);
    EXPECT_FALSE(world.TryExpand(stock, message));
    EXPECT_EQ(message, "The entire region is already secured.");
}

TEST_F(WorldGridTest, SearchesSkipWhatIsQueuedOrGone)
{
    WorldGrid& world = Generate();
    const Vector3 here = world.GetStandingPosition({32, 30});
    ResourceNode* nearest = world.FindClosestAvailableResource(ResourceKind::Wood, here);
    EXPECT_EQ(nearest, world.GetTile(FirstTree)->Resource());

    GatherJobBoard& board = SceneObject::Create("Gather Jobs").Add<GatherJobBoard>();
    std::string message;
    EXPECT_TRUE(board.Queue(nearest, message));
    EXPECT_EQ(message, "Tree marked. A settler is on the way.");
    EXPECT_FALSE(board.Queue(nearest, message));
    EXPECT_EQ(message, "Already marked for gathering.");
    EXPECT_NE(world.FindClosestAvailableResource(ResourceKind::Wood, here), nearest);

    // A tree that stands alone is easier to point out than a nearer one in a wood.
    const ResourceNode* guided = world.FindBestGuidedResource(ResourceKind::Wood, here);
    const auto score = [&](const ResourceNode& node) {
        const Vector3 place = node.Object().Position();
        float sum = glm::dot(place - here, place - here);
        for (const auto& [id, other] : world.ActiveResourceNodes())
        {
            const Vector3 way = other->Object().Position() - place;
            if (other != &node && WorldGrid::IsAvailableResource(other, ResourceKind::Wood) &&
                glm::dot(way, way) <= 5.76f)
                sum += 6;
        }
        return sum;
    };
    for (const auto& [id, node] : world.ActiveResourceNodes())
    {
        if (!WorldGrid::IsAvailableResource(node, ResourceKind::Wood)) continue;
        EXPECT_LE(score(*guided), score(*node));
    }
    // Where nobody can stand beside it, it is the wrong one.
    const GridPosition tile = guided->Tile()->Grid();
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        world.GetTile({tile.X + offset.X, tile.Z + offset.Z})->SetOccupied(true);
    const ResourceNode* next = world.FindBestGuidedResource(ResourceKind::Wood, here);
    EXPECT_NE(next, guided);
    EXPECT_TRUE(world.HasWayToWork(here, *next));
}

TEST_F(WorldGridTest, ThePlayerIsLedToWhateverHeHasNotAskedForYet)
{
    WorldGrid& world = GenerateBare();
    const Vector3 here = world.GetStandingPosition({30, 30});
    GatherJobBoard& board = SceneObject::Create("Gather Jobs").Add<GatherJobBoard>();
    VantrethGame::Instance()->JobBoard = &board;
    SettlerAgent& resident = SceneObject::Create("Rowan").Add<SettlerAgent>();
    std::string message;

    ResourceNode& near = Grow(world, ResourceKind::Stone, {33, 30});
    const ResourceNode& far = Grow(world, ResourceKind::Stone, {24, 30});
    const auto guided = [&] { return world.FindBestGuidedResource(ResourceKind::Stone, here); };
    GatherJob* job = board.Choose(near, resident);
    EXPECT_EQ(guided(), &near) << "whoever has only chosen it makes way";
    EXPECT_EQ(world.FindClosestAvailableResource(ResourceKind::Stone, here), &far);
    board.Leave(job);
    job = board.Send(&near, resident, message);
    EXPECT_EQ(guided(), &far);
    board.EndDuty(resident);
    EXPECT_EQ(guided(), &near);
    board.Leave(job);
    EXPECT_TRUE(board.Queue(&near, message));
    EXPECT_EQ(guided(), &far);
}
