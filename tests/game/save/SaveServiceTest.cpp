#include "tests/game/save/SaveFixture.h"

#include <stdexcept>

namespace Vantreth
{
namespace
{
// Every rename fails until it is taken away, as on a device that is full or read-only.
void BreakRenames()
{
    Files::SetWatcher([](Files::Change change, const std::string&, const std::string&) {
        if (change == Files::Change::Rename) throw FileError("The disk is broken.");
    });
}
}

// The device gives none of the files whose path ends so, for this many tries.
void BreakReading(const std::string& end, int tries = 1 << 20)
{
    Files::SetReadWatcher([end, tries](const std::string& path) mutable {
        if (path.ends_with(end) && tries-- > 0)
            throw FileError("Could not read it: Input/output error.", "Input/output error.");
    });
}

using SaveServiceTest = SaveFixture;

TEST_F(SaveServiceTest, KeepsTheNewestAndTwoBackups)
{
    EXPECT_EQ(LoadWood(), -1);
    for (const int wood : {1, 2, 3, 4}) EXPECT_TRUE(Save(wood));
    EXPECT_EQ(WoodIn(Service::SavePath()), 4);
    EXPECT_EQ(WoodIn(Service::BackupPath()), 3);
    EXPECT_EQ(WoodIn(Service::SecondaryBackupPath()), 2);
    EXPECT_FALSE(Files::Exists(Service::TemporaryPath()));

    Enter("ada");
    const auto loaded = Service::Load();
    ASSERT_TRUE(loaded);
    EXPECT_EQ(loaded->Wood, 4);
    EXPECT_EQ(loaded->SaveSequence, 4);
    EXPECT_GT(loaded->LastSaveUnix, 0);
    EXPECT_EQ(Service::LastLoadSource(), "primary");
    EXPECT_FALSE(Service::LastLoadUsedRecovery());

    // A record that comes from nowhere still follows the last one.
    EXPECT_TRUE(Save(5));
    EXPECT_EQ(Service::Load()->SaveSequence, 5);
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(SaveServiceTest, GivesNoTwoStatesTheSameSequence)
{
    EXPECT_TRUE(Save(1));
    BreakRenames();
    EXPECT_FALSE(Save(2));
    Files::SetWatcher({});

    // The interrupted state is whole, so it can have been backed up to the server by now.
    std::string json, failure;
    std::int64_t uploaded = 0, next = 0;
    EXPECT_TRUE(Service::TryReadLatestAccountSnapshot(json, uploaded, failure));
    EXPECT_TRUE(Save(3));
    EXPECT_TRUE(Service::TryReadLatestAccountSnapshot(json, next, failure));
    EXPECT_GT(next, uploaded);
}

TEST_F(SaveServiceTest, GivesEachAccountItsOwnFiles)
{
    EXPECT_THROW(Service::SetAccountScope("  "), std::invalid_argument);
    EXPECT_TRUE(Save(1));
    const std::string path = Service::SavePath();
    EXPECT_EQ(path, folder + "/vantreth-colony-" + Sha256::HexOf("ada").substr(0, 20) + ".json");
    Service::SetAccountScope(" ada\n");
    EXPECT_EQ(Service::SavePath(), path);
    Service::SetAccountScope("Ada");
    EXPECT_NE(Service::SavePath(), path);
    EXPECT_EQ(LoadWood(), -1);
}

TEST_F(SaveServiceTest, RecoversFromDamagedAndInterruptedFiles)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    Files::WriteText(Service::SavePath(), "{\"Version\":185,");
    EXPECT_EQ(LoadWood(), 2);
    EXPECT_EQ(Service::LastLoadSource(), "backup");
    EXPECT_TRUE(Service::LastLoadUsedRecovery());
    EXPECT_TRUE(Service::LastLoadFoundCorruption());
    EXPECT_TRUE(log.Contains("Vantreth recovered the colony from backup."));
    EXPECT_EQ(WoodIn(Service::SavePath()), 2);

    // The damaged primary has not pushed out a good backup, and the next save does not either.
    EXPECT_TRUE(Save(4));
    EXPECT_EQ(WoodIn(Service::BackupPath()), 2);

    VantrethSaveData next = Colony(5);
    next.SaveSequence = 90;
    Files::WriteText(Service::TemporaryPath(), WriteSaveText(next));
    EXPECT_EQ(LoadWood(), 5);
    EXPECT_EQ(Service::LastLoadSource(), "interrupted snapshot");
    EXPECT_EQ(WoodIn(Service::SavePath()), 5);
    EXPECT_EQ(WoodIn(Service::BackupPath()), 4);

    // On a full tie the more trusted file wins; else the later time does.
    next.Wood = 6;
    Files::WriteText(Service::TemporaryPath(), WriteSaveText(next));
    EXPECT_EQ(LoadWood(), 5);
    next.LastSaveUnix = 1;
    Files::WriteText(Service::TemporaryPath(), WriteSaveText(next));
    EXPECT_EQ(LoadWood(), 6);
}

TEST_F(SaveServiceTest, LosesNothingToADeviceThatGivesNoAnswer)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    Enter("ada");
    BreakReading(".json", 3);
    EXPECT_EQ(LoadWood(), 3) << "it only took a moment";
    EXPECT_FALSE(Service::LastLoadUsedRecovery());

