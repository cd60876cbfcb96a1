#pragma once

#include "game/hud/shell/VantrethHud.h"

#include <string_view>

// The speed of time, and the account gate that stops it: the colony runs only while the player is online with an
// account in order. The gate remembers the speed when it closes and gives it back when it opens.
namespace Vantreth
{
struct HudTimeControl
{
    explicit HudTimeControl(VantrethHud& hud) : hud(hud) {}

    void SetSpeed(int speed);
    // Writes the button as the gate and the speed want it.
    void RefreshButton();

    static bool ShouldAutoPauseForCriticalAlert(bool launchFinished, bool pauseEnabled,
                                                std::string_view criticalSignature, std::string_view previousSignature,
                                                int currentSimulationSpeed);

    // 0 (paused), 1 or 2; always the scale of game time.
    int simulationSpeed = 1;
    bool accountGateActive = false;
    int simulationSpeedBeforeAccountGate = 1;
    // SIGN OUT is being pressed; and whether that has closed the gate.
    bool signOutRequested = false;
    bool isSigningOut = false;

private:
    VantrethHud& hud;
};
}
