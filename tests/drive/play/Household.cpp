/*
 * Provides what the colony's tasks need: buildings, goods, room to store them, duties and crafted
 * things. Each function returns an empty Wait when its need is met or a step has just been taken,
 * and otherwise does one useful thing and names what to wait for. They call each other for what is
 * missing: crafting needs a workshop, a building needs wood and stone, gathering needs room, and
 * room may need another building. The state is read anew from the game on each call, so they can
 * be repeated at will.
 */
#include "tests/drive/play/Household.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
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
    // Every kind other than wood is answered with stone duty.
    return kind == ResourceKind::Wood ? SettlerWorkFocus::Wood : SettlerWorkFocus::Stone;
}

// Somebody fit who is not needed more elsewhere, the first founder first.
SettlerAgent* FreeHand(bool mayBeOnDuty)
{
    // Two rounds: first those without a duty, then, if allowed, those who would have to leave one.
    // Sleepers, builders and whoever still carries something are passed over in both. Null when
    // nobody is left.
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

Wait HaveBuilt(ColonyPlayer& me, BuildingKind kind, int count)
{
    BuildingSystem& town = *ColonyPlayer::Colony().Buildings;
    // Count is a total and not a number to add: with two standing, a count of 3 asks for one more.
    if (town.CountBuildings(kind) >= count) return {};
    const std::string name = ToLower(BuildingSystem::DisplayName(kind));

    // A plan that already stands is finished before another is laid, so repeated calls do not
    // scatter sites.
    for (PlacedBuilding* site : town.PlacedBuildings())
    {
        if (!site || site->Kind() != kind || site->IsComplete()) continue;
        // Whoever works elsewhere ends that first, and whoever has a duty never comes.
        SettlerAgent* builder = town.FindAssignedBuilder(site) ? nullptr : FreeHand(true);
        // Null when the site already has its builder or nobody is fit; then there is only waiting
        // to do.
        if (builder)
        {
            me.Send(*builder, "build a " + name, &site->Object(),
                    [&] { return builder->ConstructionTarget() == site; });
            me.ClearView();
        }
        return "the " + name + " is being built";
    }
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(kind, wood, stone);
    // The cost is gathered first, so the plan is laid only when it can be paid for.
    if (const Wait missing = HaveStored(me, wood, stone)) return missing;
    // The result is not used: if the plan was refused, the next call finds no site and tries
    // again.
    me.Build(kind);
    return "the " + name + " is being built";
}

Wait HaveStored(ColonyPlayer& me, int wood, int stone)
{
    const ResourceInventory& stock = *ColonyPlayer::Colony().Inventory;
    // Wood comes first. With 10 wood and no stone against a cost of 12 and 5, wood is gathered
    // until 12 are there, and only then stone.
    if (stock.Get(ResourceKind::Wood) < wood) return KeepGathering(me, ResourceKind::Wood);
    if (stock.Get(ResourceKind::Stone) < stone) return KeepGathering(me, ResourceKind::Stone);
    return {};
}

Wait KeepGathering(ColonyPlayer& me, ResourceKind kind)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    // Whoever gathers could not put the goods anywhere, so room comes before work.
    if (!colony.Logistics->CanStore(kind)) return MakeRoom(me);

    const std::string goods = ColonyLogisticsSystem::ShortName(kind);
    const auto hasDuty = [&](const SettlerAgent* resident) {
        return resident && resident->WorkFocus() == DutyFor(kind);
    };
    // One resident on this duty is enough; repeated calls then cost no touch.
    if (std::ranges::any_of(colony.Settlers(), hasDuty)) return goods;
    SettlerAgent* worker = FreeHand(true);
    if (!worker) return "somebody is free";
    ResourceNode* node = colony.World->FindBestGuidedResource(kind, worker->Object().Position());
    if (!node) return goods + " grows back";
    // Touching the tree or stone gives the resident the lasting duty, and that is what the check
    // looks for.
    me.Send(*worker, "gather " + goods, &node->Object(), [&] { return hasDuty(worker); });
    me.ClearView();
    return goods;
}

namespace
{
// Opens the page by the shortcut if this is the first finished stockpile and the button shows,
// otherwise by touching the building and then its card. The shortcut would open the wrong page for
// any other stockpile.
bool OpenStockpile(ColonyPlayer& me, PlacedBuilding& stockpile)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const auto isPageOpen = [&] { return colony.Hud->IsAnyPageOpen(); };
    me.ClearView();
    // The golden button leads to the first.
    if (&stockpile == colony.Buildings->FinishedBuildings(BuildingKind::Stockpile).front() &&
        me.CanPress("STORAGE\nOPEN"))
        return me.Try("STORAGE\nOPEN", isPageOpen);
    return me.Touch("select the stockpile", &stockpile.Object(), [&] {
        return colony.Hud->SelectedBuilding() == &stockpile;
    }) && me.Try("MANAGE STOCKPILE", isPageOpen);
}

