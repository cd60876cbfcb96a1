#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SocialActions.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

// How a resident's needs drift, frame by frame, and how it eats and drinks from the colony's stock by itself. Nobody
// dies of any of this.
namespace Vantreth
{
namespace
{
// ---- The first hour: everything drains slowly, and nothing falls far.
constexpr float BeginnerNeedsDrain = 0.42f;
constexpr struct
{
    float SettlerSaveData::*Need;
    float Floor;
} BeginnerFloors[] = {{&SettlerSaveData::Hunger, 36},
                      {&SettlerSaveData::Thirst, 38},
                      {&SettlerSaveData::Warmth, 38},
                      {&SettlerSaveData::Energy, 34},
                      {&SettlerSaveData::Health, 72}};

bool IsBeginnerSurvivalProtected(Lesson lesson) { return lesson != Lesson::Over; }

// ---- Later, whoever lacks something that much suffers for it.
constexpr struct
{
    float SettlerSaveData::*Need;
    float Limit;
    // A second.
    float Health;
    float Happiness;
} Hardships[] = {{&SettlerSaveData::Hunger, 0.5f, 0.28f, 0.2f},
                 {&SettlerSaveData::Thirst, 0.5f, 0.42f, 0.28f},
                 {&SettlerSaveData::Warmth, 8, 0.22f, 0.18f}};

void Change(float& need, float amount) { need = std::clamp(need + amount, 0.0f, 100.0f); }

float Step() { return static_cast<float>(Time::ScaledStep()); }

// What the open air takes away, a second.
float ColdPressure(const VantrethGame& game)
{
    float cold = 0;
    if (game.Seasons)
        cold += game.Seasons->Current() == SeasonKind::Winter   ? 0.062f
                : game.Seasons->Current() == SeasonKind::Autumn ? 0.012f
                                                                : 0;
    if (game.Weather)
    {
        const WeatherKind weather = game.Weather->GameplayWeather();
        cold += weather == WeatherKind::ColdSnap ? 0.24f : weather == WeatherKind::LightRain ? 0.042f : 0;
    }
    return cold;
}

// By roofs alone.
float ColdExposure(const VantrethGame& game, const Vector3& position)
{
    if (game.RoofRooms) return game.RoofRooms->ColdExposureMultiplierAt(position);
    return game.World && game.World->IsRoofedAt(position) ? 0.28f : 1.0f;
}

RoofCoverageKind Coverage(const VantrethGame& game, const Vector3& position)
{
    if (game.RoofRooms) return game.RoofRooms->CoverageAt(position);
    return game.World && game.World->IsRoofedAt(position) ? RoofCoverageKind::Supported : RoofCoverageKind::None;
}

// Works, fights, carries or walks, or has a duty.
bool IsExerting(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    return resident.HasCombatTarget() || resident.IsFieldDressing() || CarriesLoad(resident) || state.Way.IsWalk() ||
           state.CurrentJob || state.Workplace.IsHeld() || resident.WorkFocus() != SettlerWorkFocus::None;
}

void EatWhenHungry(SettlerAgent& resident, VantrethGame& game)
{
    SettlerState& state = SettlerState::Of(resident);
    const SettlerSaveData& record = resident.Record;
    const double now = Time::Scaled();
    const RationDefinition* ration = game.Welfare ? &game.Welfare->CurrentDefinition() : nullptr;
    if (record.Hunger > (ration ? ration->MealThreshold : PressingHunger) || now < state.NextAutomaticMeal) return;

    if (game.Agriculture) game.Agriculture->ReplantFallowPlots();
    std::optional<MealExperience> meal;
    bool isPrepared = false;
    const auto serve = [&](const RationDefinition* served) {
        if (!served) return SocialActions::TryServeAvailableMeal(game, &resident, 1, meal, isPrepared);
        const int food = game.Welfare->FoodForNextMeal(*served);
        if (!SocialActions::TryServeAvailableMeal(game, &resident, food, meal, isPrepared, served->Policy))
            return false;
        if (!isPrepared) game.Welfare->OnRawMealServed(*served);
        return true;
    };
    bool isServed = serve(ration);
    // Of the last food a smaller meal is made.
    for (const RationDefinition& smaller : ColonyWelfareSystem::Rations())
    {
        if (isServed || !ration || smaller.HungerRestored >= ration->HungerRestored) continue;
        isServed = serve(&smaller);
        if (isServed) ration = &smaller;
    }
    if (!isServed)
    {
        state.NextAutomaticMeal = now + 3;
        return;
    }
    state.NextAutomaticMeal = now + 18;
    resident.AddHunger((ration ? ration->HungerRestored : 38) + (meal ? meal->FullnessBonus : 0));
    if (meal)
    {
        const std::string quality = ToLower(meal->QualityName());
        const bool isSpecial = meal->IsFavorite || meal->Quality == static_cast<int>(MealQualityKind::Feast);
        state.Does(isSpecial ? Doing::Relishing : Doing::Eating,
                   Fill("Eating {0}{1} ({2})", meal->IsFavorite ? "favorite " : "", meal->Name, quality));
        game.TellNews(Fill("{0} ate {1} {2}{3}", resident.DisplayName(), quality, meal->Name,
                           meal->IsFavorite ? " — a favorite meal." : "."));
    }
    else
    {
        state.Does(Doing::Eating, "Eating a quick meal");
        game.TellNews(resident.DisplayName() + " took 1 food for a meal.");
    }
    game.RequestSave();
}

void DrinkWhenThirsty(SettlerAgent& resident, VantrethGame& game)
{
    SettlerState& state = SettlerState::Of(resident);
    const double now = Time::Scaled();
    if (resident.Record.Thirst > PressingThirst || now < state.NextAutomaticDrink) return;
    if (game.Agriculture) game.Agriculture->ReplantFallowPlots();
    if (!game.Inventory->Spend(0, 0, 0, 0, 1)) return;
    state.NextAutomaticDrink = now + 15;
    resident.AddThirst(52);
    resident.AddHappiness(1);
    state.Does(Doing::Drinking, "Drinking fresh water");
    game.TellNews(resident.DisplayName() + " drank 1 stored water.");
    game.RequestSave();
}

// Comfort, company and safety follow the circumstances: each has a target and moves towards it.
void UpdateLifeQuality(SettlerAgent& resident, const VantrethGame& game, bool exerting, bool nearShelter,
                       RoofCoverageKind coverage, float hearthHeat)
{
    const SettlerState& state = SettlerState::Of(resident);
    SettlerSaveData& record = resident.Record;
    const float step = Step();
    const bool isHoused = game.Residents->IsResidentHoused(&resident);
    const bool hasTable = game.Buildings && game.Buildings->HasFunctionalDiningTable();
    if (!isHoused) Change(record.Happiness, -(record.Energy < 25 ? 0.08f : 0.045f) * step);

    float comfort = isHoused ? 56 : 24;
    comfort += coverage == RoofCoverageKind::Enclosed    ? 22
               : coverage == RoofCoverageKind::Supported ? 12
               : coverage == RoofCoverageKind::Open      ? 5
                                                         : 0;
    if (nearShelter) comfort += 5;
    if (hearthHeat > 0) comfort += 12;
    if (hasTable) comfort += 4;
    comfort += record.Warmth < 28 ? -24 : record.Warmth < 48 ? -10 : record.Warmth >= 72 ? 4 : 0;
    if (resident.IsIll()) comfort -= 8;
    if (state.Rests(&ResidentPause::Effect::Comforts)) comfort += 8;
    if (exerting) comfort -= 4;
    record.Comfort = MoveTowards(record.Comfort, std::clamp(comfort, 4.0f, 100.0f), 0.42f * step);

    if (state.Pause.IsCompany() && state.Pause.IsOn())
        record.SocialNeed = MoveTowards(record.SocialNeed, 100, 1.8f * step);
    else
    {
        const float loneliness = game.Settlers().size() < 2 ? 0.026f : exerting ? 0.014f : 0.009f;
        Change(record.SocialNeed, -loneliness * (hasTable ? 0.78f : 1) * step);
    }

    const bool isThreatened =
        (game.Threats && game.Threats->HasActiveThreat()) || (game.Raiders && game.Raiders->HasActiveThreat());
    float safety = 46;
    if (game.Threats) safety += std::clamp(static_cast<float>(game.Threats->DefenseScore()) * 0.28f, 0.0f, 24.0f);
    if (isHoused) safety += 10;
    safety += coverage == RoofCoverageKind::Enclosed ? 10 : coverage == RoofCoverageKind::Supported ? 5 : 0;
    if (isThreatened) safety -= 48;
    if (resident.HasCombatTarget()) safety -= 26;
    if (record.Health < 55) safety -= 10;
    record.Safety = MoveTowards(record.Safety, std::clamp(safety, 3.0f, 100.0f), (isThreatened ? 1.8f : 0.34f) * step);

    if (record.Comfort < 20) Change(record.Happiness, -0.035f * step);
    if (record.SocialNeed < 20) Change(record.Happiness, -0.03f * step);
    if (record.Safety < 20) Change(record.Happiness, -0.045f * step);
}
}

SettlerBody::SettlerBody(SettlerAgent& resident)
    : resident(resident), state(SettlerState::Of(resident)), record(resident.Record), game(*state.Game)
{}

void SettlerBody::EatAndDrink()
{
    EatWhenHungry(resident, game);
    DrinkWhenThirsty(resident, game);
}

void SettlerBody::UpdateNeeds()
{
    const double now = Time::Scaled();
    const float step = Step();
    const Vector3 position = resident.Object().Position();
    // Roofs cover beds, and whoever sleeps stands beside its own.
    const Vector3 body = resident.SelectionPresentationWorldPosition();
    const bool isExerting = IsExerting(resident);
    const bool isProtected = IsBeginnerSurvivalProtected(game.CurrentLesson());
    const float ease = isProtected ? BeginnerNeedsDrain : 1;

    float drain = state.NeedsDrainMultiplier * ease * step;
    if (game.Weather) drain *= game.Weather->NeedsDrainMultiplier();
    if (game.Seasons) drain *= game.Seasons->NeedsDrainMultiplier();
    Change(record.Hunger, -(isExerting ? 0.032f : 0.019f) * drain);
    Change(record.Thirst, -(isExerting ? 0.044f : 0.025f) * drain);

    const bool isNearShelter =
        game.Buildings && game.Buildings->HasBuildingNear(BuildingKind::Shelter, position, NearShelter);
    if (const float cold = ColdPressure(game); cold > 0)
    {
        const float exposure = ColdExposure(game, body);
        Change(record.Warmth, -cold * (isNearShelter ? std::min(exposure, 0.28f) : exposure) * ease * step);
    }
    else if (record.Warmth < 82) Change(record.Warmth, 0.035f * step);
    const float hearthHeat = game.Warmth ? game.Warmth->HeatGainAt(position) : 0;
    if (hearthHeat > 0) Change(record.Warmth, hearthHeat * step);

    UpdateLifeQuality(resident, game, isExerting, isNearShelter, Coverage(game, body), hearthHeat);
    if (!state.Rests(&ResidentPause::Effect::SavesEnergy))
        Change(record.Energy, -(isExerting ? 0.052f : 0.011f) * step);

    EatAndDrink();

    if (isProtected)
        for (const auto& [need, floor] : BeginnerFloors) record.*need = std::max(record.*need, floor);
    else
        for (const auto& hardship : Hardships)
        {
            if (record.*hardship.Need > hardship.Limit) continue;
            // Whoever is too weak to work could never fetch what it lacks.
            const float weakest = std::min(record.Health, MinimumRoutineWorkHealth);
            record.Health = std::max(weakest, record.Health - hardship.Health * step);
            Change(record.Happiness, -hardship.Happiness * step);
        }

    if (record.Warmth <= ColonyWarmthSystem::FreezingWarmth && !std::exchange(state.ColdAlerted, true))
        game.Say(resident.DisplayName() + " is freezing. A burning hearth or a bed in a Shelter helps.");
    if (record.Warmth >= 46) state.ColdAlerted = false;
    if (now < state.NextNeedsSave) return;
    state.NextNeedsSave = now + 24;
    game.RequestSave();
}
}
