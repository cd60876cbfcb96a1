/*
 * Sets the shown world to a season, weather and hour, finds fitting places in it, and takes the
 * sheets of the land itself. Show, the searches for rock and wood, and MakeRoomAt also serve the
 * other sheets. The views are tied together by the passing of time: a sheet taken alone first
 * lives through the views before it, so that it looks the same as in a full run.
 */
#include "tests/views/Land.h"

#include "engine/draw/Display.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/views/Sheet.h"

#include <algorithm>
#include <limits>

using namespace Vantreth;

void Show(ShownWorld& shown, const Moment& moment)
{
    shown.SetSeason(moment.Season);
    shown.SetWeather(moment.Weather);
    // The weather comes slowly, and rain and petals spread over the new view.
    for (double passed = 0; passed <= WeatherSystem::FadeSeconds; passed += 0.1) shown.RunFrame(0.1);
    // Set only after the weather has faded in, so that those frames cannot carry the hour away
    // from the one asked for.
    shown.SetTimeOfDay(moment.Time);
    for (int i = 0; i < 2; ++i) shown.RunFrame(0.05);
}

namespace
{
// Where most tiles of the neighbourhood please; water never does.
template <class Value>
GridPosition FindPlace(const WorldGrid& world, const Value& valueOf)
{
    // Three tiles to each side make a neighbourhood of 7 by 7, or 49 tiles.
    constexpr int Reach = 3;
    GridPosition best;
    int most = std::numeric_limits<int>::min();
    // The margin of 8 is wider than the reach, so each tile asked for lies within the world.
    for (int z = 8; z < WorldGrid::DefaultSize - 8; ++z)
        for (int x = 8; x < WorldGrid::DefaultSize - 8; ++x)
        {
            // One count for each kind of terrain, so the kinds must have values from 0 to 6.
            int ground[7] = {};
            for (int nearZ = z - Reach; nearZ <= z + Reach; ++nearZ)
                for (int nearX = x - Reach; nearX <= x + Reach; ++nearX)
                    ++ground[static_cast<int>(world.GetTile({nearX, nearZ})->Terrain())];
            const int value = valueOf([&](TerrainKind kind) { return ground[static_cast<int>(kind)]; });
            // Of equal places the first one found stays, which makes the result the same for the
            // same world.
            if (value <= most) continue;
            most = value;
            best = {x, z};
        }
    return best;
}
}

GridPosition FindRock(const WorldGrid& world)
{
    return FindPlace(world, [](const auto& count) { return count(TerrainKind::Rock); });
}

// The smaller of the two counts is largest where both abound: 24 of forest and 25 of grass give
// 24, while 49 of forest alone give 0.
GridPosition FindEdgeOfWood(const WorldGrid& world)
{
    return FindPlace(world,
                     [](const auto& count) { return std::min(count(TerrainKind::Forest), count(TerrainKind::Grass)); });
}

void MakeRoomAt(WorldGrid& world, const Vector3& place)
{
    // Gathered first, so that the active nodes are not changed while they are being walked
    // through.
    std::vector<ResourceNode*> near;
    for (const auto& [id, node] : world.ActiveResourceNodes())
        if (GroundDistance(node->Object().Position(), place) < 1.1f) near.push_back(node);
    for (ResourceNode* node : near) world.MarkResourceDepleted(node);
}

