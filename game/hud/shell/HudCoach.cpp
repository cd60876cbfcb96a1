#include "game/hud/shell/HudCoach.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudFounderSummary.h"
#include "game/hud/shell/HudGuideResident.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudQuestPanel.h"
#include "game/hud/shell/HudResidentPanel.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/input/WorldInputController.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/world/ResourceNode.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
using enum Lesson;

constexpr float Width = 850;
constexpr float LabelWidth = 695;
constexpr float WideLabelWidth = 825;

constexpr double SecondsBetweenTreeSearches = 1;
// Whoever taps a resident twice wants a close-up, and must still find it under the finger.
constexpr double SecondsBeforeTreeIsShown = 0.5;

BuildingKind BuildingOf(Lesson lesson) { return lesson == Storage ? BuildingKind::Stockpile : BuildingKind::Shelter; }
bool IsBuildingLesson(Lesson lesson) { return lesson == Storage || lesson == Shelter; }

std::string NameOf(const SettlerAgent* resident, const char* otherwise)
{
    return resident && !IsBlank(resident->DisplayName()) ? Trim(resident->DisplayName()) : otherwise;
}
}

void HudCoach::Build(Element& root)
{
    panel = &root.Add<Element>();
    panel->SetName("FirstHourCoach").SetAbsolute().SetLeft(20).SetBottom(16).SetSize(Width, 76);
    panel->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 15).SetPadding(Side::Right, 10);
    panel->SetBackground(HudColors::PanelColor).SetDisplayed(false);
    ApplyPremiumPanelStyle(panel);
    panel->SetBorder(Side::Top, 5).SetBorderColor(Side::Top, VantrethPalette::Gold);

    label = &panel->Add(CreateLabel("", 16, VantrethPalette::Cream, true));
    label->SetShrinksToFit();
    label->SetSize(LabelWidth, 62).SetTextAlignment(TextAlignment::MiddleLeft);
    button = &panel->Add(CreateButton("", 125, 50));
    button->SetMargin(Side::Left, 5);
    button->Clicked.Subscribe(hud, Once([this] { Press(); }));
}

// ---- When it is there

std::optional<BuildingKind> HudCoach::LessonPlacement() const
{
    const BuildingSystem* town = hud.Game()->Buildings;
    if (!town || !hud.Game()->Tutorial) return std::nullopt;
    const PlacedBuilding* moving = town->MovingBuilding();
    const std::optional<BuildingKind> kind = moving ? moving->Kind() : town->SelectedBuilding();
    return kind && HudStages::IsGuidedTutorialPlacement(hud.Game()->CurrentLesson(), true, *kind) ? kind : std::nullopt;
}

bool HudCoach::IsWanted() const
{
    const VantrethGame& game = *hud.Game();
    if (!game.Tutorial || game.Tutorial->IsComplete() || hud.Find<HudQuestPanel>()->IsOpen()) return false;
    if (game.Alerts && game.Alerts->CriticalCount() > 0) return false;
    const bool isPlacing = game.Buildings && (game.Buildings->SelectedBuilding() || game.Buildings->MovingBuilding());
    return isPlacing ? LessonPlacement().has_value() : !hud.IsSelectedResidentInspectionActive();
}

void HudCoach::Refresh()
{
    const bool isShown = IsWanted();
    SetDisplay(panel, isShown);
    // Beside the time, or above it in larger letters.
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    const bool isUpright = layout.IsUpright();
    panel->SetBottom(isUpright ? 104 : 16).SetHeight(isUpright ? 92 : 76).SetZoom(layout.ZoomToFit(Width));
    label->SetFontSize(isUpright ? 19 : 16).SetHeight(isUpright ? 78 : 62);
    button->SetFontSize(isUpright ? 17 : 14);
    const std::optional<BuildingKind> placing = LessonPlacement();
    if (!placing) Light(isShown);
    if (isShown && !placing) KeepTreeMarked();
    if (!isShown || !hud.IsTimeForTexts()) return;
    const Situation now = Look(placing);
    if (!shown.Changes(now)) return;

    const Advice advice = Compose(now);
    SetPixelWidthIfChanged(label, advice.Button.empty() ? WideLabelWidth : LabelWidth);
    SetDisplay(button, !advice.Button.empty());
    if (!advice.Button.empty()) SetTextIfChanged(button, advice.Button);
    // Nobody should cancel what the lesson asks for, unless it can't be paid yet.
    SetButtonOpen(button, true, !placing || !now.Shortage.empty());

    const BeginnerTutorialSystem& lessons = *hud.Game()->Tutorial;
    const std::string number = Fill("TUTORIAL {0}/{1}  -  ", lessons.CurrentNumber(), lessons.CompleteStage);
    if (placing) return SetTextIfChanged(label, number + advice.Instruction);
    const bool isCounted = now.Lesson >= Introduction && now.Lesson <= Trust;
    const std::string progress = isCounted ? Fill("  {0}/{1}", now.Progress, lessons.Target()) : "";
    SetTextIfChanged(label, number + ToUpper(advice.Title) + progress + "\n" + advice.Instruction);
}

