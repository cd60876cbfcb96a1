#include "game/economy/CookingSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <cstdlib>
#include <numeric>

namespace Vantreth
{
namespace
{
// Of one resident at normal pace.
constexpr float WorkSecondsPerBatch = 8;
constexpr int MostServingsOfAMenu = 999;
constexpr int TargetOptions[] = {8, 12, 20, 32};

constexpr WorkMilestones Batches{ChronicleCategory::Community,
                                 "The First Cooked Meal",
                                 " prepared the first resident-cooked meal batch.",
                                 10,
                                 "A Kitchen with a Rhythm",
                                 "Ten meal batches now carry the skill and time of the colony's cooks."};

int ClosestTarget(int requested)
{
    return *std::ranges::min_element(
        TargetOptions, {}, [&](int option) { return std::abs(std::int64_t{option} - std::int64_t{requested}); });
}
}

void CookingSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    preparedServings.assign(ColonyWelfareSystem::Menus().size(), 0);
    for (std::size_t i = 0; i < std::min(preparedServings.size(), loaded.KitchenPreparedServings.size()); ++i)
        preparedServings[i] = std::clamp(loaded.KitchenPreparedServings[i], 0, MostServingsOfAMenu);

    const bool hasBatch = loaded.ActiveCookingMenu >= 0 && loaded.ActiveCookingMenu < std::ssize(preparedServings) &&
                          loaded.ActiveCookingReservedFood > 0;
    activeMenuIndex = hasBatch ? loaded.ActiveCookingMenu : -1;
    activeWork = hasBatch ? Clamp01(loaded.ActiveCookingWork) : 0;
    reservedFood = hasBatch ? loaded.ActiveCookingReservedFood : 0;

    laborActionsCompleted = std::max(0, loaded.CookingLaborActions);
    batchesCompleted = std::max(loaded.CookingBatchesCompleted, laborActionsCompleted);
    isPaused = loaded.CookingPaused;
    targetServings = ClosestTarget(loaded.CookingTargetServings);
}

void CookingSystem::Capture(VantrethSaveData& record) const
{
    record.KitchenPreparedServings = preparedServings;
    record.ActiveCookingMenu = activeMenuIndex;
    record.ActiveCookingWork = activeWork;
    record.ActiveCookId = activeCookId;
    record.ActiveCookingReservedFood = reservedFood;
    record.CookingLaborActions = laborActionsCompleted;
    record.CookingBatchesCompleted = batchesCompleted;
    record.CookingPaused = isPaused;
    record.CookingTargetServings = targetServings;
}

bool CookingSystem::HasKitchen() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Kitchen);
}

// ---- The pantry

int CookingSystem::TotalPreparedServings() const
{
    return std::accumulate(preparedServings.begin(), preparedServings.end(), 0);
}

int CookingSystem::ServingsOf(int menuIndex) const
{
    return menuIndex >= 0 && menuIndex < std::ssize(preparedServings) ? preparedServings[menuIndex] : 0;
}

int CookingSystem::FirstStockedMenu() const
{
    const auto stocked = std::ranges::find_if(preparedServings, [](int servings) { return servings > 0; });
    return stocked == preparedServings.end() ? -1 : static_cast<int>(stocked - preparedServings.begin());
}

bool CookingSystem::TryTakePreparedServing(const std::string& preferredMeal, std::string& mealName)
{
    mealName.clear();
    int menu = ColonyWelfareSystem::MenuIndexForName(preferredMeal);
    if (ServingsOf(menu) == 0 && game && game->Welfare) menu = game->Welfare->CurrentMenuIndex();
    if (ServingsOf(menu) == 0) menu = FirstStockedMenu();
    if (menu < 0) return false;

    --preparedServings[menu];
    mealName = ColonyWelfareSystem::MenuNameAt(menu);
    game->RequestSave();
    return true;
}

std::string CookingSystem::PantrySummary() const
{
    std::string summary;
    for (int menu = 0; menu < std::ssize(preparedServings); ++menu)
        if (ServingsOf(menu) > 0)
            summary += (summary.empty() ? "" : "  •  ") +
                       Fill("{0} {1}", ColonyWelfareSystem::MenuNameAt(menu), ServingsOf(menu));
    return summary.empty() ? "Pantry empty" : summary;
}

// ---- What the player decides

int CookingSystem::TargetServings() const
{
    const bool isLargest = targetServings == *std::ranges::max_element(TargetOptions);
    return isLargest ? std::max(targetServings, static_cast<int>(game->Settlers().size())) : targetServings;
}

bool CookingSystem::TryTogglePaused(std::string& message)
{
    if (!HasKitchen()) return Refuse(message, "Build a Community Kitchen first.");

    isPaused = !isPaused;
    const int percent = ActiveProgressPercent();
    if (isPaused)
    {
        activeCookId.clear();
        message = HasActiveBatch() ? Fill("Cooking paused at {0}%. Reserved food and work are saved.", percent)
                                   : "Cooking paused. Prepared pantry stock remains available.";
    }
    else
        message = HasActiveBatch()
                      ? Fill("Cooking resumed at {0}%. Cooking Duty may reclaim it.", percent)
                      : Fill("Cooking resumed. Residents will stock {0} prepared servings.", TargetServings());
    game->RequestSave();
    return true;
}

bool CookingSystem::TryCycleTarget(std::string& message)
{
    if (!HasKitchen()) return Refuse(message, "Build a Community Kitchen first.");

    const auto* current = std::ranges::find(TargetOptions, targetServings);
    targetServings = current + 1 < std::end(TargetOptions) ? current[1] : TargetOptions[0];
    game->RequestSave();
    message = Fill("Kitchen pantry target set to {0} servings.", TargetServings());
    return true;
}

