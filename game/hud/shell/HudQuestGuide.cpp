#include "game/hud/shell/HudQuestGuide.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/DeliveryFailureKind.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/HudGuideResident.h"
#include "game/hud/shell/HudQuestPanel.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
struct Step
{
    const char* Caption;
    std::optional<BuildingKind> Building = {};
};

// By task.
constexpr Step Steps[] = {
    {"PLACE STOCKPILE", BuildingKind::Stockpile},
    {"SELECT & FIND TREE"},
    {"PLACE SHELTER", BuildingKind::Shelter},
    {"TALK OR GIVE FOOD"},
    {"TALK OR GIVE FOOD"},
    {"SELECT & FIND ROCK"},
    {"START A DUTY"},
    {"SEND A HUNTER"},
    {"PLACE FARM", BuildingKind::Farm},
    {"PLACE HEARTH", BuildingKind::Hearth},
    {"PLACE GATE", BuildingKind::WoodenGate},
    {"PLACE WALL", BuildingKind::WoodenWall},
    {"VIEW LAND COST"},
};
enum Task
{
    GatherWood = 1,
    FirstBond = 3,
    SecondBond = 4,
    GatherStone = 5,
    TakeBreak = 6,
    Hunt = 7,
    SecureLand = 12
};

// Not for lack of room: a larger stockpile would refuse it, too.
bool IsRefused(const QuestSystem& quests)
{
    return quests.StorageProblem() == DeliveryFailureKind::Stockpile_Filter_Blocks_This_Resource;
}

const Step* StepOf(int stage) { return stage >= 0 && stage < std::ssize(Steps) ? &Steps[stage] : nullptr; }
}

void HudQuestGuide::Build(Element&)
{
    hud.Find<HudQuestPanel>()->GuideButton()->Clicked.Subscribe(hud, Once([this] { Guide(); }));
}

void HudQuestGuide::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    const QuestSystem* quests = hud.Game()->Quests;
    StableButton* button = hud.Find<HudQuestPanel>()->GuideButton();
    const bool isBlocked = quests && quests->IsStorageBlocked();
    const bool isShown = quests && hud.IsTutorialComplete() && (isBlocked || StepOf(quests->Stage()));
    SetDisplay(button, isShown);
    if (!isShown) return;
    SetTextIfChanged(button, quests->FounderWithOtherCompany() ? "CHOOSE COMPANY"
                             : IsRefused(*quests)              ? "OPEN STOCKPILE"
                                                               : Caption(quests->Stage(), isBlocked, HasEnoughPlans()));
}

std::string HudQuestGuide::Caption(int questStage, bool storageBlocked, bool followsExistingPlan)
{
    if (storageBlocked) return "STORAGE FULL  /  OPEN STOCKPILE";
    if (followsExistingPlan) return "SHOW BUILD PLAN";
    const Step* step = StepOf(questStage);
    return step ? step->Caption : "SHOW NEXT STEP";
}

bool HudQuestGuide::HasEnoughPlans() const
{
    const QuestSystem& quests = *hud.Game()->Quests;
    const Step* step = StepOf(quests.Stage());
    if (!step || !step->Building || !hud.Game()->Buildings || quests.Progress() >= quests.Target()) return false;
    const auto& town = hud.Game()->Buildings->PlacedBuildings();
    return std::count_if(town.begin(), town.end(), [&](const PlacedBuilding* site) {
               return site && site->Kind() == *step->Building;
           }) >= quests.Target();
}

