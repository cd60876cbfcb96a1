#pragma once

#include "engine/core/Handle.h"
#include "engine/ui/Style.h"

#include <concepts>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// A box of the interface that may hold others. A parent owns its children:
//
//     Element& row = card.Add<Element>();
//     row.SetRow().SetHeight(44).SetMargin(Side::Top, 8);
//     Label& title = row.Add<Label>("SETTINGS");
//     row.Add(std::move(aButtonMadeElsewhere)).OnClick([this] { Close(); });
//
// Children flow in a column or a row; absolute ones stand where their insets say. Every setter may be called in every
// frame: an equal value costs nothing, and the layout runs once a frame, only after a real change.
//
// Who may outlive an element keeps a handle to it. One that is removed inside its own click handler lives until the
// frame's layout is done.
namespace Engine
{
class Label;
class Painter;
struct InputEvent;
class UiDocument;
struct VisibleText;

class Element : public HandleTarget
{
public:
    Element() = default;
    virtual ~Element();

    // ---- The tree

    template <std::derived_from<Element> T>
    T& Add(std::unique_ptr<T> child)
    {
        T& added = *child;
        Attach(std::move(child));
        return added;
    }

    template <std::derived_from<Element> T, class... Arguments>
    requires std::constructible_from<T, Arguments...> T& Add(Arguments&&... arguments)
    {
        return Add(std::make_unique<T>(std::forward<Arguments>(arguments)...));
    }

    void Remove();
    // Removes all children.
    void Clear();
    // Above its siblings, and last in the flow.
    void BringToFront();

    Element* Parent() const { return parent; }
    const std::vector<std::unique_ptr<Element>>& Children() const { return children; }
    // None while it is not part of one.
    UiDocument* Document() const { return document; }

    const std::string& Name() const { return name; }
    Element& SetName(std::string_view value);
    // The first of this name below, depth first.
    Element* Find(std::string_view exactName) const;
    // All labels at or below this element.
    std::vector<Label*> Labels();

    // ---- Placement

    Element& SetAbsolute(bool value = true) { return Write(box.IsAbsolute, value); }
    Element& SetInset(Side side, Length value) { return Write(box.Insets[static_cast<int>(side)], value); }
    Element& SetLeft(Length value) { return SetInset(Side::Left, value); }
    Element& SetTop(Length value) { return SetInset(Side::Top, value); }
    Element& SetRight(Length value) { return SetInset(Side::Right, value); }
    Element& SetBottom(Length value) { return SetInset(Side::Bottom, value); }
    // Absolute, with all four insets.
    Element& Fill(float inset = 0);
    // For absolute elements: larger or smaller as a whole, with its insets and all that it holds.
    Element& SetZoom(float value) { return Write(box.Zoom, value); }

    Element& SetWidth(Length value) { return Write(box.Width, value); }
    Element& SetHeight(Length value) { return Write(box.Height, value); }
    Element& SetSize(Length width, Length height) { return SetWidth(width).SetHeight(height); }
    Element& SetMinHeight(float value) { return Write(box.MinHeight, value); }
    Element& SetMargin(Side side, float value) { return Write(box.Margins[static_cast<int>(side)], value); }
    Element& SetMargins(float value) { return Write(box.Margins, {value, value, value, value}); }
    Element& SetMargins(const Sides& value) { return Write(box.Margins, value); }
    Element& SetPadding(Side side, float value) { return Write(box.Paddings[static_cast<int>(side)], value); }
    Element& SetPaddings(float value) { return Write(box.Paddings, {value, value, value, value}); }
    Element& SetPaddings(const Sides& value) { return Write(box.Paddings, value); }
    Element& SetGrow(float value) { return Write(box.Grow, value); }
    Element& SetShrink(float value) { return Write(box.Shrink, value); }

    // For the children: a column unless it is a row; a row may wrap into lines.
    Element& SetRow(bool value = true) { return Write(box.IsRow, value); }
    Element& SetWrap(bool value = true) { return Write(box.Wraps, value); }
    Element& SetAlignItems(Align value) { return Write(box.Items, value); }
    Element& SetJustifyCenter(bool value = true) { return Write(box.IsCentered, value); }
    // Hides what lies outside the inner edge of the border.
    Element& SetClips(bool value = true) { return Write(box.Clips, value); }

    // Hidden elements take no place, and keep texts, offsets, focus and pending presses.
    Element& SetDisplayed(bool value) { return Write(isDisplayed, value); }
    bool IsDisplayed() const { return isDisplayed; }
    // Together with all parents, and part of a document.
    bool IsVisible() const;

