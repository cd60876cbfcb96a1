/*
 * Gives a head its hair: a cap and three locks over the forehead for everybody, then the pieces of
 * one style. The cap hangs on the head and takes its scale; the other pieces hang on a separate
 * pivot at the same middle and are sized by the head's width and height, so they are not stretched
 * twice. Locks are laid along the skin between two points, while buns, curls and braids are set by
 * plain offsets.
 */
#include "engine/draw/Mesh.h"
#include "engine/math/Numbers.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/look/VantrethPalette.h"

#include <cmath>

// Hair hangs around the middle of the head and is measured in heads. Whatever the style, nobody is bald from any side.
namespace Vantreth
{
namespace
{
// Degrees round from the middle of the face, to its left above 0, and height in the head's own space.
struct SkinPoint
{
    float Degrees, Height;
};

class HairBuilder
{
public:
    HairBuilder(SceneObject& pivot, SceneObject& head, const SettlerLook& look, Material& hair)
        : pivot(pivot), head(head), look(look), hair(hair), W(look.HeadWidth), H(look.HeadHeight)
    {}

    void Build()
    {
        CreatePart("HairCap", head, BodyMeshes::HairCap(), Vector3(0), Vector3(1), hair);
        // They break the line over the forehead, combed to one side.
        for (int i = -1; i <= 1; ++i)
        {
            // Roots lie at 10, -16 and -42 degrees and tips at 42, 8 and -26. Each tip is turned
            // the same way from its root, by 32, 24 and 16 degrees, which makes the parting.
            const float x = static_cast<float>(i);
            Lock("Soft Hairline", {-26 * x - 16, 0.9f}, {-34 * x + 8, 0.45f}, 0.36f, 0.16f);
        }
        // Style 0 and unknown numbers keep just the cap and the hairline.
        switch (look.HairStyle)
        {
        case 1: BuildLongHair(); break;
        case 2: Part("HairBun", Mesh::Sphere(), {0, 0.64f * H, -0.3f * W}, Vector3(0.46f * W)); break;
        case 3: BuildCurls(); break;
        case 4: BuildCrest(); break;
        case 5: BuildPonytail(); break;
        case 6: BuildBraids(); break;
        case 7: BuildSideSweep(); break;
        case 8: BuildFringe(); break;
        case 9: BuildTopKnot(); break;
        default: break;
        }
    }

private:
    // For pieces in the hair's own colour that hang straight on the pivot; a tie or a swinging
    // tail has to call CreatePart itself.
    SceneObject& Part(std::string_view name, Mesh& mesh, const Vector3& position, const Vector3& scale,
                      const Vector3& degrees = Vector3(0))
    {
        return CreatePart(name, pivot, mesh, position, scale, hair, degrees);
    }

    // Grows out of the head at its root and lies on it down to its tip; width and thickness in head widths.
    void Lock(std::string_view name, const SkinPoint& root, const SkinPoint& tip, float width, float thickness)
    {
        // The skin is given in the head's own space. Multiplying by the head's scale brings it
        // into the pivot's, and the rise pushes it outwards by a share of its distance from the
        // middle.
        const Vector3 size = head.LocalScale();
        const auto on = [&](const SkinPoint& at, float rise) {
            return BodyMeshes::HeadSkin(at.Degrees, at.Height) * size * (1 + rise);
        };
        // The root rises by just 2 percent and sinks into the cap, while the tip lies 8 percent
        // out, on top of it.
        const Vector3 from = on(root, 0.02f), to = on(tip, 0.08f);
        const Vector3 skin = on({(root.Degrees + tip.Degrees) / 2, (root.Height + tip.Height) / 2}, 0.08f);
        // Root and tip must differ, or there is no direction to normalize.
        const Vector3 up = Normalized(from - to), middle = (from + to) * 0.5f;
        // Taking away the part along the lock leaves a direction at right angles to it, which the
        // rotation below needs.
        const Vector3 outward = Normalized(skin - up * glm::dot(skin, up));
        // The head is round: its skin rises above the straight way.
        const float bulge = glm::dot(skin - middle, outward) * 0.5f;
        SceneObject& lock = Part(name, BodyMeshes::HairLock(), middle + outward * bulge,
                                 {width * W, glm::length(from - to) * 1.1f, thickness * W});
        // Turns the mesh so that y runs from tip to root and z, its thickness, points away from
        // the head.
        lock.SetLocalRotation(LookRotation(outward, up));
    }

