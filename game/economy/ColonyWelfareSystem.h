#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/CropKind.h"
#include "game/economy/MealExperience.h"
#include "game/economy/RationPolicy.h"

#include <span>
#include <string>

// The colony's rations and menus, what every meal does to whoever eats it, and how content everybody is.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
enum class MealQualityKind : int;

struct RationDefinition
{
    RationPolicy Policy;
    const char* Name;
    const char* Description;
    const char* Effect;
    int FoodCost;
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

class ColonyWelfareSystem : public Component
{
public:
    // An empty name stands for whatever the colony eats at the moment.
    virtual MealExperience RecordMeal(SettlerAgent&, bool /*communal*/, const std::string& /*meal*/, bool /*prepared*/)
    {
        return {};
    }

    // ---- Rations and menus, each in its fixed order
    static std::span<const RationDefinition> Rations();
    static std::span<const MealDefinition> Menus();
    const RationDefinition& CurrentDefinition() const;
    const MealDefinition& CurrentMenu() const;
    int CurrentMenuIndex() const;
    static std::string MenuNameAt(int index);
    // -1 for none.
    static int MenuIndexForName(const std::string& name);
    static const char* QualityName(MealQualityKind quality);
    bool TrySetPolicy(int index, std::string& message);
    bool TryCycleMenu(std::string& message);

    // ---- Counters
    int MealsServed() const;
    int PreparedMealsServed() const;
    int FavoriteMealsServed() const;
    int PoorMealsServed() const;

    // ---- The colony as a whole
    int ResidentCount() const;
    float AverageComfort() const;
    float AverageSocialNeed() const;
    float AverageSafety() const;
    int ResidentsNeedingCare() const;
    float Approval() const;
    std::string MoraleName() const;
    float WorkSpeedMultiplier() const;
    int EstimatedMealsRemaining() const;
};
}
