#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerCombat.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkChoice.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/ResourceNode.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// What a resident does in this frame. It has one way and one pause, but it may have an order, a workplace, an opponent
// and a load at once, and the first rung that applies decides. A state that ends writes its closing text and lets the
// resident go on down the ladder in the same frame.
namespace Vantreth
{
namespace
{
constexpr double SearchSeconds = 0.45;
constexpr double FailedPlanSeconds = 0.75;
constexpr double ArrivedSleepSeconds = 24;
}

struct SettlerLadder
{
    explicit SettlerLadder(SettlerAgent& resident)
        : resident(resident), state(SettlerState::Of(resident)), record(resident.Record), game(*state.Game)
    {}

    void Step();

private:
    // Each answers whether it has taken this frame.
    bool EnjoyCompany();
    bool Sleep();
    bool WarmUp();
    bool TakeBreak();
    bool SeekRest();
    bool ShareWhatIsShort();
    bool Recover();
    bool RunErrand();
    bool SeekRequiredBreak();
    bool FightOrDeliver();
    bool Deliver();
    bool CareForFamily();
    bool FollowMoveOrder();
    Saying WalkActivity() const;
    bool LeaveBuilding();
    bool LeaveGap();
    bool IsAllItLivesOnBehind(const Vector3& outside) const;
    bool FollowRoutine() { return !cannotWait && !isProtected && TryApplyScheduledBlock(); }
    bool TryApplyScheduledBlock();
    bool YieldToFirstShelter();
    bool WorkAtSite();
    void Gather(GatherJob& job);
    void LeaveTree();
    void GiveUpGathering(const char* activity);
    bool IsDuty(ResourceKind kind) const;
    void LookForWork();
    void LookForWorkAfterHours(SettlerWorkChoice& choice);

    bool IsFree() const
    {
        return !resident.HasCombatTarget() && !state.HarvestTarget && !CarriesDeliverableLoad(resident) &&
               !state.Way.IsWalk();
    }
    bool IsWorkingTime() const
    {
        return mode == ResidentScheduleMode::Work || mode == ResidentScheduleMode::Unrestricted;
    }
    // And takes no break before it is there.
    bool IsOnItsWayToRest() const
    {
        using enum ResidentWay::Purpose;
        const ResidentWay::Purpose walk = state.Way.Walk();
        return walk == Bed || walk == Hearth || walk == Back || walk == Aside ||
               (state.Way.For == Company && state.Way.IsUnderWay());
    }
    bool IsHoused() const
    {
        return game.Residents->IsResidentShelterHoused(&resident) || game.Residents->IsResidentHoused(&resident);
    }
    bool IsBesideItsBed() const;
    // When the colony was closed.
    bool WasInBedToGetWell() const;
    bool IsCovered() const;
    // A lesson, or its own body, waits for what it builds or fetches. Neither its routine nor a break comes before
    // that.
    bool CannotWait() const;
    bool IsOnErrand() const;
    // Of health, a second.
    float Healing(bool isMedical, bool isCovered) const;
    // Back to its duty, or this.
    void Resume(const Saying& otherwise);
    void Arrive();

    void Raise(float& need, float perSecond) const { need = std::clamp(need + perSecond * step, 0.0f, 100.0f); }

    SettlerAgent& resident;
    SettlerState& state;
    SettlerSaveData& record;
    VantrethGame& game;

