#include "game/surface/WorldDecorationFactory.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/math/SeededRandom.h"
#include "game/look/VantrethPalette.h"
#include "game/surface/GroundDetails.h"
#include "game/surface/WaterGlint.h"
#include "game/surface/WaterSurface.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numbers>
#include <optional>
#include <string>

namespace Vantreth
{
namespace
{
constexpr float HalfSize = WorldGrid::DefaultSize * 0.5f;
constexpr float HeightAboveWater = 0.025f;
constexpr float MaximumAquaticDetailOffset = 0.42f;

// An icosahedron: enough for what is smaller than a hand.
Mesh& LowVertexSphere()
{
    static Mesh mesh = [] {
        constexpr float f = 1.618034f;
        MeshShape shape;
        shape.Positions = {{-1, f, 0},  {1, f, 0},  {-1, -f, 0}, {1, -f, 0}, {0, -1, f},  {0, 1, f},
                           {0, -1, -f}, {0, 1, -f}, {f, 0, -1},  {f, 0, 1},  {-f, 0, -1}, {-f, 0, 1}};
        for (Vector3& position : shape.Positions) position = glm::normalize(position) * 0.5f;
        shape.Triangles = {0, 11, 5,  0, 5,  1, 0, 1, 7, 0, 7,  10, 0, 10, 11, 1, 5, 9, 5, 11,
                           4, 11, 10, 2, 10, 7, 6, 7, 1, 8, 3,  9,  4, 3,  4,  2, 3, 2, 6, 3,
                           6, 8,  3,  8, 9,  4, 9, 5, 2, 4, 11, 6,  2, 10, 8,  6, 7, 9, 8, 1};
        return Mesh("Vantreth 12 Vertex Detail Sphere", std::move(shape));
    }();
    return mesh;
}

// A cube that takes the light like the ground it grows from; with its own sides, thin things are dark sticks.
Mesh& Blade()
{
    static Mesh mesh = [] {
        const Mesh& cube = Mesh::Cube();
        MeshShape shape{cube.Positions(), cube.Triangles(), {}, {}, cube.Normals()};
        for (Vector3& normal : shape.Normals) normal = glm::normalize(normal * 0.35f + Vector3(0, 1, 0));
        return Mesh("Vantreth Blade", std::move(shape));
    }();
    return mesh;
}

// Four leaves from one root, in widths and heights of a blade. They reach down into the ground, whatever its relief,
// and are dark at the root and light at the tip.
Mesh& Tuft()
{
    static Mesh mesh = [] {
        constexpr float root = -0.9f, width = 1.1f;
        constexpr Vector3 tips[] = {
            {0.6f, 0.5f, -0.8f}, {4.6f, 0.3f, 1.2f}, {-3.4f, 0.38f, 3.6f}, {-1.8f, 0.2f, -4.6f}};
        MeshShape shape;
        for (const Vector3& tip : tips)
        {
            const auto first = static_cast<std::uint32_t>(shape.Positions.size());
            const Vector3 foot(tip.x * 0.2f, root, tip.z * 0.2f);
            for (int i = 0; i < 3; ++i)
            {
                const float angle = glm::radians(static_cast<float>(i) * 120);
                const Vector3 side(std::sin(angle), 0, std::cos(angle));
                shape.Positions.push_back(foot + side * width);
                shape.Normals.push_back(side);
            }
            shape.Positions.push_back(tip);
            shape.Normals.emplace_back(0, 1, 0);
            for (std::uint32_t i = 0; i < 3; ++i)
                shape.Triangles.insert(shape.Triangles.end(), {first + i, first + (i + 1) % 3, first + 3});
        }
        return Mesh("Vantreth Tuft", std::move(shape));
    }();
    return mesh;
}

// A leaf of a fern, of length 1 along z: it rises from a dark root, arches over and hangs down at its tip. Thin
// leaflets on both sides, seen from above and from below.
Mesh& Frond()
{
    static Mesh mesh = [] {
        struct Rib
        {
            float Along, Height, HalfWidth, Light;
        };
        constexpr Rib ribs[] = {{0, 0, 0.03f, 0.3f},
                                {0.22f, 0.2f, 0.13f, 0.5f},
                                {0.48f, 0.32f, 0.16f, 0.74f},
                                {0.76f, 0.3f, 0.1f, 0.9f},
                                {1, 0.16f, 0.01f, 1}};
        MeshShape shape;
        for (const Rib& rib : ribs)
            for (const float side : {-1.0f, 0.0f, 1.0f})
            {
                // The sides droop from the rib.
                shape.Positions.emplace_back(side * rib.HalfWidth, rib.Height - std::abs(side) * rib.HalfWidth * 0.5f,
                                             rib.Along);
                shape.Normals.push_back(glm::normalize(Vector3(side * 0.35f, 1, 0)));
                shape.Colors.emplace_back(rib.Light, rib.Light, rib.Light);
            }
        for (std::uint32_t row = 0; row + 1 < std::size(ribs); ++row)
            for (std::uint32_t half = 0; half < 2; ++half)
            {
                const std::uint32_t a = row * 3 + half, b = a + 1, c = a + 3, d = a + 4;
                shape.Triangles.insert(shape.Triangles.end(), {a, c, b, b, c, d, b, c, a, d, c, b});
            }
        return Mesh("Vantreth Fern Frond", std::move(shape));
    }();
    return mesh;
}

// What a part is made of. Whatever takes the light alike has one surface, whose corners bring the colours: each surface
// costs a call in every picture.
struct Stuff
{
    GroundDetails::Tone Tone;
    const char* Material = "SmallDetail";
};
constexpr Stuff Grown(const Color& color) { return {{color, GroundDetails::Year::Grows}}; }
constexpr Stuff Blooming(const Color& color) { return {{color, GroundDetails::Year::Blooms}}; }
constexpr Stuff Lasting(const Color& color) { return {{color}}; }
constexpr Stuff Grass(const Color& color) { return {Grown(color).Tone, "GrassDetail"}; }
constexpr Stuff Rock(const Color& color) { return {Lasting(color).Tone, "RockDetail"}; }

// The parts of all surfaces to come.
class PartCollection
{
public:
    // Parts with the same number are only seen together.
    void Add(const Stuff& stuff, const Mesh& mesh, const Affine& placement, int thing)
    {
        Batch& batch = batches[stuff.Material];
        batch.Parts.push_back({&mesh, placement});
        batch.Tones.push_back(stuff.Tone);
        batch.Things.push_back(thing);
    }

