#include "game/residents/SettlerCombat.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerGrowth.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkChoice.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/world/GroundDistance.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

// Fights with animals and raiders, the wounds they leave, and the dressing of what was hunted. Nobody dies: whoever is
// down to nothing recovers, or is carried off.
namespace Vantreth
{
namespace
{
constexpr double CombatPathSeconds = 0.65;
constexpr double AttackPresentationSeconds = 0.68;
constexpr float ElbowRoom = 0.8f;
constexpr float StepBackSpeed = 1.4f;
constexpr float AnimalFightHappinessPerSecond = 0.34f;
constexpr float RaiderFightHappinessPerSecond = 0.38f;

constexpr float WeakNeed = 5;
// An opponent who is so near leaves no time for anything else.
constexpr float UrgentDistance = 6;
// So near to somebody who is attacked nobody looks on.
constexpr float HelpDistance = 3;
constexpr double WalkBackSeconds = 20;
constexpr int FarFromHome = 8;

constexpr float PaddedArmorShare = 0.65f;
constexpr float RecoveryPauseSeconds = 12;
constexpr float HealthAfterAnimal = 25;
constexpr float HealthAfterRaider = 22;
constexpr float MedicineBelowHealth = 45;
constexpr float MedicineHealth = 30;

constexpr float CarcassReach = 1.28f;
constexpr double FirstHarvestPathSeconds = 1.1;
constexpr double HarvestPathSeconds = 0.8;
// Closer to the middle of the tile nobody can stand.
constexpr float StandingReach = 0.14f;

// Around an animal or a carcass, its own tile first.
constexpr GridPosition WildlifeApproachOffsets[] = {{0, 0}, {1, 0},  {0, 1},   {-1, 0}, {0, -1},
                                                    {1, 1}, {-1, 1}, {-1, -1}, {1, -1}};

// ---- Fighting

void FaceAtOnce(SettlerAgent& resident, const Vector3& point)
{
    const Vector3 way = point - resident.Object().Position();
    if (way.x * way.x + way.z * way.z > 0.01f) resident.Object().SetRotation(LookRotation({way.x, 0, way.z}));
}

bool IsInReach(const SettlerAgent& resident, const Component* opponent)
{
    return opponent && glm::distance(resident.Object().Position(), opponent->Object().Position()) <=
                           WeaponOf(resident.Record).Range;
}

// Whoever was run into on the way does not fight from inside its opponent.
void KeepDistance(SettlerAgent& resident, const Vector3& place)
{
    const Vector3 position = resident.Object().Position(), way(position.x - place.x, 0, position.z - place.z);
    const float distance = glm::length(way);
    if (distance >= ElbowRoom) return;
    const Vector3 away = distance > 0.01f ? way / distance : -resident.Object().Forward();
    const float step = std::min(StepBackSpeed * static_cast<float>(Time::ScaledStep()), ElbowRoom - distance);
    const Vector3 back = position + away * step;
    const WorldGrid* world = SettlerState::Of(resident).Game->World;
    if (world && !world->Map().Has(WorldGrid::WorldToGrid(back), TileMap::Closed)) resident.Object().SetPosition(back);
}

template <class Opponent>
bool ApproachOpponent(SettlerAgent& resident, const Opponent& opponent, const Saying& chasing, const char* lost)
{
    SettlerState& state = SettlerState::Of(resident);
    const Vector3 place = opponent.Object().Position();
    if (IsInReach(resident, &opponent))
    {
        KeepDistance(resident, place);
        FaceAtOnce(resident, place);
        return true;
    }
    // Two who seek each other around a house would turn back for ever if both chose their way anew at each step.
    const bool isOnItsWay =
        state.Way.IsUnderWay() && glm::distance(state.Way.Points.back(), place) <= WeaponOf(resident.Record).Range;
    if (!isOnItsWay && Time::Scaled() >= state.NextCombatPathTime)
    {
        state.NextCombatPathTime = Time::Scaled() + CombatPathSeconds;
        // Where walls are closed, whoever is inside awaits it behind them.
        const Vector3 position = resident.Object().Position();
        SettlerWalk(resident).TakeWayTo(NearestTileInReach(*state.Game->World, position, place, TileMap::Closed),
                                        ResidentWay::Purpose::Chase);
    }
    if (state.Way.IsUnderWay()) SettlerWalk(resident).MoveAlongPath(chasing.Is, chasing.Text);
    else
    {
        state.Does(Doing::Waiting, lost);
        FaceAtOnce(resident, place);
    }
    return false;
}

template <class Opponent>
void StrikeOpponent(SettlerAgent& resident, Opponent& opponent)
{
    SettlerState& state = SettlerState::Of(resident);
    const SettlerSaveData& record = resident.Record;
    if (Time::Scaled() < state.NextAttackTime) return;
    state.NextAttackTime = Time::Scaled() + WeaponOf(record).Cooldown;
    state.CombatAttackPresentationUntil = Time::Scaled() + AttackPresentationSeconds;
    const float skill =
        1 + 0.01f * static_cast<float>(record.Level - 1) + 0.05f * static_cast<float>(record.GuardianRank);
    // A killing blow sends the resident to dress its prey, here and now: nothing of the fight holds after it.
    state.IsStriking = true;
    opponent.TakeDamage(WeaponOf(record).Damage * state.CombatMultiplier * skill, &resident);
    state.IsStriking = false;
}

// Whoever is about to collapse runs after nobody while water or a field can be reached.
bool FetchesFoodFirst(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    const bool isWeak = std::min(resident.Record.Hunger, resident.Record.Thirst) <= WeakNeed;
    const SceneObject* opponent = resident.WorkObject();
    if (!isWeak || !opponent || resident.HasActiveHuntOrder() || Time::Scaled() < state.NextErrandCheck ||
        GroundDistance(resident.Object().Position(), opponent->Position()) <= UrgentDistance)
        return false;
    state.NextErrandCheck = Time::Scaled() + ErrandSeconds;
    if (!SettlerWorkChoice(resident).TryFetchFoodOrWater()) return false;
    state.CombatTarget = nullptr;
    state.RaiderTarget = nullptr;
    return true;
}

void UpdateRaiderCombat(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    RaiderAgent* raider = state.RaiderTarget;
    if (!raider || raider->IsDefeated || raider->IsRetreating)
    {
        state.RaiderTarget = nullptr;
        state.Way.Stop();
        state.Does(Doing::Waiting, "Perimeter secure");
        return;
    }
    constexpr Saying Chasing{Doing::Fighting, "Chasing faction attacker"};
    if (!ApproachOpponent(resident, *raider, Chasing, "Waiting for the attackers")) return;
    state.Does(Doing::Fighting, "Fighting ");
    state.CurrentActivity.Text += raider->DisplayName;
    resident.AddHappiness(-RaiderFightHappinessPerSecond * static_cast<float>(Time::ScaledStep()));
    StrikeOpponent(resident, *raider);
}

// ---- Wounds

float SufferBlow(SettlerAgent& resident, float amount, bool storeProtects, float safetyLoss, float comfortLoss)
{
    float damage = amount * (resident.HasPaddedArmor() ? PaddedArmorShare : 1);
    const ColonyStoreSystem* store = SettlerState::Of(resident).Game->Store;
    if (storeProtects && store) damage *= store->PredatorDamageMultiplier();
    resident.Record.Health = std::max(resident.Record.Health - damage, 0.0f);
    SettlerPresentation(resident).RefreshHealthVisual(true);
    resident.AddSafety(-safetyLoss * damage);
    resident.AddComfort(-comfortLoss * damage);
    return damage;
}

// As the Workshop promises, whoever strikes.
void UseMedicine(SettlerAgent& resident)
{
    SettlerSaveData& record = resident.Record;
    VantrethGame& game = *SettlerState::Of(resident).Game;
    const bool isInNeed = record.Health > 0 && record.Health <= MedicineBelowHealth;
    if (!isInNeed || !game.Production || !game.Production->TryUseMedicine()) return;
    record.Health = std::min(record.Health + MedicineHealth, 100.0f);
    resident.AddHappiness(3);
    game.Say(Fill("{0} used a medicine pack and recovered 30 health.", resident.DisplayName()));
}

void EndRest(SettlerAgent& resident)
{
    SettlerState& state = SettlerState::Of(resident);
    if (state.Pause.Is == ResidentPause::Kind::Sleep) SettlerBody(resident).Wake({});
    state.EndBreak();
    if (!resident.IsDown() && state.Pause.Is != ResidentPause::Kind::FamilyCare) state.EndPause();
}

// Whoever strikes it goes before prey, and before an opponent that is out of reach.
bool TurnsToAttacker(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    if (state.RaiderTarget) return !IsInReach(resident, state.RaiderTarget);
    return !state.CombatTarget || !state.CombatTarget->IsHostile() || !IsInReach(resident, state.CombatTarget);
}

// One of them is the attacker.
void FightBack(SettlerAgent& resident, WildlifeAgent* animal, RaiderAgent* raider)
{
    SettlerState& state = SettlerState::Of(resident);
    EndRest(resident);
    if (resident.IsDown() || !TurnsToAttacker(resident)) return;
    state.CombatTarget = animal;
    state.RaiderTarget = raider;
    state.NextCombatPathTime = 0;
}

bool HelpsBesideIt(const SettlerAgent& resident, const SettlerAgent& victim)
{
    const SettlerState& state = SettlerState::Of(resident);
    return &resident != &victim && !resident.HasCombatTarget() && resident.CanAcceptHuntOrder() &&
           !state.KeepsToItsBed() && Time::Scaled() >= state.RoutineWaitsUntil &&
           GroundDistance(resident.Object().Position(), victim.Object().Position()) <= HelpDistance;
}

// Whoever is attacked defends itself, also the ill. What the body needs comes again afterwards. Nobody sleeps or works
// on beside the fight but the ill, and whoever has just been given an order.
void Defend(SettlerAgent& victim, WildlifeAgent* animal, RaiderAgent* raider)
{
    FightBack(victim, animal, raider);
    for (SettlerAgent* other : SettlerState::Of(victim).Game->Settlers())
        if (other && HelpsBesideIt(*other, victim)) FightBack(*other, animal, raider);
}

void RecoverFromWounds(SettlerAgent& resident, const char* activity, float cooldown, const std::string& toast)
{
    const Vector3 ahead = resident.Object().Position() + resident.Object().Forward();
    SettlerBody(resident).KeepCompany(ResidentPause::Kind::Down, {Doing::Recovering, activity}, ahead,
                                      RecoveryPauseSeconds, cooldown);
    SettlerState::Of(resident).Game->Say(toast);
}

// ---- Field dressing

void LeaveCarcass(SettlerAgent& resident, const char* why)
{
    SettlerState& state = SettlerState::Of(resident);
    if (WildlifeCarcass* carcass = state.HarvestTarget) carcass->Release(&resident);
    state.HarvestTarget = nullptr;
    state.Way.Stop();
    state.Does(Doing::Other, why);
}

bool IsWithinReachOf(SettlerAgent& resident, const WildlifeCarcass& carcass)
{
    SettlerState& state = SettlerState::Of(resident);
    const Vector3 position = resident.Object().Position(), place = carcass.Object().Position();
    if (glm::distance(position, place) <= CarcassReach) return true;

    // From the middle of the right tile a carcass can always be dressed, also across the corner.
    WorldTile* tile = nullptr;
    const GridPosition here = WorldGrid::WorldToGrid(position);
    if (!TryFindReachableWildlifeTile(resident, place, tile) || tile->Grid() != here) return false;
    const Vector3 middle = state.Game->World->GetStandingPosition(here);
    if (GroundDistance(position, middle) <= StandingReach) return true;
    state.Way.Points.assign(1, middle);
    state.Way.Begin(ResidentWay::Purpose::Work);
    return false;
}

void DressCarcass(SettlerAgent& resident, WildlifeCarcass& carcass)
{
    SettlerState& state = SettlerState::Of(resident);
    SettlerSaveData& record = resident.Record;
    const float seconds = static_cast<float>(Time::ScaledStep());
    FaceAtOnce(resident, carcass.Object().Position());
    const int percent = RoundToInt(carcass.HarvestProgress() * 100);
    state.Does(Doing::DressingGame,
               state.DressingText.For(percent * 8 + static_cast<int>(carcass.Kind), [&](std::string& text) {
                   Refill(text, "Field dressing {0} {1}%", ToLower(WildlifeNames.Name(carcass.Kind)), percent);
               }));
    resident.AddHappiness(-0.16f * seconds);
    resident.AddEnergy(-0.055f * seconds);

    int food = 0;
    std::string animal;
    const float pace = 1 + 0.045f * static_cast<float>(record.IndustryRank);
    if (!carcass.ContributeHarvest(&resident, seconds * pace, food, animal)) return;
    state.HarvestTarget = nullptr;
    state.Way.Stop();
    record.CarriedGameName = animal;
    record.CarriedGameFood = std::max(food, 1);
    record.CarriedFoodIsCrop = false;
    resident.AddExperience(food + 10);
    SettlerLoads(resident).BeginGameDelivery();
    state.Game->RequestSave();
}
}

SettlerCombat::SettlerCombat(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), game(*state.Game)
{}

bool SettlerAgent::TryDefendAgainstPredators(std::string& message)
{
    const WildlifeSystem* wildlife = state->Game->Wildlife;
    // One alarm must not end the duties and orders of a whole town.
    if (!wildlife || state->KeepsToItsBed() ||
        !SettlerCombat(*this).TryBeginHunt(wildlife->FindNearestReachableHostile(*this), message))
        return false;
    state->IsRallied = true;
    return true;
}

bool SettlerAgent::TryFightOn()
{
    const VantrethGame& game = *state->Game;
    if (game.Raiders && game.Raiders->SendDefender(*this)) return true;
    WildlifeAgent* next =
        game.Wildlife && CanAcceptHuntOrder() ? game.Wildlife->FindNearestReachableHostile(*this) : nullptr;
    if (!next || GroundDistance(Object().Position(), next->Object().Position()) > UrgentDistance) return false;
    state->CombatTarget = next;
    state->NextCombatPathTime = 0;
    return true;
}

void SettlerCombat::GoForNextPredator()
{
    if (resident.HasCombatTarget())
    {
        // After this one it looks at once.
        state.NextRallyTime = 0;
        return;
    }
    if (Time::Scaled() < state.NextRallyTime) return;
    state.NextRallyTime = Time::Scaled() + CombatPathSeconds;
    state.IsRallied = game.Threats && game.Threats->HasActiveThreat();
    std::string answer;
    if (state.IsRallied) resident.TryDefendAgainstPredators(answer);
    // The order is done. Nobody waits for the next one in the middle of the night.
    else state.RoutineWaitsUntil = 0;
}

bool SettlerCombat::TryWalkBack()
{
    const std::optional<GridPosition> place = std::exchange(state.CalledFrom, std::nullopt);
    if (!place || Time::Scaled() - state.LastFightTime > WalkBackSeconds) return false;
    const auto distance = [](GridPosition a, GridPosition b) {
        return std::max(std::abs(a.X - b.X), std::abs(a.Z - b.Z));
    };
    const GridPosition here = WorldGrid::WorldToGrid(resident.Object().Position());
    const GridPosition center = ColonyCenterOf(*game.World);
    // Whoever was attacked out there, and is at home by now, stays.
    if (distance(*place, here) < FarFromHome || distance(*place, center) >= distance(here, center)) return false;
    return SettlerWalk(resident).TryWalkTo(*game.World->GetTile(*place), ResidentWay::Purpose::Back);
}

// ---- Hunting

bool CanBeginNonHostileHunt(const SettlerAgent& resident, std::string& reason)
{
    reason.clear();
    return HasRoomFor(*SettlerState::Of(resident).Game, ResourceKind::Food, "hunting for food", reason);
}

bool TryFindReachableWildlifeTile(const SettlerAgent& resident, const Vector3& worldPosition, WorldTile*& found)
{
    found = nullptr;
    const WorldGrid* world = SettlerState::Of(resident).Game->World;
    if (!world) return false;
    const GridPosition center = WorldGrid::WorldToGrid(worldPosition);
    if (world->Map().Has(center, TileMap::NoLand)) return false;

    found = world->FindSide(center, WildlifeApproachOffsets, &resident);
    return found;
}

bool SettlerAgent::CanReachWildlife(const WildlifeAgent* animal, WorldTile*& approach) const
{
    approach = nullptr;
    return animal && !animal->IsDefeated && TryFindReachableWildlifeTile(*this, animal->Object().Position(), approach);
}

bool SettlerCombat::CanHunt(const WildlifeAgent* animal, std::string& message) const
{
    if (!animal || animal->IsDefeated) return Refuse(message, "That animal is no longer there.");
    if (!resident.CanAcceptHuntOrder())
    {
        message = resident.UnsafeWorkReason(true);
        return false;
    }
    if (!animal->IsHostile() && !CanBeginNonHostileHunt(resident, message)) return false;
    WorldTile* approach = nullptr;
    if (!resident.CanReachWildlife(animal, approach))
        return Refuse(message, "{0} cannot find a safe route to that animal.", resident.DisplayName());
    return true;
}

void SettlerCombat::BeginHunt(WildlifeAgent& animal)
{
    SettlerWorkplace(resident).DropEverythingForOrder();
    state.CombatTarget = &animal;
    state.RaiderTarget = nullptr;
    state.NextCombatPathTime = 0;
    state.Does(animal.IsHostile() ? Doing::Fighting : Doing::Hunting,
               (animal.IsHostile() ? "Fighting " : "Hunting ") + animal.DisplayName);
}

bool SettlerCombat::TryBeginHunt(WildlifeAgent* animal, std::string& message)
{
    if (!CanHunt(animal, message)) return false;
    BeginHunt(*animal);
    SettlerBody(resident).PutRoutineOff();
    message = Fill("{0} is {1} a {2}.", resident.DisplayName(), animal->IsHostile() ? "fighting" : "hunting",
                   ToLower(animal->DisplayName));
    return true;
}

// ---- In every frame

void SettlerCombat::UpdateCombat()
{
    if (Time::Scaled() - state.LastFightTime > WalkBackSeconds)
        state.CalledFrom = WorldGrid::WorldToGrid(resident.Object().Position());
    state.LastFightTime = Time::Scaled();
    if (FetchesFoodFirst(resident)) return;
    if (state.RaiderTarget) return UpdateRaiderCombat(resident);
    WildlifeAgent* animal = state.CombatTarget;
    if (!animal || animal->IsDefeated)
    {
        state.CombatTarget = nullptr;
        state.Way.Stop();
        state.Does({});
        return;
    }
    const bool isHostile = animal->IsHostile();
    WorldTile* approach = nullptr;
    // Prey that has got out of reach, as behind a wall, is left alone. Threats are awaited.
    if (!isHostile && !IsInReach(resident, animal) && !state.Way.IsUnderWay() &&
        !resident.CanReachWildlife(animal, approach))
    {
        state.CombatTarget = nullptr;
        return state.Does({});
    }
    constexpr Saying Chasing{Doing::Fighting, "Chasing threat"}, Tracking{Doing::Hunting, "Tracking prey"};
    if (!ApproachOpponent(resident, *animal, isHostile ? Chasing : Tracking, "Waiting for a way to the animal")) return;
    if (isHostile) state.Does(Doing::Fighting, "Fighting ");
    else state.Does(Doing::Hunting, "Hunting ");
    state.CurrentActivity.Text += animal->DisplayName;
    resident.AddHappiness(-AnimalFightHappinessPerSecond * static_cast<float>(Time::ScaledStep()));
    StrikeOpponent(resident, *animal);
}

bool SettlerCombat::BeginCarcassHarvest(WildlifeCarcass* carcass)
{
    WorldTile* approach = nullptr;
    if (!carcass || carcass->FreshnessSeconds() <= 0 ||
        !TryFindReachableWildlifeTile(resident, carcass->Object().Position(), approach) ||
        !SettlerWalk(resident).TakeWayTo(approach->Grid()))
        return false;
    state.HarvestTarget = carcass;
    state.NextHarvestPathTime = Time::Scaled() + FirstHarvestPathSeconds;
    state.GoesTo(Doing::DressingGame, Fill("Heading to field dress {0}", ToLower(WildlifeNames.Name(carcass->Kind))));
    return true;
}

void SettlerCombat::UpdateCarcassHarvest()
{
    WildlifeCarcass* carcass = state.HarvestTarget;
    if (!carcass || carcass->FreshnessSeconds() <= 0) return LeaveCarcass(resident, "The game spoiled");
    if (state.Way.IsUnderWay())
        return SettlerWalk(resident).MoveAlongPath(Doing::DressingGame, "Heading to fresh game");
    if (IsWithinReachOf(resident, *carcass)) return DressCarcass(resident, *carcass);
    if (state.Way.IsUnderWay())
        return SettlerWalk(resident).MoveAlongPath(Doing::DressingGame, "Heading to fresh game");

    if (Time::Scaled() < state.NextHarvestPathTime)
    {
        state.Does(Doing::Moving, "Finding the carcass");
        return;
    }
    state.NextHarvestPathTime = Time::Scaled() + HarvestPathSeconds;
    WorldTile* approach = nullptr;
    if (TryFindReachableWildlifeTile(resident, carcass->Object().Position(), approach))
        SettlerWalk(resident).TakeWayTo(approach->Grid());
    else LeaveCarcass(resident, "Carcass route blocked");
}

void SettlerAgent::TakeDamage(float amount, WildlifeAgent* attacker)
{
    if (amount <= 0) return;
    const float damage = SufferBlow(*this, amount, attacker, 1.25f, 0.45f);
    if (damage >= 10 && !IsIll() && Record.Health < 65 && Random::Range(0.0f, 1.0f) < 0.18f)
        StartIllness(IllnessKind::WoundInfection, damage * 0.35f + 24, true);

    // A decision of the colony wounds captives, too. They get no pack, and stay where they are held.
    if (!IsCaptured()) UseMedicine(*this);
    if (attacker) Defend(*this, attacker, nullptr);
    if (Record.Health <= 0)
    {
        Record.Health = HealthAfterAnimal;
        state->CombatTarget = nullptr;
        state->RaiderTarget = nullptr;
        if (!IsCaptured())
            RecoverFromWounds(*this, "Recovering from wounds", 15,
                              Fill("{0} was badly hurt and is recovering.", DisplayName()));
    }
    state->Game->RequestSave();
}

void SettlerAgent::TakeRaiderDamage(float amount, RaiderAgent* attacker)
{
    if (amount <= 0 || IsCaptured()) return;
    SufferBlow(*this, amount, true, 1.4f, 0.5f);
    // Whoever lies on the ground is struck only to be carried off. No pack would help it up.
    if (!IsDown()) UseMedicine(*this);
    if (attacker) Defend(*this, nullptr, attacker);
    if (Record.Health <= 0)
    {
        Record.Health = HealthAfterRaider;
        state->RaiderTarget = nullptr;
        RaiderIncursionSystem* raiders = state->Game->Raiders;
        if (!attacker || !raiders || !raiders->TryCaptureResident(attacker, this))
            RecoverFromWounds(*this, "Recovering from an attack", 18,
                              Fill("{0} was incapacitated but survived the attack.", DisplayName()));
    }
    state->Game->RequestSave();
}

}
