#include "game/world/ResourceNode.h"

#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/MeshRenderer.h"
#include "game/look/VantrethPalette.h"
#include "game/world/WorldTile.h"
#include "tests/support/PlayedProgram.h"

#include <gtest/gtest.h>

#include <map>

using namespace Vantreth;

namespace
{
struct ResourceNodes : testing::Test, PlayedProgram
{
    ResourceNode& Create(int id, ResourceKind kind, int amount)
    {
        WorldTile& tile = SceneObject::Create("tile").Add<WorldTile>();
        tile.Configure(map, {id % 60, id / 60}, TerrainKind::Grass);
        ResourceNode& node = SceneObject::Create("node").Add<ResourceNode>();
        node.Configure(id, kind, amount, tile);
        return node;
    }

    static std::vector<SceneObject*> PartsNamed(const ResourceNode& node, std::string_view name)
    {
        std::vector<SceneObject*> parts;
        for (MeshRenderer* renderer : node.Object().GetAll<MeshRenderer>(true))
            if (renderer->Object().Name() == name) parts.push_back(&renderer->Object());
        return parts;
    }

    TileMap map;
};
}

TEST_F(ResourceNodes, GiveExactlyWhatTheyHave)
{
    ResourceNode& tree = Create(1833, ResourceKind::Wood, 3);
    EXPECT_EQ(tree.Harvest(-2), 0);
    EXPECT_EQ(tree.Harvest(2), 2);
    EXPECT_EQ(tree.Object().LocalScale(), Vector3(1));
    EXPECT_EQ(tree.Harvest(5), 1);
    EXPECT_TRUE(tree.IsDepleted());
    EXPECT_EQ(tree.Object().LocalScale(), Vector3(0.01f));
    EXPECT_EQ(tree.Harvest(1), 0);
}

TEST_F(ResourceNodes, AStoneWearsDownAsItIsWorked)
{
    ResourceNode& stone = Create(500, ResourceKind::Stone, 16);
    stone.Harvest(8);
    EXPECT_NEAR(stone.Object().LocalScale().x, 0.92f, 1e-5f);
    EXPECT_TRUE(PartsNamed(stone, "Loose Stone Fragment Left")[0]->IsActive());
    EXPECT_NEAR(PartsNamed(stone, "Fresh Stone Face")[0]->LocalScale().x, 0.25f * 1.02f, 1e-5f);
    EXPECT_FALSE(PartsNamed(stone, "Loose Stone Fragment Right")[0]->IsActive());
    stone.Harvest(8);
    EXPECT_FALSE(PartsNamed(stone, "Fresh Stone Face")[0]->IsActive());
}

TEST_F(ResourceNodes, TheIdDecidesWhatATreeLooksLike)
{
    const ResourceNode& evergreen = Create(1832, ResourceKind::Wood, 12);
    EXPECT_EQ(PartsNamed(evergreen, "Leaf Cluster").size(), 3u);
    ASSERT_EQ(PartsNamed(evergreen, "Connected Branch").size(), 3u);
    EXPECT_FALSE(PartsNamed(evergreen, "Connected Branch")[0]->IsActive());
    EXPECT_EQ(PartsNamed(evergreen, "Fine Branch Crown").size(), 0u);

    const ResourceNode& first = Create(1833, ResourceKind::Wood, 12);
    const ResourceNode& second = Create(1833, ResourceKind::Wood, 20);
    const auto firstParts = first.Object().GetAll<MeshRenderer>(true),
               secondParts = second.Object().GetAll<MeshRenderer>(true);
    // Sixteen parts and the shadow.
    ASSERT_EQ(firstParts.size(), 17u);
    for (std::size_t i = 0; i < firstParts.size(); ++i)
    {
        EXPECT_EQ(firstParts[i]->Object().LocalPosition(), secondParts[i]->Object().LocalPosition());
        EXPECT_EQ(firstParts[i]->Material(), secondParts[i]->Material());
    }
}

