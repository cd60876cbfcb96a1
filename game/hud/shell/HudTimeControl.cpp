#include "game/hud/shell/HudTimeControl.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/hud/panels/HudOnlinePages.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/Lesson.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
std::string SpeedText(int speed)
{
    return speed > 0 ? Fill("Colony simulation running at {0}x.", speed)
                     : "Colony simulation paused. The hearth, the seasons, and online timers continue.";
}

bool IsTakenWithin(double seconds, const SettlerAgent* resident)
{
    return resident && resident->IsCaptured() &&
           CappedTimeDifference(Time::Utc(), resident->Record.CapturedUnix) <= seconds;
}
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
    const bool isLesson = hud.Game()->CurrentLesson() == Lesson::TimeControl;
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
    hud.ShowToast(SpeedText(simulationSpeed));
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
    VantrethOnlineSystem& online = *hud.Game()->Online;
    const bool mustWait = online.IsBusy();
    signOutRequested = true;
    online.SignOut();
    signOutRequested = false;
    // What is under way soon writes over the reason on the page.
    if (mustWait) hud.ShowToast(online.StatusMessage());
}

// ---- Critical alerts

bool HudTimeControl::AcceptStandingAlerts()
{
    // Somebody's health may waver about its limit: that is one trouble, not many. So is a shortage or the cold, which
    // strike one after the other.
    constexpr double ForgetSeconds = 120;
    const auto isShared = [](const std::string& key) { return key.starts_with("need_") || key.starts_with("cold_"); };
    const ColonyAlertSystem* alerts = hud.Game()->Alerts;
    if (!alerts) return false;
    bool isNews = false;
    for (const ColonyAlertEntry& alert : alerts->Alerts())
    {
        // Of several captives the alerts name one. When that one is rescued, the next is no news.
        if (alert.Key.starts_with("captive_") && !IsTakenWithin(ForgetSeconds, alert.Resident)) continue;
        if (alert.Severity != ColonyAlertSeverity::Critical) continue;
        const std::string trouble = isShared(alert.Key) ? ColonyAlertSystem::CompactHudLabel(&alert) : alert.Key;
        const auto [known, isFirst] = knownAlerts.try_emplace(trouble, watchedSeconds);
        isNews |= isFirst || watchedSeconds - known->second > ForgetSeconds;
        known->second = watchedSeconds;
    }
    return isNews;
}

void HudTimeControl::PauseOnNewCriticalAlert()
{
    const HudSettingsPage* settings = hud.Find<HudSettingsPage>();
    watchedSeconds += Time::UnscaledStep();
    if (!settings || !hud.Game()->BootstrapComplete() || !AcceptStandingAlerts()) return;
    if (simulationSpeed == 0 || !settings->PausesOnCriticalAlert()) return;
    constexpr const char* Paused = "Critical colony alert. Time paused so you can respond.";
    // What has just happened can still be read, but not that time runs.
    const bool saysThatTimeRuns = hud.ToastText() == SpeedText(simulationSpeed);
    SetSpeed(0);
    if (saysThatTimeRuns) hud.ShowToast(Paused);
    else hud.Find<HudVoices>()->AddToToast(Paused);
}
}
