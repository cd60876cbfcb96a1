#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/RaiderAgent.h"
#include "game/frontier/WildlifeAgent.h"
#include "game/frontier/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/BeginnerTutorialSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/world/ResourceNode.h"
#include "game/world/RoofRoomSystem.h"

#include <algorithm>
#include <limits>

// What others can ask about a resident: words for how it feels, what it is fit for, why it does what it does. Nothing
// here changes anything.
namespace Vantreth
{
namespace
{
// The first row whose value is reached.
struct Word
{
    float From;
    const char* Text;
};
template <std::size_t Count>
const char* WordFor(float value, const Word (&words)[Count])
{
    for (const Word& word : words)
        if (value >= word.From) return word.Text;
    return words[Count - 1].Text;
}

constexpr Word ComfortWords[] = {
    {82, "At home"}, {62, "Comfortable"}, {40, "Bare necessities"}, {20, "Uncomfortable"}, {0, "Miserable"}};
constexpr Word SocialWords[] = {
    {82, "Connected"}, {60, "Socially steady"}, {38, "Needs company"}, {18, "Lonely"}, {0, "Isolated"}};
constexpr Word SafetyWords[] = {{82, "Secure"}, {60, "Protected"}, {38, "Watchful"}, {18, "Afraid"}, {0, "Terrified"}};
constexpr Word WarmthWords[] = {{78, "Cozy"}, {55, "Comfortable"}, {35, "Chilly"}, {16, "Cold"}, {0, "Freezing"}};
constexpr Word MoodWords[] = {{85, "Inspired"}, {68, "Content"}, {48, "Uneasy"}, {28, "Distressed"}, {0, "Miserable"}};

constexpr float MinimumRoutineWorkHealth = 26;
constexpr float MinimumHuntHealth = 45;
constexpr float MaximumRoutineWorkIllnessSeverity = 74;
constexpr float MaximumHuntIllnessSeverity = 54;

constexpr double PassiveActivityHoldSeconds = 0.85;
constexpr int FirstLessonlessStage = BeginnerTutorialSystem::CompleteStage;

const char* TextOf(DeliveryFailureKind failure)
{
    constexpr const char* Texts[] = {"", "Build A Completed Stockpile First", "Stockpile Filter Blocks This Resource",
                                     "Storage Full Upgrade Or Build Another Stockpile",
                                     "Stockpile Unreachable Open A Gate Or Path"};
    return RowOf(Texts, failure);
}

// Texts that often stand for a moment only, between two things that a resident does.
bool IsPassing(const std::string& activity)
{
    if (IsBlank(activity)) return true;
    const std::string lower = ToLower(activity);
    if (lower == "waiting") return true;
    constexpr const char* Beginnings[] = {"waiting ",        "seeking ",       "starting ",        "returning to ",
                                          "finished ",       "cannot sleep",   "exhausted",        "rested after",
                                          "waking rested",   "warm and ready", "family cared for", "perimeter secure",
                                          "no priority work"};
    return std::ranges::any_of(Beginnings, [&](const char* beginning) { return lower.starts_with(beginning); });
}
}

// ---- How it feels

std::string SettlerAgent::ComfortStatus() const { return WordFor(Comfort(), ComfortWords); }
std::string SettlerAgent::SocialStatus() const { return WordFor(SocialNeed(), SocialWords); }
std::string SettlerAgent::SafetyStatus() const { return WordFor(Safety(), SafetyWords); }
std::string SettlerAgent::WarmthStatus() const { return WordFor(Record.Warmth, WarmthWords); }
std::string SettlerAgent::MoodName() const { return WordFor(MoodScore(), MoodWords); }

std::string SettlerAgent::LifeQualitySummary() const
{
    return Fill("Comfort {0}% {1}  -  Social {2}% {3}  -  Safety {4}% {5}", RoundToInt(Comfort()), ComfortStatus(),
                RoundToInt(SocialNeed()), SocialStatus(), RoundToInt(Safety()), SafetyStatus());
}

std::string SettlerAgent::HealthCondition() const
{
    if (Record.Health <= 20) return "Critical injuries";
    if (Record.Health <= 42) return "Serious injuries";
    if (Record.Health < 70) return "Recovering from injuries";
    if (!IsIll()) return HasIllnessProtection() ? "Healthy - clinic protected" : "Healthy";
    return (Record.IllnessSeverity < 35   ? "Mild "
            : Record.IllnessSeverity < 70 ? "Sick - "
                                          : "Severe ") +
           IllnessName();
}

bool SettlerAgent::HasIllnessProtection() const { return !IsIll() && Time::Utc() < Record.IllnessProtectionEndsUnix; }

int SettlerAgent::IllnessProtectionRemainingSeconds() const
{
    if (!HasIllnessProtection()) return 0;
    return static_cast<int>(std::min<std::int64_t>(CappedTimeDifference(Record.IllnessProtectionEndsUnix, Time::Utc()),
                                                   std::numeric_limits<int>::max()));
}

std::string SettlerAgent::IllnessName() const
{
    constexpr const char* Names[] = {"Healthy", "Exposure Chill", "Fever", "Wound Infection"};
    return RowOf(Names, Record.Illness);
}

float SettlerAgent::MoodScore() const
{
    const SettlerSaveData& own = Record;
    float score = 0.24f * own.Happiness + 0.12f * own.Health + 0.11f * own.Hunger + 0.11f * own.Thirst +
                  0.08f * own.Energy + 0.07f * own.Warmth + 0.05f * own.Trust + 0.08f * own.Comfort +
                  0.07f * own.SocialNeed + 0.07f * own.Safety + MemoryMoodModifier();
    if (const VantrethGame* game = state->Game)
    {
        if (game->Relationships) score += game->Relationships->GetConnectionMoodModifier(*this);
        if (game->IsResidentHoused(this)) score += 2;
        if (game->RoofRooms && game->RoofRooms->IsEnclosedAt(Object().Position())) score += 3;
    }
    if (IsIll()) score -= 5 + 17 * Clamp01(own.IllnessSeverity / 100);
    return std::clamp(score, 0.0f, 100.0f);
}

std::string SettlerAgent::MoodReasonSummary() const
{
    const VantrethGame* game = state->Game;
    std::vector<std::string> reasons;
    if (IsIll()) reasons.push_back(HealthCondition());
    if (game && !game->IsResidentHoused(this)) reasons.emplace_back("no shelter bed");
    const struct
    {
        float Need;
        float Below;
        const char* Reason;
    } lacks[] = {
        {Record.Warmth, 45, "cold"},           {Record.Thirst, 38, "thirsty"},      {Record.Hunger, 38, "hungry"},
        {Record.Energy, 35, "exhausted"},      {Record.Safety, 34, "feels unsafe"}, {Record.SocialNeed, 34, "lonely"},
        {Record.Comfort, 34, "uncomfortable"},
    };
    for (const auto& lack : lacks)
        if (lack.Need < lack.Below) reasons.emplace_back(lack.Reason);

    if (reasons.size() > 1) return reasons[0] + " and " + reasons[1];
    if (!reasons.empty()) return reasons[0];
    if (std::string memory = RecentMemoryMoodReason(); !memory.empty()) return memory;
    if (game && game->Relationships)
        if (std::string company = game->Relationships->GetConnectionMoodReason(*this); !IsBlank(company))
            return company;
    return Record.Happiness >= 85 ? "high spirits" : "needs are steady";
}

// ---- What it is fit for

bool SettlerAgent::IsOnExpedition() const { return state->IsOnExpedition || Record.IsCaptured; }

bool SettlerAgent::CanSafelyPerformRoutineWork(float health, bool isIll, float illnessSeverity)
{
    return health >= MinimumRoutineWorkHealth && (!isIll || illnessSeverity <= MaximumRoutineWorkIllnessSeverity);
}

bool SettlerAgent::CanSafelyHunt(float health, bool isIll, float illnessSeverity)
{
    return health >= MinimumHuntHealth && (!isIll || illnessSeverity <= MaximumHuntIllnessSeverity);
}

bool SettlerAgent::CanAcceptRoutineWorkOrder() const
{
    return !IsOnExpedition() && CanSafelyPerformRoutineWork(Record.Health, IsIll(), Record.IllnessSeverity);
}

bool SettlerAgent::CanAcceptHuntOrder() const
{
    return !IsOnExpedition() && CanSafelyHunt(Record.Health, IsIll(), Record.IllnessSeverity);
}

std::string SettlerAgent::UnsafeWorkReason(bool hunting) const
{
    if (hunting && Record.Health < MinimumHuntHealth)
        return DisplayName() + " needs care and at least 45% health before hunting.";
    if (!hunting && Record.Health < MinimumRoutineWorkHealth)
        return DisplayName() + " is too badly hurt for work and needs Rest in Bed or medical care.";
    if (IsIll())
        return DisplayName() + (hunting ? " is too sick to hunt safely and needs rest or treatment."
                                        : " is too sick for routine work and needs rest or treatment.");
    return DisplayName() + " needs recovery before taking that order.";
}

bool SettlerAgent::CanPerformFamilyCare() const
{
    return !IsOnExpedition() && !HasCombatTarget() && !IsFieldDressing() && !CarriesLoad() && Record.Health > 40 &&
           (!IsIll() || Record.IllnessSeverity < 70);
}

bool SettlerAgent::CanJoinAmbientSocial() const
{
    const double now = Time::Scaled();
    const SettlerState& own = *state;
    const bool isOccupied = IsOnExpedition() || HasCombatTarget() || IsFieldDressing() || CarriesLoad() ||
                            own.RoofPlanId || own.Farm.Target || own.Well.Target || own.ManualMove;
    const bool isResting = std::max({own.SocialUntil, own.FamilyCareUntil, own.SleepingUntil, own.WarmingUntil}) > now;
    return CanSocialize() && !isOccupied && !isResting && Record.Health > 42 && Record.Hunger > 34 &&
           Record.Thirst > 34 && Record.Energy > 28 && Record.Warmth > 27 && (!IsIll() || Record.IllnessSeverity < 62);
}

// ---- What it does

bool SettlerAgent::HasCombatTarget() const { return state->CombatTarget || state->RaiderTarget; }

WildlifeAgent* SettlerAgent::ActiveHuntTarget() const
{
    WildlifeAgent* target = state->CombatTarget;
    return target && !target->IsDefeated && !target->IsHostile() ? target : nullptr;
}

bool SettlerAgent::IsFieldDressing() const { return state->HarvestTarget; }
bool SettlerAgent::IsReturningGame() const { return state->Food.IsUnderWay && Record.CarriedGameFood > 0; }
bool SettlerAgent::IsReturningCrop() const { return Record.CarriedFoodIsCrop && Record.CarriedGameFood > 0; }
bool SettlerAgent::IsReturningResource() const
{
    return state->Resource.IsUnderWay && Record.CarriedResourceAmount > 0;
}
bool SettlerAgent::IsBuildingRoof() const { return state->RoofPlanId.has_value(); }
PlacedBuilding* SettlerAgent::ConstructionTarget() const { return state->Construction.Target; }

ResourceNode* SettlerAgent::GatherTarget() const
{
    const GatherJob* job = state->CurrentJob;
    return job ? job->Target.Get() : nullptr;
}

bool SettlerAgent::IsResearchClaimActive() const
{
    const VantrethGame* game = state->Game;
    return state->Research.Target && game && game->Research && game->Research->ActiveWorkerId() == SettlerId();
}

bool SettlerAgent::ShouldPresentFullStorageIdle() const
{
    const ColonyLogisticsSystem* stores = state->Game ? state->Game->Logistics.Get() : nullptr;
    if (WorkFocus() != SettlerWorkFocus::None || TutorialStage() < FirstLessonlessStage || !stores) return false;
    const int capacity = stores->TotalCapacity();
    return stores->StockpileCount() > 0 && capacity > 0 && stores->TotalStored() >= capacity;
}

std::string SettlerAgent::PresentedActivity() const
{
    if (HasBlockedResourceDelivery()) return ResourceDeliveryFailureText();

    SettlerState& own = *state;
    const double now = Time::Unscaled();
    const std::string current = IsBlank(own.CurrentActivity) ? "Waiting" : Trim(own.CurrentActivity);
    if (current != own.PresentedActivity && !own.PresentedActivity.empty() && IsPassing(current))
    {
        if (current != own.PendingPresentedActivity)
        {
            own.PendingPresentedActivity = current;
            own.PendingPresentedActivitySince = now;
        }
        if (now - own.PendingPresentedActivitySince < PassiveActivityHoldSeconds) return own.PresentedActivity;
    }
    own.PresentedActivity = current;
    own.PendingPresentedActivity.clear();
    return own.PresentedActivity;
}

// In the order in which the ladder decides.
std::string SettlerAgent::WorkReadinessReason() const
{
    const SettlerState& own = *state;
    const VantrethGame& game = *own.Game;
    const double now = Time::Scaled();
    if (IsCaptured()) return "Captured by " + CapturedByFactionName();
    if (IsOnExpedition()) return "Away on expedition";
    if (own.RaiderTarget) return "Defending against faction attackers";
    if (own.CombatTarget)
        return own.CombatTarget->IsHostile() ? "Responding to immediate danger" : "Following a hunting order";
    if (IsFieldDressing() || CarriesLoad()) return "Returning carried supplies to storage";
    if (own.FamilyCareUntil > now) return "Providing direct care for a young family member";
    if (own.ManualMove && !own.SeekingSleep && !own.SeekingWarmth) return "Following a direct movement order";
    if (own.SocialUntil > now) return "In a social interaction";
    if (own.SleepingUntil > now || own.SeekingSleep) return "Resting during the scheduled sleep block";
    if (own.WarmingUntil > now || own.SeekingWarmth) return "Recovering warmth before work";
    if (own.BreakUntil > now) return "Taking a needs or recreation break";

    if (own.Construction.Target) return "Assigned to building construction";
    if (const PlacedBuilding* plot = own.Farm.Target)
        return plot->Data && plot->Data->FarmStage == FarmPlotStage::ReadyToHarvest
                   ? "Assigned to harvest a mature farm plot"
                   : "Assigned to plant a farm plot";
    if (own.Workshop.Target)
        return game.Production ? "Assigned to Workshop: " + game.Production->ActiveRecipeName()
                               : "Assigned to Workshop crafting";
    if (own.Research.Target)
        return game.Research ? "Researching " + game.Research->ActiveProjectName() : "Assigned to the Research Table";
    if (own.Kitchen.Target)
        return game.Cooking ? "Assigned to Kitchen: " + game.Cooking->ActiveMenuName() : "Assigned to Kitchen cooking";
    if (const PlacedBuilding* site = own.Extraction.Target)
        return site->Kind() == BuildingKind::LumberCamp ? "Assigned to a Lumber Camp shift"
                                                        : "Assigned to a Stone Quarry shift";
    if (own.Well.Target) return "Assigned to draw and deliver clean water";
    if (own.RoofPlanId) return "Assigned to roof construction";
    if (const ResourceNode* node = GatherTarget())
        return node->Kind() == ResourceKind::Wood ? "Assigned to gather wood" : "Assigned to gather stone";

    if (!CanAcceptRoutineWorkOrder()) return UnsafeWorkReason(false);
    if (Record.Hunger <= 24) return "Too hungry for safe work";
    if (Record.Thirst <= 22) return "Too thirsty for safe work";
    if (Record.Energy <= 22) return "Too tired for safe work";
    if (Record.Warmth <= 26) return "Too cold for safe work";

    const ResidentScheduleMode block = CurrentScheduleMode();
    if (block == ResidentScheduleMode::Sleep) return "Scheduled sleep block";
    if (block == ResidentScheduleMode::Recreation) return "Scheduled recreation block";
    if (block == ResidentScheduleMode::Work)
        return ShouldPresentFullStorageIdle() ? "Storage full - tap STORAGE"
                                              : "Ready for the highest-priority available job";
    if (WorkFocus() == SettlerWorkFocus::None) return "Unrestricted and waiting for an available task";
    return Fill("Continuing {0} duty", DutyName(WorkFocus()));
}

// ---- What it carries

std::string SettlerAgent::CarriedGameName() const
{
    if (!IsBlank(Record.CarriedGameName)) return Record.CarriedGameName;
    return IsReturningCrop() ? "farm harvest" : "wild game";
}

std::string SettlerAgent::CarriedResourceSummary() const
{
    if (CarriedResourceAmount() <= 0) return Fill("Empty - capacity {0}", ResourceCarryCapacity());
    return Fill("{0}/{1} {2}", CarriedResourceAmount(), ResourceCarryCapacity(),
                ColonyLogisticsSystem::ShortName(CarriedResourceKind()));
}

bool SettlerAgent::HasBlockedResourceDelivery() const
{
    return CarriedResourceAmount() > 0 && state->Resource.Failure != DeliveryFailureKind::None;
}

std::string SettlerAgent::ResourceDeliveryFailureText() const { return TextOf(state->Resource.Failure); }
std::string SettlerAgent::GameDeliveryFailureText() const
{
    return state->Food.Failure == DeliveryFailureKind::None ? "storage route blocked" : TextOf(state->Food.Failure);
}

// ---- Who it is

std::string SettlerAgent::LineageSummary() const
{
    if (Generation() <= 0) return "Founding generation";
    const auto nameOf = [this](const std::string& parentId) -> std::string {
        if (IsBlank(parentId)) return "the colony";
        if (const VantrethGame* game = state->Game)
            for (const Handle<SettlerAgent>& resident : game->Settlers())
                if (resident && resident->SettlerId() == parentId) return resident->DisplayName();
        return parentId == "ada" ? "Ada" : parentId == "rowan" ? "Rowan" : "the colony";
    };
    return Fill("Generation {0}  -  child of {1} and {2}", Generation(), nameOf(Record.ParentOneId),
                nameOf(Record.ParentTwoId));
}

std::string SettlerAgent::AppearanceSummary() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->AppearanceSummary() : "A distinct frontier look";
}

