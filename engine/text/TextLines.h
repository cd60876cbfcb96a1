#pragma once

#include "engine/draw/QuadList.h"
#include "engine/text/Font.h"

#include <limits>
#include <string_view>
#include <vector>

// Breaks texts into lines, measures and draws them, for every interface and for texts in the world. Widths have the
// unit of the size, and do not depend on the pixels that are drawn later: a text breaks alike on every screen.
namespace Engine
{
enum class TextAlignment
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};
// 0 at the left or top, 0.5 in the middle, 1 at the right or bottom.
constexpr Vector2 ShareOf(TextAlignment alignment)
{
    const int index = static_cast<int>(alignment);
    return {static_cast<float>(index % 3) * 0.5f, static_cast<float>(index / 3) * 0.5f};
}

struct TextLine
{
    // Bytes of the text.
    std::uint32_t Begin = 0;
    std::uint32_t End = 0;
    // Without the blanks at which it was broken.
    float Width = 0;
};

constexpr float NoWrap = std::numeric_limits<float>::infinity();

// A line feed always breaks. A line wider than the width breaks at a blank, and inside a word only when that alone is
// too wide. Blanks are kept, and empty lines count.
void BreakLines(std::string_view text, const FontFace& face, float size, float width, std::vector<TextLine>& lines);

float WidthOf(std::string_view text, const FontFace& face, float size);
// The widest word.
float NarrowestWidthOf(std::string_view text, const FontFace& face, float size);

// The letters of one line, for whoever draws them: each with the place of its upper left corner, in whole pixels from
// the baseline's y and the pen's whole x. Y counts down.
struct PlacedGlyph
{
    const Glyph* Picture;
    Vector2 Corner;
};
// Good until the next call.
const std::vector<PlacedGlyph>& PlaceGlyphs(std::string_view line, const FontFace& face, float pixelSize, float penX);

// Where a caret stands before each character and after the last one, from the left of the line.
std::vector<float> CaretPlaces(std::string_view line, const FontFace& face, float size);

// One line from the pen's place on the baseline, in pixels. What lies outside the clip is cut off without a batch of
// its own.
void DrawLine(QuadList& list, std::string_view line, const FontFace& face, float pixelSize, Vector2 pen,
              const Color& color, const Rect& clip);

// An image or glyph, cut to the clip.
void DrawClipped(QuadList& list, const Texture& texture, const Rect& box, const Rect& source, const Color& color,
                 const Rect& clip);
}
