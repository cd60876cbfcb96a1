#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The kitchen and its pantry of prepared servings.
namespace Vantreth
{
class CookingSystem : public Component
{
public:
    virtual bool HasEnoughServings(int) const { return false; }
    // The preferred meal if it is stocked, else another.
    virtual bool TryTakePreparedServing(const std::string& /*preferredMeal*/, std::string& /*mealName*/)
    {
        return false;
    }
};
}
