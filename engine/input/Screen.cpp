#include "engine/input/Screen.h"

#include <algorithm>

namespace Engine
{
int Screen::width = 1280;
int Screen::height = 720;
Vector4 Screen::insets{0, 0, 0, 0};

void Screen::SetSize(int newWidth, int newHeight)
{
    width = newWidth;
    height = newHeight;
}

float Screen::Fineness() { return std::max(static_cast<float>(std::min(width, height)) / 1080, 1.0f); }

void Screen::SetSafeInsets(float left, float top, float right, float bottom)
{
    insets = Vector4(left, top, right, bottom);
}

Rect Screen::SafeArea()
{
    return {insets.x, insets.w, static_cast<float>(width) - insets.x - insets.z,
            static_cast<float>(height) - insets.y - insets.w};
}
}
