#include "game/appearance/motion/ActivityWords.h"

namespace Vantreth
{
namespace
{
struct Word
{
    bool ActivityWords::*Means;
    std::string_view Text;
};

constexpr Word Words[] = {
    {&ActivityWords::Walks, "walk"},
    {&ActivityWords::Walks, "travel"},
    {&ActivityWords::Walks, "moving"},
    {&ActivityWords::Walks, "heading"},
    {&ActivityWords::Walks, "returning"},
    {&ActivityWords::Walks, "chasing"},
    {&ActivityWords::Walks, "tracking"},
    {&ActivityWords::Hauls, "hauling"},
    {&ActivityWords::Hauls, "delivering supplies"},

    {&ActivityWords::Builds, "building"},
    {&ActivityWords::Builds, "construction"},
    {&ActivityWords::Chops, "chopping"},
    {&ActivityWords::Mines, "mining"},
    {&ActivityWords::Fights, "hunting"},
    {&ActivityWords::Fights, "fighting"},
    {&ActivityWords::Fights, "tracking"},
    {&ActivityWords::DressesGame, "field dressing"},
    {&ActivityWords::Cooks, "cooking"},
    {&ActivityWords::Cooks, "walking to cook"},
    {&ActivityWords::DrawsWater, "drawing water"},
    {&ActivityWords::DrawsWater, "walking to the water well"},
    {&ActivityWords::Crafts, "crafting"},
    {&ActivityWords::Crafts, "researching"},
    {&ActivityWords::Farms, "planting"},
    {&ActivityWords::Farms, "harvesting"},

    {&ActivityWords::Eats, "eating"},
    {&ActivityWords::Eats, "meal"},
    {&ActivityWords::Eats, "supper"},
    {&ActivityWords::Eats, "comfort food"},
    {&ActivityWords::Eats, "drinking"},
    {&ActivityWords::Delights, "favorite"},
    {&ActivityWords::Delights, "feast"},
    {&ActivityWords::Delights, "festive"},
    {&ActivityWords::Talks, "talking"},
    {&ActivityWords::Talks, "discussing"},
    {&ActivityWords::Talks, "listening"},
    {&ActivityWords::Talks, "chatting"},
    {&ActivityWords::Talks, "helping"},
    {&ActivityWords::Talks, "celebrating"},
    {&ActivityWords::Talks, "making amends"},
    {&ActivityWords::Talks, "accepting"},
    {&ActivityWords::Helps, "helping"},
    {&ActivityWords::Helps, "talking things through"},
    {&ActivityWords::Celebrates, "celebrating"},
    {&ActivityWords::MakesAmends, "making amends"},
    {&ActivityWords::MakesAmends, "accepting"},
    {&ActivityWords::Argues, "disagreeing"},
    {&ActivityWords::Argues, "arguing"},
    {&ActivityWords::Rests, "resting"},
    {&ActivityWords::Rests, "recreation"},
    {&ActivityWords::Rests, "quiet moment"},
    {&ActivityWords::Rests, "watching the wildlife"},
    {&ActivityWords::Rests, "warming by"},
    // Whoever has nothing to do sits down.
    {&ActivityWords::Rests, "storage is full - tap"},
    {&ActivityWords::Rests, "no priority work"},
    {&ActivityWords::Rests, "build a stockpile first"},
    {&ActivityWords::Rests, "pantry target"},
    {&ActivityWords::Rests, "waiting for farm work"},
    {&ActivityWords::Rests, "waiting for the active"},
    {&ActivityWords::Rests, "waiting for an industry project"},
    {&ActivityWords::Rests, "needs a home or bed"},
};
}

ActivityWords ActivityWords::In(std::string_view lowerCaseActivity)
{
    ActivityWords found;
    for (const Word& word : Words)
        if (lowerCaseActivity.find(word.Text) != std::string_view::npos) found.*word.Means = true;
    found.Delights = found.Delights && found.Eats;
    return found;
}
}
