#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

// The fixed facts about each kind: what it costs, how large it is, and the sets of kinds that rules ask for.
namespace Vantreth
{
namespace
{
enum Trait : unsigned
{
    Defense = 1,
    // Holds roofs up and closes rooms.
    RoofSupport = 2,
    Entrance = 4,
    // Joined into lines by dragging.
    WallLine = 8,
    // Stands outside the town, where trees and stones may grow back.
    Outpost = 16,
    // Of use only under a roof, which covers its tile.
    Furniture = 32
};

struct KindFacts
{
    BuildingKind Kind;
    const char* Name;
    int Wood;
    int Stone;
    float Width;
    float Height;
    float Depth;
    unsigned Traits = 0;
};

using enum BuildingKind;

constexpr KindFacts Kinds[] = {
    {Shelter, "Shelter", 12, 0, 1.05f, 1.12f, 1.0f, RoofSupport | Entrance},
    {Stockpile, "Stockpile", 8, 8, 0.96f, 0.58f, 0.96f, RoofSupport},
    {Farm, "Farm Plot", 6, 0, 0.98f, 0.34f, 0.98f},
    {LumberCamp, "Lumber Camp", 18, 4, 0.98f, 1.0f, 0.96f, Entrance | Outpost},
    {Quarry, "Stone Quarry", 14, 8, 1.0f, 1.18f, 0.98f, Outpost},
    {Workshop, "Workshop", 28, 18, 1.0f, 1.35f, 0.94f, RoofSupport | Entrance},
    {WoodenWall, "Wooden Wall", 5, 0, 1.0f, 0.9f, 0.34f, Defense | RoofSupport | WallLine},
    {GuardTower, "Guard Tower", 24, 12, 1.0f, 1.7f, 1.0f, Defense | RoofSupport | Outpost},
    {SpikeTrap, "Spike Trap", 9, 2, 0.94f, 0.34f, 0.94f, Defense | Outpost},
    {Kitchen, "Community Kitchen", 24, 14, 1.02f, 1.25f, 1.0f, RoofSupport | Entrance},
    {Clinic, "Field Clinic", 34, 22, 1.0f, 1.24f, 0.96f, RoofSupport | Entrance},
    {Well, "Water Well", 20, 16, 0.98f, 1.18f, 0.98f},
    {Hearth, "Colony Hearth", 12, 10, 1.24f, 1.2f, 1.24f},
    {Bedroll, "Bedroll", 3, 0, 0.82f, 0.34f, 1.0f, Furniture},
    {DiningTable, "Dining Table", 7, 0, 0.9f, 0.78f, 1.0f, Furniture},
    {WoodenGate, "Wooden Gate", 9, 2, 1.0f, 0.9f, 0.34f, Defense | WallLine},
    {ResearchTable, "Research Table", 20, 10, 1.0f, 0.9f, 0.9f},
    {ClanTownHall, "Clan Town Hall", 48, 32, 1.3f, 1.52f, 1.14f, RoofSupport | Entrance},
};

static_assert(std::size(Kinds) == BuildingKindCount);
static_assert([] {
    for (int i = 0; i < BuildingKindCount; ++i)
        if (static_cast<int>(Kinds[i].Kind) != i) return false;
    return true;
}());

constexpr KindFacts UnknownKind{Shelter, nullptr, 0, 0, 0.9f, 1.05f, 0.9f};

bool IsKnown(BuildingKind kind) { return static_cast<int>(kind) >= 0 && static_cast<int>(kind) < BuildingKindCount; }
const KindFacts& FactsOf(BuildingKind kind) { return IsKnown(kind) ? Kinds[static_cast<int>(kind)] : UnknownKind; }
bool Has(BuildingKind kind, Trait trait) { return (FactsOf(kind).Traits & trait) != 0; }

constexpr const char* FacingNames[] = {"south", "west", "north", "east"};
constexpr GridPosition FrontOffsets[] = {{0, -1}, {-1, 0}, {0, 1}, {1, 0}};
}

void BuildingSystem::GetCost(BuildingKind kind, int& woodCost, int& stoneCost)
{
    woodCost = FactsOf(kind).Wood;
    stoneCost = FactsOf(kind).Stone;
}

std::string BuildingSystem::DisplayName(BuildingKind kind)
{
    return IsKnown(kind) ? FactsOf(kind).Name : std::to_string(static_cast<int>(kind));
}

float BuildingSystem::GetConstructionDuration(BuildingKind kind)
{
    const KindFacts& facts = FactsOf(kind);
    return std::clamp(5.0f + 0.24f * static_cast<float>(facts.Wood + facts.Stone), 7.0f, 20.0f);
}

bool BuildingSystem::IsDefense(BuildingKind kind) { return Has(kind, Defense); }
bool BuildingSystem::IsRoofSupportKind(BuildingKind kind) { return Has(kind, RoofSupport); }
bool BuildingSystem::HasVisibleEntrance(BuildingKind kind) { return Has(kind, Entrance); }
bool BuildingSystem::IsWallLineKind(BuildingKind kind) { return Has(kind, WallLine); }
bool BuildingSystem::IsFurnitureKind(BuildingKind kind) { return Has(kind, Furniture); }
bool BuildingSystem::ExpandsTownRegrowthProtection(BuildingKind kind) { return !Has(kind, Outpost); }

int BuildingSystem::NormalizeFacing(int facingQuarterTurns) { return facingQuarterTurns & 3; }
const char* BuildingSystem::FacingName(int facingQuarterTurns)
{
    return FacingNames[NormalizeFacing(facingQuarterTurns)];
}
GridPosition BuildingSystem::FrontOffsetForFacing(int facingQuarterTurns)
{
    return FrontOffsets[NormalizeFacing(facingQuarterTurns)];
}

int BuildingSystem::FacingToward(const GridPosition& origin, const GridPosition& target)
{
    // On the spot the tile decides, always in the same way.
    if (origin == target) return NormalizeFacing(origin.X ^ origin.Z);
    const std::int64_t x = std::int64_t{target.X} - origin.X;
    const std::int64_t z = std::int64_t{target.Z} - origin.Z;
    if (std::abs(x) > std::abs(z)) return x > 0 ? 3 : 1;
    return z > 0 ? 2 : 0;
}

Vector2 BuildingSystem::GetOrientedFootprint(BuildingKind kind, int facingQuarterTurns)
{
    const KindFacts& facts = FactsOf(kind);
    return NormalizeFacing(facingQuarterTurns) % 2 == 0 ? Vector2(facts.Width, facts.Depth)
                                                        : Vector2(facts.Depth, facts.Width);
}

Vector3 PlacedBuilding::GetColliderSize(BuildingKind kind)
{
    const KindFacts& facts = FactsOf(kind);
    return {facts.Width, facts.Height, facts.Depth};
}

Vector2 PlacedBuilding::GetFootprint(BuildingKind kind) { return BuildingSystem::GetOrientedFootprint(kind, 0); }
}
