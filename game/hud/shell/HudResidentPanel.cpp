#include "game/hud/shell/HudResidentPanel.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/HudCoach.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudResidentTexts.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SocialActions.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/Lesson.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float HalfWidth = 150;
constexpr float FullWidth = 304;
constexpr float ActionHeight = 44;
constexpr int JobsStage = HudStages::SpecializedJobsUnlockQuestStage;

constexpr Color HintColor = Hex("31584B");
constexpr Color WellColor = Hex("67B77A");
constexpr Color HurtColor = Hex("E5B451");
constexpr Color CriticalColor = Hex("D96058");
constexpr Color CareColor = Hex("67A77A");
constexpr Color HomelessColor = Hex("8F5A43");
constexpr Color ColdColor = Hex("6E91A7");

float ActionWidth(int index, int count)
{
    // Nobody stands alone in half a row.
    return index == count - 1 && count % 2 == 1 ? FullWidth : HalfWidth;
}

void SetActionState(StableButton* button, std::string_view caption, bool enabled, const Color& color)
{
    SetTextIfChanged(button, caption);
    if (!enabled) return SetButtonLocked(button);
    SetEnabledIfChanged(button, true);
    // Cream could hardly be read on the bright ones.
    const bool isBright = color == CareColor || color == ColdColor || color == VantrethPalette::Gold;
    SetButtonColors(button, color, isBright ? VantrethPalette::Ink : VantrethPalette::Cream);
}
}

// ---- Building

void HudResidentPanel::Build(Element& root)
{
    panel = &CreateRightPanel(root, 20, 119, 344, 335, HudColors::PanelColor);
    panel->SetPaddings({16, 12, 16, 0}).SetDisplayed(false);
    hud.Find<HudDisclosure>()->Add(HudControl::ResidentPanel, *panel);

    name = &panel->Add(CreateLabel("SETTLER", 20, VantrethPalette::Cream, true));
    name->SetShrinksToFit(0.5f).SetEllipsis();
    name->SetSingleLine().SetSize(142, 24).SetTextAlignment(TextAlignment::MiddleLeft);
    health = &panel->Add(CreateLabel("HEALTH 100%  -  Healthy", 12, HudColors::MutedText, true));
    health->SetMargin(Side::Top, 5).SetSingleLine();

    healthFill = &AddBar(*panel, 8, 3, WellColor);
    details = &panel->Add(CreateLabel("", 12, HudColors::MutedText, false));
    details->SetShrinksToFit();
    details->SetHeight(58).SetMargin(Side::Top, 6);

    TappableLabel& line = panel->Add<TappableLabel>("SELECTED - TAP A TARGET");
    line.SetRoom(4, 4);
    hint = &line;
    hint->SetShrinksToFit();
    hint->SetFontSize(12).SetBold().SetShrink(0);
    hint->SetMargin(Side::Top, 4).SetPaddings({8, 6, 8, 0}).SetHeight(44).SetBackground(HintColor);
    hint->SetPickable(true).SetTooltip("Tap for a close character view").OnClick(Once([this] { HandleHint(); }));

    BuildBasicPage();
    BuildJobsPage();

    StableButton& close = panel->Add(CreateButton("CLOSE", 90, 30));
    EnsurePrimaryTouchTarget(&close, 90, 30);
    close.SetAbsolute().SetRight(12).SetTop(9);
    close.Clicked.Subscribe(hud, Once([this] { hud.SelectSettler(nullptr); }));
    header = &panel->Add(CreateButton("NEXT", 70, 30));
    EnsurePrimaryTouchTarget(header, 70, 30);
    header->SetAbsolute().SetRight(108).SetTop(9);
    header->Clicked.Subscribe(hud, [this] { HandleHeader(); });
    hud.Find<HudDisclosure>()->Add(HudControl::ResidentHeaderButton, *header);
}

StableButton& HudResidentPanel::AddButton(Element& page, const char* caption)
{
    StableButton& button = page.Add(CreateActionButton(caption));
    // Some reasons take three lines.
    button.Caption().SetShrinksToFit().SetPaddings({5, 0, 5, 0});
    button.SetSize(HalfWidth, ActionHeight).SetFontSize(12);
    return button;
}

