#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <vector>

// Who sleeps in which bed. The assignment stands with the resident; here are the sleeping places, made anew from the
// buildings, and the rules that keep the two in line.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class BuildingKind : int;
struct BuildingSaveData;

struct ResidentHousingSlot
{
    std::shared_ptr<BuildingSaveData> Building;
    int SlotIndex = 0;
    bool IsShelter = false;
    // Whose home it was when the places were last made.
    Handle<SettlerAgent> Occupant = nullptr;
};

class ResidentHousingSystem final : public Component
{
public:
    // After the residents, who find their homes at once.
    void Configure(VantrethGame& owner);
    void OnUpdate() override;

    int HousedCount() const;
    std::string Summary() const;
    bool IsHoused(const SettlerAgent& resident) const;
    bool IsShelterHoused(const SettlerAgent& resident) const;

    const std::vector<ResidentHousingSlot>& Slots() const { return slots; }
    int Capacity() const { return static_cast<int>(slots.size()); }
    int UnhousedCount() const;
    const ResidentHousingSlot* FindSlot(const std::string& buildingId, int slotIndex) const;
    SettlerAgent* FindOccupant(const std::string& buildingId, int slotIndex) const;
    // Numbers follow the list of buildings, so they can change when one is removed.
    std::string SlotLabel(const ResidentHousingSlot& slot) const;
    std::string HomeSummary(const SettlerAgent& resident) const;
    std::string OccupancySummary(const BuildingSaveData& building) const;
    static int CapacityFor(BuildingKind kind);
    static bool IsHousingKind(BuildingKind kind);

    // The player moves somebody; whoever sleeps there takes the other bed.
    bool TryAssign(SettlerAgent* resident, const std::string& buildingId, int slotIndex, std::string& message);

    // ---- What the buildings tell
    // Who moves in, as a sentence; empty when nobody does.
    std::string OnHousingCompleted(const BuildingSaveData& building);
    void OnBuildingRemoved(const BuildingSaveData& building);
    void ReconcileAssignments(bool requestSave);

    // ---- Going to bed
    // The first free tile around the home to which the resident finds a way.
    bool TryFindAssignedRestTile(const SettlerAgent& resident, WorldTile*& restTile, bool& isShelter) const;
    // The same at bedtime: whoever finds no way home moves to the first free place to which there is one.
    bool TryFindRestTile(SettlerAgent& resident, WorldTile*& restTile, bool& isShelter);
    // From where the resident stands to where its body lies.
    bool TryGetAssignedSleepVisualOffset(const SettlerAgent& resident, const WorldTile* restTile,
                                         Vector3& worldOffset) const;
    // Whether a sleeper still lies in its own bed: homes are moved, torn down and exchanged at night, too.
    bool IsInBed(const SettlerAgent& sleeper) const;
    static Vector3 CalculateSleepVisualOffset(const Vector3& rest, const Vector3& home, int slotIndex);

private:
    const ResidentHousingSlot* SlotOf(const SettlerAgent& resident) const;
    const PlacedBuilding* HomeOf(const SettlerAgent& resident) const;
    WorldTile* FindBedside(const SettlerAgent& resident, const PlacedBuilding& home) const;
    void RebuildSlots();
    void Record(const std::string& title, const std::string& detail) const;

    Handle<VantrethGame> game;
    std::vector<ResidentHousingSlot> slots;
    double nextReconcileTime = 0;
};
}
