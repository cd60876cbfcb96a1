#include "tests/support/DrawingScene.h"

#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Noise.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/math/SeededRandom.h"

#include <cmath>
#include <map>
#include <memory>

namespace Engine
{
namespace
{
Color FromBytes(int rgb)
{
    return {static_cast<float>(rgb >> 16) / 255, static_cast<float>(rgb >> 8 & 255) / 255,
            static_cast<float>(rgb & 255) / 255};
}

// One material for each colour and kind; they live as long as the program.
Material& Paint(int rgb, float emission = 0)
{
    static auto& paints = *new std::map<std::pair<int, float>, std::unique_ptr<Material>>;
    std::unique_ptr<Material>& paint = paints[{rgb, emission}];
    if (paint) return *paint;
    paint = std::make_unique<Material>("Paint", Shader::LowPoly, FromBytes(rgb));
    paint->SetFloat("_RimStrength", 0.075f);
    paint->SetColor("_RimColor", FromBytes(0xD8E2D7));
    paint->SetFloat("_ShadowFloor", 0.2f);
    paint->SetFloat("_SurfaceDetail", 0.02f);
    paint->SetFloat("_SpecularStrength", 0.05f);
    paint->SetColor("_EmissionColor", FromBytes(rgb));
    paint->SetFloat("_EmissionStrength", emission);
    return *paint;
}

float Height(float x, float z)
{
    const float bay = SmoothStep((x - z * 0.4f - 3.2f) / 2.2f);
    return Noise(x * 0.23f + 9, z * 0.23f + 4) * 0.35f + Noise(x * 1.2f, z * 1.2f) * 0.05f - bay * 0.75f;
}

struct Builder
{
    SceneObject& Root;
    SeededRandom Random{7};

    float Between(float least, float greatest)
    {
        return least + (greatest - least) * static_cast<float>(Random.NextDouble());
    }

    MeshRenderer& Part(SceneObject& parent, const char* name, Mesh& mesh, const Vector3& place, const Vector3& size,
                       Material& material, const Vector3& turn = Vector3(0))
    {
        MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, material);
        part.Object().SetLocal(place, FromEuler(turn), size);
        return part;
    }

    SceneObject& Group(const char* name, float x, float z, float turn = 0)
    {
        SceneObject& group = SceneObject::Create(name, &Root);
        group.SetLocal({x, Height(x, z), z}, FromEuler(0, turn, 0), Vector3(1));
        return group;
    }

    void SoftShadow(SceneObject& parent, float width, float depth)
    {
        static Material& material =
            *new Material("Soft shadow", Shader::SoftShadow, Color(0.035f, 0.065f, 0.05f, 0.34f));
        Part(parent, "Soft shadow", Mesh::Quad(), {0, 0.03f, 0}, {width, depth, 1}, material, {90, 0, 0})
            .SetShadows(false, false);
    }

