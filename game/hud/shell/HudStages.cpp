#include "game/hud/shell/HudStages.h"

#include "game/buildings/BuildingKind.h"

namespace Vantreth::HudStages
{
bool IsGuidedTutorialPlacement(Lesson lesson, bool placementActive, BuildingKind kind)
{
    return placementActive && ((lesson == Lesson::Storage && kind == BuildingKind::Stockpile) ||
                               (lesson == Lesson::Shelter && kind == BuildingKind::Shelter));
}

bool ShouldClearResidentSelectionOnConstructionTransition(std::optional<Lesson> previous, Lesson current,
                                                          bool hasSelectedResident, bool focusedInspectionActive,
                                                          bool placementActive)
{
    if (!hasSelectedResident || focusedInspectionActive || placementActive) return false;
    if (!previous || previous == current) return false;
    return current == Lesson::Storage || current == Lesson::Shelter;
}

bool ShouldClearResidentSelectionOnGuidedTransition(std::optional<Lesson> previous, Lesson current,
                                                    bool hasSelectedResident, bool focusedInspectionActive,
                                                    bool placementActive)
{
    if (ShouldClearResidentSelectionOnConstructionTransition(previous, current, hasSelectedResident,
                                                             focusedInspectionActive, placementActive))
        return true;
    return hasSelectedResident && !placementActive && previous >= Lesson::Trust && previous != current &&
           current >= Lesson::TimeControl;
}

int VisibleBasicResidentActionCount(int storyStage, bool needsCare, bool needsHome, SettlerWorkFocus workFocus,
                                    bool needsWarmth)
{
    return (ShouldShowResidentSocialActions(storyStage) ? 2 : 0) + ShouldShowResidentCareAction(storyStage, needsCare) +
           ShouldShowResidentHomeAction(storyStage, needsHome, needsWarmth) +
           ShouldShowResidentJobEntry(storyStage, workFocus) + ShouldShowResidentMoreAction(storyStage, workFocus) +
           ShouldShowResidentGearAction(storyStage);
}

float ResidentActionPanelHeight(int storyStage, bool showingJobControls, bool needsCare, bool needsHome,
                                SettlerWorkFocus workFocus, bool focusedInspection, bool needsWarmth)
{
    if (showingJobControls && ShouldShowResidentJobEntry(storyStage, workFocus)) return ExpandedResidentJobsPanelHeight;
    const bool guided = storyStage <= FirstHourGuideLastStage && !focusedInspection;
    const int actions = VisibleBasicResidentActionCount(storyStage, needsCare, needsHome, workFocus, needsWarmth);
    // Two actions to a row.
    return (guided ? GuidedResidentOrderPanelHeight : CompactWorldOrderPanelHeight) + 40.0f * ((actions + 1) / 2);
}
}
