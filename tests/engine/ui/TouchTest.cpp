#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"
#include "tests/engine/ui/InterfaceFixture.h"
#include "tests/support/InterfaceScene.h"

#include <random>
#include <utility>

using namespace Engine;

namespace
{
struct Touching : InterfaceFixture
{
    InterfaceScene scene;
    Touching() { Frame(); }
    Element& Root() { return scene.Document->Root(); }
    static Vector2 Middle(const Element& element)
    {
        const Rect box = element.DocumentBox();
        return {box.X + box.Width / 2, box.Y + box.Height / 2};
    }
    void Tap(const Element& element) { Player::Tap(Middle(element)); }
};

// Answers up to 10 units outside its box.
struct GrownButton : Element
{
    GrownButton() { SetSize(20, 20).SetClips().SetShrink(0); }
    bool Contains(const Vector2& point) const override
    {
        return point.x >= -10 && point.y >= -10 && point.x < 30 && point.y < 30;
    }
};
}

TEST_F(Touching, ATapClicksAndTheWorldNeverHearsOfIt)
{
    const Element& button = *Root().Find("Count");
    Touch(Middle(button));
    EXPECT_TRUE(Input::Touches().at(0).BeganOverUi);
    Lift(Middle(button));
    EXPECT_EQ(scene.Counter->Text(), "1");

    // Away from the button the release does nothing; a tap beside everything belongs to the world.
    Touch(Middle(button));
    Lift({30, 300});
    EXPECT_EQ(scene.Clicks, 1);
    Touch({1270, 30});
    EXPECT_FALSE(Input::Touches().at(0).BeganOverUi);
    Lift({1270, 30});

    Root().Find("Count")->SetEnabled(false);
    Touch(Middle(button));
    EXPECT_TRUE(Input::Touches().at(0).BeganOverUi);
    Lift(Middle(button));
    EXPECT_EQ(scene.Clicks, 1);
}

TEST_F(Touching, AFingerThatOnlyRestsLeavesTheButtonsToTheOthers)
{
    const Vector2 button = Middle(*Root().Find("Count")), land(1270, 30), title = Middle(*scene.Counter);
    for (const Vector2& rest : {land, title})
    {
        Touch(rest, 3);
        for (int taps = 1; taps <= 2; ++taps)
        {
            Player::Tap(button);
            EXPECT_EQ(scene.Clicks, taps);
        }
        Lift(rest, 3);
        EXPECT_EQ(std::exchange(scene.Clicks, 0), 2);
    }
    // Also where both come at once.
    for (const int finger : {3, 0})
    {
        InputEvent press;
        press.Kind = InputKind::Press;
        press.Finger = finger;
        const Vector2 place = finger == 3 ? land : button;
        press.Position = {place.x, static_cast<float>(Screen::Height()) - place.y};
        Input::Feed(press);
    }
    Frame();
    Frame();
    Lift(button);
    EXPECT_EQ(std::exchange(scene.Clicks, 0), 1);
    Lift(land, 3);

    // One that presses a button, types or draws a list keeps them.
    const Vector2 list = Middle(*scene.List);
    for (const Vector2& busy :
         {Middle(*scene.List->Content().Children()[2]->Children()[1]), Middle(*scene.NameField), list})
    {
        Touch(busy, 3);
        if (busy == list) Move(busy - Vector2(0, 40), 3);
        Player::Tap(button);
        EXPECT_EQ(scene.Clicks, 0);
        Move({1270, 600}, 3);
        Lift({1270, 600}, 3);
    }
    EXPECT_EQ(scene.Clicks, 0);
}

TEST_F(Touching, AThumbThatRestsOnAButtonPressesNothingAfterTheOtherHasDoneSomething)
{
    const Vector2 button = Middle(*Root().Find("Count")), land(1270, 30), list = Middle(*scene.List);
    const Vector2 other = Middle(*scene.List->Content().Children()[2]->Children()[1]);
    for (const Vector2& place : {land, other})
        for (const double pause : {0.5, 0.0})
        {
            Touch(button, 3);
            Play(pause);
            Player::Tap(place);
            Play(0.5 - pause);
            Lift(button, 3);
            EXPECT_EQ(scene.Clicks, 0) << pause;
        }
    // It leaves the lists to the other.
    Touch(other, 3);
    Play(0.5);
    for (const float offset : {100, 200})
    {
        Drag(list, list - Vector2(0, 100));
        EXPECT_NEAR(scene.List->ScrollOffset(), offset, 0.01f);
    }
    Lift(other, 3);
    EXPECT_EQ(scene.Clicks, 0);

    // Two quick taps are one after the other.
    Touch(button, 3);
    Touch(land);
    Lift(button, 3);
    Lift(land);
    EXPECT_EQ(scene.Clicks, 1);
}

