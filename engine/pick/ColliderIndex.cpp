/*
 * Finds the nearest collider on a ray without putting every shape to its own test. Things that
 * stand still are kept in a grid of cells over the ground, things that moved lately or are large
 * in a plain list. Add and MarkMoved only note a number as stale; the next cast works the notes
 * off, settles what has been still long enough, then tries the list and walks the grid. Each hit
 * shortens the search for what follows. Entries are named by their index, which is handed out
 * again once its collider is gone and no note of it remains.
 */
#include "engine/pick/ColliderIndex.h"

#include "engine/core/Time.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
constexpr float CellSize = 2;
// Larger things would fill the grid; the list serves them better.
constexpr float LargestInGrid = 16;
// After so many frames without a move something counts as standing still again.
constexpr std::uint64_t FramesToSettle = 120;
// A ray without an end would walk over empty ground for ever.
constexpr float LongestRay = 10000;
// Rounding must not hide what a ray just touches.
constexpr float Margin = 0.001f;

int CellAt(float coordinate)
{
    // Beyond this a 32-bit number of a cell would not hold.
    return static_cast<int>(std::floor(std::clamp(coordinate, -1e8f, 1e8f) / CellSize));
}

// Goes through 32 unsigned bits, or the sign of a negative z would spill into the half of x: (1,
// -1) becomes 0x00000001FFFFFFFF.
std::uint64_t Key(int x, int z)
{
    return static_cast<std::uint64_t>(static_cast<std::uint32_t>(x)) << 32 | static_cast<std::uint32_t>(z);
}
}

ColliderIndex& ColliderIndex::Current()
{
    // Never destroyed: colliders may outlive every other static object.
    static ColliderIndex& index = *new ColliderIndex;
    return index;
}

int ColliderIndex::Add(Collider& collider)
{
    // Whole worlds may come and go without a ray.
    if (free.empty() && entries.size() == entries.capacity()) ForgetTheGone();
    if (free.empty())
    {
        free.push_back(static_cast<int>(entries.size()));
        entries.emplace_back();
    }
    const int index = free.back();
    free.pop_back();
    entries[index] = Entry();
    entries[index].Collider = &collider;
    // Puts it nowhere yet: Refresh asks for the bounds and chooses the place.
    MarkMoved(index);
    return index;
}

void ColliderIndex::Remove(int index)
{
    TakeOut(index);
    entries[index].Collider = nullptr;
    // A stale one is still noted; its number is free when that is forgotten.
    if (!entries[index].IsStale) free.push_back(index);
}

void ColliderIndex::MarkMoved(int index)
{
    Entry& entry = entries[index];
    // At most one note for each number, however often it moves between two rays.
    if (entry.IsStale) return;
    entry.IsStale = true;
    stale.push_back(index);
}

ColliderIndex::Cells ColliderIndex::CellsUnder(const Bounds& bounds)
{
    return {CellAt(bounds.Least.x), CellAt(bounds.Least.z), CellAt(bounds.Greatest.x), CellAt(bounds.Greatest.z)};
}

void ColliderIndex::Insert(int index, Place where)
{
    Entry& entry = entries[index];
    entry.Where = where;
    if (where == Place::List) return moving.push_back(index);
    // Kept for TakeOut, which must find the same cells after Bounds has changed. From x = 1 to 5
    // it covers columns 0 to 2.
    entry.Covered = CellsUnder(entry.Bounds);
    for (int z = entry.Covered.Near; z <= entry.Covered.Far; ++z)
        for (int x = entry.Covered.Left; x <= entry.Covered.Right; ++x) grid[Key(x, z)].push_back(index);
}

void ColliderIndex::TakeOut(int index)
{
    Entry& entry = entries[index];
    if (entry.Where == Place::List) std::erase(moving, index);
    if (entry.Where == Place::Grid)
        for (int z = entry.Covered.Near; z <= entry.Covered.Far; ++z)
            for (int x = entry.Covered.Left; x <= entry.Covered.Right; ++x) std::erase(grid[Key(x, z)], index);
    entry.Where = Place::None;
}

void ColliderIndex::ForgetTheGone()
{
    // A number freed while still noted could be given out and noted a second time, so both end
    // here together.
    std::erase_if(stale, [this](int index) {
        if (entries[index].Collider) return false;
        entries[index].IsStale = false;
        free.push_back(index);
        return true;
    });
}

// Brings everything that has moved since the last ray to where it belongs now.
void ColliderIndex::Refresh()
{
    ForgetTheGone();
    for (const int index : stale)
    {
        Entry& entry = entries[index];
        entry.IsStale = false;
        entry.Bounds = entry.Collider->Bounds();
        entry.Bounds.Least -= Margin;
        entry.Bounds.Greatest += Margin;
        entry.LastMove = Time::Frame();
        if (entry.Where == Place::List) continue;

        const bool isNew = entry.Where == Place::None;
        TakeOut(index);
        // What has moved once may move again, so it leaves the grid for the list, and its cells
        // are not rewritten each time.
        Insert(index, isNew && FitsGrid(entry.Bounds) ? Place::Grid : Place::List);
    }
    stale.clear();
}

