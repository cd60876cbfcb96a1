#include "game/appearance/tools/CarriedProps.h"
#include "engine/core/Log.h"
#include "engine/core/Scene.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Model.h"
#include "game/appearance/tools/PropAttachment.h"
#include "game/residents/SettlerAgent.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct CarriedPropsTest : testing::Test
{
    ~CarriedPropsTest() override { Scene::Current().Clear(); }
};

// A stick along one axis, far from the model's own middle, with a head on one side.
void RegisterStick(const char* path, const Vector3& size)
{
    Assets<Model>::Register(path, [size] {
        auto stick = std::make_shared<Model>();
        stick->Nodes.push_back({.Name = "Stick", .Position = {3, 5, 7}, .Scale = size, .Mesh = &Mesh::Cube()});
        return stick;
    });
}
}

TEST_F(CarriedPropsTest, AnyModelIsHeldUprightAtItsGrip)
{
    RegisterStick("Test/AlongX", {9, 1, 1});
    RegisterStick("Test/AlongY", {1, 9, 1});
    RegisterStick("Test/AlongZ", {1, 1, 9});
    for (const char* path : {"Test/AlongX", "Test/AlongY", "Test/AlongZ"})
        for (const auto& [grip, least] : {std::pair{0.22f, -0.198f}, {0.0f, 0.0f}, {7.0f, -0.9f}})
        {
            SceneObject& hand = SceneObject::Create("Hand");
            hand.SetLocal({1, 2, 3}, FromEuler(20, 30, 40), Vector3(0.66f));
            ASSERT_TRUE(AttachImportedProp(hand, path, "Stick", 0.9f, grip));
            const Bounds held = CalculateLocalRendererBounds(hand, *hand.Child("Stick"));
            EXPECT_NEAR(held.Least.y, least, 1e-4f) << path;
            EXPECT_NEAR(held.Greatest.y, least + 0.9f, 1e-4f) << path;
            EXPECT_NEAR(held.Center().x, 0, 1e-4f) << path;
            EXPECT_NEAR(held.Center().z, 0, 1e-4f) << path;
        }
}

TEST_F(CarriedPropsTest, AMissingModelLeavesAnEmptyHand)
{
    SceneObject& hand = SceneObject::Create("Hand");
    EXPECT_FALSE(AttachImportedProp(hand, "Test/Nowhere", "Nothing", 1, 0.5f));
    EXPECT_FALSE(AttachImportedWorkTool(hand, "Test/Nowhere", "Nothing", 1));
    EXPECT_EQ(hand.ChildCount(), 0);
}

TEST_F(CarriedPropsTest, AResidentHasEverythingAtHandAndShowsNothing)
{
    using Fields = SettlerVisualRig::Fields;
    constexpr Handle<SceneObject> Fields::*Props[] = {
        &Fields::hauledMaterials,  &Fields::carriedGame,       &Fields::carriedCrop, &Fields::carriedBucket,
        &Fields::constructionTool, &Fields::axeTool,           &Fields::pickaxeTool, &Fields::fieldDressingKnife,
        &Fields::huntingTool,      &Fields::swordTool,         &Fields::spearTool,   &Fields::shieldTool,
        &Fields::mealProp,         &Fields::mealDelightMarker, &Fields::socialMarker};
    const LogCapture log;
    SceneObject& object = SceneObject::Create("Resident");
    SettlerVisualRig& resident = object.Add<SettlerVisualRig>();
    resident.Configure(&object.Add<SettlerAgent>(), 7);
    SettlerVisualRig& visitor = SceneObject::Create("Visitor").Add<SettlerVisualRig>();
    visitor.Configure(nullptr, 7);
    visitor.ConfigureExternalPresentation(false, 0);
    for (const auto prop : Props)
    {
        SceneObject* const held = resident.Inside().*prop;
        ASSERT_TRUE(held);
        EXPECT_FALSE(held->IsActive()) << held->Name();
        EXPECT_FALSE(held->GetAll<Renderer>(true).empty()) << held->Name();
        EXPECT_FALSE(visitor.Inside().*prop) << held->Name();
    }
    EXPECT_FALSE(log.Contains("Settlers/Tools")) << "all of them come with the program";

    // A tool stands out from the fist instead of lying along the arm.
    const SceneObject& axe = *resident.Inside().axeTool;
    EXPECT_LT(std::abs(glm::dot(axe.Up(), resident.Inside().rightElbow->Up())), 0.3f);
}

TEST_F(CarriedPropsTest, RaidersAreArmed)
{
    for (const int style : {0, 1})
    {
        SettlerVisualRig& raider = SceneObject::Create("Raider").Add<SettlerVisualRig>();
        raider.Configure(nullptr, 11);
        raider.ConfigureExternalPresentation(true, style);
        EXPECT_EQ(raider.Inside().swordTool->IsActive(), style == 0);
        EXPECT_EQ(raider.Inside().shieldTool->IsActive(), style == 0);
        EXPECT_EQ(raider.Inside().spearTool->IsActive(), style == 1);
    }
}

TEST(BucketTest, HoldsTheWaterOfTheWell)
{
    SmallTown town;
    const SceneObject* const well = town.Build(BuildingKind::Well, {30, 30}).Object().Find("Fresh Water");
    SceneObject& object = SceneObject::Create("Resident");
    SettlerVisualRig& resident = object.Add<SettlerVisualRig>();
    resident.Configure(&object.Add<SettlerAgent>(), 7);
    const SceneObject* const bucket = resident.Inside().bucketWater;
    EXPECT_EQ(bucket->Get<MeshRenderer>()->Material(), well->Get<MeshRenderer>()->Material());
}
