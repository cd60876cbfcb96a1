#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/residents/Newcomers.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/Upbringing.h"
#include "game/root/ColonyWiring.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cstdlib>

// Who lives in the colony, who may join it and who has a bed.
namespace Vantreth
{
namespace
{
constexpr int SpecialistSearchRadius = 6;

struct Founder
{
    std::string_view Id;
    const char* Name;
    int SeedStep;
    // Beside the middle of the map.
    int Side;
};
constexpr Founder FoundingPair[] = {{"ada", "Ada", 101, -1}, {"rowan", "Rowan", 202, 1}};

// The nearest free ground around the town's centre, ring by ring; the centre itself if there is none.
GridPosition FindArrivalTile(const WorldGrid& world)
{
    const GridPosition center =
        world.HasBaseCenter() ? world.BaseCenter() : GridPosition{world.Size() / 2, world.Size() / 2};
    for (int ring = 1; ring <= SpecialistSearchRadius; ++ring)
        for (int x = -ring; x <= ring; ++x)
            for (int z = -ring; z <= ring; ++z)
            {
                if (std::max(std::abs(x), std::abs(z)) != ring) continue;
                const WorldTile* tile = world.GetTile({center.X + x, center.Z + z});
                if (tile && tile->IsWalkable()) return tile->Grid();
            }
    return center;
}
}

SceneObject* VantrethGame::SettlerRoot() const { return Object().Child("Settlers"); }

SettlerAgent& VantrethGame::AddResident(const SettlerSaveData& record, const Vector3& position)
{
    SceneObject& object = SceneObject::Create(record.DisplayName, SettlerRoot());
    object.SetPosition(position);
    SettlerAgent& resident = object.Add<SettlerAgent>();
    resident.Configure(*this, record);
    founders.push_back(&resident);
    return resident;
}

// ---- Who lives here from the start

void VantrethGame::SettleResidents(const VantrethSaveData& loaded)
{
    SceneObject::Create("Settlers", &Object());
    const auto& saved = loaded.Settlers;
    // No way leads out of a place that the map does not have.
    const int middle = World->Size() / 2;
    const auto placeOf = [&](const SettlerSaveData& record) {
        const Vector3 place(record.X, record.Y, record.Z);
        return World->GetTile(WorldGrid::WorldToGrid(place)) ? place : World->GetStandingPosition({middle - 1, middle});
    };

    for (const Founder& founder : FoundingPair)
    {
        const auto found = std::ranges::find(saved, founder.Id, [](const auto& record) { return record->Id; });
        SettlerSaveData record = found != saved.end() ? **found : SettlerSaveData();
        const Vector3 place =
            found != saved.end() ? placeOf(record) : World->GetStandingPosition({middle + founder.Side, middle});
        record.Id = founder.Id;
        if (IsBlank(record.DisplayName)) record.DisplayName = founder.Name;
        const int seed = record.AppearanceSeed != 0 ? record.AppearanceSeed : CappedSum(loaded.Seed, founder.SeedStep);
        record.AppearanceSeed = ColonyWiring::FounderAppearanceSeed(founder.Id, seed);
        AddResident(record, place);
    }
    for (const auto& resident : saved)
    {
        if (std::ranges::count(FoundingPair, resident->Id, &Founder::Id) > 0) continue;
        SettlerSaveData record = *resident;
        if (IsBlank(record.DisplayName)) record.DisplayName = "Settler";
        AddResident(record, placeOf(record));
    }
}

void VantrethGame::CaptureResidents(VantrethSaveData& record) const
{
    record.Settlers.clear();
    for (const Handle<SettlerAgent>& resident : founders)
        if (resident) record.Settlers.push_back(std::make_shared<SettlerSaveData>(resident->Capture()));
}

// ---- Who is here

bool VantrethGame::IsFounder(const SettlerAgent* resident) const
{
    return resident && founders.size() >= 2 && (founders[0] == resident || founders[1] == resident);
}

bool VantrethGame::HasResidentId(const std::string& residentId) const
{
    return !IsBlank(residentId) && std::any_of(founders.begin(), founders.end(), [&](const SettlerAgent* resident) {
        return resident && resident->SettlerId() == residentId;
    });
}

bool VantrethGame::HasSettlerNamed(const std::string& displayName, const SettlerAgent* except) const
{
    if (IsBlank(displayName)) return false;
    // The founders' child will need its name when it has grown up.
    if (Family && Family->HasYoungChild() && Family->ChildNameConfirmed() &&
        EqualIgnoringCase(Family->ChildName(), displayName))
        return true;
    return std::any_of(founders.begin(), founders.end(), [&](const SettlerAgent* resident) {
        return resident && resident != except && EqualIgnoringCase(resident->DisplayName(), displayName);
    });
}

// ---- Who joins

bool VantrethGame::RecruitVisitor(int visitorSequence, const std::string& displayName, int appearanceSeed, float trust,
                                  const Vector3& position, std::string& message)
{
    if (!SettlerRoot() || IsBlank(displayName)) return Refuse(message, "The survivor could not enter the colony.");
    if (HasSettlerNamed(displayName, nullptr))
        return Refuse(message, "{0} is already part of this colony.", displayName);

    SettlerAgent& visitor =
        AddResident(Newcomers::Visitor(visitorSequence, displayName, appearanceSeed, trust), position);
    visitor.RecordMemory("A New Home", displayName + " chose to trust the colony and join its future.", 10);
    message = displayName + " joined the colony.";
    RequestSave();
    return true;
}

bool VantrethGame::RecruitStoreSpecialist(const std::string& residentId, const std::string& displayName,
                                          int appearanceSeed, std::string& message)
{
    if (!SettlerRoot() || !World || IsBlank(residentId) || IsBlank(displayName))
        return Refuse(message, "The specialist could not enter the colony.");
    if (HasResidentId(residentId)) return Refuse(message, "{0} is already part of this colony.", displayName);

    SettlerAgent& specialist = AddResident(Newcomers::Specialist(residentId, displayName, appearanceSeed),
                                           World->GetStandingPosition(FindArrivalTile(*World)));
    specialist.RecordMemory("A Specialist Arrived", displayName + " brought hard-earned expertise to the colony.", 10);
    message = displayName + " joined the colony.";
    RequestSave();
    return true;
}

SettlerAgent* VantrethGame::GrownChild(const std::string& childName, int appearanceSeed) const
{
    const auto find = [this](const auto& isChild) -> SettlerAgent* {
        for (SettlerAgent* resident : founders)
            if (resident && isChild(*resident)) return resident;
        return nullptr;
    };
    const std::string id = Newcomers::GrownChild(childName, appearanceSeed, {}).Id;
    SettlerAgent* heir = find([&](const SettlerAgent& resident) {
        return resident.Generation() > 0 && resident.AppearanceSeed() == appearanceSeed;
    });
    return heir ? heir : find([&](const SettlerAgent& resident) { return resident.SettlerId() == id; });
}

void VantrethGame::SpawnAdultChild(const std::string& childName, int appearanceSeed, const Upbringing& upbringing)
{
    if (!SettlerRoot() || !World || IsBlank(childName)) return;
    if (GrownChild(childName, appearanceSeed)) return;

    SettlerAgent& child = AddResident(Newcomers::GrownChild(childName, appearanceSeed, upbringing),
                                      World->GetStandingPosition({World->Size() / 2, World->Size() / 2 + 1}));
    child.RecordMemory("Came of Age",
                       Fill("{0} became an adult resident after a {1} upbringing with {2} remembered care moments.",
                            childName, ToLower(Family ? Family->DevelopmentName() : std::string()),
                            upbringing.CareActions),
                       12);
    for (std::size_t i = 0; i < 2 && Relationships; ++i)
    {
        SettlerAgent* parent = i < founders.size() && founders[i] != &child ? founders[i].Get() : nullptr;
        Relationships->EstablishFamilyBond(parent, &child, upbringing.FamilyBond);
    }
    Say(childName + " can now be selected and assigned work.");
    RequestSave();
}

// ---- Who has a bed. Before the housing system exists, beds go to the first in the list.

int VantrethGame::HousedResidentCount() const
{
    if (Housing) return Housing->HousedCount();
    return std::min(Buildings ? Buildings->TotalBedCapacity() : 0, static_cast<int>(founders.size()));
}

int VantrethGame::UnhousedResidentCount() const
{
    return std::max(0, static_cast<int>(founders.size()) - HousedResidentCount());
}

std::string VantrethGame::HousingSummary() const
{
    return Housing ? Housing->Summary() : Fill("{0}/{1} residents housed", HousedResidentCount(), founders.size());
}

bool VantrethGame::IsResidentHoused(const SettlerAgent* resident) const
{
    if (!resident || !Buildings) return false;
    return Housing ? Housing->IsHoused(*resident) : ResidentNumber(resident) < Buildings->TotalBedCapacity();
}

bool VantrethGame::IsResidentShelterHoused(const SettlerAgent* resident) const
{
    if (!resident || !Buildings) return false;
    return Housing ? Housing->IsShelterHoused(*resident) : ResidentNumber(resident) < Buildings->ShelterCapacity();
}

int VantrethGame::ResidentNumber(const SettlerAgent* resident) const
{
    return static_cast<int>(std::find(founders.begin(), founders.end(), resident) - founders.begin());
}
}
