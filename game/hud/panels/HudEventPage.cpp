#include "game/hud/panels/HudEventPage.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyEventSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

void HudEventPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 20, 26, 20});
    title = &card.Add(CreateLabel("COLONY DECISION", 25, VantrethPalette::Cream, true));
    source = &card.Add(CreateLabel("Awaiting a scout report", 14, VantrethPalette::Gold, true));
    source->SetMargin(Side::Top, 3);
    AddCloseButton(card, "DECIDE LATER", 145, 26, 18);

    story = &card.Add(CreateLabel("The colony is quiet.", 16, HudColors::MutedText, false));
    story->SetShrinksToFit();
    story->SetHeight(66).SetMargin(Side::Top, 10);
    record = &card.Add(CreateLabel("Decisions resolved 0", 14, HudColors::MutedText, false));
    record->SetHeight(24);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(270).SetMargin(Side::Top, 8).SetShrink(0);
    for (int i = 0; i < 2; ++i)
    {
        Element& block = ApplyCardStyle(row.Add<Element>());
        block.SetSize(369, 270).SetMargin(Side::Right, i == 0 ? 30 : 0).SetPaddings(16).SetShrink(0);

        Choice& choice = choices[i];
        choice.Name = &block.Add(CreateLabel("CHOICE", 18, VantrethPalette::Cream, true));
        choice.Description =
            &block.Add(CreateLabel("Consider a path for the colony.", 16, HudColors::MutedText, false));
        choice.Description->SetShrinksToFit();
        choice.Description->SetHeight(56).SetMargin(Side::Top, 7);
        choice.Outcome = &block.Add(CreateLabel("Outcome", 16, VantrethPalette::Gold, true));
        choice.Outcome->SetShrinksToFit();
        choice.Outcome->SetHeight(55);
        choice.Action = &HudCards::AddAction(block, "CHOOSE THIS PATH");
        choice.Action->Clicked.Subscribe(hud, [this, i] { Choose(i); });
    }
}

void HudEventPage::Open()
{
    const ColonyEventSystem* events = hud.Game()->ColonyEvents;
    if (!events || !events->HasActiveEvent()) return hud.OpenVisitor();
    Show(HudClears::Everything);
}

void HudEventPage::OnClosed()
{
    const ColonyEventSystem* events = hud.Game()->ColonyEvents;
    if (events && events->HasActiveEvent()) postponedAfter = events->ResolvedCount();
}

bool HudEventPage::IsPostponed() const
{
    const ColonyEventSystem* events = hud.Game()->ColonyEvents;
    return events && events->HasActiveEvent() && events->ResolvedCount() == postponedAfter;
}

void HudEventPage::Refresh()
{
    const ColonyEventSystem* events = hud.Game()->ColonyEvents;
    const ColonyEventDefinition* decision = events ? events->ActiveEvent() : nullptr;
    if (!decision) return Close();
    if (!hud.IsTimeForTexts()) return;

    SetTextIfChanged(title, ToUpper(decision->Title));
    SetTextIfChanged(source, "COLONY DECISION  -  " + ToUpper(decision->Source));
    SetTextIfChanged(story, decision->Story);
    SetTextIfChanged(record, Fill("Decisions resolved {0}  -  This report remains available until you choose.",
                                  events->ResolvedCount()));
    for (int i = 0; i < 2; ++i)
    {
        const ColonyEventChoice& offered = decision->Choices[i];
        const Choice& choice = choices[i];
        SetTextIfChanged(choice.Name, ToUpper(offered.Name));
        SetTextIfChanged(choice.Description, offered.Description);
        SetTextIfChanged(choice.Outcome, offered.OutcomePreview);

        std::string requirement;
        const bool isPossible = events->CanChoose(i, requirement);
        SetTextIfChanged(choice.Action, isPossible ? "CHOOSE THIS PATH" : ToUpper(requirement));
        SetButtonOpen(choice.Action, isPossible, true);
    }
}

void HudEventPage::Choose(int choice)
{
    ColonyEventSystem* events = hud.Game()->ColonyEvents;
    if (!events) return;
    std::string message;
    events->TryChoose(choice, message);
    hud.ShowToast(message);
    Close();
}
}
