#pragma once

#include <string>
#include <utility>

// A camp that can be raided, and what it holds. Never saved.
namespace Vantreth
{
struct RaidTargetProfile
{
    RaidTargetProfile(std::string name, int power, int woodReward, int stoneReward, int foodReward)
        : Name(std::move(name)), Power(power), WoodReward(woodReward), StoneReward(stoneReward), FoodReward(foodReward)
    {}

    std::string Name;
    int Power;
    int WoodReward;
    int StoneReward;
    int FoodReward;
};
}
