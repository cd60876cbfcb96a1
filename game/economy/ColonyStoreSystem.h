#pragma once

#include "engine/core/Component.h"
#include "engine/math/Color.h"
#include "game/Engine.h"
#include "game/economy/RotatingSettlerOffer.h"
#include "game/save/OwnedStoreSettlerSaveData.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The colony's store: three settlers a day, boosts, supply packs and the daily gift. Its multipliers are read live.
namespace Vantreth
{
class VantrethGame;
struct OnlineOwnedSettler;

class ColonyStoreSystem : public Component
{
public:
    // Lets a settler that belongs to the account join the colony, once.
    virtual bool TryImportAuthoritativeSettler(const OnlineOwnedSettler&, std::string&) { return false; }

    // ---- Settlers
    const std::vector<RotatingSettlerOffer>& CurrentSettlerOffers();
    const std::vector<OwnedStoreSettlerSaveData>& OwnedSettlers() const;
    int OwnedSettlerCount() const { return static_cast<int>(OwnedSettlers().size()); }
    std::int64_t RosterUtcDay() const;
    std::string RosterRefreshCountdown() const;
    bool IsOwned(const std::string& productId) const;
    bool IsSpecialistOwned(int index) const;
    static std::string BonusLabel(StoreSettlerBonusKind kind, int percent);
    static std::string RarityName(StoreSettlerRarity rarity);
    static Color RarityColor(StoreSettlerRarity rarity);

    // ---- Multipliers
    float HarvestMultiplier() const;
    float WoodSpecialistMultiplier() const;
    float StoneSpecialistMultiplier() const;
    float RecoverySpecialistMultiplier() const;
    float WorkshopSpeedMultiplier() const;
    float PredatorDamageMultiplier() const;

    // ---- Products: settlers, boosts and packs by their ids
    bool TrySimulatePurchase(const std::string& productId, std::string& message);
    bool IsBoostActive(const std::string& productId) const;
    std::string BoostTimeRemaining(const std::string& productId) const;

    // ---- The daily gift
    bool DailyGiftReady() const;
    int DailyGiftDay() const;
    std::string DailyGiftPreview() const;
    std::string DailyGiftCountdown() const;
    bool TryClaimDailyGift(std::string& message);
};
}
