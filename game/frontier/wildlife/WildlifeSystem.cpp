#include "game/frontier/wildlife/WildlifeSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <optional>

namespace Vantreth
{
namespace
{
constexpr int SeedMark = 0x5A17;
// Older colonies had no animals of their own that would be worth keeping.
constexpr int FirstVersionWithAnimals = 41;

constexpr double FirstCheckSeconds = 12;
constexpr double CheckSeconds = 45;

constexpr int SpawnAttempts = 100;
// How near to the middle prey appears, while the colony is young and later.
constexpr int YoungColonyPreyRadius = 5;
constexpr int PreyRadius = 4;
constexpr int BorderWidth = 2;

constexpr int HostileExperience = 28;
constexpr int PreyExperience = 14;

// So many stay alive: nobody hunts them any more.
constexpr int Reserve[] = {3, 3, 2};

constexpr int LowestSeed = 10000;

// By kind and ground: Grass, Fertile, Forest, Rock, ShallowWater, DeepWater, Ruins.
constexpr bool Habitats[][7] = {
    {true, true, false, false, false, false, false}, {true, true, true, false, false, false, false},
    {true, false, true, false, false, false, false}, {true, false, true, true, false, false, true},
    {true, false, true, false, false, false, true},
};
static_assert(std::size(Habitats) == std::size(WildlifeNames.Names));

bool IsKnown(WildlifeKind kind) { return kind >= WildlifeKind::Chicken && kind <= WildlifeKind::Boar; }

int BoarTarget(int unlockRadius) { return std::max(0, (unlockRadius - 6) / 3); }
int TigerTarget(int unlockRadius) { return std::max(0, (unlockRadius - 7) / 3); }

template <class Thing>
void RemoveMissing(std::vector<Handle<Thing>>& things)
{
    std::erase_if(things, [](const Handle<Thing>& thing) { return !thing; });
}

template <class Thing>
void Remove(std::vector<Handle<Thing>>& things, const Thing& gone)
{
    std::erase_if(things, [&](const Handle<Thing>& thing) { return !thing || thing == &gone; });
}

float DistanceSquared(const Vector3& a, const Vector3& b) { return glm::dot(a - b, a - b); }

template <class Test>
WildlifeAgent* FindHostile(const std::vector<Handle<WildlifeAgent>>& animals, const Vector3& position, const Test& test)
{
    WildlifeAgent* hostile = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (std::size_t i = animals.size(); i-- > 0;)
    {
        WildlifeAgent* animal = animals[i];
        if (!animal || animal->IsDefeated || !animal->IsHostile()) continue;
        const float distance = DistanceSquared(animal->Object().Position(), position);
        if (distance >= nearest || !test(*animal)) continue;
        nearest = distance;
        hostile = animal;
    }
    return hostile;
}
}

// ---- Loading and saving

void WildlifeSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    random = SeededRandom(loaded.Seed ^ SeedMark);
    animalRoot = &SceneObject::Create("Animals", &Object());
    carcassRoot = &SceneObject::Create("Fresh Carcasses", &Object());

    if (loaded.Version >= FirstVersionWithAnimals)
    {
        for (const WildlifeSaveData& animal : loaded.Wildlife) Restore(animal);
        for (const WildlifeCarcassSaveData& carcass : loaded.WildlifeCarcasses)
            if (carcass.FoodYield > 0 &&
                CappedTimeDifference(Time::Utc(), carcass.KilledUnix) < WildlifeCarcass::SpoilSeconds)
                SpawnCarcass(carcass);
        nextPopulationCheck = Time::Scaled() + FirstCheckSeconds;
        return;
    }
    Spawn(WildlifeKind::Chicken, false, 8);
    Spawn(WildlifeKind::Rabbit, false, 5);
    Spawn(WildlifeKind::Deer, false, 3);
    Spawn(WildlifeKind::Boar, false, BoarTarget(game->World->UnlockRadius()));
    nextPopulationCheck = Time::Scaled() + CheckSeconds;
}

