#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string>

// Fights with animals and raiders, and the dressing of what was hunted. Made where it is needed and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
class WildlifeAgent;
class WildlifeCarcass;
class WorldTile;
struct SettlerState;

// Where to stand beside an animal or a carcass.
bool TryFindReachableWildlifeTile(const SettlerAgent& resident, const Vector3& worldPosition, WorldTile*& tile);
// Whether there is room for the meat.
bool CanBeginNonHostileHunt(const SettlerAgent& resident, std::string& reason);

struct SettlerCombat
{
    explicit SettlerCombat(SettlerAgent& resident);

    bool CanHunt(const WildlifeAgent* animal, std::string& message) const;
    void BeginHunt(WildlifeAgent& animal);
    // Called, ordered or by its own choice: for a while its routine does not call it away.
    bool TryBeginHunt(WildlifeAgent* animal, std::string& message);
    void UpdateCombat();
    // Back to where it was called from, if it has nothing else to do and that is far away.
    bool TryWalkBack();
    // Whoever was called against predators and fights none at the moment.
    void GoForNextPredator();

    // A way and a target, or nothing. Whoever has claimed the carcass gives it back if this fails.
    bool BeginCarcassHarvest(WildlifeCarcass* carcass);
    void UpdateCarcassHarvest();

    SettlerAgent& resident;
    SettlerState& state;
    VantrethGame& game;
};
}
