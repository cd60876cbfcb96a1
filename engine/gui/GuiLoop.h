#pragma once

#include "engine/ui/VisibleText.h"

#include <vector>

// Runs the callbacks of the immediate GUI at their places in the frame.
//
// For the folders engine/ui and engine/gui only.
namespace Engine
{
class GuiLoop
{
public:
    // Front to back; what one uses, the next does not get.
    static void HandleEvents();
    static void DrawAll();
    // As last drawn, from back to front.
    static std::vector<VisibleText> Texts();
};
}
