#pragma once

#include "tests/drive/Player.h"

// Carries an account, new or known, through the start-up screens by their own fields and buttons until the colony is
// open.
void SignIn(GameRun& run, Player& player, const std::string& name);
