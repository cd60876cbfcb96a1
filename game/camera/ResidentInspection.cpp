#include "game/camera/ResidentInspection.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/camera/CutawayRules.h"
#include "game/camera/ResidentCutaway.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr double SelectionRevealPollSeconds = 0.2;
constexpr double InspectionCutawayFollowPollSeconds = 0.35;
constexpr double OtherInspectionSeconds = 9;

// A hearth lies so low that the toolbar would hide half of it.
float MiddleHeight(const SceneObject& target)
{
    float top = 0;
    for (const MeshRenderer* part : target.GetAll<MeshRenderer>()) top = std::max(top, part->Bounds().Greatest.y);
    return top / 2;
}

// Whoever kneels behind a field would hide it below the toolbar. In the picture its near edge lies as low as something
// that far below the ground.
float DepthOfWorkInFront(const SettlerAgent& resident, const Vector3& gaze)
{
    // Half a field from corner to corner, and its frame. Of larger things only as much is shown as fits above the
    // toolbar.
    constexpr float Reach = 0.9f, Deepest = 0.9f;
    constexpr float TangentOfPitch = 0.384f;
    const SceneObject* const work = ResidentCutaway::IsKneeling(resident) ? resident.WorkObject() : nullptr;
    if (!work) return 0;
    const Vector3 ahead = Normalized(Vector3(gaze.x, 0, gaze.z));
    const float nearer = glm::dot(resident.Object().Position() - work->Position(), ahead);
    return std::clamp((nearer + Reach) * TangentOfPitch, 0.0f, Deepest);
}

// Between the soles and the top of the head, however it stands, sits or kneels. A sleeper is looked at in its bed.
float MiddleHeight(const SettlerAgent& resident, const Vector3& gaze)
{
    constexpr float CrownAboveHead = 0.12f;
    const SettlerVisualRig* const rig = resident.VisualRig();
    if (!rig || !rig->Head() || resident.IsSleeping()) return resident.InteractionPresentationWorldPosition().y;
    const Vector3 feet = resident.Object().Position();
    return (feet.y - DepthOfWorkInFront(resident, gaze) + rig->Head()->Position().y + CrownAboveHead) / 2;
}
}

ResidentCutaway& ResidentInspection::Cutaway()
{
    if (!cutaway) cutaway = &Object().Add<ResidentCutaway>();
    return *cutaway;
}

bool ResidentInspection::IsResidentInspectionActive() const { return inspectionCutawayResident; }

bool ResidentInspection::IsInspecting() const
{
    return inspectionCutawayTarget && game->CameraController && game->CameraController->IsInspectionViewActive();
}

bool ResidentInspection::IsClearedAway(const SceneObject& object) const
{
    return cutaway && cutaway->ClearsAway(object);
}

// ---- Selection

void ResidentInspection::UpdatePersistentSelectionReveal()
{
    if (!game->Hud || !game->World) return;
    if (IsInspecting()) return RefreshMovingInspectionCutaway();

    SettlerAgent* selected = game->Hud->SelectedSettler();
    const bool isSelected = selected && selected->Object().IsActive();
    // What a selection has hidden comes back at once.
    const bool selectionHasEnded = !isSelected && selectionRevealResident;
    if (!selectionHasEnded && Time::Unscaled() < nextSelectionRevealPollTime) return;

    nextSelectionRevealPollTime = Time::Unscaled() + SelectionRevealPollSeconds;
    if (isSelected) return RevealSelectedResident(selected);
    foliageRevealRoutine.Stop();
    selectionRevealResident = nullptr;
    Cutaway().RevealShelters(*game);
}

void ResidentInspection::RevealSelectedResident(SettlerAgent* resident)
{
    // It would give everything back that the close-up has cleared.
    if (!resident || !game->World || IsInspecting()) return;

    foliageRevealRoutine.Stop();
    Cutaway().RevealSelected(*game, *resident);
    selectionRevealResident = resident;
}

void ResidentInspection::FrameResidentInWorld(SettlerAgent* resident)
{
    if (!resident) return;

    EndFocusedInspectionPresentation();
    if (game->CameraController)
        game->CameraController->CenterWorldOn(&resident->Object(), VantrethCameraController::FirstHourWorldZoom);
    RevealSelectedResident(resident);
}

// ---- Close-ups

