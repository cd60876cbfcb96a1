#include "game/hud/shell/HudQuestPanel.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float Height = 225;
constexpr float GuideHeight = 50;

// Some tasks only wait for the child to grow. Its first days begin with its name.
std::string TimeToWait(const VantrethGame& game)
{
    const FamilySystem* family = game.Family;
    if (!family || FamilySystem::DurationFor(family->Stage()) == 0 || family->NeedsChildName() ||
        game.Quests->IsComplete() || Quests()[game.Quests->Stage()].Objective != QuestObjective::FamilyStage)
        return {};
    return "\nNext stage in " + family->FormatRemaining() + ".";
}
}

void HudQuestPanel::Build(Element& root)
{
    tasks = &root.Add(CreateButton("TASKS\n1/43", 68, 58));
    tasks->SetAbsolute().SetLeft(20).SetTop(88).SetFontSize(12);
    tasks->Clicked.Subscribe(hud, Once([this] { Toggle(); }));

    panel = &CreateAbsolutePanel(root, 136, 88, 320, Height, HudColors::PanelColor);
    panel->SetPaddings({18, 13, 18, 0}).SetDisplayed(hud.IsTutorialComplete());
    chapter = &panel->Add(CreateLabel("OPTIONAL TASK", 13, HudColors::MutedText, false));
    title = &panel->Add(CreateLabel("", 20, VantrethPalette::Cream, true));
    title->SetShrinksToFit();
    title->SetMargin(Side::Top, 5).SetHeight(24).SetSingleLine();
    description = &panel->Add(CreateLabel("", 14, VantrethPalette::Cream, false));
    description->SetShrinksToFit();
    description->SetMargin(Side::Top, 4).SetHeight(53);

    progress = &AddBar(*panel, 8, 5, VantrethPalette::Gold);
    reward = &panel->Add(CreateLabel("", 13, HudColors::MutedText, false));
    reward->SetShrinksToFit();
    reward->SetMargin(Side::Top, 5).SetHeight(17).SetSingleLine();

    guide = &panel->Add(CreateButton("SHOW NEXT STEP", 282, 32));
    EnsurePrimaryTouchTarget(guide, 282, 32);
    guide->SetTooltip("Start or focus the current optional task").SetMargin(Side::Top, 6).SetFontSize(12);
    guide->SetDisplayed(false);
    SetButtonColors(guide, VantrethPalette::Gold, VantrethPalette::Ink);

    StableButton& close = panel->Add(CreateButton("×", 30, 30));
    EnsurePrimaryTouchTarget(&close, 30, 30);
    close.SetAbsolute().SetRight(8).SetTop(7).SetFontSize(18);
    close.Clicked.Subscribe(hud, Once([this] { Hide(); }));

    HudDisclosure& disclosure = *hud.Find<HudDisclosure>();
    disclosure.Add(HudControl::TasksButton, *tasks);
    disclosure.Add(HudControl::QuestPanel, *panel);
}

void HudQuestPanel::Refresh()
{
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    // Upright it makes room for larger cards at the right.
    panel->SetTop(layout.CardsTop(88)).SetLeft(layout.IsUpright() ? 119 : 136);
    // Golden while it is the lesson.
    const bool isLesson = hud.Game()->CurrentLesson() == HudStages::OptionalTasksTutorialStage;
    SetButtonColors(tasks, isLesson ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isLesson ? VantrethPalette::Ink : VantrethPalette::Cream);
    // Late tasks have no guide, and no empty place for it.
    panel->SetHeight(guide->IsDisplayed() ? Height : Height - GuideHeight);
    const QuestSystem* quests = hud.Game()->Quests;
    if (!quests || !hud.IsTimeForTexts()) return;
    const std::string wait = TimeToWait(*hud.Game());
    if (!shownTask.Changes(quests->Stage(), quests->Progress(), quests->StorageProblem(), quests->BondProblem(), wait))
        return;

    const bool isComplete = quests->IsComplete();
    const int number = quests->CurrentNumber(), total = QuestSystem::TotalCount();
    SetTextIfChanged(tasks, isComplete ? "TASKS\nDONE" : Fill("TASKS\n{0}/{1}", number, total));
    SetTextIfChanged(chapter, Fill("OPTIONAL TASK{0}  {1} / {2}", isComplete ? "S" : "", number, total));
    SetTextIfChanged(title, quests->Title());
    SetTextIfChanged(description, quests->Description() + wait);
    SetTextIfChanged(reward, isComplete
                                 ? "All optional tasks complete"
                                 : Fill("{0}     {1}/{2}", quests->Reward(), quests->Progress(), quests->Target()));
    const float share = static_cast<float>(quests->Progress()) / static_cast<float>(std::max(1, quests->Target()));
    SetPercentWidthIfChanged(progress, isComplete ? 100 : 100 * Clamp01(share));
}

void HudQuestPanel::Toggle()
{
    if (IsOpen()) return Hide();

    if (hud.Game()->Quests) hud.Game()->Quests->ReconcileProgress();
    if (hud.Game()->Tutorial) hud.Game()->Tutorial->NotifyTasksOpened();
    SetDisplay(panel, true);
}

void VantrethHud::HideQuestForWorldFocus() { Find<HudQuestPanel>()->Hide(); }
}
