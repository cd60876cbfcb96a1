#pragma once

#include "engine/core/Component.h"
#include "engine/gui/Gui.h"

#include <memory>

// A page of the immediate GUI with every control it has: texts, images, buttons in their states, plain and masked
// fields.
namespace Engine
{
class GuiScene : public Component
{
public:
    GuiScene();
    void OnGui() override;

    int Depth = 0;
    float Opacity = 1;
    int Clicks = 0;
    int Presses = 0;
    std::string Name = "Zoë";
    std::string Password = "secret";

    static constexpr Rect OpenButton{390, 430, 500, 48};
    static constexpr Rect BusyButton{390, 488, 246, 43};
    static constexpr Rect NameField{390, 250, 500, 42};
    static constexpr Rect PasswordField{390, 330, 500, 42};

private:
    void Field(const Rect& place, const char* label, const char* name, std::string& text, bool isMasked);

    std::unique_ptr<Texture> picture;
};
}
