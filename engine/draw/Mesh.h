#pragma once

#include "engine/core/Handle.h"
#include "engine/draw/QuadList.h"
#include "engine/math/Bounds.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A surface of triangles. Whoever makes one owns it: a static variable what the whole program shares, a component or a
// renderer what belongs to one place in the world. Renderers only borrow it and draw nothing once it is gone.
//
// The outward side of a triangle is cross(second - first, third - first).
namespace Engine
{
struct MeshShape
{
    std::vector<Vector3> Positions;
    // Three corners for each triangle.
    std::vector<std::uint32_t> Triangles;
    // None or one for each position. Alpha is free for the material's use.
    std::vector<Color> Colors;
    std::vector<Vector2> Uvs;
    // Left empty, they are summed from the triangles at each corner, larger triangles counting more.
    std::vector<Vector3> Normals;
};

struct MeshPart;
class MeshOnDevice;

class Mesh : public HandleTarget
{
public:
    Mesh(std::string_view name, MeshShape shape);
    ~Mesh();

    // Side 1.
    static Mesh& Cube();
    // Diameter 1.
    static Mesh& Sphere();
    // 1 x 1, seen from -z; +90 degrees about x lay it face up.
    static Mesh& Quad();
    // Diameter 1 and height 2, along y.
    static Mesh& Cylinder();
    static Mesh& Capsule();

    // Many parts as one surface, in the space of the root. The parts' colours go along. Small round parts become
    // simpler. Who asks learns where the corners of each part begin.
    static std::unique_ptr<Mesh> Combine(std::string_view name, const std::vector<MeshPart>& parts,
                                         const Affine& root = {}, std::vector<int>* firstCorners = nullptr);

    const std::string& Name() const { return name; }

    // Draws both sides, each with its normal turned to the viewer.
    bool IsTwoSided() const { return isTwoSided; }
    void SetTwoSided(bool value) { isTwoSided = value; }

    int VertexCount() const { return static_cast<int>(positions.size()); }
    int TriangleCount() const { return static_cast<int>(triangles.size() / 3); }

    // Replace what is there; another length is refused. Bounds and normals stay as they are.
    bool SetPositions(const std::vector<Vector3>& positions);
    bool SetColors(const std::vector<Color>& colors);

    const Engine::Bounds& Bounds() const { return bounds; }
    void SetBounds(const Engine::Bounds& value);

    // ---- Reading back
    const std::vector<Vector3>& Positions() const { return positions; }
    const std::vector<Vector3>& Normals() const { return normals; }
    const std::vector<PackedColor>& Colors() const { return colors; }
    const std::vector<Vector2>& Uvs() const { return uvs; }
    const std::vector<std::uint32_t>& Triangles() const { return triangles; }

    // For the folder engine/draw only.
    MeshOnDevice& OnDevice();
    // A simpler mesh for when it appears with this radius, in pixels; itself when that would be seen.
    Mesh& ForRadius(float pixels);
    // Better ones than those that are made otherwise: for a middle, a small and a tiny size.
    void SetSimpler(std::array<std::unique_ptr<Mesh>, 3> simpler);

private:
    const Mesh& ForPart(const Affine& placement) const;

    std::string name;
    std::vector<Vector3> positions;
    std::vector<Vector3> normals;
    std::vector<PackedColor> colors;
    std::vector<Vector2> uvs;
    std::vector<std::uint32_t> triangles;
    Engine::Bounds bounds;
    bool isTwoSided = false;
    std::unique_ptr<MeshOnDevice> onDevice;

    struct Coarse
    {
        std::unique_ptr<Mesh> Shape;
        bool IsMade = false;
    };
    std::array<Coarse, 3> coarse;
    bool hasOwnSimpler = false;
};

struct MeshPart
{
    const Engine::Mesh* Mesh;
    Affine Placement;
};
}
