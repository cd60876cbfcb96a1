#include "game/economy/ColonyLogisticsSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResearchSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <ranges>
#include <utility>

namespace Vantreth
{
namespace
{
// All that can be stored, in the order in which it is listed. What no longer fits goes in the opposite order.
struct Shelf
{
    ResourceKind Kind;
    int BuildingSaveData::*Amount;
};
constexpr Shelf Shelves[] = {
    {ResourceKind::Wood, &BuildingSaveData::StoredWood}, {ResourceKind::Stone, &BuildingSaveData::StoredStone},
    {ResourceKind::Food, &BuildingSaveData::StoredFood}, {ResourceKind::IronOre, &BuildingSaveData::StoredIronOre},
    {ResourceKind::Iron, &BuildingSaveData::StoredIron}, {ResourceKind::Water, &BuildingSaveData::StoredWater},
};

constexpr int BitOf(ResourceKind kind) { return 1 << static_cast<int>(kind); }

constexpr int StorableResourceMask = [] {
    int mask = 0;
    for (const Shelf& shelf : Shelves) mask |= BitOf(shelf.Kind);
    return mask;
}();

const Shelf* ShelfOf(ResourceKind kind)
{
    const auto* shelf = std::ranges::find(Shelves, kind, &Shelf::Kind);
    return shelf == std::end(Shelves) ? nullptr : shelf;
}

// From the first level on: the room of a level, and what the next one costs.
struct LevelRow
{
    int Capacity;
    int Wood;
    int Stone;
    int Iron;
};
constexpr LevelRow Levels[] = {{140, 12, 4, 0}, {220, 20, 12, 0}, {320, 32, 22, 2}, {460, 48, 36, 5}, {640, 0, 0, 0}};
static_assert(std::size(Levels) == ColonyLogisticsSystem::MaximumStockpileLevel);

constexpr int LastLevelWithoutResearch = 3;
// What tasks, scouts and neighbours leave lying loose, up to some 900 by the end of the tasks.
constexpr int MostEarned = 1000;
// Of one good: more than ten times what the dearest single thing costs.
constexpr int MostNeeded = 2000;

int ValidLevel(int level) { return std::clamp(level, 1, ColonyLogisticsSystem::MaximumStockpileLevel); }
const LevelRow& RowOfLevel(int level) { return Levels[ValidLevel(level) - 1]; }

constexpr int PriorityCount = 4;

// Food and water.
constexpr int LeastForEach = 2;

int AmountOn(const BuildingSaveData& stockpile, const Shelf& shelf) { return std::max(0, stockpile.*shelf.Amount); }

// A record from a save may hold anything, that of a new building nothing yet.
void Normalize(BuildingSaveData& stockpile)
{
    if (stockpile.Kind != BuildingKind::Stockpile) return;
    if (!stockpile.StockpileConfigured)
    {
        for (const Shelf& shelf : Shelves) stockpile.*shelf.Amount = 0;
        stockpile.StockpileConfigured = true;
        stockpile.StockpileFilterMask = StorableResourceMask;
        stockpile.StockpilePriority = StockpilePriorityKind::Normal;
        stockpile.StockpileDeliveries = 0;
        stockpile.LastDeliveryResident.clear();
        stockpile.LastDeliveryUnix = 0;
    }
    stockpile.StockpileFilterMask &= StorableResourceMask;
    stockpile.StockpileLevel = ValidLevel(stockpile.StockpileLevel);
    stockpile.StockpilePriority =
        std::clamp(stockpile.StockpilePriority, StockpilePriorityKind::Low, StockpilePriorityKind::Critical);

    std::int64_t excess = -std::int64_t{RowOfLevel(stockpile.StockpileLevel).Capacity};
    for (const Shelf& shelf : Shelves) excess += AmountOn(stockpile, shelf);
    for (const Shelf& shelf : std::views::reverse(Shelves))
    {
        if (excess <= 0) return;
        const std::int64_t taken = std::min<std::int64_t>(excess, AmountOn(stockpile, shelf));
        stockpile.*shelf.Amount = static_cast<int>(AmountOn(stockpile, shelf) - taken);
        excess -= taken;
    }
}

int Deposit(BuildingSaveData& stockpile, ResourceKind kind, int amount, const SettlerAgent* carrier)
{
    const int taken = std::min(std::max(0, amount), ColonyLogisticsSystem::RemainingCapacity(stockpile));
    if (taken == 0) return 0;
    ColonyLogisticsSystem::SetStored(stockpile, kind, ColonyLogisticsSystem::Stored(stockpile, kind) + taken);
    if (carrier)
    {
        stockpile.StockpileDeliveries = CappedSum(stockpile.StockpileDeliveries, 1);
        stockpile.LastDeliveredResource = kind;
        stockpile.LastDeliveryResident = carrier->DisplayName();
        stockpile.LastDeliveryUnix = Time::Utc();
    }
    return taken;
}
}

void ColonyLogisticsSystem::Configure(VantrethGame& owner)
{
    game = &owner;
    NormalizeAll();
    owner.Inventory->ResourceChanged.Subscribe(*this, &ColonyLogisticsSystem::FollowStock);
}

void ColonyLogisticsSystem::OnBuildingLayoutChanged()
{
    if (!game) return;
    NormalizeAll();
    AllocateLooseInventory();
    game->RequestSave();
}

template <class Act>
void ColonyLogisticsSystem::ForEachStockpile(Act act) const
{
    if (!game || !game->Buildings) return;
    for (PlacedBuilding* stockpile : game->Buildings->FinishedBuildings(BuildingKind::Stockpile))
        if (IsUsableStockpile(stockpile)) act(*stockpile);
}

void ColonyLogisticsSystem::NormalizeAll()
{
    if (!game->Buildings) return;
    for (PlacedBuilding* building : game->Buildings->PlacedBuildings())
        if (building && building->Data) Normalize(*building->Data);
}

// ---- All stockpiles together

int ColonyLogisticsSystem::StockpileCount() const
{
    int count = 0;
    ForEachStockpile([&](const PlacedBuilding&) { ++count; });
    return count;
}

int ColonyLogisticsSystem::TotalStored() const
{
    int total = 0;
    ForEachStockpile([&](const PlacedBuilding& stockpile) { total = CappedSum(total, StoredTotal(*stockpile.Data)); });
    return total;
}

int ColonyLogisticsSystem::TotalCapacity() const
{
    int total = 0;
    ForEachStockpile([&](const PlacedBuilding& stockpile) { total = CappedSum(total, CapacityFor(*stockpile.Data)); });
    return total;
}

int ColonyLogisticsSystem::LooseStorage() const
{
    if (!game) return 0;
    std::int64_t loose = -std::int64_t{TotalStored()};
    for (const Shelf& shelf : Shelves) loose += game->Inventory->Get(shelf.Kind);
    return CappedSum(std::max<std::int64_t>(0, loose), 0);
}

std::string ColonyLogisticsSystem::WhatStillNeedsRoom() const
{
    if (!game || FreeRoom() > 0) return {};
    std::int64_t loose = 0;
    for (const Shelf& shelf : Shelves)
        if (IsAccepted(shelf.Kind)) loose += Loose(shelf.Kind);
    return loose > 0 ? Fill(" {0} loose suppl{0:y|ies} still need{0:s|} room.", loose) : "";
}

std::int64_t ColonyLogisticsSystem::Loose(ResourceKind kind) const
{
    std::int64_t loose = game->Inventory->Get(kind);
    ForEachStockpile([&](const PlacedBuilding& stockpile) { loose -= Stored(*stockpile.Data, kind); });
    return std::max<std::int64_t>(0, loose);
}

bool ColonyLogisticsSystem::CanStore(ResourceKind kind) const
{
    return RoomFor(kind) > 0 || IsMissingForRoom(kind) || (IsShortOf(kind) && StockpileCount() > 0) ||
           (IsHeapedUp() && IsAccepted(kind));
}

DeliveryFailureKind ColonyLogisticsSystem::WhyNotStored(ResourceKind kind) const
{
    using enum DeliveryFailureKind;
    if (CanStore(kind)) return None;
    if (StockpileCount() == 0) return Build_A_Completed_Stockpile_First;
    return IsAccepted(kind) && TotalStored() >= TotalCapacity() ? Storage_Full_Upgrade_Or_Build_Another_Stockpile
                                                                : Stockpile_Filter_Blocks_This_Resource;
}

bool ColonyLogisticsSystem::IsAccepted(ResourceKind kind) const
{
    bool isAccepted = false;
    ForEachStockpile(
        [&](const PlacedBuilding& stockpile) { isAccepted = isAccepted || Accepts(*stockpile.Data, kind); });
    return isAccepted;
}

int ColonyLogisticsSystem::RoomFor(ResourceKind kind) const
{
    int room = 0;
    ForEachStockpile([&](const PlacedBuilding& stockpile) {
        if (Accepts(*stockpile.Data, kind)) room += RemainingCapacity(*stockpile.Data);
    });
    return room;
}

bool ColonyLogisticsSystem::HasRoomForHarvest(int food) const
{
    return RoomFor(ResourceKind::Food) >= food || StockpileCount() == 0 || IsShortOf(ResourceKind::Food) ||
           (IsHeapedUp() && IsAccepted(ResourceKind::Food));
}

bool ColonyLogisticsSystem::IsShortOf(ResourceKind kind) const
{
    return game && (kind == ResourceKind::Food || kind == ResourceKind::Water) &&
           game->Inventory->Get(kind) < LeastForEach * static_cast<int>(game->Settlers().size());
}

bool ColonyLogisticsSystem::IsMissingForRoom(ResourceKind kind) const
{
    if (!game || (kind != ResourceKind::Wood && kind != ResourceKind::Stone) || RoomFor(kind) > 0) return false;
    int wood = 0, stone = 0, lowest = MaximumStockpileLevel;
    BuildingSystem::GetCost(BuildingKind::Stockpile, wood, stone);
    ForEachStockpile([&](const PlacedBuilding& stockpile) {
        lowest = std::min(lowest, ValidLevel(stockpile.Data->StockpileLevel));
    });
    const LevelRow& upgrade = RowOfLevel(lowest);
    const int price = kind == ResourceKind::Wood ? std::max(wood, upgrade.Wood) : std::max(stone, upgrade.Stone);
    const bool isLost = game->Buildings && !game->Buildings->HasStockpileOrPlan();
    return game->Inventory->Get(kind) < price && (isLost || IsAccepted(kind));
}

bool ColonyLogisticsSystem::TakesEveryLoad() const
{
    using enum ResourceKind;
    return IsShortOf(Food) || IsShortOf(Water) || IsHeapedUp() ||
           ((IsMissingForRoom(Wood) || IsMissingForRoom(Stone)) && TotalStored() >= TotalCapacity());
}

PlacedBuilding* ColonyLogisticsSystem::FindRoomOutOfReach() const
{
    int missing = BitOf(ResourceKind::Wood) | BitOf(ResourceKind::Stone);
    for (const SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->IsOnExpedition()) continue;
        if (resident->CarriedGameFood() > 0) missing |= BitOf(ResourceKind::Food);
        if (resident->CarriedResourceAmount() > 0) missing |= BitOf(resident->CarriedResourceKind());
    }
    const auto taken = [](const PlacedBuilding& stockpile) {
        return RemainingCapacity(*stockpile.Data) > 0 ? stockpile.Data->StockpileFilterMask : 0;
    };
    bool isAnyInReach = false;
    ForEachStockpile([&](const PlacedBuilding& stockpile) {
        if (!game->Buildings->CanAnybodyReach(stockpile)) return;
        isAnyInReach = true;
        missing &= TakesEveryLoad() ? 0 : ~taken(stockpile);
    });
    PlacedBuilding *first = nullptr, *found = nullptr;
    ForEachStockpile([&](PlacedBuilding& stockpile) {
        if (!first) first = &stockpile;
        if (!found && taken(stockpile) & missing) found = &stockpile;
    });
    return found || isAnyInReach ? found : first;
}

