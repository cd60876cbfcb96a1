#include "game/surface/SeasonSystem.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
struct SeasonEffects
{
    const char* Name;
    float FarmYield;
    float NeedsDrain;
    float WorkSpeed;
    const char* Summary;
};

constexpr SeasonEffects Effects[] = {
    {"Spring", 1.25f, 1, 1.04f, "Farms +25% and outdoor work +4%"},
    {"Summer", 1, 1.08f, 1, "Needs drain 8% faster"},
    {"Autumn", 1.15f, 1, 1, "Farms +15% before winter"},
    {"Winter", 0.55f, 1.18f, 0.9f, "Farms -45%, needs +18%, work -10%"},
};
constexpr SeasonEffects NoEffects{"", 1, 1, 1, ""};
constexpr int SeasonCount = 4;

const SeasonEffects& EffectsOf(SeasonKind season)
{
    return IsKnown(season) ? Effects[static_cast<int>(season)] : NoEffects;
}
}

std::string SeasonSystem::DisplayName() const
{
    return IsKnown(current) ? EffectsOf(current).Name : Fill("{0}", static_cast<int>(current));
}

float SeasonSystem::FarmYieldMultiplier() const { return EffectsOf(current).FarmYield; }
float SeasonSystem::NeedsDrainMultiplier() const { return EffectsOf(current).NeedsDrain; }
float SeasonSystem::WorkSpeedMultiplier() const { return EffectsOf(current).WorkSpeed; }
std::string SeasonSystem::EffectSummary() const { return EffectsOf(current).Summary; }

std::string SeasonSystem::Countdown() const
{
    const std::int64_t left = std::max<std::int64_t>(0, startedUnix - Time::Utc() + SeasonDurationSeconds);
    return Fill("{0:00}m {1:00}s", left / 60 % 60, left % 60);
}

void SeasonSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    current = loaded.Season;
    startedUnix = loaded.SeasonStartedUnix > 0 ? loaded.SeasonStartedUnix : Time::Utc();
    CatchUp(false);
    if (game->World) game->World->ApplySeasonVisuals(current);
}

void SeasonSystem::Capture(VantrethSaveData& record) const
{
    record.Season = current;
    record.SeasonStartedUnix = startedUnix;
}

void SeasonSystem::OnUpdate()
{
    if (!game || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    CatchUp(true);
}

void SeasonSystem::CatchUp(bool announce)
{
    const std::int64_t now = Time::Utc();
    // Where the clock was set back, the season begins anew: it must not last until that time comes again.
    startedUnix = std::min(startedUnix, now);
    const std::int64_t passed = (now - startedUnix) / SeasonDurationSeconds;
    if (passed == 0) return;
    startedUnix += passed * SeasonDurationSeconds;
    const std::int64_t next = (static_cast<std::int64_t>(current) + passed) % SeasonCount;
    current = static_cast<SeasonKind>(next < 0 ? next + SeasonCount : next);

    if (game->World) game->World->TurnTo(current);
    if (game->Chronicle)
        game->Chronicle->Record(DisplayName() + " Arrived", EffectSummary() + ".", ChronicleCategory::Discovery, true);
    if (announce)
    {
        game->Say(DisplayName() + " has begun. " + EffectSummary() + ".");
        if (game->Audio) game->Audio->PlaySocial();
    }
    game->RequestSave();
}
}
