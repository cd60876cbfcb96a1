/*
 * Measures and draws a texture found anew by its id on each call, so a texture that is gone
 * measures 0 and paints nothing.
 */
#include "engine/ui/Image.h"

#include "engine/ui/Painter.h"

namespace Engine
{
float Image::ContentWidth(float room)
{
    const Texture* shown = Texture::Find(texture);
    return shown ? std::min(static_cast<float>(shown->Width()), room) : 0;
}

float Image::ContentHeight(float width)
{
    const Texture* shown = Texture::Find(texture);
    if (!shown) return 0;
    // Never wider than its own pixels: 200 by 100 in a width of 50 becomes 50 * 100 / 200 = 25
    // high.
    return std::min(static_cast<float>(shown->Width()), width) * static_cast<float>(shown->Height()) /
           static_cast<float>(shown->Width());
}

void Image::PaintContent(Painter& painter, const Rect& inner)
{
    const Texture* shown = Texture::Find(texture);
    if (!shown) return;
    const Vector2 pixels(shown->Width(), shown->Height());
    // The smaller ratio fits both ways, and may enlarge.
    const Vector2 size = pixels * std::min(inner.Width / pixels.x, inner.Height / pixels.y);
    painter.Image(*shown,
                  {inner.X + (inner.Width - size.x) / 2, inner.Y + (inner.Height - size.y) / 2, size.x, size.y});
}
}
