#include "engine/text/ShapedLine.h"

#include "engine/text/FontFile.h"
#include "engine/text/Text.h"

#include <fribidi.h>
#include <hb.h>

#include <algorithm>

namespace Engine
{
namespace
{
// From the marks that stand above and below other letters up to the scripts of South-East Asia, and the old code places
// of Hebrew and Arabic letters.
bool Depends(char32_t character)
{
    return (character >= 0x300 && character < 0x370) || (character >= 0x590 && character < 0x10A0) ||
           (character >= 0x1780 && character < 0x1800) || (character >= 0x200C && character < 0x2010) ||
           (character >= 0xFB1D && character < 0xFE00) || (character >= 0xFE70 && character < 0xFF00);
}

// A number goes with the Latin word behind it, as in "50 gold". Else it would join a name before it that runs from
// right to left, and stand on that one's other side.
void JoinNumbersToWords(std::vector<FriBidiCharType>& types)
{
    FriBidiCharType next = FRIBIDI_TYPE_ON;
    for (std::size_t i = types.size(); i-- > 0;)
    {
        if (types[i] == FRIBIDI_TYPE_EN && next == FRIBIDI_TYPE_LTR) types[i] = FRIBIDI_TYPE_LTR;
        if (FRIBIDI_IS_STRONG(types[i])) next = types[i];
    }
}

struct Run
{
    std::size_t First;
    std::size_t End;
    FriBidiLevel Level;
    FontFile* File;
};
}

bool ShapedLine::IsNeeded(std::string_view text)
{
    for (std::size_t position = 0; position < text.size();)
    {
        // Everything before the first of those characters begins with a smaller byte.
        if (static_cast<unsigned char>(text[position]) < 0xCC) ++position;
        else if (Depends(ReadCharacter(text, position))) return true;
    }
    return false;
}

ShapedLine::ShapedLine(std::string_view text, const FontFace& face)
{
    std::u32string characters;
    std::vector<std::uint32_t> begins;
    for (std::size_t position = 0; position < text.size();)
    {
        begins.push_back(static_cast<std::uint32_t>(position));
        characters += ReadCharacter(text, position);
    }
    if (characters.empty()) return;

    const auto length = static_cast<FriBidiStrIndex>(characters.size());
    const std::vector<FriBidiChar> plain(characters.begin(), characters.end());
    std::vector<FriBidiCharType> types(characters.size());
    std::vector<FriBidiBracketType> brackets(characters.size());
    std::vector<FriBidiLevel> levels(characters.size());
    fribidi_get_bidi_types(plain.data(), length, types.data());
    fribidi_get_bracket_types(plain.data(), length, types.data(), brackets.data());
    JoinNumbersToWords(types);
    FriBidiParType direction = FRIBIDI_PAR_LTR;
    if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), length, &direction, levels.data()) == 0)
        std::fill(levels.begin(), levels.end(), FriBidiLevel(0));

    // Runs of one direction and one font. A blank or a mark stays with the letters before it.
    std::vector<Run> runs;
    for (std::size_t i = 0; i < characters.size(); ++i)
    {
        FontFile* file = face.Find(characters[i]).File;
        const bool follows = characters[i] == ' ' || (characters[i] >= 0x300 && characters[i] < 0x370);
        if (!runs.empty() && runs.back().Level == levels[i] &&
            (runs.back().File == file || (follows && runs.back().File->Index(characters[i]) != 0)))
            runs.back().End = i + 1;
        else runs.push_back({i, i + 1, levels[i], file});
    }

    // From the highest level down, every stretch of at least that level is turned round.
    const FriBidiLevel highest = *std::max_element(levels.begin(), levels.end());
    for (FriBidiLevel level = highest; level > 0; --level)
        for (auto first = runs.begin(); first != runs.end();)
        {
            first = std::find_if(first, runs.end(), [=](const Run& run) { return run.Level >= level; });
            const auto end = std::find_if(first, runs.end(), [=](const Run& run) { return run.Level < level; });
            std::reverse(first, end);
            first = end;
        }
    for (const Run& run : runs) AddRun(characters, begins, run.First, run.End, run.Level % 2 == 1, *run.File);
}

void ShapedLine::AddRun(const std::u32string& characters, const std::vector<std::uint32_t>& begins, std::size_t first,
                        std::size_t end, bool runsLeft, FontFile& file)
{
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    hb_buffer_add_codepoints(buffer, reinterpret_cast<const hb_codepoint_t*>(characters.data()),
                             static_cast<int>(characters.size()), static_cast<unsigned>(first),
                             static_cast<int>(end - first));
    hb_buffer_set_direction(buffer, runsLeft ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(file.Shaper(), buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* const infos = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* const places = hb_buffer_get_glyph_positions(buffer, &count);
    constexpr float Unit = 1.0f / FontFile::ShapingScale;
    for (unsigned i = 0; i < count; ++i)
        letters.push_back({&file, infos[i].codepoint, begins[infos[i].cluster], runsLeft,
                           static_cast<float>(places[i].x_advance) * Unit,
                           Vector2(places[i].x_offset, places[i].y_offset) * Unit});
}
}
