#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <cstdint>
#include <string>

// The hearths. One store of firewood feeds them all; it burns down by the real clock.
namespace Vantreth
{
class VantrethGame;
class WorldTile;

class ColonyWarmthSystem : public Component
{
public:
    int HearthCount() const;
    bool IsFueled() const;
    std::int64_t FuelSecondsRemaining() const;
    std::string FuelCountdown() const;
    int FirewoodRequired() const { return 2; }
    bool CanStoke() const;
    float AverageResidentWarmth() const;
    bool TryStoke(std::string& message);
    void OnHearthCompleted();

    // Warmth a second of game time.
    float HeatGainAt(const Vector3& worldPosition) const;
    bool IsNearFueledHearth(const Vector3& worldPosition) const { return HeatGainAt(worldPosition) > 0; }
    bool TryFindWarmTile(const Vector3& residentPosition, WorldTile*& warmTile) const;
};
}
