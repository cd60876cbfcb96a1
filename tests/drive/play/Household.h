#pragma once

#include <string>

// What many tasks need: buildings, materials, hands. As steps (Steps.h), which are empty when everything is there.
namespace Vantreth
{
class ColonyPlayer;
class SettlerAgent;
enum class BuildingKind : int;
enum class ResourceKind : int;

// So many finished ones stand.
std::string HaveBuilt(ColonyPlayer& me, BuildingKind kind, int count = 1);
std::string HaveStored(ColonyPlayer& me, int wood, int stone);
// A larger stockpile, or one more.
std::string MakeRoom(ColonyPlayer& me);
// Somebody cuts wood or stone until told otherwise.
std::string KeepGathering(ColonyPlayer& me, ResourceKind kind);
}
