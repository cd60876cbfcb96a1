/*
 * Works out the size and place of elements in a tree, in two stages. ApplyChanges compares what
 * was set with what was last laid out and, where they differ, drops remembered measurements from
 * that element up through its parents. Arrange then works downwards: it measures the children
 * through the fit methods, shares out the room with Distribute, and gives each child a position
 * before arranging it in turn. In a row or column, the children's length and startsLine carry
 * results from one step to the next, so they must be filled in before they are read. Unknown is
 * "not a number" and is recognised by being unequal to itself.
 */
#include "engine/ui/Element.h"

#include "engine/ui/UiDocument.h"

#include <algorithm>
#include <cmath>

// How elements find their sizes and places. Parents ask their children how wide they want to be in a given room and how
// high they get at a given width; both answers are remembered until something below changes. Then every element places
// its children within the size it was given.
namespace Engine
{
namespace
{
// Keeps edges wider than their box from producing negative room. "Not a number" passes through
// unchanged, because its comparison with zero fails.
float AtLeastZero(float value) { return std::max(value, 0.0f); }
}

// ---- What changes, and whom it concerns

void Element::ApplyChanges()
{
    // Each step below compares with a saved copy and then updates it, so a value that was set and
    // set back causes no layout.
    isChanged = false;
    if (isContentChanged)
    {
        isContentChanged = false;
        // Must come before WantsSameSize, which measures the content anew and compares that with
        // the remembered answers.
        ForgetContent();
        if (!WantsSameSize()) InvalidateLayout();
    }
    if (text != laidOutText)
    {
        // Only these four properties lead to new measurements. A new colour or alignment is
        // recorded, but leaves every size as it was.
        const bool measuresDiffer = text.Face != laidOutText.Face || text.Size != laidOutText.Size ||
                                    text.IsBold != laidOutText.IsBold || text.IsSingleLine != laidOutText.IsSingleLine;
        laidOutText = text;
        if (measuresDiffer) InvalidateTexts();
    }
    if (box != laidOut)
    {
        laidOut = box;
        InvalidateLayout();
    }
    if (isDisplayed != wasDisplayed)
    {
        wasDisplayed = isDisplayed;
        // The document's root keeps its layout while it is hidden.
        if (parent) parent->InvalidateLayout();
    }
}

// Forgets the measurements of this element and of the parents above it, since each of them may
// have used the ones below. Marking the parents stale matters as much: Arrange turns back at an
// element that is neither stale nor resized, and would never reach this one.
void Element::InvalidateLayout()
{
    for (Element* element = this; element; element = element->parent)
    {
        element->isStale = true;
        // No room equals Unknown, not even Unknown itself, so the slot cannot match until it is
        // filled again.
        for (Answer& answer : element->fitWidths) answer.Asked = Unknown;
        for (Answer& answer : element->fitHeights) answer.Asked = Unknown;
        element->narrowest = Unknown;
        // A hidden one concerns nobody until it is shown.
        if (element->parent && !element->isDisplayed) return;
    }
    if (document) document->needsLayout = true;
}

// Walks the whole subtree, as text styles are inherited. It does not stop at children with a style
// of their own, because they may still inherit its other properties.
void Element::InvalidateTexts()
{
    if (HasContent())
    {
        ForgetContent();
        InvalidateLayout();
    }
    for (const auto& child : children) child->InvalidateTexts();
}

// Whether every answer that others have relied on is still the same.
bool Element::WantsSameSize()
{
    // With both sizes given, new content cannot change the size of the box.
    if (box.Width.IsGiven() && box.Height.IsGiven()) return true;
    // Repeats each question that was really asked; an empty slot fails the comparison with itself
    // and is skipped. A label whose new text is as wide and high as the old one thus spares its
    // parents a layout.
    for (const Answer& answer : fitWidths)
        if (answer.Asked == answer.Asked && ComputeFitWidth(answer.Asked) != answer.Given) return false;
    for (const Answer& answer : fitHeights)
        if (answer.Asked == answer.Asked && ComputeFitHeight(answer.Asked) != answer.Given) return false;
    return narrowest != narrowest || NarrowestContent() + EdgesAcross() == narrowest;
}

// ---- Sizes that elements want

float Element::FitWidth(float room)
{
    // Two answers are kept, the newer one first, so a parent that asks for two rooms in turn does
    // not cause a new measurement each time.
    for (const Answer& answer : fitWidths)
        if (answer.Asked == room) return answer.Given;
    fitWidths[1] = fitWidths[0];
    const float given = ComputeFitWidth(room);
    fitWidths[0] = {room, given};
    return given;
}

// Each child is offered the full inner width, not what its siblings leave over. A row adds the
// widths up, a column takes the widest.
float Element::ComputeFitWidth(float room)
{
    const float edges = EdgesAcross();
    // What scrolls across is measured without regard to the room; only the result is limited to it
    // at the end.
    const float inner = scrolling == Scrolling::Across ? NoWrap : AtLeastZero(room - edges);
    float content = 0;
    if (HasContent()) content = ContentWidth(inner);
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        const float margins = child->MarginsAcross();
        // A percentage of an endless width means nothing, so such a child is measured by its
        // content instead.
        const bool isGiven = child->box.Width.IsUnits() || (child->box.Width.IsPercent() && std::isfinite(inner));
        const float width = margins + (isGiven ? child->box.Width.Of(inner) : child->FitWidth(inner - margins));
        content = box.IsRow ? content + width : std::max(content, width);
    }
    // With edges of 22 and a room of 200, content of 150 gives 172 and content of 300 gives 200.
    // In a room of 15 the answer is 22, as the edges are never cut.
    return std::max(edges, std::min(content + edges, room));
}

