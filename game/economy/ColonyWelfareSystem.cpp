#include "game/economy/ColonyWelfareSystem.h"

#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/MealQualityKind.h"
#include "game/economy/PresentResidents.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <iterator>

namespace Vantreth
{
namespace
{
constexpr RationDefinition RationTable[] = {
    {RationPolicy::Generous, "Generous Meals", "Larger shared meals keep the colony rested and optimistic.",
     "2 food • +55 fullness • +4 happiness", 2, 1, 55, 4, 42},
    {RationPolicy::Standard, "Standard Meals", "A sustainable balance between morale and the food reserve.",
     "1 food • +38 fullness • +2 happiness", 1, 1, 38, 2, 30},
    {RationPolicy::Strict, "Strict Rations", "Smaller portions stretch supplies but slowly wear on morale.",
     "1 food for 2 meals • +25 fullness • -2 happiness", 1, 2, 25, -2, 22},
};
constexpr int PolicyCount = std::size(RationTable);

// Residents know their favourite by its name here, and the pantry keeps a shelf for each in this order.
constexpr MealDefinition MenuTable[] = {
    {"root stew", "A warming pot of roots and frontier herbs.", CropKind::RootVegetables},
    {"smoked venison", "Slow-smoked game with preserved garden vegetables.", CropKind::RootVegetables},
    {"fresh bread", "A simple hearth loaf made from colony grain.", CropKind::Grain},
    {"roasted rabbit", "Field game roasted with roots and herbs.", CropKind::RootVegetables},
    {"herb dumplings", "Soft grain dumplings finished with medicinal herbs.", CropKind::MedicinalHerbs},
    {"berry porridge", "Warm grain porridge brightened with gathered fruit.", CropKind::Grain},
    {"grilled chicken", "Hearth-grilled poultry with a small grain side.", CropKind::Grain},
    {"mushroom broth", "A restorative broth steeped with colony herbs.", CropKind::MedicinalHerbs},
};
constexpr int MenuCount = std::size(MenuTable);

struct QualityEffects
{
    float Fullness;
    float Happiness;
    float Comfort;
};
constexpr QualityEffects Qualities[] = {{0, -2, -1}, {2, 0, 2}, {8, 2, 6}, {12, 5, 11}, {18, 8, 16}};
constexpr int PoorQuality = static_cast<int>(MealQualityKind::FieldRation);
constexpr int PreparedQuality = static_cast<int>(MealQualityKind::Prepared);
constexpr int FavoriteQuality = static_cast<int>(MealQualityKind::Comforting);
constexpr int CommunalQuality = static_cast<int>(MealQualityKind::Feast);

// From this approval on, until the next band begins.
struct MoraleBand
{
    float From;
    const char* Name;
    float WorkSpeed;
};
constexpr MoraleBand MoraleBands[] = {
    {85, "INSPIRED", 1.1f}, {70, "STRONG", 1.05f}, {45, "STEADY", 1}, {25, "UNEASY", 0.93f}, {0, "CRITICAL", 0.82f}};

const MoraleBand& BandOf(float approval)
{
    return *std::ranges::find_if(MoraleBands,
                                 [&](const MoraleBand& band) { return approval >= band.From || band.From == 0; });
}

constexpr float CareThreshold = 38;
constexpr float UnknownAverage = 50;
}

void ColonyWelfareSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    currentPolicy = RowOf(RationTable, loaded.ColonyRations, RationPolicy::Standard).Policy;
    currentMenuIndex = std::clamp(loaded.ColonyMealMenuIndex, 0, MenuCount - 1);
    mealsServed = std::max(0, loaded.ColonyMealsServed);
    preparedMealsServed = std::max(0, loaded.ColonyPreparedMealsServed);
    favoriteMealsServed = std::max(0, loaded.ColonyFavoriteMealsServed);
    poorMealsServed = std::max(0, loaded.ColonyPoorMealsServed);
    isHalfLeft = poorMealsServed % 2 == 1;
}

