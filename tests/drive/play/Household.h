#pragma once

#include "tests/drive/play/Steps.h"

// What many tasks need: buildings, materials, hands. There is nothing to wait for once it is all there.
namespace Vantreth
{
class SettlerAgent;
enum class BuildingKind : int;
enum class CraftRecipeId : int;
enum class ResourceKind : int;
enum class SettlerWorkFocus : int;

// So many finished ones stand.
Wait HaveBuilt(ColonyPlayer& me, BuildingKind kind, int count = 1);
Wait HaveStored(ColonyPlayer& me, int wood, int stone);
// A larger stockpile, or one more.
Wait MakeRoom(ColonyPlayer& me);
// Somebody cuts wood or stone until told otherwise.
Wait KeepGathering(ColonyPlayer& me, ResourceKind kind);
// So many of a Workshop's products are in stock.
Wait HaveCrafted(ColonyPlayer& me, CraftRecipeId product, int count = 1);
// At least one of those who can has this duty.
Wait KeepOnDuty(ColonyPlayer& me, SettlerWorkFocus duty);
}
