/*
 * Makes terrain triangles and grass blades from layered noise. Rolling and Ridges give plain
 * values to build height and colour functions from; AddGround and AddGrass ask a Land for height,
 * and AddGround for colour too, then put triangles into the caller's Shapes. Both draw from the
 * caller's random generator, so one more or one less draw changes what is made after it.
 */
#include "tools/pictures/Land.h"

#include "engine/math/Noise.h"
#include "engine/math/Numbers.h"

namespace Pictures
{
// Later layers have half the weight and about twice the detail, with an offset so that they don't
// line up at the origin. Dividing by the summed weights keeps the range of the noise, so sizes
// must be at least 1.
float Rolling(float x, float z, int sizes)
{
    float sum = 0, weight = 1, all = 0;
    for (int i = 0; i < sizes; ++i)
    {
        sum += Engine::Noise(x + 311.7f * i, z + 127.1f * i) * weight;
        all += weight;
        weight *= 0.5f;
        x *= 2.03f;
        z *= 2.03f;
    }
    return sum / all;
}

float Ridges(float x, float z, int sizes)
{
    float sum = 0, weight = 1, all = 0;
    for (int i = 0; i < sizes; ++i)
    {
        // Noise of 0.5 becomes a crest of 1, while 0 and 1 both become 0; squaring then narrows
        // the crest.
        const float crest = 1 - std::abs(2 * Engine::Noise(x + 211.3f * i, z + 87.9f * i) - 1);
        sum += crest * crest * weight;
        all += weight;
        weight *= 0.48f;
        x *= 2.1f;
        z *= 2.1f;
    }
    return sum / all;
}

void AddGround(Shapes& shapes, const Land& land, const Vector3& middle, SeededRandom& random)
{
    struct Ring
    {
        float Cell;
        float Half;
    };
    constexpr Ring Rings[] = {{0.9f, 80}, {3, 300}, {12, 1200}, {45, 6000}};
    float innerHalf = 0;
    for (const Ring& ring : Rings)
    {
        // Cut down to whole cells: 160 / 0.9 gives 177, so the finest ring ends a little short of
        // its far edge.
        const int cells = static_cast<int>(2 * ring.Half / ring.Cell);
        std::vector<Vector3> points;
        for (int z = 0; z <= cells; ++z)
        {
            for (int x = 0; x <= cells; ++x)
            {
                // Shifts of at most 0.3 cells leave neighbours at least 0.4 cells apart, so the
                // grid can't fold over.
                const float px = middle.x - ring.Half + (x + Between(random, -0.3f, 0.3f)) * ring.Cell;
                const float pz = middle.z - ring.Half + (z + Between(random, -0.3f, 0.3f)) * ring.Cell;
                Vector3 point = land.At(px, pz);
                // The coarser ground passes below the finer one instead of meeting it at a seam.
                const float away = std::max(std::abs(px - middle.x), std::abs(pz - middle.z));
                if (away < innerHalf) point.y -= ring.Cell * 0.12f;
                points.push_back(point);
            }
        }
        const auto add = [&](const Vector3& a, const Vector3& b, const Vector3& c) {
            const Vector3 center = (a + b + c) / 3.0f;
            const float away = std::max(std::abs(center.x - middle.x), std::abs(center.z - middle.z));
            // Two cells of overlap stay under the finer ring, which hides the gap that uneven
            // edges would leave.
            if (away < innerHalf - 2 * ring.Cell) return;
            const Vector3 normal = Engine::Normalized(glm::cross(b - a, c - a));
            shapes.Add(a, b, c, Varied(land.Color(center, 1 - std::abs(normal.y)), 0.05f, random));
        };
        const int row = cells + 1;
        for (int z = 0; z < cells; ++z)
        {
            for (int x = 0; x < cells; ++x)
            {
                const int i = z * row + x;
                add(points[i], points[i + row], points[i + 1]);
                add(points[i + 1], points[i + row], points[i + row + 1]);
            }
        }
        innerHalf = ring.Half;
    }
}

void AddGrass(Shapes& shapes, const Land& land, const Vector3& from, const Vector3& eye, float reach, int count,
              float height, const Vector3& color, SeededRandom& random)
{
    for (int i = 0; i < count; ++i)
    {
        // An even spread of distances, not of area, is what crowds the blades around the middle.
        const float away = reach * static_cast<float>(random.NextDouble()) + 0.5f;
        const float angle = Between(random, 0, 6.2831853f);
        const float x = from.x + std::cos(angle) * away, z = from.z + std::sin(angle) * away;
        const float toEye = glm::length(Vector2(x - eye.x, z - eye.z));
        if (toEye < 3) continue;
        const float patch = Rolling(x * 0.15f + 70, z * 0.15f + 30, 2);
        const Vector3 foot = land.At(x, z);
        // Blades shrink near the eye, to half their size at 4.5, so that they don't block the
        // view.
        const float size = height * Between(random, 0.5f, 1.1f) * (0.5f + patch) * std::min(1.0f, toEye / 9);
        const Vector3 tip =
            foot + Vector3(Between(random, -0.35f, 0.35f) * size, size, Between(random, -0.35f, 0.35f) * size);
        // Half the width grows with distance, 0.018 at 10 and 0.144 at 100, or far blades would be
        // thinner than a pixel.
        const Vector3 side = Turned(Vector3(0.004f + 0.0014f * toEye, 0, 0), Between(random, 0, 180));
        shapes.Add(foot - side, tip, foot + side, Varied(color, 0.25f, random), Matter::Leaf);
    }
}
}