void ColonyWelfareSystem::Capture(VantrethSaveData& record) const
{
    record.ColonyRations = currentPolicy;
    record.ColonyMealMenuIndex = currentMenuIndex;
    record.ColonyMealsServed = mealsServed;
    record.ColonyPreparedMealsServed = preparedMealsServed;
    record.ColonyFavoriteMealsServed = favoriteMealsServed;
    // The format has no field for the half that is left: it is saved as an odd number here, which may be one too high.
    record.ColonyPoorMealsServed = CappedSum(poorMealsServed, (poorMealsServed % 2 == 1) != isHalfLeft);
}

// ---- Rations and menus

std::span<const RationDefinition> ColonyWelfareSystem::Rations() { return RationTable; }
std::span<const MealDefinition> ColonyWelfareSystem::Menus() { return MenuTable; }
const RationDefinition& ColonyWelfareSystem::CurrentDefinition() const { return RowOf(RationTable, currentPolicy); }
const MealDefinition& ColonyWelfareSystem::CurrentMenu() const { return MenuTable[currentMenuIndex]; }

std::string ColonyWelfareSystem::MenuNameAt(int index)
{
    return index >= 0 && index < MenuCount ? MenuTable[index].Name : "prepared meal";
}

int ColonyWelfareSystem::MenuIndexForName(const std::string& name)
{
    for (int i = 0; i < MenuCount; ++i)
        if (EqualIgnoringCase(MenuTable[i].Name, name)) return i;
    return -1;
}

const char* ColonyWelfareSystem::QualityName(MealQualityKind quality)
{
    MealExperience meal;
    meal.Quality = static_cast<int>(quality);
    return meal.QualityName();
}

bool ColonyWelfareSystem::TrySetPolicy(int index, std::string& message)
{
    if (!game || index < 0 || index >= PolicyCount) return Refuse(message, "That ration policy is unavailable.");
    const RationDefinition& ration = RationTable[index];
    if (ration.Policy == currentPolicy) return Refuse(message, "{0} are already in effect.", ration.Name);

    currentPolicy = ration.Policy;
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
    message = Fill("{0} are now in effect for every resident.", ration.Name);
    return true;
}

int ColonyWelfareSystem::FoodForNextMeal(const RationDefinition& ration) const
{
    return ration.Meals > 1 && isHalfLeft ? 0 : ration.FoodCost;
}

void ColonyWelfareSystem::OnRawMealServed(const RationDefinition& ration)
{
    if (ration.Meals > 1) isHalfLeft = !isHalfLeft;
}

bool ColonyWelfareSystem::TryCycleMenu(std::string& message)
{
    if (!game || !game->Buildings || !game->Buildings->HasBuilding(BuildingKind::Kitchen))
        return Refuse(message, "Build a Community Kitchen before choosing a prepared menu.");

    currentMenuIndex = (currentMenuIndex + 1) % MenuCount;
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
    message = Fill("Kitchen menu changed to {0}. {1} Any reserved batch keeps its original recipe.", CurrentMenu().Name,
                   CurrentMenu().Description);
    return true;
}

// ---- Meals

bool ColonyWelfareSystem::GrowsCropOf(const MealDefinition& menu) const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Farm) && game->Agriculture &&
           game->Agriculture->CurrentCrop() == menu.Affinity;
}

MealExperience ColonyWelfareSystem::CreateMealExperience(const SettlerAgent& resident, bool communal,
                                                         const std::string& meal, bool prepared,
                                                         const RationDefinition& ration) const
{
    const int named = MenuIndexForName(meal);
    const MealDefinition& menu = named >= 0 ? MenuTable[named] : CurrentMenu();
    const bool hasTable = game && game->Buildings && game->Buildings->HasFunctionalDiningTable();

    MealExperience experience;
    experience.Name = !prepared ? "field rations" : IsBlank(meal) ? menu.Name : meal;
    experience.IsFavorite = EqualIgnoringCase(resident.ComfortMeal(), experience.Name);
    experience.IsCommunal = communal;

    // The order of the steps counts: a favourite is never poor, and what all share is always a feast.
    int quality = prepared ? PreparedQuality + GrowsCropOf(menu) : ration.Policy != RationPolicy::Strict;
    if (ration.Policy == RationPolicy::Generous) ++quality;
    if (ration.Policy == RationPolicy::Strict) --quality;
    quality = std::max(quality, experience.IsFavorite ? FavoriteQuality : PoorQuality);
    if (communal) quality = CommunalQuality;
    experience.Quality = quality;

    const QualityEffects& effects = Qualities[quality];
    experience.FullnessBonus = effects.Fullness;
    experience.HappinessChange =
        effects.Happiness + ration.HappinessChange + (experience.IsFavorite ? 3 : 0) + (hasTable ? 1 : 0);
    experience.ComfortChange = effects.Comfort + (experience.IsFavorite ? 3 : 0) + (hasTable ? 4 : 0);
    experience.SocialChange = (hasTable ? 8 : 0) + (communal ? 34 : experience.IsFavorite ? 4 : 0);
    return experience;
}