TEST_F(Touching, TwoFingersThatDrawPressNothing)
{
    const Vector2 button = Middle(*Root().Find("Count")), land(1270, 30);
    for (const bool isButtonFirst : {false, true})
    {
        Touch(isButtonFirst ? button : land, isButtonFirst ? 0 : 1);
        Touch(isButtonFirst ? land : button, isButtonFirst ? 1 : 0);
        for (const float way : {4, 30, 60}) Move(land - Vector2(way, 0), 1);
        Lift(button);
        Lift(land - Vector2(60, 0), 1);
        EXPECT_EQ(scene.Clicks, 0) << isButtonFirst;
    }
}

TEST_F(Touching, HoweverFingersComeAndGoNothingIsPressedTwiceOrStaysPressed)
{
    Element& button = *Root().Find("Count");
    int presses = 0;
    button.OnClick([&] { ++presses; });
    const Vector2 places[] = {Middle(button),
                              Middle(button),
                              Middle(*scene.Counter),
                              Middle(*scene.NameField),
                              Middle(*scene.Cards),
                              Middle(*scene.List),
                              {1270, 30},
                              {1270, 600}};
    struct
    {
        Vector2 Start{0, 0}, Place{0, 0};
        bool IsDown = false;
    } fingers[4];
    std::mt19937 random(58);
    const auto draw = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    for (int step = 0; step < 4000; ++step)
    {
        SCOPED_TRACE(step);
        const int number = draw(4), act = draw(20);
        auto& finger = fingers[number];
        const int before = presses;
        bool mayPress = false;
        if (!finger.IsDown)
        {
            finger = {places[draw(8)], {}, true};
            Touch(finger.Place = finger.Start, number);
        }
        else if (act < 8) Move(finger.Place += Vector2(draw(9) - 4, draw(9) - 4), number);
        else if (act < 11) Move(finger.Place = places[draw(8)], number);
        else if (act < 19)
        {
            mayPress = button.DocumentBox().Contains(finger.Start) && button.DocumentBox().Contains(finger.Place);
            finger.IsDown = false;
            Lift(finger.Place, number);
        }
        else
        {
            Input::ReleaseAll();
            Frame();
            for (auto& each : fingers) each.IsDown = false;
            EXPECT_FALSE(UiDocument::IsPressing());
        }
        ASSERT_LE(presses - before, mayPress ? 1 : 0);
    }
    EXPECT_GT(presses, 50);
    for (int number = 0; number < 4; ++number)
        if (fingers[number].IsDown) Lift({1270, 30}, number);
    Frame();
    EXPECT_TRUE(Input::Touches().empty());
    EXPECT_FALSE(UiDocument::IsPressing());
    presses = 0;
    Tap(button);
    EXPECT_EQ(presses, 1);
}

TEST_F(Touching, ADragScrollsAndCancelsThePressBelowIt)
{
    const Vector2 button = Middle(*scene.List->Content().Children()[2]->Children()[1]);
    Drag(button, button + Vector2(0, -8));
    EXPECT_EQ(scene.Clicks, 103);
    Drag(button, button + Vector2(0, -100));
    EXPECT_EQ(scene.Clicks, 103);
    EXPECT_NEAR(scene.List->ScrollOffset(), 100, 0.01f);

    // A stroke across a list that has no more to show there may end on the same card.
    const Vector2 card = Middle(*scene.Cards->Content().Children()[1]);
    Drag(card, card + Vector2(0, 45));
    EXPECT_EQ(scene.Clicks, 103);
    Drag(card, card + Vector2(0, 25));
    EXPECT_EQ(std::exchange(scene.Clicks, 103), 50);

    // What is scrolled out cannot be touched: there stands the title.
    Tap(*scene.List->Content().Children()[1]->Children()[1]);
    EXPECT_EQ(scene.Clicks, 103);

    Drag({640, 300}, {640, 700});
    EXPECT_EQ(scene.List->ScrollOffset(), 0);
    Drag(Middle(*scene.Cards), Middle(*scene.Cards) - Vector2(2000, 0));
    EXPECT_NEAR(scene.Cards->ScrollOffset(), 5 * 140 - scene.Cards->ResolvedWidth(), 0.01f);

    InputEvent wheel;
    wheel.Kind = InputKind::Wheel;
    // For a card of the widest list.
    wheel.Wheel = -3;
    wheel.Position = {640, 400};
    Input::Feed(wheel);
    Frame();
    EXPECT_GT(scene.List->ScrollOffset(), 282);
    EXPECT_EQ(Input::Wheel(), 0);
}

