#pragma once

#include "game/economy/ResourceKind.h"

#include <string>

// A kind of workplace, as its worker sees it: one row in SettlerSites.cpp says all in which it differs from the others.
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;

struct LabourSite
{
    // What one frame's work has brought.
    struct Output
    {
        bool IsCompleted = false;
        std::string Result;
        // To be carried home.
        ResourceKind Kind = ResourceKind::Food;
        int Amount = 0;
        std::string CropName;
    };

    const char* NoRoute;
    const char* Unreachable;
    float HappinessPerSecond;
    float EnergyPerSecond = 0;
    int Experience = 5;

    bool (*IsClaimValid)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&);
    // The building may be gone.
    void (*Release)(const VantrethGame&, PlacedBuilding*, const SettlerAgent&);
    WorldTile* (*FindApproach)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&);
    // Why the worker has no other work, for its page.
    std::string (*Assignment)(const VantrethGame&, const PlacedBuilding&);
    std::string (*TravelText)(const VantrethGame&, const PlacedBuilding&);
    // All that changes in the text of the work.
    int (*Percent)(const VantrethGame&, const PlacedBuilding&);
    void (*WorkText)(std::string& text, const VantrethGame&, const PlacedBuilding&, int percent);
    bool (*Contribute)(const VantrethGame&, PlacedBuilding&, SettlerAgent&, float seconds, Output&);
};

extern const LabourSite FarmSite, WorkshopSite, ResearchSite, KitchenSite, ExtractionSite, WellSite;
}
