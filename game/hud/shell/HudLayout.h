#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

// How the interface fits a screen. It is designed on a canvas of 1280 × 720 units, which always fits whole into the
// part of the screen that no notch or system bar covers; a screen of another shape gets a canvas that is wider or
// higher. On a phone held upright so many units would be too small to read. There the canvas has 860 × 1280, what is
// wider shrinks as a whole, and more stands one below the other. Scale, insets and hit test come from these rules
// alone, so they cannot disagree.
namespace Engine
{
class Camera;
}

namespace Vantreth
{
namespace HudLayout
{
constexpr float ReferenceWidth = 1280;
constexpr float ReferenceHeight = 720;
constexpr float UprightWidth = 860;
constexpr float UprightHeight = 1280;

struct Insets
{
    float Left = 0;
    float Top = 0;
    float Right = 0;
    float Bottom = 0;
};

struct Resolution
{
    int Width = 0;
    int Height = 0;
    bool operator==(const Resolution&) const = default;
};

// The part that can be used, in pixels from the lower left; the whole screen if the platform reports nonsense.
Rect ValidSafeArea(int screenWidth, int screenHeight, const Rect& safeArea);
bool IsUpright(int screenWidth, int screenHeight, const Rect& safeArea);
// Pixels for each unit of the canvas.
float ResponsiveSafePanelScale(int screenWidth, int screenHeight, const Rect& safeArea);
// As long as a unit of the canvas is in the world, for writing that stands there.
float UnitInWorld(const Camera& camera);
// The canvas that covers the whole screen at this scale.
Resolution ResponsiveReferenceResolution(int screenWidth, int screenHeight, const Rect& safeArea);
Insets ResponsiveSafeAreaInsets(int screenWidth, int screenHeight, const Rect& safeArea);

// From pixels with the origin at the lower left to pixels with the origin at the upper left.
Vector2 ScreenPositionForPanel(float screenX, float screenY, int screenHeight);

// ---- Below the resource bar: what stands there leaves room for each other

struct TopPlaces
{
    float AccountRight = 322;
    float AccountTop = 18;
    float TrailWatchLeft = 415;
    float AmbientLeft = 0;
    float AmbientTop = 78;
};
TopPlaces PlaceBelowResourceBar(float resourceBarWidth, float rootWidth, bool isJournalOpen, bool isTrailWatchShown);
// On an upright screen a whole row lies below the bar, and the ambient line above the toolbar.
TopPlaces PlaceUpright(float rootWidth, float rootHeight);

// ---- The buttons at the foot of the screen in the first hour: two islands, with open land between them

bool ShouldUseSplitFirstHourDock(int storyStage);
float FirstHourDockLeftHitWidth(int storyStage, bool frontierPriority);
// The point is in canvas units from the upper left of the usable area, whose size follows.
bool IsWithinFirstHourDockHit(float x, float y, float width, float height, int storyStage, bool frontierPriority,
                              bool leftIslandVisible = true);
}
}
