#include "engine/text/TextLines.h"

#include "engine/text/Text.h"

#include <cmath>

namespace Engine
{
namespace
{
bool IsBreak(char32_t character) { return character == ' ' || character == '\t' || character == 0x200B; }
}

void BreakLines(std::string_view text, const FontFace& face, float size, float width, std::vector<TextLine>& lines)
{
    lines.clear();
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
        const float advance = face.Advance(character);
        if (IsBreak(character))
        {
            if (!afterBlank) blank.End = start, blank.Width = pen;
            pen += advance;
            blank.Next = position;
            blank.Pen = pen;
            afterBlank = true;
            continue;
        }
        afterBlank = false;
        if (pen + advance > room && start > line.Begin)
        {
            if (blank.Next > line.Begin)
            {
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
    finish(text.size(), hangs ? blank.Width : pen, text.size());
}

float WidthOf(std::string_view text, const FontFace& face, float size)
{
    float width = 0;
    for (std::size_t position = 0; position < text.size();) width += face.Advance(ReadCharacter(text, position));
    return width * size;
}

float NarrowestWidthOf(std::string_view text, const FontFace& face, float size)
{
    float widest = 0, word = 0;
    for (std::size_t position = 0; position < text.size();)
    {
        const char32_t character = ReadCharacter(text, position);
        word = IsBreak(character) || character == '\n' ? 0 : word + face.Advance(character);
        widest = std::max(widest, word);
    }
    return widest * size;
}

void DrawClipped(QuadList& list, const Texture& texture, const Rect& box, const Rect& source, const Color& color,
                 const Rect& clip)
{
    const float left = std::max(box.X, clip.X), top = std::max(box.Y, clip.Y);
    const float right = std::min(box.Right(), clip.Right()), bottom = std::min(box.Bottom(), clip.Bottom());
    if (left >= right || top >= bottom) return;
    const float across = source.Width / box.Width, down = source.Height / box.Height;
    list.AddImage(texture, {left, top, right - left, bottom - top},
                  {source.X + (left - box.X) * across, source.Y + (top - box.Y) * down, (right - left) * across,
                   (bottom - top) * down},
                  color);
}

void DrawLine(QuadList& list, std::string_view line, const FontFace& face, float pixelSize, Vector2 pen,
              const Color& color, const Rect& clip)
{
    if (pen.y < clip.Y - pixelSize || pen.y > clip.Bottom() + 2 * pixelSize) return;
    const float baseline = std::round(pen.y);
    for (std::size_t position = 0; position < line.size() && pen.x < clip.Right();)
    {
        const char32_t character = ReadCharacter(line, position);
        const Glyph& glyph = face.Draw(character, pixelSize, pen.x);
        if (glyph.Page)
            DrawClipped(list, *glyph.Page,
                        {std::floor(pen.x) + glyph.Offset.x, baseline + glyph.Offset.y, glyph.Size.x, glyph.Size.y},
                        glyph.Source, color, clip);
        pen.x += face.Advance(character) * pixelSize;
    }
}
}
