#include "engine/core/Name.h"

#include <memory>
#include <unordered_map>

namespace Engine
{
struct NameTable
{
    std::unordered_map<std::string_view, std::unique_ptr<Name::Entry>> entries;

    // Never destroyed: objects in static variables may outlive it.
    static NameTable& Shared()
    {
        static NameTable& table = *new NameTable;
        return table;
    }
};

Name::Name(std::string_view text)
{
    auto& entries = NameTable::Shared().entries;
    const auto found = entries.find(text);
    if (found != entries.end())
    {
        entry = found->second.get();
        ++entry->users;
        return;
    }

    auto created = std::make_unique<Entry>();
    entry = created.get();
    entry->text = text;
    // Object names are the program's own words; letters beyond ASCII keep their case.
    entry->lower = entry->text;
    for (char& letter : entry->lower)
        if (letter >= 'A' && letter <= 'Z') letter = static_cast<char>(letter - 'A' + 'a');
    entry->users = 1;
    entries.emplace(entry->text, std::move(created));
}

void Name::Forget(Entry* entry)
{
    auto& entries = NameTable::Shared().entries;
    const auto found = entries.find(entry->text);
    if (found != entries.end()) entries.erase(found);
}
}
