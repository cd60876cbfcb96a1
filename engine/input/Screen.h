#pragma once

#include "engine/math/Vector.h"

// The picture's size in framebuffer pixels and the part of it that no notch, corner or system bar covers. Both may
// change between any two frames. The window keeps them up to date; without one they are set by hand.
namespace Engine
{
class Screen
{
public:
    static int Width() { return width; }
    static int Height() { return height; }
    static void SetSize(int newWidth, int newHeight);
    // How many of its pixels make one of a screen with 1080 lines, at least 1: a finer screen is seldom larger, and a
    // finger is no smaller there.
    static float Fineness();

    // Origin at the bottom left, like every position on the screen.
    static Rect SafeArea();
    static void SetSafeInsets(float left, float top, float right, float bottom);

private:
    static int width;
    static int height;
    static Vector4 insets;
};
}
