/*
 * Plants a field for every crop at four stages of growth and takes pictures of them from near, in
 * three seasons and towards evening. Only the systems for buildings and agriculture are added to
 * the shown world. The plots get their state straight from their data, with start and harvest set
 * around the present time, instead of being grown.
 */
#include "engine/draw/Display.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/FarmPlotVisual.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{38, 28};

// One row for each crop: fallow, just planted, half grown and ripe.
struct Growth
{
    FarmPlotStage Stage;
    int Percent;
};
constexpr Growth Stages[] = {{FarmPlotStage::Fallow, 0},
                             {FarmPlotStage::Growing, 0},
                             {FarmPlotStage::Growing, 50},
                             {FarmPlotStage::ReadyToHarvest, 0}};

void TakeFields(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    VantrethGame& game = shown.Game();
    // Hangs the system below the game and fills in the game's reference before the caller
    // configures it.
    const auto add = [&]<class System>(Handle<System>& reference) -> System& {
        System& system = SceneObject::Create("System", &game.Object()).Add<System>();
        reference = &system;
        return system;
    };
    BuildingSystem& town = add(game.Buildings);
    town.Configure(game, {});
    add(game.Agriculture).Configure(game, {});
    // Clears trees and stones up to six tiles from the middle either way, so that none stands on
    // the plots or close by.
    for (WorldTile* tile : shown.World().Object().GetAll<WorldTile>())
        if (tile->Resource() && std::abs(tile->Grid().X - Middle.X) < 7 && std::abs(tile->Grid().Z - Middle.Z) < 7)
            shown.World().MarkResourceDepleted(tile->Resource());

    int z = Middle.Z + 2;
    for (const CropDefinition& crop : AgricultureSystem::Crops())
    {
        // Plots stand two tiles apart: a row takes x 35, 37, 39 and 41, and the next crop begins
        // two tiles lower in z.
        int x = Middle.X - 3;
        for (const Growth& growth : Stages)
        {
            PlacedBuilding& plot = Build(town, BuildingKind::Farm, {x, z});
            plot.Data->FarmCrop = crop.Kind;
            plot.Data->FarmStage = growth.Stage;
            // Growth spans 100000 seconds in all. At 50 percent it began 50000 seconds ago and has
            // as many to go.
            plot.Data->FarmStageStartedUnix = Time::Utc() - 1000 * growth.Percent;
            plot.Data->FarmReadyUnix = Time::Utc() + 1000 * (100 - growth.Percent);
            // The plot was built before its data was changed, so its visual has to be told.
            plot.Object().Get<FarmPlotVisual>()->Refresh();
            x += 2;
        }
        z -= 2;
    }

    Display::Resize(1920, 1080);
    const auto take = [&](const char* name, const Moment& moment, float zoom) {
        Show(shown, moment);
        // Turns a tile into a place in the world: tile 38, 28 lies at 8.5, -1.5.
        shown.LookAt(static_cast<float>(Middle.X) - 29.5f, static_cast<float>(Middle.Z) - 29.5f, zoom);
        shown.RunFrame(0.05);
        Save(shown.Take(), folder / name);
    };
    take("fields-near.png", {"", SeasonKind::Summer, Noon}, 3.8f);
    take("fields-default.png", {"", SeasonKind::Summer, Noon}, DefaultZoom);
    take("fields-spring.png", {"", SeasonKind::Spring, Noon}, DefaultZoom);
    take("fields-winter.png", {"", SeasonKind::Winter, Noon}, DefaultZoom);
    // Between Dusk at 0.64 and Night at 0.85.
    take("fields-evening.png", {"", SeasonKind::Summer, 0.74f}, DefaultZoom);
}

constexpr Sheet Rows[] = {
    {"fields", "fields with every crop: fallow, just planted, half grown and ripe", TakeFields},
};
const TablePart<Sheet> fields("Fields", Rows);
}
