#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/pick/Collider.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// What the player meant: the ray's direct hits, a resident behind a tree or a roof, and what stands near an empty spot.
namespace Vantreth
{
namespace
{
constexpr float RayLength = 150;
// The ground radius for trees and stones, and for buildings, near a tap on the ground.
constexpr float ResourceWorldRadius = 1.35f;
constexpr float BuildingWorldRadius = 2.15f;

constexpr float ResourceAnchor = 0.62f;
constexpr float BuildingAnchor = 0.46f;
constexpr float CarcassAnchor = 0.18f;
constexpr float RaiderAnchor = 0.48f;

// From the middle of a body to its head and feet, also when it lies.
constexpr float BodyRadius = 0.45f;

float AnchorOf(const WildlifeAgent& animal)
{
    return animal.Kind == WildlifeKind::Chicken || animal.Kind == WildlifeKind::Rabbit ? 0.26f : 0.48f;
}

// How far a tap may lie from the middle of a body that it still meets, on a screen with 1080 lines.
float DrawnBodyRadius(const Camera& camera) { return BodyRadius * camera.View().PixelsPerUnit / Screen::Fineness(); }

// On the building's tile, or just beside it.
bool IsAt(const PlacedBuilding& building, const Vector3& ground)
{
    constexpr float Reach = 0.5f + 0.25f;
    const Vector3 way = glm::abs(building.Tile->Object().Position() - ground);
    return std::max(way.x, way.z) <= Reach;
}

// Only its own house hides whoever sleeps there, not the one next door. Without a building it is a tree.
bool CanHide(const PlacedBuilding* building, const SettlerAgent& resident)
{
    if (!resident.IsSleeping()) return true;
    return building ? resident.HomeBuildingId() == building->Data->BuildingId : !resident.IsSleepingInAssignedShelter();
}
}

// Keeps the candidate that stands nearest to the tap on the screen; of equally near ones the first.
struct WorldInputController::CandidateSearch
{
    const VantrethGame& Game;
    const Camera& View;
    Vector2 Tap;
    Vector3 Ground;
    AssistedTarget Best;

    void Consider(AssistedTargetKind kind, Component& component, const Vector3& position, float anchorHeight,
                  float worldRadius, float pixelRadius = TouchAssistRadiusPixels)
    {
        if (!component.Object().IsActive() || Game.Inspection->IsClearedAway(component.Object())) return;
        const float worldDistance = GroundDistance(position, Ground);
        if (worldDistance > worldRadius) return;
        const Vector3 screen = View.ToScreen(position + Vector3(0, anchorHeight, 0));
        const Vector2 way = (Vector2(screen) - Tap) / Screen::Fineness();
        const float distanceSquared = glm::dot(way, way);
        if (screen.z <= 0 || distanceSquared >= Best.ScreenDistanceSquared ||
            !IsWithinTouchAssist(std::sqrt(distanceSquared), worldDistance, worldRadius, pixelRadius))
            return;
        Best = {kind, &component, distanceSquared};
    }

    // Whom the tree or building that was hit may hide, or everybody near bare ground.
    void ConsiderPeople(const WorldHit& hit)
    {
        const bool isOrder = Game.Hud && Game.Hud->SelectedSettler();
        const bool isCover = !hit.IsGroundOnly();
        const float worldRadius = hit.Building ? ResidentOccluderAssistWorldRadius : TouchAssistWorldRadius;
        for (SettlerAgent* resident : Game.Settlers())
        {
            if (!resident || (isCover && !CanHide(hit.Building, *resident))) continue;
            // Somebody selected is sent there, past those who sleep in the houses around.
            if (isOrder && !isCover && resident->IsSleepingInAssignedShelter()) continue;
            Consider(AssistedTargetKind::Settler, *resident, resident->InteractionPresentationWorldPosition(), 0,
                     worldRadius,
                     isCover && resident->IsSleeping() ? SleepingResidentOccluderAssistRadiusPixels
                                                       : TouchAssistRadiusPixels);
        }
        // It lives behind a house, which nobody could tap if the child were larger there than it is drawn.
        const float childRadius =
            isCover ? std::min(DrawnBodyRadius(View), TouchAssistRadiusPixels) : TouchAssistRadiusPixels;
        SceneObject* childObject = Game.Family ? Game.Family->YoungResidentTransform() : nullptr;
        if (YoungResidentAgent* child = childObject ? childObject->Get<YoungResidentAgent>() : nullptr)
            Consider(AssistedTargetKind::YoungResident, *child, childObject->Position(), 0.52f, worldRadius,
                     childRadius);
        if (VisitorAgent* visitor = Game.Visitors ? Game.Visitors->ActiveAgent() : nullptr)
            Consider(AssistedTargetKind::Visitor, *visitor, visitor->Object().Position(), 0.82f, worldRadius);
    }