TEST_F(ResourceNodes, EvergreensStandInNoRows)
{
    int inColumn[4] = {};
    for (int id = 1200; id < 1320; ++id)
        if (PartsNamed(Create(id, ResourceKind::Wood, 12), "Fine Branch Crown").empty()) ++inColumn[id % 4];
    for (const int evergreens : inColumn)
    {
        EXPECT_GT(evergreens, 2);
        EXPECT_LT(evergreens, 15);
    }
}

TEST_F(ResourceNodes, NeighboursInABareWoodLookDifferent)
{
    std::map<const Engine::Mesh*, int> crowns;
    int rootsTowards[4] = {};
    for (int id = 1200; id < 1320; ++id)
    {
        ResourceNode& tree = Create(id, ResourceKind::Wood, 12);
        for (const SceneObject* crown : PartsNamed(tree, "Fine Branch Crown"))
            ++crowns[crown->Get<MeshRenderer>()->Mesh()];
        const Vector3 root =
            PartsNamed(tree, "Root Flare")[0]->LocalPosition() + tree.Object().Position() - tree.DrawnPosition();
        ++rootsTowards[(root.x > 0 ? 1 : 0) + (root.z > 0 ? 2 : 0)];
    }
    EXPECT_EQ(crowns.size(), 4u);
    for (const auto& [crown, count] : crowns) EXPECT_LT(count, 40);
    for (const int count : rootsTowards) EXPECT_GT(count, 15);
}

TEST_F(ResourceNodes, SnowCoversRootsAndAllOfAnEvergreen)
{
    ResourceNode& evergreen = Create(1832, ResourceKind::Wood, 12);
    const SceneObject& root = *PartsNamed(evergreen, "Root Flare")[0];
    const Vector3 built = root.LocalPosition();
    // Years leave no trace.
    for (int year = 0; year < 3; ++year)
    {
        evergreen.ApplySeasonVisuals(SeasonKind::Winter);
        EXPECT_LT(root.LocalPosition().y, built.y - 0.05f);
        evergreen.ApplySeasonVisuals(SeasonKind::Spring);
        EXPECT_EQ(root.LocalPosition(), built);
    }

    // It slides off what is steeper than this.
    constexpr float LeastUp = 0.45f;
    for (const SceneObject* cone : PartsNamed(evergreen, "Leaf Cluster"))
    {
        const Engine::Mesh& mesh = *cone->Get<MeshRenderer>()->Mesh();
        int snowy = 0;
        for (const Vector3& normal : mesh.Normals()) snowy += glm::normalize(normal / cone->LocalScale()).y > LeastUp;
        EXPECT_GT(snowy, mesh.VertexCount() / 2);
    }
}

TEST_F(ResourceNodes, SeasonsStartFromTheTreeAsItWasBuilt)
{
    EXPECT_EQ(ResourceNode::AutumnLeafTargetColor(1833, 0), Hex("B28A48"));
    EXPECT_EQ(ResourceNode::AutumnLeafTargetColor(1833, 1), Hex("96503A"));
    EXPECT_FLOAT_EQ(ResourceNode::AutumnLeafBlend(1833, 0), 0.725f);
    EXPECT_FLOAT_EQ(ResourceNode::AutumnLeafBlend(1833, 1), 0.67f);
    EXPECT_FLOAT_EQ(ResourceNode::AutumnCanopyVolume(1833, false, 0), 0.92f);
    EXPECT_FLOAT_EQ(ResourceNode::AutumnCanopyVolume(1833, false, 1), 0.88f);

    ResourceNode& tree = Create(1833, ResourceKind::Wood, 12);
    SceneObject& leaves = *PartsNamed(tree, "Leaf Cluster")[0];
    const auto color = [&] { return leaves.Get<MeshRenderer>()->Overrides().GetColor("_Color"); };
    const Vector3 built = leaves.LocalScale();
    tree.ApplySeasonVisuals(SeasonKind::Autumn);
    const Color autumn = color();
    const SceneObject& twigs = *PartsNamed(tree, "Fine Branch Crown")[0];
    EXPECT_FALSE(twigs.IsActive());
    tree.ApplySeasonVisuals(SeasonKind::Winter);
    EXPECT_FALSE(leaves.IsActive());
    EXPECT_TRUE(twigs.IsActive());
    EXPECT_TRUE(PartsNamed(tree, "Winter Branch Snow")[0]->IsActive());
    tree.ApplySeasonVisuals(SeasonKind::Autumn);
    EXPECT_EQ(color(), autumn);
    // A season that this build does not know shows the tree as built.
    tree.ApplySeasonVisuals(SeasonKind(9));
    EXPECT_EQ(leaves.LocalScale(), built);
    EXPECT_EQ(color(), leaves.Get<MeshRenderer>()->Material()->MainColor());
}

