#include "game/frontier/wildlife/WildlifeAgent.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

namespace Vantreth
{
namespace
{
struct Species
{
    float Health;
    // Units a second.
    float Speed;
    int Food;
    const char* Temperament;
    const char* Habitat;
};
constexpr Species AllSpecies[] = {
    {28, 1.45f, 4, "Wary", "Grassland edge"},
    {22, 2.15f, 3, "Wary", "Grass and forest"},
    {62, 1.85f, 10, "Skittish herd animal", "Forest fringe"},
    {125, 2.25f, 14, "Aggressive predator", "Outer frontier"},
    {82, 1.8f, 11, "Territorial", "Forest frontier"},
};
static_assert(std::size(AllSpecies) == std::size(WildlifeNames.Names));

// How a predator hunts.
struct Ferocity
{
    float NoticeRadius;
    float GiveUpDistance;
    double WindUpSeconds;
    double PauseSeconds;
    float Damage;
    float BarrierDamage;
    double BarrierPauseSeconds;
};
constexpr Ferocity Tiger{6.5f, 10, 0.58, 1.35, 11, 7, 1.45};
constexpr Ferocity Boar{4.4f, 7.5f, 0.72, 1.55, 8, 5, 1.7};
constexpr float StrikeReach = 1.2f;
constexpr double PauseAfterHuntSeconds = 60;

// The middle of a young colony stays free of animals; whoever is inside leaves for a ring around it.
constexpr int CoreRadius = 4;
constexpr int CoreExitRadius = 6;
constexpr int CoreExitAttempts = 20;
constexpr float CoreExitPace = 1.12f;

constexpr int WanderAttempts = 12;
constexpr int WanderRadius = 4;
constexpr float CompanionRange = 7;
// Closer companions are company enough.
constexpr float LooseHerdDistanceSquared = 5.5f;
constexpr float HerdPull = 2.4f;

constexpr float FlightPace = 1.25f;
constexpr float FlightTiles = 4;
constexpr double FlightSeconds = 1.3;

constexpr float SpawnHeight = 0.16f;
// Taps still meet it.
constexpr float DrawnAside = 0.28f;

const Ferocity& FerocityOf(WildlifeKind kind) { return kind == WildlifeKind::Tiger ? Tiger : Boar; }
}

void WildlifeAgent::Configure(VantrethGame& owner, WildlifeSystem& herd, const WildlifeSaveData& animal,
                              const WorldTile& tile)
{
    game = &owner;
    system = &herd;
    Kind = animal.Kind;
    AppearanceSeed = animal.AppearanceSeed;
    DisplayName = WildlifeNames.Name(Kind);
    Id = IsBlank(animal.Id) ? Fill("{0}_{1}", ToLower(DisplayName), AppearanceSeed) : animal.Id;
    random = SeededRandom(AppearanceSeed);
    Object().SetName(Fill("{0}_{1}", DisplayName, AppearanceSeed));
    Object().SetPosition(tile.Object().Position() + Vector3(0, SpawnHeight, 0));

    const Species& species = RowOf(AllSpecies, Kind);
    speed = species.Speed;
    FoodYield = species.Food;
    Temperament = species.Temperament;
    Habitat = species.Habitat;
    maxHealth = species.Health;
    health = animal.Health > 0 ? std::clamp(animal.Health, 1.0f, maxHealth) : maxHealth;

    visual = &Object().Add<WildlifeVisual>();
    visual->Configure(game->World, Kind, AppearanceSeed, random);
    if (IsHostile()) visual->StandAside(PlaceInPack(AppearanceSeed & 0xFFFF, DrawnAside));
    nextDecisionTime = Time::Scaled() + random.Range(1, 4);
}

WildlifeSaveData WildlifeAgent::Capture() const
{
    const Vector3 position = Object().Position();
    return {Id, Kind, AppearanceSeed, position.x, position.y, position.z, std::max(health, 1.0f)};
}

void WildlifeAgent::OnUpdate()
{
    if (IsDefeated || !game || !game->World) return;

    const Vector3 before = Object().Position();
    // Nobody can be hunted, or feared, who is not there.
    if (target && target->IsOnExpedition()) target = nullptr;
    if (!LeaveColonyCore())
    {
        if (IsHostile()) Hunt();
        else if (target) Flee();
        else Wander();
    }

    WildlifeMotion motion;
    motion.IsWalking = walker.IsWalking() || Object().Position() != before;
    motion.HasTarget = target != nullptr;
    if (blow.IsWindingUp()) motion.WindUp = blow.WindUp(FerocityOf(Kind).WindUpSeconds);
    motion.Health = HealthPercent();
    if (visual) visual->Show(motion);
}

GridPosition WildlifeAgent::TileHere() const { return WorldGrid::WorldToGrid(Object().Position()); }

float WildlifeAgent::DistanceTo(const Component& other) const
{
    return glm::distance(Object().Position(), other.Object().Position());
}

void WildlifeAgent::FollowWay(float pace)
{
    // On the hunt no gate lets it through.
    if (IsHostile() && target && walker.IsStoppedByGate(*game)) return;
    walker.Follow(Object(), pace);
}

bool WildlifeAgent::IsPassing(const Vector3& doorway, float seconds) const
{
    // From the middle of a deer to its nose.
    constexpr float Nose = 0.5f;
    const float reach = Nose + seconds * (target ? FlightPace : 1) * speed;
    if (GroundDistance(Object().Position(), doorway) > reach) return false;
    const GridPosition gate = WorldGrid::WorldToGrid(doorway);
    const auto isThere = [&](const Vector3& point) { return WorldGrid::WorldToGrid(point) == gate; };
    return isThere(Object().Position()) || std::ranges::any_of(walker.Ahead(), isThere);
}

// ---- The middle of a young colony

bool WildlifeAgent::IsTutorialRunning() const { return game->Tutorial && !game->Tutorial->IsComplete(); }

bool WildlifeAgent::IsInColonyCore(GridPosition tile) const
{
    const WorldGrid& world = *game->World;
    if (!world.HasBaseCenter()) return false;
    const GridPosition center = world.BaseCenter();
    return std::max(std::abs(tile.X - center.X), std::abs(tile.Z - center.Z)) <= CoreRadius;
}

bool WildlifeAgent::TakeWayOutOfCore()
{
    const GridPosition center = game->World->BaseCenter();
    for (int attempt = 0; attempt < CoreExitAttempts; ++attempt)
    {
        const int along = random.Next(-CoreExitRadius, CoreExitRadius + 1);
        const int side = random.Next(0, 4);
        const int across = side % 2 == 0 ? -CoreExitRadius : CoreExitRadius;
        const GridPosition exit = side < 2 ? GridPosition{center.X + across, center.Z + along}
                                           : GridPosition{center.X + along, center.Z + across};
        if (game->World->Map().Has(exit, TileMap::ClosedToWorkers) || !walker.TakeWay(*game->World, Object(), exit))
            continue;
        nextDecisionTime = Time::Scaled() + random.Range(2, 4);
        return true;
    }
    return false;
}

bool WildlifeAgent::LeaveColonyCore()
{
    if (!IsTutorialRunning() || !IsInColonyCore(TileHere()))
    {
        leavesCore = false;
        return false;
    }
    if (!leavesCore || !walker.IsWalking()) leavesCore = TakeWayOutOfCore();
    FollowWay(CoreExitPace * speed);
    return true;
}

// ---- Prey

Vector3 WildlifeAgent::HerdBias() const
{
    const WildlifeAgent* companion = system ? system->FindNearestCompanion(*this, CompanionRange) : nullptr;
    if (!companion) return Vector3(0);
    const Vector3 offset = companion->Object().Position() - Object().Position();
    const Vector3 way(offset.x, 0, offset.z);
    return glm::dot(way, way) > LooseHerdDistanceSquared ? Normalized(way) * HerdPull : Vector3(0);
}

void WildlifeAgent::Wander()
{
    if (walker.IsWalking()) return FollowWay(speed);
    if (Time::Scaled() < nextDecisionTime) return;
    nextDecisionTime = Time::Scaled() + random.Range(3, 7);

    const WorldGrid& world = *game->World;
    const Vector3 bias = HerdBias();
    const GridPosition here = TileHere();
    for (int attempt = 0; attempt < WanderAttempts; ++attempt)
    {
        const int x = random.Next(-WanderRadius, WanderRadius + 1);
        const int z = random.Next(-WanderRadius, WanderRadius + 1);
        const GridPosition goal{here.X + RoundToInt(bias.x) + x, here.Z + RoundToInt(bias.z) + z};
        const WorldTile* tile = world.GetTile(goal);
        if (!tile || world.Map().Has(goal, TileMap::ClosedToWorkers) || !WildlifeSystem::IsSuitableHabitat(Kind, *tile))
            continue;
        if (!IsTutorialRunning())
        {
            walker.TakeWay(world, Object(), goal);
            // Predators open no gate, so they roam where they need none.
            if (!IsHostile() || !walker.HasGateAhead(*game)) return;
            walker.Stop();
            continue;
        }
        // A young colony sees them only from afar.
        if (IsInColonyCore(goal)) continue;
        walker.TakeWay(world, Object(), goal);
        if (std::ranges::none_of(
                walker.Ahead(), [this](const Vector3& point) { return IsInColonyCore(WorldGrid::WorldToGrid(point)); }))
            return;
        walker.Stop();
    }
}

void WildlifeAgent::Flee()
{
    if (walker.IsWalking()) return FollowWay(FlightPace * speed);
    if (Time::Scaled() < nextDecisionTime) return;
    nextDecisionTime = Time::Scaled() + FlightSeconds;

    const Vector3 away = Normalized(Object().Position() - target->Object().Position()) * FlightTiles;
    const GridPosition here = TileHere();
    const int x = random.Next(-1, 2);
    const int z = random.Next(-1, 2);
    const GridPosition refuge{here.X + RoundToInt(away.x) + x, here.Z + RoundToInt(away.z) + z};
    if (game->World->Map().Has(refuge, TileMap::Closed)) target = nullptr;
    else walker.TakeWay(*game->World, Object(), refuge);
}

// ---- Predators

void WildlifeAgent::GiveUp()
{
    if (!target && !walker.HasBarrier() && !blow.IsWindingUp()) return;
    target = nullptr;
    blow.Cancel();
    walker.LeaveBarrier();
}

SettlerAgent* WildlifeAgent::FindVictim() const
{
    SettlerAgent* victim = nullptr;
    float nearest = FerocityOf(Kind).NoticeRadius;
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->IsOnExpedition() || resident->IsDown()) continue;
        const float distance = DistanceTo(*resident);
        if (distance >= nearest) continue;
        nearest = distance;
        victim = resident;
    }
    return victim;
}

