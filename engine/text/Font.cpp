#include "engine/text/Font.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/text/FontFile.h"
#include "engine/text/GlyphPages.h"
#include "engine/text/Text.h"

#include <fontconfig/fontconfig.h>

#include <cmath>
#include <map>

namespace Engine
{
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
    return place.Advance > 0 ? place.File->Draw(place.Index, pixelSize, penX) : none;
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
