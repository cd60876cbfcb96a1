#pragma once

#include "engine/math/Color.h"

#include <array>
#include <cstdint>
#include <span>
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

    void Set(std::span<float> numbers, float value) const { numbers[Index] = value; }
    void Set(std::span<float> numbers, const Color& color) const
    {
        numbers[Index] = color.R;
        numbers[Index + 1] = color.G;
        numbers[Index + 2] = color.B;
        if (Count == 4) numbers[Index + 3] = color.A;
    }
    float GetNumber(std::span<const float> numbers) const { return numbers[Index]; }
    Color GetColor(std::span<const float> numbers) const
    {
        return {numbers[Index], numbers[Index + 1], numbers[Index + 2], Count == 4 ? numbers[Index + 3] : 1};
    }
};
}
