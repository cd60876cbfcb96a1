#pragma once

#include "game/appearance/motion/Posture.h"

// Blinking, wandering eyes and what brows and mouth tell.
namespace Vantreth
{
struct Mood
{
    bool IsCheerful = false;
    // Worry shows before cheer.
    bool IsWorried = false;
    bool IsAsleep = false;
    bool InPortrait = false;
    double BlinkPeriod = 4.6;
    double BlinkSeconds = 0.11;
};

void MoveFace(const SettlerVisualRig::Fields& fields, const FigureClock& clock, const Mood& mood);
}
