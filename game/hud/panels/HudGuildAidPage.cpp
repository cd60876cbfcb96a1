#include "game/hud/panels/HudGuildAidPage.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color StripColor{0.055f, 0.105f, 0.085f, 1};
}

// ---- Building

void HudGuildAidPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 22, 25, 18});
    card.Add(CreateLabel("GUILD AID NETWORK", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "Answer nearby survivor calls to earn favour and strengthen the Beacon.", 14,
                                 HudColors::MutedText, false, 42, 5);
    // It ends before the close button.
    summary->SetMargin(Side::Right, 135);
    AddCloseButton(card, "CLOSE", 120, 25, 20);

    Element& list = card.Add<Element>();
    list.SetHeight(276).SetMargin(Side::Top, 8).SetShrink(0);
    for (int i = 0; i < static_cast<int>(calls.size()); ++i) BuildCall(list, i);
    BuildEndeavour(card);

    card.Add(CreateLabel("Neighbouring camps are simulated; other players don't see these contributions.", 14,
                         HudColors::MutedText, false))
        .SetAbsolute()
        .SetLeft(25)
        .SetBottom(13);
}

void HudGuildAidPage::Reshape()
{
    // The buttons stand below the text instead of beside it.
    strip->SetMargin(Side::Bottom, IsNarrow() ? 20 : 0).SetWrap(IsNarrow()).SetHeight(IsNarrow() ? 154 : 104);
    endeavour->SetWidth(IsNarrow() ? 640 : 475);
    for (StableButton* button : {endeavourButton, suppliesButton}) button->SetGrow(IsNarrow() ? 1 : 0);
}

void HudGuildAidPage::BuildCall(Element& list, int index)
{
    Element& row = ApplyCardStyle(list.Add<Element>());
    row.SetRow().SetAlignItems(Align::Center).SetHeight(84).SetMargin(Side::Bottom, 8).SetShrink(0);
    row.SetPadding(Side::Left, 18).SetPadding(Side::Right, 12);

    Call& call = calls[index];
    call.Text = &HudCards::AddText(row, "Listening for a survivor signal...", 14, VantrethPalette::Cream, false, 68);
    call.Text->SetTextAlignment(TextAlignment::MiddleLeft).SetWidth(675).SetShrink(1);
    call.Action = &row.Add(CreateButton("SEND AID", 230, 58));
    call.Action->SetShrink(0);
    call.Action->Clicked.Subscribe(hud, [this, index] { SendAid(index); });
}

void HudGuildAidPage::BuildEndeavour(Element& card)
{
    strip = &card.Add<Element>();
    strip->SetRow().SetAlignItems(Align::Center).SetMargin(Side::Top, 12).SetShrink(0);
    strip->SetPadding(Side::Left, 18).SetPadding(Side::Right, 12).SetBackground(StripColor).SetCornerRadius(7);
    endeavour = &HudCards::AddText(*strip, "Reciprocal supplies become stronger as guild favour grows.", 14,
                                   HudColors::MutedText, false, 76);
    endeavour->SetTextAlignment(TextAlignment::MiddleLeft);
    endeavourButton = &strip->Add(CreateButton("GUILD ENDEAVOUR", 210, 62));
    endeavourButton->SetMargin(Side::Right, 10);
    endeavourButton->Clicked.Subscribe(hud, [this] { Give(&BeaconNetworkSystem::TryClaimGuildMobilization); });
    suppliesButton = &strip->Add(CreateButton("REQUEST SUPPLIES", 210, 62));
    suppliesButton->Clicked.Subscribe(hud, [this] { Give(&BeaconNetworkSystem::TryRequestGuildAid); });
}

// ---- Showing

void HudGuildAidPage::Open()
{
    if (hud.Game()->Beacon) Show(HudClears::Nothing);
}

void HudGuildAidPage::Watch()
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild || !hud.IsTimeForTexts()) return;
    guild->RefreshGuildAidIfDue();
    guild->RefreshGuildMobilizationIfDue();
}

