#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"

// What the player has selected: at most one resident or one building, never both. The rules hold wherever a selection
// comes from.
namespace Vantreth
{
bool VantrethHud::IsSelectedResidentInspectionActive() const
{
    return selectedSettler && game && game->CameraController && game->CameraController->IsInspectionViewActive();
}

void VantrethHud::SelectSettler(SettlerAgent* settler, bool)
{
    if (settler && !HudStages::ShouldAllowResidentSelection(TutorialStage(), IsTutorialComplete())) return;
    const bool hasChanged = selectedSettler.Get() != settler;
    // Without a selection the camera always shows the world again.
    if (!settler && selectedSettler && game) game->ExitFocusedInspectionToWorld();
    SelectBuilding(nullptr);
    selectedSettler = settler;
    activeCommandMode = SettlerCommandMode::None;
    if (hasChanged) showResidentJobControls = false;
    AskForTexts();
    if (!settler || !game) return;
    if (game->Tutorial) game->Tutorial->NotifyResidentSelected(settler);
    game->RevealSelectedResident(settler);
}

void VantrethHud::SelectBuilding(PlacedBuilding* building, bool)
{
    selectedBuilding = building;
    if (!building) return;
    AskForTexts();
    if (selectedSettler && game) game->ExitFocusedInspectionToWorld();
    selectedSettler = nullptr;
    activeCommandMode = SettlerCommandMode::None;
}

bool VantrethHud::ShouldUsePersistentBuildDockInsteadOfToast(int tutorialStage, BuildingKind kind, bool actionSucceeded)
{
    return HudStages::IsGuidedTutorialPlacement(tutorialStage, actionSucceeded, kind);
}

bool VantrethHud::ShouldUseLabeledWorldOrderConfirmationInsteadOfToast(int tutorialStage, bool actionSucceeded,
                                                                       bool resourceTarget)
{
    return actionSucceeded && resourceTarget && tutorialStage == 3;
}
}
