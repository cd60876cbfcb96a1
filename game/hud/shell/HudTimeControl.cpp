#include "game/hud/shell/HudTimeControl.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudOnlinePages.h"
#include "game/hud/shell/HudOverlays.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "game/society/BeginnerTutorialSystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

void HudTimeControl::SetSpeed(int speed)
{
    simulationSpeed = speed;
    Time::SetScale(static_cast<float>(speed));
    RefreshButton();
}

void HudTimeControl::RefreshButton()
{
    StableButton* button = hud.bottomBar->timeSpeedButton;
    if (accountGateActive)
    {
        SetTextIfChanged(button, "TIME\nLOCKED");
        SetButtonColors(button, HudColors::ButtonColor, HudColors::MutedText);
    }
    else if (simulationSpeed > 0)
    {
        SetTextIfChanged(button, Fill("TIME\n{0}x", simulationSpeed));
        SetButtonColors(button, HudColors::ButtonColor, VantrethPalette::Cream);
    }
    else
    {
        SetTextIfChanged(button, "TIME\nPAUSED");
        SetButtonColors(button, VantrethPalette::Gold, VantrethPalette::Ink);
    }
}

bool HudTimeControl::ShouldAutoPauseForCriticalAlert(bool launchFinished, bool pauseEnabled,
                                                     std::string_view criticalSignature,
                                                     std::string_view previousSignature, int currentSimulationSpeed)
{
    return launchFinished && pauseEnabled && !criticalSignature.empty() && criticalSignature != previousSignature &&
           currentSimulationSpeed > 0;
}

void VantrethHud::UpdateRequiredAccountGate()
{
    const VantrethOnlineSystem* online = game ? game->Online.Get() : nullptr;
    HudTimeControl& control = *timeControl;
    if (online && online->RequiresAccountGate())
    {
        if (!control.accountGateActive)
        {
            control.accountGateActive = true;
            control.simulationSpeedBeforeAccountGate = control.simulationSpeed;
            control.isSigningOut = control.signOutRequested;
        }
        control.SetSpeed(0);
        onlinePages->ShowAsGate();
        return;
    }
    if (!control.accountGateActive) return;

    control.accountGateActive = false;
    control.SetSpeed(std::clamp(control.simulationSpeedBeforeAccountGate, 0, 2));
    onlinePages->EndGate();
    // A sign-out that failed: its reason stood on the page that closes now.
    if (control.isSigningOut && online) ShowToast(online->StatusMessage());
    QueueHardInterfaceRefresh();
}

void VantrethHud::CycleSimulationSpeed()
{
    HudTimeControl& control = *timeControl;
    if (control.accountGateActive) return ShowToast("Sign in or create an account before starting the colony.");

    const int speed = control.simulationSpeed;
    control.SetSpeed(speed == 1 ? 2 : speed == 2 ? 0 : 1);
    ShowToast(control.simulationSpeed > 0 ? Fill("Colony simulation running at {0}x.", control.simulationSpeed)
                                          : "Colony simulation paused. Online timers continue.");
    if (game && game->Tutorial) game->Tutorial->NotifyTimeControlUsed();
}
}
