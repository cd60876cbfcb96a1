#pragma once

#include "game/save/VantrethSaveData.h"

#include <cstdint>

// A colony as large as the game gets, after months of play: what benchmarks, pictures and the driver open. 30 residents
// who all know each other, 200 buildings behind a wall, 75 animals, six raiders at the gate, and some 900 trees and
// stones around.
//
// The same seed and time give the same record on every machine. All its timers are set around the time of the save,
// so whoever opens it in a game gives that game's time.
namespace Vantreth
{
VantrethSaveData FullColony(int seed = 12345, std::int64_t utc = 1'700'000'000);
}
