#pragma once

#include "game/world/GridPosition.h"
#include "game/world/SeededWorld.h"

#include <array>
#include <cstdint>
#include <span>
#include <vector>

// What stands in the way on each tile, in one flat piece of memory, and the ways between tiles. The tiles of the world
// write here whatever changes on them. Every answer is repeatable: of equally short ways the same one is always taken.
namespace Vantreth
{
class TileMap
{
public:
    enum Mark : std::uint8_t
    {
        Water = 1,
        Occupied = 2,
        Resource = 4,
        Locked = 8,
        Outside = 16,
        // Occupied by more than a wall.
        Solid = 32,
        // Something low is built here. It can be crossed, but nobody stays on it.
        Low = 64
    };
    // What nobody walks through, where nobody stays or works, what an attacker cannot break, and what is no land,
    // whatever stands on it.
    static constexpr std::uint8_t Closed = Water | Occupied | Outside;
    static constexpr std::uint8_t ClosedToWorkers = Closed | Resource | Low;
    static constexpr std::uint8_t ClosedToAttackers = Water | Solid | Outside;
    static constexpr std::uint8_t NoLand = Water | Outside;

    TileMap();

    static constexpr bool Contains(GridPosition tile)
    {
        return tile.X >= 0 && tile.Z >= 0 && tile.X < SeededWorld::Size && tile.Z < SeededWorld::Size;
    }
    void Set(GridPosition tile, Mark mark, bool value);
    // A place off the map is outside.
    bool Has(GridPosition tile, std::uint8_t marks) const
    {
        return Contains(tile) ? marks & cells[IndexOf(tile)] : marks & Outside;
    }

    // The tiles after the start up to and including the goal; none if there is no way or if both are one tile. What
    // stands on the start itself does not matter.
    std::vector<GridPosition> FindPath(GridPosition start, GridPosition goal, std::uint8_t closed) const;
    // The same, written over an older one.
    void FindPath(GridPosition start, GridPosition goal, std::uint8_t closed, std::vector<GridPosition>& path) const;

    // How many steps each goal is away, 0 for the start itself; Unreachable if there is no way.
    static constexpr int Unreachable = -1;
    void Measure(GridPosition start, std::span<const GridPosition> goals, std::uint8_t closed,
                 std::span<int> steps) const;

    // Whether there is a way, without a search for it. The tile on which somebody stands counts as reached.
    bool HasWay(GridPosition start, GridPosition goal, std::uint8_t closed) const;
    // How many tiles can be reached, also without a search. The tile on which somebody stands does not matter.
    int CountInReach(GridPosition start, std::uint8_t closed) const;
    // Whether a way leads to one of the eight tiles around the goal, where a worker could stand.
    bool HasWayBeside(GridPosition start, GridPosition goal, std::uint8_t closed) const;

private:
    // A border of outside cells saves all tests for the edge, and a power of two all divisions.
    static constexpr int Stride = 64;
    static constexpr int CellCount = Stride * (SeededWorld::Size + 2);

    static constexpr int IndexOf(GridPosition tile) { return (tile.Z + 1) * Stride + tile.X + 1; }
    static constexpr GridPosition TileOf(int index) { return {index % Stride - 1, index / Stride - 1}; }

    // Connected tiles share a label, closed ones have none. Every kind of walker has labels of its own, which are
    // renewed at the first question after a tile has closed or opened for it.
    struct Areas
    {
        std::uint8_t Closed;
        bool AreStale = true;
        std::array<std::uint16_t, CellCount> Labels{};
        // In tiles, by label.
        std::array<std::uint16_t, SeededWorld::TileCount + 1> Sizes{};
    };
    const Areas& AreasOf(std::uint8_t closed) const;
    void Renew(Areas& areas) const;

    std::array<std::uint8_t, CellCount> cells;
    mutable std::vector<Areas> askedAreas;
};
}
