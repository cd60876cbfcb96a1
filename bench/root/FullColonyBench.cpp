/*
 * Measures whole frames of a running colony, and with them draw calls, hiding of renderers, ray
 * casts and the opening. Watch takes the thread time and the allocations of each frame, Share
 * turns such a list into one figure at a given rank, and AtMost gets that figure together with its
 * limit. Each benchmark builds its own colony from a saved record and brings it into the wanted
 * state with frames that are not measured. Where two colonies are compared or follow each other,
 * the first lives in an inner scope, so that it is gone before the second is built.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/pick/Collider.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/wildlife/WildlifeBody.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/look/Rehearsal.h"
#include "game/surface/SeasonSystem.h"
#include "tests/support/FullColony.h"
#include "tests/support/RunningColony.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>
#include <glm/geometric.hpp>

// The whole game with the full colony: all but the pixels.
namespace Vantreth
{
namespace
{
constexpr float DefaultZoom = 7.15f, WidestZoom = 17;

// Frames of play, and what each of them has taken.
struct Watch
{
    // Growth of Milliseconds falls between the two readings of the allocation count, so the few
    // frames in which that vector grows can show an allocation that is not the game's. The median
    // used by FullColonyFrame is not moved by them. Growth of Allocations itself comes after the
    // second reading.
    void Frame(RunningColony& colony)
    {
        const std::size_t before = AllocationCount();
        const double start = ThreadSeconds();
        colony.Frame();
        Milliseconds.push_back((ThreadSeconds() - start) * 1000);
        Allocations.push_back(static_cast<double>(AllocationCount() - before));
    }
    // Takes the list by value, since it sorts it while the caller's stays in the order of the
    // frames. The share must lie between 0 and 1, and the position is rounded down: of 3600
    // values, 0.99 * 3599 = 3563.01 gives index 3563, 0.5 gives 1799, and 1 gives the last, which
    // is the maximum. An empty list gives 0.
    static double Share(std::vector<double> values, double share)
    {
        std::ranges::sort(values);
        return values.empty() ? 0 : values[static_cast<std::size_t>(share * static_cast<double>(values.size() - 1))];
    }

    std::vector<double> Milliseconds, Allocations;
};

Watch WatchFrames(benchmark::State& state, RunningColony& colony)
{
    Watch watch;
    for (auto _ : state)
    {
        watch.Frame(colony);
        // The library wants seconds, the list holds milliseconds. The value counts only because
        // ForAMinute registers the benchmark with UseManualTime.
        state.SetIterationTime(watch.Milliseconds.back() / 1000);
    }
    return watch;
}
// At 60 frames a second 3600 frames are a minute. The fixed number also keeps the ranks that Share
// picks the same in every run.
void ForAMinute(benchmark::internal::Benchmark* frames)
{
    frames->Iterations(3600)->UseManualTime()->Unit(benchmark::kMillisecond);
}

void FullColonyFrame(benchmark::State& state, float zoom, std::chrono::duration<double> limit)
{
    AtMost(state, limit);
    RunningColony colony(FullColony());
    colony.LookAt(0.5f, 0.5f, zoom);
    // These frames are not watched, so the work of the first ones after the start and the turn of
    // the camera stays out of the figures.
    colony.Frames(60);
    const Watch watch = WatchFrames(state, colony);
    AtMost(state, "99 of 100, ms", Watch::Share(watch.Milliseconds, 0.99), 5);
    // A median of 0 means that at least half of the frames allocate nothing; the others may.
    AtMost(state, "allocations of the median", Watch::Share(watch.Allocations, 0.5), 0);
}
BENCHMARK_CAPTURE(FullColonyFrame, Near, DefaultZoom, 2.5ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(FullColonyFrame, Wide, WidestZoom, 3ms)->Apply(ForAMinute);

// A large town in the morning, beside that of 30 people. Nobody lacks anything, or the stores have no more room.
enum class Stores
{
    InPlenty,
    Full
};
// Stands for a closed display in place of a zoom. It is passed on unchanged, so the exact
// comparison in GetUp holds.
constexpr float NoPicture = 0;

void GetUp(RunningColony& colony, Stores stores, float zoom)
{
    if (zoom == NoPicture) Display::Close();
    else colony.LookAt(0.5f, 0.5f, zoom);
    const ColonyLogisticsSystem& logistics = *colony.Game->Logistics;
    // Only the room that is left is filled: with a capacity of 500 and 180 stored, 320 wood are
    // added.
    if (stores == Stores::Full)
        colony.Game->Inventory->Add(ResourceKind::Wood, logistics.TotalCapacity() - logistics.TotalStored(), true);
    // First the night, long enough for people to go to sleep, then the morning. At 60 frames a
    // second that is 20 seconds and 30 seconds of play, none of them measured.
    colony.SetTimeOfDay(0.1f);
    colony.Frames(1200);
    colony.SetTimeOfDay(0.24f);
    colony.Frames(1800);
}

void LargeColonyFrame(benchmark::State& state, Stores stores, float zoom, std::chrono::duration<double> limit)
{
    AtMost(state, limit);
    // Medians of the small colony, taken on the same machine just before, are the yardstick for
    // the large one.
    Watch few;
    {
        RunningColony colony(FullColony());
        GetUp(colony, stores, zoom);
        for (int i = 0; i < 1800; ++i) few.Frame(colony);
    }
    RunningColony colony(LargeColony());
    GetUp(colony, stores, zoom);
    const Watch many = WatchFrames(state, colony);
    const double usual = Watch::Share(many.Milliseconds, 0.5);
    // A ratio does not depend on how fast the machine is. If the small colony needs 0.1 ms, the
    // large one may take 0.5 ms.
    AtMost(state, "times one of 30 people", usual / Watch::Share(few.Milliseconds, 0.5), 5);
    // Compares the run with itself: it asks for even frames, however long the usual one is.
    AtMost(state, "99 of 100, times the usual one", Watch::Share(many.Milliseconds, 0.99) / usual, 3);
}
BENCHMARK_CAPTURE(LargeColonyFrame, WithoutGraphics, Stores::InPlenty, NoPicture, 1ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(LargeColonyFrame, WithoutGraphicsFull, Stores::Full, NoPicture, 1ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(LargeColonyFrame, Near, Stores::InPlenty, DefaultZoom, 2ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(LargeColonyFrame, NearFull, Stores::Full, DefaultZoom, 2ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(LargeColonyFrame, Wide, Stores::InPlenty, WidestZoom, 2ms)->Apply(ForAMinute);
BENCHMARK_CAPTURE(LargeColonyFrame, WideFull, Stores::Full, WidestZoom, 2ms)->Apply(ForAMinute);

int Calls(RunningColony& colony)
{
    colony.Frames();
    return Display::Counts().Calls;
}

// Opens one page at a time and closes it before the next, so that the calls of two pages never add
// up. The loop relies on the pages being numbered from 0 without gaps, with Count behind the last.
int MostCallsOfPages(RunningColony& colony)
{
    // Without it only the interface is drawn.
    Camera& camera = *Camera::Main();
    camera.SetEnabled(false);
    int most = 0;
    for (int page = 0; page < static_cast<int>(HudOverlay::Count); ++page)
    {
        colony.Game->Hud->Open(static_cast<HudOverlay>(page));
        most = std::max(most, Calls(colony));
        colony.Game->Hud->Close(static_cast<HudOverlay>(page));
    }
    // The same colony is used for the views afterwards, and they need the camera.
    camera.SetEnabled(true);
    return most;
}

// Four seasons, two times of day, two zooms and five places make 80 counted frames. A new season
// or time gets 120 frames to settle, a new view only the one that is counted.
int MostCallsOfViews(RunningColony& colony)
{
    constexpr float noon = 0.5f, night = 0.95f;
    int most = 0;
    for (const SeasonKind season : {SeasonKind::Spring, SeasonKind::Summer, SeasonKind::Autumn, SeasonKind::Winter})
        for (const float timeOfDay : {noon, night})
        {
            colony.Show(season, timeOfDay);
            colony.Frames(120);
            for (const float zoom : {DefaultZoom, WidestZoom})
                for (const Vector2& place : {Vector2(0, 0), {-12, -12}, {12, 12}, {-12, 12}, {12, -12}})
                {
                    colony.LookAt(place.x, place.y, zoom);
                    most = std::max(most, Calls(colony));
                }
        }
    return most;
}

// The most of all seasons, by day and by night, near and far, in peace and in a raid.
void FullColonyDrawCalls(benchmark::State& state)
{
    // Declared outside both loops, so that each keeps the highest count of the two records.
    int ofScene = 0, ofInterface = 0;
    for (auto _ : state)
        for (const VantrethSaveData& record : {FullColony(), FullColonyInRaid()})
        {
            RunningColony colony(record);
            ofInterface = std::max(ofInterface, MostCallsOfPages(colony));
            // Comes after the pages are counted, and keeps the interface out of the calls of the
            // scene.
            colony.HideInterface();
            ofScene = std::max(ofScene, MostCallsOfViews(colony));
        }
    // An hour leaves the time practically free; the two counts below carry the real limits.
    AtMost(state, 1h);
    AtMost(state, "of the scene", ofScene, 150);
    AtMost(state, "of the interface", ofInterface, 60);
}
BENCHMARK(FullColonyDrawCalls)->Iterations(1)->Unit(benchmark::kSecond);

// At 60 frames a second one lasts 16.7 ms, and a tenth of that is the limit.
void FullColonyWithoutGraphics(benchmark::State& state)
{
    // Ten times as fast as real time.
    AtMost(state, 1.67ms);
    RunningColony colony(FullColony());
    Display::Close();
    for (auto _ : state) colony.Frame();
}
BENCHMARK(FullColonyWithoutGraphics)->Iterations(3600)->Unit(benchmark::kMillisecond);

// The stores of a successful colony are full, and everybody waits.
void FullColonyWaits(benchmark::State& state)
{
    AtMost(state, 1ms);
    VantrethSaveData record = FullColony();
    record.Wood = 20'000;
    RunningColony colony(record);
    colony.Game->Logistics->OnBuildingLayoutChanged();
    Display::Close();
    // Not measured: the residents need time to finish what they began before they stand and wait.
    colony.Frames(1800);
    for (auto _ : state) colony.Frame();
}
BENCHMARK(FullColonyWaits)->Iterations(3600)->Unit(benchmark::kMillisecond);

// The worst of a whole raid and of what else can happen in an hour.
void FullColonyLongestFrame(benchmark::State& state)
{
    for (auto _ : state)
    {
        Watch watch;
        {
            RunningColony raid(FullColonyInRaid());
            for (int i = 0; i < 3600; ++i) watch.Frame(raid);
            AtMost(state, "in a raid, ms", Watch::Share(watch.Milliseconds, 1), 8);
        }
        RunningColony colony(FullColony());
        // Starts a new list, acts, and watches 300 frames. The act runs outside the watched
        // frames, so only what it causes in later frames is measured, not the call itself. A share
        // of 1 picks the longest frame.
        const auto after = [&](const char* what, const auto& act) {
            watch = {};
            act();
            for (int i = 0; i < 300; ++i) watch.Frame(colony);
            AtMost(state, what, Watch::Share(watch.Milliseconds, 1), 8);
        };
        VantrethSaveData lastDay;
        lastDay.Season = SeasonKind::Autumn;
        // Leaves three seconds of autumn. The 60 frames below use up one, so winter comes about
        // 120 frames into the 300 that are watched.
        lastDay.SeasonStartedUnix = Time::Utc() - SeasonSystem::SeasonDurationSeconds + 3;
        colony.Game->Seasons->Configure(*colony.Game, lastDay);
        colony.Frames(60);
        after("season change, ms", [] {});
        // Without the change the figure above would describe quiet frames only.
        if (colony.Game->Seasons->Current() != SeasonKind::Winter) state.SkipWithError("Winter has not come.");
        // Everybody sleeps, and wakes.
        colony.SetTimeOfDay(0.1f);
        colony.Frames(1200);
        after("at dawn, ms", [&] { colony.SetTimeOfDay(0.24f); });
        after("at dusk, ms", [&] { colony.SetTimeOfDay(0.74f); });
        after("a page opens, ms", [&] { colony.Game->Hud->Open(HudOverlay::ResidentRoster); });
    }
    AtMost(state, 1h);
}
BENCHMARK(FullColonyLongestFrame)->Iterations(1)->Unit(benchmark::kSecond);

// The view is cleared for a close-up and comes back, all within a frame.
void FullColonyHiddenAndShown(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    RunningColony colony(FullColony());
    // Gathered once. No frame runs in the loop, so nothing is created or removed there and the
    // pointers stay valid.
    const std::vector<MeshRenderer*> all = Scene::All<MeshRenderer>();
    for (auto _ : state)
        for (const bool isHidden : {true, false})
            for (MeshRenderer* renderer : all) renderer->SetSuppressed(isHidden);
    state.counters["renderers"] = static_cast<double>(all.size());
}
BENCHMARK(FullColonyHiddenAndShown)->Unit(benchmark::kMicrosecond);

// While residents and animals move.
void RayAcrossTheFullColony(benchmark::State& state)
{
    AtMost(state, 0.05ms);
    RunningColony colony(FullColony());
    int count = 0, hits = 0;
    for (auto _ : state)
    {
        state.PauseTiming();
        colony.Frame();
        ++count;
        // Both coordinates run over all 50 values from -24.5 to 24.5, because 29 and 31 share no
        // factor with 50. The first target is 4.5, 6.5, the second -16.5, -12.5.
        const Vector3 target(count * 29 % 50 - 24.5f, 0, count * 31 % 50 - 24.5f);
        const Vector3 direction = glm::normalize(Vector3(-0.344f, -0.788f, 0.510f));
        state.ResumeTiming();
        // The ray starts 60 before its target, about 47 above the ground, and reaches 150, so it
        // goes well past the target.
        hits += CastRay({target - direction * 60.0f, direction}, 150).has_value();
    }
    if (hits != count) state.SkipWithError("A ray missed the ground.");
}
BENCHMARK(RayAcrossTheFullColony)->Unit(benchmark::kMicrosecond);

void FullColonyOpens(benchmark::State& state)
{
    AtMost(state, 1.5s);
    {
        // While the opening picture stands.
        PlayedProgram program;
        SceneObject::Create("Rehearsal").Add<Rehearsal>();
        for (int frame = 0; frame < 30; ++frame)
        {
            ShapeNextAnimal();
            program.Frame();
        }
    }
    double longest = 0;
    for (auto _ : state)
    {
        const RunningColony colony(FullColony());
        // Only the seconds that the colony itself reports for its opening count, not the rest of
        // its construction or its end.
        state.SetIterationTime(colony.OpeningSeconds);
        longest = std::max(longest, colony.LongestOpeningFrame);
    }
    AtMost(state, "longest frame, ms", longest * 1000, 50);
}
BENCHMARK(FullColonyOpens)->Iterations(3)->UseManualTime()->Unit(benchmark::kMillisecond);
}
}
