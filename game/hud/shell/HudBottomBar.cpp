#include "game/hud/shell/HudBottomBar.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// In the first hour the buttons float without a bar.
constexpr int OpaqueToolbarStage = 13;
}

void HudBottomBar::Build(Element& root)
{
    bottomToolbar = &root.Add<Element>();
    bottomToolbar->SetName("BottomToolbar").SetPickable(false);
    bottomToolbar->SetAbsolute().SetLeft(20).SetRight(20).SetBottom(16).SetHeight(76);
    bottomToolbar->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 15).SetPadding(Side::Right, 15);
    bottomToolbar->SetBackground(HudColors::PanelColor);
    ApplyPremiumPanelStyle(bottomToolbar);

    // Pushes what follows to the right.
    bottomToolbar->Add<Element>().SetGrow(1).SetPickable(false);

    hud.Find<HudTimeControl>()->AddButton(*bottomToolbar);

    helpLabel =
        &bottomToolbar->Add(CreateLabel("Spring • Day\nClear Skies • 12m 00s", 11, HudColors::MutedText, false));
    helpLabel->SetShrinksToFit();
    helpLabel->SetSize(135, 54).SetPadding(Side::Left, 8).SetPadding(Side::Right, 6).SetCornerRadius(7);
    helpLabel->SetBackground(HudColors::PanelColor).SetTextAlignment(TextAlignment::MiddleLeft);

    networkButton = &root.Add(CreateButton("ACCOUNT", 116, 54));
    networkButton->SetName("NetworkButton").SetAbsolute().SetRight(322).SetTop(18).SetFontSize(12);
    networkButton->Clicked.Subscribe(hud, [this] { hud.Open(HudOverlay::Online); });
}

void HudBottomBar::Refresh()
{
    const bool isOpaque = hud.StoryStage() >= OpaqueToolbarStage;
    bottomToolbar->SetBackground(isOpaque ? HudColors::PanelColor : HudColors::Transparent);
    bottomToolbar->SetBorderColors(isOpaque ? HudColors::HudEdgeColor : HudColors::Transparent);

    const HudLayout::TopPlaces places = hud.Find<HudLayoutPass>()->PlacesBelowResourceBar();
    networkButton->SetRight(places.AccountRight).SetTop(places.AccountTop);
    if (Element* trailWatch = hud.Find<HudDisclosure>()->Find(HudControl::TrailWatchButton))
        trailWatch->SetLeft(places.TrailWatchLeft);

    RefreshHelpLine();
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
    SetTextIfChanged(helpLabel, Fill("{0} • {1}\n{2} • {3}", seasons ? seasons->DisplayName() : "Spring", period, sky,
                                     seasons ? seasons->Countdown() : "--m --s"));
}
}
