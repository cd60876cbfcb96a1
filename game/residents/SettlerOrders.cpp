#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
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
constexpr double CommandProtectionSeconds = 60;

// Around an animal or a carcass, its own tile first.
constexpr GridPosition WildlifeApproachOffsets[] = {{0, 0}, {1, 0},  {0, 1},   {-1, 0}, {0, -1},
                                                    {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

void ReplacePersistentDutyAfterAcceptedDirectOrder(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    resident.Record.WorkFocus = SettlerWorkFocus::None;
    state.MustGetWell = state.IsRallied = false;
    state.NextJobCheck = 0;
    state.PlayerCommandOverrideUntil = Time::Scaled() + CommandProtectionSeconds;
    state.Game->RequestSave();
}

bool HasRoomFor(const VantrethGame& game, ResourceKind kind, const char* work, std::string& message)
{
    using enum DeliveryFailureKind;
    const DeliveryFailureKind failure = WhyNotStored(game, kind);
    if (failure == None) return true;
    if (failure == Build_A_Completed_Stockpile_First) return Refuse(message, "Build a Stockpile before {0}.", work);
    if (failure != Storage_Full_Upgrade_Or_Build_Another_Stockpile)
        return Refuse(message, "{0}.", StorageReason(failure));
    return Refuse(message, "Storage is full. Tap STORAGE to make room.");
}

bool TryAssignResource(SettlerAgent& resident, ResourceNode* node, std::string& message)
{
    SettlerState& state = SettlerState::Of(resident);
    if (CarriesLoad(resident)) return RefuseForLoad(resident, message);
    if (!resident.CanAcceptRoutineWorkOrder())
    {
        message = resident.UnsafeWorkReason(false);
        return false;
    }
    if (!node) return Refuse(message, "Tap a living tree or usable stone deposit.");
    if (!HasRoomFor(*state.Game, node->Kind(), "gathering supplies", message)) return false;

    SettlerWorkplace(resident).DropEverythingForOrder();
    GatherJobBoard& board = *state.Game->JobBoard;
    GatherJob* job = board.Assign(node, &resident, message);
    if (!job) return false;
    if (!SettlerGathering(resident).BeginJob(job))
    {
        board.Release(job, true);
        return Refuse(message, "{0} cannot reach that resource.", resident.DisplayName());
    }
    state.PlayerCommandOverrideUntil = Time::Scaled() + CommandProtectionSeconds;
    return true;
}
}

// ---- Going somewhere

bool SettlerAgent::TryMoveByPlayer(WorldTile* tile, std::string& message)
{
    if (!tile || !tile->IsWalkable()) return Refuse(message, "That tile cannot be reached.");
    if (IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", DisplayName());
    if (CarriesDeliverableLoad(*this))
        return Refuse(message, "{0} is storing carried supplies before taking another order.", DisplayName());
    if (!SettlerWalk(*this).TryWalkTo(*tile, ResidentWay::Purpose::Order))
    {
        // Also a refusal ends the old walk.
        state->Way.Stop();
        if (WorldGrid::WorldToGrid(Object().Position()) != tile->Grid())
            return Refuse(message, "No safe path reaches that tile.");
        return Refuse(message, "{0} is already there.", DisplayName());
    }

    state->GoesTo(Doing::Moving, "Moving by command");
    message = Fill("{0} is moving there.", DisplayName());
    ReplacePersistentDutyAfterAcceptedDirectOrder(*this);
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
    if (!TryAssignResource(*this, node, refusal))
        return Refuse(message, "{0} {1} is now on {2} duty and looks for the next {3}.", refusal, DisplayName(),
                      isWood ? "wood" : "stone", isWood ? "tree" : "deposit");
    message = Fill("{0} will keep gathering {1} until given another order. Food, sleep, warmth, and happiness breaks "
                   "still come first.",
                   DisplayName(), isWood ? "wood" : "stone");
    return true;
}

// ---- Animals

bool CanBeginNonHostileHunt(const SettlerAgent& resident, std::string& reason)
{
    reason.clear();
    return HasRoomFor(*SettlerState::Of(resident).Game, ResourceKind::Food, "hunting for food", reason);
}

bool TryFindReachableWildlifeTile(const SettlerAgent& resident, const Vector3& worldPosition, WorldTile*& found)
{
    found = nullptr;
    const WorldGrid* world = SettlerState::Of(resident).Game->World;
    if (!world) return false;
    const GridPosition center = WorldGrid::WorldToGrid(worldPosition);
    if (world->Map().Has(center, TileMap::NoLand)) return false;

    for (const GridPosition offset : WildlifeApproachOffsets)
    {
        WorldTile* tile = world->GetTile({center.X + offset.X, center.Z + offset.Z});
        if (!tile || !tile->IsWalkable() || !world->HasWay(resident.Object().Position(), tile->Grid())) continue;
        found = tile;
        return true;
    }
    return false;
}

bool SettlerAgent::CanReachWildlife(const WildlifeAgent* animal, WorldTile*& approach) const
{
    approach = nullptr;
    return animal && !animal->IsDefeated && TryFindReachableWildlifeTile(*this, animal->Object().Position(), approach);
}

bool SettlerAgent::TryHunt(WildlifeAgent* animal, std::string& message)
{
    // With full stores everybody holds something. That must not leave the colony to a predator.
    const bool isDefence = animal && animal->IsHostile() && !CarriesDeliverableLoad(*this);
    if (CarriesLoad(*this) && !isDefence) return RefuseForLoad(*this, message);
    if (!animal || animal->IsDefeated) return Refuse(message, "That animal is no longer there.");
    if (!CanAcceptHuntOrder())
    {
        message = UnsafeWorkReason(true);
        return false;
    }
    if (!animal->IsHostile() && !CanBeginNonHostileHunt(*this, message)) return false;
    WorldTile* approach = nullptr;
    if (!CanReachWildlife(animal, approach))
        return Refuse(message, "{0} cannot find a safe route to that animal.", DisplayName());

    SettlerWorkplace(*this).DropEverythingForOrder();
    state->CombatTarget = animal;
    state->RaiderTarget = nullptr;
    state->NextCombatPathTime = 0;
    state->NextAttackTime = 0;
    state->Does(animal->IsHostile() ? Doing::Fighting : Doing::Hunting,
                (animal->IsHostile() ? "Fighting " : "Hunting ") + animal->DisplayName);
    // After a fight the ill go back to bed.
    const bool mustGetWell = animal->IsHostile() && state->MustGetWell;
    ReplacePersistentDutyAfterAcceptedDirectOrder(*this);
    state->MustGetWell = mustGetWell;
    message = Fill("{0} is {1} a {2}.", DisplayName(), animal->IsHostile() ? "fighting" : "hunting",
                   ToLower(animal->DisplayName));
    return true;
}

bool SettlerAgent::TryDefendAgainst(RaiderAgent* raider, std::string& message)
{
    if (IsOnExpedition()) return Refuse(message, "{0} is not in the colony.", DisplayName());
    if (!raider || raider->IsDefeated || raider->IsRetreating)
        return Refuse(message, "That attacker is no longer a threat.");

    SettlerWorkplace(*this).DropEverythingForOrder();
    state->CombatTarget = nullptr;
    state->RaiderTarget = raider;
    state->NextCombatPathTime = 0;
    state->NextAttackTime = 0;
    state->Does(Doing::Fighting, "Defending against " + raider->DisplayName);
    message = Fill("{0} is defending the colony.", DisplayName());
    return true;
}

bool SettlerAgent::TryHarvestCarcass(WildlifeCarcass* carcass, std::string& message)
{
    if (!carcass || carcass->FreshnessSeconds() <= 0) return Refuse(message, "That carcass is no longer fresh.");
    if (CarriesLoad(*this)) return RefuseForLoad(*this, message);
    if (!CanAcceptRoutineWorkOrder() || (state->IsStriking && state->MustGetWell))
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
    if (!SettlerCombat(*this).BeginCarcassHarvest(carcass))
    {
        if (state->HarvestTarget != carcass) carcass->Release(this);
        return Refuse(message, "{0} cannot find a route to that carcass.", DisplayName());
    }
    // What follows from its own blow is no order of the player.
    if (!state->IsStriking) ReplacePersistentDutyAfterAcceptedDirectOrder(*this);
    message = Fill("{0} will field dress the {1} and return {2} food.", DisplayName(),
                   ToLower(WildlifeNames.Name(carcass->Kind)), carcass->FoodYield);
    return true;
}

// ---- Building

bool SettlerAgent::TryAssignConstruction(PlacedBuilding* blueprint, std::string& message)
{
    if (CarriesDeliverableLoad(*this)) return RefuseForLoad(*this, message);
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
    ReplacePersistentDutyAfterAcceptedDirectOrder(*this);
    return true;
}

bool SettlerAgent::TryAssignRoofPlan(WorldTile* tile, std::string& message)
{
    if (CarriesDeliverableLoad(*this)) return RefuseForLoad(*this, message);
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
    ReplacePersistentDutyAfterAcceptedDirectOrder(*this);
    return true;
}
}
