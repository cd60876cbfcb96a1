#include "game/hud/panels/HudRosterPage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/HudResidentTexts.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color AwayColor = Hex("7D93A8");
constexpr float UsualWarmth = 82;
constexpr float DetailsHeight = 104;
// How much tension takes away from what two can do together.
constexpr float TensionWeight = 0.7f;
constexpr float NoticeableTension = 20;
}

// ---- Building

void HudRosterPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 22, 26, 18});
    title = &card.Add(CreateLabel("COLONY ROSTER", 27, VantrethPalette::Cream, true));
    summary =
        &HudCards::AddText(card, "Every resident is a person, not a number.", 14, HudColors::MutedText, false, 38, 10);

    AddCloseButton(card, "CLOSE", 120, 26, 20);
    const struct
    {
        const char* Caption;
        float Width, Right;
        HudChronicleView View;
    } views[] = {{"SOCIAL BONDS", 160, 161, HudChronicleView::Bonds},
                 {"FIELD GUIDE", 145, 336, HudChronicleView::Wildlife},
                 {"COLONY LEGACY", 150, 496, HudChronicleView::Legacy}};
    for (const auto& view : views)
    {
        StableButton& button = card.Add(CreateButton(view.Caption, view.Width, 44));
        button.SetAbsolute().SetRight(view.Right).SetTop(20);
        button.Clicked.Subscribe(hud, [this, wanted = view.View] {
            Hide();
            hud.Find<HudChroniclePage>()->OpenAt(wanted);
        });
    }

    list = &card.Add<ScrollView>();
    list->SetHeight(465).SetMargin(Side::Top, 2).SetShrink(0).SetClips();
    list->Content().SetRow().SetWrap();
}

void HudRosterPage::Reshape()
{
    // Below the buttons instead of beside them.
    title->SetMargin(Side::Top, IsNarrow() ? 54 : 0);
    list->SetHeight(IsNarrow() ? 870 : 465);
    if (IsOpen()) BuildCards();
}

void HudRosterPage::BuildCards()
{
    list->Content().Clear();
    cards.clear();
    const auto& residents = hud.Game()->Settlers();
    cards.reserve(residents.size());
    for (std::size_t i = 0; i < residents.size(); ++i)
        if (residents[i]) AddCard(*residents[i], i % 2 == 0);
    StackUpright(list->Content());
    // What somebody does takes one line or two. Whoever reads further down must not see the list jump.
    for (const Card& card : cards) card.Details->SetHeight(DetailsHeight);
}

void HudRosterPage::AddCard(SettlerAgent& resident, bool isLeft)
{
    Element& root = ApplyCardStyle(list->Content().Add<Element>());
    root.SetSize(475, 206).SetPaddings({16, 13, 16, 12}).SetShrink(0);
    root.SetMargin(Side::Right, isLeft ? 16 : 0).SetMargin(Side::Bottom, 16);
    root.SetBorder(Side::Top, 6)
        .SetBorderColor(Side::Top, resident.IsOnExpedition() ? AwayColor : VantrethPalette::Gold);

    Label& title = HudCards::AddText(root, "", 15, VantrethPalette::Cream, true, 20);
    Label& details = HudCards::AddText(root, "", 14, HudColors::MutedText, false, DetailsHeight);
    Element& row = root.Add<Element>();
    row.SetRow().SetHeight(44).SetMargin(Side::Top, 6).SetShrink(0);
    const auto add = [&](const char* caption, float width, void (HudRosterPage::*act)(SettlerAgent*)) {
        StableButton& button = row.Add(CreateButton(caption, width, 44));
        button.SetMargin(Side::Right, 8).SetGrow(IsNarrow() ? 1 : 0);
        button.Caption().SetShrinksToFit();
        button.Clicked.Subscribe(hud, [this, act, who = Handle<SettlerAgent>(&resident)] {
            if (who) (this->*act)(who);
        });
        return &button;
    };
    StableButton* select = add("SELECT / COMMAND", 140, &HudRosterPage::Command);
    StableButton* profile = add("VIEW PROFILE", 135, &HudRosterPage::OpenProfile);
    add("ROUTINE", 145, &HudRosterPage::OpenRoutine)->SetGrow(1).SetMargin(Side::Right, 0);
    cards.push_back({&resident, &title, &details, select, profile});
}

// ---- Showing

void HudRosterPage::Open()
{
    BuildCards();
    Show(HudClears::Everything);
}