    void Land();
    void Water();
    void Tree(float x, float z, float size);
    void Stone(float x, float z, float size);
    void Hut(float x, float z);
    void Fire(float x, float z);
    SceneObject& Person(float x, float z, float turn, int shirt);
    void Label(SceneObject& parent, const char* text, float height);
    void Samples(float x, float z);
};

// ---- Land and water, with colours at their corners

constexpr int Steps = 160;
constexpr float Half = 20;

MeshShape Grid(float (*height)(float, float), Color (*color)(float, float))
{
    MeshShape shape;
    for (int row = 0; row <= Steps; ++row)
        for (int column = 0; column <= Steps; ++column)
        {
            const float x = -Half + column * 2 * Half / Steps, z = -Half + row * 2 * Half / Steps;
            shape.Positions.emplace_back(x, height(x, z), z);
            shape.Colors.push_back(color(x, z));
        }
    for (std::uint32_t row = 0; row < Steps; ++row)
        for (std::uint32_t column = 0; column < Steps; ++column)
        {
            const std::uint32_t a = row * (Steps + 1) + column, b = a + 1, c = a + Steps + 1, d = c + 1;
            if ((row + column) % 2) shape.Triangles.insert(shape.Triangles.end(), {a, c, b, b, c, d});
            else shape.Triangles.insert(shape.Triangles.end(), {a, c, d, a, d, b});
        }
    return shape;
}

void Builder::Land()
{
    static Material& material = *new Material("Land");
    material.SetFloat("_VertexColorStrength", 1);
    material.SetFloat("_GroundTintStrength", 0.13f);
    material.SetColor("_GroundCoolTint", FromBytes(0x556B4C));
    material.SetColor("_GroundWarmTint", FromBytes(0x846B4F));
    material.SetFloat("_TerrainSlopeTintStrength", 0.16f);
    material.SetColor("_TerrainSlopeTint", FromBytes(0x506647));
    material.SetFloat("_SurfaceDetail", 0.055f);
    material.SetFloat("_ShadowFloor", 0.19f);
    material.SetFloat("_Exposure", 0.92f);
    material.SetFloat("_Saturation", 1.18f);

    MeshRenderer& land = SceneObject::Create("Land", &Root).Add<MeshRenderer>();
    land.SetMesh(std::make_unique<Mesh>("Land", Grid(Height, [](float x, float z) {
                                            const float wood = Noise(x * 0.3f + 20, z * 0.3f);
                                            const float shore = Clamp01((0.02f - Height(x, z)) / 0.2f);
                                            const Color grass =
                                                Blend(FromBytes(0x668557), FromBytes(0x355C42), wood * 1.6f - 0.5f);
                                            return Blend(grass, FromBytes(0x8B7A58), shore * 1.3f);
                                        })));
    land.SetMaterial(&material);
    land.SetShadows(false, true);
}

void Builder::Water()
{
    static Material& material = *new Material("Water");
    const std::pair<const char*, float> strengths[] = {{"_VertexColorStrength", 1},
                                                       {"_WaterRippleStrength", 0.09f},
                                                       {"_WaterDetailRippleStrength", 0.052f},
                                                       {"_WaterGlintStrength", 0.045f},
                                                       {"_WaterDepthTintStrength", 0.2f},
                                                       {"_WaterFresnelStrength", 0.155f},
                                                       {"_WaterShoreStrength", 0.16f},
                                                       {"_Smoothness", 0.78f},
                                                       {"_RimStrength", 0.2f},
                                                       {"_SpecularStrength", 0.34f},
                                                       {"_SpecularPower", 24},
                                                       {"_Exposure", 0.96f},
                                                       {"_Saturation", 1.16f}};
    for (const auto& [name, value] : strengths) material.SetFloat(name, value);
    material.SetColor("_WaterDeepColor", FromBytes(0x163E52));
    material.SetColor("_WaterHighlightColor", FromBytes(0x83B8BA));

    MeshRenderer& water = SceneObject::Create("Water", &Root).Add<MeshRenderer>();
    water.SetMesh(std::make_unique<Mesh>(
        "Water", Grid([](float, float) { return -0.06f; },
                      [](float x, float z) {
                          const float depth = SmoothStep((-0.06f - Height(x, z)) / 0.4f);
                          return Blend(FromBytes(0x347A88), FromBytes(0x1D4557), depth).WithAlpha(depth);
                      })));
    water.SetMaterial(&material);
    water.SetShadows(false, false);
}

// ---- Plants and stones

void Builder::Tree(float x, float z, float size)
{
    SceneObject& tree = Group("Tree", x, z, Between(0, 360));
    tree.SetLocalScale(Vector3(size));
    SoftShadow(tree, 1.5f, 1.5f);
    Part(tree, "Trunk", Mesh::Cylinder(), {0, 0.4f, 0}, {0.16f, 0.45f, 0.16f}, Paint(0x6B4A35), {0, 0, 3});
    const bool isEvergreen = Random.NextDouble() < 0.5;
    // A tint of its own for each tree, without a material of its own.
    const float tint = Between(0.88f, 1.12f);
    const auto leaf = [&](const Vector3& place, const Vector3& leafSize, int rgb) {
        const Color color = FromBytes(rgb);
        Part(tree, "Leaves", Mesh::Sphere(), place, leafSize, Paint(rgb), {Between(-20, 20), Between(0, 90), 0})
            .SetColor({color.R * tint, color.G * tint, color.B * tint});
    };
    if (isEvergreen)
        for (int layer = 0; layer < 4; ++layer)
        {
            const float width = 0.95f - layer * 0.21f;
            leaf({0, 0.72f + layer * 0.29f, 0}, {width, 0.46f, width}, layer % 2 ? 0x3F6B47 : 0x365E42);
        }
    else
        for (int part = 0; part < 7; ++part)
        {
            const float angle = part * 2.4f, out = part == 0 ? 0 : 0.3f;
            leaf({std::cos(angle) * out, 1.15f + Between(-0.15f, 0.2f), std::sin(angle) * out},
                 Vector3(Between(0.5f, 0.72f)), part % 2 ? 0x5F8A4B : 0x4F7A45);
        }
}

void Builder::Stone(float x, float z, float size)
{
    SceneObject& stone = Group("Stone", x, z, Between(0, 360));
    stone.SetLocalScale(Vector3(size));
    SoftShadow(stone, 1.3f, 1.3f);
    Part(stone, "Body", Mesh::Sphere(), {0, 0.2f, 0}, {0.9f, 0.6f, 0.75f}, Paint(0x8B918D), {0, 0, 12});
    Part(stone, "Shoulder", Mesh::Cube(), {0.25f, 0.14f, 0.2f}, {0.42f, 0.36f, 0.4f}, Paint(0x747C79), {20, 30, 10});
    Part(stone, "Quartz", Mesh::Cube(), {-0.22f, 0.36f, -0.12f}, {0.1f, 0.2f, 0.1f}, Paint(0xC9D4D6), {25, 20, 30});
}

// ---- A hut with a warm window, an open awning and smoke

ParticleSystem& Smoke(SceneObject& parent, const Vector3& place)
{
    static Material& material = *new Material("Smoke", Shader::Smoke);
    ParticleSystem& smoke = SceneObject::Create("Smoke", &parent).Add<ParticleSystem>();
    smoke.Object().SetLocalPosition(place);
    smoke.SetMaterial(&material);
    smoke.SetSortingOrder(5);
    ParticleSettings& settings = smoke.Settings;
    settings.MaximumCount = 6;
    settings.EmissionRate = 1.35f;
    settings.ConeAngle = 3;
    settings.ConeRadius = 0.035f;
    settings.Lifetime = {2.45f, 3.2f};
    settings.Speed = {0.23f, 0.34f};
    settings.Size = {0.09f, 0.14f};
    settings.Rotation = {0, 6.28f};
    settings.Spin = {-0.18f, 0.18f};
    settings.Velocity = {RandomRange(0.055f, 0.12f), 0.1f, RandomRange(-0.02f, 0.045f)};
    settings.ColorOverLife.Keys = {{0, FromBytes(0x555B58)}, {0.46f, FromBytes(0x747C78)}, {1, FromBytes(0xA0A7A1)}};
    settings.AlphaOverLife.Keys = {{0, 0.6f}, {0.24f, 0.5f}, {0.68f, 0.2f}, {1, 0}};
    settings.SizeOverLife.Keys = {{0, 0.36f}, {0.18f, 0.72f}, {0.62f, 1.12f}, {1, 1.38f}};
    settings.NoiseStrength = 0.055f;
    settings.NoiseFrequency = 0.28f;
    settings.NoiseScrollSpeed = 0.075f;
    settings.IsStretched = true;
    settings.VelocityScale = 0.38f;
    settings.LengthScale = 1.85f;
    settings.LargestSize = 0.075f;
    return smoke;
}

void Builder::Hut(float x, float z)
{
    SceneObject& hut = Group("Hut", x, z, 200);
    hut.SetLocalScale(Vector3(1.7f));
    SoftShadow(hut, 1.5f, 1.5f);
    Part(hut, "Foundation", Mesh::Cube(), {0, 0.08f, 0}, {0.91f, 0.14f, 0.87f}, Paint(0x686760));
    Part(hut, "Walls", Mesh::Cube(), {0, 0.44f, 0}, {0.8f, 0.6f, 0.78f}, Paint(0xA77C55));
    for (float side : {-1.0f, 1.0f})
        Part(hut, "Roof", Mesh::Cube(), {0.23f * side, 0.87f, 0}, {0.57f, 0.11f, 0.96f}, Paint(0x70483C),
             {0, 0, -25 * side});
    Part(hut, "Ridge", Mesh::Cube(), {0, 1.02f, 0}, {0.13f, 0.1f, 1.01f}, Paint(0x4F342C));
    Part(hut, "Door", Mesh::Cube(), {-0.15f, 0.36f, -0.4f}, {0.25f, 0.5f, 0.035f}, Paint(0x4A3427));
    Part(hut, "Window", Mesh::Cube(), {0.2f, 0.46f, -0.4f}, {0.19f, 0.2f, 0.025f}, Paint(0xF3BE67, 0.5f));
    Part(hut, "Chimney", Mesh::Cube(), {0.22f, 1.02f, 0.22f}, {0.14f, 0.38f, 0.14f}, Paint(0x686760));
    Smoke(hut, {0.22f, 1.22f, 0.22f});

    // An open shell, seen from both sides.
    static Mesh& awning = [&]() -> Mesh& {
        MeshShape shape;
        for (int i = 0; i <= 8; ++i)
            for (float depth : {-0.5f, 0.5f})
            {
                const float angle = i / 8.0f * 3.14159f;
                shape.Positions.emplace_back(std::cos(angle) * 0.5f, std::sin(angle) * 0.35f, depth);
            }
        for (std::uint32_t i = 0; i < 16; i += 2)
            shape.Triangles.insert(shape.Triangles.end(), {i, i + 1, i + 3, i, i + 3, i + 2});
        Mesh& mesh = *new Mesh("Awning", std::move(shape));
        mesh.SetTwoSided(true);
        return mesh;
    }();
    Part(hut, "Awning", awning, {-0.85f, 0.32f, 0}, {0.6f, 1, 0.8f}, Paint(0xB69B72));
}

// ---- A fire with flames, embers, light and a glow on the ground

ParticleSystem& Flames(SceneObject& parent, bool isCore)
{
    static Material& material = *new Material("Fire", Shader::Fire);
    ParticleSystem& flames = SceneObject::Create("Flames", &parent).Add<ParticleSystem>();
    flames.Object().SetLocalPosition({0, isCore ? 0.19f : 0.17f, 0});
    flames.SetMaterial(&material);
    flames.SetSortingOrder(isCore ? 12 : 11);
    ParticleSettings& settings = flames.Settings;
    settings.MaximumCount = isCore ? 10 : 18;
    settings.EmissionRate = isCore ? 12.0f : 16.0f;
    settings.ConeAngle = isCore ? 4.0f : 9.0f;
    settings.ConeRadius = isCore ? 0.035f : 0.095f;
    settings.Lifetime = isCore ? RandomRange(0.34f, 0.56f) : RandomRange(0.48f, 0.82f);
    settings.Speed = isCore ? RandomRange(0.16f, 0.28f) : RandomRange(0.19f, 0.36f);
    settings.Size = isCore ? RandomRange(0.12f, 0.21f) : RandomRange(0.22f, 0.36f);
    settings.Rotation = {-0.22f, 0.22f};
    settings.SizeOverLife.Keys = {{0, 0.54f}, {0.16f, 1}, {0.68f, 0.72f}, {1, 0.03f}};
    settings.NoiseStrength = 0.04f;
    settings.NoiseFrequency = 0.82f;
    settings.NoiseScrollSpeed = 0.32f;
    settings.LargestSize = 0.18f;
    if (isCore)
    {
        settings.ColorOverLife.Keys = {
            {0, FromBytes(0xFFF7CC)}, {0.54f, FromBytes(0xFFD45C)}, {1, FromBytes(0xF47E27)}};
        settings.AlphaOverLife.Keys = {{0, 0.96f}, {0.34f, 0.98f}, {1, 0}};
    }
    else
    {
        settings.ColorOverLife.Keys = {{0, FromBytes(0xFFDD75)}, {0.4f, FromBytes(0xF99432)}, {1, FromBytes(0xD94A1E)}};
        settings.AlphaOverLife.Keys = {{0, 0.78f}, {0.16f, 0.96f}, {0.68f, 0.72f}, {1, 0}};
    }
    return flames;
}

void Builder::Fire(float x, float z)
{
    SceneObject& fire = Group("Fire", x, z);
    fire.SetLocalScale(Vector3(1.6f));
    for (int i = 0; i < 8; ++i)
    {
        const float angle = i * 0.785f;
        Part(fire, "Ring stone", Mesh::Sphere(), {std::cos(angle) * 0.34f, 0.08f, std::sin(angle) * 0.34f},
             {0.16f, 0.12f, 0.13f}, Paint(0x696861), {0, i * 45.0f, 0});
    }
    for (int i = 0; i < 3; ++i)
        Part(fire, "Log", Mesh::Cylinder(), {0, 0.07f + i * 0.018f, 0}, {0.06f, 0.27f, 0.06f}, Paint(0x684532),
             {90, i * 60.0f, 0});

    static Material& glow = *new Material("Glow", Shader::GroundGlow);
    MeshRenderer& ground = Part(fire, "Glow", Mesh::Quad(), {0, 0.085f, 0}, Vector3(1.5f), glow, {90, 0, 0});
    ground.SetSortingOrder(3);
    Flames(fire, false);
    Flames(fire, true);
    ParticleSystem& embers = Flames(fire, false);
    embers.SetSortingOrder(13);
    embers.Settings.Size = {0.014f, 0.03f};
    embers.Settings.Speed = {0.35f, 0.72f};
    embers.Settings.Lifetime = {0.55f, 1.15f};
    embers.Settings.ConeAngle = 18;
    embers.Settings.EmissionRate = 8;

    Light& light = SceneObject::Create("Firelight", &fire).Add<Light>();
    light.Object().SetLocalPosition({0, 0.42f, 0});
    light.Color = FromBytes(0xFFB45C);
    light.Range = 4.6f;
    light.Intensity = 1.9f;
}

// ---- People, and what tells about them

SceneObject& Builder::Person(float x, float z, float turn, int shirt)
{
    SceneObject& person = Group("Person", x, z, turn);
    SoftShadow(person, 0.5f, 0.5f);
    Part(person, "Body", Mesh::Capsule(), {0, 0.52f, 0}, {0.26f, 0.2f, 0.2f}, Paint(shirt));
    for (float side : {-1.0f, 1.0f})
    {
        Part(person, "Leg", Mesh::Capsule(), {side * 0.07f, 0.2f, 0}, {0.1f, 0.19f, 0.11f}, Paint(0x4A4F4B));
        Part(person, "Arm", Mesh::Capsule(), {side * 0.17f, 0.52f, 0.02f}, {0.08f, 0.16f, 0.08f}, Paint(shirt),
             {0, 0, side * 12});
        Part(person, "Eye", Mesh::Sphere(), {side * 0.045f, 0.85f, 0.105f}, Vector3(0.025f), Paint(0x1D1A18));
    }
    MeshRenderer& head = Part(person, "Head", Mesh::Sphere(), {0, 0.84f, 0}, {0.22f, 0.25f, 0.23f}, Paint(0xD9A27E));
    Part(person, "Hair", Mesh::Sphere(), {0, 0.89f, -0.025f}, {0.245f, 0.22f, 0.24f}, Paint(0x4B3022));
    // As the one whom the player has picked.
    MaterialOverrides picked;
    picked.SetFloat("_Exposure", 1.12f);
    picked.SetFloat("_RimStrength", 0.5f);
    picked.SetColor("_RimColor", FromBytes(0xF4D08A));
    head.SetOverrides(picked);
    return person;
}

void Builder::Label(SceneObject& parent, const char* text, float height)
{
    SceneObject& label = SceneObject::Create("Label", &parent);
    label.SetLocalPosition({0, height, 0});
    label.Add<BillboardLabel>();
    Part(label, "Plate", Mesh::Cube(), {0, 0, 0}, {1.2f, 0.27f, 0.035f}, Paint(0x16231F));
    WorldText& words = SceneObject::Create("Text", &label).Add<WorldText>();
    words.Object().SetLocalPosition({0, 0, -0.025f});
    words.Text = text;
    words.Color = FromBytes(0xF4E9D4);
    words.FontSize = 42;
    words.CharacterSize = 0.035f;
    words.LargestWidth = 1.1f;
}

// ---- The same ball in different finishes

void Builder::Samples(float x, float z)
{
    static auto& finishes = *new std::vector<std::unique_ptr<Material>>;
    const auto finish = [&](const char* property, float value) -> Material& {
        finishes.push_back(std::make_unique<Material>(property, Shader::LowPoly, FromBytes(0xB5754A)));
        finishes.back()->SetFloat(property, value);
        return *finishes.back();
    };
    Material* materials[] = {
        &finish("_Exposure", 1),          &finish("_Saturation", 0),          &finish("_RimStrength", 0.6f),
        &finish("_SurfaceDetail", 0.12f), &finish("_SpecularStrength", 0.6f), &finish("_ShadowFloor", 0.8f)};
    static Texture& checks = *new Texture(8, 8, TextureFormat::Rgba, TextureFilter::Point);
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < 64; ++i)
        for (int channel = 0; channel < 4; ++channel) pixels.push_back((i + i / 8) % 2 || channel == 3 ? 255 : 120);
    checks.Update(pixels.data());

