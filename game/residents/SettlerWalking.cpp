#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <cmath>

// Walking and facing: the one way in which residents follow their waypoints, turn to their work, make room for one
// another and keep their feet on the ground. Heights never count for a direction.
namespace Vantreth
{
namespace
{
// Units for a second before all factors, and degrees for a second.
constexpr float MoveSpeed = 2.25f;
constexpr float TravelTurnDegreesPerSecond = 720;
constexpr float TravelFacingToleranceDegrees = 14;
constexpr float ResourceWorkTurnDegreesPerSecond = 720;
constexpr float ResourceWorkFacingToleranceDegrees = 5;
constexpr float WaypointReachSquared = 0.018f;
constexpr float WalkingHappinessPerSecond = 0.055f;

constexpr float PreferredResidentSpacing = 0.46f;
constexpr float ResidentSeparationSpeed = 0.7f;
// Whoever swings a weapon needs more room.
constexpr float FighterSpacing = 0.66f;
constexpr float FighterSeparationSpeed = 1.5f;
constexpr double ResidentSeparationRefreshSeconds = 0.12;
// Of its own speed, for whoever is on its way. Or the weak would never get past somebody who can't make room.
constexpr float LargestPushOnTheWay = 0.7f;

// Feet stand so much above the drawn ground.
constexpr float StandingRootHeight = 0.067f;

Vector3 PlanarWay(const Vector3& from, const Vector3& to) { return {to.x - from.x, 0, to.z - from.z}; }

float StepSeconds() { return static_cast<float>(Time::ScaledStep()); }

// Turns about the vertical. What has no direction on the ground changes nothing, and counts as faced.
Quaternion RotateTowardsPlanarDirection(const Quaternion& rotation, const Vector3& direction, float maxDegreesDelta)
{
    const Vector3 planar(direction.x, 0, direction.z);
    if (glm::dot(planar, planar) <= 0.0001f) return rotation;
    return RotateTowards(rotation, LookRotation(planar), std::max(maxDegreesDelta, 0.0f));
}

bool IsFacingPlanarDirection(const Quaternion& rotation, const Vector3& direction, float toleranceDegrees)
{
    const Vector3 planar(direction.x, 0, direction.z);
    if (glm::dot(planar, planar) <= 0.0001f) return true;
    return AngleBetween(rotation, LookRotation(planar)) <= std::max(toleranceDegrees, 0.0f);
}

// Whoever stands on the same spot is pushed to opposite sides of one axis.
Vector3 ResidentSeparationAxis(int first, int second)
{
    if (first == second) return {1, 0, 0};
    const auto [low, high] = std::minmax(first, second);
    const std::uint32_t mixed =
        (static_cast<std::uint32_t>(low) * 73856093u) ^ (static_cast<std::uint32_t>(high) * 19349663u);
    const float angle = static_cast<float>(mixed % 3600) * 0.0017453292f;
    const Vector3 axis(std::cos(angle), 0, std::sin(angle));
    return first < second ? axis : -axis;
}

float ResidentSeparationWeight(float distance, float spacing) { return 1 - Clamp01(distance / spacing); }

float WalkingSpeed(const SettlerAgent& resident)
{
    return SettlerState::Of(resident).MovementMultiplier * MoveSpeed * resident.GetWorkPace();
}

Vector3 CalculateResidentSeparationVelocity(const SettlerAgent& resident, const VantrethGame& game)
{
    const Vector3 position = resident.Object().Position();
    const bool isFighting = resident.HasCombatTarget();
    const float spacing = isFighting ? FighterSpacing : PreferredResidentSpacing;
    Vector3 sum(0);
    int neighbours = 0;
    for (const SettlerAgent* other : game.Settlers())
    {
        if (!other || other == &resident || other->IsCaptured() || other->IsOnExpedition()) continue;
        const Vector3 way = PlanarWay(other->Object().Position(), position);
        const float squared = glm::dot(way, way);
        if (squared >= spacing * spacing) continue;

        const float distance = std::sqrt(squared);
        const bool areTwins = resident.AppearanceSeed() == other->AppearanceSeed();
        const Vector3 direction =
            distance > 0.001f ? way / distance
            : areTwins        ? ResidentSeparationAxis(resident.Object().InstanceId(), other->Object().InstanceId())
                              : ResidentSeparationAxis(resident.AppearanceSeed(), other->AppearanceSeed());
        sum += direction * ResidentSeparationWeight(distance, spacing);
        ++neighbours;
    }
    if (neighbours == 0 || glm::dot(sum, sum) < 0.0001f) return Vector3(0);
    const float length = glm::length(sum);
    float speed = std::min(length / static_cast<float>(neighbours), 1.0f) *
                  (isFighting ? FighterSeparationSpeed : ResidentSeparationSpeed);
    if (SettlerState::Of(resident).Way.IsUnderWay())
        speed = std::min(speed, LargestPushOnTheWay * WalkingSpeed(resident));
    return sum / length * speed;
}
}

SettlerWalk::SettlerWalk(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

// ---- Turning

bool SettlerWalk::FaceResource(const ResourceNode& node)
{
    const Vector3 way = PlanarWay(resident.Object().Position(), node.DrawnPosition());
    if (glm::dot(way, way) <= 0.01f) return true;
    const Quaternion rotation = RotateTowardsPlanarDirection(resident.Object().Rotation(), way,
                                                             ResourceWorkTurnDegreesPerSecond * StepSeconds());
    resident.Object().SetRotation(rotation);
    return IsFacingPlanarDirection(rotation, way, ResourceWorkFacingToleranceDegrees);
}

void SettlerWalk::TurnTo(const Vector3& place)
{
    constexpr float TurnPerSecond = 8;
    const Vector3 way = PlanarWay(resident.Object().Position(), place);
    if (glm::dot(way, way) <= 0.01f) return;
    resident.Object().SetRotation(
        Blend(resident.Object().Rotation(), LookRotation(way), TurnPerSecond * StepSeconds()));
}

// ---- Following the way

bool SettlerWalk::TakeWayTo(GridPosition goal, ResidentWay::Purpose purpose)
{
    const Vector3 position = resident.Object().Position();
    game.World->FindPath(position, goal, state.Way.Points);
    state.Way.Begin(purpose);
    return !state.Way.Points.empty() || WorldGrid::WorldToGrid(position) == goal;
}

bool SettlerWalk::TryWalkTo(const WorldTile& tile, ResidentWay::Purpose purpose)
{
    // Somebody without a way to bed asks in every frame of the night.
    const WorldGrid& world = *game.World;
    const Vector3 position = resident.Object().Position();
    return world.HasWay(position, tile.Grid()) && TryFollow(world.FindPath(position, tile.Grid()), purpose);
}

bool SettlerWalk::TryFollow(std::vector<Vector3> way, ResidentWay::Purpose purpose)
{
    if (way.empty()) return false;
    SettlerWorkplace(resident).DropEverythingForOrder();
    state.Way.Points = std::move(way);
    state.Way.Begin(purpose);
    return true;
}

void SettlerWalk::MoveAlongPath(Doing doing, std::string_view text)
{
    const Vector3 waypoint = state.Way.Points[state.Way.Next];
    const Vector3 position = resident.Object().Position();
    const Vector3 way = PlanarWay(position, waypoint);
    const float distance = glm::length(way);
    if (distance * distance < WaypointReachSquared)
    {
        resident.Object().SetPosition({waypoint.x, position.y, waypoint.z});
        ++state.Way.Next;
        return;
    }

    state.GoesTo(doing, text);
    const float seconds = StepSeconds();
    const Vector3 direction = way / distance;
    const Quaternion rotation =
        RotateTowardsPlanarDirection(resident.Object().Rotation(), direction, TravelTurnDegreesPerSecond * seconds);
    resident.Object().SetRotation(rotation);
    if (!IsFacingPlanarDirection(rotation, direction, TravelFacingToleranceDegrees)) return;

    // Never past the waypoint: on a slow device a step is longer than the ground around it that counts as reached.
    const float step = WalkingSpeed(resident) * seconds;
    resident.Object().SetPosition(position + direction * std::min(step, distance));
    // Or two who meet there would push each other off it again and again, and never go on.
    if (step >= distance) ++state.Way.Next;
    resident.AddHappiness(-WalkingHappinessPerSecond * seconds);
}

// ---- Making room

void SettlerWalk::ApplyResidentSeparation()
{
    Vector3& velocity = state.ResidentSeparationVelocity;
    const float seconds = StepSeconds();
    const WorldGrid* world = game.World;
    if (seconds <= 0 || !world || resident.IsCaptured() || resident.IsOnExpedition() || resident.IsSleeping())
    {
        velocity = Vector3(0);
        return;
    }

    if (Time::Scaled() >= state.NextResidentSeparationTime)
    {
        state.NextResidentSeparationTime = Time::Scaled() + ResidentSeparationRefreshSeconds;
        velocity = CalculateResidentSeparationVelocity(resident, game);
    }
    if (glm::dot(velocity, velocity) < 0.0001f) return;

    // Nobody is pushed in among trees or crops, but whoever stands there already makes room as everywhere.
    const Vector3 position = resident.Object().Position(), candidate = position + velocity * seconds;
    std::uint8_t closed = TileMap::ClosedToWorkers;
    for (const TileMap::Mark mark : {TileMap::Resource, TileMap::Low})
        if (world->Map().Has(WorldGrid::WorldToGrid(position), mark)) closed &= ~mark;
    if (world->Map().Has(WorldGrid::WorldToGrid(candidate), closed)) velocity = Vector3(0);
    else resident.Object().SetPosition(candidate);
}

// ---- Standing on the ground

void SettlerWalk::ConformToTerrainSurface()
{
    const WorldGrid* world = game.World;
    if (!world || resident.IsOnExpedition()) return;
    const Vector3 position = resident.Object().Position();
    if (world->Map().Has(WorldGrid::WorldToGrid(position), TileMap::NoLand)) return;
    const float height = world->GetTerrainSurfaceHeight(position) + StandingRootHeight;
    if (height != position.y) resident.Object().SetPosition({position.x, height, position.z});
}
}
