#include "game/economy/store/ColonyStoreSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/store/SettlerRoster.h"
#include "game/online/OnlineRecords.h"
#include "game/residents/ColonyResidents.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <iterator>

// The settlers of the store, and what they and the boosts do for the colony.
namespace Vantreth
{
namespace
{
constexpr std::int64_t OneDaySeconds = 86400;

constexpr float MostOutput = 2.5f;
constexpr float LeastDamage = 0.45f;

// Of early colonies. They are saved among the residents; here stands only what they are good at.
struct LegacySpecialist
{
    const char* ProductId;
    const char* OfferId;
    const char* ResidentId;
    const char* Name;
    const char* Title;
    int AppearanceSeed;
    StoreSettlerRarity Rarity;
    StoreSettlerBonusKind Kind;
    int Percent;
    int GoldValue;
};
constexpr LegacySpecialist LegacySpecialists[] = {
    {"specialist_mara", "legacy_specialist_mara", "premium_mara", "Mara", "Master Timberwright", 94021,
     StoreSettlerRarity::Epic, StoreSettlerBonusKind::Woodwork, 25, 900},
    {"specialist_ivo", "legacy_specialist_ivo", "premium_ivo", "Ivo", "Deep Prospector", 125903,
     StoreSettlerRarity::Epic, StoreSettlerBonusKind::Mining, 25, 900},
    {"specialist_voss", "legacy_specialist_voss", "premium_dr_elian_voss", "Dr. Elian Voss", "Field Physician", 283117,
     StoreSettlerRarity::Legendary, StoreSettlerBonusKind::Recovery, 30, 1700},
};

StoreSettlerBonusKind KindFromName(const std::string& name)
{
    if (name == "mining") return StoreSettlerBonusKind::Mining;
    if (name == "recovery") return StoreSettlerBonusKind::Recovery;
    if (name == "workshop") return StoreSettlerBonusKind::Workshop;
    if (name == "frontier_defense") return StoreSettlerBonusKind::FrontierDefense;
    return StoreSettlerBonusKind::Woodwork;
}

OwnedStoreSettlerSaveData WithoutNegatives(OwnedStoreSettlerSaveData settler)
{
    settler.BonusPercent = std::max(0, settler.BonusPercent);
    settler.GoldValue = std::max(0, settler.GoldValue);
    settler.AcquiredUnix = std::max<std::int64_t>(0, settler.AcquiredUnix);
    return settler;
}
}

void ColonyStoreSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    colonySeed = loaded.Seed;
    currentSettlerOffers.clear();
    specialistMask = std::max(0, loaded.PremiumSpecialistMask);
    boostEnds = {loaded.HarvestBoostEndsUnix, loaded.WorkshopBoostEndsUnix, loaded.FrontierWardEndsUnix};
    for (std::int64_t& end : boostEnds) end = std::max<std::int64_t>(0, end);
    giftLastClaimDay = loaded.DailyGiftLastClaimDay;
    giftStreak = std::clamp(loaded.DailyGiftStreak, 0, 7);
    giftsClaimed = std::max(0, loaded.DailyGiftsClaimed);

    ownedSettlers.clear();
    for (const OwnedStoreSettlerSaveData& saved : loaded.OwnedStoreSettlers)
        if (!IsBlank(saved.OfferId) && !HasOffer(saved.OfferId)) ownedSettlers.push_back(WithoutNegatives(saved));
    AddLegacySpecialists();
}

void ColonyStoreSystem::Capture(VantrethSaveData& record) const
{
    record.PremiumSpecialistMask = specialistMask;
    record.OwnedStoreSettlers = ownedSettlers;
    record.HarvestBoostEndsUnix = boostEnds[HarvestSurge];
    record.WorkshopBoostEndsUnix = boostEnds[WorkshopMomentum];
    record.FrontierWardEndsUnix = boostEnds[FrontierWard];
    record.DailyGiftLastClaimDay = giftLastClaimDay;
    record.DailyGiftStreak = giftStreak;
    record.DailyGiftsClaimed = giftsClaimed;
}