void HudQuestGuide::Guide()
{
    VantrethGame& game = *hud.Game();
    if (!game.Quests) return;
    game.Quests->ReconcileProgress();
    hud.AskForTexts();
    if (game.Quests->IsComplete()) return;
    if (game.Quests->IsStorageBlocked())
    {
        if (!hud.TryOpenStorageRecovery())
            hud.ShowToast("Storage is full. Select a completed Stockpile to upgrade it or build another.");
        else if (IsRefused(*game.Quests)) hud.ShowToast("No Stockpile accepts this resource.");
        return;
    }

    const int task = game.Quests->Stage();
    const Step* step = StepOf(task);
    if (step && step->Building)
    {
        if (!HasEnoughPlans() || !hud.TryFocusExistingBuildingPlan(*step->Building))
            hud.BeginAlertBuildingPlacement(*step->Building);
        return;
    }
    switch (task)
    {
    case GatherWood:
        return HudGuideResident::LeadToResource(
            hud, ResourceKind::Wood, "tree",
            "Tap the glowing tree itself. The resident keeps cutting until reassigned.");
    case GatherStone:
        return HudGuideResident::LeadToResource(
            hud, ResourceKind::Stone, "rock",
            "Tap the glowing rock itself. The resident keeps mining until reassigned.");
    case FirstBond:
    case SecondBond:
        if (SettlerAgent* founder = game.Quests->FounderWithOtherCompany())
        {
            hud.SelectSettler(founder, false);
            hud.showResidentJobControls = true;
            game.Inspection->FocusCameraOn(founder);
            // The task is hidden by now, and only it names the button.
            return hud.ShowToast(game.Quests->BondProblem());
        }
        if (SettlerAgent* founder = HudGuideResident::SelectFounder(hud))
        {
            // Both stand among the basic actions.
            hud.showResidentJobControls = false;
            return game.Inspection->FocusCameraOn(founder);
        }
        return hud.ShowToast("No settler is available for a bond action.");
    case TakeBreak: return GuideToDuty();
    case Hunt: return GuideToPrey();
    case SecureLand: {
        int wood = 0, stone = 0;
        game.World->GetExpansionCost(wood, stone);
        hud.HideQuestForWorldFocus();
        return hud.ShowToast(Fill("Securing land needs {0} wood and {1} stone. Travel and building are already open; "
                                  "SECURE LAND widens regrowth and advances frontier events.",
                                  wood, stone));
    }
    default: break;
    }
}

void HudQuestGuide::GuideToDuty()
{
    SettlerAgent* worker = HudGuideResident::SelectWorker(hud, false, "No resident is available for a work duty.");
    if (!worker) return;
    // A close-up has cleared trees and rocks away.
    if (hud.IsSelectedResidentInspectionActive()) hud.Game()->Inspection->FrameResidentInWorld(worker);
    hud.showResidentJobControls = true;
    hud.RefreshResidentControlPage();
    hud.HideQuestForWorldFocus();
    // Before there is a page of jobs, a tap in the world starts a duty.
    if (!hud.showResidentJobControls)
        hud.ShowToast(worker->DisplayName() +
                      " is ready. Tap a tree or rock: the duty goes on, with breaks, until you stop it.");
}

void HudQuestGuide::GuideToPrey()
{
    VantrethGame& game = *hud.Game();
    const auto show = [&](SettlerAgent& hunter, WildlifeAgent* prey) {
        hud.ShowTogether(hunter.Object(), prey->Object());
        ContextualOrderPulse::ShowGuide(&prey->Object(), ContextualOrderKind::Hunt, &hunter.Object(),
                                        "HUNT IN PROGRESS", ContextualOrderPulse::WildlifeGuideCalloutElevation);
    };
    const auto& residents = game.Settlers();
    const auto hunting = std::find_if(residents.begin(), residents.end(), [](const SettlerAgent* resident) {
        return resident && resident->HasActiveHuntOrder();
    });
    if (hunting != residents.end())
    {
        SettlerAgent* hunter = hud.SelectedSettler() && hud.SelectedSettler()->HasActiveHuntOrder()
                                   ? hud.SelectedSettler()
                                   : hunting->Get();
        hud.SelectSettler(hunter, false);
        return show(*hunter, hunter->ActiveHuntTarget());
    }

    // The best of those who can go, whoever is selected.
    std::vector<SettlerAgent*> hunters;
    for (SettlerAgent* resident : residents)
        if (resident && resident->CanAcceptHuntOrder()) hunters.push_back(resident);
    std::ranges::stable_sort(hunters, std::greater(), &HudGuideResident::Rank);
    std::string refusal;
    for (SettlerAgent* hunter : hunters)
    {
        WorldTile* approach = nullptr;
        WildlifeAgent* prey = game.Wildlife ? game.Wildlife->FindNearestReachableHuntable(hunter, approach) : nullptr;
        std::string message = hunter->DisplayName() + " is selected, but no safe animal is reachable yet. Try again "
                                                      "when one moves closer.";
        const bool hadDuty = hunter->WorkFocus() != SettlerWorkFocus::None;
        if (prey && hunter->TryHunt(prey, message))
        {
            // The marker shows the hunt, but not what it ends.
            if (hadDuty) hud.ShowToast(message);
            hud.SelectSettler(hunter, false);
            return show(*hunter, prey);
        }
        if (refusal.empty()) refusal = message;
    }

    // The first one tells why.
    hud.SelectSettler(nullptr);
    const SettlerAgent* healthiest = HudGuideResident::SelectWorker(hud, true, "No resident is available to hunt.");
    if (!healthiest) return;
    hud.ShowTogether(healthiest->Object(), healthiest->Object());
    hud.ShowToast(refusal);
}
}
