#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "tests/game/hud/shell/HudPictures.h"
#include "tests/support/BusyNetwork.h"
#include "tests/support/SmallTown.h"

namespace Vantreth
{
namespace
{
TEST_F(HudPictures, OnlinePages)
{
    VantrethHud& hud = OpenHud();
    hud.Open(HudOverlay::Online);
    const auto refresh = [&] {
        client->RefreshOnlineData();
        Until([&] { return IsAtRest(); });
    };
    const auto look = [&](const char* page, const std::string& name) {
        Tap(page);
        Look("online-" + name);
    };
    refresh();
    look("FRIENDS", "friends-none");
    look("CLAN", "clan-locked");
    look("MARKET", "market-empty");
    look("SUPPORT", "support-empty");
    Build(*game->Buildings, BuildingKind::ClanTownHall, {24, 36});
    look("CLAN", "clan-none");

    tester.Post("/test/account", {{"account", "ada"}, {"gold", 1500}});
    for (const NetworkAnswer& answer : BusyNetwork(client->Account()->id))
        tester.Post("/test/answer", {{"method", "GET"}, {"path", answer.Path}, {"times", 0}, {"body", answer.Body}});
    refresh();
    look("FRIENDS", "friends");
    look("CLAN", "clan");
    look("MARKET", "market");
    // Up to a row's edge.
    auto& scroll = static_cast<ScrollView&>(*hud.Document()->Root().Find("VantrethOnlineScroll"));
    scroll.SetScrollOffset(scroll.FurthestOffset() - 20);
    Look("online-market-end");
    look("SUPPORT", "support");
    look("ACCOUNT", "account");
    tester.Answer("GET", "/v1/me", 401);
    refresh();
    Look("online-account-expired");
}
}
}
