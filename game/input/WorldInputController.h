#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/input/ContextualOrderPulse.h"

#include <limits>
#include <optional>
#include <string>
#include <vector>

namespace Engine
{
class Camera;
class Collider;
struct Touch;
}

namespace Vantreth
{
class PlacedBuilding;
class RaiderAgent;
class ResourceNode;
class SettlerAgent;
class VantrethCameraController;
class VantrethGame;
class VisitorAgent;
class WildlifeAgent;
class WildlifeCarcass;
class WorldTile;
class YoungResidentAgent;
enum class Lesson : int;

// Turns touches, mouse, wheel and keys into moves of the camera and into orders on the world. It is the one place where
// a tap on the colony becomes an order: it finds out what the player meant, asks the system that owns the rule, and
// shows the answer as a toast and as a marker at the target. It changes nothing itself, but asks for a save when an
// order was accepted.
//
// One source file for each topic: WorldInputController (gestures), WorldInputTargets (what lies under a tap and near
// it), WorldInputOrders (what the tap orders), WorldInputRules (the pure rules).
class WorldInputController final : public Component
{
public:
    // The pixels are those of a screen with 1080 lines; see Screen::Fineness.
    static constexpr float TapThreshold = 18;
    static constexpr float TouchAssistRadiusPixels = 58;
    static constexpr float TouchAssistWorldRadius = 1.2f;
    static constexpr float ResidentOccluderAssistRadiusPixels = 46;
    static constexpr float SleepingResidentOccluderAssistRadiusPixels = 110;
    static constexpr float ResidentOccluderAssistWorldRadius = 3.8f;
    static constexpr float GuidedTargetTouchAssistRadiusPixels = 112;
    static constexpr int ResourceTouchSearchRadiusTiles = 2;

    void Configure(VantrethGame& owner);

    // A finger or the mouse is down on the world while a building is being placed or moved.
    bool IsPlacementContactActive() const { return HasActivePlacementContact(pointerActive, pointerPlacementDrag); }
    // A building was chosen from a panel: its preview waits in the middle of the screen until the world is touched or
    // the mouse comes over it.
    void PrimeGuidedPlacementPreview();

    void OnUpdate() override;

    // ---- Pure rules
    enum class AssistedTargetKind
    {
        None,
        Resource,
        Wildlife,
        Carcass,
        Settler,
        YoungResident,
        Visitor,
        Building,
        Raider
    };
    // What an order was given on, as far as its label differs.
    enum class OrderTarget
    {
        Ground,
        Tree,
        Stone,
        OtherResource,
        Building,
        Animal,
        Carcass
    };

    static bool HasActivePlacementContact(bool pointerIsActive, bool placementDragActive);
    static Vector2 GuidedPlacementScreenPosition(int screenWidth, int screenHeight);
    static std::string ResidentSelectionPrompt(const std::string& residentName);
    static bool ShouldShowUnsecuredFrontierHint(Lesson lesson);
    static bool ShouldBlockAutomaticResourceMark(bool hasCompletedStockpile);

    static bool IsWithinTouchAssist(float pixelDistance, float worldDistance, float worldRadius,
                                    float pixelRadius = TouchAssistRadiusPixels);
    static bool IsWithinResidentOccluderAssist(float pixelDistance, float radius);
    static bool IsWithinGuidedTargetTouchAssist(float pixelDistance);
    // How near a tap must be to a resident behind a tree or a building to mean the resident.
    static float ResidentOccluderThreshold(bool buildingHit, bool isSleepingResident);
    // A resident whom the player has selected keeps its order: only a tap near itself means a resident then.
    static bool ShouldPreferResidentSelectionAssist(float pixelDistance, float threshold, bool isPlacing,
                                                    bool hasSelectedResident, bool isSelectedResident);
    static bool IsGuideCompatibleWithCommand(AssistedTargetKind targetKind, ContextualOrderKind command);
    static float DistanceToScreenSegment(const Vector2& point, const Vector2& start, const Vector2& end);

    static const char* SuccessfulContextualOrderLabel(ContextualOrderKind kind, OrderTarget target);
    static float SuccessfulContextualOrderElevation(ContextualOrderKind kind, OrderTarget target);
    // Names the reason that the refusal's sentence gives.
    static const char* RejectedContextualOrderLabel(const std::string& sentence);

    // What the end of a touch does at this point.
    void Tap(const Vector2& position);

private:
    // What lies under a point of the screen, each kind found or not.
    struct WorldHit
    {
        Vector3 Point{0, 0, 0};
        WorldTile* Tile = nullptr;
        ResourceNode* Resource = nullptr;
        WildlifeAgent* Animal = nullptr;
        WildlifeCarcass* Carcass = nullptr;
        // Only while somebody is selected, who can be sent at it.
        RaiderAgent* Raider = nullptr;
        SettlerAgent* Resident = nullptr;
        YoungResidentAgent* Child = nullptr;
        VisitorAgent* Visitor = nullptr;
        PlacedBuilding* Building = nullptr;

