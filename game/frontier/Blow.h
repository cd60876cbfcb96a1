#pragma once

#include "engine/core/Time.h"
#include "game/Engine.h"

#include <algorithm>

// An attacker's blows: each is seen coming, lands, and needs a pause after it. Game time.
namespace Vantreth
{
class Blow
{
public:
    enum class Moment
    {
        Rests,
        Begins,
        WindsUp,
        Lands
    };

    // In every frame in which the target is in reach.
    Moment Advance(double windUpSeconds, double pauseSeconds)
    {
        const double now = Time::Scaled();
        if (now < nextBlow)
        {
            Cancel();
            return Moment::Rests;
        }
        if (!IsWindingUp())
        {
            landsAt = now + windUpSeconds;
            return Moment::Begins;
        }
        if (now < landsAt) return Moment::WindsUp;
        Cancel();
        nextBlow = now + pauseSeconds;
        return Moment::Lands;
    }
    void Cancel() { landsAt = 0; }
    bool IsWindingUp() const { return landsAt > 0; }
    // 0 at the beginning, 1 when the blow lands.
    float WindUp(double windUpSeconds) const
    {
        return static_cast<float>(1 - std::clamp((landsAt - Time::Scaled()) / windUpSeconds, 0.0, 1.0));
    }

private:
    double nextBlow = 0;
    double landsAt = 0;
};
}
