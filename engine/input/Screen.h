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

    // Origin at the bottom left, like every position on the screen.
    static Rect SafeArea();
    static void SetSafeInsets(float left, float top, float right, float bottom);

private:
    static int width;
    static int height;
    static Vector4 insets;
};
}