        bool IsPerson() const { return Resident || Child || Visitor; }
        bool IsGroundOnly() const { return !Resource && !Animal && !Carcass && !Raider && !Building && !IsPerson(); }
        // A tree, a stone, an animal, a carcass, a raider or a plan.
        bool IsWork() const;
        // What an order on this hit is shown at.
        SceneObject* OrderObject() const;
        OrderTarget OrderKind() const;
    };
    struct AssistedTarget
    {
        AssistedTargetKind Kind = AssistedTargetKind::None;
        Engine::Component* Component = nullptr;
        float ScreenDistanceSquared = std::numeric_limits<float>::max();
    };
    struct CandidateSearch;

    // ---- Gestures
    void UpdateTouches();
    void WatchThumb(const std::vector<Touch>& onLand);
    void UpdatePinch(const Touch& first, const Touch& second);
    void UpdateMouse();
    void UpdateKeys();
    // Closes one thing at a time: the front page, the placement, the close-up, the card, the tasks.
    void StepBack();
    void EndPlacement();
    void BeginPointer(const Vector2& position, bool isOnUi);
    void HoldBuilding();
    void RestPointer();
    void LeavePointerTo(const Touch& thumb);
    void MovePointer(const Vector2& position);
    void EndPointer(const Vector2& position);
    bool IsOverUi(const Vector2& position) const;
    bool IsOnUi(const Touch& touch) const;
    bool IsPlacing() const;
    SettlerAgent* Selected() const;
    void ForgetPointer();
    // Where the placement preview follows: the mouse, or the last touch until the mouse moves again.
    Vector2 HoverPosition();
    void UpdatePlacementPreview(const Vector2& position);
    void ShowPinnedPreview();
    void HidePlacementPreview();

    // ---- Targets
    // What a finger meets, also behind what is passed.
    std::optional<WorldHit> CastWorldRay(const Vector2& position, const Engine::Collider* passed = nullptr) const;
    WorldTile* TileOf(const WorldHit& hit) const;
    WorldTile* TileAt(const Vector2& position) const;
    // In a close-up the body fills the screen: all of it means the resident, also where its collider ends.
    void PreferInspectedResident(const Vector2& position, WorldHit& hit) const;
    bool IsInSight(const SettlerAgent& resident) const;
    void PreferHiddenResident(const Vector2& position, WorldHit& hit) const;
    void AssistMissedTap(const Vector2& position, WorldHit& hit) const;
    AssistedTarget FindGuidedTarget(const Vector2& position) const;
    static void Replace(WorldHit& hit, const AssistedTarget& target);

    // ---- Orders
    bool TryDraggedWallLine(const Vector2& end);
    void MoveBuilding(WorldTile* tile, const Vector3& point);
    void PlaceBuilding(WorldTile* tile, const Vector3& point);
    // The second half of a double tap that has set a wall.
    bool RepeatsWallTap(const Vector2& position);
    void SelectResident(SettlerAgent& resident, const Vector2& position);
    void ShowCloseUp(SettlerAgent& resident);
    // So recently that the next tap may be the second half of a double tap.
    bool WasJustTapped(const SettlerAgent* resident) const;
    // Whom a touch here means as the second half of a double tap, also when that one has run on meanwhile.
    SettlerAgent* SecondTapOn(const Vector2& position, bool isOnUi) const;
    // False when the hit gives the selected resident nothing to do.
    bool TryOrder(SettlerAgent& resident, const WorldHit& hit);
    void ShowContextualOrderFeedback(const SettlerAgent& resident, const WorldHit& hit, ContextualOrderKind kind,
                                     bool succeeded, const std::string& sentence) const;
    void Inspect(const WorldHit& hit);
    void MarkResource(ResourceNode& node);
    bool HasCompletedStockpile() const;

    Handle<VantrethGame> game;
    Handle<Camera> colonyCamera;
    Handle<VantrethCameraController> cameraController;

    Vector2 pointerStart{0, 0};
    Vector2 pointerLast{0, 0};
    bool pointerActive = false;
    bool pointerMoved = false;
    bool pointerPlacementDrag = false;
    bool pointerRests = false;
    // Where a line of walls begins, however the view moves on under the pointer.
    Handle<WorldTile> pointerStartTile;

    float previousPinchDistance = 0;
    float previousPinchAngle = 0;
    int previousPinchFingers[2] = {-1, -1};
    // Where the first finger on the land has stayed, and whether the second one only taps beside it so far.
    Vector2 thumbPlace{0, 0};
    double thumbRestsSince = 0;
    bool tapsBesideThumb = false;
    // They went down on the interface: no gesture with them moves the world.
    std::vector<int> fingersOnUi;

    struct ResidentTap
    {
        Handle<SettlerAgent> Resident;
        Vector2 Position{0, 0};
        double Time = 0;
    };
    ResidentTap lastResidentTap;
    struct
    {
        Vector3 Place{0, 0, 0};
        double Time = -std::numeric_limits<double>::infinity();
    } lastWallTap;
    // Decided when it goes down: then it can give no order, however late it is lifted.
    Handle<SettlerAgent> pointerSecondTapOn;
    // So does a second tap on a new wall. A line may begin there.
    bool pointerRepeatsWall = false;

    bool guidedPlacementPreviewPinned = false;
    Vector2 mouseAtPinning{0, 0};
    std::optional<Vector2> lastTouch;
    Vector2 mouseAtLastTouch{0, 0};
};
}
