#include "engine/data/Hash.h"
#include "engine/data/Preferences.h"
#include "game/save/VantrethSaveService.h"
#include "tests/game/online/OnlineFixture.h"
#include "tests/support/SavedColonies.h"
#include "tests/support/ServiceDevice.h"

#include <algorithm>

namespace Vantreth
{
using CloudSaveTest = OnlineFixture;
using Lines = std::vector<std::string>;

// Every way in which the colony of this device and the service's copy can stand to each other at the start.
TEST_F(CloudSaveTest, TheColonyThatOpensIsTheOneThatTheRuleNames)
{
    struct Case
    {
        const char* What;
        // 0 for none.
        int LocalWood;
        int CloudWood;
        int LocalSequence;
        int CloudSequence;
        bool HasSeenRevision;
        int WoodThatOpens;
        const char* Sentence;
    };
    const char* const uploaded = "Your final mobile save was safely restored to the cloud.";
    const char* const downloaded = "Verified cloud colony ready.";
    const Case cases[] = {
        {"nothing anywhere", 0, 0, 0, 0, false, -1, "Account ready. A new colony will be created."},
        {"only on this device", 5, 0, 9, 0, false, 5, "Legacy colony ready for its one-time cloud initialization."},
        {"only on the service", 0, 7, 0, 3, false, 7, downloaded},
        {"newer here, on the revision seen", 5, 7, 4, 3, true, 5, uploaded},
        {"newer here, on a revision never seen", 5, 7, 4, 3, false, 7, downloaded},
        {"equally old", 5, 7, 3, 3, true, 7, downloaded},
        {"older here", 5, 7, 2, 3, true, 7, downloaded},
    };
    // Texts of colonies, made once on a device of their own.
    StartOn("forge");
    CreateAccount("smith");
    const auto textOf = [&](int wood, int sequence) {
        VantrethSaveService::SetAccountScope("forge " + std::to_string(wood) + " " + std::to_string(sequence));
        for (int i = 1; i < sequence; ++i) SaveColony(wood);
        return SaveColony(wood);
    };

    int number = 0;
    for (const Case& one : cases)
    {
        SCOPED_TRACE(one.What);
        const std::string name = "player" + std::to_string(++number);
        const std::string copy = one.CloudWood ? textOf(one.CloudWood, one.CloudSequence) : "";
        StartOn(name);
        CreateAccount(name);
        for (int i = 0; i < one.LocalSequence; ++i) SaveColony(one.LocalWood);
        if (one.CloudWood)
            tester.Post("/test/cloud", {{"account", name}, {"payload", copy}, {"sequence", one.CloudSequence}});
        if (one.HasSeenRevision) Preferences::SetInteger("Vantreth.Online.CloudRevision." + client->Account()->id, 1);

        StartOn(name);
        EXPECT_EQ(client->StatusMessage(), one.Sentence);
        EXPECT_TRUE(client->ColonyReady());
        EXPECT_EQ(WoodOfColony(), one.WoodThatOpens);
        EXPECT_FALSE(VantrethSaveService::WritesBlockedByPendingCloudRestore());
    }
}

TEST_F(CloudSaveTest, PlayGoesOnFromDeviceToDevice)
{
    StartOn("phone");
    CreateAccount("rowan");
    const std::string text = SaveColony(31);
    tester.Requests();
    // A save brings the check forward to eight seconds; the profile waits for a colony.
    Play(7.5);
    EXPECT_EQ(tester.Requests(), Lines());
    Play(1);
    EXPECT_EQ(tester.Requests(), Lines({"GET /v1/cloud-save/metadata", "PUT /v1/cloud-save"}));
    EXPECT_EQ(client->StatusMessage(), "Colony backed up to the cloud.");
    EXPECT_EQ(client->Cloud()->checksum, Sha256::HexOf(text));

    // The other device is refused while this one plays.
    StartOn("tablet");
    EXPECT_EQ(SignIn("rowan"),
              "no: Your colony is open on another device. Sign out there or try again in two minutes.");
    EXPECT_FALSE(client->ColonyReady());
    tester.Post("/test/lease", {{"account", "rowan"}});
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(WoodOfColony(), 31);
    SaveColony(32);
    Play(9);

    // Back on the phone, whose own colony is now the older one.
    tester.Post("/test/lease", {{"account", "rowan"}});
    StartOn("phone");
    EXPECT_EQ(WoodOfColony(), 32);
}

TEST_F(CloudSaveTest, TheSameColonyUnderAnotherRevisionIsNoConflict)
{
    StartOn("phone");
    CreateAccount("rowan");
    const std::string text = SaveColony(5);
    Play(9);
    tester.Post("/test/cloud", {{"account", "rowan"}, {"payload", text}, {"sequence", 1}});
    StartOn("phone");
    SaveColony(6);
    Play(9);
    EXPECT_EQ(client->StatusMessage(), "Colony backed up to the cloud.");
}

TEST_F(CloudSaveTest, AFullDiskKeepsNobodyOut)
{
    StartOn("phone");
    CreateAccount("rowan");
    SaveColony(5);
    Play(9);
    // What an end in the middle of a save leaves behind.
    const std::string interrupted = VantrethSaveService::TemporaryPath();
    Files::WriteText(interrupted, "{");
    tester.Requests();

    Files::SetWatcher([](Files::Change change, const std::string&, const std::string&) {
        if (change == Files::Change::Write) throw FileError("No space left on device.");
    });
    StartOn("phone");
    Files::SetWatcher({});
    EXPECT_TRUE(client->ColonyReady()) << client->StatusMessage();
    EXPECT_EQ(WoodOfColony(), 5);
    const Lines requests = tester.Requests();
    EXPECT_EQ(std::ranges::count(requests, "GET /v1/cloud-save"), 0) << "it is the same colony";
    SaveColony(6);
    EXPECT_FALSE(Files::Exists(interrupted) || Files::Exists(interrupted + ".aside1"));
}

TEST_F(CloudSaveTest, ACopyThatArrivesDamagedIsNeverOpened)
{
    StartOn("phone");
    CreateAccount("rowan");
    const std::string text = SaveColony(5);
    const std::string wrong(64, 'a');
    tester.Post("/test/cloud", {{"account", "rowan"}, {"payload", text}, {"sequence", 9}, {"checksum", wrong}});
    StartOn("phone");
    EXPECT_FALSE(client->ColonyReady());
    EXPECT_EQ(client->StatusMessage(), "The downloaded cloud transport checksum did not match.");
    EXPECT_EQ(WoodOfColony(), 5);
}

TEST_F(CloudSaveTest, TheColonyOfANewerBuildWaitsForIt)
{
    StartOn("phone");
    CreateAccount("rowan");
    SaveColony(5);
    Play(9);
    SaveColony(6);
    const std::string text = SaveColony(7), path = VantrethSaveService::SavePath();
    const std::string newer = SavedColonies::TextOfVersion(SavedColonies::Colony(8), SaveVersion + 1);
    const std::string sentence = "A newer Vantreth has saved your colony. Update the game to open it.";
    Files::WriteText(path, newer);
    tester.Requests();
    StartOn("phone");
    Play(60);
    EXPECT_FALSE(client->ColonyReady());
    EXPECT_EQ(client->StatusMessage(), sentence);
    EXPECT_EQ(tester.Requests(), Lines({"GET /v1/client-config", "GET /v1/auth/providers", "GET /v1/me"}));
    EXPECT_EQ(Files::ReadText(path), newer);
    EXPECT_EQ(SavedColonies::WoodIn(VantrethSaveService::BackupPath()), 6);

    // What is damaged only looks newer.
    Files::WriteText(path, text);
    Files::WriteText(VantrethSaveService::SecondaryBackupPath(),
                     "{\"Version\":" + std::to_string(SaveVersion + 1) + "}");
    StartOn("phone");
    EXPECT_TRUE(client->ColonyReady()) << client->StatusMessage();
    EXPECT_EQ(WoodOfColony(), 7);

    // The same colony, when it waits on the service.
    tester.Post("/test/cloud", {{"account", "rowan"}, {"payload", newer}, {"sequence", 1}});
    for (int i = 0; i < 3; ++i) SaveColony(9);
    Play(100);
    StartOn("phone");
    EXPECT_FALSE(client->ColonyReady());
    EXPECT_EQ(client->StatusMessage(), sentence);
    Online::Device eye(service, "eye");
    eye.SignIn("rowan");
    EXPECT_EQ(eye.Get("/v1/cloud-save").Record["payload"], newer);
    EXPECT_EQ(WoodOfColony(), 9);
}

TEST_F(CloudSaveTest, AFlushOnlyFailsWhenAnotherDeviceWasFaster)
{
    StartOn("phone");
    CreateAccount("rowan");
    const std::string text = SaveColony(5);
    tester.Post("/test/cloud", {{"account", "rowan"}, {"payload", text + " "}, {"sequence", 1}});
    client->SignOut();
    Until([this] { return IsAtRest(); });
    EXPECT_EQ(client->StatusMessage(),
              "The cloud colony changed on another session. Reconnect before signing out so no "
              "progress is overwritten.");
    EXPECT_TRUE(client->HasAccount());
    EXPECT_FALSE(VantrethSaveService::WritesBlockedByPendingCloudRestore());
}

TEST_F(CloudSaveTest, ALostConnectionClosesTheGateAndARefreshOpensIt)
{
    StartOn("phone");
    CreateAccount("rowan");
    tester.Drop("POST", "/v1/presence/heartbeat");
    Play(31);
    EXPECT_EQ(client->State(), OnlineConnectionState::Offline);
    EXPECT_TRUE(client->RequiresAccountGate());
    EXPECT_FALSE(client->PlaySessionActive());
    tester.Requests();
    Play(200);
    EXPECT_EQ(tester.Requests(), Lines());

    tester.AnswerAgain();
    client->RefreshOnlineData();
    Until([this] { return IsAtRest(); });
    EXPECT_FALSE(client->RequiresAccountGate());

    // A single 500 pauses the colony as well; 401 asks for a new sign-in.
    tester.Answer("POST", "/v1/presence/heartbeat", 401);
    Play(31);
    EXPECT_TRUE(client->HasAccount() && client->RequiresAccountGate());
}
}
