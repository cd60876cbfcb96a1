#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <string>

// What a defeated animal leaves behind: food, as long as it is fresh.
namespace Vantreth
{
class WildlifeCarcass : public Component
{
public:
    WildlifeKind Kind = WildlifeKind::Chicken;
    int FoodYield = 0;

    virtual std::string DisplayName() const { return {}; }
    virtual int FreshnessSeconds() const { return 0; }
};
}
