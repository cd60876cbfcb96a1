#pragma once

#include <string_view>

// What a sentence about a resident says that its figure does. The words are a contract with everybody who writes such
// sentences: they choose pose, tools, loads and face. A word counts anywhere, also within a longer one.
namespace Vantreth
{
struct ActivityWords
{
    static ActivityWords In(std::string_view lowerCaseActivity);

    // ---- On the way, with or without a load
    bool Walks = false;
    bool Hauls = false;

    // ---- Work
    bool Builds = false;
    bool Chops = false;
    bool Mines = false;
    bool Fights = false;
    bool DressesGame = false;
    bool Cooks = false;
    bool DrawsWater = false;
    bool Crafts = false;
    bool Farms = false;

    // ---- Everything else
    bool Eats = false;
    // What it eats is special.
    bool Delights = false;
    bool Talks = false;
    // What the talk is for, if it is no mere chat.
    bool Helps = false;
    bool Celebrates = false;
    bool MakesAmends = false;
    bool Argues = false;
    bool Rests = false;

    bool IsBusy() const
    {
        return Builds || Chops || Mines || Fights || DressesGame || Cooks || DrawsWater || Crafts || Farms;
    }

    bool operator==(const ActivityWords&) const = default;
};
}
