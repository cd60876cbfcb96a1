#include "engine/core/Handle.h"

#include <vector>

namespace Engine
{
namespace
{
struct Table
{
    std::vector<std::uint32_t> generations;
    std::vector<std::uint32_t> free;
};

// Never destroyed: handles in static variables may still be read while the program ends.
Table& Slots()
{
    static Table& table = *new Table;
    return table;
}
}

const std::uint32_t* HandleTarget::generations = nullptr;

HandleTarget::HandleTarget()
{
    Table& table = Slots();
    if (table.free.empty())
    {
        slot = static_cast<std::uint32_t>(table.generations.size());
        table.generations.push_back(1);
        generations = table.generations.data();
    }
    else
    {
        slot = table.free.back();
        table.free.pop_back();
    }
    generation = table.generations[slot];
}

void HandleTarget::Expire()
{
    if (generation == 0) return;
    generation = 0;
    Table& table = Slots();
    std::uint32_t& current = table.generations[slot];
    // A slot whose numbers are used up is given away: an old handle must never meet a new owner.
    if (++current == 0) return;
    table.free.push_back(slot);
}
}
