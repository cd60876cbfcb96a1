#pragma once

#include "engine/input/InputEvent.h"
#include "engine/math/Vector.h"
#include "engine/ui/VisibleText.h"
#include "tests/support/PlayedProgram.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// The hands and eyes of the one who plays: touches, keys, and what can be read. All positions are pixels from the top
// left corner. Whatever goes wrong is thrown as a sentence.
namespace Engine
{
class Player
{
public:
    using Point = Vector2;

    explicit Player(PlayedProgram& program) : program(program) {}

    // ---- Hands
    // Where something was pressed a moment ago, a quicker tap would be the second half of a double one.
    static constexpr double SecondsBetweenPresses = 0.55;
    // Each takes a frame. With InputEvent::Mouse as the finger it is the mouse.
    void Touch(Point point, int finger = 0) { Feed(InputKind::Press, point, finger); }
    void Move(Point point, int finger = 0) { Feed(InputKind::Move, point, finger); }
    void Lift(Point point, int finger = 0) { Feed(InputKind::Release, point, finger); }

    // These three use the finger or, with a mouse in the hand, its left button.
    bool HasMouse = false;
    void Tap(Point point);
    void Hold(Point point, double seconds);
    void Drag(Point from, Point to, double seconds);
    // With the mouse's right button, which moves the view.
    void DragView(Point from, Point to, double seconds);
    // Two fingers about the middle of the screen.
    void Pinch(double factor, double seconds);
    void Wheel(double notches, Point point);
    void PressKey(Key key, bool control = false, bool shift = false);
    void HoldKey(Key key, double seconds);
    void Type(std::string_view text);
    // What an input method shows while the word is still being chosen.
    void Compose(std::string_view word);

    // ---- Eyes
    static std::vector<VisibleText> Texts() { return VisibleTexts(); }
    // The first text that says so; a part of it is enough.
    static std::optional<VisibleText> Find(std::string_view part);
    static bool Sees(std::string_view part) { return Find(part).has_value(); }

    // ---- Both
    // Where the N-th visible, enabled control that says so can be touched; those that say nothing else come first.
    static std::optional<Point> FindControl(std::string_view caption, int number = 1);
    static std::vector<Point> FindControls(std::string_view caption);
    static bool CanPress(std::string_view caption) { return FindControl(caption).has_value(); }
    void Press(std::string_view caption, int number = 1);
    // Of several that say the same the one below this text: cards of one kind differ in their titles.
    static std::optional<Point> FindControlBelow(std::string_view title, std::string_view caption);
    // Draws through the lists on the screen until such a control shows. False when none of them has it.
    bool ScrollTo(std::string_view caption);
    // The field below this label.
    void FillIn(std::string_view label, std::string_view value);

    // Touches and keystrokes so far.
    int Acts() const { return acts; }

protected:
    PlayedProgram& program;

private:
    void Feed(InputKind kind, Point point, int finger, MouseButton button = MouseButton::Left);
    void Pull(Point from, Point to, double seconds, int finger, MouseButton button);
    // What presses next. A mouse gets there first.
    int Reach(Point point);
    void AwaitStillTexts();

    int acts = 0;
};
}
