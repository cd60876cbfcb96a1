#include "game/society/story/ColonyRequestSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
using enum ColonyRequestKind;

constexpr int RequestCount = 3;
constexpr float FullBond = 100;

struct KindRow
{
    const char* Title;
    Pattern Description;
    // The second is excluded.
    int LeastTarget, EndOfTargets;
    int Wood, Food, Embers;
};
constexpr KindRow Rows[] = {
    {"Winter Timber", "Gather {0} wood for the cold months.", 12, 21, 0, 4, 2},
    {"Foundation Stock", "Mine {0} stone for the next expansion.", 7, 13, 8, 0, 2},
    {"Fill the Smokehouse", "Hunt {0} animals for food and hides.", 2, 4, 0, 6, 3},
    {"Strengthen the Settlers", "Earn {0} new bond between the founders through talks and shared meals.", 6, 11, 0, 4,
     3},
    {"Rested Hands", "Let settlers take {0} restorative happiness break{0:|s}.", 1, 3, 0, 3, 2},
    {"Secure the Frontier", "Defeat a dangerous animal threatening the colony.", 1, 1, 0, 8, 5},
};
// What only a later build would know.
constexpr KindRow Unknown{"Colony Request", "", 1, 1, 0, 0, 2};

const KindRow& RowOf(ColonyRequestKind kind)
{
    return kind >= GatherWood && kind <= DefeatHostileWildlife ? Rows[static_cast<std::size_t>(kind)] : Unknown;
}
}

void ColonyRequestSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    cycleNumber = std::max(0, loaded.RequestCycleNumber);
    cycleStartedUnix = loaded.RequestCycleStartedUnix;
    requests = loaded.ColonyRequests;
    for (ColonyRequestSaveData& request : requests)
    {
        request.Target = std::max(1, request.Target);
        request.StartValue = std::max(0, request.StartValue);
    }
    if (cycleStartedUnix <= 0 || requests.size() != RequestCount || IsDue()) Rotate();
}

void ColonyRequestSystem::Capture(VantrethSaveData& record) const
{
    record.RequestCycleNumber = cycleNumber;
    record.RequestCycleStartedUnix = cycleStartedUnix;
    record.ColonyRequests = requests;
}

// ---- The days

// Also when the clock was put back.
bool ColonyRequestSystem::IsDue() const
{
    const std::int64_t gone = CappedTimeDifference(Time::Utc(), cycleStartedUnix);
    return gone < 0 || gone >= RotationSeconds;
}

