#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/MealExperience.h"

#include <string>

// The colony's rations and menus, and what every meal does to whoever eats it.
namespace Vantreth
{
class SettlerAgent;

class ColonyWelfareSystem : public Component
{
public:
    // An empty name stands for whatever the colony eats at the moment.
    virtual MealExperience RecordMeal(SettlerAgent&, bool /*communal*/, const std::string& /*meal*/, bool /*prepared*/)
    {
        return {};
    }
};
}