    int NewThing() { return thingCount++; }

    void Create(SceneObject& parent, GroundDetails& details) const
    {
        std::vector<std::vector<GroundDetails::Part>> things(static_cast<std::size_t>(thingCount));
        for (const auto& [key, batch] : batches)
        {
            std::vector<int> firstCorners;
            Engine::Material& material = VantrethPalette::Material(key, Color::White());
            material.SetFloat("_VertexColorStrength", 1);
            MeshRenderer& renderer = SceneObject::Create(key + " World Batch", &parent).Add<MeshRenderer>();
            renderer.SetMesh(Mesh::Combine("Vantreth World " + key, batch.Parts, {}, &firstCorners));
            renderer.SetMaterial(&material);
            renderer.SetShadows(false, false);

            const int surface = details.AddSurface(*renderer.Mesh());
            firstCorners.push_back(renderer.Mesh()->VertexCount());
            for (std::size_t i = 0; i < batch.Things.size(); ++i)
                things[batch.Things[i]].push_back(
                    {surface, firstCorners[i], firstCorners[i + 1] - firstCorners[i], batch.Tones[i]});
        }
        for (std::vector<GroundDetails::Part>& parts : things)
            if (!parts.empty()) details.AddThing(std::move(parts));
    }

private:
    struct Batch
    {
        std::vector<MeshPart> Parts;
        // Of each part.
        std::vector<GroundDetails::Tone> Tones;
        std::vector<int> Things;
    };
    std::map<std::string, Batch> batches;
    int thingCount = 0;
};

// One place with a few parts that belong together.
struct Cluster
{
    PartCollection& Parts;
    Affine Placement;
    // Set where one part without the others would look odd.
    std::optional<int> Thing = std::nullopt;

