/*
 * Checks the file functions and the preferences built on them, with the stress on what survives a
 * failure. Each test has its own folder. Preferences live in memory and reach the file in Flush;
 * moving to another folder and back, with a reading in between, makes them load anew and so plays
 * a new start of the program. Watchers that throw stand in for a full disk or a device that
 * doesn't answer.
 */
#include "engine/core/Log.h"
#include "engine/data/Preferences.h"
#include "tests/engine/data/FolderFixture.h"

#include <fstream>

namespace Engine
{
namespace
{
// Returns the message of a FileError, or "none" if nothing was thrown. Another kind of exception
// passes through and fails the test.
std::string ErrorOf(const std::function<void()>& act)
{
    try
    {
        act();
    }
    catch (const FileError& error)
    {
        return error.what();
    }
    return "none";
}
}

using FilesTest = FolderFixture;
using PreferencesTest = FolderFixture;

TEST_F(FilesTest, WritesCopiesRenamesAndDeletes)
{
    const std::string first = Files::PathOf("first.txt");
    const std::string second = Files::PathOf("second.txt");
    EXPECT_FALSE(Files::Exists(first));

    Files::WriteText(first, "a longer text");
    // The second text is shorter, so a rest of the first one would show in the comparison.
    Files::WriteText(first, "new\n");
    EXPECT_EQ(Files::ReadText(first), "new\n");

    Files::WriteText(second, "something older and longer");
    Files::Copy(first, second);
    Files::Sync(second);
    EXPECT_EQ(Files::ReadText(second), "new\n");

    // The target exists already and is replaced.
    Files::Rename(second, first);
    Files::SyncFolder();
    EXPECT_FALSE(Files::Exists(second));
    Files::Delete(first);
    // Deleting a file that is gone is no error.
    Files::Delete(first);
    EXPECT_FALSE(Files::Exists(first));

    // The three bytes are the UTF-8 byte order mark, which ReadText leaves out. The unnamed stream
    // closes at the end of the statement, so the text is in the file before it is read.
    std::ofstream(first) << "\xEF\xBB\xBF{}";
    EXPECT_EQ(Files::ReadText(first), "{}");
}

TEST_F(FilesTest, RaisesErrorsThatNameTheFileAndTheReason)
{
    const std::string missing = Files::PathOf("missing.txt");
    EXPECT_EQ(ErrorOf([&] { Files::ReadText(missing); }), "Could not read missing.txt: No such file or directory.");
    EXPECT_EQ(ErrorOf([&] { Files::Copy(missing, missing); }),
              "Could not read missing.txt: No such file or directory.");
    // The message names the last part of the path and leaves the folder out.
    EXPECT_EQ(ErrorOf([&] { Files::WriteText(Files::PathOf("no/where.txt"), ""); }),
              "Could not write where.txt: No such file or directory.");
}

TEST_F(PreferencesTest, KeepValuesAcrossStarts)
{
    EXPECT_EQ(Preferences::GetInteger("sound.level", 3), 3);
    // A stored 0 has to differ from a missing value, for which the given 3 would come back.
    Preferences::SetInteger("sound.level", 0);
    Preferences::SetText("player.name", "Zoë");
    Preferences::SetText("gone", "x");
    Preferences::Delete("gone");
    EXPECT_TRUE(Preferences::Flush().TakeOutcome());
    Preferences::SetInteger("sound.level", 1);

    // Another folder has its own values; coming back reads the file anew, without what was never flushed.
    Files::SetFolder(folder + "/other");
    EXPECT_FALSE(Preferences::Has("sound.level"));
    Files::SetFolder(folder);
    EXPECT_EQ(Preferences::GetInteger("sound.level", 3), 0);
    EXPECT_EQ(Preferences::GetText("player.name"), "Zoë");
    EXPECT_FALSE(Preferences::Has("gone"));

    // A value of the other kind counts as missing and gives the default.
    EXPECT_EQ(Preferences::GetText("sound.level", "none"), "none");
    EXPECT_EQ(Preferences::GetInteger("player.name", 5), 5);
}

TEST_F(PreferencesTest, SurviveAFullDiskAndABrokenFile)
{
    Preferences::SetInteger("a", 1);
    EXPECT_TRUE(Preferences::Flush().TakeOutcome());
    Preferences::SetInteger("a", 2);

    LogCapture log;
    // Fails at the sync, so Flush reports false and logs the reason. The file must still hold the
    // 1 stored before.
    Files::SetWatcher([](Files::Change change, const std::string&, const std::string&) {
        if (change == Files::Change::Sync) throw FileError("The disk is full.");
    });
    EXPECT_FALSE(Preferences::Flush().TakeOutcome());
    EXPECT_TRUE(log.Contains("The disk is full."));
    Files::SetWatcher({});

    Files::SetFolder(folder + "/other");
    // This reading loads the other folder's values and so drops the unflushed 2 from memory;
    // without it the next check could be answered from there.
    Preferences::Has("a");
    Files::SetFolder(folder);
    EXPECT_EQ(Preferences::GetInteger("a"), 1);

    // The JSON breaks off in the middle. Reading it must end in the default and a log line, not in
    // an exception.
    Files::WriteText(folder + "/other/preferences.json", "{\"Preferences\":[{");
    Preferences::Has("a");
    Files::SetFolder(folder + "/other");
    EXPECT_EQ(Preferences::GetInteger("a", 7), 7);
    EXPECT_TRUE(log.Contains("could not be read"));
}

TEST_F(PreferencesTest, LoseNothingToADeviceThatGivesNoAnswer)
{
    const auto store = [](int tree) {
        Preferences::SetInteger("tree", tree);
        EXPECT_TRUE(Preferences::Flush().TakeOutcome());
    };
    const auto startAnew = [&](int failures) {
        const std::string path = Files::PathOf("preferences.json");
        Files::SetFolder(folder + "/elsewhere");
        Preferences::Has("tree");
        // Set after the other folder has been read, so the failures fall on this folder's file.
        // The lambda counts them down in its own copy: with 3, three readings throw and the fourth
        // succeeds.
        Files::SetReadWatcher([failures](const std::string&) mutable {
            if (failures-- > 0) throw FileError("Input/output error.");
        });
        Files::SetFolder(folder);
        const int tree = Preferences::GetInteger("tree", -1);
        Files::SetReadWatcher({});
        return tree;
    };
    LogCapture log;
    store(1);
    EXPECT_EQ(startAnew(3), 1);
    // More failures than the loading has patience for, so the default comes back although the file
    // is whole.
    EXPECT_EQ(startAnew(1 << 20), -1);
    store(2);
    EXPECT_EQ(startAnew(0), 2);
    // The file that couldn't be read was not simply overwritten by store(2): its content, with the
    // value 1, lies beside the new one.
    const std::string aside = Files::ReadText(Files::PathOf("preferences.json.aside1"));
    EXPECT_NE(aside.find("\"Value\":1"), std::string::npos) << aside;
}

TEST_F(FilesTest, KeepAFolderForOneProgram)
{
    EXPECT_TRUE(Files::LockFolder());
    // Another opening counts as another program, and a started one keeps nothing.
    EXPECT_FALSE(Files::LockFolder());
    // Holding the lock leaves no entry in the folder.
    EXPECT_TRUE(std::filesystem::is_empty(folder));
}
}
