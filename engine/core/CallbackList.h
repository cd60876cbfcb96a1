#pragma once

#include "engine/core/Component.h"

#include <vector>

// Components in order of creation that share one per-frame callback. Whether each is to be called stands beside it, so
// that hundreds of idle ones cost next to nothing.
namespace Engine
{
class CallbackList
{
public:
    // The component keeps its index and hands it back for every later call.
    int Add(Component& component)
    {
        entries.push_back({&component, false});
        return static_cast<int>(entries.size()) - 1;
    }
    void SetLive(int index, bool live) { entries[index].live = live; }
    void Remove(int index)
    {
        entries[index] = {nullptr, false};
        ++holes;
    }

    // What is added meanwhile waits for the next walk.
    template <class Call>
    void Walk(const Call& call)
    {
        const std::size_t count = entries.size();
        for (std::size_t i = 0; i < count; ++i)
            if (entries[i].live) call(*entries[i].component);
    }

    // Outside a walk only. Tells each component its new index.
    template <class Moved>
    void CloseHoles(const Moved& moved)
    {
        if (holes * 4 <= static_cast<int>(entries.size())) return;
        std::size_t end = 0;
        for (const Entry& entry : entries)
        {
            if (!entry.component) continue;
            moved(*entry.component, static_cast<int>(end));
            entries[end++] = entry;
        }
        entries.resize(end);
        holes = 0;
    }

private:
    struct Entry
    {
        Component* component;
        bool live;
    };
    std::vector<Entry> entries;
    int holes = 0;
};
}
