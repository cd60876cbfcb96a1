/*
 * Turns the colony's activity into insight and spends it on one discovery at a time, which a
 * resident works off at the Research Table. RecordActivity and AddInsight fill the stock,
 * TryUnlock pays and starts a project, and TryClaimWork and ContributeWork carry it to Discover.
 * Discover sets the project's bit in completedMask, from which the prerequisites and the colony's
 * bonuses are read. Unlike the Workshop there is no queue: after a discovery the next one has to
 * be chosen.
 */
#include "game/economy/ResearchSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <bit>
#include <iterator>

namespace Vantreth
{
namespace
{
constexpr int MostInsight = 9999;
// A resident that has just claimed the table is not sent away again.
constexpr double ClaimProtectionSeconds = 2;

// TrailLogistics is 2, so its mask is 4. Saves hold these bits, so the ids must keep their
// numbers.
constexpr int MaskOf(ResearchId id) { return 1 << static_cast<int>(id); }

using enum ResearchId;

// Rows must follow the numbers of ResearchId: Discover sets the bit by Id, while IsComplete tests
// it by position. The last two values are the cost in insight and the mask of prerequisites.
// Beacon Tactics needs 8 | 16 = 24, that is both earlier projects.
constexpr ResearchDefinition Table[] = {
    {Hearthkeeping, "Hearthkeeping", "Record safe rest, food storage, and wound care around the first hearth.",
     "Settlers recover health 25% faster", 10, 0},
    {CropRotation, "Crop Rotation", "Match hardy seed cycles to fertile soil and changing weather.",
     "Farms produce 50% more food", 18, MaskOf(Hearthkeeping)},
    {TrailLogistics, "Trail Logistics", "Organize hauling routes between camps, quarries, and stockpiles.",
     "Extraction is 50% faster; unlocks stockpile levels 4-5 and Hunting Bows", 22, MaskOf(Hearthkeeping)},
    {PalisadeEngineering, "Palisade Engineering", "Improve firing lanes, spike angles, and layered perimeter defenses.",
     "Defenses deal 25% more damage; unlocks Padded Armor", 28, MaskOf(TrailLogistics)},
    {BloomeryMethods, "Bloomery Methods", "Refine ore with hotter fires and reusable charcoal beds.",
     "Workshop refining gains +1 output; unlocks Iron Swords", 35, MaskOf(TrailLogistics)},
    {BeaconTactics, "Beacon Tactics", "Coordinate scouts, protected retreat routes, and raid formations.",
     "+10 raid defense and rally strength", 45, MaskOf(PalisadeEngineering) | MaskOf(BloomeryMethods)},
};

constexpr int ProjectCount = static_cast<int>(std::size(Table));
// Six projects give 63. Configure uses it to drop unknown bits from a save, which CompletedCount
// would otherwise count.
constexpr int AllProjects = (1 << ProjectCount) - 1;

bool IsProject(int index) { return index >= 0 && index < ProjectCount; }
}

std::span<const ResearchDefinition> ResearchSystem::Definitions() { return Table; }

void ResearchSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    insight = std::max(0, loaded.ResearchInsight);
    // Progress is what remains below one full insight, so it has to stay under ActivityPerInsight.
    activityProgress = std::clamp(loaded.ResearchActivityProgress, 0, ActivityPerInsight - 1);
    completedMask = loaded.ResearchCompletedMask & AllProjects;
    projectsCompleted = std::max(0, loaded.ResearchProjectsCompleted);

    const int saved = loaded.ActiveResearchProject;
    // IsComplete reads completedMask, which is why the mask is loaded first. A project that is
    // already known is not resumed.
    activeProject = IsProject(saved) && !IsComplete(saved) ? saved : -1;
    activeWork = activeProject >= 0 ? Clamp01(loaded.ActiveResearchWork) : 0;
    // Claims don't outlast loading. A resident has to claim the table again.
    activeWorkerId.clear();
}

void ResearchSystem::Capture(VantrethSaveData& record) const
{
    record.ResearchInsight = insight;
    record.ResearchActivityProgress = activityProgress;
    record.ResearchCompletedMask = completedMask;
    record.ActiveResearchProject = activeProject;
    record.ActiveResearchWork = activeWork;
    record.ActiveResearchWorkerId = activeWorkerId;
    record.ResearchProjectsCompleted = projectsCompleted;
}

// ---- Insight

