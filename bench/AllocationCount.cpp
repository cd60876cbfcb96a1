#include "bench/AllocationCount.h"

#include <cstdlib>
#include <new>

namespace
{
// What other threads ask for delays no frame.
thread_local std::size_t allocations = 0;
}

std::size_t AllocationCount() { return allocations; }

void* operator new(std::size_t size)
{
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept { std::free(memory); }
void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
