#pragma once

#include "engine/core/Component.h"
#include "engine/math/SeededRandom.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <string>
#include <vector>

// Owns every animal and every carcass of a colony; their objects stand below its own. It keeps the land populated: a
// few at a time while the colony lives, more whenever it secures land. Tigers come only with new land and in the waves
// of the frontier's threats.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
class WildlifeAgent;
class WildlifeCarcass;
class WorldTile;
struct VantrethSaveData;
struct WildlifeCarcassSaveData;
struct WildlifeSaveData;

class WildlifeSystem final : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // Destroyed ones read as none.
    const std::vector<Handle<WildlifeAgent>>& Animals() const { return animals; }
    const std::vector<Handle<WildlifeCarcass>>& Carcasses() const { return carcasses; }
    int Count(WildlifeKind kind) const;
    int FreshCarcassCount() const;

    // ---- Where animals live
    static bool IsSuitableHabitat(WildlifeKind kind, const WorldTile& tile);
    // Somewhere on the secured land, or at its border. Whether there was a place.
    bool Spawn(WildlifeKind kind, bool atBorder);
    // An animal that was saved, or that a test describes; none if it has no place.
    WildlifeAgent* Restore(const WildlifeSaveData& saved);
    void OnTerritoryExpanded();
    // The nearest of its own kind; predators have none.
    WildlifeAgent* FindNearestCompanion(const WildlifeAgent& animal, float range) const;

    // ---- Predators. Only tigers count as inside the colony
    int HostileCount() const { return Count(WildlifeKind::Tiger); }
    WildlifeAgent* FindNearestHostile(const Vector3& position) const;
    WildlifeAgent* FindNearestReachableHostile(const SettlerAgent& resident) const;
    // How many of them found a place.
    int SpawnPredatorWave(int count);

    // ---- Hunting and field dressing
    // The nearest prey of which enough are left, and the tile from which the resident reaches it.
    WildlifeAgent* FindNearestReachableHuntable(SettlerAgent* resident, WorldTile*& approach);
    bool TryClaimClosestCarcass(SettlerAgent* resident, WildlifeCarcass*& closest);
    // The animal leaves the list, and a carcass lies in its place. The hunter may be none.
    WildlifeCarcass* OnAnimalDefeated(WildlifeAgent& animal, SettlerAgent* hunter);
    WildlifeCarcass& SpawnCarcass(const WildlifeCarcassSaveData& carcass);
    void CompleteCarcass(WildlifeCarcass& carcass);
    void RemoveCarcass(WildlifeCarcass& carcass, bool isSpoiled);

private:
    WorldTile* FindSpawnTile(WildlifeKind kind, bool atBorder);
    WildlifeAgent& Add(const WildlifeSaveData& animal, const WorldTile& tile);
    // How many of them found a place.
    int Spawn(WildlifeKind kind, bool atBorder, int count);
    int DrawAppearance();

    std::vector<Handle<WildlifeAgent>> animals;
    std::vector<Handle<WildlifeCarcass>> carcasses;

    Handle<VantrethGame> game;
    SeededRandom random{0};
    Handle<SceneObject> animalRoot;
    Handle<SceneObject> carcassRoot;
    // Game time.
    double nextPopulationCheck = 0;
    // Numbers the identifiers.
    int serial = 0;
};
}
