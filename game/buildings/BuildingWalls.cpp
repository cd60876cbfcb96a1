#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/WoodenWallConnectionVisual.h"
#include "game/root/VantrethGame.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// Walls and gates: pieces on neighbouring tiles make one line.
namespace Vantreth
{
namespace
{
struct Neighbour
{
    int Bit;
    GridPosition Offset;
};
constexpr Neighbour Neighbours[] = {{BuildingSystem::WallEastBit, {1, 0}},
                                    {BuildingSystem::WallWestBit, {-1, 0}},
                                    {BuildingSystem::WallNorthBit, {0, 1}},
                                    {BuildingSystem::WallSouthBit, {0, -1}}};
constexpr int AlongX = BuildingSystem::WallEastBit | BuildingSystem::WallWestBit;
constexpr int AlongZ = BuildingSystem::WallNorthBit | BuildingSystem::WallSouthBit;
}

bool BuildingSystem::HasWallLineAt(GridPosition tile) const
{
    return std::ranges::any_of(byTile.At(tile),
                               [](const PlacedBuilding* piece) { return piece && IsWallLineKind(piece->Kind()); });
}

bool BuildingSystem::HasGateAt(GridPosition tile) const
{
    return std::ranges::any_of(byTile.At(tile), [](const PlacedBuilding* piece) {
        return piece && piece->Kind() == BuildingKind::WoodenGate;
    });
}

bool BuildingSystem::LeadsNowhere(const PlacedBuilding& gate) const
{
    if (gate.Kind() != BuildingKind::WoodenGate || !gate.Tile) return false;
    const GridPosition place = gate.Tile->Grid();
    const auto isOpen = [&](int x, int z) {
        return !game->World->Map().Has({place.X + x, place.Z + z}, TileMap::Closed);
    };
    const bool east = isOpen(1, 0), west = isOpen(-1, 0), north = isOpen(0, 1), south = isOpen(0, -1);
    if ((east && west) || (north && south)) return false;
    if (!(east || west) || !(north || south)) return true;
    // Two sides that meet around an open corner are one, unless the wall goes on there, or will.
    const int x = east ? 1 : -1, z = north ? 1 : -1;
    return isOpen(x, z) && !HasWallLineAt({place.X + x, place.Z + z});
}

bool BuildingSystem::HasFinishedTrapAt(GridPosition tile) const
{
    return std::ranges::any_of(byTile.At(tile), [](const PlacedBuilding* piece) {
        return piece && piece->Kind() == BuildingKind::SpikeTrap && piece->IsComplete();
    });
}

int BuildingSystem::WallConnectionMask(GridPosition tile) const
{
    int mask = 0;
    for (const auto& [bit, offset] : Neighbours)
        if (HasWallLineAt({tile.X + offset.X, tile.Z + offset.Z})) mask |= bit;
    return mask;
}

void BuildingSystem::TurnWallPiece(PlacedBuilding& piece, int facing)
{
    // Never into a building beside it: no two that overlap come back where they stood.
    if (!IsTaken(piece.Kind(), piece.Tile->Grid(), piece.Object().Position(), facing, &piece))
        piece.ApplyFacing(facing);
}

void BuildingSystem::AlignNewWallLineEndpoint(const PlacedBuilding& piece)
{
    if (!IsWallLineKind(piece.Kind()) || !piece.Tile) return;
    const GridPosition tile = piece.Tile->Grid();
    for (const auto& [bit, offset] : Neighbours)
    {
        const GridPosition beside{tile.X + offset.X, tile.Z + offset.Z};
        // Joined to the new piece alone.
        const int back = WallConnectionMask(beside);
        if ((back & (back - 1)) != 0) continue;
        for (PlacedBuilding* other : byTile.At(beside))
            if (other && IsWallLineKind(other->Kind())) TurnWallPiece(*other, piece.FacingQuarterTurns());
    }
}

void BuildingSystem::RefreshWallConnections()
{
    for (PlacedBuilding* piece : placedBuildings)
    {
        if (!piece || !piece->Tile || !IsWallLineKind(piece->Kind())) continue;
        if (piece->Kind() == BuildingKind::WoodenGate)
        {
            const int mask = WallConnectionMask(piece->Tile->Grid());
            const int alongX = std::popcount(static_cast<unsigned>(mask & AlongX));
            const int alongZ = std::popcount(static_cast<unsigned>(mask & AlongZ));
            if (alongX != alongZ) TurnWallPiece(*piece, alongX > alongZ ? 0 : 1);
        }
        else if (const SceneObject* model = piece->Object().Child("Completed Model"))
            if (auto* palisade = model->Get<WoodenWallConnectionVisual>()) palisade->RefreshConnections();
    }
}

bool BuildingSystem::TryPlaceWallLine(WorldTile* startTile, WorldTile* endTile, int& placedCount, std::string& message)
{
    constexpr BuildingKind kind = BuildingKind::WoodenWall;
    placedCount = 0;
    if (selectedBuilding != kind || !startTile || !endTile)
        return Refuse(message, "Choose Wooden Wall, then drag across dry land.");

    std::string stop;
    const int most = PlacementRules::MaximumDragWallSegments;
    for (const GridPosition grid : PlacementRules::StraightWallLine(startTile->Grid(), endTile->Grid(), most))
    {
        WorldTile* tile = game->World->GetTile(grid);
        if (!tile) stop = "The wall line reached the edge of the map.";
        else if (HasWallLineAt(grid)) continue;
        else
        {
            const Site site = CheckSite(kind, tile, tile->Object().Position(), nullptr);
            if (site.State == PlacementPreviewState::Blocked) stop = site.Refusal;
            else if (!CanAfford(kind))
            {
                RefuseCost(kind, stop);
                int wood, stone;
                GetCost(kind, wood, stone);
                if (!site.InTheWay.empty() && !MustKeepForStockpile(kind))
                    stop =
                        Fill("The line stopped: the next wall needs {0}.", PlacementRules::MaterialsText(wood, stone));
            }
            else
            {
                ClearSite(site);
                Place(kind, site);
                ++placedCount;
            }
        }
        if (!stop.empty()) break;
    }
    HidePlacementPreview();
    if (placedCount == 0)
    {
        message = stop.empty() ? "No new wall segments were needed on that line." : stop;
        return false;
    }

    const bool isOne = placedCount == 1;
    if (game->Audio) game->Audio->PlayBuild();
    Record("Wooden Wall Line Planned", Fill("{0} snapped wall segment{1} reserved as one continuous line.", placedCount,
                                            isOne ? " was" : "s were"));
    game->RequestSave();
    message = Fill("Planned {0} snapped wall segment{1}.", placedCount, isOne ? "" : "s");
    message += stop.empty() ? " Wall placement stays active." : " Line stopped safely: " + stop;
    return true;
}
}
