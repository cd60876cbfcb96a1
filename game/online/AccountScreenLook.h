#pragma once

#include "engine/gui/Gui.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <vector>

// The styles and controls of the account gateway, at the scale of the screen.
namespace Vantreth
{
// Swings between 0 and the height on real time, so that it also moves while the game is paused.
float Wave(double speed, float height);

struct ButtonColors
{
    Color Fill;
    Color Accent;
};

class AccountScreenLook
{
public:
    AccountScreenLook();

    // Once in every run, before anything is drawn.
    void Begin(float newScale);
    float Scale() const { return scale; }

    // What the page is for, which Enter presses as well.
    bool MainButton(const Rect& place, std::string_view caption, bool isEnabled = true) const;
    // A fill, a bar in the accent colour along its foot, and the caption. Dull while it is disabled.
    bool Button(const Rect& place, std::string_view caption, const GuiStyle& style, const ButtonColors& colors,
                bool isEnabled = true) const;
    // A label row and the field below it, together in this place.
    void Field(const Rect& place, const char* label, const char* name, std::string& text, int maximumLength,
               bool isPassword = false);
    // Of the run under way, each as far as a finger can touch it.
    bool IsInField(const Vector2& point) const;

    std::shared_ptr<Texture> Backdrop;
    GuiStyle Title, Heading, Body, Label, ActiveLabel, Typing, Small, Status, Input, Primary, Secondary, Tab;

private:
    static void FillButton(const Rect& place, const ButtonColors& colors, bool isEnabled);

    std::vector<Rect> fields;
    float scale = 1;
};
}