bool ColonyLogisticsSystem::IsHeapedUp() const { return LooseStorage() > MostEarned; }

bool ColonyLogisticsSystem::HasPlenty(ResourceKind kind) const
{
    return game && game->Inventory->Get(kind) > MostNeeded;
}

// ---- One stockpile

bool ColonyLogisticsSystem::IsUsableStockpile(const PlacedBuilding* building)
{
    return building && building->Data && building->Kind() == BuildingKind::Stockpile && building->IsComplete();
}

int ColonyLogisticsSystem::CapacityFor(const BuildingSaveData& stockpile)
{
    return stockpile.Kind == BuildingKind::Stockpile ? CapacityForLevel(stockpile.StockpileLevel) : 0;
}

int ColonyLogisticsSystem::CapacityForLevel(int level) { return RowOfLevel(level).Capacity; }

int ColonyLogisticsSystem::RemainingCapacity(const BuildingSaveData& stockpile)
{
    return std::max(0, CapacityFor(stockpile) - StoredTotal(stockpile));
}

int ColonyLogisticsSystem::StoredTotal(const BuildingSaveData& stockpile)
{
    int total = 0;
    for (const Shelf& shelf : Shelves) total = CappedSum(total, AmountOn(stockpile, shelf));
    return total;
}

int ColonyLogisticsSystem::Stored(const BuildingSaveData& stockpile, ResourceKind kind)
{
    const Shelf* shelf = ShelfOf(kind);
    return shelf ? AmountOn(stockpile, *shelf) : 0;
}

