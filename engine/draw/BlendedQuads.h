#pragma once

#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/QuadList.h"
#include "engine/draw/SceneInstances.h"

#include <vector>

// Flat see-through things of the scene: particles, glows on the ground and lines. They are gathered anew for each
// picture, since nearly all of them change, and drawn together from far to near.
//
// For the folder engine/draw only.
namespace Engine
{
// As the shader reads it.
enum class BlendedLook : std::uint32_t
{
    Flame,
    Puff,
    Glow,
    Line
};

struct BlendedQuad
{
    Vector3 Center;
    Vector3 Sideways;
    Vector3 Upward;
    PackedColor StartColor;
    PackedColor EndColor;
    Vector4 Shape;
    BlendedLook Look;
};

class BlendedQuads
{
public:
    // Lets the particles in sight go on by so many seconds.
    void Gather(const View& view, const std::vector<InstanceRun>& runs, const std::vector<std::uint32_t>& visible,
                float seconds);
    const std::vector<BlendedQuad>& Sorted();

private:
    struct Key
    {
        int Order;
        float Depth;
        int Index;
    };

    BlendedQuad& Add(const Renderer& renderer, float depth);
    void AddParticles(const View& view, float seconds);
    void AddLines(const View& view);

    std::vector<BlendedQuad> quads;
    std::vector<BlendedQuad> sorted;
    std::vector<Key> keys;
};
}