TEST_F(ResourceNodes, AStrokeLeansTheTreeTowardsTheWorkerAndEnds)
{
    ResourceNode& tree = Create(1833, ResourceKind::Wood, 12);
    RunFrame(0.02);
    tree.PulseWorkImpact(tree.DrawnPosition() + Vector3(1, 0, 0));
    EXPECT_GT(tree.Object().Up().x, 0.05f);
    EXPECT_GT(PartsNamed(tree, "Flying Wood Chip")[0]->Position().x, tree.DrawnPosition().x + 0.2f);
    Time::SetScale(0);
    RunFrame(0.05);
    for (int i = 0; i < 10; ++i) RunFrame(0.1);
    EXPECT_GT(tree.Object().Up().x, 0.01f);
    Time::SetScale(1);
    for (int i = 0; i < 6; ++i) RunFrame(0.1);
    EXPECT_EQ(tree.Object().Up(), Vector3(0, 1, 0));
    EXPECT_FALSE(PartsNamed(tree, "Flying Wood Chip")[0]->IsActive());
}

// Also what is made only later.
TEST_F(ResourceNodes, AllThatIsDrawnStandsBesideTheMiddleOfTheTile)
{
    for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone})
    {
        ResourceNode& node = Create(1833, kind, 12);
        const Vector3 shift = node.DrawnPosition() - node.Object().Position();
        ASSERT_GT(glm::length(shift), 0.05f);
        node.SetQueued(true);
        node.Harvest(6);
        node.PulseWorkImpact(node.DrawnPosition() + Vector3(1, 0, 0));
        const bool isTree = kind == ResourceKind::Wood;
        for (const char* name : {isTree ? "Trunk" : "Stone", "GatherMarker", "Soft Contact Shadow"})
        {
            const Vector3 place = PartsNamed(node, name)[0]->LocalPosition();
            EXPECT_NEAR(place.x, shift.x, 1e-5f) << name;
            EXPECT_NEAR(place.z, shift.z, 1e-5f) << name;
        }
        const SceneObject& wear = *PartsNamed(node, isTree ? "Fresh Chop Face" : "Fresh Stone Face")[0]->Parent();
        EXPECT_NEAR(wear.LocalPosition().x, shift.x, 1e-5f);
        const SceneObject& chips = *PartsNamed(node, isTree ? "Flying Wood Chip" : "Flying Stone Chip")[0]->Parent();
        EXPECT_NEAR(chips.LocalPosition().z, shift.z, 1e-5f);
    }
}

TEST_F(ResourceNodes, TheMarkerShowsExactlyWhileTheNodeIsQueued)
{
    ResourceNode& stone = Create(500, ResourceKind::Stone, 16);
    stone.SetQueued(true);
    ASSERT_EQ(PartsNamed(stone, "GatherMarker").size(), 1u);
    EXPECT_TRUE(PartsNamed(stone, "GatherMarker")[0]->IsActive());
    stone.SetQueued(false);
    EXPECT_FALSE(PartsNamed(stone, "GatherMarker")[0]->IsActive());
}
