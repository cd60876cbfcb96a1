/*
 * Joins a text editor to the interface: presses, drags and keys go to the editor, and changes go
 * out to the owner's handler. Focus drives the rest: gaining it tells the input where the field
 * lies and starts the caret's blinking, losing it ends the composition and lets the blinking run
 * out. The editor works in pixels while elements count in units, so places are scaled on the way
 * in and out.
 */
#include "engine/ui/TextField.h"

#include "engine/core/Guarded.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/ui/Painter.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
constexpr double BlinkSeconds = 0.5;
constexpr Color Cream(0.97f, 0.93f, 0.84f);

// Parents come before their children and siblings in their order, which makes the order of Tab
// that of the tree.
void CollectFields(const Element& element, std::vector<TextField*>& fields)
{
    for (const auto& child : element.Children())
    {
        TextField* const field = dynamic_cast<TextField*>(child.get());
        if (field && field->IsVisible() && field->IsEnabledInHierarchy()) fields.push_back(field);
        CollectFields(*child, fields);
    }
}
}

TextField::TextField()
{
    SetClips();
    SetBackground({0.03f, 0.05f, 0.045f, 1});
    SetBorders(1).SetBorderColors({0.46f, 0.58f, 0.48f, 0.72f});
    SetPaddings({10, 4, 10, 4});
    SetTextColor(Cream);
}

// The input must not keep a pointer to a field that is gone.
TextField::~TextField() { Input::BlurText(this); }

void TextField::SetText(std::string_view value)
{
    if (Text() == value) return;
    SetTextSilently(value);
    TellChange();
}

void TextField::SetTextSilently(std::string_view value)
{
    editor.SetText(value);
    MarkForRepaint();
}

TextField& TextField::SetMaximumLength(int units)
{
    editor.SetMaximumLength(units);
    return *this;
}

TextField& TextField::SetMasked(bool value)
{
    editor.SetMask(value ? U'•' : 0);
    MarkForRepaint();
    return *this;
}

void TextField::Select(int anchor, int caret)
{
    editor.Select(anchor, caret);
    MarkForRepaint();
}

TextField& TextField::OnTextChanged(std::function<void(const std::string&)> handler)
{
    textChanged = std::move(handler);
    return *this;
}

TextField& TextField::OnEntered(std::function<void()> handler)
{
    entered = std::move(handler);
    return *this;
}

void TextField::TellChange()
{
    // The handler may set another one while it runs; the copy keeps the running one alive. The
    // text is handed over as a copy too.
    const auto handler = textChanged;
    if (handler) Guarded("A text field's change", [&] { handler(std::string(Text())); });
}

// Twelve font sizes wide if there is room: 192 units at a size of 16. The text itself has no say,
// so typing does not change the layout.
float TextField::ContentWidth(float room) { return std::min(room, 12 * ResolvedFontSize()); }

float TextField::ContentHeight(float) { return ResolvedFont().Face(ResolvedBold()).LineHeight() * ResolvedFontSize(); }

void TextField::PaintContent(Painter& painter, const Rect& inner)
{
    const FontFace& face = ResolvedFont().Face(ResolvedBold());
    const float size = ResolvedFontSize();
    const float share = ShareOf(ResolvedTextAlignment()).x;
    if (Text().empty() && !Tooltip().empty())
    {
        // A hint wider than the field starts at its left edge, whatever the alignment.
        const float left = inner.X + std::max(inner.Width - WidthOf(Tooltip(), face, size), 0.0f) * share;
        const float top = inner.Y + (inner.Height - face.LineHeight() * size) / 2;
        const Color ink = ResolvedTextColor();
        painter.Line(Tooltip(), face, size, {left, top + face.Ascent() * size}, ink.WithAlpha(ink.A * 0.45f));
    }

    TextEditor::Look look;
    look.Face = &face;
    // The editor draws straight into the quad list, past the painter's own scaling, so it needs
    // size, box and clip in pixels.
    look.PixelSize = size * painter.Scale();
    look.Ink = look.Caret = ResolvedTextColor();
    look.Selection = {0.96f, 0.58f, 0.22f, 0.45f};
    look.Share = share;
    look.IsFocused = IsFocused();
    // Shown for the first half of each second since the start: at 0.3 yes, at 1.7 no. Setting the
    // start anew on a press or key keeps the caret visible while someone types.
    look.ShowsCaret = std::fmod(Time::Unscaled() - blinkStart, 2 * BlinkSeconds) < BlinkSeconds;
    editor.Draw(painter.List(), painter.Pixels(inner), painter.Clip(), look);
}

