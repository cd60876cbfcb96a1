#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/look/VantrethPalette.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <array>

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{24, 30};

struct Plan
{
    float Progress;
    float Supplied;
};
constexpr Plan Stages[] = {{0.01f, 0}, {0.09f, 0.5f}, {0.2f, 1}, {0.5f, 1}, {0.8f, 1}};

PlacedBuilding& Place(ShownWorld& shown, BuildingKind kind, GridPosition grid, const Plan& plan)
{
    static BuildingSystem& system = SceneObject::Create("Buildings", &shown.Game().Object()).Add<BuildingSystem>();
    auto data = std::make_shared<BuildingSaveData>();
    data->Kind = kind;
    data->ConstructionStartedUnix = 1;
    data->ConstructionProgress = plan.Progress;
    BuildingSystem::GetCost(kind, data->ReservedWood, data->ReservedStone);
    data->DeliveredWood = static_cast<int>(static_cast<float>(data->ReservedWood) * plan.Supplied);
    data->DeliveredStone = static_cast<int>(static_cast<float>(data->ReservedStone) * plan.Supplied);

    WorldTile* tile = shown.World().GetTile(grid);
    if (tile->Resource()) shown.World().MarkResourceDepleted(tile->Resource());
    SceneObject& object = SceneObject::Create("Building", &system.Object());
    object.SetPosition(tile->Object().Position() + Vector3(0, 0.16f, 0));
    PlacedBuilding& building = object.Add<PlacedBuilding>();
    building.Configure(system, data, tile);
    return building;
}

void TakeSites(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    constexpr BuildingKind kinds[] = {BuildingKind::Shelter, BuildingKind::WoodenWall, BuildingKind::Bedroll,
                                      BuildingKind::ClanTownHall};
    for (int row = 0; row < 4; ++row)
        for (int stage = 0; stage < 5; ++stage)
            Place(shown, kinds[row], {Middle.X + 2 * stage - 4, Middle.Z + 2 * row - 3}, Stages[stage]);

    Display::Resize(1920, 1080);
    const auto take = [&](const char* name, float time, float zoom, float yaw) {
        Show(shown, {"", SeasonKind::Spring, time});
        shown.LookAt(static_cast<float>(Middle.X) - 29.5f, static_cast<float>(Middle.Z) - 29.5f, zoom, yaw);
        shown.RunFrame(0.05);
        Save(shown.Take(), folder / name);
    };
    take("sites-noon.png", Noon, 4.5f, 45);
    take("sites-behind.png", Noon, 4.5f, 225);
    take("sites-night.png", 0.85f, 4.5f, 45);
    take("sites-default.png", Noon, DefaultZoom, 45);
}

constexpr Sheet Rows[] = {{"sites", "buildings under construction in all stages", TakeSites}};
const TablePart<Sheet> sites("Sites", Rows);
}
