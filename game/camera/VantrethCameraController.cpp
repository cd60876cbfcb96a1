#include "game/camera/VantrethCameraController.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/sound/SoundSource.h"
#include "game/camera/ResidentInspection.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/GroundDistance.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
constexpr float FocusHeight = VantrethCameraController::HighestAim;
constexpr float EasingRate = 7.5f;
// What a framed pair needs around it: a label reaches so far to both sides of its target, by the zoom, and so high.
constexpr float LabelReach = 0.19f;
constexpr float LabelTop = 2.8f;
constexpr float WideningStep = 0.2f;
// A stored focus may lie this far outside without being taken for damage.
constexpr float FocusTolerance = 0.01f;

float ClampZoom(float zoom)
{
    return std::clamp(zoom, VantrethCameraController::MinimumZoom, VantrethCameraController::MaximumZoom);
}

Vector3 ClampFocus(const Vector3& point, float height,
                   float limit = VantrethCameraController::MaximumWorldFocusCoordinate)
{
    return {std::clamp(point.x, -limit, limit), height, std::clamp(point.z, -limit, limit)};
}

Vector3 ClampInspectionFocus(const Vector3& point, float height = FocusHeight)
{
    return ClampFocus(point, height, VantrethCameraController::MaximumInspectionFocusCoordinate);
}

float NormalizeYaw(float degrees) { return std::isfinite(degrees) ? Remainder(degrees, 360) : 45; }

CameraFrame StartingFrame(const VantrethGame& game, const VantrethSaveData& loaded)
{
    if (VantrethCameraController::IsSavedWorldFrameValid(loaded.HasCameraFrame, loaded.CameraFocusX,
                                                         loaded.CameraFocusZ, loaded.CameraZoom, loaded.CameraYaw))
        return {loaded.CameraFocusX, loaded.CameraFocusZ, loaded.CameraZoom, loaded.CameraYaw};

    const int stage = ColonyProgression::CurrentStage(&game);
    Vector3 focus = WorldGrid::CenterWorld();
    const auto& residents = game.Settlers();
    if (residents.size() >= 2 && residents[0] && residents[1])
        focus = VantrethCameraController::StartingWorldFocusForStage(stage, focus, residents[0]->Object().Position(),
                                                                     residents[1]->Object().Position());
    return {focus.x, focus.z, VantrethCameraController::StartingWorldZoomForStage(stage), 45};
}
}

void VantrethCameraController::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    Object().SetTag(Camera::MainTag);
    Camera& camera = Object().Add<Camera>();
    camera.ClearColor = Hex("9EB2AD");
    camera.Near = 0.1f;
    camera.Far = 120;
    Object().Add<SoundListener>();

    const CameraFrame frame = StartingFrame(owner, loaded);
    SetWorldFrame({frame.FocusX, WorldGrid::CenterWorld().y, frame.FocusZ}, frame.Zoom, frame.Yaw);
    InspectionExited.Subscribe(*owner.Inspection, &ResidentInspection::EndFocusedInspectionPresentation);
    WorldFrameChanged.Subscribe(owner, &VantrethGame::RequestSave);
}

void VantrethCameraController::Capture(VantrethSaveData& record) const
{
    const std::optional<CameraFrame> frame = CaptureWorldFrame();
    const CameraFrame written = frame.value_or(CameraFrame{});
    record.HasCameraFrame = frame.has_value();
    record.CameraFocusX = written.FocusX;
    record.CameraFocusZ = written.FocusZ;
    record.CameraZoom = written.Zoom;
    record.CameraYaw = written.Yaw;
}

void VantrethCameraController::SetWorldFrame(const Vector3& newFocus, float newZoom, float newYaw)
{
    colonyCamera = Object().Get<Camera>();
    if (!colonyCamera) return;

    focus = desiredFocus = ClampFocus(newFocus, newFocus.y);
    desiredZoom = ClampZoom(newZoom);
    colonyCamera->Size = desiredZoom;
    yaw = NormalizeYaw(newYaw);
    inspectionReturnFrame.reset();
    currentPitch = desiredPitch = WorldPitch;
    Place();
}

