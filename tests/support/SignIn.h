#pragma once

#include "game/Engine.h"
#include "tests/support/Player.h"

#include <string>

namespace Vantreth
{
// Carries an account, new or known, through the start-up screens by their own fields and buttons until the colony is
// open.
void SignIn(PlayedProgram& program, Player& player, const std::string& name);
}
