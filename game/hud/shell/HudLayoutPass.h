#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/VantrethHud.h"

// Keeps the interface inside the usable part of the screen, and says which touches are its own. Both read the same
// numbers, so a notch or a turned screen never moves one without the other.
namespace Vantreth
{
struct HudLayoutPass
{
    explicit HudLayoutPass(VantrethHud& hud) : hud(hud) {}

    // At the start of every frame; acts only when the screen has changed.
    void RefreshResponsiveLayout(bool force);

    // Of the part between the insets, in canvas units, by the last pass.
    float RootWidth() const { return rootWidth; }

    bool IsPointerOverResolvedUi(float screenX, float screenY) const;
    bool IsWithinFixedRectangles(float screenX, float screenY) const;

private:
    // The buttons at the foot of the screen.
    bool IsOverDock(const Vector2& point, const Vector2& usable) const;

    VantrethHud& hud;
    float rootWidth = HudLayout::ReferenceWidth;
    int lastResponsiveWidth = -1;
    int lastResponsiveHeight = -1;
    Rect lastResponsiveSafeArea;
};
}
