#include "game/residents/GatherJobBoard.h"

#include "engine/core/Scene.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldTile.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct GatherJobs : testing::Test
{
    ~GatherJobs() override { Scene::Current().Clear(); }

    ResourceNode& Tree(int x, int amount = 3)
    {
        WorldTile& tile = SceneObject::Create("tile").Add<WorldTile>();
        tile.Configure(map, {x, 10}, TerrainKind::Forest);
        tile.Object().SetPosition({static_cast<float>(x), 0, 0});
        ResourceNode& node = SceneObject::Create("node").Add<ResourceNode>();
        node.Configure(x, ResourceKind::Wood, amount, tile);
        return node;
    }

    SettlerAgent& Settler(const char* name)
    {
        SettlerAgent& settler = SceneObject::Create(name).Add<SettlerAgent>();
        settler.Record.DisplayName = name;
        return settler;
    }

    TileMap map;
    GatherJobBoard& board = SceneObject::Create("Gather Jobs").Add<GatherJobBoard>();
    std::string message;
};
}

TEST_F(GatherJobs, AnOrderGoesToOneResidentAlone)
{
    ResourceNode& tree = Tree(1);
    EXPECT_EQ(board.Assign(&tree, nullptr, message), nullptr);
    EXPECT_EQ(message, "Select a settler first.");
    const Handle<GatherJob> job = board.Assign(&tree, &Settler("Ada"), message);
    EXPECT_EQ(message, "Ada assigned to gather wood.");
    EXPECT_EQ(board.Assign(&tree, &Settler("Rowan"), message), nullptr);
    EXPECT_EQ(message, "Already marked for gathering.");
    EXPECT_EQ(board.ClaimClosest(Settler("Rowan")), nullptr);

    board.Release(job, false);
    EXPECT_TRUE(tree.IsQueued());
    EXPECT_EQ(board.ClaimClosest(Settler("Rowan")), job.Get());
    board.Release(job, true);
    EXPECT_FALSE(tree.IsQueued());
    EXPECT_FALSE(job);
}

TEST_F(GatherJobs, TheNearestWaitingJobIsTakenOfEqualOnesTheNewest)
{
    ResourceNode& far = Tree(9);
    ResourceNode& left = Tree(2);
    ResourceNode& gone = Tree(1, 1);
    for (ResourceNode* tree : {&far, &left, &gone}) EXPECT_TRUE(board.Queue(tree, message));
    SettlerAgent& settler = Settler("Ada");
    settler.Object().SetPosition({4, 0.18f, 0});
    ResourceNode& right = Tree(6);
    EXPECT_TRUE(board.Queue(&right, message));
    gone.Harvest(1);

    EXPECT_EQ(board.ClaimClosest(settler)->Target, &right);
    EXPECT_EQ(board.ClaimClosest(settler)->Target, &left);
    far.Object().Destroy();
    EXPECT_EQ(board.ClaimClosest(settler), nullptr);
    EXPECT_EQ(board.Jobs().size(), 2u);
}
