#include "game/appearance/plates/ResidentStatusLabel.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/StandingName.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

#include <cmath>
#include <tuple>

namespace Vantreth
{
namespace
{
constexpr double LayoutSeconds = 0.12;
constexpr float GlideSpeed = 18;
constexpr float HeadClearance = 0.2f;
// Large enough to be read from where one usually looks, also on a small screen.
constexpr float PlateScale = 1.6f;
// Between two plates, in heights of the picture's half.
constexpr float Gap = 0.008f;
// Less is no overlap, only what sums lose.
constexpr float Slack = 0.001f;
// People who walk towards each other have parted their plates by the time they meet.
constexpr float Foresight = 0.35f;
// Before all crowns and roofs, but behind what guides the player. Without perspective its place on the screen stays.
constexpr float Nearness = 7;
}

void ResidentStatusLabel::Configure(SettlerAgent& resident)
{
    const SettlerVisualRig* const rig = resident.VisualRig();
    owner = &resident;
    headHeight = (rig ? rig->WorldHeight() : 1) + HeadClearance;
    shown = &SceneObject::Create("Plate", &Object());
    Plate.Build(*shown, resident.DisplayName());
}

float ResidentStatusLabel::ScaleForCamera(float zoom, bool selected)
{
    const float known = std::isfinite(zoom) ? std::max(zoom, 0.1f) : 6.5f;
    return selected ? std::clamp(known / 6.5f, 0.48f, 2.15f) : std::clamp(known / 8, 0.58f, 1.25f);
}

void ResidentStatusLabel::OnAfterFrame()
{
    const bool isAway = owner->IsSleepingInAssignedShelter() && !owner->IsSelected();
    shown->SetActive(!isAway);
    const Camera* const camera = Camera::Main();
    if (isAway || !camera) return;

    const SceneObject& eye = camera->Object();
    const Quaternion turn = eye.Rotation();
    const Vector3 right = turn * Vector3(1, 0, 0), up = turn * Vector3(0, 1, 0), forward = turn * Vector3(0, 0, 1);
    const Vector3 foot = owner->SelectionPresentationWorldPosition() + Vector3(0, headHeight, 0);
    const float wantedScale = PlateScale * ScaleForCamera(camera->Size, owner->IsSelected());
    const StatusPlate::Extent& size = Plate.Size();
    const float height = glm::dot(foot, up);
    place = {glm::dot(foot, right), size.HalfWidth * wantedScale, height,
             height + (size.Top - size.Bottom) * wantedScale + Gap * camera->Size};

    if (Time::Unscaled() >= nextLayoutTime)
    {
        nextLayoutTime = Time::Unscaled() + LayoutSeconds;
        targetLift = FindLift(right, up);
    }

    const bool isNew = scale == 0;
    const float share = isNew ? 1 : 1 - std::exp(-GlideSpeed * static_cast<float>(Time::UnscaledStep()));
    lift = Blend(lift, targetLift, share);
    scale = Blend(scale, wantedScale, share);
    bottom = Blend(bottom, size.Bottom, share);

    const Vector3 position = foot + up * (lift - bottom * scale) - forward * Nearness;
    const SceneObject& resident = owner->Object();
    Object().SetLocal(resident.PointToLocal(position), glm::conjugate(resident.Rotation()) * turn, Vector3(scale));
}

// ---- Room for one another

bool ResidentStatusLabel::RanksAbove(const ResidentStatusLabel& other) const
{
    const auto rank = [](const SettlerAgent& resident) {
        return std::tuple<bool, int, const std::string&>(resident.IsSelected(), resident.AppearanceSeed(),
                                                         resident.SettlerId());
    };
    return rank(*owner) > rank(*other.owner);
}

float ResidentStatusLabel::FindLift(const Vector3& right, const Vector3& up) const
{
    const VantrethGame* const game = SettlerState::Of(*owner).Game;
    if (!game) return 0;

    float found = 0;
    const auto rises = [&](const Place& taken) {
        const bool meets = std::abs(taken.Middle - place.Middle) < taken.HalfWidth + place.HalfWidth + Foresight &&
                           place.Bottom + found + Slack < taken.Top && taken.Bottom < place.Top + found;
        if (meets) found = taken.Top - place.Bottom;
        return meets;
    };
    // What is free above one neighbour may be another one's.
    for (bool isFree = false; !isFree;)
    {
        isFree = true;
        for (const StandingName* name : StandingName::All())
        {
            const Vector3 middle = name->Object().Position();
            const Vector2 half = name->HalfSize();
            const float height = glm::dot(middle, up);
            if (rises({glm::dot(middle, right), half.x, height - half.y, height + half.y})) isFree = false;
        }
        for (const SettlerAgent* resident : game->Settlers())
        {
            const ResidentStatusLabel* const other = resident ? SettlerState::Of(*resident).StatusLabel.Get() : nullptr;
            if (!other || other == this || !other->IsActive() || !other->shown->IsActive()) continue;
            Place taken = other->place;
            taken.Bottom += other->targetLift;
            taken.Top += other->targetLift;
            if (RanksAbove(*other) && rises(taken)) isFree = false;
        }
    }
    return found;
}
}
