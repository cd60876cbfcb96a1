#include "game/root/WorldGrid.h"
#include "game/surface/GroundSurface.h"
#include "game/surface/ResourceNode.h"
#include "game/surface/WaterSurface.h"

// How the map is shown: ground, water and the looks of the seasons.
namespace Vantreth
{
void WorldGrid::CreateSurface(const SeededWorld::Terrain& terrain)
{
    ground = std::make_unique<GroundSurface>(seed, terrain, map);
    water = std::make_unique<WaterSurface>(seed, terrain);
    ApplySeasonVisuals(visualSeason);
}

float WorldGrid::GetTerrainSurfaceHeight(const Vector3& position) const
{
    constexpr float half = DefaultSize * 0.5f;
    return ground ? ground->HeightAt(std::clamp(position.x + half, 0.0f, half * 2),
                                     std::clamp(position.z + half, 0.0f, half * 2))
                  : 0;
}

void WorldGrid::RefreshTerrainColors()
{
    if (!ground) return;
    ground->Recolor(visualSeason);
    water->Recolor(visualSeason);
}

void WorldGrid::ApplySeasonVisuals(SeasonKind season)
{
    visualSeason = season;
    RefreshTerrainColors();
    for (const auto& [id, node] : resourceNodes) node->ApplySeasonVisuals(season);
}
}
