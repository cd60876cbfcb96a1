#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/surface/SeasonKind.h"

#include <cstdint>
#include <string>

// Turns real time into seasons of twelve minutes each, which pass while the colony is closed as well. A season changes
// harvests, needs and the pace of work, and the look of the whole land.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

class SeasonSystem final : public Component
{
public:
    static constexpr std::int64_t SeasonDurationSeconds = 720;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // As it was saved, even if this build knows no such season; the next change leads back to one of the four.
    SeasonKind Current() const { return current; }
    std::int64_t StartedUnix() const { return startedUnix; }

    std::string DisplayName() const;
    float FarmYieldMultiplier() const;
    float NeedsDrainMultiplier() const;
    float WorkSpeedMultiplier() const;
    std::string EffectSummary() const;
    // What is left of the season, as in "04m 07s".
    std::string Countdown() const;

    // However many seasons have passed, only the last one is applied and told.
    void CatchUp(bool announce);

    void OnUpdate() override;

private:
    Handle<VantrethGame> game;
    SeasonKind current = SeasonKind::Spring;
    std::int64_t startedUnix = 0;
    double nextCheck = 0;
};
}
