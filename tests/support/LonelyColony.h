#pragma once

#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/GridPosition.h"
#include "game/world/SeededWorld.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// Makes colonies to be left alone: past their lessons, on ground of the wanted kind, with whatever a test puts there.
//
//     LonelyColony colony(LonelyColony::Ground::Wood, 3);
//     colony.Raise("PSOf");
//     colony.Fill(ResourceKind::Wood);
namespace Vantreth
{
class LonelyColony
{
public:
    enum class Ground
    {
        Meadow,
        Wood,
        Rocks,
        Shore
    };

    explicit LonelyColony(Ground ground = Ground::Meadow, int people = 2, int seed = 12345);

    // One building for each letter of DrawnTown.h, each on the nearest lot around the middle. Those with small letters
    // are planned and paid.
    void Raise(std::string_view letters);
    // A closed wall around the nearest building of this kind.
    void WallIn(BuildingKind kind);
    // Of the room in all stockpiles this share is taken, on top of what lies there.
    void Store(ResourceKind kind, float share);
    void ForEach(const std::function<void(SettlerSaveData& resident, int number)>& change);

    VantrethSaveData Record;
    // So many of the nearest trees and stones are marked when the colony opens.
    int Marked = 0;
    // Planned by the player in the middle of the first day, a letter each, on the nearest clear ground.
    std::string PlannedAtNoon;
    double Speed = 1;

private:
    TerrainKind TerrainAt(GridPosition tile) const;
    bool IsLand(GridPosition tile) const;
    bool GrowsThere(GridPosition tile, ResourceKind kind) const;
    bool IsLot(GridPosition tile) const;
    GridPosition FindMiddle(Ground ground) const;
    std::vector<GridPosition> TilesAround(GridPosition from) const;
    void Clear(GridPosition tile);
    BuildingSaveData& Place(BuildingKind kind, GridPosition tile, bool isFinished);

    SeededWorld::Terrain terrain;
    GridPosition middle;
};

// Any other colony, which is the same whenever its number is drawn again. The text tells what is special about it.
LonelyColony DrawLonelyColony(int number, std::string& text);
}