void TextField::OnPress(const Vector2& point)
{
    Focus();
    // The composed word must join the text before the press places the caret in it.
    FinishComposition();
    editor.Press(point.x * Document()->Scale());
    blinkStart = Time::Unscaled();
    MarkForRepaint();
}

void TextField::OnDrag(const Vector2& point)
{
    editor.Drag(point.x * Document()->Scale());
    MarkForRepaint();
}

bool TextField::OnKey(const InputEvent& event)
{
    const bool isNewKey = event.Kind == InputKind::KeyDown && !event.IsRepeat;
    // During a composition Enter belongs to the input method and goes on to the editor, as it does
    // when there is no handler or the key is held.
    if (isNewKey && IsEnter(event.Key) && entered && !IsComposing())
    {
        // It may remove this field.
        const auto handler = entered;
        Guarded("A text field's Enter", handler);
        return true;
    }
    if (isNewKey && event.Key == Key::Tab)
    {
        FocusNeighbour(event.Shift);
        return true;
    }
    if (isNewKey && event.Key == Key::Escape)
    {
        Blur();
        return true;
    }
    // A copy, since a reference would follow the edit and never show a difference. Keys that only
    // move the caret thus tell no change.
    const std::string before = Text();
    editor.Handle(event);
    blinkStart = Time::Unscaled();
    MarkForRepaint();
    if (Text() != before) TellChange();
    // Whoever types wants to move nothing in the world.
    return true;
}

void TextField::FocusNeighbour(bool isBefore)
{
    // The page is the nearest absolute element, this field included, or else the root.
    const Element* page = this;
    while (page->Parent() && !page->OwnBox().IsAbsolute) page = page->Parent();
    std::vector<TextField*> fields;
    CollectFields(*page, fields);
    auto next = std::ranges::find(fields, this);
    if (fields.size() < 2 || next == fields.end()) return;
    // Goes round at both ends: of three fields, the third leads on to the first, and backwards the
    // first leads to the third.
    if (isBefore) next = next == fields.begin() ? fields.end() - 1 : next - 1;
    else if (++next == fields.end()) next = fields.begin();

    TextField& field = **next;
    field.Focus();
    field.editor.SelectAll();
    // Scroll views may be nested, so each one on the way up has to bring the field into sight.
    for (Element* parent = field.Parent(); parent; parent = parent->Parent())
        if (ScrollView* const view = dynamic_cast<ScrollView*>(parent)) view->Reveal(field);
}

void TextField::OnFocusChanged()
{
    MarkForRepaint();
    if (!IsFocused())
    {
        // Also runs when the focus goes elsewhere by a click, so a half-composed word is kept and
        // told as a change.
        Input::BlurText(this);
        return FinishComposition();
    }
    TellPlace();
    blinkStart = Time::Unscaled();
    // After a quick loss and return of focus the old timer is still pending. A second chain beside
    // it would repaint twice as often.
    if (!blinks) Blink();
}

void TextField::TellPlace()
{
    if (!IsFocused()) return;
    const Rect box = DocumentBox();
    // A page that was filled anew gives the focus back before anything on it has a place.
    if (std::isnan(box.Bottom()) || std::isnan(box.Right()))
    {
        // Tries again once there may be a layout; until then the input has the focus without a
        // place.
        Schedule(0, [this] { TellPlace(); });
        return Input::FocusText(this);
    }
    const float scale = Document() ? Document()->Scale() : 1;
    // The document counts downwards from the top, this place upwards from the bottom: on a screen
    // 1080 high at scale 2, a bottom edge at 100 gives 1080 - 200 = 880.
    Input::FocusText(this, {box.X * scale, static_cast<float>(Screen::Height()) - box.Bottom() * scale,
                            box.Width * scale, box.Height * scale});
}

void TextField::FinishComposition()
{
    if (!IsComposing()) return;
    // The input lets go first, then the editor takes the word in, and only then does the owner
    // hear of the finished text.
    Input::ForgetComposition();
    editor.FinishComposition();
    TellChange();
}

void TextField::Blink()
{
    // The chain ends itself: the first call without focus clears the flag, repaints once more
    // without planning another, and so lets a later focus start anew.
    blinks = IsFocused();
    MarkForRepaint();
    if (blinks) Schedule(BlinkSeconds * 1000, [this] { Blink(); });
}
}
