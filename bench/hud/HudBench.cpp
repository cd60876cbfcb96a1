#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "engine/ui/UiDocument.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "tests/support/BusyNetwork.h"
#include "tests/support/FullColony.h"
#include "tests/support/Lessons.h"
#include "tests/support/RunningColony.h"
#include "tests/support/SmallTown.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <malloc.h>
#include <utility>

// What the interface in play costs.
namespace Vantreth
{
namespace
{
std::string NameOf(const std::type_info& type)
{
    const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(type.name(), nullptr, nullptr, nullptr),
                                                      std::free);
    return name ? name.get() : type.name();
}

// An interface whose update is called by hand, and a calendar that stands still: nothing changes that it shows.
struct RunningHud : RunningColony
{
    explicit RunningHud(std::vector<NetworkAnswer> network = {})
        : RunningColony(FullColony(), Calendar::Still, std::move(network))
    {
        Hud = Game->Hud;
        Hud->SetUpdating(false);
        Document = Hud->Object().Get<UiDocument>();
    }

    // Everything but the interface.
    void StopColony()
    {
        for (SceneObject* child : Game->Object().Children())
            if (child != &Hud->Object()) child->SetActive(false);
    }

    VantrethHud* Hud;
    UiDocument* Document;
};

void Update(benchmark::State& state, RunningHud& colony)
{
    const std::size_t allocations = AllocationCount();
    const double start = ThreadSeconds();
    colony.Hud->OnUpdate();
    state.SetIterationTime(ThreadSeconds() - start);
    state.counters["allocations"] += static_cast<double>(AllocationCount() - allocations);
}

// What the player looks at while nothing changes in the colony.
enum class Scene
{
    Colony,
    Resident,
    Building,
    Lesson
};

void Show(RunningHud& colony, Scene scene)
{
    VantrethGame& game = *colony.Game;
    const auto& town = game.Buildings->PlacedBuildings();
    switch (scene)
    {
    case Scene::Colony: break;
    case Scene::Resident: colony.Hud->SelectSettler(game.Settlers().front()); break;
    case Scene::Building:
        colony.Hud->SelectBuilding(*std::ranges::find(town, BuildingKind::Stockpile, &PlacedBuilding::Kind));
        break;
    case Scene::Lesson:
        // So large a colony has learned everything, unless nobody counts its buildings.
        const Handle<BuildingSystem> buildings = std::exchange(game.Buildings, nullptr);
        Teach(game, Lesson::Wood);
        game.Buildings = buildings;
        colony.Hud->SelectSettler(game.Settlers().front());
        break;
    }
}

// The interface alone, after all toasts have gone, while the colony stands still.
void UpdateWithoutChange(benchmark::State& state, RunningHud& colony)
{
    if (colony.Game->Online->RequiresAccountGate()) state.SkipWithError("The account gate is closed.");
    for (int frame = 0; frame < 900; ++frame)
    {
        colony.Frame();
        colony.Hud->OnUpdate();
    }
    const int layouts = colony.Document->LayoutCount();
    for (auto _ : state)
    {
        colony.Frame();
        Update(state, colony);
    }
    AtMost(state, "layouts", colony.Document->LayoutCount() - layouts, 0);
}

void HudUpdateWithoutChange(benchmark::State& state, Scene scene)
{
    AtMost(state, 0.05ms);
    RunningHud colony;
    colony.StopColony();
    Show(colony, scene);
    UpdateWithoutChange(state, colony);
    // What other systems say about residents and buildings is asked for ten times a second.
    AtMost(state, "allocations", state.counters["allocations"], 25'000);

    // Each by itself, with its texts.
    colony.Hud->AskForTexts();
    for (const auto& panel : colony.Hud->Panels())
    {
        constexpr int Times = 10000;
        const std::size_t allocations = AllocationCount();
        const double start = ThreadSeconds();
        for (int i = 0; i < Times; ++i) panel->Update();
        std::printf("    %-32s%8.3f us%8.2f allocations\n", NameOf(typeid(*panel)).c_str(),
                    (ThreadSeconds() - start) / Times * 1e6,
                    static_cast<double>(AllocationCount() - allocations) / Times);
    }
}
BENCHMARK_CAPTURE(HudUpdateWithoutChange, Colony, Scene::Colony)
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HudUpdateWithoutChange, Resident, Scene::Resident)
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HudUpdateWithoutChange, Building, Scene::Building)
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HudUpdateWithoutChange, Lesson, Scene::Lesson)
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

