#pragma once

#include "engine/input/InputEvent.h"

#include <vector>

// Touches, mouse and keys, fixed for the whole frame. Whatever feeds events (the window, a test, a script) feeds them
// here, so that all of them are played the same way.
//
// Within one frame a pointer does only one thing: it goes down, moves or comes up. What arrived together with it waits
// for the next frame. Else a quick tap would close an overlay, and its own end would then hit the world behind. Nor do
// two fingers go down in one frame: what the first one presses decides what the second one may.
//
// The interfaces get the events first and use what is theirs. The world reads the states further below, without it.
namespace Engine
{
enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Cancelled
};

struct Touch
{
    int Finger = 0;
    Vector2 Position{0, 0};
    TouchPhase Phase = TouchPhase::Began;
    // An interface used its press. The world leaves such a finger alone, also as one of two.
    bool BeganOverUi = false;
    // It presses a control or draws a list. Until it is lifted no other finger is the pointer of the interfaces.
    bool IsAtWork = false;
};

class Input
{
public:
    // A finger that has stayed for so long when the next one comes is a thumb that holds the phone, not one of a pair.
    static constexpr double ThumbRestSeconds = 0.3;

    static void Feed(InputEvent event);
    // The window lost the player's attention: cancels every pointer and lets go of all keys.
    static void ReleaseAll();
    // Forgets everything, as at the start of the program.
    static void Reset();

    // ---- For the interfaces, in the frame's step for their events
    static std::vector<InputEvent>& Events() { return events; }
    // Neither the next interface nor the world gets it. A wheel turn over an interface counts as used even if nothing
    // scrolls.
    static void Use(InputEvent& event);
    // For the finger of this event. One that only rests somewhere leaves the buttons to the next.
    static void KeepOthersAway(const InputEvent& event);

    // ---- For the world
    // In order of arrival. Real touches do not move the mouse, and the mouse makes no touches.
    static const std::vector<Touch>& Touches() { return touches; }
    static Vector2 MousePosition() { return mouse; }
    static float Wheel() { return wheel; }
    static bool IsPressed(MouseButton button) { return State(button).Pressed; }
    static bool IsHeld(MouseButton button) { return State(button).Held; }
    static bool IsReleased(MouseButton button) { return State(button).Released; }
    // All keys read as up while a text field has the focus.
    static bool IsPressed(Key key) { return !IsTyping() && State(key).Pressed; }
    static bool IsHeld(Key key) { return !IsTyping() && State(key).Held; }
    static bool IsReleased(Key key) { return !IsTyping() && State(key).Released; }

    // ---- Typing
    // A text field takes the focus; a soft keyboard opens where there is one. The rectangle (pixels, from the bottom
    // left) keeps the windows of input methods beside it.
    static void FocusText(const void* field, const Rect& place = {});
    // Does nothing when another field has taken the focus meanwhile.
    static void BlurText(const void* field);
    static bool IsTyping() { return textField != nullptr; }
    // The word that an input method is composing goes nowhere any more: its field has taken it as it is.
    static void ForgetComposition();
    static void HideSoftKeyboard();

    static std::string Clipboard();
    static void SetClipboard(const std::string& text);

private:
    // A button or key. All three at once never happen: a press and its release fall into two frames.
    struct Switch
    {
        bool Pressed = false;
        bool Held = false;
        bool Released = false;
        bool Changed() const { return Pressed || Released; }
    };

    static void BeginFrame();
    static bool MustWait(const InputEvent& event);
    static void Apply(InputEvent& event);
    static void ApplyTouch(InputEvent& event);
    static void ApplyMouse(InputEvent& event);
    static Touch* Find(int finger);
    static Switch& State(MouseButton button) { return buttons[static_cast<int>(button)]; }
    static Switch& State(Key key) { return keys[static_cast<int>(key)]; }

    static std::vector<InputEvent> waiting;
    static std::vector<InputEvent> events;
    static std::vector<Touch> touches;
    static Switch buttons[static_cast<int>(MouseButton::Count)];
    static Switch keys[static_cast<int>(Key::Count)];
    static Vector2 mouse;
    static bool mouseMoved;
    static float wheel;
    static int primaryFinger;
    static const void* textField;
};
}
