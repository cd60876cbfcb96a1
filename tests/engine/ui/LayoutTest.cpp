#include "engine/core/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "tests/engine/ui/InterfaceFixture.h"

using namespace Engine;

namespace
{
struct Layout : InterfaceFixture
{
    Layout() : document(SceneObject::Create("interface").Add<UiDocument>()), card(document.Root().Add<Element>())
    {
        card.SetAbsolute().SetLeft(100).SetTop(50);
    }

    // From the card's top left corner.
    void ExpectBox(const Element& element, const Rect& expected)
    {
        const Rect box = element.DocumentBox(), origin = card.DocumentBox();
        const Rect actual{box.X - origin.X, box.Y - origin.Y, box.Width, box.Height};
        const bool isEqual = std::abs(actual.X - expected.X) < 0.01f && std::abs(actual.Y - expected.Y) < 0.01f &&
                             std::abs(actual.Width - expected.Width) < 0.01f &&
                             std::abs(actual.Height - expected.Height) < 0.01f;
        EXPECT_TRUE(isEqual) << actual.X << ", " << actual.Y << ", " << actual.Width << ", " << actual.Height
                             << " instead of " << expected.X << ", " << expected.Y << ", " << expected.Width << ", "
                             << expected.Height;
    }

    UiDocument& document;
    Element& card;
};
}

TEST_F(Layout, AColumnStretchesGrowsAndCountsBordersIntoTheSize)
{
    card.SetSize(200, 300).SetPaddings(10).SetBorders(2);
    Element& first = card.Add<Element>();
    first.SetHeight(40).SetMargin(Side::Bottom, 5);
    Element& second = card.Add<Element>();
    second.SetGrow(1).SetMargins({3, 5, 3, 0});
    Element& half = second.Add<Element>();
    half.SetSize(Percent(50), Percent(100));
    Frame();
    ExpectBox(first, {12, 12, 176, 40});
    ExpectBox(second, {15, 62, 170, 226});
    ExpectBox(half, {15, 62, 85, 226});
}

TEST_F(Layout, NothingShrinksBelowItsContentUnlessItClips)
{
    card.SetSize(200, 100);
    Element& list = card.Add<Element>();
    list.SetHeight(90);
    Element& row = list.Add<Element>();
    row.SetHeight(70).SetShrink(0);
    Element& clipped = card.Add<Element>();
    clipped.SetHeight(60).SetClips();
    clipped.Add<Element>().SetHeight(60).SetShrink(0);
    Element& fixed = card.Add<Element>();
    fixed.SetHeight(20).SetShrink(0);
    Frame();
    ExpectBox(list, {0, 0, 200, 70});
    ExpectBox(clipped, {0, 70, 200, 10});
    ExpectBox(fixed, {0, 80, 200, 20});
}

TEST_F(Layout, RowsWrapIntoLinesAsHighAsTheirTallestChild)
{
    card.SetWidth(200).SetRow().SetWrap();
    Element* boxes[4];
    const float heights[] = {20, 30, 25, 10};
    for (int i = 0; i < 4; ++i)
    {
        boxes[i] = &card.Add<Element>();
        boxes[i]->SetSize(80, heights[i]).SetShrink(0).SetMargin(Side::Right, 10).SetMargin(Side::Bottom, 4);
    }
    Frame();
    ExpectBox(*boxes[1], {90, 0, 80, 30});
    ExpectBox(*boxes[2], {0, 34, 80, 25});
    ExpectBox(*boxes[3], {90, 34, 80, 10});
    ExpectBox(card, {0, 0, 200, 63});
}

TEST_F(Layout, AbsoluteElementsAreMeasuredFromInsideTheBorder)
{
    card.SetSize(200, 100).SetPaddings(20).SetBorders(5);
    Element& filled = card.Add<Element>();
    filled.Fill(10);
    Element& corner = card.Add<Element>();
    corner.SetAbsolute().SetRight(4).SetTop(6).SetSize(30, 20);
    Element& centred = card.Add<Element>();
    centred.SetAbsolute().SetLeft(Percent(50)).SetBottom(0).SetShiftX(-0.5f).SetSize(60, Percent(50));
    Frame();
    ExpectBox(filled, {15, 15, 170, 70});
    ExpectBox(corner, {161, 11, 30, 20});
    ExpectBox(centred, {70, 50, 60, 45});
}