void ResidentInspection::FocusCameraOn(SettlerAgent* resident)
{
    if (!resident || !game->CameraController) return;
    // Whoever is away has left nothing to look at.
    if (resident->IsOnExpedition())
    {
        ExitFocusedInspectionToWorld();
        return;
    }

    ContextualOrderPulse::ClearGuide();
    if (resident != inspectionCutawayResident) EndPortraits();
    resident->BeginVisualInspection(ExplicitResidentPortraitSeconds);
    // A sleeper is looked for in its bed.
    const SettlerVisualRig* const rig = resident->IsSleeping() ? resident->VisualRig() : nullptr;
    SceneObject& subject = rig && rig->Chest() ? *rig->Chest() : resident->Object();
    inspectionAim = MiddleHeight(*resident, game->CameraController->Object().Forward());
    game->CameraController->FocusOn(&subject, VantrethCameraController::ResidentInspectionZoom,
                                    ExplicitResidentPortraitSeconds, inspectionAim);
    BeginInspectionCutaway(subject, resident);
}

void ResidentInspection::FocusCameraOn(SceneObject* target, const std::string& displayName)
{
    if (!target || !game->CameraController) return;

    ContextualOrderPulse::ClearGuide();
    EndPortraits();
    // The child walks about like everybody else.
    SettlerVisualRig* const rig = target->Get<SettlerVisualRig>();
    const double seconds = rig ? ExplicitResidentPortraitSeconds : OtherInspectionSeconds;
    game->CameraController->FocusOn(target, VantrethCameraController::YoungResidentInspectionZoom, seconds,
                                    MiddleHeight(*target));
    if (rig) rig->BeginFocusedInspection(seconds);
    BeginInspectionCutaway(*target, nullptr);
    game->Say("Close-up on " + displayName + ". Nearby shelter and natural cover clear briefly.");
}

void ResidentInspection::BeginInspectionCutaway(SceneObject& target, SettlerAgent* resident)
{
    inspectionCutawayTarget = &target;
    inspectionCutawayResident = resident;
    inspectionCutawayWork = nullptr;
    isFightShown = false;
    RevealAroundInspected();
    nextInspectionCutawayFollowPollTime = Time::Unscaled() + InspectionCutawayFollowPollSeconds;
}

void ResidentInspection::RevealAroundInspected()
{
    if (!game->World) return;

    foliageRevealRoutine.Stop();
    selectionRevealResident = nullptr;
    inspectionCutawayLastScenery = CurrentScenery();
    inspectionCutawayWork = inspectionCutawayLastScenery.Work;
    game->CameraController->AimTowards(inspectionCutawayWork);
    inspectionCutawayLastView = game->CameraController->ViewAtGoal();
    if (isFightShown) Cutaway().RevealFight(*game, *inspectionCutawayResident, inspectionOpponent);
    else
        Cutaway().RevealCloseUp(*game, inspectionCutawayTarget->Position(), inspectionCutawayResident,
                                inspectionCutawayResident ? nullptr : inspectionCutawayTarget.Get(),
                                inspectionCutawayWork);
    if (Cutaway().HidesAnything())
        foliageRevealRoutine = StartRoutine(RestoreInspectionFoliageAfterDelay(InspectionCutawaySeconds));
}

// The player has zoomed or turned: other things stand in the picture now.
bool ResidentInspection::HasInspectionViewChanged() const
{
    constexpr float ZoomShare = 0.03f;
    constexpr float CosineOfTurn = 0.9976f; // 4 degrees
    const View view = game->CameraController->ViewAtGoal(), &last = inspectionCutawayLastView;
    return std::abs(view.HalfHeight - last.HalfHeight) > ZoomShare * last.HalfHeight ||
           glm::dot(view.Forward, last.Forward) < CosineOfTurn;
}

ResidentInspection::Scenery ResidentInspection::CurrentScenery()
{
    // Between two pieces of work it waits before its bench for a moment: the bench stays.
    constexpr double SecondsBetweenWork = 1.2;
    Scenery now;
    if (const SettlerAgent* resident = inspectionCutawayResident)
    {
        now.Work = resident->WorkObject();
        now.IsKneeling = ResidentCutaway::IsKneeling(*resident);
    }
    if (now.Work) inspectionCutawayWorkSeen = Time::Unscaled();
    else if (inspectionCutawayWork && Time::Unscaled() - inspectionCutawayWorkSeen < SecondsBetweenWork)
        now.Work = inspectionCutawayWork;
    for (const SettlerAgent* resident : game->Settlers())
        if (resident && resident->IsSleeping()) now.Sleepers += resident->Object().InstanceId();
    now.NewestJob = NewestJob();
    return now;
}

const GatherJob* ResidentInspection::NewestJob() const
{
    const GatherJobBoard* const board = game->JobBoard;
    return board && !board->Jobs().empty() ? board->Jobs().back().get() : nullptr;
}

// A sleeper is looked at in its bed, everybody else where it stands.
bool ResidentInspection::HasSubjectLainDownOrRisen() const
{
    const SettlerAgent* resident = inspectionCutawayResident;
    const SettlerVisualRig* rig = resident ? resident->VisualRig() : nullptr;
    return rig && rig->Chest() && resident->IsSleeping() == (inspectionCutawayTarget == &resident->Object());
}

