#pragma once

#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <functional>
#include <optional>
#include <span>

// A town drawn as text: a letter for each tile, and the north above. Its hearths burn.
//
//     #  wall       T  guard tower    S  Shelter        W  Workshop   H  Hearth          R  Research Table
//     G  gate       ^  spike trap     K  Kitchen        C  Clinic     B  Bedroll         V  Clan Town Hall
//     P  Stockpile  F  Farm           L  lumber camp    Q  Quarry     D  Dining Table    O  Well
namespace Vantreth
{
class BuildingSystem;
class VantrethGame;
enum class BuildingKind : int;
struct BuildingSaveData;

using TownRows = std::span<const char* const>;

std::optional<BuildingKind> KindOfLetter(char letter);

// All buildings look towards the middle. No tree or stone stays between them. Each record may be changed before its
// building is made.
BuildingSystem& RaiseTown(VantrethGame& game, GridPosition middle, TownRows rows,
                          const std::function<void(BuildingSaveData&)>& change = {});
}
