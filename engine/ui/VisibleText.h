#pragma once

#include "engine/math/Vector.h"

#include <string>
#include <vector>

// What a person can read on the screen at this moment, in both interfaces: for tests and scripts that play the game by
// its texts. Masked fields say nothing.
namespace Engine
{
struct VisibleText
{
    // In pixels from the top left corner, as far as it can be seen.
    Rect Box;
    std::string Text;
    bool IsEnabled = true;
    // Where to tap when the text belongs to a button or a field; without size if it does not.
    Rect Control;

    bool IsControl() const { return Control.Width > 0; }
};

// From back to front.
std::vector<VisibleText> VisibleTexts();
}
