#include "game/hud/shell/HudTimeControl.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/hud/panels/HudOnlinePages.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr int TimeLesson = 6;
}

void HudTimeControl::Build(Element&) { AcceptStandingAlerts(); }

void HudTimeControl::AddButton(Element& bar)
{
    timeSpeedButton = &bar.Add(CreateButton("TIME\n1x", 75, 54));
    timeSpeedButton->SetMargin(Side::Right, 8);
    timeSpeedButton->Clicked.Subscribe(hud, [this] { CycleSimulationSpeed(); });
}

void HudTimeControl::SetSpeed(int speed)
{
    simulationSpeed = speed;
    Time::SetScale(static_cast<float>(speed));
    Refresh();
}

void HudTimeControl::Refresh()
{
    PauseOnNewCriticalAlert();
    const bool isLesson = hud.TutorialStage() == TimeLesson;
    if (!shownButton.Changes(simulationSpeed, accountGateActive, isLesson)) return;
    if (accountGateActive)
    {
        SetTextIfChanged(timeSpeedButton, "TIME\nLOCKED");
        return SetButtonColors(timeSpeedButton, HudColors::ButtonColor, HudColors::MutedText);
    }
    SetTextIfChanged(timeSpeedButton, simulationSpeed > 0 ? Fill("TIME\n{0}x", simulationSpeed) : "TIME\nPAUSED");
    const bool isGold = isLesson || simulationSpeed == 0;
    SetButtonColors(timeSpeedButton, isGold ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isGold ? VantrethPalette::Ink : VantrethPalette::Cream);
}

void HudTimeControl::CycleSimulationSpeed()
{
    if (accountGateActive) return hud.ShowToast("Sign in or create an account before starting the colony.");

    SetSpeed(simulationSpeed == 1 ? 2 : simulationSpeed == 2 ? 0 : 1);
    hud.ShowToast(simulationSpeed > 0 ? Fill("Colony simulation running at {0}x.", simulationSpeed)
                                      : "Colony simulation paused. Online timers continue.");
    if (hud.Game()->Tutorial) hud.Game()->Tutorial->NotifyTimeControlUsed();
}

// ---- The account gate

void HudTimeControl::UpdateRequiredAccountGate()
{
    HudOnlinePages& pages = *hud.Find<HudOnlinePages>();
    const VantrethOnlineSystem* online = hud.Game()->Online;
    if (online && online->RequiresAccountGate())
    {
        if (!accountGateActive)
        {
            accountGateActive = true;
            simulationSpeedBeforeAccountGate = simulationSpeed;
            isSigningOut = signOutRequested;
        }
        SetSpeed(0);
        pages.ShowAsGate();
        return;
    }
    if (!accountGateActive) return;

    accountGateActive = false;
    SetSpeed(std::clamp(simulationSpeedBeforeAccountGate, 0, 2));
    pages.EndGate();
    // A sign-out that failed: its reason stood on the page that closes now.
    if (isSigningOut && online) hud.ShowToast(online->StatusMessage());
}

void HudTimeControl::SignOut()
{
    signOutRequested = true;
    hud.Game()->Online->SignOut();
    signOutRequested = false;
}

// ---- Critical alerts

void HudTimeControl::AcceptStandingAlerts()
{
    if (const ColonyAlertSystem* alerts = hud.Game()->Alerts) lastCriticalAlertSignature = alerts->CriticalSignature();
}

void HudTimeControl::PauseOnNewCriticalAlert()
{
    const ColonyAlertSystem* alerts = hud.Game()->Alerts;
    const HudSettingsPage* settings = hud.Find<HudSettingsPage>();
    if (!alerts || !settings || alerts->CriticalSignature() == lastCriticalAlertSignature) return;

    const bool launchFinished = hud.Game()->BootstrapComplete();
    const bool pauses =
        ShouldAutoPauseForCriticalAlert(launchFinished, settings->PausesOnCriticalAlert(), alerts->CriticalSignature(),
                                        lastCriticalAlertSignature, simulationSpeed);
    // First, since the new speed refreshes this part.
    if (launchFinished || alerts->CriticalSignature().empty()) AcceptStandingAlerts();
    if (!pauses) return;
    SetSpeed(0);
    hud.ShowToast("Critical colony alert. Time paused so you can respond.");
}

bool HudTimeControl::ShouldAutoPauseForCriticalAlert(bool launchFinished, bool pauseEnabled,
                                                     std::string_view criticalSignature,
                                                     std::string_view previousSignature, int currentSimulationSpeed)
{
    return launchFinished && pauseEnabled && currentSimulationSpeed > 0 &&
           ColonyAlertSystem::HasNewCriticalAlert(criticalSignature, previousSignature);
}
}