TEST_F(Touching, NoListFollowsTheMouseAfterTheWindowWasLeft)
{
    const Vector2 place = Middle(*scene.List);
    Touch(place, InputEvent::Mouse);
    Move(place - Vector2(0, 50), InputEvent::Mouse);
    const float offset = scene.List->ScrollOffset();
    EXPECT_GT(offset, 0);
    // Nobody hears that the button comes up elsewhere.
    Input::ReleaseAll();
    Frame();
    Move(place - Vector2(0, 150), InputEvent::Mouse);
    EXPECT_EQ(scene.List->ScrollOffset(), offset);
}

TEST_F(Touching, AMouseDrawsAListsBarWhereItGoes)
{
    const Rect box = scene.List->DocumentBox();
    const Vector2 bar(box.Right() - 4, box.Y + 10);
    Touch(bar, InputEvent::Mouse);
    Move(bar + Vector2(0, 40), InputEvent::Mouse);
    const float offset = scene.List->ScrollOffset();
    EXPECT_GT(offset, 40);
    // Held beyond its end it waits there until the mouse has come back.
    Move({bar.x, box.Bottom() + 100}, InputEvent::Mouse);
    EXPECT_EQ(scene.List->ScrollOffset(), scene.List->FurthestOffset());
    Move(bar + Vector2(0, 40), InputEvent::Mouse);
    EXPECT_NEAR(scene.List->ScrollOffset(), offset, 0.01f);
    Lift(bar + Vector2(0, 40), InputEvent::Mouse);

    // Beside its end, too.
    scene.List->SetScrollOffset(0);
    const Vector2 beside(bar.x, box.Bottom() - 60);
    Touch(beside, InputEvent::Mouse);
    Move(beside + Vector2(0, 40), InputEvent::Mouse);
    EXPECT_NEAR(scene.List->ScrollOffset(), offset, 0.01f);
    Lift(beside + Vector2(0, 40), InputEvent::Mouse);

    // A finger means the list itself.
    scene.List->SetScrollOffset(0);
    Drag(bar + Vector2(0, 100), bar);
    EXPECT_NEAR(scene.List->ScrollOffset(), 100, 0.01f);
}

TEST_F(Touching, ASecondTapPressesNothingAndWhoeverDrawsFromThereHasDoneWithTheFirst)
{
    const Vector2 button = Middle(*scene.List->Content().Children()[2]->Children()[1]);
    Player::Tap(button);
    TapGuard::Begin(30, 0.5);
    EXPECT_EQ(std::exchange(scene.Clicks, 0), 103);
    // Each of them still means the first, also if it slips or is held for long.
    for (const float slip : {0, 8, 25})
    {
        Play(0.4);
        Drag(button, button + Vector2(slip, 0));
    }
    Play(0.4);
    Touch(button);
    Play(1);
    Lift(button);
    Play(0.4);
    Player::Tap(button);
    EXPECT_EQ(scene.Clicks, 0);

    Drag(button, button - Vector2(0, 100));
    EXPECT_NEAR(scene.List->ScrollOffset(), 100, 0.01f);
    Drag(button, button + Vector2(0, 100));
    Player::Tap(button);
    EXPECT_EQ(std::exchange(scene.Clicks, 0), 103);

    TapGuard::Begin(30, 0.5);
    Play(0.6);
    Player::Tap(button);
    EXPECT_EQ(scene.Clicks, 103) << "that is a tap of its own";
}