    for (int i = 0; i < 8; ++i)
    {
        SceneObject& place = Group("Sample", x + i * 0.45f, z - i * 0.45f);
        SoftShadow(place, 0.6f, 0.6f);
        MeshRenderer& ball = Part(place, "Ball", i == 6 ? Mesh::Cube() : Mesh::Sphere(), {0, 0.22f, 0}, Vector3(0.42f),
                                  *materials[i % 6]);
        if (i == 6)
        {
            finishes.push_back(std::make_unique<Material>("Checks"));
            finishes.back()->SetTexture(&checks);
            ball.SetMaterial(finishes.back().get());
        }
        // What has no material shows it.
        if (i == 7) ball.SetMaterial(nullptr);
    }
}
}

SceneObject& DrawingScene::Build()
{
    SceneObject& root = SceneObject::Create("Drawing scene");
    Builder builder{root};
    builder.Land();
    builder.Water();

    for (int i = 0; i < 90; ++i)
    {
        const float x = builder.Between(-14, 8), z = builder.Between(-14, 14);
        if (Height(x, z) < 0.02f || std::hypot(x, z) < 4.2f) continue;
        if (i % 5 == 0) builder.Stone(x, z, builder.Between(0.4f, 0.9f));
        else builder.Tree(x, z, builder.Between(0.85f, 1.3f));
    }
    builder.Hut(-1.6f, 2.2f);
    builder.Fire(0.6f, 0);
    SceneObject& one = builder.Person(-0.5f, -1.0f, 60, 0xD88971);
    SceneObject& other = builder.Person(1.7f, 1.0f, 230, 0x5D83A6);
    builder.Label(other, "Rowan builds", 1.35f);
    builder.Samples(-3.4f, -0.4f);

    // Grass, merged into one surface.
    std::vector<MeshPart> blades;
    for (int i = 0; i < 700; ++i)
    {
        const float x = builder.Between(-12, 6), z = builder.Between(-12, 12);
        if (Height(x, z) < 0) continue;
        blades.push_back({&Mesh::Cube(), Affine::From({x, Height(x, z) + 0.05f, z},
                                                      FromEuler(builder.Between(-20, 20), builder.Between(0, 180), 0),
                                                      {0.015f, 0.14f, 0.03f})});
    }
    MeshRenderer& grass = SceneObject::Create("Grass", &root).Add<MeshRenderer>();
    grass.SetMesh(Mesh::Combine("Grass", blades));
    grass.SetMaterial(&Paint(0x7FA35A));

    LineRenderer& order = SceneObject::Create("Order", &root).Add<LineRenderer>();
    order.Start = {one.Position() + Vector3(0, 0.18f, 0), 0.055f, FromBytes(0xE9B44C)};
    order.Finish = {Vector3(0.4f, Height(0.4f, -2.9f) + 0.1f, -2.9f), 0.032f, FromBytes(0xE9B44C).WithAlpha(0.4f)};

    Light& sun = SceneObject::Create("Sun", &root).Add<Light>();
    sun.Kind = LightKind::Sun;
    sun.Color = FromBytes(0xFFF1DA);
    sun.Intensity = 0.91f;
    sun.CastsShadows = true;
    sun.Object().SetLocalRotation(FromEuler(52, -34, 0));
    Surroundings::AmbientLight = FromBytes(0x7F967C);
    Surroundings::HasFog = true;
    Surroundings::FogColor = FromBytes(0xAFC5B6);
    Surroundings::FogDensity = 0.004f;

    SceneObject& eye = SceneObject::Create("Camera", &root);
    eye.SetTag(Camera::MainTag);
    Camera& camera = eye.Add<Camera>();
    camera.Size = 4.6f;
    camera.ClearColor = FromBytes(0x82B5BD);
    eye.SetLocalRotation(FromEuler(52, 45, 0));
    eye.SetLocalPosition(Vector3(0, 0.3f, 0) - eye.Forward() * 32.0f);
    return root;
}
}
