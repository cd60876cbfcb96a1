#include "engine/ui/UiPointer.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/TapGuard.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"

#include <cmath>
#include <map>

namespace Engine
{
namespace
{
// A finger that moves further scrolls; one that stays within clicks.
constexpr float ScrollThreshold = 10;
// A stroke: no tap slips so far. Over a list it means to scroll, also where there is no more to see that way.
constexpr float StrokeLength = 40;
constexpr float UnitsPerNotch = 100;
// A finger that rested for so long before it was lifted means the list to stay.
constexpr double RestSeconds = 0.08;
// Units a second.
constexpr float SlowestGlide = 30;
constexpr float StoppingGlide = 150;
constexpr float GlideFriction = 4;

struct Pointer
{
    // Where it went down: lists follow from there, whatever it presses.
    Handle<Element> Under;
    // None for whoever only stops a gliding list, or taps twice but means it once.
    Handle<Element> Pressed;
    Handle<ScrollView> Scrolled;
    Handle<UiDocument> Document;
    // In units of the document.
    Vector2 Start{0, 0};
    Vector2 Last{0, 0};
    int Finger = 0;
    bool IsDown = false;
    // Of the list, in units a second.
    float Speed = 0;
    double MovedAt = 0;
    double PressedAt = 0;
    // Another finger has come since.
    bool HasCompany = false;
    // Where the other fingers lay meanwhile, in pixels.
    std::map<int, Vector2> Others = {};

    bool HasRested() const { return Time::Unscaled() - PressedAt >= Input::ThumbRestSeconds; }
};
Pointer pointer;

struct
{
    Handle<ScrollView> View;
    float Speed = 0;
} gliding;

// The bar that the mouse holds. It runs the other way than the list.
struct Bar
{
    Handle<ScrollView> View;
    float Pull = 0;
    float StartOffset = 0;
};
Bar held;

Bar BarAt(Element* element, const Vector2& point)
{
    for (; element; element = element->Parent())
        if (ScrollView* const view = dynamic_cast<ScrollView*>(element))
            if (const float pull = view->PullOfBar(point); pull > 0) return {view, pull, view->ScrollOffset()};
    return {};
}

// In the list's own units.
float Along(const ScrollView& view, const Vector2& way)
{
    return (view.ScrollAxis() == ScrollView::Axis::Down ? way.y : way.x) / view.ResolvedZoom();
}
Handle<Element> focused;
}

bool UiPointer::IsPressing() { return pointer.IsDown; }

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
    for (InputEvent& event : Input::Events())
        if (!event.IsUsed) HandleEvent(event);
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
    if (!pointer.IsDown) return;
    if (event.Finger != pointer.Finger) return DrawBeside(event);
    // The mouse has more than one button. A finger may have left the others to the next one, and still draws its list.
    if (event.Finger == InputEvent::Mouse && !event.IsPrimary) return;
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
    if (pointer.IsDown) pointer.Others[event.Finger] = event.Position;
    // Another finger keeps the buttons. If it only rests there, it presses none either, and leaves the lists to us.
    const bool isBeside = !event.IsPrimary;
    if (isBeside)
    {
        if (event.Finger == InputEvent::Mouse) return;
        pointer.HasCompany = true;
        if (pointer.IsDown && (pointer.Scrolled || !pointer.HasRested())) return;
    }
    const bool pressesNothing = isBeside || TapGuard::IsSecondTap();
    // Whoever taps elsewhere has finished typing.
    Element* const before = focused;
    if (before && before != element && !pressesNothing) SetFocus(nullptr);
    if (!element) return;

    if (ControlOf(element)) Input::KeepOthersAway(event);
    const double now = Time::Unscaled();
    pointer = {element, element, nullptr, element->Document(), point, point, event.Finger, true, 0, now, now};
    held = {};
    if (event.Finger == InputEvent::Mouse) held = BarAt(element, point);
    const bool stops = gliding.View && std::abs(gliding.Speed) > StoppingGlide;
    for (const Element* parent = element; stops && parent; parent = parent->Parent())
        if (parent == gliding.View) pointer.Pressed = nullptr;
    if (pressesNothing) pointer.Pressed = nullptr;
    gliding = {};
    if (pointer.Pressed && element->IsEnabledInHierarchy()) element->OnPress(point);
}

ScrollView* UiPointer::ScrolledBy(Element* element, const Vector2& way)
{
    for (; element; element = element->Parent())
    {
        ScrollView* const view = dynamic_cast<ScrollView*>(element);
        if (!view || view->FurthestOffset() <= 0) continue;
        if (std::abs(Along(*view, way)) > ScrollThreshold) return view;
    }
    return nullptr;
}

void UiPointer::Move(const InputEvent& event)
{
    UiDocument* const document = pointer.Document;
    if (!document) return;
    const Vector2 point = document->PointAt(event.Position);
    if (ScrollView* const view = held.View)
    {
        if (point != pointer.Start) pointer.Pressed = nullptr;
        return view->SetScrollOffset(held.StartOffset + Along(*view, point - pointer.Start) * held.Pull);
    }
    if (!pointer.Scrolled)
    {
        pointer.Scrolled = ScrolledBy(pointer.Under, point - pointer.Start);
        if (pointer.Scrolled)
        {
            pointer.Pressed = nullptr;
            Input::KeepOthersAway(event);
        }
    }
    if (ScrollView* const view = pointer.Scrolled)
    {
        const float way = Along(*view, pointer.Last - point);
        const double seconds = std::max(Time::Unscaled() - pointer.MovedAt, 1.0 / 240);
        pointer.Speed += (way / static_cast<float>(seconds) - pointer.Speed) * 0.6f;
        view->SetScrollOffset(view->ScrollOffset() + way);
    }
    else if (Element* const element = pointer.Pressed) element->OnDrag(point);
    pointer.Last = point;
    pointer.MovedAt = Time::Unscaled();
}

// Two fingers mean to zoom and turn the land, also where one of them lies on a button.
void UiPointer::DrawBeside(const InputEvent& event)
{
    UiDocument* const document = pointer.Document;
    if (!document || event.Finger == InputEvent::Mouse) return;
    const Vector2 start = pointer.Others.try_emplace(event.Finger, event.Position).first->second;
    const Vector2 way = document->PointAt(event.Position) - document->PointAt(start);
    if (glm::length(way) > ScrollThreshold) pointer.Pressed = nullptr;
}

bool UiPointer::IsStrokeOverList()
{
    if (glm::length(pointer.Last - pointer.Start) < StrokeLength) return false;
    const Element* element = pointer.Under;
    while (element && !dynamic_cast<const ScrollView*>(element)) element = element->Parent();
    return element;
}

void UiPointer::Release(const InputEvent& event)
{
    if (pointer.Scrolled && Time::Unscaled() - pointer.MovedAt < RestSeconds)
        gliding = {pointer.Scrolled, pointer.Speed};
    if (IsStrokeOverList() || (pointer.HasCompany && pointer.HasRested())) return;
    Element* const control = ControlOf(pointer.Pressed);
    Vector2 point;
    if (control && ControlOf(Pick(event.Position, point)) == control) control->Click();
}

void UiPointer::Glide()
{
    ScrollView* const view = gliding.View;
    if (!view) return;
    const float step = static_cast<float>(Time::UnscaledStep());
    const float before = view->ScrollOffset();
    view->SetScrollOffset(before + gliding.Speed * step);
    gliding.Speed *= std::exp(-GlideFriction * step);
    const bool isAtEnd = step > 0 && view->ScrollOffset() == before;
    if (std::abs(gliding.Speed) < SlowestGlide || isAtEnd) gliding = {};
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
