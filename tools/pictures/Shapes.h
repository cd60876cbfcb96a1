#pragma once

#include "engine/math/SeededRandom.h"
#include "engine/math/Vector.h"

#include <cstdint>
#include <vector>

// What stands in a painted scene: flat faces, each of one colour, as everything in the game. Colours are linear light.
namespace Pictures
{
using Engine::SeededRandom;
using Engine::Vector2;
using Engine::Vector3;

enum class Matter : std::uint8_t
{
    Solid,
    // Light shines through from behind.
    Leaf,
    // Shines by itself.
    Glow
};

struct Face
{
    Vector3 A, B, C;
    Vector3 Color;
    Matter Kind;
};

class Shapes
{
public:
    const std::vector<Face>& Faces() const { return faces; }

    void Add(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& color, Matter kind = Matter::Solid)
    {
        faces.push_back({a, b, c, color, kind});
    }
    void AddQuad(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, const Vector3& color,
                 Matter kind = Matter::Solid)
    {
        Add(a, b, c, color, kind);
        Add(a, c, d, color, kind);
    }

    // Round about the line from one end to the other.
    void AddLimb(const Vector3& from, const Vector3& to, float fromRadius, float toRadius, const Vector3& color,
                 int sides = 7, Matter kind = Matter::Solid);
    void AddBox(const Vector3& center, const Vector3& size, float yawDegrees, const Vector3& color);
    // An uneven ball.
    void AddLump(const Vector3& center, const Vector3& size, float unevenness, const Vector3& color,
                 SeededRandom& random, Matter kind = Matter::Solid);

    void AddPine(const Vector3& foot, float height, const Vector3& color, SeededRandom& random);
    void AddLeafyTree(const Vector3& foot, float height, const Vector3& color, SeededRandom& random);
    // A tower of the old world, broken off at the top, its windows empty.
    void AddRuin(const Vector3& foot, const Vector3& size, float yawDegrees, const Vector3& color,
                 SeededRandom& random);
    // A wanderer with a pack and a staff, walking towards the given side.
    void AddWalker(const Vector3& foot, float height, float yawDegrees, const Vector3& coat, const Vector3& pack);
    void AddTent(const Vector3& center, const Vector3& size, float yawDegrees, const Vector3& cloth);

private:
    std::vector<Face> faces;
};

float Between(SeededRandom& random, float from, float to);
Vector3 Turned(const Vector3& vector, float yawDegrees);
// Lighter or darker by chance.
Vector3 Varied(const Vector3& color, float amount, SeededRandom& random);
}
