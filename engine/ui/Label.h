#pragma once

#include "engine/ui/Element.h"

// Text in the interface. It wraps at its width unless it is to stay on one line; it spills over its box unless that
// hides what lies outside.
namespace Engine
{
class Label : public Element
{
public:
    explicit Label(std::string_view text = {}) : text(text) {}

    const std::string& Text() const { return text; }
    Label& SetText(std::string_view value);

    // Text that does not fit its box is drawn smaller, down to this share; the font size stays as set. A share of 1
    // keeps its size.
    Label& SetShrinksToFit(float smallest = 0.75f);
    // A single line that is too long ends in three dots.
    Label& SetEllipsis(bool value = true);

    // Whether the whole text lies in its box as it is drawn there, without a broken word or three dots at its end.
    bool FitsItsBox();
    // Of all its lines as they are drawn.
    Vector2 DrawnSize();

protected:
    bool HasContent() const override { return true; }
    std::string ShownText() const override { return text; }
    float ContentWidth(float room) override;
    float ContentHeight(float width) override;
    float NarrowestContent() override;
    void PaintContent(Painter& painter, const Rect& inner) override;
    void ForgetContent() override { drawnFor = {-1, -1}; }

private:
    const FontFace& Face() const { return ResolvedFont().Face(ResolvedBold()); }
    Vector2 InnerSize() const;
    void BreakFor(const Vector2& inner);

    std::string text;
    float smallestShare = 1;
    bool hasEllipsis = false;

    // As last drawn, for a box of this size.
    Vector2 drawnFor{-1, -1};
    float drawnSize = 0;
    std::vector<TextLine> drawnLines;
    std::string shortened;
};
}
