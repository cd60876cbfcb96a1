#include "game/frontier/raiders/RaiderAgent.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/raiders/RaiderVisual.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

namespace Vantreth
{
namespace
{
struct Fighter
{
    float Health;
    float Damage;
    // Units a second.
    float Speed;
};
constexpr Fighter Fighters[] = {{78, 7.25f, 2.02f}, {102, 9.5f, 1.68f}, {126, 11.75f, 1.68f}, {150, 14, 1.52f}};
static_assert(std::size(Fighters) == std::size(RaiderFactionNames.Names));

constexpr float BarrierDamageFactor = 1.65f;
constexpr double WindUpSeconds = 0.58;
constexpr double PauseSeconds = 1.2;

constexpr float StrikeReach = 1.15f;
constexpr float GiveUpDistance = 22;
constexpr float PlunderReach = 1.25f;
constexpr float EscapeReach = 0.65f;
// Of a tile, from its middle, that is surely its own.
constexpr float TileReach = 0.45f;
constexpr float RetreatHeight = 0.08f;
constexpr float DrawnAside = 0.38f;
}

void RaiderAgent::Configure(VantrethGame& owner, RaiderIncursionSystem& raid, const RaiderSaveData& raider)
{
    game = &owner;
    system = &raid;
    Faction = raider.Faction;
    AppearanceSeed = raider.AppearanceSeed;
    Id = IsBlank(raider.Id) ? Fill("raider_{0}_{1}", ToLower(RaiderFactionNames.Name(Faction)), AppearanceSeed)
                            : raider.Id;
    Object().SetName(Id);
    DisplayName = RaiderIncursionSystem::FactionName(Faction) + " Raider";

    const Fighter& fighter = RowOf(Fighters, Faction);
    speed = fighter.Speed;
    damage = fighter.Damage;
    maxHealth = fighter.Health;
    health = raider.Health > 0 ? std::clamp(raider.Health, 1.0f, maxHealth) : maxHealth;

    visual = &Object().Add<RaiderVisual>();
    visual->Configure(game->World, Faction, AppearanceSeed,
                      PlaceInPack(static_cast<int>(system->Raiders().size()), DrawnAside));
    visual->Show({.Health = health / maxHealth});
    if (raider.IsRetreating) BeginRetreat();
}

RaiderSaveData RaiderAgent::Capture() const
{
    const Vector3 position = Object().Position();
    return {Id, Faction, AppearanceSeed, position.x, position.y, position.z, std::max(health, 1.0f), IsRetreating};
}

float RaiderAgent::NameWidth() const { return visual ? visual->NameWidth() : 0; }

void RaiderAgent::OnUpdate()
{
    // A pause freezes it in its step.
    if (IsDefeated || !game || !game->World || !system || Time::ScaledStep() <= 0) return;
    Act();
    if (visual)
        visual->Show({.WindUp = blow.IsWindingUp() && !walker.HasBarrier() ? blow.WindUp(WindUpSeconds) : 0,
                      .Health = health / maxHealth,
                      .ShowsName = system->IsNamed(*this)});
}

void RaiderAgent::Act()
{
    if (IsRetreating) return Retreat();
    if (walker.HasBarrier()) return BreakBarrier();
    // Nobody can be fought who is not there.
    if (!target || target->IsOnExpedition())
    {
        target = nullptr;
        if (!isDoneFighting) FindTarget();
    }
    // Nor does anybody strike at whoever lies on the ground, unless to carry it off.
    if (target && target->IsDown() && !RaiderIncursionSystem::CanCapture(Faction)) GoForStores();
    if (target) Fight();
    else HeadForStores();
}

void RaiderAgent::FindTarget() { target = system->FindPriorityResident(Object().Position(), Faction); }

// ---- Getting there

void RaiderAgent::FollowWay()
{
    if (!walker.HasBarrier() && !walker.IsStoppedByGate(*game)) walker.Follow(Object(), speed);
}

void RaiderAgent::LeanTowards(const Vector3& point)
{
    const Vector3 middle = game->World->GetStandingPosition(WorldGrid::WorldToGrid(Object().Position()));
    walker.GoStraight(Object(),
                      {std::clamp(point.x, middle.x - TileReach, middle.x + TileReach), point.y,
                       std::clamp(point.z, middle.z - TileReach, middle.z + TileReach)},
                      speed);
}

void RaiderAgent::HeadForStores()
{
    blow.Cancel();
    const WorldGrid& world = *game->World;
    const Vector3 stores = world.GetStandingPosition(ColonyCenterOf(world));
    // Whoever can come no nearer, for all that is built there, has arrived as well.
    if (glm::distance(Object().Position(), stores) <= PlunderReach || walker.Seek(*game, Object(), stores))
        return system->StealSuppliesAndRetreat(*this);
    FollowWay();
}

// ---- Fighting

bool RaiderAgent::AdvanceBlow()
{
    const Blow::Moment moment = blow.Advance(WindUpSeconds, PauseSeconds);
    if (moment == Blow::Moment::Begins && visual) visual->Strike();
    return moment == Blow::Moment::Lands;
}

void RaiderAgent::Fight()
{
    const Vector3 position = Object().Position();
    if (glm::distance(position, target->Object().Position()) <= StrikeReach) return Strike(*target);
    blow.Cancel();
    if (glm::distance(position, target->Object().Position()) > GiveUpDistance) FindTarget();
    if (!target) return HeadForStores();

    const Vector3 place = target->Object().Position();
    const bool isNearest = walker.Seek(*game, Object(), place);
    if (walker.IsWalking() || walker.HasBarrier()) return FollowWay();
    const Vector3 before = Object().Position();
    LeanTowards(place);
    // Nobody gets at whoever is closed in by houses. The stores are still there.
    if (isNearest && Object().Position() == before) GoForStores();
}

void RaiderAgent::Strike(SettlerAgent& victim)
{
    FrontierWalker::Face(Object(), victim.Object().Position());
    walker.Stop();
    if (!AdvanceBlow()) return;
    victim.TakeRaiderDamage(damage, this);
    if (!victim.IsCaptured()) system->TryCaptureResident(this, &victim);
    // Whoever still stands fights back. From the others there is nothing more to win; a raid would never end.
    if (!IsRetreating && !victim.HasCombatTarget()) GoForStores();
}

void RaiderAgent::GoForStores()
{
    target = nullptr;
    isDoneFighting = true;
}

void RaiderAgent::BreakBarrier()
{
    if (!walker.ReachBarrier(*game, Object(), speed)) return blow.Cancel();
    if (AdvanceBlow()) walker.StrikeBarrier(*game, BarrierDamageFactor * damage);
}

void RaiderAgent::TakeDamage(float amount, SettlerAgent* defender)
{
    if (!(amount > 0) || IsDefeated) return;
    health -= amount;
    if (!IsRetreating && defender) target = defender;
    if (health > 0) return;

    IsDefeated = true;
    if (system) system->OnRaiderDefeated(*this);
    Object().Destroy();
}

// ---- Leaving

void RaiderAgent::BeginRetreat()
{
    if (IsDefeated) return;
    IsRetreating = true;
    target = nullptr;
    blow.Cancel();
    walker.LeaveBarrier();
    nextRetreatWayTime = 0;
    retreatDestination = FindRetreatDestination();
}

Vector3 RaiderAgent::FindRetreatDestination() const
{
    if (!game || !game->World) return Object().Position();
    const WorldGrid& world = *game->World;
    const GridPosition here = WorldGrid::WorldToGrid(Object().Position()), center = ColonyCenterOf(world);
    const Vector2 way =
        here == center
            ? Vector2(-1, 0)
            : Normalized(Vector2(static_cast<float>(here.X - center.X), static_cast<float>(here.Z - center.Z)));
    const auto radius = static_cast<float>(world.UnlockRadius());
    const GridPosition edge{std::clamp(center.X + RoundToInt(way.x * radius), 1, world.Size() - 2),
                            std::clamp(center.Z + RoundToInt(way.y * radius), 1, world.Size() - 2)};
    // A pond may lie there, or a house stand.
    const GridPosition exit =
        NearestTileInReach(world, Object().Position(), world.GetStandingPosition(edge), TileMap::ClosedToAttackers);
    return world.GetTile(exit)->Object().Position() + Vector3(0, RetreatHeight, 0);
}

void RaiderAgent::Retreat()
{
    if (glm::distance(Object().Position(), retreatDestination) <= EscapeReach)
    {
        system->OnRaiderEscaped(*this);
        Object().Destroy();
        return;
    }
    if (Time::Scaled() >= nextRetreatWayTime)
    {
        nextRetreatWayTime = Time::Scaled() + RaiderWalk.SecondsBetweenWays;
        walker.TakeWayWithoutGates(*game, Object(), WorldGrid::WorldToGrid(retreatDestination));
    }
    // Nothing holds up whoever runs away with the loot, not even the last gate: without a way it goes straight on.
    if (walker.IsWalking()) walker.Follow(Object(), speed);
    else walker.GoStraight(Object(), retreatDestination, speed);
}
}
