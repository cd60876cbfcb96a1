#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <string>

// What a defeated animal leaves behind: food, as long as it is fresh.
namespace Vantreth
{
class SettlerAgent;

class WildlifeCarcass : public Component
{
public:
    WildlifeKind Kind = WildlifeKind::Chicken;
    int FoodYield = 0;

    virtual std::string DisplayName() const { return {}; }
    virtual int FreshnessSeconds() const { return 0; }
    // 0..1.
    virtual float HarvestProgress() const { return 0; }

    // ---- Field dressing, by one resident at a time
    virtual bool TryClaim(SettlerAgent*, std::string&) { return false; }
    // Whether that was the last of it. The carcass is gone then.
    virtual bool ContributeHarvest(SettlerAgent*, float /*work*/, int& /*food*/, std::string& /*animalName*/)
    {
        return false;
    }
    virtual void Release(SettlerAgent*) {}
};
}
