/*
 * Edits one line of text through stb_textedit, which works on an array of UTF-32 characters and
 * keeps cursor, selection and undo. Callers read a UTF-8 copy of that array, so whatever changes
 * the characters through the library has to run TextFromCharacters afterwards. Keys become library
 * commands, while typed, pasted and composed text passes through Insert, which filters it and
 * applies the maximum length. Draw stores the font, the size and the left edge of the text, and
 * pointer input is measured against these.
 */
#include "engine/text/TextEditor.h"

#include "engine/input/Input.h"
#include "engine/text/Text.h"
#include "engine/text/TextLines.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace
{
// A line never wraps, so its rows are of no interest; only the number of characters counts.
struct Row
{
    float x0, x1, baseline_y_delta, ymin, ymax;
    int num_chars;
};

// The codes begin beyond U+10FFFF, the last Unicode character, so none can be taken for one.
// KeyShift is a bit of its own: 0x200001 | 0x400000 is KeyRight that also selects.
enum EditKey : int
{
    KeyLeft = 0x200000,
    KeyRight,
    KeyUp,
    KeyDown,
    KeyPageUp,
    KeyPageDown,
    KeyLineStart,
    KeyLineEnd,
    KeyTextStart,
    KeyTextEnd,
    KeyDelete,
    KeyBackspace,
    KeyUndo,
    KeyRedo,
    KeyWordLeft,
    KeyWordRight,
    KeyShift = 0x400000
};

void DeleteCharacters(std::u32string* text, int first, int count)
{
    text->erase(static_cast<std::size_t>(first), static_cast<std::size_t>(count));
}

bool InsertCharacters(std::u32string* text, int first, const char32_t* added, int count)
{
    text->insert(static_cast<std::size_t>(first), added, static_cast<std::size_t>(count));
    return true;
}
}

// These four shape STB_TexteditState and must stand before the first inclusion, which declares the
// types. The second inclusion makes the functions and needs the macros between the two.
#define STB_TEXTEDIT_CHARTYPE char32_t
#define STB_TEXTEDIT_POSITIONTYPE int
// At most 40 steps and 800 stored characters; when either runs out, the oldest steps go first.
// Removing more than 800 characters at once cannot be undone.
#define STB_TEXTEDIT_UNDOSTATECOUNT 40
#define STB_TEXTEDIT_UNDOCHARCOUNT 800
#include <stb/stb_textedit.h>

#define STB_TEXTEDIT_STRING std::u32string
#define STB_TEXTEDIT_STRINGLEN(text) static_cast<int>((text)->size())
// The row takes in all characters from the first one given to the end, so the library finds a
// single row: with 7 characters and first 0 the count is 7.
#define STB_TEXTEDIT_LAYOUTROW(row, text, first) *(row) = {0, 1, 1, 0, 1, static_cast<int>((text)->size()) - (first)}
#define STB_TEXTEDIT_GETWIDTH(text, first, index) 1.0f
// No key code stands for a character, so stb_textedit_key types nothing; new text goes in through
// stb_textedit_paste.
#define STB_TEXTEDIT_KEYTOTEXT(key) -1
#define STB_TEXTEDIT_GETCHAR(text, index) (*(text))[static_cast<std::size_t>(index)]
#define STB_TEXTEDIT_NEWLINE U'\n'
#define STB_TEXTEDIT_IS_SPACE(character) Engine::IsWhiteSpace(character)
#define STB_TEXTEDIT_DELETECHARS DeleteCharacters
#define STB_TEXTEDIT_INSERTCHARS InsertCharacters
#define STB_TEXTEDIT_K_SHIFT KeyShift
#define STB_TEXTEDIT_K_LEFT KeyLeft
#define STB_TEXTEDIT_K_RIGHT KeyRight
#define STB_TEXTEDIT_K_UP KeyUp
#define STB_TEXTEDIT_K_DOWN KeyDown
#define STB_TEXTEDIT_K_PGUP KeyPageUp
#define STB_TEXTEDIT_K_PGDOWN KeyPageDown
#define STB_TEXTEDIT_K_LINESTART KeyLineStart
#define STB_TEXTEDIT_K_LINEEND KeyLineEnd
#define STB_TEXTEDIT_K_TEXTSTART KeyTextStart
#define STB_TEXTEDIT_K_TEXTEND KeyTextEnd
#define STB_TEXTEDIT_K_DELETE KeyDelete
#define STB_TEXTEDIT_K_BACKSPACE KeyBackspace
#define STB_TEXTEDIT_K_UNDO KeyUndo
#define STB_TEXTEDIT_K_REDO KeyRedo
#define STB_TEXTEDIT_K_WORDLEFT KeyWordLeft
#define STB_TEXTEDIT_K_WORDRIGHT KeyWordRight
#define STB_TEXTEDIT_IMPLEMENTATION
#include <stb/stb_textedit.h>

namespace Engine
{
// Edit counts places in elements of Characters, one for each Unicode character, not in bytes of
// the UTF-8 text.
struct TextEditor::State
{
    std::u32string Characters;
    STB_TexteditState Edit{};

