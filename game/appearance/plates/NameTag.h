#pragma once

#include "engine/core/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string>

// The name above somebody who is no resident: a stranger, a raider or a child. As large as the names of residents from
// wherever one looks, and before all crowns and roofs. It hangs from its figure and goes with it.
namespace Vantreth
{
class NameTag final : public Component
{
public:
    struct Look
    {
        Engine::Color Color;
        float CharacterSize;
        // Where the lowest line begins, above the figure's feet.
        float Height;
    };

    static NameTag& Create(SceneObject& figure, const std::string& objectName, const std::string& text,
                           const Look& look);

    void OnAfterFrame() override;
    int AfterFrameOrder() const override { return 200; }

private:
    float lift = 0;
    float height = 0;
    float halfTextHeight = 0;
};
}
