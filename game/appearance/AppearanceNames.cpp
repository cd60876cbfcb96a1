#include "engine/text/Text.h"
#include "game/appearance/SettlerVisualRig.h"

#include <algorithm>

// The words in which a look is told to the player.
namespace Vantreth
{
namespace
{
constexpr const char* SkinNames[] = {"fair", "warm", "golden", "bronze", "deep", "rich", "dark"};
constexpr const char* HairNames[] = {"black",  "dark brown", "chestnut", "auburn", "sandy",
                                     "blonde", "crimson",    "charcoal", "silver"};
constexpr const char* EyeNames[] = {"brown", "green", "blue", "hazel", "grey"};
constexpr const char* HairStyleNames[] = {"cropped hair",    "long hair", "hair bun", "curls",
                                          "crest",           "ponytail",  "braids",   "side-swept hair",
                                          "textured fringe", "top knot"};
constexpr const char* ClothingDetailNames[] = {"plain frontier clothes", "a stitched shirt", "a contrast chest band",
                                               "a repaired shirt", "a soft collar"};
constexpr const char* AccessoryNames[] = {"", "scarf", "travel pack", "sash", "tool pouch", "keepsake necklace"};

template <std::size_t Count>
const char* Nearest(const char* const (&names)[Count], int index)
{
    return names[std::clamp(index, 0, static_cast<int>(Count) - 1)];
}
}

std::string SettlerVisualRig::SkinName(int index) { return Nearest(SkinNames, index); }
std::string SettlerVisualRig::HairName(int index) { return Nearest(HairNames, index); }
std::string SettlerVisualRig::EyeName(int index) { return Nearest(EyeNames, index); }
std::string SettlerVisualRig::HairStyleName(int style) { return Nearest(HairStyleNames, style); }
std::string SettlerVisualRig::ClothingDetailName(int style) { return Nearest(ClothingDetailNames, style); }
std::string SettlerVisualRig::AccessoryName(int style) { return Nearest(AccessoryNames, style); }

std::string SettlerVisualRig::IdentityAccentName(int style)
{
    return style == 0 ? "chest-band" : style == 1 ? "neck-wrap" : "cross-body";
}

std::string SettlerVisualRig::BodyBuildName(int bodyBuild)
{
    return bodyBuild == 0 ? "slender" : bodyBuild == 2 ? "sturdy" : "balanced";
}

std::string SettlerVisualRig::HeightName(float height)
{
    return height < 1.29f ? "petite" : height > 1.36f ? "tall" : "average height";
}

std::string SettlerVisualRig::LifeStageLookName(FamilyLifeStage lifeStage, float height)
{
    if (lifeStage == FamilyLifeStage::Toddler) return "toddler proportions";
    if (lifeStage == FamilyLifeStage::Child) return "child proportions";
    if (lifeStage == FamilyLifeStage::Teen) return "teenage proportions";
    return HeightName(height);
}

std::string SettlerVisualRig::PortraitIdentityLabel(int hairIndex, int eyeIndex, int accentStyle)
{
    const std::string label =
        HairName(hairIndex) + " hair / " + EyeName(eyeIndex) + " eyes / " + IdentityAccentName(accentStyle);
    if (label.size() <= PortraitIdentityMaximumCharacters) return label;
    const std::string cut = label.substr(0, PortraitIdentityMaximumCharacters);
    return cut.substr(0, cut.find_last_not_of(' ') + 1);
}
}
