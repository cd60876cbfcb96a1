#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/economy/DeliveryFailureKind.h"
#include "game/residents/Activity.h"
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
class ResourceNode;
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
    // Its kind of workplace, while the building stands.
    const LabourSite* StandingSite() const { return Building ? Site : nullptr; }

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

// Where it goes, and what for.
struct ResidentWay
{
    enum class Purpose
    {
        None,
        // ---- At its end waits its work, its load or its opponent
        Work,
        Chase,
        // To others who have nothing to do. Any work ends it.
        Company,
        // ---- The walk is all that it does
        Order,
        Bed,
        Hearth,
        Back,
        Aside
    };
    std::vector<Vector3> Points;
    std::size_t Next = 0;
    Purpose For = Purpose::None;
    // The walk that a chase or a load has taken the place of. Whoever was on it decides anew afterwards.
    Purpose Before = Purpose::None;

    bool IsUnderWay() const { return Next < Points.size(); }
    Purpose Walk() const { return For >= Purpose::Order ? For : Before; }
    bool IsWalk() const { return Walk() != Purpose::None; }
    bool IsChase() const { return For == Purpose::Chase; }

    // Whoever fills the points sets what for.
    void Begin(Purpose purpose);
    // It gets no further, and finds out by itself what that means for where it was going.
    void Stop() { Points.clear(); }
    // It stands still, wherever it was going and whatever for.
    void End();
};

// What it rests from its work for.
struct ResidentPause
{
    enum class Kind
    {
        None,
        Talk,
        // It lies hurt on the ground.
        Down,
        Break,
        MedicalBreak,
        Sleep,
        Warmth,
        FamilyCare,
        Count
    };
    // What a kind is good for while it lasts.
    struct Effect
    {
        bool SavesEnergy;
        bool Comforts;
        bool Cures;
        bool KeepsToItself;
        const char* Reason;
    };
    Kind Is = Kind::None;
    double Until = 0;
    Activity Says;

    bool IsCompany() const { return Is == Kind::Talk || Is == Kind::Down; }
    bool IsBreak() const { return Is == Kind::Break || Is == Kind::MedicalBreak; }
    bool IsOn() const;
    static const Effect& MeaningOf(Kind kind);
    const Effect& Means() const { return MeaningOf(Is); }
};

// How it sleeps, from its way to bed on.
struct ResidentBed
{
    bool IsBedroll = false;
    bool EndsWithItsBlock = false;
    // The ill and the wounded recover in it.
    bool IsMedical = false;
    // Where the body lies beside where the resident stands.
    Vector3 BodyOffset{0, 0, 0};
};

// What the player has told it to do. It goes back to that after a talk, a fight or a night, until it is done. A tree or
// a stone is a duty instead, and stands on the board.
struct ResidentOrder
{
    enum class Kind
    {
        None,
        Build,
        Roof,
        Hunt,
        DressGame,
        Walk
    };
    Kind Is = Kind::None;
    Handle<PlacedBuilding> Plan = nullptr;
    Handle<WildlifeAgent> Animal = nullptr;
    Handle<WildlifeCarcass> Carcass = nullptr;
    // Of the planned roof, or where to go.
    GridPosition Tile{};
};

struct SettlerState
{
    static SettlerState& Of(const SettlerAgent& resident);

    Handle<VantrethGame> Game;
    Activity CurrentActivity;
    void Does(const Saying& saying) { CurrentActivity.Become(saying); }
    void Does(Doing doing, std::string_view text) { Does({doing, text}); }
    void GoesTo(Doing doing, std::string_view text) { Does({doing, text, true}); }
    // Why some work cannot begin. Kept, since it is asked in every frame.
    Saying Refusal;

    ResidentWay Way;

    // ---- Rest
    ResidentPause Pause;
    // The break below a talk or a child's care. Its time goes on.
    ResidentPause Interrupted;
    ResidentBed Bed;
    // Whether any of its pauses does that.
    bool Rests(bool ResidentPause::Effect::*so) const;
    bool IsAtRest() const { return Pause.IsOn() || Interrupted.IsOn(); }
    void Begin(ResidentPause::Kind kind, double seconds, Activity activity);
    // Back to the break below it.
    void EndPause();
    // A talk or a child's care above it goes on.
    void EndBreak();
    void EndPauses();

    ResidentOrder Order;
    // It is done, or can't be done. The routine takes over at once.
    void EndOrder();
    void EndWalkOrder();

    // ---- Claims
    Handle<GatherJob> CurrentJob;
    // It has chosen this one itself, and goes on there after a break, unless somebody else has it by then.
    Handle<ResourceNode> LeftTree;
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
    // When it goes to wait elsewhere.
    double NextMeetingTime = 0;
    // For a while, since the player wants it here. Or it would look like a refusal.
    void StayHere();

    // ---- Needs, rest, breaks, warmth
    double NextJobCheck = 0;
    // When it looks anew for what its own body waits for: water, food, a home.
    double NextErrandCheck = 0;
    // When whoever stays between houses looks anew whether it can leave.
    double NextGapCheck = 0;
    // It was severely ill, and rests until it is well or accepts an order.
    bool MustGetWell = false;
    // The player has sent it, and since then it has neither slept through nor accepted an order.
    bool IsSentToBed = false;
    bool KeepsToItsBed() const { return MustGetWell || IsSentToBed; }
    double NextWarmthDecision = 0;
    double NextSleepDecision = 0;
    double NextRequiredBreak = 0;
    double NextAutomaticMeal = 0;
    double NextAutomaticDrink = 0;
    double NextNeedsSave = 0;
    double NextIllnessCheck = 0;
    bool ColdAlerted = false;
    bool IsOnExpedition = false;

    // ---- Routine: -1 for none
    bool HasSleptThisNight = false;
    int LastScheduleSlot = -1;
    int CompletedSleepSlot = -1;
    int CompletedRecreationSlot = -1;
    double RoutineWaitsUntil = 0;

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
    Activity PresentedActivity;
    Activity StorageNotice;
    std::string PendingPresentedActivity;
    double PendingPresentedActivitySince = -100;

    // ---- How it is seen. The time is a reading of the real clock
    Handle<ResidentStatusLabel> StatusLabel;
    Handle<SceneObject> StowedBow, StowedSword, Armor;
    bool IsSelected = false;
    double NextSelectedActivityRefresh = 0;
};
}
