#pragma once

#include "game/hud/shell/HudPanel.h"

namespace Vantreth
{
class StableButton;

// The one button for all that happens beyond the walls. It names the most urgent news, in gold while the player is
// needed, and opens the page for just that.
class HudTrailWatch final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    // Of the damaged defenses that the player has read about, so many are still damaged.
    int KnownDamage() const { return knownDamage; }

private:
    void OpenNews();
    void RememberSeenDamage();

    int knownDamage = 0;

    StableButton* button = nullptr;
};
}
