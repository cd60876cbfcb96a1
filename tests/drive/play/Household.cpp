#include "tests/drive/play/Household.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/play/ColonyPlayer.h"

#include <algorithm>

using namespace Engine;

namespace Vantreth
{
namespace
{
SettlerWorkFocus DutyFor(ResourceKind kind)
{
    return kind == ResourceKind::Wood ? SettlerWorkFocus::Wood : SettlerWorkFocus::Stone;
}

// Somebody fit who is not needed more elsewhere, the first founder first.
SettlerAgent* FreeHand(bool mayBeOnDuty)
{
    const auto& residents = ColonyPlayer::Colony().Settlers();
    for (const bool isOnDuty : {false, true})
        for (SettlerAgent* resident : residents)
            if (resident && (resident->WorkFocus() != SettlerWorkFocus::None) == isOnDuty &&
                (!isOnDuty || mayBeOnDuty) && resident->CanAcceptRoutineWorkOrder() && !resident->IsSleeping() &&
                !resident->ConstructionTarget() && resident->CarriedResourceAmount() == 0 &&
                resident->CarriedGameFood() == 0)
                return resident;
    return nullptr;
}
}

std::string HaveBuilt(ColonyPlayer& me, BuildingKind kind, int count)
{
    BuildingSystem& town = *ColonyPlayer::Colony().Buildings;
    if (town.CountBuildings(kind) >= count) return {};
    const std::string name = ToLower(BuildingSystem::DisplayName(kind));

    for (PlacedBuilding* site : town.PlacedBuildings())
    {
        if (!site || site->Kind() != kind || site->IsComplete()) continue;
        // Whoever works elsewhere ends that first, and whoever has a duty never comes.
        SettlerAgent* builder = town.FindAssignedBuilder(site) ? nullptr : FreeHand(true);
        if (builder)
        {
            me.Send(*builder, "build a " + name, site->Object(), [&] { return builder->ConstructionTarget() == site; });
            me.ClearView();
        }
        return "the " + name + " is being built";
    }
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(kind, wood, stone);
    if (const std::string missing = HaveStored(me, wood, stone); !missing.empty()) return missing;
    me.Build(kind);
    return "the " + name + " is being built";
}

std::string HaveStored(ColonyPlayer& me, int wood, int stone)
{
    const ResourceInventory& stock = *ColonyPlayer::Colony().Inventory;
    if (stock.Get(ResourceKind::Wood) < wood) return KeepGathering(me, ResourceKind::Wood);
    if (stock.Get(ResourceKind::Stone) < stone) return KeepGathering(me, ResourceKind::Stone);
    return {};
}

std::string KeepGathering(ColonyPlayer& me, ResourceKind kind)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    if (!colony.Logistics->CanStore(kind)) return MakeRoom(me);

    const std::string goods = ColonyLogisticsSystem::ShortName(kind);
    const auto hasDuty = [&](const SettlerAgent* resident) {
        return resident && resident->WorkFocus() == DutyFor(kind);
    };
    if (std::ranges::any_of(colony.Settlers(), hasDuty)) return goods;
    SettlerAgent* worker = FreeHand(true);
    if (!worker) return "somebody is free";
    ResourceNode* node = colony.World->FindBestGuidedResource(kind, worker->Object().Position());
    if (!node) return goods + " grows back";
    me.Send(*worker, "gather " + goods, node->Object(), [&] { return hasDuty(worker); });
    me.ClearView();
    return goods;
}

std::string MakeRoom(ColonyPlayer& me)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    for (PlacedBuilding* stockpile : colony.Buildings->FinishedBuildings(BuildingKind::Stockpile))
    {
        std::string reason;
        if (!colony.Logistics->CanUpgradeStockpile(stockpile, reason)) continue;
        const int capacity = colony.Logistics->TotalCapacity();
        me.ClearView();
        const auto isPageOpen = [&] { return colony.Hud->IsAnyPageOpen(); };
        if (me.CanPress("STORAGE\nOPEN") ? me.Try("STORAGE\nOPEN", isPageOpen)
                                         : me.Touch("select the stockpile", stockpile->Object(),
                                                    [&] { return colony.Hud->SelectedBuilding() == stockpile; }) &&
                                               me.Try("MANAGE STOCKPILE", isPageOpen))
            me.Try("UPGRADE TO LEVEL", [&] { return colony.Logistics->TotalCapacity() > capacity; });
        me.ClearView();
        return "a larger stockpile";
    }
    return HaveBuilt(me, BuildingKind::Stockpile, colony.Buildings->CountBuildings(BuildingKind::Stockpile) + 1);
}
}
