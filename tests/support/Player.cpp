/*
 * Turns the acts of a player into input events and frames of the program, and reads the screen to
 * decide where to act. A pointer event is flipped into the engine's coordinates and fed to Input,
 * and a frame then lets the program see it. Searches go through the visible texts, drop controls
 * that are disabled or covered, and give the middles of the rest, best match first. Pressing taps
 * such a point, while scrolling drags the lists until a search succeeds.
 */
#include "tests/support/Player.h"

#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/input/TapGuard.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>
#include <utility>

namespace Engine
{
namespace
{
// Callers count y from the top, the engine from the bottom: on a screen 720 high, 100 becomes 620.
// Applied twice it gives the same point back.
Vector2 Turned(Vector2 point) { return {point.x, static_cast<float>(Screen::Height()) - point.y}; }

void FeedPointer(InputKind kind, Vector2 point, int finger = 0, MouseButton button = MouseButton::Left)
{
    InputEvent event;
    event.Kind = kind;
    event.Finger = finger;
    event.Button = button;
    event.Position = Turned(point);
    Input::Feed(event);
}

InputEvent KeyEvent(InputKind kind, Key key)
{
    InputEvent event;
    event.Kind = kind;
    event.Key = key;
    return event;
}

Vector2 Middle(const Rect& box) { return {box.X + box.Width / 2, box.Y + box.Height / 2}; }

Vector2 Between(Vector2 from, Vector2 to, double share) { return from + (to - from) * static_cast<float>(share); }

// Whether a touch in its middle would reach it, and not something that lies over it.
bool IsWithinReach(const VisibleText& text)
{
    const Vector2 point = Turned(Middle(text.Control));
    if (TapGuard::IsGuarded(point)) return false;
    // The first active document from the front that has something at the point decides; those
    // behind it are not asked.
    for (const UiDocument* document : UiDocument::FrontToBack())
    {
        if (!document->IsActive()) continue;
        Element* element = document->Pick(document->PointAt(point));
        if (!element) continue;
        while (element && !element->IsControl()) element = element->Parent();
        // Something was hit that belongs to no control. It takes the touch, so the text below it
        // is out of reach.
        if (!element) return false;
        // The document's box is in its own units and has to be scaled before it is compared with
        // pixels. The text's control may be at most one pixel larger than the one that was hit: a
        // box 100 wide at scale 2 admits up to 201.
        const Rect box = element->DocumentBox();
        const float scale = document->Scale();
        const bool isSame =
            text.Control.Width <= box.Width * scale + 1 && text.Control.Height <= box.Height * scale + 1;
        const auto labels = element->Labels();
        // The size alone would also fit another control lying on top, so one of the labels has to
        // carry the same text. A control without labels is accepted by its size.
        const bool saysSo = std::ranges::any_of(labels, [&](Label* label) { return label->Text() == text.Text; });
        return isSame && (saysSo || labels.empty());
    }
    return true;
}

// ---- Lists

constexpr int LongestList = 40;
// Of its window.
constexpr float LengthOfPull = 0.6f;

struct List
{
    Vector2 Middle;
    // A pull towards its beginning.
    Vector2 Pull;
};

void CollectLists(const UiDocument& document, const Element& element, std::vector<List>& lists)
{
    // Leaving here skips the children as well, so lists inside a hidden element are not found.
    if (!element.IsDisplayed()) return;
    const auto* list = dynamic_cast<const ScrollView*>(&element);
    if (list && list->FurthestOffset() > 0)
    {
        const Rect box = list->DocumentBox();
        const Vector2 pull =
            list->ScrollAxis() == ScrollView::Axis::Down ? Vector2(0, box.Height) : Vector2(box.Width, 0);
        // A window 500 high at scale 2 gives a pull of 600 pixels. ScrollTo drags from 300 on one
        // side of the middle to 300 on the other, which stays inside the 1000 pixels of the
        // window.
        lists.push_back({Middle(box) * document.Scale(), pull * document.Scale() * LengthOfPull});
    }
    for (const auto& child : element.Children()) CollectLists(document, *child, lists);
}

std::vector<List> ListsOnScreen()
{
    std::vector<List> lists;
    for (const UiDocument* document : UiDocument::FrontToBack())
        if (document->IsActive()) CollectLists(*document, document->Root(), lists);
    return lists;
}

// Nothing has moved.
bool IsSameView(const std::vector<VisibleText>& one, const std::vector<VisibleText>& other)
{
    // Lists of different length are not equal, so a text that appears or vanishes counts as
    // movement. The words themselves are not compared, only the upper left corners, with less than
    // a pixel of play.
    return std::ranges::equal(one, other, [](const VisibleText& a, const VisibleText& b) {
        return std::abs(a.Box.X - b.Box.X) < 1 && std::abs(a.Box.Y - b.Box.Y) < 1;
    });
}
}

// ---- Hands

void Player::Feed(InputKind kind, Point point, int finger, MouseButton button)
{
    // Moves and releases do not count, so a drag is one act however many frames it takes.
    if (kind == InputKind::Press) ++acts;
    FeedPointer(kind, point, finger, button);
    program.Frame();
}

// Costs a frame with a mouse and none without: a tap takes three frames or two.
int Player::Reach(Point point)
{
    if (!HasMouse) return 0;
    Move(point, InputEvent::Mouse);
    return InputEvent::Mouse;
}

void Player::Tap(Point point)
{
    const int finger = Reach(point);
    Touch(point, finger);
    Lift(point, finger);
}

void Player::Hold(Point point, double seconds)
{
    const int finger = Reach(point);
    // The press does not go through Feed, which would add a frame of its own, so it is counted
    // here.
    ++acts;
    FeedPointer(InputKind::Press, point, finger);
    // At least one step has to pass. With 0 seconds no frame would run, and press and release
    // would fall into the same one.
    program.Play(std::max(seconds, program.Step));
    Lift(point, finger);
}

void Player::Drag(Point from, Point to, double seconds) { Pull(from, to, seconds, Reach(from), MouseButton::Left); }

void Player::DragView(Point from, Point to, double seconds)
{
    Move(from, InputEvent::Mouse);
    Pull(from, to, seconds, InputEvent::Mouse, MouseButton::Right);
}

void Player::Pull(Point from, Point to, double seconds, int finger, MouseButton button)
{
    Feed(InputKind::Press, from, finger, button);
    // 0.3 seconds at 60 frames a second make 18 moves. The last share is exactly 1, so the pointer
    // is at its target before the release, and even a drag of 0 seconds moves once.
    const auto frames = std::max(1L, std::lround(seconds / program.Step));
    for (long i = 1; i <= frames; ++i)
        Move(Between(from, to, static_cast<double>(i) / static_cast<double>(frames)), finger);
    Feed(InputKind::Release, to, finger, button);
}

// The wider of the two spreads is 35 percent of the shorter side, so that both fingers stay on the
// screen. At 1280 by 720 that is 252 pixels from the middle: a factor of 2 opens from 126 to 252,
// one of 0.5 closes from 252 to 126.
void Player::Pinch(double factor, double seconds)
{
    const Point middle(Screen::Width() / 2, Screen::Height() / 2);
    const double widest = std::min(Screen::Width(), Screen::Height()) * 0.35;
    const double from = widest / std::max(factor, 1.0);
    const auto spread = [&](InputKind kind, double radius) {
        const Point offset(radius, 0);
        // Only the second finger goes through Feed. Both therefore act in the same frame, and the
        // pinch counts as one act.
        FeedPointer(kind, middle - offset);
        Feed(kind, middle + offset, 1);
    };

    spread(InputKind::Press, from);
    const auto frames = std::max(1L, std::lround(seconds / program.Step));
    for (long i = 1; i <= frames; ++i)
        spread(InputKind::Move, from * (1 + (factor - 1) * static_cast<double>(i) / static_cast<double>(frames)));
    spread(InputKind::Release, from * factor);
}

void Player::Wheel(double notches, Point point)
{
    Move(point, InputEvent::Mouse);
    InputEvent event;
    event.Kind = InputKind::Wheel;
    event.Position = Turned(point);
    event.Wheel = static_cast<float>(notches);
    Input::Feed(event);
    program.Frame();
}

void Player::PressKey(Key key, bool control, bool shift)
{
    ++acts;
    // Down and up get a frame each, so that the program sees the key held in between.
    for (const InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
    {
        InputEvent event = KeyEvent(kind, key);
        event.Control = control;
        event.Shift = shift;
        Input::Feed(event);
        program.Frame();
    }
}

void Player::HoldKey(Key key, double seconds)
{
    Input::Feed(KeyEvent(InputKind::KeyDown, key));
    program.Play(seconds);
    Input::Feed(KeyEvent(InputKind::KeyUp, key));
    program.Frame();
}

void Player::Type(std::string_view text)
{
    if (!Input::IsTyping()) throw std::runtime_error("no text field has the focus");
    InputEvent event;
    event.Kind = InputKind::Text;
    // Bytes of the form 10xxxxxx continue a UTF-8 character and must stay with its first byte: "é"
    // is one event of two bytes. The whole text is fed before a single frame runs.
    for (std::size_t i = 0; i < text.size();)
    {
        // A keystroke each, as a person's keyboard sends them.
        std::size_t end = i + 1;
        while (end < text.size() && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) ++end;
        event.Text = text.substr(i, end - i);
        Input::Feed(event);
        i = end;
    }
    program.Frame();
}

void Player::Compose(std::string_view word)
{
    InputEvent event;
    event.Kind = InputKind::Composition;
    event.Text = word;
    Input::Feed(event);
    program.Frame();
}

// ---- Eyes

std::optional<VisibleText> Player::Find(std::string_view part)
{
    const std::vector<VisibleText> texts = VisibleTexts();
    const auto found =
        std::ranges::find_if(texts, [&](const VisibleText& text) { return text.Text.find(part) != std::string::npos; });
    return found == texts.end() ? std::nullopt : std::optional(*found);
}

// ---- Both

std::optional<Player::Point> Player::FindControl(std::string_view caption, int number)
{
    const std::vector<Point> points = FindControls(caption);
    // Numbers begin at 1. A 0 wraps round to the largest index and finds nothing, just like a
    // number past the end.
    const auto index = static_cast<std::size_t>(number - 1);
    return index < points.size() ? std::optional(points[index]) : std::nullopt;
}

std::vector<Player::Point> Player::FindControls(std::string_view caption)
{
    // Pages that a component draws itself come last and lie above all documents.
    std::vector<VisibleText> inDocuments;
    // Only the count of these texts is used. Those with a lower index in VisibleTexts are taken to
    // come from documents and have to pass the test of reach; the later ones skip it. This needs
    // both to list the documents' texts in the same number, and first.
    for (const UiDocument* document : UiDocument::FrontToBack())
        if (document->IsActive()) document->CollectTexts(inDocuments);

    const std::vector<VisibleText> texts = VisibleTexts();
    // A button's first line says it; elsewhere it may only be spoken of.
    std::vector<Point> whole, first, partly;
    for (std::size_t i = 0; i < texts.size(); ++i)
    {
        const VisibleText& text = texts[i];
        if (!text.IsControl() || !text.IsEnabled || text.Text.find(caption) == std::string::npos) continue;
        if (i < inDocuments.size() && !IsWithinReach(text)) continue;
        (text.Text == caption             ? whole
         : text.Text.starts_with(caption) ? first
                                          : partly)
            .push_back(Middle(text.Control));
    }
    // Whoever looks for "CLOSE" does not mean a longer text about it.
    whole.insert(whole.end(), first.begin(), first.end());
    // For "Save" the order is "Save", then "Save game", then "Auto Save". Within each group the
    // order of the visible texts stays, so a number means the same control as long as the screen
    // does not change.
    whole.insert(whole.end(), partly.begin(), partly.end());
    return whole;
}

void Player::Press(std::string_view caption, int number)
{
    if (const std::optional<Point> point = FindControl(caption, number)) return Tap(*point);
    throw std::runtime_error(!CanPress(caption) ? "no control that can be pressed says \"" + std::string(caption) + "\""
                                                : "fewer than " + std::to_string(number) + " controls say so");
}

std::optional<Player::Point> Player::FindControlBelow(std::string_view title, std::string_view caption)
{
    const std::optional<VisibleText> text = Find(title);
    std::optional<Point> nearest;
    if (!text) return nearest;
    const auto distance = [&](const Point& point) { return glm::length(point - Middle(text->Box)); };
    // Goes through the numbered matches until one is missing. A control counts when its middle is
    // lower than the title's upper edge, so a button beside the title in the same row does too;
    // the one nearest to the title's middle wins.
    for (int number = 1; const std::optional<Point> point = FindControl(caption, number); ++number)
        if (point->y > text->Box.Y && (!nearest || distance(*point) < distance(*nearest))) nearest = point;
    return nearest;
}

// A list glides on for a moment.
void Player::AwaitStillTexts()
{
    std::vector<VisibleText> last = VisibleTexts();
    // Ends at the first two views in a row that are alike, or after about 3 seconds without an
    // error. Playing inside the condition moves the clock on, and that is what brings the limit
    // nearer.
    program.Until(
        [&] {
            program.Play(0.1);
            const std::vector<VisibleText> before = std::exchange(last, VisibleTexts());
            return IsSameView(before, last);
        },
        3);
}

bool Player::ScrollTo(std::string_view caption)
{
    if (CanPress(caption)) return true;
    for (const List& list : ListsOnScreen())
        // To its end, then back to its beginning.
        for (const float way : {-0.5f, 0.5f})
            for (int pulls = 0; pulls < LongestList; ++pulls)
            {
                const std::vector<VisibleText> before = VisibleTexts();
                // With −0.5 the pointer goes against the pull and shows what is further on; with
                // 0.5 it goes back.
                Drag(list.Middle - list.Pull * way, list.Middle + list.Pull * way, 0.3);
                AwaitStillTexts();
                if (CanPress(caption)) return true;
                // A pull that changed nothing means that this end is reached. LongestList bounds
                // the pulls for a view that keeps changing.
                if (IsSameView(before, VisibleTexts())) break;
            }
    return false;
}

void Player::FillIn(std::string_view label, std::string_view value)
{
    const std::vector<VisibleText> texts = VisibleTexts();
    // The label has to match as a whole here, while Find is content with a part.
    const auto name = std::ranges::find(texts, label, &VisibleText::Text);
    if (name == texts.end()) throw std::runtime_error("there is no field " + std::string(label));
    // Looks for the highest control whose text begins lower than the label and less than 20 pixels
    // to either side of it: a label at 100 takes a field at 81 or 119, but not at 120.
    const VisibleText* field = nullptr;
    for (const VisibleText& text : texts)
        if (text.IsControl() && text.Box.Y > name->Box.Y && std::abs(text.Box.X - name->Box.X) < 20 &&
            (!field || text.Box.Y < field->Box.Y))
            field = &text;
    if (!field) throw std::runtime_error("there is no field below " + std::string(label));

    Tap(Middle(field->Control));
    // Control and A select what the field holds, so that the typing replaces it. The tap has to
    // come first, since Type throws without a focus.
    PressKey(Key::A, true);
    Type(value);
}
}