StableButton* HudResidentPanel::AddAction(Element& page, const char* caption, void (HudResidentPanel::*act)())
{
    StableButton& button = AddButton(page, caption);
    button.Clicked.Subscribe(hud, Once([this, act] { (this->*act)(); }));
    return &button;
}

StableButton* HudResidentPanel::AddDuty(const char* caption, SettlerWorkFocus duty)
{
    StableButton& button = AddButton(*jobsPage, caption);
    button.Clicked.Subscribe(hud, [this, duty] { SetSelectedDuty(duty); });
    duties.push_back({duty, &button});
    return &button;
}

void HudResidentPanel::BuildBasicPage()
{
    basicPage = &panel->Add<Element>();
    basicPage->SetRow().SetWrap().SetMargin(Side::Top, 5).SetPickable(false);
    talk = AddAction(*basicPage, "TALK\nBuild bond", &HudResidentPanel::HandleTalk);
    food = AddAction(*basicPage, "GIVE FOOD\nCare + trust", &HudResidentPanel::HandleFood);
    care = AddAction(*basicPage, "HEALTH / CARE\nSelect treatment", &HudResidentPanel::HandleCare);
    home = AddAction(*basicPage, "HOME / BED\nAssign sleeping place", &HudResidentPanel::HandleHome);
    jobs = AddAction(*basicPage, "MORE\nJobs • profile • schedule", &HudResidentPanel::HandleJobs);
    more = AddAction(*basicPage, "JOBS & MORE\nDuties - gear - home", &HudResidentPanel::OpenJobs);
    gear = AddAction(*basicPage, "GEAR / PROFILE\nWeapons and skills", &HudResidentPanel::OpenProfile);
}

void HudResidentPanel::BuildJobsPage()
{
    jobsPage = &panel->Add<Element>();
    jobsPage->SetRow().SetWrap().SetMargin(Side::Top, 5).SetPickable(false).SetDisplayed(false);
    AddAction(*jobsPage, "SHARE MEAL\nEat and bond", &HudResidentPanel::HandleMeal);
    AddAction(*jobsPage, "GEAR / PROFILE\nWeapons and skills", &HudResidentPanel::OpenProfile);
    advancedHome = AddAction(*jobsPage, "HOME / BED\nManage assignment", &HudResidentPanel::OpenHomes);
    AddDuty("WOOD DUTY\nUntil stopped", SettlerWorkFocus::Wood);
    AddDuty("STONE DUTY\nUntil stopped", SettlerWorkFocus::Stone);
    AddDuty("FARM DUTY\nPlant and harvest", SettlerWorkFocus::Farming);
    AddDuty("INDUSTRY DUTY\nCraft and refine", SettlerWorkFocus::Industry);
    AddDuty("COOKING DUTY\nStock the pantry", SettlerWorkFocus::Cooking);
    AddDuty("WATER DUTY\nDraw and deliver", SettlerWorkFocus::Water);
    AddDuty("STOP DUTY\nReturn to free work", SettlerWorkFocus::None);
    family = AddAction(*jobsPage, "FAMILY STORY\nBuild bond", &HudResidentPanel::HandleFamily);
    AddAction(*jobsPage, "ROUTINE / JOBS\nSchedule & priorities", &HudResidentPanel::OpenPlanner);
    partner = &AddButton(*jobsPage, "SOCIAL PARTNER\nChoose resident");
    partner->Clicked.Subscribe(hud, [this] { HandlePartner(); });
    AddAction(*jobsPage, "BACK TO BASIC\nSimple commands", &HudResidentPanel::BackToBasic);
}

// ---- Showing

void HudResidentPanel::Refresh()
{
    hud.Find<HudLayoutPass>()->PlaceRightCard(*panel, 119);
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident || !hud.IsTimeForTexts()) return;
    RefreshReadout(*resident);
    RefreshActions();
}

