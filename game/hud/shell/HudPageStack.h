#pragma once

#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudPanel.h"

#include <array>

namespace Vantreth
{
class HudPage;

// What the pages share: which of them are open, which lies in front and is left with Escape, the shade that continues
// their dimming beside the notch, and how long and how wide a tapped spot is guarded.
//
// All other keys belong to the field that somebody types into: TextField::OnEntered tells what Enter does there.
class HudPageStack final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    // Below all pages.
    void Build(Element& root) override;
    void FitMarginShade(const HudLayout::Insets& insets);
    void RefreshMarginShade();
    // On an upright screen each page is as wide as that.
    void FitPages(const Vector2& screen, bool isUpright);

    void Add(HudPage& page);
    HudPage* Find(HudOverlay kind) const { return pages[static_cast<std::size_t>(kind)]; }
    bool IsAnyOpen() const { return dimming > 0; }

    // The last page that opened lies above the others, the account gate above every page, and the toast above all.
    void BringToFront(HudPage& page);
    // As its button does, which may refuse. False when no page is open.
    bool LeaveFront();

    // Until one sees what lies there now: the next tap would pay again, confirm, or send somebody away.
    static constexpr double DoubleTapSeconds = 0.5;
    // As far as a thumb strays between two taps.
    static constexpr float GuardRadius = 30;

private:
    Element* marginShade = nullptr;
    // Of all open pages, one above the other.
    float dimming = 0;
    std::array<HudPage*, static_cast<std::size_t>(HudOverlay::Count)> pages{};
};
}
