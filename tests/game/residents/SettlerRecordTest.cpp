/*
 * Checks what becomes of a resident's saved record on its way into the game and back. The first
 * test settles residents from spoiled records and reads what loading made of each. The others
 * write a whole colony with Service::Save, open it as a game and look at the residents there.
 * Between them they fix which values are repaired, which come back untouched, and that the two
 * founders stand at the front of the list whatever was saved.
 */
#include "tests/game/residents/ResidentFixture.h"
#include "tests/support/BootedColony.h"
#include "tests/support/OtherValues.h"

namespace Vantreth
{
namespace
{
using Record = SettlerSaveData;

TEST_F(ResidentTest, WhateverAFileHoldsBecomesSomebodyWhoCanLiveOn)
{
    // Each row spoils a fresh record, lets a resident be settled from it and reads one number
    // back. Zero health counts as lost and becomes 100, while 0.4 is a real value and is only
    // lifted to 1; zero comfort is left alone.
    const struct
    {
        const char* What;
        void (*Write)(Record&);
        // Boils the outcome down to one number, with conditions giving 1 or 0. Level and
        // experience share one as well: level 25 with 9 experience comes back as level 20 with
        // none, which reads as 20000.
        double (*Read)(const Record&);
        double Expected;
    } cases[] = {
        {"lost health", [](Record& r) { r.Health = 0; }, [](const Record& r) -> double { return r.Health; }, 100},
        {"hardly alive", [](Record& r) { r.Health = 0.4f; }, [](const Record& r) -> double { return r.Health; }, 1},
        {"too healthy", [](Record& r) { r.Health = 150; }, [](const Record& r) -> double { return r.Health; }, 100},
        {"lost mood", [](Record& r) { r.Happiness = 0; }, [](const Record& r) -> double { return r.Happiness; }, 78},
        {"no comfort", [](Record& r) { r.Comfort = 0; }, [](const Record& r) -> double { return r.Comfort; }, 0},
        {"highest level", [](Record& r) { r.Level = 25, r.Experience = 9; },
         [](const Record& r) -> double { return r.Level * 1000 + r.Experience; }, 20000},
        {"too experienced", [](Record& r) { r.Level = 3, r.Experience = 500; },
         [](const Record& r) -> double { return r.Experience; }, 64},
        {"two weapons", [](Record& r) { r.HasHuntingBow = r.HasIronSword = true; },
         [](const Record& r) -> double { return r.HasHuntingBow && !r.HasIronSword; }, 1},
        {"too much in hand",
         [](Record& r) {
             // At industry rank 2 the hands hold at most 6, so 3 of the 9 are dropped.
             r.IndustryRank = 2, r.CarriedResourceAmount = 9, r.CarriedResourceKind = ResourceKind::Stone;
         },
         [](const Record& r) -> double { return r.CarriedResourceAmount; }, 6},
        {"water in hand", [](Record& r) { r.CarriedResourceKind = ResourceKind::Water; },
         [](const Record& r) -> double { return r.CarriedResourceKind == ResourceKind::Water; }, 1},
        {"food as goods", [](Record& r) { r.CarriedResourceKind = ResourceKind::Food; },
         [](const Record& r) -> double { return r.CarriedResourceKind == ResourceKind::Wood; }, 1},
        {"home without a bed", [](Record& r) { r.HomeBuildingId = "hut", r.HomeSlotIndex = -3; },
         [](const Record& r) -> double { return r.HomeSlotIndex; }, 0},
        {"bed without a home", [](Record& r) { r.HomeSlotIndex = 1; },
         [](const Record& r) -> double { return r.HomeSlotIndex; }, -1},
        {"unknown illness", [](Record& r) { r.Illness = IllnessKind(7), r.IllnessSeverity = 50; },
         [](const Record& r) -> double { return static_cast<int>(r.Illness) + r.IllnessSeverity; }, 0},
        {"ill since when", [](Record& r) { r.Illness = IllnessKind::Fever; },
         [](const Record& r) -> double { return r.IllnessStartedUnix > 1'600'000'000; }, 1},
        {"unknown duty", [](Record& r) { r.WorkFocus = SettlerWorkFocus(40); },
         [](const Record& r) -> double { return static_cast<int>(r.WorkFocus); }, 40},
        {"half a day",
         [](Record& r) {
             // Two blocks instead of eight, and the second holds 9, which is no known mode.
             r.ScheduleBlocks = {2, 9};
         },
         [](const Record& r) -> double {
             // The 2 stays, the 9 becomes 3, and the six missing blocks are filled with 1, 1, 1,
             // 1, 2, 3. The job priorities are brought to nine entries too.
             return r.ScheduleBlocks == std::vector<int>{2, 3, 1, 1, 1, 1, 2, 3} && r.JobPriorities.size() == 9;
         },
         1},
        {"ten memories, one without a title",
         [](Record& r) {
             // Times run from 0 to 9. The one with the blank title, 7, is dropped, and of the rest
             // the last five stay: 4, 5, 6, 8 and 9. Five entries and a first time of 4 read as
             // 54.
             for (int i = 0; i < 10; ++i) r.Memories.push_back({i, i == 7 ? " " : "Day", "", 1});
         },
         [](const Record& r) -> double { return static_cast<double>(r.Memories.size()) * 10 + r.Memories[0].Unix; },
         54},
    };
    // The row's name is also the resident's name, and each row settles somebody new.
    for (const auto& [what, write, read, expected] : cases)
        EXPECT_EQ(read(Settle(what, write).Record), expected) << what;
    // The unknown duty stays in the record as 40, as the row above shows, but whoever asks the
    // resident for it hears None.
    EXPECT_EQ(Settle("dutiful", [](Record& r) { r.WorkFocus = SettlerWorkFocus(40); }).WorkFocus(),
              SettlerWorkFocus::None);
}

// Joins the test framework with a colony that can be saved and opened as a complete game.
struct SavedResidents : testing::Test, BootedColony
{};

TEST_F(SavedResidents, ACapturedOneComesBackExactlyAsItWas)
{
    VantrethSaveData colony;
    colony.Seed = 12345;
    auto mira = std::make_shared<Record>();
    // Writes an untouched record as text, changes the values there and reads it back. A field that
    // saving or loading forgets would then return with its default and show up in the comparison
    // below.
    ReadJson(WithOtherValues(WriteJson(*mira)), *mira);
    // From here on, values that loading would repair are replaced by ones it accepts; otherwise a
    // repair would look like a loss.
    mira->X = mira->Z = 1.5f;
    // None of these is 0, since zero health or happiness would count as lost and be filled up.
    mira->Health = 51, mira->Trust = 1, mira->Happiness = 2, mira->Hunger = 3, mira->Energy = 4, mira->Thirst = 5;
    mira->Warmth = 6, mira->Comfort = 7, mira->SocialNeed = 8, mira->Safety = 9;
    mira->LastMealQuality = MealQualityKind::Feast;
    mira->Illness = IllnessKind::Fever, mira->IllnessSeverity = 30, mira->IllnessProtectionEndsUnix = 0;
    mira->Level = 7, mira->Experience = 8, mira->IndustryRank = 1, mira->GuardianRank = 2, mira->CommunityRank = 3;
    // Bow and sword together are not kept, so one of them has to go.
    mira->HasHuntingBow = false;
    mira->FavoriteMealsServed = mira->PoorMealsEaten = 4;
    mira->CarriedResourceKind = ResourceKind::Water, mira->CarriedResourceAmount = 3;
    mira->ScheduleBlocks = {0, 1, 2, 3, 0, 1, 2, 3};
    mira->JobPriorities = {0, 1, 2, 3, 0, 1, 2, 3, 0};
    mira->Memories = {{.Unix = 5, .Title = "A Day", .Detail = "It rained.", .MoodImpact = -3}};
    mira->CapturedByFactionId = "AshVeil";
    // This colony has no beds.
    mira->HomeBuildingId.clear(), mira->HomeSlotIndex = -1;
    // Nothing above sets this by name; it comes from the changed values, and the expectations on
    // captivity below depend on it.
    ASSERT_TRUE(mira->IsCaptured);
    colony.Settlers = {mira};
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();

    // The second round shows that a resident who has been loaded and has lived for a second in the
    // game still comes back the same.
    for (int opened = 0; opened < 2; ++opened)
    {
        VantrethGame& game = Reopen();
        // Only one was saved, but the two founders are added in front, which puts the captive at
        // index 2.
        ASSERT_EQ(game.Settlers().size(), 3u);
        const SettlerAgent& back = *game.Settlers()[2];
        // Comparing the written text covers every field that is saved, without naming them one by
        // one.
        EXPECT_EQ(WriteJson(back.Capture()), WriteJson(*mira));
        EXPECT_EQ(back.CurrentActivity(), "Captured by Ash Veil");
        EXPECT_FALSE(back.Object().IsActive());
        Play(1);
    }
}

TEST_F(SavedResidents, TheFoundersAreAlwaysThereAndNobodyStandsOutsideTheWorld)
{
    VantrethSaveData colony;
    colony.Seed = 12345;
    // Adds a record with just the fields this test is about. The reference stays good while the
    // list grows, because the list holds pointers and the record itself does not move.
    const auto add = [&](const char* id, const char* name, float x, int seed) {
        Record& record = *colony.Settlers.emplace_back(std::make_shared<Record>());
        record.Id = id, record.DisplayName = name, record.X = x, record.AppearanceSeed = seed;
    };
    // A visitor with a blank name, far outside the world, saved ahead of the founder.
    add("visitor_1_mira", " ", 5000, 8);
    // The founder is recognised by the id, so the changed name has to survive. Ada is left out on
    // purpose.
    add("rowan", "Rowena", -1.5f, 7);
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();

    const VantrethGame& game = Open();
    ASSERT_EQ(game.Settlers().size(), 3u);
    // The order is Ada, Rowan, then the visitor, although the visitor came first in the save.
    const SettlerAgent &ada = *game.Settlers()[0], &rowan = *game.Settlers()[1], &mira = *game.Settlers()[2];
    EXPECT_EQ(ada.DisplayName(), "Ada");
    // Ada is made anew with a seed from the colony: 12345 + 101 is 12446, and setting the lowest
    // bit gives 12447.
    EXPECT_EQ(ada.AppearanceSeed(), (12345 + 101) | 1);
    EXPECT_EQ(rowan.DisplayName(), "Rowena");
    // The saved 7 comes back as the even number 6, while Ada's seed is odd.
    EXPECT_EQ(rowan.AppearanceSeed(), 6);
    EXPECT_EQ(mira.DisplayName(), "Settler");
    // From x = 5000 the visitor is brought to within one unit of Ada.
    EXPECT_LT(glm::distance(mira.Object().Position(), ada.Object().Position()), 1);
}
}
}