    void Add(const Mesh& mesh, const Stuff& stuff, const Vector3& position, const Vector3& scale,
             const Vector3& degrees = Vector3(0)) const
    {
        Parts.Add(stuff, mesh, Placement * Affine::From(position, FromEuler(degrees), scale),
                  Thing ? *Thing : Parts.NewThing());
    }
};

// Draws happen in exactly the order of the lines; whatever belongs to one vector is drawn into names first.
class Decorator
{
public:
    Decorator(const WorldGrid& world, const WaterSurface& water, int seed, SceneObject& root)
        : world(world), water(water), seed(seed), root(root), random(seed ^ 0x4F1BBCDC)
    {}

    void DecorateAll()
    {
        const int size = world.Size();
        for (int z = 1; z < size - 1; ++z)
            for (int x = 1; x < size - 1; ++x)
                if (const WorldTile* tile = world.GetTile({x, z});
                    tile && WorldDecorationFactory::ShouldCreateDetailAt(x, z, size / 2, seed))
                    Decorate(*tile);
        SceneObject& batches = SceneObject::Create("Static Biome Detail Batches", &root);
        details.Create(batches, root.Add<GroundDetails>());
    }

private:
    void Decorate(const WorldTile& tile)
    {
        const double chance = random.NextDouble();
        const TerrainKind terrain = tile.Terrain();
        const bool isFree = !tile.Resource();
        if (terrain == TerrainKind::Grass || terrain == TerrainKind::Fertile)
        {
            const bool isFertile = terrain == TerrainKind::Fertile;
            if (chance < 0.28) return CreateGrassClump(tile, isFertile);
            if (chance < 0.37) return CreateMeadowPatch(tile, isFertile);
        }
        if (terrain == TerrainKind::Forest && chance < 0.22 && isFree)
        {
            if (chance < 0.035) return CreateFallenLog(tile);
            if (chance < 0.105) return CreateShrub(tile);
            if (chance < 0.165) return CreateFernPatch(tile);
            return CreateForestFloorScatter(tile);
        }
        if (terrain == TerrainKind::Rock && chance < 0.18 && isFree)
            return chance < 0.055 ? CreateRockOutcrop(tile) : CreateRockScatter(tile);
        if (tile.IsWater()) return DecorateWater(tile, chance);
        if (terrain == TerrainKind::Ruins && chance < 0.23 && isFree) return CreateRuinFragment(tile);
        if (chance > 0.965 && isFree && !tile.Locked() &&
            (terrain == TerrainKind::Grass || terrain == TerrainKind::Forest || terrain == TerrainKind::Fertile))
            CreateAnimalTracks(tile);
    }

    void DecorateWater(const WorldTile& tile, double chance)
    {
        const auto isInterior = [size = world.Size()](int place) { return place >= 2 && place < size - 2; };
        const Vector3 direction = isInterior(tile.Grid().X) && isInterior(tile.Grid().Z)
                                      ? WorldDecorationFactory::DryShoreDirection(world, tile)
                                      : Vector3(0);
        if (direction == Vector3(0))
        {
            if (chance < (tile.Terrain() == TerrainKind::ShallowWater ? 0.2 : 0.12)) CreateWaterGlint(tile, Vector3(0));
            return;
        }
        const float inset = Range(0.24f, 0.34f);
        const float lateral = Range(-0.2f, 0.2f);
        const Vector3 offset = WorldDecorationFactory::AquaticShoreOffset(direction, inset, lateral);
        switch (WorldDecorationFactory::ShorelineAccentKindForTile(tile.Grid().X, tile.Grid().Z, seed))
        {
        case WorldDecorationFactory::ShoreAccent::Reeds: return CreateReeds(tile, offset);
        case WorldDecorationFactory::ShoreAccent::Lilies: return CreateLilyPatch(tile, offset);
        case WorldDecorationFactory::ShoreAccent::Glint: return CreateWaterGlint(tile, offset);
        }
    }

