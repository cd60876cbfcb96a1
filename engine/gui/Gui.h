#pragma once

#include "engine/draw/Texture.h"
#include "engine/gui/GuiStyle.h"
#include "engine/input/InputEvent.h"

#include <string>
#include <string_view>
#include <vector>

// An interface without elements: a component draws it anew in its OnGui callback, which runs once for every input event
// and once for drawing. The same calls do both:
//
//     void OnGui() override
//     {
//         Gui::SetDepth(-100);
//         Gui::Fill(panel, dark);
//         if (Gui::Button(place, "OPEN", style)) Open();
//         Gui::SetNextName("name");
//         name = Gui::TextField(field, name, 24, fieldStyle);
//     }
//
// Everything counts in pixels from the top left corner. It lies above the scene and all documents.
namespace Engine
{
enum class GuiEventKind
{
    Draw,
    Press,
    Move,
    Release,
    Wheel,
    Key,
    Other
};

struct GuiEvent
{
    GuiEventKind Kind = GuiEventKind::Draw;
    // The first finger or the left button.
    bool IsPrimary = false;
    Vector2 Position{0, 0};
    // That has just gone down. None while it is held, or while a word is still being composed.
    Engine::Key Key = Engine::Key::None;
};

enum class GuiFit
{
    Stretch,
    // Covers the whole rectangle in its own proportions; what is too much is cut off.
    Cover
};

class Gui
{
public:
    // What this run of the callback is about, also after a control has used it.
    static const GuiEvent& Event();
    // Nothing behind gets the event, nor does the world.
    static void UseEvent();
    // True once, when this key has gone down and nobody has used it yet.
    static bool TakeKey(Engine::Key key);

    // Smaller lies in front. Whatever is set here holds until the end of the callback.
    static void SetDepth(int depth);
    // Multiplies images, texts and captions.
    static void SetTint(const Color& color);
    static const Color& Tint();
    static void SetEnabled(bool value);
    static bool IsEnabled();

    static void Label(const Rect& place, std::string_view text, const GuiStyle& style);
    // True once, when it is released inside, or for Enter while it has the focus.
    static bool Button(const Rect& place, std::string_view text, const GuiStyle& style);
    // What the page is for: Enter presses it as well, unless another button has the focus.
    static bool MainButton(const Rect& place, std::string_view text, const GuiStyle& style);

    // Both give the text back as it is after this event. At most so many characters; 0 for any number.
    static std::string TextField(const Rect& place, const std::string& text, int maximumLength, const GuiStyle& style);
    static std::string PasswordField(const Rect& place, const std::string& text, char32_t mask, int maximumLength,
                                     const GuiStyle& style);

    // In the colour given, whatever the tint.
    static void Fill(const Rect& place, const Color& color);
    static void Image(const Rect& place, const Texture& texture, GuiFit fit, const Color& color);
    // With the tint.
    static void Image(const Rect& place, const Texture& texture, GuiFit fit = GuiFit::Stretch);

    // ---- The keyboard. Tab goes from control to control in the order of their calls, and first to a field. Escape
    // ends the typing and keeps the text.

    // For the next control; fields need a name to be told apart.
    static void SetNextName(std::string_view name);
    // Of the field that takes the keys; empty if there is none.
    static const std::string& FocusedName();
    static void SetFocus(std::string_view name);
    static void ClearFocus();

    static void SetCaret(const Color& color, float flashesPerSecond);
    static void SetSelectionColor(const Color& color);
};
}
