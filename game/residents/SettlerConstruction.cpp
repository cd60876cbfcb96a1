#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// A resident at a blueprint or at a planned roof: it walks there, stays within reach and works.
namespace Vantreth
{
namespace
{
constexpr float Reach = 1.65f;
constexpr double RouteInterval = 0.8;
constexpr float EnergyPerSecond = -0.04f;

bool AwaitsMaterials(const PlacedBuilding& blueprint)
{
    return blueprint.DeliveredMaterials() < blueprint.ReservedMaterials();
}
}

// ---- Blueprints

bool SettlerWorkplace::BeginConstruction(PlacedBuilding* blueprint)
{
    WorldTile* approach = nullptr;
    if (!blueprint || blueprint->IsComplete() ||
        !game.Buildings->TryFindConstructionApproach(blueprint, &resident, approach) ||
        !SettlerWalk(resident).TakeWayTo(approach->Grid()))
        return false;

    ReleaseAllWork();
    state.Workplace.Begin(Time::Scaled() + 1.25);
    state.Workplace.Building = blueprint;
    const bool delivers = AwaitsMaterials(*blueprint);
    state.Does(delivers ? Doing::Hauling : Doing::Building,
               (delivers ? "Hauling supplies to " : "Building ") + BuildingSystem::DisplayName(blueprint->Kind()));
    return true;
}

void SettlerWorkplace::UpdateConstruction()
{
    BuildingSystem& buildings = *game.Buildings;
    PlacedBuilding* blueprint = state.Workplace.Blueprint();
    const auto stop = [&](Doing doing, std::string_view text) {
        state.Workplace.End();
        state.Way.Stop();
        state.Does(doing, text);
    };
    if (!blueprint || blueprint->IsComplete() || blueprint->Data->AssignedBuilderId != resident.SettlerId())
        return stop(Doing::Ready, "Waiting");

    const bool delivers = AwaitsMaterials(*blueprint);
    if (state.Way.IsUnderWay())
        return delivers ? SettlerWalk(resident).MoveAlongPath(Doing::Hauling, "Hauling reserved supplies")
                        : SettlerWalk(resident).MoveAlongPath(Doing::Building, "Walking to construction");

    if (Time::Scaled() >= state.Workplace.NextPathTime &&
        glm::distance(resident.Object().Position(), blueprint->Object().Position()) > Reach)
    {
        state.Workplace.NextPathTime = Time::Scaled() + RouteInterval;
        WorldTile* approach = nullptr;
        if (buildings.TryFindConstructionApproach(blueprint, &resident, approach))
        {
            SettlerWalk(resident).TakeWayTo(approach->Grid());
            return;
        }
        buildings.ReleaseConstruction(blueprint, &resident);
        return stop(Doing::Building, "Construction route blocked");
    }

    state.Does(delivers ? Doing::Hauling : Doing::Building,
               state.Workplace.WorkText.For(static_cast<int>(blueprint->Kind()) * 2 + delivers, [&](std::string& text) {
                   text = (delivers ? "Delivering supplies to " : "Building ") +
                          BuildingSystem::DisplayName(blueprint->Kind());
               }));
    const float seconds = static_cast<float>(Time::ScaledStep());
    // In a pause no work is done, and nobody gives it up for that.
    if (seconds <= 0) return;
    SettlerWalk(resident).TurnTo(blueprint->Object().Position());
    resident.AddHappiness((delivers ? -0.15f : -0.22f) * seconds);
    resident.AddEnergy(EnergyPerSecond * seconds);

    bool completed = false;
    if (!buildings.ContributeConstruction(blueprint, &resident, seconds * resident.GetWorkPace(), completed))
    {
        buildings.ReleaseConstruction(blueprint, &resident);
        return stop(state.CurrentActivity.Is, state.CurrentActivity.Text);
    }
    if (!completed) return;
    resident.AddExperience(8);
    stop(Doing::Waiting, "Finished " + BuildingSystem::DisplayName(blueprint->Kind()));
}

// ---- Planned roofs

bool SettlerWorkplace::BeginRoofConstruction(int planId)
{
    WorldTile* approach = nullptr;
    if (!game.World->TryFindRoofApproach(planId, &resident, approach) ||
        !SettlerWalk(resident).TakeWayTo(approach->Grid()))
        return false;

    ReleaseAllWork();
    state.Workplace.Begin(Time::Scaled() + 1.15);
    state.Workplace.RoofPlanId = planId;
    state.Does(Doing::Hauling, "Hauling reserved roof timber");
    return true;
}

void SettlerWorkplace::UpdateRoofConstruction()
{
    WorldGrid& world = *game.World;
    const auto stop = [&](Doing doing, std::string_view text) {
        state.Workplace.End();
        state.Way.Stop();
        state.Does(doing, text);
    };
    const int planId = state.Workplace.RoofPlanId.value_or(-1);
    const WorldTile* tile = world.GetTile(WorldGrid::FromTileId(planId));
    const RoofPlanSaveData* plan = world.FindRoofPlan(planId);
    if (!tile || !plan || plan->AssignedBuilderId != resident.SettlerId()) return stop(Doing::Ready, "Waiting");

    if (state.Way.IsUnderWay())
        return SettlerWalk(resident).MoveAlongPath(Doing::Hauling, "Hauling reserved roof timber");

    if (Time::Scaled() >= state.Workplace.NextPathTime &&
        glm::distance(resident.Object().Position(), tile->Object().Position()) > Reach)
    {
        state.Workplace.NextPathTime = Time::Scaled() + RouteInterval;
        WorldTile* approach = nullptr;
        if (world.TryFindRoofApproach(planId, &resident, approach))
        {
            SettlerWalk(resident).TakeWayTo(approach->Grid());
            return;
        }
        world.ReleaseRoofPlan(planId, &resident);
        return stop(Doing::Other, "Roof route blocked");
    }

    const int percent = RoundToInt(plan->Work * 100);
    state.Does(Doing::Building, state.Workplace.WorkText.For(
                                    percent, [&](std::string& text) { Refill(text, "Building roof  {0}%", percent); }));
    const float seconds = static_cast<float>(Time::ScaledStep());
    // In a pause no work is done, and nobody gives it up for that.
    if (seconds <= 0) return;
    SettlerWalk(resident).TurnTo(tile->Object().Position());
    resident.AddHappiness(-0.2f * seconds);
    resident.AddEnergy(EnergyPerSecond * seconds);

    bool completed = false;
    if (!world.ContributeRoofWork(planId, &resident, seconds * resident.GetWorkPace(), completed))
    {
        world.ReleaseRoofPlan(planId, &resident);
        return stop(state.CurrentActivity.Is, state.CurrentActivity.Text);
    }
    if (!completed) return;
    resident.AddExperience(4);
    stop(Doing::Waiting, "Finished a roof tile");
}
}
