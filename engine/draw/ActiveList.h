#pragma once

#include <algorithm>
#include <vector>

// The components of one kind that are switched on. They enter and leave by themselves; one that is about to be removed
// may still be here, so ask it.
//
// For the folders engine/draw and engine/animate only.
namespace Engine
{
template <class T>
class ActiveList
{
public:
    static const std::vector<T*>& All() { return List(); }
    static void Add(T& component) { List().push_back(&component); }
    static void Remove(T& component)
    {
        std::vector<T*>& list = List();
        // The youngest leave first as a rule.
        const auto found = std::find(list.rbegin(), list.rend(), &component);
        if (found != list.rend()) list.erase(std::next(found).base());
    }

private:
    static std::vector<T*>& List()
    {
        static std::vector<T*>& list = *new std::vector<T*>;
        return list;
    }
};
}
