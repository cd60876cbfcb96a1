#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/AttackClock.h"
#include "game/frontier/RaiderFactionKind.h"

#include <cstdint>
#include <string>
#include <vector>

// The four factions that raid an established colony, each with its own aim: the weakest only steals, the two strongest
// also carry wounded residents off. A raid is announced a little ahead, damages the defenses and ends either repelled
// or lost, once for each. Raids keep to the AttackClock.
//
// RaiderIncursionSystem.cpp has the schedule and the record, RaidEncounter.cpp what happens while raiders are inside.
namespace Vantreth
{
class RaiderAgent;
class SettlerAgent;
class VantrethGame;
struct RaiderSaveData;
struct VantrethSaveData;

class RaiderIncursionSystem final : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // Raiders are inside, or about to be, or hold somebody captive.
    bool HasPriorityAlert() const { return HasActiveThreat() || HasWarning() || CaptiveCount() > 0; }
    // Raiders are in the colony.
    bool HasActiveThreat() const { return ActiveCount() > 0; }
    bool HasWarning() const;
    // Whether the colony has anything worth a raid.
    bool IsEligible() const;
    int ActiveCount() const;
    int CaptiveCount() const;
    int DefenseScore() const;
    // The situation in capitals, and what to wait for.
    std::string StatusName() const;
    std::string Countdown() const;

    // ---- The record of all raids
    // Seconds of UTC; 0 as long as none is to come.
    std::int64_t NextEventUnix() const { return clock.ToUtc(nextEventUnix); }
    int EventsStarted() const { return eventsStarted; }
    int EventsRepelled() const { return eventsRepelled; }
    int EventsLost() const { return eventsLost; }
    int SuppliesStolen() const { return suppliesStolen; }
    int Captures() const { return captures; }
    int Rescues() const { return rescues; }
    std::string LastOutcome() const { return lastOutcome; }

    // ---- Factions. One that this build does not know has no name, and otherwise the ways of the first
    // Of the raid that is going on, or of the last one.
    RaiderFactionKind CurrentFaction() const { return currentFaction; }
    static std::string FactionName(RaiderFactionKind faction);
    static std::string FactionTactics(RaiderFactionKind faction);
    // 1..4.
    static int FactionStrength(RaiderFactionKind faction);
    static bool CanCapture(RaiderFactionKind faction);

    // ---- Orders of the player
    // Sends everybody who is fit against the nearest raider.
    bool RallyResidents(std::string& message);
    // Against the nearest raider, if there is one and the resident is fit.
    bool SendDefender(SettlerAgent& resident) const;
    bool TryRescueCaptive(std::string& message);
    static constexpr int RescueFood = 8;
    static constexpr int RescueWood = 6;

    // ---- What raiders do. In the order in which they came; a destroyed one reads as none
    const std::vector<Handle<RaiderAgent>>& Raiders() const { return raiders; }
    RaiderAgent& Spawn(const RaiderSaveData& raider);
    // Of those who stand together one bears the name of their faction.
    bool IsNamed(const RaiderAgent& raider) const;
    // Whom a raider at this place goes for; none when it only wants the stores.
    SettlerAgent* FindPriorityResident(const Vector3& position, RaiderFactionKind faction) const;
    // Once for each raid; whoever comes later only leaves.
    void StealSuppliesAndRetreat(RaiderAgent& raider);
    // Some factions take wounded residents along, but never the last one at home.
    bool TryCaptureResident(RaiderAgent* raider, SettlerAgent* resident);
    void OnRaiderDefeated(const RaiderAgent& raider);
    void OnRaiderEscaped(const RaiderAgent& raider);

private:
    // ---- The schedule
    // From the beginning of a raid, and from its end.
    static constexpr int MinimumCooldownSeconds = 660;
    std::int64_t SecondsToEvent() const;
    void EnsureSchedule();
    // Nobody is attacked at the moment of coming back.
    void OnPlayerReturned(std::int64_t secondsAway);
    void Start();
    RaiderFactionKind ChooseFaction() const;
    int TerritoryTier() const;

    // ---- The raid that is going on
    RaiderAgent* FindNearestRaider(const Vector3& position) const;
    // Takes it out of the list; true when it was the last one.
    bool Remove(const RaiderAgent& raider);
    void BeginRetreatAll();
    void Resolve(bool isLost);

    void Tell(const std::string& title, const std::string& detail) const;

    Handle<VantrethGame> game;
    Handle<SceneObject> raiderRoot;
    std::vector<Handle<RaiderAgent>> raiders;
    AttackClock clock;
    // By that clock.
    std::int64_t nextEventUnix = 0;
    int eventsStarted = 0;
    int eventsRepelled = 0;
    int eventsLost = 0;
    int suppliesStolen = 0;
    int captures = 0;
    int rescues = 0;
    int factionCycle = 0;
    std::string lastOutcome;
    RaiderFactionKind currentFaction = RaiderFactionKind::DustJackals;
    // Something or somebody has been taken.
    bool isBreached = false;
    // Real time.
    double nextCheck = 0;
};
}