    // The newest save stays away for longer, and is well again right afterwards.
    Enter("ada");
    const std::string primary = Service::SavePath();
    BreakReading(".json");
    EXPECT_EQ(LoadWood(), 2);
    Files::SetReadWatcher({});
    EXPECT_TRUE(Save(4));
    EXPECT_EQ(WoodIn(primary + ".aside1"), 3);

    // All of them: the colony that opens is a new one, and the first save takes no second look.
    Enter("ada");
    BreakReading("");
    EXPECT_EQ(LoadWood(), -1);
    Files::SetReadWatcher({});
    for (const int wood : {50, 51, 52, 53}) EXPECT_TRUE(Save(wood));
    EXPECT_EQ(WoodIn(primary + ".aside2"), 4);
    EXPECT_EQ(WoodIn(Service::BackupPath() + ".aside1"), 2);
    EXPECT_EQ(LoadWood(), 53);
}

TEST_F(SaveServiceTest, NeverLoadsAServersCopyThatItOncePassedBy)
{
    EXPECT_TRUE(Save(1));
    std::string failure;
    EXPECT_TRUE(Service::StageCloudSnapshot(TextOfVersion(Colony(77), 185), "", failure));
    Enter("ada");
    BreakReading(".cloud");
    EXPECT_EQ(LoadWood(), 1);
    Files::SetReadWatcher({});
    EXPECT_TRUE(Save(2));
    Enter("ada");
    EXPECT_EQ(LoadWood(), 2);
    EXPECT_EQ(WoodIn(Service::PendingCloudPath() + ".aside1"), 77);
}

TEST_F(SaveServiceTest, NeverTouchesTheColonyOfANewerBuild)
{
    EXPECT_TRUE(Save(1));
    EXPECT_TRUE(Save(2));
    const std::string newer = TextOfVersion(Colony(50), SaveVersion + 1);
    for (const std::string& path : {Service::SavePath(), Service::TemporaryPath(), Service::SecondaryBackupPath()})
    {
        const std::string before = Files::Exists(path) ? Files::ReadText(path) : "";
        Files::WriteText(path, newer);
        Enter("ada");
        EXPECT_EQ(LoadWood(), -1);
        EXPECT_TRUE(Service::WritesBlockedByNewerSave());
        EXPECT_FALSE(Save(3));
        EXPECT_EQ(Service::LastFailureReason(), "A newer save exists; this build will not overwrite it.");
        EXPECT_EQ(Files::ReadText(path), newer);
        if (before.empty()) Files::Delete(path);
        else Files::WriteText(path, before);
    }
    EXPECT_EQ(LoadWood(), 2);
    EXPECT_TRUE(Save(3));

    // Nor does an earlier colony take its place.
    Enter("rowan");
    Files::WriteText(Service::SavePath(), newer);
    Files::WriteText(folder + "/vantreth-colony.json", TextOfVersion(Colony(7), 185));
    std::string failure;
    EXPECT_FALSE(Service::TryClaimLegacyColony("rowan", failure));
    EXPECT_EQ(failure, "A newer save exists; this build will not overwrite it.");
    EXPECT_EQ(Files::ReadText(Service::SavePath()), newer);
    EXPECT_FALSE(Preferences::Has("Vantreth.Save.LegacyClaimedAccount"));
}

