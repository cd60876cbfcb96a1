#include "game/economy/ResidentHousingSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr double ReconcileInterval = 0.75;
constexpr float ShelterBedSideOffset = 0.14f;
constexpr float ShortestOffsetSquared = 0.0001f;

bool IsHomeOf(const ResidentHousingSlot& slot, const SettlerAgent& resident)
{
    return resident.HomeSlotIndex() == slot.SlotIndex && resident.HomeBuildingId() == slot.Building->BuildingId;
}

bool IsHomeless(const SettlerAgent& resident) { return IsBlank(resident.HomeBuildingId()); }

// Who has moved in by itself.
std::string Announcement(const std::vector<std::string>& names, bool isShelter)
{
    const auto nameOf = [](const std::string& name, const char* unknown) {
        return IsBlank(name) ? std::string(unknown) : Trim(name);
    };
    const std::string first = nameOf(names[0], "A resident");
    if (names.size() == 1) return first + (isShelter ? " now has a protected bed." : " now has an assigned bedroll.");
    if (names.size() == 2)
        return Fill("{0} and {1} now {2}.", first, nameOf(names[1], "another resident"),
                    isShelter ? "share a protected home" : "have assigned beds");
    return Fill("{0} residents now have {1} beds.", names.size(), isShelter ? "protected" : "assigned");
}
}

void ResidentHousingSystem::Configure(VantrethGame& owner)
{
    game = &owner;
    ReconcileAssignments(true);
}

void ResidentHousingSystem::OnUpdate()
{
    if (!game || !game->BootstrapComplete() || Time::Unscaled() < nextReconcileTime) return;
    nextReconcileTime = Time::Unscaled() + ReconcileInterval;
    ReconcileAssignments(true);
}

// ---- Sleeping places and who has them

int ResidentHousingSystem::CapacityFor(BuildingKind kind)
{
    return kind == BuildingKind::Shelter ? 2 : kind == BuildingKind::Bedroll ? 1 : 0;
}

bool ResidentHousingSystem::IsHousingKind(BuildingKind kind) { return CapacityFor(kind) > 0; }

void ResidentHousingSystem::RebuildSlots()
{
    slots.clear();
    for (const PlacedBuilding* building : game->Buildings->PlacedBuildings())
    {
        if (!building || !building->IsComplete()) continue;
        const bool isShelter = building->Kind() == BuildingKind::Shelter;
        if (!isShelter && (!IsHousingKind(building->Kind()) || !game->Buildings->IsFunctionalFurniture(building)))
            continue;
        for (int index = 0; index < CapacityFor(building->Kind()); ++index)
            slots.push_back({building->Data, index, isShelter});
    }
}

void ResidentHousingSystem::ReconcileAssignments(bool requestSave)
{
    if (!game || !game->Buildings) return;
    RebuildSlots();

    bool hasChanged = false;
    // Of two who name the same place, the first in the list keeps it.
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || IsHomeless(*resident)) continue;
        const auto home =
            std::ranges::find_if(slots, [&](const ResidentHousingSlot& slot) { return IsHomeOf(slot, *resident); });
        if (home != slots.end() && !home->Occupant)
        {
            home->Occupant = resident;
            continue;
        }
        resident->ClearHomeAssignment();
        hasChanged = true;
    }
    auto free = slots.begin();
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || !IsHomeless(*resident)) continue;
        free = std::find_if(free, slots.end(), [](const ResidentHousingSlot& slot) { return !slot.Occupant; });
        if (free == slots.end()) break;
        resident->SetHomeAssignment(free->Building->BuildingId, free->SlotIndex);
        free->Occupant = resident;
        hasChanged = true;
    }
    if (hasChanged && requestSave) game->RequestSave();
}

const ResidentHousingSlot* ResidentHousingSystem::FindSlot(const std::string& buildingId, int slotIndex) const
{
    if (IsBlank(buildingId)) return nullptr;
    const auto slot = std::ranges::find_if(slots, [&](const ResidentHousingSlot& candidate) {
        return candidate.SlotIndex == slotIndex && candidate.Building->BuildingId == buildingId;
    });
    return slot == slots.end() ? nullptr : &*slot;
}

SettlerAgent* ResidentHousingSystem::FindOccupant(const std::string& buildingId, int slotIndex) const
{
    if (!game || IsBlank(buildingId)) return nullptr;
    for (SettlerAgent* resident : game->Settlers())
        if (resident && resident->HomeSlotIndex() == slotIndex && resident->HomeBuildingId() == buildingId)
            return resident;
    return nullptr;
}

const ResidentHousingSlot* ResidentHousingSystem::SlotOf(const SettlerAgent& resident) const
{
    return FindSlot(resident.HomeBuildingId(), resident.HomeSlotIndex());
}

