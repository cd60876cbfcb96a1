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
    if (look.AccentStyle == 1)
        CreatePart("Readable Neck Wrap", model, Mesh::Cylinder(), {0, frame.Shoulder + 0.15f * height, 0},
                   {0.34f * width, 0.026f * height, 0.56f * depth}, accent);
    else if (look.AccentStyle == 0)
        CreatePart("Readable Chest Band", model, BodyMeshes::CurvedChestBand(), {0, frame.Hip + 0.66f * height, 0},
                   {0.62f * width, 0.08f * height, 1.01f * depth}, accent);
    else
        CreatePart("Readable Cross Body Trim", model, BodyMeshes::CurvedChestBand(), {0, frame.Hip + 0.56f * height, 0},
                   {0.68f * width, 0.07f * height, 1.01f * depth}, accent, {0, 0, -32});
}

void BuildAccessory(SceneObject& model, const SettlerLook& look, const BodyFrame& frame, Material& accent,
                    Material& leather)
{
    const float width = look.TorsoWidth, height = look.TorsoHeight, depth = look.TorsoDepth;
    switch (look.Accessory)
    {
    case 1:
        CreatePart("Scarf", model, Mesh::Cylinder(), {0, frame.Shoulder + 0.05f, 0},
                   {0.52f * width, 0.035f, 0.9f * depth}, accent);
        break;
    case 2:
        CreatePart("Backpack", model, Mesh::Cube(), {0, frame.Hip + 0.52f * height, -0.7f * depth},
                   {0.72f * width, 0.66f * height, 0.45f * depth}, leather);
        break;
    case 3:
        CreatePart("Sash", model, Mesh::Cube(), {0, frame.Hip + 0.48f * height, 0.47f * depth},
                   {0.6f * width, 0.045f, 0.025f}, accent, {0, 0, -38});
        break;
    case 4:
        CreatePart("Rounded Belt Pouch", model, Mesh::Capsule(),
                   {0.28f * width, frame.Hip + 0.1f * height, 0.36f * depth}, {0.068f, 0.064f, 0.045f}, leather,
                   {0, 0, -5});
        break;
    case 5:
        CreatePart("Necklace", model, Mesh::Cylinder(), {0, frame.Shoulder - 0.06f, 0.5f * depth},
                   {0.035f, 0.018f, 0.035f}, VantrethPalette::Material("Necklace", VantrethPalette::Gold));
        break;
    default: break;
    }
}
}