void VantrethCameraController::Place()
{
    const Quaternion rotation = FromEuler(currentPitch, yaw, 0);
    Object().SetRotation(rotation);
    Object().SetPosition(focus - rotation * Vector3(0, 0, Distance));
}

View VantrethCameraController::ViewAtGoal() const
{
    View view = colonyCamera->View();
    const float widening = desiredZoom / view.HalfHeight;
    const Quaternion rotation = FromEuler(desiredPitch, yaw, 0);
    view.Right = rotation * Vector3(1, 0, 0);
    view.Up = rotation * Vector3(0, 1, 0);
    view.Forward = rotation * Vector3(0, 0, 1);
    view.Position = desiredFocus - view.Forward * Distance;
    view.HalfWidth *= widening;
    view.HalfHeight *= widening;
    view.PixelsPerUnit /= widening;
    return view;
}

bool VantrethCameraController::IsInspectionViewActive() const
{
    return colonyCamera &&
           (inspectionReturnFrame || followTarget || desiredPitch < WorldPitch - 0.5f || desiredZoom < MinimumZoom);
}

float VantrethCameraController::ZoomAfterInspection() const
{
    if (inspectionReturnFrame && std::isfinite(inspectionReturnFrame->Zoom))
        return ClampZoom(inspectionReturnFrame->Zoom);
    const float size = colonyCamera->Size;
    return std::isfinite(size) ? ClampZoom(std::max(size, PostInspectionWorldZoom)) : PostInspectionWorldZoom;
}

// ---- Gestures

void VantrethCameraController::Pan(float screenDeltaX, float screenDeltaY)
{
    if (!colonyCamera) return;

    const bool wasInspecting = IsInspectionViewActive();
    const float size = wasInspecting          ? ZoomAfterInspection()
                       : IsReturningToWorld() ? desiredZoom
                                              : ClampZoom(colonyCamera->Size);
    followTarget = nullptr;
    companion.reset();
    focusTransition = false;
    currentPitch = desiredPitch = WorldPitch;
    colonyCamera->Size = size;
    desiredZoom = size;

    const float unitsPerPixel = 2 * size / static_cast<float>(std::max(1, Screen::Height()));
    const Vector3 forward = Object().Forward();
    const Vector3 groundForward = Normalized(Vector3(forward.x, 0, forward.z));
    // Seen from above at a slant, the land looks shorter that way.
    const float slant = std::sin(glm::radians(WorldPitch));
    const Vector3 way = Object().Right() * screenDeltaX + groundForward * (screenDeltaY / slant);
    focus = desiredFocus = ClampFocus(focus - way * unitsPerPixel, focus.y);
    Place();

    if (wasInspecting)
    {
        inspectionReturnFrame.reset();
        InspectionExited.Raise();
    }
    WorldFrameChanged.Raise();
}

void VantrethCameraController::Zoom(float amount)
{
    if (!colonyCamera) return;
    if (IsInspectionViewActive()) return ZoomInspection(amount);

    if (IsReturningToWorld()) desiredZoom = ClampZoom(desiredZoom - amount);
    else
    {
        desiredZoom = ClampZoom(colonyCamera->Size - amount);
        colonyCamera->Size = desiredZoom;
        focusTransition = false;
    }
    WorldFrameChanged.Raise();
}

void VantrethCameraController::ZoomInspection(float amount)
{
    const float zoom = desiredZoom - amount;
    if (amount < 0 && zoom > MinimumZoom)
    {
        ExitInspectionToWorld();
        return;
    }
    isZoomChosen = companion || isZoomChosen;
    companion.reset();
    // A wider close-up may come nearer by steps.
    desiredZoom = std::clamp(zoom, MinimumInspectionZoom, std::max(MinimumZoom, desiredZoom));
    focusTransition = true;
}

