#pragma once

#include "engine/draw/QuadList.h"
#include "engine/input/InputEvent.h"
#include "engine/text/Font.h"

#include <memory>
#include <string>
#include <string_view>

// One line of text that somebody types: caret, selection, clipboard, undo, composed input. The text fields of both
// interfaces share it. Places in the text are counted in characters.
namespace Engine
{
class TextEditor
{
public:
    TextEditor();
    ~TextEditor();
    TextEditor(TextEditor&&) noexcept;
    TextEditor& operator=(TextEditor&&) noexcept;

    const std::string& Text() const { return text; }
    // Caret and selection stay where they are as far as the text goes.
    void SetText(std::string_view value);

    // In units of UTF-16; 0 for any length. What is typed or pasted beyond it is cut off.
    void SetMaximumLength(int units) { maximumLength = units; }
    // Shows this character in place of each; nothing can be copied then. 0 shows the text.
    void SetMask(char32_t character) { mask = character; }
    bool IsMasked() const { return mask != 0; }

    // Equal without a selection.
    int Caret() const;
    int Anchor() const;
    void Select(int anchor, int caret);
    void SelectAll();

    // The word that an input method has under way. It stands behind the caret but is no part of the text yet.
    const std::string& Composition() const { return composition; }
    // Takes that word as it is.
    void FinishComposition();

    // A key or a text. False when it means nothing here.
    bool Handle(const InputEvent& event);

    // The pointer, in pixels from the left of the screen; it finds the text where it was last drawn.
    void Press(float x, bool extendsSelection = false);
    void Drag(float x);

    struct Look
    {
        const FontFace* Face = nullptr;
        float PixelSize = 14;
        Color Ink;
        Color Caret;
        Color Selection;
        // 0 at the left, 0.5 in the middle, 1 at the right; a text that is too long follows the caret.
        float Share = 0;
        bool IsFocused = false;
        bool ShowsCaret = false;
    };
    // Within the box, pixels from the top left corner.
    void Draw(QuadList& list, const Rect& box, const Rect& clip, const Look& look);

private:
    struct State;

    std::string Shown() const;
    int PlaceAt(float x) const;
    void Insert(std::string_view added);
    void Copy() const;
    void TextFromCharacters();

    std::unique_ptr<State> state;
    std::string text;
    std::string composition;
    int maximumLength = 0;
    char32_t mask = 0;

    // As last drawn.
    const FontFace* face = nullptr;
    float pixelSize = 14;
    float start = 0;
    float scroll = 0;
};
}
