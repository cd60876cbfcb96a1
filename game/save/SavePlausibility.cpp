#include "engine/text/Text.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"

#include <algorithm>
#include <cmath>
#include <string_view>
#include <unordered_map>

// What no colony can hold: a text with an intact hash may still have been written by a faulty build.
namespace Vantreth
{
namespace
{
constexpr int SmallestWorld = 8;
constexpr int LargestWorld = 128;
constexpr std::size_t MostBuildings = 20'000;
// People, too: some join every day and nobody leaves, and a colony beyond its limit could never be saved again.
constexpr std::size_t MostObjects = 100'000;

bool AreFinite(std::initializer_list<float> values)
{
    return std::all_of(values.begin(), values.end(), [](float value) { return std::isfinite(value); });
}

std::string FindImplausibleResident(const VantrethSaveData& record)
{
    const auto& residents = record.Settlers;
    std::unordered_map<std::string_view, std::size_t> lastOfId;
    for (std::size_t i = 0; i < residents.size(); ++i)
        if (residents[i]) lastOfId[residents[i]->Id] = i;

    for (std::size_t i = 0; i < residents.size(); ++i)
    {
        const SettlerSaveData* const resident = residents[i].get();
        if (!resident || IsBlank(resident->Id) || !AreFinite({resident->X, resident->Y, resident->Z, resident->Health}))
            return "A resident record was incomplete or invalid.";
        if (lastOfId[resident->Id] != i) return "The save contained duplicate resident identities.";
    }
    return {};
}
}

std::string FindImplausible(const VantrethSaveData& record)
{
    if (record.Version < 0) return "The save version was invalid.";
    if (record.Seed < 1) return "The colony seed was missing.";
    if (record.Version >= FirstVersionWithWorldSize &&
        (record.WorldSize < SmallestWorld || record.WorldSize > LargestWorld))
        return "The saved world dimensions were outside safe limits.";
    if (record.UnlockRadius < 1 || record.UnlockRadius > LargestWorld)
        return "The unlocked frontier radius was outside safe limits.";
    if (!AreFinite(
            {record.WorldTimeOfDay, record.CameraFocusX, record.CameraFocusZ, record.CameraZoom, record.CameraYaw}))
        return "The save contained an invalid world or camera value.";
    if (std::min({record.Wood, record.Stone, record.Food, record.IronOre, record.Iron, record.Embers, record.Water,
                  record.Gold}) < 0)
        return "The save contained a negative resource total.";
    if (record.Buildings.size() > MostBuildings ||
        std::max({record.Settlers.size(), record.DynamicResources.size(), record.Wildlife.size(),
                  record.WildlifeCarcasses.size()}) > MostObjects)
        return "The save contained more world objects than the safe limit.";

    if (std::string failure = FindImplausibleResident(record); !failure.empty()) return failure;
    for (const auto& building : record.Buildings)
        if (!building || !AreFinite({building->PositionOffsetX, building->PositionOffsetZ, building->Condition}))
            return "A building record was incomplete or invalid.";
    return {};
}
}
