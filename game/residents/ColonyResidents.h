#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <string>
#include <vector>

// Who lives in the colony, who may join it and who has a bed. The root has this list from its beginning on; the boot
// fills it.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct SettlerSaveData;
struct Upbringing;
struct VantrethSaveData;

class ColonyResidents
{
public:
    explicit ColonyResidents(VantrethGame& game);

    // The two founders first, then in the order of their arrival. A destroyed one reads as none.
    const std::vector<Handle<SettlerAgent>>& All() const { return residents; }

    // Every resident comes into being here, below the object "Settlers" and at the end of the list.
    SettlerAgent& AddResident(const SettlerSaveData& record, const Vector3& position);
    // The founders and all who were saved, and what the next save holds of everybody.
    void SettleResidents(const VantrethSaveData& loaded);
    void CaptureResidents(VantrethSaveData& record) const;

    bool IsFounder(const SettlerAgent* resident) const;
    bool HasResidentId(const std::string& residentId) const;
    bool HasSettlerNamed(const std::string& displayName, const SettlerAgent* except) const;
    // Whether somebody can be called so from now on. The survivor at the gate keeps its name, or it could never join.
    bool IsNameFree(const std::string& name, const SettlerAgent* except, std::string& message) const;

    // The ways into a running colony. A refusal has changed nothing.
    bool RecruitVisitor(int visitorSequence, const std::string& displayName, int appearanceSeed, float trust,
                        const Vector3& position, std::string& message);
    bool RecruitStoreSpecialist(const std::string& residentId, const std::string& displayName, int appearanceSeed,
                                std::string& message);
    // The founders' grown child, whatever it is called today, or none.
    SettlerAgent* GrownChild(const std::string& childName, int appearanceSeed) const;
    void SpawnAdultChild(const std::string& childName, int appearanceSeed, const Upbringing& upbringing);

    // Where somebody comes home: there, or on the nearest ground around the town's centre that most people can reach.
    Vector3 ArrivalPlace(GridPosition wanted) const;

    int HousedResidentCount() const;
    int UnhousedResidentCount() const;
    std::string HousingSummary() const;
    bool IsResidentHoused(const SettlerAgent* resident) const;
    bool IsResidentShelterHoused(const SettlerAgent* resident) const;

private:
    // None before the boot has come to the residents.
    SceneObject* SettlerRoot() const;
    int ResidentNumber(const SettlerAgent* resident) const;
    bool IsInReach(GridPosition tile) const;
    GridPosition FindArrivalTile() const;

    VantrethGame& game;
    std::vector<Handle<SettlerAgent>> residents;
};
}
