#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The kitchen and its pantry of prepared servings. One resident cooks at a time; a half-done batch waits for the next.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;

class CookingSystem : public Component
{
public:
    virtual bool HasEnoughServings(int) const { return false; }
    // The preferred meal if it is stocked, else another.
    virtual bool TryTakePreparedServing(const std::string& /*preferredMeal*/, std::string& /*mealName*/)
    {
        return false;
    }

    bool HasKitchen() const;
    bool HasActiveBatch() const;
    int TotalPreparedServings() const;
    int ServingsOf(int menuIndex) const;
    // -1 for none.
    int FirstStockedMenu() const;
    int TargetServings() const;
    bool Paused() const;
    int ActiveProgressPercent() const;
    std::string ActiveMenuName() const;
    // Blank while nobody has claimed the work.
    const std::string& ActiveCookId() const;
    std::string ActiveCookName() const;
    std::string Status() const;
    std::string PantrySummary() const;
    int LaborActionsCompleted() const;
    int BatchesCompleted() const;
    bool TryTogglePaused(std::string& message);
    bool TryCycleTarget(std::string& message);

    // ---- The cook's side
    bool HasAvailableWork() const;
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& kitchen, WorldTile*& approach, std::string& message);
    bool IsClaimValid(const SettlerAgent* worker) const;
    bool ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result);
    void ReleaseWork(const SettlerAgent* worker);
};
}