void HudResidentPanel::RefreshReadout(const SettlerAgent& resident)
{
    const bool isPortrait = hud.IsSelectedResidentInspectionActive();
    const int stage = hud.StoryStage();
    const bool isGuided = stage <= HudStages::FirstHourGuideLastStage && !isPortrait;

    SetPanelBackground(panel, isPortrait ? HudColors::FocusedResidentPanelColor : HudColors::PanelColor);
    if (shownName.Changes(resident.DisplayName())) SetTextIfChanged(name, ToUpper(resident.DisplayName()));
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    SetTextIfChanged(details,
                     HudResidentTexts::Details(stage, resident.PresentedActivity(), resident.Hunger(),
                                               resident.Thirst(), resident.Energy(),
                                               housing ? housing->HomeSummary(resident) : "", resident.WorkFocus()));
    SetPixelHeightIfChanged(details, isGuided ? 20 : 58);
    SetTextIfChanged(hint, Hint(resident));
    SetPixelHeightIfChanged(hint, isGuided ? 36 : 44);
    const bool isHintUrgent = TellsOfBlockedLoad(resident) || IsAwaitingWoodOrder(resident);
    SetBackgroundColorIfChanged(hint, isHintUrgent ? VantrethPalette::Gold : HintColor);
    hint->SetTextColor(isHintUrgent ? VantrethPalette::Ink : VantrethPalette::Cream);
    SetPaddingTopIfChanged(hint, isGuided ? 3 : 6);

    const float points = std::clamp(resident.Health(), 0.0f, 100.0f);
    const std::string condition = resident.HealthCondition();
    if (shownHealth.Changes(ToInt(std::ceil(points)), condition))
        SetTextIfChanged(health, Fill("HEALTH {0}%  -  {1}", ToInt(std::ceil(points)), condition));
    SetPercentWidthIfChanged(healthFill, points);
    SetBackgroundColorIfChanged(healthFill, points > 60 ? WellColor : points > 30 ? HurtColor : CriticalColor);

    const bool leadsToPortrait = HudStages::ShouldUseResidentHeaderPortraitAction(stage);
    SetTextIfChanged(header, !leadsToPortrait ? "NEXT" : isPortrait ? "BACK" : "VIEW");
}

bool HudResidentPanel::IsAwaitingWoodOrder(const SettlerAgent& resident) const
{
    return hud.Find<HudCoach>()->AwaitsTree(resident);
}

// Whoever is ill is told about first.
bool HudResidentPanel::TellsOfBlockedLoad(const SettlerAgent& resident) const
{
    return resident.HasBlockedResourceDelivery() && !resident.IsOnExpedition() &&
           !(hud.Game()->Services && resident.NeedsMedicalCare());
}

std::string HudResidentPanel::Hint(const SettlerAgent& resident) const
{
    if (resident.IsCaptured())
        return Fill("Captured by {0}. Open Beacon to organize a rescue.", resident.CapturedByFactionName());
    if (resident.IsOnExpedition()) return "Away on expedition.";
    if (TellsOfBlockedLoad(resident)) return HudResidentTexts::DeliveryHint(resident.ResourceDeliveryFailureText());
    if (hud.IsSelectedResidentInspectionActive())
        return HudResidentTexts::PortraitHint(resident.PortraitIdentitySummary());
    if (const ColonyServicesSystem* services = hud.Game()->Services; services && resident.NeedsMedicalCare())
        return services->ResidentCareActionHint(&resident);
    if (hud.Find<HudDisclosure>()->SelectedResidentNeeds().Warmth)
        return HudResidentTexts::WarmthHint(resident.DisplayName());
    return HudResidentTexts::OrderHint(hud.StoryStage(), resident.WorkFocus(), IsAwaitingWoodOrder(resident));
}

