#include "game/hud/shell/HudBottomBar.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOnlinePages.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

void HudBottomBar::CreateBottomBar(Element& root)
{
    bottomToolbar = &root.Add<Element>();
    bottomToolbar->SetName("BottomToolbar").SetPickable(false);
    bottomToolbar->SetAbsolute().SetLeft(20).SetRight(20).SetBottom(16).SetHeight(76);
    bottomToolbar->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 15).SetPadding(Side::Right, 15);
    bottomToolbar->SetBackground(HudColors::PanelColor);
    ApplyPremiumPanelStyle(bottomToolbar);

    // Pushes what follows to the right.
    bottomToolbar->Add<Element>().SetGrow(1).SetPickable(false);

    timeSpeedButton = &bottomToolbar->Add(CreateButton("TIME\n1x", 75, 54));
    timeSpeedButton->SetMargin(Side::Right, 8);
    timeSpeedButton->Clicked.Subscribe(hud, &VantrethHud::CycleSimulationSpeed);

    helpLabel =
        &bottomToolbar->Add(CreateLabel("Spring • Day\nClear Skies • 12m 00s", 11, HudColors::MutedText, false));
    helpLabel->SetShrinksToFit();
    helpLabel->SetSize(135, 54).SetPadding(Side::Left, 8).SetPadding(Side::Right, 6).SetCornerRadius(7);
    helpLabel->SetBackground(HudColors::PanelColor).SetTextAlignment(TextAlignment::MiddleLeft);
}

void HudBottomBar::CreateNetworkButton(Element& root)
{
    networkButton = &root.Add(CreateButton("ACCOUNT", 116, 54));
    networkButton->SetName("NetworkButton").SetAbsolute().SetRight(322).SetTop(18).SetFontSize(12);
    networkButton->Clicked.Subscribe(hud, [this] { hud.onlinePages->OpenOnlinePanel(); });
}

void HudBottomBar::RefreshHelpLine()
{
    const SeasonSystem* seasons = hud.game->Seasons;
    const VantrethAtmosphere* atmosphere = hud.game->Atmosphere;
    const WeatherSystem* weather = hud.game->Weather;
    const char* period = atmosphere ? atmosphere->PeriodName() : "Day";
    const char* sky = weather ? weather->DisplayName() : "Clear Skies";
    // The countdown changes once in a second, and a season only together with it.
    const std::int64_t second = Time::Utc();
    if (second == shownSecond && period == shownPeriod && sky == shownSky) return;
    shownSecond = second;
    shownPeriod = period;
    shownSky = sky;
    SetTextIfChanged(helpLabel, Fill("{0} • {1}\n{2} • {3}", seasons ? seasons->DisplayName() : "Spring", period, sky,
                                     seasons ? seasons->Countdown() : "--m --s"));
}

void HudBottomBar::PlaceCornerButtons(float resourceBarWidth)
{
    const auto isShown = [](const Element* element) { return element && element->IsDisplayed(); };
    const HudLayout::TopPlaces places = HudLayout::PlaceBelowResourceBar(
        resourceBarWidth, hud.layout->RootWidth(), isShown(questPanel), isShown(visitorWatchButton));
    if (networkButton) networkButton->SetRight(places.AccountRight).SetTop(places.AccountTop);
    if (visitorWatchButton) visitorWatchButton->SetLeft(places.TrailWatchLeft);
    if (Element* line = hud.voices->ambientUpdatePanel) line->SetLeft(places.AmbientLeft).SetTop(places.AmbientTop);
}
}
