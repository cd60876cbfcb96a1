#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/draw/Quality.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/math/SeededRandom.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/WorldGrid.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"
#include "tests/views/Studio.h"

using namespace Vantreth;

// The evening of the first snow: all have come to the fire. The picture in the README, docs/colony.jpg, is this one at
// half its size.
namespace
{
using enum BuildingKind;

// Its lake fills the lower right corner.
constexpr int Seed = 3207;
constexpr GridPosition Fire{16, 24};
constexpr float Evening = 0.735f;
constexpr float Yaw = 45;

// In tiles from the fire. North is at the upper left, and there a half ring begins; a street comes from the east.
struct House
{
    BuildingKind Kind;
    float East, North;
};
constexpr House Houses[] = {{Hearth, 0, 0},         {Shelter, 2.8f, 1.55f},  {Shelter, 4.5f, 1.55f},
                            {Kitchen, 3.1f, -1.2f}, {Shelter, 4.8f, -1.2f},  {Shelter, 6.5f, -1.2f},
                            {Shelter, 3.3f, -2.9f}, {ClanTownHall, 1, 3.4f}, {Shelter, -0.8f, 3.5f},
                            {Shelter, -2.5f, 3},    {Shelter, -4, 2},        {Shelter, -2, 4.8f},
                            {Shelter, -0.2f, 5.1f}, {Shelter, 2.8f, 3.3f},   {Stockpile, -3.5f, 0.4f}};

constexpr GridPosition Trees[] = {{-6, 3}, {-6, 1}, {-7, 2}, {-6, 0}, {-6, 4}, {-7, 1}, {-4, 6}, {-4, 7}, {-3, 7},
                                  {-1, 8}, {2, 6},  {7, 1},  {7, 0},  {8, -1}, {5, -4}, {4, -5}, {7, -3}};

// Nobody sits before the fire. Right and away are those of the picture.
struct Guest
{
    int Appearance;
    Act Does;
    float Right, Away;
    // From looking at the fire.
    float Turn = 0;
};
void LoadWood(SettlerSaveData& resident)
{
    resident.CarriedResourceKind = ResourceKind::Wood;
    resident.CarriedResourceAmount = 6;
}
constexpr Act Sits{{Doing::Resting}}, Eats{{Doing::Eating}}, Talks{{Doing::Talking}};
constexpr Act BringsWood{OnTheWay(Doing::Hauling), 1, LoadWood}, BringsBowl{OnTheWay(Doing::Cooking), 1};
constexpr Guest Guests[] = {
    {101, Sits, -1.46f, -0.34f},       {212, Sits, -1.46f, 0.36f},     {303, Sits, -1.13f, 0.98f},
    {404, Eats, -0.56f, 1.4f},         {505, Talks, 0.68f, 1.4f, -60}, {656, Talks, 1.22f, 1, 60},
    {707, Sits, 1.5f, 0.3f},           {808, Sits, 1.45f, -0.4f},      {111, BringsWood, -1.15f, -2.2f},
    {222, BringsWood, -1.95f, -3.15f}, {333, BringsBowl, 2.3f, 2.5f},
};
constexpr int ChildAppearance = 945;
constexpr Vector2 ChildPlace{0.06f, 1.45f}, DeerPlace{5.6f, -0.9f};

VantrethSaveData MakeColony()
{
    VantrethSaveData colony;
    colony.Seed = Seed;
    constexpr std::int64_t FarAhead = 4'000'000'000;
    colony.HearthFuelEndsUnix = FarAhead;
    constexpr int Cleared = 9;
    for (int z = -Cleared; z <= Cleared; ++z)
        for (int x = -Cleared; x <= Cleared; ++x)
            if (const GridPosition tile{Fire.X + x, Fire.Z + z}; TileMap::Contains(tile))
                colony.DepletedResourceIds.push_back(WorldGrid::ToTileId(tile));
    for (const GridPosition tree : Trees)
        colony.DynamicResources.push_back(
            {WorldGrid::ToTileId({Fire.X + tree.X, Fire.Z + tree.Z}), ResourceKind::Wood, 12});
    for (const House& house : Houses)
    {
        auto building = std::make_shared<BuildingSaveData>();
        const int east = RoundToInt(house.East), north = RoundToInt(house.North);
        building->Kind = house.Kind;
        building->X = Fire.X + east;
        building->Z = Fire.Z + north;
        building->UsesFreePosition = true;
        building->PositionOffsetX = house.East - static_cast<float>(east);
        building->PositionOffsetZ = house.North - static_cast<float>(north);
        // To the fire or the street, and never away from whoever looks at the picture.
        building->FacingQuarterTurns = house.North < 0 ? 1 : 0;
        building->StoredWood = building->StoredFood = 20;
        colony.Buildings.push_back(std::move(building));
    }
    return colony;
}

void BuildTown(VantrethGame& game, const VantrethSaveData& colony)
{
    game.Buildings = &SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
    game.Buildings->Configure(game, colony);
    game.Warmth = &SceneObject::Create("Warmth", &game.Object()).Add<ColonyWarmthSystem>();
    game.Warmth->Configure(game, colony);
}

void TakePostcard(int, const std::filesystem::path& folder)
{
    const VantrethSaveData colony = MakeColony();
    ShownWorld shown(colony);
    BuildTown(shown.Game(), colony);

    const WorldGrid& world = shown.World();
    const Vector3 fire = world.GetStandingPosition(Fire);
    const auto placeAt = [&](float right, float away) {
        const Vector3 place = fire + FromEuler(0, Yaw, 0) * Vector3(right, 0, away);
        return Vector3(place.x, world.GetStandingPosition(WorldGrid::WorldToGrid(place)).y, place.z);
    };
    const auto create = [&](float right, float away, float turn) -> SceneObject& {
        SceneObject& figure = SceneObject::Create("Figure");
        const Vector3 place = placeAt(right, away);
        const Quaternion toFire = LookRotation({fire.x - place.x, 0, fire.z - place.z});
        figure.SetLocal(place, FromEuler(0, turn, 0) * toFire, Vector3(1));
        return figure;
    };

    struct Walker
    {
        SceneObject* Figure;
        Vector3 Goal;
        float Speed;
    };
    std::vector<Walker> walkers;
    for (const Guest& guest : Guests)
    {
        SceneObject& figure = create(guest.Right, guest.Away, guest.Turn);
        SettlerAgent& resident = figure.Add<SettlerAgent>();
        figure.Add<SettlerVisualRig>().Configure(&resident, guest.Appearance);
        Perform(resident, guest.Does);
        if (guest.Does.Speed > 0) walkers.push_back({&figure, figure.Position(), guest.Does.Speed});
    }
    create(ChildPlace.x, ChildPlace.y, 0)
        .Add<SettlerVisualRig>()
        .Configure(nullptr, ChildAppearance, FamilyLifeStage::Child);
    WildlifeVisual& deer = create(DeerPlace.x, DeerPlace.y, 0).Add<WildlifeVisual>();
    SeededRandom random(Seed);
    deer.Configure(&shown.World(), WildlifeKind::Deer, Seed, random);

    // Twice as large as the README shows it, so that its edges are smooth there.
    Display::Resize(2560, 1440);
    Quality::HasShadows = true;
    Quality::ShadowDistance = 36;
    const Vector3 middle = placeAt(0.25f, 0.75f);
    shown.LookAt(middle.x, middle.z, 3.95f, Yaw);
    Show(shown, {"", SeasonKind::Winter, Evening});
    constexpr double Step = 1.0 / 30;
    for (int left = 60; left >= 0; --left)
    {
        const float seconds = static_cast<float>(left * Step);
        for (const Walker& walker : walkers)
            walker.Figure->SetPosition(walker.Goal - walker.Figure->Forward() * (walker.Speed * seconds));
        shown.RunFrame(Step);
    }
    shown.SetTimeOfDay(Evening);
    Save(shown.Take(), folder / "postcard.png");
}

constexpr Sheet Rows[] = {
    {"postcard", "the evening of the first snow, as the README shows it", TakePostcard},
};
const TablePart<Sheet> postcard("Postcard", Rows);
}
