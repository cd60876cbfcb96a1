#include "game/society/ExpeditionSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/ResearchSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr float LeastHealth = 45;

constexpr ExpeditionDefinition Destinations[] = {
    {"Sunken Orchard", "Follow old irrigation walls to a flooded orchard where hardy fruit and dry branches remain.",
     "Low risk", "14 food - 10 wood - 4 insight", 20},
    {"Stonebreak Ridge", "Climb the broken ridge to mark ore seams and a safer quarry trail through animal country.",
     "Medium risk - minor wounds", "18 stone - 3 ore - 7 insight", 28},
    {"Ashen Relay", "Cross the burned flats toward a still-glowing communications vault watched by predators.",
     "High risk - moderate wounds", "8 embers - 2 iron - 12 insight", 36},
};

struct Report
{
    std::pair<ResourceKind, int> Goods[2];
    int Insight;
    float Wounds;
    int Experience;
    const char* Text;
};
constexpr Report Reports[] = {
    {{{ResourceKind::Food, 14}, {ResourceKind::Wood, 10}},
     4,
     0,
     18,
     " mapped the Sunken Orchard: +14 food, +10 wood, +4 insight."},
    {{{ResourceKind::Stone, 18}, {ResourceKind::IronOre, 3}},
     7,
     7,
     26,
     " crossed Stonebreak Ridge: +18 stone, +3 ore, +7 insight, minor wounds."},
    {{{ResourceKind::Embers, 8}, {ResourceKind::Iron, 2}},
     12,
     12,
     36,
     " reached the Ashen Relay: +8 embers, +2 iron, +12 insight, moderate wounds."},
};
constexpr int DestinationCount = static_cast<int>(std::size(Destinations));
static_assert(std::size(Reports) == std::size(Destinations));
}

std::span<const ExpeditionDefinition> ExpeditionSystem::Definitions() { return Destinations; }

void ExpeditionSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    completedCount = std::max(0, loaded.ExpeditionsCompleted);
    destination = loaded.ActiveExpeditionDestination < DestinationCount ? loaded.ActiveExpeditionDestination : -1;
    scoutId = loaded.ExpeditionSettlerId;
    startedUnix = loaded.ExpeditionStartedUnix;
    endsUnix = loaded.ExpeditionEndsUnix;

    SettlerAgent* scout = AssignedSettler();
    if (destination < 0 || !scout) return Clear();
    if (endsUnix <= 0) endsUnix = Time::Utc() + ActiveDestination()->DurationSeconds;
    scout->SetOnExpedition(true);
}

void ExpeditionSystem::Capture(VantrethSaveData& record) const
{
    record.ActiveExpeditionDestination = destination;
    record.ExpeditionSettlerId = scoutId;
    record.ExpeditionStartedUnix = startedUnix;
    record.ExpeditionEndsUnix = endsUnix;
    record.ExpeditionsCompleted = completedCount;
}

void ExpeditionSystem::Clear()
{
    destination = -1;
    scoutId.clear();
    startedUnix = endsUnix = 0;
    isReturnTold = false;
}

void ExpeditionSystem::OnUpdate()
{
    if (!HasActiveExpedition() || isReturnTold || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 0.5;
    if (!game->BootstrapComplete() || !IsReady()) return;
    isReturnTold = true;
    game->Say(Fill("{0} waits with a report from {1}, and comes home once it is collected.", ScoutName("A scout"),
                   ActiveDestination()->Name));
    game->RequestSave();
}

// ---- Where things stand

// A clock that was put back must not keep the scout away for days.
bool ExpeditionSystem::IsReady() const
{
    return HasActiveExpedition() && (Time::Utc() >= endsUnix || Time::Utc() < startedUnix);
}

const ExpeditionDefinition* ExpeditionSystem::ActiveDestination() const
{
    return HasActiveExpedition() ? &Destinations[destination] : nullptr;
}

SettlerAgent* ExpeditionSystem::AssignedSettler() const
{
    if (!game || scoutId.empty()) return nullptr;
    for (SettlerAgent* resident : game->Settlers())
        if (resident && resident->SettlerId() == scoutId) return resident;
    return nullptr;
}

std::string ExpeditionSystem::ScoutName(const char* otherwise) const
{
    const SettlerAgent* scout = AssignedSettler();
    return scout ? scout->DisplayName() : otherwise;
}

std::string ExpeditionSystem::Countdown() const
{
    if (!HasActiveExpedition()) return "No expedition underway";
    if (IsReady()) return "Return report ready";
    const std::int64_t left = CappedTimeDifference(endsUnix, Time::Utc());
    return Fill("{0:00}:{1:00}", left / 60 % 60, left % 60);
}

// ---- There and back

bool ExpeditionSystem::CanStart(int destinationIndex, const SettlerAgent* settler, std::string& reason) const
{
    if (HasActiveExpedition()) return Refuse(reason, "Only one scout expedition can travel at a time.");
    if (destinationIndex < 0 || destinationIndex >= DestinationCount)
        return Refuse(reason, "That route is not mapped yet.");
    if (!settler || settler->IsOnExpedition()) return Refuse(reason, "Choose an available resident.");
    if (settler->Health() < LeastHealth)
        return Refuse(reason, "{0} needs at least 45% health.", settler->DisplayName());
    reason.clear();
    return true;
}

bool ExpeditionSystem::TryStart(int destinationIndex, SettlerAgent* settler, std::string& message)
{
    if (!CanStart(destinationIndex, settler, message)) return false;

    if (game->Hud) game->Hud->SelectSettler(nullptr);
    destination = destinationIndex;
    scoutId = settler->SettlerId();
    startedUnix = Time::Utc();
    endsUnix = startedUnix + ActiveDestination()->DurationSeconds;
    isReturnTold = false;
    settler->SetOnExpedition(true);
    if (game->Audio) game->Audio->PlayUiTap();
    game->RequestSave();
    message = Fill("{0} departed for {1}. The report will be ready in {2}s.", settler->DisplayName(),
                   ActiveDestination()->Name, ActiveDestination()->DurationSeconds);
    return true;
}

bool ExpeditionSystem::TryClaim(std::string& message)
{
    if (!HasActiveExpedition()) return Refuse(message, "There is no expedition report to collect.");
    if (!IsReady()) return Refuse(message, "{0} returns in {1}.", ScoutName("The scout"), Countdown());

    const Report& report = Reports[destination];
    SettlerAgent* scout = AssignedSettler();
    message = ScoutName("The scout") + report.Text;
    for (const auto& [kind, amount] : report.Goods) game->Inventory->Add(kind, amount, true);
    if (game->Research) game->Research->AddInsight(report.Insight);
    if (scout)
    {
        scout->TakeDamage(report.Wounds, nullptr);
        scout->AddTrust(4);
        scout->AddHappiness(6);
        scout->AddExperience(report.Experience);
        scout->SetOnExpedition(false);
        // Nobody has called the scout when the attack began.
        scout->TryFightOn();
    }
    completedCount = CappedSum(completedCount, 1);
    if (game->Chronicle)
        game->Chronicle->Record(std::string(ActiveDestination()->Name) + " Mapped", message,
                                ChronicleCategory::Discovery, true);
    Clear();
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    return true;
}
}
