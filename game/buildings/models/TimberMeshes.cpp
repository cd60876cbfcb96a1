/*
 * Makes a stake, a log and a crop as meshes, with their shading in the colours of the corners.
 * Post draws the round pieces: with the shoulder below the tip it gets a point, with both at 1 a
 * flat end. Each ModelMeshes method builds its mesh on the first call and returns the same one
 * from then on.
 */
#include "engine/math/Numbers.h"
#include "game/buildings/models/MeshFaces.h"
#include "game/buildings/models/ModelMeshes.h"

// Round timber, and what grows.
namespace Vantreth
{
namespace
{
struct RoundShades
{
    Color Below;
    Color Above;
    Color Cut;
};

// With a tip of 1 the piece runs from -1 to 1, so a part's height scale is half its length. The
// foot is closed only with hasEnds, and its heart lies at -tip, so it is flat only for a tip of 1.
MeshShape Post(int corners, float shoulder, float tip, const RoundShades& shades, bool hasEnds)
{
    MeshShape shape;
    for (int i = 0; i < corners; ++i)
    {
        // Each flat side a little lighter or darker than the next, as hewn wood is.
        const float hewn = i % 2 == 0 ? 1 : 0.9f;
        const auto shaded = [&](const Color& shade) { return Color(shade.R * hewn, shade.G * hewn, shade.B * hewn); };
        const Vector3 left = OnCircle(i + 1, corners, 0.5f), right = OnCircle(i, corners, 0.5f);
        const auto corner = [&](const Vector3& place, float y, const Color& shade) {
            return MeshCorner{{place.x, y, place.z}, {0, 0}, shaded(shade)};
        };
        AddFace(shape, {corner(left, -1, shades.Below), corner(right, -1, shades.Below),
                        corner(left, shoulder, shades.Above), corner(right, shoulder, shades.Above)});
        // A sawn end is even, and darker in its heart.
        const Color& cut = shades.Cut;
        const auto end = [&](const Vector3& place, float y) {
            return MeshCorner{{place.x, y, place.z}, {0, 0}, hasEnds ? cut : shaded(cut)};
        };
        // White cut wood gives a heart of 0.8, 0.74 and 0.68: blue loses most, so it turns browner
        // and not just darker.
        const Color heart = hasEnds ? Color(cut.R * 0.8f, cut.G * 0.74f, cut.B * 0.68f) : shaded(cut);
        AddTriangle(shape, end(left, shoulder), end(right, shoulder), {{0, tip, 0}, {0, 0}, heart});
        // Right comes before left here, so that the foot faces down.
        if (hasEnds) AddTriangle(shape, end(right, -1), end(left, -1), {{0, -tip, 0}, {0, 0}, heart});
    }
    return shape;
}

std::unique_ptr<Mesh> MakeRound(const char* name, int corners, float shoulder, float tip, const RoundShades& shades,
                                bool hasEnds)
{
    auto mesh = std::make_unique<Mesh>(name, Post(corners, shoulder, tip, shades, hasEnds));
    const auto simpler = [&](int fewer) {
        return std::make_unique<Mesh>(name, Post(fewer, shoulder, tip, shades, hasEnds));
    };
    // Only the third form is set: four corners in place of eight or nine.
    mesh->SetSimpler({nullptr, nullptr, simpler(4)});
    return mesh;
}

// Bark is darker than the wood in it.
constexpr RoundShades StakeShades{{0.56f, 0.54f, 0.52f}, {0.74f, 0.71f, 0.68f}, {1, 1, 1}};
constexpr RoundShades LogShades{{0.6f, 0.54f, 0.49f}, {0.6f, 0.54f, 0.49f}, {1, 1, 1}};

std::unique_ptr<Mesh> MakeCrop()
{
    MeshShape shape;
    constexpr int leaves = 8;
    constexpr Color low = Gray(0.6f);
    for (int i = 0; i < leaves; ++i)
    {
        const bool isInner = i % 2 == 0;
        // Even leaves stand steep and high in the middle, odd ones reach out wide and low. An
        // outer leaf bends at 0.275 out and 0.446 up.
        const float reach = isInner ? 0.26f : 0.5f, height = isInner ? 1 : 0.62f;
        const Vector3 out = OnCircle(i, leaves, reach);
        const Vector3 side = glm::cross(Normalized(out), Vector3(0, 1, 0)) * 0.1f;
        const Vector3 middle = out * 0.55f + Vector3(0, height * 0.72f, 0), tip = out + Vector3(0, height, 0);
        AddTriangle(shape, {middle - side, {0, 0}, Gray(0.85f)}, {middle + side, {0, 0}, Gray(0.85f)},
                    {{0, 0, 0}, {0, 0}, low});
        AddTriangle(shape, {middle - side, {0, 0}, Gray(0.85f)}, {middle + side, {0, 0}, Gray(0.85f)},
                    {tip, {0, 0}, Color::White()});
    }
    auto mesh = std::make_unique<Mesh>("Vantreth Crop", std::move(shape));
    // The two triangles of a leaf share their first two corners but wind opposite ways, so
    // one-sided drawing would show only one of them from a given side.
    mesh->SetTwoSided(true);
    // A few leaves are simple enough from afar, too.
    mesh->SetSimpler({nullptr, nullptr, nullptr});
    return mesh;
}
}

Engine::Mesh& ModelMeshes::Stake()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeRound("Vantreth Stake", 8, 0.72f, 1, StakeShades, false);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Log()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeRound("Vantreth Log", 9, 1, 1, LogShades, true);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Crop()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeCrop();
    return *mesh;
}
}