void ColonyLogisticsSystem::SetStored(BuildingSaveData& stockpile, ResourceKind kind, int amount)
{
    if (const Shelf* shelf = ShelfOf(kind)) stockpile.*shelf->Amount = std::max(0, amount);
}

bool ColonyLogisticsSystem::Accepts(const BuildingSaveData& stockpile, ResourceKind kind)
{
    return stockpile.Kind == BuildingKind::Stockpile && IsStorable(kind) &&
           (stockpile.StockpileFilterMask & BitOf(kind));
}

bool ColonyLogisticsSystem::IsStorable(ResourceKind kind) { return ShelfOf(kind) != nullptr; }

void ColonyLogisticsSystem::CyclePriority(BuildingSaveData& stockpile)
{
    if (!game || stockpile.Kind != BuildingKind::Stockpile) return;
    Normalize(stockpile);
    stockpile.StockpilePriority =
        static_cast<StockpilePriorityKind>((static_cast<int>(stockpile.StockpilePriority) + 1) % PriorityCount);
    game->RequestSave();
}

void ColonyLogisticsSystem::ToggleFilter(BuildingSaveData& stockpile, ResourceKind kind)
{
    if (!game || stockpile.Kind != BuildingKind::Stockpile || !IsStorable(kind)) return;
    Normalize(stockpile);
    // What is no longer welcome stays in the colony as loose stock.
    if (Accepts(stockpile, kind)) SetStored(stockpile, kind, 0);
    stockpile.StockpileFilterMask ^= BitOf(kind);
    if (Accepts(stockpile, kind)) AllocateLooseInventory();
    game->RequestSave();
}