    // ---- Draws

    float Range(float from, float to) { return random.Range(from, to); }

    Vector3 Range3(const Vector3& from, const Vector3& to)
    {
        const float x = Range(from.x, to.x);
        const float y = Range(from.y, to.y);
        const float z = Range(from.z, to.z);
        return {x, y, z};
    }

    // Somewhere near the middle of the tile.
    Cluster Near(const WorldTile& tile, float reach, float height)
    {
        const float x = Range(-reach, reach);
        const float z = Range(-reach, reach);
        return At(tile, {x, height, z});
    }

    Cluster At(const WorldTile& tile, const Vector3& offset)
    {
        Affine placement;
        placement.Position = tile.Object().Position() + offset;
        return {details, placement};
    }

    Cluster AsOneThing(Cluster cluster)
    {
        cluster.Thing = details.NewThing();
        return cluster;
    }

    static void Turn(Cluster& cluster, float yaw, float scale = 1)
    {
        cluster.Placement = Affine::From(cluster.Placement.Position, FromEuler(0, yaw, 0), Vector3(scale));
    }

    static Vector3 Around(float degrees, float radius, float height)
    {
        const float angle = glm::radians(degrees);
        return {radius * std::sin(angle), height, radius * std::cos(angle)};
    }

    // ---- Open ground

    void CreateGrassClump(const WorldTile& tile, bool isFertile)
    {
        const Cluster cluster = Near(tile, 0.32f, 0.06f);
        const Stuff grass = isFertile ? Grass(Hex("84A858")) : Grass(Hex("668C5B"));
        const int blades = random.Next(4, 8);
        for (int i = 0; i < blades; ++i)
        {
            const Vector3 position = Range3({-0.11f, 0.1f, -0.11f}, {0.11f, 0.18f, 0.11f});
            const float height = Range(0.18f, 0.31f);
            const Vector3 turn = Range3({-14, 0, -14}, {14, 360, 14});
            cluster.Add(Tuft(), grass, position, {0.025f, height, 0.019f}, turn);
        }
        if (random.NextDouble() >= 0.32) return;
        const Stuff flower = random.Next(0, 2) == 0 ? Grown(VantrethPalette::Gold) : Grown(Hex("88A7C4"));
        cluster.Add(LowVertexSphere(), flower, {0, 0.27f, 0}, Vector3(0.055f));
    }

    void CreateMeadowPatch(const WorldTile& tile, bool isFertile)
    {
        Cluster cluster = Near(tile, 0.2f, 0.04f);
        Turn(cluster, Range(0, 360), 1.18f);
        const Stuff stem = isFertile ? Blooming(Hex("75A85E")) : Blooming(Hex("608754"));
        const Stuff grass = Grass(Hex("668C5B"));
        const Stuff flowers[] = {Blooming(Hex("E6B94F")), Blooming(Hex("E9E3D2")), Blooming(Hex("7C9FC0"))};
        for (int i = 0; i < 7; ++i)
        {
            const float radius = Range(0.08f, 0.29f);
            const float height = Range(0.12f, 0.24f);
            const float angle = static_cast<float>(i) * 360 / 7;
            const Vector3 turn = Range3({-9, 0, -9}, {9, 360, 9});
            if (!isFertile && i % 2 == 1)
            {
                cluster.Add(Tuft(), grass, Around(angle, radius, height / 2), {0.025f, height, 0.019f}, turn);
                continue;
            }
            cluster.Add(Blade(), stem, Around(angle, radius, height / 2), {0.012f, height, 0.012f}, turn);
            cluster.Add(LowVertexSphere(), flowers[(isFertile ? i + 1 : i) % 3], Around(angle, radius, 1.02f * height),
                        {0.07f, 0.026f, 0.07f});
        }
    }