    State() { stb_textedit_initialize_state(&Edit, 1); }
    int Length() const { return static_cast<int>(Characters.size()); }
    bool HasSelection() const { return Edit.select_start != Edit.select_end; }
    void Key(int key) { stb_textedit_key(&Characters, &Edit, key); }
};

TextEditor::TextEditor() : state(std::make_unique<State>()) {}
// Defined here because unique_ptr can destroy State only where that type is complete.
TextEditor::~TextEditor() = default;
TextEditor::TextEditor(TextEditor&&) noexcept = default;
TextEditor& TextEditor::operator=(TextEditor&&) noexcept = default;

void TextEditor::SetText(std::string_view value)
{
    if (text == value) return;
    // Read before the state is initialised anew, which puts the cursor back to 0.
    const int anchor = Anchor(), caret = Caret();
    text = value;
    state->Characters.clear();
    for (std::size_t position = 0; position < value.size();) state->Characters += ReadCharacter(value, position);
    // What could be undone belonged to another text.
    stb_textedit_initialize_state(&state->Edit, 1);
    Select(anchor, caret);
}

int TextEditor::Caret() const { return state->Edit.cursor; }
// Without a selection the two ends are equal but need not agree with the cursor, which alone
// counts then.
int TextEditor::Anchor() const { return state->HasSelection() ? state->Edit.select_start : state->Edit.cursor; }

// Places outside the text are clamped: with 5 characters, Select(-2, 9) gives 0 and 5. The caret
// may lie before the anchor, so users of both sort them first.
void TextEditor::Select(int anchor, int caret)
{
    state->Edit.select_start = std::clamp(anchor, 0, state->Length());
    state->Edit.select_end = state->Edit.cursor = std::clamp(caret, 0, state->Length());
}

void TextEditor::SelectAll() { Select(0, state->Length()); }

void TextEditor::TextFromCharacters()
{
    text.clear();
    for (const char32_t character : state->Characters) AppendCharacter(text, character);
}

void TextEditor::Insert(std::string_view added)
{
    const int first = std::min(Anchor(), Caret()), end = std::max(Anchor(), Caret());
    int room = INT32_MAX;
    if (maximumLength > 0)
    {
        // Selected characters do not count, since the paste replaces them: with a maximum of 5 and
        // the cd of abcd selected, the room is 5 - 2 = 3.
        room = maximumLength;
        for (int i = 0; i < state->Length(); ++i)
            if (i < first || i >= end) room -= UnitsOf(state->Characters[static_cast<std::size_t>(i)]);
    }

    std::u32string characters;
    for (std::size_t position = 0; position < added.size();)
    {
        char32_t character = ReadCharacter(added, position);
        // Must come before the next test, which would drop both as control characters; as blanks
        // they keep pasted words apart.
        if (character == '\n' || character == '\t') character = ' ';
        if (character < ' ' || character == 0x7F) continue;
        // The first character that does not fit ends the input, even if a narrower one follows:
        // with a room of 1, a character beyond U+FFFF leaves -1.
        room -= UnitsOf(character);
        if (room < 0) break;
        characters += character;
    }
    // With nothing to insert, the selection stays instead of being deleted by the paste.
    if (characters.empty()) return;
    stb_textedit_paste(&state->Characters, &state->Edit, characters.data(), static_cast<int>(characters.size()));
    TextFromCharacters();
}

void TextEditor::Copy() const
{
    if (!state->HasSelection() || mask) return;
    const int first = std::min(Anchor(), Caret()), end = std::max(Anchor(), Caret());
    std::string selected;
    for (int i = first; i < end; ++i) AppendCharacter(selected, state->Characters[static_cast<std::size_t>(i)]);
    Input::SetClipboard(selected);
}

void TextEditor::FinishComposition() { Insert(std::exchange(composition, {})); }

bool TextEditor::Handle(const InputEvent& event)
{
    if (event.Kind == InputKind::Composition)
    {
        composition = event.Text;
        return true;
    }
    if (event.Kind == InputKind::Text)
    {
        composition.clear();
        Insert(event.Text);
        return true;
    }
    if (event.Kind != InputKind::KeyDown) return false;

    const int shift = event.Shift ? static_cast<int>(KeyShift) : 0;
    const auto press = [&](int key) {
        state->Key(key | shift);
        TextFromCharacters();
        return true;
    };
    switch (event.Key)
    {
    case Key::Left: return press(event.Control ? KeyWordLeft : KeyLeft);
    case Key::Right: return press(event.Control ? KeyWordRight : KeyRight);
    case Key::Home: return press(KeyTextStart);
    case Key::End: return press(KeyTextEnd);
    case Key::Backspace:
        // Selects back to the start of the word, so that the Backspace below deletes it as a
        // selection.
        if (event.Control && !state->HasSelection()) state->Key(KeyWordLeft | KeyShift);
        state->Key(KeyBackspace);
        TextFromCharacters();
        return true;
    case Key::Delete:
        state->Key(KeyDelete);
        TextFromCharacters();
        return true;
    default: break;
    }
    if (!event.Control) return false;

    switch (event.Key)
    {
    case Key::A: SelectAll(); return true;
    case Key::C: Copy(); return true;
    case Key::X:
        // Copy needs the selection and so runs before the cut. A masked text is neither copied nor
        // cut.
        Copy();
        if (!mask) stb_textedit_cut(&state->Characters, &state->Edit);
        TextFromCharacters();
        return true;
    case Key::V: Insert(Input::Clipboard()); return true;
    case Key::Z:
        state->Key(event.Shift ? KeyRedo : KeyUndo);
        TextFromCharacters();
        return true;
    case Key::Y:
        state->Key(KeyRedo);
        TextFromCharacters();
        return true;
    default: return false;
    }
}

std::string TextEditor::Shown() const
{
    if (!mask) return text;
    std::string dots;
    // One mask character for each real one, so that places counted in either string agree.
    for (int i = 0; i < state->Length(); ++i) AppendCharacter(dots, mask);
    return dots;
}

int TextEditor::PlaceAt(float x) const
{
    if (!face) return state->Length();
    // There is one place more than there are characters, so the index of the nearest is itself a
    // caret place. With start 100, places 0, 8 and 16 and x 113, the distances are 13, 5 and 3,
    // which gives 2.
    const std::vector<float> places = CaretPlaces(Shown(), *face, pixelSize);
    const auto distance = [&](float place) { return std::abs(start + place - x); };
    const auto nearest =
        std::min_element(places.begin(), places.end(), [&](float a, float b) { return distance(a) < distance(b); });
    return static_cast<int>(nearest - places.begin());
}

void TextEditor::Press(float x, bool extendsSelection)
{
    const int place = PlaceAt(x);
    Select(extendsSelection ? Anchor() : place, place);
}

void TextEditor::Drag(float x) { Select(Anchor(), PlaceAt(x)); }

void TextEditor::Draw(QuadList& list, const Rect& box, const Rect& clip, const Look& look)
{
    // PlaceAt uses the font after this call, so it must live on while pointer input can arrive.
    face = look.Face;
    pixelSize = look.PixelSize;

    std::string shown = Shown();
    const int caret = Caret(), anchor = Anchor();
    std::vector<float> places = CaretPlaces(shown, *face, pixelSize);
    const float caretX = places[static_cast<std::size_t>(caret)], anchorX = places[static_cast<std::size_t>(anchor)];
    float width = WidthOf(shown, *face, pixelSize), compositionWidth = 0;
    if (look.IsFocused && !composition.empty())
    {
        std::size_t position = 0;
        // Turns the caret's place, counted in characters, into the byte at which the composition
        // goes in.
        for (int i = 0; i < caret; ++i) ReadCharacter(shown, position);
        shown.insert(position, composition);
        const float longer = WidthOf(shown, *face, pixelSize);
        compositionWidth = longer - width;
        width = longer;
    }

    // The caret stays in sight; a text that fits stands still.
    const float caretWidth = std::max(1.0f, std::round(pixelSize / 14));
    const float end = caretX + compositionWidth;
    // A box of 100, a text of 40 and a Share of 0.5 give -30, so the text starts 30 to the right
    // of the box's edge.
    if (width + caretWidth <= box.Width) scroll = -(box.Width - width) * look.Share;
    else
    {
        // The lower bound keeps the caret's right edge in the box, the upper one the start of the
        // composition; if both cannot fit, the caret wins. The second clamp allows no gap at
        // either end. Box 100, text 150, caret 1 wide at 120: a scroll of 0 becomes 21, which lies
        // within 0 to 51 and stays.
        scroll = std::clamp(scroll, end + caretWidth - box.Width, std::max(caretX, end + caretWidth - box.Width));
        scroll = std::clamp(scroll, 0.0f, width + caretWidth - box.Width);
    }
    start = box.X - scroll;

    const float lineHeight = face->LineHeight() * pixelSize;
    const float top = box.Y + (box.Height - lineHeight) / 2;
    const Rect visible{std::max(clip.X, box.X - 1), clip.Y,
                       std::min(clip.Right(), box.Right() + 1) - std::max(clip.X, box.X - 1), clip.Height};
    const auto fill = [&](float left, float right, const Color& color) {
        left = std::max(std::round(start + left), visible.X);
        right = std::min(std::round(start + right), visible.Right());
        if (right > left) list.AddBox({left, std::round(top), right - left, std::round(lineHeight)}, color);
    };
    if (look.IsFocused && caret != anchor) fill(std::min(caretX, anchorX), std::max(caretX, anchorX), look.Selection);
    const float baseline = top + face->Ascent() * pixelSize;
    DrawLine(list, shown, *face, pixelSize, {start, baseline}, look.Ink, visible);
    if (compositionWidth > 0)
    {
        const float left = std::max(start + caretX, visible.X), right = std::min(start + end, visible.Right());
        if (right > left) list.AddBox({left, std::round(baseline) + 2, right - left, 1}, look.Ink);
    }
    // Behind the composition; without one, end equals caretX.
    if (look.IsFocused && look.ShowsCaret) fill(end, end + caretWidth, look.Caret);
}
}
