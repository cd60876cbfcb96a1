#pragma once

#include "engine/draw/Texture.h"
#include "engine/math/Vector.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

// Faces and glyphs for every text on the screen and in the world. A font has a real regular and a real bold face; what
// they lack comes from another font of the machine. Fonts are never freed, so plain pointers to them always hold.
//
// A size is that of the em square, in whatever unit the caller measures; only glyphs are bound to pixels. They are
// drawn at the size in which they appear and added to shared textures on demand, for ever.
namespace Engine
{
struct Glyph
{
    // None for what has no picture, like a blank.
    const Texture* Page = nullptr;
    // Within the page, 0..1 from its top left corner.
    Rect Source;
    // Whole pixels, from the pen on the baseline to the top left corner; y counts down.
    Vector2 Offset{0, 0};
    Vector2 Size{0, 0};
};

class FontFile;

class FontFace
{
public:
    FontFace(std::string_view family, bool isBold);

    // All for an em of 1.
    float Advance(char32_t character) const { return Find(character).Advance; }
    float LineHeight() const { return lineHeight; }
    // From the top of the line to its baseline.
    float Ascent() const { return ascent; }

    // False when no face of the machine has it; a box is drawn then.
    bool Has(char32_t character) const { return Find(character).Index != 0; }

    // The picture for a pen at this x; only its fraction of a pixel counts. Good until Font::Generation changes.
    const Glyph& Draw(char32_t character, float pixelSize, float penX) const;

private:
    friend class ShapedLine;

    struct Place
    {
        FontFile* File = nullptr;
        std::uint32_t Index = 0;
        float Advance = -1;
    };

    const Place& Find(char32_t character) const
    {
        if (character < common.size() && common[character].Advance >= 0) return common[character];
        return Search(character);
    }
    const Place& Search(char32_t character) const;

    FontFile* file;
    bool isBold;
    float lineHeight;
    float ascent;
    mutable std::array<Place, 0x180> common{};
    mutable std::unordered_map<char32_t, Place> others;
};

class Font
{
public:
    explicit Font(std::string_view family) : regular(family, false), bold(family, true) {}

    // By the name that ends an asset's path, as in "Fonts/Inter-Regular"; none when the machine has no such font.
    static const Font* Find(std::string_view path);
    // There is always one.
    static const Font& Default();

    const FontFace& Face(bool isBold) const { return isBold ? bold : regular; }

    // Grows when all glyphs were thrown away to make room. Who keeps glyphs asks for them anew then.
    static int Generation();

private:
    FontFace regular;
    FontFace bold;
};

// A font under a name of its own, prepared with the characters that an interface is sure to show. Others still come on
// demand.
struct FontAsset
{
    std::string Name;
    const Font* Source;

    // The characters that no face of the machine has.
    std::string AddCharacters(std::string_view characters) const;
};
}