    // ---- Looks

    Element& SetBorder(Side side, float width) { return Write(box.Borders[static_cast<int>(side)], width); }
    Element& SetBorders(float width) { return Write(box.Borders, {width, width, width, width}); }
    Element& SetBorderColor(Side side, const Color& color)
    {
        return Write(paint.BorderColors[static_cast<int>(side)], color);
    }
    Element& SetBorderColors(const Color& color) { return Write(paint.BorderColors, {color, color, color, color}); }
    Element& SetCornerRadius(float value) { return Write(paint.CornerRadius, value); }
    Element& SetBackground(const Color& color) { return Write(paint.Background, color); }
    // For everything below as well.
    Element& SetOpacity(float value) { return Write(paint.Opacity, value); }
    // By so many widths of its own; -0.5 centres on the left inset.
    Element& SetShiftX(float widths) { return Write(paint.ShiftX, widths); }

    // ---- Text, for this element and everything below that does not set its own

    Element& SetFont(const Font* font) { return Write(text.Face, std::optional(font)); }
    Element& SetFontSize(float value) { return Write(text.Size, std::optional(value)); }
    Element& SetBold(bool value = true) { return Write(text.IsBold, std::optional(value)); }
    // Breaks only at line feeds.
    Element& SetSingleLine(bool value = true) { return Write(text.IsSingleLine, std::optional(value)); }
    Element& SetTextAlignment(TextAlignment value) { return Write(text.Alignment, std::optional(value)); }
    Element& SetTextColor(const Color& color) { return Write(text.Ink, std::optional(color)); }

    // ---- What was set on this very element

    const BoxStyle& OwnBox() const { return box; }
    const PaintStyle& OwnPaint() const { return paint; }

    // ---- What holds now. A size that was just set is answered at once, others as last laid out; "not a number"
    // before.

    float ResolvedWidth() const { return Resolved(box.Width, laidOut.Width, size.x); }
    float ResolvedHeight() const { return Resolved(box.Height, laidOut.Height, size.y); }
    float ResolvedPadding(Side side) const { return box.Paddings[static_cast<int>(side)]; }
    const Font& ResolvedFont() const;
    float ResolvedFontSize() const { return Inherited(&TextStyle::Size, 14.0f); }
    bool ResolvedBold() const { return Inherited(&TextStyle::IsBold, false); }
    bool ResolvedSingleLine() const { return Inherited(&TextStyle::IsSingleLine, false); }
    TextAlignment ResolvedTextAlignment() const { return Inherited(&TextStyle::Alignment, TextAlignment::UpperLeft); }
    Color ResolvedTextColor() const { return Inherited(&TextStyle::Ink, Color::White()); }
    // In units from the top left corner of the document, as drawn.
    Rect DocumentBox() const;
    // Units of the document for each of its own.
    float ResolvedZoom() const;

    // ---- Touch

    // An element that is not pickable lets touches through; its children do not.
    Element& SetPickable(bool value);
    bool IsPickable() const { return isPickable; }
    // A disabled element still keeps touches from what lies behind it.
    Element& SetEnabled(bool value);
    bool IsEnabled() const { return isEnabled; }
    bool IsEnabledInHierarchy() const;

    // Whether a point, from the top left corner of the box, lies in it. An element may answer for points up to
    // FurthestReach outside; picking then makes sure that its nearest drawn point can be seen.
    virtual bool Contains(const Vector2& point) const;
    static constexpr float FurthestReach = 22;

    // A press and its release on this element, or on children without a handler of their own; not while disabled.
    Element& OnClick(std::function<void()> handler);
    virtual bool IsControl() const { return static_cast<bool>(clicked); }
    // As if it had been clicked.
    void Click();

    // The keyboard's words go to one element at most.
    void Focus();
    void Blur();
    bool IsFocused() const;

    // Once, after so many real milliseconds, also while paused or hidden; never once the element is gone.
    void Schedule(double milliseconds, std::function<void()> step);

    const std::string& Tooltip() const { return tooltip; }
    Element& SetTooltip(std::string_view value);

    // Draws the document anew, though nothing has changed.
    void MarkForRepaint();

protected:
    // ---- For kinds that show something of their own instead of children

    virtual bool HasContent() const { return false; }
    virtual float ContentWidth(float /*room*/) { return 0; }
    virtual float ContentHeight(float /*width*/) { return 0; }
    // Below which it would spill over.
    virtual float NarrowestContent() { return 0; }
    // The box inside border and padding, in units of the document.
    virtual void PaintContent(Painter&, const Rect&) {}
    // Above the children.
    virtual void PaintOver(Painter&, const Rect&) {}
    // What a person reads here.
    virtual std::string ShownText() const { return {}; }
    // The content, or the text style that it uses, has changed.
    virtual void ForgetContent() {}