void WildlifeAgent::Hunt()
{
    // Whoever still learns is left in peace.
    if (!game->Tutorial || !game->Tutorial->IsComplete())
    {
        GiveUp();
        return Wander();
    }
    // Another one of the pack has brought it down.
    if (target && target->IsDown()) LeaveAlone();
    if (!target && Time::Scaled() < huntsAgainAt) return Wander();
    if (walker.HasBarrier())
    {
        // Whoever has come beside it is no longer behind the wall.
        SettlerAgent* const beside = FindVictim();
        if (!beside || DistanceTo(*beside) > StrikeReach) return BreakBarrier();
        walker.LeaveBarrier();
        target = beside;
    }
    if (!target) target = FindVictim();
    if (!target) return Wander();

    const float distance = DistanceTo(*target);
    if (distance <= StrikeReach) return Strike(*target);
    blow.Cancel();
    if (distance <= FerocityOf(Kind).GiveUpDistance) return Chase(*target);
    target = nullptr;
    walker.Stop();
}

void WildlifeAgent::Chase(SettlerAgent& victim)
{
    const Vector3 place = victim.Object().Position();
    const bool isNearest = walker.Seek(*game, Object(), place);
    if (walker.IsWalking()) FollowWay(speed);
    // Across the corners of one tile no way is left, but it is still out of reach.
    else if (!walker.HasBarrier() && TileHere() == WorldGrid::WorldToGrid(place))
        walker.GoStraight(Object(), place, speed);
    // Houses keep it out.
    else if (isNearest) LeaveAlone();
}

