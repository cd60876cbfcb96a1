#include "bench/Limits.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Hash.h"
#include "engine/data/Http.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Display.h"
#include "engine/input/Screen.h"
#include "game/online/OnlineRecords.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/save/VantrethSaveService.h"
#include "tests/support/FullColony.h"
#include "tests/support/PlayedGame.h"
#include "tests/support/ThreadSeconds.h"
#include "tests/support/TinyHttpServer.h"

#include <filesystem>

namespace Vantreth
{
namespace
{
std::string AnswerOf(const std::string& request, int revision)
{
    const auto asks = [&](const char* path) { return request.find(path) < request.find("HTTP/1.1"); };
    std::string body = "{}";
    if (asks("/v1/auth/login")) body = R"({"token":"t","account":{"id":"bench"}})";
    if (asks("/v1/play-session/acquire")) body = R"({"active":true})";
    if (asks("/v1/presence/heartbeat")) body = R"({"playSessionLeaseUntilUnix":1})";
    if (asks("/v1/cloud-save"))
        body = "{\"hasPayload\":" + std::string(revision > 0 ? "true" : "false") +
               ",\"checksum\":\"x\",\"revision\":" + std::to_string(revision) + "}";
    return TinyHttpServer::Answer("200 OK", body);
}

struct Program : PlayedGame
{
    Program() : PlayedGame(1'700'000'000, PrivateFolder::InMemory) { SetScreen(1920, 1080); }

    // The main thread's milliseconds for one frame.
    double MeasureFrame()
    {
        const double start = ThreadSeconds();
        Frame();
        return (ThreadSeconds() - start) * 1000;
    }
};
}

// While the player acts, one follows about every ten seconds. No frame may feel it.
void CloudCheckWithUpload(benchmark::State& state)
{
    std::atomic<int> revision = 0;
    TinyHttpServer server([&](const std::string& request) { return AnswerOf(request, revision); });
    Program program;
    VantrethOnlineSystem::UseService(server.Address(""));
    VantrethOnlineSystem& client = SceneObject::Create("Online").Add<VantrethOnlineSystem>();
    client.Configure(nullptr);
    const auto rest = [&] {
        double longest = 0;
        do longest = std::max(longest, program.MeasureFrame());
        while (client.IsBusy() || client.State() == OnlineConnectionState::Connecting);
        return longest;
    };
    rest();
    client.SignIn("bench", "none");
    rest();

    VantrethSaveData colony = FullColony();
    std::vector<double> longest;
    for (auto _ : state)
    {
        state.PauseTiming();
        VantrethSaveService::Save(colony);
        Preferences::SetInteger("Vantreth.Online.CloudRevision.bench", revision);
        client.NotifyLocalSave(colony.SaveSequence);
        while (!client.IsBusy()) longest.push_back(program.MeasureFrame());
        state.ResumeTiming();
        longest.push_back(rest());
        if (client.StatusMessage() != "Colony backed up to the cloud.") state.SkipWithError("Nothing was uploaded.");
    }
    state.counters["KB"] = static_cast<double>(std::filesystem::file_size(VantrethSaveService::SavePath())) / 1000;
    AtMost(state, "longest frame, ms", *std::max_element(longest.begin(), longest.end()), 5);
    VantrethOnlineSystem::UseService("");
}
BENCHMARK(CloudCheckWithUpload)->Iterations(100)->Unit(benchmark::kMillisecond);

void WriteUploadBody(benchmark::State& state)
{
    const std::string text = WriteJson(FullColony(), JsonLayout::Indented);
    AtMost(state, TimeFor(text.size(), 100));
    for (auto _ : state) benchmark::DoNotOptimize(WriteJson(OnlineCloudUploadRequest{text, 1, 1, ""}));
}
BENCHMARK(WriteUploadBody)->Unit(benchmark::kMillisecond);

void ReadDownloadedCopy(benchmark::State& state)
{
    const std::string text = WriteJson(FullColony(), JsonLayout::Indented);
    AtMost(state, TimeFor(text.size(), 100));
    const std::string body = WriteJson(OnlineCloudUploadRequest{text, 1, 1, ""});
    for (auto _ : state)
    {
        OnlineCloudMetadata copy;
        ReadJson(body, copy);
        benchmark::DoNotOptimize(copy);
    }
}
BENCHMARK(ReadDownloadedCopy)->Unit(benchmark::kMillisecond);

// The main thread's part of a frame with a start-up screen at 1920 × 1080.
void OpeningFrame(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    Program program;
    Display::Open(DisplayMode::None, 1920, 1080);
    VantrethLoadingScreen::Create();
    for (auto _ : state) program.MeasureFrame();
    Display::Close();
}
BENCHMARK(OpeningFrame)->Unit(benchmark::kMillisecond);

void GatewayFrame(benchmark::State& state)
{
    AtMost(state, 0.5ms);
    Program program;
    Display::Open(DisplayMode::None, 1920, 1080);
    VantrethStartupAccountScreen::Create(nullptr);
    for (auto _ : state) program.MeasureFrame();
    Display::Close();
}
BENCHMARK(GatewayFrame)->Unit(benchmark::kMillisecond);
}