    const double now = Time::Scaled();
    const float step = static_cast<float>(Time::ScaledStep());
    const int slot = resident.CurrentScheduleSlot();
    const ResidentScheduleMode mode = resident.GetScheduleBlock(slot);
    const Lesson lesson = game.CurrentLesson();
    const bool cannotWait = CannotWait();
    // A fresh order of the player goes before the routine.
    const bool isProtected = now < state.RoutineWaitsUntil;
};

void SettlerAgent::OnUpdate()
{
    if (!state->Game || !state->Game->BootstrapComplete()) return;

    SettlerWalk walk(*this);
    walk.ApplyResidentSeparation();
    walk.ConformToTerrainSurface();
    SettlerBody body(*this);
    body.UpdateNeeds();
    body.UpdateIllness();
    SettlerPresentation presentation(*this);
    presentation.RefreshHealthVisual(false);
    presentation.RefreshSelectedActivityVisual(false);
    presentation.RefreshWorldStatusVisibility();

    SettlerLadder(*this).Step();
}

void SettlerLadder::Step()
{
    if (slot != state.LastScheduleSlot)
    {
        if (state.LastScheduleSlot < 0 && WasInBedToGetWell()) state.MustGetWell = true;
        state.LastScheduleSlot = slot;
        state.CompletedSleepSlot = -1;
        state.CompletedRecreationSlot = -1;
    }

    // Nobody goes on resting in a wall. Sleepers lie in their beds, wherever they have come from.
    if (state.IsAtRest() && !resident.IsSleeping() && state.Pause.Is != ResidentPause::Kind::Down && LeaveBuilding())
        return;
    if (EnjoyCompany()) return;
    if (!game.Atmosphere || !game.Atmosphere->IsNight()) state.HasSleptThisNight = false;
    // Somebody else may have won the fight. Nothing that comes next may follow the rest of the chase.
    if (state.Way.IsChase() && !resident.HasCombatTarget()) state.Way.Stop();
    if (Sleep() || WarmUp() || TakeBreak()) return;
    if (state.IsRallied && !cannotWait) SettlerCombat(resident).GoForNextPredator();
    if (SeekRest() || SeekRequiredBreak()) return;
    if (FightOrDeliver() || CareForFamily() || FollowMoveOrder()) return;
    if (LeaveBuilding() || FollowRoutine()) return;
    if (YieldToFirstShelter() || WorkAtSite()) return;

    // Nothing more goes into full hands.
    if (state.CurrentJob && CarriesLoad(resident)) LeaveTree();
    if (GatherJob* job = state.CurrentJob) Gather(*job);
    else LookForWork();
}

bool SettlerLadder::CannotWait() const
{
    if (!game.Buildings) return false;
    if (lesson > Lesson::Shelter) return IsOnErrand();
    if (lesson == Lesson::Storage) return game.Buildings->HasPendingConstruction(BuildingKind::Stockpile);
    return lesson == Lesson::Shelter && game.Buildings->HasPendingConstruction(BuildingKind::Shelter);
}

bool SettlerLadder::IsOnErrand() const
{
    const WorkplaceClaim& claim = state.Workplace;
    if (const PlacedBuilding* site = claim.Blueprint()) return site->Kind() == BuildingKind::Shelter && !IsHoused();
    const LabourSite* site = claim.StandingSite();
    return site && (site->Goods == ResourceKind::Water || site->Goods == ResourceKind::Food) &&
           SettlerWorkChoice(resident).LacksFoodOrWater();
}

void SettlerLadder::Resume(const Saying& otherwise)
{
    state.Does(otherwise);
    const SettlerWorkFocus duty = resident.WorkFocus();
    if (duty != SettlerWorkFocus::None)
        state.GoesTo(OnDuty(duty), std::string("Returning to ") + DutyName(duty) + " duty");
}

// ---- Timed states

bool SettlerLadder::EnjoyCompany()
{
    if (!state.Pause.IsCompany()) return false;
    if (state.Pause.Until <= now)
    {
        state.EndPause();
        return false;
    }
    Raise(record.Happiness, 0.8f);
    Raise(record.Energy, 0.35f);
    return true;
}

bool SettlerLadder::Sleep()
{
    if (state.Pause.Is != ResidentPause::Kind::Sleep) return false;
    if (state.Pause.Until <= now)
    {
        state.IsSentToBed = false;
        state.HasSleptThisNight = true;
        SettlerBody(resident).Wake({Doing::Waiting, "Waking rested"});
        return false;
    }
    if (state.Bed.EndsWithItsBlock && mode != ResidentScheduleMode::Sleep)
    {
        SettlerBody(resident).Wake({Doing::Other, "Waking for the next schedule block"});
        return false;
    }

    if (game.Housing && !game.Housing->IsInBed(resident))
    {
        SettlerBody(resident).Wake({});
        return false;
    }
    state.CurrentActivity = state.Pause.Says;
    Raise(record.Energy, 3.6f);
    Raise(record.Happiness, 0.34f);

    // A shelter keeps off the worst of the cold. Real comfort takes a hearth.
    constexpr float WarmEnough = 60;
    if (record.Warmth < WarmEnough && game.Residents->IsResidentShelterHoused(&resident))
        record.Warmth = std::min(record.Warmth + 0.9f * step, WarmEnough);
    // For the ill and the wounded their bed is no worse than a medical break.
    const bool isCaredFor = state.MustGetWell || state.Bed.IsMedical;
    record.Health = std::min(record.Health + (isCaredFor ? Healing(true, true) : 0.13f) * step, 100.0f);
    return true;
}

bool SettlerLadder::WarmUp()
{
    if (state.Pause.Is != ResidentPause::Kind::Warmth) return false;
    if (state.Pause.Until <= now)
    {
        state.EndPause();
        Resume({Doing::Waiting, "Warm and ready"});
        return false;
    }
    state.CurrentActivity = state.Pause.Says;
    Raise(record.Happiness, 0.32f);
    Raise(record.Energy, 0.28f);
    return true;
}

bool SettlerLadder::IsBesideItsBed() const
{
    WorldTile* bedside = nullptr;
    bool isShelter = false;
    return game.Housing && game.Housing->TryFindAssignedRestTile(resident, bedside, isShelter) &&
           bedside->Grid() == WorldGrid::WorldToGrid(resident.Object().Position());
}

// No rest is saved. But by day only the severely ill lie in bed, and at night they are those who are worse than anybody
// who has just fallen ill.
bool SettlerLadder::WasInBedToGetWell() const
{
    constexpr float WorstBeginning = 50;
    const bool isBedtime = mode == ResidentScheduleMode::Sleep || (game.Atmosphere && game.Atmosphere->IsNight());
    return resident.IsIll() && (!isBedtime || record.IllnessSeverity > WorstBeginning) && IsBesideItsBed();
}

bool SettlerLadder::IsCovered() const
{
    const Vector3 position = resident.Object().Position();
    return (game.Buildings && game.Buildings->HasBuildingNear(BuildingKind::Shelter, position, NearShelter)) ||
           (game.RoofRooms && game.RoofRooms->CoverageAt(position) != RoofCoverageKind::None);
}

float SettlerLadder::Healing(bool isMedical, bool isCovered) const
{
    float health = isMedical ? (isCovered ? 1.05f : 0.46f) : (isCovered ? 0.72f : 0.18f);
    if (game.Research) health *= game.Research->RecoveryMultiplier();
    if (game.Store) health *= game.Store->RecoverySpecialistMultiplier();
    if (game.Buildings && game.Buildings->HasBuilding(BuildingKind::Clinic)) health *= 1.5f;
    return health;
}

bool SettlerLadder::TakeBreak()
{
    // A child's care on a break is part of it.
    if (state.Pause.Is == ResidentPause::Kind::FamilyCare && !state.Pause.IsOn() && state.Interrupted.IsOn())
        state.EndPause();
    const ResidentPause& rest = state.Pause.IsBreak() ? state.Pause : state.Interrupted;
    if (!rest.IsBreak()) return false;
    if (!rest.IsOn())
    {
        state.EndBreak();
        Resume({});
        return false;
    }
    const bool isCovered = IsCovered();
    Raise(record.Happiness, 2.2f);
    Raise(record.Energy, !IsHoused() ? 0.05f : isCovered ? 4.2f : 2.7f);
    const bool isMedical = rest.Is == ResidentPause::Kind::MedicalBreak;
    record.Health = std::min(record.Health + Healing(isMedical, isCovered) * step, 100.0f);
    return true;
}

// ---- What the body needs before anything else

bool SettlerLadder::SeekRest()
{
    if (!IsFree()) return false;
    if (ShareWhatIsShort()) return true;
    // Whoever is sent to bed warms itself there.
    if (state.IsSentToBed && Recover()) return true;
    if (record.Warmth <= ColonyWarmthSystem::ColdWarmth && now >= state.NextWarmthDecision &&
        SettlerBody(resident).TryBeginWarmup())
        return true;
    if (Recover() || RunErrand()) return true;

    const bool isExhausted = record.Energy <= CriticalEnergy;
    const bool isBedtime = mode == ResidentScheduleMode::Sleep;
    // Whoever is told at night gets up for it, also for a tree or a stone. A duty alone can wait until the morning.
    const bool isToldNow = isProtected && (!isBedtime || state.Order.Is != ResidentOrder::Kind::None ||
                                           (game.JobBoard && game.JobBoard->HasSent(resident)));
    if (cannotWait || (isToldNow && !isExhausted) || now < state.NextSleepDecision) return false;
    const bool isRestlessNight = mode == ResidentScheduleMode::Unrestricted && game.Atmosphere &&
                                 game.Atmosphere->IsNight() && !state.HasSleptThisNight;
    if (!isExhausted && !isRestlessNight && !(isBedtime && slot != state.CompletedSleepSlot)) return false;
    if (!IsHoused() && SettlerCombat(resident).TryWalkBack()) return true;
    return SettlerBody(resident).TryBeginRest(isBedtime, slot, false);
}

// Where no Stockpile can be reached, nobody starves with food in its hands.
bool SettlerLadder::ShareWhatIsShort()
{
    if (lesson != Lesson::Over || !CarriesWhatIsShort(resident)) return false;
    SettlerLoads loads(resident);
    if (!loads.TryBring()) loads.LayDown();
    return true;
}

// Whoever is too weak or too ill for any work goes to bed, or predators would find it where it fell. The severely ill
// stay there until they are well, or they would soon be back. They only get up for what no rest can give.
bool SettlerLadder::Recover()
{
    const bool canWork =
        SettlerAgent::CanSafelyPerformRoutineWork(record.Health, resident.IsIll(), record.IllnessSeverity);
    if (canWork && !state.IsSentToBed)
    {
        if (!state.MustGetWell || cannotWait) return false;
        if (RunErrand()) return true;
    }
    SettlerBody(resident).RestAsPatient();
    return true;
}

// What no rest can give: water or food while nothing is stored, and a home for whoever has none. Otherwise the
// exhausted would take break after break beside their planned Shelter.
bool SettlerLadder::RunErrand()
{
    const bool isUnderOrder = isProtected && (state.Workplace.IsHeld() || state.CurrentJob);
    if (lesson <= Lesson::Shelter || cannotWait || isUnderOrder || now < state.NextErrandCheck) return false;
    state.NextErrandCheck = now + ErrandSeconds;
    SettlerWorkChoice choice(resident);
    return choice.TryFetchFoodOrWater() || (!IsHoused() && choice.TryStartConstructionOfKind(BuildingKind::Shelter));
}

bool SettlerLadder::SeekRequiredBreak()
{
    if (resident.HasCombatTarget() || state.HarvestTarget || CarriesDeliverableLoad(resident) || cannotWait ||
        mode == ResidentScheduleMode::Sleep || IsOnItsWayToRest())
        return false;
    // Gathering without a duty is no work that wears anybody out.
    const bool isWorking = resident.WorkFocus() != SettlerWorkFocus::None || state.Workplace.IsHeld();
    const bool needsBreak = isWorking && (now >= state.NextRequiredBreak || record.Happiness <= 32);
    if (!needsBreak && record.Energy > TiringEnergy) return false;
    if (SettlerCombat(resident).TryWalkBack()) return true;
    SettlerBody(resident).StartBreak(ResidentPause::Kind::Break);
    return true;
}

// ---- What cannot wait

bool SettlerLadder::FightOrDeliver()
{
    if (resident.HasCombatTarget()) SettlerCombat(resident).UpdateCombat();
    else if (state.HarvestTarget) SettlerCombat(resident).UpdateCarcassHarvest();
    else return CarriesLoad(resident) && Deliver();
    return true;
}

// A load that nobody takes goes along to whatever its carrier does. Whoever works finishes that first, or people would
// run for each single free place. Only what the colony lacks goes at once.
bool SettlerLadder::Deliver()
{
    const bool isBusy = state.Way.IsWalk() || (state.Workplace.IsHeld() && !CarriesWhatIsShort(resident));
    if (isBusy && !CarriesDeliverableLoad(resident)) return false;

    if (record.CarriedGameFood > 0) SettlerLoads(resident).UpdateGameDelivery();
    else SettlerLoads(resident).UpdateResourceDelivery();
    return !CarriesLoad(resident) || CarriesDeliverableLoad(resident);
}

bool SettlerLadder::CareForFamily()
{
    if (state.Pause.Is != ResidentPause::Kind::FamilyCare) return false;
    if (state.Pause.IsOn())
    {
        state.CurrentActivity = state.Pause.Says;
        return true;
    }
    state.EndPause();
    Resume({Doing::Waiting, "Family cared for"});
    return false;
}

Saying SettlerLadder::WalkActivity() const
{
    switch (state.Way.Walk())
    {
    case ResidentWay::Purpose::Bed:
        return {Doing::Sleeping, state.Bed.IsBedroll ? "Heading to a roofed room" : "Heading to shelter"};
    case ResidentWay::Purpose::Hearth: return {Doing::Resting, "Heading to the hearth"};
    case ResidentWay::Purpose::Back: return {Doing::Moving, "Heading back to town"};
    case ResidentWay::Purpose::Aside: return {Doing::Moving, "Moving aside"};
    default: return {Doing::Moving, "Moving by command"};
    }
}

bool SettlerLadder::FollowMoveOrder()
{
    if (!state.Way.IsWalk()) return false;
    if (!state.Way.IsUnderWay()) Arrive();
    else
    {
        const Saying activity = WalkActivity();
        SettlerWalk(resident).MoveAlongPath(activity.Is, activity.Text);
    }
    return true;
}

// Somebody may stand idle where a building is finished or put down. Among trees there is hardly room, but more than in
// a wall. A trap is crossed, but nobody stays between its spikes.
bool SettlerLadder::LeaveBuilding()
{
    if (!state.IsAtRest() && (state.CurrentJob || state.Workplace.IsHeld())) return false;
    if (LeaveGap()) return true;
    const auto isTrap = [&](GridPosition tile) { return game.Buildings && game.Buildings->HasFinishedTrapAt(tile); };
    const GridPosition here = WorldGrid::WorldToGrid(resident.Object().Position());
    if (!game.World->Map().Has(here, TileMap::Occupied) && (state.Way.IsUnderWay() || !isTrap(here))) return false;
    for (const std::uint8_t closed : {TileMap::ClosedToWorkers, TileMap::Closed})
        for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        {
            const GridPosition beside{here.X + offset.X, here.Z + offset.Z};
            if (!game.World->Map().Has(beside, closed) && !isTrap(beside) &&
                SettlerWalk(resident).TryWalkTo(*game.World->GetTile(beside), ResidentWay::Purpose::Aside))
                return true;
        }
    return false;
}

// Houses may close in on somebody between them, and no gate can be put into a house. But nobody else could do the work
// in there: whoever has some, or may find some in its working hours, does it first.
bool SettlerLadder::LeaveGap()
{
    const bool looksForWork = !state.IsAtRest() && IsWorkingTime() && now >= state.NextJobCheck;
    if (state.Workplace.IsHeld() || looksForWork || now < state.NextGapCheck) return false;
    std::vector<Vector3> way = game.World->FindWayOutOfGap(resident.Object().Position());
    if (way.empty()) return false;
    // The search goes over the whole land.
    state.NextGapCheck = now + SearchSeconds;
    return !IsAllItLivesOnBehind(way.back()) &&
           SettlerWalk(resident).TryFollow(std::move(way), ResidentWay::Purpose::Aside);
}

// A whole village may lie between houses. Whoever left it could not go back, and would starve outside.
bool SettlerLadder::IsAllItLivesOnBehind(const Vector3& outside) const
{
    if (!game.Buildings) return false;
    const auto isInReach = [&](BuildingKind kind, const Vector3& from) {
        return std::ranges::any_of(game.Buildings->FinishedBuildings(kind), [&](const PlacedBuilding* building) {
            return building && game.World->Map().HasWayBeside(WorldGrid::WorldToGrid(from), building->Tile->Grid(),
                                                              TileMap::Closed);
        });
    };
    constexpr BuildingKind Needed[] = {BuildingKind::Stockpile, BuildingKind::Well, BuildingKind::Farm};
    return std::ranges::all_of(Needed, [&](BuildingKind kind) {
        return isInReach(kind, resident.Object().Position()) && !isInReach(kind, outside);
    });
}

void SettlerLadder::Arrive()
{
    const ResidentWay::Purpose walk = state.Way.Walk();
    const bool wasWarmthSought = walk == ResidentWay::Purpose::Hearth;
    const bool wasSleepSought = walk == ResidentWay::Purpose::Bed;

    // A refused order empties the way. Then it stands anywhere, and decides anew whether it goes to bed or to the
    // hearth.
    const bool isThere = !state.Way.Points.empty();
    state.Way.End();
    state.Does({});
    if (walk == ResidentWay::Purpose::Order && isThere)
    {
        state.EndOrder();
        state.StayHere();
    }
    if (wasWarmthSought && isThere) SettlerBody(resident).WarmUp();
    else if (wasWarmthSought) state.NextWarmthDecision = 0;
    else if (wasSleepSought && isThere && IsHoused()) SettlerBody(resident).LieDown(ArrivedSleepSeconds);
    else if (wasSleepSought) state.NextSleepDecision = 0;
}

// ---- The routine

bool SettlerLadder::TryApplyScheduledBlock()
{
    if (mode == ResidentScheduleMode::Sleep)
    {
        const bool isHoused = IsHoused();
        if (isHoused && slot == state.CompletedSleepSlot) return SettlerBody(resident).TryBeginRest(true, slot, true);
        if (SettlerCombat(resident).TryWalkBack()) return true;
        // It has just looked for its way to bed, and says why there is none.
        if (isHoused) return true;
        state.Does(SettlerBody::UnhousedRestActivity(lesson, true));
        Raise(record.Energy, -0.018f);
        Raise(record.Happiness, -0.025f);
        return true;
    }
    if (mode != ResidentScheduleMode::Recreation) return false;
    if (SettlerCombat(resident).TryWalkBack()) return true;

    // Nobody sits down halfway to others.
    if (slot == state.CompletedRecreationSlot || IsOnItsWayToRest())
    {
        state.Does(Doing::Recreation, "Recreation time");
        // Or the whole town would spend its evening where it has just laid down its last loads.
        SettlerBody(resident).SeekCompany();
        Raise(record.Happiness, 0.45f);
        Raise(record.Energy, 0.3f);
        Raise(record.Comfort, 0.22f);
        return true;
    }
    SettlerWorkplace(resident).CancelCurrentWork();
    state.CompletedRecreationSlot = slot;
    state.Begin(ResidentPause::Kind::Break, Random::Range(12.0f, 17.0f), {Doing::Recreation, "Scheduled recreation"});
    state.NextRequiredBreak = SettlerBody::NextBreakTime(state.Pause.Until);
    game.RequestSave();
    return true;
}

// ---- Building by itself

bool SettlerLadder::YieldToFirstShelter()
{
    const SettlerWorkFocus duty = resident.WorkFocus();
    const bool isGatherer = duty == SettlerWorkFocus::Wood || duty == SettlerWorkFocus::Stone;
    if (lesson != Lesson::Shelter || !cannotWait || !isGatherer || !state.CurrentJob ||
        record.CarriedResourceAmount > 0)
        return false;

    LeaveTree();
    if (game.JobBoard) game.JobBoard->EndDuty(resident);
    state.GatherTimer = 0;
    state.Does(Doing::Building, "Prioritizing Shelter construction");
    state.NextJobCheck = 0;
    return SettlerWorkChoice(resident).TryStartGuidedShelterConstruction();
}

// ---- Work

bool SettlerLadder::WorkAtSite()
{
    SettlerWorkplace workplace(resident);
    if (!state.Workplace.IsHeld())
    {
        // A building that was demolished under its worker leaves a claim behind.
        if (state.Workplace.Site) workplace.ReleaseWorkplaces();
        return false;
    }
    if (state.Workplace.Site) workplace.UpdateSiteWork();
    else if (state.Workplace.RoofPlanId) workplace.UpdateRoofConstruction();
    else workplace.UpdateConstruction();
    return true;
}

void SettlerLadder::Gather(GatherJob& job)
{
    // The player has sent somebody else there.
    if (job.ClaimedBy != &resident)
    {
        LeaveTree();
        return LookForWork();
    }
    if (!job.Target || job.Target->IsDepleted())
    {
        if (game.JobBoard) game.JobBoard->Complete(&job);
        state.CurrentJob = nullptr;
        state.ResourceWorkGrid.reset();
        state.Way.Stop();
        state.Does({});
        return;
    }
    SettlerGathering gathering(resident);
    const ResourceKind kind = job.Target->Kind();
    const bool isUnderWay = state.Way.IsUnderWay();
    const bool isThere = !isUnderWay && gathering.IsAtResourceWorkSpot();
    if (!isUnderWay && !isThere && SettlerWorkChoice(resident).TryStartWhatComesFirst()) return;
    // Between two loads: its duty may have something to do again, or the stores may be full.
    const bool goesOn =
        isThere ? gathering.CanBeginStoredResourceWork(kind, state.Refusal) : isUnderWay || IsDuty(kind);
    if (!goesOn)
    {
        LeaveTree();
        return LookForWork();
    }
    if (!gathering.IsResourceWorkSpotValid() && !gathering.BeginJob(&job))
        return GiveUpGathering("Finding a safe work spot");
    if (state.Way.IsUnderWay()) return SettlerWalk(resident).MoveAlongPath(Doing::Other, "Travelling");
    if (gathering.IsAtResourceWorkSpot()) return gathering.Gather();

    state.GatherTimer = 0;
    if (!gathering.BeginJob(&job)) return GiveUpGathering("Finding a reachable resource");
    state.GoesTo(Doing::Waiting, kind == ResourceKind::Wood ? "Returning to tree" : "Returning to stone");
}

// Whoever has no duty goes on until the tree is gone.
bool SettlerLadder::IsDuty(ResourceKind kind) const
{
    const SettlerWorkFocus duty = resident.WorkFocus();
    return duty == SettlerWorkFocus::None ||
           duty == (kind == ResourceKind::Wood ? SettlerWorkFocus::Wood : SettlerWorkFocus::Stone);
}

void SettlerLadder::LeaveTree()
{
    SettlerGathering(resident).LeaveGatherJob();
    state.Way.Stop();
}

void SettlerLadder::GiveUpGathering(const char* activity)
{
    LeaveTree();
    state.Does(Doing::Moving, activity);
    state.NextJobCheck = now + FailedPlanSeconds;
}

void SettlerLadder::LookForWork()
{
    if (now >= state.NextJobCheck)
    {
        SettlerWorkChoice choice(resident);
        state.NextJobCheck = choice.NextSearch(SearchSeconds);
        if (choice.TryGoOnWithOrder()) return;
        if (resident.WorkFocus() != SettlerWorkFocus::None) choice.TryStartFocusedJob();
        else if (IsWorkingTime()) choice.TryStartPlannedWork();
        else LookForWorkAfterHours(choice);
        const bool isIdle = !state.CurrentJob && !state.Workplace.IsHeld() && !state.HarvestTarget && IsFree();
        if (isIdle && SettlerCombat(resident).TryWalkBack()) return;
        // An order that can't go on, or a duty with full stores, keeps nobody from bed.
        if (isIdle) state.RoutineWaitsUntil = 0;
    }
    SettlerBody(resident).SeekCompany();
    Raise(record.Happiness, 0.08f);
    Raise(record.Energy, 0.16f);
}

// While its orders protect it from the routine.
void SettlerLadder::LookForWorkAfterHours(SettlerWorkChoice& choice)
{
    const bool hasFreeHands = !CarriesLoad(resident);
    if (hasFreeHands && choice.TryStartCarcassHarvest()) return;
    if (choice.TryBuild() || !hasFreeHands || choice.TryClaimJob()) return;
    state.Does(choice.GetIdleActivity());
}
}