MealExperience ColonyWelfareSystem::RecordMeal(SettlerAgent& resident, bool communal, const std::string& meal,
                                               bool prepared, std::optional<RationPolicy> served)
{
    const RationDefinition& ration = RowOf(RationTable, served.value_or(currentPolicy), RationPolicy::Standard);
    MealExperience experience = CreateMealExperience(resident, communal, meal, prepared, ration);
    const auto count = [](int& counter, bool counts) { counter = CappedSum(counter, counts); };
    count(mealsServed, true);
    // Good raw food counts like a prepared meal.
    count(preparedMealsServed, experience.Quality >= PreparedQuality);
    count(favoriteMealsServed, experience.IsFavorite);
    count(poorMealsServed, experience.Quality == PoorQuality);

    resident.RecordMealExperience(experience);
    if (!game) return experience;
    if (game->Quests) game->Quests->ReconcileProgress();
    game->RequestSave();
    return experience;
}

int ColonyWelfareSystem::EstimatedMealsRemaining() const
{
    if (!game) return 0;
    const RationDefinition& ration = CurrentDefinition();
    std::int64_t meals = std::int64_t{ration.Meals} * (game->Inventory->Get(ResourceKind::Food) / ration.FoodCost);
    if (FoodForNextMeal(ration) == 0) ++meals;
    return CappedSum(game->Cooking ? game->Cooking->TotalPreparedServings() : 0, meals);
}

// ---- The colony as a whole

int ColonyWelfareSystem::ResidentCount() const { return game ? static_cast<int>(game->Settlers().size()) : 0; }

float ColonyWelfareSystem::AverageComfort() const
{
    return AverageOfPresent(game, UnknownAverage, [](const SettlerAgent& resident) { return resident.Comfort(); });
}
float ColonyWelfareSystem::AverageSocialNeed() const
{
    return AverageOfPresent(game, UnknownAverage, [](const SettlerAgent& resident) { return resident.SocialNeed(); });
}
float ColonyWelfareSystem::AverageSafety() const
{
    return AverageOfPresent(game, UnknownAverage, [](const SettlerAgent& resident) { return resident.Safety(); });
}

int ColonyWelfareSystem::ResidentsNeedingCare() const
{
    int count = 0;
    ForEachPresent(game, [&](const SettlerAgent& resident) {
        count += std::min({resident.Comfort(), resident.SocialNeed(), resident.Safety()}) < CareThreshold;
    });
    return count;
}

float ColonyWelfareSystem::Approval() const
{
    if (ResidentCount() == 0) return UnknownAverage;
    // The weights leave five points for homes.
    constexpr float needs = 0.95f;
    const float content = AverageOfPresent(game, needs * UnknownAverage, [](const SettlerAgent& resident) {
        return 0.22 * resident.Happiness() + 0.12 * resident.Health() + 0.1 * resident.Hunger() +
               0.1 * resident.Thirst() + 0.08 * resident.Warmth() + 0.07 * resident.Trust() + 0.1 * resident.Comfort() +
               0.08 * resident.SocialNeed() + 0.08 * resident.Safety();
    });
    const float housed =
        static_cast<float>(game->Residents->HousedResidentCount()) / static_cast<float>(ResidentCount());
    return std::clamp(content + 5 * housed, 0.0f, 100.0f);
}

std::string ColonyWelfareSystem::MoraleName() const { return BandOf(Approval()).Name; }
float ColonyWelfareSystem::WorkSpeedMultiplier() const { return BandOf(Approval()).WorkSpeed; }
}