void HudResidentPanel::RefreshActions()
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!HudStages::ShouldKeepResidentJobsExpanded(hud.StoryStage())) hud.showResidentJobControls = false;
    const bool showsJobs = hud.showResidentJobControls;
    SetDisplay(basicPage, !showsJobs);
    SetDisplay(jobsPage, showsJobs);
    SetDisplay(hint, !showsJobs);
    // A golden edge takes nothing from the actions.
    const float edge = panel->OwnBox().Borders[static_cast<int>(Side::Top)] - 1;
    SetPixelHeightIfChanged(panel, hud.Find<HudDisclosure>()->SelectedResidentPanelHeight() + edge);
    ArrangeBasicPage(resident);
    if (!resident) return;

    if (!showsJobs)
    {
        if (talk->IsDisplayed()) RefreshSocialActions(*resident);
        if (care->IsDisplayed()) RefreshCare(*resident);
        if (home->IsDisplayed()) RefreshHome(*resident);
        if (jobs->IsDisplayed()) RefreshJobEntry(*resident);
        return;
    }
    RefreshAdvancedHome(*resident);
    RefreshDuties(*resident);
    RefreshFamily(*resident);
}

void HudResidentPanel::ArrangeBasicPage(const SettlerAgent* resident)
{
    const int stage = hud.StoryStage();
    const auto needs = hud.Find<HudDisclosure>()->SelectedResidentNeeds();
    const SettlerWorkFocus duty = resident ? resident->WorkFocus() : SettlerWorkFocus::None;
    const bool isSocial = HudStages::ShouldShowResidentSocialActions(stage);
    const std::pair<StableButton*, bool> actions[] = {
        {talk, isSocial},
        {food, isSocial},
        {care, needs.Care},
        {home, HudStages::ShouldShowResidentHomeAction(stage, needs.Home, needs.Warmth)},
        {jobs, HudStages::ShouldShowResidentJobEntry(stage, duty)},
        {more, HudStages::ShouldShowResidentMoreAction(stage, duty)},
        {gear, HudStages::ShouldShowResidentGearAction(stage)},
    };
    const auto count = std::ranges::count_if(actions, [](const auto& action) { return action.second; });
    int index = 0;
    for (const auto& [button, isShown] : actions)
    {
        SetDisplay(button, isShown);
        if (isShown) SetPixelWidthIfChanged(button, ActionWidth(index++, static_cast<int>(count)));
    }
}

void HudResidentPanel::RefreshSocialActions(const SettlerAgent& resident)
{
    const VantrethGame& game = *hud.Game();
    // Either is the lesson of trust. Nobody mends a quarrel then.
    const bool isLesson = game.CurrentLesson() == Lesson::Trust;
    const SettlerAgent* opponent = Opponent(resident);
    const SettlerAgent* other = opponent             ? opponent
                                : game.Relationships ? game.Relationships->GetPartner(resident)
                                                     : nullptr;
    const bool canTalk =
        SocialActions::CanUseTalkAction(game.CurrentLesson(), resident.CanSocialize(), !other || other->CanSocialize());
    const int cooldown = std::max(resident.SocialCooldownSeconds(), other ? other->SocialCooldownSeconds() : 0);
    const std::string partnerName = other ? other->DisplayName() : "";
    if (shownTalk.Changes(resident.DisplayName(), partnerName, canTalk, cooldown, opponent != nullptr))
        talkCaption = opponent ? HudResidentTexts::Quarrel(partnerName, canTalk, cooldown)
                               : HudResidentTexts::Talk(resident.DisplayName(), partnerName, canTalk, cooldown);
    SetActionState(talk, talkCaption, canTalk, opponent || isLesson ? VantrethPalette::Gold : HudColors::ButtonColor);

    const bool hasServing = game.Cooking && game.Cooking->HasEnoughServings(1);
    const bool canGiveFood = hasServing || game.Inventory->Get(ResourceKind::Food) > 0;
    if (shownFood.Changes(resident.DisplayName(), canGiveFood, hasServing))
        foodCaption = HudResidentTexts::GiveFood(resident.DisplayName(), canGiveFood, hasServing);
    SetActionState(food, foodCaption, canGiveFood, isLesson ? VantrethPalette::Gold : HudColors::ButtonColor);
}