// ---- Upgrades

bool ColonyLogisticsSystem::RequiresResearchForLevel(int targetLevel) { return targetLevel > LastLevelWithoutResearch; }

std::string ColonyLogisticsSystem::UpgradeCostText(int currentLevel)
{
    const LevelRow& row = RowOfLevel(currentLevel);
    const std::string text = Fill("{0} wood + {1} stone", row.Wood, row.Stone);
    return row.Iron > 0 ? text + Fill(" + {0} iron", row.Iron) : text;
}

bool ColonyLogisticsSystem::CanReachLevel(int level) const
{
    return level <= MaximumStockpileLevel &&
           (!RequiresResearchForLevel(level) ||
            (game->Research && game->Research->IsComplete(ResearchId::TrailLogistics)));
}

bool ColonyLogisticsSystem::CanAnyStockpileGrow() const
{
    bool canGrow = false;
    ForEachStockpile([&](const PlacedBuilding& stockpile) {
        canGrow = canGrow || CanReachLevel(ValidLevel(stockpile.Data->StockpileLevel) + 1);
    });
    return canGrow;
}

bool ColonyLogisticsSystem::CanUpgradeStockpile(const PlacedBuilding* stockpile, std::string& reason) const
{
    reason.clear();
    if (!game || !IsUsableStockpile(stockpile))
        return Refuse(reason, "Finish building this Stockpile before upgrading it.");
    const int level = ValidLevel(stockpile->Data->StockpileLevel);
    if (level == MaximumStockpileLevel) return Refuse(reason, "This Stockpile is already level 5.");
    if (!CanReachLevel(level + 1)) return Refuse(reason, "Level {0} needs Trail Logistics research.", level + 1);

    const LevelRow& cost = RowOfLevel(level);
    if (!game->Inventory->CanAfford(cost.Wood, cost.Stone, 0, 0, 0) ||
        game->Inventory->Get(ResourceKind::Iron) < cost.Iron)
        return Refuse(reason, "Level {0} needs {1}.", level + 1, UpgradeCostText(level));
    return true;
}

