/*
 * Takes a player from the account page to an open colony by pressing what is visible. SignIn first
 * tries to create the account, and if that does not open the colony, it signs in with the same
 * name and the same fixed password. After each form it waits until either a form or the colony is
 * there, and an exception ends the attempt when neither appears or both forms fail.
 */
#include "tests/support/SignIn.h"

#include "engine/core/Scene.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <stdexcept>

namespace Vantreth
{
namespace
{
constexpr double PatienceSeconds = 60;
constexpr const char* Password = "The driver knows 1 long road";

bool IsColonyOpen()
{
    const VantrethGame* game = VantrethGame::Instance();
    // A finished boot is not enough, as the account screen may still exist.
    return game && game->BootstrapComplete() && !Scene::First<VantrethStartupAccountScreen>();
}

// The page with the form is there and waits for the player.
bool AwaitsForm()
{
    return std::ranges::any_of(VisibleTexts(), [](const VisibleText& text) {
        return text.IsControl() && text.IsEnabled &&
               (text.Text == "OPEN MY COLONY" || text.Text == "CREATE MY ACCOUNT");
    });
}

void AwaitForm(PlayedProgram& program)
{
    // The colony counts too, since the form need not appear when it is already open.
    if (program.Until([] { return AwaitsForm() || IsColonyOpen(); }, PatienceSeconds)) return;
    throw std::runtime_error("the account page does not appear");
}

// Whether the form was accepted.
bool Submit(PlayedProgram& program, Player& player, std::string_view button)
{
    player.Press(button);
    AwaitForm(program);
    // The wait ends for both outcomes, so the colony has to be asked for again.
    return IsColonyOpen();
}
}

void SignIn(PlayedProgram& program, Player& player, const std::string& name)
{
    AwaitForm(program);
    if (IsColonyOpen()) return;

    player.Press("CREATE ACCOUNT");
    player.FillIn("DISPLAY NAME", name);
    player.FillIn("EMAIL ADDRESS", name + "@frontier.example");
    player.FillIn("USERNAME", name);
    player.FillIn("PASSWORD", Password);
    if (Submit(program, player, "CREATE MY ACCOUNT")) return;

    // The name is taken: by this very player, if the password fits.
    player.Press("SIGN IN");
    player.FillIn("USERNAME OR VERIFIED EMAIL", name);
    player.FillIn("PASSWORD", Password);
    if (Submit(program, player, "OPEN MY COLONY")) return;
    // The status of the online client becomes the error, so a failed test tells what the game
    // reported.
    const VantrethGame* game = VantrethGame::Instance();
    throw std::runtime_error(game && game->Online ? game->Online->StatusMessage() : "the game has no online client");
}
}
