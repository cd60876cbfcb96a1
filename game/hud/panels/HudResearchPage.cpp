#include "game/hud/panels/HudResearchPage.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr int CardsInARow = 3;

int ProjectCount() { return static_cast<int>(ResearchSystem::Definitions().size()); }
const ResearchDefinition& Project(int index) { return ResearchSystem::Definitions()[static_cast<std::size_t>(index)]; }
int PercentOf(const ResearchSystem& research) { return WorkSites::Percent(research.ActiveProgress()); }

bool CanStart(const ResearchSystem& research, int index)
{
    return !research.HasActiveProject() && research.IsAvailable(index) && research.Insight() >= Project(index).Cost &&
           research.HasResearchTable();
}

bool CanStartAny(const ResearchSystem& research)
{
    for (int i = 0; i < ProjectCount(); ++i)
        if (CanStart(research, i)) return true;
    return false;
}

std::string StatusOf(const ResearchSystem& research, int index)
{
    const int missing = Project(index).Cost - research.Insight();
    if (research.IsComplete(index)) return "DISCOVERED - permanent bonus active";
    if (research.ActiveProjectIndex() == index)
        return Fill("IN PROGRESS - {0}% - {1}", PercentOf(research), research.ActiveWorkerName());
    if (!research.HasResearchTable()) return "Build a Research Table";
    if (!research.IsAvailable(index)) return research.RequirementText(index);
    if (missing > 0) return Fill("Need {0} more insight", missing);
    if (research.HasActiveProject()) return "Waiting for " + research.ActiveProjectName();
    return "Ready for resident-worked research";
}

std::string CaptionOf(const ResearchSystem& research, int index)
{
    if (research.IsComplete(index)) return "ACTIVE";
    if (research.ActiveProjectIndex() == index) return Fill("RESEARCHING - {0}%", PercentOf(research));
    if (research.IsAvailable(index)) return Fill("START PROJECT - {0} INSIGHT", Project(index).Cost);
    return "LOCKED";
}
}

// ---- Building

void HudResearchPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 20, 25, 20});
    card.Add(CreateLabel("COLONY RESEARCH", 25, VantrethPalette::Cream, true));
    summary = &card.Add(CreateLabel("0 / 6 discoveries", 14, HudColors::MutedText, false));
    summary->SetShrinksToFit();
    // Beside it stands the button.
    summary->SetSingleLine().SetMargin(Side::Top, 4).SetMargin(Side::Right, 150);
    AddCloseButton(card, "CLOSE", 120, 25, 18);

    frame = &card.Add<Element>();
    frame->SetName("ResearchChoicesFrame").SetMargin(Side::Top, 12).SetPaddings({8, 7, 8, 7});
    frame->SetShrink(0).SetClips().SetBackground({0.025f, 0.055f, 0.045f, 0.72f});
    frame->SetBorders(2).SetBorderColors({0.39f, 0.59f, 0.49f, 0.92f}).SetCornerRadius(9);
    HudCards::AddText(*frame, "AVAILABLE DISCOVERIES", 14, VantrethPalette::Gold, true, 24).SetPadding(Side::Left, 5);

    ScrollView& list = frame->Add<ScrollView>();
    list.SetName("ResearchChoicesScroll").SetGrow(1).SetShrink(1).SetPadding(Side::Right, 4).SetClips();
    list.Content().SetRow().SetWrap();
    for (int i = 0; i < ProjectCount(); ++i) AddCard(list.Content(), i);
    StackUpright(list.Content(), 2);
}

void HudResearchPage::Reshape() { frame->SetHeight(IsNarrow() ? 704 : 480); }

void HudResearchPage::AddCard(Element& list, int index)
{
    const ResearchDefinition& project = Project(index);
    Element& card = ApplyCardStyle(list.Add<Element>());
    card.SetSize(317, 212).SetPaddings({13, 10, 13, 11}).SetShrink(0).SetClips();
    card.SetMargin(Side::Right, index % CardsInARow == CardsInARow - 1 ? 0 : 12)
        .SetMargin(Side::Bottom, index < CardsInARow ? 12 : 0);
    HudCards::AddText(card, ToUpper(project.Name), 16, VantrethPalette::Cream, true, 22);
    HudCards::AddText(card, project.Description, 14, HudColors::MutedText, false, 40, 5);
    HudCards::AddText(card, project.Bonus, 14, VantrethPalette::Gold, true, 36);
    Label& status = HudCards::AddText(card, "", 14, HudColors::MutedText, false, 34, 5);

    StableButton& start = HudCards::AddAction(card, Fill("RESEARCH - {0} INSIGHT", project.Cost), 44);
    start.Clicked.Subscribe(hud, [this, index] { Start(index); });
    cards.emplace_back(&status, &start);
}

// ---- Showing

void HudResearchPage::Open() { Show(HudClears::Everything); }

void HudResearchPage::Watch()
{
    const ResearchSystem* research = hud.Game()->Research;
    if (!research || !hud.IsTimeForTexts()) return;
    const int percent = PercentOf(*research);
    const int insight = research->Insight();
    const bool isReady = CanStartAny(*research);
    if (!shownButton.Changes(research->ActiveProjectIndex(), percent, insight, isReady)) return;

    StableButton* button = hud.Find<HudResourceBar>()->ResearchButton();
    if (research->HasActiveProject())
        SetTextIfChanged(button, Fill("RESEARCH {0}%\n{1}", percent, research->ActiveProjectName()));
    else SetTextIfChanged(button, Fill("{0}\n{1} insight", isReady ? "RESEARCH READY" : "RESEARCH", insight));
    SetButtonColors(button, isReady ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isReady ? VantrethPalette::Ink : VantrethPalette::Cream);
}

void HudResearchPage::Refresh()
{
    const ResearchSystem* research = hud.Game()->Research;
    if (!research || !hud.IsTimeForTexts()) return;

    std::string now = "Build a Research Table to turn Insight into discoveries";
    if (research->HasActiveProject())
        now =
            Fill("{0} {1}%  -  {2}", research->ActiveProjectName(), PercentOf(*research), research->ActiveWorkerName());
    else if (research->CompletedCount() == ProjectCount()) now = "Nothing is left to discover";
    else if (research->HasResearchTable()) now = "Research Table ready  -  choose a discovery";
    SetTextIfChanged(summary, Fill("{0} / {1} discoveries  -  {2} insight available  -  {3}",
                                   research->CompletedCount(), ProjectCount(), research->Insight(), now));
    for (int i = 0; i < ProjectCount(); ++i) RefreshCard(*research, i);
}

void HudResearchPage::RefreshCard(const ResearchSystem& research, int index)
{
    const Card& card = cards[static_cast<std::size_t>(index)];
    SetTextIfChanged(card.Status, StatusOf(research, index));
    SetTextIfChanged(card.Start, CaptionOf(research, index));
    HudCards::ShowAsReady(card.Start, CanStart(research, index));
}

void HudResearchPage::Start(int index)
{
    if (!hud.Game()->Research) return;
    std::string message;
    hud.Game()->Research->TryUnlock(index, message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Close();
}
}
