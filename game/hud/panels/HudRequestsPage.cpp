#include "game/hud/panels/HudRequestsPage.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/ColonyRequestSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

// ---- Building

void HudRequestsPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({24, 22, 24, 22});
    card.Add(CreateLabel("COLONY REQUEST BOARD", 25, VantrethPalette::Cream, true));
    card.Add(CreateLabel("Optional rotating goals for active colonies. New requests arrive every 24 hours.", 14,
                         HudColors::MutedText, false))
        .SetMargin(Side::Top, 5);
    rotation = &card.Add(CreateLabel("Next requests in 24h 00m", 14, VantrethPalette::Gold, true));
    rotation->SetMargin(Side::Top, 7);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(339).SetMargin(Side::Top, 18).SetShrink(0);
    for (int i = 0; i < static_cast<int>(cards.size()); ++i) BuildCard(row, i);
    StackUpright(row);
    AddCloseButton(card, "CLOSE", 120, 24, 20);
}

void HudRequestsPage::BuildCard(Element& row, int index)
{
    Element& root = ApplyCardStyle(row.Add<Element>());
    root.SetSize(276, 339).SetMargin(Side::Right, index < 2 ? 22 : 0).SetPaddings({17, 17, 17, 15}).SetShrink(0);
    const auto addText = [&root](float size, const Color& color, bool bold, float height) -> Label* {
        Label& label = root.Add(CreateLabel("", size, color, bold));
        label.SetShrinksToFit();
        label.SetHeight(height);
        return &label;
    };

    Card& card = cards[index];
    root.Add(CreateLabel(Fill("REQUEST {0}", index + 1), 14, VantrethPalette::Gold, true));
    card.Title = addText(18, VantrethPalette::Cream, true, 48);
    card.Title->SetMargin(Side::Top, 7);
    card.Description = addText(14, HudColors::MutedText, false, 64);
    card.Progress = &root.Add(CreateLabel("0 / 1", 14, VantrethPalette::Cream, true));
    card.Progress->SetMargin(Side::Top, 8);
    card.Bar = &AddBar(root, 10, 7, VantrethPalette::Gold);
    card.Reward = addText(14, HudColors::MutedText, false, 32);
    card.Reward->SetMargin(Side::Top, 10);
    card.Action = &HudCards::AddAction(root, "IN PROGRESS");
    card.Action->Clicked.Subscribe(hud, [this, index] { Claim(index); });
}

// ---- Showing

void HudRequestsPage::Open()
{
    if (hud.Game()->Requests) Show(HudClears::Everything);
}

void HudRequestsPage::Watch()
{
    const ColonyRequestSystem* board = hud.Game()->Requests;
    auto* button = static_cast<StableButton*>(hud.Find<HudDisclosure>()->Find(HudControl::RequestsButton));
    if (!board || !button || !hud.IsTimeForTexts()) return;
    const int ready = board->ReadyToClaimCount();
    const int remaining = board->RemainingCount();
    if (!shownCounts.Changes(ready, remaining)) return;
    SetTextIfChanged(button, ready > 0 ? Fill("REQUESTS\n{0} reward{0:|s} ready", ready)
                                       : Fill("REQUESTS\n{0} remaining", remaining));
}

void HudRequestsPage::Refresh()
{
    const ColonyRequestSystem* board = hud.Game()->Requests;
    if (!board || !hud.IsTimeForTexts()) return;
    SetTextIfChanged(rotation, "Next requests in " + board->RotationCountdown());
    const int count = static_cast<int>(std::min(cards.size(), board->Requests().size()));
    for (int i = 0; i < count; ++i) RefreshCard(i);
}

void HudRequestsPage::RefreshCard(int index)
{
    const ColonyRequestSystem& board = *hud.Game()->Requests;
    const ColonyRequestSaveData& request = board.Requests()[index];
    const Card& card = cards[index];
    SetTextIfChanged(card.Title, board.Title(index));
    SetTextIfChanged(card.Description, board.Description(index));
    SetTextIfChanged(card.Reward, "Reward: " + ColonyRequestSystem::RewardText(request.Kind));

    const int progress = board.Progress(index);
    SetTextIfChanged(card.Progress, Fill("{0} / {1}", progress, request.Target));
    const float done = static_cast<float>(progress) / static_cast<float>(std::max(1, request.Target));
    SetPercentWidthIfChanged(card.Bar, std::clamp(done, 0.0f, 1.0f) * 100);

    const bool isReady = !request.Claimed && progress >= request.Target;
    SetTextIfChanged(card.Action, request.Claimed ? "COLLECTED" : isReady ? "CLAIM REWARD" : "IN PROGRESS");
    HudCards::ShowAsReadyOrDone(card.Action, isReady, request.Claimed);
}

void HudRequestsPage::Claim(int index)
{
    ColonyRequestSystem* board = hud.Game()->Requests;
    if (!board) return;
    std::string message;
    board->Claim(index, message);
    hud.ShowToast(message);
    Close();
}
}