    void ConsiderResources()
    {
        if (!Game.World) return;
        const GridPosition center = WorldGrid::WorldToGrid(Ground);
        for (int z = -ResourceTouchSearchRadiusTiles; z <= ResourceTouchSearchRadiusTiles; ++z)
            for (int x = -ResourceTouchSearchRadiusTiles; x <= ResourceTouchSearchRadiusTiles; ++x)
            {
                const WorldTile* tile = Game.World->GetTile({center.X + x, center.Z + z});
                ResourceNode* node = tile ? tile->Resource() : nullptr;
                if (node && !node->IsDepleted())
                    Consider(AssistedTargetKind::Resource, *node, node->Object().Position(), ResourceAnchor,
                             ResourceWorldRadius);
            }
    }

    void ConsiderWildlife()
    {
        if (!Game.Wildlife) return;
        for (WildlifeAgent* animal : Game.Wildlife->Animals())
            if (animal && !animal->IsDefeated)
                Consider(AssistedTargetKind::Wildlife, *animal, animal->Object().Position(), AnchorOf(*animal),
                         TouchAssistWorldRadius);
        for (WildlifeCarcass* carcass : Game.Wildlife->Carcasses())
            if (carcass && carcass->FreshnessSeconds() > 0)
                Consider(AssistedTargetKind::Carcass, *carcass, carcass->Object().Position(), CarcassAnchor,
                         TouchAssistWorldRadius);
    }

    // Nobody means those who run away already.
    void ConsiderRaiders()
    {
        if (!Game.Raiders) return;
        for (RaiderAgent* raider : Game.Raiders->Raiders())
            if (raider && !raider->IsDefeated && !raider->IsRetreating)
                Consider(AssistedTargetKind::Raider, *raider, raider->Object().Position(), RaiderAnchor,
                         TouchAssistWorldRadius);
    }

