#include "tests/game/online/OnlineFixture.h"

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/data/Http.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"

#include <chrono>
#include <thread>

namespace Vantreth
{
OnlineFixture::OnlineFixture() : tester(service, "tester"), clock(std::time(nullptr))
{
    Time::Restart(&clock);
    VantrethOnlineSystem::UseService(service.Address());
    tester.VersionCode = "999";
}

OnlineFixture::~OnlineFixture()
{
    CloseProgram();
    VantrethOnlineSystem::UseService("");
    Time::Restart();
}

void OnlineFixture::TakeUp(const std::string& device)
{
    CloseProgram();
    Files::SetFolder(folder.Path + "/" + device);
}

void OnlineFixture::StartOn(const std::string& device)
{
    TakeUp(device);
    client = &SceneObject::Create("Vantreth Online").Add<VantrethOnlineSystem>();
    client->Configure(nullptr);
    Until([this] { return IsAtRest(); });
}

void OnlineFixture::PlayOn(const std::string& device)
{
    TakeUp(device);
    VantrethGame::CreateRuntime();
    game = VantrethGame::Instance();
    client = game->Online;
    Until([this] { return IsAtRest() && Scene::First<VantrethStartupAccountScreen>(); });
    if (client->ColonyReady()) EnterColony();
}

void OnlineFixture::EnterColony()
{
    Until([this] { return game->BootstrapComplete(); });
    Until([this] { return IsAtRest(); });
}

void OnlineFixture::CloseProgram()
{
    Application::End();
    // Another process would know nothing of the last account.
    VantrethSaveService::SetAccountScope("nobody");
}

void OnlineFixture::Until(const std::function<bool()>& condition)
{
    for (int frame = 0; frame < 60000 && !condition(); ++frame)
    {
        // Time stands still while an answer is on its way.
        if (HttpCall::CountUnderWay() > 0) std::this_thread::sleep_for(std::chrono::microseconds(300));
        else clock.Advance(1 / 60.0);
        Application::RunFrame();
    }
    ASSERT_TRUE(condition()) << "The client rests with: " << (client ? client->StatusMessage() : "");
}

void OnlineFixture::Run(double seconds)
{
    const double end = clock.RealSeconds() + seconds;
    Until([&] { return clock.RealSeconds() >= end; });
}

std::string OnlineFixture::Do(const Operation& operation)
{
    std::vector<std::string> answers;
    operation(
        [&](bool success, const std::string& sentence) { answers.push_back((success ? "yes: " : "no: ") + sentence); });
    Until([&] { return !answers.empty() && IsAtRest(); });
    EXPECT_EQ(answers.size(), 1u);
    return answers.empty() ? "" : answers.front();
}

std::string OnlineFixture::CreateAccount(const std::string& name)
{
    return Do([&](OnlineCompletion completed) {
        client->CreateAccount(name, Password, name + "@frontier.example", name, std::move(completed));
    });
}

std::string OnlineFixture::SignIn(const std::string& name, const std::string& password)
{
    return Do([&](OnlineCompletion completed) { client->SignIn(name, password, std::move(completed)); });
}

std::string OnlineFixture::SaveColony(int wood)
{
    VantrethSaveData colony;
    colony.Seed = 4711;
    if (const auto last = VantrethSaveService::Load()) colony = *last;
    colony.Wood = wood;
    EXPECT_TRUE(VantrethSaveService::Save(colony)) << VantrethSaveService::LastFailureReason();
    client->NotifyLocalSave(colony.SaveSequence);
    return Files::ReadText(VantrethSaveService::SavePath());
}

int OnlineFixture::WoodOfColony()
{
    const auto colony = VantrethSaveService::Load();
    return colony ? colony->Wood : -1;
}

std::vector<std::string> OnlineFixture::Requests()
{
    std::vector<std::string> lines;
    const Online::Reply seen = tester.Get("/test/requests");
    for (const auto& request : seen.Record["requests"])
        lines.push_back(request["method"].get<std::string>() + " " + request["path"].get<std::string>());
    tester.Delete("/test/requests");
    return lines;
}

void OnlineFixture::Answer(const std::string& method, const std::string& path, int status, const std::string& message,
                           int times)
{
    tester.Post("/test/answer",
                {{"method", method}, {"path", path}, {"status", status}, {"message", message}, {"times", times}});
}

void OnlineFixture::Drop(const std::string& method, const std::string& path)
{
    tester.Post("/test/answer", {{"method", method}, {"path", path}, {"times", 0}, {"drop", true}});
}
}