bool ColonyLogisticsSystem::TryUpgradeStockpile(PlacedBuilding* stockpile, std::string& message)
{
    if (!CanUpgradeStockpile(stockpile, message)) return false;

    BuildingSaveData& data = *stockpile->Data;
    const LevelRow& cost = RowOfLevel(data.StockpileLevel);
    game->Inventory->Spend(cost.Wood, cost.Stone, 0, 0, 0);
    game->Inventory->Add(ResourceKind::Iron, -cost.Iron, true);
    data.StockpileLevel = ValidLevel(data.StockpileLevel) + 1;
    AllocateLooseInventory();

    const int capacity = CapacityFor(data);
    if (game->Audio) game->Audio->PlayBuild();
    if (game->Research) game->Research->RecordActivity(3);
    if (game->Chronicle)
        game->Chronicle->Record(
            Fill("Stockpile Level {0}", data.StockpileLevel),
            Fill("The colony expanded organized storage to {0} supplies at ({1}, {2}).", capacity, data.X, data.Z),
            ChronicleCategory::Building, true);
    game->RequestSave();
    message = Fill("Stockpile upgraded to level {0}. It now holds {1} supplies.", data.StockpileLevel, capacity) +
              WhatStillNeedsRoom();
    return true;
}

// ---- The stockpiles follow the stock

void ColonyLogisticsSystem::FollowStock(ResourceKind kind, int change)
{
    if (isRecordingDelivery || !IsStorable(kind)) return;
    NoticeFreeRoom();
    if (change > 0) Allocate(kind, change);
    if (change < 0) Withdraw(kind, CappedSum(0, -std::int64_t{change}));
}

int ColonyLogisticsSystem::Allocate(ResourceKind kind, int amount, const PlacedBuilding* ignored,
                                    const SettlerAgent* carrier)
{
    int left = amount;
    for (int priority = PriorityCount - 1; priority >= 0 && left > 0; --priority)
        ForEachStockpile([&](PlacedBuilding& stockpile) {
            if (&stockpile != ignored && static_cast<int>(stockpile.Data->StockpilePriority) == priority &&
                Accepts(*stockpile.Data, kind))
                left -= Deposit(*stockpile.Data, kind, left, carrier);
        });
    return amount - left;
}

void ColonyLogisticsSystem::Withdraw(ResourceKind kind, int amount)
{
    for (int priority = 0; priority < PriorityCount && amount > 0; ++priority)
        ForEachStockpile([&](PlacedBuilding& stockpile) {
            if (static_cast<int>(stockpile.Data->StockpilePriority) != priority) return;
            const int stored = Stored(*stockpile.Data, kind);
            const int taken = std::min(stored, amount);
            SetStored(*stockpile.Data, kind, stored - taken);
            amount -= taken;
        });
}

std::int64_t ColonyLogisticsSystem::FreeRoom() const
{
    std::int64_t room = std::int64_t{TotalCapacity()} - TotalStored();
    for (const SettlerAgent* resident : game->Settlers())
        if (resident) room -= std::int64_t{resident->CarriedResourceAmount()} + resident->CarriedGameFood();
    return room;
}

void ColonyLogisticsSystem::AllocateLooseInventory()
{
    std::int64_t room = FreeRoom();
    for (const Shelf& shelf : Shelves)
        if (const std::int64_t loose = std::min(Loose(shelf.Kind), room); loose > 0)
            room -= Allocate(shelf.Kind, static_cast<int>(loose));
}

// ---- Deliveries

bool ColonyLogisticsSystem::TryFindDelivery(const SettlerAgent* resident, ResourceKind kind, PlacedBuilding*& stockpile,
                                            WorldTile*& approach, DeliveryFailureKind& failure) const
{
    using enum DeliveryFailureKind;
    stockpile = nullptr;
    approach = nullptr;
    // Of all reasons the one that stands closest to a delivery.
    failure = Build_A_Completed_Stockpile_First;
    if (!resident || !game || !game->World) return false;

    const bool takesAny = TakesEveryLoad() || IsMissingForRoom(kind);
    const Vector3 position = resident->Object().Position();
    float shortest = std::numeric_limits<float>::infinity();
    ForEachStockpile([&](PlacedBuilding& candidate) {
        const BuildingSaveData& data = *candidate.Data;
        failure = std::max(failure, Stockpile_Filter_Blocks_This_Resource);
        if (!takesAny && !Accepts(data, kind)) return;
        failure = std::max(failure, Storage_Full_Upgrade_Or_Build_Another_Stockpile);
        if (!takesAny && RemainingCapacity(data) == 0) return;
        failure = std::max(failure, Stockpile_Unreachable_Open_A_Gate_Or_Path);

        const Vector3 way = candidate.Object().Position() - position;
        const float distance = glm::dot(way, way);
        if (stockpile && (data.StockpilePriority < stockpile->Data->StockpilePriority ||
                          (data.StockpilePriority == stockpile->Data->StockpilePriority && distance >= shortest)))
            return;
        WorldTile* tile = FindApproach(candidate, *resident);
        if (!tile) return;
        stockpile = &candidate;
        approach = tile;
        shortest = distance;
    });
    if (stockpile) failure = None;
    // The room that is left belongs to other goods.
    else if (failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile && TotalStored() < TotalCapacity())
        failure = Stockpile_Filter_Blocks_This_Resource;
    return stockpile != nullptr;
}