// ---- The batch

int CookingSystem::ActiveProgressPercent() const { return WorkSites::Percent(activeWork); }

std::string CookingSystem::ActiveMenuName() const
{
    return activeMenuIndex >= 0 ? ColonyWelfareSystem::MenuNameAt(activeMenuIndex) : "No active batch";
}

std::string CookingSystem::ActiveCookName() const
{
    return WorkSites::WorkerName(game, activeCookId, "Awaiting a resident");
}

std::string CookingSystem::Status() const
{
    const int pantry = TotalPreparedServings(), target = TargetServings();
    if (!HasKitchen()) return "Build a Community Kitchen.";
    if (isPaused && !HasActiveBatch()) return Fill("Cooking paused — pantry {0}/{1}", pantry, target);
    if (isPaused)
        return Fill("Cooking paused at {0}% — {1} food remains reserved", ActiveProgressPercent(), reservedFood);
    if (HasActiveBatch()) return Fill("{0} {1}% — {2}", ActiveMenuName(), ActiveProgressPercent(), ActiveCookName());
    if (pantry < target) return Fill("Pantry {0}/{1} — awaiting a cook", pantry, target);
    return Fill("Pantry target reached — {0}/{1} servings", pantry, target);
}

bool CookingSystem::TryReserveBatch(std::string& message)
{
    const int pantry = TotalPreparedServings();
    if (pantry >= TargetServings())
        return Refuse(message, "Prepared pantry target reached ({0}/{1}).", pantry, TargetServings());
    const ColonyWelfareSystem* welfare = game->Welfare;
    const RationDefinition* ration = welfare ? &welfare->CurrentDefinition() : nullptr;
    const int cost = ration ? BatchSize * ration->FoodCost / ration->Meals : BatchSize;
    if (!game->Inventory->Spend(0, 0, cost, 0, 0))
        return Refuse(message, "A {0}-serving batch needs {1} raw food under {2}.", BatchSize, cost,
                      ration ? ration->Name : "the current ration policy");

    activeMenuIndex = welfare ? welfare->CurrentMenuIndex() : 0;
    activeWork = 0;
    activeCookId.clear();
    reservedFood = cost;
    game->RequestSave();
    return true;
}

// ---- The cook's side

bool CookingSystem::HasAvailableWork() const
{
    return !isPaused && (HasActiveBatch() || TotalPreparedServings() < TargetServings()) && HasKitchen();
}

bool CookingSystem::TryClaimWork(SettlerAgent* worker, PlacedBuilding*& kitchen, WorldTile*& approach,
                                 std::string& message)
{
    kitchen = nullptr;
    approach = nullptr;
    if (!worker || !game) return Refuse(message, "Choose a resident first.");
    if (isPaused) return Refuse(message, "Kitchen production is paused.");
    if (!HasKitchen()) return Refuse(message, "Build a Community Kitchen first.");
    if (!WorkSites::IsFreeFor(activeCookId, *worker))
        return Refuse(message, "{0} is already preparing {1}.", ActiveCookName(), ActiveMenuName());
    // Its food stays reserved even if nobody can reach the kitchen.
    if (!HasActiveBatch() && !TryReserveBatch(message)) return false;
    const WorkSite nearest = WorkSites::FindNearestFromFront(*game, *worker, BuildingKind::Kitchen);
    if (!nearest.Building) return Refuse(message, "No clear working space is reachable beside the Kitchen.");

    kitchen = nearest.Building;
    approach = nearest.Approach;
    activeCookId = worker->SettlerId();
    game->RequestSave();
    message = Fill("{0} claimed {1} at {2}%.", worker->DisplayName(), ActiveMenuName(), ActiveProgressPercent());
    return true;
}

bool CookingSystem::IsClaimValid(const SettlerAgent* worker) const
{
    return worker && HasActiveBatch() && !isPaused && activeCookId == worker->SettlerId() && HasKitchen();
}

bool CookingSystem::ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result)
{
    completed = false;
    result.clear();
    if (!IsClaimValid(worker)) return false;
    activeWork = Clamp01(activeWork + std::max(0.0f, workSeconds) / WorkSecondsPerBatch);
    if (activeWork < 1) return true;
    completed = true;
    FinishBatch(*worker, result);
    return true;
}

void CookingSystem::FinishBatch(SettlerAgent& cook, std::string& result)
{
    const std::string menu = ActiveMenuName();
    const std::string& name = cook.DisplayName();
    int& servings = preparedServings[activeMenuIndex];
    servings = std::min(servings + BatchSize, MostServingsOfAMenu);
    laborActionsCompleted = CappedSum(laborActionsCompleted, 1);
    batchesCompleted = CappedSum(batchesCompleted, 1);
    activeCookId.clear();
    activeMenuIndex = -1;
    activeWork = 0;
    reservedFood = 0;

    result = Fill("{0} prepared {1} servings of {2}.", name, BatchSize, menu);
    cook.RecordMemory("Cooked " + menu, name + " turned reserved supplies into a prepared meal batch for the colony.",
                      6);
    WorkSites::RecordMilestone(*game, Batches, laborActionsCompleted, cook);
    if (game->Research) game->Research->RecordActivity(3);
    if (game->Quests) game->Quests->NotifyCookingLabor();
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
}

void CookingSystem::ReleaseWork(const SettlerAgent* worker)
{
    if (game) WorkSites::Release(*game, activeCookId, worker);
}
}
