#include "tests/game/save/DiskRecorder.h"
#include "tests/game/save/SaveFixture.h"

#include <functional>

namespace Vantreth
{
class SaveCrashTest : public SaveFixture
{
protected:
    // Ends program or power at every moment of the work, starts again each time, and looks which colony opens. The last
    // one expected is the only one that may open once the work is done.
    void EndAtEveryMoment(const std::function<void()>& work, const std::set<int>& expected,
                          const std::string& unsynced = {})
    {
        DiskRecorder recorder(unsynced);
        work();
        std::set<DiskRecorder::State> atEnd;
        const std::set<DiskRecorder::State> states = recorder.TakeStates(&atEnd);
        EXPECT_GT(states.size(), 3u);

        std::set<int> seen;
        for (const DiskRecorder::State& state : states)
        {
            const std::string place = folder + "/again";
            Files::SetFolder(folder);
            DiskRecorder::Restore(state, place);
            Files::SetFolder(place);

            Enter("ada");
            const int wood = LoadWood();
            seen.insert(wood);
            EXPECT_TRUE(expected.contains(wood)) << wood << Describe(state);
            if (atEnd.contains(state))
            {
                EXPECT_EQ(wood, *expected.rbegin()) << Describe(state);
            }

            // What was opened goes on as ever.
            Enter("ada");
            EXPECT_EQ(LoadWood(), wood) << Describe(state);
            EXPECT_TRUE(Save(1000)) << Service::LastFailureReason() << Describe(state);
            Enter("ada");
            EXPECT_EQ(LoadWood(), 1000) << Describe(state);
        }
        EXPECT_EQ(seen, expected);
        Files::SetFolder(folder);
        std::filesystem::remove_all(folder + "/again");
        Enter("ada");
    }

    static std::string Describe(const DiskRecorder::State& state)
    {
        std::string text;
        for (const auto& [name, content] : state)
            text += "\n  " + name + ": " + std::to_string(content.size()) + " bytes";
        return text;
    }
};

TEST_F(SaveCrashTest, ASaveLeavesTheNewOrThePreviousColony)
{
    EndAtEveryMoment([] { EXPECT_TRUE(Save(1)); }, {-1, 1});
    EndAtEveryMoment([] { EXPECT_TRUE(Save(2)); }, {1, 2});
    for (const int wood : {3, 4, 5}) EXPECT_TRUE(Save(wood));
    EndAtEveryMoment([] { EXPECT_TRUE(Save(6)); }, {5, 6});
}

TEST_F(SaveCrashTest, ARecoveryLosesNothingEither)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    VantrethSaveData next = Colony(4);
    next.SaveSequence = 9;
    Files::WriteText(Service::TemporaryPath(), WriteSaveText(next));
    EndAtEveryMoment([] { EXPECT_EQ(LoadWood(), 4); }, {4});

    Files::WriteText(Service::SavePath(), "damaged");
    EndAtEveryMoment([] { EXPECT_EQ(LoadWood(), 3); }, {3});
}

TEST_F(SaveCrashTest, WhatAKilledProgramLeftIsSyncedBeforeItIsReliedOn)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    VantrethSaveData next = Colony(4);
    next.SaveSequence = 9;
    Files::WriteText(Service::TemporaryPath(), WriteSaveText(next));
    EndAtEveryMoment([] { EXPECT_EQ(LoadWood(), 4); }, {3, 4}, Service::TemporaryPath());

    // It ended while it installed the server's copy.
    const std::string copy = TextOfVersion(Colony(77), 185);
    std::string failure;
    EXPECT_TRUE(Service::StageCloudSnapshot(copy, "", failure));
    Files::WriteText(Service::SavePath(), copy);
    Enter("ada");
    EndAtEveryMoment([] { EXPECT_EQ(LoadWood(), 77); }, {77}, Service::SavePath());
}

TEST_F(SaveCrashTest, TheServersCopyArrivesWholeOrNotAtAll)
{
    for (const int wood : {1, 2, 3}) EXPECT_TRUE(Save(wood));
    std::string failure;
    const std::string copy = TextOfVersion(Colony(77), 185);
    EndAtEveryMoment([&] { EXPECT_TRUE(Service::StageCloudSnapshot(copy, "", failure)); }, {3, 77});
    EndAtEveryMoment([] { EXPECT_EQ(LoadWood(), 77); }, {77});
}

TEST_F(SaveCrashTest, AClaimCanBeMadeAgain)
{
    Files::WriteText(folder + "/vantreth-colony.json", TextOfVersion(Colony(7), 181));
    std::string failure;
    const auto claim = [&] { EXPECT_TRUE(Service::TryClaimLegacyColony("ada", failure)) << failure; };

    DiskRecorder recorder;
    claim();
    for (const DiskRecorder::State& state : recorder.TakeStates())
    {
        DiskRecorder::Restore(state, folder + "/again");
        Files::SetFolder(folder + "/again");
        Enter("ada");
        claim();
        EXPECT_EQ(LoadWood(), 7);
        Enter("rowan");
        EXPECT_FALSE(Service::TryClaimLegacyColony("rowan", failure));
        Files::SetFolder(folder);
    }
}

