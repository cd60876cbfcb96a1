#include "tests/support/PlayedPages.h"

#include "game/hud/shell/VantrethHud.h"
#include "game/society/story/BeginnerTutorialSystem.h"

#include <algorithm>

namespace Vantreth
{
PlayedPages::PlayedPages() { Record.TutorialStage = BeginnerTutorialSystem::CompleteStage; }

VantrethHud& PlayedPages::OpenHud()
{
    if (!Game) Settle();
    Game->Hud->Said.Subscribe(*Game->Hud, [this](const std::string& text) { said = text; });
    Play(5);
    return *Game->Hud;
}

void PlayedPages::Touch(std::string_view caption, int number)
{
    Press(caption, number);
    Play(SecondsBetweenPresses);
}

int PlayedPages::Count(std::string_view part)
{
    const std::vector<VisibleText> texts = Texts();
    return static_cast<int>(std::ranges::count_if(
        texts, [&](const VisibleText& text) { return text.Text.find(part) != std::string::npos; }));
}
}
