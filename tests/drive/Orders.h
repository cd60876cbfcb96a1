#pragma once

#include "tests/drive/Commands.h"

#include <functional>

// What the player can ask of the game's systems, given as its panel gives it: "ask NAME VALUES". Each subject has a
// file in orders/ with its own table, which is all that a new order needs.
struct Order
{
    const char* Name;
    const char* Values;
    const char* Does;
    // As the Try… operation that it calls: whether it was done, and the system's own sentence.
    bool (*Give)(Vantreth::VantrethGame& game, Arguments& values, std::string& sentence);
};

// For operations that show their sentence to the player instead of giving it back: the last one that was said
// meanwhile.
std::string SaidDuring(Vantreth::VantrethGame& game, const std::function<void()>& act);
