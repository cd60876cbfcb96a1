#include "game/hud/shell/HudDisclosure.h"

#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerWorkFocus.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"

#include <optional>

namespace Vantreth
{
namespace
{
// All that decides about what is shown.
struct Situation
{
    int Story = 0;
    Vantreth::Lesson Lesson{};
    // A kind of building is chosen, or one is being moved; and it is the one that the lesson is about.
    bool IsPlacing = false;
    bool IsPlacingForLesson = false;
    bool HasFrontierPriority = false;
    bool HasGuild = false;
    // An upright screen is too narrow for the dock of a placement and all buttons beside it.
    bool IsDockAlone = false;
};

struct Rule
{
    HudControl Control;
    bool (*IsShown)(const Situation& now);
};

using enum HudControl;
using namespace HudStages;

constexpr Rule Rules[] = {
    {BuildButton,
     [](const Situation& now) {
         return ShouldShowPrimaryBuildDock(now.Lesson, now.IsPlacing) && !now.IsPlacingForLesson;
     }},
    {TasksButton, [](const Situation& now) { return ShouldShowOptionalTasksButton(now.Lesson); }},
    {StoreButton, [](const Situation& now) { return ShouldShowStoreAtStage(now.Story); }},
    {ExpansionButton,
     [](const Situation& now) {
         return (now.Story >= ColonyProgression::FrontierPlanningStage || now.HasFrontierPriority) && !now.IsDockAlone;
     }},
    {RequestsButton,
     [](const Situation& now) { return now.Story >= ColonyProgression::RegionalColonyStage && !now.IsDockAlone; }},
    {BeaconButton,
     [](const Situation& now) {
         return (now.Story >= ColonyProgression::RegionalColonyStage || now.HasFrontierPriority || now.HasGuild) &&
                !now.IsDockAlone;
     }},
    {ResearchButton, [](const Situation& now) { return now.Story >= ColonyProgression::ResearchColonyStage; }},
    {MetalCounter, [](const Situation& now) { return now.Story > ColonyProgression::ResearchColonyStage; }},
    {EmberCounter, [](const Situation& now) { return now.Story >= ColonyProgression::EstablishedColonyStage; }},
    {GoldCounter, [](const Situation& now) { return now.Story >= ColonyProgression::GrowingColonyStage; }},
    {StorageReadout, [](const Situation& now) { return now.Story >= StageOf(Lesson::Storage); }},
    {RosterButton, [](const Situation& now) { return now.Story >= ColonyProgression::EstablishedColonyStage; }},
    {ResidentHeaderButton, [](const Situation& now) { return ShouldShowSelectedResidentHeaderAction(now.Story); }},
    {MoraleButton, [](const Situation& now) { return now.Story >= ColonyProgression::EstablishedColonyStage; }},
};

// Below this a resident needs care.
constexpr float HealthyFrom = 99.5f;
}

void HudDisclosure::Refresh()
{
    Situation now{hud.StoryStage(), hud.Game()->CurrentLesson()};
    if (const BuildingSystem* buildings = hud.Game()->Buildings)
    {
        const PlacedBuilding* moving = buildings->MovingBuilding();
        const std::optional<BuildingKind> kind = moving ? moving->Kind() : buildings->SelectedBuilding();
        now.IsPlacing = kind.has_value();
        now.IsPlacingForLesson = kind && IsGuidedTutorialPlacement(now.Lesson, true, *kind);
    }
    now.IsDockAlone = now.IsPlacing && hud.Find<HudLayoutPass>()->IsUpright();
    now.HasFrontierPriority = HasFrontierPriority();
    now.HasGuild = hud.Game()->Beacon && hud.Game()->Beacon->HasGuild();

    if (ShouldClearResidentSelectionOnGuidedTransition(lastLesson, now.Lesson, hud.SelectedSettler(),
                                                       hud.IsSelectedResidentInspectionActive(), now.IsPlacing))
        hud.SelectSettler(nullptr);
    if (!now.IsPlacing && ShouldCloseBuildingCard(lastLesson, now.Lesson)) hud.SelectBuilding(nullptr);
    lastLesson = now.Lesson;

    for (const Rule& rule : Rules) Find(rule.Control)->SetDisplayed(rule.IsShown(now));
}

bool HudDisclosure::IsShown(HudControl control) const
{
    const Element* element = Find(control);
    return element && element->IsDisplayed();
}

bool HudDisclosure::HasFrontierPriority() const
{
    const FrontierThreatSystem* threats = hud.Game()->Threats;
    const RaiderIncursionSystem* raiders = hud.Game()->Raiders;
    return (threats && threats->HasPriorityAlert()) || (raiders && raiders->HasPriorityAlert());
}

HudDisclosure::ResidentNeeds HudDisclosure::SelectedResidentNeeds() const
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident || resident->IsOnExpedition()) return {};
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    ResidentNeeds needs{resident->Health() < HealthyFrom || resident->IsIll(),
                        !housing || !housing->IsHoused(*resident), resident->CanRequestShelterWarmthRest()};
    // Without medicine care waits for a bed, and the way to one has a button of its own.
    const ProductionSystem* workshop = hud.Game()->Production;
    if (ShouldShowResidentHomeAction(hud.StoryStage(), needs.Home) &&
        (!workshop || workshop->CraftedCount(CraftRecipeId::MedicinePack) == 0))
        needs.Care = false;
    return needs;
}

float HudDisclosure::SelectedResidentPanelHeight() const
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return 0;
    const ResidentNeeds needs = SelectedResidentNeeds();
    return ResidentActionPanelHeight(hud.StoryStage(), hud.showResidentJobControls, needs.Care, needs.Home,
                                     resident->WorkFocus(), hud.IsSelectedResidentInspectionActive(), needs.Warmth);
}

float HudDisclosure::FounderSummaryHeight() const
{
    const int stage = hud.StoryStage();
    return ResidentSummaryHeight(stage,
                                 ShouldCompactResidentSummary(stage, hud.SelectedSettler() || hud.SelectedBuilding()));
}
}
