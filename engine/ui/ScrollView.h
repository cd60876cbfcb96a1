#pragma once

#include "engine/ui/Element.h"

#include <optional>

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
    // Units that the content goes for each one that a mouse draws the bar. 0 unless this point of the document is on
    // the bar's edge.
    float PullOfBar(const Vector2& point) const;

protected:
    void PaintOver(Painter& painter, const Rect& whole) override;

private:
    // None while the bar is not needed.
    std::optional<Rect> BarIn(const Rect& whole) const;

    Axis axis;
    bool isBarShown = true;
    Element* viewport;
    Element* content;
};
}
