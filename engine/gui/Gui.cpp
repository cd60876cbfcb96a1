/*
 * Runs the OnGui callbacks of the scene's components for input and for drawing, and carries out
 * the controls they call. GuiLoop::HandleEvents offers an event to the layers from front to back
 * until one uses it; GuiLoop::DrawAll lets active components fill their layers anew and draws
 * these from back to front. Between them, controls find their surroundings in shared variables:
 * layer, event and input belong to the running callback, while pressed and focus last from one to
 * the next. What draws, sets the depth or sets the focus needs layer, which Run sets for the
 * length of a callback.
 */
#include "engine/gui/Gui.h"

#include "engine/core/Guarded.h"
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/gui/GuiLoop.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"
#include "engine/text/TextEditor.h"
#include "engine/ui/UiSteps.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
// What one component has drawn, kept to be put in order with the others.
struct Layer
{
    Handle<Component> Owner;
    // Unlike tint and isEnabled, the depth is not reset before a callback. HandleEvents sorts
    // before it runs any, so it goes by what was set last.
    int Depth = 0;
    QuadList Quads;
    std::vector<VisibleText> Texts;
};
// In order of creation.
std::vector<std::unique_ptr<Layer>> layers;

// ---- Of the callback that is running
Layer* layer = nullptr;
// Null while drawing, which is why controls test it before they react.
InputEvent* input = nullptr;
GuiEvent event;
Color tint;
bool isEnabled = true;
std::string nextName;

// ---- From one callback to the next
struct Control
{
    Handle<Component> Owner;
    // The place stands for the button itself: one that moves between press and release is no
    // longer recognised, and its press comes to nothing.
    Rect Place;
};
// The button that was pressed and not yet released.
Control pressed;

// A field has a name, a button its place.
struct
{
    Handle<Component> Owner;
    std::string Name;
    Rect Button;
    TextEditor Editor;
    // When the flashing of the caret began. A press or a key sets it anew, so that the caret shows
    // at once.
    double Since = 0;
    bool WasDrawn = false;
} focus;

// Where Tab can go: those that the callback has called so far.
struct Stop
{
    std::string Name;
    std::string Text;
    Rect Button;
    bool HasFocus = false;
};
std::vector<Stop> stops;

Color caretColor = Color::White();
Color selectionColor(0.3f, 0.5f, 0.9f, 0.5f);
float flashesPerSecond = 1;

// The value does not matter; its initialiser is there to call UiSteps::Register before the first
// frame.
bool isRegistered = (UiSteps::Register(), true);

bool IsDrawing() { return event.Kind == GuiEventKind::Draw; }
bool IsPressed(const Rect& place) { return pressed.Owner == layer->Owner && pressed.Place == place; }
bool HasFocus(const Rect& button)
{
    return focus.Owner == layer->Owner && focus.Name.empty() && focus.Button == button;
}

void PressAt(const Rect& place)
{
    pressed = {layer->Owner, place};
    Input::KeepOthersAway(*input);
}