void ResidentInspection::AimAtBody()
{
    // More than work moves a body up and down.
    constexpr float Noticeable = 0.08f;
    const SettlerAgent* const resident = inspectionCutawayResident;
    const float middle = resident ? MiddleHeight(*resident, game->CameraController->Object().Forward()) : inspectionAim;
    if (std::abs(middle - inspectionAim) > Noticeable) game->CameraController->AimAt(inspectionAim = middle);
}

void ResidentInspection::WatchFight()
{
    // Longer than any weapon rests between two strikes.
    constexpr double SecondsAfterStrike = 2;
    const SettlerAgent* const resident = inspectionCutawayResident;
    const SceneObject* const opponent =
        resident && resident->HasCombatTarget() && resident->IsAttackPresentationActive() ? resident->WorkObject()
                                                                                          : nullptr;
    if (opponent) lastStrikeSeen = Time::Unscaled();
    const bool ends = isFightShown && !opponent && Time::Unscaled() - lastStrikeSeen >= SecondsAfterStrike;
    if (!ends && (!opponent || (isFightShown && inspectionOpponent == opponent))) return;

    isFightShown = opponent;
    inspectionOpponent = opponent;
    const VantrethHud* const hud = game->Hud;
    game->CameraController->ShowBeside(opponent, hud->Document() ? hud->Find<HudLayoutPass>()->EdgesAroundLand()
                                                                 : CoveredEdges());
    RevealAroundInspected();
}

void ResidentInspection::RefreshMovingInspectionCutaway()
{
    SettlerAgent* const resident = inspectionCutawayResident;
    if (resident && resident->IsOnExpedition()) return FocusCameraOn(resident);
    AimAtBody();
    WatchFight();
    if (HasInspectionViewChanged()) return RevealAroundInspected();
    if (Time::Unscaled() < nextInspectionCutawayFollowPollTime) return;

    nextInspectionCutawayFollowPollTime = Time::Unscaled() + InspectionCutawayFollowPollSeconds;
    // Both move all the time.
    if (isFightShown) return RevealAroundInspected();
    // The camera follows its subject, and turns aside to its work.
    if (inspectionCutawayLastScenery != CurrentScenery() ||
        CutawayRules::ShouldRefreshMovingInspectionCutaway(inspectionCutawayLastView.Position,
                                                           game->CameraController->ViewAtGoal().Position))
        return RevealAroundInspected();
    Cutaway().ClearPassersBy(*game, inspectionCutawayTarget->Position(), inspectionCutawayResident,
                             inspectionCutawayResident ? nullptr : inspectionCutawayTarget.Get());
}

// What can't wait for the next look, or this frame would show a sleeper without its bed, or the ring of a stone that
// has just been marked without the stone.
void ResidentInspection::OnAfterFrame()
{
    if (!IsInspecting()) return;
    if (HasSubjectLainDownOrRisen()) FocusCameraOn(inspectionCutawayResident);
    else if (inspectionCutawayLastScenery.NewestJob != NewestJob()) RevealAroundInspected();
}

Routine ResidentInspection::RestoreInspectionFoliageAfterDelay(double delaySeconds)
{
    co_await RealSeconds(std::max(0.0, delaySeconds));
    while (game->CameraController && game->CameraController->IsInspectionViewActive())
        co_await RealSeconds(InspectionCutawayFollowPollSeconds);
    Cutaway().Restore();
}

// ---- The end of a close-up

bool ResidentInspection::ExitFocusedInspectionToWorld()
{
    const bool wasInspecting = game->CameraController && game->CameraController->ExitInspectionToWorld();
    EndFocusedInspectionPresentation();
    return wasInspecting;
}

void ResidentInspection::EndFocusedInspectionPresentation()
{
    inspectionCutawayTarget = nullptr;
    inspectionCutawayResident = nullptr;
    nextInspectionCutawayFollowPollTime = 0;
    EndPortraits();
    RestoreInspectionFoliage();
}

void ResidentInspection::EndPortraits()
{
    for (SettlerAgent* resident : game->Settlers())
        if (resident) resident->EndVisualInspection();
    if (SceneObject* child = game->Family ? game->Family->YoungResidentTransform() : nullptr)
        if (SettlerVisualRig* rig = child->Get<SettlerVisualRig>()) rig->EndFocusedInspection();
}

void ResidentInspection::RestoreInspectionFoliage()
{
    foliageRevealRoutine.Stop();
    if (cutaway) cutaway->Restore();
}

void ResidentInspection::OnDisabled()
{
    selectionRevealResident = nullptr;
    RestoreInspectionFoliage();
}
}
