#include "game/residents/SettlerAgent.h"

#include "engine/core/Time.h"
#include "engine/math/Random.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerGrowth.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

// What a save keeps of a resident, and how it comes back from there. Nothing is refused: whatever a file holds becomes
// a resident who can live on.
namespace Vantreth
{
namespace
{

// Nobody was ever saved without these, so nothing at all means that the value was lost.
void RestoreNeed(float& need, float lost) { need = need <= 0 ? lost : std::clamp(need, 1.0f, 100.0f); }
void LimitNeed(float& need) { need = std::clamp(need, 0.0f, 100.0f); }
template <class Number>
void RaiseToZero(Number& number)
{
    number = std::max<Number>(0, number);
}

void RestoreNeeds(SettlerSaveData& record)
{
    const SettlerSaveData lost;
    RestoreNeed(record.Health, lost.Health);
    RestoreNeed(record.Energy, lost.Energy);
    RestoreNeed(record.Happiness, lost.Happiness);
    RestoreNeed(record.Hunger, lost.Hunger);
    RestoreNeed(record.Thirst, lost.Thirst);
    RestoreNeed(record.Warmth, lost.Warmth);
    for (float* need : {&record.Trust, &record.Comfort, &record.SocialNeed, &record.Safety}) LimitNeed(*need);
}

void RestoreMeals(SettlerSaveData& record)
{
    RaiseToZero(record.MealsEnjoyed);
    record.FavoriteMealsServed = std::clamp(record.FavoriteMealsServed, 0, record.MealsEnjoyed);
    record.PoorMealsEaten = std::clamp(record.PoorMealsEaten, 0, record.MealsEnjoyed);
    if (record.LastMealQuality < MealQualityKind::FieldRation || record.LastMealQuality > MealQualityKind::Feast)
        record.LastMealQuality = MealQualityKind::Simple;
    if (IsBlank(record.LastMealName)) record.LastMealName = "No meal recorded";
    RaiseToZero(record.LastMealUnix);
}

void RestoreIllness(SettlerSaveData& record)
{
    if (record.Illness <= IllnessKind::None || record.Illness > IllnessKind::WoundInfection)
    {
        record.Illness = IllnessKind::None;
        record.IllnessSeverity = 0;
        record.IllnessStartedUnix = 0;
        RaiseToZero(record.IllnessProtectionEndsUnix);
        return;
    }
    record.IllnessSeverity = std::clamp(record.IllnessSeverity, 1.0f, 100.0f);
    if (record.IllnessStartedUnix < 1) record.IllnessStartedUnix = Time::Utc();
    record.IllnessProtectionEndsUnix = 0;
}

void RestoreGrowth(SettlerSaveData& record)
{
    record.Level = std::clamp(record.Level, 1, MostLevels);
    record.Experience =
        record.Level == MostLevels ? 0 : std::clamp(record.Experience, 0, ExperienceOfLevel(record.Level) - 1);
    RaiseToZero(record.SkillPoints);
    for (int* rank : {&record.IndustryRank, &record.GuardianRank, &record.CommunityRank})
        *rank = std::clamp(*rank, 0, MostRanks);
    // One weapon only.
    if (record.HasHuntingBow) record.HasIronSword = false;
}

void RestoreLoads(SettlerSaveData& record)
{
    RaiseToZero(record.CarriedGameFood);
    if (record.CarriedGameFood == 0)
    {
        record.CarriedGameName.clear();
        record.CarriedFoodIsCrop = false;
    }
    const ResourceKind kind = record.CarriedResourceKind;
    if (kind != ResourceKind::Stone && kind != ResourceKind::Water) record.CarriedResourceKind = ResourceKind::Wood;
    record.CarriedResourceAmount = std::clamp(record.CarriedResourceAmount, 0, record.IndustryRank + 4);
}

template <std::size_t Count>
void RestoreRoutine(std::vector<int>& values, const std::array<int, Count>& usual)
{
    const std::size_t saved = std::min(values.size(), Count);
    values.resize(Count);
    std::copy(usual.begin() + static_cast<std::ptrdiff_t>(saved), usual.end(),
              values.begin() + static_cast<std::ptrdiff_t>(saved));
    for (int& value : values) value = std::clamp(value, 0, 3);
}

void RestoreMemories(std::vector<ResidentMemorySaveData>& memories)
{
    const std::ptrdiff_t surplus = std::ssize(memories) - MostMemories;
    if (surplus > 0) memories.erase(memories.begin(), memories.begin() + surplus);
    std::erase_if(memories, [](const ResidentMemorySaveData& memory) { return IsBlank(memory.Title); });
    for (ResidentMemorySaveData& memory : memories)
    {
        // What happened under a clock that was ahead would not fade before that time comes again.
        memory.Unix = std::clamp<std::int64_t>(memory.Unix, 0, Time::Utc());
        memory.MoodImpact = std::clamp(memory.MoodImpact, -StrongestMood, StrongestMood);
    }
}
}

SettlerAgent::SettlerAgent() : state(std::make_unique<SettlerState>()) {}

SettlerAgent::~SettlerAgent() = default;

SettlerState& SettlerState::Of(const SettlerAgent& resident) { return *resident.state; }

void SettlerAgent::Configure(VantrethGame& owner, const SettlerSaveData& saved)
{
    state->Game = &owner;
    Record = saved;
    RestoreNeeds(Record);
    RestoreMeals(Record);
    RestoreIllness(Record);
    RestoreGrowth(Record);
    RestoreLoads(Record);
    RestoreRoutine(Record.ScheduleBlocks, ScheduleForTemplate(ResidentRoutineTemplate::Balanced));
    RestoreRoutine(Record.JobPriorities, DefaultPriorities());
    RestoreMemories(Record.Memories);
    RaiseToZero(Record.Generation);
    SetHomeAssignment(saved.HomeBuildingId, saved.HomeSlotIndex);

    ConfigureTrait(*this);
    RefreshSocialBondMultiplier(*this);
    SettlerBody(*this).PutBreakOff();
    state->NextIllnessCheck = Time::Scaled() + Random::Range(70.0f, 110.0f);
    state->Food.IsUnderWay = Record.CarriedGameFood > 0;
    state->Resource.IsUnderWay = Record.CarriedResourceAmount > 0;

    Object().SetName("Settler_" + Record.DisplayName);
    SettlerPresentation(*this).CreateVisual();

    if (Record.CarriedGameFood > 0)
        state->GoesTo(Doing::Other, Fill("Returning {0} food from {1}", Record.CarriedGameFood, SourceOfFood(*this)));
    else if (Record.CarriedResourceAmount > 0)
        state->GoesTo(Doing::Other, Fill("Returning {0} {1}", Record.CarriedResourceAmount,
                                         ColonyLogisticsSystem::ShortName(Record.CarriedResourceKind)));

    // What the capture has done to it is in the record already.
    if (!Record.IsCaptured)
    {
        Record.CapturedByFactionId.clear();
        Record.CapturedUnix = 0;
        return;
    }
    state->Does(Doing::Other, "Captured by " + CapturedByFactionName());
    Object().SetActive(false);
}

SettlerSaveData SettlerAgent::Capture() const
{
    SettlerSaveData saved = Record;
    const Vector3 position = Object().Position();
    saved.X = position.x;
    saved.Y = position.y;
    saved.Z = position.z;
    saved.CarriedGameName = CarriedGameName();
    return saved;
}

const Activity& SettlerAgent::WhatItDoes() const { return state->CurrentActivity; }
const std::string& SettlerAgent::CurrentActivity() const { return state->CurrentActivity.Text; }
}
