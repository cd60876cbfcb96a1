/*
 * Moves and renews the particles of one effect in its object's space. Enabling starts it empty and
 * puts it on the active list, disabling takes it off. Each Advance ages and moves the living,
 * removes the expired and then lets Emit add what the rate has made due.
 */
#include "engine/draw/ParticleSystem.h"

#include "engine/draw/ActiveList.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <numbers>

namespace Engine
{
namespace
{
// A source of its own: what is merely looked at must not change the chances of the game.
float Chance()
{
    // Must not be 0, for shifts and exclusive ors would then give 0 for ever.
    static std::uint32_t state = 0x9e3779b9;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    // The upper 24 bits fit a float exactly; the greatest gives 1, so both ends of a range can
    // occur.
    return static_cast<float>(state >> 8) / 16777215.0f;
}

float Draw(const RandomRange& range) { return range.Least + (range.Greatest - range.Least) * Chance(); }

// A smooth wander without a library of noise: three slow waves for each axis.
Vector3 Wander(const Vector3& point, float scroll, float seed)
{
    // The shares 0.6 and 0.4 keep each wave within -1 and 1.
    const auto wave = [&](float a, float b, float phase) {
        return std::sin(a * 2.1f + scroll * 3 + phase) * 0.6f + std::sin(b * 3.7f - scroll * 2 + phase * 1.7f) * 0.4f;
    };
    return {wave(point.y, point.z, seed), wave(point.z, point.x, seed + 2) * 0.5f, wave(point.x, point.y, seed + 4)};
}
}

void ParticleSystem::OnEnabled()
{
    particles.clear();
    due = 0;
    ActiveList<ParticleSystem>::Add(*this);
}

void ParticleSystem::OnDisabled() { ActiveList<ParticleSystem>::Remove(*this); }

Bounds ParticleSystem::Bounds() const
{
    const float reach =
        Settings.ConeRadius + Settings.Lifetime.Greatest * Settings.Speed.Greatest + Settings.Size.Greatest;
    return Engine::Bounds::Around(Vector3(0, reach / 2, 0), Vector3(reach)).In(Object().World());
}

void ParticleSystem::Emit()
{
    const float turn = Chance() * 2 * std::numbers::pi_v<float>;
    // The root spreads births evenly over the disc: half the radius encloses a quarter of the
    // area, and a chance of 0.25 gives 0.5.
    const float outward = std::sqrt(Chance());
    const float lean = outward * Settings.ConeAngle * std::numbers::pi_v<float> / 180;
    const Vector3 side(std::cos(turn), 0, std::sin(turn));
    const Vector3 direction = side * std::sin(lean) + Vector3(0, std::cos(lean), 0);

    Particle particle;
    particle.Position = side * (outward * Settings.ConeRadius);
    particle.Velocity = direction * Draw(Settings.Speed);
    for (int axis = 0; axis < 3; ++axis) particle.Velocity[axis] += Draw(Settings.Velocity[axis]);
    particle.Age = 0;
    particle.Lifetime = std::max(Draw(Settings.Lifetime), 0.01f);
    particle.Size = Draw(Settings.Size);
    particle.Rotation = Draw(Settings.Rotation);
    particle.Spin = Draw(Settings.Spin);
    particle.Seed = Chance() * 10;
    particles.push_back(particle);
}

void ParticleSystem::Advance(float seconds)
{
    for (Particle& particle : particles)
    {
        particle.Age += seconds;
        particle.Rotation += particle.Spin * seconds;
        // A copy, so the wander shifts the place without piling up in the stored velocity.
        Vector3 velocity = particle.Velocity;
        if (Settings.NoiseStrength != 0)
            velocity += Wander(particle.Position * Settings.NoiseFrequency, particle.Age * Settings.NoiseScrollSpeed,
                               particle.Seed) *
                        Settings.NoiseStrength;
        particle.Position += velocity * seconds;
    }
    // Before the births, so that freed places can be filled in the same step.
    std::erase_if(particles, [](const Particle& particle) { return particle.Age >= particle.Lifetime; });

    due += Settings.EmissionRate * seconds;
    // Fractions carry over: rate 10 for 0.25 seconds makes 2.5, thus two births and 0.5 left. When
    // full, due still runs down, so no burst follows later.
    for (; due >= 1; due -= 1)
        if (static_cast<int>(particles.size()) < Settings.MaximumCount) Emit();
}
}