    // ---- For kinds that do more than click. Points are in units of the document.

    virtual void OnPress(const Vector2&) {}
    virtual void OnDrag(const Vector2&) {}
    // Keys and texts while focused; false leaves them to the world.
    virtual bool OnKey(const InputEvent&) { return false; }
    virtual void OnFocusChanged() {}

    // The content will want another size, perhaps.
    void MarkContentChanged();
    void MarkChanged();

private:
    friend class ScrollView;
    friend class UiDocument;
    friend class UiPointer;

    static constexpr float Unknown = std::numeric_limits<float>::quiet_NaN();

    template <class T>
    Element& Write(T& field, const std::type_identity_t<T>& value)
    {
        if (field == value) return *this;
        field = value;
        MarkChanged();
        return *this;
    }

    template <class T>
    T Inherited(std::optional<T> TextStyle::*property, T otherwise) const
    {
        for (const Element* element = this; element; element = element->parent)
            if (element->text.*property) return *(element->text.*property);
        return otherwise;
    }

    static float Resolved(const Length& wanted, const Length& known, float size)
    {
        return wanted.IsUnits() && (wanted != known || size != size) ? wanted.Value : size;
    }

    void Attach(std::unique_ptr<Element> child);
    std::unique_ptr<Element> Detach();
    void SetDocument(UiDocument* value);
    void ExpireAll();

    // ---- Layout. Widths and heights are those of the whole box.
    enum class Scrolling : std::uint8_t
    {
        None,
        Across,
        Down
    };

    void ApplyChanges();
    void InvalidateLayout();
    void InvalidateTexts();
    bool WantsSameSize();
    void Arrange(const Vector2& newSize);
    void ArrangeColumn(const Rect& inner);
    void ArrangeRow(const Rect& inner);
    void ArrangeScrolled(const Rect& inner);
    void ArrangeAbsolute(Element& child, const Rect& inner, const Rect& padded);
    bool IsInFlow() const { return isDisplayed && !box.IsAbsolute; }
    void SizeRow(float innerWidth);
    template <class Least>
    void Distribute(std::size_t first, std::size_t end, float room, const Least& least);
    float FitWidth(float room);
    float ComputeFitWidth(float room);
    float FitHeight(float width);
    float ComputeFitHeight(float width);
    float NarrowestWidth();
    float WidthInColumn(float innerWidth);
    float HeightFor(float width, float parentHeight);
    float MarginsAcross() const { return box.Margins[0] + box.Margins[2]; }
    float MarginsDown() const { return box.Margins[1] + box.Margins[3]; }
    float EdgesAcross() const { return box.Paddings[0] + box.Paddings[2] + box.Borders[0] + box.Borders[2]; }
    float EdgesDown() const { return box.Paddings[1] + box.Paddings[3] + box.Borders[1] + box.Borders[3]; }
    Vector2 Offset() const { return position + Vector2(paint.ShiftX * size.x * box.Zoom, 0) - scrolled; }

    // ---- Drawing and picking
    void PaintTree(Painter& painter, const Vector2& origin);
    void CollectTexts(std::vector<VisibleText>& texts, const Rect& clip, float scale);
    Element* PickTree(const Vector2& point, const Vector2& origin, const Rect& clip);

    BoxStyle box;
    BoxStyle laidOut;
    TextStyle text;
    TextStyle laidOutText;
    PaintStyle paint;
    bool isDisplayed = true;
    bool wasDisplayed = true;
    bool isPickable = true;
    bool isEnabled = true;
    bool isChanged = false;
    bool isContentChanged = false;
    bool isStale = true;
    bool startsLine = false;
    Scrolling scrolling = Scrolling::None;

    // From the parent's top left corner, without shift and scrolling.
    Vector2 position{0, 0};
    Vector2 size{Unknown, Unknown};
    Vector2 scrolled{0, 0};
    // Along the parent's flow, while that is laid out.
    float length = 0;

    // What was last asked of this element, and what it answered.
    struct Answer
    {
        float Asked = Unknown;
        float Given = 0;
    };
    Answer fitWidths[2];
    Answer fitHeights[2];
    float narrowest = Unknown;

    Element* parent = nullptr;
    UiDocument* document = nullptr;
    std::vector<std::unique_ptr<Element>> children;
    std::function<void()> clicked;
    std::string name;
    std::string tooltip;
};
}
