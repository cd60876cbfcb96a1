#include "engine/ui/UiPointer.h"

#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"

#include <cmath>

namespace Engine
{
namespace
{
// A finger that moves further scrolls; one that stays within clicks.
constexpr float ScrollThreshold = 10;
constexpr float UnitsPerNotch = 60;

struct Pointer
{
    Handle<Element> Pressed;
    Handle<ScrollView> Scrolled;
    Handle<UiDocument> Document;
    // In units of the document.
    Vector2 Start{0, 0};
    Vector2 Last{0, 0};
    int Finger = 0;
    bool IsDown = false;
};
Pointer pointer;
Handle<Element> focused;
}

Element* UiPointer::Focused() { return focused; }

void UiPointer::SetFocus(Element* element)
{
    Element* const before = focused;
    if (before == element) return;
    focused = element;
    if (before) before->OnFocusChanged();
    if (element) element->OnFocusChanged();
}

void UiPointer::HandleEvents()
{
    // By index: a handler may feed further events.
    for (std::size_t i = 0; i < Input::Events().size(); ++i)
        if (!Input::Events()[i].IsUsed) HandleEvent(Input::Events()[i]);
}

void UiPointer::HandleEvent(InputEvent& event)
{
    switch (event.Kind)
    {
    case InputKind::Press: return Press(event);
    case InputKind::Wheel: return Turn(event);
    case InputKind::KeyDown:
    case InputKind::Text:
    case InputKind::Composition:
        if (Element* const element = focused; element && element->Document() && element->OnKey(event))
            Input::Use(event);
        return;
    default: break;
    }
    if (!pointer.IsDown || event.Finger != pointer.Finger || !event.IsPrimary) return;
    Input::Use(event);
    if (event.Kind == InputKind::Move) return Move(event);
    if (event.Kind == InputKind::Release) Release(event);
    if (event.Kind == InputKind::Release || event.Kind == InputKind::Cancel) pointer = {};
}

Element* UiPointer::Pick(const Vector2& pixels, Vector2& point)
{
    const auto& documents = UiDocument::FrontToBack();
    for (UiDocument* document : documents)
    {
        if (!document->IsActive()) continue;
        point = document->PointAt(pixels);
        Element* const found = document->Pick(point);
        if (found && found != &document->Root()) return found;
    }
    return nullptr;
}

Element* UiPointer::ControlOf(Element* element)
{
    while (element && !element->IsControl()) element = element->Parent();
    return element;
}

void UiPointer::Press(InputEvent& event)
{
    Vector2 point;
    Element* const element = Pick(event.Position, point);
    if (element) Input::Use(event);
    if (!event.IsPrimary) return;
    // Whoever taps elsewhere has finished typing.
    Element* const before = focused;
    if (before && before != element) SetFocus(nullptr);
    if (!element) return;

    pointer = {element, nullptr, element->Document(), point, point, event.Finger, true};
    if (element->IsEnabledInHierarchy()) element->OnPress(point);
}

ScrollView* UiPointer::ScrolledBy(Element* element, const Vector2& way)
{
    for (; element; element = element->Parent())
    {
        ScrollView* const view = dynamic_cast<ScrollView*>(element);
        if (!view || view->FurthestOffset() <= 0) continue;
        const bool isDown = view->ScrollAxis() == ScrollView::Axis::Down;
        if (std::abs(isDown ? way.y : way.x) > ScrollThreshold) return view;
    }
    return nullptr;
}

void UiPointer::Move(const InputEvent& event)
{
    UiDocument* const document = pointer.Document;
    if (!document) return;
    const Vector2 point = document->PointAt(event.Position);
    if (!pointer.Scrolled)
    {
        pointer.Scrolled = ScrolledBy(pointer.Pressed, point - pointer.Start);
        if (pointer.Scrolled) pointer.Pressed = nullptr;
    }
    if (ScrollView* const view = pointer.Scrolled)
    {
        const Vector2 way = pointer.Last - point;
        view->SetScrollOffset(view->ScrollOffset() + (view->ScrollAxis() == ScrollView::Axis::Down ? way.y : way.x));
    }
    else if (Element* const element = pointer.Pressed) element->OnDrag(point);
    pointer.Last = point;
}

void UiPointer::Release(const InputEvent& event)
{
    Element* const control = ControlOf(pointer.Pressed);
    Vector2 point;
    if (control && ControlOf(Pick(event.Position, point)) == control) control->Click();
}

void UiPointer::Turn(InputEvent& event)
{
    Vector2 point;
    Element* element = Pick(event.Position, point);
    if (!element) return;
    Input::Use(event);
    for (; element; element = element->Parent())
    {
        ScrollView* const view = dynamic_cast<ScrollView*>(element);
        if (!view || view->FurthestOffset() <= 0) continue;
        view->SetScrollOffset(view->ScrollOffset() - event.Wheel * UnitsPerNotch);
        return;
    }
}
}
