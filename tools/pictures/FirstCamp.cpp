/*
 * Builds and paints a river valley in daylight with a camp on a near shoulder of land. HeightOf
 * and ColorOf describe the ground as functions of place, and the steps that plant, build and
 * scatter ask the land for their footing, so a change to HeightOf moves everything that stands on
 * it. PaintFirstCamp collects the geometry in one Shapes and light, smoke and lamps in one Air,
 * then hands both to Paint. One seeded random source runs through the steps in a fixed order.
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
const Vector3 Eye(0, 12.2f, -2);
// The height here is not used: AddCamp takes x and z and gets the height from the land.
const Vector3 Camp(9.5f, 0, 25);
constexpr float Lake = 0;

float HeightOf(float x, float z)
{
    // The middle of the river swings 26 to either side of x = -22 as z grows.
    const float river = 26 * std::sin(z * 0.009f + 0.6f) - 22;
    const float away = std::abs(x - river);
    // Half the width of the water bed: 16 near the camp, 62 between z = 280 and 380, where it
    // forms the lake, then 22 from z = 640 on.
    const float width = 16 + 46 * SmoothStep((z - 120) / 160) - 40 * SmoothStep((z - 380) / 260);
    // The bed lies at -3.5, below the water level of 0. Banks rise by 9 over the first 60 beyond
    // the edge, and the valley sides by 95 between 70 and 490 beyond it. The roughness added next
    // fades in from the same edge and leaves the bed smooth.
    float height = -3.5f + 9 * SmoothStep((away - width) / 60) + 95 * SmoothStep((away - width - 70) / 420);
    height += (Rolling(x * 0.012f + 50, z * 0.012f + 50, 4) - 0.5f) * 16 * SmoothStep((away - width) / 90);
    // The hills step back behind the lake, and mountains close the valley far away.
    height *= 1 - 0.75f * SmoothStep((z - 500) / 900);
    // The mountains are added after the hills have been lowered, otherwise they would shrink to a
    // quarter as well.
    const float far = SmoothStep((z - 1500) / 2600);
    height += far * (40 + 1150 * Ridges(x * 0.00055f + 12.35f, z * 0.00055f + 7, 6));
    // The shoulder that the camp and the painter stand on.
    const float shoulder = 1 - SmoothStep((glm::length(Vector2(x - 8, (z - 16) * 0.8f)) - 20) / 34);
    // Blended last so that it replaces river and hills alike: the shoulder is complete within 20
    // of its middle and gone at 54. The camp, about 7 from the middle by this measure, stands well
    // inside.
    return Blend(height, 8.5f + 0.5f * std::sin(x * 0.13f) + 0.03f * z, shoulder);
}

Vector3 ColorOf(const Vector3& point, float steepness)
{
    const float patch = Rolling(point.x * 0.06f + 20, point.z * 0.06f + 90, 3);
    const Vector3 meadow = Blend(Vector3(0.065f, 0.125f, 0.03f), Vector3(0.15f, 0.19f, 0.05f), patch);
    const Vector3 rock(0.19f, 0.18f, 0.17f), sand(0.3f, 0.25f, 0.16f), snow(0.85f, 0.88f, 0.93f);
    // The order of the blends decides what covers what: rock on steep ground, sand near the water,
    // darker green higher up, bare rock from 260 and snow on top. Sand is full at a height of 0.3
    // and gone at 1.2.
    Vector3 color = Blend(meadow, rock, SmoothStep((steepness - 0.16f) / 0.2f));
    color = Blend(sand, color, SmoothStep((point.y - 0.3f) / 0.9f));
    const float snowLine = 420 + 160 * Rolling(point.x * 0.004f, point.z * 0.004f, 3);
    // Snow needs height and a slope that holds it: it thins out between a steepness of 0.45 and
    // 0.7.
    const float high = SmoothStep((point.y - snowLine) / 90) * (1 - SmoothStep((steepness - 0.45f) / 0.25f));
    color = Blend(color, Vector3(0.07f, 0.12f, 0.05f), 0.75f * SmoothStep((point.y - 60) / 120));
    color = Blend(color, rock * 0.9f, SmoothStep((point.y - 260) / 130));
    return Blend(color, snow, high);
}

Vector3 SkyIn(const Vector3& direction, const Vector3& toSun)
{
    const float up = std::max(0.0f, direction.y);
    const float sun = std::max(0.0f, glm::dot(direction, toSun));
    Vector3 light = Blend(Vector3(0.72f, 0.78f, 0.8f), Vector3(0.13f, 0.3f, 0.62f), std::pow(up, 0.55f) * 1.25f);
    // The low power makes a wide glow around the sun, the high one a small bright core.
    light += Vector3(1.0f, 0.62f, 0.3f) * (0.5f * std::pow(sun, 6.0f) + 2.5f * std::pow(sun, 160.0f));

    // Fair-weather clouds on a ceiling; they are lit where they are thinner towards the sun.
    if (up > 0.02f)
    {
        // Dividing by the upward part projects the direction onto a flat ceiling, so clouds crowd
        // together towards the horizon. The added 0.08 limits how far they do.
        const Vector2 at = Vector2(direction.x, direction.z) / (up + 0.08f);
        const auto thickness = [&](const Vector2& place) {
            return Rolling(place.x * 1.1f + 60, place.y * 2.2f + 60, 6) - 0.52f;
        };
        const float here = thickness(at);
        const float towardsSun = thickness(at + Vector2(toSun.x, toSun.z) * 0.12f);
        // The second factor starts from 0 at the height where the clouds begin, so no edge shows
        // there.
        const float cover = SmoothStep(here / 0.14f) * SmoothStep((up - 0.02f) / 0.12f) * 0.92f;
        // Equal thickness gives 0.62. Where the cloud is thinner by 0.05 towards the sun, the
        // value rises to 0.92.
        const float lit = Engine::Clamp01(0.62f + (here - towardsSun) * 6);
        light = Blend(light, Blend(Vector3(0.5f, 0.54f, 0.64f), Vector3(1.35f, 1.16f, 0.96f), lit), cover);
    }
    return light;
}

// Places are offsets from the camp, and each call to ground looks up the height at its own spot.
// Besides the shapes this fills the lamps and puffs of the air, so it has to run before Paint.
void AddCamp(Shapes& shapes, const Land& land, Air& air, SeededRandom& random)
{
    const auto ground = [&](float x, float z) { return land.At(Camp.x + x, Camp.z + z); };
    shapes.AddTent(ground(3.6f, 2.6f), {3.4f, 2.5f, 4.2f}, 28, {0.66f, 0.5f, 0.3f});
    shapes.AddTent(ground(-2.6f, 5.2f), {3.0f, 2.2f, 3.8f}, -18, {0.5f, 0.22f, 0.12f});

    // The fire in a ring of stones, with logs to sit on.
    const Vector3 fire = ground(0, 0);
    for (int i = 0; i < 9; ++i)
        shapes.AddLump(fire + Turned({0.55f, 0.05f, 0}, i * 40.0f), Vector3(0.3f, 0.24f, 0.3f), 0.2f,
                       {0.16f, 0.15f, 0.14f}, random);
    for (int i = 0; i < 6; ++i)
        shapes.AddLimb(fire + Turned({0.4f, 0.02f, 0}, i * 60.0f + 10), fire + Vector3(0, 0.45f, 0), 0.06f, 0.04f,
                       {0.05f, 0.03f, 0.02f}, 5);
    for (int i = 0; i < 7; ++i)
    {
        // The remainder sets the flames 0, 0.14 or 0.28 from the middle, and the index also moves
        // their colour from red to yellow.
        const Vector3 foot = fire + Turned({0.14f * (i % 3), 0.08f, 0}, i * 51.0f);
        const float height = Between(random, 0.35f, 0.85f);
        shapes.AddLimb(foot, foot + Vector3(0.03f, height, 0.02f), 0.14f, 0.01f,
                       Blend(Vector3(3.2f, 0.6f, 0.05f), Vector3(4, 1.7f, 0.25f), i / 6.0f), 5, Matter::Glow);
    }
    air.Lamps.push_back({fire + Vector3(0, 0.8f, 0), Vector3(7, 3.0f, 0.9f)});
    shapes.AddLimb(ground(-1.9f, -0.3f) + Vector3(0, 0.2f, 0), ground(-1.1f, -1.7f) + Vector3(0, 0.2f, 0), 0.22f, 0.2f,
                   {0.13f, 0.08f, 0.045f}, 8);
    shapes.AddLimb(ground(1.2f, -1.8f) + Vector3(0, 0.2f, 0), ground(2.3f, -0.8f) + Vector3(0, 0.2f, 0), 0.2f, 0.2f,
                   {0.13f, 0.08f, 0.045f}, 8);

    // Stores, split wood and the axe's stump.
    shapes.AddBox(ground(6.5f, -0.4f) + Vector3(0, 0.35f, 0), {0.9f, 0.7f, 0.7f}, 20, {0.24f, 0.15f, 0.08f});
    shapes.AddBox(ground(7.4f, 0.2f) + Vector3(0, 0.28f, 0), {0.7f, 0.56f, 0.6f}, -12, {0.28f, 0.18f, 0.09f});
    for (int i = 0; i < 9; ++i)
    {
        // Whole division by 4 gives the layer, and each layer is shifted by half a log. Log 5 is
        // the second of the second layer: 0.27 * 1.5 = 0.405 aside and 0.37 up. One ground point
        // serves the whole pile and keeps it level.
        const Vector3 log = ground(-5.5f, 1.5f) + Vector3(0.27f * (i % 4 + 0.5f * (i / 4)), 0.14f + 0.23f * (i / 4), 0);
        shapes.AddLimb(log, log + Vector3(0, 0, 1.3f), 0.13f, 0.13f, Varied({0.2f, 0.12f, 0.06f}, 0.2f, random), 7);
    }

    // The two who made it here look out over the valley.
    shapes.AddWalker(ground(-3.6f, -2.6f), 1.85f, -18, {0.13f, 0.17f, 0.2f}, {0.3f, 0.19f, 0.09f});
    shapes.AddWalker(ground(-2.5f, -2.3f), 1.7f, -10, {0.42f, 0.13f, 0.07f}, {0.14f, 0.17f, 0.1f});

    for (int i = 0; i < 26; ++i)
    {
        const float rise = i * 0.55f;
        // The smoke drifts aside as it rises. From first to last puff the size goes from 0.35 to
        // 2.475, and the final value drops from 0.34 to 0.085.
        air.Puffs.push_back({fire + Vector3(0.13f * rise + 0.25f * std::sin(i * 1.3f), 1.3f + rise, 0.05f * rise),
                             0.35f + 0.085f * i, Vector3(0.62f, 0.63f, 0.66f), 0.34f / (1 + 0.12f * i)});
    }
}

void AddFlowers(Shapes& shapes, const Land& land, SeededRandom& random)
{
    constexpr int Kinds = 3;
    const Vector3 colors[Kinds] = {{0.85f, 0.82f, 0.7f}, {0.8f, 0.42f, 0.06f}, {0.36f, 0.2f, 0.62f}};
    for (int i = 0; i < 2600; ++i)
    {
        const float x = Between(random, -26, 30), z = Between(random, 3, 44);
        // They keep together, each kind by itself.
        const float patch = Rolling(x * 0.11f + 15, z * 0.11f + 85, 2);
        if (patch < 0.56f) continue;
        const Vector3 head = land.At(x, z) + Vector3(0, Between(random, 0.2f, 0.4f), 0);
        // Slowly changing noise is cut into eight steps and these into three kinds, so neighbours
        // mostly match: 0.6 gives step 4 and kind 1.
        const int kind = static_cast<int>(Rolling(x * 0.05f + 5, z * 0.05f + 9, 1) * 8) % Kinds;
        shapes.AddLump(head, Vector3(0.075f, 0.05f, 0.075f), 0.2f, colors[kind], random, Matter::Leaf);
    }
}

void AddWoods(Shapes& shapes, const Land& land, SeededRandom& random)
{
    const Vector3 pine(0.035f, 0.085f, 0.035f), leaf(0.1f, 0.17f, 0.03f);
    for (int i = 0; i < 46000; ++i)
    {
        // The power draws trees towards the viewer: a random 0.5 gives z of about 699, not 1210.
        // The strip for x widens with z, much like the view does.
        const float z = 10 + 2400 * std::pow(static_cast<float>(random.NextDouble()), 1.8f);
        const float x = Between(random, -1.1f, 1.1f) * (60 + z);
        const Vector3 foot = land.At(x, z);
        const float wood = Rolling(x * 0.011f + 33, z * 0.011f + 12, 3);
        const bool isOnShoulder = glm::length(Vector2(x - 8, z - 16)) < 46;
        // This keeps trees off the shore, off the heights where ColorOf turns to rock, and away
        // from the camp.
        if (foot.y < 1.6f || foot.y > 260 || wood < 0.47f || isOnShoulder) continue;
        const float height = Between(random, 7, 15) * (foot.y > 170 ? 0.7f : 1);
        // The random number is drawn before the height is tested, so each tree that gets here uses
        // one. Swapping the two conditions would change all the woods after it.
        if (random.NextDouble() < 0.2 && foot.y < 60) shapes.AddLeafyTree(foot, height * 0.75f, leaf, random);
        else shapes.AddPine(foot, height, pine, random);
    }
    // A few that frame the camp.
    constexpr Vector3 Frame[] = {{25, 30, 15},  {29, 24, 13},  {22.5f, 41, 12}, {32, 33, 16}, {28, 45, 11},
                                 {36, 40, 14},  {20, 50, 10},  {40, 28, 15},    {34, 52, 13}, {-27, 46, 10},
                                 {-31, 41, 12}, {-35, 50, 11}, {-30, 55, 9},    {44, 45, 14}, {24, 20, 12}};
    // In these entries y is the place along z and z is the height of the tree.
    for (const Vector3& tree : Frame) shapes.AddPine(land.At(tree.x, tree.y), tree.z, pine * 1.1f, random);
}
}

Canvas PaintFirstCamp(int width, int height)
{
    // The fixed seed makes the scene repeatable. The steps below share this source, so one more
    // draw in an early step changes what later ones get.
    SeededRandom random(172);
    const Land land{HeightOf, ColorOf};
    Air air;
    air.ToSun = Normalized(Vector3(0.68f, 0.33f, 0.62f));
    air.Sun = Vector3(3.3f, 2.3f, 1.3f);
    air.FromSky = Vector3(0.42f, 0.56f, 0.78f);
    air.FromGround = Vector3(0.16f, 0.19f, 0.1f);
    // The direction to the sun is copied into the function, which therefore does not depend on
    // this air object staying in place.
    air.Sky = [toSun = air.ToSun](const Vector3& direction) { return SkyIn(direction, toSun); };
    air.Haze = 0.00065f;
    air.HazeHeight = 130;
    air.HazeColor = Vector3(0.44f, 0.56f, 0.68f);
    air.Beams = Vector3(0.95f, 0.66f, 0.36f);
    air.WaterLevel = Lake;
    air.WaterColor = Vector3(0.015f, 0.06f, 0.07f);

    Shapes shapes;
    AddGround(shapes, land, {8, 0, 45}, random);
    AddGrass(shapes, land, Eye + Vector3(4, 0, 12), Eye, 42, 150000, 0.36f, {0.1f, 0.165f, 0.035f}, random);
    // A second, sparser layer of straw colour over the same area breaks up the green.
    AddGrass(shapes, land, Eye + Vector3(4, 0, 12), Eye, 42, 26000, 0.5f, {0.24f, 0.22f, 0.08f}, random);
    AddFlowers(shapes, land, random);
    AddWoods(shapes, land, random);
    AddCamp(shapes, land, air, random);
    Canvas canvas = Paint(shapes, {Eye, {4.5f, 11.9f, 40}, 42}, air, width, height);
    canvas.AddGlow(0.1f);
    return canvas;
}
}
