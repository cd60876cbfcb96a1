/*
 * Runs the Workshop from paid order to finished thing. TryQueue takes the materials and either
 * starts the recipe or puts it behind the active one; a resident then claims it through
 * TryClaimWork and feeds it seconds through ContributeWork until Finish hands out the product and
 * moves the queue on. The active recipe, its share of work and the claiming resident's id are
 * shared by these steps and change together in Begin. Configure must come first, because it sets
 * the game that most operations reach through. Refined iron goes to the colony's inventory, the
 * other products to counters kept here.
 */
#include "game/economy/ProductionSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/WorkSites.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <iterator>

namespace Vantreth
{
namespace
{
// Earlier versions produced by the clock, without anybody at work.
constexpr int LastTimedVersion = 50;
// Kits past the tenth still count as stock but add no speed: 10 times 0.02 is the +20% the recipe
// text promises.
constexpr int MostToolKitsThatHelp = 10;

using enum CraftRecipeId;

// A row's position is the recipe index held by activeRecipe, the queue and the saves, while the
// crafted counters go by Id. Rows must therefore follow the numbers of CraftRecipeId, and moving
// one changes what saved projects mean. The numbers are wood, stone, food, iron, ore and seconds
// of labor: a Medicine Pack takes 2 food, 1 iron and 14 seconds.
constexpr CraftRecipeDefinition Table[] = {
    {TimberParts,
     "Timber Parts",
     "Shape beams, pegs, braces, and repair stock.",
     "1 timber part - strengthens guild rallies",
     8,
     0,
     0,
     0,
     0,
     8,
     {}},
    {StoneBricks,
     "Stone Bricks",
     "Cut stable masonry for foundations and defenses.",
     "1 stone brick - strengthens guild rallies",
     0,
     6,
     0,
     0,
     0,
     10,
     {}},
    {ToolKit,
     "Tool Kit",
     "Maintain axes, picks, hammers, and field tools.",
     "+2% gathering speed, stacks to +20%",
     4,
     0,
     0,
     1,
     0,
     14,
     {}},
    {MedicinePack,
     "Medicine Pack",
     "Prepare clean bandages and emergency treatment.",
     "Auto-used below 45% health to restore 30",
     0,
     0,
     2,
     1,
     0,
     14,
     {}},
    {HuntingBow, "Hunting Bow", "A recurved field bow for hunting and defense.",
     "Equip to one resident - ranged attacks", 6, 0, 0, 1, 0, 18, ResearchId::TrailLogistics},
    {PaddedArmor, "Padded Armor", "Layered hide, timber splints, and iron protect the torso.",
     "Equip to one resident - 35% less damage", 4, 2, 0, 2, 0, 20, ResearchId::PalisadeEngineering},
    {IronIngot,
     "Iron Ingots",
     "Work raw ore through the forge and reusable charcoal bed.",
     "1 iron ingot for tools, weapons, and armor",
     0,
     0,
     0,
     0,
     2,
     12,
     {}},
    {IronSword, "Iron Sword", "Forge a balanced frontier blade for close defense.",
     "Equip to one resident - powerful melee attacks", 4, 0, 0, 5, 0, 24, ResearchId::BloomeryMethods},
};

// Measured against laborActionsCompleted, so projects finished by the clock don't count. The 8 and
// the word "Eight" in the last text belong together.
constexpr WorkMilestones Projects{ChronicleCategory::Building,
                                  "Hands at the Workbench",
                                  " completed the colony's first resident-worked Workshop project.",
                                  8,
                                  "A Skilled Workshop",
                                  "Eight Workshop projects now carry the names and labor of colony residents."};

// Guards the index into crafted, which has one slot for each of the eight rows. A ninth recipe
// needs a larger array as well. Iron Ingots pass, too, though their slot stays at zero.
bool IsItem(CraftRecipeId id) { return ProductionSystem::IsValidRecipe(static_cast<int>(id)); }
}

// Names just the materials that cost something, with ore ahead of iron: Padded Armor gives "4 wood
// + 2 stone + 2 iron". A recipe without costs gives an empty text.
std::string CraftRecipeDefinition::CostText() const
{
    const std::pair<int, const char*> costs[] = {
        {WoodCost, "wood"}, {StoneCost, "stone"}, {FoodCost, "food"}, {IronOreCost, "ore"}, {IronCost, "iron"}};
    std::string text;
    for (const auto& [amount, name] : costs)
        if (amount > 0) text += (text.empty() ? "" : " + ") + Fill("{0} {1}", amount, name);
    return text;
}

std::span<const CraftRecipeDefinition> ProductionSystem::Recipes() { return Table; }

// Restores counters first, then the active project, then the queue, since each step builds on the
// one before. The saved worker is not taken over: after loading, a resident has to claim the
// project again.
void ProductionSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    const std::pair<CraftRecipeId, int> stock[] = {
        {TimberParts, loaded.CraftedTimberParts}, {StoneBricks, loaded.CraftedStoneBricks},
        {ToolKit, loaded.CraftedToolKits},        {MedicinePack, loaded.CraftedMedicinePacks},
        {HuntingBow, loaded.CraftedHuntingBows},  {PaddedArmor, loaded.CraftedPaddedArmor},
        {IronSword, loaded.CraftedIronSwords}};
    for (const auto& [id, amount] : stock) crafted[static_cast<std::size_t>(id)] = std::max(0, amount);

