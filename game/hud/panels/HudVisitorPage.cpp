#include "game/hud/panels/HudVisitorPage.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudEventPage.h"
#include "game/hud/panels/HudExpeditionPage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/visitors/VisitorSystem.h"

#include <algorithm>
#include <utility>

namespace Vantreth
{
using namespace HudWidgets;

void HudVisitorPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 22, 26, 22});
    card.Add(CreateLabel("TRAIL WATCH", 25, VantrethPalette::Cream, true));
    card.Add(CreateLabel("Welcome survivors through conversation, care, and trust.", 14, HudColors::MutedText, false))
        .SetMargin(Side::Top, 4);
    AddCloseButton(card, "CLOSE", 120, 26, 20);

    Element& block = ApplyCardStyle(card.Add<Element>());
    block.SetHeight(363).SetMargin(Side::Top, 18).SetPaddings({22, 18, 22, 16}).SetShrink(0);
    name = &block.Add(CreateLabel("THE TRAIL IS QUIET", 24, VantrethPalette::Cream, true));
    details = &block.Add(CreateLabel("", 14, HudColors::MutedText, false));
    details->SetShrinksToFit();
    details->SetHeight(62).SetMargin(Side::Top, 8);
    window = &block.Add(CreateLabel("", 14, HudColors::MutedText, false));
    window->SetHeight(28);
    trust = &block.Add(CreateLabel("", 14, VantrethPalette::Cream, true));
    trust->SetMargin(Side::Top, 4);
    trustBar = &AddBar(block, 12, 8, VantrethPalette::Gold);
    Label& hint =
        block.Add(CreateLabel(Fill("Talk to learn their story or share food to show the colony can care for them. "
                                   "At {0} trust, set aside {1} food and invite them to stay.",
                                   VisitorSystem::TrustToInvite, VisitorSystem::WelcomeFood),
                              14, HudColors::MutedText, false));
    hint.SetShrinksToFit();
    hint.SetHeight(45).SetMargin(Side::Top, 10);

    Element& row = block.Add<Element>();
    row.SetRow().SetMargin(Side::Top, 10).SetShrink(0);
    const auto addButton = [&](const std::string& caption, float width, bool (VisitorSystem::*act)(std::string&)) {
        StableButton& button = row.Add(CreateButton(caption, width, 50));
        button.SetMargin(Side::Right, 8);
        button.Clicked.Subscribe(hud, [this, act] { Act(act); });
        return &button;
    };
    talk = addButton(Fill("TALK\n+{0} trust", VisitorSystem::TalkTrust), 160, &VisitorSystem::TryTalk);
    food = addButton(Fill("OFFER FOOD\n{0} food - +{1} trust", VisitorSystem::MealFood, VisitorSystem::MealTrust), 190,
                     &VisitorSystem::TryOfferFood);
    invite = addButton("INVITE TO COLONY", 215, &VisitorSystem::TryInvite);
    sendAway = addButton("SEND AWAY", 115, &VisitorSystem::SendAway);
    sendAway->SetMargin(Side::Right, 0);

    StableButton& scouts =
        block.Add(CreateButton("SCOUT EXPEDITIONS  -  Assign a resident to explore beyond the boundary", 704, 38));
    EnsurePrimaryTouchTarget(&scouts, 704, 38);
    scouts.SetMargin(Side::Top, 8);
    scouts.Clicked.Subscribe(hud, [this] {
        Hide();
        hud.Find<HudExpeditionPage>()->Propose(selected);
        hud.Open(HudOverlay::Expedition);
    });
}

// ---- Showing

void HudVisitorPage::Open()
{
    selected = hud.SelectedSettler();
    Show(HudClears::Everything);
}

void HudVisitorPage::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    const VisitorSystem* visitors = hud.Game()->Visitors;
    if (visitors && visitors->HasActiveVisitor()) RefreshVisitor(*visitors);
    else RefreshQuietTrail(visitors);
    RefreshActions(visitors);
}

void HudVisitorPage::RefreshVisitor(const VisitorSystem& visitors)
{
    const std::string& who = visitors.VisitorName();
    const std::string trait = visitors.TraitName();
    const int points = FloorToInt(visitors.Trust());
    SetTextIfChanged(name, Fill("{0} - {1}", ToUpper(who), ToUpper(trait)));
    SetTextIfChanged(details, Fill("{0} reached the firelight alone and is deciding whether this colony feels safe.\n"
                                   "Specialty: {1} - {2}",
                                   who, trait, visitors.TraitBonus()));
    SetTextIfChanged(talk, Fill("TALK\n+{0} trust", visitors.TalkGain()));
    SetTextIfChanged(window, Fill("Welcome window: {0} remaining", visitors.TimeRemaining()));
    SetTextIfChanged(trust, Fill("WELCOME TRUST  {0} / {1}", points, VisitorSystem::TrustToInvite));
    SetPercentWidthIfChanged(trustBar,
                             std::clamp(static_cast<float>(points) / VisitorSystem::TrustToInvite, 0.0f, 1.0f) * 100);
}

void HudVisitorPage::RefreshQuietTrail(const VisitorSystem* visitors)
{
    SetTextIfChanged(name, "THE TRAIL IS QUIET");
    SetTextIfChanged(details,
                     "Scouts are watching the road for survivors. A new visitor can be welcomed with talk and food.");
    SetTextIfChanged(window, visitors ? "Next trail report in " + visitors->ArrivalCountdown() : "");
    SetTextIfChanged(trust, "WELCOME TRUST  -");
    SetPercentWidthIfChanged(trustBar, 0);
}

void HudVisitorPage::RefreshActions(const VisitorSystem* visitors)
{
    const int meals = hud.Game()->Inventory->Get(ResourceKind::Food);
    const bool isSomebodyThere = visitors && visitors->HasActiveVisitor();
    const bool isWon = isSomebodyThere && visitors->CanInvite();
    SetTextIfChanged(invite, isWon ? Fill("INVITE TO COLONY\nReady - costs {0} food", VisitorSystem::WelcomeFood)
                                   : Fill("INVITE TO COLONY\nNeeds {0} trust", VisitorSystem::TrustToInvite));

    SetButtonOpen(talk, isSomebodyThere);
    SetButtonOpen(food, isSomebodyThere && meals >= VisitorSystem::MealFood && visitors->Trust() < 100);
    SetButtonOpen(invite, isWon && meals >= VisitorSystem::WelcomeFood, true);
    SetButtonOpen(sendAway, isSomebodyThere);
}

void HudVisitorPage::Act(bool (VisitorSystem::*act)(std::string& message))
{
    VisitorSystem* visitors = hud.Game()->Visitors;
    if (!visitors) return;
    std::string message;
    (visitors->*act)(message);
    hud.ShowToast(message);
    comesBack = true;
    Close();
}

// A postponed decision has let the survivor go first.
void HudVisitorPage::OnClosed()
{
    if (!std::exchange(comesBack, false)) hud.Find<HudEventPage>()->Recall();
}
}
