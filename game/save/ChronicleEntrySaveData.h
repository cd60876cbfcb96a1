#pragma once

#include "game/society/ChronicleCategory.h"

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// One entry of the colony's chronicle.
namespace Vantreth
{
struct ChronicleEntrySaveData
{
    std::int64_t Unix = 0;
    std::string Title;
    std::string Detail;
    ChronicleCategory Category = ChronicleCategory::Family;

    static std::span<const Engine::JsonField> JsonFields();
};
}