    laborActionsCompleted = std::max(0, loaded.WorkshopLaborActions);
    // A project worked by a resident raises both counters, so the total can't be below the labor
    // count. This also lifts a negative saved total to at least zero.
    projectsCompleted = std::max(loaded.WorkshopProjectsCompleted, laborActionsCompleted);

    // Begin sets the work to zero, so the saved share may only be put back after this call.
    Begin(IsValidRecipe(loaded.ActiveCraftRecipe) ? loaded.ActiveCraftRecipe : -1);
    waiting.clear();
    activeWork = activeRecipe >= 0 ? Clamp01(loaded.ActiveCraftWork) : 0;
    // Unknown recipes are dropped, and so is whatever exceeds the limit. The active project takes
    // one place: with one running, at most five are loaded behind it.
    for (const int recipe : loaded.CraftQueue)
        if (IsValidRecipe(recipe) && QueueCount() < MaximumQueuedProjects) waiting.push_back(recipe);

    // Needs the queue loaded above, because finished projects pull the next ones from it. It also
    // replaces the share of work read from the save.
    if (loaded.Version <= LastTimedVersion) FinishTimedProjects(loaded.ActiveCraftEndsUnix);
    // Keeps the rule that nothing waits while no project is active. TryQueue relies on it when it
    // starts a new recipe at once.
    if (activeRecipe < 0) BeginNext();
}

// Iron ingots have no field here because they are part of the colony's inventory, not of crafted.
void ProductionSystem::Capture(VantrethSaveData& record) const
{
    record.CraftedTimberParts = crafted[static_cast<std::size_t>(TimberParts)];
    record.CraftedStoneBricks = crafted[static_cast<std::size_t>(StoneBricks)];
    record.CraftedToolKits = crafted[static_cast<std::size_t>(ToolKit)];
    record.CraftedMedicinePacks = crafted[static_cast<std::size_t>(MedicinePack)];
    record.CraftedHuntingBows = crafted[static_cast<std::size_t>(HuntingBow)];
    record.CraftedPaddedArmor = crafted[static_cast<std::size_t>(PaddedArmor)];
    record.CraftedIronSwords = crafted[static_cast<std::size_t>(IronSword)];
    record.ActiveCraftRecipe = activeRecipe;
    // Progress is saved as a share of work, so there is no end time to write. FinishTimedProjects
    // takes zero or less as none.
    record.ActiveCraftEndsUnix = 0;
    record.ActiveCraftWork = activeWork;
    record.ActiveCraftWorkerId = activeWorkerId;
    record.WorkshopLaborActions = laborActionsCompleted;
    record.WorkshopProjectsCompleted = projectsCompleted;
    record.CraftQueue.assign(waiting.begin(), waiting.end());
}

