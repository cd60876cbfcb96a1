#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <optional>

// From the blueprint to the finished building. One resident at a time holds the claim; its effort first carries the
// reserved materials to the site, unit by unit, then raises the building. What it has done stays when it leaves.
namespace Vantreth
{
namespace
{
constexpr float EffortPerUnit = 0.16f;
// How far the deliveries alone bring the work.
constexpr float SuppliedProgress = 0.18f;
constexpr float Complete = 0.999f;
constexpr int ResearchActivity = 5;

bool AwaitsMaterials(const BuildingSaveData& site)
{
    return site.DeliveredWood < site.ReservedWood || site.DeliveredStone < site.ReservedStone;
}

// All wood before any stone. What is left over counts for the next unit.
void Deliver(BuildingSaveData& site, float effort)
{
    site.DeliveryWork += effort;
    while (site.DeliveryWork >= EffortPerUnit && AwaitsMaterials(site))
    {
        ++(site.DeliveredWood < site.ReservedWood ? site.DeliveredWood : site.DeliveredStone);
        site.DeliveryWork -= EffortPerUnit;
    }
}

// How far the work has come after this effort.
float Advance(const PlacedBuilding& blueprint, float effort)
{
    BuildingSaveData& site = *blueprint.Data;
    if (AwaitsMaterials(site))
    {
        Deliver(site, effort);
        return SuppliedProgress * static_cast<float>(blueprint.DeliveredMaterials()) /
               static_cast<float>(std::max(1, blueprint.ReservedMaterials()));
    }
    site.ConstructionWork += effort;
    return Blend(SuppliedProgress, 1, site.ConstructionWork / BuildingSystem::GetConstructionDuration(site.Kind));
}

// A save falls due at each of these.
int ProgressStep(const BuildingSaveData& site) { return FloorToInt(site.ConstructionProgress * 20); }
}

// ---- What is being built, and by whom

int BuildingSystem::PendingConstructionCount() const
{
    return static_cast<int>(std::ranges::count_if(
        placedBuildings, [](const PlacedBuilding* building) { return building && building->IsBlueprint(); }));
}

bool BuildingSystem::HasPendingConstruction(BuildingKind kind) const
{
    return std::ranges::any_of(placedBuildings, [kind](const PlacedBuilding* building) {
        return building && building->Kind() == kind && building->IsBlueprint();
    });
}

SettlerAgent* BuildingSystem::FindAssignedBuilder(const PlacedBuilding* blueprint) const
{
    if (!blueprint || !game || blueprint->Data->AssignedBuilderId.empty()) return nullptr;
    for (SettlerAgent* resident : game->Settlers())
        if (resident && resident->SettlerId() == blueprint->Data->AssignedBuilderId) return resident;
    return nullptr;
}

std::string BuildingSystem::GetAssignedBuilderName(const PlacedBuilding* blueprint) const
{
    const SettlerAgent* builder = FindAssignedBuilder(blueprint);
    return builder ? builder->DisplayName() : "Awaiting a builder";
}

bool BuildingSystem::DoesAnybodyBuild() const
{
    return std::ranges::any_of(game->Settlers(), [](const SettlerAgent* resident) {
        return resident && resident->GetJobPriority(ResidentJobKind::Construction) > 0;
    });
}

std::string BuildingSystem::BuildingStatusName(const PlacedBuilding* building)
{
    return building ? DisplayName(building->Kind()) : "Construction site";
}

// ---- Claims

bool BuildingSystem::CanAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message) const
{
    if (!Owns(blueprint) || blueprint->IsComplete()) return Refuse(message, "Tap an unfinished blueprint.");
    if (!builder) return Refuse(message, "Select a resident first.");
    // Whoever has only chosen it hands it over.
    if (const SettlerAgent* holder = FindAssignedBuilder(blueprint);
        holder && holder != builder && holder->IsBuildingByOrder())
        return Refuse(message, "{0} is already assigned to {1}.", BuildingStatusName(blueprint), holder->DisplayName());

    message = "Construction order ready.";
    return true;
}

bool BuildingSystem::TryAssignConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, std::string& message)
{
    if (!CanAssignConstruction(blueprint, builder, message)) return false;

    blueprint->Data->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    message = Fill("{0} will haul supplies and build the {1}.", builder->DisplayName(),
                   ToLower(DisplayName(blueprint->Kind())));
    return true;
}

bool BuildingSystem::TryClaimConstruction(SettlerAgent* builder, PlacedBuilding& blueprint)
{
    const SettlerAgent* holder = FindAssignedBuilder(&blueprint);
    WorldTile* approach = nullptr;
    if ((holder && holder != builder) || !TryFindConstructionApproach(&blueprint, builder, approach)) return false;
    blueprint.Data->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    return true;
}

bool BuildingSystem::TryClaimClosestConstruction(SettlerAgent* builder, PlacedBuilding*& blueprint)
{
    return ClaimClosestConstruction(builder, std::nullopt, blueprint);
}

bool BuildingSystem::TryClaimClosestConstructionOfKind(SettlerAgent* builder, BuildingKind kind,
                                                       PlacedBuilding*& blueprint)
{
    return ClaimClosestConstruction(builder, kind, blueprint);
}