float Element::FitHeight(float width)
{
    for (const Answer& answer : fitHeights)
        if (answer.Asked == width) return answer.Given;
    fitHeights[1] = fitHeights[0];
    const float given = ComputeFitHeight(width);
    fitHeights[0] = {width, given};
    return given;
}

// Heights of children are asked with an unknown parent height, because that height is just being
// worked out; percentages then fall back to the content.
float Element::ComputeFitHeight(float width)
{
    const float inner = AtLeastZero(width - EdgesAcross());
    float content = 0;
    if (HasContent()) content = ContentHeight(inner);
    // Fills in length and startsLine for this width, which the loop below reads.
    if (box.IsRow && scrolling == Scrolling::None) SizeRow(inner);
    float line = 0;
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        if (!box.IsRow)
        {
            content += child->MarginsDown() + child->HeightFor(child->WidthInColumn(inner), Unknown);
            continue;
        }
        // Closes the line before. With heights of 30 and 40 in the first line and 20 in the
        // second, content becomes 40, and the last line is added at the end for 60.
        if (child->startsLine)
        {
            content += line;
            line = 0;
        }
        line = std::max(line, child->MarginsDown() + child->HeightFor(child->length, Unknown));
    }
    return content + line + EdgesDown();
}

// A row that cannot wrap needs the sum of its children; a column or a wrapping row only needs the
// widest one. Widths in percent do not count as fixed here, so those children answer for their
// content.
float Element::NarrowestWidth()
{
    if (narrowest == narrowest) return narrowest;
    float content = HasContent() ? NarrowestContent() : 0;
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        const float width =
            child->MarginsAcross() + (child->box.Width.IsUnits() ? child->box.Width.Value : child->NarrowestWidth());
        content = box.IsRow && !box.Wraps ? content + width : std::max(content, width);
    }
    return narrowest = content + EdgesAcross();
}

// Needs a parent, whose alignment decides between filling the room and fitting the content. A
// given width is taken as it is, without subtracting margins.
float Element::WidthInColumn(float innerWidth)
{
    if (box.Width.IsGiven()) return box.Width.Of(innerWidth);
    const float room = AtLeastZero(innerWidth - MarginsAcross());
    return parent->box.Items == Align::Stretch ? room : FitWidth(room);
}

// The parent's height is unknown while it follows its children.
float Element::HeightFor(float width, float parentHeight)
{
    // An unknown parent height is unequal to itself, which sends a percentage to FitHeight. The
    // minimum height also holds against a given height.
    const bool isGiven = box.Height.IsUnits() || (box.Height.IsPercent() && parentHeight == parentHeight);
    return std::max(box.MinHeight, isGiven ? box.Height.Of(parentHeight) : FitHeight(width));
}

// ---- Sharing the room of a line or column

