/*
 * Breaks text into lines, measures it and turns it into glyph quads. Text for which
 * ShapedLine::IsNeeded holds takes its advances from shaped letters, other text from the font,
 * character by character; both ways count in ems until the size is multiplied in. BreakLines and
 * the width functions get their advances from one helper class, so they agree with each other. For
 * drawing, DrawLine has PlaceGlyphs set the letters along the pen and hands each to DrawClipped,
 * which cuts it to the clip.
 */
#include "engine/text/TextLines.h"

#include "engine/text/FontFile.h"
#include "engine/text/ShapedLine.h"
#include "engine/text/Text.h"

#include <cmath>

namespace Engine
{
namespace
{
// U+200B is the zero width space, which shows nothing but allows a break. Other blanks, such as
// the no-break space U+00A0, hold words together.
bool IsBreak(char32_t character) { return character == ' ' || character == '\t' || character == 0x200B; }

// How far each character moves the pen, for an em of 1.
class Advances
{
public:
    Advances(std::string_view text, const FontFace& face) : face(face)
    {
        if (!ShapedLine::IsNeeded(text)) return;
        // One entry for each byte; a character's advance stands at its first. Several letters of
        // one character add up there, and a character without a letter of its own keeps 0. Each
        // line is shaped by itself, without its line feed.
        shaped.resize(text.size());
        for (std::size_t first = 0; first < text.size();)
        {
            const std::size_t end = std::min(text.find('\n', first), text.size());
            const ShapedLine line(text.substr(first, end - first), face);
            for (const ShapedLine::Letter& letter : line.Letters()) shaped[first + letter.Begin] += letter.Advance;
            first = end + 1;
        }
    }