bool ResidentHousingSystem::IsHoused(const SettlerAgent& resident) const { return SlotOf(resident) != nullptr; }

bool ResidentHousingSystem::IsShelterHoused(const SettlerAgent& resident) const
{
    const ResidentHousingSlot* slot = SlotOf(resident);
    return slot && slot->IsShelter;
}

// The pace of everybody's work depends on it, in every frame: one comparison for each place.
int ResidentHousingSystem::HousedCount() const
{
    return static_cast<int>(std::ranges::count_if(slots, [](const ResidentHousingSlot& slot) {
        const SettlerAgent* occupant = slot.Occupant;
        return occupant && IsHomeOf(slot, *occupant);
    }));
}

int ResidentHousingSystem::UnhousedCount() const
{
    return game ? std::max(0, static_cast<int>(game->Settlers().size()) - HousedCount()) : 0;
}

std::string ResidentHousingSystem::Summary() const
{
    return Fill("{0}/{1} residents housed", HousedCount(), game ? game->Settlers().size() : 0);
}

// ---- Names of the places

std::string ResidentHousingSystem::SlotLabel(const ResidentHousingSlot& slot) const
{
    if (!slot.Building) return "Unavailable sleeping place";
    int number = 0;
    const BuildingSaveData* last = nullptr;
    for (const ResidentHousingSlot& other : slots)
    {
        if (other.IsShelter != slot.IsShelter || other.Building.get() == last) continue;
        last = other.Building.get();
        ++number;
        if (other.Building == slot.Building) break;
    }
    number = std::max(1, number);
    return slot.IsShelter ? Fill("Shelter {0} - Bed {1}", number, slot.SlotIndex == 0 ? "A" : "B")
                          : Fill("Bedroll {0}", number);
}

std::string ResidentHousingSystem::HomeSummary(const SettlerAgent& resident) const
{
    const ResidentHousingSlot* slot = SlotOf(resident);
    return slot ? SlotLabel(*slot) : "No home assigned";
}

std::string ResidentHousingSystem::OccupancySummary(const BuildingSaveData& building) const
{
    std::string summary;
    for (int index = 0; index < CapacityFor(building.Kind); ++index)
    {
        const SettlerAgent* occupant = FindOccupant(building.BuildingId, index);
        summary += (index > 0 ? " / " : "") + (occupant ? occupant->DisplayName() : "Open");
    }
    return summary;
}

// ---- Moving in

bool ResidentHousingSystem::TryAssign(SettlerAgent* resident, const std::string& buildingId, int slotIndex,
                                      std::string& message)
{
    if (!resident || !game) return Refuse(message, "Choose a resident before assigning a home.");
    ReconcileAssignments(false);
    const ResidentHousingSlot* target = FindSlot(buildingId, slotIndex);
    if (!target)
        return Refuse(message,
                      "That sleeping place is no longer available. Sheltered bedrolls must remain under a roof.");
    const std::string& name = resident->DisplayName();
    if (IsHomeOf(*target, *resident)) return Refuse(message, "{0} already lives there.", name);

    SettlerAgent* occupant = target->Occupant;
    const ResidentHousingSlot* old = SlotOf(*resident);
    const bool isSwap = occupant && old;
    if (isSwap) occupant->SetHomeAssignment(old->Building->BuildingId, old->SlotIndex);
    else if (occupant) occupant->ClearHomeAssignment();
    resident->SetHomeAssignment(target->Building->BuildingId, target->SlotIndex);
    ReconcileAssignments(false);

    const std::string place = HomeSummary(*resident);
    resident->RecordMemory("A Place to Belong", Fill("{0} was assigned {1}.", name, place), 3);
    Record("Homes Reassigned", isSwap ? Fill("{0} and {1} exchanged sleeping places.", name, occupant->DisplayName())
                                      : Fill("{0} was given {1}.", name, place));
    game->RequestSave();
    message = isSwap ? Fill("{0} and {1} swapped homes.", name, occupant->DisplayName())
                     : Fill("{0} now has {1}.", name, place);
    if (occupant && IsHomeless(*occupant)) message += Fill(" {0} has no bed now.", occupant->DisplayName());
    return true;
}

