#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>
#include <vector>

// What in the colony needs the player's attention, the most urgent first. Nothing is remembered: the list is made anew
// from the colony's state again and again, so an alert leaves with its cause.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;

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
    ManageStockpile = 10,
    Homes = 11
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
    Handle<SettlerAgent> Resident = nullptr;
    Handle<PlacedBuilding> Building = nullptr;
};

class ColonyAlertSystem final : public Component
{
public:
    void Configure(VantrethGame& owner);
    void OnUpdate() override;
    void RefreshNow();

    // Valid until it is made anew.
    const std::vector<ColonyAlertEntry>& Alerts() const { return alerts; }
    const ColonyAlertEntry* PrimaryAlert() const { return alerts.empty() ? nullptr : &alerts.front(); }
    int CriticalCount() const { return Count(ColonyAlertSeverity::Critical); }
    int WarningCount() const { return Count(ColonyAlertSeverity::Warning); }
    std::string Summary() const;

    // ---- For the button that names the most urgent one
    static std::string CompactHudLabel(const ColonyAlertEntry* alert);
    static std::string CompactHudButtonText(const ColonyAlertEntry* alert, int additionalSamePriorityAlerts);

private:
    int Count(ColonyAlertSeverity severity) const;
    void AddRaiders();
    void AddFrontier();
    void AddResidents();
    void AddNeeds(SettlerAgent& resident);
    void AddCold(SettlerAgent& resident);
    void AddHousing();
    void AddFamily();
    void AddHearth();
    void AddDefense();
    void AddStorage();

    Handle<VantrethGame> game;
    std::vector<ColonyAlertEntry> alerts;
    // The colony's, as long as the list is being made.
    int stage = 0;
    double nextRefresh = 0;
};
}
