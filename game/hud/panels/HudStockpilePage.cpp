#include "game/hud/panels/HudStockpilePage.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResearchId.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResourceKind.h"
#include "game/economy/StockpilePriorityNames.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
struct Goods
{
    ResourceKind Kind;
    const char* Caption;
};
constexpr std::array<Goods, 6> StoredGoods = {{{ResourceKind::Wood, "WOOD"},
                                               {ResourceKind::Stone, "STONE"},
                                               {ResourceKind::Food, "FOOD"},
                                               {ResourceKind::IronOre, "IRON ORE"},
                                               {ResourceKind::Iron, "IRON"},
                                               {ResourceKind::Water, "WATER"}}};
}

void HudStockpilePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({28, 22, 28, 22});
    card.Add(CreateLabel("STOCKPILE MANAGEMENT", 25, VantrethPalette::Cream, true));
    summary = &card.Add(
        CreateLabel("Configure which supplies residents should deliver here.", 14, HudColors::MutedText, false));
    summary->SetMargin(Side::Top, 5);
    AddCloseButton(card, "CLOSE", 120, 28, 20);

    Element& contents = ApplyCardStyle(card.Add<Element>());
    contents.SetHeight(138).SetMargin(Side::Top, 18).SetPaddings({18, 13, 18, 0}).SetShrink(0);
    contents.SetBorder(Side::Top, 7).SetBorderColor(Side::Top, VantrethPalette::Gold);
    stored = &contents.Add(CreateLabel("Stockpile is empty.", 15, VantrethPalette::Cream, true));
    stored->SetShrinksToFit();
    stored->SetHeight(62);
    deliveries = &contents.Add(CreateLabel("No carried deliveries yet.", 14, HudColors::MutedText, false));

    const auto addRow = [&](float gap) -> Element& {
        Element& row = card.Add<Element>();
        row.SetRow().SetMargin(Side::Top, gap).SetShrink(0);
        return row;
    };
    Element& choices = addRow(20);
    upgrade = &choices.Add(CreateButton("UPGRADE TO LEVEL 2\n12 wood + 4 stone", 410, 70));
    upgrade->SetMargin(Side::Right, 14);
    // The next level, which costs more, takes its place.
    upgrade->Clicked.Subscribe(hud, Once([this] { Upgrade(); }));
    priority = &choices.Add(CreateButton("PRIORITY  NORMAL\nTap to change", 390, 70));
    // Up to the edge of the box above.
    priority->SetGrow(1);
    priority->Clicked.Subscribe(hud, [this] {
        Change([](ColonyLogisticsSystem& logistics, BuildingSaveData& record) { logistics.CyclePriority(record); });
    });

    StackUpright(choices, 2);

    card.Add(CreateLabel("ACCEPTED RESOURCES", 15, VantrethPalette::Cream, true)).SetMargin(Side::Top, 22);
    Element& goods = addRow(8);
    for (std::size_t i = 0; i < filters.size(); ++i)
    {
        const ResourceKind kind = StoredGoods[i].Kind;
        filters[i] = &goods.Add(CreateButton(StoredGoods[i].Caption, 134, 66));
        filters[i]->SetMargin(Side::Right, i + 1 < filters.size() ? 8 : 0);
        filters[i]->Clicked.Subscribe(hud, [this, kind] {
            Change([kind](ColonyLogisticsSystem& logistics, BuildingSaveData& record) {
                logistics.ToggleFilter(record, kind);
            });
        });
    }
    StackUpright(goods, 3);

    Label& footnote = card.Add(CreateLabel("Higher-priority stockpiles are chosen first. Disabling a filter moves that "
                                           "resource into loose colony storage without deleting it.",
                                           14, HudColors::MutedText, false));
    footnote.SetShrinksToFit();
    footnote.SetHeight(48).SetMargin(Side::Top, 20);
}

void HudStockpilePage::Open()
{
    PlacedBuilding* building = hud.SelectedBuilding();
    if (!ColonyLogisticsSystem::IsUsableStockpile(building)) return;
    managed = building;
    Show(HudClears::Nothing);
}

void HudStockpilePage::OnClosed()
{
    managed = nullptr;
    hud.Game()->Inspection->ExitFocusedInspectionToWorld();
}

// ---- Showing

