#include "game/hud/panels/HudStorePage.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/ui/ScrollView.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float CardHeight = 322;
constexpr const char* TabNames[] = {"SETTLERS", "BOOSTS", "RESOURCES"};
}

void HudStorePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({29, 24, 29, 20});
    card.Add(CreateLabel("COLONY STORE", 26, VantrethPalette::Cream, true));
    subtitle = &HudCards::AddText(card, "", 16, VantrethPalette::Cream, false, 21, 7);

    gift = &card.Add(CreateButton("DAILY BEACON DROP\nLoading today’s shipment...", 780, 54));
    gift->SetMargin(Side::Top, 12).SetShrink(0);
    gift->SetAccentEdge(Side::Left, 5, VantrethPalette::Gold);
    gift->Caption().SetShrinksToFit();
    gift->Clicked.Subscribe(hud, [this] { ClaimGift(); });

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(44).SetMargin(Side::Top, 15).SetShrink(0);
    for (int i = 0; i < CategoryCount; ++i)
    {
        tabs[i] = &row.Add(CreateButton(TabNames[i], 160, 44));
        tabs[i]->SetMargin(Side::Right, 10);
        tabs[i]->Clicked.Subscribe(hud, [this, i] { ShowCategory(static_cast<Category>(i)); });
    }

    cards = &card.Add<ScrollView>(ScrollView::Axis::Across);
    cards->SetBarShown(false).SetName("StoreOfferScroll").SetHeight(CardHeight).SetMargin(Side::Top, 15);
    cards->SetShrink(0).SetClips();
    cards->Content().SetRow();

    HudCards::AddText(card,
                      "Development purchase simulator • No billing or charges • Real store connection comes before "
                      "release",
                      14, HudColors::MutedText, false, 20, 18);
    AddCloseButton(card, "CLOSE", 120, 29, 20);
}

void HudStorePage::Open()
{
    ShowCategory(shown);
    Show(HudClears::Placement);
}

// ---- Offers

std::vector<HudStorePage::Offer> HudStorePage::Offers(Category category) const
{
    if (category == Boosts)
        return {{"Harvest Surge", "A focused push for every gatherer.", "+30% gathering • 2 hours", "$4.99",
                 "Activates when claimed", "boost_harvest", Hex("D9945C"), ""},
                {"Workshop Momentum", "Move queued Workshop projects faster.", "+25% workshop speed • 2 hours", "$4.99",
                 "Activates when claimed", "boost_workshop", Hex("D7B35E"), ""},
                {"Frontier Ward", "Extra protection against dangerous wildlife.", "-35% predator damage • 24 hours",
                 "$7.99", "Cannot prevent all injuries", "boost_frontier", Hex("7D93A8"), ""}};
    if (category == Resources)
        return {{"Starter Supplies", "Everything needed for early expansion.",
                 "1,000 wood • 600 stone • 300 food • 150 water", "$4.99", "Delivered to storage", "resources_starter",
                 Hex("75A58A"), ""},
                {"Builder Cache", "A large shipment for serious growth.", "4,000 wood • 2,500 stone • 250 water",
                 "$12.99", "Delivered to storage", "resources_builder", Hex("A97854"), ""},
                {"Frontier Stockpile", "A major supply drop for a growing town.", "10,000 mixed resources", "$24.99",
                 "Includes food and refined goods", "resources_frontier", Hex("9A7EB0"), ""}};

    std::vector<Offer> offers;
    ColonyStoreSystem* const store = hud.Game()->Store;
    if (!store) return offers;
    for (const RotatingSettlerOffer& settler : store->CurrentSettlerOffers())
        offers.push_back({settler.DisplayName, settler.Title,
                          ColonyStoreSystem::BonusLabel(settler.BonusKind, settler.BonusPercent), settler.Price,
                          Fill("Permanent  |  Est. {0:N0} gold value", settler.GoldValue), settler.OfferId,
                          settler.Accent, ColonyStoreSystem::RarityName(settler.Rarity)});
    return offers;
}

std::string HudStorePage::SettlersSubtitle() const
{
    const ColonyStoreSystem* store = hud.Game()->Store;
    if (!store) return "The daily settler roster is loading.";
    return Fill("New settlers in {0}  |  {1} owned  |  Future market ready", store->RosterRefreshCountdown(),
                store->OwnedSettlerCount());
}

