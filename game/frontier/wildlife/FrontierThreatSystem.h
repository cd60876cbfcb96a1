#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/AttackClock.h"

#include <cstdint>
#include <string>

// What growth costs: once the colony has secured enough land, tigers cross its border in waves, more of them and more
// often the larger it is. A wave is announced a minute ahead, and none comes while tigers of the last one live. Waves
// keep to the AttackClock.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

class FrontierThreatSystem final : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // 0 as long as the colony is too small to be noticed.
    int TerritoryTier() const;
    // Tigers in the colony.
    int HostileCount() const;
    int DefenseScore() const;
    // 0..100.
    int Pressure() const { return pressure; }
    int IncursionsStarted() const { return incursionsStarted; }

    // Predators are in the colony.
    bool HasActiveThreat() const { return HostileCount() > 0; }
    // An attack is about to come.
    bool HasWarning() const;
    // One of the two.
    bool HasPriorityAlert() const { return HasActiveThreat() || HasWarning(); }
    // The situation in capitals, and what to wait for.
    std::string RiskName() const;
    std::string Countdown() const;

    void OnTerritoryExpanded();
    // A tiger has fallen and has left the list of animals.
    void OnPredatorDefeated();

    // Sends everybody who is fit against one hostile animal after the other.
    bool RallyResidents(std::string& message);

private:
    std::int64_t SecondsToIncursion() const;
    // Sets the time and saves, unless it is so already.
    void Schedule(std::int64_t unix);
    // None without a tier, one soon where none is planned.
    void EnsureSchedule();
    // Not before so many seconds from now.
    void Defer(std::int64_t seconds);
    // Nobody is attacked at the moment of coming back.
    void OnPlayerReturned(std::int64_t secondsAway);
    void StartIncursion(int tier);

    Handle<VantrethGame> game;
    AttackClock clock;
    // By that clock.
    std::int64_t nextIncursionUnix = 0;
    int incursionsStarted = 0;
    int pressure = 0;
    // Real time.
    double nextCheck = 0;
};
}
