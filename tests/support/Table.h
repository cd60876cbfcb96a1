#pragma once

#include <map>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

// A table that grows by files: each subject brings its own rows, and no other file changes.
//
//     constexpr Command Rows[] = {{"tap", …}, {"drag", …}};
//     const TablePart<Command> hands("Hands", Rows);
//
// A row has a Name that no other one has. The file must be compiled into the program itself: from a library the linker
// would leave it out.
template <class Row>
class TablePart
{
public:
    template <std::size_t Count>
    TablePart(const char* subject, const Row (&rows)[Count])
    {
        for (const Row& row : rows)
            if (Find(row.Name)) throw std::logic_error("Two rows are called " + std::string(row.Name));
        All().emplace(subject, rows);
    }

    // In the order of their subjects' names, since files come in any order.
    static std::multimap<std::string_view, std::span<const Row>>& All()
    {
        static std::multimap<std::string_view, std::span<const Row>> all;
        return all;
    }

    static const Row* Find(std::string_view name)
    {
        for (const auto& [subject, rows] : All())
            for (const Row& row : rows)
                if (name == row.Name) return &row;
        return nullptr;
    }
};
