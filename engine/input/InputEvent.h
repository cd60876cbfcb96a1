#pragma once

#include "engine/math/Vector.h"

#include <string>
#include <string_view>

// What a person does with finger, mouse or keyboard, as the platform reports it or a test makes it up. Positions are
// framebuffer pixels with the origin at the bottom left.
namespace Engine
{
enum class InputKind
{
    Press,
    Move,
    Release,
    // The platform took the pointer away: no click, no tap.
    Cancel,
    Wheel,
    KeyDown,
    KeyUp,
    // Finished text, UTF-8.
    Text,
    // Text that is still being composed; it replaces the last composition.
    Composition
};

enum class MouseButton
{
    Left,
    Right,
    Middle,
    Count
};

// Letters are their lower-case codes; Return and the keypad's Enter have the codes that text fields hand on.
enum class Key
{
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Escape = 27,
    A = 'a',
    C = 'c',
    E = 'e',
    Q = 'q',
    V = 'v',
    X = 'x',
    Y = 'y',
    Z = 'z',
    Delete = 127,
    KeypadEnter = 271,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Count
};

constexpr bool IsEnter(Key key) { return key == Key::Return || key == Key::KeypadEnter; }

// Ignores case: "escape", "Return", "q". None for an unknown name.
Key KeyByName(std::string_view name);

struct InputEvent
{
    // The mouse in the place of a finger's number.
    static constexpr int Mouse = -1;

    InputKind Kind = InputKind::Move;
    int Finger = Mouse;
    MouseButton Button = MouseButton::Left;
    Vector2 Position{0, 0};
    // In notches; up is positive.
    float Wheel = 0;
    Engine::Key Key = Engine::Key::None;
    // Held down long enough to be sent again.
    bool IsRepeat = false;
    bool Shift = false;
    bool Control = false;
    std::string Text;

    // ---- Filled in for the frame
    // The left button, or a finger that came while no other one pressed anything: the pointer of the interfaces.
    bool IsPrimary = false;
    // Set through Input::Use.
    bool IsUsed = false;
};
}