bool BuildingSystem::ClaimClosestConstruction(SettlerAgent* builder, std::optional<BuildingKind> kind,
                                              PlacedBuilding*& blueprint)
{
    blueprint = nullptr;
    if (!builder) return false;

    float nearest = 0;
    for (PlacedBuilding* candidate : placedBuildings)
    {
        if (!candidate || candidate->IsComplete() || (kind && candidate->Kind() != *kind)) continue;
        const SettlerAgent* holder = FindAssignedBuilder(candidate);
        if (holder && holder != builder) continue;
        // Whoever held it has left the colony.
        if (!holder) candidate->Data->AssignedBuilderId.clear();

        const Vector3 way = candidate->Object().Position() - builder->Object().Position();
        const float distance = glm::dot(way, way);
        if (blueprint && distance >= nearest) continue;
        WorldTile* approach = nullptr;
        if (!TryFindConstructionApproach(candidate, builder, approach)) continue;
        blueprint = candidate;
        nearest = distance;
    }
    if (!blueprint) return false;

    blueprint->Data->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    return true;
}

void BuildingSystem::ReleaseConstruction(PlacedBuilding* blueprint, SettlerAgent* builder)
{
    if (!blueprint || !builder || blueprint->Data->AssignedBuilderId != builder->SettlerId()) return;

    blueprint->Data->AssignedBuilderId.clear();
    game->RequestSave();
}

bool BuildingSystem::TryFindConstructionApproach(const PlacedBuilding* blueprint, const SettlerAgent* builder,
                                                 WorldTile*& approachTile) const
{
    approachTile = nullptr;
    if (!blueprint || !blueprint->Tile) return false;

    const auto sides = GetApproachOffsets(blueprint->FacingQuarterTurns(), builder ? builder->AppearanceSeed() : 0);
    approachTile = game->World->FindSide(blueprint->Tile->Grid(), sides, builder);
    return approachTile;
}

bool BuildingSystem::CanAnybodyReach(const PlacedBuilding& building) const
{
    return std::ranges::any_of(game->Settlers(), [&](const SettlerAgent* resident) {
        WorldTile* approach = nullptr;
        return resident && TryFindConstructionApproach(&building, resident, approach);
    });
}

// ---- Work

bool BuildingSystem::ContributeConstruction(PlacedBuilding* blueprint, SettlerAgent* builder, float effort,
                                            bool& completed)
{
    completed = false;
    if (!blueprint || blueprint->IsComplete() || !(effort > 0) || !builder ||
        blueprint->Data->AssignedBuilderId != builder->SettlerId())
        return false;

    BuildingSaveData& site = *blueprint->Data;
    const int stepBefore = ProgressStep(site);
    const int deliveredBefore = blueprint->DeliveredMaterials();
    site.ConstructionProgress = std::max(site.ConstructionProgress, Advance(*blueprint, effort));
    blueprint->RefreshConstructionVisual();
    if (ProgressStep(site) != stepBefore || blueprint->DeliveredMaterials() != deliveredBefore) game->RequestSave();
    if (site.ConstructionProgress < Complete) return true;

    completed = true;
    CompleteConstruction(*blueprint, *builder);
    return true;
}

// The order counts: whoever is told later may ask those before.
void BuildingSystem::CompleteConstruction(PlacedBuilding& building, const SettlerAgent& builder)
{
    BuildingSaveData& record = *building.Data;
    record.AssignedBuilderId.clear();
    record.ConstructionProgress = 1;
    record.ConstructionComplete = true;
    ListFinished();
    building.RefreshConstructionVisual();
    RefreshTileOccupancy(building.Tile);

    const BuildingKind kind = record.Kind;
    if (game->RoofRooms) game->RoofRooms->Invalidate();
    if (game->Logistics) game->Logistics->OnBuildingLayoutChanged();
    if (game->Audio) game->Audio->PlayBuild();
    const std::string announcement = game->Housing && ResidentHousingSystem::IsHousingKind(kind)
                                         ? game->Housing->OnHousingCompleted(record)
                                         : std::string();
    if (game->Quests) game->Quests->NotifyBuildingPlaced(kind);
    if (game->Warmth && kind == BuildingKind::Hearth) game->Warmth->OnHearthCompleted();
    if (game->Research) game->Research->RecordActivity(ResearchActivity);
    if (game->Agriculture && kind == BuildingKind::Farm) game->Agriculture->OnFarmLayoutChanged();

    const std::string name = DisplayName(kind);
    if (game->Chronicle)
        game->Chronicle->Record(
            name + " Raised",
            Fill("{0} completed a {1} at ({2}, {3}).", builder.DisplayName(), ToLower(name), record.X, record.Z),
            ChronicleCategory::Building, true);
    const std::string news =
        (IsBlank(announcement) ? "" : " " + announcement) +
        (game->Logistics && kind == BuildingKind::Stockpile ? game->Logistics->WhatStillNeedsRoom() : "");
    const std::string completed = Fill("{0} completed the {1}.", builder.DisplayName(), name);
    // Whoever reads a page need not hear of every piece of a wall.
    if (news.empty()) game->SayBetweenPages(completed);
    else game->Say(completed + news);
    game->RequestSave();
}
}