// Only what the lesson needs is golden.
void HudCoach::Light(bool isShown)
{
    const Lesson lesson = hud.Game()->CurrentLesson();
    const bool isSelected = hud.SelectedSettler();
    const bool needsResident = lesson == Introduction || lesson == Wood || lesson == Trust;
    const bool isIntroduced = hud.Game()->Tutorial && hud.Game()->Tutorial->ResidentIntroductionAcknowledged();
    hud.Find<HudFounderSummary>()->SetHighlighted(isShown && needsResident && !isSelected);
    hud.Find<HudResidentPanel>()->SetHighlighted(isShown && isSelected &&
                                                 (lesson == Wood || lesson == Trust || isIntroduced));
}

// ---- What it says

bool HudCoach::HasUnfinishedPlan(BuildingKind kind) const
{
    const auto& town = hud.Game()->Buildings->PlacedBuildings();
    return std::any_of(town.begin(), town.end(),
                       [&](const PlacedBuilding* site) { return site && site->Kind() == kind && site->IsBlueprint(); });
}

SettlerAgent* HudCoach::FindWoodcutter() const
{
    const auto isAtWork = [](const SettlerAgent* resident) {
        return resident && resident->WorkFocus() == SettlerWorkFocus::Wood && !resident->IsCaptured() &&
               !resident->IsOnExpedition();
    };
    if (isAtWork(hud.SelectedSettler())) return hud.SelectedSettler();
    const auto& residents = hud.Game()->Settlers();
    const auto found = std::find_if(residents.begin(), residents.end(), isAtWork);
    return found == residents.end() ? nullptr : found->Get();
}

HudCoach::Situation HudCoach::Look(std::optional<BuildingKind> placing) const
{
    const VantrethGame& game = *hud.Game();
    Situation now;
    now.Lesson = game.CurrentLesson();
    now.Placing = placing;
    if (placing)
    {
        now.Site = game.Buildings->ActivePlacementPreviewState();
        now.Obstacles = game.Buildings->ActivePlacementPreviewNaturalCount();
        now.IsTouching = game.WorldInput && game.WorldInput->IsPlacementContactActive();
        now.Shortage = hud.Find<HudBuildDock>()->Shortage();
        return now;
    }
    now.Progress = game.Tutorial->Progress();
    now.IsIntroduced = game.Tutorial->ResidentIntroductionAcknowledged();
    now.HasPlan = IsBuildingLesson(now.Lesson) && game.Buildings && HasUnfinishedPlan(BuildingOf(now.Lesson));
    now.Selected = hud.SelectedSettler();
    if (now.Lesson != Wood) return now;
    now.Woodcutter = FindWoodcutter();
    now.IsTreeMarked = now.Selected && markedTree;
    return now;
}

HudCoach::Advice HudCoach::Compose(const Situation& now) const
{
    if (now.Placing)
        return {"", PlacementText(*now.Placing, now.Site, now.Obstacles, now.IsTouching, now.Shortage), "CANCEL"};
    if (now.HasPlan)
        return {BuildingSystem::DisplayName(BuildingOf(now.Lesson)) + " under construction",
                "Residents deliver supplies and build it. Tap Show Plan to follow.", "SHOW\nPLAN"};
    if (now.IsIntroduced)
        return {NameOf(now.Selected, "Resident") + " Selected",
                "Read the compact health and current-work card, then tap Continue.", "CONTINUE"};
    if (now.Lesson == Trust && now.Selected)
        return {"Choose a Trust Action",
                NameOf(now.Selected, "The resident") + " is selected. Tap Talk or Give Food in the resident card.", ""};
    if (now.Woodcutter || now.IsTreeMarked) return ComposeWoodLesson(now);
    const BeginnerTutorialSystem& lessons = *hud.Game()->Tutorial;
    const bool hasLiveControl = now.Lesson == TimeControl || now.Lesson == Tasks;
    return {lessons.Title(), lessons.Instruction(), hasLiveControl ? "" : lessons.ActionLabel()};
}

HudCoach::Advice HudCoach::ComposeWoodLesson(const Situation& now) const
{
    const std::string name = NameOf(now.Woodcutter ? now.Woodcutter : now.Selected, "The resident");
    return {now.Woodcutter ? "Wood Duty Active" : "Tree Ready",
            now.IsTreeMarked ? name + " is selected. Tap the glowing tree in the world to start Wood Duty."
                             : name + " chops and hauls to storage, then repeats after needs breaks.",
            now.Woodcutter ? "SHOW\nWORKER" : "TAP TREE\nIN WORLD"};
}

