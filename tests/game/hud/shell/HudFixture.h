#pragma once

#include "game/hud/shell/VantrethHud.h"
#include "tests/game/online/OnlineFixture.h"
#include "tests/support/Lessons.h"

#include <string>
#include <string_view>
#include <vector>

namespace Vantreth
{
// The running game, played by what can be read on the screen.
class HudFixture : public OnlineFixture
{
protected:
    // Opens the colony and waits until the interface has settled. The first time makes the account, later ones find it
    // remembered.
    VantrethHud& OpenHud();

    // In pixels; the notch is at the left.
    static void SetScreen(int width, int height, float notch = 0);

    using Player::Tap;
    // The control that says so; then the interface has settled again.
    void Tap(std::string_view caption);

    // Every toast and ambient line since the last call.
    std::vector<std::string> Said() { return std::exchange(said, {}); }

private:
    std::vector<std::string> said;
};
}