    // ---- Forest

    void CreateFallenLog(const WorldTile& tile)
    {
        Cluster cluster = AsOneThing(Near(tile, 0.16f, 0.1f));
        Turn(cluster, Range(0, 180));
        const Stuff bark = Lasting(Hex("654932"));
        const Stuff cut = Lasting(Hex("A47A50"));
        const Stuff moss = Lasting(Hex("57704A"));
        cluster.Add(Mesh::Cylinder(), bark, {0, 0, 0}, {0.095f, 0.39f, 0.095f}, {90, 0, 0});
        for (const float end : {-0.4f, 0.4f})
            cluster.Add(Mesh::Cylinder(), cut, {0, 0, end}, {0.088f, 0.012f, 0.088f}, {90, 0, 0});
        for (int i = 0; i < 3; ++i)
        {
            const float x = Range(-0.05f, 0.05f);
            const float z = Range(-0.27f, 0.27f);
            cluster.Add(LowVertexSphere(), moss, {x, 0.075f, z}, {0.09f, 0.025f, 0.12f});
        }
    }

    void CreateShrub(const WorldTile& tile)
    {
        const Cluster cluster = AsOneThing(Near(tile, 0.24f, 0.08f));
        const Stuff leaves = Grown(Hex("3A674A"));
        for (int i = -1; i <= 1; ++i)
        {
            const float y = Range(0.11f, 0.18f);
            const float z = Range(-0.08f, 0.08f);
            const Vector3 scale = Range3({0.18f, 0.13f, 0.16f}, {0.25f, 0.2f, 0.23f});
            cluster.Add(LowVertexSphere(), leaves, {0.14f * static_cast<float>(i), y, z}, scale);
        }
    }

    void CreateFernPatch(const WorldTile& tile)
    {
        const Cluster cluster = AsOneThing(Near(tile, 0.26f, 0.04f));
        const Stuff leaf = Blooming(Hex("477354"));
        const Stuff stem = Blooming(Hex("5F7048"));
        cluster.Add(Mesh::Cylinder(), stem, {0, 0.03f, 0}, {0.03f, 0.04f, 0.03f});
        for (int i = 0; i < 6; ++i)
        {
            const float angle = static_cast<float>(i) * 60 + Range(-12, 12);
            const float pitch = Range(-18, -7);
            cluster.Add(Frond(), leaf, {0, 0.05f, 0}, Vector3(0.36f), {pitch + 12, angle, 0});
        }
    }

    void CreateForestFloorScatter(const WorldTile& tile)
    {
        const Cluster cluster = At(tile, {0, 0.025f, 0});
        const Stuff litter = Lasting(Hex("6F6845"));
        const Stuff twig = Lasting(Hex("59422F"));
        for (int i = 0; i < 4; ++i)
        {
            const bool isTwig = i == 3;
            const float x = Range(-0.3f, 0.3f);
            const float z = Range(-0.3f, 0.3f);
            Vector3 scale(0.22f, 0.015f, 0.018f);
            if (!isTwig)
            {
                const float width = Range(0.055f, 0.1f);
                const float depth = Range(0.025f, 0.05f);
                scale = {width, 0.008f, depth};
            }
            const float yaw = Range(0, 180);
            cluster.Add(isTwig ? Mesh::Cube() : LowVertexSphere(), isTwig ? twig : litter, {x, 0, z}, scale,
                        {0, yaw, 0});
        }
    }

    // ---- Rock and ruins

