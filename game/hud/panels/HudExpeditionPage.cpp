#include "game/hud/panels/HudExpeditionPage.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ExpeditionSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// The last route is the dangerous one.
constexpr std::array<Color, 3> RiskColors = {VantrethPalette::Gold, VantrethPalette::Gold, Hex("D88971")};
}

// ---- Building

void HudExpeditionPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 20, 25, 20});
    card.Add(CreateLabel("SCOUT EXPEDITIONS", 25, VantrethPalette::Cream, true));
    // It ends before the close button.
    card.Add(CreateLabel("Send one named resident beyond the boundary. Travel continues while the game is closed.", 14,
                         HudColors::MutedText, false))
        .SetMargin(Side::Top, 3)
        .SetMargin(Side::Right, 130);
    AddCloseButton(card, "CLOSE", 120, 25, 18);

    controls = &card.Add<Element>();
    controls->SetRow().SetAlignItems(Align::Center).SetMargin(Side::Top, 12).SetShrink(0);
    status = &controls->Add(CreateLabel("Choose a scout and a route.", 14, VantrethPalette::Cream, false));
    status->SetShrinksToFit();
    status->SetHeight(48).SetMargin(Side::Right, 15).SetTextAlignment(TextAlignment::MiddleLeft);
    scoutButton = &controls->Add(CreateButton("SCOUT: ADA\nTap to change", 260, 48));
    // Up to the edge of the cards while there is no report.
    scoutButton->SetGrow(1);
    scoutButton->Clicked.Subscribe(hud, [this] { ChooseNextScout(); });
    reportButton = &controls->Add(CreateButton("COLLECT REPORT", 185, 48));
    reportButton->SetMargin(Side::Left, 15);
    SetButtonColors(reportButton, VantrethPalette::Gold, VantrethPalette::Ink);
    reportButton->Clicked.Subscribe(hud, [this] { CollectReport(); });

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(345).SetMargin(Side::Top, 12).SetShrink(0);
    for (int i = 0; i < static_cast<int>(routes.size()); ++i) BuildRoute(row, i);
    StackUpright(row);
}

void HudExpeditionPage::Reshape()
{
    // The buttons stand below the text instead of beside it.
    controls->SetWrap(IsNarrow()).SetHeight(IsNarrow() ? 100 : 54);
    status->SetWidth(IsNarrow() ? 640 : 375);
}

void HudExpeditionPage::BuildRoute(Element& row, int index)
{
    const ExpeditionDefinition& route = ExpeditionSystem::Definitions()[index];
    Element& card = ApplyCardStyle(row.Add<Element>());
    card.SetSize(268, 345).SetMargin(Side::Right, index < 2 ? 23 : 0).SetPaddings(14).SetShrink(0);

    const auto addText = [&card](std::string_view text, const Color& color, bool bold, float height) -> Label& {
        Label& label = card.Add(CreateLabel(text, 14, color, bold));
        label.SetShrinksToFit();
        label.SetHeight(height);
        return label;
    };
    card.Add(CreateLabel(ToUpper(route.Name), 17, VantrethPalette::Cream, true));
    addText(route.Description, HudColors::MutedText, false, 78).SetMargin(Side::Top, 6);
    addText(ToUpper(route.Risk), RiskColors[index], true, 32);
    addText(route.RewardPreview, VantrethPalette::Cream, true, 52);
    routes[index].Status = &addText(Fill("{0}s journey", route.DurationSeconds), HudColors::MutedText, false, 30);
    routes[index].Action = &HudCards::AddAction(card, "SEND SCOUT");
    routes[index].Action->Clicked.Subscribe(hud, [this, index] { Send(index); });
}

// ---- The scout

void HudExpeditionPage::Open()
{
    if (!hud.Game()->Expeditions) return;
    Propose(hud.SelectedSettler());
    Show(HudClears::Everything);
}

void HudExpeditionPage::Propose(const SettlerAgent* scout)
{
    const ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    if (!expeditions || expeditions->HasActiveExpedition() || !scout || scout->IsOnExpedition()) return;
    const auto& residents = hud.Game()->Settlers();
    scoutIndex = static_cast<int>(std::ranges::find(residents, scout) - residents.begin());
}

SettlerAgent* HudExpeditionPage::Scout()
{
    const ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    if (expeditions && expeditions->HasActiveExpedition()) return expeditions->AssignedSettler();
    const auto& residents = hud.Game()->Settlers();
    if (residents.empty()) return nullptr;
    scoutIndex = std::clamp(scoutIndex, 0, static_cast<int>(residents.size()) - 1);
    return residents[scoutIndex];
}