// Children that grow take what is left over, those that shrink give up what is missing, none of them below its least.
template <class Least>
void Element::Distribute(std::size_t first, std::size_t end, float room, const Least& least)
{
    // Shrinking is weighted by length, so that long children give up more than short ones of the
    // same factor.
    float growing = 0, shrinking = 0;
    for (std::size_t i = first; i < end; ++i)
    {
        if (!children[i]->IsInFlow()) continue;
        growing += children[i]->box.Grow;
        shrinking += children[i]->box.Shrink * children[i]->length;
    }
    if (room > 0 && growing > 0)
    {
        // The floor of 1 lets small factors leave room unused: a single child with 0.5 takes 50 of
        // 100, while factors of 1 and 3 take 25 and 75.
        for (std::size_t i = first; i < end; ++i)
            if (children[i]->IsInFlow()) children[i]->length += room * children[i]->box.Grow / std::max(growing, 1.0f);
        return;
    }

    // Whoever has reached its least leaves the rest to the others, so it may take several rounds.
    for (std::size_t round = first; round < end && room < -1e-3f && shrinking > 0; ++round)
    {
        // Say 60 are missing, lengths are 100 and 200 with factors of 1, and the first has a least
        // of 90. The share is 0.2: the first stops at 90, the second goes to 160. The 10 still
        // missing come from the second in the next round, leaving 90 and 150.
        const float share = std::min(-room / shrinking, 1.0f);
        float given = 0, left = 0;
        for (std::size_t i = first; i < end; ++i)
        {
            Element& child = *children[i];
            const float weight = child.box.Shrink * child.length;
            if (!child.IsInFlow() || weight <= 0) continue;
            const float smallest = least(child);
            const float wanted = child.length - weight * share;
            // The outer minimum keeps a child that is already below its least from growing here.
            const float reached = std::min(child.length, std::max(wanted, smallest));
            given += child.length - reached;
            child.length = reached;
            if (reached > smallest) left += child.box.Shrink * reached;
        }
        // Nobody could give any more, so the children overflow.
        if (given <= 1e-3f) return;
        room += given;
        shrinking = left;
    }
}

// The widths of all children, and where new lines begin.
void Element::SizeRow(float innerWidth)
{
    // The least width of a child: nothing if it clips, otherwise its narrowest content, or its
    // given width where that is smaller.
    const auto least = [&](Element& child) {
        if (child.box.Clips) return 0.0f;
        const float content = child.NarrowestWidth();
        return child.box.Width.IsGiven() ? std::min(child.box.Width.Of(innerWidth), content) : content;
    };

    std::size_t first = 0;
    float used = 0;
    for (std::size_t i = 0; i < children.size(); ++i)
    {
        Element& child = *children[i];
        if (!child.IsInFlow()) continue;
        const float margins = child.MarginsAcross();
        child.length = child.box.Width.IsGiven() ? child.box.Width.Of(innerWidth)
                                                 : child.FitWidth(AtLeastZero(innerWidth - margins));
        // Lines break by the widths before any shrinking. The first child of a line stays however
        // wide it is, and the small tolerance keeps rounding from breaking a line that just fits.
        child.startsLine = box.Wraps && used > 0 && used + child.length + margins > innerWidth + 1e-3f;
        if (child.startsLine)
        {
            // Each line shares its own room. At a width of 100, three children of 40 break before
            // the third: the first two share 20, the last one has 60.
            Distribute(first, i, innerWidth - used, least);
            first = i;
            used = 0;
        }
        used += child.length + margins;
    }
    Distribute(first, children.size(), innerWidth - used, least);
}

// ---- Placing the children

void Element::Arrange(const Vector2& newSize)
{
    // An unchanged subtree is left alone entirely. The first call always gets through, as the size
    // starts out unknown.
    if (!isStale && size == newSize) return;
    isStale = false;
    size = newSize;

    // Both boxes count from the element's own top left corner. At 100 by 50 with borders of 2 and
    // paddings of 8, padded is 96 by 46 at (2, 2) and inner is 80 by 30 at (10, 10).
    const Rect padded{box.Borders[0], box.Borders[1], AtLeastZero(size.x - box.Borders[0] - box.Borders[2]),
                      AtLeastZero(size.y - box.Borders[1] - box.Borders[3])};
    const Rect inner{padded.X + box.Paddings[0], padded.Y + box.Paddings[1],
                     AtLeastZero(padded.Width - box.Paddings[0] - box.Paddings[2]),
                     AtLeastZero(padded.Height - box.Paddings[1] - box.Paddings[3])};
    if (scrolling != Scrolling::None) ArrangeScrolled(inner);
    else if (box.IsRow) ArrangeRow(inner);
    else ArrangeColumn(inner);
    for (const auto& child : children)
        if (child->isDisplayed && child->box.IsAbsolute) ArrangeAbsolute(*child, inner, padded);
}

