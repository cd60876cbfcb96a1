#include "engine/text/NeatLines.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace
{
// The lines as they would be read, separated by bars, in a box as wide as the sample.
std::string Neat(std::string_view text, std::string_view sample, bool isCentred = false)
{
    const FontFace& face = Font::Default().Face(false);
    const float width = WidthOf(sample, face, 10);
    std::vector<TextLine> lines;
    BreakLines(text, face, 10, width, lines);
    MakeNeat(lines, text, face, 10, width, isCentred);
    std::string all;
    for (const TextLine& line : lines)
    {
        const std::string_view shown = text.substr(line.Begin, line.End - line.Begin);
        EXPECT_NEAR(line.Width, WidthOf(shown, face, 10), 0.01f) << shown;
        all += std::string(shown) + "|";
    }
    return all;
}
}

TEST(NeatLines, EndWhereAReaderPauses)
{
    // No word alone on the last line; centred lines alike.
    EXPECT_EQ(Neat("Secured land widens regrowth and draws predators.", "Secured land widens regrowth and draws"),
              "Secured land widens regrowth and|draws predators.|");
    EXPECT_EQ(Neat("Two protected beds for residents at night.", "Two protected beds for residents at ", true),
              "Two protected beds|for residents at night.|");
    // Between the items of a list, whose mark is then left out, and never between number and goods.
    EXPECT_EQ(
        Neat("19 meals  -  11 comfort  -  9 play  -  14 lessons", "19 meals  -  11 comfort  -  9 play  -  14 les"),
        "19 meals  -  11 comfort  -  9 play|14 lessons|");
    EXPECT_EQ(Neat("+25% workshop speed • 2 hours", "+25% workshop speed • 2 ho"), "+25% workshop speed|2 hours|");
    EXPECT_EQ(Neat("roasted rabbit 3  •  berry porridge 8  •  broth 1", "roasted rabbit 3  •  berry porridge"),
              "roasted rabbit 3|berry porridge 8  •  broth 1|");
    // A dash between single blanks belongs to a name.
    EXPECT_EQ(Neat("Shelter 15 - Bed B", "Shelter 15 - "), "Shelter 15 -|Bed B|");
}

TEST(NeatLines, KeepFeedsAndWordsThatAreTooLong)
{
    EXPECT_EQ(Neat("one two\n\nthree four five six", "three four fi"), "one two||three four|five six|");
    EXPECT_EQ(Neat("one two three", "one two three"), "one two three|");
    EXPECT_EQ(Neat("a nnnnnnnnnn", "nnnnnn"), "a|nnnnnn|nnnn|");
    EXPECT_EQ(Neat("", "nn"), "|");
}
