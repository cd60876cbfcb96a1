#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerCombat.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// What a resident is told to do. An accepted order replaces its duty and is safe from the daily routine for a while; a
// refused one leaves the duty alone.
namespace Vantreth
{
namespace
{
// It takes the place of its duty and of the order before. Whoever only meant to put a card away, or never chose the
// resident, would not know that a duty has ended.
void Accept(SettlerAgent& resident, const ResidentOrder& order, std::string& message)
{
    SettlerState& state = SettlerState::Of(resident);
    if (const SettlerWorkFocus duty = resident.WorkFocus(); duty != SettlerWorkFocus::None)
        message += Fill(" The {0} duty is over.", DutyName(duty));
    // After a fight the ill go back to bed.
    const WildlifeAgent* opponent = order.Animal;
    if (!opponent || !opponent->IsHostile()) state.MustGetWell = state.IsSentToBed = false;
    resident.Record.WorkFocus = SettlerWorkFocus::None;
    if (state.Game->JobBoard) state.Game->JobBoard->EndDuty(resident);
    SettlerBody(resident).PutRoutineOff();
    SettlerBody(resident).PutBreakOff();
    state.Order = order;
}

// What it carries home goes first, on a way of its own. The order then begins as it would go on after a talk.
void StoreFirst(SettlerAgent& resident, const std::string& deed, std::string& message)
{
    SettlerState& state = SettlerState::Of(resident);
    state.Food.EndTrip();
    state.Resource.EndTrip();
    state.Way.Stop();
    message = Fill("{0} stores {1}, then {2}.", resident.DisplayName(), LoadInWords(resident), deed);
}

bool TrySendTo(SettlerAgent& resident, ResourceNode* node, std::string& message)
{
    SettlerState& state = SettlerState::Of(resident);
    if (CarriesLoad(resident) && !CarriesDeliverableLoad(resident)) return RefuseForLoad(resident, message);

    SettlerWorkplace(resident).DropEverythingForOrder();
    // Whoever is there already makes way only for somebody who can come.
    if (!resident.CanBeginGathering(*node))
        return Refuse(message, "{0} cannot reach that resource.", resident.DisplayName());
    GatherJob* job = state.Game->JobBoard->Send(node, resident, message);
    if (!job) return false;
    SettlerGathering(resident).BeginJob(job);
    SettlerBody(resident).PutRoutineOff();
    return true;
}

// Whoever finds nothing to do on duty takes marked trees and stones. So does whoever gathers meanwhile, after its load.
bool IsKeptByDuty(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    const SettlerWorkFocus duty = resident.WorkFocus();
    if (duty == SettlerWorkFocus::None) return false;
    if (state.IsAtRest() || state.Workplace.IsHeld()) return true;
    return state.CurrentJob ? duty == SettlerWorkFocus::Wood || duty == SettlerWorkFocus::Stone
                            : CarriesDeliverableLoad(resident);
}
}

// ---- Going somewhere

bool SettlerAgent::TryMoveByPlayer(WorldTile* tile, std::string& message)
{
    if (!tile || !tile->IsWalkable()) return Refuse(message, "That tile cannot be reached.");
    if (IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", DisplayName());
    if (!SettlerWalk(*this).TryWalkTo(*tile, ResidentWay::Purpose::Order))
    {
        // Also a refusal ends the old walk.
        state->Way.Stop();
        state->EndWalkOrder();
        if (WorldGrid::WorldToGrid(Object().Position()) != tile->Grid())
            return Refuse(message, "No safe path reaches that tile.");
        state->StayHere();
        return Refuse(message, "{0} is already there.", DisplayName());
    }

    state->GoesTo(Doing::Moving, "Moving by command");
    message = Fill("{0} is moving there.", DisplayName());
    if (CarriesDeliverableLoad(*this)) StoreFirst(*this, "goes there", message);
    Accept(*this, {.Is = ResidentOrder::Kind::Walk, .Tile = tile->Grid()}, message);
    return true;
}

// ---- Trees and stones

bool SettlerAgent::TryAssignContinuousResource(ResourceNode* node, std::string& message)
{
    if (!node || node->IsDepleted()) return Refuse(message, "Tap a living tree or usable stone deposit.");
    if (!CanAcceptRoutineWorkOrder())
    {
        message = UnsafeWorkReason(false);
        return false;
    }
    if (!HasRoomFor(*state->Game, node->Kind(), "gathering supplies", message)) return false;
    const bool isWood = node->Kind() == ResourceKind::Wood;
    if (!isWood && node->Kind() != ResourceKind::Stone)
        return Refuse(message, "That resource cannot be assigned as a continuing duty.");

    SetWorkFocus(isWood ? SettlerWorkFocus::Wood : SettlerWorkFocus::Stone);
    std::string refusal;
    if (!TrySendTo(*this, node, refusal))
        return Refuse(message, "{0} {1} is now on {2} duty and looks for the next {3}.", refusal, DisplayName(),
                      isWood ? "wood" : "stone", isWood ? "tree" : "deposit");
    message = Fill("{0} will keep gathering {1} until given another order. Food, sleep, warmth, and happiness breaks "
                   "still come first.",
                   DisplayName(), isWood ? "wood" : "stone");
    if (CarriesDeliverableLoad(*this))
        StoreFirst(*this, isWood ? "gathers wood until given another order" : "gathers stone until given another order",
                   message);
    return true;
}

bool TryMark(const VantrethGame& game, ResourceNode* node, std::string& message)
{
    if (!game.JobBoard->Queue(node, message)) return false;
    const auto canCome = [&](const SettlerAgent* resident) {
        return resident && !resident->IsOnExpedition() && resident->CanBeginGathering(*node);
    };
    const auto comes = [&](const SettlerAgent* resident) { return canCome(resident) && !IsKeptByDuty(*resident); };
    std::string reason;
    if (HasRoomFor(game, node->Kind(), "gathering supplies", reason) && std::ranges::none_of(game.Settlers(), comes))
        reason =
            std::ranges::none_of(game.Settlers(), canCome) ? "Nobody can reach it now." : "Every settler is on duty.";
    if (!reason.empty())
        message = Fill("{0} marked. {1}", node->Kind() == ResourceKind::Wood ? "Tree" : "Stone", reason);
    return true;
}

// ---- Animals

bool SettlerAgent::TryHunt(WildlifeAgent* animal, std::string& message)
{
    // Nobody lets a predator wait for the stores.
    const bool isDefence = animal && animal->IsHostile();
    const bool storesFirst = !isDefence && CarriesDeliverableLoad(*this);
    if (CarriesLoad(*this) && !isDefence && !storesFirst) return RefuseForLoad(*this, message);

    SettlerCombat combat(*this);
    if (storesFirst ? !combat.CanHunt(animal, message) : !combat.TryBeginHunt(animal, message)) return false;
    if (storesFirst) SettlerWorkplace(*this).DropEverythingForOrder();
    if (storesFirst) StoreFirst(*this, "hunts the " + ToLower(animal->DisplayName), message);
    Accept(*this, {.Is = ResidentOrder::Kind::Hunt, .Animal = animal}, message);
    return true;
}

bool SettlerAgent::TryDefendAgainst(RaiderAgent* raider, std::string& message)
{
    if (!CanAcceptRoutineWorkOrder()) return Refuse(message, "{0}", UnsafeWorkReason(false));
    if (!raider || raider->IsDefeated || raider->IsRetreating)
        return Refuse(message, "That attacker is no longer a threat.");

    SettlerWorkplace(*this).DropEverythingForOrder();
    state->CombatTarget = nullptr;
    state->RaiderTarget = raider;
    state->NextCombatPathTime = 0;
    state->Does(Doing::Fighting, "Defending against " + raider->DisplayName);
    message = Fill("{0} is defending the colony.", DisplayName());
    return true;
}

bool SettlerAgent::TryHarvestCarcass(WildlifeCarcass* carcass, std::string& message)
{
    if (!carcass || carcass->FreshnessSeconds() <= 0) return Refuse(message, "That carcass is no longer fresh.");
    // What follows from its own blow is no order of the player.
    const bool isOrder = !state->IsStriking;
    const bool storesFirst = isOrder && CarriesDeliverableLoad(*this);
    if (CarriesLoad(*this) && !storesFirst) return RefuseForLoad(*this, message);
    if (!CanAcceptRoutineWorkOrder() || (!isOrder && state->KeepsToItsBed()))
    {
        message = UnsafeWorkReason(false);
        return false;
    }

    // Whoever dresses it already keeps what it has done, and only looks for its way anew.
    if (state->HarvestTarget != carcass)
    {
        if (!carcass->TryClaim(this, message)) return false;
        WorldTile* approach = nullptr;
        if (!TryFindReachableWildlifeTile(*this, carcass->Object().Position(), approach))
        {
            carcass->Release(this);
            return Refuse(message, "{0} cannot find a route to that carcass.", DisplayName());
        }
        SettlerWorkplace(*this).DropEverythingForOrder();
    }
    if (storesFirst) carcass->Release(this);
    else if (!SettlerCombat(*this).BeginCarcassHarvest(carcass))
    {
        if (state->HarvestTarget != carcass) carcass->Release(this);
        return Refuse(message, "{0} cannot find a route to that carcass.", DisplayName());
    }
    const std::string animal = ToLower(WildlifeNames.Name(carcass->Kind));
    message = Fill("{0} will field dress the {1} and return {2} food.", DisplayName(), animal, carcass->FoodYield);
    if (storesFirst) StoreFirst(*this, "field dresses the " + animal, message);
    if (isOrder) Accept(*this, {.Is = ResidentOrder::Kind::DressGame, .Carcass = carcass}, message);
    return true;
}

// ---- Building

bool SettlerAgent::IsBuildingByOrder() const
{
    const ResidentOrder& order = state->Order;
    const WorkplaceClaim& claim = state->Workplace;
    return (order.Is == ResidentOrder::Kind::Build && order.Plan && claim.Blueprint() == order.Plan) ||
           (order.Is == ResidentOrder::Kind::Roof && claim.RoofPlanId == WorldGrid::ToTileId(order.Tile));
}

bool SettlerAgent::TryAssignConstruction(PlacedBuilding* blueprint, std::string& message)
{
    if (!CanAcceptRoutineWorkOrder())
    {
        message = UnsafeWorkReason(false);
        return false;
    }
    BuildingSystem* buildings = state->Game->Buildings;
    WorldTile* approach = nullptr;
    if (!buildings || !buildings->CanAssignConstruction(blueprint, this, message)) return false;
    if (!buildings->TryFindConstructionApproach(blueprint, this, approach) ||
        !state->Game->World->HasWay(Object().Position(), approach->Grid()))
        return Refuse(message, "{0} cannot reach that construction site.", DisplayName());

    SettlerWorkplace(*this).DropEverythingForOrder();
    if (!buildings->TryAssignConstruction(blueprint, this, message)) return false;
    if (!SettlerWorkplace(*this).BeginConstruction(blueprint))
    {
        buildings->ReleaseConstruction(blueprint, this);
        return Refuse(message, "{0} cannot reach that construction site.", DisplayName());
    }
    if (CarriesDeliverableLoad(*this))
        StoreFirst(*this, "builds the " + ToLower(BuildingSystem::DisplayName(blueprint->Kind())), message);
    Accept(*this, {.Is = ResidentOrder::Kind::Build, .Plan = blueprint}, message);
    return true;
}

bool SettlerAgent::TryAssignRoofPlan(WorldTile* tile, std::string& message)
{
    if (!CanAcceptRoutineWorkOrder())
    {
        message = UnsafeWorkReason(false);
        return false;
    }
    WorldGrid& world = *state->Game->World;
    RoofPlanSaveData plan;
    if (!world.CanAssignRoofPlan(tile, this, plan, message)) return false;

    SettlerWorkplace(*this).DropEverythingForOrder();
    if (!world.TryAssignRoofPlan(tile, this, message)) return false;
    if (!SettlerWorkplace(*this).BeginRoofConstruction(plan.Id))
    {
        world.ReleaseRoofPlan(plan.Id, this);
        return Refuse(message, "{0} cannot reach that roof plan.", DisplayName());
    }
    if (CarriesDeliverableLoad(*this)) StoreFirst(*this, "builds the roof", message);
    Accept(*this, {.Is = ResidentOrder::Kind::Roof, .Tile = tile->Grid()}, message);
    return true;
}
}