bool VantrethCameraController::IsReturningToWorld() const
{
    return focusTransition && !IsInspectionViewActive() && currentPitch != WorldPitch;
}

void VantrethCameraController::Rotate(float degrees)
{
    if (!colonyCamera) return;

    yaw = NormalizeYaw(yaw + degrees);
    Place();
    WorldFrameChanged.Raise();
}

// ---- Close-ups

void VantrethCameraController::FocusOn(const Vector3& worldPosition, float closeZoom)
{
    if (!colonyCamera) return;

    // A chain of close-ups returns to the frame before the first, also when the camera had not come back to it yet.
    if (!inspectionReturnFrame)
        inspectionReturnFrame = IsReturningToWorld() ? Frame{desiredFocus, desiredZoom, yaw}
                                                     : Frame{focus, ClampZoom(colonyCamera->Size), yaw};
    followTarget = nullptr;
    companion.reset();
    isZoomChosen = false;
    desiredFocus = ClampInspectionFocus(worldPosition);
    desiredZoom = std::clamp(closeZoom, MinimumInspectionZoom, MaximumInspectionZoom);
    desiredPitch = ResidentInspectionPitch;
    focusTransition = true;
}

void VantrethCameraController::FocusOn(const SceneObject* target, float closeZoom, double followSeconds, float height)
{
    if (!colonyCamera || !target) return;

    FocusOn(target->Position(), closeZoom);
    followHeight = std::min(height, FocusHeight);
    desiredFocus.y = followHeight;
    followedPlace = desiredFocus;
    followTarget = target;
    followUntil = Time::Unscaled() + std::max(0.0, followSeconds);
}

void VantrethCameraController::AimTowards(const SceneObject* work)
{
    followedWork = work;
    if (followTarget) AimAtFollowed();
}

void VantrethCameraController::ShowBeside(const SceneObject* other, const CoveredEdges& covered)
{
    if (companion) desiredZoom = companion->ZoomBefore;
    companion.reset();
    if (!other) isZoomChosen = false;
    else if (followTarget && !isZoomChosen) companion = Companion{other, covered, desiredZoom};
}

Vector3 VantrethCameraController::FrameBoth(const Vector3& subject, const Vector3& other)
{
    constexpr float BodyHeight = 0.9f, Margin = 0.3f;
    const Quaternion rotation = FromEuler(ResidentInspectionPitch, yaw, 0);
    const Vector3 right = rotation * Vector3(1, 0, 0), up = rotation * Vector3(0, 1, 0);
    const Vector3 ahead = Normalized(Vector3(up.x, 0, up.z));
    const auto onPicture = [&](const Vector3& point) { return Vector2(glm::dot(point, right), glm::dot(point, up)); };
    const Vector2 a = onPicture(subject), b = onPicture(other);
    const Vector2 lowest = glm::min(a, b) - Margin;
    const Vector2 highest = glm::max(a, b) + Vector2(Margin, Margin + BodyHeight * up.y);

    const CoveredEdges& covered = companion->Covered;
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(std::max(1, Screen::Height()));
    const Vector2 free(aspect * (1 - covered.Left - covered.Right), 1 - covered.Top - covered.Bottom);
    const Vector2 needed = (highest - lowest) / (2.0f * free);
    // It never narrows while they fight: it would breathe with each step.
    desiredZoom = std::clamp(std::max(needed.x, needed.y), desiredZoom, std::max(desiredZoom, MaximumInspectionZoom));

    const Vector2 aside(aspect * (covered.Left - covered.Right), covered.Bottom - covered.Top);
    const Vector2 middle = (lowest + highest) * 0.5f - aside * desiredZoom;
    return ClampInspectionFocus(right * middle.x + ahead * ((middle.y - followHeight * up.y) / glm::dot(ahead, up)),
                                followHeight);
}

