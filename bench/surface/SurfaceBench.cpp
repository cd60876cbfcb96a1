/*
 * Measures the land by itself: frames at rest, making it, changing it, and questions put to it.
 * RunFrames serves the benchmarks of whole frames and checks allocations, draw calls and bytes as
 * well as time. The others prepare a world or only its terrain and time a single operation, with
 * setup and removal between PauseTiming and ResumeTiming. Wherever land is generated it comes from
 * the one Seed, so that runs can be compared.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/math/SeededRandom.h"
#include "engine/pick/Collider.h"
#include "game/economy/ResourceInventory.h"
#include "game/root/ColonyProgression.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/GroundSurface.h"
#include "game/surface/WaterSurface.h"
#include "game/surface/WaterSurfaceVisual.h"
#include "game/surface/WorldDecorationFactory.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"
#include "tests/support/SmallColony.h"

// What the land costs: at rest, when it is made, and when a season or the territory changes it.
namespace Vantreth
{
namespace
{
// About 900 trees and stones, lakes, rocks and ruins.
constexpr int Seed = 12345;

// The display is opened before the world is built and closed at the end. Season and weather are
// set before the first 30 frames, which at a step of 0.1 give them three seconds to take hold;
// only then is time stopped.
void RunFrames(benchmark::State& state, DisplayMode mode, float zoom, SeasonKind season = SeasonKind::Spring,
               WeatherKind weather = WeatherKind::Clear)
{
    Display::Open(mode, 1280, 720);
    ShownWorld world(Seed);
    world.LookAt(0.5f, 0.5f, zoom);
    world.SetSeason(season);
    world.SetWeather(weather);
    for (int i = 0; i < 30; ++i) world.RunFrame(0.1);
    // Neither waves nor petals: the land at rest.
    Time::SetScale(0);
    // Until whatever has moved counts as standing still.
    for (int i = 0; i < 60; ++i) world.RunFrame(0.001);
    // The difference is taken over the whole loop, so a single allocation in any of its frames
    // breaks the limit of 0.
    const std::size_t before = AllocationCount();
    for (auto _ : state) world.RunFrame(0);
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    // These counts are read after the loop and so describe its last frame, not a sum.
    AtMost(state, "calls", Display::Counts().Calls, 90);
    state.counters["instances"] = Display::Counts().Instances;
    // A land that stands still has nothing new to send for drawing, so even one byte is too much.
    AtMost(state, "bytes", static_cast<double>(Display::Counts().BytesSent), 0);
    Display::Close();
}

void WorldAtRestWidestView(benchmark::State& state)
{
    AtMost(state, 1ms);
    // This mode counts what would be drawn, so the time is that of preparing the frame. The
    // pictures below are really drawn, which explains limits more than a hundred times as high.
    RunFrames(state, DisplayMode::Counting, 17);
}
BENCHMARK(WorldAtRestWidestView)->Unit(benchmark::kMillisecond);

void WholePictureNear(benchmark::State& state)
{
    AtMost(state, 130ms);
    RunFrames(state, DisplayMode::Offscreen, 7.15f);
}
// Counts the processor time of all threads of the process. Otherwise only that of the main thread
// would be seen, and work on a picture done by others would be missing.
BENCHMARK(WholePictureNear)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void WholePictureWide(benchmark::State& state)
{
    AtMost(state, 250ms);
    RunFrames(state, DisplayMode::Offscreen, 17);
}
BENCHMARK(WholePictureWide)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void WinterPictureWide(benchmark::State& state)
{
    AtMost(state, 250ms);
    RunFrames(state, DisplayMode::Offscreen, 17, SeasonKind::Winter);
}
BENCHMARK(WinterPictureWide)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

void RainPictureWide(benchmark::State& state)
{
    AtMost(state, 250ms);
    RunFrames(state, DisplayMode::Offscreen, 17, SeasonKind::Spring, WeatherKind::LightRain);
}
BENCHMARK(RainPictureWide)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime();

// ---- Making the land

void GenerateWorld(benchmark::State& state)
{
    AtMost(state, 160ms);
    VantrethSaveData record;
    record.Seed = Seed;
    for (auto _ : state)
    {
        state.PauseTiming();
        // The root is needed by Configure but is not part of the land, so it is made while the
        // timing is paused.
        VantrethGame& game = SmallColony::CreateRoot();
        state.ResumeTiming();
        WorldGrid& world = SceneObject::Create("World").Add<WorldGrid>();
        world.Configure(game, record);
        state.PauseTiming();
        // Empties the scene for the next round. The references to game and world must not be used
        // after this.
        Scene::Current().Clear();
        state.ResumeTiming();
    }
}
BENCHMARK(GenerateWorld)->Unit(benchmark::kMillisecond);

void SeededLand(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    for (auto _ : state) benchmark::DoNotOptimize(SeededWorld::Generate(Seed));
}
BENCHMARK(SeededLand)->Unit(benchmark::kMillisecond);

void TreesAndStones(benchmark::State& state)
{
    AtMost(state, 40ms);
    ShownWorld world(Seed);
    std::vector<std::pair<ResourceKind, WorldTile*>> wanted;
    // Kinds and tiles are noted from a real world, so that the nodes made below have a natural mix
    // and natural places.
    for (const auto& [id, node] : world.World().ActiveResourceNodes()) wanted.push_back({node->Kind(), node->Tile()});
    // The smaller of the two numbers, so the list is cut at 900 but never filled up with null
    // tiles.
    wanted.resize(std::min<std::size_t>(wanted.size(), 900));
    for (auto _ : state)
    {
        SceneObject& parent = SceneObject::Create("Resources");
        for (const auto& [kind, tile] : wanted)
            SceneObject::Create("Node", &parent)
                .Add<ResourceNode>()
                .Configure(WorldGrid::ToTileId(tile->Grid()), kind, 15, *tile);
        state.PauseTiming();
        // Removal is carried out here at once, while the timing is paused. Otherwise the nodes of
        // all rounds would pile up in the scene.
        parent.Destroy();
        Scene::Current().RunRemoval();
        state.ResumeTiming();
    }
}
BENCHMARK(TreesAndStones)->Unit(benchmark::kMillisecond);

void GroundCover(benchmark::State& state)
{
    AtMost(state, 15ms);
    ShownWorld world(Seed);
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    // Built from the same seed and the map of the same world, so that ground, water and tiles
    // agree. Only the decoration in the loop is timed.
    const GroundSurface ground(Seed, terrain, world.World().Map());
    const WaterSurface water(Seed, terrain, ground);
    for (auto _ : state)
    {
        SceneObject& details = WorldDecorationFactory::Create(world.World(), water, Seed);
        state.PauseTiming();
        details.Destroy();
        Scene::Current().RunRemoval();
        state.ResumeTiming();
    }
}
BENCHMARK(GroundCover)->Unit(benchmark::kMillisecond);

// ---- Changes

void FirstColouring(benchmark::State& state)
{
    AtMost(state, 35ms);
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    const TileMap map;
    for (auto _ : state)
    {
        // Ground and water are built anew in each round, so this is construction and first colours
        // together; Recolouring below keeps the surfaces and measures the colours alone.
        GroundSurface ground(Seed, terrain, map);
        ground.Recolor(SeasonKind::Spring);
        WaterSurface water(Seed, terrain, ground);
        water.Recolor(SeasonKind::Spring);
    }
}
BENCHMARK(FirstColouring)->Unit(benchmark::kMillisecond);

void Recolouring(benchmark::State& state)
{
    AtMost(state, 3ms);
    const SeededWorld::Terrain terrain = SeededWorld::Generate(Seed);
    const TileMap map;
    GroundSurface ground(Seed, terrain, map);
    WaterSurface water(Seed, terrain, ground);
    int season = 0;
    for (auto _ : state)
    {
        ground.Recolor(SeasonKind(season));
        water.Recolor(SeasonKind(season));
        benchmark::DoNotOptimize(water.OceanColors(SeasonKind(season)));
        // Goes 0, 1, 2, 3 and back to 0, so no round repeats the season before it.
        season = (season + 1) % 4;
    }
}
BENCHMARK(Recolouring)->Unit(benchmark::kMillisecond);

void SeasonChange(benchmark::State& state)
{
    AtMost(state, 8ms);
    Display::Open(DisplayMode::Counting, 1280, 720);
    ShownWorld world(Seed);
    world.LookAt(0.5f, 0.5f, 17);
    world.RunFrame(0.1);
    int season = 0;
    for (auto _ : state)
    {
        // Moves on before applying, so the first round goes to season 1 and each later one to a
        // different season than the last.
        season = (season + 1) % 4;
        world.World().ApplySeasonVisuals(SeasonKind(season));
        // The frame belongs to the measurement, because the cost of a change also shows in the
        // next frame that is drawn. With a step of 0 no time passes in it.
        world.RunFrame(0);
    }
    Display::Close();
}
BENCHMARK(SeasonChange)->Unit(benchmark::kMillisecond);

void TerritoryExpansion(benchmark::State& state)
{
    AtMost(state, 8ms);
    VantrethSaveData record;
    record.Seed = Seed;
    record.UnlockRadius = 16;
    ResourceInventory stock;
    std::string message;
    for (auto _ : state)
    {
        state.PauseTiming();
        // An expansion changes the world for good, so each round needs a new one with the radius
        // of 16. The old scene goes first, and the last one is cleared after the loop.
        Scene::Current().Clear();
        WorldGrid& world = SceneObject::Create("World").Add<WorldGrid>();
        world.Configure(SmallColony::CreateRoot(), record);
        // Filled up in each round, so that whatever an expansion takes is there again for the
        // next.
        stock.Restore(1000, 1000, 0, 0, 0, 0, 0, 0);
        state.ResumeTiming();
        // Only this call is timed. The fixed 20 rounds keep the long preparation around it within
        // bounds.
        world.TryExpand(stock, message);
    }
    Scene::Current().Clear();
}
BENCHMARK(TerritoryExpansion)->Unit(benchmark::kMillisecond)->Iterations(20);

void WaterAnimationStep(benchmark::State& state)
{
    AtMost(state, 1ms);
    Display::Open(DisplayMode::Counting, 1280, 720);
    ShownWorld world(Seed);
    world.RunFrame(0.1);
    WaterSurfaceVisual* water = Scene::First<WaterSurfaceVisual>();
    for (auto _ : state)
    {
        state.PauseTiming();
        // The water is to find a second gone by. BeginFrame has to follow the clock, since the
        // update takes its time from the frame.
        world.Clock.Advance(1);
        Time::BeginFrame();
        state.ResumeTiming();
        // Called directly, so that no other part of the world is in the figure.
        water->OnUpdate();
    }
    Display::Close();
}
BENCHMARK(WaterAnimationStep)->Unit(benchmark::kMillisecond);

// ---- Questions

void ThousandGroundHeights(benchmark::State& state)
{
    AtMost(state, 0.2ms);
    ShownWorld world(Seed);
    // A fixed start value gives the same points in every run.
    SeededRandom random(1);
    std::vector<Vector3> points;
    for (int i = 0; i < 1000; ++i)
    {
        // Spreads the points from -30 to 30: a random 0.25 becomes -15, and 0.75 becomes 15.
        const float x = static_cast<float>(random.NextDouble() * 60 - 30);
        const float z = static_cast<float>(random.NextDouble() * 60 - 30);
        points.emplace_back(x, 0, z);
    }
    // One round asks for all 1000 heights, so the limit of 0.2 ms is 0.2 microseconds for each.
    for (auto _ : state)
        for (const Vector3& point : points) benchmark::DoNotOptimize(world.World().GetTerrainSurfaceHeight(point));
}
BENCHMARK(ThousandGroundHeights)->Unit(benchmark::kMicrosecond);

// Taps all over the view, against every tile, tree and stone.
void TapsOnTheLand(benchmark::State& state)
{
    AtMost(state, 5us);
    ShownWorld world(Seed);
    world.LookAt(0.5f, 0.5f, 7.15f);
    // All rays share the direction of the view and differ only in where they start.
    const Vector3 forward = world.View().Object().Forward();
    SeededRandom random(1);
    std::vector<Ray> rays;
    for (int i = 0; i < 100; ++i)
    {
        const float x = static_cast<float>(random.NextDouble() * 20 - 10);
        const float z = static_cast<float>(random.NextDouble() * 20 - 10);
        // Steps back 32 from a point at height 0 along the view, so that the ray passes through
        // this point and can meet whatever stands in front of it.
        rays.push_back({Vector3(x, 0, z) - forward * 32.0f, forward});
    }
    std::size_t next = 0;
    // One ray in each round, starting over after the hundredth; the limit is for a single tap.
    for (auto _ : state) benchmark::DoNotOptimize(CastRay(rays[next++ % rays.size()], 150));
}
BENCHMARK(TapsOnTheLand)->Unit(benchmark::kMicrosecond);

void UnreachablePath(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    TileMap map;
    // Water on the four direct neighbours of 58, 58 shuts the goal in, while the rest of the map
    // stays open. The search from the opposite corner has to find out that there is no way.
    for (const GridPosition wall : {GridPosition{57, 58}, {58, 57}, {59, 58}, {58, 59}})
        map.Set(wall, TileMap::Water, true);
    for (auto _ : state) benchmark::DoNotOptimize(map.FindPath({2, 2}, {58, 58}, TileMap::Closed));
}
BENCHMARK(UnreachablePath)->Unit(benchmark::kMicrosecond);

void WayToATreeAcrossTheMap(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    ShownWorld world(Seed);
    const WorldGrid& grid = world.World();
    // The farthest tree that can be reached from the first meadow.
    const Vector3 start = grid.GetStandingPosition({30, 30});
    const ResourceNode* farthest = nullptr;
    std::size_t longest = 0;
    GridPosition place;
    std::vector<Vector3> way;
    // The length is compared only when a way was found, as the way means nothing otherwise. This
    // search over all nodes happens once, before the measurement.
    for (const auto& [id, node] : grid.ActiveResourceNodes())
        if (grid.TryFindResourceWorkPath(start, node, 0, place, way) && way.size() > longest)
        {
            longest = way.size();
            farthest = node;
        }
    // The same place and way are filled again in each round, so the vector can reuse its memory.
    for (auto _ : state) benchmark::DoNotOptimize(grid.TryFindResourceWorkPath(start, farthest, 3, place, way));
    state.counters["steps"] = static_cast<double>(longest);
}
BENCHMARK(WayToATreeAcrossTheMap)->Unit(benchmark::kMicrosecond);

void GuidedResource(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    ShownWorld world(Seed);
    const Vector3 here = WorldGrid::CenterWorld();
    for (auto _ : state) benchmark::DoNotOptimize(world.World().FindBestGuidedResource(ResourceKind::Wood, here));
    state.counters["nodes"] = static_cast<double>(world.World().ActiveResourceNodes().Count());
}
BENCHMARK(GuidedResource)->Unit(benchmark::kMicrosecond);

// The whole secured land belongs to the town: the attempt fails, and is repeated every twelve seconds.
void RegrowthWithoutAFreeTile(benchmark::State& state)
{
    AtMost(state, 1ms);
    VantrethSaveData record;
    record.Seed = Seed;
    // With both radii equal no secured tile lies outside the town, so there is no place for the
    // one tree that is pending.
    record.UnlockRadius = record.BaseRadius = 7;
    record.PendingWoodRegrowth = 1;
    ShownWorld world(record);
    // Makes the wait between two attempts short: at this scale a step of 0.012 seconds already
    // covers twelve seconds of play.
    Time::SetScale(1000);
    for (auto _ : state)
    {
        world.Clock.Advance(Time::LongestStep);
        Time::BeginFrame();
        world.World().OnUpdate();
    }
    // A tree that grew would have lowered the number, and the rounds after it would have had
    // nothing to attempt.
    if (world.World().PendingWoodRegrowth() != 1) state.SkipWithError("A tree has grown.");
}
BENCHMARK(RegrowthWithoutAFreeTile)->Unit(benchmark::kMicrosecond);

void StageOfTheColony(benchmark::State& state)
{
    AtMost(state, 1us);
    ShownWorld world(Seed);
    for (auto _ : state) benchmark::DoNotOptimize(ColonyProgression::CurrentStage(&world.Game()));
}
BENCHMARK(StageOfTheColony)->Unit(benchmark::kMicrosecond);
}
}
