#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/economy/DeliveryFailureKind.h"
#include "game/world/GridPosition.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What a resident is about at this moment: ways, claims, timers. Nothing of it is saved. Only the resident's own source
// files read it, in residents/ and appearance/.
//
// A time is a reading of the scaled clock at which something ends or falls due, unless it says otherwise.
namespace Vantreth
{
class PlacedBuilding;
class RaiderAgent;
class ResidentStatusLabel;
class SettlerAgent;
class VantrethGame;
class WildlifeAgent;
class WildlifeCarcass;
struct GatherJob;
struct LabourSite;

// An activity that is set in every frame, but composed only when something in it has changed. The key holds all that
// can change. Whoever composes gets the old text to write over.
struct ComposedText
{
    template <class Compose>
    const std::string& For(std::int64_t newKey, const Compose& compose)
    {
        if (newKey != key) compose(text);
        key = newKey;
        return text;
    }
    void Forget() { key = -1; }

private:
    std::int64_t key = -1;
    std::string text;
};

// The one place where it works, claimed from the system that owns it: a workplace, a blueprint or a planned roof.
struct WorkplaceClaim
{
    // None for a blueprint and for a roof. Stays when the building is demolished under its worker, until the claim has
    // been given back: nobody else could ever take that work.
    const LabourSite* Site = nullptr;
    Handle<PlacedBuilding> Building;
    std::optional<int> RoofPlanId;
    double NextPathTime = 0;
    std::string TravelText;
    ComposedText WorkText;

    bool IsHeld() const { return Building || RoofPlanId; }
    PlacedBuilding* Blueprint() const { return Site ? nullptr : Building.Get(); }
    // The building, if it is such a workplace.
    PlacedBuilding* At(const LabourSite& site) const { return Site == &site ? Building.Get() : nullptr; }

    // Whatever was held before must have been given back. What it is now is set afterwards.
    void Begin(double nextPathTime);
    void End();
};

// A load on its way to a stockpile, or held because none takes it.
struct Delivery
{
    bool IsUnderWay = false;
    std::optional<GridPosition> Destination;
    Handle<PlacedBuilding> Stockpile;
    DeliveryFailureKind Failure = DeliveryFailureKind::None;
    std::string TravelText;
    ComposedText HeldText;

    void EndTrip();
};

struct SettlerState
{
    static SettlerState& Of(const SettlerAgent& resident);

    Handle<VantrethGame> Game;
    std::string CurrentActivity = "Waiting";
    // Why some work cannot begin. Kept, since it is asked in every frame.
    std::string Refusal;

    // ---- The way: points to walk to, and which of them is next
    std::vector<Vector3> Path;
    std::size_t PathIndex = 0;
    // The player has sent it there.
    bool ManualMove = false;
    // It leads to an opponent, and to nothing else once the fight is over.
    bool IsChase = false;
    bool IsWayBack = false;
    // It stands still, wherever it was going and whatever for.
    void EndWalk();

    // ---- Claims
    Handle<GatherJob> CurrentJob;
    // The tree or stone of its duty that a break or a talk has taken it away from. Its next search for work goes on
    // there, unless somebody else has it by then.
    Handle<GatherJob> InterruptedJob;
    std::optional<GridPosition> ResourceWorkGrid;
    WorkplaceClaim Workplace;
    Handle<WildlifeCarcass> HarvestTarget;
    double NextHarvestPathTime = 0;
    ComposedText DressingText;

    // ---- Gathering
    // Seconds into the swing.
    float GatherTimer = 0;
    double LastNaturalHarvestImpactAt = -100;

    // ---- Fighting
    Handle<WildlifeAgent> CombatTarget;
    Handle<RaiderAgent> RaiderTarget;
    double NextCombatPathTime = 0;
    double NextAttackTime = 0;
    double CombatAttackPresentationUntil = 0;
    // Where it was when the fight began, and when it last fought. Nobody idles where a fight has ended.
    std::optional<GridPosition> CalledFrom;
    double LastFightTime = -100;
    // It was called against predators, and goes from one to the next.
    bool IsRallied = false;
    double NextRallyTime = 0;
    // In the middle of its own blow.
    bool IsStriking = false;

    // ---- Loads: what is carried stands in the record
    Delivery Food;
    Delivery Resource;

    // ---- Company
    double NextSocialTime = 0;
    double SocialUntil = 0;
    // That is no talk: it lies hurt on the ground.
    bool IsDown = false;
    double FamilyCareUntil = 0;
    std::string FamilyCareActivity;

    // ---- Needs, rest, breaks, warmth
    double NextJobCheck = 0;
    // When it looks anew for what its own body waits for: water, food, a home.
    double NextErrandCheck = 0;
    double BreakUntil = 0;
    // Also in bed.
    bool MedicalRecoveryBreak = false;
    // It was severely ill, and rests until it is well or accepts an order.
    bool MustGetWell = false;
    double WarmingUntil = 0;
    double SleepingUntil = 0;
    double NextWarmthDecision = 0;
    double NextSleepDecision = 0;
    double NextRequiredBreak = 0;
    double NextAutomaticMeal = 0;
    double NextAutomaticDrink = 0;
    double NextNeedsSave = 0;
    double NextIllnessCheck = 0;
    bool SeekingWarmth = false;
    bool SeekingSleep = false;
    bool ColdAlerted = false;
    bool IsOnExpedition = false;

    // ---- Asleep: where the body lies beside where the resident stands
    Vector3 SleepVisualOffsetWorld{0, 0, 0};
    bool SleepSheltered = false;
    bool SleepInRoofRoom = false;
    bool SleepOnBedroll = false;
    bool ScheduledSleepActive = false;
    bool HasSleptThisNight = false;

    // ---- Routine: -1 for none
    int LastScheduleSlot = -1;
    int CompletedSleepSlot = -1;
    int CompletedRecreationSlot = -1;
    double PlayerCommandOverrideUntil = 0;

    // ---- Keeping distance
    double NextResidentSeparationTime = 0;
    Vector3 ResidentSeparationVelocity{0, 0, 0};

    // ---- Trait
    std::string TraitName;
    std::string TraitBonus;
    float WoodWorkMultiplier = 1;
    float StoneWorkMultiplier = 1;
    float MovementMultiplier = 1;
    float CombatMultiplier = 1;
    float NeedsDrainMultiplier = 1;
    float SocialBondMultiplier = 1;

    // ---- The activity as it is shown. The time is a reading of the real clock
    std::string PresentedActivity = "Waiting";
    std::string PendingPresentedActivity;
    double PendingPresentedActivitySince = -100;

    // ---- How it is seen. The time is a reading of the real clock
    Handle<ResidentStatusLabel> StatusLabel;
    Handle<SceneObject> StowedBow, StowedSword, Armor;
    bool IsSelected = false;
    double NextSelectedActivityRefresh = 0;
};
}
