#pragma once

#include <string>
#include <string_view>

// An object's name, shared by all objects that are called the same, with its lower-case form kept beside it: names are
// searched far more often than they are set.
namespace Engine
{
class Name
{
public:
    Name() : Name(std::string_view()) {}
    explicit Name(std::string_view text);
    Name(const Name& other) : entry(other.entry) { ++entry->users; }
    Name& operator=(const Name& other)
    {
        ++other.entry->users;
        Release();
        entry = other.entry;
        return *this;
    }
    ~Name() { Release(); }

    const std::string& Text() const { return entry->text; }
    const std::string& Lower() const { return entry->lower; }
    bool operator==(const Name& other) const { return entry == other.entry; }

private:
    friend struct NameTable;
    struct Entry
    {
        std::string text;
        std::string lower;
        int users = 0;
    };

    void Release()
    {
        if (--entry->users == 0) Forget(entry);
    }
    static void Forget(Entry* entry);

    Entry* entry;
};
}