    void CreateRockOutcrop(const WorldTile& tile)
    {
        const Cluster cluster = At(tile, {0, 0.045f, 0});
        const Stuff rock = Rock(Hex("777F7B"));
        const Stuff highlight = Rock(Hex("9BA09A"));
        for (int i = 0; i < 4; ++i)
        {
            const float y = Range(0.04f, 0.1f);
            const float z = Range(-0.12f, 0.12f);
            const Vector3 scale = Range3({0.13f, 0.07f, 0.12f}, {0.22f, 0.15f, 0.2f});
            const Vector3 turn = Range3({-15, 0, -15}, {15, 180, 15});
            cluster.Add(LowVertexSphere(), i == 2 ? highlight : rock, {(static_cast<float>(i) - 1.5f) * 0.14f, y, z},
                        scale, turn);
        }
    }

    void CreateRockScatter(const WorldTile& tile)
    {
        const Cluster cluster = At(tile, {0, 0.025f, 0});
        const Stuff pebbles = Rock(Hex("8B8D84"));
        for (int i = 0; i < 4; ++i)
        {
            const Vector3 position = Range3({-0.3f, 0.005f, -0.3f}, {0.3f, 0.018f, 0.3f});
            const Vector3 scale = Range3({0.045f, 0.018f, 0.04f}, {0.1f, 0.04f, 0.085f});
            const Vector3 turn = Range3({-12, 0, -12}, {12, 180, 12});
            cluster.Add(LowVertexSphere(), pebbles, position, scale, turn);
        }
    }

    void CreateRuinFragment(const WorldTile& tile)
    {
        const Cluster cluster = At(tile, {0, 0.05f, 0});
        const float x = Range(-0.18f, 0.18f);
        const float z = Range(-0.18f, 0.18f);
        const Vector3 scale = Range3({0.2f, 0.08f, 0.14f}, {0.42f, 0.14f, 0.3f});
        const Vector3 turn = Range3({-12, 0, -12}, {12, 180, 12});
        cluster.Add(Mesh::Cube(), Lasting(Hex("746A5E")), {x, 0.08f, z}, scale, turn);
    }

    void CreateAnimalTracks(const WorldTile& tile)
    {
        Cluster cluster = Near(tile, 0.22f, 0.035f);
        Turn(cluster, Range(0, 360));
        const Stuff print = Lasting(Blend(VantrethPalette::Soil, VantrethPalette::Ink, 0.34f));
        const bool isHoofed = random.NextDouble() > 0.42;
        for (int i = 0; i < 4; ++i)
        {
            const float x = i % 2 == 0 ? -0.05f : 0.05f, z = (static_cast<float>(i) - 1.5f) * 0.18f;
            if (isHoofed)
            {
                for (const float side : {-1.0f, 1.0f})
                    cluster.Add(LowVertexSphere(), print, {x + 0.018f * side, 0, z}, {0.025f, 0.008f, 0.055f},
                                {0, 12 * side, 0});
                continue;
            }
            cluster.Add(LowVertexSphere(), print, {x, 0, z}, {0.045f, 0.008f, 0.052f});
            for (const float toe : {-0.027f, 0.0f, 0.027f})
                cluster.Add(LowVertexSphere(), print, {x + toe, 0, z + 0.045f}, {0.014f, 0.006f, 0.018f});
        }
    }

    // ---- Shore and water

    static bool IsShore(const Vector3& offset) { return glm::dot(offset, offset) > 0.001f; }

    // On the surface of the water at that very place, which lies lower over deep ground.
    Vector3 OnWater(const Vector3& position) const
    {
        return {position.x, WaterHeight(position) + HeightAboveWater, position.z};
    }

    float WaterHeight(const Vector3& position) const
    {
        return water.HeightAt(position.x + HalfSize, position.z + HalfSize);
    }

    // Where these points around it all lie on water: at the wanted place, or as little nearer to the middle of the tile
    // as it takes. None if part of it would always lie on the bank.
    std::optional<Vector3> Afloat(const WorldTile& tile, const Vector3& place, const std::vector<Vector3>& rim) const
    {
        constexpr int steps = 10;
        const Vector3 middle = tile.Object().Position();
        for (int step = 0; step <= steps; ++step)
        {
            const Vector3 tried = Blend(place, middle, static_cast<float>(step) / steps);
            const auto floats = [&](const Vector3& offset) {
                return world.GetTerrainSurfaceHeight(tried + offset) < WaterHeight(tried + offset);
            };
            if (std::ranges::all_of(rim, floats)) return OnWater(tried);
        }
        return std::nullopt;
    }

