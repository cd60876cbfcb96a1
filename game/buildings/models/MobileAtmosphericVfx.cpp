#include "game/buildings/models/MobileAtmosphericVfx.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/ParticleSystem.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"

#include <numbers>

namespace Vantreth
{
namespace
{
constexpr float FullTurn = 2 * std::numbers::pi_v<float>;

// Never destroyed: effects use them until the very end. Without its own shader an effect looks like plain smoke.
Engine::Material& CreateMaterial(const char* name, const char* shaderName)
{
    const Shader* shader = Shaders::Find(shaderName);
    return *new Engine::Material(name, shader ? *shader : Shader::Smoke);
}

Engine::Material& FireMaterial()
{
    static Engine::Material& material = CreateMaterial("Vantreth Mobile Fire", "Vantreth/Fire Particle");
    return material;
}

Engine::Material& SmokeMaterial()
{
    static Engine::Material& material = CreateMaterial("Vantreth Mobile Smoke", "Vantreth/Smoke Particle");
    return material;
}

Engine::Material& GlowMaterial()
{
    static Engine::Material& material = CreateMaterial("Vantreth Mobile Ground Glow", "Vantreth/Ground Glow");
    return material;
}

ParticleSystem& CreateEffect(SceneObject& parent, std::string_view name, const Vector3& position,
                             const ParticleSettings& settings, Engine::Material& material, int sortingOrder)
{
    SceneObject& object = SceneObject::Create(name, &parent);
    object.SetLocalPosition(position);
    ParticleSystem& effect = object.Add<ParticleSystem>();
    effect.Settings = settings;
    effect.SetMaterial(&material);
    effect.SetSortingOrder(sortingOrder);
    return effect;
}

// What all flames have in common.
ParticleSettings Flames()
{
    ParticleSettings flames;
    flames.Rotation = {-0.22f, 0.22f};
    flames.SizeOverLife.Keys = {{0, 0.54f}, {0.16f, 1}, {0.68f, 0.72f}, {1, 0.03f}};
    flames.NoiseScrollSpeed = 0.32f;
    flames.LargestSize = 0.18f;
    return flames;
}
}

ParticleSystem& MobileAtmosphericVfx::CreateFlameLayer(SceneObject& parent, std::string_view name, bool isCore)
{
    ParticleSettings flames = Flames();
    if (isCore)
    {
        flames.MaximumCount = 10;
        flames.EmissionRate = 12;
        flames.ConeAngle = 4;
        flames.ConeRadius = 0.035f;
        flames.Lifetime = {0.34f, 0.56f};
        flames.Speed = {0.16f, 0.28f};
        flames.Size = {0.12f, 0.21f};
        flames.ColorOverLife.Keys = {{0, Hex("FFF7CC")}, {0.54f, Hex("FFD45C")}, {1, Hex("F47E27")}};
        flames.AlphaOverLife.Keys = {{0, 0.96f}, {0.34f, 0.98f}, {1, 0}};
        flames.NoiseStrength = 0.018f;
        flames.NoiseFrequency = 1.15f;
        return CreateEffect(parent, name, {0, 0.19f, -0.015f}, flames, FireMaterial(), 12);
    }
    flames.MaximumCount = 18;
    flames.EmissionRate = 16;
    flames.ConeAngle = 9;
    flames.ConeRadius = 0.095f;
    flames.Lifetime = {0.48f, 0.82f};
    flames.Speed = {0.19f, 0.36f};
    flames.Size = {0.22f, 0.36f};
    flames.ColorOverLife.Keys = {{0, Hex("FFDD75")}, {0.4f, Hex("F99432")}, {1, Hex("D94A1E")}};
    flames.AlphaOverLife.Keys = {{0, 0.78f}, {0.16f, 0.96f}, {0.68f, 0.72f}, {1, 0}};
    flames.NoiseStrength = 0.04f;
    flames.NoiseFrequency = 0.82f;
    return CreateEffect(parent, name, {0, 0.17f, 0}, flames, FireMaterial(), 11);
}

ParticleSystem& MobileAtmosphericVfx::CreateEmbers(SceneObject& parent)
{
    ParticleSettings embers;
    embers.MaximumCount = 14;
    embers.EmissionRate = 5;
    embers.ConeAngle = 18;
    embers.ConeRadius = 0.1f;
    embers.Lifetime = {0.55f, 1.15f};
    embers.Speed = {0.35f, 0.72f};
    embers.Size = {0.012f, 0.027f};
    embers.Rotation = {0, FullTurn};
    embers.StartColor = Hex("FFD06A");
    embers.ColorOverLife.Keys = {{0, Hex("FFF0A6")}, {1, Hex("F39A3B")}};
    embers.AlphaOverLife.Keys = {{0, 0.92f}, {0.52f, 0.66f}, {1, 0}};
    embers.NoiseStrength = 0.09f;
    embers.NoiseFrequency = 0.55f;
    embers.NoiseScrollSpeed = 0.14f;
    embers.LargestSize = 0.18f;
    return CreateEffect(parent, "Natural Rising Embers", {0, 0.22f, 0}, embers, FireMaterial(), 13);
}

ParticleSystem& MobileAtmosphericVfx::CreateSmokePlume(SceneObject& parent, std::string_view name,
                                                       const Vector3& localPosition, bool chimney)
{
    ParticleSettings smoke;
    smoke.Rotation = {0, FullTurn};
    smoke.Spin = {-0.18f, 0.18f};
    smoke.NoiseScrollSpeed = 0.075f;
    smoke.IsStretched = true;
    if (chimney)
    {
        smoke.MaximumCount = 6;
        smoke.EmissionRate = 1.35f;
        smoke.ConeAngle = 3;
        smoke.ConeRadius = 0.035f;
        smoke.Lifetime = {2.45f, 3.2f};
        smoke.Speed = {0.23f, 0.34f};
        smoke.Size = {0.14f, 0.2f};
        smoke.ColorOverLife.Keys = {{0, Hex("6A706D")}, {0.3f, Hex("A0A7A1")}, {1, Hex("D2D8D3")}};
        smoke.AlphaOverLife.Keys = {{0, 0}, {0.08f, 0.26f}, {0.24f, 0.22f}, {0.68f, 0.1f}, {1, 0}};
        smoke.SizeOverLife.Keys = {{0, 0.36f}, {0.18f, 0.72f}, {0.62f, 1.12f}, {1, 1.38f}};
        smoke.Velocity = {RandomRange(0.055f, 0.12f), 0.1f, RandomRange(-0.02f, 0.045f)};
        smoke.NoiseStrength = 0.055f;
        smoke.NoiseFrequency = 0.28f;
        smoke.VelocityScale = 0.38f;
        smoke.LengthScale = 1.85f;
        smoke.LargestSize = 0.075f;
        // A puff reaches down as far as up, and none begins in the chimney.
        constexpr Vector3 above(0, 0.07f, 0);
        return CreateEffect(parent, name, localPosition + above, smoke, SmokeMaterial(), 5);
    }
    smoke.MaximumCount = 5;
    smoke.EmissionRate = 0.85f;
    smoke.ConeAngle = 7;
    smoke.ConeRadius = 0.055f;
    smoke.Lifetime = {1.35f, 2.1f};
    smoke.Speed = {0.13f, 0.21f};
    smoke.Size = {0.09f, 0.15f};
    smoke.ColorOverLife.Keys = {{0, Hex("4E534F")}, {1, Hex("8B928C")}};
    smoke.AlphaOverLife.Keys = {{0, 0.22f}, {0.52f, 0.16f}, {1, 0}};
    smoke.SizeOverLife.Keys = {{0, 0.36f}, {0.18f, 0.72f}, {0.62f, 1.12f}, {1, 1.72f}};
    smoke.Velocity = {RandomRange(0.025f, 0.07f), 0.035f, RandomRange(-0.015f, 0.025f)};
    smoke.NoiseStrength = 0.045f;
    smoke.NoiseFrequency = 0.42f;
    smoke.VelocityScale = 0.16f;
    smoke.LengthScale = 1.05f;
    smoke.LargestSize = 0.05f;
    return CreateEffect(parent, name, localPosition, smoke, SmokeMaterial(), 9);
}

SceneObject& MobileAtmosphericVfx::CreateGroundGlow(SceneObject& parent)
{
    MeshRenderer& glow = MeshRenderer::Create("Soft Firelight On Ground", &parent, Mesh::Quad(), GlowMaterial());
    glow.SetShadows(false, false);
    glow.SetSortingOrder(3);
    glow.Object().SetLocal({0, 0.085f, 0}, FromEuler(90, 0, 0), Vector3(0.92f));
    return glow.Object();
}
}
