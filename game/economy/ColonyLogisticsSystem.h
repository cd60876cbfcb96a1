#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/DeliveryFailureKind.h"

#include <cstdint>
#include <string>

// What lies in the colony's stockpiles and how much more fits. Goods in a finished stockpile are organized; the rest of
// the stock lies loose until there is room. Only what residents carry in needs room first.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class ResourceKind : int;
struct BuildingSaveData;

class ColonyLogisticsSystem : public Component
{
public:
    // After a building was placed, moved, finished, removed or destroyed.
    void OnBuildingLayoutChanged();

    // Usable stockpiles, what they hold together, and what they could hold.
    virtual int StockpileCount() const { return 0; }
    virtual int TotalStored() const { return 0; }
    virtual int TotalCapacity() const { return 0; }
    int LooseStorage() const;
    bool CanStore(ResourceKind kind) const;

    // ---- One stockpile
    static bool IsUsableStockpile(const PlacedBuilding* building);
    static int CapacityFor(const BuildingSaveData& stockpile);
    static int CapacityForLevel(int level);
    int RemainingCapacity(const BuildingSaveData& stockpile) const;
    int StoredTotal(const BuildingSaveData& stockpile) const;
    int Stored(const BuildingSaveData& stockpile, ResourceKind kind) const;
    void SetStored(BuildingSaveData& stockpile, ResourceKind kind, int amount) const;
    bool Accepts(const BuildingSaveData& stockpile, ResourceKind kind) const;
    static bool IsStorable(ResourceKind kind);
    static bool RequiresResearchForLevel(int targetLevel);
    static void GetUpgradeCost(int currentLevel, int& wood, int& stone, int& iron);
    static std::string UpgradeCostText(int currentLevel);
    bool CanUpgradeStockpile(const PlacedBuilding* stockpile, std::string& reason) const;
    bool TryUpgradeStockpile(PlacedBuilding* stockpile, std::string& message);
    void CyclePriority(BuildingSaveData& stockpile);
    void ToggleFilter(BuildingSaveData& stockpile, ResourceKind kind);

    // ---- Deliveries
    // The stockpile that takes the resident's load, and the tile beside it where the resident hands it over.
    bool TryFindDelivery(const SettlerAgent* resident, ResourceKind kind, PlacedBuilding*& stockpile,
                         WorldTile*& approach, DeliveryFailureKind& failure) const;
    // Stores what fits, first in the preferred stockpile, and adds it to the stock. Returns how much that was.
    int RecordDelivery(ResourceKind kind, int amount, const SettlerAgent* resident, PlacedBuilding* preferredStockpile);

    // ---- Texts
    static std::string ShortName(ResourceKind kind);
    std::string FilterSummary(const BuildingSaveData& stockpile) const;
    std::string StoredSummary(const BuildingSaveData& stockpile) const;
    std::string LastDeliverySummary(const BuildingSaveData& stockpile) const;
    static std::string FormatAge(std::int64_t seconds);
};
}
