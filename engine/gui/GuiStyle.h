#pragma once

#include "engine/text/TextLines.h"

#include <array>

// The look of a control of the immediate GUI: a plain value, copied from a base and changed.
namespace Engine
{
enum class GuiState
{
    Normal,
    Hover,
    Active,
    Focused,
    // The same four for controls that are switched on.
    OnNormal,
    OnHover,
    OnActive,
    OnFocused
};

struct GuiStyle
{
    // None for the default font.
    const Font* Face = nullptr;
    // Pixels.
    int FontSize = 13;
    bool IsBold = false;
    bool Wraps = false;
    bool Clips = false;
    TextAlignment Alignment = TextAlignment::UpperLeft;
    // Left, top, right, bottom.
    std::array<float, 4> Padding{};
    // By GuiState. A background without alpha is none.
    std::array<Color, 8> TextColors;
    std::array<Color, 8> Backgrounds;

    void SetTextColor(const Color& color) { TextColors.fill(color); }
    void SetTextColor(GuiState state, const Color& color) { TextColors[static_cast<int>(state)] = color; }
    void SetBackground(const Color& color) { Backgrounds.fill(color); }

    static GuiStyle Label();
    static GuiStyle Button();
    static GuiStyle TextField();
};
}
