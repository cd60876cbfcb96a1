#include "engine/math/Noise.h"
#include "engine/math/SeededRandom.h"
#include "game/world/SeededWorld.h"

#include <bit>
#include <cstdio>

// A save holds only the seed of its world. This program computes worlds anew and compares them with what they were on
// the first day; every compiler, optimisation and processor must find the same. A difference moves rivers and woods
// under the houses of every player: mend the code, never the numbers.
using namespace Vantreth;

namespace
{
class Checksum
{
public:
    void Add(std::uint32_t value)
    {
        for (int i = 0; i < 4; ++i, value >>= 8) sum = (sum ^ (value & 0xFF)) * 1099511628211u;
    }
    std::uint64_t Sum() const { return sum; }

private:
    std::uint64_t sum = 14695981039346656037u;
};

struct World
{
    int Seed;
    std::uint64_t Terrain, Resources, Heights;
};

constexpr World Worlds[] = {
    {12345, 1508001409024045974u, 4241780607891816478u, 17952079198407340976u},
    {777777, 4023679913446025987u, 2148203344470000683u, 2201878722811926852u},
    {-2147483647 - 1, 18074832174991354613u, 6194732604594769790u, 8465019020067371238u},
};

World Compute(int seed)
{
    const SeededWorld::Terrain terrain = SeededWorld::Generate(seed);
    Checksum ground, resources, heights;
    for (int id = 0; id < SeededWorld::TileCount; ++id)
    {
        const int x = id % SeededWorld::Size, z = id / SeededWorld::Size;
        ground.Add(static_cast<std::uint32_t>(terrain[id]));
        heights.Add(std::bit_cast<std::uint32_t>(SeededWorld::TileSurfaceHeight(seed, x, z, terrain[id])));
        const std::optional<SeededResource> resource = SeededWorld::ResourceAt(seed, x, z, terrain[id]);
        if (!resource) continue;
        resources.Add(static_cast<std::uint32_t>(id));
        resources.Add(static_cast<std::uint32_t>(resource->Kind));
        resources.Add(static_cast<std::uint32_t>(resource->Amount));
    }
    return {seed, ground.Sum(), resources.Sum(), heights.Sum()};
}

bool Check(const char* what, int seed, std::uint64_t expected, std::uint64_t found)
{
    if (expected == found) return true;
    std::printf("seed %d: %s changed, %lluu instead of %lluu\n", seed, what, static_cast<unsigned long long>(found),
                static_cast<unsigned long long>(expected));
    return false;
}
}

int main()
{
    bool isFrozen = true;
    for (const World& world : Worlds)
    {
        const World found = Compute(world.Seed);
        isFrozen &= Check("the terrain", world.Seed, world.Terrain, found.Terrain);
        isFrozen &= Check("trees and stones", world.Seed, world.Resources, found.Resources);
        isFrozen &= Check("the heights", world.Seed, world.Heights, found.Heights);
    }
    if (isFrozen) std::puts("All worlds are as they were.");
    return isFrozen ? 0 : 1;
}