// One layout when the glow begins and one when it ends, and now and then one for the hour.
void HudUpdateWhileGainsGlow(benchmark::State& state)
{
    AtMost(state, 0.05ms);
    RunningHud colony;
    // Its news have layouts of their own.
    colony.StopColony();
    const int layouts = colony.Document->LayoutCount();
    int frame = 0;
    for (auto _ : state)
    {
        if (frame++ % 120 == 0)
            for (int kind = 0; kind < ResourceKindCount; ++kind)
                colony.Hud->ShowResourceGain(static_cast<ResourceKind>(kind), 3);
        colony.Frame();
        Update(state, colony);
    }
    AtMost(state, "layouts for each glow", (colony.Document->LayoutCount() - layouts) / (frame / 120.0), 2.5);
}
BENCHMARK(HudUpdateWhileGainsGlow)->Iterations(12000)->UseManualTime()->Unit(benchmark::kMicrosecond);

void HudIsPointerOver(benchmark::State& state)
{
    AtMost(state, 10us);
    RunningHud colony;
    const std::size_t allocations = AllocationCount();
    int x = 0, y = 0;
    for (auto _ : state)
    {
        x = (x + 37) % 1920;
        y = (y + 23) % 1080;
        benchmark::DoNotOptimize(colony.Hud->IsPointerOverUi(static_cast<float>(x), static_cast<float>(y)));
    }
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - allocations), 0);
}
BENCHMARK(HudIsPointerOver)->Iterations(10000)->Unit(benchmark::kMicrosecond);

// All its frames together, of which most would have come anyway.
void HudHardRefresh(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    RunningHud colony;
    colony.Hud->SetUpdating(true);
    colony.StopColony();
    for (auto _ : state)
    {
        colony.Hud->QueueHardInterfaceRefresh();
        const double start = ThreadSeconds();
        for (int frame = 0; frame < 7; ++frame) colony.Frame();
        state.SetIterationTime(ThreadSeconds() - start);
    }
}
BENCHMARK(HudHardRefresh)->Iterations(100)->UseManualTime()->Unit(benchmark::kMicrosecond);