// What a stockpile no longer accepts is laid beside it.
void EmptyShelf(ColonyPlayer& me, PlacedBuilding& stockpile)
{
    using enum ResourceKind;
    const BuildingSaveData& record = *stockpile.Data;
    // The fuller of the two shelves is emptied; with equal amounts it is wood.
    const ResourceKind kind =
        ColonyLogisticsSystem::Stored(record, Food) > ColonyLogisticsSystem::Stored(record, Wood) ? Food : Wood;
    const std::string name = ToUpper(ColonyLogisticsSystem::ShortName(kind)) + "\n";
    if (!OpenStockpile(me, stockpile)) return;
    // The caption shows the setting in force. The first round presses ACCEPT and waits until the
    // kind is refused, the second presses BLOCK and waits until it is accepted again, so the
    // stockpile ends up as it was.
    for (const bool accepts : {false, true})
        me.Try(name + (accepts ? "BLOCK" : "ACCEPT"),
               [&] { return ColonyLogisticsSystem::Accepts(record, kind) == accepts; });
    me.ClearView();
}
}

Wait MakeRoom(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const std::vector<Handle<PlacedBuilding>> stockpiles = colony.Buildings->FinishedBuildings(BuildingKind::Stockpile);
    // An upgrade is tried before anything else, at the first stockpile that allows one, and ends
    // the call whether or not it worked.
    for (PlacedBuilding* stockpile : stockpiles)
    {
        std::string reason;
        if (!colony.Logistics->CanUpgradeStockpile(stockpile, reason)) continue;
        const int capacity = colony.Logistics->TotalCapacity();
        if (OpenStockpile(me, *stockpile))
            me.Try("UPGRADE TO LEVEL", [&] { return colony.Logistics->TotalCapacity() > capacity; });
        me.ClearView();
        return "a larger stockpile";
    }
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(BuildingKind::Stockpile, wood, stone);
    // Another stockpile is an option only if none stands, one is already begun or its cost is in
    // stock. Otherwise HaveBuilt would send somebody for goods that there is no room for, and a
    // shelf is emptied instead.
    if (stockpiles.empty() || colony.Buildings->HasPendingConstruction(BuildingKind::Stockpile) ||
        colony.Inventory->CanAfford(wood, stone, 0, 0, 0))
        return HaveBuilt(me, BuildingKind::Stockpile, static_cast<int>(stockpiles.size()) + 1);
    EmptyShelf(me, *stockpiles.front());
    return "room in the stockpile";
}

Wait KeepOnDuty(ColonyPlayer& me, SettlerWorkFocus duty)
{
    const std::string name = std::string(DutyName(duty)) + " duty";
    const auto hasDuty = [&](const SettlerAgent* resident) { return resident && resident->WorkFocus() == duty; };
    // Anybody already on this duty is enough, so nobody else is taken from other work.
    if (std::ranges::any_of(ColonyPlayer::Colony().Settlers(), hasDuty)) return name;
    SettlerAgent* worker = FreeHand(true);
    if (!worker) return "somebody is free";
    // The button carries the duty's name in capitals, so it is made from the same words that are
    // returned.
    if (me.OpenJobs(*worker)) me.Try(ToUpper(name), [&] { return hasDuty(worker); });
    me.ClearView();
    return name;
}

Wait HaveCrafted(ColonyPlayer& me, CraftRecipeId product, int count)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    const ProductionSystem& production = *colony.Production;
    if (production.CraftedCount(product) >= count) return {};
    if (const Wait missing = HaveBuilt(me, BuildingKind::Workshop)) return missing;
    // One project at a time: while something is queued, all it needs is somebody to work on it.
    if (production.QueueCount() > 0) return KeepOnDuty(me, SettlerWorkFocus::Industry);

    // The recipe's number is its place in the table, so both must keep the same order.
    const CraftRecipeDefinition& recipe = ProductionSystem::Recipes()[static_cast<std::size_t>(product)];
    if (const Wait missing = HaveStored(me, recipe.WoodCost, recipe.StoneCost)) return missing;
    // Ore lies between the stones.
    if (colony.Inventory->Get(ResourceKind::IronOre) < recipe.IronOreCost)
        return KeepGathering(me, ResourceKind::Stone);
    // Ingots are crafted by this same function: a recipe that needs 2 asks for 2 crafted ones
    // first, one that needs none gets an empty answer at once. The ingot's own recipe is left out,
    // or it would ask for itself.
    if (product != CraftRecipeId::IronIngot)
        if (const Wait missing = HaveCrafted(me, CraftRecipeId::IronIngot, recipe.IronCost)) return missing;

    PlacedBuilding* workshop = colony.Buildings->FinishedBuildings(BuildingKind::Workshop).front();
    me.ClearView();
    // Each step needs the one before: the building's card, its page, then the button under this
    // recipe's title, as every recipe can have one with the same caption.
    if (me.Touch("select the workshop", &workshop->Object(),
                 [&] { return colony.Hud->SelectedBuilding() == workshop; }) &&
        me.Try("OPEN WORKSHOP", [&] { return colony.Hud->IsAnyPageOpen(); }))
        me.TryBelow(ToUpper(recipe.Name), "RESERVE PROJECT", [&] { return production.QueueCount() > 0; });
    me.ClearView();
    // Empty even if the project was refused; the next call sees from the queue whether to find a
    // worker or try again.
    return {};
}
}