void HudGuildAidPage::Refresh()
{
    const BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild || !hud.Game()->Inventory || !hud.IsTimeForTexts()) return;
    SetTextIfChanged(summary, Fill("{0}  -  favour {1}  -  {2} call{2:|s} answered  -  new calls in {3}",
                                   ToUpper(guild->GuildName()), guild->GuildFavor(), guild->GuildAidContributions(),
                                   guild->AidRefreshCountdown()) +
                                  "\nEvery response adds 5 shared Beacon progress; each 3-response streak earns 2 "
                                  "embers.");
    const int count = static_cast<int>(std::min(calls.size(), guild->AidRequests().size()));
    for (int i = 0; i < count; ++i) RefreshCall(*guild, i);
    RefreshEndeavour(*guild);
    RefreshSupplies(*guild);
}

void HudGuildAidPage::RefreshCall(const BeaconNetworkSystem& guild, int index)
{
    const GuildAidProfile& camp = guild.AidRequests()[index];
    const Call& call = calls[index];
    const std::string goods = ToUpper(ColonyLogisticsSystem::ShortName(camp.Kind));
    SetTextIfChanged(call.Text,
                     Fill("{0}  -  NEEDS {1} {2}\n", ToUpper(camp.CampName), camp.Amount, goods) +
                         Fill("{0}\nReward: {1} guild favour + 5 Beacon progress", camp.Story, camp.FavorReward));

    const bool isSent = guild.IsAidSent(index);
    const bool isShort = hud.Game()->Inventory->Get(camp.Kind) < camp.Amount;
    if (isSent) SetTextIfChanged(call.Action, "AID DELIVERED\nNext rotation");
    else if (isShort) SetTextIfChanged(call.Action, Fill("NEED {0} {1}", camp.Amount, goods));
    else SetTextIfChanged(call.Action, Fill("SEND {0} {1}\nHelp neighbours", camp.Amount, goods));
    HudCards::ShowAsReadyOrDone(call.Action, !isSent && !isShort && guild.HasGuild(), isSent);
}

void HudGuildAidPage::RefreshEndeavour(const BeaconNetworkSystem& guild)
{
    SetTextIfChanged(endeavour,
                     Fill("GUILD ENDEAVOUR  -  {0}\n{1}  Ends in {2}\n", guild.GuildMobilizationName(),
                          guild.GuildMobilizationDescription(), guild.GuildMobilizationCountdown()) +
                         Fill("Network strength {0}/4 improves requested supplies.", guild.NetworkTier() + 1));

    const bool isClaimed = guild.GuildMobilizationRewardClaimed();
    const bool isReady = guild.HasGuild() && guild.GuildMobilizationComplete() && !isClaimed;
    if (!guild.HasGuild()) SetTextIfChanged(endeavourButton, "ENDEAVOUR\nGuild required");
    else if (isClaimed) SetTextIfChanged(endeavourButton, "ENDEAVOUR DONE\n" + guild.GuildMobilizationCountdown());
    else if (isReady) SetTextIfChanged(endeavourButton, "CLAIM ENDEAVOUR\nReward ready");
    else
        SetTextIfChanged(endeavourButton, Fill("{0}\n{1}/{2}", ToUpper(guild.GuildMobilizationName()),
                                               guild.GuildMobilizationProgress(), guild.GuildMobilizationTarget()));
    // Also before it is done: the answer says how far it is.
    if (isClaimed) HudCards::ShowAsReadyOrDone(endeavourButton, false, true);
    else SetButtonOpen(endeavourButton, guild.HasGuild(), isReady);
}

void HudGuildAidPage::RefreshSupplies(const BeaconNetworkSystem& guild)
{
    const bool canRequest = guild.CanRequestGuildAid();
    SetTextIfChanged(suppliesButton, canRequest ? "REQUEST SUPPLIES\nSignal is ready"
                                                : "NETWORK RESTING\n" + guild.AidRequestCountdown());
    HudCards::ShowAsReady(suppliesButton, guild.HasGuild() && canRequest);
}

// ---- Helping

void HudGuildAidPage::SendAid(int index)
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild) return;
    std::string message;
    guild->TrySendGuildAid(index, message);
    ShowAnswer(message);
}

void HudGuildAidPage::Give(Order order)
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild) return;
    std::string message;
    (guild->*order)(message);
    ShowAnswer(message);
}

void HudGuildAidPage::ShowAnswer(const std::string& message)
{
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
}
}