void HudStorePage::ShowCategory(Category category)
{
    const ColonyStoreSystem* store = hud.Game()->Store;
    if (shown != category) cards->SetScrollOffset(0);
    shown = category;
    for (int i = 0; i < CategoryCount; ++i) SetTabState(tabs[i], i == category);

    if (category == Settlers)
    {
        shownRosterDay = store ? store->RosterUtcDay() : -1;
        SetTextIfChanged(subtitle, SettlersSubtitle());
    }
    else
        SetTextIfChanged(subtitle, category == Boosts
                                       ? "Timed boosts help the colony progress faster when you choose."
                                       : "Optional resource packs for builders who want an immediate head start.");

    cards->Content().Clear();
    const std::vector<Offer> offers = Offers(category);
    for (const Offer& offer : offers) AddCard(offer, &offer == &offers.back());
}

void HudStorePage::AddCard(const Offer& offer, bool isLast)
{
    const bool isSettler = !offer.Badge.empty();
    Element& card = HudCards::AddAccentCard(cards->Content(), offer.Accent, 245, CardHeight, isLast ? 0 : 22);
    card.SetPaddings({16, 12, 16, 10}).SetClips();
    if (isSettler) HudCards::AddText(card, offer.Badge, 14, offer.Accent, true, 17).SetSingleLine();
    HudCards::AddText(card, offer.Name, isSettler ? 18 : 20, VantrethPalette::Cream, true, isSettler ? 23 : 44,
                      isSettler ? 2 : 0);
    HudCards::AddText(card, offer.Description, 14, VantrethPalette::Cream, false, 36, 6);
    HudCards::AddText(card, offer.Bonus, isSettler ? 14 : 15, offer.Accent, true, 38, 5);
    HudCards::AddText(card, offer.Price, isSettler ? 20 : 22, VantrethPalette::Cream, true, 29, 10).SetSingleLine();
    HudCards::AddText(card, offer.Note, 14, HudColors::MutedText, false, 20, 4).SetSingleLine();

    const ColonyStoreSystem* store = hud.Game()->Store;
    const bool isOwned = store && store->IsOwned(offer.ProductId);
    const char* caption = isSettler ? "RECRUIT" : "BUY";
    StableButton& button = HudCards::AddAction(card, isOwned ? "OWNED  |  ACTIVE" : caption, 44);
    SetButtonOpen(&button, store && !isOwned);
    button.Clicked.Subscribe(hud, [this, productId = offer.ProductId] { Purchase(productId); });
}

void HudStorePage::Purchase(const std::string& productId)
{
    ColonyStoreSystem* const store = hud.Game()->Store;
    if (!store) return hud.ShowToast("The store is still loading.");
    if (Time::Unscaled() < replacedAt + SecondsToNotice) return hud.ShowToast(ColonyStoreSystem::ExpiredRoster);
    std::string message;
    const bool isDone = store->TrySimulatePurchase(productId, message);
    hud.ShowToast(message);
    if (!isDone) return;
    // Whoever taps twice pays once. The button doesn't outlive this call, so it can't take its handler through Once.
    hud.GuardTappedSpot();
    ShowCategory(shown);
    hud.QueueHardInterfaceRefresh();
}

// ---- The daily gift, and the day's roster

void HudStorePage::Refresh()
{
    const ColonyStoreSystem* store = hud.Game()->Store;
    if (!store || !hud.IsTimeForTexts()) return;

    RefreshGift();
    if (shown != Settlers) return;
    if (shownRosterDay == store->RosterUtcDay()) SetTextIfChanged(subtitle, SettlersSubtitle());
    // Never under a finger: it would recruit somebody else.
    else if (!VantrethHud::IsFingerDown())
    {
        ShowCategory(Settlers);
        replacedAt = Time::Unscaled();
    }
}

void HudStorePage::RefreshGift()
{
    const ColonyStoreSystem& store = *hud.Game()->Store;
    const bool isReady = store.DailyGiftReady();
    SetTextIfChanged(gift, isReady ? Fill("DAILY BEACON DROP  •  READY  •  DAY {0}/7\n{1}  •  Free  •  No ad",
                                          store.DailyGiftDay(), store.DailyGiftPreview())
                                   : Fill("DAILY BEACON DROP  •  COLLECTED  •  DAY {0}/7\nNext shipment in {1}",
                                          store.DailyGiftDay(), store.DailyGiftCountdown()));
    SetButtonOpen(gift, isReady, true);
}

void HudStorePage::ClaimGift()
{
    ColonyStoreSystem* const store = hud.Game()->Store;
    if (!store) return hud.ShowToast("The supply drop is still loading.");
    std::string message;
    const bool isDone = store->TryClaimDailyGift(message);
    hud.ShowToast(message);
    hud.AskForTexts();
    RefreshGift();
    if (isDone) hud.QueueHardInterfaceRefresh();
}
}
