#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"
#include "game/save/WildlifeCarcassSaveData.h"

#include <string>

// What a defeated animal leaves behind: food, as long as it is fresh. One resident at a time dresses it; whoever leaves
// loses its work. Freshness runs on while the game is closed. The wildlife system owns all of them.
namespace Vantreth
{
class SettlerAgent;
class WildlifeSystem;
class WorldGrid;

class WildlifeCarcass final : public Component
{
public:
    static constexpr int SpoilSeconds = 900;

    // Once, right after it was added.
    void Configure(WildlifeSystem& owner, const WorldGrid* world, const WildlifeCarcassSaveData& carcass);
    WildlifeCarcassSaveData Capture() const;
    void OnUpdate() override;

    std::string Id;
    WildlifeKind Kind = WildlifeKind::Chicken;
    int AppearanceSeed = 0;
    int FoodYield = 0;
    // Seconds of UTC.
    std::int64_t KilledUnix = 0;

    std::string DisplayName() const;
    int FreshnessSeconds() const;
    // 0..1.
    float HarvestProgress() const;

    // ---- Field dressing, by one resident at a time
    bool IsClaimed() const { return claimant != nullptr; }
    bool TryClaim(SettlerAgent* resident, std::string& message);
    // Whether that was the last of it. The carcass is gone then.
    bool ContributeHarvest(SettlerAgent* resident, float work, int& food, std::string& animalName);
    void Release(SettlerAgent* resident);

private:
    // The bundle on the ground, its shadow and the collider for taps; and what moves of it in every frame.
    void CreateVisual();
    void AnimateVisual();

    Handle<WildlifeSystem> system;
    Handle<const WorldGrid> world;
    Handle<SettlerAgent> claimant;
    // Seconds of work.
    float harvestWork = 0;
    float harvestRequired = 0;
    Handle<SceneObject> model;
};
}