    float Of(char32_t character, std::size_t position) const
    {
        return shaped.empty() ? face.Advance(character) : shaped[position];
    }

private:
    const FontFace& face;
    std::vector<float> shaped;
};
}

void BreakLines(std::string_view text, const FontFace& face, float size, float width, std::vector<TextLine>& lines)
{
    lines.clear();
    const Advances advances(text, face);
    // What fits exactly must not break because of the last bit.
    const float room = width / size + 1e-4f;
    TextLine line;
    float pen = 0;
    // The last place at which the line may end, the place where the next one would begin, and the pen there.
    struct
    {
        std::size_t End = 0, Next = 0;
        float Width = 0, Pen = 0;
    } blank;
    const auto finish = [&](std::size_t end, float lineWidth, std::size_t next) {
        line.End = static_cast<std::uint32_t>(end);
        line.Width = lineWidth * size;
        lines.push_back(line);
        line.Begin = static_cast<std::uint32_t>(next);
        // Next falls back to 0, which tells the test below that the new line has no blank yet.
        blank = {};
    };

    bool afterBlank = false;
    for (std::size_t position = 0; position < text.size();)
    {
        const std::size_t start = position;
        const char32_t character = ReadCharacter(text, position);
        if (character == '\n')
        {
            finish(start, pen, position);
            pen = 0;
            afterBlank = false;
            continue;
        }
        const float advance = advances.Of(character, start);
        if (IsBreak(character))
        {
            // The first blank of a run sets the end, later ones only move the beginning of the
            // next line: in "ab  cd" the line may end at byte 2 and the next begins at 4.
            if (!afterBlank) blank.End = start, blank.Width = pen;
            pen += advance;
            blank.Next = position;
            blank.Pen = pen;
            afterBlank = true;
            continue;
        }
        afterBlank = false;
        // The second test keeps a line from being broken before its first character, however
        // narrow the width.
        if (pen + advance > room && start > line.Begin)
        {
            if (blank.Next > line.Begin)
            {
                // Must be taken before finish clears blank. With a room of 5 and advances of 1,
                // "abc def" breaks when the e comes: pen 5 less blank.Pen 4 leaves 1, the width of
                // the d that moves down.
                const float rest = pen - blank.Pen;
                finish(blank.End, blank.Width, blank.Next);
                pen = rest;
            }
            // The word alone is too wide as well.
            if (pen + advance > room && start > line.Begin)
            {
                finish(start, pen, start);
                pen = 0;
            }
        }
        pen += advance;
    }
    // Blanks at the very end hang over like those at a break.
    const bool hangs = afterBlank && std::isfinite(width) && pen > room;
    // Runs for an empty text too, which gives one empty line, as does a line feed at the end.
    // Blanks at the end count while they fit: with a room of 5 and advances of 1, "abc " is 4
    // wide, and so is "abcd  ", whose pen of 6 passes the room.
    finish(text.size(), hangs ? blank.Width : pen, text.size());
}

// Breaks nothing and counts blanks at the end as well, unlike the widths from BreakLines.
float WidthOf(std::string_view text, const FontFace& face, float size)
{
    const Advances advances(text, face);
    float width = 0;
    for (std::size_t position = 0; position < text.size();)
    {
        const std::size_t start = position;
        width += advances.Of(ReadCharacter(text, position), start);
    }
    return width * size;
}

// With advances of 0.5 and a size of 10, "a bcd" gives 3 * 0.5 * 10 = 15.
float NarrowestWidthOf(std::string_view text, const FontFace& face, float size)
{
    const Advances advances(text, face);
    float widest = 0, word = 0;
    for (std::size_t position = 0; position < text.size();)
    {
        const std::size_t start = position;
        const char32_t character = ReadCharacter(text, position);
        word = IsBreak(character) || character == '\n' ? 0 : word + advances.Of(character, start);
        widest = std::max(widest, word);
    }
    return widest * size;
}

const std::vector<PlacedGlyph>& PlaceGlyphs(std::string_view line, const FontFace& face, float pixelSize, float penX)
{
    // One list serves all calls, so a caller must be done with the result before anything places
    // glyphs again.
    static std::vector<PlacedGlyph> glyphs;
    glyphs.clear();
    if (ShapedLine::IsNeeded(line))
    {
        const ShapedLine shaped(line, face);
        for (const ShapedLine::Letter& letter : shaped.Letters())
        {
            const float x = penX + letter.Offset.x * pixelSize;
            const Glyph& glyph = letter.File->Draw(letter.Index, pixelSize, x);
            const float lift = std::round(letter.Offset.y * pixelSize);
            if (glyph.Page) glyphs.push_back({&glyph, {std::floor(x) + glyph.Offset.x, glyph.Offset.y - lift}});
            penX += letter.Advance * pixelSize;
        }
        return glyphs;
    }
    for (std::size_t position = 0; position < line.size();)
    {
        const char32_t character = ReadCharacter(line, position);
        const Glyph& glyph = face.Draw(character, pixelSize, penX);
        // Only the picture goes to a whole pixel; the pen keeps its fraction, so errors do not add
        // up: advances of 7.4 from 0 give 0, 7 and 14. A glyph without a page adds no picture but
        // still moves the pen.
        if (glyph.Page) glyphs.push_back({&glyph, {std::floor(penX) + glyph.Offset.x, glyph.Offset.y}});
        penX += face.Advance(character) * pixelSize;
    }
    return glyphs;
}

std::vector<float> CaretPlaces(std::string_view line, const FontFace& face, float size)
{
    std::vector<float> places;
    float pen = 0;
    if (!ShapedLine::IsNeeded(line))
    {
        for (std::size_t position = 0; position < line.size();)
        {
            places.push_back(pen * size);
            pen += face.Advance(ReadCharacter(line, position));
        }
        places.push_back(pen * size);
        return places;
    }

    // A character that runs to the left begins at its right edge. The end of the line is the end of its last character.
    constexpr float Unknown = -1;
    std::vector<float> begins(line.size(), Unknown), ends(line.size(), Unknown);
    const ShapedLine shaped(line, face);
    for (const ShapedLine::Letter& letter : shaped.Letters())
    {
        const float next = pen + letter.Advance;
        // The pen goes from left to right, and one character may have several letters. If they run
        // left, the last gives the beginning and the first the end; otherwise it is the reverse. A
        // letter that runs left from pen 2 with an advance of 0.5 begins at 2.5 and ends at 2.
        if (letter.RunsLeft || begins[letter.Begin] == Unknown) begins[letter.Begin] = letter.RunsLeft ? next : pen;
        if (!letter.RunsLeft || ends[letter.Begin] == Unknown) ends[letter.Begin] = letter.RunsLeft ? pen : next;
        pen = next;
    }
    float end = 0;
    for (std::size_t position = 0; position < line.size();)
    {
        const std::size_t start = position;
        ReadCharacter(line, position);
        // Part of the letter before it.
        places.push_back((begins[start] == Unknown ? end : begins[start]) * size);
        if (ends[start] != Unknown) end = ends[start];
    }
    places.push_back(end * size);
    return places;
}

void DrawClipped(QuadList& list, const Texture& texture, const Rect& box, const Rect& source, const Color& color,
                 const Rect& clip)
{
    const float left = std::max(box.X, clip.X), top = std::max(box.Y, clip.Y);
    const float right = std::min(box.Right(), clip.Right()), bottom = std::min(box.Bottom(), clip.Bottom());
    if (left >= right || top >= bottom) return;
    // An empty box has returned above, so neither divisor is 0. A box from 10 to 30 with a source
    // 40 wide has 2 per pixel; a clip that begins at 15 moves the source by 10 and leaves 30 of
    // it.
    const float across = source.Width / box.Width, down = source.Height / box.Height;
    list.AddImage(texture, {left, top, right - left, bottom - top},
                  {source.X + (left - box.X) * across, source.Y + (top - box.Y) * down, (right - left) * across,
                   (bottom - top) * down},
                  color);
}

void DrawLine(QuadList& list, std::string_view line, const FontFace& face, float pixelSize, Vector2 pen,
              const Color& color, const Rect& clip)
{
    // A rough test that spares placing the glyphs when the baseline is more than one size above
    // the clip or two below it.
    if (pen.y < clip.Y - pixelSize || pen.y > clip.Bottom() + 2 * pixelSize) return;
    const float baseline = std::round(pen.y);
    for (const PlacedGlyph& glyph : PlaceGlyphs(line, face, pixelSize, pen.x))
    {
        const Vector2& size = glyph.Picture->Size;
        DrawClipped(list, *glyph.Picture->Page, {glyph.Corner.x, baseline + glyph.Corner.y, size.x, size.y},
                    glyph.Picture->Source, color, clip);
    }
}
}
