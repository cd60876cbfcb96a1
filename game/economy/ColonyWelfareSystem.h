#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/CropKind.h"
#include "game/economy/MealExperience.h"
#include "game/economy/RationPolicy.h"

#include <optional>
#include <span>
#include <string>

// The colony's rations and menus, what every meal does to whoever eats it, and how content everybody is. Whoever lets a
// resident eat records the meal here and adds the fullness itself.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
enum class MealQualityKind : int;
struct VantrethSaveData;

struct RationDefinition
{
    RationPolicy Policy;
    const char* Name;
    const char* Description;
    const char* Effect;
    // So much raw food makes so many meals.
    int FoodCost, Meals;
    float HungerRestored;
    float HappinessChange;
    // A resident whose fullness is not above this eats by itself.
    float MealThreshold;
};

struct MealDefinition
{
    const char* Name;
    const char* Description;
    CropKind Affinity;
};

class ColonyWelfareSystem final : public Component
{
public:
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // An empty name stands for whatever the colony eats at the moment, and no ration for the one in force.
    MealExperience RecordMeal(SettlerAgent& resident, bool communal, const std::string& meal, bool prepared,
                              std::optional<RationPolicy> served = {});

    // ---- Rations and menus, each in its fixed order
    static std::span<const RationDefinition> Rations();
    static std::span<const MealDefinition> Menus();
    const RationDefinition& CurrentDefinition() const;
    const MealDefinition& CurrentMenu() const;
    int CurrentMenuIndex() const { return currentMenuIndex; }
    static std::string MenuNameAt(int index);
    // -1 for none.
    static int MenuIndexForName(const std::string& name);
    static const char* QualityName(MealQualityKind quality);
    bool TrySetPolicy(int index, std::string& message);
    // What the next meal takes from the stores: nothing if half a food is left of the last one. Whoever has served it
    // says so.
    int FoodForNextMeal(const RationDefinition& ration) const;
    void OnRawMealServed(const RationDefinition& ration);
    bool IsHalfLeft() const { return isHalfLeft; }
    bool TryCycleMenu(std::string& message);

    // ---- Counters
    int MealsServed() const { return mealsServed; }
    int PreparedMealsServed() const { return preparedMealsServed; }
    int FavoriteMealsServed() const { return favoriteMealsServed; }
    int PoorMealsServed() const { return poorMealsServed; }

    // ---- The colony as a whole
    // Averages leave out whoever is away.
    int ResidentCount() const;
    float AverageComfort() const;
    float AverageSocialNeed() const;
    float AverageSafety() const;
    int ResidentsNeedingCare() const;
    // 0..100. Everybody's pace depends on it, so it is read in every frame.
    float Approval() const;
    std::string MoraleName() const;
    float WorkSpeedMultiplier() const;
    int EstimatedMealsRemaining() const;

private:
    MealExperience CreateMealExperience(const SettlerAgent& resident, bool communal, const std::string& meal,
                                        bool prepared, const RationDefinition& ration) const;
    bool GrowsCropOf(const MealDefinition& menu) const;

    Handle<VantrethGame> game;
    RationPolicy currentPolicy = RationPolicy::Standard;
    int currentMenuIndex = 0;
    int mealsServed = 0;
    int preparedMealsServed = 0;
    int favoriteMealsServed = 0;
    int poorMealsServed = 0;
    // Of a food that makes two meals. It waits for whoever eats such a meal next, whatever the colony eats meanwhile.
    bool isHalfLeft = false;
};
}