void WildlifeSystem::Capture(VantrethSaveData& record) const
{
    record.Wildlife.clear();
    for (const WildlifeAgent* animal : animals)
        if (animal && !animal->IsDefeated) record.Wildlife.push_back(animal->Capture());
    record.WildlifeCarcasses.clear();
    for (const WildlifeCarcass* carcass : carcasses)
        if (carcass && carcass->FreshnessSeconds() > 0) record.WildlifeCarcasses.push_back(carcass->Capture());
}

WildlifeAgent* WildlifeSystem::Restore(const WildlifeSaveData& saved)
{
    if (!IsKnown(saved.Kind)) return nullptr;
    const Vector3 position(saved.X, saved.Y, saved.Z);
    WorldTile* own = game->World->GetTile(WorldGrid::WorldToGrid(position));
    const bool isFree = own && own->IsWalkable();
    WorldTile* tile = isFree ? own : FindSpawnTile(saved.Kind, IsHostile(saved.Kind));
    if (!tile) return nullptr;

    WildlifeSaveData animal = saved;
    if (animal.AppearanceSeed == 0) animal.AppearanceSeed = DrawAppearance();
    WildlifeAgent& restored = Add(animal, *tile);
    if (isFree) restored.Object().SetPosition(position);
    ++serial;
    return &restored;
}

WildlifeAgent& WildlifeSystem::Add(const WildlifeSaveData& animal, const WorldTile& tile)
{
    SceneObject& object = SceneObject::Create(WildlifeNames.Name(animal.Kind), animalRoot);
    WildlifeAgent& added = object.Add<WildlifeAgent>();
    added.Configure(*game, *this, animal, tile);
    animals.push_back(&added);
    return added;
}

// ---- Population

int WildlifeSystem::Count(WildlifeKind kind) const
{
    return static_cast<int>(
        std::ranges::count_if(animals, [&](const WildlifeAgent* animal) { return animal && animal->Kind == kind; }));
}

bool WildlifeSystem::IsSuitableHabitat(WildlifeKind kind, const WorldTile& tile)
{
    const std::size_t ground = static_cast<std::size_t>(tile.Terrain());
    if (!IsKnown(kind) || ground >= std::size(Habitats[0])) return tile.IsWalkable();
    return Habitats[static_cast<std::size_t>(kind)][ground];
}

WorldTile* WildlifeSystem::FindSpawnTile(WildlifeKind kind, bool atBorder)
{
    const WorldGrid& world = *game->World;
    const int center = world.Size() / 2;
    const bool isYoung = ColonyProgression::CurrentStage(game) < ColonyProgression::EstablishedColonyStage;
    // Whoever comes over the border comes from outside: no closed wall has it on the wrong side.
    const WorldTile* wilds = atBorder ? FindFarthestLand(world) : nullptr;
    std::optional<TileMap> land;
    if (wilds) land = WithGatesShut(*game);
    for (int radius = world.UnlockRadius(); radius < center; radius += BorderWidth + 1)
    {
        const int nearest = atBorder  ? std::max(radius - BorderWidth, YoungColonyPreyRadius)
                            : isYoung ? YoungColonyPreyRadius
                                      : PreyRadius;
        for (int attempt = 0; attempt < SpawnAttempts; ++attempt)
        {
            const int x = random.Next(center - radius, center + radius + 1);
            const int z = random.Next(center - radius, center + radius + 1);
            if (std::max(std::abs(x - center), std::abs(z - center)) < nearest) continue;
            WorldTile* tile = world.GetTile({x, z});
            // Nobody appears inside a tree, or where no land leads to the colony.
            if (!tile || !tile->IsBuildable() || !IsSuitableHabitat(kind, *tile) || !IsJoinedToColony(world, {x, z}))
                continue;
            if (!land || land->HasWay(wilds->Grid(), {x, z}, TileMap::Closed)) return tile;
        }
        // The walls may stand around all the land that is secured. Then it appears before them.
        if (!land) break;
    }
    return nullptr;
}

int WildlifeSystem::DrawAppearance() { return random.Next(LowestSeed, std::numeric_limits<int>::max()); }

