#pragma once

#include "engine/text/Text.h"
#include "game/Engine.h"

#include <string_view>

// The colours of the game, and one shared material for each key. Nearly everything on screen is made of plain shapes,
// so its look lies here: words in the key (water, skin, metal, roof) decide how the surface takes the light.
namespace Engine
{
class Material;
}

namespace Vantreth
{
constexpr Color Hex(std::string_view rrggbb) { return ColorFromHex(rrggbb); }

struct VantrethPalette
{
    static constexpr Color Ink = Hex("16231F");
    static constexpr Color Cream = Hex("F4E9D4");
    static constexpr Color Gold = Hex("E9B44C");
    static constexpr Color Moss = Hex("688957");
    static constexpr Color Pine = Hex("365E42");
    static constexpr Color Water = Hex("347A88");
    static constexpr Color DeepWater = Hex("1D4557");
    static constexpr Color Stone = Hex("969C98");
    static constexpr Color Soil = Hex("806447");
    static constexpr Color Fertile = Hex("5C954C");
    static constexpr Color Locked = Hex("354640");
    static constexpr Color TerrainGrass = Hex("668557");
    static constexpr Color TerrainFertile = Hex("4E8B4D");
    static constexpr Color TerrainForest = Hex("4C7249");
    static constexpr Color TerrainRock = Hex("707B79");
    static constexpr Color TerrainLocked = Hex("31423C");
    static constexpr Color Ada = Hex("D88971");
    static constexpr Color Rowan = Hex("5D83A6");
    static constexpr Color SelectedResidentRim = Hex("F4D08A");

    // Looks of single residents that the player has picked out; set on their renderers, not on materials.
    static constexpr float FocusedPortraitExposure = 1.16f;
    static constexpr float FocusedPortraitSaturation = 1.08f;
    static constexpr float FocusedPortraitShadowFloor = 0.39f;
    static constexpr float FocusedPortraitRimStrength = 0.12f;
    static constexpr float SelectedResidentExposure = 1.12f;
    static constexpr float SelectedResidentSaturation = 1.09f;
    static constexpr float SelectedResidentShadowFloor = 0.35f;
    static constexpr float SelectedResidentRimStrength = 0.14f;

    // The one material of this key, for the life of the process. Only its first call decides about the colour.
    static Engine::Material& Material(std::string_view key, const Color& color);

    // On the land and the trees, 0..1; also on those that are yet to grow.
    static void LaySnow(float cover);
    static constexpr Color Snow = Hex("C9D4D1");
};
}
