/*
 * Keeps one slot for each kind of page, raises pages to the front and darkens the screen's margins
 * to match the open ones. Build has to come before RefreshMarginShade, which uses the shade
 * without a check.
 */
#include "game/hud/shell/HudOverlays.h"

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"

#include <algorithm>

namespace Vantreth
{
void HudOverlays::Build(Element& root)
{
    marginShade = &root.Add<Element>();
    marginShade->SetAbsolute().SetPickable(false).SetDisplayed(false);
}

void HudOverlays::FitMarginShade(const HudLayout::Insets& insets)
{
    if (!marginShade) return;
    // Negative offsets undo the root's insets, so the frame reaches the physical edges.
    marginShade->SetLeft(-insets.Left).SetTop(-insets.Top).SetRight(-insets.Right).SetBottom(-insets.Bottom);
    // A frame around the usable screen.
    marginShade->SetBorder(Side::Left, insets.Left).SetBorder(Side::Top, insets.Top);
    marginShade->SetBorder(Side::Right, insets.Right).SetBorder(Side::Bottom, insets.Bottom);
}

void HudOverlays::RefreshMarginShade()
{
    float dimming = 0;
    // The strongest dimming wins; several open pages do not add up.
    for (const HudPage* page : pages)
        if (page && page->IsOpen()) dimming = std::max(dimming, page->Dimming());
    marginShade->SetBorderColors(Color::Black().WithAlpha(dimming)).SetDisplayed(dimming > 0);
}

void HudOverlays::Add(HudPage& page) { pages[static_cast<std::size_t>(page.Kind())] = &page; }

bool HudOverlays::IsAnyOpen() const
{
    return std::any_of(pages.begin(), pages.end(), [](const HudPage* page) { return page && page->IsOpen(); });
}

void HudOverlays::BringToFront(HudPage& page)
{
    page.Layer().BringToFront();
    // Raised after the page, so an active account gate stays above it.
    if (hud.Find<HudTimeControl>()->IsAccountGateActive()) Find(HudOverlay::Online)->Layer().BringToFront();
    hud.Find<HudVoices>()->KeepToastInFront();
    RefreshMarginShade();
}
}
