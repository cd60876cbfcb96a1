#pragma once

#include "engine/text/EnumNames.h"
#include "game/Engine.h"
#include "game/economy/StockpilePriorityKind.h"

// As the player reads them.
namespace Vantreth
{
inline constexpr auto StockpilePriorityNames = NamesOf<StockpilePriorityKind>({"Low", "Normal", "High", "Critical"});
}
