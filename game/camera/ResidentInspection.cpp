#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/camera/CutawayRules.h"
#include "game/camera/ResidentCutaway.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>

// When which residents are revealed, and the course of a close-up: the camera moves in, the view is cleared, cleared
// once more when the camera has settled, kept clear while the subject walks, and given back when the camera leaves.
namespace Vantreth
{
namespace
{
constexpr double SelectionRevealPollSeconds = 0.2;
constexpr double InspectionCutawaySettleDelaySeconds = 0.65;
constexpr double InspectionCutawayFollowPollSeconds = 0.35;
constexpr double OtherInspectionSeconds = 9;
}

ResidentCutaway& VantrethGame::Cutaway()
{
    if (!cutaway) cutaway = &Object().Add<ResidentCutaway>();
    return *cutaway;
}

bool VantrethGame::IsResidentInspectionActive() const { return inspectionCutawayResident; }

bool VantrethGame::IsInspecting() const
{
    return inspectionCutawayTarget && CameraController && CameraController->IsInspectionViewActive();
}

bool VantrethGame::IsClearedAway(const SceneObject& object) const { return cutaway && cutaway->ClearsAway(object); }

// ---- Selection

void VantrethGame::UpdatePersistentSelectionReveal()
{
    if (!Hud || !World) return;
    if (IsInspecting()) return RefreshMovingInspectionCutaway();

    SettlerAgent* selected = Hud->SelectedSettler();
    const bool isSelected = selected && selected->Object().IsActive();
    // What a selection has hidden comes back at once.
    const bool selectionHasEnded = !isSelected && selectionRevealResident;
    if (!selectionHasEnded && Time::Unscaled() < nextSelectionRevealPollTime) return;

    nextSelectionRevealPollTime = Time::Unscaled() + SelectionRevealPollSeconds;
    if (isSelected) return RevealSelectedResident(selected);
    foliageRevealRoutine.Stop();
    selectionRevealResident = nullptr;
    Cutaway().RevealShelters(*this);
}

void VantrethGame::RevealSelectedResident(SettlerAgent* resident)
{
    // It would give everything back that the close-up has cleared.
    if (!resident || !World || IsInspecting()) return;

    foliageRevealRoutine.Stop();
    Cutaway().RevealSelected(*this, *resident);
    selectionRevealResident = resident;
}

void VantrethGame::FrameResidentInWorld(SettlerAgent* resident)
{
    if (!resident) return;

    EndFocusedInspectionPresentation();
    if (CameraController)
        CameraController->CenterWorldOn(&resident->Object(), VantrethCameraController::FirstHourWorldZoom);
    RevealSelectedResident(resident);
}

// ---- Close-ups

void VantrethGame::FocusCameraOn(SettlerAgent* resident, double inspectionSeconds)
{
    if (!resident || !CameraController) return;

    ContextualOrderPulse::ClearGuide();
    resident->BeginVisualInspection(inspectionSeconds);
    // A sleeper is looked for in its bed.
    const SettlerVisualRig* const rig = resident->IsSleeping() ? resident->VisualRig() : nullptr;
    SceneObject& subject = rig && rig->Chest() ? *rig->Chest() : resident->Object();
    CameraController->FocusOn(&subject, VantrethCameraController::ResidentInspectionZoom, inspectionSeconds);
    BeginInspectionCutaway(subject, resident);
}

void VantrethGame::OpenResidentPortrait(SettlerAgent* resident)
{
    FocusCameraOn(resident, ExplicitResidentPortraitSeconds);
}

void VantrethGame::FocusCameraOn(SceneObject* target, const std::string& displayName)
{
    if (!target || !CameraController) return;

    ContextualOrderPulse::ClearGuide();
    CameraController->FocusOn(target, VantrethCameraController::YoungResidentInspectionZoom, OtherInspectionSeconds);
    if (SettlerVisualRig* rig = target->Get<SettlerVisualRig>()) rig->BeginFocusedInspection(OtherInspectionSeconds);
    BeginInspectionCutaway(*target, nullptr);
    Say("Close-up on " + displayName + ". Nearby shelter and natural cover clear briefly.");
}

void VantrethGame::BeginInspectionCutaway(SceneObject& target, SettlerAgent* resident)
{
    inspectionCutawayTarget = &target;
    inspectionCutawayResident = resident;
    RevealAroundInspected();

    // The camera has not moved yet: what its settled view shows is cleared then.
    nextInspectionCutawayFollowPollTime = Time::Unscaled() + InspectionCutawaySettleDelaySeconds;
    inspectionCutawayRefreshRoutine.Stop();
    inspectionCutawayRefreshRoutine = StartRoutine(RefreshInspectionCutawayAfterCameraSettles());
}

void VantrethGame::RevealAroundInspected()
{
    if (!World) return;

    foliageRevealRoutine.Stop();
    selectionRevealResident = nullptr;
    inspectionCutawayLastPosition = inspectionCutawayTarget->Position();
    if (const Camera* camera = CameraController->Object().Get<Camera>()) inspectionCutawayLastZoom = camera->Size;
    inspectionCutawayLastDirection = CameraController->Object().Forward();
    Cutaway().RevealCloseUp(*this, inspectionCutawayLastPosition, inspectionCutawayResident,
                            inspectionCutawayResident ? nullptr : inspectionCutawayTarget.Get());
    if (Cutaway().HidesAnything())
        foliageRevealRoutine = StartRoutine(RestoreInspectionFoliageAfterDelay(InspectionCutawaySeconds));
}

Routine VantrethGame::RefreshInspectionCutawayAfterCameraSettles()
{
    co_await RealSeconds(InspectionCutawaySettleDelaySeconds);
    if (!IsInspecting()) co_return;

    RevealAroundInspected();
    nextInspectionCutawayFollowPollTime = Time::Unscaled() + InspectionCutawayFollowPollSeconds;
}

// The player has zoomed or turned: other things stand in the picture now.
bool VantrethGame::HasInspectionViewChanged() const
{
    constexpr float ZoomShare = 0.03f;
    constexpr float CosineOfTurn = 0.9976f; // 4 degrees
    const Camera* camera = CameraController->Object().Get<Camera>();
    return camera && (std::abs(camera->Size - inspectionCutawayLastZoom) > ZoomShare * inspectionCutawayLastZoom ||
                      glm::dot(CameraController->Object().Forward(), inspectionCutawayLastDirection) < CosineOfTurn);
}

void VantrethGame::RefreshMovingInspectionCutaway()
{
    // While the camera moves in, everything changes; what its settled view shows is cleared soon.
    if (!inspectionCutawayRefreshRoutine.IsRunning() && HasInspectionViewChanged()) return RevealAroundInspected();
    if (Time::Unscaled() < nextInspectionCutawayFollowPollTime) return;

    nextInspectionCutawayFollowPollTime = Time::Unscaled() + InspectionCutawayFollowPollSeconds;
    if (CutawayRules::ShouldRefreshMovingInspectionCutaway(inspectionCutawayLastPosition,
                                                           inspectionCutawayTarget->Position()))
        RevealAroundInspected();
}

Routine VantrethGame::RestoreInspectionFoliageAfterDelay(double delaySeconds)
{
    co_await RealSeconds(std::max(0.0, delaySeconds));
    while (CameraController && CameraController->IsInspectionViewActive())
        co_await RealSeconds(InspectionCutawayFollowPollSeconds);
    Cutaway().Restore();
}

// ---- The end of a close-up

bool VantrethGame::ExitFocusedInspectionToWorld()
{
    const bool wasInspecting = CameraController && CameraController->ExitInspectionToWorld();
    EndFocusedInspectionPresentation();
    return wasInspecting;
}

void VantrethGame::EndFocusedInspectionPresentation()
{
    inspectionCutawayRefreshRoutine.Stop();
    inspectionCutawayTarget = nullptr;
    inspectionCutawayResident = nullptr;
    nextInspectionCutawayFollowPollTime = 0;
    for (SettlerAgent* resident : founders)
        if (resident) resident->EndVisualInspection();
    if (SceneObject* child = Family ? Family->YoungResidentTransform() : nullptr)
        if (SettlerVisualRig* rig = child->Get<SettlerVisualRig>()) rig->EndFocusedInspection();
    RestoreInspectionFoliage();
}

void VantrethGame::RestoreInspectionFoliage()
{
    foliageRevealRoutine.Stop();
    if (cutaway) cutaway->Restore();
}
}