bool VantrethCameraController::ExitInspectionToWorld()
{
    if (!IsInspectionViewActive()) return false;

    const float zoom = ZoomAfterInspection();
    if (inspectionReturnFrame) yaw = inspectionReturnFrame->Yaw;
    EaseToWorld(inspectionReturnFrame ? inspectionReturnFrame->Focus : ClampFocus(focus, focus.y), zoom);
    return true;
}

// ---- Framing

void VantrethCameraController::FrameInteraction(const SceneObject* actor, const SceneObject* target,
                                                const CoveredEdges& covered)
{
    if (!colonyCamera || !actor || !target) return;

    const Quaternion rotation = FromEuler(WorldPitch, yaw, 0);
    const Vector3 right = rotation * Vector3(1, 0, 0), up = rotation * Vector3(0, 1, 0);
    const Vector3 ahead = Normalized(Vector3(up.x, 0, up.z));
    const auto onPicture = [&](const Vector3& point) { return Vector2(glm::dot(point, right), glm::dot(point, up)); };

    const Vector3 from = actor->Position(), to = target->Position();
    const Vector2 a = onPicture(from), b = onPicture(to);
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(std::max(1, Screen::Height()));

    float zoom =
        std::clamp(0.38f * GroundDistance(from, to) + 4.8f, ContextualPairMinimumZoom, ContextualPairMaximumZoom);
    for (;; zoom = std::min(zoom + WideningStep, MaximumZoom))
    {
        // The free part, seen from the middle of the picture.
        const Vector2 half(zoom * aspect, zoom);
        const Vector2 lowest = glm::min(a, b) - Vector2(LabelReach, LabelReach / 2) * zoom;
        const Vector2 highest = glm::max(a, b) + Vector2(LabelReach * zoom, LabelTop * up.y);
        const Vector2 freeLowest = half * Vector2(2 * covered.Left - 1, 2 * covered.Bottom - 1);
        const Vector2 freeHighest = half * Vector2(1 - 2 * covered.Right, 1 - 2 * covered.Top);
        const Vector2 middle = (lowest + highest - freeLowest - freeHighest) * 0.5f;
        const float depth = (middle.y - FocusHeight * up.y) / glm::dot(ahead, up);
        // At the rim of the map the view can't follow, and has to widen.
        const Vector3 wanted = ClampFocus(right * middle.x + ahead * depth, FocusHeight);
        const Vector2 seen = onPicture(wanted);
        const bool fits = glm::all(glm::greaterThanEqual(lowest - seen, freeLowest - 0.01f)) &&
                          glm::all(glm::lessThanEqual(highest - seen, freeHighest + 0.01f));
        // Too far from each other for an upright screen: the actor is on its way to the target.
        if (!fits && zoom >= MaximumZoom && actor != target) return FrameInteraction(target, target, covered);
        if (fits || zoom >= MaximumZoom) return EaseToWorld(wanted, zoom);
    }
}

void VantrethCameraController::CenterWorldOn(const SceneObject* target, float worldZoom)
{
    if (!colonyCamera || !target) return;

    EaseToWorld(ClampFocus(target->Position(), FocusHeight), ClampZoom(worldZoom));
}

void VantrethCameraController::EaseToWorld(const Vector3& newFocus, float newZoom)
{
    const bool wasInspecting = IsInspectionViewActive();
    followTarget = nullptr;
    companion.reset();
    desiredFocus = newFocus;
    desiredZoom = newZoom;
    desiredPitch = WorldPitch;
    focusTransition = true;
    if (wasInspecting)
    {
        inspectionReturnFrame.reset();
        InspectionExited.Raise();
    }
    WorldFrameChanged.Raise();
}

// ---- Every frame, on unscaled time: the view also moves while the game is paused

void VantrethCameraController::OnAfterFrame()
{
    if (!colonyCamera) return;

    Follow();
    if (focusTransition) Ease();
}

