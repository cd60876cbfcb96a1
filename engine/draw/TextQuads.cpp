#include "engine/draw/TextQuads.h"

#include "engine/draw/ActiveList.h"
#include "engine/draw/WorldText.h"
#include "engine/input/Screen.h"
#include "engine/text/TextLines.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
// Smaller letters are mere dust.
constexpr float SmallestPixels = 3;

// How far an edge reaches around a letter. The shader knows the widest one.
constexpr float EdgeInEms = 0.085f;
constexpr float SlimmestEdge = 1;
constexpr float WidestEdge = 8;

// Moves a point that is seen at some pixel to the nearest whole one.
Vector3 OnWholePixels(const Vector3& point, const View& view)
{
    const Vector3 offset = point - view.Position;
    const auto correction = [&](const Vector3& axis, int pixels) {
        const float place = glm::dot(offset, axis) * view.PixelsPerUnit + static_cast<float>(pixels) / 2;
        return (std::round(place) - place) / view.PixelsPerUnit;
    };
    return point + view.Right * correction(view.Right, Screen::Width()) +
           view.Up * correction(view.Up, Screen::Height());
}
}

void TextQuads::Gather(const View& view)
{
    letters.clear();
    for (const WorldText* text : ActiveList<WorldText>::All())
        if (text->IsDrawn() && !text->Text.empty()) Add(*text, view);
    const auto comesFirst = [](const Letter& a, const Letter& b) { return a.Page < b.Page; };
    // Nearly always one page holds all, and sorting would allocate.
    if (!std::is_sorted(letters.begin(), letters.end(), comesFirst))
        std::stable_sort(letters.begin(), letters.end(), comesFirst);

    quads.clear();
    runs.clear();
    for (const Letter& letter : letters)
    {
        if (runs.empty() || runs.back().Page != letter.Page)
            runs.push_back({letter.Page, static_cast<int>(quads.size()), 0});
        ++runs.back().Count;
        quads.push_back(letter.Quad);
    }
}

void TextQuads::Add(const WorldText& text, const View& view)
{
    const Affine& world = text.Object().World();
    float em = 0;
    const Vector2 size = text.Measure(em);
    if (!view.Meets(world.Position, glm::length(world.Direction(Vector3(size, 0))))) return;

    const float scale = glm::length(world.Y);
    const float pixels = em * scale * view.PixelsPerUnit;
    if (pixels < SmallestPixels) return;
    const Vector3 right = glm::normalize(world.X), up = glm::normalize(world.Y);
    const bool facesViewer = glm::dot(right, view.Right) > 0.9999f && glm::dot(up, view.Up) > 0.9999f;

    // Letters are drawn in whole sizes, so that a moving zoom does not draw new ones for every picture. A text with a
    // largest width is never rounded up beyond it.
    const float fontPixels = std::min(text.LargestWidth > 0 ? std::floor(pixels) : std::round(pixels), 200.0f);
    const float unit = facesViewer && pixels < 200 ? 1 / view.PixelsPerUnit : em * scale / fontPixels;
    const FontFace& face = Font::Default().Face(text.IsBold);
    static std::vector<TextLine> lines;
    BreakLines(text.Text, face, fontPixels, NoWrap, lines);
    Sheet sheet{world.Position, right * unit, up * unit};
    if (facesViewer) sheet.Corner = OnWholePixels(sheet.Corner, view);

    const auto addLetters = [&](const Color& color, float edge) {
        AddLetters(text.Text, lines, face, fontPixels, sheet, color, edge);
    };
    // All edges first: none may lie on the letter beside it.
    if (text.EdgeColor.A > 0) addLetters(text.EdgeColor, std::clamp(EdgeInEms * fontPixels, SlimmestEdge, WidestEdge));
    addLetters(text.Color, 0);
}

void TextQuads::AddLetters(const std::string& text, const std::vector<TextLine>& lines, const FontFace& face,
                           float fontPixels, const Sheet& sheet, const Color& color, float edge)
{
    // The pixel beyond the edge belongs to its soft end.
    const float margin = edge > 0 ? edge + 1 : 0;
    const float lineHeight = std::round(face.LineHeight() * fontPixels);
    float top = std::round(lineHeight * static_cast<float>(lines.size()) / 2);
    for (const TextLine& line : lines)
    {
        const float baseline = top - std::round(face.Ascent() * fontPixels);
        const std::string_view words = std::string_view(text).substr(line.Begin, line.End - line.Begin);
        for (const PlacedGlyph& glyph : PlaceGlyphs(words, face, fontPixels, -line.Width / 2))
        {
            const Glyph& picture = *glyph.Picture;
            const float x = glyph.Corner.x + picture.Size.x / 2;
            const float y = baseline - glyph.Corner.y - picture.Size.y / 2;
            letters.push_back(
                {picture.Page->Id(),
                 {sheet.Corner + sheet.Along * x + sheet.Upward * y, sheet.Along * (picture.Size.x / 2 + margin),
                  sheet.Upward * (picture.Size.y / 2 + margin), color, Color(0, 0, 0, edge / WidestEdge),
                  Vector4(picture.Source.X, picture.Source.Y, picture.Source.Width, picture.Source.Height),
                  BlendedLook::Puff}});
        }
        top -= lineHeight;
    }
}
}