void ColonyStoreSystem::AddLegacySpecialists()
{
    for (std::size_t i = 0; i < std::size(LegacySpecialists); ++i)
    {
        const LegacySpecialist& row = LegacySpecialists[i];
        if (!IsSpecialistOwned(static_cast<int>(i)) || HasOffer(row.OfferId)) continue;
        ownedSettlers.push_back({row.OfferId, row.ResidentId, row.Name, row.Title, row.AppearanceSeed, row.Rarity,
                                 row.Kind, row.Percent, row.GoldValue, 0});
    }
}

// ---- The roster of the day

std::int64_t ColonyStoreSystem::RosterUtcDay() const { return Time::Utc() / OneDaySeconds; }

std::string ColonyStoreSystem::RosterRefreshCountdown() const
{
    const std::int64_t left = std::max<std::int64_t>(0, (RosterUtcDay() + 1) * OneDaySeconds - Time::Utc());
    return Fill("{0:00}h {1:00}m", left / 3600, left / 60 % 60);
}

const std::vector<RotatingSettlerOffer>& ColonyStoreSystem::CurrentSettlerOffers()
{
    if (currentSettlerOffers.empty() || rosterDay != RosterUtcDay())
    {
        rosterDay = RosterUtcDay();
        currentSettlerOffers = SettlerRoster::ForDay(colonySeed, rosterDay);
    }
    for (RotatingSettlerOffer& offer : currentSettlerOffers) NameApart(offer);
    return currentSettlerOffers;
}

// Nobody is offered under the name of a resident, but for who has joined already.
void ColonyStoreSystem::NameApart(RotatingSettlerOffer& offer) const
{
    const auto owned = std::ranges::find(ownedSettlers, offer.OfferId, &OwnedStoreSettlerSaveData::OfferId);
    if (owned != ownedSettlers.end())
    {
        offer.DisplayName = owned->DisplayName;
        return;
    }
    const auto isTaken = [&](const RotatingSettlerOffer& other) {
        return &other != &offer && other.DisplayName == offer.DisplayName;
    };
    for (int i = 0; i < SettlerRoster::FamilyCount; ++i)
    {
        if (!game->Residents->HasSettlerNamed(offer.DisplayName, nullptr) &&
            std::ranges::none_of(currentSettlerOffers, isTaken))
            return;
        offer.DisplayName = SettlerRoster::NextName(offer.DisplayName);
    }
}

std::string ColonyStoreSystem::BonusLabel(StoreSettlerBonusKind kind, int percent)
{
    switch (kind)
    {
    case StoreSettlerBonusKind::Woodwork: return Fill("+{0}% colony wood output", percent);
    case StoreSettlerBonusKind::Mining: return Fill("+{0}% colony mining output", percent);
    case StoreSettlerBonusKind::Recovery: return Fill("+{0}% resident recovery", percent);
    case StoreSettlerBonusKind::Workshop: return Fill("+{0}% workshop speed", percent);
    default: return Fill("-{0}% hostile wildlife damage", percent);
    }
}

std::string ColonyStoreSystem::RarityName(StoreSettlerRarity rarity) { return ToUpper(RowOfRarity(rarity).Name); }

// ---- Who belongs to the colony

bool ColonyStoreSystem::HasOffer(const std::string& offerId) const
{
    return std::ranges::find(ownedSettlers, offerId, &OwnedStoreSettlerSaveData::OfferId) != ownedSettlers.end();
}

bool ColonyStoreSystem::IsSpecialistOwned(int index) const
{
    return index >= 0 && index < 31 && specialistMask >> index & 1;
}

bool ColonyStoreSystem::IsOwned(const std::string& productId) const
{
    for (std::size_t i = 0; i < std::size(LegacySpecialists); ++i)
        if (productId == LegacySpecialists[i].ProductId) return IsSpecialistOwned(static_cast<int>(i));
    return !IsBlank(productId) && HasOffer(productId);
}

