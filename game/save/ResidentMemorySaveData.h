#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// Something that a resident remembers.
namespace Vantreth
{
struct ResidentMemorySaveData
{
    std::int64_t Unix = 0;
    std::string Title;
    std::string Detail;
    int MoodImpact = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
