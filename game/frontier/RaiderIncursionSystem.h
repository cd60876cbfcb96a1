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
    // Raiders are inside, or about to be.
    virtual bool HasPriorityAlert() const { return false; }
    // Raiders are in the colony.
    virtual bool HasActiveThreat() const { return false; }
    virtual int EventsRepelled() const { return 0; }
    static std::string FactionName(RaiderFactionKind faction)
    {
        constexpr const char* Names[] = {"Dust Jackals", "Ember Wolves", "Ash Veil", "Iron Dominion"};
        const auto number = static_cast<std::size_t>(faction);
        return number < std::size(Names) ? Names[number] : "Unknown Faction";
    }
    // Some factions take captives. Marks the resident as captured.
    virtual bool TryCaptureResident(RaiderAgent*, SettlerAgent*) { return false; }
};
}
