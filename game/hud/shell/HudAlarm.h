#pragma once

// What every button against an attack does: it calls all who are fit to arms, tells the answer, and shows the attack if
// the picture doesn't.
namespace Vantreth
{
class VantrethHud;

namespace HudAlarm
{
void RallyAgainstRaiders(VantrethHud& hud);
void RallyAgainstPredators(VantrethHud& hud);
}
}
