#pragma once

#include "engine/input/InputEvent.h"
#include "engine/ui/VisibleText.h"
#include "tests/drive/GameRun.h"

#include <optional>
#include <string_view>

// The hands and eyes of the one who plays: touches, keys, and what can be read. All positions are pixels from the top
// left corner. Whatever goes wrong is thrown as a sentence.
class Player
{
public:
    using Point = Engine::Vector2;

    explicit Player(GameRun& run) : run(run) {}

    // ---- Hands
    void Tap(Point point);
    void Hold(Point point, double seconds);
    void Drag(Point from, Point to, double seconds);
    // Two fingers about the middle of the screen.
    void Pinch(double factor, double seconds);
    void Wheel(double notches, Point point);
    void PressKey(Engine::Key key, bool control = false);
    void Type(std::string_view text);

    // ---- Eyes
    static std::vector<Engine::VisibleText> Texts();
    static bool Sees(std::string_view part);
    // The N-th visible, enabled control that says so.
    void Press(std::string_view caption, int number = 1);
    // Where a place in the world can be touched; none outside the screen or behind the interface.
    static std::optional<Point> Sight(const Engine::Vector3& place);

private:
    void Finger(int finger, Engine::InputKind kind, Point point);

    GameRun& run;
};
