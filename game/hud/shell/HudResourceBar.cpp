#include "game/hud/shell/HudResourceBar.h"

#include "game/buildings/BuildingKind.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/HudResources.h"
#include "game/hud/shell/HudVoices.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;
using namespace HudResources;

namespace
{
constexpr float CounterHeight = 44;
}

void HudResourceBar::CreateTopResources(Element& root)
{
    topResourceBar = &CreateAbsolutePanel(root, 20, 18, 840, 54, HudColors::PanelColor);
    topResourceBar->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 20).SetPadding(Side::Right, 16);
    woodLabel = CreateResourceLabel(WoodResourceLabelWidth);
    stoneLabel = CreateResourceLabel(StoneResourceLabelWidth);
    foodLabel = CreateResourceLabel(FoodResourceLabelWidth);
    CreateStorageCapacityReadout();
    metalLabel = CreateResourceLabel(90);
    emberLabel = CreateResourceLabel(82);
    goldLabel = CreateResourceLabel(70);
}

Label* HudResourceBar::CreateResourceLabel(float width)
{
    Label& label = topResourceBar->Add(CreateLabel("", 15, VantrethPalette::Cream, true));
    label.SetShrinksToFit();
    label.SetSize(width, CounterHeight).SetMargin(Side::Right, ResourceLabelGap).SetSingleLine();
    // The same above and below, so that the text stays where it is when the edge of a glow appears.
    label.SetPaddings({5, HudVoices::GlowEdge, 5, HudVoices::GlowEdge});
    label.SetTextAlignment(TextAlignment::MiddleCenter);
    return &label;
}

void HudResourceBar::CreateStorageCapacityReadout()
{
    storageCapacityRoot = &topResourceBar->Add<Element>();
    storageCapacityRoot->SetName("StorageCapacityReadout").SetTooltip("Open Stockpile storage and upgrades");
    storageCapacityRoot->SetSize(StorageCapacityReadoutWidth, 44).SetMargin(Side::Right, ResourceLabelGap);
    storageCapacityRoot->SetAlignItems(Align::Center).SetJustifyCenter().SetDisplayed(false);
    storageCapacityRoot->OnClick([this] { HandleStorageCapacityPressed(); });

    storageCapacityLabel = &storageCapacityRoot->Add(CreateLabel("STORAGE\n-- / --", 11, VantrethPalette::Cream, true));
    storageCapacityLabel->SetShrinksToFit();
    storageCapacityLabel->SetSize(StorageCapacityReadoutWidth, 31).SetSingleLine();
    storageCapacityLabel->SetTextAlignment(TextAlignment::MiddleCenter);

    Element& track = storageCapacityRoot->Add<Element>();
    track.SetName("StorageCapacityTrack").SetPickable(false).SetSize(92, 5).SetCornerRadius(3);
    track.SetBackground({0.02f, 0.035f, 0.03f, 0.92f});
    storageCapacityFill = &track.Add<Element>();
    storageCapacityFill->SetName("StorageCapacityFill").SetPickable(false).SetSize(Percent(0), 5).SetCornerRadius(3);
    storageCapacityFill->SetBackground(Hex("77B3A0"));
}

void HudResourceBar::RefreshCounters()
{
    std::array<Shown, ResourceKindCount> now;
    for (int i = 0; i < ResourceKindCount; ++i)
    {
        const auto kind = static_cast<ResourceKind>(i);
        now[static_cast<std::size_t>(i)] = {hud.game->Inventory->Get(kind), hud.voices->RecentResourceGain(kind)};
    }
    const auto changed = [&](ResourceKind kind) {
        return now[static_cast<std::size_t>(kind)] != shown[static_cast<std::size_t>(kind)];
    };
    const auto line = [&](const char* name, ResourceKind kind) {
        const Shown& value = now[static_cast<std::size_t>(kind)];
        return ResourceCounterText(name, value.Total, value.Gain);
    };
    const auto column = [&](const char* name, ResourceKind kind) {
        const Shown& value = now[static_cast<std::size_t>(kind)];
        return VerticalResourceCounterText(name, value.Total, value.Gain);
    };

    using enum ResourceKind;
    if (changed(Wood)) SetTextIfChanged(woodLabel, line("WOOD", Wood));
    if (changed(Stone)) SetTextIfChanged(stoneLabel, line("STONE", Stone));
    if (changed(Food) || changed(Water)) SetTextIfChanged(foodLabel, line("FOOD", Food) + "\n" + line("WATER", Water));
    if (changed(IronOre) || changed(Iron))
        SetTextIfChanged(metalLabel, line("ORE", IronOre) + "\n" + line("IRON", Iron));
    if (changed(Embers)) SetTextIfChanged(emberLabel, column("EMBERS", Embers));
    if (changed(Gold)) SetTextIfChanged(goldLabel, column("GOLD", Gold));
    shown = now;

    RefreshStorageCapacityReadout();

    hud.voices->RefreshResourceGainStyle(woodLabel, Wood);
    hud.voices->RefreshResourceGainStyle(stoneLabel, Stone);
    hud.voices->RefreshResourceGainStyle(foodLabel, Food, Water);
    hud.voices->RefreshResourceGainStyle(metalLabel, IronOre, Iron);
    hud.voices->RefreshResourceGainStyle(emberLabel, Embers);
    hud.voices->RefreshResourceGainStyle(goldLabel, Gold);
}

void HudResourceBar::RefreshStorageCapacityReadout()
{
    const ColonyLogisticsSystem* logistics = hud.game->Logistics;
    const int stockpiles = logistics ? logistics->StockpileCount() : 0;
    const int stored = logistics ? logistics->TotalStored() : 0;
    const int capacity = logistics ? logistics->TotalCapacity() : 0;
    if (stockpiles == shownStockpiles && stored == shownStored && capacity == shownCapacity) return;
    shownStockpiles = stockpiles;
    shownStored = stored;
    shownCapacity = capacity;

    SetTextIfChanged(storageCapacityLabel, StorageCapacityText(stockpiles, stored, capacity));
    SetPercentWidthIfChanged(storageCapacityFill, 100 * StorageCapacityFill01(stored, capacity));
    const Color accent = IsStorageNearFull(stored, capacity) ? VantrethPalette::Gold : Hex("77B3A0");
    storageCapacityLabel->SetTextColor(accent);
    storageCapacityFill->SetBackground(accent);
}

void HudResourceBar::HandleStorageCapacityPressed()
{
    if (hud.TryOpenStorageRecovery())
        return hud.ShowToast("Stockpile opened. Upgrade it or build another to create more storage.");
    if (hud.TryFocusExistingBuildingPlan(BuildingKind::Stockpile))
        return hud.ShowToast("Finish this Stockpile before supplies can be stored.");
    hud.BeginAlertBuildingPlacement(BuildingKind::Stockpile);
}
}
