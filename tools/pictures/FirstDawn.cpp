/*
 * Builds and paints a sunrise seen from a grassy crest, with two walkers, misty hills and a ruined
 * city on the plain. The land is the higher of crest and hills, and trees, towers and walkers take
 * their footing from it. The colours of the sky depend on the height of the view and on how far it
 * turns from the sun. PaintFirstDawn sets up the air, gathers the shapes with one seeded random
 * source, paints and adds the glow.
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
const Vector3 Eye(0, 31, 0);
// Only x and z are used; the land supplies the height.
const Vector3 Walkers(4.4f, 0, 17);

float HeightOf(float x, float z)
{
    // A grassy crest in front, then hill behind hill down to a misty plain.
    const float crest = 30.2f + 0.6f * std::sin(x * 0.11f + 1) - 0.0045f * (x - 6) * (x - 6) -
                        0.016f * (z - 18) * (z - 18) * (z > 18 ? 1.0f : 0.12f);
    // Squaring the noise widens the low ground and leaves few high tops: 0.5 gives 12.5, not 21.
    const float hills = 4 + 34 * std::pow(Rolling(x * 0.0042f + 21, z * 0.0042f + 64.5f, 4), 2.0f);
    const float far = 420 * SmoothStep((z - 2300) / 2600) * Ridges(x * 0.0007f + 3.2f, z * 0.0007f + 18, 5);
    // Far from the viewer the crest falls deep below zero, so the larger value leaves just the
    // hills there.
    return std::max(hills + far, crest);
}

Vector3 ColorOf(const Vector3& point, float steepness)
{
    const float patch = Rolling(point.x * 0.07f + 20, point.z * 0.07f + 90, 3);
    const Vector3 grass = Blend(Vector3(0.1f, 0.11f, 0.035f), Vector3(0.2f, 0.15f, 0.06f), patch);
    return Blend(grass, Vector3(0.15f, 0.13f, 0.13f), SmoothStep((steepness - 0.2f) / 0.2f));
}

Vector3 SkyIn(const Vector3& direction, const Vector3& toSun)
{
    const float up = std::max(0.0f, direction.y);
    const float sun = std::max(0.0f, glm::dot(direction, toSun));
    // Compares the compass directions alone: 1 towards the sun, 0.5 at a right angle, 0 opposite.
    // The fifth power below keeps the orange near the sun, as 0.5 shrinks to about 0.03.
    const float side = 0.5f + 0.5f * glm::dot(Normalized(Vector3(direction.x, 0, direction.z)),
                                              Normalized(Vector3(toSun.x, 0, toSun.z)));
    const Vector3 low = Blend(Vector3(0.5f, 0.34f, 0.42f), Vector3(1.25f, 0.58f, 0.22f), std::pow(side, 5.0f));
    // The colours follow each other upwards and overlap: the first change ends at 0.17, the next
    // runs from 0.12 to 0.42, the last from 0.35 to 0.75.
    Vector3 light = Blend(low, Vector3(0.42f, 0.3f, 0.45f), up / 0.17f);
    light = Blend(light, Vector3(0.1f, 0.15f, 0.34f), (up - 0.12f) / 0.3f);
    light = Blend(light, Vector3(0.03f, 0.05f, 0.15f), (up - 0.35f) / 0.4f);
    light += Vector3(1.3f, 0.6f, 0.2f) * (0.45f * std::pow(sun, 10.0f) + 1.2f * std::pow(sun, 90.0f));
    // The disc itself: its edge softens between about 1.9 and 1.4 degrees from the middle of the
    // sun.
    light += Vector3(4.2f, 2.1f, 0.75f) * SmoothStep((sun - 0.99945f) / 0.00025f);

    // Long clouds, lit from below.
    if (up > 0.015f)
    {
        const Vector2 at = Vector2(direction.x, direction.z) / (up + 0.05f);
        // The noise changes over three times as fast along y as along x, which draws the clouds
        // out into streaks lying across the view.
        const float streaks = Rolling(at.x * 0.42f + 80, at.y * 1.5f + 40, 6) - 0.51f;
        const float cover = SmoothStep(streaks / 0.16f) * SmoothStep((up - 0.03f) / 0.1f) * 0.85f;
        const Vector3 lit = Blend(Vector3(0.34f, 0.2f, 0.3f), Vector3(1.5f, 0.62f, 0.3f), std::pow(side, 3.0f));
        light = Blend(light, Blend(lit, Vector3(0.16f, 0.13f, 0.25f), (up - 0.1f) / 0.5f), cover);
    }
    return light;
}

// What the two leave behind: towers without a light, far away on the plain.
void AddSilentCity(Shapes& shapes, const Land& land, SeededRandom& random)
{
    for (int i = 0; i < 46; ++i)
    {
        // The mean of two random numbers falls near the middle more often than at the rims, so the
        // towers crowd around x = -560.
        const float x = -560 + 330 * (Between(random, -1, 1) + Between(random, -1, 1)) * 0.5f;
        const float z = Between(random, 1050, 1350);
        const float middle = 1 - std::abs(x + 560) / 330;
        // Towers grow towards the middle: about 99 to 253 there, and 14 to 35 at the rim.
        const float height = (30 + 190 * middle * middle) * Between(random, 0.45f, 1.15f);
        // The foot is sunk by 4 so that no gap opens under a wide tower on sloping ground.
        shapes.AddRuin(land.At(x, z) - Vector3(0, 4, 0), {Between(random, 16, 34), height, Between(random, 16, 30)},
                       Between(random, -20, 20), {0.16f, 0.14f, 0.16f}, random);
    }
}

void AddBirds(Shapes& shapes, SeededRandom& random)
{
    for (int i = 0; i < 13; ++i)
    {
        // The birds form a wedge: number 6 flies highest, near 62, and the outer ones about 5
        // lower.
        const Vector3 center(-26 + i * 2.4f + Between(random, -1, 1),
                             62 + std::abs(i - 6) * -0.9f + Between(random, -1, 1), 130 + Between(random, -6, 6));
        const float lift = Between(random, 0.1f, 0.75f);
        // One triangle for each wing; both share the lift, so the wings beat together.
        for (const float side : {-1.0f, 1.0f})
            shapes.Add(center, center + Vector3(side * 1.0f, lift, 0.1f), center + Vector3(side * 0.3f, 0.05f, 0.45f),
                       {0.02f, 0.02f, 0.03f});
    }
}
}

Canvas PaintFirstDawn(int width, int height)
{
    SeededRandom random(180);
    const Land land{HeightOf, ColorOf};
    Air air;
    // The sun stands only about 4 degrees above the horizon.
    air.ToSun = Normalized(Vector3(0.46f, 0.075f, 1));
    air.Sun = Vector3(4.6f, 2.2f, 0.85f);
    air.FromSky = Vector3(0.2f, 0.2f, 0.36f);
    air.FromGround = Vector3(0.09f, 0.065f, 0.06f);
    air.Sky = [toSun = air.ToSun](const Vector3& direction) { return SkyIn(direction, toSun); };
    air.Haze = 0.0021f;
    air.HazeHeight = 34;
    air.HazeColor = Vector3(0.27f, 0.2f, 0.31f);
    air.Beams = Vector3(1.1f, 0.5f, 0.2f);

    Shapes shapes;
    AddGround(shapes, land, {6, 0, 50}, random);
    AddGrass(shapes, land, {2, 0, 13}, Eye, 26, 150000, 0.34f, {0.14f, 0.13f, 0.045f}, random);
    AddGrass(shapes, land, {2, 0, 13}, Eye, 26, 26000, 0.6f, {0.26f, 0.18f, 0.08f}, random);
    AddSilentCity(shapes, land, random);
    AddBirds(shapes, random);
    for (int i = 0; i < 16000; ++i)
    {
        // The power gathers trees near the viewer: a random 0.5 gives z of about 590.
        const float z = 60 + 1500 * std::pow(static_cast<float>(random.NextDouble()), 1.5f);
        const float x = Between(random, -1, 1) * (60 + z);
        if (Rolling(x * 0.009f + 33, z * 0.009f + 12, 3) < 0.5f) continue;
        shapes.AddPine(land.At(x, z), Between(random, 6, 13), {0.03f, 0.05f, 0.035f}, random);
    }
    // Dead trees from before.
    for (const Vector3& tree : {Vector3(13.5f, 24, 7), Vector3(-15, 30, 6)})
    {
        const Vector3 foot = land.At(tree.x, tree.y);
        shapes.AddLimb(foot, foot + Vector3(0.5f, tree.z, 0), 0.2f, 0.05f, {0.05f, 0.04f, 0.04f});
        for (int i = 0; i < 9; ++i)
        {
            // Branches start between 35 and 87 percent of the way up the trunk and get shorter
            // towards the top. Steps of 137 degrees keep them from lining up above each other.
            const Vector3 from = foot + Vector3(0.5f, tree.z, 0) * (0.35f + 0.065f * i);
            const Vector3 way = Turned({1, 0.75f, 0}, i * 137.0f) * (1.9f - 0.15f * i);
            shapes.AddLimb(from, from + way, 0.07f, 0.02f, {0.05f, 0.04f, 0.04f}, 5);
            shapes.AddLimb(from + way * 0.6f, from + way * 0.9f + Vector3(0, 0.5f, 0.2f), 0.03f, 0.01f,
                           {0.05f, 0.04f, 0.04f}, 4);
        }
    }
    shapes.AddWalker(land.At(Walkers.x, Walkers.z), 1.85f, 62, {0.12f, 0.15f, 0.18f}, {0.26f, 0.17f, 0.09f});
    shapes.AddWalker(land.At(Walkers.x + 1.7f, Walkers.z + 0.9f), 1.7f, 58, {0.36f, 0.12f, 0.07f},
                     {0.13f, 0.15f, 0.1f});

    Canvas canvas = Paint(shapes, {Eye, {2.2f, 32.4f, 17}, 40}, air, width, height);
    canvas.AddGlow(0.16f);
    return canvas;
}
}
