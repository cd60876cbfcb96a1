#include "engine/input/Device.h"

#include <SDL.h>

namespace Engine
{
namespace
{
Device& Facts()
{
#if defined(__ANDROID__) || defined(__IPHONEOS__)
    constexpr bool isMobile = true;
#else
    constexpr bool isMobile = false;
#endif
    static Device facts{SDL_GetSystemRAM(), SDL_GetCPUCount(), isMobile};
    return facts;
}
}

const Device& Device::Current() { return Facts(); }

void Device::Pretend(const Device& device) { Facts() = device; }
}
