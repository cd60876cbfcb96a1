#pragma once

#include "engine/core/Component.h"
#include "engine/math/Color.h"
#include "game/Engine.h"
#include "game/economy/RotatingSettlerOffer.h"
#include "game/save/OwnedStoreSettlerSaveData.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

// The colony's store: three settlers a day, boosts, supply packs and the daily gift. Whatever is chosen is granted at
// once and costs nothing. Its multipliers are read live.
//
// One source file for each topic: ColonyStoreSystem (who belongs to the colony, and the multipliers), StoreProducts
// (boosts, packs and the gift). The roster of a day is drawn in SettlerRoster.
namespace Vantreth
{
class VantrethGame;
struct OnlineOwnedSettler;
struct VantrethSaveData;

class ColonyStoreSystem final : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // Lets a settler that belongs to the account join the colony, once. True also if it lives here already.
    bool TryImportAuthoritativeSettler(const OnlineOwnedSettler& online, std::string& message);

    // ---- Settlers
    const std::vector<RotatingSettlerOffer>& CurrentSettlerOffers();
    const std::vector<OwnedStoreSettlerSaveData>& OwnedSettlers() const { return ownedSettlers; }
    int OwnedSettlerCount() const { return static_cast<int>(ownedSettlers.size()); }
    std::int64_t RosterUtcDay() const;
    std::string RosterRefreshCountdown() const;
    bool IsOwned(const std::string& productId) const;
    bool IsSpecialistOwned(int index) const;
    // Whoever taps on settlers that have made way for others reads it.
    static constexpr char ExpiredRoster[] = "That settler's roster has expired. A new daily roster is ready.";
    static std::string BonusLabel(StoreSettlerBonusKind kind, int percent);
    static std::string RarityName(StoreSettlerRarity rarity);

    // ---- Multipliers
    // Percent, of all settlers with this talent.
    std::int64_t PermanentBonusTotal(StoreSettlerBonusKind kind) const;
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

    // ---- The daily gift: seven days in a row, then from the first one again
    bool DailyGiftReady() const;
    int DailyGiftDay() const;
    std::string DailyGiftPreview() const;
    std::string DailyGiftCountdown() const { return RosterRefreshCountdown(); }
    bool TryClaimDailyGift(std::string& message);

private:
    enum Boost
    {
        HarvestSurge,
        WorkshopMomentum,
        FrontierWard,
        BoostCount
    };
    struct BoostProduct;
    static const BoostProduct BoostProducts[BoostCount];

    // BoostCount for any other product.
    static int BoostOf(const std::string& productId);
    bool IsRunning(Boost boost) const;
    // A boost that runs already is extended.
    void Start(Boost boost);

    float PermanentOutputMultiplier(StoreSettlerBonusKind kind) const;
    bool HasOffer(const std::string& offerId) const;
    void NameApart(RotatingSettlerOffer& offer) const;
    bool TryRecruitRotatingSettler(const std::string& offerId, std::string& message);
    void AddLegacySpecialists();

    Handle<VantrethGame> game;
    int colonySeed = 0;
    std::vector<RotatingSettlerOffer> currentSettlerOffers;
    // Of the offers; without any, none.
    std::int64_t rosterDay = 0;
    // Only ever grows. No two have the same offer.
    std::vector<OwnedStoreSettlerSaveData> ownedSettlers;
    // Which of the three specialists of early colonies live here, a bit for each.
    int specialistMask = 0;

    // UTC seconds at which each one ends.
    std::array<std::int64_t, BoostCount> boostEnds{};
    // UTC days; -1 for never.
    int giftLastClaimDay = -1;
    int giftStreak = 0;
    int giftsClaimed = 0;
};
}