// What the clock has finished is produced; the running project goes on with the share of its time that has passed.
void ProductionSystem::FinishTimedProjects(std::int64_t endsUnix)
{
    // Without a usable end time the project starts over from zero, but stays active.
    activeWork = 0;
    if (!Active() || endsUnix <= 0) return;

    const std::int64_t now = Time::Utc();
    // The limit lets a full queue of six run out. Example: Timber Parts ended 5 seconds ago and
    // Stone Bricks wait with 10 seconds. The parts are produced, the end moves to 5 seconds from
    // now, and the bricks go on at 1 - 5/10 = 0.5.
    for (int i = 0; i <= MaximumQueuedProjects && endsUnix <= now; ++i)
    {
        // Must come before BeginNext, which changes what Active returns. Ingots go to
        // game->Inventory, and get the refining bonus only if Research has already loaded its
        // discoveries.
        Produce(*Active());
        // laborActionsCompleted stays as it is, since no resident worked on this.
        projectsCompleted = CappedSum(projectsCompleted, 1);
        BeginNext();
        if (!Active()) return;
        // The next project counts from the end of the previous one, not from now, so a long
        // absence can finish several.
        endsUnix += Active()->DurationSeconds;
    }
    const std::int64_t left = std::max<std::int64_t>(CappedTimeDifference(endsUnix, now), 0);
    // An end further away than the whole duration makes this negative, and Clamp01 turns it into
    // zero.
    activeWork = Clamp01(1 - static_cast<float>(left) / static_cast<float>(Active()->DurationSeconds));
}

// ---- Recipes

bool ProductionSystem::IsValidRecipe(int index) { return index >= 0 && index < std::ssize(Table); }

// Recipes without required research are open even before a game is set. The others stay locked as
// long as there is no Research to ask.
bool ProductionSystem::IsRecipeUnlocked(int index) const
{
    if (!IsValidRecipe(index)) return false;
    const std::optional<ResearchId> required = Table[index].RequiredResearch;
    return !required || (game && game->Research && game->Research->IsComplete(*required));
}

// Uses the ResearchId as a position in the research table, so that table has to keep the order of
// the ids. Empty for an unknown recipe or one that needs no research.
std::string ProductionSystem::RecipeRequirementText(int index) const
{
    if (!IsValidRecipe(index) || !Table[index].RequiredResearch) return {};
    return ResearchSystem::Definitions()[static_cast<std::size_t>(*Table[index].RequiredResearch)].Name;
}

// Ore and iron are compared one by one, apart from the joint check of wood, stone and food. There
// is no test for a missing game or inventory: callers need both. TryQueue gets here only after
// HasWorkshop has found a game.
bool ProductionSystem::CanAfford(const CraftRecipeDefinition& recipe) const
{
    const ResourceInventory& stock = *game->Inventory;
    return stock.CanAfford(recipe.WoodCost, recipe.StoneCost, recipe.FoodCost, 0, 0) &&
           stock.Get(ResourceKind::IronOre) >= recipe.IronOreCost && stock.Get(ResourceKind::Iron) >= recipe.IronCost;
}

// ---- The queue

const CraftRecipeDefinition* ProductionSystem::Active() const
{
    // Points into the constant table, not into the queue, so a recipe taken from here stays valid
    // after the queue moves on. Finish depends on that.
    return IsValidRecipe(activeRecipe) ? &Table[activeRecipe] : nullptr;
}

bool ProductionSystem::HasWorkshop() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Workshop);
}

int ProductionSystem::QueueCount() const { return static_cast<int>(waiting.size()) + (Active() ? 1 : 0); }

// The checks come before the first change, so a refused order costs nothing and leaves the queue
// alone.
bool ProductionSystem::TryQueue(int recipeIndex, std::string& message)
{
    if (!IsValidRecipe(recipeIndex)) return Refuse(message, "That Workshop recipe is unavailable.");
    const CraftRecipeDefinition& recipe = Table[recipeIndex];
    if (!IsRecipeUnlocked(recipeIndex))
        return Refuse(message, "Research {0} before crafting {1}.", RecipeRequirementText(recipeIndex), recipe.Name);
    // Also proves that game and game->Buildings are there, which the lines below use.
    if (!HasWorkshop()) return Refuse(message, "Build a Workshop before queuing production.");
    if (QueueCount() >= MaximumQueuedProjects)
        return Refuse(message, "The Workshop queue is full. Let a resident finish a project first.");
    if (game->Buildings && game->Buildings->MustKeepForStockpile(recipe.WoodCost, recipe.StoneCost))
        return Refuse(message, "{0}", PlacementRules::StockpileFirst);
    // CanAfford has to come first: Spend is given only wood, stone and food, and these would be
    // gone if ore or iron turned out to be short.
    if (!CanAfford(recipe) || !game->Inventory->Spend(recipe.WoodCost, recipe.StoneCost, recipe.FoodCost, 0, 0))
        return Refuse(message, "{0} needs {1}.", recipe.Name, recipe.CostText());

    // Both amounts were checked by CanAfford, so these negative additions can't take more than
    // there is.
    game->Inventory->Add(ResourceKind::IronOre, -recipe.IronOreCost, true);
    game->Inventory->Add(ResourceKind::Iron, -recipe.IronCost, true);
    if (Active())
    {
        // Pushed before the message is made, so its total includes the new project and the active
        // one.
        waiting.push_back(recipeIndex);
        message = Fill("{0} reserved in the Workshop queue ({1} total).", recipe.Name, QueueCount());
    }
    else
    {
        Begin(recipeIndex);
        message = Fill("{0} reserved. Assign Industry Duty or enable Crafting work ({1}s of labor).", recipe.Name,
                       recipe.DurationSeconds);
    }
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
    return true;
}