void HudExpeditionPage::ChooseNextScout()
{
    const ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    const auto& residents = hud.Game()->Settlers();
    const int count = static_cast<int>(residents.size());
    if (!expeditions || expeditions->HasActiveExpedition() || count <= 1) return;
    for (int i = 1; i <= count; ++i)
    {
        const int next = (scoutIndex + i) % count;
        const SettlerAgent* candidate = residents[next];
        if (!candidate || candidate->IsOnExpedition()) continue;
        scoutIndex = next;
        break;
    }
    hud.AskForTexts();
    Refresh();
}

// ---- Showing

void HudExpeditionPage::Refresh()
{
    const ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    if (!expeditions || !hud.IsTimeForTexts()) return;
    const SettlerAgent* scout = Scout();
    const std::string name = scout ? scout->DisplayName() : "Scout";
    const ExpeditionDefinition* destination = expeditions->ActiveDestination();
    if (!destination)
        SetTextIfChanged(status, Fill("Completed routes {0}. Higher-risk routes return rarer materials.",
                                      expeditions->CompletedCount()));
    else if (expeditions->IsReady())
        SetTextIfChanged(status, Fill("{0} waits with a report from {1}, and comes home once it is collected.", name,
                                      destination->Name));
    else
        SetTextIfChanged(
            status, Fill("{0} is exploring {1}. Returns in {2}.", name, destination->Name, expeditions->Countdown()));

    RefreshScout(*expeditions, scout);
    SetDisplay(reportButton, expeditions->IsReady());
    for (int i = 0; i < static_cast<int>(routes.size()); ++i) RefreshRoute(*expeditions, scout, i);
}

void HudExpeditionPage::RefreshScout(const ExpeditionSystem& expeditions, const SettlerAgent* scout)
{
    const std::string name = scout ? ToUpper(scout->DisplayName()) : "UNKNOWN";
    const bool isAway = expeditions.HasActiveExpedition();
    const bool canChange = !isAway && hud.Game()->Settlers().size() > 1;
    if (isAway) SetTextIfChanged(scoutButton, Fill("SCOUT: {0}\nAway from colony", name));
    else if (!scout) SetTextIfChanged(scoutButton, "NO SCOUT AVAILABLE");
    else
        SetTextIfChanged(scoutButton, Fill("SCOUT: {0}\n{1} - Health {2}%{3}", name, scout->TraitName(),
                                           RoundToInt(scout->Health()), canChange ? " - Tap to change" : ""));
    SetButtonOpen(scoutButton, canChange);
}

void HudExpeditionPage::RefreshRoute(const ExpeditionSystem& expeditions, const SettlerAgent* scout, int index)
{
    const ExpeditionDefinition& route = ExpeditionSystem::Definitions()[index];
    const bool isActive = expeditions.ActiveDestination() == &route;
    const bool isReady = expeditions.IsReady();
    if (!isActive)
        SetTextIfChanged(routes[index].Status, Fill("{0}s journey - persists offline", route.DurationSeconds));
    else
        SetTextIfChanged(routes[index].Status,
                         isReady ? "Scout waits with the report" : "Traveling - " + expeditions.Countdown());

    StableButton* action = routes[index].Action;
    std::string reason;
    const bool canStart = expeditions.CanStart(index, scout, reason);
    if (canStart) SetTextIfChanged(action, "SEND SCOUT");
    else if (!expeditions.HasActiveExpedition()) SetTextIfChanged(action, ToUpper(reason));
    else if (!isActive) SetTextIfChanged(action, "SCOUT UNAVAILABLE");
    else SetTextIfChanged(action, isReady ? "REPORT READY" : "EXPEDITION UNDERWAY");
    SetButtonOpen(action, canStart, true);
}

// ---- There and back

void HudExpeditionPage::Send(int route)
{
    ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    if (!expeditions) return;
    std::string message;
    expeditions->TryStart(route, Scout(), message);
    hud.ShowToast(message);
    Close();
}

void HudExpeditionPage::CollectReport()
{
    ExpeditionSystem* expeditions = hud.Game()->Expeditions;
    if (!expeditions) return;
    std::string message;
    expeditions->TryClaim(message);
    hud.ShowToast(message);
    Close();
}
}
