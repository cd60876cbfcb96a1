/*
 * Measures what the society of the full colony costs: relationships, alerts and their page, quiet
 * updates and a task in progress. Each benchmark saves the record of the full colony, opens the
 * game from it, and then calls the systems directly, without running frames. Where allocations are
 * counted, the work runs once beforehand, so that only the repeated call has to manage without
 * any. Several benchmarks end with a check that the state they meant to measure really held.
 */
#include "bench/AllocationCount.h"
#include "bench/Limits.h"
#include "game/hud/panels/HudAlertPage.h"
#include "game/hud/shell/HudStatusButton.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/visitors/VisitorSystem.h"
#include "tests/support/BootedColony.h"
#include "tests/support/FullColony.h"

using namespace Vantreth;

namespace
{
// Thirty people who all know each other, asked once a frame.
void CompanyOfAll(benchmark::State& state)
{
    AtMost(state, 0.02ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    const ResidentRelationshipSystem& bonds = *game.Relationships;

    // Collects the answers, so that the calls have a result that is used and cannot be dropped by
    // the optimizer.
    float sum = 0;
    const auto ask = [&] {
        for (const SettlerAgent* resident : game.Settlers())
            sum += bonds.GetNearbyTeamworkMultiplier(*resident, 6.5f) + bonds.GetConnectionMoodModifier(*resident);
    };
    // The first pass may allocate, for example where something is built on demand. Only the second
    // is held to 0.
    ask();
    const std::size_t before = AllocationCount();
    ask();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    for (auto _ : state)
    {
        ask();
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(CompanyOfAll)->Unit(benchmark::kMicrosecond);

// Everybody is hurt, hungry and cold.
void AlertsInNeed(benchmark::State& state)
{
    AtMost(state, 0.1ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    // Three low values for each of 30 residents, so up to three reasons for an alert apiece.
    for (SettlerAgent* resident : game.Settlers())
        resident->Record.Health = resident->Record.Hunger = resident->Record.Warmth = 10;
    for (auto _ : state) game.Alerts->RefreshNow();
    // With 30 people this asks for two alerts each on average. Fewer would mean that the loop
    // timed a nearly empty list.
    if (game.Alerts->Alerts().size() < 60) state.SkipWithError("Hardly anybody is in need.");
}
BENCHMARK(AlertsInNeed)->Unit(benchmark::kMicrosecond);

// The page with all its cards, and the button beside it.
void AlertsShownWithoutChange(benchmark::State& state)
{
    AtMost(state, 0.005ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    for (SettlerAgent* resident : game.Settlers()) resident->Record.Health = 10;
    game.Hud->OpenAlerts();
    // Both are looked up after the page has been opened and are dereferenced at once, so they have
    // to exist by now.
    HudAlertPage& page = *game.Hud->Find<HudAlertPage>();
    HudStatusButton& button = *game.Hud->Find<HudStatusButton>();
    game.Hud->AskForTexts();
    // Nothing changes the residents or the alerts between the rounds, so this is the price of
    // finding out that there is nothing to do.
    for (auto _ : state)
    {
        page.Refresh();
        button.Refresh();
    }
}
BENCHMARK(AlertsShownWithoutChange)->Unit(benchmark::kMicrosecond);

// A frame in which nothing happens.
void QuietSociety(benchmark::State& state)
{
    AtMost(state, 0.03ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    // Calls the nine updates one after another by hand. Residents, drawing and the rest of a frame
    // stay out, and no new frame is begun, so the loop itself does not move the time of the game
    // on.
    const auto rest = [&] {
        game.Relationships->OnUpdate();
        game.Family->OnUpdate();
        game.Requests->OnUpdate();
        game.ColonyEvents->OnUpdate();
        game.Expeditions->OnUpdate();
        game.Visitors->OnUpdate();
        game.Quests->OnUpdate();
        game.Tutorial->OnUpdate();
        game.Alerts->OnUpdate();
    };
    // Work that falls due right after opening is done here, before allocations are counted.
    rest();
    const std::size_t before = AllocationCount();
    rest();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    for (auto _ : state) rest();
}
BENCHMARK(QuietSociety)->Unit(benchmark::kMicrosecond);

// Every delivery asks for it. This task looks at everybody.
void TaskInProgress(benchmark::State& state)
{
    AtMost(state, 0.01ms);
    BootedColony colony;
    VantrethSaveData record = FullColony();
    if (!Service::Save(record)) throw std::runtime_error(Service::LastFailureReason());
    VantrethGame& game = colony.Open();
    for (SettlerAgent* resident : game.Settlers()) resident->Record.Memories.clear();
    // The game is already open, so the changed record has no effect until Configure hands it to
    // the quests.
    record.QuestStage = 28;
    game.Quests->Configure(game, record);
    // Catches up with the colony as it stands. The calls that follow find nothing new, like most
    // deliveries would.
    game.Quests->ReconcileProgress();
    const std::size_t before = AllocationCount();
    game.Quests->ReconcileProgress();
    AtMost(state, "allocations", static_cast<double>(AllocationCount() - before), 0);
    for (auto _ : state) game.Quests->ReconcileProgress();
    // Had the stage moved on, the rounds would have timed another task than the one chosen above.
    if (game.Quests->Stage() != 28) state.SkipWithError("The task is complete.");
}
BENCHMARK(TaskInProgress)->Unit(benchmark::kMicrosecond);
}
