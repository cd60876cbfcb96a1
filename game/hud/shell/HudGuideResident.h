#pragma once

#include <functional>
#include <string>

// How coach and quest guide choose a resident for an order and point its target out: somebody who is fit for it, the
// healthiest first, and both together on the screen.
namespace Vantreth
{
class SettlerAgent;
class VantrethHud;
enum class ResourceKind : int;

namespace HudGuideResident
{
// The selected resident if it will do, else the healthiest who does; the choice is selected. None changes nothing.
SettlerAgent* Select(VantrethHud& hud, const std::function<bool(const SettlerAgent&)>& isSuitable);
SettlerAgent* SelectAnybody(VantrethHud& hud);
SettlerAgent* SelectFounder(VantrethHud& hud);
// Or says why nobody can work or hunt.
SettlerAgent* SelectWorker(VantrethHud& hud, bool hunting, const char* nobody);

// Somebody fit for work, and a tree or rock for it with a marker that says what to tap.
void LeadToResource(VantrethHud& hud, ResourceKind kind, const char* targetName, const char* instruction);
}
}