    // An order leaves the ground between houses free. In town hardly any lies out of their reach.
    void ConsiderBuildings(bool isOrder)
    {
        if (!Game.Buildings) return;
        for (PlacedBuilding* building : Game.Buildings->PlacedBuildings())
            if (building && !(isOrder && building->IsComplete() && !IsAt(*building, Ground)))
                Consider(AssistedTargetKind::Building, *building, building->Object().Position(), BuildingAnchor,
                         BuildingWorldRadius);
    }
};

// ---- Direct hits

std::optional<WorldInputController::WorldHit> WorldInputController::CastWorldRay(const Vector2& position,
                                                                                 const Collider* passed) const
{
    const std::optional<RayHit> ray =
        CastRay(colonyCamera->ScreenRay(position), RayLength, [&](const Collider& collider) {
            // Whoever sleeps lies in its bed, not where it has left its way.
            const SettlerAgent* resident = collider.Object().Get<SettlerAgent>();
            return &collider == passed || (resident && resident->IsSleeping()) ||
                   game->Inspection->IsClearedAway(collider.Object());
        });
    if (!ray || !ray->Collider) return std::nullopt;

    const SceneObject& object = ray->Collider->Object();
    WorldHit hit;
    hit.Point = ray->Point;
    hit.Tile = object.GetFromParents<WorldTile>();
    hit.Resource = object.GetFromParents<ResourceNode>();
    hit.Animal = object.GetFromParents<WildlifeAgent>();
    hit.Carcass = object.GetFromParents<WildlifeCarcass>();
    hit.Raider = Selected() ? object.GetFromParents<RaiderAgent>() : nullptr;
    hit.Resident = object.GetFromParents<SettlerAgent>();
    hit.Child = object.GetFromParents<YoungResidentAgent>();
    hit.Visitor = object.GetFromParents<VisitorAgent>();
    hit.Building = object.GetFromParents<PlacedBuilding>();
    // A finger finds a trader by his cart, too, a raider above his head, and an animal all around it. That one only
    // tells what it is while nobody is selected.
    const bool isCart = hit.Visitor && &object != &hit.Visitor->Object();
    const bool isAroundRaider = hit.Raider && &object == &hit.Raider->Object();
    const bool isAroundAnimal = hit.Animal && !Selected();
    const bool mayHideWall =
        hit.Resource && game->Buildings && game->Buildings->SelectedBuilding() == BuildingKind::WoodenGate;
    if (passed || (!isCart && !isAroundRaider && !isAroundAnimal && !mayHideWall)) return hit;
    // But people can be seen there, and whoever builds means the ground.
    const std::optional<WorldHit> beyond = CastWorldRay(position, ray->Collider);
    // A gate means the wall behind a tree. Beside it, it would lead nowhere.
    if (mayHideWall)
        return beyond && beyond->Building && beyond->Building->Kind() == BuildingKind::WoodenWall ? beyond : hit;
    return IsPlacing() || (beyond && beyond->IsPerson()) ? beyond : hit;
}

WorldTile* WorldInputController::TileOf(const WorldHit& hit) const
{
    if (hit.Tile) return hit.Tile;
    if (hit.Resource) return hit.Resource->Tile();
    if (hit.Building) return hit.Building->Tile;
    return game->World ? game->World->GetTile(WorldGrid::WorldToGrid(hit.Point)) : nullptr;
}

WorldTile* WorldInputController::TileAt(const Vector2& position) const
{
    const std::optional<WorldHit> hit = CastWorldRay(position);
    return hit ? TileOf(*hit) : nullptr;
}

// ---- The subject of a close-up

void WorldInputController::PreferInspectedResident(const Vector2& position, WorldHit& hit) const
{
    SettlerAgent* resident = game->Inspection->InspectedResident();
    if (!resident || IsPlacing()) return;
    const Vector2 body(colonyCamera->ToScreen(resident->InteractionPresentationWorldPosition()));
    if (glm::length(body - position) <= BodyRadius * colonyCamera->View().PixelsPerUnit)
        Replace(hit, {AssistedTargetKind::Settler, resident, 0});
}

// ---- A resident behind a tree, a stone or a building

bool WorldInputController::IsInSight(const SettlerAgent& resident) const
{
    const Vector3 body = resident.InteractionPresentationWorldPosition();
    const std::optional<WorldHit> hit = CastWorldRay(Vector2(colonyCamera->ToScreen(body)));
    return hit && hit->Resident == &resident;
}

void WorldInputController::PreferHiddenResident(const Vector2& position, WorldHit& hit) const
{
    if (hit.IsPerson() || IsPlacing() || (!hit.Resource && !hit.Building)) return;
    const SettlerAgent* selected = Selected();
    // Only legs vanish behind a stone, though more of the body lies behind what a finger meets of it.
    const bool stoneHit = hit.Resource && hit.Resource->Kind() != ResourceKind::Wood;
    if (stoneHit && selected) return;
    // The second half of a double tap was told apart before: this is an order for whoever was just selected.
    if (hit.IsWork() && WasJustTapped(selected)) return;

    CandidateSearch search{*game, *colonyCamera, position, hit.Point, {}};
    search.ConsiderPeople(hit);
    // Whoever stands right behind a high crown stands far from where the finger meets it.
    const Vector3 way = colonyCamera->ScreenRay(position).Direction;
    if (search.Best.Kind == AssistedTargetKind::None && way.y < 0)
    {
        search.Ground -= way * (hit.Point.y / way.y);
        search.ConsiderPeople(hit);
    }
    if (search.Best.Kind == AssistedTargetKind::None) return;
    // Whoever is to cut the marked tree may stand right beside it.
    if (const AssistedTarget guided = FindGuidedTarget(position);
        guided.ScreenDistanceSquared < search.Best.ScreenDistanceSquared)
        return Replace(hit, guided);

    const SettlerAgent* resident = search.Best.Kind == AssistedTargetKind::Settler
                                       ? static_cast<const SettlerAgent*>(search.Best.Component)
                                       : nullptr;
    const bool isAwake = resident && !resident->IsSleeping();
    float threshold = ResidentOccluderThreshold(hit.Building, resident && !isAwake);
    // Nobody could tap a workshop while somebody works beside it.
    if (stoneHit || (isAwake && IsInSight(*resident))) threshold = std::min(threshold, DrawnBodyRadius(*colonyCamera));
    // A finished building takes no order but for its roof: whoever stands behind it is meant. Those who sleep inside
    // and those who wait before it would keep the player out.
    RoofPlanSaveData roof;
    const bool takesOrder = hit.IsWork() || (game->World && game->World->TryGetRoofPlan(TileOf(hit), roof));
    const bool isForSelected = selected && (takesOrder || !isAwake);
    if (ShouldPreferResidentSelectionAssist(std::sqrt(search.Best.ScreenDistanceSquared), threshold, IsPlacing(),
                                            isForSelected, selected && resident == selected))
        Replace(hit, search.Best);
}

// ---- Near an empty spot

void WorldInputController::AssistMissedTap(const Vector2& position, WorldHit& hit) const
{
    if (!hit.IsGroundOnly() || IsPlacing()) return;

    AssistedTarget target = FindGuidedTarget(position);
    if (target.Kind == AssistedTargetKind::None)
    {
        CandidateSearch search{*game, *colonyCamera, position, hit.Point, {}};
        search.ConsiderPeople(hit);
        search.ConsiderResources();
        search.ConsiderWildlife();
        const bool isOrder = Selected();
        if (isOrder) search.ConsiderRaiders();
        search.ConsiderBuildings(isOrder);
        target = search.Best;
    }
    if (target.Kind != AssistedTargetKind::None) Replace(hit, target);
}

// The guide's marker stands above its target: the whole column up to its label counts as the target.
WorldInputController::AssistedTarget WorldInputController::FindGuidedTarget(const Vector2& position) const
{
    SceneObject* guided = nullptr;
    ContextualOrderKind command{};
    if (!ContextualOrderPulse::TryGetActiveGuideTarget(guided, command)) return {};

    AssistedTarget target;
    float bottom = 0, top = 0;
    const auto consider = [&](AssistedTargetKind kind, Component* component, float from, float to) {
        if (!component || target.Component || !IsGuideCompatibleWithCommand(kind, command)) return;
        target = {kind, component, 0};
        bottom = from;
        top = to;
    };
    ResourceNode* node = guided->GetFromParents<ResourceNode>();
    WildlifeAgent* animal = guided->GetFromParents<WildlifeAgent>();
    consider(AssistedTargetKind::Resource, node, ResourceAnchor,
             node && node->Kind() == ResourceKind::Wood ? 2.37f : 1.32f);
    consider(AssistedTargetKind::Building, guided->GetFromParents<PlacedBuilding>(), BuildingAnchor, 1.4f);
    consider(AssistedTargetKind::Wildlife, animal, animal ? AnchorOf(*animal) : 0, 1.37f);
    consider(AssistedTargetKind::Carcass, guided->GetFromParents<WildlifeCarcass>(), CarcassAnchor, 1.37f);
    if (!target.Component) return {};

    const Vector3 foot = target.Component->Object().Position();
    const Vector3 from = colonyCamera->ToScreen(foot + Vector3(0, bottom, 0));
    const Vector3 to = colonyCamera->ToScreen(foot + Vector3(0, top, 0));
    if (from.z <= 0 || to.z <= 0) return {};
    const float distance = DistanceToScreenSegment(position, Vector2(from), Vector2(to)) / Screen::Fineness();
    if (!IsWithinGuidedTargetTouchAssist(distance)) return {};
    target.ScreenDistanceSquared = distance * distance;
    return target;
}

void WorldInputController::Replace(WorldHit& hit, const AssistedTarget& target)
{
    WorldHit replaced;
    replaced.Point = hit.Point;
    replaced.Tile = hit.Tile;
    switch (target.Kind)
    {
    case AssistedTargetKind::Resource: replaced.Resource = static_cast<ResourceNode*>(target.Component); break;
    case AssistedTargetKind::Wildlife: replaced.Animal = static_cast<WildlifeAgent*>(target.Component); break;
    case AssistedTargetKind::Carcass: replaced.Carcass = static_cast<WildlifeCarcass*>(target.Component); break;
    case AssistedTargetKind::Settler: replaced.Resident = static_cast<SettlerAgent*>(target.Component); break;
    case AssistedTargetKind::YoungResident: replaced.Child = static_cast<YoungResidentAgent*>(target.Component); break;
    case AssistedTargetKind::Visitor: replaced.Visitor = static_cast<VisitorAgent*>(target.Component); break;
    case AssistedTargetKind::Building: replaced.Building = static_cast<PlacedBuilding*>(target.Component); break;
    case AssistedTargetKind::Raider: replaced.Raider = static_cast<RaiderAgent*>(target.Component); break;
    case AssistedTargetKind::None: break;
    }
    hit = replaced;
}
}
