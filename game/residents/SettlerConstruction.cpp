#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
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

bool SettlerAgent::BeginConstruction(PlacedBuilding* blueprint)
{
    WorldTile* approach = nullptr;
    if (!blueprint || blueprint->IsComplete() ||
        !state->Game->Buildings->TryFindConstructionApproach(blueprint, this, approach) ||
        !SettlerWalk(*this).TakeWayTo(approach->Grid()))
        return false;

    state->Construction.Target = blueprint;
    state->Construction.NextPathTime = Time::Scaled() + 1.25;
    state->CurrentActivity = (AwaitsMaterials(*blueprint) ? "Hauling supplies to " : "Building ") +
                             BuildingSystem::DisplayName(blueprint->Kind());
    return true;
}

void SettlerAgent::UpdateConstruction()
{
    BuildingSystem& buildings = *state->Game->Buildings;
    PlacedBuilding* blueprint = state->Construction.Target;
    const auto stop = [&](const std::string& activity) {
        state->Construction.Target = nullptr;
        state->Path.clear();
        state->CurrentActivity = activity;
    };
    if (!blueprint || blueprint->IsComplete() || blueprint->Data->AssignedBuilderId != SettlerId())
        return stop("Waiting");

    const bool delivers = AwaitsMaterials(*blueprint);
    if (state->PathIndex < state->Path.size())
        return SettlerWalk(*this).MoveAlongPath(delivers ? "Hauling reserved supplies" : "Walking to construction");

    if (Time::Scaled() >= state->Construction.NextPathTime &&
        glm::distance(Object().Position(), blueprint->Object().Position()) > Reach)
    {
        state->Construction.NextPathTime = Time::Scaled() + RouteInterval;
        WorldTile* approach = nullptr;
        if (buildings.TryFindConstructionApproach(blueprint, this, approach))
        {
            SettlerWalk(*this).TakeWayTo(approach->Grid());
            return;
        }
        buildings.ReleaseConstruction(blueprint, this);
        return stop("Construction route blocked");
    }

    state->CurrentActivity =
        state->Construction.WorkText.For(static_cast<int>(blueprint->Kind()) * 2 + delivers, [&](std::string& text) {
            text =
                (delivers ? "Delivering supplies to " : "Building ") + BuildingSystem::DisplayName(blueprint->Kind());
        });
    const float seconds = static_cast<float>(Time::ScaledStep());
    AddHappiness((delivers ? -0.15f : -0.22f) * seconds);
    AddEnergy(EnergyPerSecond * seconds);

    bool completed = false;
    if (!buildings.ContributeConstruction(blueprint, this, seconds * GetWorkPace(), completed))
    {
        buildings.ReleaseConstruction(blueprint, this);
        return stop(state->CurrentActivity);
    }
    if (!completed) return;
    AddExperience(8);
    stop("Finished " + BuildingSystem::DisplayName(blueprint->Kind()));
}

// ---- Planned roofs

bool SettlerAgent::BeginRoofConstruction(int planId)
{
    WorldTile* approach = nullptr;
    if (!state->Game->World->TryFindRoofApproach(planId, this, approach) ||
        !SettlerWalk(*this).TakeWayTo(approach->Grid()))
        return false;

    state->RoofPlanId = planId;
    state->NextRoofPathTime = Time::Scaled() + 1.15;
    state->CurrentActivity = "Hauling reserved roof timber";
    return true;
}

void SettlerAgent::UpdateRoofConstruction()
{
    WorldGrid& world = *state->Game->World;
    const auto stop = [&](const std::string& activity) {
        state->RoofPlanId.reset();
        state->Path.clear();
        state->CurrentActivity = activity;
    };
    const int planId = state->RoofPlanId.value_or(-1);
    const WorldTile* tile = world.GetTile(WorldGrid::FromTileId(planId));
    const RoofPlanSaveData* plan = world.FindRoofPlan(planId);
    if (!tile || !plan || plan->AssignedBuilderId != SettlerId()) return stop("Waiting");

    if (state->PathIndex < state->Path.size()) return SettlerWalk(*this).MoveAlongPath("Hauling reserved roof timber");

    if (Time::Scaled() >= state->NextRoofPathTime &&
        glm::distance(Object().Position(), tile->Object().Position()) > Reach)
    {
        state->NextRoofPathTime = Time::Scaled() + RouteInterval;
        WorldTile* approach = nullptr;
        if (world.TryFindRoofApproach(planId, this, approach))
        {
            SettlerWalk(*this).TakeWayTo(approach->Grid());
            return;
        }
        world.ReleaseRoofPlan(planId, this);
        return stop("Roof route blocked");
    }

    const int percent = RoundToInt(plan->Work * 100);
    state->CurrentActivity =
        state->RoofText.For(percent, [&](std::string& text) { Refill(text, "Building roof  {0}%", percent); });
    const float seconds = static_cast<float>(Time::ScaledStep());
    AddHappiness(-0.2f * seconds);
    AddEnergy(EnergyPerSecond * seconds);

    bool completed = false;
    if (!world.ContributeRoofWork(planId, this, seconds * GetWorkPace(), completed))
    {
        world.ReleaseRoofPlan(planId, this);
        return stop(state->CurrentActivity);
    }
    if (!completed) return;
    AddExperience(4);
    stop("Finished a roof tile");
}
}
