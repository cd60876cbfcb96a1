#include "game/hud/shell/HudBuildDock.h"

#include "engine/core/SceneObject.h"
#include "engine/input/Device.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingPlacementRules.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/input/WorldInputController.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float MenuWidth = 170;
constexpr float DockWidth = 380;
}

void HudBuildDock::AddButton(Element& bar)
{
    buildMenuButton = &bar.Add(CreateButton("BUILD\nChoose a structure", MenuWidth, 54));
    buildMenuButton->Caption().SetShrinksToFit();
    buildMenuButton->SetMargin(Side::Right, 10);
    buildMenuButton->Clicked.Subscribe(hud, Once([this] { HandlePressed(); }));
    hud.Find<HudDisclosure>()->Add(HudControl::BuildButton, *buildMenuButton);
}

void HudBuildDock::Refresh()
{
    if (!hud.Game()->Buildings) return;
    RefreshButton();
    RefreshCards();
}

void HudBuildDock::RefreshButton()
{
    const BuildingSystem& town = *hud.Game()->Buildings;
    const PlacedBuilding* moving = town.MovingBuilding();
    const std::optional<BuildingKind> kind = moving ? moving->Kind() : town.SelectedBuilding();
    if (isDock != kind.has_value())
    {
        isDock = kind.has_value();
        shownPlacement = {};
        buildMenuButton->SetWidth(isDock ? DockWidth : MenuWidth);
        SetButtonColors(buildMenuButton, isDock ? VantrethPalette::Gold : HudColors::ButtonColor,
                        isDock ? VantrethPalette::Ink : VantrethPalette::Cream);
        if (!isDock) SetTextIfChanged(buildMenuButton, "BUILD\nChoose a structure");
    }
    if (!kind) return;

    const WorldInputController* input = hud.Game()->WorldInput;
    const bool isTouching = input && input->IsPlacementContactActive();
    const PlacementPreviewState state = town.ActivePlacementPreviewState();
    const int obstacles = town.ActivePlacementPreviewNaturalCount();
    const std::string shortage = Shortage();
    if (shownPlacement.Changes(*kind, moving != nullptr, state, obstacles, isTouching, shortage))
        SetTextIfChanged(buildMenuButton, DockText(*kind, moving, state, obstacles, isTouching, shortage));
}

// The cards would hide the land on which the player looks for a place.
void HudBuildDock::RefreshCards()
{
    const HudDisclosure& disclosure = *hud.Find<HudDisclosure>();
    const bool isNothingSelected = !hud.SelectedSettler() && !hud.SelectedBuilding();
    SetDisplay(disclosure.Find(HudControl::ResidentPanel), !isDock && hud.SelectedSettler());
    SetDisplay(disclosure.Find(HudControl::BuildingPanel), !isDock && hud.SelectedBuilding());
    SetDisplay(disclosure.Find(HudControl::FounderSummary),
               !isDock && isNothingSelected && HudStages::ShouldRevealFounderSummary(hud.Game()->CurrentLesson()));
}

std::string HudBuildDock::Shortage() const
{
    const BuildingSystem& town = *hud.Game()->Buildings;
    if (town.ActivePlacementPreviewState() != PlacementPreviewState::Blocked || town.MovingBuilding() ||
        !town.SelectedBuilding())
        return {};
    const BuildingKind kind = *town.SelectedBuilding();
    const int pieces = std::max(1, town.ActivePlacementPreviewSegmentCount());
    if (town.MustKeepForStockpile(kind, pieces)) return PlacementRules::StockpileFirst;
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(kind, wood, stone);
    wood *= pieces;
    stone *= pieces;
    if (hud.Game()->Inventory->CanAfford(wood, stone, 0, 0, 0)) return {};
    return Fill("Needs {0}. Gather more, then place it.", PlacementRules::MaterialsText(wood, stone));
}

