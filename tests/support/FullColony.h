#pragma once

#include "game/save/VantrethSaveData.h"

#include <cstdint>

// A colony after months of play: what benchmarks, pictures and the driver open. 30 residents who all know each other, a
// child, a town of 200 buildings with its wall, 75 animals, and some 900 trees and stones around.
//
// The same seed and time give the same record on every machine. All its timers are set around the time of the save,
// so whoever opens it in a game gives that game's time.
namespace Vantreth
{
VantrethSaveData FullColony(int seed = 12345, std::int64_t utc = 1'700'000'000);
// Six raiders stand before a gate, and predators among the herds.
VantrethSaveData FullColonyInRaid(int seed = 12345, std::int64_t utc = 1'700'000'000);
// For four more weeks its player has recruited whoever the store offered, and built for them: 114 residents and 354
// buildings. Nothing in the game ends that growth.
VantrethSaveData LargeColony(int seed = 12345, std::int64_t utc = 1'700'000'000);
}
