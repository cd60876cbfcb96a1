/*
 * Holds the arithmetic that fits the canvas to a screen, places what stands below the resource bar
 * and tests touches on the first hour's dock. Scale, insets and orientation start from
 * ValidSafeArea, so they share one cleaned-up rectangle. Nothing is stored between calls; apart
 * from UnitInWorld, which asks the screen and the camera, results depend on the arguments alone.
 */
#include "game/hud/shell/HudLayout.h"

#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"

#include <algorithm>

namespace Vantreth::HudLayout
{
namespace
{
constexpr int SplitDockFirstStage = 0;
constexpr int SplitDockLastStage = 12;

// The bar at its widest, and the width of the screen that holds the account button beside it.
constexpr float WidestResourceBar = 937;
constexpr float RoomForBarAndAccount = 1405;
// Where an open task journal ends.
constexpr float JournalRight = 456;
constexpr float AmbientWidth = 460;
// From the lower edge to its upper one.
constexpr float UprightAmbientBottom = 142;

constexpr float DockMargin = 20;
// Measured from the lower edge of the usable area to the top of the dock: with a height of 76, 16
// units stay free below it.
constexpr float DockBottomOffset = 92;
constexpr float DockHeight = 76;
constexpr float DockRightHitWidth = 320;

// Zero and negative sizes count as one pixel, so the spans and divisions that follow have
// something positive to work with.
float UsableSize(int pixels) { return pixels < 2 ? 1.0f : static_cast<float>(pixels); }

// One axis of the safe area. False if it is nothing that could be used.
bool ClampSpan(float& start, float& length, float whole)
{
    // The end is taken before the start moves, or the part off the screen would be added at the
    // other side. A start of -50 with length 300 on 400 pixels gives 0 and 250, not 300.
    const float end = start + length;
    start = std::clamp(start, 0.0f, whole);
    length = std::clamp(end, start, whole) - start;
    return length >= 1;
}
}

Rect ValidSafeArea(int screenWidth, int screenHeight, const Rect& safeArea)
{
    const Rect whole{0, 0, UsableSize(screenWidth), UsableSize(screenHeight)};
    Rect area = safeArea;
    // Written so that "not a number" fails, too.
    if (!(area.Width >= 1 && area.Height >= 1)) return whole;
    // A rectangle that lies wholly off the screen shrinks to nothing here and is replaced by the
    // whole screen.
    if (!ClampSpan(area.X, area.Width, whole.Width) || !ClampSpan(area.Y, area.Height, whole.Height)) return whole;
    return area;
}

namespace
{
// The smaller ratio wins, so the canvas fits on both axes. 1920 × 1080 gives 1.5 here and about
// 0.84 for the upright canvas; 1080 × 1920 gives about 0.84 and 1.26.
float WideScale(const Rect& area) { return std::min(area.Width / ReferenceWidth, area.Height / ReferenceHeight); }
float UprightScale(const Rect& area) { return std::min(area.Width / UprightWidth, area.Height / UprightHeight); }
}

bool IsUpright(int screenWidth, int screenHeight, const Rect& safeArea)
{
    const Rect area = ValidSafeArea(screenWidth, screenHeight, safeArea);
    return UprightScale(area) > WideScale(area);
}

float ResponsiveSafePanelScale(int screenWidth, int screenHeight, const Rect& safeArea)
{
    const Rect area = ValidSafeArea(screenWidth, screenHeight, safeArea);
    // The larger scale belongs to the orientation that IsUpright reports. The lower limit keeps
    // later divisions from blowing up on tiny screens.
    return std::max({0.01f, WideScale(area), UprightScale(area)});
}

float UnitInWorld(const Camera& camera)
{
    // Pixels for a canvas unit divided by pixels for a world unit leaves world units for a canvas
    // unit.
    return ResponsiveSafePanelScale(Screen::Width(), Screen::Height(), Screen::SafeArea()) /
           camera.View().PixelsPerUnit;
}

Resolution ResponsiveReferenceResolution(int screenWidth, int screenHeight, const Rect& safeArea)
{
    const float scale = ResponsiveSafePanelScale(screenWidth, screenHeight, safeArea);
    // Divides the whole screen, not the safe area: 2400 × 1080 without margins has scale 1.5 and a
    // canvas of 1600 × 720.
    return {std::max(1, RoundToInt(UsableSize(screenWidth) / scale)),
            std::max(1, RoundToInt(UsableSize(screenHeight) / scale))};
}

Insets ResponsiveSafeAreaInsets(int screenWidth, int screenHeight, const Rect& safeArea)
{
    const Rect area = ValidSafeArea(screenWidth, screenHeight, safeArea);
    const float scale = ResponsiveSafePanelScale(screenWidth, screenHeight, safeArea);
    // The safe area counts upwards from the lower left, so its Bottom() is the edge nearest the
    // top of the screen. With 1080 pixels, Y 30 and height 1000, 50 pixels remain above and 30
    // below, before the scale.
    return {area.X / scale, (UsableSize(screenHeight) - area.Bottom()) / scale,
            (UsableSize(screenWidth) - area.Right()) / scale, area.Y / scale};
}

Vector2 ScreenPositionForPanel(float screenX, float screenY, int screenHeight)
{
    return {screenX, static_cast<float>(std::max(0, screenHeight)) - screenY};
}

TopPlaces PlaceBelowResourceBar(float resourceBarWidth, float rootWidth, bool isJournalOpen, bool isTrailWatchShown)
{
    TopPlaces places;
    const bool isAccountMoved = resourceBarWidth >= WidestResourceBar && rootWidth < RoomForBarAndAccount;
    if (isAccountMoved)
    {
        places.AccountRight = 374;
        places.AccountTop = 88;
    }
    if (isJournalOpen) places.TrailWatchLeft = 466;
    // Centred, unless an open journal reaches further: at 1280 units the centre gives 410 and the
    // journal pushes it to 456.
    places.AmbientLeft = std::max((rootWidth - AmbientWidth) / 2, isJournalOpen ? JournalRight : 0.0f);
    if (isAccountMoved || isTrailWatchShown) places.AmbientTop = 146;
    return places;
}

TopPlaces PlaceUpright(float rootWidth, float rootHeight)
{
    TopPlaces places;
    places.AccountTop = 88;
    places.TrailWatchLeft = 98;
    places.AmbientLeft = (rootWidth - AmbientWidth) / 2;
    places.AmbientTop = rootHeight - UprightAmbientBottom;
    return places;
}

bool ShouldUseSplitFirstHourDock(int storyStage)
{
    return storyStage >= SplitDockFirstStage && storyStage <= SplitDockLastStage;
}

float FirstHourDockLeftHitWidth(int storyStage, bool frontierPriority)
{
    // Stage 8 gives 200 and stage 9 gives 395; from stage 12 on it is 595. With frontier priority
    // stage 8 already has 400.
    const float width = storyStage >= 12 || frontierPriority ? 400.0f : 200.0f;
    return storyStage >= 9 ? width + 195 : width;
}

bool IsWithinFirstHourDockHit(float x, float y, float width, float height, int storyStage, bool frontierPriority,
                              bool leftIslandVisible)
{
    if (!ShouldUseSplitFirstHourDock(storyStage)) return false;
    const float top = height - DockBottomOffset;
    const Rect left{DockMargin, top, FirstHourDockLeftHitWidth(storyStage, frontierPriority), DockHeight};
    const Rect right{width - DockMargin - DockRightHitWidth, top, DockRightHitWidth, DockHeight};
    // What lies between the islands belongs to the world. At a width of 1280 and stage 0 they span
    // 20 to 220 and 940 to 1260, so a touch at 500 passes through.
    return (leftIslandVisible && left.Contains({x, y})) || right.Contains({x, y});
}
}