void ResearchSystem::RecordActivity(int workUnits)
{
    if (workUnits <= 0) return;
    const int units = CappedSum(activityProgress, workUnits);
    // Keeps the remainder for later. If ActivityPerInsight were 10, a progress of 8 and 4 new
    // units would give 1 insight and leave 2.
    activityProgress = units % ActivityPerInsight;
    AddInsight(units / ActivityPerInsight);
    // AddInsight returns early when no full insight was reached, so the changed progress needs its
    // own save request.
    if (game) game->RequestSave();
}

void ResearchSystem::AddInsight(int amount)
{
    if (amount <= 0) return;
    insight = std::min(CappedSum(insight, amount), MostInsight);
    if (game) game->RequestSave();
}

// ---- Projects

const ResearchDefinition* ResearchSystem::Active() const
{
    return HasActiveProject() ? &Table[activeProject] : nullptr;
}

bool ResearchSystem::HasResearchTable() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::ResearchTable);
}

bool ResearchSystem::HasActiveProject() const { return IsProject(activeProject); }
std::string ResearchSystem::ActiveProjectName() const { return Active() ? Active()->Name : "No active discovery"; }

std::string ResearchSystem::ActiveWorkerName() const
{
    return WorkSites::WorkerName(game, activeWorkerId, "Awaiting a resident");
}

// std::popcount accepts only unsigned types, hence the cast.
int ResearchSystem::CompletedCount() const { return std::popcount(static_cast<unsigned>(completedMask)); }
// The shift binds tighter than the &. With mask 5, index 2 gives 1 and is complete, while index 1
// gives 2 & 1 = 0. IsProject comes first to keep bad indices out of the shift.
bool ResearchSystem::IsComplete(int index) const { return IsProject(index) && (completedMask >> index & 1) != 0; }

bool ResearchSystem::IsAvailable(int index) const
{
    // The last part keeps the prerequisites still missing. Bloomery Methods needs 4: with mask 1
    // that bit is left over, with mask 5 nothing is.
    return IsProject(index) && !IsComplete(index) && (Table[index].RequirementMask & ~completedMask) == 0;
}

// Lists the prerequisites in table order, including those already known: "Requires Palisade
// Engineering + Bloomery Methods".
std::string ResearchSystem::RequirementText(int index) const
{
    if (!IsProject(index)) return {};
    std::string names;
    for (const ResearchDefinition& required : Table)
        if (Table[index].RequirementMask & MaskOf(required.Id))
            names += (names.empty() ? "Requires " : " + ") + std::string(required.Name);
    return names.empty() ? "No prerequisite" : names;
}

// Cost sets the time within limits: Hearthkeeping costs 10, and 14.5 is raised to 18 seconds;
// Beacon Tactics costs 45 and takes 65.25. ContributeWork divides by this, so it must not be zero.
float ResearchSystem::ResearchDurationSeconds(int index)
{
    return IsProject(index) ? std::clamp(1.45f * static_cast<float>(Table[index].Cost), 18.0f, 70.0f) : 30;
}

// Starts a project rather than completing it. The insight is taken here, after the last check, so
// a refusal costs nothing.
bool ResearchSystem::TryUnlock(int index, std::string& message)
{
    if (!IsProject(index)) return Refuse(message, "That research project is unavailable.");
    const ResearchDefinition& project = Table[index];
    if (IsComplete(index)) return Refuse(message, "{0} is already part of colony knowledge.", project.Name);
    if (!IsAvailable(index)) return Refuse(message, "{0} first.", RequirementText(index));
    // Also makes sure that game is set for the calls further down.
    if (!HasResearchTable()) return Refuse(message, "Build and finish a Research Table before beginning a discovery.");
    if (Active()) return Refuse(message, "{0} is already underway at the Research Table.", Active()->Name);
    if (insight < project.Cost)
        return Refuse(message, "{0} needs {1} insight. The colony has {2}.", project.Name, project.Cost, insight);

    insight -= project.Cost;
    activeProject = index;
    activeWork = 0;
    activeWorkerId.clear();
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    message = Fill("{0} started. Assign Industry Duty or enable Crafting work at the Research Table ({1}s labor).",
                   project.Name, RoundToInt(ResearchDurationSeconds(index)));
    return true;
}

// ---- Bonuses

float ResearchSystem::RecoveryMultiplier() const { return IsComplete(Hearthkeeping) ? 1.25f : 1; }
float ResearchSystem::FarmYieldMultiplier() const { return IsComplete(CropRotation) ? 1.5f : 1; }
float ResearchSystem::IndustryYieldMultiplier() const { return IsComplete(TrailLogistics) ? 1.5f : 1; }
float ResearchSystem::DefenseDamageMultiplier() const { return IsComplete(PalisadeEngineering) ? 1.25f : 1; }
// The Workshop adds this to its single ingot, so a project gives 2.
int ResearchSystem::WorkshopRefiningBonus() const { return IsComplete(BloomeryMethods) ? 1 : 0; }
int ResearchSystem::RaidPowerBonus() const { return IsComplete(BeaconTactics) ? 10 : 0; }

