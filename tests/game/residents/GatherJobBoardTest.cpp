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

TEST_F(GatherJobs, WhoeverIsSentThereTakesTheTreeFromWhoeverHasChosenIt)
{
    ResourceNode& tree = Tree(1);
    SettlerAgent &ada = Settler("Ada"), &rowan = Settler("Rowan"), &mira = Settler("Mira");
    const Handle<GatherJob> job = board.Choose(tree, rowan);
    EXPECT_EQ(board.Send(&tree, ada, message), job.Get());
    EXPECT_EQ(message, "Ada assigned to gather wood.");
    EXPECT_EQ(board.Send(&tree, mira, message), nullptr);
    EXPECT_EQ(message, "Tree is already assigned to Ada.");
    EXPECT_EQ(board.ClaimClosest(mira), nullptr);

    // While she rests it is anybody's.
    board.Leave(job);
    EXPECT_EQ(board.ClaimClosest(rowan), job.Get());
    EXPECT_EQ(board.Resume(ada), job.Get());
    EXPECT_EQ(job->ClaimedBy, &ada);
    board.Leave(job);
    EXPECT_EQ(board.Send(&tree, mira, message), job.Get());
}

TEST_F(GatherJobs, OnlyWhatThePlayerWantsStaysOnTheBoard)
{
    SettlerAgent& ada = Settler("Ada");
    struct Row
    {
        bool IsSent;
        bool IsMarked;
        bool StaysAfterABreak;
        bool StaysAfterTheDuty;
    };
    int x = 0;
    for (const Row& row : {Row{false, false, false, false},
                           {true, false, true, false},
                           {true, true, true, true},
                           {false, true, true, true}})
    {
        ResourceNode& tree = Tree(++x);
        GatherJob* job = row.IsSent ? board.Send(&tree, ada, message) : board.Choose(tree, ada);
        // Also while somebody is at it.
        if (row.IsMarked)
        {
            EXPECT_TRUE(board.Queue(&tree, message)) << message;
            EXPECT_FALSE(board.Queue(&tree, message));
            EXPECT_EQ(message, "Already marked for gathering.");
        }
        board.Leave(job);
        EXPECT_EQ(tree.IsQueued(), row.StaysAfterABreak);
        board.EndDuty(ada);
        EXPECT_EQ(tree.IsQueued(), row.StaysAfterTheDuty);
    }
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