WorldTile* ColonyLogisticsSystem::FindApproach(const PlacedBuilding& stockpile, const SettlerAgent& resident) const
{
    // Carriers spread around the stockpile.
    const BuildingSaveData& data = *stockpile.Data;
    const std::int64_t number =
        std::int64_t{resident.AppearanceSeed()} + std::int64_t{7} * data.X + std::int64_t{13} * data.Z;
    return game->World->FindSide({data.X, data.Z}, WorldGrid::SidesFrom(number), &resident);
}

int ColonyLogisticsSystem::RecordDelivery(ResourceKind kind, int amount, const SettlerAgent* resident,
                                          PlacedBuilding* preferredStockpile)
{
    if (amount < 1 || !game) return 0;
    NoticeFreeRoom();

    const bool takesAll = TakesEveryLoad() || IsMissingForRoom(kind) ||
                          WhyNotStored(kind) == DeliveryFailureKind::Stockpile_Filter_Blocks_This_Resource;
    int stored = 0;
    if (IsUsableStockpile(preferredStockpile) && Accepts(*preferredStockpile->Data, kind))
        stored = Deposit(*preferredStockpile->Data, kind, amount, resident);
    stored += Allocate(kind, amount - stored, preferredStockpile, resident);
    if (takesAll) stored = amount;
    if (stored == 0) return 0;

    isRecordingDelivery = true;
    game->Inventory->Add(kind, stored, true);
    isRecordingDelivery = false;
    game->RequestSave();
    return stored;
}

void ColonyLogisticsSystem::TellThatStorageIsFull()
{
    if (std::exchange(hasToldThatStorageIsFull, true)) return;
    game->Say("Storage is full. Tap STORAGE to make room.");
}

void ColonyLogisticsSystem::NoticeFreeRoom()
{
    if (!hasToldThatStorageIsFull) return;
    const int capacity = TotalCapacity();
    hasToldThatStorageIsFull = capacity - TotalStored() < std::max(1, capacity / 10);
}

// ---- Texts

std::string ColonyLogisticsSystem::ShortName(ResourceKind kind)
{
    constexpr const char* Names[] = {"wood", "stone", "food", "iron ore", "iron", "embers", "water", "gold"};
    static_assert(std::size(Names) == ResourceKindCount);
    const auto index = static_cast<std::size_t>(kind);
    return index < std::size(Names) ? Names[index] : "supplies";
}

std::string ColonyLogisticsSystem::FilterSummary(const BuildingSaveData& stockpile)
{
    std::string summary;
    for (const Shelf& shelf : Shelves)
        if (Accepts(stockpile, shelf.Kind)) summary += (summary.empty() ? "" : ", ") + ShortName(shelf.Kind);
    return summary.empty() ? "Nothing accepted" : summary;
}

std::string ColonyLogisticsSystem::StoredSummary(const BuildingSaveData& stockpile)
{
    using enum ResourceKind;
    return Fill("Wood {0}  -  Stone {1}  -  Food {2}\nOre {3}  -  Iron {4}  -  Water {5}", Stored(stockpile, Wood),
                Stored(stockpile, Stone), Stored(stockpile, Food), Stored(stockpile, IronOre), Stored(stockpile, Iron),
                Stored(stockpile, Water));
}

std::string ColonyLogisticsSystem::LastDeliverySummary(const BuildingSaveData& stockpile)
{
    if (stockpile.LastDeliveryUnix <= 0) return "No carried deliveries yet";
    const std::string& carrier = stockpile.LastDeliveryResident;
    return Fill("{0} delivered {1} {2} ago", IsBlank(carrier) ? "A resident" : carrier,
                ShortName(stockpile.LastDeliveredResource),
                FormatAge(std::max<std::int64_t>(0, Time::Utc() - stockpile.LastDeliveryUnix)));
}

std::string ColonyLogisticsSystem::FormatAge(std::int64_t seconds)
{
    if (seconds < 60) return Fill("{0}s", seconds);
    return seconds < 3600 ? Fill("{0}m", seconds / 60) : Fill("{0}h", seconds / 3600);
}
}
