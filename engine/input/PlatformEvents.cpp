#include "engine/input/PlatformEvents.h"

#include "engine/core/Application.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

#include <SDL.h>

#include <algorithm>

namespace Engine
{
namespace
{
constexpr int PausedWaitMilliseconds = 50;

// A phone may freeze the program as soon as this returns, so saving happens inside.
int AnswerAtOnce(void*, SDL_Event* event)
{
    switch (event->type)
    {
    case SDL_APP_WILLENTERBACKGROUND: Application::SetPaused(true); break;
    case SDL_APP_DIDENTERFOREGROUND: Application::SetPaused(false); break;
    case SDL_APP_LOWMEMORY: Application::WarnLowMemory(); break;
    case SDL_APP_TERMINATING: Application::RequestQuit(); break;
    default: break;
    }
    return 0;
}

void Prepare()
{
    // Fingers are fingers and the mouse is a mouse: neither is told a second time as the other.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Not once for all: closing the last window makes the platform forget it.
    SDL_DelEventWatch(AnswerAtOnce, nullptr);
    SDL_AddEventWatch(AnswerAtOnce, nullptr);
}

// Small numbers for the fingers that are down; the platform's own are arbitrary.
int FingerNumber(SDL_FingerID id, bool isDown)
{
    static std::vector<SDL_FingerID> fingers;
    constexpr SDL_FingerID Free = -1;
    auto place = std::find(fingers.begin(), fingers.end(), id);
    if (place == fingers.end()) place = std::find(fingers.begin(), fingers.end(), Free);
    if (place == fingers.end()) place = fingers.insert(place, Free);
    *place = isDown ? id : Free;
    return static_cast<int>(place - fingers.begin());
}

// The platform counts from the top and in units of the window, which may hold several pixels.
Vector2 FromWindow(Uint32 windowId, float x, float y)
{
    int width = 0, height = 0;
    if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &width, &height);
    const float screenWidth = static_cast<float>(Screen::Width());
    const float screenHeight = static_cast<float>(Screen::Height());
    return {x * screenWidth / static_cast<float>(std::max(width, 1)),
            screenHeight - y * screenHeight / static_cast<float>(std::max(height, 1))};
}

void FeedFinger(const SDL_TouchFingerEvent& finger, InputKind kind)
{
    InputEvent event;
    event.Kind = kind;
    event.Finger = FingerNumber(finger.fingerId, kind != InputKind::Release);
    event.Position =
        Vector2(finger.x * static_cast<float>(Screen::Width()), (1 - finger.y) * static_cast<float>(Screen::Height()));
    Input::Feed(event);
}

void FeedButton(const SDL_MouseButtonEvent& button, InputKind kind)
{
    InputEvent event;
    event.Kind = kind;
    event.Position = FromWindow(button.windowID, static_cast<float>(button.x), static_cast<float>(button.y));
    switch (button.button)
    {
    case SDL_BUTTON_LEFT: event.Button = MouseButton::Left; break;
    case SDL_BUTTON_RIGHT: event.Button = MouseButton::Right; break;
    case SDL_BUTTON_MIDDLE: event.Button = MouseButton::Middle; break;
    default: return;
    }
    Input::Feed(event);
}

// Where no key writes a letter, as on Greek or Russian keyboards, the one in its place stands for it.
SDL_Keycode CodeOf(const SDL_Keysym& key)
{
    if (key.scancode < SDL_SCANCODE_A || key.scancode > SDL_SCANCODE_Z) return key.sym;
    const SDL_Keycode letter = SDLK_a + (key.scancode - SDL_SCANCODE_A);
    return SDL_GetScancodeFromKey(letter) == SDL_SCANCODE_UNKNOWN ? letter : key.sym;
}

Key KeyOf(const SDL_Keysym& key)
{
    const SDL_Keycode code = CodeOf(key);
    switch (code)
    {
    case SDLK_KP_ENTER: return Key::KeypadEnter;
    case SDLK_LEFT: return Key::Left;
    case SDLK_RIGHT: return Key::Right;
    case SDLK_UP: return Key::Up;
    case SDLK_DOWN: return Key::Down;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    // The back button of a phone.
    case SDLK_AC_BACK: return Key::Escape;
    // All others have the same code on both sides.
    default: return code > 0 && code <= static_cast<int>(Key::Delete) ? static_cast<Key>(code) : Key::None;
    }
}

void FeedKey(const SDL_KeyboardEvent& key, InputKind kind)
{
    InputEvent event;
    event.Kind = kind;
    event.Key = KeyOf(key.keysym);
    event.IsRepeat = key.repeat != 0;
    event.Shift = key.keysym.mod & KMOD_SHIFT;
    event.Control = key.keysym.mod & KMOD_CTRL;
    if (event.Key != Key::None) Input::Feed(event);
}

// Keyboards without Latin letters write the letter of a shortcut as well. AltGr may count as Ctrl and Alt, and writes
// what it should.
bool IsShortcut(const SDL_Keysym& key)
{
    const bool isCharacter = (key.sym & SDLK_SCANCODE_MASK) == 0;
    return isCharacter && (key.mod & KMOD_CTRL) && !(key.mod & (KMOD_ALT | KMOD_MODE));
}

void FeedText(const char* text, InputKind kind)
{
    InputEvent event;
    event.Kind = kind;
    event.Text = text;
    Input::Feed(event);
}

void HandleWindow(const SDL_WindowEvent& window)
{
    switch (window.event)
    {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
        int width = 0, height = 0;
        SDL_GetWindowSizeInPixels(SDL_GetWindowFromID(window.windowID), &width, &height);
        if (width > 0 && height > 0) Screen::SetSize(width, height);
        break;
    }
    case SDL_WINDOWEVENT_MINIMIZED: Application::SetPaused(true); break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED: Application::SetPaused(false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: Application::SetFocused(true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST:
        Input::ReleaseAll();
        Application::SetFocused(false);
        break;
    default: break;
    }
}

void Deliver(const SDL_Event& event)
{
    // The letter of a shortcut comes right after its key. What an input method writes later is meant.
    static bool isShortcutDown = false;
    if (event.type == SDL_KEYDOWN || event.type == SDL_KEYUP)
        isShortcutDown = event.type == SDL_KEYDOWN && IsShortcut(event.key.keysym);
    switch (event.type)
    {
    case SDL_FINGERDOWN: return FeedFinger(event.tfinger, InputKind::Press);
    case SDL_FINGERMOTION: return FeedFinger(event.tfinger, InputKind::Move);
    case SDL_FINGERUP: return FeedFinger(event.tfinger, InputKind::Release);
    case SDL_MOUSEBUTTONDOWN: return FeedButton(event.button, InputKind::Press);
    case SDL_MOUSEBUTTONUP: return FeedButton(event.button, InputKind::Release);
    case SDL_MOUSEMOTION: {
        InputEvent move;
        move.Position =
            FromWindow(event.motion.windowID, static_cast<float>(event.motion.x), static_cast<float>(event.motion.y));
        return Input::Feed(move);
    }
    case SDL_MOUSEWHEEL: {
        InputEvent wheel;
        wheel.Kind = InputKind::Wheel;
        wheel.Position = FromWindow(event.wheel.windowID, static_cast<float>(event.wheel.mouseX),
                                    static_cast<float>(event.wheel.mouseY));
        wheel.Wheel = event.wheel.preciseY;
        return Input::Feed(wheel);
    }
    case SDL_KEYDOWN: return FeedKey(event.key, InputKind::KeyDown);
    case SDL_KEYUP: return FeedKey(event.key, InputKind::KeyUp);
    case SDL_TEXTINPUT:
        if (!isShortcutDown) FeedText(event.text.text, InputKind::Text);
        return;
    case SDL_TEXTEDITING: return FeedText(event.edit.text, InputKind::Composition);
    case SDL_WINDOWEVENT: return HandleWindow(event.window);
    case SDL_QUIT: return Application::RequestQuit();
    default: return;
    }
}
}

void PumpPlatformEvents()
{
    Prepare();
    SDL_Event event;
    if (Application::IsPaused() && !Application::IsQuitRequested() &&
        SDL_WaitEventTimeout(&event, PausedWaitMilliseconds))
        Deliver(event);
    while (SDL_PollEvent(&event)) Deliver(event);
}
}
