#pragma once

#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "game/Engine.h"

#include <algorithm>
#include <optional>

namespace Engine
{
class Camera;
struct View;
}

namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

// Where the world view looks: what a save keeps of the camera.
struct CameraFrame
{
    float FocusX = 0;
    float FocusZ = 0;
    float Zoom = 7.15f;
    float Yaw = 45;
};

// What covers the edges of the picture, as shares of its width and height.
struct CoveredEdges
{
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
};

// Steers the one orthographic camera through which the colony is seen; it makes that camera beside itself.
// In the world view the player drags, pinches and twists the map. The inspection view looks at one thing from low and
// near, may follow it for a while, and gives the world frame back from which the first close-up started.
//
// The zoom is the camera's size, half the visible height in units: larger values show more.
class VantrethCameraController : public Component
{
public:
    static constexpr float Distance = 32;
    static constexpr float MaximumWorldFocusCoordinate = 24;
    // The rim of the map: people walk further out than the world view looks.
    static constexpr float MaximumInspectionFocusCoordinate = 30;
    static constexpr float MinimumZoom = 1.66f;
    static constexpr float MaximumZoom = 17;
    static constexpr float MinimumInspectionZoom = 1.08f;
    static constexpr float MaximumInspectionZoom = 8;
    static constexpr float ResidentInspectionZoom = 1.13f;
    static constexpr float YoungResidentInspectionZoom = 1.08f;
    static constexpr float PostInspectionWorldZoom = 6.2f;
    static constexpr float WorldPitch = 52;
    static constexpr float ResidentInspectionPitch = 21;
    static constexpr float HighestAim = 0.62f;
    static constexpr float ContextualPairMinimumZoom = 4.8f;
    static constexpr float ContextualPairMaximumZoom = 7.6f;
    static constexpr float FirstHourWorldZoom = 6.25f;
    static constexpr float EstablishedWorldZoom = 7.15f;

    // Opens the frame of the last play, else one with both founders in sight.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    // At once, without easing, from wherever the camera was.
    void SetWorldFrame(const Vector3& newFocus, float newZoom, float newYaw);

    // ---- The player's gestures, in screen pixels, zoom units (positive zooms in) and degrees. A close-up ends where
    // the world's zoom begins.
    void Pan(float screenDeltaX, float screenDeltaY);
    void Zoom(float amount);
    void Rotate(float degrees);

    // ---- Close-ups
    // Aims so high above the ground, but never above a grown-up's chest.
    void FocusOn(const SceneObject* target, float closeZoom, double followSeconds, float height = 1);
    void FocusOn(const Vector3& worldPosition, float closeZoom);
    // From now on so high, since its subject has knelt down or got up.
    void AimAt(float height) { followHeight = std::min(height, HighestAim); }
    // Whoever is followed works at this: the view aims halfway between them, to the side only, so that no card covers
    // its work. None leaves the subject in the middle, and so does what is far away.
    void AimTowards(const SceneObject* work);
    // Widens the close-up until this can be seen beside its subject, where nothing covers the picture. None brings the
    // old zoom back. If the player zooms meanwhile, that counts.
    void ShowBeside(const SceneObject* other, const CoveredEdges& covered = {});
    bool IsInspectionViewActive() const;
    // What the camera will see once it has come to rest.
    View ViewAtGoal() const;
    // Back to the held world frame; false when there is no close-up to leave.
    bool ExitInspectionToWorld();

    // ---- Framing in the world view
    // Both the one who acts and what it acts on, with their names, in the part of the picture that nothing covers. The
    // view widens until they fit.
    void FrameInteraction(const SceneObject* actor, const SceneObject* target, const CoveredEdges& covered = {});
    void CenterWorldOn(const SceneObject* target, float worldZoom);

    // ---- Saving and opening
    // The world frame, during a close-up the held one; none if it could not be opened again.
    std::optional<CameraFrame> CaptureWorldFrame() const;
    static bool IsSavedWorldFrameValid(bool hasFrame, float focusX, float focusZ, float zoom, float savedYaw);
    static float StartingWorldZoomForStage(int storyStage);
    static Vector3 StartingWorldFocusForStage(int storyStage, const Vector3& establishedFocus,
                                              const Vector3& firstFounder, const Vector3& secondFounder);

    // A close-up was left, whoever left it.
    Event<> InspectionExited;
    // What a save keeps has changed. Close-ups and easing raise neither of the two.
    Event<> WorldFrameChanged;

    void OnAfterFrame() override;

private:
    struct Frame
    {
        Vector3 Focus{0, 0, 0};
        float Zoom = 0;
        float Yaw = 0;
    };

    void Place();
    void ZoomInspection(float amount);
    // A close-up was left, and the view is not upright yet.
    bool IsReturningToWorld() const;
    void Follow();
    void AimAtFollowed();
    // To the right; negative to the left.
    float HalfWayToWork() const;
    // Where to look, and the zoom that it takes.
    Vector3 FrameBoth(const Vector3& subject, const Vector3& other);
    void Ease();
    // The size to which the view returns when a close-up ends.
    float ZoomAfterInspection() const;
    void EaseToWorld(const Vector3& newFocus, float newZoom);

    Handle<Camera> colonyCamera;
    Vector3 focus{0, 0, 0};
    Vector3 desiredFocus{0, 0, 0};
    float desiredZoom = EstablishedWorldZoom;
    bool focusTransition = false;
    Handle<const SceneObject> followTarget;
    double followUntil = 0;
    float followHeight = 0;
    Vector3 followedPlace{0, 0, 0};
    Handle<const SceneObject> followedWork;
    struct Companion
    {
        Handle<const SceneObject> Object;
        CoveredEdges Covered;
        float ZoomBefore = 0;
    };
    std::optional<Companion> companion;
    // By the player, during this fight.
    bool isZoomChosen = false;
    float yaw = 45;
    float currentPitch = WorldPitch;
    float desiredPitch = WorldPitch;
    std::optional<Frame> inspectionReturnFrame;
};
}
