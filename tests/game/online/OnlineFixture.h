#pragma once

#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/support/PlayedGame.h"
#include "tests/support/RunningService.h"
#include "tests/support/ServiceTester.h"

#include <gtest/gtest.h>

// The real client, played against the real service on the same machine. A device is a private data folder; the test may
// change from one to another as if the player took another phone.
namespace Vantreth
{
class OnlineFixture : public testing::Test, public PlayedGame
{
protected:
    static constexpr const char* Password = Online::TestPassword;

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

    using PlayedGame::Until;
    // The test fails if it never comes to hold.
    void Until(const std::function<bool()>& condition);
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

    Online::RunningService service;
    Online::ServiceTester tester{service.Address()};
    Handle<VantrethOnlineSystem> client;
    Handle<VantrethGame> game;
};
}
