#pragma once

#include "game/frontier/RaiderFactionKind.h"

#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// A raider in the colony.
namespace Vantreth
{
struct RaiderSaveData
{
    std::string Id;
    RaiderFactionKind Faction = RaiderFactionKind::DustJackals;
    int AppearanceSeed = 0;
    float X = 0;
    float Y = 0;
    float Z = 0;
    float Health = 0;
    bool IsRetreating = false;

    static std::span<const Engine::JsonField> JsonFields();
};
}
