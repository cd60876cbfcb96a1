#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/pick/Collider.h"

#include <gtest/gtest.h>

#include <glm/gtc/quaternion.hpp>

#include <random>

using namespace Engine;

namespace
{
class RayTest : public testing::Test
{
protected:
    ~RayTest() override { Application::End(); }

    static BoxCollider& Box(const Vector3& position, const Vector3& size = Vector3(1))
    {
        SceneObject& object = SceneObject::Create("Box");
        object.SetLocalPosition(position);
        BoxCollider& box = object.Add<BoxCollider>();
        box.Set(Vector3(0), size);
        return box;
    }

    // How far from above the ray meets something; −1 for nothing.
    static float Down(float x, float z, float length = 150)
    {
        const std::optional<RayHit> hit = CastRay({Vector3(x, 100, z), Vector3(0, -1, 0)}, length);
        return hit ? hit->Distance : -1;
    }
};
}

TEST_F(RayTest, FindsTheNearestThingAndPassesThroughWhatDoesNotCount)
{
    BoxCollider& ground = Box({0, 0, 0}, {10, 1, 10});
    BoxCollider& roof = Box({0, 5, 0});
    BoxCollider& bird = Box({0, 9, 0});
    EXPECT_FLOAT_EQ(Down(0, 0), 90.5f);

    // A collider that is replaced is gone before the next ray, and the new one is there.
    bird.Destroy();
    bird.Object().Add<BoxCollider>().Set(Vector3(0, 1, 0), Vector3(1));
    EXPECT_FLOAT_EQ(Down(0, 0), 89.5f);
    bird.Object().Destroy();
    EXPECT_FLOAT_EQ(Down(0, 0), 94.5f);

    roof.Object().SetLayer(SceneObject::IgnoreRaysLayer);
    EXPECT_FLOAT_EQ(Down(0, 0), 99.5f);
    roof.Object().SetLayer(0);
    roof.SetEnabled(false);
    EXPECT_FLOAT_EQ(Down(0, 0), 99.5f);
    roof.SetEnabled(true);
    roof.Object().SetActive(false);
    EXPECT_FLOAT_EQ(Down(0, 0), 99.5f);

    // Too far, beside everything, and from inside.
    EXPECT_EQ(Down(0, 0, 99), -1);
    EXPECT_EQ(Down(7, 0), -1);
    EXPECT_FALSE(CastRay({Vector3(0, 0.2f, 0), Vector3(0, 1, 0)}, 150));

    const std::optional<RayHit> hit = CastRay({Vector3(1, 100, 2), Vector3(0, -1, 0)}, 150);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->Collider.Get(), &ground);
    EXPECT_FLOAT_EQ(hit->Point.y, 0.5f);
}

TEST_F(RayTest, ShapesFollowPlaceTurnAndScaleAtOnce)
{
    SceneObject& parent = SceneObject::Create("Parent");
    SceneObject& child = SceneObject::Create("Child", &parent);
    BoxCollider& box = child.Add<BoxCollider>();
    box.Set(Vector3(0, 1, 0), Vector3(2, 2, 2));
    EXPECT_FLOAT_EQ(Down(0, 0), 98);

    parent.SetLocalPosition(Vector3(20, 0, 0));
    EXPECT_EQ(Down(0, 0), -1);
    EXPECT_FLOAT_EQ(Down(20, 0), 98);
    parent.SetLocalScale(Vector3(1, 3, 1));
    EXPECT_FLOAT_EQ(Down(20, 0), 94);
    // Standing on an edge it is as high as its diagonal.
    parent.SetLocalScale(Vector3(1));
    box.Set(Vector3(0), Vector3(2, 2, 2));
    child.SetLocalRotation(glm::angleAxis(glm::radians(45.0f), Vector3(0, 0, 1)));
    EXPECT_NEAR(Down(20, 0), 100 - std::sqrt(2.0f), 1e-4);

    // A flattened one has nothing to hit.
    child.SetLocalScale(Vector3(0, 1, 1));
    EXPECT_EQ(Down(20, 0), -1);
}

TEST_F(RayTest, CapsulesScaleTheirHeightAlongTheAxisAndTheirRadiusByTheWiderSide)
{
    struct Case
    {
        const char* What;
        CapsuleAxis Axis;
        Vector3 Scale;
        Vector2 At;
        float Distance;
    };
    const Case cases[] = {
        {"upright, its top", CapsuleAxis::Y, {1, 1, 1}, {0, 0}, 98},
        {"upright, beside the tube", CapsuleAxis::Y, {1, 1, 1}, {0.51f, 0}, -1},
        {"taller", CapsuleAxis::Y, {1, 2, 1}, {0, 0}, 96},
        {"wider by the larger side", CapsuleAxis::Y, {1, 1, 3}, {1.4f, 0}, 100 - 0.5f - std::sqrt(1.5f * 1.5f - 1.96f)},
        {"lying along x, its tube", CapsuleAxis::X, {1, 1, 1}, {1.2f, 0}, 99.5f},
        {"lying along x, its round end", CapsuleAxis::X, {1, 1, 1}, {1.8f, 0}, 100 - 0.4f},
        {"lying along z", CapsuleAxis::Z, {1, 1, 1}, {0, -1.2f}, 99.5f},
        {"shorter than its own width: a ball", CapsuleAxis::Y, {1, 0.1f, 1}, {0, 0}, 99.5f},
    };
    for (const Case& each : cases)
    {
        SceneObject& object = SceneObject::Create("Capsule");
        object.Add<CapsuleCollider>().Set(Vector3(0), 4, 0.5f, each.Axis);
        object.SetLocalScale(each.Scale);
        EXPECT_NEAR(Down(each.At.x, each.At.y), each.Distance, 1e-3) << each.What;
        object.Destroy();
    }
}

TEST_F(RayTest, TheIndexFindsWhatAskingEveryColliderFinds)
{
    std::mt19937 random(7);
    const auto number = [&](float least, float greatest) {
        return std::uniform_real_distribution<float>(least, greatest)(random);
    };
    std::vector<Collider*> all;
    for (int i = 0; i < 300; ++i)
    {
        SceneObject& object = SceneObject::Create("Thing");
        object.SetLocalPosition({number(-30, 30), number(0, 4), number(-30, 30)});
        if (i % 2) object.Add<CapsuleCollider>().Set(Vector3(0), number(0.5f, 3), number(0.1f, 1));
        else object.Add<BoxCollider>().Set(Vector3(0), {number(0.2f, 3), number(0.2f, 3), number(0.2f, i ? 3 : 40)});
        all.push_back(object.Get<Collider>());
    }

    int hits = 0;
    for (int frame = 0; frame < 400; ++frame)
    {
        Application::RunFrame();
        // Some rest long enough to count as standing still again.
        for (int i = 0; i < 300; i += frame < 200 ? 3 : 50)
            all[i]->Object().SetLocalPosition({number(-30, 30), number(0, 4), number(-30, 30)});

        Ray ray{{number(-40, 40), number(10, 60), number(-40, 40)}, {}};
        ray.Direction = glm::normalize(Vector3(number(-30, 30), 0, number(-30, 30)) - ray.Origin);
        Collider* nearest = nullptr;
        float best = 150;
        for (Collider* collider : all)
            if (const auto distance = collider->Enter(ray); distance && *distance < best)
            {
                best = *distance;
                nearest = collider;
            }
        const std::optional<RayHit> hit = CastRay(ray, 150);
        ASSERT_EQ(hit ? hit->Collider.Get() : nullptr, nearest) << "in frame " << frame;
        hits += hit.has_value();
    }
    EXPECT_GT(hits, 100);
}
