// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyWarmthSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED int ColonyWarmthSystem::HearthCount() const { return {}; }
AWAITED bool ColonyWarmthSystem::IsFueled() const { return {}; }
AWAITED std::int64_t ColonyWarmthSystem::FuelSecondsRemaining() const { return {}; }
AWAITED std::string ColonyWarmthSystem::FuelCountdown() const { return {}; }
AWAITED bool ColonyWarmthSystem::CanStoke() const { return {}; }
AWAITED float ColonyWarmthSystem::AverageResidentWarmth() const { return {}; }
AWAITED bool ColonyWarmthSystem::TryStoke(std::string&) { return {}; }
AWAITED void ColonyWarmthSystem::OnHearthCompleted() {}
AWAITED float ColonyWarmthSystem::HeatGainAt(const Vector3&) const { return {}; }
AWAITED bool ColonyWarmthSystem::TryFindWarmTile(const Vector3&, WorldTile*&) const { return {}; }
}
