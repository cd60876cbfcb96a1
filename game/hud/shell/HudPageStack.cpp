#include "game/hud/shell/HudPageStack.h"

#include "engine/input/TapGuard.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"

#include <optional>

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
        if (page->IsOpen()) light *= 1 - page->Dimming();
    dimming = 1 - light;
    marginShade->SetBorderColors(Color::Black().WithAlpha(dimming)).SetDisplayed(dimming > 0);
}

void HudPageStack::FitPages(const Vector2& screen, bool isUpright)
{
    for (HudPage* page : pages)
        if (page) page->FitTo(isUpright ? std::optional(screen) : std::nullopt);
}

void HudPageStack::Add(HudPage& page) { pages[static_cast<std::size_t>(page.Kind())] = &page; }

void HudPageStack::BringToFront(HudPage& page)
{
    page.Layer().BringToFront();
    if (hud.Find<HudTimeControl>()->IsAccountGateActive()) Find(HudOverlay::Online)->Layer().BringToFront();
    hud.Find<HudVoices>()->KeepToastInFront();
    RefreshMarginShade();
}

bool HudPageStack::LeaveFront()
{
    HudPage* front = nullptr;
    for (const auto& layer : hud.Document()->Root().Children())
        for (HudPage* page : pages)
            if (page && page->IsOpen() && &page->Layer() == layer.get()) front = page;
    if (front) front->Leave();
    return front;
}

void VantrethHud::GuardTappedSpot()
{
    if (document) TapGuard::Begin(HudPageStack::GuardRadius * document->Scale(), HudPageStack::DoubleTapSeconds);
}
}