TEST_F(SaveServiceTest, SetsDamagedFilesAsideBeforeItWritesOverThem)
{
    Files::WriteText(Service::SavePath(), "damaged");
    Files::WriteText(Service::SavePath() + ".aside1", "from before");
    Files::WriteText(Service::BackupPath(), "damaged too");
    EXPECT_EQ(LoadWood(), -1);
    EXPECT_TRUE(log.Contains("No valid Vantreth save snapshot could be recovered."));

    BreakRenames();
    EXPECT_FALSE(Save(1));
    EXPECT_EQ(Service::LastFailureReason(), "The disk is broken.");
    Files::SetWatcher({});
    EXPECT_EQ(Files::ReadText(Service::SavePath()), "damaged");

    EXPECT_TRUE(Save(1));
    EXPECT_EQ(Files::ReadText(Service::SavePath() + ".aside1"), "from before");
    EXPECT_EQ(Files::ReadText(Service::SavePath() + ".aside2"), "damaged");
    EXPECT_EQ(Files::ReadText(Service::BackupPath() + ".aside1"), "damaged too");
}

TEST_F(SaveServiceTest, RefusesAFaultyColonyAndLeavesNoTrail)
{
    EXPECT_TRUE(Save(1));
    for (int attempt = 0; attempt < 3; ++attempt)
    {
        EXPECT_FALSE(Save(-5));
        EXPECT_EQ(Service::LastFailureReason(),
                  "The pending save failed verification: The save contained a negative resource total.");
    }
    EXPECT_EQ(WoodIn(Service::SavePath()), 1);
    std::filesystem::remove(Service::TemporaryPath());
    std::filesystem::create_directory(Service::TemporaryPath());
    EXPECT_FALSE(Save(2));
    EXPECT_EQ(Service::LastFailureReason(), "Is a directory.") << "a player knows nothing of the files";
    std::filesystem::remove(Service::TemporaryPath());
    EXPECT_TRUE(Save(2));
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 2);
}

TEST_F(SaveServiceTest, PutsTheServersCopyBeforeEveryLocalOne)
{
    for (const int wood : {1, 2, 3, 4, 5}) EXPECT_TRUE(Save(wood));
    VantrethSaveData server = Colony(77);
    server.SaveSequence = 3;
    const std::string copy = WriteSaveText(server);
    std::string failure;
    EXPECT_FALSE(Service::StageCloudSnapshot(copy, "abc", failure));
    EXPECT_EQ(failure, "The downloaded cloud transport checksum did not match.");
    EXPECT_FALSE(Service::StageCloudSnapshot("{}", "", failure));
    EXPECT_FALSE(Files::Exists(Service::PendingCloudPath()));
    EXPECT_TRUE(Save(6));

    EXPECT_TRUE(Service::StageCloudSnapshot(copy, Sha256::HexOf(copy), failure)) << failure;
    EXPECT_FALSE(Save(7));
    EXPECT_EQ(Service::LastFailureReason(), "A verified cloud restore is waiting for the next launch.");
    std::string json;
    std::int64_t sequence = 0;
    EXPECT_TRUE(Service::TryReadLatestAccountSnapshot(json, sequence, failure));
    EXPECT_EQ(json, copy);
    EXPECT_EQ(sequence, 3);

    Enter("ada");
    EXPECT_EQ(LoadWood(), 77);
    EXPECT_EQ(Service::LastLoadSource(), "downloaded cloud save");
    EXPECT_FALSE(Service::LastLoadUsedRecovery());
    EXPECT_EQ(Files::ReadText(Service::SavePath()), copy);
    EXPECT_FALSE(Files::Exists(Service::PendingCloudPath()));
    EXPECT_EQ(WoodIn(Service::BackupPath() + ".aside1"), 6);

    // It stays the colony, and what is saved next follows all that ever lay here.
    Enter("ada");
    EXPECT_EQ(LoadWood(), 77);
    Enter("ada");
    EXPECT_TRUE(Service::StageCloudSnapshot(copy, "", failure));
    EXPECT_EQ(LoadWood(), 77);
    EXPECT_TRUE(Save(78));
    EXPECT_EQ(LoadWood(), 78);
}

