#include "tests/game/hud/shell/HudFixture.h"

#include "engine/core/Application.h"
#include "engine/draw/Display.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"

namespace Vantreth
{
HudFixture::HudFixture() { SetScreen(1280, 720); }

HudFixture::~HudFixture()
{
    Input::Reset();
    SetScreen(1280, 720);
}

VantrethHud& HudFixture::OpenHud()
{
    PlayOn("phone");
    if (!client->HasAccount())
    {
        CreateAccount("ada");
        EnterColony();
    }
    game->Hud->Said.Subscribe(*game->Hud, [this](const std::string& text) { said.push_back(text); });
    Run(4.5);
    return *game->Hud;
}

void HudFixture::Frames(int count)
{
    for (int frame = 0; frame < count; ++frame)
    {
        Display::Present();
        clock.Advance(1 / 60.0);
        Application::RunFrame();
    }
}

void HudFixture::SetScreen(int width, int height, float notch)
{
    Display::Resize(width, height);
    Screen::SetSize(width, height);
    Screen::SetSafeInsets(notch, 0, 0, 0);
}

std::optional<VisibleText> HudFixture::Find(const std::string& text)
{
    for (const VisibleText& visible : VisibleTexts())
        if (visible.Text.find(text) != std::string::npos) return visible;
    return std::nullopt;
}

void HudFixture::Tap(const std::string& caption)
{
    for (const VisibleText& visible : VisibleTexts())
        if (visible.Text == caption && visible.IsControl())
            return TapAt(
                {visible.Control.X + visible.Control.Width / 2, visible.Control.Y + visible.Control.Height / 2});
    FAIL() << "No control says: " << caption;
}

void HudFixture::TapAt(const Vector2& pixelsFromTopLeft)
{
    InputEvent event;
    event.Finger = 1;
    event.Position = {pixelsFromTopLeft.x, static_cast<float>(Screen::Height()) - pixelsFromTopLeft.y};
    event.Kind = InputKind::Press;
    Input::Feed(event);
    event.Kind = InputKind::Release;
    Input::Feed(event);
    Frames(3);
}
}
