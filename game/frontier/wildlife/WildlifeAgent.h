#pragma once

#include "engine/core/Component.h"
#include "engine/math/SeededRandom.h"
#include "game/Engine.h"
#include "game/frontier/Blow.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/WildlifeKind.h"
#include "game/save/WildlifeSaveData.h"

#include <algorithm>
#include <string>

// One living animal. Prey wanders in loose herds and flees from whoever hurt it; tigers and boars are hostile: they
// hunt residents and break walls and gates that bar their way. While the colony still learns, none stays in its middle
// and none attacks. The wildlife system owns all of them.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
class WildlifeSystem;
class WildlifeVisual;
class WorldTile;

constexpr WalkerRules AnimalWalk{
    .WaypointReachSquared = 0.02f, .TurnsPerSecond = 8, .SecondsBetweenWays = 0.65, .BarrierReachSquared = 1};

class WildlifeAgent final : public Component
{
public:
    // Once, right after it was added. Health of 0 or less means a whole one.
    void Configure(VantrethGame& owner, WildlifeSystem& herd, const WildlifeSaveData& animal, const WorldTile& tile);
    WildlifeSaveData Capture() const;
    void OnUpdate() override;

    std::string Id;
    WildlifeKind Kind = WildlifeKind::Chicken;
    int AppearanceSeed = 0;
    std::string DisplayName;
    std::string Temperament;
    std::string Habitat;
    int FoodYield = 0;
    bool IsDefeated = false;

    bool IsHostile() const { return Vantreth::IsHostile(Kind); }
    float Health() const { return health; }
    float MaxHealth() const { return maxHealth; }
    // 0..1.
    float HealthPercent() const { return maxHealth > 0 ? std::clamp(health / maxHealth, 0.0f, 1.0f) : 0; }
    // Whether it is in the doorway, or gets there within so many seconds of game time.
    bool IsPassing(const Vector3& doorway, float seconds) const;
    // Whoever strikes becomes its threat; none for a building's defense. A killing blow sends the attacker to dress it.
    void TakeDamage(float amount, SettlerAgent* attacker);

private:
    // ---- What it does in a frame
    bool LeaveColonyCore();
    void Wander();
    void Flee();
    void Hunt();
    void Chase(SettlerAgent& victim);
    void Strike(SettlerAgent& victim);
    void BreakBarrier();
    void FollowWay(float speed);

    bool IsInColonyCore(GridPosition tile) const;
    bool IsTutorialRunning() const;
    bool TakeWayOutOfCore();
    Vector3 HerdBias() const;
    SettlerAgent* FindVictim() const;
    void GiveUp();
    // The same, and hunts nobody for a while.
    void LeaveAlone();
    GridPosition TileHere() const;
    float DistanceTo(const Component& other) const;

    Handle<VantrethGame> game;
    Handle<WildlifeSystem> system;
    Handle<WildlifeVisual> visual;
    SeededRandom random{0};
    FrontierWalker walker{AnimalWalk};
    Blow blow;
    // Game time.
    double nextDecisionTime = 0;
    double nextBarrierBlowTime = 0;
    double huntsAgainAt = 0;
    float health = 1;
    float maxHealth = 1;
    float speed = 0;
    bool leavesCore = false;

    // From whom prey flees, or whom a predator hunts.
    Handle<SettlerAgent> target;
    // Whoever else brings the predator down has rescued this one.
    Handle<SettlerAgent> lastStruck;
};
}