std::string ResidentHousingSystem::OnHousingCompleted(const BuildingSaveData& building)
{
    if (!game || !IsHousingKind(building.Kind) || IsBlank(building.BuildingId)) return {};

    std::vector<SettlerAgent*> homeless;
    for (SettlerAgent* resident : game->Settlers())
        if (resident && IsHomeless(*resident)) homeless.push_back(resident);
    ReconcileAssignments(false);

    std::vector<std::string> names;
    for (SettlerAgent* resident : homeless)
    {
        if (IsHomeless(*resident)) continue;
        names.push_back(resident->DisplayName());
        resident->RecordMemory("A Roof Overhead",
                               Fill("{0} received {1}.", resident->DisplayName(), HomeSummary(*resident)), 5);
    }
    if (names.empty()) return {};

    const bool isShelter = building.Kind == BuildingKind::Shelter;
    const std::string announcement = Announcement(names, isShelter);
    Record(isShelter ? "Shelter Becomes Home" : "A Protected Bed", announcement);
    game->RequestSave();
    return announcement;
}

void ResidentHousingSystem::OnBuildingRemoved(const BuildingSaveData& building)
{
    if (!game || IsBlank(building.BuildingId)) return;
    bool hasChanged = false;
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->HomeBuildingId() != building.BuildingId) continue;
        resident->ClearHomeAssignment();
        hasChanged = true;
    }
    ReconcileAssignments(true);
    if (hasChanged) game->RequestSave();
}

void ResidentHousingSystem::Record(const std::string& title, const std::string& detail) const
{
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Community, true);
}

// ---- Going to bed

const PlacedBuilding* ResidentHousingSystem::HomeOf(const SettlerAgent& resident) const
{
    return game && game->Buildings && SlotOf(resident) ? game->Buildings->FindPlacedBuilding(resident.HomeBuildingId())
                                                       : nullptr;
}

WorldTile* ResidentHousingSystem::FindBedside(const SettlerAgent& resident, const PlacedBuilding& home) const
{
    const GridPosition anchor = home.Tile->Grid();
    // In a room full of beds everybody steps into the own one, not onto another.
    if (home.Tile->IsWalkable() && game->World->HasWay(resident.Object().Position(), anchor)) return home.Tile;
    return game->World->FindSide(anchor, BuildingSystem::GetApproachOffsets(home.FacingQuarterTurns(), 0), &resident);
}

bool ResidentHousingSystem::TryFindAssignedRestTile(const SettlerAgent& resident, WorldTile*& restTile,
                                                    bool& isShelter) const
{
    const PlacedBuilding* home = HomeOf(resident);
    restTile = home && home->Tile && game->World ? FindBedside(resident, *home) : nullptr;
    isShelter = restTile && home->Kind() == BuildingKind::Shelter;
    return restTile != nullptr;
}

bool ResidentHousingSystem::TryFindRestTile(SettlerAgent& resident, WorldTile*& restTile, bool& isShelter)
{
    if (TryFindAssignedRestTile(resident, restTile, isShelter)) return true;
    for (const ResidentHousingSlot& slot : slots)
    {
        const PlacedBuilding* home = game->Buildings->FindPlacedBuilding(slot.Building->BuildingId);
        if (FindOccupant(slot.Building->BuildingId, slot.SlotIndex) || !home || !FindBedside(resident, *home)) continue;
        resident.SetHomeAssignment(slot.Building->BuildingId, slot.SlotIndex);
        ReconcileAssignments(true);
        game->RequestSave();
        return TryFindAssignedRestTile(resident, restTile, isShelter);
    }
    return false;
}

bool ResidentHousingSystem::TryGetAssignedSleepVisualOffset(const SettlerAgent& resident, const WorldTile* restTile,
                                                            Vector3& worldOffset) const
{
    worldOffset = {0, 0, 0};
    const PlacedBuilding* home = HomeOf(resident);
    if (!restTile || !home) return false;
    worldOffset = CalculateSleepVisualOffset(resident.Object().Position(), home->Object().Position(),
                                             home->Kind() == BuildingKind::Shelter ? resident.HomeSlotIndex() : 0);
    return glm::dot(worldOffset, worldOffset) > ShortestOffsetSquared;
}

bool ResidentHousingSystem::IsInBed(const SettlerAgent& sleeper) const
{
    constexpr float tolerance = 0.1f;
    const PlacedBuilding* home = HomeOf(sleeper);
    return home && GroundDistance(sleeper.SelectionPresentationWorldPosition(), home->Object().Position()) <
                       ShelterBedSideOffset + tolerance;
}

Vector3 ResidentHousingSystem::CalculateSleepVisualOffset(const Vector3& rest, const Vector3& home, int slotIndex)
{
    const Vector2 way(home.x - rest.x, home.z - rest.z);
    if (glm::dot(way, way) < ShortestOffsetSquared) return {0, 0, 0};
    const Vector2 direction = glm::normalize(way);
    const float side = slotIndex % 2 != 0 ? ShelterBedSideOffset : -ShelterBedSideOffset;
    return {way.x - side * direction.y, 0, way.y + side * direction.x};
}
}
