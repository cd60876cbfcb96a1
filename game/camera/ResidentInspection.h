#pragma once

#include "engine/core/Component.h"
#include "engine/draw/Camera.h"
#include "game/Engine.h"

#include <string>

// Residents stay visible behind trees and roofs, and a close-up shows one undisturbed: what the camera will see is
// cleared before it moves in, kept clear while the subject walks, and given back when the camera leaves.
namespace Vantreth
{
class ResidentCutaway;
struct GatherJob;
class SettlerAgent;
class VantrethGame;

class ResidentInspection final : public Component
{
public:
    static constexpr double InspectionCutawaySeconds = 12.0;
    static constexpr double ExplicitResidentPortraitSeconds = 86400.0;

    void Configure(VantrethGame& owner) { game = &owner; }

    // A person is followed until the player returns to the world.
    void FocusCameraOn(SettlerAgent* resident);
    void FocusCameraOn(SceneObject* target, const std::string& displayName);
    // Whether the camera was in a close-up.
    bool ExitFocusedInspectionToWorld();
    void EndFocusedInspectionPresentation();
    void FrameResidentInWorld(SettlerAgent* resident);
    void RevealSelectedResident(SettlerAgent* resident);
    bool IsResidentInspectionActive() const;
    // Whom the close-up on screen shows; none for other subjects.
    SettlerAgent* InspectedResident() const { return inspectionCutawayResident; }
    // A close-up hides it or a part of it: taps pass it by.
    bool IsClearedAway(const SceneObject& object) const;

    void OnUpdate() override { UpdatePersistentSelectionReveal(); }
    void OnAfterFrame() override;
    void OnDisabled() override;

private:
    void UpdatePersistentSelectionReveal();
    void BeginInspectionCutaway(SceneObject& target, SettlerAgent* resident);
    bool IsInspecting() const;
    void RevealAroundInspected();
    bool HasInspectionViewChanged() const;
    // What the view was cleared for, beside places: whoever lies down or gets up changes beds, work has its things, and
    // a tree that is told to be felled gets its ring.
    struct Scenery
    {
        const SceneObject* Work = nullptr;
        bool IsKneeling = false;
        int Sleepers = 0;
        Handle<const GatherJob> NewestJob;
        bool operator==(const Scenery&) const = default;
    };
    Scenery CurrentScenery();
    const GatherJob* NewestJob() const;
    // Whom it strikes, as long as it goes on.
    void WatchFight();
    void AimAtBody();
    bool HasSubjectLainDownOrRisen() const;
    void EndPortraits();
    void RefreshMovingInspectionCutaway();
    Routine RestoreInspectionFoliageAfterDelay(double delaySeconds);
    void RestoreInspectionFoliage();
    ResidentCutaway& Cutaway();

    Handle<VantrethGame> game;
    Handle<ResidentCutaway> cutaway;
    Handle<SceneObject> inspectionCutawayTarget;
    Handle<SettlerAgent> inspectionCutawayResident;
    Scenery inspectionCutawayLastScenery;
    // None once it is gone, and when the subject had work for the last time.
    Handle<const SceneObject> inspectionCutawayWork;
    double inspectionCutawayWorkSeen = -100;
    float inspectionAim = 0;
    Handle<const SceneObject> inspectionOpponent;
    bool isFightShown = false;
    double lastStrikeSeen = 0;
    // What the camera would see after its way there.
    View inspectionCutawayLastView{};
    double nextInspectionCutawayFollowPollTime = 0;
    Handle<SettlerAgent> selectionRevealResident;
    double nextSelectionRevealPollTime = 0;
    RoutineHandle foliageRevealRoutine;
};
}