    void CreateReeds(const WorldTile& tile, const Vector3& offset)
    {
        Cluster cluster = Near(tile, IsShore(offset) ? 0.055f : 0.31f, 0.02f);
        cluster.Placement.Position += offset;
        const Stuff reed = Grown(Hex("607847"));
        const Stuff seedHead = Lasting(Hex("79563A"));
        // The number is drawn anew before each stem.
        for (int i = 0; i < random.Next(3, 6); ++i)
        {
            const float height = Range(0.34f, 0.58f);
            const float x = Range(-0.13f, 0.13f);
            const float z = Range(-0.13f, 0.13f);
            cluster.Add(Tuft(), reed, {x, height / 2, z}, {0.022f, height, 0.022f});
            if (i % 2 == 0) cluster.Add(LowVertexSphere(), seedHead, {x, height + 0.035f, z}, {0.04f, 0.085f, 0.04f});
        }
    }

    void CreateLilyPatch(const WorldTile& tile, const Vector3& offset)
    {
        Cluster cluster = Near(tile, IsShore(offset) ? 0.06f : 0.22f, 0);
        struct Pad
        {
            Vector3 Position, Scale;
        };
        std::vector<Pad> pads;
        std::vector<Vector3> rim;
        for (int i = 0; i < 4; ++i)
        {
            const float angle = glm::radians(static_cast<float>(i) * 90);
            const float radiusX = Range(0.08f, 0.25f);
            const float radiusZ = Range(0.08f, 0.25f);
            const float width = Range(0.12f, 0.19f);
            const float depth = Range(0.1f, 0.17f);
            const Pad pad{{radiusX * std::sin(angle), 0, radiusZ * std::cos(angle)}, {width, 0.009f, depth}};
            for (int side = 0; side < 8; ++side)
                rim.push_back(pad.Position + pad.Scale * 0.5f * Around(static_cast<float>(side) * 45, 1, 0));
            pads.push_back(pad);
        }
        const std::optional<Vector3> place = Afloat(tile, cluster.Placement.Position + offset, rim);
        if (!place) return;

        cluster.Placement.Position = *place;
        const Stuff green = Blooming(Hex("4F795D"));
        for (const Pad& pad : pads) cluster.Add(LowVertexSphere(), green, pad.Position, pad.Scale);
        cluster.Add(LowVertexSphere(), Blooming(Hex("E8D8D0")), pads[1].Position + Vector3(0, 0.025f, 0),
                    {0.07f, 0.025f, 0.07f});
    }

