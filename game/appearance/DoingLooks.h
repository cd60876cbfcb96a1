#pragma once

#include "game/appearance/motion/ActivityWords.h"

#include <string>

// How it looks when somebody does something: one row for each kind, and another look for the way there.
namespace Vantreth
{
struct Activity;

// What its figure does.
const ActivityWords& FigureOf(const Activity& activity);
// Two or three words in capitals: "CHOPPING WOOD". Without any in the row it is the sentence, cut short.
std::string PlateOf(const Activity& activity);
// Often it stands for a moment only, between two things that a resident does.
bool IsPassing(const Activity& activity);
}
