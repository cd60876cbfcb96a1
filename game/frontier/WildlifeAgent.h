#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <string>

// One living animal. Tigers and boars are hostile; the others are prey.
namespace Vantreth
{
class SettlerAgent;

class WildlifeAgent : public Component
{
public:
    WildlifeKind Kind = WildlifeKind::Chicken;
    std::string DisplayName;
    std::string Temperament;
    std::string Habitat;
    int FoodYield = 0;
    bool IsDefeated = false;

    bool IsHostile() const { return Vantreth::IsHostile(Kind); }
    // 0..1.
    virtual float HealthPercent() const { return 1; }
    // Whoever strikes becomes its threat; none for a building's defense. A killing blow sends the attacker to dress it.
    virtual void TakeDamage(float /*amount*/, SettlerAgent* /*attacker*/) {}
};
}
