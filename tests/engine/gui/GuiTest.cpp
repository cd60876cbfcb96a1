/*
 * Drives an immediate-mode page, alone and together with a UiDocument, through simulated taps,
 * typing and keys. The fixture creates the page and runs a frame before each test, and the tests
 * then compare the page's counters and texts with what the input should have done. They cover
 * clicks, depth, text fields, keyboard focus and the list of visible texts that scripts read.
 */
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/GuiScene.h"

#include "engine/core/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/VisibleText.h"

#include <algorithm>

using namespace Engine;

namespace
{
struct GuiPage : InterfaceFixture
{
    GuiScene& page = SceneObject::Create("page").Add<GuiScene>();
    // The base class is constructed first and then the page, so the interface is ready when this
    // first frame runs.
    GuiPage() { Frame(); }

    void Tap(const Rect& place) { Player::Tap({place.X + place.Width / 2, place.Y + place.Height / 2}); }
};
}

TEST_F(GuiPage, AButtonFiresOnceWhenItIsReleasedInside)
{
    Tap(page.OpenButton);
    EXPECT_EQ(page.Clicks, 1);
    EXPECT_EQ(page.Presses, 1);
    // Pressing here and lifting 160 further down is no click, and neither is a tap on BusyButton,
    // so the count stays at 1.
    Touch({400, 440});
    Lift({400, 600});
    Tap(page.BusyButton);
    EXPECT_EQ(page.Clicks, 1);
    // The edges on the left and above belong to it, the others do not.
    Player::Tap({page.OpenButton.X, page.OpenButton.Y});
    EXPECT_EQ(page.Clicks, 2);
    Player::Tap({page.OpenButton.Right(), page.OpenButton.Y});
    EXPECT_EQ(page.Clicks, 2);
}

TEST_F(GuiPage, TheSmallerDepthLiesInFrontOfEverything)
{
    UiDocument& document = SceneObject::Create("interface").Add<UiDocument>();
    int behind = 0;
    document.Root().OnClick([&] { ++behind; });
    Element& button = document.Root().Add<Element>();
    button.SetSize(1280, 720).OnClick([&] { ++behind; });
    GuiScene& front = SceneObject::Create("front").Add<GuiScene>();
    front.Depth = -10;
    // A frame follows each change of depth, so that the tap meets the new order.
    Frame();
    Tap(page.OpenButton);
    EXPECT_EQ(front.Clicks, 1);
    EXPECT_EQ(page.Clicks + behind, 0);
    front.Depth = 10;
    Frame();
    Tap(page.OpenButton);
    EXPECT_EQ(page.Clicks, 1);
    EXPECT_EQ(front.Clicks, 1);
    Player::Tap({20, 20});
    // Both the root and the element that fills it count into this variable, so 1 also shows that a
    // click is handled once and does not go on to the parent.
    EXPECT_EQ(behind, 1);
}

