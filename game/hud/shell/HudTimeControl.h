#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <map>
#include <string>

namespace Vantreth
{
// The speed of time with its button in the bottom bar, and the account gate that stops it: the colony runs only while
// the player is online with an account in order. The gate remembers the speed when it closes and gives it back when it
// opens.
class HudTimeControl final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;
    // In the place of the bar where it belongs.
    void AddButton(Element& bar);

    // 0 (paused), 1 or 2; always the scale of game time.
    int Speed() const { return simulationSpeed; }
    void SetSpeed(int speed);
    // What the button does.
    void CycleSimulationSpeed();

    bool IsAccountGateActive() const { return accountGateActive; }
    // Whenever the online client has news.
    void UpdateRequiredAccountGate();
    // The gate closes inside this call, unless the client refuses.
    void SignOut();

    // The critical alerts that stand now do not pause the colony, only later ones do. Whether one of them is news.
    bool AcceptStandingAlerts();

private:
    // Once for each; whoever lets the time run again is left in peace.
    void PauseOnNewCriticalAlert();

    StableButton* timeSpeedButton = nullptr;
    HudShown<int, bool, bool> shownButton;
    int simulationSpeed = 1;
    bool accountGateActive = false;
    int simulationSpeedBeforeAccountGate = 1;
    // SIGN OUT is being pressed; and whether that has closed the gate.
    bool signOutRequested = false;
    bool isSigningOut = false;
    // When each critical trouble was last seen, in seconds of watching.
    std::map<std::string, double> knownAlerts;
    double watchedSeconds = 0;
};
}
