#include "engine/draw/Mesh.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/look/VantrethPalette.h"

#include <cmath>

// Hair hangs around the middle of the head and is measured in heads.
namespace Vantreth
{
void BuildHair(SceneObject& pivot, SceneObject& head, const SettlerLook& look, Material& hair)
{
    const float W = look.HeadWidth, H = look.HeadHeight;
    const auto part = [&](std::string_view name, Mesh& mesh, const Vector3& position, const Vector3& scale,
                          const Vector3& degrees = Vector3(0)) -> SceneObject& {
        return CreatePart(name, pivot, mesh, position, scale, hair, degrees);
    };
    const auto sides = {-1.0f, 1.0f};

    CreatePart("HairCap", head, BodyMeshes::HairCap(), Vector3(0), Vector3(1), hair);

    switch (look.HairStyle)
    {
    case 1:
        for (const float i : sides)
        {
            const std::string side = i < 0 ? "Left " : "Right ";
            part(side + "Layered Long Hair Upper", BodyMeshes::HairDetail(), {0.54f * i * W, -0.08f * H, -0.13f * W},
                 {0.22f * W, 0.46f * H, 0.15f * W}, {3, 0, 8 * i});
            part(side + "Layered Long Hair Lower", BodyMeshes::HairDetail(), {0.57f * i * W, -0.35f * H, -0.14f * W},
                 {0.18f * W, 0.38f * H, 0.12f * W}, {4, 0, -5 * i});
        }
        break;
    case 2: part("HairBun", Mesh::Sphere(), {0, 0.74f * H, -0.22f * W}, Vector3(0.46f * W)); break;
    case 3:
        for (int i = -2; i <= 2; ++i)
            part("Curl", Mesh::Sphere(),
                 {0.25f * static_cast<float>(i) * W, (0.28f - 0.08f * std::abs(static_cast<float>(i))) * H, -0.16f * W},
                 Vector3(look.CurlSizes[static_cast<std::size_t>(i + 2)] * W));
        break;
    case 4:
        for (int i = -2; i <= 2; ++i)
            part("Crest", Mesh::Sphere(), {0, 0.64f * H, 0.21f * static_cast<float>(i) * W},
                 {0.17f * W, 0.24f * H, 0.17f * W});
        break;
    case 5: {
        SceneObject& tail = CreatePivot("PonytailPivot", pivot, {0, 0.23f * H, -0.6f * W});
        CreatePart("Ponytail", tail, Mesh::Capsule(), {0, -0.35f * H, 0}, {0.22f * W, 0.55f * H, 0.22f * W}, hair,
                   {12, 0, 0});
        break;
    }
    case 6:
        for (const float i : sides)
            part(i < 0 ? "Left Continuous Braid" : "Right Continuous Braid", BodyMeshes::ContinuousBraid(),
                 {0.53f * i * W, -0.29f * H, -0.09f * W}, {0.22f * W, 1.02f * H, 0.198f * W}, {2, 0, 3.5f * i});
        break;
    case 7:
        part("SideSweep", Mesh::Sphere(), {-0.26f * W, 0.55f * H, 0.43f * W}, {0.72f * W, 0.22f * H, 0.18f * W},
             {-11, 0, -18});
        break;
    case 8:
        for (int i = -2; i <= 2; ++i)
        {
            const float x = static_cast<float>(i);
            part("Textured Fringe", Mesh::Capsule(),
                 {0.18f * x * W, (0.42f - 0.04f * std::abs(x)) * H, (0.44f - 0.05f * x * x) * W},
                 {0.13f * W, 0.25f * H, 0.11f * W}, {-18, 0, -7 * x});
        }
        break;
    case 9:
        part("Top Knot", Mesh::Sphere(), {0, 0.79f * H, -0.1f * W}, {0.42f * W, 0.46f * W, 0.4f * W});
        CreatePart("Top Knot Tie", pivot, Mesh::Cylinder(), {0, 0.6f * H, -0.1f * W},
                   {0.28f * W, 0.045f * H, 0.28f * W}, VantrethPalette::Material("HairTie", Hex("8B5846")));
        break;
    default: break;
    }
}
}
