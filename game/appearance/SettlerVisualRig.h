#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The body of a resident, child, visitor or raider, and how it moves.
namespace Vantreth
{
class SettlerVisualRig : public Component
{
public:
    // The portrait pose for a figure that has no resident, in seconds of real time.
    virtual void BeginFocusedInspection(double) {}
    virtual void EndFocusedInspection() {}
};
}
