#include "engine/text/TextLines.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Engine;

namespace
{
const FontFace& Face() { return Font::Default().Face(false); }

// The lines as they would be read, separated by bars.
std::string Broken(std::string_view text, float width)
{
    std::vector<TextLine> lines;
    BreakLines(text, Face(), 10, width, lines);
    std::string all;
    for (const TextLine& line : lines) all += std::string(text.substr(line.Begin, line.End - line.Begin)) + "|";
    return all;
}
}

TEST(TextLines, BreakAtFeedsThenAtBlanksThenInsideWords)
{
    const float five = WidthOf("nnnnn", Face(), 10);
    const std::pair<const char*, const char*> cases[] = {
        {"", "|"},
        {"nnnnn", "nnnnn|"},
        {"nn nn nn", "nn nn|nn|"},
        {"nn  nn nnn", "nn  nn|nnn|"},
        {"nnnnnnn", "nnnnn|nn|"},
        {"nn nnnnnnn", "nn|nnnnn|nn|"},
        {"nn\n\nnn\n", "nn||nn||"},
        {"nnnnn   nn", "nnnnn|nn|"},
        {"  nn", "  nn|"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Broken(text, five), expected) << text;
    EXPECT_EQ(Broken("nn nn nn\nnn", NoWrap), "nn nn nn|nn|");
}

TEST(TextLines, LettersJoinAndRunFromTheRightWhereTheirScriptDoes)
{
    // Shalom: its first letter stands at the right.
    const std::vector<float> hebrew = CaretPlaces("שלום", Face(), 10);
    ASSERT_EQ(hebrew.size(), 5u);
    EXPECT_NEAR(hebrew[0], WidthOf("שלום", Face(), 10), 0.01f);
    EXPECT_NEAR(hebrew[4], 0, 0.01f);

    // A letter before three that join it is shorter than alone.
    EXPECT_LT(WidthOf("محمد", Face(), 10), WidthOf("م", Face(), 10) + WidthOf("ح", Face(), 10) +
                                               WidthOf("م", Face(), 10) + WidthOf("د", Face(), 10));
    // An accent of its own stands above its letter.
    EXPECT_NEAR(WidthOf("e\u0301", Face(), 10), WidthOf("é", Face(), 10), 0.01f);

    const std::vector<float> latin = CaretPlaces("né", Face(), 10);
    EXPECT_EQ(latin, (std::vector<float>{0, WidthOf("n", Face(), 10), WidthOf("né", Face(), 10)}));
}

TEST(TextLines, ANumberStaysWithTheWordBehindIt)
{
    for (const std::string name : {"שלום", "مريم"})
    {
        const float width = WidthOf(name, Face(), 10);
        for (const std::string rest : {"  •  50 gold", "  •  1/50 members", " - 2m 10s", " 3 wood"})
        {
            const std::vector<float> places = CaretPlaces(name + rest, Face(), 10);
            EXPECT_NEAR(places[0], width, 0.01f) << name << rest;
            EXPECT_TRUE(std::is_sorted(places.begin() + 4 + 1, places.end())) << name << rest;
        }
        // With nothing else it reads as its own script does.
        EXPECT_NEAR(CaretPlaces(name + " 50", Face(), 10).front(), WidthOf(name + " 50", Face(), 10), 0.01f);
    }
}

TEST(TextLines, CharactersWithoutAnyFaceAreReported)
{
    const FontAsset asset{"Interface", &Font::Default()};
    EXPECT_EQ(asset.AddCharacters("AZaz09 .,•×–—…→’"), "");
    EXPECT_EQ(asset.AddCharacters("a\U000F1234b"), "\U000F1234");
    EXPECT_NE(Font::Find("Fonts/Inter-Regular"), nullptr);
    EXPECT_EQ(Font::Find("Fonts/VantrethInter"), nullptr);
}
