#pragma once

#include "engine/core/Component.h"
#include "engine/draw/QuadList.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/surface/SeasonKind.h"

#include <vector>

// The small things on the land, of which many share one surface. They turn with the seasons, make way for buildings and
// come back when those go. It stands on "Ground Details".
namespace Engine
{
class Mesh;
}

namespace Vantreth
{
class GroundDetails final : public Component
{
public:
    enum class Year
    {
        ChangesNothing,
        // It keeps its own colour but under snow.
        Blooms,
        Grows
    };
    struct Tone
    {
        Engine::Color Own;
        Year Change = Year::ChangesNothing;
    };
    // A few corners of a surface, one after the other.
    struct Part
    {
        int Surface;
        int First;
        int Count;
        Tone Color;
    };

    int AddSurface(Mesh& surface);
    // What must only be seen as a whole, such as a log with its moss.
    void AddThing(std::vector<Part> parts);

    // Always from their own colours.
    void ApplySeason(SeasonKind season);
    // Areas along x and z. All that they touch disappears; all else is there.
    void MakeWayFor(const std::vector<Rect>& areas);

private:
    struct Surface
    {
        Handle<Mesh> Shape;
        std::vector<Vector3> All;
        // Hidden parts lie in a single point.
        std::vector<Vector3> Shown;
        // How light each corner is, in gray: a fern is dark at its root. Empty if none is darker.
        std::vector<PackedColor> Shades;
        bool HasChanged = false;
    };
    struct Thing
    {
        std::vector<Part> Parts;
        Rect Area;
        bool IsHidden = false;
    };

    void Show(Thing& thing, bool isHidden);

    std::vector<Surface> surfaces;
    std::vector<Thing> things;
    // By the tile of their middle, so that a building asks only around itself.
    std::vector<std::vector<int>> thingsByTile;
};
}
