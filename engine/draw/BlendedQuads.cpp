/*
 * Builds the list of blended quads from three sources: surface runs marked Blended, particle
 * systems and line renderers. Gather empties the lists, then fills quads and keys side by side,
 * and each source turns its own data into a center and two half axes. Sorted then orders the small
 * keys and copies the quads out in that order, so Gather has to run first.
 */
#include "engine/draw/BlendedQuads.h"

#include "engine/draw/ActiveList.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/ParticleSystem.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace Engine
{
namespace
{
// Lines never come through here; AddLines sets their look itself.
BlendedLook LookOf(const Material* material)
{
    if (!material) return BlendedLook::Puff;
    switch (material->Shader())
    {
    case Shader::Fire: return BlendedLook::Flame;
    case Shader::GroundGlow: return BlendedLook::Glow;
    default: return BlendedLook::Puff;
    }
}
}

// The key takes its index before quads grows, so it points at the entry made on the next line. The
// returned reference lasts only until the next Add, which may move the vector's storage.
BlendedQuad& BlendedQuads::Add(const Renderer& renderer, float depth)
{
    keys.push_back({renderer.SortingOrder(), depth, static_cast<int>(quads.size())});
    return quads.emplace_back();
}

void BlendedQuads::Gather(const View& view, const std::vector<InstanceRun>& runs,
                          const std::vector<std::uint32_t>& visible, float seconds)
{
    quads.clear();
    keys.clear();
    const SceneInstances& scene = SceneInstances::Current();
    for (const InstanceRun& run : runs)
    {
        if (run.Program != SurfaceProgram::Blended) continue;
        // First and Count mark a stretch of visible, whose entries in turn are the instance
        // numbers that Owner takes.
        for (int i = run.First; i < run.First + run.Count; ++i)
        {
            const MeshRenderer& renderer = scene.Owner(visible[i]);
            const Affine& world = renderer.Object().World();
            const Material* material = renderer.Material();
            BlendedQuad& quad = Add(renderer, view.Depth(world.Position));
            // An override on the renderer wins over the material's color; with neither, the quad
            // turns magenta.
            const Color color = renderer.Overrides().Has("_Color") ? renderer.Overrides().GetColor("_Color")
                                : material                         ? material->MainColor()
                                                                   : Color(1, 0, 1);
            quad = {world.Position, world.X * 0.5f, world.Y * 0.5f, color, color, Vector4(0), LookOf(material)};
        }
    }
    AddParticles(view, seconds);
    AddLines(view);
}

void BlendedQuads::AddParticles(const View& view, float seconds)
{
    for (ParticleSystem* system : ActiveList<ParticleSystem>::All())
    {
        if (!system->IsDrawn() || !view.Meets(system->Bounds())) continue;
        // Only systems that passed the test above advance here, so one out of sight keeps its
        // particles as they were.
        system->Advance(seconds);

        const ParticleSettings& settings = system->Settings;
        const Affine& world = system->Object().World();
        // The cube root of the volume the axes span gives one scale for all directions: scales of
        // 1, 2 and 4 give 2. The absolute value keeps mirrored objects positive.
        const float scale = std::cbrt(std::abs(glm::dot(world.X, glm::cross(world.Y, world.Z))));
        // LargestSize is a share of the visible height: 0.5 with a HalfHeight of 5 allows 5 units.
        const float largest = settings.LargestSize * view.HalfHeight * 2;
        const Material* material = system->Material();
        const Color tint = settings.StartColor * (material ? material->MainColor() : Color(1, 0, 1));

        for (const ParticleSystem::Particle& particle : system->Particles())
        {
            const float moment = particle.Age / particle.Lifetime;
            Color color = settings.ColorOverLife.At(moment, Color::White()) * tint;
            // Replaces the alpha from the line above, so the alpha of ColorOverLife has no effect.
            color.A = settings.AlphaOverLife.At(moment, 1) * tint.A;
            const float size = std::min(particle.Size * settings.SizeOverLife.At(moment, 1) * scale, largest);

            const Vector3 center = world.Point(particle.Position);
            // Both axes turn together in the picture plane and stay at right angles: after a
            // quarter turn sideways is Up and upward is minus Right.
            Vector3 sideways = view.Right * std::cos(particle.Rotation) + view.Up * std::sin(particle.Rotation);
            Vector3 upward = view.Up * std::cos(particle.Rotation) - view.Right * std::sin(particle.Rotation);
            float length = size;
            if (settings.IsStretched)
            {
                const Vector3 velocity = world.Direction(particle.Velocity);
                const Vector2 seen(glm::dot(velocity, view.Right), glm::dot(velocity, view.Up));
                const float speed = glm::length(seen);
                // Seen motion of (3, 4) has speed 5, so upward becomes 0.6 Right + 0.8 Up and
                // sideways 0.8 Right - 0.6 Up. Slower particles keep the rotated axes, which
                // avoids dividing by almost nothing.
                if (speed > 1e-4f)
                {
                    upward = (view.Right * seen.x + view.Up * seen.y) / speed;
                    sideways = (view.Right * seen.y - view.Up * seen.x) / speed;
                }
                length = std::min(size * settings.LengthScale + speed * settings.VelocityScale, largest);
            }
            Add(*system, view.Depth(center)) = {center,
                                                sideways * (size / 2),
                                                upward * (length / 2),
                                                color,
                                                color,
                                                Vector4(particle.Seed, moment, 0, 0),
                                                LookOf(material)};
        }
    }
}

void BlendedQuads::AddLines(const View& view)
{
    for (LineRenderer* line : ActiveList<LineRenderer>::All())
    {
        if (!line->IsDrawn() || !view.Meets(line->Bounds())) continue;
        const Vector3 center = (line->Start.Position + line->Finish.Position) * 0.5f;
        const Vector3 way = line->Finish.Position - line->Start.Position;
        const float half = glm::length(way) / 2;
        // A line without length has no direction of its own and takes the view's Right.
        const Vector3 along = half > 1e-5f ? way / (half * 2) : view.Right;
        Vector3 across = glm::cross(view.Forward, along);
        const float width = glm::length(across);
        // The cross product shrinks to nothing when the line points along the view; Up then serves
        // as the width.
        across = width > 1e-4f ? across / width : view.Up;
        const float cap = std::max(line->Start.Width, line->Finish.Width) / 2;
        Add(*line, view.Depth(center)) = {center,
                                          along * (half + cap),
                                          across * cap,
                                          line->Start.Color,
                                          line->Finish.Color,
                                          Vector4(half, line->Start.Width, line->Finish.Width, cap),
                                          BlendedLook::Line};
    }
}

const std::vector<BlendedQuad>& BlendedQuads::Sorted()
{
    std::sort(keys.begin(), keys.end(), [](const Key& a, const Key& b) {
        // Depth is negated to put the far ones first: 20 comes before 5, as -20 < -5. The index
        // settles ties, since std::sort alone may swap equal keys from one picture to the next.
        return std::tuple(a.Order, -a.Depth, a.Index) < std::tuple(b.Order, -b.Depth, b.Index);
    });
    sorted.clear();
    for (const Key& key : keys) sorted.push_back(quads[key.Index]);
    return sorted;
}
}
