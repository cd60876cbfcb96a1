#include "engine/draw/MeshRenderer.h"
#include "engine/draw/TextureAssets.h"
#include "engine/math/Numbers.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/model/ImportedBody.h"

#include <map>

// Every resident of the same sex and tone shares one material for each kind of part; only the tints are its own.
namespace Vantreth
{
namespace
{
enum class PartKind
{
    FaceSkin,
    BodySkin,
    Eyes,
    Hair,
    Outfit
};

bool Has(const std::string& name, std::string_view word) { return name.find(word) != std::string::npos; }

// Parts of the same name on the same bone are one piece in several materials; the slot counts them.
PartKind KindOf(const std::string& name, int slot)
{
    if (Has(name, "resident_head")) return PartKind::FaceSkin;
    if (name == "eyes") return slot == 0 ? PartKind::Eyes : PartKind::Hair;
    if (Has(name, "eyebrow") || Has(name, "hair")) return PartKind::Hair;
    if (Has(name, "arms") && slot > 0) return PartKind::BodySkin;
    return PartKind::Outfit;
}

struct Paint
{
    std::string Name;
    std::string Picture;
};

Paint PaintOf(PartKind kind, bool isFemale, bool isDark)
{
    const std::string sex = isFemale ? "Female" : "Male", tone = isDark ? "Dark" : "";
    const std::string suffix = std::string(isFemale ? "_F" : "_M") + (isDark ? "_Dark" : "_Light");
    const std::string skin = "ResidentSkin" + sex + tone;
    switch (kind)
    {
    case PartKind::FaceSkin: return {"FaceSkin" + suffix, skin};
    case PartKind::BodySkin: return {"BodySkin" + suffix, isFemale ? skin : "ResidentBodySkinMale"};
    case PartKind::Eyes: return {"Eyes" + suffix, "ResidentEyes"};
    case PartKind::Hair: return {"Hair" + suffix, "ResidentHair" + sex};
    default: return {"Outfit" + suffix, "ResidentOutfit"};
    }
}

Material& MaterialOf(PartKind kind, bool isFemale, bool isDark)
{
    struct Made
    {
        std::shared_ptr<Texture> Picture;
        std::unique_ptr<Material> Look;
    };
    // Never destroyed: figures use them until the very end.
    static auto& all = *new std::map<std::string, Made>;
    const Paint paint = PaintOf(kind, isFemale, isDark);
    Made& made = all[paint.Name];
    if (made.Look) return *made.Look;

    made.Picture = FindTexture("Settlers/Textures/" + paint.Picture);
    made.Look = std::make_unique<Material>("ImportedResident_" + paint.Name);
    if (made.Picture) made.Look->SetTexture(made.Picture.get());
    made.Look->SetFloat("_Smoothness", 0.22f);
    if (kind == PartKind::FaceSkin || kind == PartKind::BodySkin)
    {
        const float glow = isDark ? 0.07f * 1.22f : 0.07f;
        made.Look->SetColor("_EmissionColor", {glow, 0.66f * glow, 0.5f * glow});
        made.Look->SetFloat("_EmissionStrength", 1);
    }
    return *made.Look;
}

Color GarmentColor(const std::string& name, int slot, const SettlerLook& look)
{
    const int variant = SettlerVisualRig::VisibleStyleVariantIndex(look.Seed), style = variant % 12;
    const Color contrast = SettlerVisualRig::EnsureGarmentContrast(variant + 31 * slot, look.Shirt, look.Jacket);
    const Color choices[] = {look.Shirt, look.Jacket, contrast, Blend(look.Shirt, look.Jacket, 0.5f)};
    if (Has(name, "foot") || Has(name, "boot")) return style >= 9 ? Blend(look.Boots, contrast, 0.22f) : look.Boots;
    if (Has(name, "leg") || Has(name, "trouser"))
        return style == 2 || style == 7 ? Blend(look.Trousers, look.Shirt, 0.28f) : look.Trousers;
    if (Has(name, "arm") || Has(name, "sleeve")) return choices[style % 4];
    return choices[(style + slot) % 4];
}

Color TintOf(PartKind kind, const std::string& name, int slot, const SettlerLook& look, bool isDark)
{
    const auto of = [](const auto& colors, int index) { return colors[static_cast<std::size_t>(index)]; };
    const Color white = Color::White();
    switch (kind)
    {
    case PartKind::Eyes: return Blend(white, of(SettlerVisualRig::EyeColors, look.Traits.Eye), 0.45f);
    case PartKind::Hair: return Blend(white, of(SettlerVisualRig::HairColors, look.Traits.Hair), 0.68f);
    case PartKind::Outfit: return Blend(white, GarmentColor(name, slot, look), 0.66f);
    default: return Blend(white, of(SettlerVisualRig::SkinTones, look.Traits.Skin), isDark ? 0.3f : 0.24f);
    }
}
}

void PaintImportedBody(const std::vector<Handle<MeshRenderer>>& parts, const SettlerLook& look)
{
    constexpr int LastLightSkin = 3;
    const bool isFemale = SettlerVisualRig::IsFemale(look.Seed), isDark = look.Traits.Skin > LastLightSkin;
    std::map<std::pair<const SceneObject*, std::string>, int> seen;
    for (MeshRenderer* part : parts)
    {
        const std::string& name = part->Object().LowerName();
        const int slot = seen[{part->Object().Parent(), name}]++;
        const PartKind kind = KindOf(name, slot);
        part->SetMaterial(&MaterialOf(kind, isFemale, isDark));
        part->SetColor(TintOf(kind, name, slot, look, isDark));
    }
}
}
