/*
 * Builds the jointed limbs of a figure from two basic steps: an empty pivot to turn about, and a
 * mesh part with its own place, turn and scale. A leg or arm puts its upper half on the pivot it
 * is given, then hangs a knee or elbow pivot where that half ends, and the rest of the limb on
 * this joint. Lengths run downwards, so y is negative below a pivot. The joint is returned because
 * turning it carries the whole lower half along.
 */
#include "game/appearance/body/BodyParts.h"

#include "engine/draw/MeshRenderer.h"
#include "game/appearance/body/BodyMeshes.h"

namespace Vantreth
{
namespace
{
// How far a limb reaches beyond its section, in widths, so that joints stay closed when they bend.
constexpr float ArticulatedLimbOverlapScale = 0.44f;
constexpr float DetailedHandScale = 0.88f;
// In widths: the boot's middle above the sole, and half its height.
constexpr float WorkBootCenterHeightScale = 0.82f;
constexpr float WorkBootVisualHeightScale = 0.88f;
}

SceneObject& CreatePivot(std::string_view name, SceneObject& parent, const Vector3& position)
{
    SceneObject& pivot = SceneObject::Create(name, &parent);
    pivot.SetLocalPosition(position);
    return pivot;
}

SceneObject& CreatePart(std::string_view name, SceneObject& parent, Mesh& mesh, const Vector3& position,
                        const Vector3& scale, Material& material, const Vector3& degrees)
{
    SceneObject& part = MeshRenderer::Create(name, &parent, mesh, material).Object();
    part.SetLocal(position, FromEuler(degrees), scale);
    return part;
}

SceneObject& CreateLeg(SceneObject& pivot, float legLength, float width, Material& trousers, Material& boots)
{
    const float upper = legLength * 0.53f, lower = legLength - upper;
    const float overlap = width * ArticulatedLimbOverlapScale;
    // The middle stays at half the section while the length grows, so the thigh reaches 0.22
    // widths past both hip and knee.
    CreatePart("Thigh", pivot, BodyMeshes::Limb(), {0, -upper / 2, 0}, {1.2f * width, upper + overlap, 1.2f * width},
               trousers);
    SceneObject& knee = CreatePivot("Knee", pivot, {0, -upper, 0});
    // It ends inside the boot, above the sole.
    const float ankle = width / 2;
    // With width 0.2 and lower 0.5, a length of 0.444 around -0.178 runs from 0.044 above the knee
    // down to -0.4, half a width above the sole.
    CreatePart("Lower Leg", knee, BodyMeshes::Limb(), {0, (overlap / 2 + ankle - lower) / 2, 0},
               {0.88f * width, lower - ankle + overlap / 2, 0.88f * width}, trousers);
    CreatePart("One Piece Work Boot", knee, BodyMeshes::WorkBoot(), {0, WorkBootCenterHeightScale * width - lower, 0},
               {1.25f * width, WorkBootVisualHeightScale * width, 1.3f * width}, boots);
    return knee;
}

SceneObject& CreateArm(SceneObject& pivot, float armLength, float width, Material& sleeve, Material& skin,
                       bool leftSide)
{
    const float upper = armLength * 0.52f, lower = armLength - upper;
    const float overlap = width * ArticulatedLimbOverlapScale;
    CreatePart("Upper Arm", pivot, BodyMeshes::Sleeve(), {0, -upper / 2, 0},
               {1.12f * width, upper + overlap, 1.12f * width}, sleeve);
    SceneObject& elbow = CreatePivot("Elbow", pivot, {0, -upper, 0});
    CreatePart("Forearm", elbow, BodyMeshes::Limb(), {0, -lower / 2, 0},
               {0.88f * width, lower + overlap, 0.88f * width}, skin);
    // The hand's mesh hangs down from a wrist near its origin, so it is put at the very end of the
    // forearm.
    CreatePart(leftSide ? "Left Detailed Hand" : "Right Detailed Hand", elbow, BodyMeshes::DetailedHand(leftSide),
               {0, -lower, 0}, Vector3(width * DetailedHandScale), skin);
    return elbow;
}
}
