#pragma once

#include "engine/input/InputEvent.h"

// Whoever taps twice means it once. After a tap that has changed what its own place means, that spot is guarded for a
// moment: the next tap there still means the first one, and presses nothing. Only taps are held back. Lists and the
// land can be drawn, turned and zoomed from there, and whoever draws has done with the first tap.
namespace Engine
{
class TapGuard
{
public:
    // Around the tap that ends in this frame; what a key has done needs no guard. In pixels to each side.
    static void Begin(float radius, double seconds);
    static bool IsGuarded(const Vector2& position);
    // Whether the pointer that is down, or has come up in this frame, taps there again. No longer once it is drawn.
    static bool IsSecondTap();

private:
    friend class Input;

    static void Follow(const InputEvent& event);
    static void Reset();
};
}
