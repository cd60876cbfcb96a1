#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/Lesson.h"

#include <algorithm>

// What the player has selected: at most one resident or one building, never both. The rules hold wherever a selection
// comes from.
namespace Vantreth
{
namespace
{
// Chosen by name or by a button, and beside the picture: an upright one is narrow.
bool IsOutOfSight(const SettlerAgent& resident)
{
    const Camera* const camera = Camera::Main();
    if (!camera || resident.IsCaptured() || resident.IsOnExpedition()) return false;
    const Vector3 place = camera->ToViewport(resident.InteractionPresentationWorldPosition());
    return place.x < 0 || place.x > 1 || place.y < 0 || place.y > 1;
}

// From now on taps are meant for what was selected, not for the building that was chosen before.
void EndPlacement(const VantrethGame* game)
{
    if (game && game->Buildings) game->Buildings->Cancel();
}
}

bool VantrethHud::IsSelectedResidentInspectionActive() const
{
    return selectedSettler && game && game->CameraController && game->CameraController->IsInspectionViewActive();
}

void VantrethHud::SelectSettler(SettlerAgent* settler, bool showSelectionToast)
{
    if (settler && game && !HudStages::ShouldAllowResidentSelection(game->CurrentLesson())) return;
    if (settler) EndPlacement(game);
    const bool hasChanged = selectedSettler.Get() != settler;
    // Without a selection the camera always shows the world again.
    if (!settler && selectedSettler && game) game->Inspection->ExitFocusedInspectionToWorld();
    // Whoever is tapped in its close-up goes on standing for its portrait.
    if (selectedSettler && hasChanged) selectedSettler->SetSelected(false);
    SelectBuilding(nullptr);
    selectedSettler = settler;
    if (hasChanged) showResidentJobControls = false;
    AskForTexts();
    if (!settler || !game) return;

    if (game->Tutorial) game->Tutorial->NotifyResidentSelected(settler);
    settler->SetSelected(true);
    game->Inspection->RevealSelectedResident(settler);
    if (HudStages::ShouldCenterResidentIntroduction(game->CurrentLesson(), true))
        game->Inspection->FrameResidentInWorld(settler);
    // Behind an open page nothing moves.
    else if (!IsAnyPageOpen() && IsOutOfSight(*settler) && !IsSelectedResidentInspectionActive())
        game->CameraController->CenterWorldOn(&settler->Object(), Camera::Main()->Size);
    HideQuestForWorldFocus();
    // Later everybody knows it, and the card says it, too.
    if (showSelectionToast && IsTutorialComplete() && StoryStage() <= HudStages::FirstHourGuideLastStage)
        ShowToast(WorldInputController::ResidentSelectionPrompt(settler->DisplayName()));
}

void VantrethHud::SelectBuilding(PlacedBuilding* building, bool showSelectionToast)
{
    if (selectedBuilding)
    {
        selectedBuilding->SetSelected(false);
        // Nobody wants to go on looking at a wall when its card is closed.
        if (!building && game) game->Inspection->ExitFocusedInspectionToWorld();
    }
    selectedBuilding = building;
    if (!building) return;

    EndPlacement(game);
    AskForTexts();
    if (selectedSettler)
    {
        if (game) game->Inspection->ExitFocusedInspectionToWorld();
        selectedSettler->SetSelected(false);
        selectedSettler = nullptr;
    }
    building->SetSelected(true);
    if (showSelectionToast) ShowToast(BuildingSystem::DisplayName(building->Kind()) + " selected.");
}

SettlerAgent* VantrethHud::ResidentAfter(const SettlerAgent* resident) const
{
    const auto& residents = game->Settlers();
    const auto current = std::ranges::find(residents, resident);
    return current == residents.end() || std::next(current) == residents.end() ? residents.front()
                                                                               : *std::next(current);
}

void VantrethHud::CycleResidentSelection(bool showSelectionToast)
{
    if (!game || game->Settlers().empty()) return ShowToast("No residents are available.");

    const bool isInspecting = game->CameraController && game->CameraController->IsInspectionViewActive();
    SettlerAgent* resident = ResidentAfter(selectedSettler);
    SelectSettler(resident, showSelectionToast);
    // A close-up goes on with the next one, and still leads back to the view from which it came.
    if (isInspecting && resident) game->Inspection->FocusCameraOn(resident);
}

bool VantrethHud::ShouldUsePersistentBuildDockInsteadOfToast(Lesson lesson, BuildingKind kind, bool actionSucceeded)
{
    return HudStages::IsGuidedTutorialPlacement(lesson, actionSucceeded, kind);
}

bool VantrethHud::ShouldUseLabeledWorldOrderConfirmationInsteadOfToast(Lesson lesson, bool actionSucceeded,
                                                                       bool resourceTarget)
{
    return actionSucceeded && resourceTarget && lesson == Lesson::Wood;
}
}