float VantrethCameraController::HalfWayToWork() const
{
    constexpr float Beside = 1.8f, HalfBody = 0.4f;
    if (!followedWork || GroundDistance(followedWork->Position(), followTarget->Position()) > Beside) return 0;
    // An upright screen has hardly any room for that.
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(std::max(1, Screen::Height()));
    const float room = std::max(0.0f, aspect * desiredZoom - HalfBody) / 2;
    return std::clamp(glm::dot(followedWork->Position() - followTarget->Position(), Object().Right()) / 2, -room, room);
}

void VantrethCameraController::Follow()
{
    if (!followTarget) return;

    if (Time::Unscaled() >= followUntil)
    {
        followTarget = nullptr;
        return;
    }
    // Easing alone would leave a runner at the edge of the picture, and outside when time runs faster. The rest of the
    // way softens how it starts and stops.
    constexpr float Carried = 0.8f, FarthestStep = 1;
    const Vector3 place = ClampInspectionFocus(followTarget->Position(), followHeight);
    const Vector3 way(place.x - followedPlace.x, 0, place.z - followedPlace.z);
    if (glm::dot(way, way) < FarthestStep * FarthestStep) focus += way * Carried;
    followedPlace = place;
    AimAtFollowed();
    focusTransition = true;
}

void VantrethCameraController::AimAtFollowed()
{
    desiredFocus = followedPlace + Object().Right() * HalfWayToWork();
    if (companion && companion->Object)
        desiredFocus = FrameBoth(followTarget->Position(), companion->Object->Position());
}

void VantrethCameraController::Ease()
{
    const float share = 1 - std::exp(-EasingRate * static_cast<float>(std::max(0.0, Time::UnscaledStep())));
    focus = Blend(focus, desiredFocus, share);
    currentPitch = Blend(currentPitch, desiredPitch, share);
    float size = Blend(colonyCamera->Size, desiredZoom, share);

    const Vector3 left = desiredFocus - focus;
    if (!followTarget && glm::dot(left, left) < 0.0004f && std::abs(size - desiredZoom) <= 0.01f &&
        std::abs(currentPitch - desiredPitch) <= 0.1f)
    {
        focus = desiredFocus;
        currentPitch = desiredPitch;
        size = desiredZoom;
        focusTransition = false;
    }
    colonyCamera->Size = size;
    Place();
}

// ---- Saving and opening

std::optional<CameraFrame> VantrethCameraController::CaptureWorldFrame() const
{
    if (!colonyCamera) return std::nullopt;

    const Frame source = inspectionReturnFrame ? *inspectionReturnFrame : Frame{desiredFocus, desiredZoom, yaw};
    if (!std::isfinite(source.Focus.x) || !std::isfinite(source.Focus.z) || !std::isfinite(source.Zoom))
        return std::nullopt;
    const Vector3 clamped = ClampFocus(source.Focus, 0);
    return CameraFrame{clamped.x, clamped.z, ClampZoom(source.Zoom), NormalizeYaw(source.Yaw)};
}

bool VantrethCameraController::IsSavedWorldFrameValid(bool hasFrame, float focusX, float focusZ, float zoom,
                                                      float savedYaw)
{
    constexpr float Limit = MaximumWorldFocusCoordinate + FocusTolerance;
    // Comparisons with "not a number" are false, so only the yaw needs a test of its own.
    return hasFrame && std::abs(focusX) <= Limit && std::abs(focusZ) <= Limit && zoom >= MinimumZoom &&
           zoom <= MaximumZoom && std::isfinite(savedYaw);
}

float VantrethCameraController::StartingWorldZoomForStage(int storyStage)
{
    return storyStage < 13 ? FirstHourWorldZoom : EstablishedWorldZoom;
}

Vector3 VantrethCameraController::StartingWorldFocusForStage(int storyStage, const Vector3& establishedFocus,
                                                             const Vector3& firstFounder, const Vector3& secondFounder)
{
    if (storyStage >= 13) return establishedFocus;
    const Vector3 middle = (firstFounder + secondFounder) * 0.5f;
    return {middle.x, establishedFocus.y, middle.z};
}
}