Rect Screens() { return {0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

// Padding counts left, top, right, bottom. With {6, 3, 6, 3} a place of 100 by 30 leaves 88 by 24;
// padding larger than the place leaves 0, not a negative size.
Rect Inner(const Rect& place, const GuiStyle& style)
{
    return {place.X + style.Padding[0], place.Y + style.Padding[1],
            std::max(place.Width - style.Padding[0] - style.Padding[2], 0.0f),
            std::max(place.Height - style.Padding[1] - style.Padding[3], 0.0f)};
}

const FontFace& FaceOf(const GuiStyle& style)
{
    return (style.Face ? *style.Face : Font::Default()).Face(style.IsBold);
}

void Tell(const Rect& place, std::string_view text, bool isControl)
{
    const Rect seen = Intersection(place, Screens());
    if (text.empty() || seen.Width <= 0 || seen.Height <= 0) return;
    // A label is noted with an empty second rectangle, a control with the part of it that is on
    // the screen.
    layer->Texts.push_back({seen, std::string(text), isEnabled, isControl ? seen : Rect{}});
}

void DrawContent(const Rect& place, std::string_view text, const GuiStyle& style, GuiState state, bool isControl)
{
    const Color& background = style.Backgrounds[static_cast<int>(state)];
    if (background.A > 0) Gui::Fill(place, background);
    const Color ink = style.TextColors[static_cast<int>(state)] * tint;
    // Comes before Tell, so a text that is wholly transparent is not reported as visible either.
    // The background has been filled by then, without the tint.
    if (ink.A <= 0) return;
    Tell(place, text, isControl);

    static std::vector<TextLine> lines;
    const FontFace& face = FaceOf(style);
    const float size = static_cast<float>(style.FontSize);
    const Rect inner = Inner(place, style);
    BreakLines(text, face, size, style.Wraps ? inner.Width : NoWrap, lines);
    const Vector2 share = ShareOf(style.Alignment);
    const float lineHeight = face.LineHeight() * size;
    const Rect clip = style.Clips ? place : Screens();
    // A text that is too high begins at the top, so that at least its beginning can be read.
    float y = inner.Y + std::max(inner.Height - lineHeight * static_cast<float>(lines.size()), 0.0f) * share.y;
    // A single line keeps its alignment even where it is too high, as the difference may be
    // negative here: a line of 16 pixels in 10, centred, begins 3 above and ends 3 below.
    if (lines.size() == 1) y = inner.Y + (inner.Height - lineHeight) * share.y;
    for (const TextLine& line : lines)
    {
        const float x = inner.X + (inner.Width - line.Width) * share.x;
        DrawLine(layer->Quads, text.substr(line.Begin, line.End - line.Begin), face, size,
                 {x, y + face.Ascent() * size}, ink, clip);
        y += lineHeight;
    }
}
}

// ---- Styles

GuiStyle GuiStyle::Label()
{
    GuiStyle style;
    style.SetTextColor(Color::White());
    return style;
}

GuiStyle GuiStyle::Button()
{
    GuiStyle style = Label();
    style.Alignment = TextAlignment::MiddleCenter;
    style.Padding = {6, 3, 6, 3};
    style.SetBackground({0.25f, 0.27f, 0.27f, 1});
    style.Backgrounds[static_cast<int>(GuiState::Hover)] = {0.32f, 0.34f, 0.34f, 1};
    style.Backgrounds[static_cast<int>(GuiState::Active)] = {0.18f, 0.2f, 0.2f, 1};
    return style;
}

GuiStyle GuiStyle::TextField()
{
    GuiStyle style = Label();
    style.Alignment = TextAlignment::MiddleLeft;
    // Without this, PasswordField would give the editor the whole screen to draw in, and a long
    // text would run out of its field.
    style.Clips = true;
    style.Padding = {4, 3, 4, 3};
    style.SetBackground({0.1f, 0.11f, 0.11f, 1});
    return style;
}

// ---- The callback's surroundings

const GuiEvent& Gui::Event() { return event; }

void Gui::UseEvent()
{
    if (input) Input::Use(*input);
}

bool Gui::TakeKey(Engine::Key key)
{
    // Reads event.Key, which is None for a repeated key and during a composition, so a key that is
    // held down counts once.
    if (!input || input->IsUsed || event.Key != key) return false;
    UseEvent();
    return true;
}

void Gui::SetDepth(int depth) { layer->Depth = depth; }
void Gui::SetTint(const Color& color) { tint = color; }
const Color& Gui::Tint() { return tint; }
void Gui::SetEnabled(bool value) { isEnabled = value; }
bool Gui::IsEnabled() { return isEnabled; }

// ---- Controls

void Gui::Label(const Rect& place, std::string_view text, const GuiStyle& style)
{
    if (IsDrawing()) DrawContent(place, text, style, GuiState::Normal, false);
}

bool Gui::Button(const Rect& place, std::string_view text, const GuiStyle& style)
{
    nextName.clear();
    const bool isFocused = isEnabled && HasFocus(place);
    if (IsDrawing())
    {
        // Input counts from the bottom of the screen and the interface from the top, hence the
        // subtraction here and wherever the two meet.
        const Vector2 mouse(Input::MousePosition().x, Screens().Height - Input::MousePosition().y);
        const bool isOver = isEnabled && place.Contains(mouse);
        // The order decides where several hold: a pressed button looks pressed even if it has the
        // focus, and the focus hides the hovering.
        const GuiState state = isEnabled && IsPressed(place) ? GuiState::Active
                               : isFocused                   ? GuiState::Focused
                               : isOver                      ? GuiState::Hover
                                                             : GuiState::Normal;
        DrawContent(place, text, style, state, true);
        focus.WasDrawn |= isFocused;
        return false;
    }
    // Noted before the test for used input: a focused field called earlier has already used the
    // Tab, and FollowTab still has to know the controls after it.
    if (event.Key == Key::Tab && isEnabled) stops.push_back({"", "", place, isFocused});
    if (!input || input->IsUsed) return false;
    if (isFocused && IsEnter(event.Key))
    {
        UseEvent();
        return true;
    }

    const bool isInside = place.Contains(event.Position);
    if (event.Kind == GuiEventKind::Press && isInside)
    {
        // Even a disabled button or a second finger uses up the press, or it would reach what lies
        // behind. Only the primary one on an enabled button begins a click.
        UseEvent();
        if (event.IsPrimary && isEnabled && !TapGuard::IsSecondTap()) PressAt(place);
        return false;
    }
    // From here on the button has been pressed. It gets moves and the release wherever they happen
    // and uses them, so that nothing else reacts to the end of this click.
    if (!event.IsPrimary || !IsPressed(place)) return false;
    UseEvent();
    if (event.Kind != GuiEventKind::Release) return false;
    pressed = {};
    // Sliding off before letting go calls the click off, as does disabling the button in the
    // meantime.
    return isInside && isEnabled;
}

bool Gui::MainButton(const Rect& place, std::string_view text, const GuiStyle& style)
{
    if (Button(place, text, style)) return true;
    const bool isElsewhere = focus.Owner && focus.Name.empty();
    // Goes by the key and not by whether the event is used: a focused field in the same callback
    // has used Enter by now, and the page is still to be sent. A focused button elsewhere keeps
    // Enter to itself.
    if (!isEnabled || !IsEnter(event.Key) || isElsewhere) return false;
    UseEvent();
    return true;
}

std::string Gui::TextField(const Rect& place, const std::string& text, int maximumLength, const GuiStyle& style)
{
    // A mask of 0 leaves the text readable.
    return PasswordField(place, text, 0, maximumLength, style);
}

std::string Gui::PasswordField(const Rect& place, const std::string& text, char32_t mask, int maximumLength,
                               const GuiStyle& style)
{
    // Taken and cleared at once, so that the name holds for this control alone. A field without
    // one can be drawn but never gets the focus.
    const std::string name = std::move(nextName);
    nextName.clear();
    const bool isFocused = !name.empty() && focus.Owner == layer->Owner && focus.Name == name;
    const FontFace& face = FaceOf(style);

    // Only the field that is typed into needs an editor of its own.
    static TextEditor plain;
    TextEditor& editor = isFocused ? focus.Editor : plain;
    editor.SetMask(mask);
    editor.SetMaximumLength(maximumLength);
    // The caller owns the text, so the editor gets it anew in every run, and what the caller has
    // changed since is taken over.
    editor.SetText(text);

    if (IsDrawing())
    {
        const GuiState state = isFocused ? GuiState::Focused : GuiState::Normal;
        const Color& background = style.Backgrounds[static_cast<int>(state)];
        if (background.A > 0) Fill(place, background);
        // Masked texts are nobody's business, but the field can be found.
        const Rect seen = Intersection(place, Screens());
        layer->Texts.push_back({seen, mask ? std::string() : text, isEnabled, seen});

        TextEditor::Look look;
        look.Face = &face;
        look.PixelSize = static_cast<float>(style.FontSize);
        look.Ink = style.TextColors[static_cast<int>(state)] * tint;
        look.Caret = caretColor;
        look.Selection = selectionColor;
        look.Share = ShareOf(style.Alignment).x;
        look.IsFocused = isFocused;
        // At one flash per second the caret shows in the first half of each second: 2.3 seconds
        // after Since it is there, at 2.7 it is not.
        look.ShowsCaret = std::fmod((Time::Unscaled() - focus.Since) * flashesPerSecond, 1) < 0.5;
        editor.Draw(layer->Quads, Inner(place, style), style.Clips ? place : Screens(), look);
        focus.WasDrawn |= isFocused;
        return text;
    }
    if (event.Key == Key::Tab && isEnabled && !name.empty()) stops.push_back({name, text, {}, isFocused});
    if (!input || input->IsUsed) return text;

    if (event.Kind == GuiEventKind::Press && place.Contains(event.Position))
    {
        UseEvent();
        if (!event.IsPrimary || !isEnabled || name.empty() || TapGuard::IsSecondTap()) return text;
        if (!isFocused)
        {
            SetFocus(name);
            // SetFocus has just emptied the focused editor. The plain one already holds this
            // field's text, mask and maximum length, so it moves over, and a fresh one takes its
            // place for the other fields.
            focus.Editor = std::exchange(plain, TextEditor());
            focus.Editor.SelectAll();
        }
        // The text may not have been drawn by this editor yet; then the caret goes to its end. A hidden one stays
        // selected as a whole: nobody sees what the next one would be added to.
        if (!mask) focus.Editor.Press(event.Position.x);
        Input::FocusText(&focus, {place.X, Screens().Height - place.Bottom(), place.Width, place.Height});
        focus.Since = Time::Unscaled();
        // Makes the field the pressed control, so that the moves that follow come back to it and
        // drag the selection, even outside its rectangle.
        PressAt(place);
        return text;
    }
    if (event.IsPrimary && IsPressed(place))
    {
        UseEvent();
        if (event.Kind == GuiEventKind::Move && !mask) focus.Editor.Drag(event.Position.x);
        if (event.Kind == GuiEventKind::Release) pressed = {};
        return text;
    }
    if (event.Kind != GuiEventKind::Key || !isFocused || !isEnabled) return text;
    UseEvent();
    focus.Since = Time::Unscaled();
    // Asks the input itself, since event.Key stays None while a word is being composed and Escape
    // has to work then too.
    if (input->Kind == InputKind::KeyDown && input->Key == Key::Escape)
    {
        if (!focus.Editor.Composition().empty()) Input::ForgetComposition();
        focus.Editor.FinishComposition();
        // Copied first, because ClearFocus replaces the editor and its text with it.
        const std::string typed = focus.Editor.Text();
        ClearFocus();
        return typed;
    }
    focus.Editor.Handle(*input);
    // As with a click. The page may refuse what Enter sends, and whoever then types it once more would have it twice.
    if (mask && IsEnter(event.Key)) focus.Editor.SelectAll();
    return focus.Editor.Text();
}

// ---- Pictures

void Gui::Fill(const Rect& place, const Color& color)
{
    if (IsDrawing() && place.Width > 0 && place.Height > 0 && color.A > 0) layer->Quads.AddBox(place, color);
}

void Gui::Image(const Rect& place, const Texture& texture, GuiFit fit, const Color& color)
{
    if (!IsDrawing() || place.Width <= 0 || place.Height <= 0) return;
    Rect source{0, 0, 1, 1};
    if (fit == GuiFit::Cover)
    {
        const float width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
        const float scale = std::max(place.Width / width, place.Height / height);
        source.Width = place.Width / (width * scale);
        source.Height = place.Height / (height * scale);
        source.X = (1 - source.Width) / 2;
        source.Y = (1 - source.Height) / 2;
    }
    layer->Quads.AddImage(texture, place, source, color);
}

void Gui::Image(const Rect& place, const Texture& texture, GuiFit fit) { Image(place, texture, fit, tint); }

// ---- The keyboard

void Gui::SetNextName(std::string_view name) { nextName = name; }

const std::string& Gui::FocusedName()
{
    static const std::string none;
    // For a focused button this is empty too, as its Name is. A Name without an Owner counts for
    // nothing.
    return focus.Owner ? focus.Name : none;
}

// Replaces the editor even if the field has the focus already, so a call in every callback would
// lose the caret's place and the selection each time. The next run of the field fills in its text.
void Gui::SetFocus(std::string_view name)
{
    focus.Owner = layer->Owner;
    focus.Name = name;
    focus.Button = {};
    focus.Editor = TextEditor();
    focus.Since = Time::Unscaled();
    // The field may have been called earlier in this very drawing, without the focus. Set to true,
    // it survives the check at the end of DrawAll and has until the next drawing to appear.
    focus.WasDrawn = true;
    Input::FocusText(&focus);
}

// Uses no layer, unlike SetFocus, so GuiLoop can call it between callbacks.
void Gui::ClearFocus()
{
    focus.Owner = nullptr;
    focus.Name.clear();
    focus.Button = {};
    focus.Editor = TextEditor();
    Input::BlurText(&focus);
}

void Gui::SetCaret(const Color& color, float newFlashesPerSecond)
{
    caretColor = color;
    flashesPerSecond = newFlashesPerSecond;
}

void Gui::SetSelectionColor(const Color& color) { selectionColor = color; }

// ---- The frame

namespace
{
// Matches the layers to the scene's components once before events and once before drawing. A known
// component keeps its layer and thus its depth; the layers of those that are gone are freed with
// the old list.
void FollowComponents()
{
    const std::vector<Handle<Component>> components = Scene::Current().GuiComponents();
    if (components.empty() && layers.empty()) return;
    std::vector<std::unique_ptr<Layer>> next;
    for (const Handle<Component>& component : components)
    {
        const auto known = std::find_if(layers.begin(), layers.end(), [&](const auto& candidate) {
            // Layers already moved to the new list have left null behind, hence the first test.
            return candidate && candidate->Owner == component.Get();
        });
        next.push_back(known == layers.end() ? std::make_unique<Layer>() : std::move(*known));
        next.back()->Owner = component;
    }
    layers = std::move(next);
}

// From the control that has the focus to its neighbour; from nowhere to the first field.
void FollowTab()
{
    // If somebody types outside these controls, Tab is left to them.
    if (stops.empty() || (Input::IsTyping() && !focus.Owner)) return;
    Gui::UseEvent();
    const auto old = std::ranges::find(stops, true, &Stop::HasFocus);
    const auto isField = [](const Stop& stop) { return !stop.Name.empty(); };
    auto next = std::ranges::find_if(stops, isField);
    if (old != stops.end())
    {
        // A step back is a step of size - 1 forward, modulo the size: of three stops, Shift leads
        // from 0 to (0 + 2) % 3 = 2, and without it 2 leads to 0.
        const std::size_t way = input->Shift ? stops.size() - 1 : 1;
        next = stops.begin() + (old - stops.begin() + way) % stops.size();
    }
    else if (next == stops.end()) next = stops.begin();

    // Also needed on the way to a button: HasFocus wants an empty name, and typing into the old
    // field has to end.
    Gui::ClearFocus();
    if (isField(*next))
    {
        Gui::SetFocus(next->Name);
        // SetFocus leaves an empty editor, in which SelectAll would find nothing, so the text
        // noted with the stop goes in first.
        focus.Editor.SetText(next->Text);
        focus.Editor.SelectAll();
        return;
    }
    focus.Owner = layer->Owner;
    focus.Button = next->Button;
    focus.WasDrawn = true;
}

void Run(Layer& current)
{
    Component* const owner = current.Owner;
    if (!owner || !owner->IsActive()) return;
    layer = &current;
    tint = Color::White();
    // Set back for each callback, so that one component cannot tint or disable the next, or leave
    // it a name or stops of its own.
    isEnabled = true;
    nextName.clear();
    stops.clear();
    Guarded("A GUI callback", [&] { owner->OnGui(); });
    // Only now are all stops of this callback known. Tab therefore goes round within one component
    // and uses the event, which keeps it from those behind.
    if (event.Key == Key::Tab) FollowTab();
    layer = nullptr;
}

std::vector<Layer*> BackToFront()
{
    std::vector<Layer*> sorted;
    for (const auto& candidate : layers) sorted.push_back(candidate.get());
    // Depths of 0, -100 and 5 come out as 5, 0, -100. Stable, so that at equal depth the component
    // created later lies in front, and does so in every frame.
    std::stable_sort(sorted.begin(), sorted.end(), [](const Layer* a, const Layer* b) { return a->Depth > b->Depth; });
    return sorted;
}

GuiEventKind KindOf(InputKind kind)
{
    switch (kind)
    {
    case InputKind::Press: return GuiEventKind::Press;
    case InputKind::Move: return GuiEventKind::Move;
    case InputKind::Release: return GuiEventKind::Release;
    case InputKind::Wheel: return GuiEventKind::Wheel;
    case InputKind::KeyDown:
    case InputKind::Text:
    case InputKind::Composition: return GuiEventKind::Key;
    // Cancel ends up here: a pressed control uses it but does not take it for a release, so no
    // click comes of it.
    default: return GuiEventKind::Other;
    }
}
}

void GuiLoop::HandleEvents()
{
    FollowComponents();
    if (layers.empty()) return;
    const std::vector<Layer*> sorted = BackToFront();
    const auto deliver = [&](InputEvent& current) {
        input = &current;
        event = {KindOf(current.Kind), current.IsPrimary, {current.Position.x, Screens().Height - current.Position.y}};
        const bool isNewKey = current.Kind == InputKind::KeyDown && !current.IsRepeat;
        // While a word is being composed, keys belong to it, so Enter must not press a button nor
        // Tab move the focus.
        if (isNewKey && focus.Editor.Composition().empty()) event.Key = current.Key;
        // Backwards through the sorted layers, so the one in front is asked first and can keep the
        // event from the rest.
        for (std::size_t i = sorted.size(); i-- > 0 && !current.IsUsed;) Run(*sorted[i]);
    };
    for (InputEvent& current : Input::Events())
    {
        if (current.Kind == InputKind::Press && !focus.Editor.Composition().empty())
        {
            // Whoever touches anything takes the word that is being composed as it is.
            Input::ForgetComposition();
            InputEvent word;
            word.Kind = InputKind::Text;
            word.Text = focus.Editor.Composition();
            // Delivered before the press, which may give the focus to another field and so replace
            // the editor that holds the word.
            deliver(word);
        }
        // A finger shows by itself which button it means.
        if (current.Kind == InputKind::Press && focus.Owner && focus.Name.empty()) Gui::ClearFocus();
        deliver(current);
        // Also covers a release that the pressed control never saw, for instance because its
        // component is gone or did not call it this time. Otherwise it would go on looking
        // pressed.
        if (current.IsPrimary && (current.Kind == InputKind::Release || current.Kind == InputKind::Cancel))
            pressed = {};
    }
    // The events belong to the input; from here on Gui::UseEvent does nothing.
    input = nullptr;
}

void GuiLoop::DrawAll()
{
    FollowComponents();
    // The defaults make this a drawing run: the kind is Draw and the key None.
    event = {};
    focus.WasDrawn = false;
    for (const auto& current : layers)
    {
        // Emptied before Run, which returns at once for an inactive component; nothing of its last
        // picture remains.
        current->Quads.Clear();
        current->Texts.clear();
        Run(*current);
    }
    // A page that is gone has taken its field along.
    if (focus.Owner && !focus.WasDrawn) Gui::ClearFocus();
    // Sorted only after all callbacks have run, so a depth set in this drawing already counts for
    // it.
    for (const Layer* current : BackToFront())
        if (!current->Quads.Quads().empty()) Display::Draw(current->Quads);
}

// Gives what the last drawing left in the layers, with the texts in front at the end.
std::vector<VisibleText> GuiLoop::Texts()
{
    std::vector<VisibleText> texts;
    for (const Layer* current : BackToFront()) texts.insert(texts.end(), current->Texts.begin(), current->Texts.end());
    return texts;
}
}
