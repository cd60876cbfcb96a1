#include "game/hud/shell/HudResourceBar.h"

#include "game/buildings/BuildingKind.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudResources.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;
using namespace HudResources;

namespace
{
constexpr float CounterHeight = 44;
}

void HudResourceBar::Build(Element& root)
{
    topResourceBar = &CreateAbsolutePanel(root, 20, 18, 840, 54, HudColors::PanelColor);
    topResourceBar->SetRow().SetAlignItems(Align::Center).SetPadding(Side::Left, 20).SetPadding(Side::Right, 16);
    woodLabel = CreateResourceLabel(WoodResourceLabelWidth);
    stoneLabel = CreateResourceLabel(StoneResourceLabelWidth);
    foodLabel = CreateResourceLabel(FoodResourceLabelWidth);
    Element& storage = CreateStorageCapacityReadout();
    metalLabel = CreateResourceLabel(90);
    emberLabel = CreateResourceLabel(82);
    goldLabel = CreateResourceLabel(70);
    research = &topResourceBar->Add(CreateButton("RESEARCH\n14 insight", 135, 44));
    research->Caption().SetShrinksToFit();
    research->SetMargin(Side::Left, 8);
    research->Clicked.Subscribe(hud, [this] { hud.Open(HudOverlay::Research); });

    HudDisclosure& disclosure = *hud.Find<HudDisclosure>();
    disclosure.Add(HudControl::ResourceBar, *topResourceBar);
    disclosure.Add(HudControl::StorageReadout, storage);
    disclosure.Add(HudControl::MetalCounter, *metalLabel);
    disclosure.Add(HudControl::EmberCounter, *emberLabel);
    disclosure.Add(HudControl::GoldCounter, *goldLabel);
    disclosure.Add(HudControl::ResearchButton, *research);
}

Label* HudResourceBar::CreateResourceLabel(float width)
{
    Label& label = topResourceBar->Add(CreateLabel("", 15, VantrethPalette::Cream, true));
    // However much comes in at once, the text keeps away from the edges.
    label.SetShrinksToFit(0.5f);
    label.SetSize(width, CounterHeight).SetMargin(Side::Right, ResourceLabelGap).SetSingleLine();
    // The same above and below, so that the text stays where it is when the edge of a glow appears.
    label.SetPaddings({5, HudVoices::GlowEdge, 5, HudVoices::GlowEdge});
    label.SetTextAlignment(TextAlignment::MiddleCenter);
    return &label;
}

Element& HudResourceBar::CreateStorageCapacityReadout()
{
    Element& readout = topResourceBar->Add<Element>();
    readout.SetName("StorageCapacityReadout").SetTooltip("Open Stockpile storage and upgrades");
    readout.SetSize(StorageCapacityReadoutWidth, 44).SetMargin(Side::Right, ResourceLabelGap);
    readout.SetAlignItems(Align::Center).SetJustifyCenter().SetDisplayed(false);
    readout.OnClick(Once([this] { HandleStorageCapacityPressed(); }));

    storageCapacityLabel = &readout.Add(CreateLabel("STORAGE\n-- / --", 11, VantrethPalette::Cream, true));
    storageCapacityLabel->SetShrinksToFit();
    storageCapacityLabel->SetSize(StorageCapacityReadoutWidth, 31).SetSingleLine();
    storageCapacityLabel->SetTextAlignment(TextAlignment::MiddleCenter);

    Element& track = readout.Add<Element>();
    track.SetName("StorageCapacityTrack").SetPickable(false).SetSize(92, 5).SetCornerRadius(3);
    track.SetBackground({0.02f, 0.035f, 0.03f, 0.92f});
    storageCapacityFill = &track.Add<Element>();
    storageCapacityFill->SetName("StorageCapacityFill").SetPickable(false).SetSize(Percent(0), 5).SetCornerRadius(3);
    storageCapacityFill->SetBackground(Hex("77B3A0"));
    return readout;
}

