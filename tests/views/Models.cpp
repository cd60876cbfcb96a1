#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/camera/CutawayRules.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallTown.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

using namespace Vantreth;

namespace
{
constexpr GridPosition Middle{38, 28};
constexpr float Night = 0.85f;
constexpr int Yaws[] = {45, 135, 225, 315};

// All kinds in six columns, with free ground around each.
constexpr int Columns = 6, Rows = 3, Distance = 2;

GridPosition PlaceOf(int kind)
{
    return {Middle.X + Distance * (kind % Columns) - 5, Middle.Z + Distance * (kind / Columns) - 2};
}

struct Models
{
    explicit Models(int seed) : Shown(seed)
    {
        VantrethGame& game = Shown.Game();
        BuildingSystem& town = SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
        game.Buildings = &town;
        town.Configure(game, {});
        for (WorldTile* tile : Shown.World().Object().GetAll<WorldTile>())
            if (tile->Resource() && std::abs(tile->Grid().X - Middle.X) < 9 && std::abs(tile->Grid().Z - Middle.Z) < 7)
                Shown.World().MarkResourceDepleted(tile->Resource());
        for (int kind = 0; kind < BuildingKindCount; ++kind)
        {
            BuildingSaveData record;
            record.Kind = static_cast<BuildingKind>(kind);
            record.X = PlaceOf(kind).X;
            record.Z = PlaceOf(kind).Z;
            record.FarmStage = FarmPlotStage::ReadyToHarvest;
            town.Restore(record, VantrethSaveData().Version)->ApplyFacing(0);
        }
    }

    Picture Take(GridPosition tile, float zoom, int yaw, float aside = 0)
    {
        Shown.LookAt(static_cast<float>(tile.X) - 29.5f + aside, static_cast<float>(tile.Z) - 29.5f, zoom,
                     static_cast<float>(yaw));
        Shown.RunFrame(0.05);
        return Shown.Take();
    }

    ShownWorld Shown;
};

void TakeAllKinds(int seed, const std::filesystem::path& folder, const Moment& moment)
{
    Models models(seed);
    Display::Resize(1920, 1080);
    Show(models.Shown, moment);
    for (int i = 0; i < 20; ++i) models.Shown.RunFrame(0.1);
    for (const int yaw : Yaws)
        Save(models.Take(Middle, 5.2f, yaw),
             folder / ("models-" + std::string(moment.Name) + "-" + std::to_string(yaw) + ".png"));
    // As they are seen in play.
    Save(models.Take(Middle, DefaultZoom, 45), folder / ("models-" + std::string(moment.Name) + "-default.png"));
}

void TakeByDay(int seed, const std::filesystem::path& folder)
{
    TakeAllKinds(seed, folder, {"noon", SeasonKind::Spring, Noon});
}
void TakeAtNight(int seed, const std::filesystem::path& folder)
{
    TakeAllKinds(seed, folder, {"night", SeasonKind::Spring, Night});
}
void TakeInSnow(int seed, const std::filesystem::path& folder)
{
    TakeAllKinds(seed, folder, {"snow", SeasonKind::Winter, Noon});
}

void Open(const SceneObject& shelter)
{
    for (MeshRenderer* part : shelter.GetAll<MeshRenderer>())
        if (CutawayRules::ShouldHideShelterResidentCutawayRenderer(part->Object().LowerName()))
            part->SetSuppressed(true);
}

// Each kind alone and large, from its front and from behind; the Shelter also open, as above a sleeper.
void TakeNear(int seed, const std::filesystem::path& folder)
{
    Models models(seed);
    Display::Resize(640, 540);
    Show(models.Shown, {"", SeasonKind::Spring, Noon});
    for (const int yaw : {25, 205})
        for (int kind = 0; kind < BuildingKindCount; ++kind)
            Save(models.Take(PlaceOf(kind), 1.05f, yaw),
                 folder / ("model-" + BuildingKindNames.Name(static_cast<BuildingKind>(kind)) + "-" +
                           std::to_string(yaw) + ".png"));
    Open(models.Shown.Game().Buildings->PlacedBuildings().front()->Object());
    Save(models.Take(PlaceOf(0), 1.05f, 25), folder / "model-ShelterOpen-25.png");
}

constexpr Sheet Sheets[] = {
    {"models", "all kinds of buildings from four sides", TakeByDay},
    {"models-night", "the same at night", TakeAtNight},
    {"models-snow", "the same under snow", TakeInSnow},
    {"models-near", "each kind alone and large", TakeNear},
};
const TablePart<Sheet> models("Models", Sheets);
}
