#pragma once

#include "engine/ui/Element.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/PlayedProgram.h"

#include <functional>
#include <string>
#include <vector>

namespace Vantreth
{
// What is wrong with the interface as it is laid out now, or with the page in front, a sentence each: no text leaves
// its box or lies above another, no control covers another or is cut off, and each fits a thumb.
std::string FaultsOf(const VantrethHud& hud);

// Every visible golden surface below this element that says something: what the player is asked to do.
std::vector<std::string> GoldenTexts(const Element& element);

// Looks for faults on five screens, from a small phone to a wide desk and one held upright. Set VANTRETH_PICTURES to a
// folder to see what it sees:
//
//     VANTRETH_PICTURES=FOLDER game-tests --gtest_filter='*Pictures*'
void LookAt(const VantrethHud& hud, PlayedProgram& program, const std::string& name,
            const std::function<void()>& before = {});
}
