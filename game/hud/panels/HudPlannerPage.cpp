#include "game/hud/panels/HudPlannerPage.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudResidentTexts.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color WorkColor = Hex("3D7355");
constexpr Color RecreationColor = Hex("806037");
constexpr Color SleepColor = Hex("445873");
// In the order of ResidentScheduleMode.
constexpr Color ModeColors[] = {HudColors::ButtonColor, WorkColor, RecreationColor, SleepColor};

struct PriorityLook
{
    Color Background, Text;
};
// In the order of ResidentPriorityLevel.
constexpr PriorityLook PriorityLooks[] = {
    {HudColors::ButtonColor, VantrethPalette::Cream},
    {SleepColor, VantrethPalette::Cream},
    {WorkColor, VantrethPalette::Cream},
    {VantrethPalette::Gold, VantrethPalette::Ink},
};
constexpr float CurrentBlockEdge = 6;
}

// ---- Building

template <class Change>
void HudPlannerPage::Plan(StableButton& button, Change change)
{
    button.Clicked.Subscribe(hud, [this, change] {
        if (SettlerAgent* resident = hud.SelectedSettler()) change(*resident);
        hud.AskForTexts();
        Refresh();
    });
}

void HudPlannerPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({28, 20, 28, 18});
    name = &card.Add(CreateLabel("RESIDENT ROUTINE", 26, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "Plan work, recreation, and sleep without constant correction.", 14,
                                 HudColors::MutedText, false, 40, 4);
    AddCloseButton(card, "CLOSE", 120, 28, 18);
    StableButton& next = card.Add(CreateButton("NEXT RESIDENT", 150, 44));
    next.SetAbsolute().SetRight(158).SetTop(18);
    next.Clicked.Subscribe(hud, [this] { ShowNextResident(); });

    BuildSchedule(card);
    BuildPriorities(card);

    reason = &HudCards::AddText(card, "NOW  ·  Waiting for resident data", 15, VantrethPalette::Cream, false, 80, 19);
    ApplyCardStyle(*reason).SetPaddings({18, 12, 18, 10});
    HudCards::AddText(card,
                      "Direct commands temporarily override the routine. Danger, critical hunger, thirst, cold, "
                      "illness, and exhaustion always take priority. Fixed gathering, farming, crafting, cooking, and "
                      "water duties resume during eligible time.",
                      14, HudColors::MutedText, false, 42, 10);
}

void HudPlannerPage::Reshape()
{
    // Below the buttons instead of beside them.
    name->SetMargin(Side::Top, IsNarrow() ? 50 : 0);
    summary->SetMargin(Side::Right, IsNarrow() ? 0 : 294);
}

void HudPlannerPage::BuildSchedule(Element& card)
{
    card.Add(CreateLabel("DAILY SCHEDULE  ·  Tap a block to cycle Anything → Work → Recreation → Sleep", 14,
                         VantrethPalette::Gold, true));
    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(96).SetMargin(Side::Top, 8).SetShrink(0);
    for (int slot = 0; slot < ScheduleSlotCount; ++slot)
    {
        StableButton& block = row.Add(CreateButton(SettlerAgent::ScheduleSlotLabel(slot), 123, 90));
        block.SetMargin(Side::Right, slot + 1 < ScheduleSlotCount ? 8 : 0).SetGrow(1);
        block.Caption().SetShrinksToFit();
        Plan(block, [slot](SettlerAgent& resident) { resident.CycleScheduleBlock(slot); });
        blocks[static_cast<std::size_t>(slot)] = &block;
    }
    StackUpright(row, 4);

    Element& templates = card.Add<Element>();
    templates.SetRow().SetHeight(52).SetMargin(Side::Top, 8).SetShrink(0);
    constexpr const char* Captions[] = {"BALANCED", "EARLY WORKER", "NIGHT WORKER", "FLEXIBLE"};
    for (std::size_t i = 0; i < std::size(Captions); ++i)
    {
        StableButton& button = templates.Add(CreateButton(Captions[i], 218, 48));
        button.SetMargin(Side::Right, i + 1 < std::size(Captions) ? 10 : 0).SetGrow(1);
        Plan(button, [routine = static_cast<ResidentRoutineTemplate>(i)](SettlerAgent& resident) {
            resident.ApplyRoutineTemplate(routine);
        });
    }
    StackUpright(templates, 4);
}

