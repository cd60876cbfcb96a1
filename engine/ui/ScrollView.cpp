/*
 * Scrolls a long content by shifting it within a clipping viewport, both built once as nested
 * elements. The offset is kept in the content itself; how far it may go is worked out from the
 * sizes of the last layout. The bar is no element: painting and dragging both derive its place
 * from the same calculation, so they agree.
 */
#include "engine/ui/ScrollView.h"

#include "engine/ui/Painter.h"

namespace Engine
{
namespace
{
constexpr float BarThickness = 4, BarDistance = 2;
}

// The content is added to the viewport, so the viewport must stay declared before it in the class.
ScrollView::ScrollView(Axis axis) : axis(axis), viewport(&Element::Add<Element>()), content(&viewport->Add<Element>())
{
    SetClips();
    viewport->SetGrow(1).SetClips();
    viewport->scrolling = axis == Axis::Down ? Scrolling::Down : Scrolling::Across;
    // Without this the content could be squeezed into the viewport, and nothing would be left to
    // scroll.
    content->SetRow(axis == Axis::Across).SetShrink(0);
}

ScrollView& ScrollView::SetBarShown(bool value)
{
    if (isBarShown == value) return *this;
    isBarShown = value;
    MarkForRepaint();
    return *this;
}

float ScrollView::ScrollOffset() const { return axis == Axis::Down ? content->scrolled.y : content->scrolled.x; }

float ScrollView::FurthestOffset() const
{
    // A content of 500 in a viewport of 200 without edges or margins can go 300. Half a unit or
    // less counts as fitting, so rounding brings up no bar.
    const float longer = axis == Axis::Down
                             ? content->size.y + content->MarginsDown() + viewport->EdgesDown() - viewport->size.y
                             : content->size.x + content->MarginsAcross() + viewport->EdgesAcross() - viewport->size.x;
    return longer > 0.5f ? longer : 0;
}

void ScrollView::SetScrollOffset(float value)
{
    value = std::max(value, 0.0f);
    if (!viewport->isStale) value = std::min(value, FurthestOffset());
    float& offset = axis == Axis::Down ? content->scrolled.y : content->scrolled.x;
    if (offset == value) return;
    offset = value;
    MarkForRepaint();
}

void ScrollView::Reveal(const Element& part)
{
    const Rect window = DocumentBox(), box = part.DocumentBox();
    const bool isDown = axis == Axis::Down;
    const float before = isDown ? box.Y - window.Y : box.X - window.X;
    const float behind = isDown ? box.Bottom() - window.Bottom() : box.Right() - window.Right();
    // A part that begins before the window is brought to its start; otherwise the view moves by
    // what sticks out behind, or not at all. With a window from 100 to 300, a part that ends at
    // 380 moves it by 80. Document units become the view's own through the zoom.
    const float way = before < 0 ? before : std::max(behind, 0.0f);
    if (way != 0) SetScrollOffset(ScrollOffset() + way / ResolvedZoom());
}

std::optional<Rect> ScrollView::BarIn(const Rect& whole) const
{
    constexpr float Shortest = 24;
    const float furthest = FurthestOffset();
    if (!isBarShown || furthest <= 0) return std::nullopt;

    const bool isDown = axis == Axis::Down;
    const float room = (isDown ? whole.Height : whole.Width) - 2 * BarDistance;
    const float seen = isDown ? viewport->size.y : viewport->size.x;
    // In a length of 204 the room is 200; seeing 200 with 600 to go gives a bar of 200 * 200 / 800
    // = 50. The room is the last word, even below the shortest bar.
    const float bar = std::min(room, std::max(Shortest, room * seen / (seen + furthest)));
    // The offset may lie beyond the end while the length is not known, hence the limit.
    const float start = BarDistance + (room - bar) * std::min(ScrollOffset() / furthest, 1.0f);
    return isDown ? Rect{whole.Right() - BarDistance - BarThickness, whole.Y + start, BarThickness, bar}
                  : Rect{whole.X + start, whole.Bottom() - BarDistance - BarThickness, bar, BarThickness};
}

float ScrollView::PullOfBar(const Vector2& point) const
{
    const std::optional<Rect> bar = BarIn({0, 0, size.x, size.y});
    if (!bar) return 0;
    const Rect box = DocumentBox();
    const Vector2 place = (point - Vector2(box.X, box.Y)) / ResolvedZoom();
    const bool isDown = axis == Axis::Down;
    // It is slim and easily missed: all of the edge along which it goes means it.
    if (isDown ? place.x < bar->X - BarDistance : place.y < bar->Y - BarDistance) return 0;
    // The way that the bar itself can go: 204 - 50 - 4 = 150 in the example of BarIn, so each unit
    // of the bar moves the content by 600 / 150 = 4.
    const float way = (isDown ? size.y - bar->Height : size.x - bar->Width) - 2 * BarDistance;
    return way > 0 ? FurthestOffset() / way : 0;
}

void ScrollView::PaintOver(Painter& painter, const Rect& whole)
{
    const std::optional<Rect> bar = BarIn(whole);
    if (!bar) return;
    PaintStyle paint;
    paint.Background = ResolvedTextColor().WithAlpha(0.42f);
    paint.CornerRadius = BarThickness / 2;
    painter.Box(*bar, paint, {});
}
}