void HudRosterPage::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    const auto& residents = hud.Game()->Settlers();
    const auto count = static_cast<std::size_t>(
        std::ranges::count_if(residents, [](const Handle<SettlerAgent>& resident) { return resident.Get(); }));
    // A tap that has begun keeps its card.
    if (count != cards.size() && !VantrethHud::IsFingerDown()) BuildCards();

    SetTextIfChanged(summary, SummaryText(count));
    for (const Card& card : cards)
        if (card.Resident) RefreshCard(card);
}

std::string HudRosterPage::SummaryText(std::size_t residents) const
{
    const VantrethGame& game = *hud.Game();
    return Fill("{0} resident{0:|s}  -  colony morale {1} {2}%  -  average warmth {3}%  -  {4} ill\n", residents,
                game.Welfare ? game.Welfare->MoraleName() : "", game.Welfare ? RoundToInt(game.Welfare->Approval()) : 0,
                RoundToInt(game.Warmth ? game.Warmth->AverageResidentWarmth() : UsualWarmth),
                game.Services ? game.Services->IllResidentCount() : 0) +
           game.Residents->HousingSummary() + ". Select a resident for direct orders or their profile.";
}

std::string HudRosterPage::PartnerText(const SettlerAgent& resident) const
{
    const ResidentRelationshipSystem* bonds = hud.Game()->Relationships;
    const SettlerAgent* partner = bonds ? bonds->GetPartner(resident) : nullptr;
    if (!partner) return "No social partner";

    const float bond = bonds->GetBond(resident, *partner);
    const float tension = bonds->GetTension(resident, *partner);
    const bool isConflict = bonds->HasUnresolvedConflict(resident, *partner);
    std::string text = partner->DisplayName() + " - " + bonds->StateName(bond, tension, isConflict);
    const int teamwork = bonds->TeamworkBonusPercent(bond - tension * TensionWeight);
    if (teamwork >= 1) text += Fill(" (+{0}% nearby work)", teamwork);
    if (tension >= NoticeableTension) text += Fill(" - tension {0}%", RoundToInt(tension));
    return text;
}

void HudRosterPage::RefreshCard(const Card& card) const
{
    const SettlerAgent& resident = *card.Resident;
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    SetTextIfChanged(card.Title, Fill("{0}   LEVEL {1}   {2}", ToUpper(resident.DisplayName()), resident.Level(),
                                      ToUpper(resident.TraitName())));
    SetTextIfChanged(card.Details,
                     Fill("{0}  -  {1}\n", HudResidentTexts::ActivityCaption(resident.PresentedActivity()),
                          resident.HealthCondition()) +
                         Fill("Food {0}%  -  Water {1}%  -  Warmth {2}%  -  Mood {3} {4}%\n",
                              RoundToInt(resident.Hunger()), RoundToInt(resident.Thirst()),
                              RoundToInt(resident.Warmth()), resident.MoodName(), RoundToInt(resident.MoodScore())) +
                         Fill("Comfort {0}%  -  Social {1}%  -  Safety {2}%\n", RoundToInt(resident.Comfort()),
                              RoundToInt(resident.SocialNeed()), RoundToInt(resident.Safety())) +
                         Fill("{0}  -  Duty {1}\n", resident.CurrentScheduleSummary(),
                              HudResidentTexts::DutyWord(resident.WorkFocus())) +
                         Fill("Why: {0}  -  {1}  -  {2}", resident.WorkReadinessReason(),
                              housing ? housing->HomeSummary(resident) : "Sleeping outdoors", PartnerText(resident)));

    const bool isHere = !resident.IsOnExpedition();
    SetTextIfChanged(card.Select, isHere                  ? "SELECT / COMMAND"
                                  : resident.IsCaptured() ? "HELD CAPTIVE"
                                                          : "AWAY ON EXPEDITION");
    HudCards::ShowAsReady(card.Select, isHere);
    SetTextIfChanged(card.Profile, resident.CanChangeName() ? "PROFILE\nName & gear" : "PROFILE\nGear & skills");
}

// ---- What the player does with somebody

void HudRosterPage::Command(SettlerAgent* resident)
{
    Close();
    hud.SelectSettler(resident);
    hud.Game()->Inspection->FocusCameraOn(resident);
}

void HudRosterPage::OpenProfile(SettlerAgent* resident)
{
    // Without the prompt for orders, which would lie over the next page.
    hud.SelectSettler(resident, false);
    Hide();
    hud.Open(HudOverlay::ResidentProfile);
}

void HudRosterPage::OpenRoutine(SettlerAgent* resident)
{
    hud.SelectSettler(resident, false);
    hud.Open(HudOverlay::ResidentPlanner);
}
}
