#pragma once

#include "engine/core/Time.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/support/PrivateFolder.h"
#include "tests/support/RunningService.h"

#include <functional>
#include <gtest/gtest.h>
#include <string>

// The real client, played against the real service on the same machine. A device is a private data folder; the test may
// change from one to another as if the player took another phone.
namespace Vantreth
{
class OnlineFixture : public testing::Test
{
protected:
    static constexpr const char* Password = Online::Device::Password;

    OnlineFixture();
    ~OnlineFixture() override;

    // Another device of this name, with nothing running.
    void TakeUp(const std::string& device);
    // Starts the client alone on it.
    void StartOn(const std::string& device);
    // The whole game, up to the gateway or, with a remembered login, to the open colony.
    void PlayOn(const std::string& device);
    // To the end of the full refresh that follows the boot.
    void EnterColony();
    void CloseProgram();

    // Runs frames until it holds; a test that waits for more than ten seconds fails.
    void Until(const std::function<bool()>& condition);
    void Run(double seconds);
    bool IsAtRest() const { return !client->IsBusy() && client->State() != OnlineConnectionState::Connecting; }

    // Each waits for its one answer and returns it as "yes: SENTENCE" or "no: SENTENCE".
    using Operation = std::function<void(OnlineCompletion completed)>;
    std::string Do(const Operation& operation);
    std::string CreateAccount(const std::string& name);
    std::string SignIn(const std::string& name, const std::string& password = Password);

    // Saves a colony in the account's file, as the root does, and returns its exact text.
    std::string SaveColony(int wood);
    // The wood of the colony that would open now.
    int WoodOfColony();

    // ---- What the service saw and does
    // Lines like "GET /v1/me", one after the other, since the last call.
    std::vector<std::string> Requests();
    // The next request of this kind ends so.
    void Answer(const std::string& method, const std::string& path, int status, const std::string& message = "",
                int times = 1);
    // From now on it finds no answer, until all is well again.
    void Drop(const std::string& method, const std::string& path);
    void AnswerAgain() { tester.Delete("/test/answer"); }

    Online::RunningService service;
    Online::Device tester;
    ManualClock clock;
    Handle<VantrethOnlineSystem> client;
    Handle<VantrethGame> game;

private:
    PrivateFolder folder;
};
}
