#include "game/hud/shell/HudBottomBar.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// In the first hour the buttons float without a bar.
constexpr int OpaqueToolbarStage = ColonyProgression::EstablishedColonyStage;
constexpr float CornerTop = 18;
constexpr float CornerGap = 10;
constexpr float StoreRight = 20;
constexpr float StoreWidth = 190;
}

void HudBottomBar::Build(Element& root)
{
    bottomToolbar = &root.Add<Element>();
    bottomToolbar->SetName("BottomToolbar").SetPickable(false);
    bottomToolbar->SetAbsolute().SetLeft(20).SetRight(20).SetBottom(16).SetHeight(76);
    bottomToolbar->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 15).SetPadding(Side::Right, 15);
    bottomToolbar->SetBackground(HudColors::PanelColor);
    ApplyPremiumPanelStyle(bottomToolbar);

    HudDisclosure& disclosure = *hud.Find<HudDisclosure>();
    const auto addButton = [&](HudControl control, const char* caption, float width, float gap) -> StableButton& {
        StableButton& button = bottomToolbar->Add(CreateButton(caption, width, 54));
        button.Caption().SetShrinksToFit();
        button.SetMargin(Side::Right, gap);
        disclosure.Add(control, button);
        return button;
    };
    hud.Find<HudBuildDock>()->AddButton(*bottomToolbar);
    expansionButton = &addButton(HudControl::ExpansionButton, "", 190, 10);
    expansionButton->Clicked.Subscribe(hud, Once([this] { HandleTerritoryPressed(); }));
    addButton(HudControl::RequestsButton, "REQUESTS\n3 active", 155, 15).Clicked.Subscribe(hud, [this] {
        hud.Open(HudOverlay::Requests);
    });
    addButton(HudControl::BeaconButton, "BEACON\nPeaceful", 145, 15).Clicked.Subscribe(hud, [this] {
        hud.Open(HudOverlay::Beacon);
    });

    // Pushes what follows to the right.
    bottomToolbar->Add<Element>().SetGrow(1).SetPickable(false);

    hud.Find<HudTimeControl>()->AddButton(*bottomToolbar);

    helpLabel =
        &bottomToolbar->Add(CreateLabel("Spring • 12m 00s\nDay • Clear Skies", 12, HudColors::MutedText, false));
    helpLabel->SetShrinksToFit();
    // Two lines, whatever the weather is called.
    helpLabel->SetSingleLine();
    helpLabel->SetSize(135, 54).SetPadding(Side::Left, 8).SetPadding(Side::Right, 6).SetCornerRadius(7);
    helpLabel->SetBackground(HudColors::PanelColor).SetTextAlignment(TextAlignment::MiddleLeft);

    storeButton = AddCornerButton(root, "StoreButton", "COLONY STORE\nSettlers • Boosts • Resources", StoreWidth,
                                  StoreRight, HudOverlay::Store);
    disclosure.Add(HudControl::StoreButton, *storeButton);
    settingsButton = AddCornerButton(root, "SettingsButton", "OPTIONS", 92, StoreRight + StoreWidth + CornerGap,
                                     HudOverlay::Settings);
    networkButton = AddCornerButton(root, "NetworkButton", "ACCOUNT", 116, 322, HudOverlay::Online);
    networkButton->Clicked.Subscribe(hud, [this] {
        if (!saveFailure.empty()) WarnOfFailingSave();
    });
}

StableButton* HudBottomBar::AddCornerButton(Element& root, const char* name, const char* caption, float width,
                                            float right, HudOverlay page)
{
    StableButton& button = root.Add(CreateButton(caption, width, 54));
    button.Caption().SetShrinksToFit();
    button.SetName(name).SetAbsolute().SetRight(right).SetTop(CornerTop).SetFontSize(12);
    button.Clicked.Subscribe(hud, [this, page] { hud.Open(page); });
    return &button;
}

