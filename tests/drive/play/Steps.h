#pragma once

#include <string>

// What somebody does next. Each step looks at how the colony stands, does one thing at most, and names what there is to
// wait for; nothing if it is worth looking again at once.
namespace Vantreth
{
class ColonyPlayer;

// The lesson of the tutorial that is being taught.
std::string TakeLesson(ColonyPlayer& me);
// The task that the quest has come to.
std::string DoTask(ColonyPlayer& me);
// Whatever comes up meanwhile; one thing at most.
void LookAfterColony(ColonyPlayer& me);
}
