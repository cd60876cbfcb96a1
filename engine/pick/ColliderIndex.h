#pragma once

#include "engine/pick/Collider.h"

#include <cstdint>
#include <unordered_map>
#include <vector>

// Finds the colliders along a ray without asking all of them. What stands still lies in a grid over the ground, what
// moves in a plain list; each collider changes between the two by itself. Nothing is computed before a ray asks.
namespace Engine
{
class ColliderIndex
{
public:
    static ColliderIndex& Current();

    int Add(Collider& collider);
    void Remove(int index);
    void MarkMoved(int index);

    std::optional<RayHit> Cast(const Ray& ray, float length, const std::function<bool(const Collider&)>& passes);

private:
    enum class Place
    {
        // Not looked at yet, or already gone.
        None,
        Grid,
        List
    };
    struct Cells
    {
        int Left, Near, Right, Far;
    };
    struct Entry
    {
        Engine::Collider* Collider = nullptr;
        Engine::Bounds Bounds;
        Place Where = Place::None;
        Cells Covered{0, 0, -1, -1};
        bool IsStale = false;
        std::uint64_t LastMove = 0;
        std::uint64_t LastCast = 0;
    };
    // One ray on its way, with the best hit so far.
    struct Search;

    void ForgetTheGone();
    void Refresh();
    void SettleTheStill();
    void Try(int index, Search& search);
    void Insert(int index, Place where);
    void TakeOut(int index);
    static Cells CellsUnder(const Bounds& bounds);
    static bool FitsGrid(const Bounds& bounds);

    std::vector<Entry> entries;
    std::vector<int> free;
    std::vector<int> stale;
    std::vector<int> moving;
    std::unordered_map<std::uint64_t, std::vector<int>> grid;
    std::uint64_t casts = 0;
};
}
