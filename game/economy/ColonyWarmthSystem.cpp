#include "game/economy/ColonyWarmthSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/PresentResidents.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <limits>

namespace Vantreth
{
namespace
{
constexpr std::int64_t FuelSecondsPerStoke = 180;
constexpr std::int64_t MaximumStoredFuelSeconds = 720;
constexpr float HeatRadius = 4.6f;
constexpr float HeatPerSecond = 1.85f;
// Before this version a hearth could stand dark from the beginning.
constexpr int VersionWithLitHearths = 146;

constexpr GridPosition WarmTileOffsets[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}, {1, 1}, {-1, 1}, {1, -1}, {-1, -1}};
}

void ColonyWarmthSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    fuelEndsUnix = std::max<std::int64_t>(0, loaded.HearthFuelEndsUnix);
    hearthsStoked = std::max(0, loaded.HearthsStoked);
    if (loaded.Version >= VersionWithLitHearths || hearthsStoked > 0 || HearthCount() == 0 || IsFueled()) return;
    fuelEndsUnix = Time::Utc() + FuelSecondsPerStoke;
    hearthsStoked = 1;
}

void ColonyWarmthSystem::Capture(VantrethSaveData& record) const
{
    record.HearthFuelEndsUnix = fuelEndsUnix;
    record.HearthsStoked = hearthsStoked;
}

// ---- The fire

int ColonyWarmthSystem::HearthCount() const
{
    return game && game->Buildings ? game->Buildings->CountBuildings(BuildingKind::Hearth) : 0;
}

std::int64_t ColonyWarmthSystem::StoredFuelSeconds() const
{
    // A fire that would last longer than a full hearth was lit under a clock that was ahead, and has burnt down.
    const std::int64_t left = CappedTimeDifference(fuelEndsUnix, Time::Utc());
    return left > MaximumStoredFuelSeconds ? 0 : std::max<std::int64_t>(0, left);
}

bool ColonyWarmthSystem::IsFueled() const { return StoredFuelSeconds() > 0 && HearthCount() > 0; }
std::int64_t ColonyWarmthSystem::FuelSecondsRemaining() const { return IsFueled() ? StoredFuelSeconds() : 0; }

std::string ColonyWarmthSystem::FuelCountdown() const
{
    const std::int64_t left = FuelSecondsRemaining();
    return Fill("{0:00}m {1:00}s", left / 60, left % 60);
}

bool ColonyWarmthSystem::IsWellFueled() const
{
    return StoredFuelSeconds() >= MaximumStoredFuelSeconds - FuelSecondsPerStoke;
}

bool ColonyWarmthSystem::CanStoke() const
{
    return HearthCount() > 0 && game->Inventory->CanAfford(FirewoodRequired(), 0, 0, 0, 0) && !IsWellFueled();
}

bool ColonyWarmthSystem::TryStoke(std::string& message)
{
    if (HearthCount() == 0) return Refuse(message, "Build a Colony Hearth before adding firewood.");
    if (IsWellFueled()) return Refuse(message, "The hearth already has enough wood for {0}.", FuelCountdown());
    if (!game->Inventory->Spend(FirewoodRequired(), 0, 0, 0, 0))
        return Refuse(message, "Stoking the hearth needs {0} wood.", FirewoodRequired());

    fuelEndsUnix = Time::Utc() + StoredFuelSeconds() + FuelSecondsPerStoke;
    hearthsStoked = CappedSum(hearthsStoked, 1);
    if (game->Audio) game->Audio->PlayFire();
    if (game->Chronicle)
        game->Chronicle->Record(hearthsStoked == 1 ? "The First Colony Fire" : "Firewood on the Hearth",
                                "The hearth was stoked, giving cold residents a warm place to recover.",
                                ChronicleCategory::Community, true);
    game->RequestSave();
    message = Fill("Hearth stoked for {0}. Residents will seek it when cold.", FuelCountdown());
    return true;
}

void ColonyWarmthSystem::OnHearthCompleted()
{
    if (!game || StoredFuelSeconds() > 0) return;
    fuelEndsUnix = Time::Utc() + FuelSecondsPerStoke;
    hearthsStoked = std::max(1, hearthsStoked);
    if (game->Audio) game->Audio->PlayFire();
    if (game->Chronicle)
        game->Chronicle->Record("The First Colony Fire",
                                "The new hearth was lit, giving the colony its first warm gathering place.",
                                ChronicleCategory::Community, true);
    game->RequestSave();
}

// ---- Whom it warms

float ColonyWarmthSystem::AverageResidentWarmth() const
{
    return AverageOfPresent(game, 82, [](const SettlerAgent& resident) { return resident.Warmth(); });
}

float ColonyWarmthSystem::HeatGainAt(const Vector3& worldPosition) const
{
    return IsFueled() && game->Buildings->HasBuildingNear(BuildingKind::Hearth, worldPosition, HeatRadius)
               ? HeatPerSecond
               : 0;
}

bool ColonyWarmthSystem::TryFindWarmTile(const Vector3& residentPosition, WorldTile*& warmTile) const
{
    warmTile = nullptr;
    if (!IsFueled() || !game->World) return false;

    float shortest = std::numeric_limits<float>::infinity();
    for (const PlacedBuilding* hearth : game->Buildings->PlacedBuildings())
    {
        if (!hearth || hearth->Kind() != BuildingKind::Hearth || !hearth->IsComplete()) continue;
        const float distance = glm::distance(hearth->Object().Position(), residentPosition);
        if (distance >= shortest) continue;
        WorldTile* tile = FindTileBeside(*hearth, residentPosition);
        if (!tile) continue;
        shortest = distance;
        warmTile = tile;
    }
    return warmTile != nullptr;
}

WorldTile* ColonyWarmthSystem::FindTileBeside(const PlacedBuilding& hearth, const Vector3& residentPosition) const
{
    const WorldGrid& world = *game->World;
    const GridPosition anchor = hearth.Tile->Grid();
    WorldTile* nearest = nullptr;
    float shortest = std::numeric_limits<float>::infinity();
    // Among trees, rocks or crops nobody sits down, unless there is no other room.
    for (const std::uint8_t closed : {TileMap::ClosedToWorkers, TileMap::Closed})
    {
        for (const GridPosition offset : WarmTileOffsets)
        {
            WorldTile* tile = world.GetTile({anchor.X + offset.X, anchor.Z + offset.Z});
            if (!tile || world.Map().Has(tile->Grid(), closed) || !world.HasWay(residentPosition, tile->Grid()))
                continue;
            const float distance = glm::distance(tile->Object().Position(), residentPosition);
            if (distance >= shortest) continue;
            shortest = distance;
            nearest = tile;
        }
        if (nearest) break;
    }
    return nearest;
}
}
