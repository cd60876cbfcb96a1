/*
 * Checks how objects pass place, turn and scale down to their children, how a change of parent
 * acts on them, and how a tree is searched. Expected places are worked out by hand and compared
 * with a small tolerance, since turns leave rounding errors. The fixture clears the scene after
 * each test, so names and searches don't meet objects of an earlier one.
 */
#include "engine/core/Scene.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
void ExpectNear(const Vector3& actual, const Vector3& expected)
{
    EXPECT_NEAR(actual.x, expected.x, 1e-4f);
    EXPECT_NEAR(actual.y, expected.y, 1e-4f);
    EXPECT_NEAR(actual.z, expected.z, 1e-4f);
}

const Quaternion QuarterTurn = FromEuler(0, 90, 0);

struct MoveCounter : Component
{
    int Moves = 0;
    void OnMoved() override { ++Moves; }
};

struct Placement : testing::Test
{
    ~Placement() override { Scene::Current().Clear(); }
};
}

TEST_F(Placement, AnUnevenlySquashedStoneCarriesItsTurnedChildren)
{
    SceneObject& stone = SceneObject::Create("stone");
    SceneObject& chip = SceneObject::Create("chip", &stone);
    stone.SetLocal({10, 0, 0}, {1, 0, 0, 0}, {1, 1, 3});
    chip.SetLocal({0, 0, 1}, QuarterTurn, {1, 1, 1});

    // The chip's local (0, 0, 1) is stretched by 3 along z and moved by 10 along x.
    ExpectNear(chip.Position(), {10, 0, 3});
    // The chip's own x points back, along the stone's long axis.
    ExpectNear(chip.PointToWorld({1, 0, 0}), {10, 0, 0});
    ExpectNear(chip.PointToLocal({10, 0, 0}), {1, 0, 0});
    ExpectNear(chip.Forward(), {1, 0, 0});

    chip.SetPosition({12, 5, 6});
    // The way from the stone is (2, 5, 6); divided by its scale (1, 1, 3) this gives (2, 5, 2).
    ExpectNear(chip.LocalPosition(), {2, 5, 2});
    chip.SetRotation({1, 0, 0, 0});
    ExpectNear(chip.Forward(), {0, 0, 1});
}

TEST_F(Placement, AChildKeepsItsLocalValuesUnderANewParentAndIsToldOnceThatItMoved)
{
    SceneObject& first = SceneObject::Create("first");
    SceneObject& second = SceneObject::Create("second");
    second.SetLocalPosition({5, 0, 0});
    SceneObject& child = SceneObject::Create("child", &first);
    child.SetLocalPosition({1, 0, 0});
    MoveCounter& counter = child.Add<MoveCounter>();

    // Reading the world placement first makes the next change count as a move. The new parent and
    // that parent's own move then follow with no reading between them, so they are told as one.
    child.World();
    child.SetParent(&second);
    second.SetLocalPosition({6, 0, 0});
    EXPECT_EQ(counter.Moves, 1);
    ExpectNear(child.Position(), {7, 0, 0});
    // Setting the value it already has moves nothing.
    second.SetLocalPosition({6, 0, 0});
    EXPECT_EQ(counter.Moves, 1);

    // The child already hangs under second, so this would close a ring; the call leaves second
    // without a parent.
    second.SetParent(&child);
    EXPECT_EQ(second.Parent(), nullptr);
}

TEST_F(Placement, SearchesGoDepthFirstAndFindInactiveOnes)
{
    SceneObject& tree = SceneObject::Create("tree");
    SceneObject& crown = SceneObject::Create("Crown", &tree);
    SceneObject& leaf = SceneObject::Create("Fine Leaf", &crown);
    SceneObject& trunk = SceneObject::Create("Trunk Leaf", &tree);
    crown.SetActive(false);

    // The crown comes before the trunk and is searched to its depth first, so its leaf wins
    // although the crown is inactive.
    EXPECT_EQ(tree.FindContaining("leaf"), &leaf);
    EXPECT_EQ(tree.Child("Trunk Leaf"), &trunk);
    // Child looks at direct children alone, and the leaf is a grandchild.
    EXPECT_EQ(tree.Child("Fine Leaf"), nullptr);
    EXPECT_EQ(tree.FindIgnoringCase("fine LEAF"), &leaf);
    leaf.Add<MoveCounter>();
    trunk.Add<MoveCounter>();
    EXPECT_EQ(tree.GetAll<MoveCounter>().size(), 1u);
    EXPECT_EQ(tree.GetAll<MoveCounter>(true).size(), 2u);
    EXPECT_EQ(Scene::First<MoveCounter>(), trunk.Get<MoveCounter>());
}