void WildlifeAgent::Strike(SettlerAgent& victim)
{
    const Ferocity& ferocity = FerocityOf(Kind);
    FrontierWalker::Face(Object(), victim.Object().Position());
    const Blow::Moment moment = blow.Advance(ferocity.WindUpSeconds, ferocity.PauseSeconds);
    if (moment == Blow::Moment::Begins) walker.Stop();
    if (moment != Blow::Moment::Lands) return;
    lastStruck = &victim;
    victim.TakeDamage(ferocity.Damage, this);
    // Whoever still stands fights back. It leaves the others alone for a while, or nobody would ever get up again.
    if (!victim.HasCombatTarget()) LeaveAlone();
}

void WildlifeAgent::LeaveAlone()
{
    GiveUp();
    huntsAgainAt = Time::Scaled() + PauseAfterHuntSeconds;
}

void WildlifeAgent::BreakBarrier()
{
    if (!walker.ReachBarrier(*game, Object(), speed) || Time::Scaled() < nextBarrierBlowTime) return;
    const Ferocity& ferocity = FerocityOf(Kind);
    nextBarrierBlowTime = Time::Scaled() + ferocity.BarrierPauseSeconds;
    walker.StrikeBarrier(*game, ferocity.BarrierDamage);
}

// ---- Wounds

void WildlifeAgent::TakeDamage(float amount, SettlerAgent* attacker)
{
    if (!(amount > 0) || IsDefeated) return;
    target = attacker;
    health -= amount;
    nextDecisionTime = 0;
    if (health > 0) return;

    IsDefeated = true;
    if (IsHostile() && attacker && lastStruck && lastStruck != attacker && game && game->Relationships)
        game->Relationships->RecordRescue(attacker, lastStruck, "a " + ToLower(DisplayName));
    WildlifeCarcass* carcass = system ? system->OnAnimalDefeated(*this, attacker) : nullptr;
    // Whoever fought it helps the others first.
    bool isDangerOver = true;
    if (IsHostile() && game)
        for (SettlerAgent* resident : game->Settlers())
            if (resident && resident->WorkObject() == &Object() && resident->TryFightOn() && resident == attacker)
                isDangerOver = false;
    std::string message;
    if (attacker && carcass && isDangerOver) attacker->TryHarvestCarcass(carcass, message);
    Object().Destroy();
}
}
