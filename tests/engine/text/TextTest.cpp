#include "engine/text/Text.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Text, LengthsAndCutsCountUnitsAndNeverSplitACharacter)
{
    EXPECT_EQ(LengthOf("Zoë"), 3);
    EXPECT_EQ(LengthOf("a\U0001F33Eb"), 4);
    EXPECT_EQ(CutToLength("a\U0001F33Eb", 2), "a");
    EXPECT_EQ(CutToLength("a\U0001F33Eb", 3), "a\U0001F33E");
    EXPECT_EQ(CutToLength("Zoë", 9), "Zoë");
    EXPECT_EQ(LengthOf("\xC3"), 1);
}

TEST(Text, CaseAndLettersKnowEveryScript)
{
    EXPECT_EQ(ToUpper("Zoë Иван straße"), "ZOË ИВАН STRAßE");
    EXPECT_EQ(ToLower("ÀÉÎ ΣΑΣ Ж"), "àéî σασ ж");
    EXPECT_TRUE(EqualIgnoringCase("Łucja", "łUCJA"));
    EXPECT_FALSE(EqualIgnoringCase("Ada", "Adam"));
    EXPECT_TRUE(IsLetter(U'ж') && IsLetter(U'中') && IsDigit(U'٣') && IsUpper(U'Ł') && IsLower(U'ł'));
    EXPECT_FALSE(IsLetter(U'_') || IsLetter(U'·') || IsLetter(0x1D400) || IsLetterOrDigit(0x1F33E));
}

TEST(Text, BlankAndTrimmedTexts)
{
    EXPECT_TRUE(IsBlank("") && IsBlank(" \t\n\u00A0\u2003"));
    EXPECT_FALSE(IsBlank(" . "));
    EXPECT_EQ(Trim("  \u00A0two words\r\n"), "two words");
    EXPECT_EQ(Replace("a b c", " ", "__"), "a__b__c");
}

TEST(Text, WholeNumbersAreReadOrRefused)
{
    const std::pair<const char*, std::optional<int>> cases[] = {
        {" 42 ", 42}, {"-2147483648", INT32_MIN},
        {"+7", 7},    {"2147483648", {}},
        {"", {}},     {"4 2", {}},
        {"1.0", {}},  {"+-3", {}},
        {"x", {}},    {"- 3", {}},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(ParseInt(text), expected) << text;
}

TEST(Text, PatternsTakeValuesAsTheyAre)
{
    EXPECT_EQ(Fill("{1} and {0}, {1}", "{0}", std::string("{x}")), "{x} and {0}, {x}");
    EXPECT_EQ(Fill("{0:00}:{1:00}", 7, 123), "07:123");
    EXPECT_EQ(Fill("{0:00}", -7), "-07");
    EXPECT_EQ(Fill("{0:N0} {1:N0} {2:N0}", 1234567, -1000, 999), "1,234,567 -1,000 999");
    EXPECT_EQ(Fill("{0:x8}", -2), "fffffffe");
    EXPECT_EQ(Fill("{0} stor{0:y|ies} remain{0:s|}, {1} stor{1:y|ies} remain{1:s|}", 1, 0),
              "1 story remains, 0 stories remain");
    EXPECT_EQ(Fill("{0:0.0}K {1:0}K", 1.234f, 12.345f), "1.2K 12K");
    EXPECT_EQ(Fill("{0} {1}", 0.24f, INT64_MIN), "0.24 -9223372036854775808");
    EXPECT_EQ(Fill("{0}", Color(0.604f, 0.42f, 0.278f)), "RGBA(0.604, 0.420, 0.278, 1.000)");

    std::string message;
    EXPECT_FALSE(Refuse(message, "No {0} left.", "wood"));
    EXPECT_EQ(message, "No wood left.");
}

TEST(Text, DecimalsRoundExactHalvesAwayFromZero)
{
    EXPECT_EQ(Decimals(0.25, 1), "0.3");
    EXPECT_EQ(Decimals(-0.25, 1), "-0.3");
    EXPECT_EQ(Decimals(2.5, 0), "3");
    // A little below the half that it looks like.
    EXPECT_EQ(Decimals(1.15f, 1), "1.1");
    EXPECT_EQ(Decimals(-0.01, 1), "0.0");
    EXPECT_EQ(Decimals(1e20, 1), "100000000000000000000.0");
}

TEST(Text, ColoursComeFromSixHexDigitsOnly)
{
    EXPECT_EQ(ColorFromHex("FF0033"), Color(1, 0, 0.2f, 1));
    for (const char* text : {"", "#FF0033", "FF003", "FF00331", "GG0033", "-F0033"})
        EXPECT_EQ(ColorFromHex(text), Color(0, 0, 0, 0)) << text;
}

namespace
{
enum class Crop
{
    Wheat = 1,
    Barley
};
constexpr auto CropNames = NamesOf<Crop>({"Wheat", "Barley"}, Crop::Wheat);
}

TEST(Text, EnumerationsKnowTheirNamesBothWays)
{
    EXPECT_EQ(CropNames.Name(Crop::Barley), "Barley");
    EXPECT_EQ(CropNames.Name(static_cast<Crop>(9)), "9");
    EXPECT_EQ(CropNames.Find("bARLEY"), Crop::Barley);
    EXPECT_EQ(CropNames.Find("2"), std::nullopt);
}

TEST(Text, AnUnknownValueOfAFileReadsAsTheRowOfAKnownOne)
{
    enum class Wind
    {
        Calm,
        Storm
    };
    constexpr int speeds[] = {3, 25};
    EXPECT_EQ(RowOf(speeds, Wind::Storm), 25);
    EXPECT_EQ(RowOf(speeds, static_cast<Wind>(2)), 3);
    EXPECT_EQ(RowOf(speeds, static_cast<Wind>(-1), Wind::Storm), 25);
}

TEST(Text, DatesAreShortAndEnglish)
{
    setenv("TZ", "UTC", 1);
    tzset();
    EXPECT_EQ(DateText(1'700'000'000), "Nov 14  22:13");
}
