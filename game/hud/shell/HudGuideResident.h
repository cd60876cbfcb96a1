#pragma once

#include <functional>
#include <string>
#include <utility>

// How coach and quest guide choose a resident for an order and point its target out: somebody who is fit for it, and
// both together on the screen.
namespace Vantreth
{
class ResourceNode;
class SettlerAgent;
class VantrethHud;
enum class ResourceKind : int;

namespace HudGuideResident
{
// The greater of two goes first: an order would end the duty of whoever has one.
std::pair<bool, float> Rank(const SettlerAgent* resident);
// The selected resident if it will do, else whoever goes first; the choice is selected. None changes nothing.
SettlerAgent* Select(VantrethHud& hud, const std::function<bool(const SettlerAgent&)>& isSuitable);
SettlerAgent* SelectAnybody(VantrethHud& hud);
SettlerAgent* SelectFounder(VantrethHud& hud);
// Or says why nobody can work or hunt.
SettlerAgent* SelectWorker(VantrethHud& hud, bool hunting, const char* nobody);

// The tree or rock that is easiest to find gets a marker that says to tap it. None if there is nothing to mark.
ResourceNode* MarkResource(VantrethHud& hud, SettlerAgent& resident, ResourceKind kind);
// Somebody fit for work, and a marked tree or rock for it.
void LeadToResource(VantrethHud& hud, ResourceKind kind, const char* targetName, const char* instruction);
}
}
