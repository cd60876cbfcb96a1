#include "game/hud/shell/HudPageStack.h"

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"

namespace Vantreth
{
void HudPageStack::Build(Element& root)
{
    marginShade = &root.Add<Element>();
    marginShade->SetAbsolute().SetPickable(false).SetDisplayed(false);
}

void HudPageStack::FitMarginShade(const HudLayout::Insets& insets)
{
    if (!marginShade) return;
    marginShade->SetLeft(-insets.Left).SetTop(-insets.Top).SetRight(-insets.Right).SetBottom(-insets.Bottom);
    // A frame around the usable screen.
    marginShade->SetBorder(Side::Left, insets.Left).SetBorder(Side::Top, insets.Top);
    marginShade->SetBorder(Side::Right, insets.Right).SetBorder(Side::Bottom, insets.Bottom);
}

void HudPageStack::RefreshMarginShade()
{
    float light = 1;
    for (const HudPage* page : pages)
        if (page && page->IsOpen()) light *= 1 - page->Dimming();
    dimming = 1 - light;
    marginShade->SetBorderColors(Color::Black().WithAlpha(dimming)).SetDisplayed(dimming > 0);
}

void HudPageStack::Add(HudPage& page) { pages[static_cast<std::size_t>(page.Kind())] = &page; }

void HudPageStack::BringToFront(HudPage& page)
{
    page.Layer().BringToFront();
    if (hud.Find<HudTimeControl>()->IsAccountGateActive()) Find(HudOverlay::Online)->Layer().BringToFront();
    hud.Find<HudVoices>()->KeepToastInFront();
    RefreshMarginShade();
}
}
