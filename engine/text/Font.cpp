#include "engine/text/Font.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/text/GlyphPages.h"
#include "engine/text/Text.h"

#include <fontconfig/fontconfig.h>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_OUTLINE_H

#include <cmath>
#include <map>

namespace Engine
{
// One file of the machine, opened once. Without a file everything is empty, and texts are just not seen.
class FontFile
{
public:
    explicit FontFile(const std::string& path, int index = 0)
    {
        static FT_Library& library = *new FT_Library(nullptr);
        if (!library && FT_Init_FreeType(&library) != 0) return;
        if (path.empty() || FT_New_Face(library, path.c_str(), index, &face) != 0) face = nullptr;
    }

    std::uint32_t Index(char32_t character) const { return face ? FT_Get_Char_Index(face, character) : 0; }

    float Advance(std::uint32_t index) const
    {
        if (!face || FT_Load_Glyph(face, index, FT_LOAD_NO_SCALE) != 0) return 0;
        return static_cast<float>(face->glyph->metrics.horiAdvance) / static_cast<float>(face->units_per_EM);
    }

    float Ascent() const { return face ? static_cast<float>(face->ascender) / face->units_per_EM : 1; }
    float LineHeight() const { return face ? static_cast<float>(face->height) / face->units_per_EM : 1; }

    // The size in quarter pixels, the shift to the right in 64ths.
    const Glyph& Draw(std::uint32_t index, int size, int shift)
    {
        const std::uint64_t key = (static_cast<std::uint64_t>(index) << 32) | (static_cast<std::uint64_t>(size) << 8) |
                                  static_cast<std::uint64_t>(shift);
        const auto [place, isNew] = glyphs.try_emplace(key);
        if (isNew && face) place->second = Rasterize(index, size, shift);
        return place->second;
    }

    void ForgetGlyphs() { glyphs.clear(); }

private:
    Glyph Rasterize(std::uint32_t index, int size, int shift)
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
            coverage.insert(coverage.end(), bitmap.buffer + row * bitmap.pitch,
                            bitmap.buffer + row * bitmap.pitch + width);
        Glyph glyph = GlyphPages::Add(width, height, coverage.data());
        glyph.Offset = Vector2(face->glyph->bitmap_left, -face->glyph->bitmap_top);
        return glyph;
    }

    FT_Face face = nullptr;
    std::unordered_map<std::uint64_t, Glyph> glyphs;
};

namespace
{
int generation = 0;

// All below is never destroyed, like the fonts themselves.
std::map<std::pair<std::string, int>, std::unique_ptr<FontFile>>& Files()
{
    static auto& files = *new std::map<std::pair<std::string, int>, std::unique_ptr<FontFile>>;
    return files;
}

void ForgetGlyphsIfMany(std::size_t mostPages)
{
    if (!GlyphPages::ClearIfMany(mostPages)) return;
    for (const auto& [path, file] : Files()) file->ForgetGlyphs();
    ++generation;
}

FontFile& Open(const std::string& path, int index)
{
    static const bool registered = [] {
        Application::AddStep(FrameStep::PlatformInput, [] { ForgetGlyphsIfMany(4); });
        Application::AddTrimmer([] { ForgetGlyphsIfMany(1); });
        return true;
    }();
    (void)registered;
    std::unique_ptr<FontFile>& file = Files()[{path, index}];
    if (!file) file = std::make_unique<FontFile>(path, index);
    return *file;
}

struct PatternDeleter
{
    void operator()(FcPattern* pattern) const { FcPatternDestroy(pattern); }
};
using FontPattern = std::unique_ptr<FcPattern, PatternDeleter>;

std::string TextOf(const FontPattern& pattern, const char* property)
{
    FcChar8* text = nullptr;
    if (!pattern || FcPatternGetString(pattern.get(), property, 0, &text) != FcResultMatch) return {};
    return reinterpret_cast<const char*>(text);
}

// The machine's nearest face with outlines; with the character, if one is given.
FontPattern Match(std::string_view family, bool isBold, char32_t character = 0)
{
    FontPattern wanted(FcPatternCreate());
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>(std::string(family).c_str()));
    FcPatternAddString(wanted.get(), FC_FAMILY, reinterpret_cast<const FcChar8*>("sans-serif"));
    FcPatternAddInteger(wanted.get(), FC_WEIGHT, isBold ? FC_WEIGHT_BOLD : FC_WEIGHT_REGULAR);
    FcPatternAddInteger(wanted.get(), FC_SLANT, FC_SLANT_ROMAN);
    FcPatternAddInteger(wanted.get(), FC_WIDTH, FC_WIDTH_NORMAL);
    FcPatternAddBool(wanted.get(), FC_OUTLINE, FcTrue);
    FcPatternAddBool(wanted.get(), FC_COLOR, FcFalse);
    if (character)
    {
        FcCharSet* characters = FcCharSetCreate();
        FcCharSetAddChar(characters, character);
        FcPatternAddCharSet(wanted.get(), FC_CHARSET, characters);
        FcCharSetDestroy(characters);
    }
    FcConfigSubstitute(nullptr, wanted.get(), FcMatchPattern);
    FcDefaultSubstitute(wanted.get());
    FcResult result{};
    return FontPattern(FcFontMatch(nullptr, wanted.get(), &result));
}

