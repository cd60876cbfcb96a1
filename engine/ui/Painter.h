#pragma once

#include "engine/draw/QuadList.h"
#include "engine/ui/Style.h"

// Turns boxes and texts of a document into quads on whole pixels, so that edges and small letters are crisp at any
// scale. Cuts on its own where it can: a clip rectangle of the display would cost a draw call each time.
//
// Made for one drawing of one document; elements get it only while they are drawn.
namespace Engine
{
class Painter
{
public:
    Painter(QuadList& list, float scale, const Rect& clip) : list(list), scale(scale), clip(clip) {}

    QuadList& List() const { return list; }
    // Pixels for each unit.
    float Scale() const { return scale; }
    void SetScale(float value) { scale = value; }
    // In pixels.
    const Rect& Clip() const { return clip; }
    void SetClip(const Rect& pixels) { clip = pixels; }

    Rect Pixels(const Rect& units) const;
    float BorderPixels(float units) const { return units > 0 ? std::max(1.0f, std::round(units * scale)) : 0; }

    void Box(const Rect& units, const PaintStyle& paint, const Sides& borders);
    void Line(std::string_view line, const FontFace& face, float size, const Vector2& baseline, const Color& color);
    void Image(const Texture& texture, const Rect& units, const Color& color = Color::White());

private:
    QuadList& list;
    float scale;
    Rect clip;
};
}
