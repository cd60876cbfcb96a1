#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>

// How the colony is doing, and the choice of how much everybody eats.
namespace Vantreth
{
class HudWelfarePage final : public HudPage
{
public:
    explicit HudWelfarePage(VantrethHud& hud) : HudPage(hud, HudOverlay::Welfare) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

private:
    void SetPolicy(int index);

    Label* summary = nullptr;
    Label* morale = nullptr;
    Element* approval = nullptr;
    // In the order of the rations.
    std::array<StableButton*, 3> policies{};
};
}
