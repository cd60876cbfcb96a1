#pragma once

#include "game/economy/ResourceKind.h"
#include "game/residents/Activity.h"

#include <optional>
#include <string>

// A kind of workplace, as its worker sees it: one row in SettlerSites.cpp says all in which it differs from the others.
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct WorkSite;

struct LabourSite
{
    // What one frame's work has brought.
    struct Output
    {
        bool IsCompleted = false;
        std::string Result;
        // To be carried home.
        int Amount = 0;
        std::string CropName;
    };

    // How its worker looks, also on the way.
    Doing Work;
    const char* NoRoute;
    const char* Unreachable;
    float HappinessPerSecond;
    float EnergyPerSecond = 0;
    // What its worker carries home, or none. Food is always a crop, and the workplace a field.
    std::optional<ResourceKind> Goods = std::nullopt;
    // The player has ordered this very piece of work, and hears of it whatever else is told.
    bool IsAlwaysTold = false;
    // Nobody draws its worker into a talk.
    bool IsLeftInPeace = false;

    // The nearest one with work to do, held for this worker until Release. No building: there is none.
    WorkSite (*Claim)(const VantrethGame&, SettlerAgent&);
    bool (*IsClaimValid)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&);
    // The building may be gone.
    void (*Release)(const VantrethGame&, PlacedBuilding*, const SettlerAgent&);
    WorldTile* (*FindApproach)(const VantrethGame&, const PlacedBuilding&, const SettlerAgent&);
    // Why the worker has no other work, for its page.
    std::string (*Assignment)(const VantrethGame&, const PlacedBuilding&);
    std::string (*TravelText)(const VantrethGame&, const PlacedBuilding&);
    // What it says as it sets out, if that is something else.
    const char* (*FirstText)(const PlacedBuilding&) = nullptr;
    // All that changes in the text of the work.
    int (*Percent)(const VantrethGame&, const PlacedBuilding&);
    void (*WorkText)(std::string& text, const VantrethGame&, const PlacedBuilding&, int percent);
    bool (*Contribute)(const VantrethGame&, PlacedBuilding&, SettlerAgent&, float seconds, Output&);
    // What a finished unit teaches. Asked before the last stroke, which changes the stage of a field.
    int (*Experience)(const PlacedBuilding&) = [](const PlacedBuilding&) { return 5; };
};

extern const LabourSite FarmSite, WorkshopSite, ResearchSite, KitchenSite, LumberCampSite, QuarrySite, WellSite;
}
