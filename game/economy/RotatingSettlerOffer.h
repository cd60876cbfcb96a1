#pragma once

#include "engine/math/Color.h"
#include "game/Engine.h"
#include "game/economy/StoreSettlerBonusKind.h"
#include "game/economy/StoreSettlerRarity.h"

#include <string>

// One settler of the store's roster of the day. The roster follows from the colony's seed and the date and is never
// saved.
namespace Vantreth
{
struct RotatingSettlerOffer
{
    std::string OfferId;
    std::string DisplayName;
    std::string Title;
    int AppearanceSeed = 0;
    StoreSettlerRarity Rarity = StoreSettlerRarity::Common;
    StoreSettlerBonusKind BonusKind = StoreSettlerBonusKind::Woodwork;
    int BonusPercent = 0;
    int GoldValue = 0;
    // As it is shown.
    std::string Price;
    Color Accent;
};
}
