/*
 * Runs a whole game against a small HTTP server that answers its requests with fixed JSON. The
 * constructor signs in, saves the given colony and boots the game, with frames in between until
 * the online system is idle. After that, camera, season, weather and time of day can be set
 * through the game's own systems.
 */
#include "tests/support/RunningColony.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/save/VantrethSaveService.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "tests/support/SmallColony.h"
#include "tests/support/ThreadSeconds.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace Vantreth
{
namespace
{
constexpr double Forever = 1e9;

std::string AnswerOf(const std::string& request)
{
    // The path has to stand before the protocol's name, so one in a header or body does not count.
    // A path that is missing gives npos, which is less than nothing, and so the answer is no.
    const auto asks = [&](const char* path) { return request.find(path) < request.find("HTTP/1.1"); };
    const std::string account = R"({"id":"bench","username":"bench","displayName":"Bench","emailVerified":true})";
    std::string body = "{}";
    if (asks("/v1/auth/login")) body = R"({"token":"t","account":)" + account + "}";
    // The space ends the path; without it, longer paths with the same beginning would match too.
    if (asks("/v1/me ")) body = R"({"account":)" + account + R"(,"wallet":{"gold":5}})";
    if (asks("/v1/play-session/acquire")) body = R"({"active":true})";
    if (asks("/v1/presence/heartbeat")) body = R"({"playSessionLeaseUntilUnix":1})";
    if (asks("/v1/cloud-save")) body = R"({"hasPayload":false,"revision":0})";
    if (asks("/v1/announcements"))
        body = R"({"announcements":[{"title":"Maintenance","body":"On Sunday.","severity":"maintenance"},)"
               R"({"title":"Market","body":"New settlers.","severity":"important"},)"
               R"({"title":"Thanks","body":"For playing.","severity":"info"}]})";
    return TinyHttpServer::Answer("200 OK", body);
}
}

RunningColony::RunningColony(VantrethSaveData colony, Calendar kind, std::vector<NetworkAnswer> network)
    : PlayedGame(1'700'000'000, PrivateFolder::InMemory), server([network = std::move(network)](const auto& request) {
          // These go first and can thus replace a fixed answer. The path is compared as a
          // beginning, so "/a" also answers "/ab", and the first match wins.
          for (const NetworkAnswer& answer : network)
              if (request.starts_with("GET " + answer.Path)) return TinyHttpServer::Answer("200 OK", answer.Body);
          return AnswerOf(request);
      })
{
    if (kind == Calendar::Still) Time::Restart(&calendar);
    if (opensDisplay) Display::Open(DisplayMode::Counting, 1920, 1080);
    // The screen takes the size of the display that is open, whether it was opened just now or
    // before.
    SetScreen(Display::Width(), Display::Height());
    // Has to be set before the online system exists, so that its first request already goes to
    // this server.
    VantrethOnlineSystem::UseService(server.Address(""));

    Game = &SmallColony::CreateRoot();
    Game->Online = &SceneObject::Create("Vantreth Online", &Game->Object()).Add<VantrethOnlineSystem>();
    Game->Online->Configure(*Game);
    Rest();
    Game->Online->SignIn("bench", "none");
    Rest();
    if (!VantrethSaveService::Save(colony)) throw std::runtime_error(VantrethSaveService::LastFailureReason());
    Open();
    Frames(300);
    Rest();
    if (Game->Online->RequiresAccountGate()) throw std::runtime_error("The account gate is closed.");
}

// Frames run until two have ended with the bootstrap complete: if the ninth completes it, the
// tenth is the last. Both are part of the measurement.
void RunningColony::Open()
{
    SmallColony::Boot(*Game);
    // What appears with the last one is drawn in the next.
    for (int left = 2; left > 0; left -= Game->BootstrapComplete())
    {
        const double start = ThreadSeconds();
        Frame();
        const double cost = ThreadSeconds() - start;
        OpeningSeconds += cost;
        LongestOpeningFrame = std::max(LongestOpeningFrame, cost);
    }
}

RunningColony::~RunningColony()
{
    // The game has to end while the display is still open and the server still answers; the server
    // is a member and goes only after this body.
    End();
    if (opensDisplay) Display::Close();
    VantrethOnlineSystem::UseService("");
}

// At least one frame runs even when nothing seems busy, so that what was just begun gets a step
// before the first look.
void RunningColony::Rest()
{
    do Frame();
    while (Game->Online->IsBusy() || Game->Online->State() == OnlineConnectionState::Connecting);
}

void RunningColony::HideInterface() const { Game->Hud->Object().SetActive(false); }

void RunningColony::LookAt(float x, float z, float zoom) const
{
    Game->CameraController->SetWorldFrame({x, 0, z}, zoom, 45);
}

void RunningColony::SetTimeOfDay(float timeOfDay) const
{
    // Apart from the time, the record holds its defaults, and the atmosphere is configured with
    // those too.
    VantrethSaveData record;
    record.WorldTimeOfDay = timeOfDay;
    Game->Atmosphere->Configure(*Game, record);
}

void RunningColony::Show(SeasonKind season, float timeOfDay, WeatherKind weather) const
{
    VantrethSaveData record;
    record.Season = season;
    // The season begins at the current date, so none of it has passed yet.
    record.SeasonStartedUnix = Time::Utc();
    Game->Seasons->Configure(*Game, record);
    Game->Weather->SetWeather(weather, Forever);
    SetTimeOfDay(timeOfDay);
}
}