    void CreateWaterGlint(const WorldTile& tile, const Vector3& offset)
    {
        const Vector3 wanted = Near(tile, IsShore(offset) ? 0.06f : 0.28f, 0).Placement.Position + offset;
        const float yaw = Range(-180, 180);
        const float longWidth = Range(0.2f, 0.36f);
        const float shortX = Range(-0.05f, 0.05f);
        const float shortWidth = Range(0.08f, 0.16f);
        const float phase = Range(0, 2 * std::numbers::pi_v<float>);

        // Seen at a slant it seems to reach a little farther.
        const float end = longWidth / 2 + 0.05f;
        const auto turn = FromEuler(0, yaw, 0);
        const std::optional<Vector3> place = Afloat(tile, wanted,
                                                    {turn * Vector3(-end, 0, -0.05f), turn * Vector3(end, 0, -0.05f),
                                                     turn * Vector3(-end, 0, 0.12f), turn * Vector3(end, 0, 0.12f)});
        if (!place) return;

        // A little lighter than the water there. Any brighter, or mirroring the sun, they would be white scratches.
        Engine::Material& material = VantrethPalette::Material("WaterGlint", Color::White());
        material.SetFloat("_SpecularStrength", 0);
        const Color around = water.ColorAt(place->x + HalfSize, place->z + HalfSize, SeasonKind::Spring);
        SceneObject& glint = SceneObject::Create("Water Glint", &root);
        glint.SetLocalPosition(*place);
        MeshRenderer& ripples = SceneObject::Create("Long Ripple Batch", &glint).Add<MeshRenderer>();
        std::unique_ptr<Mesh> shape = Mesh::Combine(
            "Water Glint Combined Detail",
            {{&LowVertexSphere(), Affine::From({0, 0, 0}, FromEuler(0, 0, 0), {longWidth, 0.007f, 0.022f})},
             {&LowVertexSphere(), Affine::From({shortX, 0, 0.07f}, FromEuler(0, 0, 0), {shortWidth, 0.005f, 0.014f})}});
        // Made any coarser, so thin a shape would fall apart into dots.
        shape->SetSimpler({});
        ripples.SetMesh(std::move(shape));
        ripples.SetMaterial(&material);
        ripples.SetColor(Blend(around.WithAlpha(1), Hex("A9CDCB"), 0.2f));
        ripples.SetShadows(false, false);
        glint.Add<WaterGlint>().Configure(yaw, phase);
    }

    const WorldGrid& world;
    const WaterSurface& water;
    int seed;
    SceneObject& root;
    SeededRandom random;
    PartCollection details;
};
}

SceneObject& WorldDecorationFactory::Create(const WorldGrid& world, const WaterSurface& water, int seed)
{
    SceneObject& root = SceneObject::Create("Ground Details", &world.Object());
    Decorator(world, water, seed, root).DecorateAll();
    return root;
}

bool WorldDecorationFactory::ShouldCreateDetailAt(int x, int z, int center, int worldSeed)
{
    const int dx = x - center, dz = z - center;
    return std::max(std::abs(dx), std::abs(dz)) <= FullDetailRadius ||
           SeededWorld::ResourceHashForTile(worldSeed ^ 0x2C7F4A1D, dx, dz) % 100 < OuterFrontierDetailPercent;
}

WorldDecorationFactory::ShoreAccent WorldDecorationFactory::ShorelineAccentKindForTile(int x, int z, int worldSeed)
{
    std::uint32_t hash = static_cast<std::uint32_t>(x) * 73856093u ^ static_cast<std::uint32_t>(z) * 19349663u ^
                         static_cast<std::uint32_t>(worldSeed) * 83492791u;
    hash ^= hash >> 13;
    hash *= 1274126177u;
    hash ^= hash >> 16;
    if ((hash & 1) == 0) return ShoreAccent::Reeds;
    return (hash & 3) == 1 ? ShoreAccent::Lilies : ShoreAccent::Glint;
}

Vector3 WorldDecorationFactory::DryShoreDirection(const WorldGrid& world, const WorldTile& waterTile)
{
    Vector3 sum(0);
    for (const GridPosition way : {GridPosition{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
    {
        const WorldTile* neighbour = world.GetTile({waterTile.Grid().X + way.X, waterTile.Grid().Z + way.Z});
        if (neighbour && !neighbour->IsWater()) sum += Vector3(way.X, 0, way.Z);
    }
    return Normalized(sum);
}

Vector3 WorldDecorationFactory::AquaticShoreOffset(const Vector3& direction, float shoreInset, float lateralOffset)
{
    const Vector3 toward = Normalized(Vector3(direction.x, 0, direction.z));
    const float inset = std::clamp(shoreInset, 0.0f, 0.34f);
    const float lateral = std::clamp(lateralOffset, -0.2f, 0.2f);
    const Vector3 offset(inset * toward.x - lateral * toward.z, 0, inset * toward.z + lateral * toward.x);
    const float length = glm::length(offset);
    return length > MaximumAquaticDetailOffset ? offset * (MaximumAquaticDetailOffset / length) : offset;
}
}