std::string HudCoach::PlacementText(BuildingKind kind, PlacementPreviewState state, int obstacles, bool isTouching,
                                    const std::string& shortage)
{
    const std::string placing = "PLACING " + ToUpper(BuildingSystem::DisplayName(kind));
    switch (state)
    {
    case PlacementPreviewState::Clear:
        return placing + " - GREEN SITE\n" + (isTouching ? "Release to place." : "Tap or drag on land.") +
               " Buildings never overlap.";
    case PlacementPreviewState::AutoClear:
        return Fill("{0} - GOLD SITE CLEARS {1}\n{2} Cleared resources are salvaged.", placing, std::max(1, obstacles),
                    isTouching ? "Release to place." : "Tap or drag here.");
    case PlacementPreviewState::Nearby:
        return placing + " - BLUE ASSISTED SITE\n" + (isTouching ? "Release" : "Tap or drag") +
               " to use the nearest clear ground.";
    case PlacementPreviewState::Blocked:
        return placing + (shortage.empty() ? " - RED SITE BLOCKED\nMove away from water or another building."
                                           : " - MORE SUPPLIES NEEDED\n" + shortage);
    case PlacementPreviewState::None: break;
    }
    return placing + "\nTap or drag onto any dry land.";
}

// ---- What its button does

void HudCoach::Press()
{
    VantrethGame& game = *hud.Game();
    if (!game.Tutorial) return;
    hud.AskForTexts();
    if (LessonPlacement())
    {
        game.Buildings->Cancel();
        ContextualOrderPulse::ClearGuide();
        return;
    }
    // What the button says may have been done a moment ago.
    const Lesson lesson = game.CurrentLesson();
    game.Tutorial->ReconcileProgress();
    if (game.CurrentLesson() != lesson) return;

    switch (lesson)
    {
    case Welcome: game.Tutorial->AcceptWelcome(); break;
    case Introduction:
        if (!game.Tutorial->ContinueResidentIntroduction() && !game.Settlers().empty())
            hud.SelectSettler(game.Settlers().front());
        break;
    case Storage:
    case Shelter: PlaceOrShow(BuildingOf(lesson)); break;
    case Wood: LeadToTree(); break;
    case Trust: game.Inspection->FrameResidentInWorld(HudGuideResident::SelectFounder(hud)); break;
    default: break;
    }
}

void HudCoach::PlaceOrShow(BuildingKind kind)
{
    if (!hud.TryFocusExistingBuildingPlan(kind)) hud.BeginAlertBuildingPlacement(kind);
}

void HudCoach::LeadToTree()
{
    if (SettlerAgent* woodcutter = FindWoodcutter())
    {
        hud.SelectSettler(woodcutter, false);
        return hud.Game()->Inspection->FrameResidentInWorld(woodcutter);
    }
    SettlerAgent* resident = HudGuideResident::SelectWorker(hud, false, "No resident is available for that order.");
    if (!resident) return;
    KeepTreeMarked();
    // Whoever asks for a tree waits neither for the answer to an order to go nor for the next search.
    if (!IsMarkShown()) MarkTree(*resident);
    if (!markedTree)
        return hud.ShowToast(Fill("{0} selected. No available tree could be reached.", resident->DisplayName()));
    hud.ShowTogether(resident->Object(), *markedTree);
    showsTreeAt.reset();
}

// ---- The tree of the lesson

bool HudCoach::AwaitsTree(const SettlerAgent& resident) const
{
    return hud.Game()->CurrentLesson() == Wood && !FindWoodcutter() && resident.CanAcceptRoutineWorkOrder();
}

void HudCoach::KeepTreeMarked()
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (markedFor != resident)
    {
        if (IsMarkShown()) ContextualOrderPulse::ClearGuide();
        markedFor = resident;
        markedTree = nullptr;
        nextTreeSearchAt = 0;
        showsTreeAt = Time::Unscaled() + SecondsBeforeTreeIsShown;
    }
    if (!resident || !AwaitsTree(*resident))
    {
        if (IsMarkShown()) ContextualOrderPulse::ClearGuide();
        markedTree = nullptr;
        return;
    }
    if (IsMarkShown()) ContextualOrderPulse::KeepGuide();
    // What answers an order keeps its time.
    else if (!ContextualOrderPulse::IsLabelShown() && Time::Unscaled() >= nextTreeSearchAt) MarkTree(*resident);
    if (!markedTree || !showsTreeAt || Time::Unscaled() < *showsTreeAt) return;
    hud.ShowTogether(resident->Object(), *markedTree);
    showsTreeAt.reset();
}

void HudCoach::MarkTree(SettlerAgent& resident)
{
    nextTreeSearchAt = Time::Unscaled() + SecondsBetweenTreeSearches;
    const ResourceNode* tree = HudGuideResident::MarkResource(hud, resident, ResourceKind::Wood);
    markedTree = tree ? &tree->Object() : nullptr;
}

bool HudCoach::IsMarkShown() const
{
    SceneObject* target = nullptr;
    ContextualOrderKind kind{};
    return markedTree && ContextualOrderPulse::TryGetActiveGuideTarget(target, kind) && target == markedTree;
}
}
