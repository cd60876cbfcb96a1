#include "tests/support/GuiScene.h"

#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"

#include <cmath>

namespace Engine
{
namespace
{
constexpr Color Cream(1, 0.95f, 0.84f), Orange(1, 0.69f, 0.28f);

GuiStyle TextStyle(int size, const Color& color, bool isBold, TextAlignment alignment = TextAlignment::MiddleLeft)
{
    GuiStyle style = GuiStyle::Label();
    style.FontSize = size;
    style.IsBold = isBold;
    style.Alignment = alignment;
    style.Clips = true;
    style.SetTextColor(color);
    return style;
}
}

GuiScene::GuiScene() : picture(std::make_unique<Texture>(640, 360))
{
    std::vector<std::uint8_t> pixels;
    for (int row = 0; row < 360; ++row)
        for (int column = 0; column < 640; ++column)
        {
            const float x = static_cast<float>(column), y = static_cast<float>(row), sky = y / 360;
            const float ridge = 220 + 44 * std::sin(x * 0.015f) + 12 * std::sin(x * 0.105f);
            // With soft edges, since it is shown larger.
            Color color(0.1f + 0.4f * sky, 0.16f + 0.2f * sky, 0.26f);
            color = Blend(color, Cream, 28 - std::hypot(x - 480, y - 80));
            color = Blend(color, Color(0.06f, 0.11f, 0.1f), y - ridge);
            for (const float channel : {color.R, color.G, color.B, 1.0f})
                pixels.push_back(static_cast<std::uint8_t>(channel * 255));
        }
    picture->Update(pixels.data());
}

void GuiScene::Field(const Rect& place, const char* label, const char* name, std::string& text, bool isMasked)
{
    const bool isFocused = Gui::FocusedName() == name;
    const Rect row{place.X, place.Y - 22, place.Width, 18};
    Gui::Label(row, label, TextStyle(12, isFocused ? Orange : Color(0.78f, 0.82f, 0.75f), true));
    if (isFocused)
    {
        Gui::Label(row, "TYPING", TextStyle(12, Orange, true, TextAlignment::MiddleRight));
        Gui::Fill({place.X - 3, place.Y - 3, place.Width + 6, place.Height + 6}, Color(1, 0.65f, 0.25f, 0.8f));
    }
    Gui::Fill(place, {0.055f, 0.105f, 0.09f, 0.98f});
    GuiStyle style = GuiStyle::TextField();
    style.FontSize = 16;
    style.Padding = {14, 5, 14, 5};
    style.SetTextColor(Cream);
    style.SetBackground({0, 0, 0, 0});
    Gui::SetNextName(name);
    text = isMasked ? Gui::PasswordField(place, text, '*', 128, style) : Gui::TextField(place, text, 24, style);
}

void GuiScene::OnGui()
{
    Gui::SetDepth(Depth);
    if (Gui::Event().Kind == GuiEventKind::Press && Gui::Event().IsPrimary) ++Presses;
    const Rect screen{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    Gui::SetTint({1, 1, 1, Opacity});
    Gui::Image(screen, *picture, GuiFit::Cover);
    Gui::Fill(screen, {0.012f, 0.026f, 0.023f, 0.45f});
    Gui::Fill({355, 60, 570, 600}, {0.035f, 0.068f, 0.058f, 0.975f});
    Gui::Fill({355, 60, 5, 600}, {0.93f, 0.58f, 0.24f, 1});

    Gui::Label({390, 90, 500, 48}, "WELCOME BACK", TextStyle(30, Cream, true));
    GuiStyle body = TextStyle(15, {0.84f, 0.88f, 0.81f}, false, TextAlignment::UpperLeft);
    body.Wraps = true;
    Gui::Label(
        {390, 145, 500, 60},
        "One account protects your colony, purchases, settlers, and community profile on every supported device.",
        body);

    Field(NameField, "USERNAME OR VERIFIED EMAIL", "name", Name, false);
    Field(PasswordField, "PASSWORD", "password", Password, true);

    GuiStyle button = GuiStyle::Button();
    button.FontSize = 14;
    button.IsBold = true;
    button.SetBackground({0, 0, 0, 0});
    button.SetTextColor(Cream);
    Gui::Fill(OpenButton, {0.7f, 0.31f, 0.1f});
    Gui::Fill({OpenButton.X, OpenButton.Bottom() - 3, OpenButton.Width, 3}, Orange);
    if (Gui::MainButton(OpenButton, "OPEN MY COLONY", button)) ++Clicks;
    Gui::SetEnabled(false);
    Gui::Fill(BusyButton, {0.08f, 0.15f, 0.13f});
    if (Gui::Button(BusyButton, "GOOGLE  /  COMING SOON", button)) Clicks += 100;
    Gui::SetEnabled(true);
    if (Gui::Button({644, 488, 246, 43}, "A PLAIN BUTTON", GuiStyle::Button())) Clicks += 10;

    Gui::Image({390, 550, 120, 80}, *picture, GuiFit::Cover, Color::White());
    Gui::Image({520, 550, 120, 80}, *picture);
    Gui::Label({660, 550, 230, 80}, "An image covers its place in its own proportions, or is stretched into it.", body);
}
}
