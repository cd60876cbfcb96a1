#include "engine/core/Time.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <array>

// Carrying home what was cut, drawn, hunted or reaped. A load that finds no room stays in hand, with its reason in the
// activity, until there is some; it is never dropped.
namespace Vantreth
{
using enum DeliveryFailureKind;

namespace
{
// Food goes first.
const Delivery& LoadInHand(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    return resident.Record.CarriedGameFood > 0 ? state.Food : state.Resource;
}

// Everything in the text of a held load that can change.
std::int64_t HeldKey(const Delivery& load, int amount, int capacity, ResourceKind kind)
{
    return ((static_cast<std::int64_t>(amount) * 64 + capacity) * 16 + static_cast<int>(kind)) * 8 +
           static_cast<int>(load.Failure);
}

int AmountInHand(const SettlerAgent& resident)
{
    const SettlerSaveData& record = resident.Record;
    return record.CarriedGameFood > 0 ? record.CarriedGameFood : record.CarriedResourceAmount;
}

// What people are bringing to Stockpiles that accept this, too.
int AmountUnderWay(const VantrethGame& game, ResourceKind kind)
{
    int amount = 0;
    for (const SettlerAgent* carrier : game.Settlers())
    {
        if (!carrier || !carrier->IsTraversingPath()) continue;
        const PlacedBuilding* stockpile = LoadInHand(*carrier).Stockpile;
        if (stockpile && ColonyLogisticsSystem::Accepts(*stockpile->Data, kind)) amount += AmountInHand(*carrier);
    }
    return amount;
}

// Whoever has found the stores full waits for some room, or people would run for each single place that a meal leaves,
// and the whole town for the same few.
bool IsWorthATrip(const VantrethGame& game, const Delivery& load, ResourceKind kind, int amount)
{
    constexpr int LeastRoom = 4;
    const ColonyLogisticsSystem& logistics = *game.Logistics;
    if (load.Failure != Storage_Full_Upgrade_Or_Build_Another_Stockpile) return true;
    const int room = logistics.RoomFor(kind);
    return room == 0 || logistics.TakesEveryLoad() || room - AmountUnderWay(game, kind) >= std::min(amount, LeastRoom);
}

bool BeginDelivery(SettlerAgent& resident, const VantrethGame& game, Delivery& load, ResourceKind kind, int amount)
{
    if (game.Logistics && !IsWorthATrip(game, load, kind, amount)) return false;
    load.EndTrip();
    load.Failure = None;
    PlacedBuilding* stockpile = nullptr;
    WorldTile* approach = nullptr;
    if (ColonyLogisticsSystem* logistics = game.Logistics)
    {
        logistics->TryFindDelivery(&resident, kind, stockpile, approach, load.Failure);
        if (load.Failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile) logistics->TellThatStorageIsFull();
    }
    else load.Failure = Build_A_Completed_Stockpile_First;
    if (!approach) return false;
    if (!SettlerWalk(resident).TakeWayTo(approach->Grid()))
    {
        load.Failure = Stockpile_Unreachable_Open_A_Gate_Or_Path;
        return false;
    }
    load.Stockpile = stockpile;
    load.Destination = approach->Grid();
    load.IsUnderWay = true;
    return true;
}

bool HasArrivedWith(const SettlerAgent& resident, Delivery& load)
{
    if (WorldGrid::WorldToGrid(resident.Object().Position()) == load.Destination) return true;
    load.EndTrip();
    return false;
}

void FinishGameDelivery(SettlerAgent& resident, int amount)
{
    SettlerState& state = SettlerState::Of(resident);
    const bool isCrop = resident.Record.CarriedFoodIsCrop;
    const std::string source = SourceOfFood(resident);
    resident.Record.CarriedGameName.clear();
    resident.Record.CarriedFoodIsCrop = false;
    resident.AddHappiness(2);
    if (isCrop)
    {
        state.Does(Doing::Other, Fill("Stocked {0} farm food", amount));
        resident.RecordMemory(
            "A Successful Harvest",
            Fill("{0} delivered {1} food from the {2} harvest.", resident.DisplayName(), amount, source), 4);
        return state.Game->Report(
            Fill("{0} stocked {1} food from the {2} harvest.", resident.DisplayName(), amount, source));
    }
    state.Does(Doing::Other, Fill("Stocked {0} fresh food", amount));
    resident.RecordMemory("A Successful Hunt",
                          Fill("{0} returned {1} food from {2}.", resident.DisplayName(), amount, source), 4);
    state.Game->Report(Fill("{0} returned with {1} food from {2}.", resident.DisplayName(), amount, source));
}

// Each is composed once, since somebody says it in every frame.
const std::string& NotAccepted(ResourceKind kind)
{
    static const auto sentences = [] {
        std::array<std::string, ResourceKindCount> all;
        for (int i = 0; i < ResourceKindCount; ++i)
            all[static_cast<std::size_t>(i)] = Fill("No Stockpile accepts {0} - tap STORAGE",
                                                    ColonyLogisticsSystem::ShortName(static_cast<ResourceKind>(i)));
        return all;
    }();
    return sentences[static_cast<std::size_t>(kind)];
}

// What nobody wants, and whatever keeps people from gathering the price of a Stockpile where there is none.
bool IsLaidDown(const VantrethGame& game, const Delivery& load)
{
    if (load.Failure == Stockpile_Filter_Blocks_This_Resource) return true;
    const ColonyLogisticsSystem* logistics = game.Logistics;
    return load.Failure == Build_A_Completed_Stockpile_First && logistics &&
           (logistics->IsMissingForRoom(ResourceKind::Wood) || logistics->IsMissingForRoom(ResourceKind::Stone));
}

// Until there is a Stockpile, or room in it, it sits down with its load.
Doing WhileHeld(const Delivery& load)
{
    if (load.Failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile) return Doing::LackingRoom;
    return load.Failure == Build_A_Completed_Stockpile_First ? Doing::Resting : Doing::Other;
}

// After the load.
const char* HeldBecause(DeliveryFailureKind failure)
{
    return failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile ? "storage is full" : StorageReason(failure);
}
}

// ---- Both kinds of load

void Delivery::EndTrip()
{
    IsUnderWay = false;
    Destination.reset();
    Stockpile = nullptr;
}

bool CarriesLoad(const SettlerAgent& resident)
{
    return resident.Record.CarriedGameFood > 0 || resident.Record.CarriedResourceAmount > 0;
}

bool CarriesDeliverableLoad(const SettlerAgent& resident)
{
    return CarriesLoad(resident) && LoadInHand(resident).Failure == None;
}

const char* StorageReason(DeliveryFailureKind failure)
{
    constexpr const char* Reasons[] = {"", "Build a Stockpile first", "No Stockpile accepts this resource",
                                       "Storage is full", "No way to the Stockpile: open a gate or path"};
    return RowOf(Reasons, failure);
}

Saying StorageActivity(DeliveryFailureKind failure, ResourceKind kind)
{
    if (failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile) return FullStorageActivity;
    if (failure == Stockpile_Filter_Blocks_This_Resource) return {Doing::Resting, NotAccepted(kind)};
    return {failure == Build_A_Completed_Stockpile_First ? Doing::Resting : Doing::Other, StorageReason(failure)};
}

DeliveryFailureKind WhyNotStored(const VantrethGame& game, ResourceKind kind)
{
    return game.Logistics ? game.Logistics->WhyNotStored(kind) : DeliveryFailureKind::None;
}

Saying HarvestActivity(const VantrethGame& game)
{
    const ColonyLogisticsSystem* stores = game.Logistics;
    const AgricultureSystem* fields = game.Agriculture;
    const int harvest = fields ? fields->SmallestWaitingHarvest() : 0;
    if (!stores || harvest == 0 || stores->HasRoomForHarvest(harvest)) return {Doing::Waiting, ""};
    const DeliveryFailureKind failure = stores->WhyNotStored(ResourceKind::Food);
    if (failure != None) return StorageActivity(failure, ResourceKind::Food);
    static ComposedText tooLittle;
    return {Doing::Resting, tooLittle.For(harvest, [&](std::string& text) {
                Refill(text, "Ripe crops need {0} free places - tap STORAGE", harvest);
            })};
}

DeliveryFailureKind FailureOfLoad(const SettlerAgent& resident)
{
    return CarriesLoad(resident) ? LoadInHand(resident).Failure : None;
}

std::string LoadInWords(const SettlerAgent& resident)
{
    return Fill("{0} {1}", AmountInHand(resident), ColonyLogisticsSystem::ShortName(KindOfLoad(resident)));
}

bool HasRoomFor(const VantrethGame& game, ResourceKind kind, const char* work, std::string& message)
{
    using enum DeliveryFailureKind;
    const DeliveryFailureKind failure = WhyNotStored(game, kind);
    if (failure == None) return true;
    if (failure == Build_A_Completed_Stockpile_First) return Refuse(message, "Build a Stockpile before {0}.", work);
    if (game.Logistics->IsAccepted(kind)) return Refuse(message, "Storage is full. Tap STORAGE to make room.");
    // Only now: where a full one accepts it, that tap would block it.
    const std::string goods = ColonyLogisticsSystem::ShortName(kind);
    return Refuse(message, "No Stockpile accepts {0}. Tap STORAGE, then {1}, to change that.", goods, ToUpper(goods));
}

bool RefuseForLoad(const SettlerAgent& resident, std::string& message)
{
    const std::string& name = resident.DisplayName();
    if (resident.IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", name);
    const DeliveryFailureKind failure = FailureOfLoad(resident);
    if (failure == None) return Refuse(message, "{0} must store the carried supplies first.", name);

    const std::string load = LoadInWords(resident);
    if (failure == Storage_Full_Upgrade_Or_Build_Another_Stockpile)
        return Refuse(message, "{0} holds {1}, and storage is full. Tap STORAGE to make room.", name, load);
    return Refuse(message, "{0} holds {1}. {2}.", name, load, HeldBecause(failure));
}

ResourceKind KindOfLoad(const SettlerAgent& resident)
{
    return resident.Record.CarriedGameFood > 0 ? ResourceKind::Food : resident.Record.CarriedResourceKind;
}

std::string SourceOfFood(const SettlerAgent& resident)
{
    const std::string name = ToLower(resident.CarriedGameName());
    const bool isAnimal = !resident.Record.CarriedFoodIsCrop && name != "wild game";
    return (isAnimal ? "the " : "") + name;
}

bool CarriesWhatIsShort(const SettlerAgent& resident)
{
    const ColonyLogisticsSystem* logistics = SettlerState::Of(resident).Game->Logistics;
    if (!logistics || !CarriesLoad(resident)) return false;
    return logistics->IsShortOf(KindOfLoad(resident));
}

SettlerLoads::SettlerLoads(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), record(resident.Record), game(*state.Game)
{}

// ---- Wood, stone and water

bool SettlerLoads::BeginResourceDelivery()
{
    const ResourceKind kind = record.CarriedResourceKind;
    const int amount = record.CarriedResourceAmount;
    if (amount <= 0 || !BeginDelivery(resident, game, state.Resource, kind, amount)) return false;
    state.Resource.TravelText = Fill("Carrying {0} {1} to storage", amount, ColonyLogisticsSystem::ShortName(kind));
    state.GoesTo(Doing::Hauling, state.Resource.TravelText);
    return true;
}

void SettlerLoads::UpdateResourceDelivery()
{
    Delivery& load = state.Resource;
    const ResourceKind kind = record.CarriedResourceKind;
    const int amount = record.CarriedResourceAmount;
    if (amount <= 0)
    {
        load.EndTrip();
        load.Failure = None;
        return;
    }
    if (!load.IsUnderWay)
    {
        if (BeginResourceDelivery()) return;
        if (IsLaidDown(game, load)) return HandOverResource();
        state.Does(
            WhileHeld(load),
            load.HeldText.For(HeldKey(load, amount, resident.ResourceCarryCapacity(), kind), [&](std::string& text) {
                Refill(text, "Holding {0} - {1}", resident.CarriedResourceSummary(), HeldBecause(load.Failure));
            }));
        return;
    }
    if (state.Way.IsUnderWay()) return SettlerWalk(resident).MoveAlongPath(Doing::Hauling, load.TravelText);
    if (!HasArrivedWith(resident, load)) return;
    state.Way.Stop();
    HandOverResource();
}

void SettlerLoads::HandOverResource()
{
    Delivery& load = state.Resource;
    const ResourceKind kind = record.CarriedResourceKind;
    const int amount = record.CarriedResourceAmount;
    const int stored = game.Logistics->RecordDelivery(kind, amount, &resident, load.Stockpile);
    load.EndTrip();
    load.Failure = None;
    record.CarriedResourceAmount = std::max(0, amount - stored);
    game.ReceiveGatheredResource(kind, stored, false);
    if (stored > 0) resident.AddHappiness(0.35f);
    state.Does(Doing::Other, record.CarriedResourceAmount == 0
                                 ? Fill("Stocked {0} {1}", amount, ColonyLogisticsSystem::ShortName(kind))
                                 : Fill("Holding {0} - storage is full", resident.CarriedResourceSummary()));
    // Before all others who thirst, or the ill would get up for load after load.
    SettlerBody(resident).EatAndDrink();
    game.RequestSave();
}

// ---- Food: meat and crops

bool SettlerLoads::BeginGameDelivery()
{
    const int amount = record.CarriedGameFood;
    if (amount <= 0 || !BeginDelivery(resident, game, state.Food, ResourceKind::Food, amount)) return false;
    state.Food.TravelText = Fill("Returning {0} food from {1}", amount, SourceOfFood(resident));
    state.GoesTo(Doing::Other, state.Food.TravelText);
    return true;
}

void SettlerLoads::BeginFarmHarvestDelivery(int food, const std::string& cropName)
{
    if (food <= 0) return;
    record.CarriedGameFood = food;
    record.CarriedGameName = IsBlank(cropName) ? "farm harvest" : cropName;
    record.CarriedFoodIsCrop = true;
    state.Way.Stop();
    BeginGameDelivery();
    game.RequestSave();
}

void SettlerLoads::UpdateGameDelivery()
{
    Delivery& load = state.Food;
    const int amount = record.CarriedGameFood;
    if (amount <= 0)
    {
        load.EndTrip();
        load.Failure = None;
        record.CarriedGameName.clear();
        record.CarriedFoodIsCrop = false;
        return;
    }
    if (!load.IsUnderWay)
    {
        if (BeginGameDelivery()) return;
        if (IsLaidDown(game, load)) return HandOverFood();
        state.Does(WhileHeld(load),
                   load.HeldText.For(HeldKey(load, amount, 0, ResourceKind::Food), [&](std::string& text) {
                       Refill(text, "Holding {0} food - {1}", amount, HeldBecause(load.Failure));
                   }));
        return;
    }
    if (state.Way.IsUnderWay()) return SettlerWalk(resident).MoveAlongPath(Doing::Other, load.TravelText);
    if (!HasArrivedWith(resident, load)) return;
    state.Way.Stop();
    HandOverFood();
}

void SettlerLoads::HandOverFood()
{
    Delivery& load = state.Food;
    const int amount = record.CarriedGameFood;
    const int stored = game.Logistics->RecordDelivery(ResourceKind::Food, amount, &resident, load.Stockpile);
    load.EndTrip();
    load.Failure = None;
    record.CarriedGameFood = std::max(0, amount - stored);
    if (record.CarriedGameFood == 0) FinishGameDelivery(resident, amount);
    else state.Does(Doing::Other, Fill("Holding {0} food - storage is full", record.CarriedGameFood));
    SettlerBody(resident).EatAndDrink();
    game.RequestSave();
}

// ---- What no Stockpile took

bool SettlerLoads::TryBring() { return record.CarriedGameFood > 0 ? BeginGameDelivery() : BeginResourceDelivery(); }

void SettlerLoads::LayDown()
{
    if (record.CarriedGameFood > 0) HandOverFood();
    if (record.CarriedResourceAmount > 0) HandOverResource();
}
}
