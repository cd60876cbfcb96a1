#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/Engine.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"

#include <algorithm>
#include <optional>
#include <unordered_set>

// Earlier worlds were smaller. A colony keeps its place in the landscape when its tiles are counted from the middle of
// today's world. Positions of residents and animals are measured from there anyway.
namespace Vantreth
{
namespace
{
constexpr int TodaysSize = 60;
constexpr int EarlierSize = 42;

struct Recentring
{
    explicit Recentring(int sourceSize) : Size(sourceSize), Offset((TodaysSize - sourceSize) / 2) {}

    int Shifted(int coordinate) const { return CappedSum(coordinate, Offset); }

    static bool IsInside(int x, int z) { return x >= 0 && x < TodaysSize && z >= 0 && z < TodaysSize; }

    // None when there is no such tile, or none any more.
    std::optional<int> Tile(int id) const
    {
        if (id < 0 || id >= Size * Size) return std::nullopt;
        const int x = id % Size + Offset;
        const int z = id / Size + Offset;
        if (!IsInside(x, z)) return std::nullopt;
        return x + TodaysSize * z;
    }

    const int Size;
    const int Offset;
};

// Of equal ids the last one stays.
void MoveIds(std::vector<int>& ids, const Recentring& recentring)
{
    std::unordered_set<int> taken;
    std::vector<int> moved;
    for (auto id = ids.rbegin(); id != ids.rend(); ++id)
    {
        const std::optional<int> tile = recentring.Tile(*id);
        if (tile && taken.insert(*tile).second) moved.push_back(*tile);
    }
    ids.assign(moved.rbegin(), moved.rend());
}

template <class Record>
void MoveRecords(std::vector<Record>& records, const Recentring& recentring)
{
    std::erase_if(records, [&](Record& record) {
        const std::optional<int> tile = recentring.Tile(record.Id);
        record.Id = tile.value_or(-1);
        return !tile;
    });
}
}

std::string MoveOntoTodaysWorld(VantrethSaveData& record)
{
    const bool hasSize = record.Version >= FirstVersionWithWorldSize && record.WorldSize > 0;
    const int size = hasSize ? record.WorldSize : EarlierSize;
    if (size == TodaysSize) return {};
    if (size < 8 || size > 128 || size % 2 != 0)
        return Fill("World size {0} cannot be safely migrated to {1}.", size, TodaysSize);

    const Recentring recentring(size);
    if (record.HasBaseCenter)
    {
        record.BaseX = recentring.Shifted(record.BaseX);
        record.BaseZ = recentring.Shifted(record.BaseZ);
    }
    if (record.HasGatherArea)
    {
        record.GatherX = recentring.Shifted(record.GatherX);
        record.GatherZ = recentring.Shifted(record.GatherZ);
    }
    std::erase_if(record.Buildings, [&](const std::shared_ptr<BuildingSaveData>& building) {
        if (!building) return true;
        building->X = recentring.Shifted(building->X);
        building->Z = recentring.Shifted(building->Z);
        return !Recentring::IsInside(building->X, building->Z);
    });
    MoveIds(record.DepletedResourceIds, recentring);
    MoveRecords(record.DynamicResources, recentring);
    MoveIds(record.RoofZoneIds, recentring);
    MoveRecords(record.RoofPlans, recentring);
    record.WorldSize = TodaysSize;
    return {};
}
}
