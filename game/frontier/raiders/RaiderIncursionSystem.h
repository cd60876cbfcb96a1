#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/RaiderFactionKind.h"

#include <iterator>
#include <string>

// The camps around the colony, and what comes from them.
namespace Vantreth
{
class RaiderAgent;
class SettlerAgent;

class RaiderIncursionSystem : public Component
{
public:
    // Raiders are inside, or about to be, or hold somebody captive.
    virtual bool HasPriorityAlert() const { return false; }
    // Raiders are in the colony.
    virtual bool HasActiveThreat() const { return false; }
    virtual bool HasWarning() const { return false; }
    virtual bool IsEligible() const { return false; }
    virtual int ActiveCount() const { return 0; }
    virtual int CaptiveCount() const { return 0; }
    virtual int DefenseScore() const { return 0; }
    // The situation in capitals, and what to wait for.
    virtual std::string StatusName() const { return "PERIMETER CALM"; }
    virtual std::string Countdown() const { return {}; }

    // ---- The record of all raids
    virtual int EventsStarted() const { return 0; }
    virtual int EventsRepelled() const { return 0; }
    virtual int EventsLost() const { return 0; }
    virtual int SuppliesStolen() const { return 0; }
    virtual int Captures() const { return 0; }
    virtual int Rescues() const { return 0; }
    virtual std::string LastOutcome() const { return "No enemy faction has tested the colony yet."; }

    // ---- Factions
    virtual RaiderFactionKind CurrentFaction() const { return RaiderFactionKind::DustJackals; }
    static std::string FactionName(RaiderFactionKind faction)
    {
        constexpr const char* Names[] = {"Dust Jackals", "Ember Wolves", "Ash Veil", "Iron Dominion"};
        const auto number = static_cast<std::size_t>(faction);
        return number < std::size(Names) ? Names[number] : "Unknown Faction";
    }
    static std::string FactionTactics(RaiderFactionKind faction)
    {
        constexpr const char* Tactics[] = {
            "Fast scavengers who rush exposed stores.", "Organized fighters who pressure defenders.",
            "Kidnappers who target wounded residents.", "Elite armored raiders who can steal or capture."};
        const auto number = static_cast<std::size_t>(faction);
        return number < std::size(Tactics) ? Tactics[number] : "";
    }

    // ---- Orders of the player
    virtual bool RallyResidents(std::string&) { return false; }
    virtual bool TryRescueCaptive(std::string&) { return false; }

    // Some factions take captives. Marks the resident as captured.
    virtual bool TryCaptureResident(RaiderAgent*, SettlerAgent*) { return false; }
};
}
