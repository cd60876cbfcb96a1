#include "tests/support/InterfaceScene.h"

#include "engine/core/Scene.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"

#include <cmath>

namespace Engine
{
namespace
{
constexpr Color PanelColor(0.045f, 0.078f, 0.069f, 0.93f), CardColor(0.075f, 0.135f, 0.113f, 0.97f);
constexpr Color ButtonColor(0.105f, 0.205f, 0.165f), EdgeColor(0.46f, 0.58f, 0.48f, 0.72f);
constexpr Color Cream(0.97f, 0.93f, 0.84f), Gold(0.93f, 0.71f, 0.33f), Muted(0.71f, 0.77f, 0.72f);

Element& AddPanel(Element& parent, const Rect& place)
{
    Element& panel = parent.Add<Element>();
    panel.SetAbsolute().SetLeft(place.X).SetTop(place.Y).SetSize(place.Width, place.Height);
    panel.SetBackground(PanelColor).SetBorders(1).SetBorderColors(EdgeColor).SetCornerRadius(9).SetClips();
    return panel.SetPaddings({16, 12, 16, 12});
}

Label& AddLabel(Element& parent, std::string_view text, float size, const Color& color, bool isBold = false)
{
    Label& label = parent.Add<Label>(text);
    label.SetFontSize(size).SetTextColor(color).SetBold(isBold).SetShrink(0).SetPickable(false);
    return label;
}
}

std::unique_ptr<Element> InterfaceScene::CreateButton(std::string_view caption, float width, float height)
{
    auto button = std::make_unique<Element>();
    button->SetSize(width, height).SetShrink(0).SetClips().SetBackground(ButtonColor).SetCornerRadius(7);
    button->SetBorders(1).SetBorder(Side::Bottom, 2).SetBorderColors({0.39f, 0.53f, 0.43f, 0.86f});
    button->SetTextColor(Cream).SetFontSize(14).SetBold().SetTextAlignment(TextAlignment::MiddleCenter);
    Label& label = button->Add<Label>(caption);
    label.SetShrinksToFit().SetAbsolute().SetLeft(0).SetTop(0).SetSize(Percent(100), Percent(100)).SetClips();
    label.SetPaddings({6, 3, 6, 3}).SetPickable(false);
    return button;
}

InterfaceScene::InterfaceScene() : Document(&SceneObject::Create("Interface").Add<UiDocument>())
{
    Element& root = Document->Root();
    root.SetPickable(false);
    CreateTopBar(root);
    CreateTexts(root);
    CreateLists(root);
    CreateFields(root);
}

InterfaceScene::~InterfaceScene() { Scene::Current().Clear(); }

void InterfaceScene::CreateTopBar(Element& root)
{
    Element& bar = AddPanel(root, {20, 18, 820, 54});
    bar.SetRow().SetAlignItems(Align::Center);
    for (const char* text : {"WOOD\n1.2K", "STONE\n860", "FOOD  ·  WATER\n12 · 9", "EMBERS\n0 → 3"})
    {
        Label& label = AddLabel(bar, text, 12, Cream, true);
        label.SetWidth(110).SetTextAlignment(TextAlignment::MiddleCenter).SetBorder(Side::Bottom, 3);
        label.SetBorderColors(text[0] == 'F' ? Gold : Color(0, 0, 0, 0));
    }
    Element& gauge = bar.Add<Element>();
    gauge.SetGrow(1).SetHeight(9).SetBackground(ButtonColor).SetMargins({12, 0, 12, 0});
    gauge.Add<Element>().SetSize(Percent(62.5f), 9).SetBackground(Gold);
    Element& button = bar.Add(CreateButton("CLICKED", 118, 33));
    Counter = &AddLabel(bar, "0", 14, Gold, true);
    Counter->SetMargin(Side::Left, 10);
    button.SetName("Count").OnClick([this] { Counter->SetText(std::to_string(++Clicks)); });
}

void InterfaceScene::CreateTexts(Element& root)
{
    Element& card = AddPanel(root, {20, 88, 400, 600});
    AddLabel(card, "EVERY SCRIPT, EVERY LENGTH", 22, Cream, true);
    AddLabel(card, "Zoë, Łucja and Søren met José at the café — “naïve”, they said… • 3 × 4 → 12", 14, Muted);
    AddLabel(card, "Иван и Ελένη, שלום, مرحبا, Đặng Thị Hương, 李小龍, さくら, 김민준, प्रिया, สมชาย", 15, Cream)
        .SetMargin(Side::Top, 8);
    AddLabel(
        card,
        "A long text wraps at its blanks, keeps  double  ones, and breaks inside a word only when that alone is too "
        "wide: Donaudampfschifffahrtsgesellschaftskapitänsmützenabzeichen.\n\nAn empty line counts.",
        13, Muted)
        .SetMargin(Side::Top, 8);
    Element& narrow = card.Add<Element>();
    narrow.SetRow().SetMargin(Side::Top, 10).SetWrap();
    for (const char* text : {"BUILD", "RESEARCH", "MANAGE\nSTORAGE", "TIME\n2×", "ASSIGN TO THE WORKSHOP"})
        narrow.Add(CreateButton(text, 86, 40)).SetMargin(Side::Right, 4).SetMargin(Side::Bottom, 4).OnClick([] {});
    narrow.Children()[1]
        ->SetBackground(Gold)
        .SetTextColor({0.07f, 0.1f, 0.09f})
        .SetBorderColors({1, 0.9f, 0.62f, 0.92f});

    Label& single = AddLabel(card, "One line that is far too long for its narrow place ends in three dots", 13, Cream);
    single.SetEllipsis().SetSingleLine().SetClips().SetMargin(Side::Top, 8);
    for (const TextAlignment alignment :
         {TextAlignment::UpperLeft, TextAlignment::MiddleLeft, TextAlignment::MiddleCenter, TextAlignment::UpperCenter})
    {
        Label& label = AddLabel(card, "Alignment\nof two lines", 11, Cream);
        label.SetTextAlignment(alignment).SetHeight(36).SetBackground(CardColor).SetMargin(Side::Top, 4);
    }

    picture = std::make_unique<Texture>(256, 128);
    std::vector<std::uint8_t> pixels;
    for (int row = 0; row < 128; ++row)
        for (int column = 0; column < 256; ++column)
        {
            const float x = static_cast<float>(column), y = static_cast<float>(row);
            Color color = Blend(Color(0.35f, 0.55f, 0.62f), Gold, (29 - std::hypot(x - 184, y - 40)) / 2);
            color = Blend(color, Color(0.3f, 0.47f, 0.33f), (y - 88 - 20 * std::sin(x * 0.03f)) / 2);
            for (const float channel : {color.R, color.G, color.B, 1.0f})
                pixels.push_back(static_cast<std::uint8_t>(channel * 255));
        }
    picture->Update(pixels.data());
    card.Add<Image>().SetTexture(picture.get()).SetHeight(60).SetMargin(Side::Top, 8).SetBackground(CardColor);
}

void InterfaceScene::CreateLists(Element& root)
{
    Element& panel = AddPanel(root, {440, 88, 400, 600});
    AddLabel(panel, "LISTS", 22, Cream, true);
    List = &panel.Add<ScrollView>();
    List->SetGrow(1).SetMargin(Side::Top, 8).SetName("List");
    for (int i = 1; i <= 30; ++i)
    {
        Element& row = List->Content().Add<Element>();
        row.SetRow().SetAlignItems(Align::Center).SetBackground(CardColor).SetMargin(Side::Bottom, 6);
        row.SetPaddings({10, 6, 10, 6}).SetBorder(Side::Left, 3).SetBorderColors(i % 3 ? EdgeColor : Gold);
        Label& text = AddLabel(row, Fill("Resident {0:00}{1}", i, i % 4 ? "" : " carries timber to the far stockpile"),
                               13, Cream);
        text.SetGrow(1).SetShrink(1);
        row.Add(CreateButton("CARE", 70, 30)).OnClick([this, i] { Clicks = 100 + i; });
    }
    Cards = &panel.Add<ScrollView>(ScrollView::Axis::Across);
    Cards->SetHeight(150).SetShrink(0).SetMargin(Side::Top, 12).SetName("Cards");
    for (const char* name : {"Shelter", "Stockpile", "Farm Plot", "Colony Hearth", "Wooden Gate"})
    {
        Element& card = Cards->Content().Add<Element>();
        card.SetSize(130, 140).SetShrink(0).SetMargin(Side::Right, 10).SetPaddings(10).SetBackground(CardColor);
        card.SetBorder(Side::Top, 8).SetBorderColors(Gold).SetClips().OnClick([this] { Clicks = 50; });
        AddLabel(card, name, 15, Cream, true);
        AddLabel(card, "Needs a roof: place it within two tiles of a Shelter, Stockpile, or wall.", 11, Muted)
            .SetMargin(Side::Top, 6);
    }
}

void InterfaceScene::CreateFields(Element& root)
{
    Element& panel = AddPanel(root, {860, 88, 400, 600});
    AddLabel(panel, "FIELDS", 22, Cream, true);
    NameField = &panel.Add<TextField>();
    NameField->SetMaximumLength(18).SetHeight(48).SetMargin(Side::Top, 8).SetFontSize(21).SetBorders(2);
    NameField->SetBorderColors(Gold).SetPaddings({15, 0, 15, 0}).SetName("Name");
    NameField->SetText("Zoë");
    PasswordField = &panel.Add<TextField>();
    PasswordField->SetMasked().SetHeight(42).SetMargin(Side::Top, 8).SetName("Password");
    PasswordField->SetText("secret");
    panel.Add<TextField>().SetTooltip("Friend's name or id").SetHeight(42).SetMargin(Side::Top, 8);

    Element& middle = panel.Add<Element>();
    middle.SetGrow(1).SetAlignItems(Align::Center).SetJustifyCenter();
    Label& toast =
        AddLabel(middle, "A message in the middle takes its text's width, at most the parent's, and wraps there.", 16,
                 Cream, true);
    toast.SetTextAlignment(TextAlignment::MiddleCenter).SetPaddings({14, 10, 14, 10}).SetBackground(CardColor);
    toast.SetBorders(1).SetBorder(Side::Bottom, 2).SetBorderColors(Gold).SetCornerRadius(9);

    Element& shifted = panel.Add<Element>();
    shifted.SetAbsolute().SetLeft(Percent(50)).SetBottom(16).SetShiftX(-0.5f).SetPaddings({12, 6, 12, 6});
    shifted.SetBackground(ButtonColor).SetCornerRadius(5);
    AddLabel(shifted, "Centred on its own width", 12, Muted);
}
}
