/*
 * Brings the game from its account page to the open colony with the same taps and keys a player
 * would use. SignIn first tries to create an account and, if the form is still there afterwards,
 * signs in with the same name and password. AwaitForm ends with either a waiting form or an open
 * colony, so its callers ask IsColonyOpen which of the two it was.
 */
#include "tests/drive/SignIn.h"

#include "engine/core/Scene.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using namespace Engine;
using namespace Vantreth;

namespace
{
constexpr double PatienceSeconds = 60;
// The same in all runs, so that a later one can sign in to an account that an earlier one created.
constexpr const char* Password = "The driver knows 1 long road";

bool IsColonyOpen()
{
    const VantrethGame* game = VantrethGame::Instance();
    return game && game->BootstrapComplete() && !Scene::First<VantrethStartupAccountScreen>();
}

// The page with the form is there and waits for the player.
bool AwaitsForm()
{
    // A disabled button does not count, so the wait goes on for as long as it is disabled.
    return std::ranges::any_of(VisibleTexts(), [](const VisibleText& text) {
        return text.IsControl() && text.IsEnabled &&
               (text.Text == "OPEN MY COLONY" || text.Text == "CREATE MY ACCOUNT");
    });
}

void AwaitForm(GameRun& run)
{
    if (run.Until([] { return AwaitsForm() || IsColonyOpen(); }, PatienceSeconds)) return;
    throw std::runtime_error("the account page does not appear");
}

// Fields stand below their names.
void FillIn(Player& player, std::string_view name, std::string_view value)
{
    const std::vector<VisibleText> texts = VisibleTexts();
    const auto label = std::ranges::find_if(texts, [&](const VisibleText& text) { return text.Text == name; });
    if (label == texts.end()) throw std::runtime_error("there is no field " + std::string(name));
    const VisibleText* field = nullptr;
    // Takes the nearest control below the label whose left edge is less than 20 pixels off. For a
    // label at x 100 and y 200, a control at 110, 230 wins over one at 100, 300, and one at 130,
    // 220 is left out.
    for (const VisibleText& text : texts)
        if (text.IsControl() && text.Box.Y > label->Box.Y && std::abs(text.Box.X - label->Box.X) < 20 &&
            (!field || text.Box.Y < field->Box.Y))
            field = &text;
    if (!field) throw std::runtime_error("there is no field below " + std::string(name));

    player.Tap({field->Control.X + field->Control.Width / 2, field->Control.Y + field->Control.Height / 2});
    // Control and A select what the field already holds, so that typing replaces it instead of
    // adding to it.
    player.PressKey(Key::A, true);
    player.Type(value);
}

// Whether the form was accepted.
bool Submit(GameRun& run, Player& player, std::string_view button)
{
    player.Press(button);
    AwaitForm(run);
    return IsColonyOpen();
}
}

void SignIn(GameRun& run, Player& player, const std::string& name)
{
    AwaitForm(run);
    if (IsColonyOpen()) return;

    // Press looks for part of a caption, but "CREATE MY ACCOUNT" does not contain these words, so
    // the button that sends the form is not hit by mistake.
    player.Press("CREATE ACCOUNT");
    FillIn(player, "DISPLAY NAME", name);
    FillIn(player, "EMAIL ADDRESS", name + "@frontier.example");
    FillIn(player, "USERNAME", name);
    FillIn(player, "PASSWORD", Password);
    if (Submit(run, player, "CREATE MY ACCOUNT")) return;

    // The name is taken: by this very player, if the password fits.
    player.Press("SIGN IN");
    FillIn(player, "USERNAME OR VERIFIED EMAIL", name);
    FillIn(player, "PASSWORD", Password);
    if (Submit(run, player, "OPEN MY COLONY")) return;
    const VantrethGame* game = VantrethGame::Instance();
    // The game's own message becomes the reason why the command failed.
    throw std::runtime_error(game && game->Online ? game->Online->StatusMessage() : "the game has no online client");
}