void HudResourceBar::Refresh()
{
    const float width = VisibleTopResourceBarWidth(hud.StoryStage());
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    topResourceBar->SetWidth(width).SetZoom(layout.ZoomToFit(width));
    // Upright, where the whole bar shrinks, this would be the smallest text of all.
    storageCapacityLabel->SetFontSize(layout.IsUpright() ? 12.5f : 11);
    RefreshCounters();
    RefreshStorageCapacityReadout();
}

void HudResourceBar::RefreshCounters()
{
    using enum ResourceKind;
    HudVoices& voices = *hud.Find<HudVoices>();
    const auto total = [&](ResourceKind kind) { return hud.Game()->Inventory->Get(kind); };
    const auto gain = [&](ResourceKind kind) { return voices.RecentResourceGain(kind); };
    const auto line = [&](const char* name, ResourceKind kind) {
        return ResourceCounterText(name, total(kind), gain(kind));
    };
    const auto column = [&](const char* name, ResourceKind kind) {
        return VerticalResourceCounterText(name, total(kind), gain(kind));
    };

    if (shownWood.Changes(total(Wood), gain(Wood))) SetTextIfChanged(woodLabel, line("WOOD", Wood));
    if (shownStone.Changes(total(Stone), gain(Stone))) SetTextIfChanged(stoneLabel, line("STONE", Stone));
    if (shownFood.Changes(total(Food), gain(Food), total(Water), gain(Water)))
        SetTextIfChanged(foodLabel, line("FOOD", Food) + "\n" + line("WATER", Water));
    if (shownMetal.Changes(total(IronOre), gain(IronOre), total(Iron), gain(Iron)))
        SetTextIfChanged(metalLabel, line("ORE", IronOre) + "\n" + line("IRON", Iron));
    if (shownEmbers.Changes(total(Embers), gain(Embers))) SetTextIfChanged(emberLabel, column("EMBERS", Embers));
    if (shownGold.Changes(total(Gold), gain(Gold))) SetTextIfChanged(goldLabel, column("GOLD", Gold));

    voices.RefreshResourceGainStyle(woodLabel, Wood);
    voices.RefreshResourceGainStyle(stoneLabel, Stone);
    voices.RefreshResourceGainStyle(foodLabel, Food, Water);
    voices.RefreshResourceGainStyle(metalLabel, IronOre, Iron);
    voices.RefreshResourceGainStyle(emberLabel, Embers);
    voices.RefreshResourceGainStyle(goldLabel, Gold);
}

void HudResourceBar::RefreshStorageCapacityReadout()
{
    const ColonyLogisticsSystem* logistics = hud.Game()->Logistics;
    const int stockpiles = logistics ? logistics->StockpileCount() : 0;
    const int stored = logistics ? logistics->TotalStored() : 0;
    const int capacity = logistics ? logistics->TotalCapacity() : 0;
    if (!shownStorage.Changes(stockpiles, stored, capacity)) return;

    SetTextIfChanged(storageCapacityLabel, StorageCapacityText(stockpiles, stored, capacity));
    SetPercentWidthIfChanged(storageCapacityFill, 100 * StorageCapacityFill01(stored, capacity));
    const Color accent = IsStorageNearFull(stored, capacity) ? VantrethPalette::Gold : Hex("77B3A0");
    storageCapacityLabel->SetTextColor(accent);
    storageCapacityFill->SetBackground(accent);
}

void HudResourceBar::HandleStorageCapacityPressed()
{
    if (hud.TryShowRoomOutOfReach() || hud.TryOpenStorageRecovery()) return;
    if (hud.TryFocusExistingBuildingPlan(BuildingKind::Stockpile))
        return hud.ShowToast("Finish this Stockpile before supplies can be stored.");
    hud.BeginAlertBuildingPlacement(BuildingKind::Stockpile);
}
}