// An open quarrel takes the place of talk, but for the lesson that teaches it.
SettlerAgent* HudResidentPanel::Opponent(const SettlerAgent& resident) const
{
    const VantrethGame& game = *hud.Game();
    return game.Relationships && game.CurrentLesson() != Lesson::Trust ? game.Relationships->GetOpponent(resident)
                                                                       : nullptr;
}

void HudResidentPanel::RefreshCare(const SettlerAgent& resident)
{
    const VantrethGame& game = *hud.Game();
    constexpr int cost = ColonyServicesSystem::ShelterRestFoodCost;
    const bool hasMedicine = game.Production && game.Production->CraftedCount(CraftRecipeId::MedicinePack) > 0;
    const bool hasClinic = game.Buildings && game.Buildings->HasBuilding(BuildingKind::Clinic);

    std::string caption;
    bool isPossible = true;
    if (hasMedicine)
        caption = hasClinic ? "CLINIC TREATMENT\n1 medicine - up to +48" : "FIRST AID\n1 medicine - up to +30";
    else if (!game.Residents->IsResidentHoused(&resident))
    {
        caption = "NEEDS A BED\nAssign a home";
        isPossible = false;
    }
    else if (game.Inventory->Get(ResourceKind::Food) < cost)
    {
        caption = Fill("NEEDS {0} FOOD\nFor shelter recovery", cost);
        isPossible = false;
    }
    else caption = Fill("REST IN BED\n{0} food - +{1} health", cost, ColonyServicesSystem::ShelterRestHealthRecovery);
    SetActionState(care, caption, isPossible, isPossible ? CareColor : HudColors::ButtonColor);
}

void HudResidentPanel::RefreshHome(const SettlerAgent& resident)
{
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    if (hud.Find<HudDisclosure>()->SelectedResidentNeeds().Warmth)
        SetActionState(home, HudResidentTexts::WarmthRecovery(resident.Warmth()), housing, ColdColor);
    else SetActionState(home, "NEEDS A HOME\nAssign shelter or bed", housing, HomelessColor);
}

void HudResidentPanel::RefreshJobEntry(const SettlerAgent& resident)
{
    const SettlerWorkFocus duty = resident.WorkFocus();
    SetTextIfChanged(jobs, HudResidentTexts::JobEntry(duty));
    // In the lessons nothing is golden but what they need.
    const bool isGold = duty != SettlerWorkFocus::None && hud.IsTutorialComplete();
    SetButtonColors(jobs, isGold ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isGold ? VantrethPalette::Ink : VantrethPalette::Cream);
}

void HudResidentPanel::RefreshAdvancedHome(const SettlerAgent& resident)
{
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    const bool isHoused = housing && housing->IsHoused(resident);
    SetActionState(advancedHome,
                   isHoused ? "HOME / BED\n" + housing->HomeSummary(resident) : "HOME / BED\nAssign sleeping place",
                   housing, isHoused ? HudColors::ButtonColor : HomelessColor);
}

void HudResidentPanel::RefreshDuties(const SettlerAgent& resident)
{
    struct Lock
    {
        SettlerWorkFocus Focus;
        BuildingKind Workplace, OtherWorkplace;
        const char *Unlocked, *Locked;
    };
    using enum SettlerWorkFocus;
    constexpr Lock Locks[] = {
        {Farming, BuildingKind::Farm, BuildingKind::Farm, "FARM DUTY\nPlant and harvest",
         "FARM DUTY LOCKED\nBuild a farm plot"},
        {Industry, BuildingKind::Workshop, BuildingKind::ResearchTable, "INDUSTRY DUTY\nResearch, craft, refine",
         "INDUSTRY LOCKED\nBuild a Workshop or Research Table"},
        {Cooking, BuildingKind::Kitchen, BuildingKind::Kitchen, "COOKING DUTY\nStock the pantry",
         "COOKING LOCKED\nBuild a Kitchen"},
        {Water, BuildingKind::Well, BuildingKind::Well, "WATER DUTY\nDraw and deliver", "WATER LOCKED\nBuild a Well"},
    };
    const BuildingSystem* town = hud.Game()->Buildings;
    for (const Duty& duty : duties)
    {
        // Golden while no duty runs, it would ask for what is so already.
        if (duty.Focus == None)
            SetTextIfChanged(duty.Button, resident.WorkFocus() == None ? "FREE WORK\nNo fixed duty"
                                                                       : "STOP DUTY\nReturn to free work");
        const auto* lock = std::ranges::find(Locks, duty.Focus, &Lock::Focus);
        if (town && lock != std::end(Locks))
        {
            const bool isOpen = town->HasBuilding(lock->Workplace) || town->HasBuilding(lock->OtherWorkplace);
            SetTextIfChanged(duty.Button, isOpen ? lock->Unlocked : lock->Locked);
            if (!isOpen)
            {
                SetButtonLocked(duty.Button);
                continue;
            }
            SetEnabledIfChanged(duty.Button, true);
        }
        SetDutyButtonState(duty.Button, &resident, duty.Focus);
    }
}

