#pragma once

#include "engine/math/Color.h"
#include "engine/text/TextLines.h"

#include <array>
#include <optional>

// What an element of the interface can be told about its looks. Lengths are units of its document.
namespace Engine
{
struct Length
{
    enum class Kind : std::uint8_t
    {
        NotSet,
        Automatic,
        Units,
        Percent
    };

    float Value = 0;
    Kind Unit = Kind::NotSet;

    constexpr Length() = default;
    constexpr Length(float units) : Value(units), Unit(Kind::Units) {}
    constexpr Length(float value, Kind unit) : Value(value), Unit(unit) {}
    constexpr bool operator==(const Length&) const = default;

    constexpr bool IsGiven() const { return Unit >= Kind::Units; }
    constexpr bool IsUnits() const { return Unit == Kind::Units; }
    constexpr bool IsPercent() const { return Unit == Kind::Percent; }
    constexpr float Of(float whole) const { return IsPercent() ? Value * whole / 100 : Value; }
};

inline Rect Scaled(const Rect& box, float factor)
{
    return {box.X * factor, box.Y * factor, box.Width * factor, box.Height * factor};
}

// Of the parent's inner size; for absolute elements of all that lies within its border.
constexpr Length Percent(float value) { return {value, Length::Kind::Percent}; }
constexpr Length Automatic{0, Length::Kind::Automatic};

enum class Side
{
    Left,
    Top,
    Right,
    Bottom
};
// In the order of Side.
using Sides = std::array<float, 4>;

enum class Align : std::uint8_t
{
    // Automatic sizes fill the parent.
    Stretch,
    Start,
    Center,
    End
};

// All that the layout depends on. Width and height include border and padding.
struct BoxStyle
{
    std::array<Length, 4> Insets{};
    Length Width;
    Length Height;
    float MinHeight = 0;
    Sides Margins{};
    Sides Paddings{};
    Sides Borders{};
    float Grow = 0;
    float Shrink = 1;
    Align Items = Align::Stretch;
    // Along the flow: at the start, or in the middle.
    bool IsCentered = false;
    bool IsAbsolute = false;
    bool IsRow = false;
    bool Wraps = false;
    // Hides what lies outside, and may shrink below its content.
    bool Clips = false;
    // Units of the parent for each of its own.
    float Zoom = 1;

    bool operator==(const BoxStyle&) const = default;
};

// What is not set comes from the parent.
struct TextStyle
{
    std::optional<const Font*> Face;
    std::optional<float> Size;
    std::optional<bool> IsBold;
    std::optional<bool> IsSingleLine;
    std::optional<TextAlignment> Alignment;
    std::optional<Color> Ink;

    bool operator==(const TextStyle&) const = default;
};

struct PaintStyle
{
    Color Background{0, 0, 0, 0};
    std::array<Color, 4> BorderColors{};
    float CornerRadius = 0;
    float Opacity = 1;
    // By so many widths of its own; neither the layout nor the neighbours notice.
    float ShiftX = 0;

    bool operator==(const PaintStyle&) const = default;
};
}
