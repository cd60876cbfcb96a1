#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/Blow.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/RaiderFactionKind.h"
#include "game/save/RaiderSaveData.h"

#include <string>

// One raider who has come for the colony: for its stores, or for its people. Walls and gates in its way it breaks; once
// something has been taken all of them leave, and fight no more. The system of incursions owns all of them.
namespace Vantreth
{
class RaiderIncursionSystem;
class RaiderVisual;
class SettlerAgent;
class VantrethGame;

constexpr WalkerRules RaiderWalk{
    .WaypointReachSquared = 0.025f, .TurnsPerSecond = 9, .SecondsBetweenWays = 0.7, .BarrierReachSquared = 1.1025f};

class RaiderAgent final : public Component
{
public:
    // Once, after its object has its place. Without an id it gets one; health of 0 or less means a whole one.
    void Configure(VantrethGame& owner, RaiderIncursionSystem& raid, const RaiderSaveData& raider);
    RaiderSaveData Capture() const;
    void OnUpdate() override;

    std::string Id;
    RaiderFactionKind Faction = RaiderFactionKind::DustJackals;
    int AppearanceSeed = 0;
    bool IsDefeated = false;
    bool IsRetreating = false;
    // The faction's name and "Raider".
    std::string DisplayName;

    float Health() const { return health; }
    float MaxHealth() const { return maxHealth; }
    // As it is seen now: from afar a name covers more land.
    float NameWidth() const;
    // Whoever strikes it becomes its target.
    void TakeDamage(float amount, SettlerAgent* defender);
    // To the edge of the territory, on the side on which it stands.
    void BeginRetreat();

private:
    // ---- What it does in a frame
    void Act();
    void HeadForStores();
    void Fight();
    void Strike(SettlerAgent& victim);
    // From now on, unless somebody strikes it.
    void GoForStores();
    void BreakBarrier();
    void Retreat();

    void FollowWay();
    // As near as its own tile lets it.
    void LeanTowards(const Vector3& point);
    Vector3 FindRetreatDestination() const;
    // Winds up visibly; true when the blow lands.
    bool AdvanceBlow();
    void FindTarget();

    Handle<VantrethGame> game;
    Handle<RaiderIncursionSystem> system;
    Handle<RaiderVisual> visual;
    FrontierWalker walker{RaiderWalk};
    Blow blow;
    Handle<SettlerAgent> target;
    // Somebody lies on the ground, or nobody can be reached.
    bool isDoneFighting = false;
    float health = 1;
    float maxHealth = 1;
    float speed = 0;
    float damage = 0;
    Vector3 retreatDestination{0, 0, 0};
    // Game time.
    double nextRetreatWayTime = 0;
};
}
