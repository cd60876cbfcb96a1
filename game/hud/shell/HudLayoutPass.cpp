#include "game/hud/shell/HudLayoutPass.h"

#include "engine/input/Screen.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/HudOverlays.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/HudResources.h"

namespace Vantreth
{
void HudLayoutPass::RefreshResponsiveLayout(bool force)
{
    if (!hud.document) return;
    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    if (!force && width == lastResponsiveWidth && height == lastResponsiveHeight && safeArea == lastResponsiveSafeArea)
        return;
    lastResponsiveWidth = width;
    lastResponsiveHeight = height;
    lastResponsiveSafeArea = safeArea;

    const HudLayout::Resolution canvas = HudLayout::ResponsiveReferenceResolution(width, height, safeArea);
    hud.document->SetReferenceSize(canvas.Width, canvas.Height);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    Element& root = hud.document->Root();
    root.SetLeft(insets.Left).SetTop(insets.Top).SetRight(insets.Right).SetBottom(insets.Bottom);
    root.MarkForRepaint();
}

bool HudLayoutPass::IsPointerOverResolvedUi(float screenX, float screenY) const
{
    if (!hud.document) return false;
    const Element* picked = hud.document->Pick(hud.document->PointAt({screenX, screenY}));
    return picked && picked != &hud.document->Root();
}

bool HudLayoutPass::IsWithinFixedRectangles(float screenX, float screenY) const
{
    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    const float scale = HudLayout::ResponsiveSafePanelScale(width, height, safeArea);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    const Vector2 point =
        HudLayout::ScreenPositionForPanel(screenX, screenY, height) / scale - Vector2(insets.Left, insets.Top);
    const float usableWidth = safeArea.Width / scale, usableHeight = safeArea.Height / scale;

    const int stage = hud.disclosure->StoryStage();
    const bool frontierPriority = hud.disclosure->HasFrontierPriority();
    const auto hits = [&](float left, float top, float boxWidth, float boxHeight) {
        return Rect{left, top, boxWidth, boxHeight}.Contains(point);
    };

    if (hits(20, 18, HudResources::VisibleTopResourceBarWidth(stage), 54)) return true;
    if (hud.selectedSettler && hits(usableWidth - 315, 119, 295, hud.disclosure->SelectedResidentPanelHeight()))
        return true;
    if (hud.selectedBuilding && hits(usableWidth - 315, 245, 295, 255)) return true;

    const Element* buildButton = hud.bottomBar->buildMenuButton;
    if (HudLayout::ShouldUseSplitFirstHourDock(stage))
    {
        if (HudLayout::IsWithinFirstHourDockHit(point.x, point.y, usableWidth, usableHeight, stage, frontierPriority,
                                                buildButton && buildButton->IsDisplayed()))
            return true;
    }
    else if (hits(20, usableHeight - 92, usableWidth - 40, 76)) return true;

    // Options and account.
    return hits(usableWidth - 210, 18, 190, 54);
}

bool VantrethHud::IsPointerOverUi(float screenX, float screenY) const
{
    if (!document) return false;
    return layout->IsPointerOverResolvedUi(screenX, screenY) || overlays->IsAnyOpen() ||
           layout->IsWithinFixedRectangles(screenX, screenY);
}
}