void HudPlannerPage::BuildPriorities(Element& card)
{
    Label& heading =
        card.Add(CreateLabel("JOB PRIORITIES  ·  High jobs are attempted first; Off jobs are ignored during Work "
                             "blocks",
                             14, VantrethPalette::Gold, true));
    heading.SetMargin(Side::Top, 18);
    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(100).SetMargin(Side::Top, 8).SetShrink(0);
    for (int i = 0; i < JobPriorityCount; ++i)
    {
        const auto kind = static_cast<ResidentJobKind>(i);
        StableButton& job = row.Add(CreateButton(SettlerAgent::JobName(kind), 108, 94));
        job.SetMargin(Side::Right, i + 1 < JobPriorityCount ? 7 : 0).SetGrow(1);
        job.Caption().SetShrinksToFit();
        Plan(job, [kind](SettlerAgent& resident) { resident.CycleJobPriority(kind); });
        priorities[static_cast<std::size_t>(i)] = &job;
    }
    StackUpright(row, 3);
}

// ---- Showing

void HudPlannerPage::Open()
{
    if (!hud.SelectedSettler()) return;
    for (const HudOverlay before : {HudOverlay::ResidentRoster, HudOverlay::ResidentProfile})
        hud.Find<HudPageStack>()->Find(before)->Hide();
    Show(HudClears::Nothing);
}

void HudPlannerPage::Refresh()
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident || !hud.IsTimeForTexts()) return;
    const std::string now = resident->CurrentScheduleSummary();
    SetTextIfChanged(name, ToUpper(resident->DisplayName()) + "  ·  DAILY ROUTINE");
    SetTextIfChanged(summary, Fill("Current block {0}  ·  Activity: {1}  ·  {2}", now,
                                   HudResidentTexts::ActivityCaption(resident->PresentedActivity()),
                                   resident->RoutineCustomized() ? "Custom plan saved" : "Balanced starter plan"));
    SetTextIfChanged(reason, Fill("NOW  ·  {0}\nWHY  ·  {1}\nDIRECT DUTY  ·  {2}", ToUpper(now),
                                  resident->WorkReadinessReason(), HudResidentTexts::DutyWord(resident->WorkFocus())));
    RefreshSchedule(*resident);
    RefreshPriorities(*resident);
}

void HudPlannerPage::RefreshSchedule(const SettlerAgent& resident)
{
    for (int slot = 0; slot < ScheduleSlotCount; ++slot)
    {
        StableButton* block = blocks[static_cast<std::size_t>(slot)];
        const ResidentScheduleMode mode = resident.GetScheduleBlock(slot);
        SetTextIfChanged(block,
                         SettlerAgent::ScheduleSlotLabel(slot) + "\n" + ToUpper(SettlerAgent::ScheduleModeName(mode)));
        SetButtonColors(block, ModeColors[static_cast<std::size_t>(mode)], VantrethPalette::Cream);
        const float edge = slot == resident.CurrentScheduleSlot() ? CurrentBlockEdge : 0;
        block->SetAccentEdge(Side::Bottom, edge, VantrethPalette::Gold);
        // All captions stand on one line, whatever the edge below them.
        block->Caption().SetPadding(Side::Top, 3 + edge);
    }
}

void HudPlannerPage::RefreshPriorities(const SettlerAgent& resident)
{
    for (int i = 0; i < JobPriorityCount; ++i)
    {
        StableButton* job = priorities[static_cast<std::size_t>(i)];
        const auto kind = static_cast<ResidentJobKind>(i);
        const int priority = resident.GetJobPriority(kind);
        SetTextIfChanged(job, ToUpper(SettlerAgent::JobName(kind) + "\n" + SettlerAgent::PriorityName(priority)));
        const PriorityLook& look = PriorityLooks[static_cast<std::size_t>(priority)];
        SetButtonColors(job, look.Background, look.Text);
    }
}

void HudPlannerPage::ShowNextResident()
{
    const auto& residents = hud.Game()->Settlers();
    if (residents.size() <= 1) return;
    const auto found = std::ranges::find(residents, hud.SelectedSettler(), &Handle<SettlerAgent>::Get);
    const std::size_t current = found == residents.end() ? 0 : static_cast<std::size_t>(found - residents.begin());
    for (std::size_t step = 1; step <= residents.size(); ++step)
    {
        SettlerAgent* next = residents[(current + step) % residents.size()];
        if (!next || next->IsOnExpedition()) continue;
        // Without the prompt for orders, which would lie over the page.
        hud.SelectSettler(next, false);
        // A close-up goes on with whom the card is about.
        if (hud.IsSelectedResidentInspectionActive()) hud.Game()->Inspection->FocusCameraOn(next);
        break;
    }
    hud.AskForTexts();
    Refresh();
}
}