void ColonyRequestSystem::OnUpdate()
{
    if (!game || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    if (!IsDue()) return;
    Rotate();
    // Whoever can't open the board yet has no use for the news.
    if (ColonyProgression::CurrentStage(game) >= ColonyProgression::RegionalColonyStage)
        game->Say("New colony requests have arrived.");
}

void ColonyRequestSystem::Rotate()
{
    cycleNumber = std::max(1, CappedSum(cycleNumber, 1));
    cycleStartedUnix = Time::Utc();
    const std::uint32_t worldSeed = game->World ? static_cast<std::uint32_t>(game->World->Seed()) : 0;
    SeededRandom random(
        static_cast<std::int32_t>((worldSeed * 397u) ^ (static_cast<std::uint32_t>(cycleNumber) * 7919u)));

    const int goods = random.Next(0, 2);
    const int life = random.Next(0, 3);
    const int more = random.Next(0, 3);
    constexpr ColonyRequestKind Lives[] = {HuntWildlife, GrowFounderBond, TakeHappinessBreaks};
    const ColonyRequestKind kinds[RequestCount] = {goods == 0 ? GatherWood : GatherStone, Lives[life],
                                                   more == 1    ? HuntWildlife
                                                   : more == 2  ? DefeatHostileWildlife
                                                   : goods == 0 ? GatherStone
                                                                : GatherWood};
    requests.clear();
    for (const ColonyRequestKind kind : kinds)
    {
        const KindRow& row = RowOf(kind);
        const int target =
            row.EndOfTargets > row.LeastTarget ? random.Next(row.LeastTarget, row.EndOfTargets) : row.LeastTarget;
        requests.push_back({kind, target, Counter(kind), false});
    }
    game->RequestSave();
}

std::string ColonyRequestSystem::RotationCountdown() const
{
    const std::int64_t end = CappedTimeSum(cycleStartedUnix, RotationSeconds);
    const std::int64_t left = std::max<std::int64_t>(0, CappedTimeDifference(end, Time::Utc()));
    return Fill("{0:00}h {1:00}m", left / 3600, left % 3600 / 60);
}

// ---- The board

const ColonyRequestSaveData* ColonyRequestSystem::At(int index) const
{
    return index >= 0 && index < std::ssize(requests) ? &requests[static_cast<std::size_t>(index)] : nullptr;
}

int ColonyRequestSystem::Counter(ColonyRequestKind kind) const
{
    switch (kind)
    {
    case GatherWood: return game->WoodGatheredLifetime;
    case GatherStone: return game->StoneGatheredLifetime;
    case HuntWildlife: return game->WildlifeDefeatedLifetime;
    case GrowFounderBond: return FloorToInt(game->FounderBond());
    case TakeHappinessBreaks: return game->HappinessBreaksLifetime;
    case DefeatHostileWildlife: return game->HostileWildlifeDefeatedLifetime;
    }
    return 0;
}

int ColonyRequestSystem::Progress(int index) const
{
    const ColonyRequestSaveData* request = At(index);
    if (!request) return 0;
    // There is nothing left to earn.
    if (request->Kind == GrowFounderBond && game->FounderBond() >= FullBond) return request->Target;
    return std::clamp(Counter(request->Kind) - request->StartValue, 0, request->Target);
}

std::string ColonyRequestSystem::Title(int index) const
{
    return At(index) ? RowOf(At(index)->Kind).Title : Unknown.Title;
}

std::string ColonyRequestSystem::Description(int index) const
{
    return At(index) ? Fill(RowOf(At(index)->Kind).Description, At(index)->Target) : "";
}

std::string ColonyRequestSystem::RewardText(ColonyRequestKind kind)
{
    const KindRow& row = RowOf(kind);
    std::string text;
    if (row.Wood > 0) text += Fill("{0} wood + ", row.Wood);
    if (row.Food > 0) text += Fill("{0} food + ", row.Food);
    return text + Fill("{0} embers", row.Embers);
}

int ColonyRequestSystem::ReadyToClaimCount() const
{
    int count = 0;
    for (int i = 0; i < std::ssize(requests); ++i) count += !At(i)->Claimed && Progress(i) >= At(i)->Target;
    return count;
}

int ColonyRequestSystem::RemainingCount() const
{
    return static_cast<int>(std::ranges::count(requests, false, &ColonyRequestSaveData::Claimed));
}

bool ColonyRequestSystem::Claim(int index, std::string& message)
{
    if (!At(index)) return Refuse(message, "That request is no longer available.");
    ColonyRequestSaveData& request = requests[static_cast<std::size_t>(index)];
    if (request.Claimed) return Refuse(message, "This reward has already been collected.");
    if (Progress(index) < request.Target) return Refuse(message, "Finish the request before collecting its reward.");

    request.Claimed = true;
    const KindRow& row = RowOf(request.Kind);
    if (row.Wood > 0) game->Inventory->Add(ResourceKind::Wood, row.Wood, true);
    if (row.Food > 0) game->Inventory->Add(ResourceKind::Food, row.Food, true);
    game->Inventory->Add(ResourceKind::Embers, row.Embers, true);
    if (game->Audio) game->Audio->PlayReward();
    game->RequestSave();
    message = Fill("Request complete. Collected {0}.", ToLower(RewardText(request.Kind)));
    return true;
}
}
