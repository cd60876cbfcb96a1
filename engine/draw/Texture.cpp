/*
 * Keeps pixels in main memory, along with a table from id to living texture and the span of rows
 * written since they were last taken. The constructor enters the texture in the table and marks
 * all its rows as changed; Update copies a clipped rectangle and widens the span, and
 * TakeChangedRows hands the span over and empties it.
 */
#include "engine/draw/Texture.h"

#include <algorithm>
#include <cstring>
#include <unordered_map>
#include <utility>

namespace Engine
{
namespace
{
// Never destroyed: textures in static variables may outlive it.
std::unordered_map<TextureId, Texture*>& Textures()
{
    static auto& textures = *new std::unordered_map<TextureId, Texture*>;
    return textures;
}

TextureId lastId = 0;
}

Texture::Texture(int width, int height, TextureFormat format, TextureFilter filter)
    : id(++lastId), width(std::max(width, 1)), height(std::max(height, 1)), format(format), filter(filter),
      pixels(static_cast<std::size_t>(this->width) * this->height * BytesPerPixel()), changed{0, this->height}
{
    Textures().emplace(id, this);
}

Texture::~Texture() { Textures().erase(id); }

Texture* Texture::Find(TextureId id)
{
    const auto found = Textures().find(id);
    return found == Textures().end() ? nullptr : found->second;
}

void Texture::Update(int x, int y, int partWidth, int partHeight, const std::uint8_t* part)
{
    const int left = std::max(x, 0), top = std::max(y, 0);
    const int right = std::min(x + partWidth, width), bottom = std::min(y + partHeight, height);
    // With x = -2 and partWidth = 5, left is 0 and right at most 3: each row is read from its
    // third pixel on.
    if (left >= right || top >= bottom) return;

    const std::size_t pixel = BytesPerPixel();
    for (int row = top; row < bottom; ++row)
        std::memcpy(&pixels[(static_cast<std::size_t>(row) * width + left) * pixel],
                    part + (static_cast<std::size_t>(row - y) * partWidth + (left - x)) * pixel,
                    (right - left) * pixel);
    // An empty span must not be merged, as its {0, 0} would stretch the new one up to row 0.
    if (changed.First == changed.End) changed = {top, bottom};
    else changed = {std::min(changed.First, top), std::max(changed.End, bottom)};
}

Texture::RowRange Texture::TakeChangedRows() { return std::exchange(changed, {}); }
}
