/*
 * Packs glyph pictures into large shared textures, in rows from left to right and top to bottom.
 * Add tries the newest page only and opens another when that is full. The glyphs it returns point
 * into these pages, so they are valid only until ClearIfMany answers true.
 */
#include "engine/text/GlyphPages.h"

#include <vector>

namespace Engine
{
namespace
{
constexpr int PageSize = 2048;
// An empty edge keeps neighbours out when a glyph is drawn between pixels.
constexpr int Gap = 1;

struct Page
{
    Texture Picture{PageSize, PageSize, TextureFormat::Mask};
    int X = Gap;
    int Y = Gap;
    int RowHeight = 0;
};

// Never destroyed: the last interface may be drawn while static variables are already going.
std::vector<std::unique_ptr<Page>>& Pages()
{
    static auto& pages = *new std::vector<std::unique_ptr<Page>>;
    return pages;
}

// May move the page on to its next row, even when the answer is then false.
bool FindRoom(Page& page, int width, int height)
{
    if (page.X + width + Gap > PageSize)
    {
        page.X = Gap;
        page.Y += page.RowHeight + Gap;
        page.RowHeight = 0;
    }
    return page.Y + height + Gap <= PageSize;
}
}

Glyph GlyphPages::Add(int width, int height, const std::uint8_t* coverage)
{
    // This limit makes sure that a new page has room: 1 + 2046 + 1 is just 2048.
    if (width <= 0 || height <= 0 || width > PageSize - 2 * Gap || height > PageSize - 2 * Gap) return {};
    if (Pages().empty() || !FindRoom(*Pages().back(), width, height)) Pages().push_back(std::make_unique<Page>());

    Page& page = *Pages().back();
    page.Picture.Update(page.X, page.Y, width, height, coverage);
    constexpr float Unit = 1.0f / PageSize;
    Glyph glyph;
    // Pages are held by pointer, so this address stays good while the list grows.
    glyph.Page = &page.Picture;
    glyph.Source = {static_cast<float>(page.X) * Unit, static_cast<float>(page.Y) * Unit,
                    static_cast<float>(width) * Unit, static_cast<float>(height) * Unit};
    glyph.Size = Vector2(width, height);
    page.X += width + Gap;
    page.RowHeight = std::max(page.RowHeight, height);
    return glyph;
}

bool GlyphPages::ClearIfMany(std::size_t most)
{
    if (Pages().size() <= most) return false;
    Pages().clear();
    return true;
}
}
