#pragma once

#include "game/root/ColonyProgression.h"
#include "game/society/story/Lesson.h"

#include <optional>

// What the interface shows at which stage of the colony. A new player starts with a bare screen; the controls arrive
// with what they are for. The story stage is ColonyProgression::CurrentStage.
namespace Vantreth
{
enum class BuildingKind : int;
enum class SettlerWorkFocus : int;

namespace HudStages
{
constexpr Lesson OptionalTasksTutorialStage = Lesson::Tasks;
constexpr int ResourceBuildingsUnlockStage = ColonyProgression::IndependentColonyStage;
constexpr int BasicFurnitureUnlockStage = ColonyProgression::IndependentColonyStage;
// With the next stage, whichever that is.
constexpr int HearthBuildingUnlockStage = ColonyProgression::IndependentColonyStage + 1;
constexpr int IndependentSocialActionsUnlockStage = ColonyProgression::IndependentColonyStage;
constexpr int SpecializedJobsUnlockQuestStage = StageOf(Lesson::Trust);
constexpr int StoreUnlockQuestStage = ColonyProgression::EstablishedColonyStage;
constexpr int GearUnlockQuestStage = ColonyProgression::EstablishedColonyStage;
constexpr int FullResidentControlsQuestStage = ColonyProgression::EstablishedColonyStage;
constexpr int FirstHourGuideLastStage = ColonyProgression::FrontierPlanningStage;

constexpr bool ShouldShowPrimaryBuildDock(Lesson lesson, bool placementActive)
{
    return lesson == Lesson::Over || placementActive;
}
constexpr bool ShouldShowOptionalTasksButton(Lesson lesson) { return lesson >= OptionalTasksTutorialStage; }
constexpr bool ShouldShowStoreAtStage(int stage) { return stage >= StoreUnlockQuestStage; }

// The player is placing the very building that the lesson is about.
bool IsGuidedTutorialPlacement(Lesson lesson, bool placementActive, BuildingKind kind);

// The first frame after loading has no previous lesson and never closes the resident's card.
bool ShouldClearResidentSelectionOnConstructionTransition(std::optional<Lesson> previous, Lesson current,
                                                          bool hasSelectedResident, bool focusedInspectionActive,
                                                          bool placementActive);
bool ShouldClearResidentSelectionOnGuidedTransition(std::optional<Lesson> previous, Lesson current,
                                                    bool hasSelectedResident, bool focusedInspectionActive,
                                                    bool placementActive);

// The card would hide the names of which the lesson wants one tapped.
constexpr bool ShouldCloseBuildingCard(std::optional<Lesson> previous, Lesson current)
{
    return previous && previous != current && (current == Lesson::Wood || current == Lesson::Trust);
}

// ---- The selected resident's card

constexpr float GuidedResidentOrderPanelHeight = 160;
constexpr float CompactWorldOrderPanelHeight = 240;
constexpr float ExpandedResidentJobsPanelHeight = 493;

constexpr bool ShouldShowResidentSocialActions(int storyStage)
{
    return storyStage == StageOf(Lesson::Trust) || storyStage >= IndependentSocialActionsUnlockStage;
}
constexpr bool ShouldShowResidentCareAction(int, bool needsCare) { return needsCare; }
constexpr bool ShouldShowResidentHomeAction(int storyStage, bool needsHome, bool needsWarmth = false)
{
    return (needsWarmth && storyStage >= ColonyProgression::IndependentColonyStage) ||
           (needsHome && storyStage >= FullResidentControlsQuestStage);
}
constexpr bool ShouldShowResidentJobEntry(int storyStage, SettlerWorkFocus workFocus)
{
    return storyStage != StageOf(Lesson::Trust) &&
           (workFocus != SettlerWorkFocus{} || storyStage >= FullResidentControlsQuestStage);
}
// The entry stops a duty. All else that lies behind it must be open to whoever has one, too.
constexpr bool ShouldShowResidentMoreAction(int storyStage, SettlerWorkFocus workFocus)
{
    return workFocus != SettlerWorkFocus{} && storyStage >= FullResidentControlsQuestStage;
}
constexpr bool ShouldShowResidentGearAction(int storyStage) { return storyStage >= GearUnlockQuestStage; }
constexpr bool ShouldKeepResidentJobsExpanded(int storyStage) { return storyStage >= FullResidentControlsQuestStage; }

int VisibleBasicResidentActionCount(int storyStage, bool needsCare, bool needsHome, SettlerWorkFocus workFocus,
                                    bool needsWarmth);
float ResidentActionPanelHeight(int storyStage, bool showingJobControls, bool needsCare, bool needsHome,
                                SettlerWorkFocus workFocus, bool focusedInspection, bool needsWarmth);

// The button in the head of the card: to the portrait and back in the first hour, to the next resident later.
constexpr bool ShouldUseResidentHeaderPortraitAction(int storyStage)
{
    return storyStage > StageOf(Lesson::Welcome) && storyStage < StageOf(Lesson::Over);
}
constexpr bool ShouldShowSelectedResidentHeaderAction(int storyStage)
{
    return ShouldUseResidentHeaderPortraitAction(storyStage) || storyStage > FirstHourGuideLastStage;
}

// ---- The summary of the founders

constexpr float CompactResidentSummaryHeight = 84;
constexpr float FullResidentSummaryHeight = 258;

constexpr bool ShouldAllowResidentSelection(Lesson lesson) { return lesson > Lesson::Welcome; }
// In the world view, without a close-up.
constexpr bool ShouldCenterResidentIntroduction(Lesson lesson, bool residentSelected)
{
    return residentSelected && lesson == Lesson::Introduction;
}
constexpr bool ShouldRestoreResidentIntroductionCard(bool introductionAcknowledged, int founderCount)
{
    return introductionAcknowledged && founderCount > 0;
}
constexpr bool ShouldRevealFounderSummary(Lesson lesson) { return lesson > Lesson::Welcome; }
constexpr bool ShouldCompactResidentSummary(int storyStage, bool worldSelectionPresent)
{
    return storyStage <= FirstHourGuideLastStage && !worldSelectionPresent;
}
constexpr float ResidentSummaryHeight(int storyStage, bool compact)
{
    if (compact) return CompactResidentSummaryHeight;
    return storyStage < StageOf(Lesson::Storage) ? 145 : FullResidentSummaryHeight;
}
}
}