// Clears work and claim along with the change of recipe. Otherwise the next project would inherit
// progress, and the last worker would still hold it.
void ProductionSystem::Begin(int recipe)
{
    activeRecipe = recipe;
    activeWork = 0;
    activeWorkerId.clear();
}

// The front is read before it is popped. With an empty queue the recipe becomes -1 and the
// Workshop is idle.
void ProductionSystem::BeginNext()
{
    Begin(waiting.empty() ? -1 : waiting.front());
    if (!waiting.empty()) waiting.pop_front();
}

// ---- For the panels

std::string ProductionSystem::ActiveRecipeName() const { return Active() ? Active()->Name : "No active project"; }

std::string ProductionSystem::ActiveWorkerName() const
{
    return WorkSites::WorkerName(game, activeWorkerId, "Awaiting a resident");
}

std::string ProductionSystem::ActiveCountdown() const
{
    if (!Active()) return "Workshop queue idle";
    return Fill("{0}  -  {1}%  -  {2}", Active()->Name, WorkSites::Percent(activeWork), ActiveWorkerName());
}

// The number waiting leaves out the active project, unlike QueueCount: one active and two behind
// it read as 2 waiting.
std::string ProductionSystem::QueueSummary() const
{
    if (!Active()) return "No active project";
    return waiting.empty() ? ActiveCountdown() : Fill("{0}  -  {1} waiting", ActiveCountdown(), waiting.size());
}

// ---- Crafted things

int ProductionSystem::CraftedCount(CraftRecipeId id) const
{
    // Reads the inventory directly, so iron from other sources counts as well.
    if (id == IronIngot) return game ? game->Inventory->Get(ResourceKind::Iron) : 0;
    return IsItem(id) ? crafted[static_cast<std::size_t>(id)] : 0;
}

// Zero, negative amounts and unknown ids are ignored. Otherwise game must be set, as the save
// request doesn't test it.
void ProductionSystem::GrantCrafted(CraftRecipeId id, int amount)
{
    if (amount <= 0 || !IsItem(id)) return;
    if (id == IronIngot) game->Inventory->Add(ResourceKind::Iron, amount, true);
    else
    {
        int& stock = crafted[static_cast<std::size_t>(id)];
        stock = CappedSum(stock, amount);
    }
    game->RequestSave();
}

// Takes the whole amount or nothing. Unknown ids count as zero in CraftedCount, so they are
// refused here before they could index crafted.
bool ProductionSystem::TrySpendCrafted(CraftRecipeId id, int amount)
{
    if (amount <= 0 || CraftedCount(id) < amount) return false;
    if (id == IronIngot) game->Inventory->Add(ResourceKind::Iron, -amount, true);
    else crafted[static_cast<std::size_t>(id)] -= amount;
    game->RequestSave();
    return true;
}

bool ProductionSystem::TryUseMedicine() { return TrySpendCrafted(MedicinePack, 1); }

// Kits are counted, not used up: 3 give 1.06, and 10 or 25 both give 1.2.
float ProductionSystem::ToolWorkMultiplier() const
{
    return 1 + 0.02f * static_cast<float>(std::min(CraftedCount(ToolKit), MostToolKitsThatHelp));
}

// ---- The worker's side

bool ProductionSystem::HasAvailableWork() const { return Active() && HasWorkshop(); }