void Element::ArrangeColumn(const Rect& inner)
{
    float room = inner.Height;
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        child->length = child->HeightFor(child->WidthInColumn(inner.Width), inner.Height);
        room -= child->length + child->MarginsDown();
    }
    // A child may shrink to the height of its content, but not below its minimum. One that is
    // already shorter than its content keeps its length, and one that clips may go down to the
    // minimum alone.
    Distribute(0, children.size(), room, [&](Element& child) {
        if (child.box.Clips) return child.box.MinHeight;
        const float content = child.FitHeight(child.WidthInColumn(inner.Width));
        return std::max(child.box.MinHeight, std::min(child.length, content));
    });

    if (box.IsCentered)
    {
        // Counted again because Distribute has changed the lengths but not this room. If it is
        // negative, the column sticks out equally at both ends.
        room = inner.Height;
        for (const auto& child : children)
            if (child->IsInFlow()) room -= child->length + child->MarginsDown();
    }
    float y = inner.Y + (box.IsCentered ? room / 2 : 0);
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        const float width = child->WidthInColumn(inner.Width);
        const float rest = inner.Width - width - child->MarginsAcross();
        const float share = box.Items == Align::Center ? 0.5f : box.Items == Align::End ? 1.0f : 0.0f;
        child->position = {inner.X + child->box.Margins[0] + rest * share, y + child->box.Margins[1]};
        child->Arrange({width, child->length});
        y += child->length + child->MarginsDown();
    }
}

void Element::ArrangeRow(const Rect& inner)
{
    // Needed even after measuring, which may have left lengths that belong to another width.
    SizeRow(inner.Width);
    float y = inner.Y;
    for (std::size_t first = 0, end = 0; first < children.size(); first = end)
    {
        float used = 0, tallest = 0;
        // A line takes at least one child, so the outer loop always moves on. Children out of the
        // flow are checked first, since SizeRow skips them and their startsLine may be old.
        for (end = first;
             end < children.size() && (end == first || !children[end]->IsInFlow() || !children[end]->startsLine); ++end)
        {
            Element& child = *children[end];
            if (!child.IsInFlow()) continue;
            used += child.length + child.MarginsAcross();
            if (box.Wraps)
                tallest = std::max(tallest, child.MarginsDown() + child.HeightFor(child.length, inner.Height));
        }

        // Without wrapping there is one line, and it has the whole inner height. Otherwise each
        // line is as high as its tallest child, and stretched children fill that.
        const float lineHeight = box.Wraps ? tallest : inner.Height;
        float x = inner.X + (box.IsCentered ? (inner.Width - used) / 2 : 0);
        for (std::size_t i = first; i < end; ++i)
        {
            Element& child = *children[i];
            if (!child.IsInFlow()) continue;
            const float room = lineHeight - child.MarginsDown();
            const bool stretches = box.Items == Align::Stretch && !child.box.Height.IsGiven();
            const float height = stretches ? std::max(child.box.MinHeight, AtLeastZero(room))
                                           : child.HeightFor(child.length, inner.Height);
            const float share = box.Items == Align::Center ? 0.5f : box.Items == Align::End ? 1.0f : 0.0f;
            child.position = {x + child.box.Margins[0], y + child.box.Margins[1] + (room - height) * share};
            child.Arrange({child.length, height});
            x += child.length + child.MarginsAcross();
        }
        y += lineHeight;
    }
}