namespace
{
constexpr double PictureSeconds = 1.0 / 30;
struct View
{
    const char* Name;
    // The small size is that of a cell on the sheet, a quarter of the picture each way.
    int Width, Height, SmallWidth, SmallHeight;
    float Zoom;
};
constexpr View Views[] = {
    {"phone-near", 2400, 1080, 600, 270, DefaultZoom},
    {"phone-far", 2400, 1080, 600, 270, WidestZoom},
    {"desktop-near", 1920, 1080, 480, 270, DefaultZoom},
    {"desktop-far", 1920, 1080, 480, 270, WidestZoom},
};
// Without a folder time passes just as if the pictures were taken.
void TakeMoments(ShownWorld& shown, const View& view, const std::filesystem::path* folder)
{
    const Vector2 focus = shown.FindVariedPlace();
    Display::Resize(view.Width, view.Height);
    shown.LookAt(focus.x, focus.y, view.Zoom);
    ContactSheet sheet(static_cast<int>(std::size(Moments)), view.SmallWidth, view.SmallHeight);
    for (const Moment& moment : Moments)
    {
        Show(shown, moment);
        if (!folder)
        {
            // As long as the picture would have taken, so that water and leaves end up where they
            // would be with it.
            shown.RunFrame(PictureSeconds);
            continue;
        }
        const Picture picture = shown.Take(PictureSeconds);
        Save(picture, *folder / (std::string(view.Name) + "-" + moment.Name + ".png"));
        sheet.Add(picture);
    }
    if (folder) Save(sheet.All(), *folder / ("sheet-" + std::string(view.Name) + ".png"));
}

// Water and leaves move on from one picture to the next, and so each sheet begins where the one before it ended.
template <int Number>
void TakeView(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    // The third sheet, for one, first runs through the first two views without saving anything.
    for (int i = 0; i < Number; ++i) TakeMoments(shown, Views[i], nullptr);
    TakeMoments(shown, Views[Number], &folder);
}

void TakePlaces(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    // All four views pass first, so these pictures come after the same time as at the end of the
    // last sheet.
    for (const View& view : Views) TakeMoments(shown, view, nullptr);

    Display::Resize(1920, 1080);
    // The last of the moments was fog in summer, which must give way first.
    Show(shown, SpringNoon);
    const auto take = [&](const char* name, float x, float z, float zoom, float pitch = 52) {
        shown.LookAt(x, z, zoom, 45, pitch);
        shown.RunFrame(0.05);
        Save(shown.Take(), folder / name);
    };
    take("opening.png", 0.5f, 0.5f, 6.25f);
    const Vector2 varied = shown.FindVariedPlace();
    take("shore.png", varied.x, varied.y, 4);
    take("corner.png", -26, -26, 9);
    take("tree.png", 3.5f, 0.5f, 1.7f, 35);
    take("stone-fresh.png", -2.5f, 0.5f, 1.4f, 35);
    // Tile 27, 30 is the place -2.5, 0.5 that the stone's pictures look at. The changes stay on
    // the stone, so the fresh one has to be taken before it is harvested, and the worn one before
    // it is marked.
    ResourceNode& stone = *shown.World().GetTile({27, 30})->Resource();
    stone.Harvest(stone.Remaining() * 2 / 3);
    take("stone-worn.png", -2.5f, 0.5f, 1.4f, 35);
    stone.SetQueued(true);
    take("stone-marked.png", -2.5f, 0.5f, 1.4f, 35);
}

// What is judged by how one picture follows another, or by comparing the same place.
void TakeHours(int seed, const std::filesystem::path& folder)
{
    constexpr int count = 60;
    constexpr float step = 0.01f;
    ShownWorld shown(seed);
    const Vector2 focus = shown.FindVariedPlace();
    Display::Resize(960, 540);
    shown.LookAt(focus.x, focus.y, DefaultZoom);
    ContactSheet sheet(count, 320, 180);
    // From night to day, then from day to night.
    for (const float from : {0.0f, 0.45f})
        for (int i = 0; i < count / 2; ++i)
        {
            shown.SetTimeOfDay(from + static_cast<float>(i) * step);
            sheet.Add(shown.Take());
        }
    Save(sheet.All(), folder / "sheet-hours.png");
}

void TakeSides(int seed, const std::filesystem::path& folder)
{
    ShownWorld shown(seed);
    const Vector2 focus = shown.FindVariedPlace();
    const auto take = [&](const std::string& name, float zoom, float yaw) {
        shown.LookAt(focus.x, focus.y, zoom, yaw);
        // Two seconds for each new view, since what falls or drifts has to spread over it first.
        for (int i = 0; i < 20; ++i) shown.RunFrame(0.1);
        Save(shown.Take(), folder / (name + ".png"));
    };
    Display::Resize(1920, 1080);
    // No Show comes before these, so the four sides are seen in the season that the world opens
    // with.
    for (const int yaw : {45, 135, 225, 315}) take("side-" + std::to_string(yaw), DefaultZoom, static_cast<float>(yaw));
    Show(shown, {"", SeasonKind::Winter, Noon});
    for (const int zoom : {9, 12, 17}) take("winter-zoom-" + std::to_string(zoom), static_cast<float>(zoom), 45);
}

// The numbers of TakeView are places in Views, so a view put in between shifts the sheets after
// it.
constexpr Sheet Rows[] = {
    {"phone-near", "the seasons by day and night, rain and fog, on a phone", TakeView<0>},
    {"phone-far", "the same from farthest away", TakeView<1>},
    {"desktop-near", "the same on a desktop screen", TakeView<2>},
    {"desktop-far", "the same from farthest away", TakeView<3>},
    {"hours", "a night that ends and a day that ends, in sixty pictures", TakeHours},
    {"sides", "one place from four sides, and its winter from farther and farther away", TakeSides},
    {"places", "single places and things, large", TakePlaces},
};
const TablePart<Sheet> land("Land", Rows);
}