// Finds a place to work and records the resident as holder of the active project. On a refusal
// workshop and approach are null and the claim is unchanged, because the id is written only after
// a reachable site was found.
bool ProductionSystem::TryClaimWork(SettlerAgent* worker, PlacedBuilding*& workshop, WorldTile*& approach,
                                    std::string& message)
{
    workshop = nullptr;
    approach = nullptr;
    if (!worker || !game) return Refuse(message, "Choose a resident first.");
    if (!Active()) return Refuse(message, "Queue a Workshop project first.");
    if (!HasWorkshop()) return Refuse(message, "Build a Workshop first.");
    if (!WorkSites::IsFreeFor(activeWorkerId, *worker))
        return Refuse(message, "{0} is already working on {1}.", ActiveWorkerName(), Active()->Name);
    const WorkSite nearest = WorkSites::FindNearestFromFront(*game, *worker, BuildingKind::Workshop);
    if (!nearest.Building) return Refuse(message, "No clear working space is reachable beside the Workshop.");

    workshop = nearest.Building;
    approach = nearest.Approach;
    activeWorkerId = worker->SettlerId();
    game->RequestSave();
    message = Fill("{0} claimed {1} at {2}%.", worker->DisplayName(), Active()->Name, WorkSites::Percent(activeWork));
    return true;
}

// Begin clears the id, so finishing a project ends its claim, and the resident has to claim the
// next one.
bool ProductionSystem::IsClaimValid(const SettlerAgent* worker) const
{
    return worker && Active() && activeWorkerId == worker->SettlerId() && HasWorkshop();
}

// False means the claim no longer holds and nothing was added. True with completed unset means
// that the work goes on.
bool ProductionSystem::ContributeWork(SettlerAgent* worker, float workSeconds, bool& completed, std::string& result)
{
    completed = false;
    result.clear();
    if (!IsClaimValid(worker)) return false;

    const float speed = game->Store ? game->Store->WorkshopSpeedMultiplier() : 1;
    // At speed 1, 2 seconds on Timber Parts (8 seconds) add 0.25. Negative seconds add nothing,
    // and time beyond the end is not carried into the next project.
    activeWork =
        Clamp01(activeWork + std::max(workSeconds, 0.0f) * speed / static_cast<float>(Active()->DurationSeconds));
    if (activeWork < 1) return true;
    completed = true;
    Finish(*worker, result);
    return true;
}

// One ingot, or two once Bloomery Methods is known.
int ProductionSystem::IngotsOfOneProject() const
{
    return 1 + (game && game->Research ? game->Research->WorkshopRefiningBonus() : 0);
}

void ProductionSystem::Produce(const CraftRecipeDefinition& recipe)
{
    if (recipe.Id != IronIngot) return GrantCrafted(recipe.Id, 1);

    // Worked out once, so the inventory and the quests get the same number.
    const int iron = IngotsOfOneProject();
    GrantCrafted(IronIngot, iron);
    if (game->Quests) game->Quests->NotifyResourceGathered(ResourceKind::Iron, iron);
}

// Takes the finished recipe, moves the queue on, and only then tells the others, so that whoever
// looks at the Workshop from those calls finds the next project with no claim on it.
void ProductionSystem::Finish(SettlerAgent& worker, std::string& result)
{
    const CraftRecipeDefinition& recipe = *Active();
    const std::string& name = worker.DisplayName();
    BeginNext();
    Produce(recipe);
    laborActionsCompleted = CappedSum(laborActionsCompleted, 1);
    projectsCompleted = CappedSum(projectsCompleted, 1);

    result = Fill("{0} completed {1}.", name, recipe.Name);
    worker.RecordMemory(Fill("Made {0}", recipe.Name),
                        Fill("{0} completed a full Workshop project for the colony.", name), 5);
    // Comes after the counter was raised, so the first project is reported as 1.
    WorkSites::RecordMilestone(*game, Projects, laborActionsCompleted, worker);
    if (game->Research) game->Research->RecordActivity(4);
    if (game->Quests) game->Quests->NotifyWorkshopLabor();
    if (game->Audio) game->Audio->PlayBuild();
    game->RequestSave();
}

// Leaves activeWork alone: the next resident goes on where this one stopped.
void ProductionSystem::ReleaseWork(const SettlerAgent* worker)
{
    if (game) WorkSites::Release(*game, activeWorkerId, worker);
}
}
