#include "game/world/TileMap.h"

#include <algorithm>
#include <bit>
#include <utility>

namespace Vantreth
{
namespace
{
// Known tiles by the number of their first insertion, so that the lowest number is the first in the list.
class NumberSet
{
public:
    void Add(int number)
    {
        words[number >> 6] |= Bit(number);
        first = std::min(first, number >> 6);
    }
    void Remove(int number) { words[number >> 6] &= ~Bit(number); }

    // The lowest number, taken out; -1 when the set is empty.
    int Take()
    {
        for (; first < WordCount; ++first)
        {
            if (words[first] == 0) continue;
            const int number = first * 64 + std::countr_zero(words[first]);
            words[first] &= words[first] - 1;
            return number;
        }
        return -1;
    }

private:
    static constexpr int WordCount = SeededWorld::TileCount / 64 + 1;
    static std::uint64_t Bit(int number) { return std::uint64_t{1} << (number & 63); }

    std::array<std::uint64_t, WordCount> words{};
    int first = WordCount;
};
}

TileMap::TileMap()
{
    cells.fill(Outside);
    for (int z = 0; z < SeededWorld::Size; ++z)
        for (int x = 0; x < SeededWorld::Size; ++x) cells[IndexOf({x, z})] = 0;
}

void TileMap::Set(GridPosition tile, Mark mark, bool value)
{
    std::uint8_t& cell = cells[IndexOf(tile)];
    const std::uint8_t before = std::exchange(cell, static_cast<std::uint8_t>(value ? cell | mark : cell & ~mark));
    for (Areas& areas : askedAreas)
        if (!(before & areas.Closed) != !(cell & areas.Closed)) areas.AreStale = true;
}

// An A* search. The estimate never exceeds the way, and a step changes cost plus estimate by 0 or 2. So all open tiles
// lie in two sets, the present total and the next one, and no heap is needed.
std::vector<GridPosition> TileMap::FindPath(GridPosition start, GridPosition goal, std::uint8_t closed) const
{
    std::vector<GridPosition> path;
    FindPath(start, goal, closed, path);
    return path;
}

void TileMap::FindPath(GridPosition startTile, GridPosition goalTile, std::uint8_t closed,
                       std::vector<GridPosition>& path) const
{
    path.clear();
    if (!Contains(startTile) || Has(goalTile, closed) || startTile == goalTile) return;
    const int start = IndexOf(startTile), goal = IndexOf(goalTile);
    const int goalColumn = goal % Stride, goalRow = goal / Stride;

    constexpr std::uint16_t Unknown = 0xFFFF;
    std::array<std::uint16_t, CellCount> cost, number, from;
    std::array<std::uint16_t, SeededWorld::TileCount> byNumber;
    std::array<bool, CellCount> done;
    cost.fill(Unknown);
    for (int i = 0; i < CellCount; ++i) done[i] = cells[i] & closed;

    NumberSet sets[2];
    NumberSet* present = &sets[0];
    NumberSet* next = &sets[1];
    cost[start] = 0;
    number[start] = 0;
    byNumber[0] = static_cast<std::uint16_t>(start);
    present->Add(0);
    int known = 1;

    while (true)
    {
        int first = present->Take();
        if (first < 0)
        {
            std::swap(present, next);
            first = present->Take();
            if (first < 0) return;
        }
        const int cell = byNumber[first];
        if (cell == goal) break;
        done[cell] = true;

        const int column = cell % Stride, row = cell / Stride;
        const std::uint16_t stepCost = static_cast<std::uint16_t>(cost[cell] + 1);
        const auto visit = [&](int neighbour, bool isDetour) {
            if (done[neighbour] || stepCost >= cost[neighbour]) return;
            if (cost[neighbour] == Unknown)
            {
                number[neighbour] = static_cast<std::uint16_t>(known);
                byNumber[known++] = static_cast<std::uint16_t>(neighbour);
            }
            // A shorter way to a tile that is open already leads from the next total to the present one.
            else next->Remove(number[neighbour]);
            cost[neighbour] = stepCost;
            from[neighbour] = static_cast<std::uint16_t>(cell);
            (isDetour ? next : present)->Add(number[neighbour]);
        };
        visit(cell + 1, column >= goalColumn);
        visit(cell - 1, column <= goalColumn);
        visit(cell + Stride, row >= goalRow);
        visit(cell - Stride, row <= goalRow);
    }

    path.resize(cost[goal]);
    int cell = goal;
    for (std::size_t i = path.size(); i-- > 0; cell = from[cell]) path[i] = TileOf(cell);
}

void TileMap::Measure(GridPosition start, std::span<const GridPosition> goals, std::uint8_t closed,
                      std::span<int> steps) const
{
    std::ranges::fill(steps, Unreachable);
    if (!Contains(start)) return;

    constexpr std::uint16_t Wanted = 0xFFFF, Free = 0xFFFE, Shut = 0xFFFD;
    std::array<std::uint16_t, CellCount> distance;
    for (int i = 0; i < CellCount; ++i) distance[i] = cells[i] & closed ? Shut : Free;
    int missing = 0;
    for (const GridPosition goal : goals)
    {
        if (Has(goal, closed) || goal == start) continue;
        std::uint16_t& cell = distance[IndexOf(goal)];
        if (cell == Free) ++missing;
        cell = Wanted;
    }

    std::array<std::uint16_t, SeededWorld::TileCount> queue;
    int head = 0, tail = 0;
    distance[IndexOf(start)] = 0;
    queue[tail++] = static_cast<std::uint16_t>(IndexOf(start));
    while (head < tail && missing > 0)
    {
        const int cell = queue[head++];
        for (const int neighbour : {cell + 1, cell - 1, cell + Stride, cell - Stride})
        {
            if (distance[neighbour] < Free) continue;
            if (distance[neighbour] == Wanted) --missing;
            distance[neighbour] = static_cast<std::uint16_t>(distance[cell] + 1);
            queue[tail++] = static_cast<std::uint16_t>(neighbour);
        }
    }

    for (std::size_t i = 0; i < goals.size(); ++i)
    {
        if (Has(goals[i], closed)) continue;
        const std::uint16_t found = distance[IndexOf(goals[i])];
        if (found < Shut) steps[i] = found;
    }
}

// ---- Connected areas

bool TileMap::HasWay(GridPosition start, GridPosition goal, std::uint8_t closed) const
{
    if (!Contains(start)) return false;
    if (start == goal) return true;
    if (Has(goal, closed)) return false;

    const auto& labels = AreasOf(closed).Labels;
    const std::uint16_t wanted = labels[IndexOf(goal)];
    const int from = IndexOf(start);
    if (labels[from]) return labels[from] == wanted;
    // Whoever stands on a closed tile can leave it on every side.
    return labels[from + 1] == wanted || labels[from - 1] == wanted || labels[from + Stride] == wanted ||
           labels[from - Stride] == wanted;
}

int TileMap::CountInReach(GridPosition start, std::uint8_t closed) const
{
    if (!Contains(start)) return 0;
    const Areas& areas = AreasOf(closed);
    const auto sizeAt = [&](int cell) { return areas.Sizes[areas.Labels[cell]]; };
    const int from = IndexOf(start);
    return std::max({sizeAt(from), sizeAt(from + 1), sizeAt(from - 1), sizeAt(from + Stride), sizeAt(from - Stride)});
}

bool TileMap::HasWayBeside(GridPosition start, GridPosition goal, std::uint8_t closed) const
{
    if (!Contains(start) || !Contains(goal)) return false;
    const auto& labels = AreasOf(closed).Labels;
    const int from = IndexOf(start), center = IndexOf(goal);
    const auto isBeside = [&](std::uint16_t area) {
        const auto row = [&](int middle) {
            return labels[middle - 1] == area || labels[middle] == area || labels[middle + 1] == area;
        };
        return area && (labels[center - 1] == area || labels[center + 1] == area || row(center - Stride) ||
                        row(center + Stride));
    };
    if (labels[from]) return isBeside(labels[from]);
    return isBeside(labels[from + 1]) || isBeside(labels[from - 1]) || isBeside(labels[from + Stride]) ||
           isBeside(labels[from - Stride]);
}

const TileMap::Areas& TileMap::AreasOf(std::uint8_t closed) const
{
    auto areas = std::ranges::find(askedAreas, closed, &Areas::Closed);
    if (areas == askedAreas.end()) areas = askedAreas.insert(areas, Areas{closed});
    if (areas->AreStale) Renew(*areas);
    return *areas;
}

// Each open tile takes the label of the one above or before it. Where two labels meet, the later one is noted as
// another name of the earlier; a second pass gives everybody the first name.
void TileMap::Renew(Areas& areas) const
{
    auto& labels = areas.Labels;
    std::array<std::uint16_t, SeededWorld::TileCount + 1> earlier;
    std::uint16_t last = 0;
    const auto firstName = [&](std::uint16_t label) {
        while (earlier[label] != label) label = earlier[label];
        return label;
    };

    constexpr int first = IndexOf({0, 0}), end = IndexOf({SeededWorld::Size, SeededWorld::Size - 1});
    for (int i = first; i < end; ++i)
    {
        labels[i] = 0;
        if (cells[i] & areas.Closed) continue;
        const std::uint16_t above = labels[i - Stride], before = labels[i - 1];
        if (!above && !before)
        {
            labels[i] = ++last;
            earlier[last] = last;
            continue;
        }
        labels[i] = above ? above : before;
        if (!above || !before || above == before) continue;
        const std::uint16_t a = firstName(above), b = firstName(before);
        earlier[std::max(a, b)] = std::min(a, b);
    }
    // An earlier name is final by then.
    for (std::uint16_t label = 1; label <= last; ++label) earlier[label] = earlier[earlier[label]];
    earlier[0] = 0;
    areas.Sizes.fill(0);
    for (int i = first; i < end; ++i)
    {
        labels[i] = earlier[labels[i]];
        ++areas.Sizes[labels[i]];
    }
    // Closed tiles are no area.
    areas.Sizes[0] = 0;
    areas.AreStale = false;
}
}
