#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>
#include <vector>

// The kitchen and its pantry of prepared servings. One resident cooks at a time, wherever it stands; a half-done batch
// waits for the next. A batch keeps the menu for which its food was spent, and nobody gets that food back.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct VantrethSaveData;

class CookingSystem final : public Component
{
public:
    static constexpr int BatchSize = 4;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    bool HasEnoughServings(int amount) const { return amount > 0 && TotalPreparedServings() >= amount; }
    // The preferred meal if it is stocked, else another.
    bool TryTakePreparedServing(const std::string& preferredMeal, std::string& mealName);

    bool HasKitchen() const;
    bool HasActiveBatch() const { return activeMenuIndex >= 0 && reservedFood > 0; }
    int TotalPreparedServings() const;
    int ServingsOf(int menuIndex) const;
    // -1 for none.
    int FirstStockedMenu() const;
    // The largest one leaves nobody out, or a large colony could never hold a supper.
    int TargetServings() const;
    bool Paused() const { return isPaused; }
    int ActiveProgressPercent() const;
    std::string ActiveMenuName() const;
    // Blank while nobody has claimed the work.
    const std::string& ActiveCookId() const { return activeCookId; }
    std::string ActiveCookName() const;
    std::string Status() const;
    std::string PantrySummary() const;
    int LaborActionsCompleted() const { return laborActionsCompleted; }
    int BatchesCompleted() const { return batchesCompleted; }
    bool TryTogglePaused(std::string& message);
    bool TryCycleTarget(std::string& message);

    // ---- The cook's side
    bool HasAvailableWork() const;
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& kitchen, WorldTile*& approach, std::string& message);
    bool IsClaimValid(const SettlerAgent* worker) const;
    bool ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result);
    void ReleaseWork(const SettlerAgent* worker);

private:
    bool TryReserveBatch(std::string& message);
    void FinishBatch(SettlerAgent& cook, std::string& result);

    Handle<VantrethGame> game;
    // By menu.
    std::vector<int> preparedServings;
    // -1 without a batch.
    int activeMenuIndex = -1;
    // 0..1.
    float activeWork = 0;
    int reservedFood = 0;
    // Empty while nobody cooks. No claim outlives a restart.
    std::string activeCookId;
    int laborActionsCompleted = 0;
    int batchesCompleted = 0;
    bool isPaused = false;
    // As the player has chosen it.
    int targetServings = 12;
};
}
