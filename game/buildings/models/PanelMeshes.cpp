/*
 * Builds the meshes of walls, slabs, gables, a hip roof and the Shelter's shell, with light and
 * shadow baked into the colours of their corners. A maker gathers faces in a MeshShape and moves
 * it into a named Mesh; the accessor of ModelMeshes runs its maker on the first call and returns
 * that mesh from then on. Corners are passed as left below, right below, left above, right above,
 * seen from outside, so faces that look opposite ways list them in opposite order.
 */
#include "engine/math/Numbers.h"
#include "game/buildings/models/MeshFaces.h"
#include "game/buildings/models/ModelMeshes.h"

// Walls, roofs and all else that is flat.
namespace Vantreth
{
namespace
{
// How dark a wall is at these heights: near the ground, and below the roof.
struct WallShade
{
    // Relative to the wall, 0 to 1, so that the Shelter's walls can use the same table at their
    // own height.
    float Height;
    float Shade;
};
// Must stay sorted by height: entry i and the next one are the lower and upper edge of a band.
constexpr WallShade WallShades[] = {{0, 0.66f}, {0.16f, 0.96f}, {0.74f, 1}, {1, 0.8f}};

std::unique_ptr<Mesh> MakeWall()
{
    MeshShape shape;
    for (const CubeSide& side : CubeSides)
        for (std::size_t i = 0; i + 1 < std::size(WallShades); ++i)
        {
            const auto corner = [&](float across, const WallShade& at) {
                // Height serves as place and as pattern coordinate at once: 0.16 lies at y = -0.34
                // on the cube and 0.16 up the pattern.
                return MeshCorner{side.At(across, at.Height), {across, at.Height}, Gray(at.Shade)};
            };
            AddFace(shape, {corner(0, WallShades[i]), corner(1, WallShades[i]), corner(0, WallShades[i + 1]),
                            corner(1, WallShades[i + 1])});
        }
    AddLevel(shape, 0.5f, true, Color::White(), {0.5f, 0.5f});
    AddLevel(shape, -0.5f, false, Gray(0.5f), {0.5f, 0.5f});
    return std::make_unique<Mesh>("Vantreth Wall", std::move(shape));
}

std::unique_ptr<Mesh> MakeSlab(const char* name, float shareOfPattern)
{
    constexpr Color edge = Gray(0.62f), below = Gray(0.5f);
    // Where the pattern shows the ends of its rows, the edges take up their lines.
    constexpr float edgeOfPattern = 0.03f;
    MeshShape shape;
    const auto top = [&](float x, float z) {
        // x and z change places in the pattern, so its rows run along z. With a share of 0.5 the
        // far corner gets (0.5, 0.5) instead of (1, 1).
        return MeshCorner{{x - 0.5f, 0.5f, z - 0.5f}, Vector2(z, x) * shareOfPattern, Gray(0.86f + 0.14f * x)};
    };
    AddFace(shape, {top(0, 0), top(1, 0), top(0, 1), top(1, 1)});
    const auto bottom = [&](float x, float z) {
        return MeshCorner{{x - 0.5f, -0.5f, z - 0.5f}, Vector2(z, x) * shareOfPattern, below};
    };
    // z runs from 1 to 0 here, against the top's 0 to 1, so that the face looks down.
    AddFace(shape, {bottom(0, 1), bottom(1, 1), bottom(0, 0), bottom(1, 0)});
    for (const CubeSide& side : CubeSides)
    {
        const auto corner = [&](float across, float up) {
            const Vector3 place = side.At(across, up);
            const Vector2 along = Vector2(place.z + 0.5f, place.x + 0.5f) * shareOfPattern;
            // Chooses which coordinate stays fixed: the height, at 0.08, on both x sides, and the
            // width, at 0.03, on both z sides. The other follows the edge, so the lines meet those
            // of the top.
            const bool isEave = side.Outward.x != 0;
            return MeshCorner{place, isEave ? Vector2(along.x, edgeOfPattern + 0.05f) : Vector2(edgeOfPattern, along.y),
                              edge};
        };
        AddFace(shape, {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)});
    }
    return std::make_unique<Mesh>(name, std::move(shape));
}

std::unique_ptr<Mesh> MakeGable()
{
    constexpr Color base = Gray(0.84f), tip = Gray(0.66f);
    MeshShape shape;
    for (const float z : {-0.5f, 0.5f})
    {
        // Left and right swap for the end at +z, which is seen from behind; both ends then face
        // outwards.
        const float left = z < 0 ? -0.5f : 0.5f;
        AddTriangle(shape, {{left, 0, z}, {0, 0.55f}, base}, {{-left, 0, z}, {1, 0.55f}, base},
                    {{0, 1, z}, {0.5f, 0.95f}, tip});
    }
    // Seen only while the roof is taken off.
    const auto corner = [&](float x, float y, float z) { return MeshCorner{{x, y, z}, {0.5f, 0.5f}, tip}; };
    AddFace(shape, {corner(-0.5f, 0, 0.5f), corner(-0.5f, 0, -0.5f), corner(0, 1, 0.5f), corner(0, 1, -0.5f)});
    AddFace(shape, {corner(0.5f, 0, -0.5f), corner(0.5f, 0, 0.5f), corner(0, 1, -0.5f), corner(0, 1, 0.5f)});
    return std::make_unique<Mesh>("Vantreth Gable", std::move(shape));
}

std::unique_ptr<Mesh> MakeHipRoof()
{
    MeshShape shape;
    for (const CubeSide& side : CubeSides)
    {
        // A cube's side starts at y = -0.5, and adding this puts the foot of the slope at 0.
        const Vector3 half(0, 0.5f, 0);
        AddTriangle(shape, {side.At(0, 0) + half, {0, 0}, Gray(0.86f)}, {side.At(1, 0) + half, {1, 0}, Gray(0.86f)},
                    {{0, 1, 0}, {0.5f, 0.8f}, Color::White()});
    }
    AddLevel(shape, 0, false, Gray(0.45f), {0.5f, 0.5f});
    return std::make_unique<Mesh>("Vantreth Hip Roof", std::move(shape));
}

// Each face has corners of its own, or the light would smear over the flat walls.
std::unique_ptr<Mesh> MakeShelterWalls()
{
    constexpr float width = 0.41f, depth = 0.39f, floor = 0.14f, eaves = 0.73f, ridge = 0.98f;
    // The pattern is measured over wall and gable together. At the eaves it has reached 0.59 /
    // 0.84, about 0.70, which is also where the gable's triangle begins.
    const float height = ridge - floor;
    MeshShape shape;
    const auto wall = [&](const Vector3& left, const Vector3& right, float to) {
        for (std::size_t i = 0; i + 1 < std::size(WallShades); ++i)
        {
            const auto corner = [&](float across, const WallShade& at) {
                const float y = Blend(floor, to, at.Height);
                const Vector3 place = Blend(left, right, across) + Vector3(0, y, 0);
                // The share at.Height sets the shade, but the pattern needs the real height y, as
                // the wall ends below the ridge.
                return MeshCorner{place, {across, (y - floor) / height}, Gray(at.Shade)};
            };
            AddFace(shape, {corner(0, WallShades[i]), corner(1, WallShades[i]), corner(0, WallShades[i + 1]),
                            corner(1, WallShades[i + 1])});
        }
    };
    // One pass builds half of the shell: a wall with a gable, a wall along z and a slope over it.
    // Changing the sign of x and z together is half a turn about the vertical, so the faces of the
    // second half look outwards like those of the first.
    for (const float side : {-1.0f, 1.0f})
    {
        const Vector3 left(width * side, 0, depth * side), right(-width * side, 0, depth * side);
        wall(left, right, eaves);
        wall({width * side, 0, -depth * side}, {width * side, 0, depth * side}, eaves);
        const float eavesUp = (eaves - floor) / height;
        // Shade and pattern at the eaves match the top of the wall below, so that the two join
        // without a line.
        AddTriangle(shape, {{left.x, eaves, left.z}, {0, eavesUp}, Gray(0.8f)},
                    {{right.x, eaves, right.z}, {1, eavesUp}, Gray(0.8f)},
                    {{0, ridge, left.z}, {0.5f, 1}, Gray(0.62f)});
        const auto under = [&](float x, float y, float z) { return MeshCorner{{x, y, z}, {0.5f, 0.5f}, Gray(0.6f)}; };
        AddFace(shape, {under(width * side, eaves, -depth * side), under(width * side, eaves, depth * side),
                        under(0, ridge, -depth * side), under(0, ridge, depth * side)});
    }
    const auto under = [&](float x, float z) { return MeshCorner{{x, floor, z}, {0.5f, 0.5f}, Gray(0.5f)}; };
    // From +z to -z, which turns the floor of the shell downwards.
    AddFace(shape, {under(-width, depth), under(width, depth), under(-width, -depth), under(width, -depth)});
    return std::make_unique<Mesh>("Vantreth Continuous Shelter Wall Shell", std::move(shape));
}
}

Engine::Mesh& ModelMeshes::Wall()
{
    // Later calls skip the maker and return the same object, so callers must not treat it as a
    // copy of their own.
    static const std::unique_ptr<Engine::Mesh> mesh = MakeWall();
    return *mesh;
}

Engine::Mesh& ModelMeshes::Slab()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeSlab("Vantreth Slab", 1);
    return *mesh;
}

Engine::Mesh& ModelMeshes::SmallSlab()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeSlab("Vantreth Small Slab", 0.5f);
    return *mesh;
}

Engine::Mesh& ModelMeshes::Gable()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeGable();
    return *mesh;
}

Engine::Mesh& ModelMeshes::HipRoof()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeHipRoof();
    return *mesh;
}

Engine::Mesh& ModelMeshes::ShelterWalls()
{
    static const std::unique_ptr<Engine::Mesh> mesh = MakeShelterWalls();
    return *mesh;
}
}