bool ColonyStoreSystem::TryRecruitRotatingSettler(const std::string& offerId, std::string& message)
{
    const auto& offers = CurrentSettlerOffers();
    const auto found = std::ranges::find(offers, offerId, &RotatingSettlerOffer::OfferId);
    if (found == offers.end()) return Refuse(message, ExpiredRoster);
    const RotatingSettlerOffer& offer = *found;
    if (HasOffer(offerId)) return Refuse(message, "{0} is already part of this colony.", offer.DisplayName);
    const std::string residentId = "premium_" + offerId;
    if (!game->Residents->RecruitStoreSpecialist(residentId, offer.DisplayName, offer.AppearanceSeed, message))
        return false;

    ownedSettlers.push_back({offer.OfferId, residentId, offer.DisplayName, offer.Title, offer.AppearanceSeed,
                             offer.Rarity, offer.BonusKind, offer.BonusPercent, offer.GoldValue, Time::Utc()});
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
    message = Fill("{0} joined the colony. {1} talent active: {2}.", offer.DisplayName, RarityName(offer.Rarity),
                   BonusLabel(offer.BonusKind, offer.BonusPercent));
    return true;
}

bool ColonyStoreSystem::TryImportAuthoritativeSettler(const OnlineOwnedSettler& online, std::string& message)
{
    if (!game || IsBlank(online.id) || IsBlank(online.displayName))
        return Refuse(message, "The online settler record was incomplete.");
    const std::string offerId = "online_" + online.id;
    const std::string residentId = "online_resident_" + online.id;
    if (HasOffer(offerId))
    {
        message = online.displayName + " is already linked to this colony.";
        return true;
    }
    if (!game->Residents->HasResidentId(residentId) &&
        !game->Residents->RecruitStoreSpecialist(residentId, online.displayName, online.appearanceSeed, message))
        return false;

    ownedSettlers.push_back(WithoutNegatives(
        {offerId, residentId, online.displayName, online.title, online.appearanceSeed, RarityFromName(online.rarity),
         KindFromName(online.bonusKind), online.bonusPercent, online.goldValue, online.acquiredUnix}));
    game->RequestSave();
    message = Fill("{0} joined from the online account. {1}.", online.displayName,
                   BonusLabel(ownedSettlers.back().BonusKind, online.bonusPercent));
    return true;
}

// ---- Multipliers

std::int64_t ColonyStoreSystem::PermanentBonusTotal(StoreSettlerBonusKind kind) const
{
    std::int64_t total = 0;
    for (const OwnedStoreSettlerSaveData& settler : ownedSettlers)
        if (settler.BonusKind == kind) total += settler.BonusPercent;
    return total;
}

float ColonyStoreSystem::PermanentOutputMultiplier(StoreSettlerBonusKind kind) const
{
    return std::min(MostOutput, 1 + static_cast<float>(PermanentBonusTotal(kind)) / 100);
}

float ColonyStoreSystem::HarvestMultiplier() const { return IsRunning(HarvestSurge) ? 1.3f : 1; }

float ColonyStoreSystem::WoodSpecialistMultiplier() const
{
    return PermanentOutputMultiplier(StoreSettlerBonusKind::Woodwork);
}
float ColonyStoreSystem::StoneSpecialistMultiplier() const
{
    return PermanentOutputMultiplier(StoreSettlerBonusKind::Mining);
}
float ColonyStoreSystem::RecoverySpecialistMultiplier() const
{
    return PermanentOutputMultiplier(StoreSettlerBonusKind::Recovery);
}

float ColonyStoreSystem::WorkshopSpeedMultiplier() const
{
    return (IsRunning(WorkshopMomentum) ? 1.25f : 1) * PermanentOutputMultiplier(StoreSettlerBonusKind::Workshop);
}

float ColonyStoreSystem::PredatorDamageMultiplier() const
{
    const float percent = static_cast<float>(PermanentBonusTotal(StoreSettlerBonusKind::FrontierDefense));
    return (IsRunning(FrontierWard) ? 0.65f : 1) * std::max(LeastDamage, 1 - percent / 100);
}
}
