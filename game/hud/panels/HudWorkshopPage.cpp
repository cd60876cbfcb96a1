#include "game/hud/panels/HudWorkshopPage.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr int RecipesInARow = 4;
constexpr float CardHeight = 209;
}

void HudWorkshopPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 20, 25, 20});
    card.Add(CreateLabel("WORKSHOP PRODUCTION", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "Crafted stock", 14, HudColors::MutedText, false, 34, 4);
    // Beside it stands the button.
    summary->SetHeight(Automatic).SetMinHeight(34).SetMargin(Side::Right, 130);
    queue = &HudCards::AddText(card, "Workshop queue idle", 14, VantrethPalette::Gold, true, 20, 4);
    AddCloseButton(card, "CLOSE", 120, 25, 18);

    Element& grid = card.Add<Element>();
    grid.SetRow().SetWrap().SetHeight(2 * CardHeight + 14).SetMargin(Side::Top, 13).SetShrink(0);
    const int count = static_cast<int>(ProductionSystem::Recipes().size());
    for (int i = 0; i < count; ++i) AddRecipe(grid, i);
    StackUpright(grid, 2);
}

void HudWorkshopPage::AddRecipe(Element& grid, int index)
{
    const CraftRecipeDefinition& recipe = ProductionSystem::Recipes()[static_cast<std::size_t>(index)];
    Element& card = ApplyCardStyle(grid.Add<Element>());
    card.SetSize(230, CardHeight).SetPaddings({15, 13, 15, 11}).SetShrink(0);
    card.SetMargin(Side::Right, index % RecipesInARow == RecipesInARow - 1 ? 0 : 10);
    card.SetMargin(Side::Bottom, index < RecipesInARow ? 14 : 0);
    HudCards::AddText(card, ToUpper(recipe.Name), 17, VantrethPalette::Cream, true, 21).SetSingleLine();
    HudCards::AddText(card, recipe.Description, 14, HudColors::MutedText, false, 51, 4);
    Label& output = HudCards::AddText(card, recipe.OutputText, 14, VantrethPalette::Gold, true, 34, 5);
    if (recipe.Id == CraftRecipeId::IronIngot) ingots = &output;
    HudCards::AddText(card, Fill("{0}  -  {1}s", recipe.CostText(), recipe.DurationSeconds), 14, HudColors::MutedText,
                      false, 24)
        .SetSingleLine();

    StableButton& reserve = HudCards::AddAction(card, "RESERVE PROJECT", 44);
    reserve.Clicked.Subscribe(hud, [this, index] { Reserve(index); });
    recipes.push_back(&reserve);
}

bool HudWorkshopPage::HasWorkshop() const
{
    const BuildingSystem* buildings = hud.Game()->Buildings;
    return buildings && buildings->HasBuilding(BuildingKind::Workshop);
}

void HudWorkshopPage::Open()
{
    if (!HasWorkshop()) return hud.ShowToast("Build and select a Workshop to use production.");
    Show(HudClears::Building);
}

void HudWorkshopPage::Refresh()
{
    using enum CraftRecipeId;
    const ProductionSystem* production = hud.Game()->Production;
    if (!production || !hud.IsTimeForTexts()) return;

    const auto made = [&](CraftRecipeId id) { return production->CraftedCount(id); };
    SetTextIfChanged(
        summary,
        Fill("STOCK  Timber parts {0}  -  Stone bricks {1}  -  Tools {2}  -  Medicine {3}  -  Bows {4}  -  Swords {5}  "
             "-  Armor {6}\n",
             made(TimberParts), made(StoneBricks), made(ToolKit), made(MedicinePack), made(HuntingBow), made(IronSword),
             made(PaddedArmor)) +
            Fill("RESIDENT WORK  {0} completed  -  {1} total project{1:|s}", production->LaborActionsCompleted(),
                 production->ProjectsCompleted()));
    SetTextIfChanged(queue, Fill("QUEUE {0} / {1}  -  {2}", production->QueueCount(),
                                 ProductionSystem::MaximumQueuedProjects, production->QueueSummary()));
    SetTextIfChanged(ingots,
                     Fill("{0} iron ingot{0:|s} for tools, weapons, and armor", production->IngotsOfOneProject()));

    const bool hasWorkshop = HasWorkshop();
    const bool isFull = production->QueueCount() >= ProductionSystem::MaximumQueuedProjects;
    for (std::size_t i = 0; i < recipes.size(); ++i)
    {
        const CraftRecipeDefinition& recipe = ProductionSystem::Recipes()[i];
        const int index = static_cast<int>(i);
        const bool isUnlocked = production->IsRecipeUnlocked(index);
        const bool isAffordable = production->CanAfford(recipe);
        std::string caption = "RESERVE PROJECT";
        if (!isUnlocked) caption = "RESEARCH " + ToUpper(production->RecipeRequirementText(index));
        else if (!hasWorkshop) caption = "BUILD A WORKSHOP";
        else if (isFull) caption = "QUEUE FULL";
        else if (!isAffordable) caption = "NEEDS " + ToUpper(recipe.CostText());
        SetTextIfChanged(recipes[i], caption);
        HudCards::ShowAsReady(recipes[i], isUnlocked && hasWorkshop && !isFull && isAffordable);
    }
}

void HudWorkshopPage::Reserve(int index)
{
    if (!hud.Game()->Production) return;
    std::string message;
    hud.Game()->Production->TryQueue(index, message);
    hud.ShowToast(message);
    Close();
}
}
