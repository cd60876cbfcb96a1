#pragma once

#include "engine/text/Text.h"

#include <cstdint>
#include <iterator>
#include <optional>
#include <string>
#include <string_view>

// The names of an enumeration, both ways, from one table in the order of its values:
//
//     constexpr auto CropNames = NamesOf<Crop>({"Wheat", "Barley"});
//     CropNames.Name(Crop::Barley);   CropNames.Find("barley");
namespace Engine
{
template <class Enumeration, std::size_t Count>
struct EnumNames
{
    const char* Names[Count];
    int First;

    // A value that the table does not know reads as its number.
    std::string Name(Enumeration value) const
    {
        const std::int64_t index = static_cast<std::int64_t>(value) - First;
        if (index < 0 || index >= static_cast<std::int64_t>(Count))
            return std::to_string(static_cast<std::int64_t>(value));
        return Names[index];
    }

    // Names only, no numbers; case is ignored.
    std::optional<Enumeration> Find(std::string_view name) const
    {
        for (std::size_t i = 0; i < Count; ++i)
            if (EqualIgnoringCase(Names[i], name)) return static_cast<Enumeration>(First + static_cast<int>(i));
        return std::nullopt;
    }
};

template <class Enumeration, std::size_t Count>
constexpr EnumNames<Enumeration, Count> NamesOf(const char* const (&names)[Count], Enumeration first = {})
{
    EnumNames<Enumeration, Count> table{{}, static_cast<int>(first)};
    for (std::size_t i = 0; i < Count; ++i) table.Names[i] = names[i];
    return table;
}

// The row of an enumeration's value in a table that follows its order from 0 on. A value that the table does not know,
// since it came from a file, reads as the other one.
template <class Table, class Enumeration>
constexpr const auto& RowOf(const Table& table, Enumeration value, Enumeration unknown = {})
{
    const std::int64_t index = static_cast<std::int64_t>(value);
    return table[index >= 0 && index < std::ssize(table) ? index : static_cast<std::int64_t>(unknown)];
}
}
