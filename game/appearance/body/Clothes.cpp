/*
 * Adds the coloured accent and the accessory that a settler wears over the torso. Both are picked
 * by a number in the look, placed upwards from the hip or around the shoulder of the frame, and
 * sized mostly as shares of the torso, so that they fit every build. The front of a figure is
 * towards positive z.
 */
#include "engine/draw/Mesh.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/look/VantrethPalette.h"

// What people wear over shirt or jacket, so that they are told apart from afar.
namespace Vantreth
{
void BuildReadableIdentityAccent(SceneObject& model, const SettlerLook& look, const BodyFrame& frame, Material& accent)
{
    const float width = look.TorsoWidth, height = look.TorsoHeight, depth = look.TorsoDepth;
    // Any number but 0 and 1 gives the slanting trim, so a figure always gets exactly one accent.
    if (look.AccentStyle == 1)
        CreatePart("Readable Neck Wrap", model, BodyMeshes::SoftWrap(), {0, frame.Shoulder + 0.125f * height, 0},
                   {0.48f * width, 0.12f * height, 0.7f * depth}, accent);
    else if (look.AccentStyle == 0)
        CreatePart("Readable Chest Band", model, BodyMeshes::FittedWaistband(), {0, frame.Hip + 0.66f * height, 0},
                   {0.9f * width, 0.09f * height, 0.945f * depth}, accent);
    else
        CreatePart("Readable Cross Body Trim", model, BodyMeshes::FittedWaistband(),
                   {-0.07f * width, frame.Hip + 0.58f * height, 0}, {1.06f * width, 0.08f * height, 1.02f * depth},
                   accent, {3, 0, -32});
}

// The position is the middle between the two straps, and torso holds the full width, height and
// depth.
void CreateShoulderStraps(SceneObject& parent, const Vector3& position, const Vector3& torso, Material& material)
{
    // The strap's length is its x scale, taken from the torso's height, and a turn of about 90
    // degrees stands it upright: 86 on one side, 94 on the other, so that the two mirror each
    // other.
    for (const float side : {-1.0f, 1.0f})
        CreatePart("Shoulder Strap", parent, BodyMeshes::Strap(), position + Vector3(0.27f * side * torso.x, 0, 0),
                   {0.66f * torso.y, 0.028f, 0.93f * torso.z}, material, {0, 0, 90 - 4 * side});
}

void BuildAccessory(SceneObject& model, const SettlerLook& look, const BodyFrame& frame, Material& accent,
                    Material& leather)
{
    const float width = look.TorsoWidth, height = look.TorsoHeight, depth = look.TorsoDepth;
    // A number without a case, such as 0, means that nothing is worn.
    switch (look.Accessory)
    {
    case 1:
        CreatePart("Scarf", model, BodyMeshes::SoftWrap(), {0, frame.Shoulder + 0.05f, 0},
                   {0.6f * width, 0.085f, 0.86f * depth}, accent);
        break;
    case 2:
        CreatePart("Backpack", model, BodyMeshes::Pack(), {0, frame.Hip + 0.52f * height, -0.64f * depth},
                   {0.72f * width, 0.66f * height, 0.45f * depth}, leather);
        CreateShoulderStraps(model, {0, frame.Hip + 0.67f * height, 0}, {width, height, depth}, leather);
        break;
    case 3:
        CreatePart("Sash", model, BodyMeshes::FittedWaistband(), {0.07f * width, frame.Hip + 0.52f * height, 0},
                   {1.09f * width, 0.07f, 1.03f * depth}, accent, {3, 0, 38});
        break;
    case 4:
        // Its place follows the torso but its size is fixed, so a broad figure does not get a
        // bigger pouch.
        CreatePart("Rounded Belt Pouch", model, BodyMeshes::Pack(),
                   {0.28f * width, frame.Hip + 0.1f * height, 0.36f * depth}, {0.085f, 0.11f, 0.055f}, leather,
                   {0, 0, -5});
        break;
    case 5:
        // It brings its own gold instead of the accent or leather, and is tipped by 84 degrees so
        // that the flat ring almost faces forwards.
        CreatePart("Necklace", model, BodyMeshes::FittedWaistband(), {0, frame.Shoulder - 0.06f, 0.48f * depth},
                   {0.05f, 0.018f, 0.05f}, VantrethPalette::Material("Necklace", VantrethPalette::Gold), {84, 0, 0});
        break;
    default: break;
    }
}
}
