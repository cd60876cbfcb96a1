#include "tests/game/hud/shell/HudFixture.h"

namespace Vantreth
{
VantrethHud& HudFixture::OpenHud()
{
    PlayOn("phone");
    if (!client->HasAccount())
    {
        CreateAccount("ada");
        EnterColony();
        // Most of the interface comes after the lessons.
        Teach(*game, Lesson::Over);
    }
    game->Hud->HideQuestForWorldFocus();
    game->Hud->Said.Subscribe(*game->Hud, [this](const std::string& text) { said.push_back(text); });
    Play(4.5);
    return *game->Hud;
}

void HudFixture::SetScreen(int width, int height, float notch)
{
    PlayedGame::SetScreen(width, height, {notch, 0, 0, 0});
}

void HudFixture::Tap(std::string_view caption)
{
    Press(caption);
    Frames();
}
}