bool ColliderIndex::FitsGrid(const Bounds& bounds)
{
    const Vector3 extent = bounds.Greatest - bounds.Least;
    return extent.x < LargestInGrid && extent.z < LargestInGrid;
}

void ColliderIndex::SettleTheStill()
{
    // A copy, because TakeOut and Insert change the list.
    const std::vector<int> candidates = moving;
    for (const int index : candidates)
    {
        const Entry& entry = entries[index];
        // What last moved in frame 100 settles from frame 220 on.
        if (entry.LastMove + FramesToSettle > Time::Frame() || !FitsGrid(entry.Bounds)) continue;
        TakeOut(index);
        Insert(index, Place::Grid);
    }
}

// ---- Rays

struct ColliderIndex::Search
{
    const Engine::Ray& Ray;
    const std::function<bool(const Collider&)>& Passes;
    Vector3 Inverse;
    float Best;
    Collider* Found = nullptr;

    bool Reaches(const Bounds& bounds) const
    {
        const Vector3 one = (bounds.Least - Ray.Origin) * Inverse;
        const Vector3 other = (bounds.Greatest - Ray.Origin) * Inverse;
        const Vector3 first = glm::min(one, other), last = glm::max(one, other);
        // Starting at 0 lets a ray through that begins within the bounds; Enter decides about the
        // shape itself.
        const float enter = std::max({first.x, first.y, first.z, 0.0f});
        const float leave = std::min({last.x, last.y, last.z, Best});
        return enter <= leave;
    }
};

void ColliderIndex::Try(int index, Search& search)
{
    Entry& entry = entries[index];
    // A collider is entered in each cell it covers but needs only one try in a cast.
    if (entry.LastCast == casts) return;
    entry.LastCast = casts;
    if (!search.Reaches(entry.Bounds)) return;

    Collider& collider = *entry.Collider;
    if (!collider.IsActive() || collider.Object().Layer() == SceneObject::IgnoreRaysLayer) return;
    const std::optional<float> distance = collider.Enter(search.Ray);
    if (!distance || *distance > search.Best) return;
    // Neighbours that share an edge: always the elder, wherever the two are kept.
    if (*distance == search.Best && search.Found &&
        search.Found->Object().InstanceId() <= collider.Object().InstanceId())
        return;
    // Asked last, so the caller sees only what would win; one passed by leaves Best as it is.
    if (search.Passes && search.Passes(collider)) return;
    search.Best = *distance;
    search.Found = &collider;
}

std::optional<RayHit> ColliderIndex::Cast(const Ray& ray, float length,
                                          const std::function<bool(const Collider&)>& passes)
{
    Refresh();
    SettleTheStill();
    ++casts;

    // A negative length leaves Best below 0, and nothing is found.
    Search search{ray, passes, Vector3(0), std::min(length, LongestRay)};
    for (int axis = 0; axis < 3; ++axis)
    {
        const float step = ray.Direction[axis];
        search.Inverse[axis] = 1 / (std::abs(step) < 1e-20f ? 1e-20f : step);
    }
    // The list comes first, as a hit there shortens the walk.
    for (const int index : moving) Try(index, search);

    // From cell to cell over the ground, until what was found lies before the next cell.
    int x = CellAt(ray.Origin.x), z = CellAt(ray.Origin.z);
    const int stepX = ray.Direction.x < 0 ? -1 : 1, stepZ = ray.Direction.z < 0 ? -1 : 1;
    // The border crossed next: from cell 3 it is 8 going up and 6 going down.
    const auto edge = [](int cell, int step) { return static_cast<float>(cell + (step > 0)) * CellSize; };
    float nextX = (edge(x, stepX) - ray.Origin.x) * search.Inverse.x;
    float nextZ = (edge(z, stepZ) - ray.Origin.z) * search.Inverse.z;
    // A hit may lie beyond the cell that named it, so the walk goes on until the next cell begins
    // farther away than Best.
    for (float entered = 0; entered <= search.Best;)
    {
        // Looked up with find, since [] would add an empty cell for bare ground.
        if (const auto cell = grid.find(Key(x, z)); cell != grid.end())
            for (const int index : cell->second) Try(index, search);
        if (nextX < nextZ)
        {
            entered = nextX;
            x += stepX;
            nextX = (edge(x, stepX) - ray.Origin.x) * search.Inverse.x;
        }
        else
        {
            entered = nextZ;
            z += stepZ;
            nextZ = (edge(z, stepZ) - ray.Origin.z) * search.Inverse.z;
        }
    }

    if (!search.Found) return {};
    return RayHit{search.Found, ray.At(search.Best), search.Best};
}

std::optional<RayHit> CastRay(const Ray& ray, float length, const std::function<bool(const Collider&)>& passes)
{
    return ColliderIndex::Current().Cast(ray, length, passes);
}
}
