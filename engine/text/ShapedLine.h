#pragma once

#include "engine/text/Font.h"

#include <string_view>
#include <vector>

// A line in which letters join, stack or run from right to left. Most texts need none of this and are set letter by
// letter, which is much quicker.
//
// For the folder engine/text only.
namespace Engine
{
class ShapedLine
{
public:
    static bool IsNeeded(std::string_view text);

    // Reads from the left as a whole, since that is how the sentences around a name are written.
    ShapedLine(std::string_view text, const FontFace& face);

    struct Letter
    {
        FontFile* File;
        std::uint32_t Index;
        // Where its character begins in the text, in bytes. Several letters may belong to one character, and several
        // characters to one letter.
        std::uint32_t Begin;
        bool RunsLeft;
        // All for an em of 1. The offset is from the pen, y up.
        float Advance;
        Vector2 Offset;
    };
    // From left to right.
    const std::vector<Letter>& Letters() const { return letters; }

private:
    void AddRun(const std::u32string& characters, const std::vector<std::uint32_t>& begins, std::size_t first,
                std::size_t end, bool runsLeft, FontFile& file);

    std::vector<Letter> letters;
};
}
