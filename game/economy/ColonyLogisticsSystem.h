#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/DeliveryFailureKind.h"

#include <cstdint>
#include <string>

// What lies in the colony's stockpiles and how much more fits. Goods in a finished stockpile are organized; the rest of
// the stock lies loose until there is room. Only what residents carry in needs room first.
//
// Everything stands in the buildings' records. The stockpiles follow the colony's stock by themselves; room that has
// become free waits for the next gain, upgrade or change of the town.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class ResourceKind : int;
struct BuildingSaveData;

class ColonyLogisticsSystem final : public Component
{
public:
    static constexpr int MaximumStockpileLevel = 5;

    // After the buildings have come back.
    void Configure(VantrethGame& owner);

    // After a building was placed, moved, finished, removed or destroyed.
    void OnBuildingLayoutChanged();

    // Usable stockpiles, what they hold together, and what they could hold.
    int StockpileCount() const;
    int TotalStored() const;
    int TotalCapacity() const;
    int LooseStorage() const;
    // " 3 loose supplies still need room.", or nothing: a sentence to add. Without it nobody would understand why the
    // storage is still full.
    std::string WhatStillNeedsRoom() const;
    // Free places that accept it.
    int RoomFor(ResourceKind kind) const;
    // By some stockpile, even if that is full.
    bool IsAccepted(ResourceKind kind) const;
    bool CanStore(ResourceKind kind) const;
    DeliveryFailureKind WhyNotStored(ResourceKind kind) const;
    // For so much from a field or a carcass. Full stores lose a meal now and then. Whoever brought a whole harvest for
    // that one place would hold the rest all day, and soon everybody would.
    bool HasRoomForHarvest(int food) const;
    // Food or water, with less than two for each resident.
    bool IsShortOf(ResourceKind kind) const;
    // Wood or stone that finds no room, with less of it than the cheapest upgrade or another Stockpile costs. Stores
    // that are full of wood could never grow, whatever else still fits, and whoever has lost the last Stockpile could
    // never build one.
    bool IsMissingForRoom(ResourceKind kind) const;
    // More lies loose than anybody earns: a shipment from the store, or a week of its gifts. It fills each new
    // place at once, and nobody could work any more; so what people bring of accepted goods is laid beside it.
    bool IsHeapedUp() const;
    // In the stores and beside them together, more than anybody needs.
    bool HasPlenty(ResourceKind kind) const;
    // While there is too little of any of these, every stockpile takes every load, or people would dry out beside their
    // well with wood in their hands. So it does while goods are heaped up. Missing wood and stone count only in
    // full stores: elsewhere the other loads find their place, and every stockpile takes just these.
    bool TakesEveryLoad() const;
    // A Stockpile that has the only room for wood, for stone or for what somebody holds, if nobody can reach it. Full
    // ones, too, if nobody can reach any. Otherwise none.
    PlacedBuilding* FindRoomOutOfReach() const;

    // ---- One stockpile
    static bool IsUsableStockpile(const PlacedBuilding* building);
    static int CapacityFor(const BuildingSaveData& stockpile);
    static int CapacityForLevel(int level);
    static int RemainingCapacity(const BuildingSaveData& stockpile);
    static int StoredTotal(const BuildingSaveData& stockpile);
    static int Stored(const BuildingSaveData& stockpile, ResourceKind kind);
    static void SetStored(BuildingSaveData& stockpile, ResourceKind kind, int amount);
    static bool Accepts(const BuildingSaveData& stockpile, ResourceKind kind);
    static bool IsStorable(ResourceKind kind);
    static bool RequiresResearchForLevel(int targetLevel);
    static std::string UpgradeCostText(int currentLevel);
    // Whether research and levels allow an upgrade of any Stockpile, whatever it costs.
    bool CanAnyStockpileGrow() const;
    bool CanUpgradeStockpile(const PlacedBuilding* stockpile, std::string& reason) const;
    bool TryUpgradeStockpile(PlacedBuilding* stockpile, std::string& message);
    void CyclePriority(BuildingSaveData& stockpile);
    void ToggleFilter(BuildingSaveData& stockpile, ResourceKind kind);

    // ---- Deliveries
    // The stockpile that takes the resident's load, and the tile beside it where the resident hands it over.
    bool TryFindDelivery(const SettlerAgent* resident, ResourceKind kind, PlacedBuilding*& stockpile,
                         WorldTile*& approach, DeliveryFailureKind& failure) const;
    // Stores what fits, first in the preferred stockpile, and adds it to the stock. Returns how much that was. What is
    // blocked lies loose, from the hands as from the shelves, and so does the rest of whatever every stockpile takes.
    int RecordDelivery(ResourceKind kind, int amount, const SettlerAgent* resident, PlacedBuilding* preferredStockpile);

    // To the player, for whoever comes with a load. Again only once a tenth of all room has been free.
    void TellThatStorageIsFull();

    // ---- Texts
    static std::string ShortName(ResourceKind kind);
    static std::string FilterSummary(const BuildingSaveData& stockpile);
    static std::string StoredSummary(const BuildingSaveData& stockpile);
    static std::string LastDeliverySummary(const BuildingSaveData& stockpile);
    static std::string FormatAge(std::int64_t seconds);

private:
    // Usable ones, in order of placement.
    template <class Act>
    void ForEachStockpile(Act act) const;
    void NormalizeAll();
    bool CanReachLevel(int level) const;
    void FollowStock(ResourceKind kind, int change);

    // Into the most important stockpiles first, out of the least important ones. What somebody has carried in counts as
    // its delivery. Returns what was placed.
    int Allocate(ResourceKind kind, int amount, const PlacedBuilding* ignored = nullptr,
                 const SettlerAgent* carrier = nullptr);
    void Withdraw(ResourceKind kind, int amount);
    // Beside what people hold.
    std::int64_t FreeRoom() const;
    std::int64_t Loose(ResourceKind kind) const;
    void AllocateLooseInventory();
    // Before anything is laid down.
    void NoticeFreeRoom();
    WorldTile* FindApproach(const PlacedBuilding& stockpile, const SettlerAgent& resident) const;

    Handle<VantrethGame> game;
    // A delivery has its place already when it joins the stock.
    bool isRecordingDelivery = false;
    bool hasToldThatStorageIsFull = false;
};
}
