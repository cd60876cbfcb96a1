#include "engine/math/Rotation.h"
#include "engine/math/Numbers.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
const Vector3 Forward(0, 0, 1), Up(0, 1, 0);

void ExpectNear(const Vector3& actual, const Vector3& expected, float tolerance = 1e-3f)
{
    EXPECT_LT(glm::length(actual - expected), tolerance) << actual.x << ' ' << actual.y << ' ' << actual.z << " is not "
                                                         << expected.x << ' ' << expected.y << ' ' << expected.z;
}
}

TEST(Rotation, EulerAnglesTurnAboutZThenXThenY)
{
    ExpectNear(FromEuler(52, -34, 0) * Forward, {-0.344f, -0.788f, 0.510f});
    ExpectNear(FromEuler(52, 45, 0) * Forward, {0.435f, -0.788f, 0.435f});
    ExpectNear(FromEuler(0, 90, 0) * Forward, {1, 0, 0});
    ExpectNear(FromEuler(0, 90, 90) * Vector3(1, 0, 0), {0, 1, 0});
}

TEST(Rotation, EulerAnglesReadBackAsTheSameTurn)
{
    for (const Vector3& degrees : {Vector3(10, 20, 30), Vector3(300, 200, 100), Vector3(90, 40, 0),
                                   Vector3(270, 10, 50), Vector3(89.9f, 123, 45), Vector3(0, 180, 0)})
    {
        const Quaternion turn = FromEuler(degrees);
        const Quaternion again = FromEuler(ToEuler(turn));
        ExpectNear(again * Forward, turn * Forward);
        ExpectNear(again * Up, turn * Up);
    }
    ExpectNear(ToEuler(FromEuler(10, 350, 30)), {10, 350, 30}, 0.01f);
}

TEST(Rotation, LookingAndTurningSurviveOppositeAndParallelDirections)
{
    for (const Vector3& direction : {Vector3(0, 1, 0), Vector3(0, -2, 0), Vector3(0, 0, -1), Vector3(1, 2, 3)})
    {
        ExpectNear(LookRotation(direction) * Forward, glm::normalize(direction));
        ExpectNear(FromTo(direction, -direction) * direction, -direction, 0.01f);
        ExpectNear(FromTo(Up, direction) * Up, glm::normalize(direction));
    }
    ExpectNear(LookRotation({0, -1, 1}) * Vector3(1, 0, 0), {1, 0, 0});
    EXPECT_EQ(LookRotation(Vector3(0)), Quaternion(1, 0, 0, 0));
}

TEST(Rotation, BlendsTakeTheShortWay)
{
    const Quaternion from = FromEuler(0, 350, 0), to = FromEuler(0, 30, 0);
    EXPECT_NEAR(AngleBetween(from, to), 40, 0.01f);
    ExpectNear(Blend(from, to, 0.5f) * Forward, FromEuler(0, 10, 0) * Forward);
    ExpectNear(Blend(from, -to, 0.25f) * Forward, FromEuler(0, 0, 0) * Forward);
    ExpectNear(Blend(from, to, 3) * Forward, to * Forward);
    ExpectNear(RotateTowards(from, to, 10) * Forward, Forward);
    ExpectNear(RotateTowards(from, to, 100) * Forward, to * Forward);
    EXPECT_EQ(AngleBetween(from, from), 0);
}
