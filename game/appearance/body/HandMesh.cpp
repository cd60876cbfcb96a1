/*
 * Models a hand as triangles: a closed palm of four rings, then four fingers and a thumb as
 * tapering tubes stuck into it. Points and triangles are appended to one shape, so every index
 * counts from what is already there. The same steps run with fewer sides for the simpler versions
 * of the mesh. The hand hangs from its wrist towards negative y.
 */
#include "game/appearance/body/BodyMeshes.h"

#include "engine/math/Numbers.h"

#include <array>
#include <cmath>
#include <numbers>

// A hand with four fingers and a thumb. In a close-up it is some thirty pixels long and still shows its fingers.
namespace Vantreth
{
namespace
{
struct Fineness
{
    std::uint32_t PalmSides, FingerSides;
    // Of three rings the middle one only rounds the finger.
    bool HasRoundTips;
};

class HandShape
{
public:
    // The palm must come first, since its indices count from zero. Only the thumb depends on the
    // side.
    HandShape(bool leftSide, const Fineness& fineness) : fineness(fineness)
    {
        AddPalm();
        constexpr std::array<float, 4> Lengths{0.44f, 0.53f, 0.56f, 0.47f};
        constexpr float FingerLengthScale = 0.66f;
        for (std::size_t i = 0; i < Lengths.size(); ++i)
        {
            // Spaced evenly around the middle, from -0.2046 to 0.2046. A root radius of 0.102 is
            // more than half the spacing of 0.1364, so neighbouring fingers merge where they
            // begin.
            const float x = -0.2046f + 0.1364f * static_cast<float>(i);
            AddFinger({x, -0.39f, 0.015f}, {x, -0.39f - FingerLengthScale * Lengths[i], 0.03f}, 0.102f, 0.074f);
        }
        // It lies on the side away from the body.
        const float side = leftSide ? -1.0f : 1.0f;
        AddFinger({0.35f * side, -0.16f, 0.02f}, {0.5404f * side, -0.31f, 0.04f}, 0.112f, 0.076f);
    }

    MeshShape Shape;

private:
    // The index the next point will get; it must be read before that point is added.
    std::uint32_t End() const { return static_cast<std::uint32_t>(Shape.Positions.size()); }
    void Add(std::uint32_t a, std::uint32_t b, std::uint32_t c)
    {
        Shape.Triangles.insert(Shape.Triangles.end(), {a, b, c});
    }

    // From the first ring down to the last.
    void AddSides(std::uint32_t base, std::uint32_t rings, std::uint32_t sides)
    {
        for (std::uint32_t ring = 0; ring + 1 < rings; ++ring)
            for (std::uint32_t i = 0; i < sides; ++i)
            {
                // The remainder closes the ring. With 8 sides and i = 7, a is 7 and b is 0, which
                // gives the triangles 7, 15, 0 and 0, 15, 8.
                const std::uint32_t a = base + ring * sides + i, b = base + ring * sides + (i + 1) % sides;
                Add(a, a + sides, b);
                Add(b, a + sides, b + sides);
            }
    }

    void AddPalm()
    {
        // Half width, height and half depth of each ring, from the wrist down to the fingers.
        constexpr std::array<Vector3, 4> Rings{
            {{0.3f, 0.055f, 0.18f}, {0.42f, -0.08f, 0.27f}, {0.41f, -0.28f, 0.26f}, {0.32f, -0.43f, 0.18f}}};
        const std::uint32_t sides = fineness.PalmSides;
        for (const Vector3& ring : Rings)
            for (std::uint32_t i = 0; i < sides; ++i)
            {
                const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / static_cast<float>(sides);
                Shape.Positions.emplace_back(std::sin(angle) * ring.x, ring.y, std::cos(angle) * ring.z);
            }
        AddSides(0, 4, sides);
        // With 8 sides the rings fill 0 to 31, so the wrist is 32, the tip 33, and the last ring
        // starts at 24.
        const std::uint32_t wrist = End(), tip = wrist + 1, last = 3 * sides;
        Shape.Positions.emplace_back(0, 0.075f, 0);
        Shape.Positions.emplace_back(0, -0.45f, 0);
        for (std::uint32_t i = 0; i < sides; ++i)
        {
            const std::uint32_t next = (i + 1) % sides;
            // The two fans go round in opposite order, as one faces up and the other down.
            Add(wrist, i, next);
            Add(tip, last + next, last + i);
        }
    }

    // Open at its start, which lies inside the palm; flatter from back to front.
    void AddFinger(const Vector3& start, const Vector3& end, float startRadius, float endRadius)
    {
        const Vector3 axis = Normalized(end - start);
        // A cross product with a nearly parallel vector has almost no length, so an axis close to
        // z is compared with x instead.
        const Vector3 reference = std::abs(axis.z) > 0.9f ? Vector3(1, 0, 0) : Vector3(0, 0, 1);
        // The order of these products makes the rings run the same way round as the palm's.
        // Swapped, the fingers would be inside out.
        const Vector3 side = Normalized(glm::cross(axis, reference)), bend = Normalized(glm::cross(side, axis));
        const std::uint32_t sides = fineness.FingerSides, base = End();
        const auto ring = [&](const Vector3& center, float radius) {
            for (std::uint32_t i = 0; i < sides; ++i)
            {
                const float angle = static_cast<float>(i) * 2 * std::numbers::pi_v<float> / static_cast<float>(sides);
                Shape.Positions.push_back(center + side * (std::cos(angle) * radius) +
                                          bend * (std::sin(angle) * radius * 0.82f));
            }
        };
        ring(start, startRadius);
        // Most of the taper ends at 82 percent of the length; the rest is left for the tip.
        ring(start + (end - start) * 0.82f, endRadius);
        if (fineness.HasRoundTips) ring(end, endRadius * 0.32f);
        // After a palm of 8 sides the first finger starts at 34; with three rings of 6, its last
        // ring starts at 46 and its tip is 52.
        const std::uint32_t rings = fineness.HasRoundTips ? 3 : 2, last = base + (rings - 1) * sides, tip = End();
        AddSides(base, rings, sides);
        Shape.Positions.push_back(end);
        for (std::uint32_t i = 0; i < sides; ++i) Add(tip, last + (i + 1) % sides, last + i);
    }

    Fineness fineness;
};

Mesh& MakeHand(bool leftSide)
{
    const char* const name = leftSide ? "Vantreth Left Hand With Fingers" : "Vantreth Right Hand With Fingers";
    const auto make = [&](const Fineness& fineness) {
        return std::make_unique<Mesh>(name, HandShape(leftSide, fineness).Shape);
    };
    // Never destroyed: figures use it until the very end.
    Mesh& hand = *make({8, 6, true}).release();
    // These have 214, 214, 164 and 85 triangles, counting the hand itself first, so detail is
    // first lost at the second step.
    hand.SetSimpler({make({8, 6, true}), make({8, 4, true}), make({5, 3, false})});
    return hand;
}
}

Mesh& BodyMeshes::DetailedHand(bool leftSide)
{
    // Both hands are made on the first call, whichever side is asked for, and then shared by all
    // figures.
    static Mesh& left = MakeHand(true);
    static Mesh& right = MakeHand(false);
    return leftSide ? left : right;
}
}
