#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

// The column and row of a tile, compared by value.
namespace Vantreth
{
struct GridPosition
{
    int X = 0;
    int Z = 0;

    bool operator==(const GridPosition&) const = default;

    // Wraps on purpose, whatever a saved file holds.
    std::int32_t HashCode() const
    {
        return static_cast<std::int32_t>((static_cast<std::uint32_t>(X) * 397u) ^ static_cast<std::uint32_t>(Z));
    }
};
}

template <>
struct std::hash<Vantreth::GridPosition>
{
    std::size_t operator()(const Vantreth::GridPosition& position) const noexcept
    {
        return static_cast<std::uint32_t>(position.HashCode());
    }
};
