/*
 * Pushes SDL events into SDL's own queue and checks what comes out at the other end.
 * PumpPlatformEvents translates them for Input, Application and the components, and the frame that
 * follows makes them readable. An offscreen window of 800 by 400 gives the coordinates their
 * scale, and a replaced SDL function lets a test choose the keyboard layout.
 */
#include "engine/input/PlatformEvents.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

#include <gtest/gtest.h>

#include <SDL.h>

#include <cstring>
#include <string>
#include <string_view>

using namespace Engine;

namespace
{
// What the keys in the places of A to Z write on the keyboard of a test.
std::u32string_view keyboard = U"abcdefghijklmnopqrstuvwxyz";
}

// Stands in for the library's own, which has only the keyboard of this machine.
SDL_Scancode SDL_GetScancodeFromKey(SDL_Keycode key)
{
    // The index in the string is the distance from the A key, since SDL numbers the places of A to
    // Z consecutively. With the French letters, 'q' is at index 0 and so gives the place of A.
    const std::size_t place = keyboard.find(static_cast<char32_t>(key));
    return place == keyboard.npos ? SDL_SCANCODE_UNKNOWN : static_cast<SDL_Scancode>(SDL_SCANCODE_A + place);
}

namespace
{
// Collects one word per call in a single string, so that a comparison checks the order as well as
// the calls.
class Listener : public Component
{
public:
    void OnPaused(bool paused) override { Heard += paused ? "paused " : "resumed "; }
    void OnFocused(bool focused) override { Heard += focused ? "focused " : "blurred "; }
    void OnLowMemory() override { Heard += "low "; }
    std::string Heard;
};

// The events are those that a real platform would send to the program's window.
class PlatformEventsTest : public testing::Test
{
protected:
    // An ASSERT cannot be used here, because it returns from the function, which a constructor
    // does not allow with a value.
    PlatformEventsTest() { EXPECT_TRUE(Display::Open(DisplayMode::Offscreen, 800, 400)); }
    ~PlatformEventsTest() override
    {
        Input::Reset();
        Application::End();
        Display::Close();
    }

    static SDL_Event Event(Uint32 type)
    {
        SDL_Event event{};
        event.type = type;
        return event;
    }
    static void Finger(Uint32 type, SDL_FingerID id, float x, float y)
    {
        SDL_Event event = Event(type);
        event.tfinger.fingerId = id;
        event.tfinger.x = x;
        event.tfinger.y = y;
        SDL_PushEvent(&event);
    }
    static void Window(Uint8 what)
    {
        SDL_Event event = Event(SDL_WINDOWEVENT);
        event.window.windowID = SDL_GetWindowID(Display::Window());
        event.window.event = what;
        SDL_PushEvent(&event);
    }
    static void Frame()
    {
        // Pumping comes first, so that the events pushed before are part of this very frame.
        PumpPlatformEvents();
        Application::RunFrame();
    }
};
}

