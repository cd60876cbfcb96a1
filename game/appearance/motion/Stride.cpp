#include "game/appearance/motion/Stride.h"

#include "engine/math/Numbers.h"

#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr float Pi = std::numbers::pi_v<float>;

// Lengths are shares of the leg, angles degrees.
struct Gait
{
    float Pace;
    // How far a foot goes back under the body while it stands, how far ahead its toes come down, and for which share of
    // two steps it stands. Below a half there is a moment in the air between the feet.
    float Way, Ahead, Contact;
    // Of a foot on its way forward. Its heel as it leaves the ground, and from which share of its stand on.
    float Lift, Heel, HeelFrom;
    // Hips above the ground, and how much more in the middle of a step: who walks goes over a straight leg, who runs
    // sinks into its knee.
    float Height, Rise;
    float ArmSwing, Elbow, Lean;
};

constexpr Gait Gaits[] = {
    {0.3f, 0.42f, 0.34f, 0.62f, 0.05f, 14, 0.6f, 0.98f, 0.004f, 10, -12, 1},   // strolls
    {2.8f, 0.84f, 0.5f, 0.56f, 0.09f, 36, 0.5f, 0.962f, 0.024f, 30, -18, 2},   // walks
    {5.7f, 0.96f, 0.46f, 0.36f, 0.3f, 50, 0.15f, 0.945f, -0.012f, 42, -72, 8}, // runs
    {9.4f, 1.04f, 0.46f, 0.27f, 0.42f, 56, 0.1f, 0.93f, -0.014f, 50, -82, 11}, // sprints
    {18, 1.14f, 0.48f, 0.2f, 0.46f, 60, 0.1f, 0.92f, -0.014f, 54, -86, 14},
};

Gait GaitAt(float pace)
{
    std::size_t next = 1;
    while (next + 1 < std::size(Gaits) && Gaits[next].Pace < pace) ++next;
    const Gait &from = Gaits[next - 1], &to = Gaits[next];
    const float share = ShareBetween(from.Pace, to.Pace, pace);
    const auto blend = [&](float Gait::*value) { return Blend(from.*value, to.*value, share); };
    return {pace,
            blend(&Gait::Way),
            blend(&Gait::Ahead),
            blend(&Gait::Contact),
            blend(&Gait::Lift),
            blend(&Gait::Heel),
            blend(&Gait::HeelFrom),
            blend(&Gait::Height),
            blend(&Gait::Rise),
            blend(&Gait::ArmSwing),
            blend(&Gait::Elbow),
            blend(&Gait::Lean)};
}

// Of its toes against the hips, and of its sole.
struct Foot
{
    float Ahead, Lift, Heel;
};

Foot FootAt(const Gait& gait, float step)
{
    const float behind = gait.Ahead - gait.Way;
    if (step < gait.Contact)
    {
        const float share = step / gait.Contact, rolled = ShareBetween(gait.HeelFrom, 1, share);
        return {gait.Ahead - gait.Way * share, 0, gait.Heel * std::pow(rolled, 1.6f)};
    }
    // It leaves the ground and meets it again at the speed of the ground.
    const float share = (step - gait.Contact) / (1 - gait.Contact), rest = 1 - share;
    const float speed = -std::min(gait.Way * (1 - gait.Contact) / gait.Contact, 0.8f);
    const float ahead = behind + gait.Way * SmoothStep(share) + speed * share * rest * (rest - share);
    const float rise = std::sin(Pi * std::pow(share, 0.8f));
    return {ahead, gait.Lift * rise * rise, gait.Heel * (1 - SmoothStep(share / 0.8f))};
}
}

float Stride::Length(float pace)
{
    const Gait gait = GaitAt(pace);
    return gait.Way / gait.Contact;
}

BodyPose Stride::Pose(float steps, float pace, const LegShape& legs)
{
    const Gait gait = GaitAt(pace);
    const float length = legs.Length();
    const float height = length * (gait.Height + gait.Rise * std::cos(4 * Pi * (steps - gait.Contact / 2)));
    BodyPose pose;
    const auto step = [&](float at, Vector3& hip, Vector3& knee, float& sole) {
        const Foot foot = FootAt(gait, at);
        float tooHigh = 0;
        sole = foot.Heel;
        // The toes carry the ankle. Where it can't turn so far, the heel is raised more, and that bends the knee again.
        for (int i = 0; i < 3; ++i)
        {
            const float angle = glm::radians(sole), sine = std::sin(angle), cosine = std::cos(angle);
            tooHigh = legs.Reach(length * foot.Ahead - legs.Foot * cosine + legs.Ankle * sine,
                                 height - length * foot.Lift - legs.Foot * sine - legs.Ankle * cosine, hip, knee);
            const float flat = -hip.x - knee.x, turned = flat + foot.Heel;
            if (turned >= LegShape::MostUp && turned <= LegShape::MostDown) break;
            sole = std::clamp(turned, LegShape::MostUp, LegShape::MostDown) - flat;
        }
        return foot.Lift > 0 ? length * foot.Lift + tooHigh : 0;
    };
    const float left = step(steps, pose.Legs.Left, pose.Legs.LeftKnee, pose.Legs.LeftSole);
    const float right = step(Remainder(steps + 0.5f, 1), pose.Legs.Right, pose.Legs.RightKnee, pose.Legs.RightSole);
    pose.Air = std::min(left, right);

    // Arms swing against the legs.
    const float swing = std::cos(2 * Pi * steps), spread = 6 * ShareBetween(-16, -72, gait.Elbow);
    pose.Arms = {{gait.ArmSwing * swing, 0, -5},
                 {-gait.ArmSwing * swing, 0, 5},
                 {gait.Elbow, 0, spread},
                 {gait.Elbow, 0, -spread}};
    pose.Lean = gait.Lean;
    return pose;
}
}
