#include "engine/draw/Mesh.h"

#include <array>
#include <cmath>
#include <memory>
#include <numbers>

// The five shapes from which nearly every model is built. Round ones come in four degrees of fineness: a head fills
// the screen in a close-up, but most parts are a few pixels large.
namespace Engine
{
namespace
{
struct Fineness
{
    int Sides;
    // From a pole to the equator.
    int Rows;
};
constexpr std::array<Fineness, 4> Degrees{{{24, 6}, {14, 4}, {8, 2}, {6, 1}}};

// A ring of corners around the y axis. The first corner comes again at the end, for its texture place.
struct Ring
{
    float Radius;
    float Height;
    // Of the normal: along the radius and along y.
    float Outward;
    float Upward;
};

void AddRings(MeshShape& shape, const std::vector<Ring>& rings, int sides)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    for (std::size_t row = 0; row < rings.size(); ++row)
        for (int side = 0; side <= sides; ++side)
        {
            const Ring& ring = rings[row];
            const float share = static_cast<float>(side % sides) / static_cast<float>(sides);
            const float angle = share * 2 * std::numbers::pi_v<float>;
            const float x = std::cos(angle), z = std::sin(angle);
            shape.Positions.emplace_back(x * ring.Radius, ring.Height, z * ring.Radius);
            shape.Normals.emplace_back(x * ring.Outward, ring.Upward, z * ring.Outward);
            shape.Uvs.emplace_back(static_cast<float>(side) / static_cast<float>(sides),
                                   static_cast<float>(row) / (rings.size() - 1));
        }

    const auto width = static_cast<std::uint32_t>(sides) + 1;
    for (std::uint32_t row = 0; row + 1 < rings.size(); ++row)
        for (std::uint32_t side = 0; side + 1 < width; ++side)
        {
            // Rings run from the bottom to the top; a ring without radius needs one triangle only.
            const std::uint32_t a = first + row * width + side, b = a + 1, c = a + width, d = c + 1;
            if (rings[row + 1].Radius > 0) shape.Triangles.insert(shape.Triangles.end(), {a, c, d});
            if (rings[row].Radius > 0) shape.Triangles.insert(shape.Triangles.end(), {a, d, b});
        }
}

// Half a ball of radius 0.5, from its pole to its equator or back.
std::vector<Ring> HalfBall(float height, bool isUpper, int rows)
{
    std::vector<Ring> rings;
    for (int row = 0; row <= rows; ++row)
    {
        const float share = static_cast<float>(isUpper ? row : rows - row) / rows;
        const float angle = share * std::numbers::pi_v<float> / 2;
        const float outward = share == 1 ? 0 : std::cos(angle), upward = isUpper ? std::sin(angle) : -std::sin(angle);
        rings.push_back({outward / 2, height + upward / 2, outward, upward});
    }
    return rings;
}

void AddFace(MeshShape& shape, const Vector3& outward, const Vector3& right, const Vector3& up)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size());
    for (const Vector2& corner : {Vector2(0, 0), Vector2(1, 0), Vector2(0, 1), Vector2(1, 1)})
    {
        shape.Positions.push_back((outward + right * (corner.x * 2 - 1) + up * (corner.y * 2 - 1)) * 0.5f);
        shape.Normals.push_back(outward);
        shape.Uvs.push_back(corner);
    }
    shape.Triangles.insert(shape.Triangles.end(), {first, first + 2, first + 3, first, first + 3, first + 1});
}

Mesh MakeCube()
{
    const Vector3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
    MeshShape shape;
    AddFace(shape, -z, x, y);
    AddFace(shape, z, -x, y);
    AddFace(shape, -x, -z, y);
    AddFace(shape, x, z, y);
    AddFace(shape, y, x, z);
    AddFace(shape, -y, x, -z);
    return Mesh("Cube", std::move(shape));
}

MeshShape Sphere(const Fineness& fineness)
{
    std::vector<Ring> rings = HalfBall(0, false, fineness.Rows);
    const std::vector<Ring> upper = HalfBall(0, true, fineness.Rows);
    rings.insert(rings.end(), upper.begin() + 1, upper.end());
    MeshShape shape;
    AddRings(shape, rings, fineness.Sides);
    return shape;
}

MeshShape Cylinder(const Fineness& fineness)
{
    MeshShape shape;
    AddRings(shape, {{0, -1, 0, -1}, {0.5f, -1, 0, -1}}, fineness.Sides);
    AddRings(shape, {{0.5f, -1, 1, 0}, {0.5f, 1, 1, 0}}, fineness.Sides);
    AddRings(shape, {{0.5f, 1, 0, 1}, {0, 1, 0, 1}}, fineness.Sides);
    return shape;
}

MeshShape Capsule(const Fineness& fineness)
{
    std::vector<Ring> rings = HalfBall(-0.5f, false, fineness.Rows);
    const std::vector<Ring> upper = HalfBall(0.5f, true, fineness.Rows);
    rings.insert(rings.end(), upper.begin(), upper.end());
    MeshShape shape;
    AddRings(shape, rings, fineness.Sides);
    return shape;
}

// Never destroyed: renderers and merged meshes may still want them while the program ends.
Mesh& MakeRound(const char* name, MeshShape (*shape)(const Fineness&))
{
    Mesh& mesh = *new Mesh(name, shape(Degrees[0]));
    const auto simpler = [&](int degree) { return std::make_unique<Mesh>(name, shape(Degrees[degree])); };
    mesh.SetSimpler({simpler(1), simpler(2), simpler(3)});
    return mesh;
}

Mesh MakeQuad()
{
    MeshShape shape;
    AddFace(shape, Vector3(0, 0, -1), Vector3(1, 0, 0), Vector3(0, 1, 0));
    for (Vector3& position : shape.Positions) position.z = 0;
    return Mesh("Quad", std::move(shape));
}

}

Mesh& Mesh::Cube()
{
    static Mesh& mesh = *new Mesh(MakeCube());
    return mesh;
}

Mesh& Mesh::Sphere()
{
    static Mesh& mesh = MakeRound("Sphere", Engine::Sphere);
    return mesh;
}

Mesh& Mesh::Quad()
{
    static Mesh& mesh = *new Mesh(MakeQuad());
    return mesh;
}

Mesh& Mesh::Cylinder()
{
    static Mesh& mesh = MakeRound("Cylinder", Engine::Cylinder);
    return mesh;
}

Mesh& Mesh::Capsule()
{
    static Mesh& mesh = MakeRound("Capsule", Engine::Capsule);
    return mesh;
}
}
