#include "engine/text/FontFile.h"

#include "engine/text/GlyphPages.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H
#include <hb.h>

#include <cmath>
#include <vector>

namespace Engine
{
FontFile::FontFile(const std::string& path, int index) : path(path), index(index)
{
    static FT_Library& library = *new FT_Library(nullptr);
    if (!library && FT_Init_FreeType(&library) != 0) return;
    if (path.empty() || FT_New_Face(library, path.c_str(), index, &face) != 0) face = nullptr;
}

std::uint32_t FontFile::Index(char32_t character) const { return face ? FT_Get_Char_Index(face, character) : 0; }

float FontFile::Advance(std::uint32_t glyph) const
{
    if (!face || FT_Load_Glyph(face, glyph, FT_LOAD_NO_SCALE) != 0) return 0;
    return static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
}

float FontFile::Ascent() const { return face ? static_cast<float>(face->ascender) / face->units_per_EM : 1; }
float FontFile::LineHeight() const { return face ? static_cast<float>(face->height) / face->units_per_EM : 1; }

const Glyph& FontFile::Draw(std::uint32_t glyph, float pixelSize, float penX)
{
    static const Glyph none;
    const int size = static_cast<int>(std::lround(pixelSize * 4));
    if (!face || size <= 0 || size > 4000) return none;

    // Small letters may begin between two pixels, else their distances look uneven. Large ones need it less.
    const int steps = pixelSize < 20 ? 4 : pixelSize < 40 ? 2 : 1;
    const int step = std::min(static_cast<int>((penX - std::floor(penX)) * static_cast<float>(steps)), steps - 1);
    const std::uint64_t key = (static_cast<std::uint64_t>(glyph) << 32) | (static_cast<std::uint64_t>(size) << 8) |
                              static_cast<std::uint64_t>(step);
    const auto [place, isNew] = glyphs.try_emplace(key);
    if (isNew) place->second = Rasterize(glyph, size, step * 64 / steps);
    return place->second;
}

// The size in quarter pixels, the shift to the right in 64ths.
Glyph FontFile::Rasterize(std::uint32_t index, int size, int shift) const
{
    // Hinted upwards only: stems stand where the layout wants them, lines of text stay crisp.
    if (FT_Set_Char_Size(face, 0, size * 16, 0, 0) != 0) return {};
    if (FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) != 0) return {};
    FT_Outline_Translate(&face->glyph->outline, shift, 0);
    if (FT_Render_Glyph(face->glyph, FT_RENDER_MODE_NORMAL) != 0) return {};

    const FT_Bitmap& bitmap = face->glyph->bitmap;
    const int width = static_cast<int>(bitmap.width), height = static_cast<int>(bitmap.rows);
    std::vector<std::uint8_t> coverage;
    coverage.reserve(static_cast<std::size_t>(width) * height);
    for (int row = 0; row < height; ++row)
        coverage.insert(coverage.end(), bitmap.buffer + row * bitmap.pitch, bitmap.buffer + row * bitmap.pitch + width);
    Glyph glyph = GlyphPages::Add(width, height, coverage.data());
    glyph.Offset = Vector2(face->glyph->bitmap_left, -face->glyph->bitmap_top);
    return glyph;
}

hb_font_t* FontFile::Shaper()
{
    if (shaper) return shaper;
    hb_blob_t* const blob = hb_blob_create_from_file(path.c_str());
    hb_face_t* const shape = hb_face_create(blob, static_cast<unsigned>(index));
    shaper = hb_font_create(shape);
    hb_font_set_scale(shaper, ShapingScale, ShapingScale);
    hb_face_destroy(shape);
    hb_blob_destroy(blob);
    return shaper;
}
}