void HudResidentPanel::RefreshFamily(const SettlerAgent& resident)
{
    const VantrethGame& game = *hud.Game();
    const FamilySystem* story = game.Family;
    const bool isFounder = story && game.Residents->IsFounder(&resident);
    if (!story) SetButtonLocked(family);
    else
    {
        SetActionState(family, isFounder ? story->ActionText() : "FAMILY STORY\nOriginal settlers only",
                       isFounder && story->IsActionAvailable(), HudColors::ButtonColor);
    }

    const ResidentRelationshipSystem* bonds = game.Relationships;
    const SettlerAgent* other = bonds ? bonds->GetPartner(resident) : nullptr;
    const bool isConflict = other && bonds->HasUnresolvedConflict(resident, *other);
    if (!other) return SetActionState(partner, "SOCIAL PARTNER\nNone available", false, HudColors::ButtonColor);

    const float bond = bonds->GetBond(resident, *other);
    const float tension = bonds->GetTension(resident, *other);
    const std::string otherName = ToUpper(other->DisplayName());
    SetActionState(partner,
                   isConflict ? Fill("MEND WITH {0}\nTENSION {1}%", otherName, RoundToInt(tension))
                              : Fill("SOCIAL: {0}\n{1} {2}%", otherName,
                                     ToUpper(bonds->StateName(bond, tension, false)), static_cast<int>(bond)),
                   true, isConflict ? VantrethPalette::Gold : HudColors::ButtonColor);
}

void VantrethHud::RefreshResidentControlPage() { Find<HudResidentPanel>()->RefreshActions(); }

// ---- What the player asks for

void HudResidentPanel::HandleHeader()
{
    if (!HudStages::ShouldUseResidentHeaderPortraitAction(hud.StoryStage())) return hud.CycleResidentSelection();
    // BACK takes the place of VIEW, and the other way round.
    hud.GuardTappedSpot();
    if (hud.IsSelectedResidentInspectionActive()) hud.Game()->Inspection->ExitFocusedInspectionToWorld();
    else if (hud.SelectedSettler()) hud.Game()->Inspection->FocusCameraOn(hud.SelectedSettler());
}

void HudResidentPanel::HandleHint()
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return;
    const bool isBlocked = TellsOfBlockedLoad(*resident);
    if (!isBlocked && IsAwaitingWoodOrder(*resident)) return hud.Find<HudCoach>()->Press();
    if (!isBlocked) return hud.Game()->Inspection->FocusCameraOn(resident);
    if (hud.TryShowRoomOutOfReach()) return;
    const std::string reason = resident->ResourceDeliveryFailureText() + ".";
    // From afar one sees what closes it in. An upgrade would be paid for nothing.
    if (resident->IsCutOffFromStorage())
    {
        hud.ShowTogether(resident->Object(), resident->Object());
        return hud.ShowToast(reason);
    }
    if (!hud.TryOpenStorageRecovery()) return hud.BeginAlertBuildingPlacement(BuildingKind::Stockpile);
    // While there is room, more of it would not help.
    const ColonyLogisticsSystem& storage = *hud.Game()->Logistics;
    if (storage.TotalStored() < storage.TotalCapacity()) hud.ShowToast(reason);
}

