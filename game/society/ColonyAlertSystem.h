#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>
#include <vector>

// What in the colony needs the player's attention, the most urgent first. The list is made anew from the colony's state
// again and again, so an alert leaves with its cause. It answers here for a colony without any trouble.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;

enum class ColonyAlertSeverity : int
{
    Notice = 0,
    Warning = 1,
    Critical = 2
};

// Where the remedy is found.
enum class ColonyAlertDestination : int
{
    None = 0,
    Resident = 1,
    Building = 2,
    Frontier = 3,
    Beacon = 4,
    Family = 5,
    Services = 6,
    BuildShelter = 7,
    BuildHearth = 8,
    BuildStockpile = 9,
    ManageStockpile = 10
};

struct ColonyAlertEntry
{
    // The same for the same trouble, however its texts change.
    std::string Key;
    std::string Title;
    std::string Detail;
    std::string Action;
    ColonyAlertSeverity Severity = ColonyAlertSeverity::Notice;
    ColonyAlertDestination Destination = ColonyAlertDestination::None;
    Handle<SettlerAgent> Resident;
    Handle<PlacedBuilding> Building;
};

class ColonyAlertSystem : public Component
{
public:
    virtual void RefreshNow() {}
    // Valid until it is made anew.
    const std::vector<ColonyAlertEntry>& Alerts() const { return alerts; }
    const ColonyAlertEntry* PrimaryAlert() const { return alerts.empty() ? nullptr : &alerts.front(); }
    virtual int CriticalCount() const { return 0; }
    virtual int WarningCount() const { return 0; }
    virtual std::string Summary() const { return "No urgent colony problems"; }
    // Names the critical alerts that stand; another text means that others stand. Empty without any.
    virtual std::string CriticalSignature() const { return {}; }

protected:
    std::vector<ColonyAlertEntry> alerts;
};
}