TEST_F(Touching, ASecondTapLeavesFieldsAlone)
{
    TextField& field = *scene.NameField;
    Element& rename = *Root().Find("Count");
    rename.OnClick([&] {
        field.Focus();
        TapGuard::Begin(30, 0.5);
    });
    Tap(rename);
    Tap(rename);
    EXPECT_TRUE(field.IsFocused());
    Type("x");
    EXPECT_EQ(field.Text(), "xZoë");
    // Elsewhere one has finished typing.
    Player::Tap({30, 300});
    EXPECT_FALSE(field.IsFocused());

    // It has come up under the finger.
    field.SetDisplayed(false);
    Frame();
    const Vector2 place = Middle(field);
    Player::Tap(place);
    TapGuard::Begin(30, 0.5);
    field.SetDisplayed(true);
    Frame();
    Drag(place, place + Vector2(25, 0));
    EXPECT_FALSE(field.IsFocused());
}

TEST_F(Touching, AListThatIsThrownGlidesOnUntilItIsTouched)
{
    const Vector2 button = Middle(*scene.List->Content().Children()[5]->Children()[1]);
    Drag(button, button - Vector2(0, 60), false);
    const float thrown = scene.List->ScrollOffset();
    for (int i = 0; i < 6; ++i) Frame();
    const float gliding = scene.List->ScrollOffset();
    EXPECT_GT(gliding, thrown + 20);
    Player::Tap(button);
    EXPECT_EQ(scene.Clicks, 0);
    const float stopped = scene.List->ScrollOffset();
    for (int i = 0; i < 10; ++i) Frame();
    EXPECT_EQ(scene.List->ScrollOffset(), stopped);

    // Whoever throws it again before it rests sends it on.
    scene.List->SetScrollOffset(0);
    for (int i = 1; i <= 4; ++i)
    {
        const float before = scene.List->ScrollOffset();
        Drag(button, button - Vector2(0, 40), false);
        EXPECT_GT(scene.List->ScrollOffset(), before + 25) << i;
        for (int frame = 0; frame < 3; ++frame) Frame();
    }
    EXPECT_EQ(scene.Clicks, 0);

    Drag(button, button - Vector2(0, 300), false);
    for (int i = 0; i < 300; ++i) Frame();
    EXPECT_EQ(scene.List->ScrollOffset(), scene.List->FurthestOffset());
}

TEST_F(Touching, AListKeepsItsPlaceWhenItIsHiddenOrFilledAnew)
{
    scene.List->SetScrollOffset(300);
    scene.List->SetDisplayed(false);
    Frame();
    scene.List->SetDisplayed(true);
    Element& content = scene.List->Content();
    content.Clear();
    for (int i = 0; i < 30; ++i) content.Add<Element>().SetHeight(50).SetShrink(0);
    Frame();
    EXPECT_EQ(scene.List->ScrollOffset(), 300);
    while (content.Children().size() > 12) content.Children().back()->Remove();
    Frame();
    EXPECT_NEAR(scene.List->ScrollOffset(), 600 - scene.List->ResolvedHeight(), 0.01f);
}

TEST_F(Touching, GrownAreasAnswerOnlyWhereTheButtonCanBeSeen)
{
    Element& frame = Root().Add<Element>();
    frame.SetAbsolute().SetLeft(900).SetTop(10).SetSize(60, 40).SetClips();
    Element& inside = frame.Add<GrownButton>();
    Element& outside = frame.Add<GrownButton>();
    outside.SetMargin(Side::Top, 21);
    Frame();
    const UiDocument& document = *scene.Document;
    EXPECT_EQ(document.Pick({895, 5}), &inside);
    EXPECT_NE(document.Pick({889, 5}), &inside);
    EXPECT_EQ(document.Pick({915, 45}), &frame);
    EXPECT_EQ(document.Pick({958, 35}), &frame);

    // A hidden root answers by its last layout, a hidden element not at all.
    Root().SetDisplayed(false);
    Frame();
    EXPECT_EQ(document.Pick({895, 5}), &inside);
    frame.SetDisplayed(false);
    EXPECT_EQ(document.Pick({895, 5}), nullptr);
}

