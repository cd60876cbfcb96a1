#include "game/hud/shell/HudLayoutPass.h"

#include "engine/input/Screen.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudDisclosure.h"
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
    hud.overlays->FitMarginShade(insets);
    rootWidth = static_cast<float>(canvas.Width) - insets.Left - insets.Right;
}

bool HudLayoutPass::IsPointerOverResolvedUi(float screenX, float screenY) const
{
    if (!hud.document) return false;
    const Element* picked = hud.document->Pick(hud.document->PointAt({screenX, screenY}));
    return picked && picked != &hud.document->Root();
}

bool HudLayoutPass::IsWithinFixedRectangles(float screenX, float screenY) const
{
    struct Place
    {
        const char* Control;
        // In canvas units from the upper left of the usable area; a negative left counts from the right edge.
        Rect Box;
        // None while the control is not built: it then keeps nothing from the world, like a hidden one.
        bool (*IsShown)(const VantrethHud&) = nullptr;
        // For a box that changes.
        Vector2 (*Size)(const VantrethHud&) = nullptr;
    };
    constexpr auto Always = [](const VantrethHud&) { return true; };
    constexpr Place Places[] = {
        {"resource bar",
         {20, 18, 0, 54},
         Always,
         [](const VantrethHud& hud) {
             return Vector2(HudResources::VisibleTopResourceBarWidth(hud.disclosure->CurrentGameplayUnlockStage()), 54);
         }},
        {"task journal", {20, 88, 68, 58}},
        {"status", {20, 150, 82, 54}},
        {"trail watch", {415, 88, 310, 54}},
        {"quest panel", {136, 88, 320, 225}},
        {"founder summary",
         {-315, 88, 295, 0},
         nullptr,
         [](const VantrethHud& hud) { return Vector2(295, hud.disclosure->FounderSummaryHeight()); }},
        {"selected resident",
         {-315, 119, 295, 0},
         nullptr,
         [](const VantrethHud& hud) { return Vector2(295, hud.disclosure->SelectedResidentPanelHeight()); }},
        {"selected building", {-315, 245, 295, 255}},
        {"store", {-312, 18, 92, 54}},
        {"options and account", {-210, 18, 190, 54}, Always},
    };

    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    const float scale = HudLayout::ResponsiveSafePanelScale(width, height, safeArea);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    const Vector2 point =
        HudLayout::ScreenPositionForPanel(screenX, screenY, height) / scale - Vector2(insets.Left, insets.Top);
    const Vector2 usable(safeArea.Width / scale, safeArea.Height / scale);

    for (const Place& place : Places)
    {
        if (!place.IsShown || !place.IsShown(hud)) continue;
        const Vector2 size = place.Size ? place.Size(hud) : Vector2(place.Box.Width, place.Box.Height);
        const float left = place.Box.X < 0 ? usable.x + place.Box.X : place.Box.X;
        if (Rect{left, place.Box.Y, size.x, size.y}.Contains(point)) return true;
    }
    return IsOverDock(point, usable);
}

bool HudLayoutPass::IsOverDock(const Vector2& point, const Vector2& usable) const
{
    const int stage = hud.disclosure->CurrentGameplayUnlockStage();
    if (!HudLayout::ShouldUseSplitFirstHourDock(stage))
        return Rect{20, usable.y - 92, usable.x - 40, 76}.Contains(point);
    const Element* buildButton = hud.bottomBar->buildMenuButton;
    return HudLayout::IsWithinFirstHourDockHit(point.x, point.y, usable.x, usable.y, stage,
                                               hud.disclosure->HasFrontierPriority(),
                                               buildButton && buildButton->IsDisplayed());
}

bool VantrethHud::IsPointerOverUi(float screenX, float screenY) const
{
    if (!document) return false;
    return layout->IsPointerOverResolvedUi(screenX, screenY) || overlays->IsAnyOpen() ||
           layout->IsWithinFixedRectangles(screenX, screenY);
}
}
