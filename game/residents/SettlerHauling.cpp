#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// Carrying home what was cut, drawn, hunted or reaped. A load that finds no room stays in hand, with its reason in the
// activity, until there is some; it is never dropped.
namespace Vantreth
{
namespace
{
// Everything in the text of a held load that can change.
std::int64_t HeldKey(const Delivery& load, int amount, int capacity, ResourceKind kind)
{
    return ((static_cast<std::int64_t>(amount) * 64 + capacity) * 16 + static_cast<int>(kind)) * 8 +
           static_cast<int>(load.Failure);
}
}

// ---- Both kinds of load

void Delivery::EndTrip()
{
    IsUnderWay = false;
    Destination.reset();
    Stockpile = nullptr;
}

bool SettlerAgent::BeginDelivery(Delivery& load, ResourceKind kind)
{
    load.EndTrip();
    load.Failure = DeliveryFailureKind::None;
    PlacedBuilding* stockpile = nullptr;
    WorldTile* approach = nullptr;
    if (const ColonyLogisticsSystem* logistics = state->Game->Logistics)
        logistics->TryFindDelivery(this, kind, stockpile, approach, load.Failure);
    else load.Failure = DeliveryFailureKind::Build_A_Completed_Stockpile_First;
    if (!approach) return false;
    if (!SettlerWalk(*this).TakeWayTo(approach->Grid()))
    {
        load.Failure = DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path;
        return false;
    }
    load.Stockpile = stockpile;
    load.Destination = approach->Grid();
    load.IsUnderWay = true;
    return true;
}

bool SettlerAgent::HasArrivedWith(Delivery& load)
{
    if (WorldGrid::WorldToGrid(Object().Position()) == load.Destination) return true;
    load.EndTrip();
    return false;
}

// Without any stockpile nobody could ever put its load down.
bool SettlerAgent::NeedsFirstStockpile() const
{
    const Delivery& load = Record.CarriedGameFood > 0 ? state->Food : state->Resource;
    return CarriesLoad() && load.Failure == DeliveryFailureKind::Build_A_Completed_Stockpile_First;
}

// ---- Wood, stone and water

bool SettlerAgent::BeginResourceDelivery()
{
    if (Record.CarriedResourceAmount <= 0 || !BeginDelivery(state->Resource, Record.CarriedResourceKind)) return false;
    state->Resource.TravelText = Fill("Carrying {0} {1} to storage", Record.CarriedResourceAmount,
                                      ColonyLogisticsSystem::ShortName(Record.CarriedResourceKind));
    state->CurrentActivity = state->Resource.TravelText;
    return true;
}

void SettlerAgent::UpdateResourceDelivery()
{
    Delivery& load = state->Resource;
    const ResourceKind kind = Record.CarriedResourceKind;
    const int amount = Record.CarriedResourceAmount;
    if (amount <= 0)
    {
        load.EndTrip();
        load.Failure = DeliveryFailureKind::None;
        return;
    }
    if (!load.IsUnderWay)
    {
        if (BeginResourceDelivery()) return;
        state->CurrentActivity =
            load.HeldText.For(HeldKey(load, amount, ResourceCarryCapacity(), kind), [&](std::string& text) {
                Refill(text, "Holding {0} - {1}", CarriedResourceSummary(), ToLower(ResourceDeliveryFailureText()));
            });
        return;
    }
    if (state->PathIndex < state->Path.size()) return SettlerWalk(*this).MoveAlongPath(load.TravelText.c_str());
    if (!HasArrivedWith(load)) return;

    VantrethGame& game = *state->Game;
    const int stored = game.Logistics->RecordDelivery(kind, amount, this, load.Stockpile);
    load.EndTrip();
    load.Failure = DeliveryFailureKind::None;
    state->Path.clear();
    Record.CarriedResourceAmount = std::max(0, amount - stored);
    game.ReceiveGatheredResource(kind, stored, false);
    if (stored > 0) AddHappiness(0.35f);
    state->CurrentActivity = Record.CarriedResourceAmount == 0
                                 ? Fill("Stocked {0} {1}", amount, ColonyLogisticsSystem::ShortName(kind))
                                 : Fill("Storage full - holding {0}", CarriedResourceSummary());
    game.RequestSave();
}

// ---- Food: meat and crops

bool SettlerAgent::BeginGameDelivery()
{
    if (Record.CarriedGameFood <= 0 || !BeginDelivery(state->Food, ResourceKind::Food)) return false;
    state->Food.TravelText = Fill("Returning {0} food from {1}", Record.CarriedGameFood, ToLower(CarriedGameName()));
    state->CurrentActivity = state->Food.TravelText;
    return true;
}

void SettlerAgent::BeginFarmHarvestDelivery(int food, const std::string& cropName)
{
    if (food <= 0) return;
    Record.CarriedGameFood = food;
    Record.CarriedGameName = IsBlank(cropName) ? "farm harvest" : cropName;
    Record.CarriedFoodIsCrop = true;
    state->Path.clear();
    BeginGameDelivery();
    state->Game->RequestSave();
}

void SettlerAgent::UpdateGameDelivery()
{
    Delivery& load = state->Food;
    const int amount = Record.CarriedGameFood;
    if (amount <= 0)
    {
        load.EndTrip();
        load.Failure = DeliveryFailureKind::None;
        Record.CarriedGameName.clear();
        Record.CarriedFoodIsCrop = false;
        return;
    }
    if (!load.IsUnderWay)
    {
        if (BeginGameDelivery()) return;
        state->CurrentActivity =
            load.HeldText.For(HeldKey(load, amount, 0, ResourceKind::Food), [&](std::string& text) {
                Refill(text, "Holding {0} food - {1}", amount, ToLower(GameDeliveryFailureText()));
            });
        return;
    }
    if (state->PathIndex < state->Path.size()) return SettlerWalk(*this).MoveAlongPath(load.TravelText.c_str());
    if (!HasArrivedWith(load)) return;

    const int stored = state->Game->Logistics->RecordDelivery(ResourceKind::Food, amount, this, load.Stockpile);
    load.EndTrip();
    load.Failure = DeliveryFailureKind::None;
    state->Path.clear();
    Record.CarriedGameFood = std::max(0, amount - stored);
    if (Record.CarriedGameFood == 0) FinishGameDelivery(amount);
    else HoldRestOfFood(stored);
    state->Game->RequestSave();
}

void SettlerAgent::FinishGameDelivery(int amount)
{
    const bool isCrop = Record.CarriedFoodIsCrop;
    const std::string source = ToLower(CarriedGameName());
    Record.CarriedGameName.clear();
    Record.CarriedFoodIsCrop = false;
    AddHappiness(2);
    if (isCrop)
    {
        state->CurrentActivity = Fill("Stocked {0} farm food", amount);
        RecordMemory("A Successful Harvest",
                     Fill("{0} delivered {1} food from the {2} harvest.", DisplayName(), amount, source), 4);
        return Report(Fill("{0} stocked {1} food from the {2} harvest.", DisplayName(), amount, source));
    }
    state->CurrentActivity = Fill("Stocked {0} fresh food", amount);
    RecordMemory("A Successful Hunt", Fill("{0} returned {1} food from {2}.", DisplayName(), amount, source), 4);
    Report(Fill("{0} returned with {1} food from {2}.", DisplayName(), amount, source));
}

void SettlerAgent::HoldRestOfFood(int stored)
{
    const int left = Record.CarriedGameFood;
    state->Food.Failure = DeliveryFailureKind::Storage_Full_Upgrade_Or_Build_Another_Stockpile;
    if (stored == 0)
    {
        state->CurrentActivity = Fill("Storage full - holding {0} food", left);
        return Say(Fill("{0} is holding {1} food until storage has room.", DisplayName(), left));
    }
    state->CurrentActivity = Fill("Stocked {0} food - holding {1}, storage full", stored, left);
    Say(Fill("{0} stocked {1} food but needs room for {2} more.", DisplayName(), stored, left));
}

void SettlerAgent::Say(const std::string& toast) const
{
    if (state->Game->Hud) state->Game->Hud->ShowToast(toast);
}

void SettlerAgent::Report(const std::string& news) const
{
    if (state->Game->Hud) state->Game->Hud->ShowReport(news);
}
}