TEST_F(Touching, AnElementMayRemoveItselfInItsOwnClick)
{
    Element& page = Root().Add<Element>();
    page.SetAbsolute().SetLeft(900).SetTop(10).SetSize(100, 50);
    Element& button = page.Add<Element>();
    button.SetHeight(50);
    const Handle<Element> handle = &button;
    std::string seen;
    button.OnClick([&, text = std::string("a text that belongs to the handler")] {
        page.Clear();
        seen = text;
    });
    Frame();
    Tap(button);
    EXPECT_EQ(seen, "a text that belongs to the handler");
    EXPECT_FALSE(handle);
    Frame();
}

TEST_F(Touching, FieldsTakeTextsKeysAndTheClipboard)
{
    TextField& field = *scene.NameField;
    std::string told;
    int returns = 0;
    field.OnTextChanged([&](const std::string& text) { told = text; });
    field.OnEntered([&] { ++returns; });

    Type("x");
    EXPECT_EQ(field.Text(), "Zoë");
    Tap(field);
    EXPECT_TRUE(field.IsFocused() && Input::IsTyping());
    PressKey(Key::End);
    Type("-Łucja");
    EXPECT_EQ(told, "Zoë-Łucja");
    PressKey(Key::Backspace);
    PressKey(Key::Left, false, true);
    PressKey(Key::X, true);
    EXPECT_EQ(field.Text(), "Zoë-Łuc");
    EXPECT_EQ(Input::Clipboard(), "j");
    Type("\U0001F33E and a long rest");
    EXPECT_EQ(field.Text(), "Zoë-Łuc\U0001F33E and a lo");
    PressKey(Key::Z, true);
    EXPECT_EQ(field.Text(), "Zoë-Łuc");
    PressKey(Key::Return);
    EXPECT_EQ(returns, 1);
    PressKey(Key::Tab);
    EXPECT_TRUE(scene.PasswordField->IsFocused());
    PressKey(Key::Return);
    EXPECT_EQ(returns, 1) << "that is another field";
    PressKey(Key::Tab, false, true);
    EXPECT_TRUE(field.IsFocused());

    told.clear();
    field.SetTextSilently("Ada");
    EXPECT_EQ(told, "");
    field.SetText("Adam");
    EXPECT_EQ(told, "Adam");
    EXPECT_EQ(field.Caret(), 3);

    // A masked field gives nothing away.
    Tap(*scene.PasswordField);
    EXPECT_FALSE(field.IsFocused());
    PressKey(Key::A, true);
    PressKey(Key::C, true);
    PressKey(Key::X, true);
    EXPECT_EQ(Input::Clipboard(), "j");
    EXPECT_EQ(scene.PasswordField->Text(), "secret");
    Tap(*Root().Find("Count"));
    EXPECT_FALSE(Input::IsTyping());
}

TEST_F(Touching, AWordThatIsBeingComposedIsNeverLost)
{
    TextField& field = *scene.NameField;
    std::string told;
    field.OnTextChanged([&](const std::string& text) { told = text; });
    Tap(field);
    PressKey(Key::End);
    Compose("xie");
    EXPECT_TRUE(field.IsComposing());
    EXPECT_EQ(field.Text(), "Zoë");
    Type("谢");
    EXPECT_FALSE(field.IsComposing());
    Compose("谢");
    Tap(field);
    EXPECT_EQ(field.Text(), "Zoë谢谢");
    PressKey(Key::End);
    Compose("!");
    Tap(*Root().Find("Count"));
    EXPECT_FALSE(field.IsComposing());
    EXPECT_EQ(field.Text(), "Zoë谢谢!");
    EXPECT_EQ(told, field.Text());
}

TEST_F(Touching, ScheduledStepsRunOnceByTheRealClock)
{
    int runs = 0;
    Element& passing = Root().Add<Element>();
    passing.Schedule(50, [&] { runs += 100; });
    Root().Schedule(50, [&] {
        ++runs;
        Root().Schedule(34, [&] { runs += 10; });
    });
    passing.Remove();
    Time::SetScale(0);
    Root().SetDisplayed(false);
    RunFrame(0.049);
    EXPECT_EQ(runs, 0);
    RunFrame(0.001);
    EXPECT_EQ(runs, 1);
    RunFrame(0.5);
    RunFrame(0.5);
    EXPECT_EQ(runs, 11);
    Time::SetScale(1);
}
