#pragma once

#include "engine/draw/Renderer.h"
#include "engine/math/Color.h"

// A straight line between two points of the world, turned to the camera, with round ends. Not lit; casts no shadow.
namespace Engine
{
class LineRenderer final : public Renderer
{
public:
    struct End
    {
        Vector3 Position{0, 0, 0};
        float Width = 0.1f;
        Engine::Color Color = Engine::Color::White();
    };
    End Start;
    End Finish;

    Engine::Bounds Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;
};
}
