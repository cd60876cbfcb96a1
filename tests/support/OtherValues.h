#pragma once

#include "engine/data/Json.h"
#include "game/save/VantrethSaveData.h"

#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <vector>

namespace Vantreth
{
// Gives every number, text and switch of the text another value: each a different one, or what newNumber says.
using NewNumber = std::function<std::string(bool isLong)>;

inline std::string WithOtherValues(const std::string& text, const NewNumber& newNumber = {})
{
    std::string changed;
    std::string key;
    int count = 0;
    for (std::size_t at = 0; at < text.size();)
    {
        if (text[at] == '"')
        {
            const std::size_t end = text.find('"', at + 1);
            if (text[end + 1] == ':')
            {
                key = text.substr(at, end + 1 - at);
                changed += key;
            }
            else changed += "\"text " + std::to_string(++count) + "\"";
            at = end + 1;
        }
        else if (const std::size_t end = text.find_first_of(",}]:{[", at); end > at)
        {
            const std::string value = text.substr(at, end - at);
            const bool isLong = key.ends_with("Unix\"") || key == "\"SaveSequence\"";
            if (value == "false" || value == "true") changed += value == "true" ? "false" : "true";
            else if (newNumber) changed += newNumber(isLong);
            else changed += std::to_string((isLong ? 5'000'000'000 : 1000) + ++count);
            at = end;
        }
        else changed += text[at++];
    }
    return changed;
}

template <class Record>
std::string TextOf(const Engine::JsonField& field, const Record& record)
{
    Engine::JsonWriter writer;
    field.Write(writer, reinterpret_cast<const char*>(&record) + field.Offset);
    return writer.Take();
}

// The names of the top-level fields that differ.
inline std::vector<std::string> Differences(const VantrethSaveData& a, const VantrethSaveData& b)
{
    std::vector<std::string> names;
    for (const Engine::JsonField& field : VantrethSaveData::JsonFields())
        if (TextOf(field, a) != TextOf(field, b)) names.emplace_back(field.Name);
    return names;
}

// A colony with one record of every kind at least, in which every field of every record has a value of its own.
inline VantrethSaveData ColonyOfOtherValues(const NewNumber& newNumber = {})
{
    VantrethSaveData colony;
    colony.CraftQueue = colony.KitchenPreparedServings = {1, 2};
    colony.DepletedResourceIds = colony.RoofZoneIds = {3, 4, 5};
    colony.OwnedStoreSettlers.resize(1);
    colony.Buildings = {std::make_shared<BuildingSaveData>(), std::make_shared<BuildingSaveData>()};
    colony.Settlers = {std::make_shared<SettlerSaveData>(), std::make_shared<SettlerSaveData>()};
    colony.Settlers[0]->ScheduleBlocks = colony.Settlers[0]->JobPriorities = {1};
    colony.Settlers[0]->Memories.resize(2);
    colony.ResidentRelationships.resize(1);
    colony.DynamicResources.resize(1);
    colony.Wildlife.resize(1);
    colony.WildlifeCarcasses.resize(1);
    colony.RoofPlans.resize(1);
    colony.Raiders.resize(1);
    colony.ColonyRequests.resize(1);
    colony.ChronicleEntries.resize(1);
    Engine::ReadJson(WithOtherValues(Engine::WriteJson(colony), newNumber), colony);
    return colony;
}

// Every number is the largest or the smallest that its field can hold.
inline VantrethSaveData ColonyOfExtremes(bool isLargest)
{
    return ColonyOfOtherValues([isLargest](bool isLong) {
        using Long = std::numeric_limits<std::int64_t>;
        using Int = std::numeric_limits<int>;
        return isLong ? std::to_string(isLargest ? Long::max() : Long::min())
                      : std::to_string(isLargest ? Int::max() : Int::min());
    });
}
}
