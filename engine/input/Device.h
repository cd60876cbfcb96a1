#pragma once

// What the machine offers. 0 stands for unknown.
namespace Engine
{
struct Device
{
    int MemoryMb = 0;
    int Processors = 0;
    bool IsMobile = false;

    static const Device& Current();
    // For tests: pretends to be another machine.
    static void Pretend(const Device& device);
};
}
