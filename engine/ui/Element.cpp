/*
 * Keeps the tree of interface elements, in which a parent owns its children and a child points
 * back to its parent and document. Attaching and detaching carry the document through the whole
 * subtree, and a changed element queues itself there. Boxes and zooms in the document are worked
 * out on demand by walking up the parents, while picking walks down and converts the point into
 * each element's own units. Removed elements pass to UiSteps once their handles and those of their
 * descendants have expired.
 */
#include "engine/ui/Element.h"

#include "engine/core/Guarded.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/UiPointer.h"
#include "engine/ui/UiSteps.h"

#include <algorithm>

namespace Engine
{
Element::~Element() = default;

// ---- The tree

void Element::Attach(std::unique_ptr<Element> child)
{
    child->parent = this;
    child->SetDocument(document);
    children.push_back(std::move(child));
    InvalidateLayout();
    MarkForRepaint();
}

std::unique_ptr<Element> Element::Detach()
{
    // Needs a parent. The element is moved out of its slot first, so erasing the slot does not
    // destroy it; from then on it belongs to the caller.
    const auto place = std::find_if(parent->children.begin(), parent->children.end(),
                                    [this](const auto& child) { return child.get() == this; });
    std::unique_ptr<Element> self = std::move(*place);
    parent->children.erase(place);
    parent->InvalidateLayout();
    parent->MarkForRepaint();
    SetDocument(nullptr);
    parent = nullptr;
    return self;
}

void Element::Remove()
{
    if (!parent) return;
    ExpireAll();
    UiSteps::KeepUntilLayout(Detach());
}

// Each Remove shortens the list, and going from the back moves no other child.
void Element::Clear()
{
    while (!children.empty()) children.back()->Remove();
}

void Element::BringToFront()
{
    if (!parent || parent->children.back().get() == this) return;
    auto& siblings = parent->children;
    const auto place =
        std::find_if(siblings.begin(), siblings.end(), [this](const auto& child) { return child.get() == this; });
    // The others keep their order: A B C D with B brought to the front becomes A C D B. The last
    // child is the one picked first.
    std::rotate(place, place + 1, siblings.end());
    parent->InvalidateLayout();
    MarkForRepaint();
}

void Element::ExpireAll()
{
    HandleTarget::Expire();
    for (const auto& child : children) child->ExpireAll();
}

void Element::SetDocument(UiDocument* value)
{
    // The changed list holds plain pointers, so the old document has to hear of a queued element
    // before the pointer to it is replaced.
    if (document && isChanged) document->Forget(*this);
    document = value;
    // MarkChanged passes over an element whose flag is set, so a leftover flag would keep it out
    // of the new document's list.
    isChanged = false;
    isContentChanged = false;
    // Everything is new to this document.
    laidOut = box;
    laidOutText = text;
    wasDisplayed = isDisplayed;
    ForgetContent();
    for (const auto& child : children) child->SetDocument(value);
    InvalidateLayout();
}

Element& Element::SetName(std::string_view value)
{
    name = value;
    return *this;
}

// Depth first: a child and its whole subtree come before the next child, and the first of several
// equal names wins. The element itself is not tested; without a match the result is null.
Element* Element::Find(std::string_view exactName) const
{
    for (const auto& child : children)
    {
        if (child->name == exactName) return child.get();
        if (Element* found = child->Find(exactName)) return found;
    }
    return nullptr;
}

std::vector<Label*> Element::Labels()
{
    std::vector<Label*> labels;
    const auto visit = [&](const auto& self, Element& element) -> void {
        if (Label* label = dynamic_cast<Label*>(&element)) labels.push_back(label);
        for (const auto& child : element.children) self(self, *child);
    };
    visit(visit, *this);
    return labels;
}

Element& Element::Fill(float inset)
{
    return SetAbsolute().SetLeft(inset).SetTop(inset).SetRight(inset).SetBottom(inset);
}

// ---- Changes

void Element::MarkChanged()
{
    if (!document || isChanged) return;
    isChanged = true;
    document->changed.push_back(this);
}

void Element::MarkContentChanged()
{
    isContentChanged = true;
    if (document) MarkChanged();
    else ForgetContent();
}

void Element::MarkForRepaint()
{
    if (document) document->needsRepaint = true;
}

bool Element::IsVisible() const
{
    // The loop stops at the root, which the last line tests together with the document. Clipping
    // and position play no part.
    const Element* element = this;
    for (; element->parent; element = element->parent)
        if (!element->isDisplayed || element->paint.Opacity <= 0) return false;
    return document && element->isDisplayed && element->paint.Opacity > 0;
}

const Font& Element::ResolvedFont() const
{
    const Font* font = Inherited<const Font*>(&TextStyle::Face, nullptr);
    return font ? *font : Font::Default();
}

Rect Element::DocumentBox() const
{
    // Goes from the inside out. An offset counts in the parent's units, so it takes the zooms of
    // the ancestors but not the element's own: an offset of 10 in a parent with zoom 2 and offset
    // 5 gives 10 * 2 + 5 = 25.
    Vector2 corner(0, 0);
    for (const Element* element = this; element; element = element->parent)
        corner = corner * element->box.Zoom + element->Offset();
    const float zoom = ResolvedZoom();
    return {corner.x, corner.y, size.x * zoom, size.y * zoom};
}

float Element::ResolvedZoom() const
{
    float zoom = 1;
    for (const Element* element = this; element; element = element->parent) zoom *= element->box.Zoom;
    return zoom;
}

// ---- Touch

Element& Element::SetPickable(bool value)
{
    isPickable = value;
    return *this;
}

Element& Element::SetEnabled(bool value)
{
    isEnabled = value;
    return *this;
}

Element& Element::SetTooltip(std::string_view value)
{
    tooltip = value;
    return *this;
}

bool Element::IsEnabledInHierarchy() const
{
    for (const Element* element = this; element; element = element->parent)
        if (!element->isEnabled) return false;
    return true;
}

bool Element::Contains(const Vector2& point) const
{
    return point.x >= 0 && point.y >= 0 && point.x < size.x && point.y < size.y;
}

Element& Element::OnClick(std::function<void()> handler)
{
    clicked = std::move(handler);
    return *this;
}

void Element::Click()
{
    if (!clicked || !IsEnabledInHierarchy()) return;
    // A copy, since the handler may replace itself.
    const std::function<void()> handler = clicked;
    Guarded("A click", handler);
}

void Element::Focus() { UiPointer::SetFocus(this); }

void Element::Blur()
{
    // Without the test, this would take the focus from another element.
    if (IsFocused()) UiPointer::SetFocus(nullptr);
}

bool Element::IsFocused() const { return UiPointer::Focused() == this; }

void Element::Schedule(double milliseconds, std::function<void()> step)
{
    UiSteps::Schedule(*this, milliseconds, std::move(step));
}

// The topmost comes first: the last child, then earlier ones, then the element itself.
Element* Element::PickTree(const Vector2& outerPoint, const Vector2& origin, const Rect& outerClip)
{
    // Only NaN differs from itself. Without a valid width, neither the element nor its children
    // can be hit.
    if (size.x != size.x) return nullptr;
    // The point and the parent's corner come in outer units. With zoom 2, a point at 50, origin 10
    // and offset 20 become 25 and 15, so the point lies 10 own units inside.
    const Vector2 point = outerPoint / box.Zoom, corner = (origin + Offset()) / box.Zoom;
    const Rect clip = Scaled(outerClip, 1 / box.Zoom);
    Rect inside = clip;
    if (box.Clips)
    {
        const Rect padded{corner.x + box.Borders[0], corner.y + box.Borders[1],
                          size.x - box.Borders[0] - box.Borders[2], size.y - box.Borders[1] - box.Borders[3]};
        // Binds only the children; the element itself is tested against clip, so its borders can
        // still be hit.
        inside = Intersection(clip, padded);
    }
    // Spares the whole subtree when nothing of it can be seen or the point is too far away.
    // FurthestReach widens the area for elements that answer to points beyond their drawn box.
    const bool mayHoldIt = inside.Width > 0 && inside.Height > 0 && point.x >= inside.X - FurthestReach &&
                           point.y >= inside.Y - FurthestReach && point.x < inside.Right() + FurthestReach &&
                           point.y < inside.Bottom() + FurthestReach;
    if (mayHoldIt)
        for (std::size_t i = children.size(); i-- > 0;)
            if (children[i]->isDisplayed)
                if (Element* found = children[i]->PickTree(point, corner, inside)) return found;

    // The children have been asked by now, so an element that is not pickable still lets them be
    // hit.
    if (!isPickable || !Contains(point - corner)) return nullptr;
    // A grown area counts only where its nearest drawn point can be seen.
    const Vector2 nearest = glm::clamp(point, corner, corner + glm::max(size - Vector2(0.001f), Vector2(0)));
    return clip.Contains(nearest) ? this : nullptr;
}
}