void HudBottomBar::Refresh()
{
    const bool isOpaque = hud.StoryStage() >= OpaqueToolbarStage;
    bottomToolbar->SetBackground(isOpaque ? HudColors::PanelColor : HudColors::Transparent);
    bottomToolbar->SetBorderColors(isOpaque ? HudColors::HudEdgeColor : HudColors::Transparent);

    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    bottomToolbar->SetZoom(layout.ZoomToFit(WidthOfButtons()));
    const HudLayout::TopPlaces places = layout.PlacesBelowResourceBar();
    // On an upright screen all of them stand in one row below the bar, and close up while there is no store.
    const float top = layout.IsUpright() ? places.AccountTop : CornerTop;
    const float gap = layout.IsUpright() && !storeButton->IsDisplayed() ? StoreWidth + CornerGap : 0;
    storeButton->SetTop(top);
    settingsButton->SetTop(top).SetRight(StoreRight + StoreWidth + CornerGap - gap);
    networkButton->SetRight(places.AccountRight - gap).SetTop(places.AccountTop);
    hud.Find<HudDisclosure>()->Find(HudControl::TrailWatchButton)->SetLeft(places.TrailWatchLeft);

    const VantrethOnlineSystem* online = hud.Game()->Online;
    const bool isOnline = online && online->IsOnline();
    SetTextIfChanged(networkButton, !saveFailure.empty() ? "ACCOUNT\nNOT SAVED"
                                    : isOnline           ? "ACCOUNT\nONLINE"
                                                         : "ACCOUNT");
    // In the lessons nothing is golden but what they need.
    const bool isGold = isOnline && hud.IsTutorialComplete();
    SetButtonColors(networkButton, isGold ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isGold ? VantrethPalette::Ink : VantrethPalette::Cream);
    RefreshTerritoryButton();
    RefreshHelpLine();
}

void HudBottomBar::WarnOfFailingSave()
{
    hud.Find<HudVoices>()->ShowWarning("Your colony is not being saved. " + saveFailure);
}

float HudBottomBar::WidthOfButtons() const
{
    float width = bottomToolbar->ResolvedPadding(Side::Left) + bottomToolbar->ResolvedPadding(Side::Right);
    for (const auto& child : bottomToolbar->Children())
        if (child->IsDisplayed())
            width += child->OwnBox().Width.Value + child->OwnBox().Margins[static_cast<int>(Side::Right)];
    return width;
}

void HudBottomBar::HandleTerritoryPressed()
{
    VantrethGame& game = *hud.Game();
    if (game.Buildings) game.Buildings->Cancel();
    if (game.Threats && game.Threats->HasPriorityAlert()) hud.OpenFrontier();
    else game.TryExpandTerritory();
}

void HudBottomBar::RefreshTerritoryButton()
{
    const FrontierThreatSystem* threats = hud.Game()->Threats;
    const bool isUrgent = threats && threats->HasPriorityAlert();
    SetButtonColors(expansionButton, isUrgent ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isUrgent ? VantrethPalette::Ink : VantrethPalette::Cream);
    if (!hud.IsTimeForTexts()) return;

    const int hostiles = threats && threats->HasActiveThreat() ? threats->HostileCount() : 0;
    const std::string arrival = hostiles == 0 && threats && threats->HasWarning() ? threats->Countdown() : "";
    int wood = 0, stone = 0;
    hud.Game()->World->GetExpansionCost(wood, stone);
    if (!shownTerritory.Changes(wood, stone, hostiles, arrival)) return;
    SetTextIfChanged(expansionButton, hostiles > 0       ? Fill("FRONTIER ALERT\n{0} predator{0:|s} inside", hostiles)
                                      : !arrival.empty() ? "FRESH TRACKS\nAttack in " + arrival
                                      : hud.Game()->World->UnlockRadius() >= WorldGrid::MaxUnlockRadius
                                          ? "LAND SECURED\nThe entire region"
                                          : Fill("SECURE LAND\n{0} wood • {1} stone", wood, stone));
}

void HudBottomBar::RefreshHelpLine()
{
    const SeasonSystem* seasons = hud.Game()->Seasons;
    const VantrethAtmosphere* atmosphere = hud.Game()->Atmosphere;
    const WeatherSystem* weather = hud.Game()->Weather;
    const char* period = atmosphere ? atmosphere->PeriodName() : "Day";
    const char* sky = weather ? weather->DisplayName() : "Clear Skies";
    // The countdown changes once in a second, and a season only together with it.
    if (!shownHelp.Changes(Time::Utc(), period, sky)) return;
    // It is the season that ends then.
    SetTextIfChanged(helpLabel, Fill("{0} • {1}\n{2} • {3}", seasons ? seasons->DisplayName() : "Spring",
                                     seasons ? seasons->Countdown() : "--m --s", period, sky));
}
}
