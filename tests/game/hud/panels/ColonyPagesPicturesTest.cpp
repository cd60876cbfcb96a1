#include "game/economy/ColonyLogisticsSystem.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "tests/game/hud/panels/PagePictures.h"

#include <algorithm>

// The pages about the colony as a whole, and the options.
namespace Vantreth
{
namespace
{
TEST_F(PagePictures, BuildMenu)
{
    VantrethHud& hud = OpenHud();
    auto& menu = *hud.Find<HudBuildMenu>();
    for (const auto& [category, name] : {std::pair(BuildingCategory::Resources, "resources"),
                                         {BuildingCategory::Buildings, "buildings"},
                                         {BuildingCategory::Defenses, "defenses"}})
    {
        menu.OpenOn(category);
        Look(std::string("build-") + name);
        menu.Hide();
    }
    Game->Buildings->Select(BuildingKind::WoodenGate);
    menu.OpenOn(BuildingCategory::Defenses);
    Look("build-chosen");
}

TEST_F(PagePictures, Alerts)
{
    OpenHud().OpenAlerts();
    Look("alerts-calm");
    for (std::size_t i = 0; i < 6; ++i) Resident(i).Record.Health = 20;
    SetStock(ResourceKind::Food, 0);
    Play(1);
    Look("alerts-many");
}

TEST_F(PagePictures, FullStores)
{
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 20'000);
    Game->Logistics->OnBuildingLayoutChanged();
    for (PlacedBuilding* building : Game->Buildings->PlacedBuildings()) building->SetCondition(100);
    LookAtPage(HudOverlay::Alerts, "alerts-full-stores");
    // The button that leads there says so in more words then.
    const auto& town = Game->Buildings->PlacedBuildings();
    PlacedBuilding* stockpile = *std::ranges::find(town, BuildingKind::Stockpile, &PlacedBuilding::Kind);
    stockpile->Data->ConstructionStartedUnix = 1;
    stockpile->Data->ConstructionComplete = false;
    Game->Alerts->RefreshNow();
    hud.AskForTexts();
    Look("stockpile-planned");
}

TEST_F(PagePictures, Homes)
{
    OpenHud().SelectSettler(&Resident(5));
    LookAtPage(HudOverlay::Housing, "homes");
    Look("homes-end", [this] {
        Game->Hud->Open(HudOverlay::Housing);
        ScrollToEnd();
    });
}

TEST_F(PagePictures, Stockpile)
{
    VantrethHud& hud = OpenHud();
    const auto& town = Game->Buildings->PlacedBuildings();
    PlacedBuilding* stockpile = *std::ranges::find(town, BuildingKind::Stockpile, &PlacedBuilding::Kind);
    for (const int level : {1, 3, 5})
    {
        stockpile->Data->StockpileLevel = level;
        hud.SelectBuilding(stockpile);
        hud.OpenStockpileManagement();
        Play(0.3);
        Look("stockpile-" + std::to_string(level));
        hud.Close(HudOverlay::Stockpile);
    }
}

TEST_F(PagePictures, Chronicle)
{
    using enum HudChronicleView;
    const std::pair<HudChronicleView, const char*> views[] = {
        {Colony, "colony"}, {Memories, "memories"}, {Wildlife, "wildlife"}, {Bonds, "bonds"}, {Legacy, "legacy"}};
    const auto look = [&](const std::string& when) {
        VantrethHud& hud = OpenHud();
        Resident(0).Record.Memories.resize(when.empty() ? 6 : 0);
        hud.SelectSettler(&Resident(0), false);
        for (const auto& [view, name] : views)
        {
            hud.Find<HudChroniclePage>()->OpenAt(view);
            Look("chronicle-" + when + name);
        }
    };
    look("");
    BeginAnew();
    look("new-");
}

TEST_F(PagePictures, ReturnReport)
{
    for (const bool isReady : {false, true})
    {
        Record.ActiveExpeditionDestination = 2;
        Record.ExpeditionSettlerId = Record.Settlers[4]->Id;
        Record.ExpeditionStartedUnix = Clock.UtcSeconds() - 10;
        Record.ExpeditionEndsUnix = Clock.UtcSeconds() + (isReady ? -1 : 5000);
        Record.LastSaveUnix = Clock.UtcSeconds() - 9 * 3600 - 42 * 60;
        EXPECT_TRUE(OpenHud().IsOpen(HudOverlay::ReturnReport));
        Look(isReady ? "report-ready" : "report-scouting");
        End();
    }
}

TEST_F(PagePictures, Options)
{
    OpenHud().Open(HudOverlay::Settings);
    Look("options");
    for (const char* change : {"OFF", "OFF", "FULL", "60 FPS", "BALANCED DETAIL", "BALANCED"}) Touch(change);
    Look("options-changed");
}
}
}