// Along its axis the content is as long as it likes.
void Element::ArrangeScrolled(const Rect& inner)
{
    for (const auto& child : children)
    {
        if (!child->IsInFlow()) continue;
        Vector2 wanted;
        if (scrolling == Scrolling::Down)
        {
            wanted.x = child->WidthInColumn(inner.Width);
            wanted.y = child->HeightFor(wanted.x, inner.Height);
        }
        else
        {
            // Fills the view at least, and goes beyond it where the content is wider.
            wanted.x = child->box.Width.IsGiven()
                           ? child->box.Width.Of(inner.Width)
                           : std::max(child->FitWidth(NoWrap), inner.Width - child->MarginsAcross());
            wanted.y = child->box.Height.IsGiven() ? child->HeightFor(wanted.x, inner.Height)
                                                   : AtLeastZero(inner.Height - child->MarginsDown());
        }
        // Every child starts at the same corner; they are not placed one after another.
        child->position = {inner.X + child->box.Margins[0], inner.Y + child->box.Margins[1]};
        child->Arrange(wanted);

        // Only now is it known how far it goes. A list that was emptied and filled again has kept its place.
        const Vector2 furthest(wanted.x + child->MarginsAcross() - inner.Width,
                               wanted.y + child->MarginsDown() - inner.Height);
        // Content of 500 in a view of 300 can be scrolled by 0 to 200. Shorter content gives a
        // negative limit, which is raised to 0 and so resets the offset.
        child->scrolled = glm::clamp(child->scrolled, Vector2(0), glm::max(furthest, Vector2(0)));
        if (scrolling == Scrolling::Down) child->scrolled.x = 0;
        else child->scrolled.y = 0;
    }
}

// Insets and given sizes refer to the box inside the border; only a child without insets is placed
// by the padding as well.
void Element::ArrangeAbsolute(Element& child, const Rect& wholeInner, const Rect& wholePadded)
{
    // In the child's own units.
    const Rect inner = Scaled(wholeInner, 1 / child.box.Zoom), padded = Scaled(wholePadded, 1 / child.box.Zoom);
    const auto& insets = child.box.Insets;
    const auto inset = [&](Side side) {
        const Length& length = insets[static_cast<int>(side)];
        const bool isAcross = side == Side::Left || side == Side::Right;
        return length.IsGiven() ? length.Of(isAcross ? padded.Width : padded.Height) : Unknown;
    };
    const float left = inset(Side::Left), top = inset(Side::Top);
    const float right = inset(Side::Right), bottom = inset(Side::Bottom);
    const bool hasLeft = left == left, hasTop = top == top, hasRight = right == right, hasBottom = bottom == bottom;

    Vector2 wanted;
    // A given width comes first, then the span between two insets, then the content. In a box of
    // 200, insets of 10 and 20 leave 170 less the margins.
    if (child.box.Width.IsGiven()) wanted.x = child.box.Width.Of(padded.Width);
    else if (hasLeft && hasRight) wanted.x = AtLeastZero(padded.Width - left - right - child.MarginsAcross());
    else wanted.x = child.FitWidth(AtLeastZero(padded.Width - child.MarginsAcross()));

    if (!child.box.Height.IsGiven() && hasTop && hasBottom)
        wanted.y = std::max(child.box.MinHeight, padded.Height - top - bottom - child.MarginsDown());
    else wanted.y = child.HeightFor(wanted.x, padded.Height);

    // Without an inset it stands where it would alone in the flow.
    const float across = box.IsRow ? (box.IsCentered ? 0.5f : 0.0f) : (box.Items == Align::Center ? 0.5f : 0.0f);
    const float down = box.IsRow ? (box.Items == Align::Center ? 0.5f : 0.0f) : (box.IsCentered ? 0.5f : 0.0f);
    const Vector2 rest(inner.Width - wanted.x - child.MarginsAcross(), inner.Height - wanted.y - child.MarginsDown());
    const Sides& margins = child.box.Margins;
    // If both sides are set and the width is given too, left wins over right, as top does over
    // bottom below.
    child.position.x = hasLeft    ? padded.X + left + margins[0]
                       : hasRight ? padded.Right() - right - margins[2] - wanted.x
                                  : inner.X + margins[0] + rest.x * across;
    child.position.y = hasTop      ? padded.Y + top + margins[1]
                       : hasBottom ? padded.Bottom() - bottom - margins[3] - wanted.y
                                   : inner.Y + margins[1] + rest.y * down;
    // Back to the parent's units, while the size stays in the child's own. At a zoom of 2, a left
    // inset of 10 ends up 20 from the parent's edge.
    child.position *= child.box.Zoom;
    child.Arrange(wanted);
}
}
