/*
 * Tries the HUD's widget helpers on a live interface document: touch areas, colours, setters that
 * skip needless work, and typed text that survives a rebuild. The fixture supplies frames, taps
 * and typing; the tests build a few elements under the document's root, let a frame lay them out
 * and then read back boxes, colours, texts or the layout count. Elements that a page has cleared
 * must not be used again, which is why the last test looks its fields up anew at every use.
 */
#include "game/hud/shell/HudWidgets.h"
#include "engine/core/SceneObject.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudTypedTexts.h"
#include "tests/engine/ui/InterfaceFixture.h"

#include <cmath>

namespace Vantreth
{
namespace
{
using namespace HudWidgets;

class HudWidgetsTest : public InterfaceFixture
{
protected:
    // The order of these two members matters: the root is taken from the document, and members are
    // initialised in the order of their declaration.
    UiDocument& document = SceneObject::Create("Interface").Add<UiDocument>();
    Element& root = document.Root();
};

TEST_F(HudWidgetsTest, SmallButtonsAnswerThumbsAndLockedOnesNobody)
{
    Element& row = root.Add<Element>();
    // The row is as high as the button and clips its content, so a touch area that the row's edge
    // cuts off would fail the first tap.
    row.SetAbsolute().SetLeft(100).SetTop(100).SetSize(200, 30).SetClips();
    StableButton& button = row.Add(CreateButton("GO", 30, 30));
    EnsurePrimaryTouchTarget(&button, 30, 30);
    int clicks = 0;
    button.Clicked.Subscribe(button, [&] { ++clicks; });
    Frame();

    // The button covers x from 100 to 130. A tap 6.5 units left of it counts, one 7.5 units right
    // of it does not, and the button's own box keeps its 30 x 30.
    Tap({93.5f, 115});
    EXPECT_EQ(clicks, 1) << "also beyond the edge of a row that clips";
    Tap({137.5f, 115});
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(button.DocumentBox(), (Rect{100, 100, 30, 30}));

    // Disabling the row has to reach the button inside it; the tap hits the button's middle.
    SetEnabledIfChanged(&row, false);
    Tap({115, 115});
    EXPECT_EQ(clicks, 1);
}

// As WCAG measures it.
float Contrast(const Color& text, const Color& ground)
{
    // Turns a stored sRGB share into linear light, since luminance is a weighted sum of linear
    // shares.
    const auto light = [](float share) {
        return share <= 0.03928f ? share / 12.92f : std::pow((share + 0.055f) / 1.055f, 2.4f);
    };
    const auto luminance = [&](const Color& color) {
        return 0.2126f * light(color.R) + 0.7152f * light(color.G) + 0.0722f * light(color.B);
    };
    // Text may be translucent, so the colour that is really seen is mixed first: a share of 1 at
    // half alpha over 0 gives 0.5. The ground is taken as opaque.
    const auto mix = [&](float above, float below) { return below + (above - below) * text.A; };
    const Color seen{mix(text.R, ground.R), mix(text.G, ground.G), mix(text.B, ground.B), 1};
    // Expects text lighter than its ground; the other way round the ratio falls below 1. White on
    // black gives 1.05 / 0.05 = 21.
    return (luminance(seen) + 0.05f) / (luminance(ground) + 0.05f);
}

TEST_F(HudWidgetsTest, WhyAButtonIsLockedCanBeRead)
{
    StableButton& button = root.Add(CreateButton("TALK IN 15s", 150, 44));
    SetButtonOpen(&button, true);
    Frame();
    const float open = Contrast(button.ResolvedTextColor(), button.OwnPaint().Background);
    SetButtonLocked(&button);
    Frame();
    const float locked = Contrast(button.ResolvedTextColor(), button.OwnPaint().Background);
    // WCAG asks for at least 4.5 for text of normal size.
    EXPECT_GE(locked, 4.5f);
    EXPECT_LT(locked, open / 2) << "nobody takes it for an open one";
}

TEST_F(HudWidgetsTest, SettersWriteOnlyWhatHasChanged)
{
    Element& bar = root.Add<Element>();
    StableButton& button = root.Add(CreateButton("TIME", 75, 54));
    // Calls all the setters as a HUD refresh would and returns how many layouts the document has
    // made so far. Values equal to the last ones must not add to that number.
    const auto refresh = [&](float width, const char* caption) {
        SetPercentWidthIfChanged(&bar, width);
        SetPixelHeightIfChanged(&bar, 5);
        SetTextIfChanged(&button, caption);
        SetFontSizeIfChanged(&button, 12);
        SetDisplay(&button, true);
        Frame();
        return document.LayoutCount();
    };
    bar.SetWidth(50);
    const int layouts = refresh(50, "TIME");
    EXPECT_EQ(bar.OwnBox().Width, Percent(50)) << "50 units are not 50 percent";
    // A step of 0.04 percent is too small to be written, one of 0.2 costs exactly one layout.
    EXPECT_EQ(refresh(50.04f, "TIME"), layouts);
    EXPECT_EQ(refresh(50.2f, "TIME"), layouts + 1);
    EXPECT_EQ(refresh(50.2f, "PAUSED"), layouts + 1) << "a caption fits its button";
    EXPECT_EQ(button.Caption().Text(), "PAUSED");

    // An opaque gold ground gets the warm edge, the same gold at half alpha the ordinary one.
    SetButtonColors(&button, VantrethPalette::Gold, VantrethPalette::Ink);
    EXPECT_EQ(button.OwnPaint().BorderColors[0], HudColors::WarmEdgeColor);
    SetButtonColors(&button, VantrethPalette::Gold.WithAlpha(0.5f), VantrethPalette::Ink);
    EXPECT_EQ(button.OwnPaint().BorderColors[0], HudColors::ButtonEdgeColor);

    // The accent sits on the left, which is index 0 of the border colours. The state's colour must
    // reach the other sides, here index 1, without painting over it.
    button.SetAccentEdge(Side::Left, 6, VantrethPalette::Gold);
    SetTabState(&button, true);
    SetTabState(&button, false, true);
    EXPECT_EQ(button.OwnPaint().BorderColors[0], VantrethPalette::Gold) << "an accent outlives every state";
    EXPECT_EQ(button.OwnPaint().BorderColors[1], HudColors::LockedEdgeColor);
    EXPECT_FALSE(button.IsEnabled());

    // The first call reports a change even for 0 and an empty text; otherwise a display whose
    // first values equal the defaults would never be filled.
    HudShown<int, std::string> shown;
    EXPECT_TRUE(shown.Changes(0, ""));
    EXPECT_FALSE(shown.Changes(0, ""));
    EXPECT_TRUE(shown.Changes(0, "wood"));
}

TEST_F(HudWidgetsTest, WhatIsBeingTypedOutlivesTheRebuildOfItsPage)
{
    Element& page = root.Add<Element>();
    int changes = 0;
    const auto build = [&] {
        page.Clear();
        for (const char* role : {"Subject", "Message", "Password"})
        {
            TextField& field = page.Add<Element>().Add<TextField>();
            field.SetMasked(std::string_view(role) == "Password").SetTooltip(role).SetSize(300, 40);
            field.OnTextChanged([&](const std::string&) { ++changes; });
        }
    };
    // Looks the field up by its place, through the wrapper around it, because a rebuild replaces
    // all three.
    const auto field = [&](int index) -> TextField& {
        return static_cast<TextField&>(*page.Children()[static_cast<std::size_t>(index)]->Children()[0]);
    };
    build();
    field(0).SetTextSilently("The river");
    field(2).SetTextSilently("secret");
    field(1).Focus();
    Frame();
    Type("It has dried up");
    field(1).Select(3, 6);
    // Typing has raised the count; from here on it must stay at 0, since giving text back is not a
    // change made by the player.
    changes = 0;

    HudTypedTexts typed;
    typed.Note(page);
    build();
    typed.GiveBack(page);
    EXPECT_EQ(field(0).Text(), "The river");
    // The masked field comes back empty: a password is not kept over a rebuild.
    EXPECT_EQ(field(2).Text(), "");
    EXPECT_EQ(field(1).Anchor(), 3);
    EXPECT_EQ(field(1).Caret(), 6);
    EXPECT_TRUE(field(1).IsFocused());
    EXPECT_EQ(changes, 0);

    // Sent; the player goes on typing in one of them before the answer comes.
    const HudTypedTexts sent = HudTypedTexts::Sent({&field(0), &field(1)});
    // Typing replaces the selected letters 3 to 6, "has", and so makes "It will dried up". Nothing
    // notes this before the next build, so the test puts the text in again by hand below.
    Type("will");
    build();
    typed.GiveBack(page);
    field(1).SetTextSilently("It will dried up");
    // Forgetting clears a field that still holds what was sent, here the first one. The second has
    // changed since then and keeps its words.
    typed.Forget(sent, page);
    EXPECT_EQ(field(0).Text(), "");
    EXPECT_EQ(field(1).Text(), "It will dried up");
}
}
}
