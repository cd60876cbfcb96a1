#pragma once

#include "game/frontier/WildlifeKind.h"

#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// A living animal.
namespace Vantreth
{
struct WildlifeSaveData
{
    std::string Id;
    WildlifeKind Kind = WildlifeKind::Chicken;
    int AppearanceSeed = 0;
    float X = 0;
    float Y = 0;
    float Z = 0;
    float Health = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