bool WildlifeSystem::Spawn(WildlifeKind kind, bool atBorder)
{
    const WorldTile* tile = FindSpawnTile(kind, atBorder);
    if (!tile) return false;
    WildlifeSaveData animal;
    animal.Kind = kind;
    animal.AppearanceSeed = DrawAppearance();
    animal.Id = Fill("{0}_{1}_{2}", ToLower(WildlifeNames.Name(kind)), animal.AppearanceSeed, serial++);
    Add(animal, *tile);
    return true;
}

int WildlifeSystem::Spawn(WildlifeKind kind, bool atBorder, int count)
{
    int placed = 0;
    for (int i = 0; i < count; ++i)
        if (Spawn(kind, atBorder)) ++placed;
    return placed;
}

int WildlifeSystem::SpawnPredatorWave(int count) { return Spawn(WildlifeKind::Tiger, true, count); }

void WildlifeSystem::OnUpdate()
{
    if (!game || Time::Scaled() < nextPopulationCheck) return;
    nextPopulationCheck = Time::Scaled() + CheckSeconds;
    RemoveMissing(animals);
    RemoveMissing(carcasses);
    if (Count(WildlifeKind::Chicken) <= 5) Spawn(WildlifeKind::Chicken, false, 2);
    if (Count(WildlifeKind::Rabbit) <= 2) Spawn(WildlifeKind::Rabbit, false);
    if (Count(WildlifeKind::Deer) < 2) Spawn(WildlifeKind::Deer, false);
    if (Count(WildlifeKind::Boar) < BoarTarget(game->World->UnlockRadius())) Spawn(WildlifeKind::Boar, true);
}

void WildlifeSystem::OnTerritoryExpanded()
{
    Spawn(WildlifeKind::Chicken, false, 3);
    Spawn(WildlifeKind::Rabbit, false, 2);
    Spawn(WildlifeKind::Deer, false);
    const int radius = game->World->UnlockRadius();
    const int boars = BoarTarget(radius) - Count(WildlifeKind::Boar);
    Spawn(WildlifeKind::Boar, true, boars);
    const int tigers = TigerTarget(radius) - Count(WildlifeKind::Tiger);
    Spawn(WildlifeKind::Tiger, true, tigers);
    if (tigers > 0) game->Say("Tracks at the new border warn of a dangerous predator.");
    else if (boars > 0) game->Say("Fresh boar tracks mark the newly opened frontier.");
}

// ---- Who is near

WildlifeAgent* WildlifeSystem::FindNearestCompanion(const WildlifeAgent& animal, float range) const
{
    if (animal.IsHostile()) return nullptr;
    WildlifeAgent* companion = nullptr;
    float nearest = range * range;
    for (WildlifeAgent* other : animals)
    {
        if (!other || other == &animal || other->Kind != animal.Kind || other->IsDefeated) continue;
        const float distance = DistanceSquared(other->Object().Position(), animal.Object().Position());
        if (distance >= nearest) continue;
        nearest = distance;
        companion = other;
    }
    return companion;
}

WildlifeAgent* WildlifeSystem::FindNearestHostile(const Vector3& position) const
{
    return FindHostile(animals, position, [](const WildlifeAgent&) { return true; });
}

WildlifeAgent* WildlifeSystem::FindNearestReachableHostile(const SettlerAgent& resident) const
{
    return FindHostile(animals, resident.Object().Position(), [&](const WildlifeAgent& animal) {
        WorldTile* beside = nullptr;
        return resident.CanReachWildlife(&animal, beside);
    });
}

// ---- Hunting

WildlifeAgent* WildlifeSystem::FindNearestReachableHuntable(SettlerAgent* resident, WorldTile*& approach)
{
    approach = nullptr;
    if (!resident) return nullptr;
    bool isPlentiful[std::size(Reserve)];
    for (std::size_t kind = 0; kind < std::size(Reserve); ++kind)
        isPlentiful[kind] = Count(static_cast<WildlifeKind>(kind)) > Reserve[kind];

    WildlifeAgent* prey = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (std::size_t i = animals.size(); i-- > 0;)
    {
        WildlifeAgent* animal = animals[i];
        if (!animal || animal->IsDefeated || animal->IsHostile()) continue;
        if (!isPlentiful[static_cast<std::size_t>(animal->Kind)]) continue;
        const float distance = DistanceSquared(animal->Object().Position(), resident->Object().Position());
        WorldTile* beside = nullptr;
        if (distance >= nearest || !resident->CanReachWildlife(animal, beside)) continue;
        nearest = distance;
        prey = animal;
        approach = beside;
    }
    return prey;
}

