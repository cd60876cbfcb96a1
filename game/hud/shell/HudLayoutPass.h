#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudPanel.h"

namespace Vantreth
{
struct CoveredEdges;

// Keeps the interface inside the usable part of the screen, and says which touches are its own. Both read the same
// numbers, so a notch or a turned screen never moves one without the other.
class HudLayoutPass final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    // Acts only when the screen has changed.
    void Refresh() override;

    // Around the land that stays free while a card is open.
    CoveredEdges EdgesAroundLand() const;

    // On an upright screen the cards stand below the corner buttons, and what speaks to the player above the coach.
    float CardsTop(float onWideScreens) const { return isUpright ? UprightCardsTop : onWideScreens; }
    // There is room for larger letters there, also on the cards at the right.
    float SmallTextZoom() const { return isUpright ? 1.14f : 1; }
    void PlaceRightCard(Element& card, float topOnWideScreens) const;
    float AboveDock() const { return isUpright ? 200 : 104; }
    // For something so wide with the usual margins. 1 wherever it has room.
    float ZoomToFit(float width) const;
    bool IsUpright() const { return isUpright; }

    // Where everybody stands who makes room for the resource bar, the journal and each other.
    HudLayout::TopPlaces PlacesBelowResourceBar() const;

    bool IsPointerOverResolvedUi(float screenX, float screenY) const;
    bool IsWithinFixedRectangles(float screenX, float screenY) const;

private:
    static constexpr float UprightCardsTop = 150;

    // The buttons at the foot of the screen.
    bool IsOverDock(const Vector2& point, const Vector2& usable) const;

    // Of the part between the insets, in canvas units.
    float rootWidth = HudLayout::ReferenceWidth;
    float rootHeight = HudLayout::ReferenceHeight;
    bool isUpright = false;
    int lastResponsiveWidth = -1;
    int lastResponsiveHeight = -1;
    Rect lastResponsiveSafeArea;
};
}
