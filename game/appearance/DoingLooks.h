#pragma once

#include <string>

// How it looks when somebody does something: one row for each kind, and another look for the way there.
namespace Vantreth
{
struct Activity;

// What a figure does: it decides about pose, tools, loads and face.
struct FigureActs
{
    // ---- On the way, with or without a load
    bool Walks = false;
    bool Hauls = false;

    // ---- Work. IsBusy has to name each, or the figure stands idle.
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

    bool operator==(const FigureActs&) const = default;
};

const FigureActs& FigureOf(const Activity& activity);
// Two or three words in capitals: "CHOPPING WOOD". Without any in the row it is the sentence, at most 33 letters of it.
// What is longer ends where a phrase does.
std::string PlateOf(const Activity& activity);
// Often it stands for a moment only, between two things that a resident does.
bool IsPassing(const Activity& activity);
}
