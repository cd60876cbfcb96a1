/*
 * Finds a bone's pose at a given time by blending the two keys around it.
 */
#include "engine/animate/AnimationClip.h"

#include "engine/math/Numbers.h"

#include <algorithm>

namespace Engine
{
AnimationClip::Key AnimationClip::Track::At(float time) const
{
    if (Keys.empty()) return {};
    const auto next = std::ranges::upper_bound(Keys, time, {}, &Key::Time);
    if (next == Keys.begin()) return Keys.front();
    if (next == Keys.end()) return Keys.back();
    const Key& before = *std::prev(next);
    // The divisor stays above zero: before.Time <= time < next->Time. Keys at 1 and 3 give 0.25 at
    // time 1.5.
    const float share = (time - before.Time) / (next->Time - before.Time);
    return {time, Blend(before.Turn, next->Turn, share), Blend(before.Shift, next->Shift, share)};
}
}
