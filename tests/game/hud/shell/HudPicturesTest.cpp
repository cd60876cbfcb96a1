#include "tests/game/hud/shell/HudPictures.h"

#include "engine/data/Files.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/surface/VantrethAtmosphere.h"

#include <csignal>

namespace Vantreth
{
namespace
{
constexpr const char* LongToast =
    "Tap anywhere on dry land to move it. The structure can clear a tree or stone at the exact spot, finds nearby "
    "ground for other blockers, never overlaps another build, and faces the settlement automatically.";

TEST_F(HudPictures, Colony)
{
    VantrethHud& hud = OpenHud();
    const auto speak = [&] {
        for (int kind = 0; kind < ResourceKindCount; ++kind)
            hud.ShowResourceGain(static_cast<ResourceKind>(kind), 3 + kind);
        hud.ShowToast(LongToast);
    };
    Look("colony-young", speak);
    Until([&] { return game->Atmosphere->IsNight(); });
    Look("colony-night", [&] { hud.ShowToast("Łucja’s camp → 你好, Zoë · Иван"); });

    game->Inventory->Restore(12345, 4321, 987, 120, 64, 38, 250, 1450);
    game->TryExpandTerritory();
    Play(5);
    Look("colony-wide", [&] {
        speak();
        hud.ShowAmbientUpdate("Ada is happy about the first trees of the season, and so is Rowan, who planted them.");
    });
    game->Inventory->Restore(987654, 123456, 98765, 12345, 45678, 9876, 654321, 234567);
    Files::SetWatcher(
        [](Files::Change, const std::string&, const std::string&) { throw FileError("The disk is full."); });
    EXPECT_FALSE(game->SaveNow());
    Look("colony-rich-not-saved", [&] {
        for (int kind = 0; kind < ResourceKindCount; ++kind) hud.ShowResourceGain(static_cast<ResourceKind>(kind), 125);
    });
    Files::SetWatcher({});
}

TEST_F(HudPictures, SignedIn)
{
    const auto notice = [&](const char* severity, const char* title, const char* body) {
        tester.Post("/test/notice", {{"severity", severity}, {"title", title}, {"body", body}});
    };
    notice("maintenance", "Maintenance on Sunday", "The network rests from 02:00 to 03:00 UTC. Your colony waits.");
    notice("important", "Winter market", "New settlers arrive on every day of the festival.");
    notice("info", "Thank you", "Ten thousand colonies have seen their first spring.");
    OpenHud();
    Tap("ACCOUNT");
    Until([&] { return !client->IsBusy(); });
    Look("account-signed-in", [&] { game->Hud->ShowToast("Online account and cloud save are synchronized."); });

    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    Look("account-gate", [&] { game->Hud->Find<HudTimeControl>()->CycleSimulationSpeed(); });
}

// In play the colony never opens before the player has signed in; the page has a face for it all the same.
TEST_F(HudPictures, SignedOut)
{
    for (const bool hasProviders : {false, true})
    {
        tester.Post("/test/config", {{"google", hasProviders}, {"apple", hasProviders}});
        OpenUnready();
        EXPECT_TRUE(Sees("SIGN IN")) << "a gate that is closed from the start shows its page at once";
        Look(hasProviders ? "account-signed-out-providers" : "account-signed-out");
    }
}

TEST_F(HudPictures, Unverified)
{
    tester.Post("/test/config", {{"verifyEmail", true}});
    OpenUnready([&] { CreateAccount("ada"); });
    Look("account-unverified");
}
}
}
