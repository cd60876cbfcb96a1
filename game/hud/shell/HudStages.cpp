#include "game/hud/shell/HudStages.h"

#include "game/buildings/BuildingKind.h"

namespace Vantreth::HudStages
{
bool IsGuidedTutorialPlacement(int tutorialStage, bool placementActive, BuildingKind kind)
{
    return placementActive && ((tutorialStage == 2 && kind == BuildingKind::Stockpile) ||
                               (tutorialStage == 4 && kind == BuildingKind::Shelter));
}

bool ShouldClearResidentSelectionOnConstructionTransition(int previousTutorialStage, int currentTutorialStage,
                                                          bool hasSelectedResident, bool focusedInspectionActive,
                                                          bool placementActive)
{
    if (!hasSelectedResident || focusedInspectionActive || placementActive) return false;
    if (previousTutorialStage == NoStage || previousTutorialStage == currentTutorialStage) return false;
    return currentTutorialStage == 2 || currentTutorialStage == 4;
}

bool ShouldClearResidentSelectionOnGuidedTransition(int previousTutorialStage, int currentTutorialStage,
                                                    bool hasSelectedResident, bool focusedInspectionActive,
                                                    bool placementActive)
{
    if (ShouldClearResidentSelectionOnConstructionTransition(
            previousTutorialStage, currentTutorialStage, hasSelectedResident, focusedInspectionActive, placementActive))
        return true;
    return hasSelectedResident && !placementActive && previousTutorialStage >= 5 &&
           previousTutorialStage != currentTutorialStage && currentTutorialStage >= 6 && currentTutorialStage <= 8;
}

int VisibleBasicResidentActionCount(int storyStage, bool needsCare, bool needsHome, SettlerWorkFocus workFocus,
                                    bool needsWarmth)
{
    return (ShouldShowResidentSocialActions(storyStage) ? 2 : 0) + ShouldShowResidentCareAction(storyStage, needsCare) +
           ShouldShowResidentHomeAction(storyStage, needsHome, needsWarmth) +
           ShouldShowResidentJobEntry(storyStage, workFocus) + ShouldShowResidentGearAction(storyStage);
}

float ResidentActionPanelHeight(int storyStage, bool showingJobControls, bool needsCare, bool needsHome,
                                SettlerWorkFocus workFocus, bool focusedInspection, bool needsWarmth)
{
    if (showingJobControls && ShouldShowResidentJobEntry(storyStage, workFocus)) return ExpandedResidentJobsPanelHeight;
    const bool guided = storyStage >= 0 && storyStage <= 12 && !focusedInspection;
    const int actions = VisibleBasicResidentActionCount(storyStage, needsCare, needsHome, workFocus, needsWarmth);
    // Two actions to a row.
    return (guided ? GuidedResidentOrderPanelHeight : CompactWorldOrderPanelHeight) + 40.0f * ((actions + 1) / 2);
}
}
