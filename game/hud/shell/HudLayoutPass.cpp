/*
 * Fits the interface to the current screen and decides whether a touch belongs to it or to the
 * world. Refresh stores usable size and orientation, and the placing methods read them, so it has
 * to run after a screen change before they are asked. The touch test and EdgesAroundLand work out
 * scale and insets anew but take the orientation from the stored flag. IsPointerOverUi joins the
 * element lookup, the open pages and the fixed rectangles into one answer.
 */
#include "game/hud/shell/HudLayoutPass.h"

#include "engine/input/Screen.h"
#include "engine/ui/UiDocument.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudResources.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <optional>

namespace Vantreth
{
namespace
{
// The buttons at the left, the resource bar, the widest card, and the coach or the toolbar.
constexpr HudLayout::Insets AroundLand{110, 80, 372, 100};
// There the widest card lies above the land instead of beside it.
constexpr HudLayout::Insets AroundUprightLand{40, 580, 40, 200};
}

void HudLayoutPass::Refresh()
{
    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    // The stored sizes start at -1, so the first call goes through. The cleaned-up area is
    // compared, so reports that end in the same usable rectangle cause no new layout.
    if (width == lastResponsiveWidth && height == lastResponsiveHeight && safeArea == lastResponsiveSafeArea) return;
    lastResponsiveWidth = width;
    lastResponsiveHeight = height;
    lastResponsiveSafeArea = safeArea;

    const HudLayout::Resolution canvas = HudLayout::ResponsiveReferenceResolution(width, height, safeArea);
    hud.Document()->SetReferenceSize(canvas.Width, canvas.Height);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    Element& root = hud.Document()->Root();
    root.SetLeft(insets.Left).SetTop(insets.Top).SetRight(insets.Right).SetBottom(insets.Bottom);
    root.MarkForRepaint();
    hud.Find<HudPageStack>()->FitMarginShade(insets);
    // The insets are already in canvas units, so they can be subtracted without the scale.
    rootWidth = static_cast<float>(canvas.Width) - insets.Left - insets.Right;
    rootHeight = static_cast<float>(canvas.Height) - insets.Top - insets.Bottom;
    isUpright = HudLayout::IsUpright(width, height, safeArea);
    // Comes last because the pages need the new size and orientation computed just above.
    hud.Find<HudPageStack>()->FitPages({rootWidth, rootHeight}, isUpright);
}

float HudLayoutPass::ZoomToFit(float width) const
{
    constexpr float Margin = 20;
    // A width of 900 on a root of 860 needs 940 with its margins and gets about 0.91. Narrow
    // things are not enlarged.
    return std::min(1.0f, rootWidth / (width + 2 * Margin));
}

void HudLayoutPass::PlaceRightCard(Element& card, float topOnWideScreens) const
{
    constexpr float Margin = 20;
    const float zoom = SmallTextZoom();
    // The zoom acts on the offsets too, so dividing by it keeps the distance on the screen: 20 /
    // 1.14 is about 17.5, which is drawn as 20 again.
    card.SetZoom(zoom).SetRight(Margin / zoom).SetTop(CardsTop(topOnWideScreens) / zoom);
}

CoveredEdges HudLayoutPass::EdgesAroundLand() const
{
    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    const HudLayout::Resolution canvas = HudLayout::ResponsiveReferenceResolution(width, height, safeArea);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    const float x = 1 / static_cast<float>(canvas.Width), y = 1 / static_cast<float>(canvas.Height);
    const HudLayout::Insets& around = isUpright ? AroundUprightLand : AroundLand;
    // Fractions of the whole canvas, insets included. On 1280 × 720 without insets the left edge
    // is 110 / 1280, about 0.09, and the right one 372 / 1280, about 0.29.
    return {(insets.Left + around.Left) * x, (insets.Top + around.Top) * y, (insets.Right + around.Right) * x,
            (insets.Bottom + around.Bottom) * y};
}

void VantrethHud::ShowTogether(const SceneObject& actor, const SceneObject& target)
{
    if (game->CameraController)
        game->CameraController->FrameInteraction(&actor, &target, Find<HudLayoutPass>()->EdgesAroundLand());
}

bool HudLayoutPass::IsPointerOverResolvedUi(float screenX, float screenY) const
{
    const Element* picked = hud.Document()->Pick(hud.Document()->PointAt({screenX, screenY}));
    // The root spans the usable area, so counting it as a hit would take the touches meant for the
    // world.
    return picked && picked != &hud.Document()->Root();
}

bool HudLayoutPass::IsWithinFixedRectangles(float screenX, float screenY) const
{
    struct Place
    {
        // In canvas units from the upper left of the usable area; a negative left counts from the right edge.
        Rect Box;
        // Hidden, or not built yet, it keeps nothing from the world. Without one the place is always taken.
        std::optional<HudControl> Control = {};
        // For a box that changes.
        Vector2 (*Size)(const VantrethHud&) = nullptr;
    };
    // Made for wide screens.
    if (isUpright) return false;
    using enum HudControl;
    // A zero in a box is filled in by its Size function, for parts whose extent depends on the
    // stage or on their content. The numbers repeat where the parts stand on wide screens, so
    // moving a part means changing its row as well.
    constexpr Place Places[] = {
        {{20, 18, 0, 54},
         ResourceBar,
         [](const VantrethHud& hud) {
             return Vector2(HudResources::VisibleTopResourceBarWidth(hud.StoryStage()), 54);
         }},
        {{20, 88, 68, 58}, TasksButton},
        {{20, 150, 82, 54}, StatusButton},
        {{415, 88, 310, 54}, TrailWatchButton},
        {{136, 88, 320, 0},
         QuestPanel,
         [](const VantrethHud& hud) {
             return Vector2(320, hud.Find<HudDisclosure>()->Find(QuestPanel)->ResolvedHeight());
         }},
        {{-315, 88, 295, 0},
         FounderSummary,
         [](const VantrethHud& hud) { return Vector2(295, hud.Find<HudDisclosure>()->FounderSummaryHeight()); }},
        {{-315, 119, 295, 0},
         ResidentPanel,
         [](const VantrethHud& hud) { return Vector2(295, hud.Find<HudDisclosure>()->SelectedResidentPanelHeight()); }},
        {{-315, 245, 295, 255}, BuildingPanel},
        {{-312, 18, 92, 54}, StoreButton},
        // Options and account.
        {{-210, 18, 190, 54}},
    };

    const int width = Screen::Width(), height = Screen::Height();
    const Rect safeArea = HudLayout::ValidSafeArea(width, height, Screen::SafeArea());
    const float scale = HudLayout::ResponsiveSafePanelScale(width, height, safeArea);
    const HudLayout::Insets insets = HudLayout::ResponsiveSafeAreaInsets(width, height, safeArea);
    // The flip happens in pixels, then comes the scale, and the insets go last because they are
    // canvas units. At scale 1.5 with a left inset of 40, pixel 300 becomes 200 and then 160.
    const Vector2 point =
        HudLayout::ScreenPositionForPanel(screenX, screenY, height) / scale - Vector2(insets.Left, insets.Top);
    const Vector2 usable(safeArea.Width / scale, safeArea.Height / scale);

    const HudDisclosure& controls = *hud.Find<HudDisclosure>();
    for (const Place& place : Places)
    {
        if (place.Control && !controls.IsShown(*place.Control)) continue;
        const Vector2 size = place.Size ? place.Size(hud) : Vector2(place.Box.Width, place.Box.Height);
        // With 1280 usable units, -315 becomes 965; a card 295 wide then ends at 1260, 20 short of
        // the edge.
        const float left = place.Box.X < 0 ? usable.x + place.Box.X : place.Box.X;
        if (Rect{left, place.Box.Y, size.x, size.y}.Contains(point)) return true;
    }
    return IsOverDock(point, usable);
}

bool HudLayoutPass::IsOverDock(const Vector2& point, const Vector2& usable) const
{
    const int stage = hud.StoryStage();
    // Outside the split stages the dock is one bar across the width with 20 units free at both
    // sides. Its 92 and 76 match the offset and height that HudLayout uses for the islands.
    if (!HudLayout::ShouldUseSplitFirstHourDock(stage))
        return Rect{20, usable.y - 92, usable.x - 40, 76}.Contains(point);
    const HudDisclosure& controls = *hud.Find<HudDisclosure>();
    return HudLayout::IsWithinFirstHourDockHit(point.x, point.y, usable.x, usable.y, stage,
                                               controls.HasFrontierPriority(),
                                               controls.IsShown(HudControl::BuildButton));
}

HudLayout::TopPlaces HudLayoutPass::PlacesBelowResourceBar() const
{
    // The upright places need neither the bar's width nor the state of the controls, so this
    // branch comes before the lookup.
    if (isUpright) return HudLayout::PlaceUpright(rootWidth, rootHeight);
    const HudDisclosure& controls = *hud.Find<HudDisclosure>();
    return HudLayout::PlaceBelowResourceBar(HudResources::VisibleTopResourceBarWidth(hud.StoryStage()), rootWidth,
                                            controls.IsShown(HudControl::QuestPanel),
                                            controls.IsShown(HudControl::TrailWatchButton));
}

bool VantrethHud::IsPointerOverUi(float screenX, float screenY) const
{
    // Until there is a document nothing can be covered, and the lookups below would have nothing
    // to ask.
    if (!document) return false;
    const HudLayoutPass& layout = *Find<HudLayoutPass>();
    // An open page claims the whole screen, also where none of its elements was hit. The fixed
    // rectangles come last and catch touches that the element lookup let through.
    return layout.IsPointerOverResolvedUi(screenX, screenY) || IsAnyPageOpen() ||
           layout.IsWithinFixedRectangles(screenX, screenY);
}
}