// With its layout and all lists full; memory stays the same.
void HudOnlinePagesRebuild(benchmark::State& state, const char* tab)
{
    AtMost(state, 1ms);
    RunningHud colony(BusyNetwork("bench"));
    colony.StopColony();
    colony.Document->Root().Find("NetworkButton")->Click();
    colony.Rest();
    colony.Hud->OnUpdate();
    colony.Frames();
    colony.Press(tab);
    // Whoever has just joined; the save keeps its text.
    colony.Game->SaveNow();
    colony.Rest();
    std::size_t before = 0;
    int rebuilds = 0;
    const int layouts = colony.Document->LayoutCount();
    for (auto _ : state)
    {
        if (++rebuilds == 100) before = mallinfo2().uordblks;
        colony.Game->Online->Changed.Raise();
        const double start = ThreadSeconds();
        colony.Hud->OnUpdate();
        UiDocument::LayOutAll();
        state.SetIterationTime(ThreadSeconds() - start);
        colony.Frame();
    }
    AtMost(state, "bytes more", static_cast<double>(mallinfo2().uordblks) - static_cast<double>(before), 10'000);
    AtMost(state, "layouts for each", (colony.Document->LayoutCount() - layouts) / static_cast<double>(rebuilds), 1);
    state.counters["listings"] = static_cast<double>(colony.Game->Online->MarketListings().size());
}
BENCHMARK_CAPTURE(HudOnlinePagesRebuild, Account, "ACCOUNT")
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(HudOnlinePagesRebuild, Market, "MARKET")
    ->Iterations(10000)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

// The category with the most cards, and its layout.
void HudBuildMenuOpens(benchmark::State& state)
{
    AtMost(state, 1ms);
    RunningHud colony;
    colony.StopColony();
    auto& menu = *colony.Hud->Find<HudBuildMenu>();
    for (auto _ : state)
    {
        const double start = ThreadSeconds();
        menu.OpenOn(BuildingCategory::Buildings);
        UiDocument::LayOutAll();
        state.SetIterationTime(ThreadSeconds() - start);
        menu.Hide();
        colony.Frame();
    }
}
BENCHMARK(HudBuildMenuOpens)->Iterations(1000)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The whole interface with the page in front, and what it makes the layout do.
void HudHomesPageOpen(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    RunningHud colony;
    for (int i = 0; colony.Game->Housing->Capacity() < 60; ++i)
    {
        Build(*colony.Game->Buildings, BuildingKind::Shelter, {20 + i, 20});
        colony.Game->Housing->ReconcileAssignments(false);
    }
    colony.Hud->SelectSettler(colony.Game->Settlers().front());
    colony.Hud->Open(HudOverlay::Housing);
    for (auto _ : state)
    {
        colony.Frame();
        const double start = ThreadSeconds();
        colony.Hud->OnUpdate();
        UiDocument::LayOutAll();
        state.SetIterationTime(ThreadSeconds() - start);
    }
    state.counters["places"] = colony.Game->Housing->Capacity();
}
BENCHMARK(HudHomesPageOpen)->Iterations(3000)->UseManualTime()->Unit(benchmark::kMicrosecond);

// The roster shows everybody at once.
bool IsRoster(HudOverlay page) { return page == HudOverlay::ResidentRoster; }

// Somebody is selected for the pages about a single resident, and the report is for whoever was away.
void PrepareFor(HudOverlay page, RunningHud& colony)
{
    colony.StopColony();
    colony.Game->OfflineElapsedSeconds = 7200;
    // Its dearest view.
    if (page == HudOverlay::Chronicle)
    {
        colony.Hud->Find<HudChroniclePage>()->OpenAt(HudChronicleView::Bonds);
        colony.Hud->Close(page);
    }
    if (page == HudOverlay::ResidentProfile || page == HudOverlay::ResidentPlanner)
        colony.Hud->SelectSettler(colony.Game->Settlers().front(), false);
}

// A page from which the player runs the colony: it stays open while nothing changes.
void HudPageWithoutChange(benchmark::State& state, HudOverlay page)
{
    AtMost(state, IsRoster(page) ? 0.1ms : 0.05ms);
    RunningHud colony;
    PrepareFor(page, colony);
    colony.Hud->Open(page);
    if (!colony.Hud->IsOpen(page)) state.SkipWithError("The page did not open.");
    UpdateWithoutChange(state, colony);
}

// With its layout.
void HudPageOpens(benchmark::State& state, HudOverlay page)
{
    AtMost(state, IsRoster(page) ? 3ms : 0.5ms);
    RunningHud colony;
    PrepareFor(page, colony);
    int opened = 0;
    const int layouts = colony.Document->LayoutCount();
    for (auto _ : state)
    {
        const double start = ThreadSeconds();
        colony.Hud->Open(page);
        UiDocument::LayOutAll();
        state.SetIterationTime(ThreadSeconds() - start);
        opened += colony.Hud->IsOpen(page);
        colony.Hud->Close(page);
        colony.Frame();
    }
    if (opened == 0) state.SkipWithError("The page did not open.");
    state.counters["layouts"] = colony.Document->LayoutCount() - layouts;
}

const bool pagesAreMeasured = [] {
    for (const auto& [page, name] : {std::pair(HudOverlay::Research, "Research"),
                                     {HudOverlay::Production, "Workshop"},
                                     {HudOverlay::Family, "Family"},
                                     {HudOverlay::Agriculture, "Farm"},
                                     {HudOverlay::Welfare, "Welfare"},
                                     {HudOverlay::ResidentRoster, "Roster"},
                                     {HudOverlay::ResidentProfile, "Profile"},
                                     {HudOverlay::ResidentPlanner, "Routine"},
                                     {HudOverlay::Services, "Services"},
                                     {HudOverlay::Store, "Store"},
                                     {HudOverlay::Settings, "Options"},
                                     {HudOverlay::ReturnReport, "Report"},
                                     {HudOverlay::Chronicle, "Chronicle"},
                                     {HudOverlay::Requests, "Requests"},
                                     {HudOverlay::Beacon, "Beacon"},
                                     {HudOverlay::GuildAid, "GuildAid"},
                                     {HudOverlay::Trade, "Merchant"},
                                     {HudOverlay::Frontier, "Frontier"},
                                     {HudOverlay::Visitor, "Visitor"},
                                     {HudOverlay::ColonyEvent, "Decision"},
                                     {HudOverlay::Expedition, "Expedition"},
                                     {HudOverlay::Online, "Online"}})
    {
        benchmark::RegisterBenchmark((std::string("HudPageWithoutChange/") + name).c_str(), HudPageWithoutChange, page)
            ->Iterations(3000)
            ->UseManualTime()
            ->Unit(benchmark::kMicrosecond);
        benchmark::RegisterBenchmark((std::string("HudPageOpens/") + name).c_str(), HudPageOpens, page)
            ->Iterations(1000)
            ->UseManualTime()
            ->Unit(benchmark::kMicrosecond);
    }
    return true;
}();
}
}
