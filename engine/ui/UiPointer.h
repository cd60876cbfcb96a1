#pragma once

#include "engine/core/Handle.h"
#include "engine/math/Vector.h"

// Brings touches, clicks, wheel turns and keys to the elements of all documents. One finger, or the mouse, acts as the
// pointer; what it begins on an element belongs to the interface until it is lifted.
//
// For the folder engine/ui only.
namespace Engine
{
class Element;
class ScrollView;
struct InputEvent;

class UiPointer
{
public:
    // Those that another interface has used are left alone.
    static void HandleEvents();

    // A list that was let go while it moved glides on for a while.
    static void Glide();

    // A finger is down on something: whoever replaces it now takes the press away.
    static bool IsPressing();

    static Element* Focused();
    static void SetFocus(Element* element);

private:
    static void HandleEvent(InputEvent& event);
    static void Press(InputEvent& event);
    static void Move(const InputEvent& event);
    static void DrawBeside(const InputEvent& event);
    static void Release(const InputEvent& event);
    static bool IsStrokeOverList();
    static void Turn(InputEvent& event);
    // The element under a place on the screen, and that place in units of its document.
    static Element* Pick(const Vector2& pixels, Vector2& point);
    static Element* ControlOf(Element* element);
    static ScrollView* ScrolledBy(Element* element, const Vector2& way);
};
}
