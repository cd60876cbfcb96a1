#pragma once

#include <iterator>
#include <list>
#include <unordered_map>
#include <utility>

// Maps and sets that are walked or saved keep the order of insertion: with any other order equal colonies would write
// different texts, and ties would fall differently.
namespace Engine
{
// What both are made of: an entry is a key, or a key with its value.
template <class Key, class Entry, class Hash>
class OrderedEntries
{
public:
    OrderedEntries() = default;
    OrderedEntries(const OrderedEntries& other) { *this = other; }
    OrderedEntries(OrderedEntries&&) = default;
    OrderedEntries& operator=(const OrderedEntries& other)
    {
        if (this == &other) return *this;
        Clear();
        for (const Entry& entry : other) Add(entry);
        return *this;
    }
    OrderedEntries& operator=(OrderedEntries&&) = default;

    // False, and nothing changed, when the key is there already.
    bool Add(Entry entry)
    {
        if (Contains(KeyOf(entry))) return false;
        entries.push_back(std::move(entry));
        index.emplace(KeyOf(entries.back()), std::prev(entries.end()));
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

protected:
    std::list<Entry> entries;
    std::unordered_map<Key, typename std::list<Entry>::iterator, Hash> index;

private:
    static const Key& KeyOf(const Key& key) { return key; }
    template <class Value>
    static const Key& KeyOf(const std::pair<const Key, Value>& entry)
    {
        return entry.first;
    }
};

template <class Key, class Hash = std::hash<Key>>
using OrderedSet = OrderedEntries<Key, Key, Hash>;

template <class Key, class Value, class Hash = std::hash<Key>>
class OrderedMap : public OrderedEntries<Key, std::pair<const Key, Value>, Hash>
{
    using Base = OrderedEntries<Key, std::pair<const Key, Value>, Hash>;

public:
    bool Add(const Key& key, Value value) { return Base::Add({key, std::move(value)}); }

    Value& operator[](const Key& key)
    {
        Add(key, Value());
        return *Find(key);
    }

    Value* Find(const Key& key)
    {
        const auto found = this->index.find(key);
        return found == this->index.end() ? nullptr : &found->second->second;
    }
    const Value* Find(const Key& key) const { return const_cast<OrderedMap*>(this)->Find(key); }

    using Base::begin;
    using Base::end;
    auto begin() { return this->entries.begin(); }
    auto end() { return this->entries.end(); }
};
}
