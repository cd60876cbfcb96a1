#include "game/hud/panels/HudReturnReport.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/root/VantrethGame.h"
#include "game/society/ExpeditionSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/surface/SeasonSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

void HudReturnReport::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({34, 28, 34, 26}).SetBorder(Side::Top, 8).SetBorderColor(Side::Top, VantrethPalette::Gold);
    card.Add(CreateLabel("WELCOME BACK", 30, VantrethPalette::Cream, true));
    greeting = &HudCards::AddText(card, "", 16, HudColors::MutedText, false, 21, 8);

    Element& labor = ApplyCardStyle(card.Add<Element>());
    labor.SetHeight(112).SetMargin(Side::Top, 22).SetPaddings({22, 17, 22, 0}).SetShrink(0);
    HudCards::AddText(labor, "WHILE YOU WERE AWAY", 14, VantrethPalette::Gold, true, 18);
    HudCards::AddText(labor, ReturnReportPrimaryText(), 18, VantrethPalette::Cream, true, 52, 8);

    status = &HudCards::AddText(card, "", 14, HudColors::MutedText, false, 72, 17);
    StableButton& button = card.Add(CreateButton("RETURN TO THE COLONY", 652, 54));
    button.SetMargin(Side::Top, 14);
    SetButtonColors(&button, VantrethPalette::Gold, VantrethPalette::Ink);
    button.Clicked.Subscribe(hud, [this] { ReturnToColony(); });

    Open();
}

void HudReturnReport::Open()
{
    if (!hud.Game()->HasReturnReport()) return;
    greeting->SetText("The colony kept the light burning for " + hud.Game()->OfflineDurationLabel() + ".");
    Show(HudClears::Nothing);
    // Enter would confirm the name that stands half typed below.
    Layer().Focus();
}

// The colony lives on behind the page: a child may come of age.
void HudReturnReport::Refresh()
{
    if (hud.IsTimeForTexts()) SetTextIfChanged(status, StatusText());
}

void HudReturnReport::ReturnToColony()
{
    Hide();
    if (VantrethAudio* audio = hud.Game()->Audio) audio->PlayReward();
}

std::string HudReturnReport::StatusText() const
{
    const VantrethGame& game = *hud.Game();
    const ExpeditionSystem* expeditions = game.Expeditions;
    std::string text = game.Residents->HousingSummary();
    if (const ColonyWelfareSystem* welfare = game.Welfare)
        text += Fill("  -  morale {0} {1}%", ToLower(welfare->MoraleName()), RoundToInt(welfare->Approval()));
    if (const SeasonSystem* seasons = game.Seasons) text += Fill("  -  {0} season", ToLower(seasons->DisplayName()));
    return text + "\n" +
           (expeditions ? ReturnReportExpeditionText(expeditions->HasActiveExpedition(), expeditions->IsReady(),
                                                     expeditions->Countdown())
                        : ReturnReportExpeditionText(false, false, "")) +
           "\nExpeditions, seasons, crops, and family clocks use saved time.";
}

const char* HudReturnReport::ReturnReportPrimaryText()
{
    return "RESIDENT LABOR PAUSED SAFELY\nNothing was harvested, crafted, or delivered without a worker.";
}

std::string HudReturnReport::ReturnReportExpeditionText(bool hasActiveExpedition, bool isReady,
                                                        std::string_view countdown)
{
    if (!hasActiveExpedition) return "No expedition underway";
    if (isReady) return "Expedition return is ready to claim";
    const std::string left{Trim(countdown)};
    return left.empty() ? "Expedition remains underway" : "Expedition returns in " + left;
}
}
