#include "engine/input/Input.h"

#include "engine/core/Application.h"
#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"

#include <SDL.h>

#include <algorithm>

namespace Engine
{
namespace
{
// Stands for every pointer and key in the queue's order; becomes one event for each when its frame comes.
constexpr int Everything = -2;
constexpr int NoFinger = -1;

std::string ownClipboard;
}

std::vector<InputEvent> Input::waiting;
std::vector<InputEvent> Input::events;
std::vector<Touch> Input::touches;
Input::Switch Input::buttons[static_cast<int>(MouseButton::Count)];
Input::Switch Input::keys[static_cast<int>(Key::Count)];
Vector2 Input::mouse{0, 0};
bool Input::mouseMoved = false;
float Input::wheel = 0;
int Input::primaryFinger = NoFinger;
const void* Input::textField = nullptr;

void Input::Feed(InputEvent event)
{
    // Nothing is there to be fixed for the frame until the first event comes.
    static const bool registered = [] {
        Application::AddStep(FrameStep::PlatformInput, BeginFrame);
        return true;
    }();
    (void)registered;
    waiting.push_back(std::move(event));
}

void Input::ReleaseAll()
{
    InputEvent event;
    event.Kind = InputKind::Cancel;
    event.Finger = Everything;
    Feed(event);
}

void Input::Reset()
{
    waiting.clear();
    events.clear();
    touches.clear();
    std::fill(std::begin(buttons), std::end(buttons), Switch());
    std::fill(std::begin(keys), std::end(keys), Switch());
    mouse = Vector2(0, 0);
    wheel = 0;
    primaryFinger = NoFinger;
    textField = nullptr;
    TapGuard::Reset();
}

Touch* Input::Find(int finger)
{
    const auto found = std::find_if(touches.begin(), touches.end(), [=](const Touch& t) { return t.Finger == finger; });
    return found == touches.end() ? nullptr : &*found;
}

// ---- The frame

void Input::BeginFrame()
{
    std::erase_if(touches, [](const Touch& touch) { return touch.Phase >= TouchPhase::Ended; });
    for (Touch& touch : touches) touch.Phase = TouchPhase::Stationary;
    for (Switch& button : buttons) button.Pressed = button.Released = false;
    for (Switch& key : keys) key.Pressed = key.Released = false;
    wheel = 0;
    mouseMoved = false;
    events.clear();

    std::size_t taken = 0;
    while (taken < waiting.size() && !MustWait(waiting[taken])) Apply(waiting[taken++]);
    waiting.erase(waiting.begin(), waiting.begin() + static_cast<std::ptrdiff_t>(taken));
    for (const InputEvent& event : events) TapGuard::Follow(event);
}

bool Input::MustWait(const InputEvent& event)
{
    const auto changed = [](const Switch& button) { return button.Changed(); };
    if (event.Finger == Everything) return !events.empty();

    switch (event.Kind)
    {
    case InputKind::KeyDown:
    case InputKind::KeyUp: return State(event.Key).Changed() && !event.IsRepeat;
    case InputKind::Press:
    case InputKind::Move:
    case InputKind::Release:
    case InputKind::Cancel: break;
    default: return false;
    }

    if (event.Finger != InputEvent::Mouse)
    {
        const auto isNew = [](const Touch& other) { return other.Phase == TouchPhase::Began; };
        if (event.Kind == InputKind::Press && std::ranges::any_of(touches, isNew)) return true;
        const Touch* touch = Find(event.Finger);
        if (!touch || touch->Phase == TouchPhase::Stationary) return false;
        return touch->Phase != TouchPhase::Moved || event.Kind != InputKind::Move;
    }
    if (event.Kind == InputKind::Move) return std::any_of(std::begin(buttons), std::end(buttons), changed);
    if (changed(State(event.Button))) return true;
    // The end of a drag that took less than a frame must not look like a tap at its last point.
    return event.Kind == InputKind::Release && mouseMoved;
}

void Input::Apply(InputEvent& event)
{
    if (event.Finger == Everything)
    {
        InputEvent cancel;
        cancel.Kind = InputKind::Cancel;
        for (const Touch& touch : std::vector<Touch>(touches))
        {
            cancel.Finger = touch.Finger;
            cancel.Position = touch.Position;
            ApplyTouch(cancel);
        }
        cancel.Finger = InputEvent::Mouse;
        cancel.Position = mouse;
        // Also when no button reads as held: an interface may have taken it, and would go on dragging.
        ApplyMouse(cancel);
        for (Switch& key : keys) key = {false, false, key.Held};
        return;
    }

    switch (event.Kind)
    {
    case InputKind::Wheel: wheel += event.Wheel; break;
    case InputKind::KeyDown:
        // A key that an interface has used means nothing to the world, however long it is held.
        if (!State(event.Key).Held && !event.IsRepeat) State(event.Key) = {true, true, false};
        break;
    case InputKind::KeyUp:
        if (State(event.Key).Held) State(event.Key) = {false, false, true};
        break;
    case InputKind::Text:
    case InputKind::Composition: break;
    default: return event.Finger == InputEvent::Mouse ? ApplyMouse(event) : ApplyTouch(event);
    }
    events.push_back(event);
}

void Input::ApplyTouch(InputEvent& event)
{
    Touch* touch = Find(event.Finger);
    if (event.Kind == InputKind::Press)
    {
        if (touch) return;
        const auto isAtWork = [](const Touch& other) { return other.Phase < TouchPhase::Ended && other.IsAtWork; };
        if (std::ranges::none_of(touches, isAtWork)) primaryFinger = event.Finger;
        touches.push_back({event.Finger, event.Position, TouchPhase::Began, false});
    }
    else
    {
        if (!touch) return;
        touch->Position = event.Position;
        touch->Phase = event.Kind == InputKind::Move      ? TouchPhase::Moved
                       : event.Kind == InputKind::Release ? TouchPhase::Ended
                                                          : TouchPhase::Cancelled;
    }
    event.IsPrimary = event.Finger == primaryFinger;
    events.push_back(event);
    if (event.Kind == InputKind::Release || event.Kind == InputKind::Cancel)
        if (event.IsPrimary) primaryFinger = NoFinger;
}

void Input::ApplyMouse(InputEvent& event)
{
    mouse = event.Position;
    Switch& button = State(event.Button);
    switch (event.Kind)
    {
    case InputKind::Press: button = {true, true, false}; break;
    case InputKind::Release: button = {false, false, button.Held}; break;
    case InputKind::Cancel: std::fill(std::begin(buttons), std::end(buttons), Switch()); break;
    default: mouseMoved = true; break;
    }
    event.IsPrimary = event.Kind == InputKind::Move || event.Button == MouseButton::Left;
    events.push_back(event);
}

void Input::Use(InputEvent& event)
{
    if (event.IsUsed) return;
    event.IsUsed = true;
    switch (event.Kind)
    {
    case InputKind::Wheel: wheel -= event.Wheel; break;
    case InputKind::KeyDown: State(event.Key) = {}; break;
    case InputKind::Press:
        if (event.Finger == InputEvent::Mouse) State(event.Button) = {};
        else if (Touch* touch = Find(event.Finger)) touch->BeganOverUi = true;
        break;
    default: break;
    }
}

void Input::KeepOthersAway(const InputEvent& event)
{
    if (Touch* const touch = Find(event.Finger)) touch->IsAtWork = true;
}

// ---- Typing

void Input::FocusText(const void* field, const Rect& place)
{
    textField = field;
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    const SDL_Rect rectangle{static_cast<int>(place.X), Screen::Height() - static_cast<int>(place.Bottom()),
                             static_cast<int>(place.Width), static_cast<int>(place.Height)};
    SDL_SetTextInputRect(&rectangle);
    SDL_StartTextInput();
}

void Input::BlurText(const void* field)
{
    if (textField == field) textField = nullptr;
}

void Input::ForgetComposition()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
    // Else the next field would go on with it.
    SDL_StopTextInput();
    SDL_StartTextInput();
}

void Input::HideSoftKeyboard()
{
    if (SDL_WasInit(SDL_INIT_VIDEO) && SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
}

std::string Input::Clipboard()
{
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return ownClipboard;
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Input::SetClipboard(const std::string& text)
{
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_SetClipboardText(text.c_str());
    else ownClipboard = text;
}
}
