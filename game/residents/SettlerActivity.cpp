#include "engine/core/Time.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/DoingLooks.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

// What a resident is fit for, what it does and carries, and the reasons, for cards, rosters and labels.
namespace Vantreth
{
namespace
{
constexpr float MinimumHuntHealth = 45;
constexpr float MaximumRoutineWorkIllnessSeverity = 74;
constexpr float MaximumHuntIllnessSeverity = 54;

constexpr double PassiveActivityHoldSeconds = 0.85;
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
    if (IsOnExpedition()) return DisplayName() + " is not in the colony.";
    if (hunting && Record.Health < MinimumHuntHealth)
        return DisplayName() + " needs care and at least 45% health before hunting.";
    if (!hunting && Record.Health < MinimumRoutineWorkHealth)
        return DisplayName() + " is too badly hurt for work and needs Rest in Bed or medical care.";
    return DisplayName() + (hunting ? " is too sick to hunt safely and needs rest or treatment."
                                    : " is too sick for routine work and needs rest or treatment.");
}

bool SettlerAgent::CanPerformFamilyCare() const
{
    return !IsOnExpedition() && !HasCombatTarget() && !IsFieldDressing() && !CarriesDeliverableLoad(*this) &&
           Record.Health > 40 && (!IsIll() || Record.IllnessSeverity < 70);
}

bool SettlerAgent::CanJoinAmbientSocial() const
{
    const SettlerState& own = *state;
    const LabourSite* workplace = own.Workplace.StandingSite();
    const bool isOccupied = IsOnExpedition() || HasCombatTarget() || IsBuildingByOrder() || IsFieldDressing() ||
                            CarriesDeliverableLoad(*this) || own.Workplace.RoofPlanId ||
                            (workplace && workplace->IsLeftInPeace) || own.Way.IsWalk();
    const bool isResting = own.Rests(&ResidentPause::Effect::KeepsToItself);
    return CanSocialize() && !isOccupied && !isResting && Record.Health > 42 && Record.Hunger > 34 &&
           Record.Thirst > 34 && Record.Energy > 28 && Record.Warmth > 27 && (!IsIll() || Record.IllnessSeverity < 62);
}

// ---- What it does

bool SettlerAgent::HasCombatTarget() const { return state->CombatTarget || state->RaiderTarget; }
bool SettlerAgent::IsDown() const { return state->Pause.Is == ResidentPause::Kind::Down && state->Pause.IsOn(); }

WildlifeAgent* SettlerAgent::ActiveHuntTarget() const
{
    WildlifeAgent* target = state->CombatTarget;
    return target && !target->IsDefeated && !target->IsHostile() ? target : nullptr;
}

bool SettlerAgent::IsFieldDressing() const { return state->HarvestTarget; }
bool SettlerAgent::IsReturningCrop() const { return Record.CarriedFoodIsCrop && Record.CarriedGameFood > 0; }
PlacedBuilding* SettlerAgent::ConstructionTarget() const { return state->Workplace.Blueprint(); }

ResourceNode* SettlerAgent::GatherTarget() const
{
    const GatherJob* job = state->CurrentJob;
    return job ? job->Target.Get() : nullptr;
}

const SceneObject* SettlerAgent::WorkObject() const
{
    const SettlerState& own = *state;
    const auto objectOf = [](const Component* target) { return target ? &target->Object() : nullptr; };
    if (HasCombatTarget()) return own.RaiderTarget ? objectOf(own.RaiderTarget) : objectOf(own.CombatTarget);
    if (own.HarvestTarget) return objectOf(own.HarvestTarget);
    if (own.Workplace.RoofPlanId) return own.Game->World->RoofPlanModel(*own.Workplace.RoofPlanId);
    return own.Workplace.Building ? objectOf(own.Workplace.Building) : objectOf(GatherTarget());
}

bool SettlerAgent::IsResearchClaimActive() const
{
    const VantrethGame* game = state->Game;
    return state->Workplace.StandingSite() == &ResearchSite && game && game->Research &&
           game->Research->ActiveWorkerId() == SettlerId();
}

bool SettlerAgent::ShouldPresentFullStorageIdle() const
{
    const ColonyLogisticsSystem* stores = state->Game ? state->Game->Logistics.Get() : nullptr;
    if (!stores || WorkFocus() != SettlerWorkFocus::None || state->Game->CurrentLesson() != Lesson::Over) return false;
    const int capacity = stores->TotalCapacity();
    return stores->StockpileCount() > 0 && capacity > 0 && stores->TotalStored() >= capacity && !stores->IsHeapedUp();
}

const Activity& SettlerAgent::WhatItShows() const
{
    SettlerState& own = *state;
    // Whoever builds, fights, walks or sleeps with its load says that.
    const bool isBusy = own.Workplace.IsHeld() || own.Way.IsWalk() || HasCombatTarget() || IsOnExpedition();
    if (HasBlockedResourceDelivery() && !isBusy && !own.IsAtRest())
    {
        own.StorageNotice.Become(StorageActivity(FailureOfLoad(*this), KindOfLoad(*this)));
        return own.StorageNotice;
    }

    const double now = Time::Unscaled();
    const Activity& current = own.CurrentActivity;
    if (current.Text != own.PresentedActivity.Text && IsPassing(current))
    {
        if (current.Text != own.PendingPresentedActivity)
        {
            own.PendingPresentedActivity = current.Text;
            own.PendingPresentedActivitySince = now;
        }
        if (now - own.PendingPresentedActivitySince < PassiveActivityHoldSeconds) return own.PresentedActivity;
    }
    own.PresentedActivity = current;
    own.PendingPresentedActivity.clear();
    return own.PresentedActivity;
}

std::string SettlerAgent::PresentedActivity() const { return WhatItShows().Text; }

// In the order in which the ladder decides.
std::string SettlerAgent::WorkReadinessReason() const
{
    const SettlerState& own = *state;
    const VantrethGame& game = *own.Game;
    if (IsCaptured()) return "Captured by " + CapturedByFactionName();
    if (IsOnExpedition()) return "Away on expedition";
    if (own.RaiderTarget) return "Defending against faction attackers";
    if (own.CombatTarget)
        return own.CombatTarget->IsHostile() ? "Responding to immediate danger" : "Following a hunting order";
    if (IsFieldDressing() || CarriesDeliverableLoad(*this)) return "Returning carried supplies to storage";
    using enum ResidentWay::Purpose;
    const ResidentWay::Purpose walk = own.Way.Walk();
    const ResidentScheduleMode block = CurrentScheduleMode();
    const bool isBedtime = block == ResidentScheduleMode::Sleep || (block == ResidentScheduleMode::Unrestricted &&
                                                                    game.Atmosphere && game.Atmosphere->IsNight());
    const bool isPatient = own.KeepsToItsBed() || own.Bed.IsMedical;
    if ((isPatient || !isBedtime) && (IsSleeping() || walk == Bed)) return "Recovering in bed";
    if (own.Pause.IsOn()) return own.Pause.Means().Reason;
    if (walk == Bed) return ResidentPause::MeaningOf(ResidentPause::Kind::Sleep).Reason;
    if (walk == Hearth) return ResidentPause::MeaningOf(ResidentPause::Kind::Warmth).Reason;
    if (walk != None) return "Following a direct movement order";

    if (const PlacedBuilding* building = own.Workplace.Building)
        return own.Workplace.Site ? own.Workplace.Site->Assignment(game, *building)
                                  : "Assigned to building construction";
    if (own.Workplace.RoofPlanId) return "Assigned to roof construction";
    if (const ResourceNode* node = GatherTarget())
        return node->Kind() == ResourceKind::Wood ? "Assigned to gather wood" : "Assigned to gather stone";

    if (!CanAcceptRoutineWorkOrder()) return UnsafeWorkReason(false);
    if (Record.Hunger <= 24) return "Too hungry for safe work";
    if (Record.Thirst <= 22) return "Too thirsty for safe work";
    if (Record.Energy <= 22) return "Too tired for safe work";
    if (Record.Warmth <= 26) return "Too cold for safe work";

    if (block == ResidentScheduleMode::Sleep) return "Scheduled sleep block";
    if (block == ResidentScheduleMode::Recreation) return "Scheduled recreation block";
    if (block == ResidentScheduleMode::Work)
        return std::string(ShouldPresentFullStorageIdle() ? FullStorageActivity.Text
                                                          : "Ready for the highest-priority available job");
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

bool SettlerAgent::HasBlockedResourceDelivery() const { return FailureOfLoad(*this) != DeliveryFailureKind::None; }

bool SettlerAgent::IsCutOffFromStorage() const
{
    return FailureOfLoad(*this) == DeliveryFailureKind::Stockpile_Unreachable_Open_A_Gate_Or_Path;
}

std::string SettlerAgent::ResourceDeliveryFailureText() const { return StorageReason(FailureOfLoad(*this)); }

std::string SettlerAgent::BlockedLoadText() const
{
    std::string text;
    if (HasBlockedResourceDelivery()) RefuseForLoad(*this, text);
    return text;
}
}
