#include "tests/game/hud/shell/HudPictures.h"

#include "engine/core/Time.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/Upbringing.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/family/FamilySystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "tests/support/SmallTown.h"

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
    Look("colony-rich", [&] {
        for (int kind = 0; kind < ResourceKindCount; ++kind) hud.ShowResourceGain(static_cast<ResourceKind>(kind), 125);
    });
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

TEST_F(HudPictures, ColonyPages)
{
    VantrethHud& hud = OpenHud();
    Teach(*game, BeginnerTutorialSystem::CompleteStage);
    const auto build = [&](BuildingKind kind, int x, int z) -> PlacedBuilding& {
        return Build(*game->Buildings, kind, {x, z});
    };
    PlacedBuilding& stockpile = build(BuildingKind::Stockpile, 30, 26);
    for (int i = 0; i < 13; ++i) build(BuildingKind::Shelter, 26 + 2 * (i % 4), 30 + 2 * (i / 4));
    game->Logistics->OnBuildingLayoutChanged();
    Play(2);

    for (const auto& [category, name] : {std::pair(BuildingCategory::Resources, "resources"),
                                         {BuildingCategory::Buildings, "buildings"},
                                         {BuildingCategory::Defenses, "defenses"}})
    {
        hud.Find<HudBuildMenu>()->OpenOn(category);
        Look(std::string("build-") + name);
        hud.Close(HudOverlay::BuildingMenu);
    }
    game->Buildings->Select(BuildingKind::WoodenGate);
    hud.Find<HudBuildMenu>()->OpenOn(BuildingCategory::Defenses);
    Look("build-chosen");
    hud.Close(HudOverlay::BuildingMenu);

    game->Settlers().front()->Record.Health = 20;
    hud.OpenAlerts();
    Look("alerts");
    hud.Close(HudOverlay::Alerts);

    hud.SelectSettler(game->Settlers().front());
    hud.Open(HudOverlay::Housing);
    Look("homes");
    hud.Close(HudOverlay::Housing);

    hud.SelectBuilding(&stockpile);
    hud.OpenStockpileManagement();
    Look("stockpile");
    game->Logistics->ToggleFilter(*stockpile.Data, ResourceKind::Stone);
    stockpile.Data->StockpileLevel = 3;
    Look("stockpile-locked");
}

TEST_F(HudPictures, FamilyPages)
{
    VantrethHud& hud = OpenHud();
    Build(*game->Buildings, BuildingKind::Shelter, {30, 26});
    hud.SelectSettler(game->Settlers().front(), false);
    hud.Open(HudOverlay::NameEditor);
    Look("name-refused");
    Tap("CLEAR FIELD");
    Type("Wilhelmina Quartey");
    Look("name-valid");
    hud.Close(HudOverlay::NameEditor);
    hud.Close(HudOverlay::ResidentProfile);

    VantrethSaveData record;
    const auto live = [&](FamilyLifeStage stage, bool isNamed) {
        const std::int64_t now = Time::Utc();
        record.FamilyStage = stage;
        record.FamilyStageStartedUnix = record.ChildLastNeedsUnix = now - 2000;
        record.FamilyNextStageUnix = now + 3000;
        record.ChildName = "Wilhelmina Quartey";
        record.ChildNameConfirmed = isNamed;
        game->Family->Configure(*game, record);
        game->Family->CatchUp();
        Frames(12);
    };
    hud.OpenFamily();
    live(FamilyLifeStage::Expecting, false);
    Look("family-before");
    live(FamilyLifeStage::Child, true);
    Look("family-care");
    record.ChildNextCareUnix = Time::Utc() + 100;
    record.ChildNutrition = 31;
    live(FamilyLifeStage::Teen, true);
    Look("family-pause");
    game->SpawnAdultChild(record.ChildName, record.ChildAppearanceSeed, {});
    live(FamilyLifeStage::Adult, true);
    Look("family-grown");
    live(FamilyLifeStage::Baby, false);
    Look("name-newborn");
}
}
}
