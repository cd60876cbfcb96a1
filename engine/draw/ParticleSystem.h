#pragma once

#include "engine/draw/Material.h"
#include "engine/draw/Renderer.h"
#include "engine/math/Numbers.h"

#include <array>
#include <vector>

// A small effect of a few quads that are born in a cone, drift, change and fade: flames, embers, smoke. It runs for
// ever and on real time, in the space of its object.
namespace Engine
{
// Drawn anew for each particle, both ends included.
struct RandomRange
{
    float Least = 0;
    float Greatest = 0;

    RandomRange() = default;
    RandomRange(float constant) : Least(constant), Greatest(constant) {}
    RandomRange(float least, float greatest) : Least(least), Greatest(greatest) {}
};

// Values at moments of a life, 0..1, linear between them.
template <class T>
struct LifeCurve
{
    struct Key
    {
        float Moment;
        T Value;
    };
    std::vector<Key> Keys;

    T At(float moment, const T& withoutKeys) const
    {
        if (Keys.empty()) return withoutKeys;
        if (moment <= Keys.front().Moment) return Keys.front().Value;
        for (std::size_t i = 1; i < Keys.size(); ++i)
            if (moment < Keys[i].Moment)
                return Blend(Keys[i - 1].Value, Keys[i].Value,
                             (moment - Keys[i - 1].Moment) / (Keys[i].Moment - Keys[i - 1].Moment));
        return Keys.back().Value;
    }
};

struct ParticleSettings
{
    int MaximumCount = 20;
    float EmissionRate = 10;

    // Along local +y, from anywhere on a disc, leaning outward up to the angle at its edge.
    float ConeAngle = 0;
    float ConeRadius = 0;

    RandomRange Lifetime = 1;
    RandomRange Speed = 1;
    RandomRange Size = 1;
    // Radians.
    RandomRange Rotation;
    Color StartColor = Color::White();

    LifeCurve<Color> ColorOverLife;
    LifeCurve<float> AlphaOverLife;
    // Times the start size.
    LifeCurve<float> SizeOverLife;
    std::array<RandomRange, 3> Velocity;
    // Radians a second.
    RandomRange Spin;

    float NoiseStrength = 0;
    float NoiseFrequency = 1;
    float NoiseScrollSpeed = 0;

    // Along its movement: length = size * length scale + speed * velocity scale.
    bool IsStretched = false;
    float LengthScale = 1;
    float VelocityScale = 0;

    // As a share of the view's height.
    float LargestSize = 0.5f;
};

class ParticleSystem final : public Renderer
{
public:
    ParticleSettings Settings;

    Engine::Material* Material() const { return material; }
    void SetMaterial(Engine::Material* value) { material = value; }

    struct Particle
    {
        Vector3 Position;
        Vector3 Velocity;
        float Age;
        float Lifetime;
        float Size;
        float Rotation;
        float Spin;
        float Seed;
    };
    const std::vector<Particle>& Particles() const { return particles; }

    Engine::Bounds Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;

    // For the folder engine/draw only: nothing moves that nobody sees.
    void Advance(float seconds);

private:
    void Emit();

    Handle<Engine::Material> material;
    std::vector<Particle> particles;
    float due = 0;
};
}
