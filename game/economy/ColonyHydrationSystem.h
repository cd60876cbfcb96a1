#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The wells. Each keeps its own progress, its own pause after a draw and its own worker.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
struct VantrethSaveData;

class ColonyHydrationSystem : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    int WellCount() const;
    // By the player, who may have forgotten it. Without a well there is nothing to pause.
    bool AreAllWellsPaused() const;
    int LaborActionsCompleted() const { return laborActionsCompleted; }
    float ProgressOf(const PlacedBuilding* well) const;
    // Two lines for the building's card.
    std::string SiteStatus(const PlacedBuilding* well) const;
    // The player's pause switch.
    bool ToggleWell(PlacedBuilding* well, std::string& message);

    // ---- The worker's side
    bool HasAvailableWork() const;
    bool TryClaimWork(SettlerAgent* worker, PlacedBuilding*& well, WorldTile*& approach, std::string& message);
    bool TryFindApproach(const PlacedBuilding* well, const SettlerAgent* worker, WorldTile*& approach) const;
    bool IsClaimValid(const PlacedBuilding* well, const SettlerAgent* worker) const;
    bool ContributeWork(PlacedBuilding* well, SettlerAgent* worker, float workSeconds, bool& completed,
                        int& outputAmount, std::string& result);
    void ReleaseWork(PlacedBuilding* well, const SettlerAgent* worker);

private:
    Handle<VantrethGame> game;
    int waterProduced = 0;
    int laborActionsCompleted = 0;
    int drawsCompleted = 0;
};
}