TEST_F(PlatformEventsTest, FingersGetSmallNumbersAndPixelsFromTheBottom)
{
    // SDL gives fingers as fractions of the window, counted from the top. 0.25 of 800 is 200, and
    // 0.25 from the top of 400 is 300 from the bottom.
    Finger(SDL_FINGERDOWN, 70'000, 0.25f, 0.25f);
    Finger(SDL_FINGERDOWN, 12, 0.5f, 1);
    Frame();
    // The second frame shows that fingers at rest remain listed.
    Frame();
    ASSERT_EQ(Input::Touches().size(), 2u);
    EXPECT_EQ(Input::Touches()[0].Finger, 0);
    EXPECT_EQ(Input::Touches()[0].Position, Vector2(200, 300));
    EXPECT_EQ(Input::Touches()[1].Finger, 1);
    EXPECT_EQ(Input::Touches()[1].Position, Vector2(400, 0));
    // Fingers must not act as the mouse too, or each touch would count twice.
    EXPECT_FALSE(Input::IsHeld(MouseButton::Left));

    // A number is free again once its finger has gone.
    Finger(SDL_FINGERUP, 70'000, 0.25f, 0.25f);
    Frame();
    Finger(SDL_FINGERDOWN, 99, 0, 0);
    Frame();
    // The finger with id 12 still holds number 1, so the new one takes the freed 0. It stands last
    // although its number is lower.
    EXPECT_EQ(Input::Touches().back().Finger, 0);
}

TEST_F(PlatformEventsTest, MouseWheelAndKeysArrive)
{
    int width = 0, height = 0;
    // Mouse positions are in window units, which can differ from pixels. Half the window's width
    // is pixel 400 either way.
    SDL_GetWindowSize(Display::Window(), &width, &height);
    SDL_Event press = Event(SDL_MOUSEBUTTONDOWN);
    press.button.windowID = SDL_GetWindowID(Display::Window());
    press.button.button = SDL_BUTTON_RIGHT;
    press.button.x = width / 2;
    press.button.y = 0;
    SDL_PushEvent(&press);
    SDL_Event wheel = Event(SDL_MOUSEWHEEL);
    // A fraction, to show that the precise value is passed on and not the whole steps.
    wheel.wheel.preciseY = -1.5f;
    SDL_PushEvent(&wheel);
    SDL_Event key = Event(SDL_KEYDOWN);
    // The back key of Android is read as Escape.
    key.key.keysym.sym = SDLK_AC_BACK;
    SDL_PushEvent(&key);
    Frame();
    EXPECT_TRUE(Input::IsPressed(MouseButton::Right));
    EXPECT_EQ(Input::MousePosition(), Vector2(400, 400));
    EXPECT_EQ(Input::Wheel(), -1.5f);
    EXPECT_TRUE(Input::IsPressed(Key::Escape));
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(PlatformEventsTest, KeysAndShortcutsWorkOnEveryKeyboard)
{
    constexpr std::u32string_view latin = U"abcdefghijklmnopqrstuvwxyz";
    const struct
    {
        const char* Name;
        // One character for each place from A to Z. Where the layout has no Latin letters, as in
        // Russian, the keys are expected to go by their place instead.
        std::u32string_view Letters;
        // In the place of Q.
        Key Turns;
        // Of the key that Ctrl makes a shortcut, in the place of A.
        Key Shortcut;
        // What the platform still sends as text along with the Ctrl shortcut. It must not end up
        // in a field.
        const char* Text;
    } cases[] = {
        {"English", latin, Key::Q, Key::A, ""},
        {"French", U"qbcdefghijkl,noparstuvzxyw", Key::A, Key::Q, ""},
        {"Dvorak", U"axje.uidchtnmbrl'poygk,qf;", static_cast<Key>('\''), Key::A, ""},
        {"Russian", U"фисвуапршолдьтщзйкыегмцчня", Key::Q, Key::A, "ф"},
        {"Greek", U"αβψδεφγηιξκλμνοπ;ρστθωςχυζ", Key::Q, Key::A, "α"},
        {"Hebrew", U"שנבגקכעיןחלךצמםפ/רדאוה'סטז", Key::Q, Key::A, "ש"},
    };
    const auto press = [](Uint32 type, SDL_Scancode scancode, Uint16 held) {
        SDL_Event event = Event(type);
        // The key code comes from the current layout, so the layout must be set before this is
        // called, and only places from A to Z can be looked up.
        event.key.keysym = {scancode, static_cast<SDL_Keycode>(keyboard[scancode - SDL_SCANCODE_A]), held, 0};
        SDL_PushEvent(&event);
    };
    const auto write = [](const char* text) {
        SDL_Event event = Event(SDL_TEXTINPUT);
        std::strcpy(event.text.text, text);
        SDL_PushEvent(&event);
    };
    // Joins the text of all events of the last frame; key events add nothing.
    const auto written = [] {
        std::string text;
        for (const InputEvent& event : Input::Events()) text += event.Text;
        return text;
    };
    for (const auto& row : cases)
    {
        SCOPED_TRACE(row.Name);
        keyboard = row.Letters;
        press(SDL_KEYDOWN, SDL_SCANCODE_Q, 0);
        write("q");
        Frame();
        EXPECT_TRUE(Input::IsPressed(row.Turns));
        EXPECT_EQ(written(), "q");
        press(SDL_KEYUP, SDL_SCANCODE_Q, 0);

        press(SDL_KEYDOWN, SDL_SCANCODE_A, KMOD_LCTRL);
        if (*row.Text) write(row.Text);
        Frame();
        // On the French keyboard the key in the place of A writes q, so Ctrl with it has to be the
        // shortcut Q.
        EXPECT_TRUE(Input::IsPressed(row.Shortcut));
        EXPECT_EQ(written(), "");
        press(SDL_KEYUP, SDL_SCANCODE_A, KMOD_LCTRL);
        // From an input method, and with AltGr.
        write("ą");
        // Some platforms report AltGr as Ctrl with the right Alt. The text it writes must not be
        // dropped like that of a shortcut.
        press(SDL_KEYDOWN, SDL_SCANCODE_E, KMOD_LCTRL | KMOD_RALT);
        write("€");
        press(SDL_KEYUP, SDL_SCANCODE_E, 0);
        Frame();
        EXPECT_EQ(written(), "ą€");
        Frame();
    }
    // The layout is shared by the whole program, so later tests need the Latin one back. The view
    // points to a literal and stays valid after this function.
    keyboard = latin;
}

TEST_F(PlatformEventsTest, WhatHappensToTheWindowReachesTheGame)
{
    Listener& listener = SceneObject::Create("Listener").Add<Listener>();
    // A finger that is already down when the focus goes, to be found cancelled below.
    Finger(SDL_FINGERDOWN, 1, 0, 0);
    Frame();
    Window(SDL_WINDOWEVENT_FOCUS_LOST);
    Window(SDL_WINDOWEVENT_MINIMIZED);
    Window(SDL_WINDOWEVENT_RESTORED);
    Window(SDL_WINDOWEVENT_FOCUS_GAINED);
    SDL_Event low = Event(SDL_APP_LOWMEMORY);
    SDL_PushEvent(&low);
    Frame();
    // Low memory is answered at once, before the queue is read.
    EXPECT_EQ(listener.Heard, "low blurred paused resumed focused ");
    EXPECT_EQ(Input::Touches()[0].Phase, TouchPhase::Cancelled);

    EXPECT_FALSE(Application::IsQuitRequested());
    SDL_Event quit = Event(SDL_QUIT);
    SDL_PushEvent(&quit);
    // No frame is needed here: pumping alone records the wish to quit.
    PumpPlatformEvents();
    EXPECT_TRUE(Application::IsQuitRequested());
}
