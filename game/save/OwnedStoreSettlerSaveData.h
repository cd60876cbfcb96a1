#pragma once

#include "game/economy/StoreSettlerBonusKind.h"
#include "game/economy/StoreSettlerRarity.h"

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// A settler whom the account obtained from the store.
namespace Vantreth
{
struct OwnedStoreSettlerSaveData
{
    std::string OfferId;
    std::string ResidentId;
    std::string DisplayName;
    std::string Title;
    int AppearanceSeed = 0;
    StoreSettlerRarity Rarity = StoreSettlerRarity::Common;
    StoreSettlerBonusKind BonusKind = StoreSettlerBonusKind::Woodwork;
    int BonusPercent = 0;
    int GoldValue = 0;
    std::int64_t AcquiredUnix = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
