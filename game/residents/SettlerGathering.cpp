#include "game/residents/SettlerGathering.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"

#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <cstdlib>

// Cutting trees and breaking stones, unit by unit, and the one pace at which a resident does everything.
namespace Vantreth
{
namespace
{
constexpr float MaximumHarvestDistance = 1.68f;
constexpr float GatheringHappinessPerSecond = 0.24f;
constexpr int StrokeExperience = 2;
constexpr float TeamworkRange = 6.5f;

// Where axe and pickaxe meet what they hit, from the middle of the body to the middle of the trunk or the stone.
constexpr float AxeReach = 0.62f;
constexpr float PickaxeReach = 0.8f;
// From the middle of a tile, so that nobody who works there counts as standing on the next one.
constexpr float MostBesideMiddle = 0.42f;

// On the tile, but so close that the tool reaches.
Vector3 PlaceToStrikeFrom(const Vector3& middle, const ResourceNode& node)
{
    const Vector3 way = node.DrawnPosition() - middle;
    const float distance = glm::length(Vector2(way.x, way.z));
    const float reach = node.Kind() == ResourceKind::Wood ? AxeReach : PickaxeReach;
    if (distance <= reach) return middle;
    const Vector3 step = way * ((distance - reach) / distance);
    return middle + Vector3(std::clamp(step.x, -MostBesideMiddle, MostBesideMiddle), 0,
                            std::clamp(step.z, -MostBesideMiddle, MostBesideMiddle));
}

void Strike(SettlerAgent& resident, VantrethGame& game, ResourceNode& node)
{
    SettlerState& state = SettlerState::Of(resident);
    SettlerSaveData& record = resident.Record;
    const int taken = node.Harvest(1);
    if (taken > 0)
    {
        state.LastNaturalHarvestImpactAt = Time::Scaled();
        node.PulseWorkImpact(resident.Object().Position());
        record.CarriedResourceKind = node.Kind();
        record.CarriedResourceAmount =
            std::clamp(record.CarriedResourceAmount + taken, 0, resident.ResourceCarryCapacity());
        resident.AddExperience(StrokeExperience);
    }

    const bool isFull = record.CarriedResourceAmount >= resident.ResourceCarryCapacity();
    const bool isDepleted = node.IsDepleted();
    if (!isFull && !isDepleted) return;
    if (isDepleted)
    {
        game.JobBoard->Complete(state.CurrentJob);
        state.CurrentJob = nullptr;
        game.World->MarkResourceDepleted(&node);
    }
    state.ResourceWorkGrid.reset();
    if (record.CarriedResourceAmount > 0) SettlerLoads(resident).BeginResourceDelivery();
    game.RequestSave();
}
}

SettlerGathering::SettlerGathering(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), record(resident.Record), game(*state.Game)
{}

bool SettlerGathering::CanBeginStoredResourceWork(ResourceKind kind, Saying& reason) const
{
    reason = StorageActivity(WhyNotStored(game, kind), kind);
    return reason.Text.empty();
}

// ---- The place beside the tree

bool SettlerGathering::IsResourceWorkSpotValid() const
{
    const ResourceNode* node = state.CurrentJob ? state.CurrentJob->Target.Get() : nullptr;
    if (!state.ResourceWorkGrid || !node || !node->Tile()) return false;
    const GridPosition spot = *state.ResourceWorkGrid, center = node->Tile()->Grid();
    return spot != center && std::abs(spot.X - center.X) <= 1 && std::abs(spot.Z - center.Z) <= 1 &&
           !game.World->Map().Has(spot, TileMap::ClosedToWorkers);
}

bool SettlerGathering::IsAtResourceWorkSpot() const
{
    const Vector3 position = resident.Object().Position();
    return IsResourceWorkSpotValid() && WorldGrid::WorldToGrid(position) == *state.ResourceWorkGrid &&
           GroundDistance(position, state.CurrentJob->Target->Object().Position()) <= MaximumHarvestDistance;
}

bool SettlerGathering::BeginJob(GatherJob* job)
{
    ResourceNode* node = job ? job->Target.Get() : nullptr;
    if (!node) return false;

    const WorldGrid& world = *game.World;
    GridPosition spot;
    state.Way.Begin(ResidentWay::Purpose::Work);
    if (!world.TryFindResourceWorkPath(resident.Object().Position(), node, resident.AppearanceSeed(), spot,
                                       state.Way.Points))
    {
        state.ResourceWorkGrid.reset();
        return false;
    }
    state.ResourceWorkGrid = spot;
    state.CurrentJob = job;
    // Also whoever stands on the right tile already may have been pushed out of reach.
    if (state.Way.Points.empty()) state.Way.Points.emplace_back();
    state.Way.Points.back() = PlaceToStrikeFrom(world.GetStandingPosition(spot), *node);
    state.GatherTimer = 0;
    state.LastNaturalHarvestImpactAt = -100;
    if (node->Kind() == ResourceKind::Wood) state.GoesTo(Doing::Chopping, "Walking to tree");
    else state.GoesTo(Doing::Mining, "Walking to stone");
    return true;
}

// ---- The work

void SettlerGathering::Gather()
{
    ResourceNode* node = state.CurrentJob ? state.CurrentJob->Target.Get() : nullptr;
    if (!node || !IsAtResourceWorkSpot())
    {
        state.GatherTimer = 0;
        return;
    }
    const bool isWood = node->Kind() == ResourceKind::Wood;
    if (!SettlerWalk(resident).FaceResource(*node))
    {
        state.Does(Doing::Other, isWood ? "Turning to tree" : "Turning to rock");
        state.GatherTimer = 0;
        return;
    }

    const float seconds = static_cast<float>(Time::ScaledStep());
    if (isWood) state.Does(Doing::Chopping, "Chopping wood");
    else state.Does(Doing::Mining, "Mining stone");
    state.GatherTimer += seconds * resident.GetWorkPace();
    resident.AddHappiness(-GatheringHappinessPerSecond * seconds);
    if (state.GatherTimer < GatherDuration) return;
    state.GatherTimer = 0;
    Strike(resident, game, *node);
}

// ---- The pace. Everything is read live: a change counts at once

float SettlerAgent::GetWorkPace() const
{
    const VantrethGame& game = *state->Game;
    const float warmth = Warmth() >= 45 ? 1 : 0.58f + 0.42f * Clamp01(Warmth() / 45);
    const float illness = IsIll() ? 0.9f - 0.32f * Clamp01(IllnessSeverity() / 100) : 1;
    const float happiness = 0.78f + 0.28f * Clamp01(Happiness() / 100);
    const float energy = 0.62f + 0.38f * Clamp01(Energy() / 100);
    const float fullness = 0.66f + 0.34f * Clamp01(Hunger() / 100);
    const float hydration = 0.55f + 0.45f * Clamp01(Thirst() / 100);
    const float experience =
        1 + 0.01f * static_cast<float>(Record.Level - 1) + 0.03f * static_cast<float>(Record.IndustryRank);
    float pace = warmth * illness * happiness * energy * fullness * hydration * experience;

    if (game.Weather) pace *= game.Weather->WorkSpeedMultiplier();
    if (game.Seasons) pace *= game.Seasons->WorkSpeedMultiplier();
    if (game.Production) pace *= game.Production->ToolWorkMultiplier();
    if (game.Welfare) pace *= game.Welfare->WorkSpeedMultiplier();
    if (game.Relationships) pace *= game.Relationships->GetNearbyTeamworkMultiplier(*this, TeamworkRange);
    if (game.Store) pace *= game.Store->HarvestMultiplier();

    // Talent for wood or stone counts for whoever has a tree, a stone or a camp, whatever it does at the moment.
    std::optional<ResourceKind> goods;
    if (state->CurrentJob && state->CurrentJob->Target) goods = state->CurrentJob->Target->Kind();
    else if (const LabourSite* site = state->Workplace.StandingSite()) goods = site->Goods;
    const bool isStone = goods == ResourceKind::Stone;
    if (!isStone && goods != ResourceKind::Wood) return pace;
    pace *= isStone ? state->StoneWorkMultiplier : state->WoodWorkMultiplier;
    if (game.Store) pace *= isStone ? game.Store->StoneSpecialistMultiplier() : game.Store->WoodSpecialistMultiplier();
    return pace;
}
}
