#pragma once

#include "engine/text/Font.h"

#include <string>
#include <unordered_map>

struct FT_FaceRec_;
struct hb_font_t;

// One font file of the machine, opened once and never closed. Without a file everything is empty, and texts are just
// not seen.
//
// For the folder engine/text only.
namespace Engine
{
class FontFile
{
public:
    explicit FontFile(const std::string& path, int index = 0);

    // 0 for what it has not.
    std::uint32_t Index(char32_t character) const;

    // All for an em of 1.
    float Advance(std::uint32_t glyph) const;
    float Ascent() const;
    float LineHeight() const;

    // Only the fraction of the pen's place counts.
    const Glyph& Draw(std::uint32_t glyph, float pixelSize, float penX);
    void ForgetGlyphs() { glyphs.clear(); }

    // For scripts whose letters depend on their neighbours; in 1/ShapingScale of an em.
    static constexpr int ShapingScale = 4096;
    hb_font_t* Shaper();

private:
    Glyph Rasterize(std::uint32_t glyph, int size, int shift) const;

    std::string path;
    int index;
    FT_FaceRec_* face = nullptr;
    hb_font_t* shaper = nullptr;
    std::unordered_map<std::uint64_t, Glyph> glyphs;
};
}