std::string HudBuildDock::DockText(BuildingKind kind, bool moving, PlacementPreviewState state, int obstacles,
                                   bool isTouching, const std::string& shortage)
{
    const char* act = isTouching ? "Release" : "Tap or drag";
    std::string line;
    switch (state)
    {
    case PlacementPreviewState::Clear:
        line = isTouching ? "Green footprint  •  Release to place  •  Cancel"
                          : "Green footprint  •  Tap or drag on land  •  Cancel";
        break;
    case PlacementPreviewState::AutoClear:
        line = Fill("Gold footprint  •  Clears {0} {1}  •  {2}", std::max(1, obstacles),
                    obstacles < 2 ? "obstacle" : "obstacles", act);
        break;
    case PlacementPreviewState::Nearby: line = Fill("Blue footprint  •  Nearest clear site  •  {0}", act); break;
    case PlacementPreviewState::Blocked:
        line = shortage.empty() ? "Red footprint  •  Move to dry clear ground  •  Cancel"
                                : shortage.substr(0, shortage.find_first_of(",.")) + "  •  Cancel";
        break;
    case PlacementPreviewState::None: line = "Tap or drag any dry land  •  Auto-clear  •  Cancel"; break;
    }
    return Fill("{0} {1}\n{2}", moving ? "MOVING" : "PLACING", ToUpper(BuildingSystem::DisplayName(kind)), line);
}

std::string HudBuildDock::PlacementStartText(BuildingKind kind)
{
    const std::string text =
        BuildingSystem::DisplayName(kind) +
        (kind == BuildingKind::WoodenWall
             ? ": tap each adjoining tile. The line stays active; tap the gold button below when finished."
             : ": tap a clear spot. The gold button below cancels.");
    // The left one builds, also where it wanted to draw the land.
    return Device::Current().IsMobile ? text : text + " The right mouse button moves the land.";
}

void HudBuildDock::HandlePressed()
{
    BuildingSystem* town = hud.Game()->Buildings;
    if (!town) return;
    const PlacedBuilding* moving = town->MovingBuilding();
    const std::optional<BuildingKind> kind = moving ? moving->Kind() : town->SelectedBuilding();
    const bool wasMoving = moving != nullptr;
    town->Cancel();
    if (!kind)
    {
        ContextualOrderPulse::ClearGuide();
        return hud.Open(HudOverlay::BuildingMenu);
    }
    // Walls that are placed stay.
    hud.ShowToast(*kind == BuildingKind::WoodenWall && !wasMoving
                      ? "Wooden Wall placement ended."
                      : Fill("{0} placement cancelled. Nothing was changed.", BuildingSystem::DisplayName(*kind)));
    hud.QueueHardInterfaceRefresh();
}

// ---- The ways into a placement, and to a plan that stands already

bool HudBuildDock::BeginPlacement(BuildingKind kind)
{
    BuildingSystem* town = hud.Game()->Buildings;
    if (!town) return false;
    hud.SelectSettler(nullptr);
    hud.SelectBuilding(nullptr);
    // The child is looked at without being selected.
    hud.Game()->Inspection->ExitFocusedInspectionToWorld();
    // The next tap would move the old building instead of placing the new one.
    if (town->MovingBuilding()) town->Cancel();
    town->Select(kind);
    if (!town->SelectedBuilding()) return false;

    hud.HideQuestForWorldFocus();
    if (!HudStages::IsGuidedTutorialPlacement(hud.Game()->CurrentLesson(), true, kind))
        hud.ShowToast(PlacementStartText(kind));
    return true;
}

void VantrethHud::BeginAlertBuildingPlacement(BuildingKind kind)
{
    // Whoever asks for it again still wants it. Only its card in the menu also ends it.
    if (game && game->Buildings) game->Buildings->Cancel();
    if (game && Find<HudBuildDock>()->BeginPlacement(kind) && game->WorldInput)
        game->WorldInput->PrimeGuidedPlacementPreview();
}

bool VantrethHud::TryFocusExistingBuildingPlan(BuildingKind kind)
{
    if (!game || !game->Buildings) return false;
    PlacedBuilding* plan = nullptr;
    for (PlacedBuilding* building : game->Buildings->PlacedBuildings())
        if (building && building->Kind() == kind && building->IsBlueprint() &&
            (!plan || building->ConstructionProgress() < plan->ConstructionProgress()))
            plan = building;
    if (!plan) return false;

    game->Buildings->Cancel();
    ContextualOrderPulse::ClearGuide();
    ShowFromAfar(*plan);
    return true;
}

void VantrethHud::ShowFromAfar(PlacedBuilding& building)
{
    SelectSettler(nullptr);
    SelectBuilding(&building, false);
    HideQuestForWorldFocus();
    ShowTogether(building.Object(), building.Object());
}
}
