#include "game/hud/panels/HudTradePage.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color ExchangeColor{0.04f, 0.075f, 0.062f, 1};
}

// ---- Building

void HudTradePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 22, 25, 22});
    card.Add(CreateLabel("TRAVELLING GOLD TRADER", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "A rotating merchant buys colony goods for gold and sells practical stock.", 14,
                                 HudColors::MutedText, false, 18, 5);
    // It ends before the close button.
    summary->SetHeight(Automatic).SetMinHeight(18).SetMargin(Side::Right, 135);
    AddCloseButton(card, "CLOSE", 120, 25, 20);

    row = &card.Add<Element>();
    row->SetRow().SetHeight(384).SetMargin(Side::Top, 18).SetShrink(0);
    for (int i = 0; i < static_cast<int>(cards.size()); ++i) BuildCard(*row, i);
    StackUpright(*row);

    card.Add(
            CreateLabel("Sell the first rotating lot to earn gold, then spend gold on supplies you need. No real-money "
                        "purchase is required.",
                        14, HudColors::MutedText, false))
        .SetAbsolute()
        .SetLeft(25)
        .SetRight(25)
        .SetBottom(15);
}

// Above the lines at the foot.
void HudTradePage::Reshape() { row->SetMargin(Side::Bottom, IsNarrow() ? 38 : 0); }

void HudTradePage::BuildCard(Element& row, int index)
{
    Element& root = ApplyCardStyle(row.Add<Element>());
    root.SetSize(318, 370).SetMargin(Side::Right, index < 2 ? 18 : 0).SetPaddings({18, 17, 18, 18}).SetShrink(0);

    Card& card = cards[index];
    root.Add(CreateLabel(Fill("TRADER OFFER {0}", index + 1), 14, VantrethPalette::Gold, true));
    card.Name = &HudCards::AddText(root, "Scouting trade route...", 21, VantrethPalette::Cream, true, 59, 8);
    card.Story = &HudCards::AddText(root, "", 16, HudColors::MutedText, false, 74, 4);
    card.Exchange = &HudCards::AddText(root, "", 17, VantrethPalette::Cream, true, 78, 8);
    card.Exchange->SetTextAlignment(TextAlignment::MiddleCenter).SetBackground(ExchangeColor).SetCornerRadius(7);
    card.Action = &HudCards::AddAction(root, "TRADE", 56);
    card.Action->Clicked.Subscribe(hud, [this, index] { Trade(index); });
}

// ---- Showing

void HudTradePage::Open()
{
    const TradeCaravanSystem* caravan = hud.Game()->Trade;
    if (!caravan || !caravan->TradersUnlocked())
        return hud.ShowToast("Caravans arrive after the tutorial and three completed colony buildings.");
    shownCycle = caravan->Cycle();
    replacedAt = -SecondsToNotice;
    Show(HudClears::Everything);
}

void HudTradePage::Refresh()
{
    const TradeCaravanSystem* caravan = hud.Game()->Trade;
    const ResourceInventory* inventory = hud.Game()->Inventory.get();
    if (!caravan || !inventory || !hud.IsTimeForTexts()) return;
    if (shownCycle != caravan->Cycle()) replacedAt = Time::Unscaled();
    shownCycle = caravan->Cycle();
    SetTextIfChanged(
        summary, Fill("{0}  -  {1} GOLD  -  {2} REP {3}  -  ", ToUpper(caravan->TraderName()),
                      inventory->Get(ResourceKind::Gold), ToUpper(caravan->ReputationRank()), caravan->Reputation()) +
                     Fill("{0}% discount  -  {1} trade{1:|s}  -  new stock in {2}", caravan->DiscountPercent(),
                          caravan->TradesCompleted(), caravan->RefreshCountdown()));
    const int count = static_cast<int>(std::min(cards.size(), caravan->Offers().size()));
    for (int i = 0; i < count; ++i) RefreshCard(*caravan, i);
}

void HudTradePage::RefreshCard(const TradeCaravanSystem& caravan, int index)
{
    const TradeOffer& offer = caravan.Offers()[index];
    const Card& card = cards[index];
    const int cost = caravan.GetCost(index);
    const std::string price = ColonyLogisticsSystem::ShortName(offer.CostKind);
    SetTextIfChanged(card.Name, offer.Name);
    SetTextIfChanged(card.Story, offer.Story);
    SetTextIfChanged(card.Exchange, Fill("GIVE  {0} {1}\nRECEIVE  {2} {3}", cost, price, offer.RewardAmount,
                                         ColonyLogisticsSystem::ShortName(offer.RewardKind)));

    const bool isTraded = caravan.IsPurchased(index);
    const bool isShort = hud.Game()->Inventory->Get(offer.CostKind) < cost;
    if (isTraded) SetTextIfChanged(card.Action, "LOT TRADED\nReturns next rotation");
    else if (isShort) SetTextIfChanged(card.Action, Fill("NEED {0} {1}", cost, ToUpper(price)));
    else if (offer.RewardKind == ResourceKind::Gold) SetTextIfChanged(card.Action, "SELL GOODS\nEarn gold");
    else SetTextIfChanged(card.Action, "BUY WITH GOLD\nLimited stock");
    HudCards::ShowAsReadyOrDone(card.Action, !isTraded && !isShort, isTraded);
}

void HudTradePage::Trade(int index)
{
    TradeCaravanSystem* caravan = hud.Game()->Trade;
    if (!caravan) return;
    std::string message;
    const bool isSeen = shownCycle == caravan->Cycle() && Time::Unscaled() >= replacedAt + SecondsToNotice;
    if (isSeen) caravan->TryTrade(index, message);
    else message = "That caravan offer is no longer available.";
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
}
}
