// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyStoreSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED const std::vector<RotatingSettlerOffer>& ColonyStoreSystem::CurrentSettlerOffers()
{
    static const std::remove_cvref_t<const std::vector<RotatingSettlerOffer>&> none{};
    return none;
}
AWAITED const std::vector<OwnedStoreSettlerSaveData>& ColonyStoreSystem::OwnedSettlers() const
{
    static const std::remove_cvref_t<const std::vector<OwnedStoreSettlerSaveData>&> none{};
    return none;
}
AWAITED std::int64_t ColonyStoreSystem::RosterUtcDay() const { return {}; }
AWAITED std::string ColonyStoreSystem::RosterRefreshCountdown() const { return {}; }
AWAITED bool ColonyStoreSystem::IsOwned(const std::string&) const { return {}; }
AWAITED bool ColonyStoreSystem::IsSpecialistOwned(int) const { return {}; }
AWAITED std::string ColonyStoreSystem::BonusLabel(StoreSettlerBonusKind, int) { return {}; }
AWAITED std::string ColonyStoreSystem::RarityName(StoreSettlerRarity) { return {}; }
AWAITED Color ColonyStoreSystem::RarityColor(StoreSettlerRarity) { return {}; }
AWAITED float ColonyStoreSystem::HarvestMultiplier() const { return 1; }
AWAITED float ColonyStoreSystem::WoodSpecialistMultiplier() const { return 1; }
AWAITED float ColonyStoreSystem::StoneSpecialistMultiplier() const { return 1; }
AWAITED float ColonyStoreSystem::RecoverySpecialistMultiplier() const { return 1; }
AWAITED float ColonyStoreSystem::WorkshopSpeedMultiplier() const { return 1; }
AWAITED float ColonyStoreSystem::PredatorDamageMultiplier() const { return 1; }
AWAITED bool ColonyStoreSystem::TrySimulatePurchase(const std::string&, std::string&) { return {}; }
AWAITED bool ColonyStoreSystem::IsBoostActive(const std::string&) const { return {}; }
AWAITED std::string ColonyStoreSystem::BoostTimeRemaining(const std::string&) const { return {}; }
AWAITED bool ColonyStoreSystem::DailyGiftReady() const { return {}; }
AWAITED int ColonyStoreSystem::DailyGiftDay() const { return {}; }
AWAITED std::string ColonyStoreSystem::DailyGiftPreview() const { return {}; }
AWAITED std::string ColonyStoreSystem::DailyGiftCountdown() const { return {}; }
AWAITED bool ColonyStoreSystem::TryClaimDailyGift(std::string&) { return {}; }
}
