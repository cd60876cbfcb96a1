#pragma once

#include "engine/text/Font.h"

// The shared textures that hold all glyphs drawn so far.
//
// For the folder engine/text only.
namespace Engine
{
class GlyphPages
{
public:
    // Finds room and copies the picture there. Sizes in pixels; rows without gaps.
    static Glyph Add(int width, int height, const std::uint8_t* coverage);

    // Throws all of them away if they have become many, as when a window is being resized for a while.
    static bool ClearIfMany(std::size_t most);
};
}