TEST_F(SaveCrashTest, AClaimThatFailsAtAnyStepGivesTheColonyToNobodyElse)
{
    const std::string place = folder + "/vantreth-colony.json";
    std::string failure;
    for (const bool isFirst : {true, false})
    {
        Files::WriteText(place, TextOfVersion(Colony(5), 181));
        Enter("mira");
        EXPECT_TRUE(isFirst || Service::TryClaimLegacyColony("mira", failure));
        const std::string claimant = Preferences::GetText("Vantreth.Save.LegacyClaimedAccount"),
                          claimed = Preferences::GetText("Vantreth.Save.LegacyClaimedTexts");
        Files::WriteText(place, TextOfVersion(Colony(7), 181));
        Enter("ada");
        bool isClaimed = false;
        for (int step = 0; !isClaimed; ++step)
        {
            int left = step;
            Files::SetWatcher([&](Files::Change, const std::string&, const std::string&) {
                if (left-- == 0) throw FileError("The disk is full.");
            });
            isClaimed = Service::TryClaimLegacyColony("ada", failure);
            Files::SetWatcher({});

            Enter("ada");
            const bool hasArrived = LoadWood() == 7;
            EXPECT_EQ(Preferences::GetText("Vantreth.Save.LegacyClaimedAccount"), hasArrived ? "ada" : claimant);
            Enter("rowan");
            EXPECT_NE(Service::TryClaimLegacyColony("rowan", failure), hasArrived) << isFirst << " at step " << step;

            // The same device before anybody claimed.
            Files::Delete(Service::SavePath());
            Enter("ada");
            Files::Delete(Service::SavePath());
            Preferences::SetText("Vantreth.Save.LegacyClaimedAccount", claimant);
            Preferences::SetText("Vantreth.Save.LegacyClaimedTexts", claimed);
        }
    }
}

TEST_F(SaveCrashTest, ADeviceThatFailsAtAnyStepCostsNothing)
{
    int wood = 1;
    EXPECT_TRUE(Save(wood));
    bool isOver = false;
    for (int step = 0; !isOver; ++step)
    {
        int left = step;
        Files::SetWatcher([&](Files::Change, const std::string&, const std::string&) {
            if (left-- == 0) throw FileError("The disk is full.");
        });
        const bool isSaved = Save(wood + 1);
        Files::SetWatcher({});
        isOver = left >= 0;
        EXPECT_EQ(isSaved, isOver);
        EXPECT_EQ(Service::LastFailureReason(), isSaved ? "" : "The disk is full.");

        Enter("ada");
        const int loaded = LoadWood();
        EXPECT_TRUE(loaded == wood || loaded == wood + 1) << loaded << " at step " << step;
        wood += 2;
        EXPECT_TRUE(Save(wood)) << Service::LastFailureReason();
    }
}

TEST_F(SaveCrashTest, AServersCopyThatCouldNotBeStagedReplacesNothing)
{
    const std::string copy = TextOfVersion(Colony(77), 185);
    int wood = 1;
    for (int step = 0; true; ++step)
    {
        int left = step;
        Files::SetWatcher([&](Files::Change, const std::string&, const std::string&) {
            if (left-- == 0) throw FileError("The disk is full.");
        });
        std::string failure;
        const bool isStaged = Service::StageCloudSnapshot(copy, "", failure);
        Files::SetWatcher({});
        if (isStaged) break;

        EXPECT_EQ(failure, "The disk is full.");
        EXPECT_TRUE(Save(++wood)) << Service::LastFailureReason() << " at step " << step;
        Enter("ada");
        EXPECT_EQ(LoadWood(), wood) << "at step " << step;
    }
    EXPECT_GT(wood, 3);
    EXPECT_EQ(LoadWood(), 77);
}

TEST_F(SaveCrashTest, ACopyThatWaitsStaysWhenTheNextOneCannotBeStaged)
{
    EXPECT_TRUE(Save(1));
    std::string failure;
    EXPECT_TRUE(Service::StageCloudSnapshot(TextOfVersion(Colony(77), 185), "", failure));
    // Each step fails, and nothing else does: also the one that comes after the new copy is in place.
    bool isStaged = false;
    for (int step = 0; !isStaged; ++step)
    {
        int left = step;
        Files::SetWatcher([&](Files::Change, const std::string&, const std::string&) {
            if (left-- == 0) throw FileError("The disk is full.");
        });
        isStaged = Service::StageCloudSnapshot(TextOfVersion(Colony(88), 185), "", failure);
        Files::SetWatcher({});
        EXPECT_EQ(WoodIn(Service::PendingCloudPath()), isStaged ? 88 : 77) << "at step " << step;
    }
}
}
