#include "game/appearance/motion/Portrait.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"

#include <cmath>

namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

namespace
{
constexpr float FocusedBracketScale = 0.42f;

float Wave(double angle) { return static_cast<float>(std::sin(angle)); }

bool IsFocused(const Fields& fields) { return Time::Unscaled() < fields.focusedInspectionUntil; }

bool IsYoung(const Fields& fields) { return fields.visualStage != FamilyLifeStage::Adult; }

// Only the wideness of the brackets: whoever has a pointer keeps it above the head.
void ScaleBrackets(const Fields& fields, float factor, float share)
{
    if (SceneObject* const ring = fields.selectionRing)
        ring->SetLocalScale(
            Blend(ring->LocalScale(), fields.selectionRingBaseScale * Vector3(factor, 1, factor), share));
}
}

// ---- The stance

BodyPose PortraitStance(const Fields& fields, double clock)
{
    // Of the two sides one hangs loose, and the other one carries the weight. Angles are those of the right side.
    struct Side
    {
        Vector3 Arm, Elbow, Leg, Knee;
    };
    constexpr Side Loose{{-2, 1.5f, 7}, {-16, 2, -8}, {-1, -0.6f, 2.5f}, {2, 0.2f, -0.2f}};
    constexpr Side Bent{{12, 6, 24}, {-58, 5, -46}, {-9, -8, 6}, {17, 0.8f, -1.2f}};
    constexpr Vector3 ToLeft(1, -1, -1);

    const int sign = fields.inspectionStanceSign;
    const bool isLeftLoose = sign >= 0;
    const Side &left = isLeftLoose ? Loose : Bent, &right = isLeftLoose ? Bent : Loose;
    const float side = static_cast<float>(sign);
    const auto breath = [&](double ahead) {
        const double angle = 0.72 * clock + ahead + 0.31 * side;
        return Vector3(0.8f * Wave(angle), 0, 0.27f * static_cast<float>(std::cos(0.73 * angle)));
    };
    return {{left.Arm * ToLeft + breath(0), right.Arm + breath(1.15), left.Elbow * ToLeft, right.Elbow, PortraitSpeed},
            {left.Leg * ToLeft, right.Leg, left.Knee * ToLeft, right.Knee, PortraitSpeed}};
}

Quaternion PortraitHead(const Fields& fields, double clock)
{
    const float side = static_cast<float>(fields.inspectionStanceSign);
    const float life = IsYoung(fields) ? 1.35f : 1.0f;
    const double angle = 0.68 * clock + 0.37 * side;
    return FromEuler(-18 + 0.55f * life * Wave(1.17 * angle), -2.4f * side + 0.55f * life * Wave(0.83 * angle),
                     1.4f * side + 0.22f * life * static_cast<float>(std::cos(angle)));
}

Vector3 PortraitSway(const Fields& fields)
{
    return fields.facing * Vector3(0.008f * static_cast<float>(fields.inspectionStanceSign), 0, 0);
}

// ---- Towards the player

Quaternion FacingCamera(const Fields& fields)
{
    constexpr float PastCamera = 9;
    const Camera* const camera = Camera::Main();
    const SceneObject* const figure = fields.modelRoot ? fields.modelRoot->Parent() : nullptr;
    if (!camera || !figure) return fields.facing;

    Vector3 way = -camera->Object().Forward();
    if (way.x * way.x + way.z * way.z < 0.01f) way = camera->Object().Position() - figure->Position();
    way = figure->DirectionToLocal({way.x, 0, way.z});
    const float yaw = way.x * way.x + way.z * way.z < 0.01f ? 0 : glm::degrees(std::atan2(way.x, way.z));
    return FromEuler(0, yaw + (IsFocused(fields) ? PastCamera * static_cast<float>(fields.inspectionStanceSign) : 0),
                     0);
}

// ---- Light and brackets

void RefreshSurface(Fields& fields)
{
    fields.focusedPortraitSurfaceActive = IsFocused(fields);
    fields.selectedResidentSurfaceActive = fields.inspectionSelected && !fields.focusedPortraitSurfaceActive;
    if (!fields.modelRoot) return;

    MaterialOverrides look;
    const auto light = [&look](float exposure, float saturation, float shadowFloor, float rim) {
        look.SetFloat("_Exposure", exposure);
        look.SetFloat("_Saturation", saturation);
        look.SetFloat("_ShadowFloor", shadowFloor);
        look.SetFloat("_RimStrength", rim);
    };
    using Palette = VantrethPalette;
    if (fields.focusedPortraitSurfaceActive)
        light(Palette::FocusedPortraitExposure, Palette::FocusedPortraitSaturation, Palette::FocusedPortraitShadowFloor,
              Palette::FocusedPortraitRimStrength);
    else if (fields.selectedResidentSurfaceActive)
    {
        light(Palette::SelectedResidentExposure, Palette::SelectedResidentSaturation,
              Palette::SelectedResidentShadowFloor, Palette::SelectedResidentRimStrength);
        look.SetColor("_RimColor", Palette::SelectedResidentRim);
    }

    // Equipment may have come since the last time.
    fields.portraitSurfaceRenderers.clear();
    for (Renderer* renderer : fields.modelRoot->GetAll<Renderer>(true))
    {
        fields.portraitSurfaceRenderers.push_back(renderer);
        auto* const part = dynamic_cast<MeshRenderer*>(renderer);
        if (!part) continue;
        MaterialOverrides own = look;
        // A part keeps the colour that somebody has given it.
        const MaterialOverrides before = part->Overrides();
        if (before.Has("_Color")) own.SetColor("_Color", before.GetColor("_Color"));
        part->SetOverrides(own);
    }
}

float SelectionIndicatorScale(float zoom)
{
    constexpr float ReferenceZoom = 7, Largest = 1.72f;
    return std::isfinite(zoom) ? std::clamp(zoom / ReferenceZoom, 1.0f, Largest) : 1;
}

void SizeSelectionBrackets(const Fields& fields, const FigureClock& clock)
{
    constexpr float TurnsPerSecond = 22;
    SceneObject* const ring = fields.selectionRing;
    if (!ring || !ring->IsActive()) return;

    ring->SetLocalPosition(GroundBelow(fields));
    const Camera* const camera = Camera::Main();
    ScaleBrackets(fields, IsFocused(fields) ? FocusedBracketScale : SelectionIndicatorScale(camera ? camera->Size : 7),
                  ShareOfWay(14, clock.RealSeconds));
    if (clock.Seconds > 0) ring->TurnAboutOwn({0, 1, 0}, TurnsPerSecond * clock.Seconds);
}

// ---- What the rest of the game asks for

void SettlerVisualRig::SetSelected(bool selected)
{
    fields->inspectionSelected = selected;
    if (!selected) fields->focusedInspectionUntil = 0;
    if (SceneObject* const ring = fields->selectionRing) ring->SetActive(selected);
    RefreshSurface(*fields);
}

void SettlerVisualRig::BeginFocusedInspection(double seconds)
{
    fields->focusedInspectionUntil = Time::Unscaled() + std::max(seconds, 0.0);
    ScaleBrackets(*fields, FocusedBracketScale, 1);
    RefreshSurface(*fields);
    // Whoever has something else to do goes on with it.
    if (fields->isCalm) fields->facing = FacingCamera(*fields);
}

void SettlerVisualRig::EndFocusedInspection()
{
    fields->focusedInspectionUntil = 0;
    ScaleBrackets(*fields, 1, 1);
    RefreshSurface(*fields);
}
}
