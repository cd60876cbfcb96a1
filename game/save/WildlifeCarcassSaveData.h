#pragma once

#include "game/frontier/WildlifeKind.h"

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// A slain animal that still holds food.
namespace Vantreth
{
struct WildlifeCarcassSaveData
{
    std::string Id;
    WildlifeKind Kind = WildlifeKind::Chicken;
    int AppearanceSeed = 0;
    float X = 0;
    float Y = 0;
    float Z = 0;
    int FoodYield = 0;
    std::int64_t KilledUnix = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
