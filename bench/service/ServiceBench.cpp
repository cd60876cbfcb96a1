/*
 * Times the service from the outside, as a device meets it: starting, small requests, signing in,
 * and storing and fetching a save. Each benchmark brings up a service, registers an account where
 * it needs one, and hands a single round to Measure, which clocks it and checks two ranks of the
 * sorted times. Requests go through Expect, so a refusal throws instead of passing for a quick
 * round.
 */
#include "bench/Limits.h"
#include "tests/support/ServiceDevice.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <csignal>
#include <functional>
#include <sqlite3.h>
#include <thread>

namespace Online
{

namespace
{

constexpr int ManyAccounts = 1000;

// Milliseconds of each round: the median and what 95 of 100 stay below. The service works in a process of its own, so
// it is the time of a clock.
struct Milliseconds
{
    double Median;
    double NearlyAll;
};

// The ranks are indices into the sorted times: of 50 rounds index 25 and index 47, which leaves
// two slower ones; of 20 rounds index 10 and index 19, the slowest. At least one round must have
// run, since an empty list has no such element.
void Measure(benchmark::State& state, Milliseconds limit, const std::function<void()>& round)
{
    std::vector<double> times;
    for (auto _ : state)
    {
        const auto start = std::chrono::steady_clock::now();
        round();
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        state.SetIterationTime(time.count());
        times.push_back(time.count() * 1000);
    }
    std::ranges::sort(times);
    AtMost(state, "median, ms", times[times.size() / 2], limit.Median);
    AtMost(state, "95 of 100, ms", times[times.size() * 95 / 100], limit.NearlyAll);
}

void Expect(const Reply& reply)
{
    if (reply.Status != 200) throw std::runtime_error("The service refused: " + reply.Text);
}

// Multiplies the accounts that exist by the numbers 1 to 1000, so at least one must be registered
// before, or nothing is inserted. The number is appended to id, names and mail, which keeps them
// distinct: a username u yields u1 to u1000. Salt and password are copied as they are.
void AddAccounts(const RunningService& service)
{
    sqlite3* database = nullptr;
    sqlite3_open((service.Data() / "service.sqlite").c_str(), &database);
    const std::string sql =
        "WITH RECURSIVE n (i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM n WHERE i < " + std::to_string(ManyAccounts) +
        ") INSERT INTO accounts (id, username, usernameKey, displayName, email, emailKey, emailVerified, salt, "
        "password) "
        "SELECT id || i, username || i, usernameKey || i, displayName, email || i, emailKey || i, emailVerified, salt, "
        "password FROM accounts, n";
    if (sqlite3_exec(database, sql.c_str(), nullptr, nullptr, nullptr) != SQLITE_OK)
        throw std::runtime_error(sqlite3_errmsg(database));
    sqlite3_close(database);
}

}

static void StartOnAnEmptyFolder(benchmark::State& state)
{
    // The service is local to the round, so its end is part of the time, as well as its start and
    // first answer.
    Measure(state, {200, 300}, [] {
        RunningService service;
        Expect(Device(service, "phone").Get("/v1/client-config"));
    });
}
BENCHMARK(StartOnAnEmptyFolder)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

static void StartWithManyAccounts(benchmark::State& state)
{
    RunningService service;
    // AddAccounts copies this account, so it has to come first.
    Device(service, "phone").Register("Mara");
    AddAccounts(service);
    Measure(state, {200, 300}, [&] {
        // A process cannot catch this signal, so the service gets no chance to tidy up, and each
        // restart has to cope with the files as they were left. The limits are those of the empty
        // folder: a thousand accounts may not slow the start.
        service.End(SIGKILL);
        service.Restart();
        Expect(Device(service, "phone").Get("/v1/client-config"));
    });
}
BENCHMARK(StartWithManyAccounts)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

static void SmallRequests(benchmark::State& state)
{
    RunningService service(std::vector<std::string>{});
    Device phone(service, "phone");
    Expect(phone.Register("Mara"));
    // A round is two requests, and the limit holds for both together.
    Measure(state, {2, 5}, [&] {
        Expect(phone.Post("/v1/presence/heartbeat"));
        Expect(phone.Get("/v1/me"));
    });
}
BENCHMARK(SmallRequests)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(5000);

static void SmallRequestsDuringSignIns(benchmark::State& state)
{
    RunningService service(std::vector<std::string>{});
    Device phone(service, "phone");
    Expect(phone.Register("Mara"));
    std::atomic<bool> isOver = false;
    // Signs in without a pause as long as the rounds last, with a device of its own, so that the
    // phone is used by one thread only.
    std::thread others([&] {
        Device tablet(service, "tablet");
        while (!isOver) Expect(tablet.SignIn("Mara"));
    });
    Measure(state, {2, 5}, [&] { Expect(phone.Post("/v1/presence/heartbeat")); });
    // The thread refers to locals of this function, so it must be stopped and joined before they
    // go.
    isOver = true;
    others.join();
}
BENCHMARK(SmallRequestsDuringSignIns)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(2000);

static void SignIn(benchmark::State& state)
{
    RunningService service(std::vector<std::string>{});
    Device phone(service, "phone");
    Expect(phone.Register("Mara"));
    Measure(state, {300, 300}, [&] { Expect(phone.SignIn("Mara")); });
}
BENCHMARK(SignIn)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(20);

static void StoreAndFetchASave(benchmark::State& state)
{
    RunningService service(std::vector<std::string>{});
    Device phone(service, "phone");
    Expect(phone.Register("Mara"));
    // Each piece has 25 bytes. The loop ends at the first length of at least 1,048,576, which is
    // 41,944 pieces or 1,048,600 bytes.
    std::string payload;
    while (payload.size() < 1 << 20) payload += "{\"X\":12.5,\"Name\":\"Mara\"},";
    int revision = 0;
    // Each upload names the revision before it: the first sends 0, the next 1. Skipping or
    // repeating a number would break that sequence.
    if (state.range(0) == 0) return Measure(state, {100, 200}, [&] { Expect(phone.Upload(payload, revision++)); });
    // Stored once outside the measured rounds, so that there is something to fetch.
    Expect(phone.Upload(payload, 0));
    Measure(state, {100, 200}, [&] { Expect(phone.Get("/v1/cloud-save")); });
}
BENCHMARK(StoreAndFetchASave)
    ->ArgName("fetch")
    ->Arg(0)
    ->Arg(1)
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond)
    ->Iterations(50);

}
