#include "engine/draw/SurfaceValues.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
// The places are those that the shaders read; see assets/shaders/Surface.frag.
constexpr SurfaceProperty Properties[] = {
    {"_Color", 0, 4},
    {"_VertexColorStrength", 4, 1},
    {"_Exposure", 5, 1},
    {"_Saturation", 6, 1},
    {"_ShadowFloor", 7, 1},
    {"_RimColor", 8, 3},
    {"_RimStrength", 11, 1},
    {"_SurfaceDetail", 12, 1},
    {"_SpecularStrength", 13, 1},
    {"_SpecularPower", 14, 1},
    {"_Smoothness", 15, 1},
    {"_EmissionColor", 16, 3},
    {"_EmissionStrength", 19, 1},
    {"_GroundCoolTint", 20, 3},
    {"_GroundTintStrength", 23, 1},
    {"_GroundWarmTint", 24, 3},
    {"_TerrainSlopeTintStrength", 27, 1},
    {"_TerrainSlopeTint", 28, 3},
    {"_WaterRippleStrength", 31, 1},
    {"_WaterDeepColor", 32, 3},
    {"_WaterDepthTintStrength", 35, 1},
    {"_WaterHighlightColor", 36, 3},
    {"_WaterFresnelStrength", 39, 1},
    {"_WaterDetailRippleStrength", 40, 1},
    {"_WaterGlintStrength", 41, 1},
    {"_WaterShoreStrength", 42, 1},
    {"_SnowCover", 43, 1},
};
}

const SurfaceProperty* SurfaceProperty::Find(std::string_view name)
{
    const auto* found = std::find_if(std::begin(Properties), std::end(Properties),
                                     [&](const auto& entry) { return entry.Name == name; });
    return found == std::end(Properties) ? nullptr : found;
}

SurfaceValues::SurfaceValues()
{
    const Color white = Color::White();
    const auto set = [this](std::string_view name, const auto& value) {
        SurfaceProperty::Find(name)->Set(Numbers, value);
    };
    set("_Color", white);
    set("_RimColor", white);
    set("_WaterHighlightColor", white);
    set("_Exposure", 1.0f);
    set("_Saturation", 1.0f);
    set("_SpecularPower", 10.0f);
}

std::array<std::uint32_t, 4> SurfaceValues::Packed() const
{
    // The shaders know the ranges, too.
    constexpr struct
    {
        int Index;
        float Greatest;
    } parts[] = {{5, 2},      {6, 2},  {7, 1},    {11, 1}, {8, 1},  {9, 1},  {10, 1}, {3, 1},
                 {12, 0.25f}, {13, 1}, {14, 255}, {15, 1}, {16, 1}, {17, 1}, {18, 1}, {19, 2}};
    std::array<std::uint32_t, 4> packed{};
    for (std::size_t i = 0; i < std::size(parts); ++i)
    {
        float share = std::clamp(Numbers[parts[i].Index] / parts[i].Greatest, 0.0f, 1.0f);
        // Alpha matters to see-through surfaces alone, and snow lies only on the others.
        if (parts[i].Index == 3) share *= 1 - Numbers[43];
        packed[i / 4] |= static_cast<std::uint32_t>(std::lround(share * 255)) << (i % 4 * 8);
    }
    return packed;
}
}
