#pragma once

// What the interface shows at which stage of the colony. A new player starts with a bare screen; the controls arrive
// with what they are for. The story stage is ColonyProgression::CurrentStage, the tutorial stage that of the beginner's
// lessons (8 when they are over).
namespace Vantreth
{
enum class BuildingKind : int;
enum class SettlerWorkFocus : int;

namespace HudStages
{
constexpr int OptionalTasksTutorialStage = 7;
constexpr int ResourceBuildingsUnlockStage = 8;
constexpr int BasicFurnitureUnlockStage = 8;
constexpr int HearthBuildingUnlockStage = 9;
constexpr int IndependentSocialActionsUnlockStage = 8;
constexpr int SpecializedJobsUnlockQuestStage = 5;
constexpr int StoreUnlockQuestStage = 13;
constexpr int GearUnlockQuestStage = 13;
constexpr int FullResidentControlsQuestStage = 13;
constexpr int FirstHourGuideLastStage = 12;

constexpr bool ShouldShowPrimaryBuildDock(bool tutorialComplete, int tutorialStage, bool placementActive)
{
    return tutorialComplete || placementActive || tutorialStage > 7;
}
constexpr bool ShouldShowOptionalTasksButton(bool tutorialComplete, int tutorialStage)
{
    return tutorialComplete || tutorialStage >= OptionalTasksTutorialStage;
}
constexpr bool ShouldShowStoreAtStage(int stage) { return stage >= StoreUnlockQuestStage; }

// The player is placing the very building that the lesson is about.
bool IsGuidedTutorialPlacement(int tutorialStage, bool placementActive, BuildingKind kind);

// No stage seen yet: the first frame after loading never closes the resident's card.
constexpr int NoStage = -2147483647 - 1;
bool ShouldClearResidentSelectionOnConstructionTransition(int previousTutorialStage, int currentTutorialStage,
                                                          bool hasSelectedResident, bool focusedInspectionActive,
                                                          bool placementActive);
bool ShouldClearResidentSelectionOnGuidedTransition(int previousTutorialStage, int currentTutorialStage,
                                                    bool hasSelectedResident, bool focusedInspectionActive,
                                                    bool placementActive);

// ---- The selected resident's card

constexpr float GuidedResidentOrderPanelHeight = 160;
constexpr float CompactWorldOrderPanelHeight = 240;
constexpr float ExpandedResidentJobsPanelHeight = 493;

constexpr bool ShouldShowResidentSocialActions(int storyStage)
{
    return storyStage == 5 || storyStage >= IndependentSocialActionsUnlockStage;
}
constexpr bool ShouldShowResidentCareAction(int, bool needsCare) { return needsCare; }
constexpr bool ShouldShowResidentHomeAction(int storyStage, bool needsHome, bool needsWarmth = false)
{
    return (needsWarmth && storyStage >= 8) || (needsHome && storyStage >= FullResidentControlsQuestStage);
}
constexpr bool ShouldShowResidentJobEntry(int storyStage, SettlerWorkFocus workFocus)
{
    return storyStage != 5 && (workFocus != SettlerWorkFocus{} || storyStage >= FullResidentControlsQuestStage);
}
constexpr bool ShouldShowResidentGearAction(int storyStage) { return storyStage >= GearUnlockQuestStage; }
constexpr bool ShouldKeepResidentJobsExpanded(int storyStage) { return storyStage >= FullResidentControlsQuestStage; }

int VisibleBasicResidentActionCount(int storyStage, bool needsCare, bool needsHome, SettlerWorkFocus workFocus,
                                    bool needsWarmth);
float ResidentActionPanelHeight(int storyStage, bool showingJobControls, bool needsCare, bool needsHome,
                                SettlerWorkFocus workFocus, bool focusedInspection, bool needsWarmth);

// The button in the head of the card: to the portrait and back in the first hour, to the next resident later.
constexpr bool ShouldUseResidentHeaderPortraitAction(bool tutorialComplete, int storyStage)
{
    return !tutorialComplete && storyStage >= 1 && storyStage <= 12;
}
constexpr bool ShouldShowSelectedResidentHeaderAction(bool tutorialComplete, int storyStage)
{
    return ShouldUseResidentHeaderPortraitAction(tutorialComplete, storyStage) || (tutorialComplete && storyStage > 12);
}

// ---- The summary of the founders

constexpr float CompactResidentSummaryHeight = 84;
constexpr float FullResidentSummaryHeight = 258;

constexpr bool ShouldAllowResidentSelection(int tutorialStage, bool tutorialComplete)
{
    return tutorialStage > 0 || tutorialComplete;
}
// In the world view, without a close-up.
constexpr bool ShouldCenterResidentIntroduction(int tutorialStage, bool residentSelected)
{
    return residentSelected && tutorialStage == 1;
}
constexpr bool ShouldRestoreResidentIntroductionCard(bool introductionAcknowledged, int founderCount)
{
    return introductionAcknowledged && founderCount > 0;
}
constexpr bool ShouldRevealFounderSummary(int tutorialStage, bool tutorialComplete)
{
    return tutorialStage > 0 || tutorialComplete;
}
constexpr bool ShouldCompactResidentSummary(int storyStage, bool worldSelectionPresent)
{
    return storyStage >= 0 && storyStage <= 12 && !worldSelectionPresent;
}
constexpr float ResidentSummaryHeight(int storyStage, bool compact)
{
    if (compact) return CompactResidentSummaryHeight;
    return storyStage < 2 ? 145 : FullResidentSummaryHeight;
}
}
}
