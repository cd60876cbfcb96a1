/*
 * Checks how a resident grows and what it remembers: levels and perk points, traits, names,
 * memories and meals. The fixture tests settle a resident, some with saved values changed through
 * a callback, then call it directly and compare its state and the message it hands back. Time is
 * played on only where notices or memories depend on it. Traits and name rules are static
 * functions, so those tests need no colony.
 */
#include "game/economy/MealExperience.h"
#include "tests/game/residents/ResidentFixture.h"

namespace Vantreth
{
namespace
{
TEST_F(ResidentTest, ExperienceBecomesLevelsAndPoints)
{
    // A gain can cross several levels: from level 1, 100 pays 35 and then 50, which leaves 15 at
    // level 3 with two points. Reaching level 20 discards the rest, and a negative gain changes
    // nothing.
    const struct
    {
        int Level, Experience, Gain;
        int NewLevel, Left, Points;
    } cases[] = {{1, 0, 34, 1, 34, 0},     {1, 0, 35, 2, 0, 1},    {1, 0, 100, 3, 15, 2},
                 {19, 300, 500, 20, 0, 1}, {20, 0, 500, 20, 0, 0}, {2, 5, -7, 2, 5, 0}};
    for (const auto& [level, experience, gain, newLevel, left, points] : cases)
    {
        SettlerAgent& ada = Settle("Ada", [&](SettlerSaveData& r) { r.Level = level, r.Experience = experience; });
        ada.AddExperience(gain);
        EXPECT_EQ(ada.Level(), newLevel) << level << " + " << gain;
        EXPECT_EQ(ada.Experience(), left) << level << " + " << gain;
        EXPECT_EQ(ada.SkillPoints(), points) << level << " + " << gain;
        // One call leaves one memory even when it brings two levels.
        EXPECT_EQ(ada.Memories().size(), points > 0 ? 1u : 0u);
        // Until this has been read.
        Play(4);
    }
    // The last two rows bring no level, so the notice from the row before them is still the
    // latest.
    EXPECT_EQ(Toast(), "Ada reached level 20 and earned a permanent skill point.");
}

TEST_F(ResidentTest, PointsBuyPerksUpToTheFifthRank)
{
    SettlerAgent& ada = Settle("Ada", [](SettlerSaveData& r) {
        r.SkillPoints = 2, r.IndustryRank = 5, r.CommunityRank = 2, r.AppearanceSeed = 3;
    });
    EXPECT_EQ(ada.TraitName(), "Kindhearted");
    // A refusal at the top rank costs no point, so both remain for Community and Guardian, and the
    // next attempt finds none.
    EXPECT_FALSE(ada.TryUpgradePerk(SettlerPerkKind::Industry, message));
    EXPECT_EQ(message, "Industry is already at rank 5.");
    EXPECT_TRUE(ada.TryUpgradePerk(SettlerPerkKind::Community, message));
    EXPECT_EQ(message, "Ada upgraded Community to rank 3. The bonus is permanent.");
    EXPECT_FLOAT_EQ(ada.SocialBondMultiplier(), 1.56f);
    EXPECT_TRUE(ada.TryUpgradePerk(SettlerPerkKind::Guardian, message));
    EXPECT_FALSE(ada.TryUpgradePerk(SettlerPerkKind::Guardian, message));
    EXPECT_EQ(message, "Ada needs a skill point from gaining a level.");
}

TEST(SettlerTraits, ComeFromTheSeed)
{
    // This value has no positive counterpart in int, so simply negating it would overflow. It
    // stands beside 6 and -6, which share a trait whatever their sign.
    constexpr int Smallest = std::numeric_limits<int>::min();
    for (const auto& [seed, trait] : std::initializer_list<std::pair<int, const char*>>{
             {6, "Forester"}, {-6, "Forester"}, {11, "Survivor"}, {-8, "Trail Runner"}, {Smallest, "Survivor"}})
        EXPECT_EQ(SettlerAgent::TraitNameFor(SettlerAgent::SpecialtyFromSeed(seed)), trait) << seed;
}

TEST(SettlerNames, AreLettersWithinMeasure)
{
    // Runs of whitespace become one space, the ends are trimmed and a curly apostrophe turns
    // straight, but a no-break space is kept and refused. The order of the checks shows in the
    // answers: an empty name fails on length, and two apostrophes fail for lack of a letter before
    // their position matters. "Maximiliana Augusta" has 19 characters, one too many.
    const struct
    {
        const char* Asked;
        const char* Normalized;
        const char* Answer;
    } cases[] = {
        {" Mary \t and\r\n  Ann ", "Mary and Ann", "Name ready."},
        {"Łucja-Maé O'Hara", "Łucja-Maé O'Hara", "Name ready."},
        {"Niamh O’Neil", "Niamh O'Neil", "Name ready."},
        {"A", "A", "Use a name between 2 and 18 characters."},
        {"Maximiliana Augusta", "Maximiliana Augusta", "Use a name between 2 and 18 characters."},
        {"R2", "R2", "Names may use letters, spaces, hyphens, and apostrophes."},
        {"Ann\u00A0Lee", "Ann\u00A0Lee", "Names may use letters, spaces, hyphens, and apostrophes."},
        {"'  '", "' '", "A resident's name needs at least one letter."},
        {"-Ann", "-Ann", "A name cannot begin or end with punctuation."},
        {"", "", "Use a name between 2 and 18 characters."},
    };
    for (const auto& [asked, normalized, answer] : cases)
    {
        std::string name, message;
        const bool isReady = SettlerAgent::TryNormalizeResidentName(asked, name, message);
        EXPECT_EQ(isReady, message == "Name ready.");
        // The normalized name is handed back for refused names too.
        EXPECT_EQ(name, normalized);
        EXPECT_EQ(message, answer) << asked;
    }
}

TEST_F(ResidentTest, ANameIsChangedOnceAndBelongsToOneAlone)
{
    SettlerAgent& ada = Settle("Ada");
    Settle("Rowan");
    // Case is ignored both against the resident's own name and against the others. Neither refusal
    // uses up the single change.
    EXPECT_FALSE(ada.TryRename("ada", message));
    EXPECT_EQ(message, "Choose a different name before confirming.");
    EXPECT_FALSE(ada.TryRename("ROWAN", message));
    EXPECT_EQ(message, "Another resident is already named ROWAN.");
    EXPECT_TRUE(ada.TryRename(" Zoë ", message));
    EXPECT_EQ(message, "Zoë is now this resident's permanent name.");
    EXPECT_EQ(ada.Object().Name(), "Settler_Zoë");
    // The id keeps the first name, so whatever refers to the resident by id still finds it.
    EXPECT_EQ(ada.SettlerId(), "Ada");
    EXPECT_FALSE(ada.TryRename("Ada", message));
    EXPECT_EQ(message, "Zoë's one permanent name change has already been used.");
}

TEST_F(ResidentTest, OnlyTheSixNewestMemoriesStay)
{
    SettlerAgent& ada = Settle("Ada");
    // Of these three only the first is kept: the second repeats it at the same moment and the
    // third has a blank title. Its impact of -35 is limited to -20.
    ada.RecordMemory("A Day", "It rained.", -35);
    ada.RecordMemory("A Day", "It rained.", -35);
    ada.RecordMemory(" ", "Nothing.", 5);
    ASSERT_EQ(ada.Memories().size(), 1u);
    EXPECT_EQ(ada.Memories()[0].MoodImpact, -20);
    // Once some time has passed, the same memory counts as a new one.
    Play(5);
    ada.RecordMemory("A Day", "It rained.", -35);
    EXPECT_EQ(ada.Memories().size(), 2u);
    // Two impacts of -20 add up to -40, yet the modifier stands at -15.
    EXPECT_EQ(ada.MemoryMoodModifier(), -15);
    EXPECT_EQ(ada.RecentMemoryMoodReason(), "dwelling on \"A Day\"");
    for (int i = 0; i < 6; ++i) ada.RecordMemory("Day " + std::to_string(i), "", 2);
    EXPECT_EQ(ada.Memories().size(), 6u);
    // The list runs from oldest to newest, so six more entries have pushed out both rainy days.
    EXPECT_EQ(ada.Memories()[0].Title, "Day 0");
    Play(1200);
    EXPECT_EQ(ada.MemoryMoodModifier(), 0);
}

TEST_F(ResidentTest, TheFirstAndEachFifthSpecialMealIsRemembered)
{
    SettlerAgent& ada = Settle("Ada");
    const MealExperience favorite{.Name = "root stew", .Quality = 3, .IsFavorite = true, .HappinessChange = 4};
    const MealExperience ration{.Name = "rations", .Quality = 0};
    std::string remembered;
    for (const MealExperience& meal : {favorite, ration})
        for (int i = 1; i <= 10; ++i)
        {
            // Emptied before each meal, so anything found afterwards comes from this one.
            ada.Record.Memories.clear();
            ada.RecordMealExperience(meal);
            if (!ada.Memories().empty()) remembered += std::to_string(i) + " " + ada.LatestMemoryTitle() + ", ";
        }
    // Each meal has its own count: the first ration is remembered although ten favorites came
    // before it. The total of 20 covers both.
    EXPECT_EQ(remembered, "1 A Taste of Home, 5 A Taste of Home, 10 A Taste of Home, "
                          "1 Another Thin Meal, 5 Another Thin Meal, 10 Another Thin Meal, ");
    EXPECT_EQ(ada.Record.MealsEnjoyed, 20);
    EXPECT_EQ(ada.LastMealSummary(), "rations  -  Plain");
}
}
}