void HudResidentPanel::HandleTalk()
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (resident && Opponent(*resident)) SocialActions::TryMendQuarrel(*hud.Game(), resident);
    else SocialActions::TryTalk(*hud.Game(), resident);
}
void HudResidentPanel::HandleFood() { SocialActions::TryGiveFood(*hud.Game(), hud.SelectedSettler()); }
void HudResidentPanel::HandleMeal() { SocialActions::TryShareMeal(*hud.Game(), hud.SelectedSettler()); }
void HudResidentPanel::HandlePartner()
{
    SettlerAgent* resident = hud.SelectedSettler();
    // Company is chosen tap by tap. But with a quarrel the first tap leads to it, the next one mends it, and another
    // one would already part the two again.
    if (resident && Opponent(*resident)) hud.GuardTappedSpot();
    SocialActions::CycleSocialPartner(*hud.Game(), resident);
}

void HudResidentPanel::HandleCare()
{
    std::string message;
    if (!hud.Game()->Services) return;
    hud.Game()->Services->TryTreatResident(hud.SelectedSettler(), message);
    hud.ShowToast(message);
}

void HudResidentPanel::HandleHome()
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (!resident || !hud.Find<HudDisclosure>()->SelectedResidentNeeds().Warmth) return OpenHomes();
    std::string message;
    const bool goesHome = resident->TryRequestShelterWarmthRest(message);
    hud.ShowToast(message);
    if (!goesHome) return;
    hud.HideQuestForWorldFocus();
    hud.QueueHardInterfaceRefresh();
}

void HudResidentPanel::HandleJobs()
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return;
    if (resident->WorkFocus() != SettlerWorkFocus::None) return SetSelectedDuty(SettlerWorkFocus::None);
    if (hud.StoryStage() < JobsStage)
        return hud.ShowToast("The tutorial introduces direct work before specialized jobs. For now, select a resident "
                             "and tap the world.");
    OpenJobs();
}

void HudResidentPanel::OpenJobs()
{
    hud.showResidentJobControls = true;
    RefreshActions();
}

void HudResidentPanel::BackToBasic()
{
    hud.showResidentJobControls = false;
    RefreshActions();
}

void HudResidentPanel::HandleFamily()
{
    if (hud.Game()->Family) hud.Game()->Family->TryAction();
}

void HudResidentPanel::OpenProfile() { hud.Open(HudOverlay::ResidentProfile); }
void HudResidentPanel::OpenHomes() { hud.Open(HudOverlay::Housing); }
void HudResidentPanel::OpenPlanner() { hud.Open(HudOverlay::ResidentPlanner); }

void HudResidentPanel::SetSelectedDuty(SettlerWorkFocus duty)
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return;
    if (duty != SettlerWorkFocus::None && !resident->CanAcceptRoutineWorkOrder())
        return hud.ShowToast(resident->UnsafeWorkReason(false));

    resident->SetWorkFocus(duty);
    hud.AskForTexts();
    // Indoors a load is in nobody's way.
    const bool needsFreeHands =
        duty != SettlerWorkFocus::None && duty != SettlerWorkFocus::Industry && duty != SettlerWorkFocus::Cooking;
    if (needsFreeHands && resident->HasBlockedResourceDelivery()) return hud.ShowToast(resident->BlockedLoadText());
    constexpr const char* Promises[] = {
        " is no longer on a fixed work duty.",
        " will keep gathering wood and take happiness breaks.",
        " will keep gathering stone and take happiness breaks.",
        " will keep planting and harvesting available farm plots, with needs breaks.",
        " will work through reserved Workshop projects, with needs breaks.",
        " will keep the Kitchen pantry stocked, with needs breaks.",
        " will draw from ready Wells and carry water to storage, with needs breaks.",
    };
    hud.ShowToast(resident->DisplayName() + Promises[static_cast<int>(duty)]);
}
}
