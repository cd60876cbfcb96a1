/*
 * Measures, breaks and draws text. The layout's questions break the text at its set size into a
 * shared buffer, while painting and the questions about the drawn text go through BreakFor, which
 * settles size, lines and dots for one box and keeps them until the box or the content changes.
 * Whatever reads the kept lines must have called BreakFor first.
 */
#include "engine/ui/Label.h"

#include "engine/text/NeatLines.h"
#include "engine/text/Text.h"
#include "engine/ui/Painter.h"

#include <cmath>

namespace Engine
{
namespace
{
// Scratch space that the measuring methods of every label share, so its lines hold only until the
// next measurement. The drawn lines are kept apart, and measuring does not disturb them.
std::vector<TextLine> measured;

// Text shrinks by steps; the first that fits is taken.
constexpr float ShrinkingStep = 0.05f;
constexpr std::string_view Dots = "…";

std::string Shortened(std::string_view line, const FontFace& face, float size, float width)
{
    // The dots are paid for first. ReadCharacter moves the position on by a whole character, so
    // the cut never falls within one, and the end follows only after a character has fitted. If
    // not even the first fits, the dots stand alone.
    float room = width - WidthOf(Dots, face, size);
    std::size_t end = 0;
    for (std::size_t position = 0; position < line.size();)
    {
        room -= face.Advance(ReadCharacter(line, position)) * size;
        if (room < 0) break;
        end = position;
    }
    while (end > 0 && line[end - 1] == ' ') --end;
    return std::string(line.substr(0, end)) + std::string(Dots);
}
}

Label& Label::SetText(std::string_view value)
{
    if (text == value) return *this;
    text = value;
    MarkContentChanged();
    return *this;
}

Label& Label::SetShrinksToFit(float smallest)
{
    if (smallestShare == smallest) return *this;
    smallestShare = smallest;
    MarkContentChanged();
    return *this;
}

Label& Label::SetEllipsis(bool value)
{
    if (hasEllipsis == value) return *this;
    hasEllipsis = value;
    MarkContentChanged();
    return *this;
}

float Label::ContentWidth(float room)
{
    BreakLines(text, Face(), ResolvedFontSize(), ResolvedSingleLine() ? NoWrap : room, measured);
    float width = 0;
    for (const TextLine& line : measured) width = std::max(width, line.Width);
    return width;
}

float Label::ContentHeight(float width)
{
    const FontFace& face = Face();
    const float size = ResolvedFontSize();
    BreakLines(text, face, size, ResolvedSingleLine() ? NoWrap : width, measured);
    return static_cast<float>(measured.size()) * face.LineHeight() * size;
}

float Label::NarrowestContent()
{
    // A single line cannot wrap, so its narrowest width is its full width.
    return ResolvedSingleLine() ? ContentWidth(NoWrap) : NarrowestWidthOf(text, Face(), ResolvedFontSize());
}

void Label::BreakFor(const Vector2& inner)
{
    // ForgetContent sets this to -1, -1, which no real box matches, and so forces a new break
    // after a change.
    if (drawnFor == inner) return;
    drawnFor = inner;
    const FontFace& face = Face();
    const float size = ResolvedFontSize();
    const bool isSingleLine = ResolvedSingleLine();
    const bool shrinks = smallestShare < 1;
    // Lines broken at the box's width do not show that a word had to be split. The narrowest width
    // is therefore measured once at full size and scaled along with the text.
    const float narrowest = shrinks && !isSingleLine ? NarrowestWidthOf(text, face, size) : 0;
    for (int step = 0;; ++step)
    {
        // With a smallest share of 0.75 the factors go 1, 0.95, 0.9 and so on down to 0.75. With a
        // share of 1 the first pass is also the last.
        const float factor = std::max(smallestShare, 1 - ShrinkingStep * static_cast<float>(step));
        drawnSize = size * factor;
        BreakLines(text, face, drawnSize, isSingleLine ? NoWrap : inner.x, drawnLines);
        // The smallest size is taken without a test, which also ends the loop when nothing fits.
        if (factor <= smallestShare) break;

        float width = narrowest * factor;
        for (const TextLine& line : drawnLines) width = std::max(width, line.Width);
        const float height = static_cast<float>(drawnLines.size()) * face.LineHeight() * drawnSize;
        if (width <= inner.x + 0.5f && height <= inner.y + 0.5f) break;
    }
    if (!isSingleLine && drawnLines.size() > 1)
        MakeNeat(drawnLines, text, face, drawnSize, inner.x, ShareOf(ResolvedTextAlignment()).x > 0);

    shortened.clear();
    if (!hasEllipsis || !isSingleLine || drawnLines.size() != 1 || drawnLines[0].Width <= inner.x + 0.5f) return;
    shortened = Shortened(text, face, drawnSize, inner.x);
    // From here on the line's range counts in the shortened string, not in the text; PaintContent
    // picks the string to match.
    drawnLines[0] = {0, static_cast<std::uint32_t>(shortened.size()), WidthOf(shortened, face, drawnSize)};
}

Vector2 Label::InnerSize() const
{
    const Sides &padding = OwnBox().Paddings, &border = OwnBox().Borders;
    return {ResolvedWidth() - padding[0] - padding[2] - border[0] - border[2],
            ResolvedHeight() - padding[1] - padding[3] - border[1] - border[3]};
}

Vector2 Label::DrawnSize()
{
    BreakFor(InnerSize());
    float width = 0;
    for (const TextLine& line : drawnLines) width = std::max(width, line.Width);
    return {width, static_cast<float>(drawnLines.size()) * Face().LineHeight() * drawnSize};
}

bool Label::FitsItsBox()
{
    // DrawnSize must come before the rest: it may break the text anew and so set the drawn size
    // and the shortened string read below.
    const Vector2 inner = InnerSize(), drawn = DrawnSize();
    const float narrowest = ResolvedSingleLine() ? 0 : NarrowestWidthOf(text, Face(), drawnSize);
    return shortened.empty() && std::max(drawn.x, narrowest) <= inner.x + 0.5f && drawn.y <= inner.y + 0.5f;
}

void Label::PaintContent(Painter& painter, const Rect& inner)
{
    if (text.empty()) return;
    BreakFor({inner.Width, inner.Height});
    const FontFace& face = Face();
    const Color color = ResolvedTextColor();
    if (color.A <= 0) return;
    const Vector2 share = ShareOf(ResolvedTextAlignment());
    const float lineHeight = face.LineHeight() * drawnSize;
    const std::string_view shown = shortened.empty() ? text : shortened;

    // What is left over is shared out: two lines of 15 in a height of 40 leave 10, so a share of
    // 0.5 starts them 5 lower. For text that is too high the rest is negative, and it spills
    // upwards by that share.
    float y = inner.Y + (inner.Height - lineHeight * static_cast<float>(drawnLines.size())) * share.y;
    for (const TextLine& line : drawnLines)
    {
        const float x = inner.X + (inner.Width - line.Width) * share.x;
        painter.Line(shown.substr(line.Begin, line.End - line.Begin), face, drawnSize,
                     {x, y + face.Ascent() * drawnSize}, color);
        y += lineHeight;
    }
}
}
