#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Bounds.h"

// Whatever a scene object shows. It is drawn while its object is active, the owner's switch (SetEnabled) is on and it
// is not suppressed. The second switch belongs to whoever clears the view for a while, so that what the owner switches
// off meanwhile stays off afterwards. Both are looked at when the picture is drawn: switching thousands to and fro
// within a frame costs next to nothing.
namespace Engine
{
class Renderer : public Component
{
public:
    bool IsSuppressed() const { return suppressed; }
    void SetSuppressed(bool value)
    {
        if (suppressed == value) return;
        suppressed = value;
        if (!isQueued) Queue();
    }
    bool IsDrawn() const { return IsActive() && !suppressed; }

    // The box around it in the world, at any time, also while it is hidden.
    virtual Engine::Bounds Bounds() const = 0;

    // Among see-through things the higher ones are drawn later.
    int SortingOrder() const { return sortingOrder; }
    void SetSortingOrder(int value) { sortingOrder = value; }

protected:
    // Has it looked at before the next picture. Only what is kept from picture to picture needs that.
    void Queue();

    int slot = -1;
    bool isQueued = true;

private:
    friend class SceneInstances;

    bool suppressed = false;
    int sortingOrder = 0;
};
}