std::string SettlerAgent::PortraitIdentitySummary() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->PortraitIdentitySummary() : "Unique frontier resident";
}

// ---- Where it is seen

bool SettlerAgent::IsSleeping() const { return Time::Scaled() < state->SleepingUntil; }

bool SettlerAgent::IsSleepingInAssignedShelter() const
{
    return IsSleeping() && state->SleepSheltered && !state->SleepInRoofRoom && !state->SleepOnBedroll;
}

Vector3 SettlerAgent::SelectionPresentationWorldPosition() const
{
    return Object().Position() + (IsSleeping() ? state->SleepVisualOffsetWorld : Vector3(0));
}

Vector3 SettlerAgent::InteractionPresentationWorldPosition() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->InteractionWorldPosition() : SelectionPresentationWorldPosition();
}

Vector3 SettlerAgent::StatusLabelAnchor() const
{
    constexpr float HeadClearance = 0.36f;
    const SettlerVisualRig* rig = VisualRig();
    return SelectionPresentationWorldPosition() + Vector3(0, rig ? rig->WorldHeight() + HeadClearance : 1.33f, 0);
}

Vector3 SettlerAgent::SleepVisualOffsetLocal() const
{
    return Object().DirectionToLocal(state->SleepVisualOffsetWorld);
}

bool SettlerAgent::IsTraversingPath() const
{
    return state->PathIndex < state->Path.size() && Time::Scale() > 0 && !IsOnExpedition() && !IsSleeping();
}

bool SettlerAgent::IsAttackPresentationActive() const { return Time::Scaled() < state->CombatAttackPresentationUntil; }

float SettlerAgent::NaturalHarvestCycleProgress() const
{
    constexpr float GatherDuration = 2.75f;
    const std::string& activity = CurrentActivity();
    if (!GatherTarget() || (activity != "Chopping wood" && activity != "Mining stone")) return 0;
    return Clamp01(state->GatherTimer / GatherDuration);
}

float SettlerAgent::NaturalHarvestImpactAge() const
{
    return static_cast<float>(std::max(0.0, Time::Scaled() - state->LastNaturalHarvestImpactAt));
}
}