    // The lower pieces span from -0.08 to 0.48 widths on their side, so they overlap at the back
    // and the neck does not show between them.
    void BuildLongHair()
    {
        for (const float i : {-1.0f, 1.0f})
        {
            const std::string side = i < 0 ? "Left " : "Right ";
            Part(side + "Layered Long Hair Upper", BodyMeshes::HairDetail(), {0.43f * i * W, -0.14f * H, -0.12f * W},
                 {0.28f * W, 0.95f * H, 0.42f * W}, {4, 0, 5 * i});
            Part(side + "Layered Long Hair Lower", BodyMeshes::HairDetail(), {0.2f * i * W, -0.28f * H, -0.34f * W},
                 {0.56f * W, 1.05f * H, 0.3f * W}, {6, 0, 1 * i});
        }
    }

    void BuildCurls()
    {
        // Five balls on an arc from ear to ear: i = 0 sits on top, i = 2 at 1.44 radians, about 82
        // degrees to the side. CurlSizes needs five entries, read as i + 2.
        for (int i = -2; i <= 2; ++i)
        {
            const float angle = static_cast<float>(i) * 0.72f;
            Part("Curl", Mesh::Sphere(), {std::sin(angle) * 0.46f * W, std::cos(angle) * 0.5f * H, -0.08f * W},
                 Vector3(look.CurlSizes[static_cast<std::size_t>(i + 2)] * W * 1.25f));
        }
    }

    void BuildCrest()
    {
        for (int i = -2; i <= 2; ++i)
        {
            // Runs from -0.96 to 0.72 radians, so the crest reaches further down the back than the
            // front. The factor 57.3 turns radians into degrees, to tilt each ball along the arc.
            const float angle = static_cast<float>(i) * 0.42f - 0.12f;
            Part("Crest", Mesh::Sphere(), {0, std::cos(angle) * 0.6f * H, std::sin(angle) * 0.5f * W},
                 {0.18f * W, 0.4f * H, 0.4f * W}, {angle * 57.3f, 0, 0});
        }
    }

    void BuildPonytail()
    {
        // Placed where the hair is tied, so that turning it swings the tail from its root.
        SceneObject& tail = CreatePivot("PonytailPivot", pivot, {0, 0.22f * H, -0.44f * W});
        CreatePart("Ponytail", tail, BodyMeshes::HairDetail(), {0, -0.38f * H, -0.06f * W},
                   {0.3f * W, 1.0f * H, 0.26f * W}, hair, {12, 0, 0});
    }

    void BuildBraids()
    {
        for (const float i : {-1.0f, 1.0f})
            Part(i < 0 ? "Left Continuous Braid" : "Right Continuous Braid", BodyMeshes::ContinuousBraid(),
                 {0.5f * i * W, -0.34f * H, -0.06f * W}, {0.22f * W, 1.02f * H, 0.198f * W}, {2, 0, 3.5f * i});
    }

    // One broad lock crosses 98 degrees of the forehead while it comes down from 0.9 to 0.3.
    void BuildSideSweep() { Lock("SideSweep", {-42, 0.9f}, {56, 0.3f}, 0.5f, 0.34f); }

    void BuildFringe()
    {
        for (int i = -2; i <= 2; ++i)
        {
            const float x = static_cast<float>(i);
            // The square lets the outer locks hang lower: tips at 0.34 in the middle, then 0.31
            // and 0.22.
            Lock("Textured Fringe", {-20 * x, 0.9f}, {-25 * x - 4, 0.34f - 0.03f * x * x}, 0.3f, 0.2f);
        }
    }

    void BuildTopKnot()
    {
        // Its height is measured in head widths too, so a long head does not stretch the knot.
        Part("Top Knot", Mesh::Sphere(), {0, 0.77f * H, -0.1f * W}, {0.42f * W, 0.46f * W, 0.4f * W});
        CreatePart("Top Knot Tie", pivot, BodyMeshes::FittedWaistband(), {0, 0.6f * H, -0.1f * W},
                   {0.25f * W, 0.07f * H, 0.25f * W}, VantrethPalette::Material("HairTie", Hex("8B5846")));
    }

    SceneObject &pivot, &head;
    const SettlerLook& look;
    Material& hair;
    const float W, H;
};
}

// Gathers the hair under a pivot of its own, apart from the cap, which goes on the head.
void BuildHair(SceneObject& pivot, SceneObject& head, const SettlerLook& look, Material& hair)
{
    HairBuilder(CreatePivot("Hair", pivot, Vector3(0)), head, look, hair).Build();
}
}
