/*
 * Turns units into pixels and adds quads to the list, and walks the element tree that calls for
 * them. Each element paints its box, then its content, its children and what lies over them. Scale
 * and clip are state of the one painter that the whole walk shares, so each element sets them for
 * its subtree and puts them back.
 */
#include "engine/ui/Painter.h"

#include "engine/ui/Element.h"

#include <cmath>

namespace Engine
{
Rect Painter::Pixels(const Rect& units) const
{
    // Edges are rounded, not widths, so neighbours meet without a gap. At scale 1.5 a box from 1
    // to 2 covers pixels 2 to 3, and the next, from 2 to 3, covers 3 to 5.
    const float left = std::round(units.X * scale), top = std::round(units.Y * scale);
    return {left, top, std::round(units.Right() * scale) - left, std::round(units.Bottom() * scale) - top};
}

void Painter::Box(const Rect& units, const PaintStyle& paint, const Sides& borders)
{
    bool hasBorder = false;
    for (int side = 0; side < 4; ++side) hasBorder |= borders[side] > 0 && paint.BorderColors[side].A > 0;
    if (paint.Background.A <= 0 && !hasBorder) return;

    const Rect pixels = Pixels(units);
    const Rect visible = Intersection(pixels, clip);
    if (visible.Width <= 0 || visible.Height <= 0) return;

    const bool isWhole = visible == pixels;
    const bool isPlain = !hasBorder && paint.CornerRadius <= 0;
    // A plain box is simply cut to its visible part. With a border or round corners that would
    // draw them along the cut, so the quad stays whole and the list clips it.
    if (!isWhole && !isPlain) list.SetClip(clip);
    Quad& quad = list.AddBox(isPlain ? visible : pixels, paint.Background);
    quad.CornerRadius = paint.CornerRadius * scale;
    for (int side = 0; side < 4; ++side)
    {
        quad.BorderWidths[side] = BorderPixels(borders[side]);
        quad.BorderColors[side] = paint.BorderColors[side];
    }
    if (!isWhole && !isPlain) list.ClearClip();
}

void Painter::Line(std::string_view line, const FontFace& face, float size, const Vector2& baseline, const Color& color)
{
    DrawLine(list, line, face, size * scale, baseline * scale, color, clip);
}

void Painter::Image(const Texture& texture, const Rect& units, const Color& color)
{
    DrawClipped(list, texture, Pixels(units), {0, 0, 1, 1}, color, clip);
}

void Element::PaintTree(Painter& painter, const Vector2& origin)
{
    // Only NaN differs from itself: such an element has no size yet.
    if (!isDisplayed || paint.Opacity <= 0 || size.x != size.x) return;
    const float outerScale = painter.Scale();
    painter.SetScale(outerScale * box.Zoom);
    // The offset is in the parent's units. With a zoom of 2, a place at 100 becomes 50 at twice
    // the scale, which is the same pixel.
    const Vector2 corner = (origin + Offset()) / box.Zoom;
    const Rect whole{corner.x, corner.y, size.x, size.y};
    painter.Box(whole, paint, box.Borders);

    const Rect outside = painter.Clip();
    if (box.Clips)
    {
        Rect pixels = painter.Pixels(whole);
        const float left = painter.BorderPixels(box.Borders[0]), top = painter.BorderPixels(box.Borders[1]);
        pixels = {pixels.X + left, pixels.Y + top, pixels.Width - left - painter.BorderPixels(box.Borders[2]),
                  pixels.Height - top - painter.BorderPixels(box.Borders[3])};
        // The clip lies within the border and can only shrink on the way down, so a child never
        // paints outside an outer window.
        painter.SetClip(Intersection(outside, pixels));
    }
    if (painter.Clip().Width > 0 && painter.Clip().Height > 0)
    {
        if (HasContent())
            PaintContent(painter,
                         {corner.x + box.Borders[0] + box.Paddings[0], corner.y + box.Borders[1] + box.Paddings[1],
                          std::max(size.x - EdgesAcross(), 0.0f), std::max(size.y - EdgesDown(), 0.0f)});
        for (const auto& child : children) child->PaintTree(painter, corner);
        PaintOver(painter, whole);
    }
    painter.SetClip(outside);
    painter.SetScale(outerScale);
}
}
