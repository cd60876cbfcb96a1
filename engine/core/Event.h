#pragma once

#include "engine/core/Guarded.h"
#include "engine/core/Handle.h"

#include <functional>
#include <memory>
#include <vector>

// Something that happened, told to any number of handlers at once, in order of subscription. Handlers may come, go or
// destroy things while the event is raised: one that was removed is not called any more, a new one from the next raise
// on. A handler belongs to its owner and disappears with it.
namespace Engine
{
using Subscription = int;

template <class... Values>
class Event
{
public:
    using Handler = std::function<void(Values...)>;

    template <class Owner>
    Subscription Subscribe(Owner& owner, void (Owner::*method)(Values...))
    {
        return Subscribe(owner, [target = &owner, method](Values... values) { (target->*method)(values...); });
    }

    Subscription Subscribe(HandleTarget& owner, Handler handler)
    {
        // Entries of owners that are gone make room here, where nobody walks the list.
        if (depth == 0) std::erase_if(entries, [](const auto& entry) { return !entry->owner; });
        entries.push_back(std::make_shared<Entry>(Entry{Handle<HandleTarget>(&owner), std::move(handler), ++last}));
        return last;
    }

    void Unsubscribe(Subscription subscription)
    {
        for (const auto& entry : entries)
            if (entry->id == subscription) entry->owner = nullptr;
    }

    void Raise(Values... values)
    {
        ++depth;
        const std::size_t count = entries.size();
        for (std::size_t i = 0; i < count; ++i)
        {
            // Shared with the list, which may move its entries while the handler runs.
            const std::shared_ptr<Entry> entry = entries[i];
            if (entry->owner) Guarded("An event's handler", [&] { entry->handler(values...); });
        }
        --depth;
    }

private:
    struct Entry
    {
        Handle<HandleTarget> owner;
        Handler handler;
        Subscription id;
    };
    std::vector<std::shared_ptr<Entry>> entries;
    Subscription last = 0;
    int depth = 0;
};
}
