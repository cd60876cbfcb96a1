#pragma once

#include "engine/math/Color.h"

#include <array>
#include <cstdint>
#include <string_view>

// Everything that can be set on a surface, as the drawing device takes it: four numbers in a texel. The properties keep
// the names under which the rest of the program sets them.
namespace Engine
{
struct SurfaceValues
{
    static constexpr int Texels = 11;
    std::array<float, Texels * 4> Numbers{};

    SurfaceValues();
    bool operator==(const SurfaceValues&) const = default;

    // These two are known to each instance, the others only to the material.
    Color MainColor() const { return {Numbers[0], Numbers[1], Numbers[2], Numbers[3]}; }
    float VertexColorStrength() const { return Numbers[4]; }
    // What every surface has, a byte each: one read instead of four for each pixel.
    std::array<std::uint32_t, 4> Packed() const;
};

struct SurfaceProperty
{
    std::string_view Name;
    int Index;
    // 1 for a plain number, 3 or 4 for a colour.
    int Count;

    // None for an unknown name.
    static const SurfaceProperty* Find(std::string_view name);

    void Set(SurfaceValues& values, float value) const { values.Numbers[Index] = value; }
    void Set(SurfaceValues& values, const Color& color) const
    {
        values.Numbers[Index] = color.R;
        values.Numbers[Index + 1] = color.G;
        values.Numbers[Index + 2] = color.B;
        if (Count == 4) values.Numbers[Index + 3] = color.A;
    }
    float GetNumber(const SurfaceValues& values) const { return values.Numbers[Index]; }
    Color GetColor(const SurfaceValues& values) const
    {
        return {values.Numbers[Index], values.Numbers[Index + 1], values.Numbers[Index + 2],
                Count == 4 ? values.Numbers[Index + 3] : 1};
    }
};
}
