#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <cstdint>
#include <string>
#include <vector>

// The merchant who camps beside the colony once it is worth the journey. Every five minutes of real time another one
// takes over, also while the game is closed or paused, with one offer for what the colony has too much of and two for
// what it lacks. Each offer is good for one trade. The world's seed and the number of the caravan decide who comes and
// what is offered, so only the number is saved.
namespace Vantreth
{
class VantrethGame;
class VisitorAgent;
enum class ResourceKind : int;
struct VantrethSaveData;

struct TradeOffer
{
    const char* Name;
    const char* Story;
    ResourceKind CostKind;
    // Before the discount.
    int BaseCost;
    ResourceKind RewardKind;
    int RewardAmount;
};

class TradeCaravanSystem final : public Component
{
public:
    static constexpr std::int64_t RotationSeconds = 300;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    bool TradersUnlocked() const;
    // The merchant who stands in the world or walks up, or none.
    VisitorAgent* Trader() const { return trader; }
    std::string TraderName() const;
    std::string RefreshCountdown() const;
    int Cycle() const { return cycle; }

    // Grows with every trade, and lowers all prices by one percent each, up to a limit.
    int Reputation() const { return reputation; }
    int DiscountPercent() const;
    std::string ReputationRank() const;
    int TradesCompleted() const { return tradesCompleted; }

    // What the colony sells comes first.
    const std::vector<TradeOffer>& Offers() const { return offers; }
    // With the discount; 0 for an offer that there is not.
    int GetCost(int index) const;
    bool IsPurchased(int index) const;
    bool TryTrade(int index, std::string& message);

private:
    bool HasOffer(int index) const { return index >= 0 && index < std::ssize(offers); }
    void RefreshIfNeeded(bool announce);
    void GenerateOffers();
    void PlaceTrader();
    void RemoveTrader();

    Handle<VantrethGame> game;
    int cycle = 0;
    // Seconds of UTC; 0 before the first caravan is planned.
    std::int64_t nextRefreshUnix = 0;
    // A bit for each offer.
    int purchasedMask = 0;
    int reputation = 0;
    int tradesCompleted = 0;
    std::vector<TradeOffer> offers;
    Handle<VisitorAgent> trader;
    // Real time.
    double nextCheck = 0;
};
}
