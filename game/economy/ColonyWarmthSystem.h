#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <cstdint>
#include <string>

// The hearths. One store of firewood feeds them all; it burns down by the real clock, also while nobody plays.
namespace Vantreth
{
class PlacedBuilding;
class VantrethGame;
class WorldTile;
struct VantrethSaveData;

class ColonyWarmthSystem final : public Component
{
public:
    // After the buildings: a hearth of an old colony may have to be lit.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    int HearthCount() const;
    bool IsFueled() const;
    std::int64_t FuelSecondsRemaining() const;
    std::string FuelCountdown() const;
    int FirewoodRequired() const { return 2; }
    bool CanStoke() const;
    // No more wood goes on the fire.
    bool IsWellFueled() const;
    float AverageResidentWarmth() const;
    bool TryStoke(std::string& message);
    void OnHearthCompleted();

    // No warmer than this, residents look for a fire or for their bed, and the player hears of it.
    static constexpr float ColdWarmth = 34;
    // Soon the cold takes their health.
    static constexpr float FreezingWarmth = 20;
    // Warmth a second of game time.
    float HeatGainAt(const Vector3& worldPosition) const;
    bool IsNearFueledHearth(const Vector3& worldPosition) const { return HeatGainAt(worldPosition) > 0; }
    // Beside the nearest hearth that can be reached, as long as it burns.
    bool TryFindWarmTile(const Vector3& residentPosition, WorldTile*& warmTile) const;

private:
    // What is stored, even if no hearth stands that could burn it.
    std::int64_t StoredFuelSeconds() const;
    WorldTile* FindTileBeside(const PlacedBuilding& hearth, const Vector3& residentPosition) const;

    Handle<VantrethGame> game;
    std::int64_t fuelEndsUnix = 0;
    int hearthsStoked = 0;
};
}
