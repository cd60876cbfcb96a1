#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "game/frontier/wildlife/ImportedAnimal.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "game/world/WorldGrid.h"

#include <cmath>
#include <numbers>

namespace Vantreth
{
namespace
{
constexpr float Pi = std::numbers::pi_v<float>;

// How a kind moves while it is left alone. Angles in degrees, times in seconds.
struct Habit
{
    // How far the legs swing to each side, and how far they bend while they are lifted.
    float Swing, Lift;
    // It lowers its head once in a while, for so long, and goes on nibbling there.
    float GrazeEvery, GrazeFor, GrazeHead, GrazeTrunk;
    // How far it looks around.
    float Gaze;
    // From the middle to the feet, in front and behind.
    float HalfLength;
};
constexpr Habit Habits[] = {
    {32, 52, 3.8f, 0, 0, 0, 16, 0.03f}, {30, 20, 6.4f, 3.2f, 26, 0, 8, 0.09f}, {25, 46, 13, 7.5f, 78, 7, 13, 0.16f},
    {25, 40, 10, 0, 0, 0, 17, 0.2f},    {24, 38, 9, 4.6f, 24, 4, 9, 0.15f},
};

const Habit& HabitOf(WildlifeKind kind) { return Habits[static_cast<std::size_t>(kind)]; }

constexpr float LeapLength = 0.62f, LeapHeight = 0.13f;
constexpr float StrikeSeconds = 0.34f;

// Up within the first part of the span and down within the last one.
float Hump(float at, float span, float edge) { return at >= span ? 0 : SmoothStep(std::min(at, span - at) / edge); }
}

// Everything that can be turned or moved, in degrees and in lengths of the model.
struct WildlifeVisual::Pose
{
    Vector3 Stretch{1, 1, 1};
    Vector3 Trunk{0, 0, 0};
    Vector3 TrunkTurn{0, 0, 0};
    Vector3 HeadTurn{0, 0, 0};
    std::array<float, 4> Legs{};
    std::array<float, 4> Knees{};
    float TailLift = 0, TailSway = 0, TailPace = 1.5f;
    // Back and outwards.
    float EarsBack = 0, EarTwitch = 0;
    // How far they are spread, 0..1, and how high.
    float Wings = 0, Flap = 0;
    // How far the front legs go along with the trunk.
    float Rear = 0;
};

void WildlifeVisual::FollowGround()
{
    const Vector3 position = Object().Position(), forward = Object().Forward();
    if (isPlaced && position == lastPosition && forward == lastForward) return;

    // What is set somewhere else has not walked there.
    const Vector3 way = (position - lastPosition) * Vector3(1, 0, 1);
    const float walked = isPlaced ? glm::length(way) : 0;
    if (walked < 0.6f)
    {
        const float scale = WorldScaleOf(kind);
        const float perRadian = kind == WildlifeKind::Rabbit
                                    ? LeapLength / (2 * Pi)
                                    : body.LegLength * scale * HabitOf(kind).Swing * (1 + 0.3f * alarm) * Pi / 180;
        stride = std::fmod(stride + walked / perRadian, 2 * Pi);
    }
    isPlaced = true;
    isRingLaid = false;
    lastPosition = position;
    lastForward = forward;

    // Both pairs of feet meet the ground.
    const float reach = HabitOf(kind).HalfLength;
    const Vector3 place = position + aside;
    const float ahead = world ? world->GetTerrainSurfaceHeight(place + forward * reach) : 0;
    const float behind = world ? world->GetTerrainSurfaceHeight(place - forward * reach) : 0;
    const float slope = std::clamp(std::atan2(behind - ahead, 2 * reach) * 180 / Pi, -30.0f, 30.0f);
    ground->SetLocalPosition(glm::inverse(Object().Rotation()) * aside +
                             Vector3(0, (ahead + behind) / 2 - position.y, 0));
    ground->SetLocalRotation(FromEuler(slope, 0, 0));
}

WildlifeVisual::Pose WildlifeVisual::Rest() const
{
    const Habit& habit = HabitOf(kind);
    const float time = static_cast<float>(std::fmod(Time::Scaled() + offset, 3600.0));
    const float calm = (1 - pace) * (1 - alarm);
    Pose pose;

    // Breath, and a look around that rests at its ends.
    pose.Stretch.y = 1 + 0.008f * std::sin(2.2f * time);
    const float gaze = std::clamp(1.8f * std::sin(0.55f * time) + 0.5f * std::sin(1.3f * time), -1.0f, 1.0f);
    pose.HeadTurn.y = habit.Gaze * gaze * (1 - pace);

    const float at = Remainder(time, habit.GrazeEvery);
    if (habit.GrazeFor > 0)
    {
        const float low = Hump(at, habit.GrazeFor, 0.8f) * calm;
        const float nibble = std::sin(9 * time) * (0.5f + 0.5f * std::sin(1.7f * time));
        pose.HeadTurn.x = low * (habit.GrazeHead + 2.5f * nibble);
        pose.HeadTurn.y *= 1 - 0.6f * low;
        pose.TrunkTurn.x = low * habit.GrazeTrunk;
    }
    if (kind == WildlifeKind::Chicken)
    {
        // Two quick ones, and sometimes a third.
        const float peck = std::max({Hump(at, 0.46f, 0.2f), Hump(Remainder(at - 0.55f, 3.8f), 0.46f, 0.2f),
                                     std::sin(0.7f * time) > 0 ? Hump(Remainder(at - 1.1f, 3.8f), 0.46f, 0.2f) : 0}) *
                           calm;
        pose.TrunkTurn.x = 38 * peck;
        pose.HeadTurn.x = 48 * peck;
        pose.HeadTurn.y *= 1 - peck;
    }
    const float twitch = Remainder(time, 4.6f);
    pose.EarTwitch = (twitch < 0.56f ? 8 * std::sin(Pi * twitch / 0.56f) : 0) * calm;
    pose.EarsBack = 38 * alarm * pace;
    pose.TailSway = 7;
    return pose;
}

void WildlifeVisual::Walk(Pose& pose) const
{
    if (pace == 0) return;

    const Habit& habit = HabitOf(kind);
    const float swing = habit.Swing * (1 + 0.3f * alarm) * pace;
    // Leg after leg while it walks; whoever runs throws both of a pair forward nearly at once.
    const float lag = Blend(Pi / 2, 0.5f, alarm);
    for (std::size_t i = 0; i < body.Legs.Count; ++i)
    {
        const float phase = stride + (i % 2 ? Pi : 0) + (i >= 2 ? lag : 0);
        const float lifted = std::max(-std::cos(phase), 0.0f);
        const bool isHind = body.Legs.Count == 4 && (kind == WildlifeKind::Tiger ? i % 2 == 1 : i % 2 == 0);
        pose.Legs[i] = swing * std::sin(phase);
        pose.Knees[i] = habit.Lift * lifted * pace * (isHind ? -0.55f : 1);
        if (isHind) pose.Legs[i] += 0.3f * habit.Lift * lifted * pace;
    }
    pose.Trunk.y += 0.022f * std::abs(std::sin(stride)) * pace * (1 + alarm) - 0.012f * pace;
    pose.TrunkTurn.z += 1.8f * std::sin(stride) * pace;
    pose.TrunkTurn.x += 4 * alarm * std::sin(stride + lag) * pace;
    pose.HeadTurn.x += (kind == WildlifeKind::Chicken ? 9.0f : 2.5f) * std::sin(2 * stride) * pace;
    pose.TailSway = Blend(pose.TailSway, 12, pace);
    pose.TailPace = Blend(1.5f, 4.5f, pace);
    if (kind == WildlifeKind::Chicken)
    {
        // It spreads its wings when it runs for its life.
        const float time = static_cast<float>(std::fmod(Time::Scaled() + offset, 3600.0));
        pose.Wings = alarm * pace;
        pose.Flap = 18 + 34 * std::sin(26 * time);
        pose.TrunkTurn.x += 10 * alarm * pace;
    }
    if (kind == WildlifeKind::Deer) pose.TailLift = 105 * alarm * pace;
    // A hunter's head lies low.
    if (IsHostile(kind)) pose.HeadTurn.x += 13 * alarm * pace;
}

// A rabbit rests on the ground for a moment, pushes off with both hind legs and lands on its paws.
void WildlifeVisual::Leap(Pose& pose) const
{
    if (pace == 0) return;

    constexpr float Contact = 0.34f;
    // While it touches the ground it stays behind its object, which goes on.
    const float behind = Contact * LeapLength / 2 / WorldScaleOf(kind) * pace;
    const float at = stride / (2 * Pi);
    if (at < Contact)
    {
        pose.Trunk.z += behind * (1 - 2 * at / Contact);
        pose.Stretch.y *= 1 - 0.06f * std::sin(Pi * at / Contact) * pace;
        return;
    }
    const float flight = (at - Contact) / (1 - Contact);
    const float height = std::sin(Pi * flight);
    pose.Trunk.z += behind * (2 * SmoothStep(flight) - 1);
    pose.Trunk.y += LeapHeight * (1 + 0.5f * alarm) * height * pace;
    pose.TrunkTurn.x -= 26 * std::cos(Pi * flight) * height * pace;
    const float push = SmoothStep(flight * 7) * (1 - SmoothStep((flight - 0.35f) * 2.8f));
    const float reach = SmoothStep((flight - 0.5f) * 4) * (1 - SmoothStep((flight - 0.86f) * 7));
    for (std::size_t i = 0; i < body.Legs.Count; ++i)
    {
        pose.Legs[i] = pace * (62 * push - 22 * reach);
        pose.Knees[i] = pace * 78 * push;
    }
    pose.EarsBack += 16 * height * pace;
}

void WildlifeVisual::Attack(Pose& pose, const WildlifeMotion& motion) const
{
    const bool isBoar = kind == WildlifeKind::Boar;
    if (motion.WindUp >= 0)
    {
        // It draws itself together before it leaps.
        const float tension = SmoothStep(motion.WindUp);
        pose.Stretch *= Vector3(1 + 0.08f * tension, 1 - 0.12f * tension, 1 + 0.12f * tension);
        pose.Trunk.y -= 0.035f * tension;
        pose.Trunk.z -= 0.09f * tension;
        pose.TrunkTurn.x += 7 * tension;
        pose.HeadTurn.x += (isBoar ? 24.0f : -9.0f) * tension;
        pose.HeadTurn.y *= 1 - tension;
        pose.TailSway = 22 * tension;
        pose.TailPace = 9;
    }
    if (sinceStrike >= StrikeSeconds) return;

    const float blow = std::sin(Pi * sinceStrike / StrikeSeconds);
    pose.Trunk.z += 0.2f * blow;
    pose.Trunk.y += 0.05f * blow;
    pose.TrunkTurn.x -= (isBoar ? 8.0f : 20.0f) * blow;
    pose.HeadTurn.x -= (isBoar ? 30.0f : 4.0f) * blow;
    pose.Rear = blow;
    // The front legs: a tiger's come first, a boar's behind the hind ones.
    for (std::size_t i = isBoar ? 1 : 0; i < body.Legs.Count; i += 2)
    {
        pose.Legs[i] -= (isBoar ? 12.0f : 62.0f) * blow;
        pose.Knees[i] += (isBoar ? 10.0f : 26.0f) * blow;
    }
}

void WildlifeVisual::Hold(const Pose& pose)
{
    const float time = static_cast<float>(std::fmod(Time::Scaled() + offset, 3600.0));
    model->SetLocalScale(pose.Stretch * WorldScaleOf(kind));
    if (imported)
    {
        model->SetLocalPosition(pose.Trunk * WorldScaleOf(kind));
        imported->Move(pace > 0.5f, time);
        return;
    }
    body.Trunk.Object->SetLocalPosition(body.TrunkPlace + pose.Trunk);
    body.Trunk.Turn(pose.TrunkTurn.x, pose.TrunkTurn.y, pose.TrunkTurn.z);
    body.Head.Turn(pose.HeadTurn.x, pose.HeadTurn.y, pose.HeadTurn.z);
    for (std::size_t i = 0; i < body.Legs.Count; ++i)
    {
        const BodyJoint& leg = body.Legs.All[i];
        leg.Turn(pose.Legs[i]);
        body.Knees.All[i].Turn(pose.Knees[i]);
        if (!IsHostile(kind) || leg.Place.z < 0) continue;
        const Vector3 raised = body.TrunkPlace + pose.Trunk + FromEuler(pose.TrunkTurn) * (leg.Place - body.TrunkPlace);
        leg.Object->SetLocalPosition(Blend(leg.Place, raised, pose.Rear));
    }
    for (std::size_t i = 0; i < body.Tail.Count; ++i)
    {
        const auto along = static_cast<float>(i);
        body.Tail.All[i].Turn(i == 0 ? pose.TailLift : 0,
                              (0.55f + 0.1f * along) * pose.TailSway * std::sin(pose.TailPace * time - 0.5f * along));
    }
    for (std::size_t i = 0; i < body.Ears.Count; ++i)
    {
        const float side = i == 0 ? -1.0f : 1.0f;
        body.Ears.All[i].Turn(0.22f * pose.EarTwitch - pose.EarsBack, 0, pose.EarTwitch * side);
    }
    for (std::size_t i = 0; i < body.Wings.Count; ++i)
    {
        const float side = i == 0 ? -1.0f : 1.0f;
        body.Wings.All[i].Object->SetLocalRotation(FromEuler(0, 0, side * pose.Wings * pose.Flap) *
                                                   FromEuler(0, -75 * side * pose.Wings, 0));
    }
}

void WildlifeVisual::Show(const WildlifeMotion& motion)
{
    const auto step = static_cast<float>(Time::ScaledStep());
    pace = MoveTowards(pace, motion.IsWalking ? 1.0f : 0.0f, step * 6);
    alarm = MoveTowards(alarm, motion.HasTarget ? 1.0f : 0.0f, step * 4);
    // Only a blow that was not called off.
    sinceStrike = lastWindUp > 0.8f && motion.WindUp < 0 ? 0 : std::min(sinceStrike + step, 10.0f);
    lastWindUp = motion.WindUp;

    FollowGround();
    Pose pose = Rest();
    if (kind == WildlifeKind::Rabbit) Leap(pose);
    else Walk(pose);
    if (IsHostile(kind)) Attack(pose, motion);
    Hold(pose);
    ShowShadow(motion, pose.Trunk * WorldScaleOf(kind));
    ShowStatus(motion);
}
}
