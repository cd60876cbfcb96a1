#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/root/VantrethGame.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <cmath>

// Bedrolls and tables need a roof over them: where something stands that can carry one, the building system plans it
// and the residents build it.
namespace Vantreth
{
namespace
{
constexpr double RoundInterval = 3;
constexpr int SupportDistance = 2;
constexpr float HighestBelowRoof = 1;
// Eaves may reach a little over the edge of the next tile.
constexpr float Overhang = 0.1f;

bool NeedsRoof(const PlacedBuilding* building)
{
    return building && building->IsComplete() && building->Tile && BuildingSystem::IsFurnitureKind(building->Kind());
}

bool ReachesOver(const PlacedBuilding& building, const Vector3& tile)
{
    const Vector2 footprint = BuildingSystem::GetOrientedFootprint(building.Kind(), building.FacingQuarterTurns());
    const Vector3 way = building.Object().Position() - tile;
    const float reach = 0.5f - Overhang;
    return std::abs(way.x) < footprint.x / 2 + reach && std::abs(way.z) < footprint.y / 2 + reach;
}
}

void BuildingSystem::PlanFurnitureRoofs()
{
    nextRoofRound = Time::Scaled() + RoundInterval;
    if (!game->BootstrapComplete() || !game->World) return;
    for (const PlacedBuilding* furniture : placedBuildings)
        if (NeedsRoof(furniture) && HasRoofSupportNear(furniture->Tile->Grid(), SupportDistance))
            game->World->TryPlanRoof(*furniture->Tile);
}

std::string BuildingSystem::RoofStatus(const PlacedBuilding& furniture) const
{
    const GridPosition tile = furniture.Tile->Grid();
    const int id = WorldGrid::ToTileId(tile);
    const RoofPlanSaveData* plan = game->World->FindRoofPlan(id);
    if (HasRoofSupportNear(tile, SupportDistance))
    {
        if (!plan) return "Its roof needs 1 wood.";
        return plan->AssignedBuilderId.empty() && !DoesAnybodyBuild()
                   ? "Its roof waits: BUILD is off in everybody's routine."
                   : "Free residents will build its roof.";
    }
    // Roofs stay where what carried them has left.
    return plan || game->World->HasBuiltRoof(id)
               ? "Nothing supports its roof. Finish a Shelter, Stockpile, or wall within two tiles."
               : "Needs a roof. Move it within two tiles of a finished Shelter, Stockpile, or wall.";
}

bool BuildingSystem::RisesThroughRoofAt(const GridPosition& tile) const
{
    const WorldTile* roofed = game && game->World ? game->World->GetTile(tile) : nullptr;
    if (!roofed) return false;
    bool rises = false;
    // The scaffolding of a site is always as high as a house.
    byTile.ForEachNear(tile, 1, [&](const PlacedBuilding& building) {
        const bool isHigh =
            !building.IsComplete() || PlacedBuilding::GetColliderSize(building.Kind()).y > HighestBelowRoof;
        rises = rises || (isHigh && ReachesOver(building, roofed->Object().Position()));
    });
    return rises;
}
}
