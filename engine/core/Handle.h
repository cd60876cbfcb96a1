#pragma once

#include <cstddef>
#include <cstdint>

// References to whatever can be destroyed while others still know it. A handle reads as none from the moment of
// destruction, wherever it is kept; nobody has to clear it. It converts to a plain pointer for use on the spot; a plain
// pointer is never kept across frames.
namespace Engine
{
class HandleTarget
{
public:
    HandleTarget(const HandleTarget&) = delete;
    HandleTarget& operator=(const HandleTarget&) = delete;

    bool IsAlive() const { return generation != 0; }

protected:
    HandleTarget();
    ~HandleTarget() { Expire(); }

    // From now on every handle to this reads as none, and new ones too.
    void Expire();

private:
    template <class T>
    friend class Handle;

    static const std::uint32_t* generations;

    std::uint32_t slot;
    std::uint32_t generation;
};

template <class T>
class Handle
{
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* target)
    {
        if (!target) return;
        const HandleTarget& base = *target;
        pointer = target;
        slot = base.slot;
        generation = base.generation;
    }

    T* Get() const
    {
        return pointer && generation != 0 && HandleTarget::generations[slot] == generation ? pointer : nullptr;
    }
    operator T*() const { return Get(); }
    T* operator->() const { return Get(); }

private:
    T* pointer = nullptr;
    std::uint32_t slot = 0;
    std::uint32_t generation = 0;
};
}
