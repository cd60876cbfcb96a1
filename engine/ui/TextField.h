#pragma once

#include "engine/text/TextEditor.h"
#include "engine/ui/Element.h"

// One line that the player types. Background, border, paddings and text styles are its own, like any element's; it
// begins with a dark fill, a thin edge and cream text. While it is empty its tooltip stands there as a hint.
//
// Tab goes to the next field of the same page, which is whatever lies there as an absolute element. Escape ends the
// typing and keeps the text.
namespace Engine
{
class TextField : public Element
{
public:
    TextField();
    ~TextField() override;

    const std::string& Text() const { return editor.Text(); }
    // Tells the change, as if it had been typed.
    void SetText(std::string_view value);
    void SetTextSilently(std::string_view value);

    TextField& SetMaximumLength(int units);
    // Shows dots; the text goes to nobody but its owner, not into dumps, nor to the clipboard.
    TextField& SetMasked(bool value = true);
    bool IsMasked() const { return editor.IsMasked(); }

    // In characters; equal without a selection.
    int Caret() const { return editor.Caret(); }
    int Anchor() const { return editor.Anchor(); }
    void Select(int anchor, int caret);

    // A word is being composed with an input method. It joins the text when it is done, or with the next touch.
    bool IsComposing() const { return !editor.Composition().empty(); }

    bool IsControl() const override { return true; }

    // With every keystroke.
    TextField& OnTextChanged(std::function<void(const std::string&)> handler);
    // With Enter: once, however long it is held, and never while a word is still being composed.
    TextField& OnEntered(std::function<void()> handler);

protected:
    bool HasContent() const override { return true; }
    std::string ShownText() const override { return IsMasked() ? std::string() : Text().empty() ? Tooltip() : Text(); }
    float ContentWidth(float room) override;
    float ContentHeight(float width) override;
    void PaintContent(Painter& painter, const Rect& inner) override;
    void OnPress(const Vector2& point) override;
    void OnDrag(const Vector2& point) override;
    bool OnKey(const InputEvent& event) override;
    void OnFocusChanged() override;

private:
    void Blink();
    // Windows of input methods stay beside it.
    void TellPlace();
    void FinishComposition();
    void TellChange();
    void FocusNeighbour(bool isBefore);

    TextEditor editor;
    std::function<void(const std::string&)> textChanged;
    std::function<void()> entered;
    double blinkStart = 0;
    bool blinks = false;
};
}