TEST_F(Layout, AZoomedElementFillsItsPlaceWithFewerUnitsAndIsTouchedWhereItIsDrawn)
{
    card.SetSize(200, 100);
    Element& page = card.Add<Element>();
    page.Fill().SetZoom(0.5f);
    Element& button = page.Add<Element>();
    button.SetAbsolute().SetRight(20).SetBottom(40).SetSize(60, 30);
    Frame();
    EXPECT_EQ(page.ResolvedWidth(), 400);
    ExpectBox(page, {0, 0, 200, 100});
    ExpectBox(button, {160, 65, 30, 15});
    const Vector2 corner(100 + 160, 50 + 65);
    EXPECT_EQ(document.Pick(corner + Vector2(29, 14)), &button);
    EXPECT_EQ(document.Pick(corner + Vector2(31, 14)), &page);
}

TEST_F(Layout, TextTakesItsWidthAndWrapsAtTheParents)
{
    card.SetWidth(200).SetAlignItems(Align::Center);
    Label& small = card.Add<Label>("Toast");
    Label& large = card.Add<Label>("A message that is far too long to stand on a single line of this card");
    Label& stubborn = card.Add<Label>("A message that stays on its line whatever the width of the card");
    stubborn.SetSingleLine().SetMinHeight(42);
    Frame();
    const float line = Font::Default().Face(false).LineHeight() * 14;
    const Rect box = small.DocumentBox();
    EXPECT_LT(box.Width, 60);
    EXPECT_NEAR(box.X - 100 + box.Width / 2, 100, 0.01f);
    EXPECT_NEAR(large.ResolvedHeight(), 3 * line, 0.01f);
    EXPECT_LE(large.ResolvedWidth(), 200);
    EXPECT_EQ(stubborn.ResolvedHeight(), 42);
    EXPECT_NEAR(card.ResolvedHeight(), 4 * line + 42, 0.01f);
}

TEST_F(Layout, RunsOnlyAfterARealChange)
{
    card.SetSize(200, 100);
    Label& label = card.Add<Label>("12");
    label.SetSize(50, 20);
    Label& free = card.Add<Label>("12");
    Frame();
    const int before = document.LayoutCount();
    const auto layouts = [&] {
        Frame();
        return document.LayoutCount() - before;
    };

    card.SetSize(200, 100).SetBackground(Color::White());
    card.SetWidth(300);
    EXPECT_EQ(card.ResolvedWidth(), 300);
    card.SetWidth(200);
    label.SetText("A longer text in a box of a fixed size");
    free.SetText("13").SetTextColor(Color::Black());
    document.Root().SetDisplayed(false);
    EXPECT_EQ(layouts(), 0);
    document.Root().SetDisplayed(true);
    EXPECT_EQ(layouts(), 0);
    free.SetText("A text that needs several lines within a card that is only so wide");
    EXPECT_EQ(layouts(), 1);

    card.SetDisplayed(false);
    EXPECT_EQ(layouts(), 2);
    free.SetText("1");
    EXPECT_EQ(layouts(), 2);
    card.SetDisplayed(true);
    EXPECT_EQ(layouts(), 3);
    EXPECT_NEAR(free.ResolvedHeight(), Font::Default().Face(false).LineHeight() * 14, 0.01f);
}

TEST_F(Layout, TheReferenceSizeAlwaysFitsTheScreen)
{
    Frame();
    EXPECT_EQ(document.Scale(), 1);
    SetScreen(2048, 1536);
    Frame();
    EXPECT_FLOAT_EQ(document.Scale(), 1.6f);
    EXPECT_FLOAT_EQ(document.Root().ResolvedWidth(), 1280);
    EXPECT_FLOAT_EQ(document.Root().ResolvedHeight(), 960);
    EXPECT_EQ(document.PointAt({1024, 1536}), Vector2(640, 0));
}