WildlifeCarcass* WildlifeSystem::OnAnimalDefeated(WildlifeAgent& animal, SettlerAgent* hunter)
{
    Remove(animals, animal);
    if (game->Audio) game->Audio->PlayCombat();
    game->RecordWildlifeDefeated(animal.Kind);
    if (hunter) hunter->AddExperience(animal.IsHostile() ? HostileExperience : PreyExperience);

    const Vector3 place = animal.Object().Position();
    WildlifeCarcass& carcass = SpawnCarcass({"game_" + animal.Id, animal.Kind, animal.AppearanceSeed, place.x, place.y,
                                             place.z, animal.FoodYield, Time::Utc()});
    game->Say(Fill(animal.IsHostile() ? Pattern("{0} defeated a {1}. Field dress it to recover {2} food.")
                                      : Pattern("{0} brought down a {1}. Field dressing can recover {2} food."),
                   hunter ? hunter->DisplayName() : std::string("The colony"), ToLower(animal.DisplayName),
                   animal.FoodYield));
    if (animal.Kind == WildlifeKind::Tiger && game->Threats) game->Threats->OnPredatorDefeated();
    game->RequestSave();
    return &carcass;
}

// ---- Carcasses

int WildlifeSystem::FreshCarcassCount() const
{
    return static_cast<int>(
        std::ranges::count_if(carcasses, [](const WildlifeCarcass* carcass) { return carcass != nullptr; }));
}

WildlifeCarcass& WildlifeSystem::SpawnCarcass(const WildlifeCarcassSaveData& carcass)
{
    WildlifeCarcassSaveData named = carcass;
    if (IsBlank(named.Id)) named.Id = Fill("carcass_{0}_{1}", WildlifeNames.Name(named.Kind), serial++);
    WildlifeCarcass& added = SceneObject::Create("Fresh Carcass", carcassRoot).Add<WildlifeCarcass>();
    added.Configure(*this, game->World, named);
    carcasses.push_back(&added);
    return added;
}

bool WildlifeSystem::TryClaimClosestCarcass(SettlerAgent* resident, WildlifeCarcass*& closest)
{
    closest = nullptr;
    if (!resident) return false;
    const WorldGrid& world = *game->World;
    const Vector3 from = resident->Object().Position();
    float nearest = std::numeric_limits<float>::infinity();
    for (std::size_t i = carcasses.size(); i-- > 0;)
    {
        WildlifeCarcass* carcass = carcasses[i];
        if (!carcass || carcass->IsClaimed() || carcass->FreshnessSeconds() <= 0) continue;
        const Vector3 place = carcass->Object().Position();
        const float distance = DistanceSquared(place, from);
        if (distance >= nearest) continue;
        // One that finds no room, or that nobody can reach, must not keep the others waiting until they are spoiled.
        if (game->Logistics && !game->Logistics->HasRoomForHarvest(carcass->FoodYield)) continue;
        const GridPosition tile = WorldGrid::WorldToGrid(place);
        if (!world.HasWay(from, tile) && !world.Map().HasWayBeside(WorldGrid::WorldToGrid(from), tile, TileMap::Closed))
            continue;
        nearest = distance;
        closest = carcass;
    }
    std::string message;
    return closest && closest->TryClaim(resident, message);
}

void WildlifeSystem::CompleteCarcass(WildlifeCarcass& carcass)
{
    Remove(carcasses, carcass);
    carcass.Object().Destroy();
    game->RequestSave();
}

void WildlifeSystem::RemoveCarcass(WildlifeCarcass& carcass, bool isSpoiled)
{
    const std::string name = ToLower(WildlifeNames.Name(carcass.Kind));
    CompleteCarcass(carcass);
    if (isSpoiled) game->Say(Fill("A {0} carcass spoiled before it was collected.", name));
}
}
