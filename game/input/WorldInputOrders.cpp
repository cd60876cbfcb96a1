#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/society/story/Lesson.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// What a tap orders, and how its answer is shown.
namespace Vantreth
{
namespace
{
constexpr double DoubleTapSeconds = 0.48;
// In units of the interface.
constexpr float FingerWidth = 2 * HudPageStack::GuardRadius;
}

void WorldInputController::Tap(const Vector2& position)
{
    std::optional<WorldHit> found = CastWorldRay(position);
    if (!found) return;
    WorldHit& hit = *found;
    PreferInspectedResident(position, hit);
    PreferHiddenResident(position, hit);
    AssistMissedTap(position, hit);

    // A building stands where its preview did, also when somebody is just walking there.
    if (game->Buildings && game->Buildings->MovingBuilding()) return MoveBuilding(TileOf(hit), hit.Point);
    if (IsPlacing()) return PlaceBuilding(TileOf(hit), hit.Point);
    hit.Tile = hit.Resource ? hit.Resource->Tile() : hit.Building ? hit.Building->Tile.Get() : hit.Tile;

    if (hit.Child)
    {
        if (game->Hud) game->Hud->OpenFamily();
        return game->Say(Fill("{0} is in the {1} stage. Choose a caregiver and a direct care action.",
                              hit.Child->DisplayName, ToLower(hit.Child->StageName())));
    }
    if (hit.Visitor)
    {
        if (!game->Hud) return;
        return hit.Visitor->IsTrader ? game->Hud->OpenTradeCaravan() : game->Hud->OpenVisitor();
    }
    if (hit.Resident) return SelectResident(*hit.Resident, position);

    SettlerAgent* selected = Selected();
    if (!selected || !TryOrder(*selected, hit)) Inspect(hit);
}

// ---- Buildings

bool WorldInputController::TryDraggedWallLine(const Vector2& end)
{
    if (!pointerPlacementDrag || !pointerMoved || !game->Buildings ||
        game->Buildings->SelectedBuilding() != BuildingKind::WoodenWall)
        return false;
    WorldTile* startTile = pointerStartTile.Get();
    WorldTile* endTile = TileAt(end);
    if (!startTile || !endTile) return false;

    int placedCount = 0;
    std::string message;
    const bool succeeded = game->Buildings->TryPlaceWallLine(startTile, endTile, placedCount, message);
    game->Say(message);
    ContextualOrderPulse::Show(endTile->Object().Position(),
                               succeeded ? ContextualOrderKind::Place : ContextualOrderKind::Blocked);
    return true;
}

void WorldInputController::MoveBuilding(WorldTile* tile, const Vector3& point)
{
    WorldTile* resolvedTile = nullptr;
    Vector3 resolvedPosition = point;
    std::string message;
    const bool succeeded =
        game->Buildings->TryMoveSelectedFlexible(tile, point, resolvedTile, resolvedPosition, message);
    game->Say(message);
    ContextualOrderPulse::Show(succeeded && resolvedTile ? resolvedPosition : point,
                               succeeded ? ContextualOrderKind::Place : ContextualOrderKind::Blocked);
    if (!succeeded || !game->Hud) return;
    game->Hud->FinishBuildingMove();
    game->Hud->GuardTappedSpot();
}

void WorldInputController::PlaceBuilding(WorldTile* tile, const Vector3& point)
{
    // Read before placing, which may advance the one and clear the other.
    const Lesson lesson = game->CurrentLesson();
    const BuildingKind kind = *game->Buildings->SelectedBuilding();

    WorldTile* resolvedTile = nullptr;
    Vector3 resolvedPosition = point;
    std::string message;
    const bool succeeded = game->Buildings->TryPlaceFlexible(tile, point, resolvedTile, resolvedPosition, message);
    if (!message.empty() && !VantrethHud::ShouldUsePersistentBuildDockInsteadOfToast(lesson, kind, succeeded))
        game->Say(message);
    ContextualOrderPulse::Show(succeeded && resolvedTile ? resolvedPosition : point,
                               succeeded ? ContextualOrderKind::Place : ContextualOrderKind::Blocked);
    if (!succeeded) return;
    // Walls go on: the next one's place may lie under the same finger, and so does the beginning of a line.
    if (IsPlacing()) lastWallTap = {point, Time::Unscaled()};
    // Else the second half of a double tap would select the new building.
    else if (game->Hud) game->Hud->GuardTappedSpot();
}

// Two neighbours lie a whole tile apart, from however far away one looks at them.
bool WorldInputController::RepeatsWallTap(const Vector2& position)
{
    constexpr float HalfATile = 0.5f;
    if (!IsPlacing() || Time::Unscaled() - lastWallTap.Time > HudPageStack::DoubleTapSeconds) return false;
    // Not what the finger meets, which is the new wall.
    const Ray ray = colonyCamera->ScreenRay(position);
    const Vector3 place = ray.Origin + ray.Direction * ((lastWallTap.Place.y - ray.Origin.y) / ray.Direction.y);
    if (GroundDistance(place, lastWallTap.Place) > HalfATile) return false;
    // Whoever goes on tapping there still means the first tap.
    lastWallTap.Time = Time::Unscaled();
    return true;
}

// ---- Residents

bool WorldInputController::WasJustTapped(const SettlerAgent* resident) const
{
    return resident && lastResidentTap.Resident == resident &&
           Time::Unscaled() - lastResidentTap.Time <= DoubleTapSeconds;
}

void WorldInputController::SelectResident(SettlerAgent& resident, const Vector2& position)
{
    // Whoever follows a runner with the finger means it, too.
    const bool isDoubleTap = WasJustTapped(&resident);
    lastResidentTap = {&resident, position, Time::Unscaled()};
    if (isDoubleTap) return ShowCloseUp(resident);
    if (!game->Hud) return;
    game->Hud->SelectSettler(&resident);
    // Its card may open under the finger.
    game->Hud->GuardTappedSpot();
}

SettlerAgent* WorldInputController::SecondTapOn(const Vector2& position, bool isOnUi) const
{
    SettlerAgent* const resident = Selected();
    if (!WasJustTapped(resident) || IsPlacing()) return nullptr;
    const Vector2 way = glm::abs(position - lastResidentTap.Position) /
                        HudLayout::ResponsiveSafePanelScale(Screen::Width(), Screen::Height(), Screen::SafeArea());
    if (std::max(way.x, way.y) <= HudPageStack::GuardRadius) return resident;
    // Beside the guarded square the card takes the tap, and so does whatever can be worked at.
    if (isOnUi || glm::length(way) > FingerWidth) return nullptr;
    const std::optional<WorldHit> hit = CastWorldRay(position);
    return hit && hit->IsWork() ? nullptr : resident;
}

void WorldInputController::ShowCloseUp(SettlerAgent& resident)
{
    lastResidentTap.Time = Time::Unscaled();
    if (game->Hud) game->Hud->SelectSettler(&resident);
    game->Inspection->FocusCameraOn(&resident);
}

bool WorldInputController::TryOrder(SettlerAgent& resident, const WorldHit& hit)
{
    // An order may advance the tutorial.
    const Lesson lesson = game->CurrentLesson();
    ContextualOrderKind kind = ContextualOrderKind::Move;
    std::string sentence;
    bool succeeded = false;
    RoofPlanSaveData plan;
    if (hit.Resource)
    {
        kind = ContextualOrderKind::Work;
        succeeded = resident.TryAssignContinuousResource(hit.Resource, sentence);
    }
    else if (hit.Building && !hit.Building->IsComplete())
    {
        kind = ContextualOrderKind::Work;
        succeeded = resident.TryAssignConstruction(hit.Building, sentence);
    }
    else if (game->World && game->World->TryGetRoofPlan(hit.Tile, plan))
        succeeded = resident.TryAssignRoofPlan(hit.Tile, sentence);
    else if (hit.Animal)
    {
        kind = ContextualOrderKind::Hunt;
        succeeded = resident.TryHunt(hit.Animal, sentence);
    }
    else if (hit.Carcass)
    {
        kind = ContextualOrderKind::Hunt;
        succeeded = resident.TryHarvestCarcass(hit.Carcass, sentence);
    }
    else if (hit.Raider)
    {
        kind = ContextualOrderKind::Hunt;
        succeeded = resident.TryDefendAgainst(hit.Raider, sentence);
    }
    else if (hit.Tile && !hit.Building) succeeded = resident.TryMoveByPlayer(hit.Tile, sentence);
    else return false;

    if (!VantrethHud::ShouldUseLabeledWorldOrderConfirmationInsteadOfToast(lesson, succeeded, hit.Resource))
        game->Say(sentence);
    ShowContextualOrderFeedback(resident, hit, kind, succeeded, sentence);
    if (succeeded) game->RequestSave();
    return true;
}

bool WorldInputController::WorldHit::IsWork() const
{
    return Resource || Animal || Carcass || Raider || (Building && Building->IsBlueprint());
}

SceneObject* WorldInputController::WorldHit::OrderObject() const
{
    const auto objectOf = [](const Component* component) { return component ? &component->Object() : nullptr; };
    if (Resource) return objectOf(Resource);
    if (Animal) return objectOf(Animal);
    if (Carcass) return objectOf(Carcass);
    if (Raider) return objectOf(Raider);
    return Building ? objectOf(Building) : objectOf(Tile);
}

WorldInputController::OrderTarget WorldInputController::WorldHit::OrderKind() const
{
    if (Resource)
        return Resource->Kind() == ResourceKind::Wood    ? OrderTarget::Tree
               : Resource->Kind() == ResourceKind::Stone ? OrderTarget::Stone
                                                         : OrderTarget::OtherResource;
    if (Animal) return OrderTarget::Animal;
    if (Carcass) return OrderTarget::Carcass;
    return Building ? OrderTarget::Building : OrderTarget::Ground;
}

void WorldInputController::ShowContextualOrderFeedback(const SettlerAgent& resident, const WorldHit& hit,
                                                       ContextualOrderKind kind, bool succeeded,
                                                       const std::string& sentence) const
{
    const OrderTarget target = hit.OrderKind();
    if (succeeded)
        ContextualOrderPulse::ShowLabeledConfirmation(hit.OrderObject(), kind, &resident.Object(),
                                                      SuccessfulContextualOrderLabel(kind, target),
                                                      SuccessfulContextualOrderElevation(kind, target));
    else
    {
        // Forrest is not tired because of his name.
        const std::string reason = Engine::Replace(sentence, resident.DisplayName(), "");
        // Whoever is away no longer stands where it left.
        SceneObject* const source = resident.IsOnExpedition() ? nullptr : &resident.Object();
        ContextualOrderPulse::ShowLabeledConfirmation(
            hit.OrderObject(), ContextualOrderKind::Blocked, source, RejectedContextualOrderLabel(reason),
            target == OrderTarget::Tree ? ContextualOrderPulse::TreeGuideCalloutElevation : 1.25f);
    }
}

// ---- Nobody is selected, or nothing can be ordered here

void WorldInputController::Inspect(const WorldHit& hit)
{
    if (hit.Resource) return MarkResource(*hit.Resource);
    if (hit.Building)
    {
        if (!game->Hud) return;
        game->Hud->SelectBuilding(hit.Building);
        // Its card may open under the finger.
        return game->Hud->GuardTappedSpot();
    }
    RoofPlanSaveData plan;
    if (game->World && game->World->TryGetRoofPlan(hit.Tile, plan))
        return game->Say(Fill("Roof plan {0}% - {1}. Select a resident and tap this plan to assign them.",
                              RoundToInt(plan.Work * 100),
                              plan.AssignedBuilderId.empty() ? "Awaiting a free resident" : "Assigned to a resident"));
    if (const WildlifeAgent* animal = hit.Animal)
        return game->Say(animal->IsHostile()
                             ? Fill("{0}: {1}, {2}% health. Select a resident to fight.", animal->DisplayName,
                                    animal->Temperament, RoundToInt(animal->HealthPercent() * 100))
                             : Fill("{0}: {1}. Yields {2} food after field dressing.", animal->DisplayName,
                                    animal->Habitat, animal->FoodYield));
    if (const WildlifeCarcass* carcass = hit.Carcass)
        return game->Say(Fill("{0}: {1} food, fresh for {2}m. Select a resident and tap it to collect.",
                              carcass->DisplayName(), carcass->FoodYield, (carcass->FreshnessSeconds() + 59) / 60));
    // A close-up of the child has no card whose button would lead back.
    if (game->Inspection->ExitFocusedInspectionToWorld())
    {
        // The town comes back below the finger.
        if (game->Hud) game->Hud->GuardTappedSpot();
        return;
    }
    if (hit.Tile && hit.Tile->Locked() && ShouldShowUnsecuredFrontierHint(game->CurrentLesson()))
        game->Say(
            "Unsecured frontier. You can travel and build here; securing land improves regrowth and advances frontier "
            "events.");
}

void WorldInputController::MarkResource(ResourceNode& node)
{
    if (ShouldBlockAutomaticResourceMark(HasCompletedStockpile()))
    {
        game->Say("Build a Stockpile first. Then select a resident and tap a tree or rock.");
        return ContextualOrderPulse::ShowLabeledConfirmation(
            &node.Object(), ContextualOrderKind::Blocked, nullptr, "STORAGE NEEDED",
            node.Kind() == ResourceKind::Wood ? ContextualOrderPulse::TreeGuideCalloutElevation
                                              : ContextualOrderPulse::StoneGuideCalloutElevation);
    }
    if (!game->JobBoard) return;
    std::string message;
    TryMark(*game, &node, message);
    game->Say(message);
}

bool WorldInputController::HasCompletedStockpile() const
{
    return game->Buildings && game->Buildings->HasBuilding(BuildingKind::Stockpile);
}
}
