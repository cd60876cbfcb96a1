#pragma once

#include "engine/ui/Element.h"

// A window onto a longer content that a drag or the wheel moves along one axis, up to its ends. What it shows goes into
// Content(). The slim bar lies over the content and takes no room.
namespace Engine
{
class ScrollView : public Element
{
public:
    enum class Axis
    {
        Down,
        Across
    };

    explicit ScrollView(Axis axis = Axis::Down);

    Axis ScrollAxis() const { return axis; }
    Element& Content() { return *content; }

    // When needed, or never.
    ScrollView& SetBarShown(bool value);

    // Units from the beginning. It survives while the view is hidden or refilled, and is cut to the content's length
    // only when that is known.
    float ScrollOffset() const;
    void SetScrollOffset(float value);
    // Just so far that this part of the content can be seen.
    void Reveal(const Element& part);
    // How far it can go; 0 when everything fits.
    float FurthestOffset() const;

protected:
    void PaintOver(Painter& painter, const Rect& whole) override;

private:
    Axis axis;
    bool isBarShown = true;
    Element* viewport;
    Element* content;
};
}
