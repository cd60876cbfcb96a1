#include "game/look/VantrethPalette.h"

#include "engine/draw/Material.h"
#include "engine/text/Text.h"
#include "game/look/VantrethVisualUtility.h"

#include <algorithm>
#include <initializer_list>
#include <memory>
#include <string>
#include <unordered_map>

namespace Vantreth
{
namespace
{
// The names under which the game asks for its shaders. They are known as soon as the program is loaded, so that models
// can be built before the first picture.
const bool ShadersAreRegistered = [] {
    Shaders::Register("Vantreth/LowPoly", Shader::LowPoly);
    Shaders::Register("Vantreth/Rooted", Shader::Rooted);
    Shaders::Register("Vantreth/SoftShadow", Shader::SoftShadow);
    Shaders::Register("Vantreth/Fire Particle", Shader::Fire);
    Shaders::Register("Vantreth/Smoke Particle", Shader::Smoke);
    Shaders::Register("Vantreth/Ground Glow", Shader::GroundGlow);
    return true;
}();

using Words = std::initializer_list<std::string_view>;

float Exposure(bool isTerrain, bool isWater, bool isNatural, bool isAnimal, bool isBuilding)
{
    return isTerrain ? 0.92f : isWater ? 0.96f : isNatural ? 0.93f : isAnimal ? 0.94f : isBuilding ? 1.04f : 1.0f;
}

float Saturation(bool isTerrain, bool isWater, bool isNatural, bool isAnimal, bool isBuilding)
{
    return isTerrain ? 1.18f : isWater ? 1.16f : isNatural ? 1.07f : isAnimal ? 1.06f : isBuilding ? 1.04f : 1.0f;
}

// Never destroyed: models use the materials until the very end.
std::unordered_map<std::string, std::unique_ptr<Engine::Material>>& Materials()
{
    static auto& materials = *new std::unordered_map<std::string, std::unique_ptr<Engine::Material>>;
    return materials;
}

float snowCover = 0;

// How much of the snow stays on what lies level: trees, roofs and cloth shed a part of it, fields and decks are
// trodden. The first line whose word the key holds decides.
struct SnowHold
{
    std::string_view Word;
    float Share;
};
constexpr SnowHold SnowHolds[] = {
    {"terrainsurface", 1},     {"treebark", 0.9f},      {"treeleaves", 0.9f},    {"roof", 0.8f},
    {"canopy", 0.8f},          {"canvas", 0.8f},        {"workshopmetal", 0.8f}, {"fallenlogbark", 0.8f},
    {"stonefaceted", 1},       {"stoneshadow", 1},      {"palisade", 0.85f},     {"defense", 0.85f},
    {"gatedarktimber", 0.85f}, {"gatetimber", 0.85f},   {"towerrail", 0.85f},    {"foundation", 0.85f},
    {"facadestone", 0.85f},    {"quarrypit", 0.1f},     {"quarry", 0.8f},        {"welltimber", 0.85f},
    {"wellstone", 0.7f},       {"wellwater", 0.45f},    {"barrelwater", 0.45f},  {"crop", 0.7f},
    {"cornerlog", 0.85f},      {"lumbercamplog", 0.7f}, {"farmborder", 0.8f},    {"farmsoil", 0.1f},
    {"farmrow", 0.5f},         {"smalldetail", 0.35f},  {"rockdetail", 0.8f},
};

void LaySnowOn(std::string_view key, Engine::Material& material)
{
    const std::string lowerKey = ToLower(key);
    for (const SnowHold& hold : SnowHolds)
        if (lowerKey.find(hold.Word) != std::string::npos)
        {
            material.SetFloat("_SnowCover", snowCover * hold.Share);
            return;
        }
}

// In every list the first line that applies decides.
void Tune(Engine::Material& material, std::string_view mixedCaseKey, const Color& color)
{
    const std::string key = ToLower(mixedCaseKey);
    const auto has = [&](Words words) {
        return std::any_of(words.begin(), words.end(),
                           [&](std::string_view word) { return key.find(word) != std::string::npos; });
    };

    const bool isWater = has({"water", "ripple", "glint"});
    const bool isTerrain = has({"terrainsurface"});
    const bool isNatural = has({"treebark", "treeleaves", "stonefaceted", "stoneshadow", "stonequartz"});
    const bool isAnimal = has({"chicken", "rabbit", "deer", "tiger", "boar", "animaleye", "antler"});
    const bool isFace = has({"eye", "pupil", "nose", "nostril", "mouth"});
    const bool isSkin = has({"skindetailed"});
    const bool isHair = has({"hairdetailed"});
    const bool isClothing = has({"shirtdetailed", "jacketdetailed", "trouserdetailed", "bootdetailed"});
    const bool isMetal = has({"metal", "iron", "blade", "tool"});
    const bool isBuilding =
        has({"building", "shelter", "workshop", "clinic", "kitchen", "roof", "timber", "palisade", "gate"});

    material.SetFloat("_Smoothness", 0.05f);

    material.SetFloat("_RimStrength", has({"terrain", "grass", "soil"})      ? 0.025f
                                      : isSkin                               ? 0.052f
                                      : isHair                               ? 0.062f
                                      : has({"water", "glass", "lantern"})   ? 0.13f
                                      : has({"eye", "mouth", "pupil"})       ? 0.035f
                                      : has({"threat", "alert", "selected"}) ? 0.16f
                                                                             : 0.075f);
    material.SetColor("_RimColor", has({"threat", "alert"}) ? Hex("F4B45F") : Hex("D8E2D7"));

    material.SetFloat("_ShadowFloor", isFace || isSkin || has({"window", "lantern"}) ? 0.3f
                                      : isHair                                       ? 0.23f
                                      : isClothing                                   ? 0.24f
                                      : isBuilding                                   ? 0.245f
                                                                                     : 0.19f);

    material.SetFloat("_SurfaceDetail", has({"terrain", "grass", "soil", "rock"}) ? 0.055f
                                        : isSkin                                  ? 0.006f
                                        : isClothing                              ? 0.018f
                                        : isWater                                 ? 0.025f
                                                                                  : 0.012f);

    material.SetFloat("_GroundTintStrength", isTerrain ? 0.13f : 0);
    if (isTerrain)
    {
        material.SetColor("_GroundCoolTint", Hex("556B4C"));
        material.SetColor("_GroundWarmTint", Hex("846B4F"));
    }

    if (has({"treeleaves"})) material.SetFloat("_VertexColorStrength", 1);
    // What stands in a vessel lies in its shade.
    const bool isDrawnWater = has({"wellwater", "barrelwater"});
    material.SetFloat("_Exposure",
                      isDrawnWater ? 0.75f : Exposure(isTerrain, isWater, isNatural, isAnimal, isBuilding));
    // A low sun would turn bark brick red.
    material.SetFloat("_Saturation", has({"treebark"}) || isDrawnWater
                                         ? 0.78f
                                         : Saturation(isTerrain, isWater, isNatural, isAnimal, isBuilding));

    material.SetFloat("_SpecularStrength", isSkin                                ? 0.1f
                                           : isHair                              ? 0.07f
                                           : isWater                             ? 0.34f
                                           : isAnimal                            ? 0.055f
                                           : isFace                              ? 0.2f
                                           : isMetal || has({"glass", "window"}) ? 0.26f
                                                                                 : 0.035f);
    material.SetFloat("_SpecularPower", isSkin || isHair ? 18.0f : isWater ? 24.0f : isFace || isMetal ? 18.0f : 10.0f);

    if (has({"flame", "ember", "fireglow", "firespark"}))
    {
        material.SetColor("_EmissionColor", color);
        material.SetFloat("_EmissionStrength", has({"flame"}) ? 1.45f : has({"spark"}) ? 1.2f : 0.72f);
    }
    if (has({"windowwarm", "occupiedwindow", "lanternglow", "studyglow"}))
    {
        material.SetColor("_EmissionColor", color);
        material.SetFloat("_EmissionStrength", 0.6f);
    }
}
}

Engine::Material& VantrethPalette::Material(std::string_view key, const Color& color)
{
    std::unique_ptr<Engine::Material>& material = Materials()[std::string(key)];
    if (material) return *material;

    const bool isRooted = key.starts_with("TreeBark_") || key.starts_with("Stone");
    const Shader* shader = Shaders::Find(isRooted ? "Vantreth/Rooted" : "Vantreth/LowPoly");
    material =
        std::make_unique<Engine::Material>("Vantreth_" + std::string(key), shader ? *shader : Shader::Error, color);
    Tune(*material, key, color);
    LaySnowOn(key, *material);
    return *material;
}

void VantrethPalette::LaySnow(float cover)
{
    if (snowCover == cover) return;
    snowCover = cover;
    for (const auto& [key, material] : Materials()) LaySnowOn(key, *material);
    VantrethVisualUtility::LaySnow(cover);
}
}