FontFile& OpenMatch(std::string_view family, bool isBold, char32_t character = 0)
{
    const FontPattern match = Match(family, isBold, character);
    int index = 0;
    if (match) FcPatternGetInteger(match.get(), FC_INDEX, 0, &index);
    return Open(TextOf(match, FC_FILE), index);
}
}

FontFace::FontFace(std::string_view family, bool isBold)
    : file(&OpenMatch(family, isBold)), isBold(isBold), lineHeight(file->LineHeight()), ascent(file->Ascent())
{}

const FontFace::Place& FontFace::Search(char32_t character) const
{
    Place& place = character < common.size() ? common[character] : others[character];
    if (place.Advance >= 0) return place;

    place = {file, file->Index(character), 0};
    // Control characters have neither a picture nor a width.
    if (character < ' ' || (character >= 0x7F && character < 0xA0)) return place;
    if (place.Index == 0)
    {
        FontFile& other = OpenMatch("sans-serif", isBold, character);
        if (const std::uint32_t index = other.Index(character)) place = {&other, index, 0};
    }
    place.Advance = place.File->Advance(place.Index);
    return place;
}

const Glyph& FontFace::Draw(char32_t character, float pixelSize, float penX) const
{
    static const Glyph none;
    const Place& place = Find(character);
    const int size = static_cast<int>(std::lround(pixelSize * 4));
    if (place.Advance <= 0 || size <= 0 || size > 4000) return none;

    // Small letters may begin between two pixels, else their distances look uneven. Large ones need it less.
    const int steps = pixelSize < 20 ? 4 : pixelSize < 40 ? 2 : 1;
    const int shift = static_cast<int>((penX - std::floor(penX)) * static_cast<float>(steps));
    return place.File->Draw(place.Index, size, std::min(shift, steps - 1) * 64 / steps);
}

const Font* Font::Find(std::string_view path)
{
    static auto& known = *new std::map<std::string, std::unique_ptr<Font>>;
    const std::string name(path.substr(path.rfind('/') + 1));
    const auto [place, isNew] = known.try_emplace(name);
    if (!isNew) return place->second.get();

    const FontPattern wanted(FcPatternCreate());
    FcPatternAddString(wanted.get(), FC_POSTSCRIPT_NAME, reinterpret_cast<const FcChar8*>(name.c_str()));
    FcObjectSet* properties = FcObjectSetBuild(FC_FAMILY, nullptr);
    FcFontSet* found = FcFontList(nullptr, wanted.get(), properties);
    FcObjectSetDestroy(properties);
    if (found && found->nfont > 0)
    {
        FcChar8* family = nullptr;
        if (FcPatternGetString(found->fonts[0], FC_FAMILY, 0, &family) == FcResultMatch)
            place->second = std::make_unique<Font>(reinterpret_cast<const char*>(family));
    }
    if (found) FcFontSetDestroy(found);
    return place->second.get();
}

const Font& Font::Default()
{
    static const Font& font = *new Font("Inter");
    return font;
}

int Font::Generation() { return generation; }

std::string FontAsset::AddCharacters(std::string_view characters) const
{
    std::string missing;
    for (std::size_t position = 0; position < characters.size();)
    {
        const char32_t character = ReadCharacter(characters, position);
        if (!Source->Face(false).Has(character)) AppendCharacter(missing, character);
    }
    return missing;
}
}
