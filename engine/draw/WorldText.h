#pragma once

#include "engine/draw/Renderer.h"
#include "engine/math/Color.h"

#include <string>

// Text that stands in the world, centred on its object in both directions, with centred lines. It reads from its local
// -z. Not lit; drawn a little in front of what it stands on.
namespace Engine
{
class WorldText final : public Renderer
{
public:
    std::string Text;
    Engine::Color Color = Engine::Color::White();
    // Around each letter, for words without a plate behind them. Invisible unless it is set.
    Engine::Color EdgeColor = Engine::Color(0, 0, 0, 0);
    // One em is font size * character size / 10 units.
    float FontSize = 13;
    float CharacterSize = 1;
    bool IsBold = false;
    // A wider text is drawn smaller until it fits; 0 sets no limit.
    float LargestWidth = 0;

    float EmSize() const { return FontSize * CharacterSize / 10; }
    // Width and height in units of the object, and the em at which it is really drawn.
    Vector2 Measure(float& em) const;

    Engine::Bounds Bounds() const override;
    void OnEnabled() override;
    void OnDisabled() override;
};
}
