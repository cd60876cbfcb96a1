#pragma once

#include <string>

// How whoever is hurt or ill is sent to bed.
namespace Vantreth
{
class SettlerAgent;

// A fight or a load comes first. It sleeps there once, or rests where it is if it can reach no bed. The answer tells
// what it does: "goes to bed".
std::string SendToBed(SettlerAgent& patient);
// The player has sent it there, or it was severely ill and isn't well yet. No alarm calls it.
bool KeepsToItsBed(const SettlerAgent& resident);
// Or on its way there, also while something else comes first.
bool IsBoundForBed(const SettlerAgent& resident);
}
