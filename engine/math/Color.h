#pragma once

// A colour in display values, 0..1 each, with straight alpha.
namespace Engine
{
struct Color
{
    float R = 0;
    float G = 0;
    float B = 0;
    float A = 0;

    constexpr Color() = default;
    constexpr Color(float r, float g, float b, float a = 1) : R(r), G(g), B(b), A(a) {}

    constexpr bool operator==(const Color&) const = default;
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    // Each seen through the other, like glass.
    constexpr Color operator*(const Color& other) const { return {R * other.R, G * other.G, B * other.B, A * other.A}; }

    static constexpr Color White() { return {1, 1, 1, 1}; }
    static constexpr Color Black() { return {0, 0, 0, 1}; }
};
}
