#include "game/appearance/motion/BodyPose.h"

#include "engine/math/Numbers.h"

#include <cmath>

namespace Vantreth
{
namespace
{
float Wave(double angle) { return static_cast<float>(std::sin(angle)); }

// 0 at -1, 1 at 1.
float Upward(float wave) { return (wave + 1) / 2; }

// On the left knee, back on its heel, with the right foot before it.
LegPose Kneeling(const LegShape& legs)
{
    constexpr float Thigh = 58;
    LegPose pose{{-Thigh, 0, -4}, {0, 0, 12}, {Thigh + 92, 0, 0}, {0, 0, 0}, 9};
    // Its toes are stretched back.
    pose.LeftSole = 180;
    const float hip = legs.Thigh * std::cos(glm::radians(Thigh)) + legs.Knee;
    legs.Reach(0.44f * legs.Length(), hip - legs.Ankle, pose.Right, pose.RightKnee);
    return pose;
}
}

float LegShape::Reach(float ahead, float below, Vector3& hip, Vector3& knee) const
{
    const float way = std::hypot(ahead, below);
    const float distance = std::clamp(way, std::abs(Thigh - Shin) + 0.001f, Thigh + Shin - 0.001f);
    const auto angle = [](float beside, float otherBeside, float opposite) {
        const float cosine = (beside * beside + otherBeside * otherBeside - opposite * opposite);
        return glm::degrees(std::acos(std::clamp(cosine / (2 * beside * otherBeside), -1.0f, 1.0f)));
    };
    hip.x = -glm::degrees(std::atan2(ahead, below)) - angle(Thigh, distance, Shin);
    knee.x = 180 - angle(Thigh, Shin, distance);
    return way > distance ? below * (1 - distance / way) : 0;
}

BodyPose Poses::Idle(double phase)
{
    const float sway = 1.4f * Wave(1.3 * phase);
    return {{{sway, 0, -5}, {-sway, 0, 5}, {-9, 0, 0}, {-11, 0, 0}, 7}, {{0, 0, -2.5f}, {0, 0, 2.5f}, {}, {}, 7}};
}

BodyPose Poses::Sitting(double phase, const LegShape& legs)
{
    const float sway = 1.2f * Wave(1.1 * phase);
    BodyPose pose{
        {{36 + sway, 0, -16}, {-30 + sway, 0, 4}, {-8, 0, 0}, {-30, 0, 0}, 7}, {{0, 0, -8}, {0, 0, 10}, {}, {}, 6}, -6};
    // One foot stands before it, of the other one the heel lies there.
    const float heel = 0.86f * legs.Ankle;
    legs.Reach(0.56f * legs.Length(), legs.Seat - legs.Ankle, pose.Legs.Left, pose.Legs.LeftKnee);
    legs.Reach(0.84f * legs.Length(), legs.Seat - heel, pose.Legs.Right, pose.Legs.RightKnee);
    return pose;
}

BodyPose Poses::Sleeping()
{
    // On the left side: one hand before the face, the other one on the chest.
    return {{{-44, 0, 0}, {-38, 0, -10}, {-136, 0, 0}, {-84, -84, 0}, 8},
            {{-90, 0, 0}, {-72, 0, -12}, {114, 0, 0}, {104, 0, 0}, 8}};
}

BodyPose Poses::Talking(double phase, bool isArguing)
{
    const float wave = Wave((isArguing ? 6.2 : 4.2) * phase), other = Wave(2.9 * phase);
    const float turn = 3.5f * Wave(1.4 * phase);
    if (isArguing)
        // One fist on the hip, and the other hand tells the rest.
        return {{{14, 0, -34}, {-44 - 14 * wave, 0, 12}, {-62, 30, 0}, {-52 - 24 * wave, 0, 0}, 9}, {}, 5, turn};
    return {{{-16 + 9 * other, 0, -9}, {-24 - 13 * wave, 0, 11}, {-48 + 14 * other, 8, 0}, {-66 - 20 * wave, -6, 0}, 9},
            {},
            0,
            turn};
}

Vector3 Poses::StringHand(float strike)
{
    // Away with the arrow, and back to the string.
    const float away = SmoothStep(strike / 0.12f) - SmoothStep((strike - 0.3f) / 0.5f);
    return {0, 0, -0.1f - 0.14f * away};
}

ArmPose Poses::HoldingLoad() { return {{-24, 0, -5}, {-24, 0, 5}, {-50, 0, 0}, {-50, 0, 0}, 13}; }

ArmPose Poses::HoldingBowl(float lifted)
{
    const float arm = -18 - 26 * lifted, elbow = -72 - 32 * lifted;
    return {{arm, 0, -6}, {arm, 0, 6}, {elbow, 24, 0}, {elbow, -24, 0}, 10};
}

BodyPose Poses::Harvesting(float swing, bool isMining)
{
    const float down = Upward(swing);
    const float arm = isMining ? Blend(-136, -34, down) : Blend(-134, -22, down);
    const float elbow = Blend(-42, -8, down);
    return {{{arm, 0, 18}, {arm, 0, -26}, {elbow, 0, -10}, {elbow, 0, 0}, 15},
            {{-16, 0, -5}, {13, 0, 6}, {10 + 8 * down, 0, 0}, {2, 0, 0}, 10},
            Blend(-7, isMining ? 26.0f : 17.0f, down)};
}

BodyPose Poses::Building(double phase)
{
    // Up slowly, down quickly.
    const float up = std::pow(Upward(Wave(6.5 * phase)), 0.7f);
    return {{{-38, 0, 4}, {-14 - 60 * up, 0, 9}, {-34, 10, 0}, {-46 - 10 * up, 0, 0}, 15},
            {{-12, 0, -4}, {10, 0, 4}, {12, 0, 0}, {4, 0, 0}, 10},
            12 - 7 * up};
}

BodyPose Poses::Crafting(double phase)
{
    const float wave = Wave(5.2 * phase);
    return {{{-26 + 9 * wave, 0, 0}, {-26 - 9 * wave, 0, 0}, {-52 - 9 * wave, 12, 0}, {-52 + 9 * wave, -12, 0}, 12},
            {{-6, 0, -4}, {6, 0, 4}, {5, 0, 0}, {2, 0, 0}, 8},
            12};
}

BodyPose Poses::Farming(double phase, const LegShape& legs)
{
    const float wave = Wave(3.4 * phase);
    BodyPose pose{{{-56 + 16 * wave, 0, 2}, {-56 - 16 * wave, 0, -2}, {-14, 0, 0}, {-14, 0, 0}, 5}, Kneeling(legs)};
    pose.Lean = 52 + 2 * wave;
    return pose;
}

BodyPose Poses::DressingGame(double phase, const LegShape& legs)
{
    const float wave = Wave(4.6 * phase);
    BodyPose pose{{{-50, 0, 8}, {-40 - 10 * wave, 0, -8}, {-18, 0, 0}, {-30 + 14 * wave, 0, 0}, 12}, Kneeling(legs)};
    pose.Lean = 40;
    return pose;
}

BodyPose Poses::Fighting(HeldWeapon weapon, float strike)
{
    const LegPose stance{{-20, 0, -6}, {18, 0, 8}, {20, 0, 0}, {12, 0, 0}, 10};
    // Drawn back first, then forward with all its weight, then on guard again.
    const float back = SmoothStep(strike / 0.22f) - SmoothStep((strike - 0.22f) / 0.16f);
    const float hit = SmoothStep((strike - 0.22f) / 0.16f) - SmoothStep((strike - 0.55f) / 0.45f);
    switch (weapon)
    {
    case HeldWeapon::Bow: return {{{-52, 0, -24}, {-84, 0, -6}, {-96, 30, 0}, {-4, 0, 0}, 15}, stance, -2 - 4 * back};
    case HeldWeapon::Spear:
        // The shaft passes the hip and points at the enemy.
        return {{{-26, 0, 8}, {42 + 8 * back - 32 * hit, 0, 7}, {-40, 20, 0}, {-90 + 5 * hit, -16 * hit, 0}, 22},
                stance,
                5 - 6 * back + 18 * hit,
                SpearTurn};
    case HeldWeapon::Sword:
        return {
            {{-30 + 20 * hit, 0, -12}, {-34 - 96 * back + 16 * hit, 0, 4}, {-58, 16, 0}, {-44 + 36 * hit, 0, 0}, 22},
            stance,
            4 - 8 * back + 14 * hit};
    default:
        return {{{-42, 0, 2}, {-34 + 22 * back - 46 * hit, 0, -2}, {-104, 12, 0}, {-112 + 96 * hit, -12, 0}, 22},
                stance,
                6 - 4 * back + 10 * hit};
    }
}
}
