/*
 * Paints a flooded avenue at night under a strange light in the sky. PaintNight fills one Shapes
 * with ground, ruins and lamp posts, describes light, haze and water in an Air, and hands both to
 * Paint, which calls back into SkyIn for rays that hit nothing. The builders share one Land, so
 * that things stand on the ground, and one random generator with a fixed seed, so the order of
 * their calls is part of the picture.
 */
#include "engine/math/Numbers.h"
#include "tools/pictures/Land.h"
#include "tools/pictures/Painter.h"
#include "tools/pictures/Scenes.h"

namespace Pictures
{
using Engine::Blend;
using Engine::Normalized;
using Engine::SmoothStep;

namespace
{
const Vector3 Eye(-3, 7.5f, -10);
constexpr float Flood = 0;

// The drowned avenue runs into the distance between its towers.
float HeightOf(float x, float z)
{
    // Distance from the middle line x = 4 + 0.02 z. AddCity and AddLampPosts repeat this line for
    // what they place, so a change here has to be made there too.
    const float away = std::abs(x - 4 - 0.02f * z);
    // The bed lies at -2.2 and the banks at 2.2, so the shore, at height 0, falls halfway up the
    // slope; the noise moves it by up to 5 sideways.
    const float banks = -2.2f + 4.4f * SmoothStep((away - 13 - 5 * Rolling(z * 0.03f + 9, 4, 2)) / 12);
    // The third power keeps most rubble low and lets a few heaps stand out: noise of 0.5 gives
    // 0.7, noise of 0.8 gives 2.8.
    const float rubble = 5.5f * std::pow(Rolling(x * 0.09f + 31, z * 0.09f + 77, 4), 3.0f);
    const float hills = 190 * SmoothStep((z - 900) / 1500) * Rolling(x * 0.002f + 5, z * 0.002f + 5, 4);
    return banks + rubble * SmoothStep((away - 8) / 10) + hills;
}

Vector3 ColorOf(const Vector3& point, float)
{
    const float patch = Rolling(point.x * 0.2f + 20, point.z * 0.2f + 90, 2);
    return Blend(Vector3(0.07f, 0.075f, 0.075f), Vector3(0.05f, 0.08f, 0.045f), patch);
}

// Divides the sky into cells of about 0.6 degrees with at most one star in each. Chance depends on
// the cell alone, so the same direction gives the same star in the picture and in its reflection.
// The direction must have length 1 for asin.
float StarAt(const Vector3& direction)
{
    const Vector2 place = Vector2(std::atan2(direction.x, direction.z), std::asin(direction.y)) * 95.0f;
    const int x = Engine::FloorToInt(place.x), y = Engine::FloorToInt(place.y);
    const float size = Chance(x, y);
    if (size < 0.6f) return 0;
    // The star keeps 0.15 away from the borders of its cell, where its glow has dropped to about a
    // thousandth; otherwise it would be cut off at the edge. The high power leaves few stars
    // bright.
    const Vector2 off = place - Vector2(x + 0.15f + 0.7f * Chance(x, y, 1), y + 0.15f + 0.7f * Chance(x, y, 2));
    return std::pow(size, 16.0f) * 3.2f * std::exp(-glm::dot(off, off) * 300);
}

// The light that nobody knew: a burning point in a broken ring, with curtains that hang from it over half the sky.
Vector3 StrangeLightIn(const Vector3& direction, const Vector3& toLight)
{
    // Two axes across the direction of the light turn the sky near it into a flat plane, where a
    // small distance is nearly the angle in radians. toLight must not point straight up, or the
    // first axis has no length.
    const Vector3 right = Normalized(glm::cross(Vector3(0, 1, 0), toLight));
    const Vector3 up = glm::cross(toLight, right);
    const Vector2 off(glm::dot(direction, right), glm::dot(direction, up));
    const float away = glm::length(off), angle = std::atan2(off.y, off.x);
    Vector3 light = Vector3(1.0f, 0.95f, 0.8f) * (26 * std::exp(-away * 260) + 1.1f * std::exp(-away * 26));
    light += Vector3(0.1f, 0.5f, 0.45f) * (0.75f * std::exp(-away * 6.5f));

    // The noise is read along a circle, so the pattern closes where the angle jumps from pi to
    // -pi. A value of 1 means an unbroken inner ring, 0 a break, and the outer ring shows in the
    // breaks.
    const float gaps = SmoothStep(Rolling(std::cos(angle) * 1.3f + 8, std::sin(angle) * 1.3f + 8, 3) * 2.6f - 0.75f);
    const auto ring = [&](float radius, float width) { return std::exp(-std::pow((away - radius) / width, 2.0f)); };
    light += Vector3(0.75f, 1.0f, 0.85f) * (gaps * (0.95f * ring(0.115f, 0.0035f) + 0.16f * ring(0.115f, 0.02f)));
    light += Vector3(0.35f, 0.7f, 0.65f) * ((1 - gaps) * 0.3f * ring(0.19f, 0.003f));

    // The curtains fold along a wavering line and fade upwards.
    for (int i = 0; i < 3; ++i)
    {
        // The lower limit keeps the division from running away for directions far to the side.
        const float x = direction.x / std::max(0.15f, direction.z) * 2.2f + i * 3.7f;
        const float fold = Rolling(x * 0.9f + 30, i * 9.0f + 5, 3);
        // With a fold of 0.5 the three curtains begin at heights 0.134, 0.236 and 0.338.
        const float foot = 0.1f + 0.17f * i * 0.6f + 0.34f * (fold - 0.4f);
        const float above = direction.y - foot;
        if (above <= 0 || direction.z <= 0) continue;
        const float rays = 0.25f + 1.5f * std::pow(Rolling(x * 9 + fold * 14, 60 + i, 3), 2.5f);
        // A sharp lower edge, then a slow fade, which is slower for the higher curtains.
        const float height = SmoothStep(above / 0.012f) * std::exp(-above * (7.5f - 1.5f * i));
        const Vector3 color = Blend(Vector3(0.06f, 0.62f, 0.44f), Vector3(0.3f, 0.2f, 0.62f), above * 4);
        light += color * (rays * height * (0.75f - 0.15f * i));
    }
    return light;
}

Vector3 SkyIn(const Vector3& direction, const Vector3& toLight)
{
    // Without the limit at 0, pow would give no number for directions below the horizon.
    const float up = std::max(0.0f, direction.y);
    Vector3 light = Blend(Vector3(0.035f, 0.085f, 0.095f), Vector3(0.006f, 0.014f, 0.034f), std::pow(up, 0.6f) * 1.3f);
    light += Vector3(0.9f, 0.95f, 1) * StarAt(direction) * SmoothStep(up / 0.1f);
    return light + StrangeLightIn(direction, toLight);
}

void AddCity(Shapes& shapes, const Land& land, SeededRandom& random)
{
    const Vector3 stone(0.15f, 0.155f, 0.16f);
    for (int row = 0; row < 13; ++row)
    {
        // The rows move further apart with distance, from z = 38 for the first to about 676 for
        // the last.
        const float z = 38 + row * 34 + row * row * 1.6f;
        for (const float side : {-1.0f, 1.0f})
        {
            for (int column = 0; column < 4; ++column)
            {
                // The banks open near the eye, so that the light falls in.
                if (column + row < (side > 0 ? 2 : 1)) continue;
                const float x = 4 + 0.02f * z + side * (39 + column * 37 + Between(random, -5, 5));
                const float height = Between(random, 20, 66) * (column == 0 ? 0.75f : 1.2f) * (1 + row * 0.035f);
                // Sunk by 3, so that no gap opens under a ruin on sloping ground.
                shapes.AddRuin(land.At(x, z) - Vector3(0, 3, 0),
                               {Between(random, 17, 27), height, Between(random, 17, 27)}, Between(random, -7, 7),
                               Varied(stone, 0.2f, random), random);
            }
        }
    }
    // Broken stones and girders on the banks.
    for (int i = 0; i < 900; ++i)
    {
        const float z = Between(random, -4, 150);
        const float x = 4 + Between(random, 12, 44) * (random.NextDouble() < 0.5 ? -1.0f : 1.0f);
        // The product of two draws makes small stones more common than large ones.
        const float size = Between(random, 0.3f, 1.9f) * Between(random, 0.5f, 1);
        shapes.AddBox(land.At(x, z), Vector3(size, size * 0.6f, size * 1.2f), Between(random, 0, 180),
                      Varied(stone, 0.3f, random));
    }
    for (int i = 0; i < 60; ++i)
    {
        const float z = Between(random, 6, 140);
        const Vector3 foot = land.At(4 + Between(random, 11, 30) * (i % 2 ? 1.0f : -1.0f), z);
        shapes.AddLimb(foot, foot + Vector3(Between(random, -2, 2), Between(random, 1.5f, 5), Between(random, -2, 2)),
                       0.09f, 0.07f, stone * 0.5f, 4);
    }
}

// Street lamps that will not burn again lead the eye down the avenue.
void AddLampPosts(Shapes& shapes, const Land& land, SeededRandom& random)
{
    const Vector3 iron(0.05f, 0.055f, 0.06f);
    for (int i = 0; i < 11; ++i)
    {
        for (const float side : {-1.0f, 1.0f})
        {
            const float z = 14 + i * 17.0f;
            const Vector3 foot = land.At(4 + 0.02f * z + side * 14.5f, z);
            const Vector3 top = foot + Vector3(Between(random, -0.9f, 0.9f), 7.2f, Between(random, -0.5f, 0.5f));
            shapes.AddLimb(foot, top, 0.11f, 0.07f, iron, 6);
            shapes.AddLimb(top, top + Vector3(-side * 1.7f, 0.3f, 0), 0.06f, 0.05f, iron, 5);
            // The head begins at 1.5, before the arm ends at 1.7, so the two overlap without a
            // gap.
            shapes.AddLimb(top + Vector3(-side * 1.5f, 0.25f, 0), top + Vector3(-side * 2.3f, 0.15f, 0), 0.13f, 0.1f,
                           iron, 5);
        }
    }
}
}

Canvas PaintNight(int width, int height)
{
    SeededRandom random(1802);
    const Land land{HeightOf, ColorOf};
    Air air;
    // Shadows, beams and the burning point in the sky all use this direction and so agree with
    // each other.
    air.ToSun = Normalized(Vector3(0.24f, 0.3f, 1));
    air.Sun = Vector3(1.3f, 1.75f, 1.5f);
    air.FromSky = Vector3(0.05f, 0.1f, 0.12f);
    air.FromGround = Vector3(0.012f, 0.025f, 0.028f);
    // The direction is copied into the function, which therefore doesn't depend on the life of
    // air.
    air.Sky = [toLight = air.ToSun](const Vector3& direction) { return SkyIn(direction, toLight); };
    air.Haze = 0.0034f;
    air.HazeHeight = 36;
    air.HazeColor = Vector3(0.02f, 0.05f, 0.06f);
    air.Beams = Vector3(0.14f, 0.34f, 0.29f);
    air.WaterLevel = Flood;
    air.WaterColor = Vector3(0.002f, 0.006f, 0.008f);
    air.Ripples = 0.7f;

    Shapes shapes;
    // The finest ground is centred on the avenue ahead, not on the eye, and reaches from z = -30
    // to about 130.
    AddGround(shapes, land, {4, 0, 50}, random);
    AddCity(shapes, land, random);
    AddLampPosts(shapes, land, random);
    Canvas canvas = Paint(shapes, {Eye, {3, 14.5f, 40}, 50}, air, width, height);
    canvas.AddGlow(0.2f);
    return canvas;
}
}
