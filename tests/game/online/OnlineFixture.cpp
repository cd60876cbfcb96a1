#include "tests/game/online/OnlineFixture.h"

#include "engine/core/Scene.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"

#include <ctime>

namespace Vantreth
{
OnlineFixture::OnlineFixture() : PlayedGame(std::time(nullptr)) { VantrethOnlineSystem::UseService(service.Address()); }

OnlineFixture::~OnlineFixture()
{
    CloseProgram();
    VantrethOnlineSystem::UseService("");
}

void OnlineFixture::TakeUp(const std::string& device)
{
    CloseProgram();
    Files::SetFolder(Folder.Path + "/" + device);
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
    End();
    // Another process would know nothing of the last account.
    VantrethSaveService::SetAccountScope("nobody");
}

void OnlineFixture::Until(const std::function<bool()>& condition)
{
    ASSERT_TRUE(Until(condition, 1000)) << "The client rests with: " << (client ? client->StatusMessage() : "");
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
}