void HudStockpilePage::Refresh()
{
    const ColonyLogisticsSystem* logistics = hud.Game()->Logistics;
    if (!managed || !logistics || !hud.IsTimeForTexts()) return;
    const BuildingSaveData& record = *managed->Data;

    SetTextIfChanged(summary, Fill("Level {0}/5  -  Stockpile at {1}, {2}  -  {3}/{4} used  -  {5} loose colony "
                                   "suppl{5:y|ies}",
                                   record.StockpileLevel, record.X, record.Z, logistics->StoredTotal(record),
                                   ColonyLogisticsSystem::CapacityFor(record), logistics->LooseStorage()));
    SetTextIfChanged(stored, ColonyLogisticsSystem::StoredSummary(record));
    SetTextIfChanged(deliveries, Fill("{0} carried deliver{0:y|ies}  -  {1}", record.StockpileDeliveries,
                                      ColonyLogisticsSystem::LastDeliverySummary(record)));
    SetTextIfChanged(
        priority, Fill("PRIORITY  {0}\nTap to change", ToUpper(StockpilePriorityNames.Name(record.StockpilePriority))));
    RefreshUpgrade(record);
    for (std::size_t i = 0; i < filters.size(); ++i)
    {
        const bool isAccepted = ColonyLogisticsSystem::Accepts(record, StoredGoods[i].Kind);
        SetTextIfChanged(filters[i], Fill("{0}\n{1}", StoredGoods[i].Caption, isAccepted ? "ACCEPT" : "BLOCK"));
        SetButtonColors(filters[i], isAccepted ? VantrethPalette::Gold : HudColors::ButtonColor,
                        isAccepted ? VantrethPalette::Ink : VantrethPalette::Cream);
    }
}

void HudStockpilePage::RefreshUpgrade(const BuildingSaveData& record)
{
    std::string reason;
    const bool canUpgrade = hud.Game()->Logistics->CanUpgradeStockpile(managed, reason);
    const ResearchSystem* research = hud.Game()->Research;
    const int level = std::max(1, record.StockpileLevel);
    const int next = level + 1;

    std::string caption;
    if (level >= ColonyLogisticsSystem::MaximumStockpileLevel)
        caption = Fill("MAX LEVEL 5\n{0} capacity", ColonyLogisticsSystem::CapacityFor(record));
    else if (ColonyLogisticsSystem::RequiresResearchForLevel(next) &&
             !(research && research->IsComplete(ResearchId::TrailLogistics)))
        caption = Fill("LEVEL {0} LOCKED\nResearch Trail Logistics", next);
    else
        caption = Fill("{0}\n{1}", canUpgrade ? Fill("UPGRADE TO LEVEL {0}", next) : Fill("LEVEL {0} NEEDS", next),
                       ColonyLogisticsSystem::UpgradeCostText(level));
    SetTextIfChanged(upgrade, caption);
    SetButtonOpen(upgrade, canUpgrade, true);
}

// ---- What the player changes

void HudStockpilePage::Upgrade()
{
    if (!managed || !hud.Game()->Logistics) return;
    std::string message;
    hud.Game()->Logistics->TryUpgradeStockpile(managed, message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
    hud.QueueHardInterfaceRefresh();
}

template <class Act>
void HudStockpilePage::Change(Act act)
{
    if (!managed || !hud.Game()->Logistics) return;
    act(*hud.Game()->Logistics, *managed->Data);
    hud.AskForTexts();
    Refresh();
}

// ---- The way here for whoever finds that the storage is full

bool VantrethHud::TryShowRoomOutOfReach()
{
    PlacedBuilding* stockpile = game && game->Logistics ? game->Logistics->FindRoomOutOfReach() : nullptr;
    if (!stockpile) return false;
    ShowFromAfar(*stockpile);
    ShowToast("Nobody can reach this Stockpile. Move it, or open a gate or path.");
    return true;
}

bool VantrethHud::TryOpenStorageRecovery()
{
    if (!game || !game->Buildings || !game->Logistics) return false;
    // The first could be as large as it gets.
    PlacedBuilding* stockpile = nullptr;
    for (PlacedBuilding* building : game->Buildings->PlacedBuildings())
        if (ColonyLogisticsSystem::IsUsableStockpile(building) &&
            (!stockpile || building->Data->StockpileLevel < stockpile->Data->StockpileLevel))
            stockpile = building;
    if (!stockpile) return false;

    HideQuestForWorldFocus();
    SelectSettler(nullptr);
    SelectBuilding(stockpile, false);
    game->Inspection->FocusCameraOn(&stockpile->Object(), "Stockpile storage");
    OpenStockpileManagement();
    ShowToast("Stockpile opened. Upgrade it or build another to create more storage.");
    return true;
}
}
