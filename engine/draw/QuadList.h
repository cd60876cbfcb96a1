#pragma once

#include "engine/draw/Texture.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <vector>

// What an interface wants drawn on top of the scene: boxes, glyphs and images, from back to front. Plain data; the
// display draws a list with few calls, and a list that has not changed may be handed over again as it is.
//
//     list.Clear();
//     list.SetClip(panel);
//     Quad& button = list.AddBox({20, 30, 200, 48}, Color(0.1f, 0.2f, 0.2f, 0.9f));
//     button.CornerRadius = 8;
//     button.BorderWidths.fill(2);
//     button.BorderColors.fill(Color::White());
//     list.AddImage(atlas, glyphBox, glyphSource, textColor);
//     Display::Draw(list);
//
// Lengths are framebuffer pixels, counted from the top left corner; colours have straight alpha.
namespace Engine
{
// A colour as the device takes it, a byte for each channel.
struct PackedColor
{
    std::uint8_t R = 0;
    std::uint8_t G = 0;
    std::uint8_t B = 0;
    std::uint8_t A = 0;

    constexpr PackedColor() = default;
    constexpr PackedColor(const Color& color) : R(Byte(color.R)), G(Byte(color.G)), B(Byte(color.B)), A(Byte(color.A))
    {}
    constexpr bool operator==(const PackedColor&) const = default;

private:
    static constexpr std::uint8_t Byte(float share)
    {
        // Written so that "not a number" becomes 0.
        return share > 0 ? static_cast<std::uint8_t>(std::min(share, 1.0f) * 255 + 0.5f) : 0;
    }
};

enum class QuadKind : std::uint32_t
{
    Box,
    // The texture says how much of the colour shows.
    Mask,
    // The texture's own colours, times the colour.
    Image
};

struct Quad
{
    // Borders lie inside the box.
    Rect Box;
    // The part of the texture, 0..1 from its top left corner.
    Rect Source;
    // Left, top, right, bottom.
    std::array<float, 4> BorderWidths{};
    std::array<PackedColor, 4> BorderColors{};
    PackedColor Fill;
    // The same on all four corners, cut to half the shorter side.
    float CornerRadius = 0;
    QuadKind Kind = QuadKind::Box;
};

// Quads that are drawn together. Plain boxes go with any texture.
struct QuadBatch
{
    TextureId Texture = 0;
    Rect Clip;
    int First = 0;
    int Count = 0;
};

class QuadList
{
public:
    void Clear()
    {
        quads.clear();
        batches.clear();
        clip = Everywhere;
    }

    // What is added from now on shows only inside this rectangle. A new one replaces it; it is not cut with it.
    void SetClip(const Rect& rectangle) { clip = rectangle; }
    void ClearClip() { clip = Everywhere; }

    // The answers are for setting more on the spot; the next call may move them.
    Quad& AddBox(const Rect& box, const Color& fill) { return Add(0, QuadKind::Box, box, {}, fill); }

    // A glyph or an image, by the texture's format.
    Quad& AddImage(const Texture& texture, const Rect& box, const Rect& source = {0, 0, 1, 1},
                   const Color& color = Color::White())
    {
        const bool isMask = texture.Format() == TextureFormat::Mask;
        return Add(texture.Id(), isMask ? QuadKind::Mask : QuadKind::Image, box, source, color);
    }

    const std::vector<Quad>& Quads() const { return quads; }
    const std::vector<QuadBatch>& Batches() const { return batches; }

private:
    static constexpr Rect Everywhere{-1e6f, -1e6f, 2e6f, 2e6f};

    Quad& Add(TextureId texture, QuadKind kind, const Rect& box, const Rect& source, const Color& fill)
    {
        const bool joins = !batches.empty() && batches.back().Clip == clip &&
                           (texture == 0 || batches.back().Texture == 0 || batches.back().Texture == texture);
        if (!joins) batches.push_back({texture, clip, static_cast<int>(quads.size()), 0});
        if (texture != 0) batches.back().Texture = texture;
        ++batches.back().Count;

        Quad& quad = quads.emplace_back();
        quad.Box = box;
        quad.Source = source;
        quad.Fill = fill;
        quad.Kind = kind;
        return quad;
    }

    std::vector<Quad> quads;
    std::vector<QuadBatch> batches;
    Rect clip = Everywhere;
};
}
