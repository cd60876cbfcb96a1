#include "game/appearance/plates/ResidentStatusLabel.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/hud/shell/HudLayout.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

#include <cmath>
#include <tuple>

namespace Vantreth
{
namespace
{
constexpr float GrowthSpeed = 18;
constexpr float HeadClearance = 0.2f;
// Large enough to be read from where one usually looks, also on a small screen.
constexpr float PlateScale = 1.6f;
// Names are never larger than the interface's own texts, nor smaller than its smallest: in its units, what one unit of
// the plate takes on the screen.
constexpr float LeastUnits = 56, MostUnits = 94;
// Between two plates, in heights of the picture's half.
constexpr float Gap = 0.008f;
// People who walk towards each other part their plates on the way, and have done so when they meet.
constexpr float Foresight = 0.25f;
// Two who stand nearly side by side keep the order that their plates have.
constexpr float Persistence = 0.2f;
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

float ResidentStatusLabel::ShownScale(const Camera& camera, bool selected)
{
    const float unit = HudLayout::UnitInWorld(camera);
    return std::clamp(PlateScale * ScaleForCamera(camera.Size, selected), LeastUnits * unit, MostUnits * unit);
}

void ResidentStatusLabel::OnAfterFrame()
{
    const Camera* const camera = Camera::Main();
    const VantrethGame* const game = SettlerState::Of(*owner).Game;
    if (!camera || !game) return;
    PlaceAll(*game, *camera);
    if (!shown->IsActiveSelf()) return;

    const bool isNew = scale == 0;
    const float share = isNew ? 1 : 1 - std::exp(-GrowthSpeed * static_cast<float>(Time::UnscaledStep()));
    scale = Blend(scale, ShownScale(*camera, owner->IsSelected()), share);
    bottom = Blend(bottom, Plate.Size().Bottom, share);

    const SceneObject &eye = camera->Object(), &resident = owner->Object();
    const Vector3 position = Foot() + eye.Up() * (lift - bottom * scale) - eye.Forward() * Nearness;
    Object().SetLocal(resident.PointToLocal(position), glm::conjugate(resident.Rotation()) * eye.Rotation(),
                      Vector3(scale));
}

// ---- Room for one another

Vector3 ResidentStatusLabel::Foot() const
{
    return owner->SelectionPresentationWorldPosition() + Vector3(0, headHeight, 0);
}

void ResidentStatusLabel::PlaceAll(const VantrethGame& game, const Camera& camera)
{
    static std::uint64_t placedFrame = 0;
    if (placedFrame == Time::Frame()) return;
    placedFrame = Time::Frame();

    const Vector3 right = camera.Object().Right(), up = camera.Object().Up();
    static std::vector<PlaceOnPicture> names;
    names.clear();
    for (const StandingName* name : StandingName::All())
        names.push_back(name->PlaceAt(name->Object().Position(), camera.Object()));

    static std::vector<ResidentStatusLabel*> labels;
    labels.clear();
    for (const SettlerAgent* resident : game.Settlers())
    {
        ResidentStatusLabel* const label = resident ? SettlerState::Of(*resident).StatusLabel.Get() : nullptr;
        if (!label) continue;
        const bool isAway = resident->IsSleepingInAssignedShelter() && !resident->IsSelected();
        label->shown->SetActive(!isAway);
        if (isAway || !label->IsActive()) continue;

        const float wantedScale = ShownScale(camera, resident->IsSelected());
        const StatusPlate::Extent& size = label->Plate.Size();
        const Vector3 foot = label->Foot();
        const float height = glm::dot(foot, up);
        label->place = {glm::dot(foot, right), size.HalfWidth * wantedScale, height,
                        height + (size.Top - size.Bottom) * wantedScale + Gap * camera.Size};
        labels.push_back(label);
    }
    // The selected one stays with its owner, who may walk through a crowd.
    const auto selected =
        std::ranges::find_if(labels, [](const ResidentStatusLabel* label) { return label->owner->IsSelected(); });
    if (selected != labels.end())
    {
        ResidentStatusLabel& label = **selected;
        label.lift = label.FindLift({}, names);
        names.push_back(label.place);
        names.back().Bottom += label.lift;
        names.back().Top += label.lift;
        labels.erase(selected);
    }
    std::ranges::sort(labels, {}, [](const ResidentStatusLabel* label) {
        return label->place.Bottom + std::min(label->lift, Persistence);
    });
    for (std::size_t i = 0; i < labels.size(); ++i)
        labels[i]->lift = labels[i]->FindLift(std::span(labels).first(i), names);
}

float ResidentStatusLabel::FindLift(std::span<ResidentStatusLabel* const> below,
                                    std::span<const PlaceOnPicture> names) const
{
    float found = 0;
    for (const ResidentStatusLabel* other : below)
    {
        const float gap = std::abs(other->place.Middle - place.Middle) - other->place.HalfWidth - place.HalfWidth;
        found = std::max(found, (other->place.Top + other->lift - place.Bottom) * Clamp01(1 - gap / Foresight));
    }
    return place.FindLift(names, found);
}
}
