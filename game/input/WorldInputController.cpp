#include "game/input/WorldInputController.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"
#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <iterator>
#include <numbers>

// Gestures. A pointer that stays near where it went down is a tap, any other drags the map; while a building is being
// placed it drags the building, and letting go places it.
namespace Vantreth
{
namespace
{
constexpr float ZoomPerPinchPixel = 0.018f;
constexpr float TurnPerPinchDegree = 0.55f;
constexpr float ZoomPerNotch = 0.9f;
constexpr float TurnPerSecond = 50;

bool IsNear(const Vector2& one, const Vector2& other)
{
    return glm::length(one - other) <= WorldInputController::TapThreshold * Screen::Fineness();
}
}

void WorldInputController::Configure(VantrethGame& owner)
{
    game = &owner;
    colonyCamera = Camera::Main();
    cameraController = game->CameraController;
}

void WorldInputController::OnUpdate()
{
    if (!game || !colonyCamera || !cameraController) return;

    if (!Input::Touches().empty()) UpdateTouches();
    else
    {
        UpdateMouse();
        UpdateKeys();
    }
    if (Input::IsPressed(Key::Escape)) StepBack();
}

void WorldInputController::StepBack()
{
    VantrethHud* const hud = game->Hud;
    if (hud && hud->LeaveFrontPage()) return;
    if (IsPlacing()) return EndPlacement();
    if (game->Inspection->ExitFocusedInspectionToWorld() || !hud) return;
    if (hud->SelectedSettler() || hud->SelectedBuilding()) hud->SelectSettler(nullptr);
    else hud->HideQuestForWorldFocus();
}

bool WorldInputController::IsOverUi(const Vector2& position) const
{
    return game->Hud && game->Hud->IsPointerOverUi(position.x, position.y);
}

bool WorldInputController::IsPlacing() const
{
    return game->Buildings && (game->Buildings->SelectedBuilding() || game->Buildings->MovingBuilding());
}

SettlerAgent* WorldInputController::Selected() const { return game->Hud ? game->Hud->SelectedSettler() : nullptr; }

// ---- One pointer, finger or left button

void WorldInputController::BeginPointer(const Vector2& position, bool isOnUi)
{
    pointerMoved = false;
    pointerSecondTapOn = SecondTapOn(position, isOnUi);
    pointerActive = !isOnUi;
    pointerPlacementDrag = false;
    pointerRests = false;
    pointerStart = pointerLast = position;
    HoldBuilding();
}

// A second tap on the card that chose the building may slip. It holds the building only once it is drawn.
void WorldInputController::HoldBuilding()
{
    if (!pointerActive || pointerPlacementDrag || pointerRests || !IsPlacing() || TapGuard::IsSecondTap()) return;
    pointerPlacementDrag = true;
    pointerRepeatsWall = RepeatsWallTap(pointerStart);
    pointerStartTile = TileAt(pointerStart);
    guidedPlacementPreviewPinned = false;
    UpdatePlacementPreview(pointerStart);
}

void WorldInputController::MovePointer(const Vector2& position)
{
    if (!IsNear(position, pointerStart)) pointerMoved = true;
    if (!pointerActive) return;

    HoldBuilding();
    // A second tap that slips would end the close-up that the first one has opened.
    const bool onlySlips = TapGuard::IsSecondTap() && cameraController->IsInspectionViewActive();
    if (pointerPlacementDrag) UpdatePlacementPreview(position);
    else if (pointerMoved && !IsPlacing() && !onlySlips)
    {
        cameraController->Pan(position.x - pointerLast.x, position.y - pointerLast.y);
        // Whoever draws the map has done with the tap before.
        if (!TapGuard::IsSecondTap()) lastResidentTap = {};
    }
    pointerLast = position;
}

void WorldInputController::EndPointer(const Vector2& position)
{
    // A mouse may be let go outside the window, where nobody sees what it would build.
    const Rect window{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    if (!window.Contains(position)) return ForgetPointer();
    const bool isMeant =
        pointerPlacementDrag ? pointerMoved || !pointerRepeatsWall : !pointerMoved && !TapGuard::IsSecondTap();
    if (pointerSecondTapOn && !pointerMoved) ShowCloseUp(*pointerSecondTapOn);
    else if (pointerActive && !pointerRests && isMeant && !IsOverUi(position) && !TryDraggedWallLine(position))
        Tap(position);
    ForgetPointer();
}

void WorldInputController::ForgetPointer()
{
    pointerActive = false;
    pointerPlacementDrag = false;
    pointerSecondTapOn = nullptr;
}

// ---- Fingers

// Another finger does something meanwhile. This one may still draw the land, but lifting it means nothing.
void WorldInputController::RestPointer()
{
    if (pointerPlacementDrag) HidePlacementPreview();
    pointerPlacementDrag = false;
    pointerSecondTapOn = nullptr;
    pointerRests = true;
    // It draws on once it moves anew. Else it would hold the view that the other one has just called for.
    pointerMoved = false;
    pointerStart = pointerLast;
}

// The other thumb has tapped. This one may still draw the land, but not slip out of the close-up that has opened.
void WorldInputController::LeavePointerTo(const Touch& thumb)
{
    pointerActive = !cameraController->IsInspectionViewActive();
    pointerRests = true;
    pointerMoved = false;
    pointerStart = pointerLast = thumb.Position;
}

void WorldInputController::UpdateTouches()
{
    const std::vector<Touch>& touches = Input::Touches();
    for (const Touch& touch : touches)
    {
        if (touch.Phase != TouchPhase::Began) continue;
        std::erase(fingersOnUi, touch.Finger);
        if (touch.BeganOverUi || IsOverUi(touch.Position)) fingersOnUi.push_back(touch.Finger);
        if (pointerActive) RestPointer();
    }
    // A page has opened over a finger that rests: the world behind it stands still.
    if (game->Hud && game->Hud->IsAnyPageOpen()) pointerActive = false;

    // A thumb that rests on a card or a bar leaves the land to the others.
    std::vector<Touch> onLand;
    std::ranges::copy_if(touches, std::back_inserter(onLand), [this](const Touch& touch) { return !IsOnUi(touch); });
    WatchThumb(onLand);
    const Touch touch = onLand.empty() ? touches.back() : tapsBesideThumb ? onLand[1] : onLand.front();
    lastTouch = touch.Position;
    mouseAtLastTouch = Input::MousePosition();
    if (onLand.size() > 1 && !tapsBesideThumb) return UpdatePinch(onLand[0], onLand[1]);
    // The next pair may be of the same fingers, but not where they were.
    previousPinchFingers[0] = -1;

    switch (touch.Phase)
    {
    case TouchPhase::Began: BeginPointer(touch.Position, IsOnUi(touch)); break;
    case TouchPhase::Moved:
    case TouchPhase::Stationary: MovePointer(touch.Position); break;
    case TouchPhase::Ended:
    case TouchPhase::Cancelled: {
        const bool wasPlacing = pointerPlacementDrag;
        if (touch.Phase == TouchPhase::Ended) EndPointer(touch.Position);
        if (wasPlacing) HidePlacementPreview();
        ForgetPointer();
        if (tapsBesideThumb) LeavePointerTo(onLand[0]);
        break;
    }
    }
}

bool WorldInputController::IsOnUi(const Touch& touch) const
{
    return std::find(fingersOnUi.begin(), fingersOnUi.end(), touch.Finger) != fingersOnUi.end();
}

// Whoever holds a phone with one thumb on the land taps with the other. Once either moves, they are a pair.
void WorldInputController::WatchThumb(const std::vector<Touch>& onLand)
{
    if (!onLand.empty() && (onLand[0].Phase == TouchPhase::Began || !IsNear(onLand[0].Position, thumbPlace)))
    {
        thumbPlace = onLand[0].Position;
        thumbRestsSince = Time::Unscaled();
    }
    const bool isPair = onLand.size() == 2 && Time::Unscaled() - thumbRestsSince >= Input::ThumbRestSeconds;
    tapsBesideThumb = isPair && (onLand[1].Phase == TouchPhase::Began ||
                                 (tapsBesideThumb && IsNear(onLand[1].Position, pointerStart)));
}

void WorldInputController::UpdatePinch(const Touch& first, const Touch& second)
{
    const Vector2 way = second.Position - first.Position;
    const float distance = glm::length(way);
    const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;

    // The first frame of a pair, also after a third finger has changed it, only records.
    const bool isSamePair = first.Phase != TouchPhase::Began && second.Phase != TouchPhase::Began &&
                            first.Finger == previousPinchFingers[0] && second.Finger == previousPinchFingers[1];
    if (isSamePair)
    {
        cameraController->Zoom((distance - previousPinchDistance) * ZoomPerPinchPixel);
        cameraController->Rotate(AngleDifference(previousPinchAngle, angle) * TurnPerPinchDegree);
    }
    previousPinchDistance = distance;
    previousPinchAngle = angle;
    previousPinchFingers[0] = first.Finger;
    previousPinchFingers[1] = second.Finger;
    RestPointer();
    pointerActive = false;
}

// ---- Mouse and keys

void WorldInputController::UpdateMouse()
{
    const Vector2 mouse = Input::MousePosition();
    if (!IsPlacing())
    {
        guidedPlacementPreviewPinned = false;
        HidePlacementPreview();
    }
    else if (guidedPlacementPreviewPinned && (mouse == mouseAtPinning || IsOverUi(mouse))) ShowPinnedPreview();
    else if (const Vector2 hover = HoverPosition(); !IsOverUi(hover))
    {
        guidedPlacementPreviewPinned = false;
        UpdatePlacementPreview(hover);
    }

    if (std::abs(Input::Wheel()) > 0.01f && !IsOverUi(mouse)) cameraController->Zoom(Input::Wheel() * ZoomPerNotch);

    // A card that has opened under the first click takes the second one, and the world hears no more of it.
    const auto isTakenClick = [](const InputEvent& event) {
        return event.Kind == InputKind::Press && event.Finger == InputEvent::Mouse && event.IsPrimary && event.IsUsed;
    };
    if (std::ranges::any_of(Input::Events(), isTakenClick))
        if (SettlerAgent* const resident = SecondTapOn(mouse, true)) ShowCloseUp(*resident);

    if (Input::IsPressed(MouseButton::Left)) BeginPointer(mouse, IsOverUi(mouse));
    else if (Input::IsHeld(MouseButton::Left)) MovePointer(mouse);
    if (Input::IsReleased(MouseButton::Left)) EndPointer(mouse);
    // The window has lost the player's attention: nobody will let go.
    else if (!Input::IsHeld(MouseButton::Left)) ForgetPointer();

    for (const MouseButton button : {MouseButton::Right, MouseButton::Middle})
    {
        if (Input::IsPressed(button)) pointerLast = mouse;
        if (!Input::IsHeld(button)) continue;
        cameraController->Pan(mouse.x - pointerLast.x, mouse.y - pointerLast.y);
        pointerLast = mouse;
    }
}

void WorldInputController::UpdateKeys()
{
    // The world behind a page stands still.
    if (game->Hud && game->Hud->IsAnyPageOpen()) return;
    const float turn = TurnPerSecond * static_cast<float>(Time::UnscaledStep());
    if (Input::IsHeld(Key::Q)) cameraController->Rotate(-turn);
    if (Input::IsHeld(Key::E)) cameraController->Rotate(turn);
}

void WorldInputController::EndPlacement()
{
    // What the pointer held is gone: letting go means nothing any more.
    if (pointerPlacementDrag) ForgetPointer();
    if (game->Buildings) game->Buildings->Cancel();
}

// ---- The placement preview

Vector2 WorldInputController::HoverPosition()
{
    if (lastTouch && Input::MousePosition() != mouseAtLastTouch) lastTouch.reset();
    return lastTouch ? *lastTouch : Input::MousePosition();
}

void WorldInputController::PrimeGuidedPlacementPreview()
{
    guidedPlacementPreviewPinned = game && colonyCamera && IsPlacing();
    mouseAtPinning = Input::MousePosition();
    if (guidedPlacementPreviewPinned) ShowPinnedPreview();
}

void WorldInputController::ShowPinnedPreview()
{
    // The screen may have been turned since.
    UpdatePlacementPreview(GuidedPlacementScreenPosition(Screen::Width(), Screen::Height()));
}

void WorldInputController::HidePlacementPreview()
{
    if (game->Buildings) game->Buildings->HidePlacementPreview();
}

void WorldInputController::UpdatePlacementPreview(const Vector2& position)
{
    if (!IsPlacing()) return HidePlacementPreview();

    if (pointerPlacementDrag && pointerMoved && game->Buildings->SelectedBuilding() == BuildingKind::WoodenWall)
    {
        WorldTile* end = TileAt(position);
        if (pointerStartTile && end)
            return game->Buildings->UpdateWallLinePlacementPreview(pointerStartTile.Get(), end);
    }
    const std::optional<WorldHit> hit = CastWorldRay(position);
    if (!hit) return HidePlacementPreview();
    game->Buildings->UpdatePlacementPreview(TileOf(*hit), hit->Point);
}
}