TEST_F(GuiPage, FieldsAreTypedIntoByName)
{
    // Without a focused field this text goes nowhere; the name checked below contains none of it.
    Type("nobody listens");
    Tap(page.NameField);
    EXPECT_EQ(Gui::FocusedName(), "name");
    EXPECT_TRUE(Input::IsTyping());
    PressKey(Key::End);
    PressKey(Key::Return);
    Type(" Ł");
    EXPECT_EQ(page.Name, "Zoë Ł") << "Enter selects only what nobody sees";
    // Selects the whole text, so what comes next replaces it. The field then keeps the first 24
    // characters.
    PressKey(Key::A, true);
    Type("A text of more than twenty-four characters");
    EXPECT_EQ(page.Name, "A text of more than twen");

    PressKey(Key::A, true);
    // Composed text stays provisional, so the page still has the old name. Moving the focus to
    // another field commits it in place of the selection.
    Compose("王");
    EXPECT_EQ(page.Name, "A text of more than twen");
    Tap(page.PasswordField);
    EXPECT_EQ(page.Name, "王") << "a word that is being composed is not lost";
    // Entering the password field selects all of it. End drops that selection, so the mark is
    // appended to "secret".
    PressKey(Key::End);
    Type("!");
    EXPECT_EQ(page.Password, "secret!");
    for (const VisibleText& text : VisibleTexts()) EXPECT_EQ(text.Text.find("secret"), std::string::npos);
    Tap(page.NameField);
    const Point hidden(page.PasswordField.X + 9, page.PasswordField.Y + 9);
    // Even a drag across part of the password leaves the whole of it selected, so typing replaces
    // it instead of inserting at a place that cannot be seen.
    Player::Touch(hidden);
    Player::Move(hidden + Point(9, 0));
    Player::Lift(hidden + Point(9, 0));
    Type("another");
    EXPECT_EQ(page.Password, "another") << "nobody sees what it would be added to";
    // Here Enter selects everything, unlike in the name field above, where the text stayed and was
    // added to.
    PressKey(Key::Return);
    Type("a third");
    EXPECT_EQ(page.Password, "a third");

    // A page that is gone lets go of the keyboard.
    page.Object().SetActive(false);
    Frame();
    EXPECT_EQ(Gui::FocusedName(), "");
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(GuiPage, AKeyboardIsEnough)
{
    // Sends only a repeated key down, as a platform does while a key stays pressed, with no
    // release.
    const auto hold = [this](Key key) {
        InputEvent event;
        event.Kind = InputKind::KeyDown;
        event.Key = key;
        event.IsRepeat = true;
        Input::Feed(event);
        Frame();
    };
    // First to a field, whose text the next word replaces.
    PressKey(Key::Tab);
    EXPECT_EQ(Gui::FocusedName(), "name");
    Type("Ada");
    PressKey(Key::Tab);
    EXPECT_EQ(Gui::FocusedName(), "password");
    PressKey(Key::Tab, false, true);
    // Stepping back with Tab selected the name again. Without End, "m" would replace "Ada" instead
    // of making "Adam".
    PressKey(Key::End);
    Type("m");
    EXPECT_EQ(page.Name, "Adam");

    // Enter in a field means the main button, once and not before the word is finished.
    Compose("王");
    // While a word is being composed, Enter belongs to the input method and must not press the
    // button.
    PressKey(Key::Return);
    EXPECT_EQ(page.Clicks, 0);
    Type("王");
    PressKey(Key::Return);
    EXPECT_EQ(page.Clicks, 1);
    hold(Key::Return);
    EXPECT_EQ(page.Clicks, 1);

    // The button that is locked is passed over, and whoever has reached another one means that.
    for (int i = 0; i < 3; ++i) PressKey(Key::Tab);
    EXPECT_EQ(Gui::FocusedName(), "");
    PressKey(Key::KeypadEnter);
    // This button adds ten and the main one adds one, so 11 tells which of them Enter reached.
    EXPECT_EQ(page.Clicks, 11);
    PressKey(Key::Tab);
    EXPECT_EQ(Gui::FocusedName(), "name") << "round and round";

    Compose("李");
    PressKey(Key::Escape);
    EXPECT_EQ(page.Name, "李") << "a word that is being composed is not lost";
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(GuiPage, ScriptsCanReadBothInterfaces)
{
    UiDocument& document = SceneObject::Create("interface").Add<UiDocument>();
    Element& row = document.Root().Add<Element>();
    // The click handler, though empty, is what makes the row a control that its texts report.
    row.SetAbsolute().SetLeft(40).SetTop(30).SetSize(100, 50).SetClips().OnClick([] {});
    // The labels need 40 + 20 + 40 in a row of 50. Without a shrink of 0 the layout could squeeze
    // them, and the second would no longer start at 60, below the clipped edge.
    row.Add<Label>("Resident 1").SetHeight(40).SetShrink(0);
    row.Add<Label>("scrolled away").SetHeight(40).SetMargin(Side::Top, 20);
    SetScreen(2560, 1440);
    Frame();
    const std::vector<VisibleText> texts = VisibleTexts();
    const auto find = [&](const std::string& text) {
        return std::find_if(texts.begin(), texts.end(), [&](const VisibleText& shown) { return shown.Text == text; });
    };
    ASSERT_NE(find("Resident 1"), texts.end());
    // The screen is twice 1280 by 720, so every measure doubles: left 40 becomes 80 and height 40
    // becomes 80. Box is the label's own place, Control that of the clickable row around it.
    EXPECT_EQ(find("Resident 1")->Box, (Rect{80, 60, 200, 80}));
    EXPECT_EQ(find("Resident 1")->Control, (Rect{80, 60, 200, 100}));
    EXPECT_EQ(find("scrolled away"), texts.end());
    ASSERT_NE(find("GOOGLE  /  COMING SOON"), texts.end());
    EXPECT_FALSE(find("GOOGLE  /  COMING SOON")->IsEnabled);
    EXPECT_TRUE(find("OPEN MY COLONY")->IsControl());
    EXPECT_FALSE(find("WELCOME BACK")->IsControl());
}