TEST_F(SaveServiceTest, FinishesAnInstallationBeforeItSavesAgain)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    std::string failure;
    EXPECT_TRUE(Service::StageCloudSnapshot(TextOfVersion(Colony(77), 185), "", failure));
    Enter("ada");
    BreakRenames();
    EXPECT_EQ(LoadWood(), 77);
    EXPECT_FALSE(Save(78));
    EXPECT_EQ(Service::LastFailureReason(), "The downloaded cloud save could not be installed: The disk is broken.");
    Files::SetWatcher({});
    EXPECT_TRUE(Save(78));
    Enter("ada");
    const auto loaded = Service::Load();
    EXPECT_EQ(loaded->Wood, 78);
    EXPECT_EQ(loaded->SaveSequence, 4);
}

TEST_F(SaveServiceTest, KeepsTheServersCopyWaitingWhileANewerBuildsColonyIsHere)
{
    std::string failure;
    EXPECT_TRUE(Service::StageCloudSnapshot(TextOfVersion(Colony(77), 185), "", failure));
    const std::string newer = TextOfVersion(Colony(50), SaveVersion + 1);
    Files::WriteText(Service::BackupPath(), newer);
    Enter("ada");
    EXPECT_EQ(LoadWood(), -1);
    EXPECT_TRUE(Service::WritesBlockedByNewerSave());
    EXPECT_EQ(WoodIn(Service::PendingCloudPath()), 77);
    EXPECT_EQ(Files::ReadText(Service::BackupPath()), newer);
}

TEST_F(SaveServiceTest, GivesTheDevicesEarlierColonyToOneAccount)
{
    std::string failure;
    EXPECT_FALSE(Service::TryClaimLegacyColony("rowan", failure));
    EXPECT_EQ(failure, "The signed-in account save scope was not selected.");
    EXPECT_FALSE(Service::TryClaimLegacyColony("ada", failure));
    EXPECT_EQ(failure, "No verified earlier colony was found on this device.");

    // Word for word, since what an old version lacks is migrated by its number.
    const std::string earlier = "{\"Version\":25, \"Seed\":5,\"Wood\":12,\"Water\":40}";
    Files::WriteText(folder + "/vantreth-colony.json", "damaged");
    Files::WriteText(folder + "/vantreth-colony.json.bak", earlier);
    EXPECT_TRUE(Service::TryClaimLegacyColony("ada", failure)) << failure;
    EXPECT_EQ(Files::ReadText(Service::SavePath()), earlier);
    EXPECT_EQ(Service::Load()->Version, 25);
    EXPECT_TRUE(Save(13));
    EXPECT_TRUE(Service::TryClaimLegacyColony("ada", failure));
    EXPECT_EQ(LoadWood(), 13);

    Enter("rowan");
    EXPECT_FALSE(Service::TryClaimLegacyColony("rowan", failure));
    EXPECT_EQ(failure, "This device's earlier colony already belongs to another account.");
    EXPECT_EQ(Files::ReadText(folder + "/vantreth-colony.json.bak"), earlier);
}

// As after the loss of the service's files, when every account is a new one.
TEST_F(SaveServiceTest, GivesEachColonyThatIsPutThereToOneAccount)
{
    const std::string place = folder + "/vantreth-colony.json";
    Files::WriteText(place + ".bak", TextOfVersion(Colony(7), 181));
    std::string failure;
    EXPECT_TRUE(Service::TryClaimLegacyColony("ada", failure));
    // An earlier build noted no more than who it was.
    Preferences::Delete("Vantreth.Save.LegacyClaimedTexts");
    Service::CompleteEarlierClaim();

    for (const std::string name : {"rowan", "mira"})
    {
        Enter(name);
        EXPECT_FALSE(Service::TryClaimLegacyColony(name, failure));
        EXPECT_EQ(failure, "This device's earlier colony already belongs to another account.");
        const int wood = name == "rowan" ? 20 : 30;
        // It counts less than what lies beside it.
        VantrethSaveData colony = Colony(wood);
        colony.SaveSequence = -1;
        Files::WriteText(place, TextOfVersion(colony, 185));
        EXPECT_TRUE(Service::TryClaimLegacyColony(name, failure)) << failure;
        EXPECT_EQ(LoadWood(), wood);
    }
    Enter("ada");
    EXPECT_EQ(LoadWood(), 7);
}
}