// ---- The worker's side

bool ResearchSystem::HasAvailableWork() const { return HasActiveProject() && HasResearchTable(); }

// Decides whether somebody else's claim still counts. A fresh claim does for two seconds of scaled
// time, whatever its holder is doing. After that it counts only if a resident with that id still
// reports an active research claim, so an abandoned table can be taken over. The caller must have
// checked game.
bool ResearchSystem::IsHeldAgainst(const SettlerAgent& worker) const
{
    if (WorkSites::IsFreeFor(activeWorkerId, worker)) return false;
    if (Time::Scaled() - claimedAt < ClaimProtectionSeconds) return true;
    const auto& residents = game->Settlers();
    return std::any_of(residents.begin(), residents.end(), [&](const SettlerAgent* resident) {
        return resident && resident->SettlerId() == activeWorkerId && resident->IsResearchClaimActive();
    });
}

bool ResearchSystem::TryClaimWork(SettlerAgent* worker, PlacedBuilding*& table, WorldTile*& approach,
                                  std::string& message)
{
    table = nullptr;
    approach = nullptr;
    if (!worker || !game) return Refuse(message, "Choose a resident first.");
    if (!Active()) return Refuse(message, "Choose a discovery in Research first.");
    if (!HasResearchTable()) return Refuse(message, "Build a Research Table first.");
    if (IsHeldAgainst(*worker))
        return Refuse(message, "{0} is already researching {1}.", ActiveWorkerName(), Active()->Name);
    const WorkSite nearest = WorkSites::FindNearestFromFront(*game, *worker, BuildingKind::ResearchTable);
    if (!nearest.Building) return Refuse(message, "No clear working space is reachable beside the Research Table.");

    table = nearest.Building;
    approach = nearest.Approach;
    activeWorkerId = worker->SettlerId();
    // Set together with the id, as IsHeldAgainst measures the protection from this moment.
    claimedAt = Time::Scaled();
    game->RequestSave();
    message = Fill("{0} claimed {1} at {2}%.", worker->DisplayName(), Active()->Name, WorkSites::Percent(activeWork));
    return true;
}

bool ResearchSystem::IsClaimValid(const SettlerAgent* worker) const
{
    return worker && Active() && activeWorkerId == worker->SettlerId() && HasResearchTable();
}

// The result is true as long as the claim holds, whether or not the project was finished.
bool ResearchSystem::ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result)
{
    completed = false;
    result.clear();
    if (!IsClaimValid(worker)) return false;

    // For Hearthkeeping's 18 seconds, 4.5 seconds add 0.25. Negative time adds nothing.
    activeWork = Clamp01(activeWork + std::max(workSeconds, 0.0f) / ResearchDurationSeconds(activeProject));
    if (activeWork < 1) return true;
    completed = true;
    Discover(*worker, result);
    return true;
}

void ResearchSystem::Discover(SettlerAgent& worker, std::string& result)
{
    // Refers to the constant table, so it stays usable after activeProject is reset below.
    const ResearchDefinition& project = *Active();
    projectsCompleted = CappedSum(projectsCompleted, 1);
    // Must be set before the quests are called at the end, so that they find the discovery
    // completed.
    completedMask |= MaskOf(project.Id);
    activeProject = -1;
    activeWork = 0;
    activeWorkerId.clear();

    result = Fill("{0} discovered {1}. Permanent bonus: {2}.", worker.DisplayName(), project.Name, project.Bonus);
    worker.RecordMemory(Fill("Discovered {0}", project.Name),
                        "A long shift at the Research Table produced a permanent colony discovery.", 7);
    if (game->Chronicle)
        game->Chronicle->Record(
            Fill("{0} Discovered", project.Name),
            Fill("{0} completed the colony's research into {1}.", worker.DisplayName(), project.Name),
            ChronicleCategory::Building, true);
    if (game->Audio) game->Audio->PlayBuild();
    if (game->Quests) game->Quests->ReconcileProgress();
    game->RequestSave();
}

// Progress stays, so another resident can go on from the same share.
void ResearchSystem::ReleaseWork(const SettlerAgent* worker)
{
    if (game) WorkSites::Release(*game, activeWorkerId, worker);
}
}
