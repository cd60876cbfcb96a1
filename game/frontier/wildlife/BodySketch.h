#pragma once

#include "engine/draw/Mesh.h"
#include "engine/math/Rotation.h"
#include "game/Engine.h"

#include <functional>
#include <span>
#include <string_view>
#include <vector>

// Bodies that nobody would build from plain shapes: soft masses melt into each other under one closed skin, on which
// the coat is painted. What is thin or sharp (legs, ears, antlers, beaks, eyes) is added to it. All of it becomes one
// mesh, with simpler ones for the distance, so that an animal costs few draws.
namespace Vantreth
{
struct Mass
{
    static Mass Ball(const Vector3& center, const Vector3& radii, float melt = 0.06f);
    // Its width counts across the body: 1 for a round one.
    static Mass Limb(const Vector3& from, float fromRadius, const Vector3& to, float toRadius, float melt = 0.06f,
                     float width = 1);

    float DistanceTo(const Vector3& point) const;

    Vector3 From, To;
    // A limb has two radii and its width.
    Vector3 Radii;
    // How far it reaches out to the masses before it.
    float Melt;
    bool IsBall;
};

// The colour of a skin at a place with its direction.
using Paint = std::function<Color(const Vector3& place, const Vector3& normal)>;

class BodySketch
{
public:
    struct TubePoint
    {
        Vector3 At;
        float Radius;
    };

    explicit BodySketch(int level) : level(level) {}

    // What is drawn from now on has its place relative to this joint.
    void SetJoint(const Vector3& value) { joint = value; }

    // Its edges are as long as the cell.
    void Skin(std::span<const Mass> masses, float cell, const Paint& paint);
    // Round at both ends. The depth counts along the body: 1 for a round one.
    void Tube(const std::vector<TubePoint>& points, const Paint& paint, float depth = 1);
    void Tube(const std::vector<TubePoint>& points, const Color& color, float depth = 1);
    void Ball(const Vector3& center, const Vector3& radii, const Color& color, const Vector3& degrees = Vector3(0));
    // An ear or a feather: flat, widest before its middle, hollow on the side that it faces.
    struct LeafShape
    {
        Vector3 Base, Tip, Facing;
        float Width, Thickness;
        // How blunt its tip is, 0..1.
        float Bluntness = 0.3f;
    };
    void Leaf(const LeafShape& leaf, const Color& outside, const Color& inside);
    // Looks ahead and a little to its side. Without an iris it is all dark.
    void Eye(const Vector3& center, float radius, const Vector3& direction, const Color* iris);

    // 0 for a close-up, 3 for a few pixels.
    int Level() const { return level; }

    MeshShape Finish() { return std::move(shape); }

private:
    void Add(const MeshShape& part, const Paint& paint);

    int level;
    Vector3 joint{0, 0, 0};
    MeshShape shape;
};

// Never destroyed: animals use it until the very end.
Mesh& DrawBodyPart(std::string_view name, const std::function<void(BodySketch&)>& draw);
}
