#include "game/hud/shell/HudStatusButton.h"

#include "engine/text/Text.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/hud/panels/HudAlertPage.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/story/QuestSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float StandardWidth = 82;
constexpr float StorageWidth = 104;
// From here on it stands there also when all is well.
constexpr int AlwaysShownStage = ColonyProgression::GrowingColonyStage;

bool IsAboutHealth(const ColonyAlertEntry& alert) { return alert.Resident && alert.Key.starts_with("health_"); }
// While another Stockpile is planned, or people lay what they bring beside them, it is only a notice.
bool WarnsOfFullStores(const ColonyAlertEntry& alert)
{
    return alert.Key == "stockpile_full" && alert.Severity == ColonyAlertSeverity::Warning;
}
}

void HudStatusButton::Build(Element& root)
{
    button = &root.Add(CreateButton("STATUS\nOK", StandardWidth, 54));
    button->SetName("ColonyAlertButton").SetAbsolute().SetLeft(20).SetTop(150).SetDisplayed(false);
    button->SetFontSize(12).SetSingleLine();
    button->Clicked.Subscribe(hud, Once([this] { HandlePressed(); }));
    hud.Find<HudDisclosure>()->Add(HudControl::StatusButton, *button);
}

void HudStatusButton::Refresh()
{
    const ColonyAlertSystem* alerts = hud.Game()->Alerts;
    if (!alerts || !hud.IsTimeForTexts()) return;
    const bool isCritical = alerts->CriticalCount() > 0;
    const bool leadsToStorage = LeadsToStorage();
    const int stage = hud.StoryStage();
    const bool isWanted = isCritical || (stage > HudStages::FirstHourGuideLastStage &&
                                         (alerts->WarningCount() > 0 || stage >= AlwaysShownStage));
    SetDisplay(button, leadsToStorage || isWanted);
    if (!button->IsDisplayed()) return;

    const std::string caption = Caption();
    SetTextIfChanged(button, caption);
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    const float zoom = layout.SmallTextZoom();
    button->SetZoom(zoom).SetLeft(20 / zoom).SetTop(150 / zoom);
    // Upright the journal stands closer.
    const bool isStorage = caption.starts_with("STORAGE") && !layout.IsUpright();
    SetPixelWidthIfChanged(button, isStorage ? StorageWidth : StandardWidth);
    const bool isCalm = !leadsToStorage && alerts->Alerts().empty();
    SetButtonColors(button,
                    isCritical ? Hex("D96058")
                    : isCalm   ? HudColors::ButtonColor
                               : VantrethPalette::Gold,
                    isCalm ? VantrethPalette::Cream : VantrethPalette::Ink);
}

bool HudStatusButton::LeadsToStorage() const
{
    const VantrethGame& game = *hud.Game();
    if (!hud.IsTutorialComplete() || game.Alerts->CriticalCount() > 0) return false;
    if (game.Quests && game.Quests->IsStorageBlocked()) return true;
    // Large colonies have full stores for weeks. Whatever else is wrong must be found all the same.
    if (hud.StoryStage() > HudStages::FirstHourGuideLastStage && game.Alerts->WarningCount() > 1) return false;
    return std::ranges::any_of(game.Alerts->Alerts(), WarnsOfFullStores);
}

bool HudStatusButton::TreatsDirectly(const ColonyAlertEntry& alert) const
{
    return hud.StoryStage() <= HudStages::FirstHourGuideLastStage && hud.Game()->Services && IsAboutHealth(alert);
}

std::string HudStatusButton::Caption() const
{
    if (LeadsToStorage()) return "STORAGE\nOPEN";
    const ColonyAlertSystem& alerts = *hud.Game()->Alerts;
    const ColonyAlertEntry* worst = alerts.PrimaryAlert();
    if (!worst) return "STATUS\nOK";
    if (TreatsDirectly(*worst)) return ToUpper(Trim(worst->Resident->DisplayName())) + "\nTAP TO CARE";
    const int alike = alerts.CriticalCount() > 0 ? alerts.CriticalCount() : alerts.WarningCount();
    return ColonyAlertSystem::CompactHudButtonText(worst, std::max(0, alike - 1));
}

void HudStatusButton::HandlePressed()
{
    VantrethGame& game = *hud.Game();
    if (!game.Alerts) return;
    game.Alerts->RefreshNow();
    hud.AskForTexts();
    if (LeadsToStorage())
    {
        // Where no Stockpile can grow, the alert leads to another one.
        const auto& alerts = game.Alerts->Alerts();
        const auto full = std::ranges::find_if(alerts, WarnsOfFullStores);
        if (full != alerts.end() && full->Destination == ColonyAlertDestination::BuildStockpile)
        {
            const std::string reason = full->Detail;
            hud.Find<HudAlertPage>()->Act(static_cast<std::size_t>(full - alerts.begin()));
            return hud.ShowToast(reason);
        }
        if (hud.TryOpenStorageRecovery()) return;
    }
    if (hud.StoryStage() > HudStages::FirstHourGuideLastStage || !game.Alerts->PrimaryAlert()) return hud.OpenAlerts();

    // The list is made anew by what follows.
    const ColonyAlertEntry alert = *game.Alerts->PrimaryAlert();
    std::string message;
    if (TreatsDirectly(alert) && game.Services->TryTreatResident(alert.Resident, message))
    {
        hud.SelectSettler(alert.Resident);
        // The card is about somebody else than the picture otherwise.
        if (hud.IsSelectedResidentInspectionActive()) game.Inspection->FocusCameraOn(alert.Resident);
        game.Alerts->RefreshNow();
        return hud.ShowToast(message);
    }
    message = IsAboutHealth(alert) && game.Services ? game.Services->ResidentCarePrompt(alert.Resident) : alert.Detail;
    hud.Find<HudAlertPage>()->Act(0);
    hud.ShowToast(message);
}
}
