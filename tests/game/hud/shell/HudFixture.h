#pragma once

#include "engine/input/InputEvent.h"
#include "engine/math/Vector.h"
#include "engine/ui/VisibleText.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/BeginnerTutorialSystem.h"
#include "tests/game/online/OnlineFixture.h"

#include <optional>
#include <string>
#include <vector>

namespace Vantreth
{
// A tutorial that stands where the test wants it.
class HeldTutorial final : public BeginnerTutorialSystem
{
public:
    int Held = 0;
    int Stage() const override { return Held; }
};

// The running game, played by what can be read on the screen.
class HudFixture : public OnlineFixture
{
protected:
    HudFixture();
    ~HudFixture() override;

    // Opens the colony and waits until the interface has settled. The first time makes the account, later ones find it
    // remembered.
    VantrethHud& OpenHud();
    void Frames(int count = 2);

    // In pixels; the notch is at the left.
    void SetScreen(int width, int height, float notch = 0);

    // The first text that says so; a part of it is enough.
    static std::optional<VisibleText> Find(const std::string& text);
    static bool Sees(const std::string& text) { return Find(text).has_value(); }
    // Taps the control with this caption. The test fails when there is none.
    void Tap(const std::string& caption);
    void TapAt(const Vector2& pixelsFromTopLeft);

    // Every toast and ambient line since the last call.
    std::vector<std::string> Said() { return std::exchange(said, {}); }

private:
    std::vector<std::string> said;
};
}
