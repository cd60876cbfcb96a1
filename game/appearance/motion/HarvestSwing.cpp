#include "game/appearance/motion/HarvestSwing.h"

#include "engine/math/Numbers.h"
#include "game/Engine.h"

#include <cmath>

namespace Vantreth
{
float HarvestSwingValue(float cycleProgress, bool isMining, float impactAge)
{
    constexpr float Rest = -0.28f, Recoiled = -0.36f;
    if (std::isfinite(impactAge) && impactAge >= 0 && impactAge < HarvestRecoilSeconds)
        return 1 + (Recoiled - 1) * SmoothStep(impactAge / HarvestRecoilSeconds);

    const float progress = Clamp01(cycleProgress);
    const float top = isMining ? 0.58f : 0.54f, strike = isMining ? 0.78f : 0.74f;
    if (progress < top) return Rest + (-1 - Rest) * SmoothStep(progress / top);
    if (progress < strike) return -1;
    return -1 + 2 * SmoothStep((progress - strike) / (1 - strike));
}
}
