#include "game/online/AccountScreenLook.h"

#include "engine/core/Time.h"
#include "engine/draw/TextureAssets.h"
#include "engine/math/Numbers.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr Color Cream(1, 0.95f, 0.84f);
constexpr Color Amber(1, 0.69f, 0.28f);
constexpr ButtonColors PrimaryColors{{0.7f, 0.31f, 0.1f}, {1, 0.69f, 0.28f}};

GuiStyle TextStyle(const Color& color, bool isBold, TextAlignment alignment, bool wraps = false)
{
    GuiStyle style = GuiStyle::Label();
    style.SetTextColor(color);
    style.IsBold = isBold;
    style.Alignment = alignment;
    style.Wraps = wraps;
    return style;
}

// The fill is drawn apart, so that the caption alone fades.
GuiStyle CaptionStyle()
{
    GuiStyle style = GuiStyle::Button();
    style.IsBold = true;
    style.Wraps = true;
    style.Padding = {8, 4, 8, 4};
    style.SetBackground({});
    style.SetTextColor(Cream);
    for (const GuiState state : {GuiState::Hover, GuiState::Active, GuiState::OnHover, GuiState::OnActive})
        style.SetTextColor(state, Color::White());
    // The one that the keyboard has reached.
    style.Backgrounds[static_cast<int>(GuiState::Focused)] = Amber.WithAlpha(0.3f);
    style.SetTextColor(GuiState::Focused, Color::White());
    return style;
}
}

float Wave(double speed, float height)
{
    return TriangleWave(static_cast<float>(std::fmod(Time::Real() * speed, 2 * height)), height);
}

AccountScreenLook::AccountScreenLook()
    : Backdrop(FindTexture("Art/VantrethLoadingBackdrop-v172")),
      Title(TextStyle({0.96f, 0.65f, 0.3f}, true, TextAlignment::MiddleLeft)),
      Heading(TextStyle(Cream, true, TextAlignment::MiddleLeft)),
      Body(TextStyle({0.84f, 0.88f, 0.81f}, false, TextAlignment::UpperLeft, true)),
      Label(TextStyle({0.78f, 0.82f, 0.75f}, true, TextAlignment::MiddleLeft)),
      ActiveLabel(TextStyle(Amber, true, TextAlignment::MiddleLeft)),
      Typing(TextStyle(Amber, true, TextAlignment::MiddleRight)),
      Small(TextStyle({0.65f, 0.72f, 0.66f}, true, TextAlignment::MiddleCenter)),
      Status(TextStyle({0.98f, 0.74f, 0.42f}, false, TextAlignment::UpperLeft, true)), Input(GuiStyle::TextField()),
      Primary(CaptionStyle()), Secondary(CaptionStyle()), Tab(CaptionStyle())
{
    Input.SetTextColor(Cream);
    Input.SetBackground({});
    Input.Padding = {14, 5, 14, 5};
    for (GuiStyle* style :
         {&Title, &Heading, &Body, &Label, &ActiveLabel, &Typing, &Small, &Status, &Input, &Primary, &Secondary, &Tab})
    {
        style->Face = Font::Find("Fonts/Inter-Regular");
        style->Clips = true;
    }
}

void AccountScreenLook::Begin(float newScale)
{
    scale = newScale;
    fields.clear();
    const std::pair<GuiStyle*, int> sizes[] = {{&Title, 12},       {&Heading, 30}, {&Body, 15},     {&Label, 10},
                                               {&ActiveLabel, 10}, {&Typing, 10},  {&Small, 9},     {&Status, 11},
                                               {&Input, 15},       {&Primary, 11}, {&Secondary, 9}, {&Tab, 10}};
    for (const auto& [style, size] : sizes) style->FontSize = RoundToInt(size * scale);
    Gui::SetCaret({1, 0.92f, 0.68f}, 0.8f);
    Gui::SetSelectionColor({0.96f, 0.58f, 0.22f, 0.5f});
}

void AccountScreenLook::FillButton(const Rect& place, const ButtonColors& colors, bool isEnabled)
{
    const Color fill = isEnabled ? colors.Fill : Blend(colors.Fill, {0.07f, 0.1f, 0.09f}, 0.58f);
    const Color accent = isEnabled ? colors.Accent : Blend(colors.Accent, {0.18f, 0.22f, 0.2f}, 0.68f);
    Gui::Fill(place, fill);
    Gui::Fill({place.X, place.Bottom() - 3, place.Width, 3}, accent);
}

bool AccountScreenLook::MainButton(const Rect& place, std::string_view caption, bool isEnabled) const
{
    FillButton(place, PrimaryColors, isEnabled);
    Gui::SetEnabled(isEnabled);
    const bool isPressed = Gui::MainButton(place, caption, Primary);
    Gui::SetEnabled(true);
    return isPressed;
}

bool AccountScreenLook::Button(const Rect& place, std::string_view caption, const GuiStyle& style,
                               const ButtonColors& colors, bool isEnabled) const
{
    FillButton(place, colors, isEnabled);
    Gui::SetEnabled(isEnabled);
    const bool isPressed = Gui::Button(place, caption, style);
    Gui::SetEnabled(true);
    return isPressed;
}

void AccountScreenLook::Field(const Rect& place, const char* label, const char* name, std::string& text,
                              int maximumLength, bool isPassword)
{
    const bool isFocused = Gui::FocusedName() == name;
    const float unit = place.Height / 61;
    const Rect row{place.X, place.Y, place.Width, 18 * unit};
    const Rect field{place.X, place.Y + 19 * unit, place.Width, 42 * unit};
    Gui::Label(row, label, isFocused ? ActiveLabel : Label);
    if (isFocused)
    {
        Gui::Label(row, "TYPING", Typing);
        const float frame = 3 * unit;
        Gui::Fill({field.X - frame, field.Y - frame, field.Width + 2 * frame, field.Height + 2 * frame},
                  {1, 0.65f, 0.25f, 0.68f + Wave(1.3, 0.32f)});
    }
    Gui::Fill(field, {0.055f, 0.105f, 0.09f, 0.98f});
    fields.push_back(field);
    Gui::SetNextName(name);
    text = isPassword ? Gui::PasswordField(field, text, '*', maximumLength, Input)
                      : Gui::TextField(field, text, maximumLength, Input);
}

bool AccountScreenLook::IsInField(const Vector2& point) const
{
    return std::any_of(fields.begin(), fields.end(), [&](const Rect& field) { return field.Contains(point); });
}
}
