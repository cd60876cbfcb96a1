#include "game/residents/ColonyResidents.h"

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
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

namespace Vantreth
{
namespace
{
constexpr int ArrivalSearchRadius = 6;

struct Founder
{
    std::string_view Id;
    const char* Name;
    int SeedStep;
    // Beside the middle of the map.
    int Side;
};
constexpr Founder FoundingPair[] = {{"ada", "Ada", 101, -1}, {"rowan", "Rowan", 202, 1}};
}

ColonyResidents::ColonyResidents(VantrethGame& game) : game(game) {}

SceneObject* ColonyResidents::SettlerRoot() const { return game.Object().Child("Settlers"); }

SettlerAgent& ColonyResidents::AddResident(const SettlerSaveData& record, const Vector3& position)
{
    SceneObject& object = SceneObject::Create(record.DisplayName, SettlerRoot());
    object.SetPosition(position);
    SettlerAgent& resident = object.Add<SettlerAgent>();
    resident.Configure(game, record);
    residents.push_back(&resident);
    return resident;
}

// ---- Who lives here from the start

void ColonyResidents::SettleResidents(const VantrethSaveData& loaded)
{
    SceneObject::Create("Settlers", &game.Object());
    const auto& saved = loaded.Settlers;
    // No way leads out of a place that the map does not have.
    const int middle = game.World->Size() / 2;
    const auto placeOf = [&](const SettlerSaveData& record) {
        const Vector3 place(record.X, record.Y, record.Z);
        return game.World->GetTile(WorldGrid::WorldToGrid(place))
                   ? place
                   : game.World->GetStandingPosition({middle - 1, middle});
    };

    for (const Founder& founder : FoundingPair)
    {
        const auto found = std::ranges::find(saved, founder.Id, [](const auto& record) { return record->Id; });
        SettlerSaveData record = found != saved.end() ? **found : SettlerSaveData();
        const Vector3 place =
            found != saved.end() ? placeOf(record) : game.World->GetStandingPosition({middle + founder.Side, middle});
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

void ColonyResidents::CaptureResidents(VantrethSaveData& record) const
{
    record.Settlers.clear();
    for (const Handle<SettlerAgent>& resident : residents)
        if (resident) record.Settlers.push_back(std::make_shared<SettlerSaveData>(resident->Capture()));
}

// ---- Who is here

bool ColonyResidents::IsFounder(const SettlerAgent* resident) const
{
    return resident && residents.size() >= 2 && (residents[0] == resident || residents[1] == resident);
}

bool ColonyResidents::HasResidentId(const std::string& residentId) const
{
    return !IsBlank(residentId) && std::any_of(residents.begin(), residents.end(), [&](const SettlerAgent* resident) {
        return resident && resident->SettlerId() == residentId;
    });
}

bool ColonyResidents::HasSettlerNamed(const std::string& displayName, const SettlerAgent* except) const
{
    if (IsBlank(displayName)) return false;
    // The founders' child will need its name when it has grown up.
    if (game.Family && game.Family->HasYoungChild() && game.Family->ChildNameConfirmed() &&
        EqualIgnoringCase(game.Family->ChildName(), displayName))
        return true;
    return std::any_of(residents.begin(), residents.end(), [&](const SettlerAgent* resident) {
        return resident && resident != except && EqualIgnoringCase(resident->DisplayName(), displayName);
    });
}

bool ColonyResidents::IsNameFree(const std::string& name, const SettlerAgent* except, std::string& message) const
{
    if (HasSettlerNamed(name, except)) return Refuse(message, "Another resident is already named {0}.", name);
    const VisitorSystem* gate = game.Visitors;
    if (gate && gate->HasActiveVisitor() && EqualIgnoringCase(gate->VisitorName(), name))
        return Refuse(message, "Somebody at the gate is already named {0}.", name);
    return true;
}

// ---- Where they arrive

// Between houses or behind walls lies ground that nobody ever leaves.
bool ColonyResidents::IsInReach(GridPosition tile) const
{
    const WorldGrid& world = *game.World;
    if (world.Map().Has(tile, TileMap::Closed)) return false;
    const auto hasWay = [&](const SettlerAgent* resident) {
        return resident && world.HasWay(resident->Object().Position(), tile);
    };
    return 2 * std::ranges::count_if(residents, hasWay) >= std::ssize(residents);
}

GridPosition ColonyResidents::FindArrivalTile() const
{
    const WorldGrid& world = *game.World;
    const GridPosition center =
        world.HasBaseCenter() ? world.BaseCenter() : GridPosition{world.Size() / 2, world.Size() / 2};
    std::optional<GridPosition> nearest;
    for (int ring = 1; ring <= ArrivalSearchRadius; ++ring)
        for (int x = -ring; x <= ring; ++x)
            for (int z = -ring; z <= ring; ++z)
            {
                const GridPosition tile{center.X + x, center.Z + z};
                if (std::max(std::abs(x), std::abs(z)) != ring || world.Map().Has(tile, TileMap::Closed)) continue;
                if (IsInReach(tile)) return tile;
                if (!nearest) nearest = tile;
            }
    return nearest.value_or(center);
}

Vector3 ColonyResidents::ArrivalPlace(GridPosition wanted) const
{
    return game.World->GetStandingPosition(IsInReach(wanted) ? wanted : FindArrivalTile());
}

// ---- Who joins

bool ColonyResidents::RecruitVisitor(int visitorSequence, const std::string& displayName, int appearanceSeed,
                                     float trust, const Vector3& position, std::string& message)
{
    if (!SettlerRoot() || IsBlank(displayName)) return Refuse(message, "The survivor could not enter the colony.");
    if (HasSettlerNamed(displayName, nullptr))
        return Refuse(message, "{0} is already part of this colony.", displayName);

    SettlerAgent& visitor =
        AddResident(Newcomers::Visitor(visitorSequence, displayName, appearanceSeed, trust), position);
    visitor.RecordMemory("A New Home", displayName + " chose to trust the colony and join its future.", 10);
    message = displayName + " joined the colony.";
    game.RequestSave();
    return true;
}

bool ColonyResidents::RecruitStoreSpecialist(const std::string& residentId, const std::string& displayName,
                                             int appearanceSeed, std::string& message)
{
    if (!SettlerRoot() || !game.World || IsBlank(residentId) || IsBlank(displayName))
        return Refuse(message, "The specialist could not enter the colony.");
    if (HasResidentId(residentId)) return Refuse(message, "{0} is already part of this colony.", displayName);

    SettlerAgent& specialist = AddResident(Newcomers::Specialist(residentId, displayName, appearanceSeed),
                                           game.World->GetStandingPosition(FindArrivalTile()));
    specialist.RecordMemory("A Specialist Arrived", displayName + " brought hard-earned expertise to the colony.", 10);
    message = displayName + " joined the colony.";
    game.RequestSave();
    return true;
}

SettlerAgent* ColonyResidents::GrownChild(const std::string& childName, int appearanceSeed) const
{
    const auto find = [this](const auto& isChild) -> SettlerAgent* {
        for (SettlerAgent* resident : residents)
            if (resident && isChild(*resident)) return resident;
        return nullptr;
    };
    const std::string id = Newcomers::GrownChild(childName, appearanceSeed, {}).Id;
    SettlerAgent* heir = find([&](const SettlerAgent& resident) {
        return resident.Generation() > 0 && resident.AppearanceSeed() == appearanceSeed;
    });
    return heir ? heir : find([&](const SettlerAgent& resident) { return resident.SettlerId() == id; });
}

void ColonyResidents::SpawnAdultChild(const std::string& childName, int appearanceSeed, const Upbringing& upbringing)
{
    if (!SettlerRoot() || !game.World || IsBlank(childName)) return;
    if (GrownChild(childName, appearanceSeed)) return;

    SettlerAgent& child = AddResident(Newcomers::GrownChild(childName, appearanceSeed, upbringing),
                                      ArrivalPlace({game.World->Size() / 2, game.World->Size() / 2 + 1}));
    child.RecordMemory("Came of Age",
                       Fill("{0} became an adult resident. Upbringing: {1}, with {2} remembered care moment{2:|s}.",
                            childName, game.Family ? game.Family->DevelopmentName() : std::string(),
                            upbringing.CareActions),
                       12);
    for (std::size_t i = 0; i < 2 && game.Relationships; ++i)
    {
        SettlerAgent* parent = i < residents.size() && residents[i] != &child ? residents[i].Get() : nullptr;
        game.Relationships->EstablishFamilyBond(parent, &child, upbringing.FamilyBond);
    }
    game.Say(childName + " can now be selected and assigned work.");
    game.RequestSave();
}

// ---- Who has a bed. Before the housing system exists, beds go to the first in the list.

int ColonyResidents::HousedResidentCount() const
{
    if (game.Housing) return game.Housing->HousedCount();
    return std::min(game.Buildings ? game.Buildings->TotalBedCapacity() : 0, static_cast<int>(residents.size()));
}

int ColonyResidents::UnhousedResidentCount() const
{
    return std::max(0, static_cast<int>(residents.size()) - HousedResidentCount());
}

std::string ColonyResidents::HousingSummary() const
{
    return game.Housing ? game.Housing->Summary()
                        : Fill("{0}/{1} residents housed", HousedResidentCount(), residents.size());
}

bool ColonyResidents::IsResidentHoused(const SettlerAgent* resident) const
{
    if (!resident || !game.Buildings) return false;
    return game.Housing ? game.Housing->IsHoused(*resident)
                        : ResidentNumber(resident) < game.Buildings->TotalBedCapacity();
}

bool ColonyResidents::IsResidentShelterHoused(const SettlerAgent* resident) const
{
    if (!resident || !game.Buildings) return false;
    return game.Housing ? game.Housing->IsShelterHoused(*resident)
                        : ResidentNumber(resident) < game.Buildings->ShelterCapacity();
}

int ColonyResidents::ResidentNumber(const SettlerAgent* resident) const
{
    return static_cast<int>(std::find(residents.begin(), residents.end(), resident) - residents.begin());
}
}
