// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyWelfareSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED std::span<const RationDefinition> ColonyWelfareSystem::Rations() { return {}; }
AWAITED std::span<const MealDefinition> ColonyWelfareSystem::Menus() { return {}; }
AWAITED const RationDefinition& ColonyWelfareSystem::CurrentDefinition() const
{
    static const std::remove_cvref_t<const RationDefinition&> none{};
    return none;
}
AWAITED const MealDefinition& ColonyWelfareSystem::CurrentMenu() const
{
    static const std::remove_cvref_t<const MealDefinition&> none{};
    return none;
}
AWAITED int ColonyWelfareSystem::CurrentMenuIndex() const { return {}; }
AWAITED std::string ColonyWelfareSystem::MenuNameAt(int) { return {}; }
AWAITED int ColonyWelfareSystem::MenuIndexForName(const std::string&) { return {}; }
AWAITED const char* ColonyWelfareSystem::QualityName(MealQualityKind) { return {}; }
AWAITED bool ColonyWelfareSystem::TrySetPolicy(int, std::string&) { return {}; }
AWAITED bool ColonyWelfareSystem::TryCycleMenu(std::string&) { return {}; }
AWAITED int ColonyWelfareSystem::MealsServed() const { return {}; }
AWAITED int ColonyWelfareSystem::PreparedMealsServed() const { return {}; }
AWAITED int ColonyWelfareSystem::FavoriteMealsServed() const { return {}; }
AWAITED int ColonyWelfareSystem::PoorMealsServed() const { return {}; }
AWAITED int ColonyWelfareSystem::ResidentCount() const { return {}; }
AWAITED float ColonyWelfareSystem::AverageComfort() const { return {}; }
AWAITED float ColonyWelfareSystem::AverageSocialNeed() const { return {}; }
AWAITED float ColonyWelfareSystem::AverageSafety() const { return {}; }
AWAITED int ColonyWelfareSystem::ResidentsNeedingCare() const { return {}; }
AWAITED float ColonyWelfareSystem::Approval() const { return {}; }
AWAITED std::string ColonyWelfareSystem::MoraleName() const { return {}; }
AWAITED float ColonyWelfareSystem::WorkSpeedMultiplier() const { return 1; }
AWAITED int ColonyWelfareSystem::EstimatedMealsRemaining() const { return {}; }
}
