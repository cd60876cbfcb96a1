#include "game/hud/shell/HudDisclosure.h"

#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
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
}

int HudDisclosure::StoryStage() const { return ColonyProgression::CurrentStage(hud.game); }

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
    const int storyStage = StoryStage();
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

float HudDisclosure::SelectedResidentPanelHeight() const
{
    const SettlerAgent* resident = hud.selectedSettler;
    if (!resident) return 0;
    const ResidentHousingSystem* housing = hud.game->Housing;
    const bool needsHome = !housing || !housing->IsHoused(*resident);
    return HudStages::ResidentActionPanelHeight(StoryStage(), hud.showResidentJobControls, false, needsHome,
                                                SettlerWorkFocus::None, hud.IsSelectedResidentInspectionActive(),
                                                false);
}
}
