#include "game/hud/shell/HudDisclosure.h"

#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/frontier/FrontierThreatSystem.h"
#include "game/frontier/RaiderIncursionSystem.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/HudResources.h"
#include "game/hud/shell/HudVoices.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerWorkFocus.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/BeginnerTutorialSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// A control and the story stage from which on it is shown.
struct Unlock
{
    Element* Control;
    int FirstStage;
};

constexpr int OpaqueToolbarStage = 13;

// Below this a resident needs care; at or below this one needs the warmth of its bed.
constexpr float HealthyFrom = 99.5f;
constexpr float ColdBelow = 34;
}

int HudDisclosure::CurrentGameplayUnlockStage() const { return ColonyProgression::CurrentStage(hud.game); }

int HudDisclosure::TutorialStage() const
{
    return hud.game && hud.game->Tutorial ? hud.game->Tutorial->Stage() : BeginnerTutorialSystem::CompleteStage;
}

bool HudDisclosure::IsTutorialComplete() const
{
    return !hud.game || !hud.game->Tutorial || hud.game->Tutorial->IsComplete();
}

void HudDisclosure::RefreshProgressiveDisclosure()
{
    const int tutorialStage = TutorialStage();
    const int storyStage = CurrentGameplayUnlockStage();
    const BuildingSystem* buildings = hud.game->Buildings;
    const bool placementActive = buildings && (buildings->SelectedBuilding() || buildings->MovingBuilding());

    if (HudStages::ShouldClearResidentSelectionOnGuidedTransition(
            lastObservedTutorialStageForSelection, tutorialStage, hud.selectedSettler,
            hud.IsSelectedResidentInspectionActive(), placementActive))
        hud.SelectSettler(nullptr);
    lastObservedTutorialStageForSelection = tutorialStage;

    HudResourceBar& bar = *hud.resourceBar;
    const Unlock unlocks[] = {
        {bar.storageCapacityRoot, 2},
        {bar.emberLabel, 13},
        {bar.metalLabel, 16},
        {bar.goldLabel, 18},
    };
    for (const Unlock& unlock : unlocks) SetDisplay(unlock.Control, storyStage >= unlock.FirstStage);

    const float barWidth = HudResources::VisibleTopResourceBarWidth(storyStage);
    bar.topResourceBar->SetWidth(barWidth);
    hud.bottomBar->PlaceCornerButtons(barWidth);

    // In the first hour the buttons float without a bar.
    const bool isOpaque = storyStage >= OpaqueToolbarStage;
    Element& toolbar = *hud.bottomBar->bottomToolbar;
    toolbar.SetBackground(isOpaque ? HudColors::PanelColor : HudColors::Transparent);
    toolbar.SetBorderColors(isOpaque ? HudColors::HudEdgeColor : HudColors::Transparent);

    if (!IsTutorialComplete()) hud.voices->HideAmbientUpdate();
}

bool HudDisclosure::HasFrontierPriority() const
{
    if (!hud.game) return false;
    const FrontierThreatSystem* threats = hud.game->Threats;
    const RaiderIncursionSystem* raiders = hud.game->Raiders;
    return (threats && threats->HasPriorityAlert()) || (raiders && raiders->HasPriorityAlert());
}

HudDisclosure::ResidentNeeds HudDisclosure::SelectedResidentNeeds() const
{
    const SettlerAgent* resident = hud.selectedSettler;
    if (!resident) return {};
    const ResidentHousingSystem* housing = hud.game->Housing;
    return {resident->Health() < HealthyFrom || resident->IsIll(), !housing || !housing->IsHoused(*resident),
            resident->Warmth() <= ColdBelow && housing && housing->IsShelterHoused(*resident)};
}

float HudDisclosure::SelectedResidentPanelHeight() const
{
    const SettlerAgent* resident = hud.selectedSettler;
    if (!resident) return 0;
    const ResidentNeeds needs = SelectedResidentNeeds();
    return HudStages::ResidentActionPanelHeight(CurrentGameplayUnlockStage(), hud.showResidentJobControls, needs.Care,
                                                needs.Home, resident->WorkFocus(),
                                                hud.IsSelectedResidentInspectionActive(), needs.Warmth);
}

float HudDisclosure::FounderSummaryHeight() const
{
    const int stage = CurrentGameplayUnlockStage();
    return HudStages::ResidentSummaryHeight(
        stage, HudStages::ShouldCompactResidentSummary(stage, hud.selectedSettler || hud.selectedBuilding));
}
}
