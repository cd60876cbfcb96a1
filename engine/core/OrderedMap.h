#pragma once

#include <list>
#include <unordered_map>
#include <utility>

// Maps and sets that are walked or saved keep the order of insertion: with any other order equal colonies would write
// different texts, and ties would fall differently.
namespace Engine
{
template <class Key, class Value, class Hash = std::hash<Key>>
class OrderedMap
{
    using Entries = std::list<std::pair<const Key, Value>>;

public:
    OrderedMap() = default;
    OrderedMap(const OrderedMap& other) { *this = other; }
    OrderedMap(OrderedMap&&) = default;
    OrderedMap& operator=(const OrderedMap& other)
    {
        if (this == &other) return *this;
        Clear();
        for (const auto& [key, value] : other) Add(key, value);
        return *this;
    }
    OrderedMap& operator=(OrderedMap&&) = default;

    // False, and nothing changed, when the key is there already.
    bool Add(const Key& key, Value value)
    {
        if (index.contains(key)) return false;
        entries.emplace_back(key, std::move(value));
        index.emplace(key, std::prev(entries.end()));
        return true;
    }

    Value& operator[](const Key& key)
    {
        Add(key, Value());
        return index.find(key)->second->second;
    }

    Value* Find(const Key& key)
    {
        const auto found = index.find(key);
        return found == index.end() ? nullptr : &found->second->second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }
    bool Contains(const Key& key) const { return index.contains(key); }

    bool Remove(const Key& key)
    {
        const auto found = index.find(key);
        if (found == index.end()) return false;
        entries.erase(found->second);
        index.erase(found);
        return true;
    }

    void Clear()
    {
        entries.clear();
        index.clear();
    }

    std::size_t Count() const { return index.size(); }
    bool IsEmpty() const { return index.empty(); }

    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    Entries entries;
    std::unordered_map<Key, typename Entries::iterator, Hash> index;
};

template <class Key, class Hash = std::hash<Key>>
class OrderedSet
{
    using Entries = std::list<Key>;

public:
    OrderedSet() = default;
    OrderedSet(const OrderedSet& other) { *this = other; }
    OrderedSet(OrderedSet&&) = default;
    OrderedSet& operator=(const OrderedSet& other)
    {
        if (this == &other) return *this;
        Clear();
        for (const Key& key : other) Add(key);
        return *this;
    }
    OrderedSet& operator=(OrderedSet&&) = default;

    bool Add(const Key& key)
    {
        if (index.contains(key)) return false;
        entries.push_back(key);
        index.emplace(key, std::prev(entries.end()));
        return true;
    }

    bool Contains(const Key& key) const { return index.contains(key); }

    bool Remove(const Key& key)
    {
        const auto found = index.find(key);
        if (found == index.end()) return false;
        entries.erase(found->second);
        index.erase(found);
        return true;
    }

    void Clear()
    {
        entries.clear();
        index.clear();
    }

    std::size_t Count() const { return index.size(); }
    bool IsEmpty() const { return index.empty(); }

    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }

private:
    Entries entries;
    std::unordered_map<Key, typename Entries::const_iterator, Hash> index;
};
}
