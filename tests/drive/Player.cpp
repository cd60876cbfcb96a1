/*
 * Plays through the same input queue and interface that the game reads. The hands turn positions
 * into input events, feed them and run frames in between, so that the game sees a press, a
 * movement and a release one after the other. The eyes work on the texts that are visible at that
 * moment. Press joins the two: it looks for a control by its caption and taps its middle. Sight
 * turns a place in the world into a point that the hands can use.
 */
#include "tests/drive/Player.h"

#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

using namespace Engine;

namespace
{
// Changes between y counted from the top, as the callers give it, and y counted from the bottom,
// as input events and the camera have it. It is its own inverse: on a screen 720 high, 100 becomes
// 620 and 620 becomes 100 again.
Vector2 Turned(Vector2 point) { return {point.x, static_cast<float>(Screen::Height()) - point.y}; }

Vector2 Middle(const Rect& box) { return {box.X + box.Width / 2, box.Y + box.Height / 2}; }

Vector2 Between(Vector2 from, Vector2 to, double share) { return from + (to - from) * static_cast<float>(share); }

// Whether a touch in its middle would reach it, and not something that lies over it.
bool IsWithinReach(const VisibleText& text)
{
    const Vector2 point = Turned(Middle(text.Control));
    for (const UiDocument* document : UiDocument::FrontToBack())
    {
        // The frontmost active document with an element at this point decides; those behind it are
        // no longer asked.
        if (!document->IsActive()) continue;
        Element* element = document->Pick(document->PointAt(point));
        if (!element) continue;
        while (element && !element->IsControl()) element = element->Parent();
        // What was hit belongs to no control, such as a panel on top, and it would take the touch.
        if (!element) return false;
        const Rect box = element->DocumentBox();
        const float scale = document->Scale();
        // The element's box is in the document's own units, the text's in pixels. At a scale of 2,
        // a box 100 wide passes for a control up to 201 wide, with one pixel for rounding. A
        // smaller control lying on top fails here.
        const bool isSame =
            text.Control.Width <= box.Width * scale + 1 && text.Control.Height <= box.Height * scale + 1;
        const auto labels = element->Labels();
        // A control without labels has no caption to compare, so its size alone has to do.
        const bool saysSo = std::ranges::any_of(labels, [&](Label* label) { return label->Text() == text.Text; });
        return isSame && (saysSo || labels.empty());
    }
    return true;
}
}

// ---- Hands

void Player::Finger(int finger, InputKind kind, Point point)
{
    InputEvent event;
    event.Kind = kind;
    event.Finger = finger;
    event.Position = Turned(point);
    Input::Feed(event);
}

void Player::Tap(Point point)
{
    // Press and release get a frame each; fed together, they would reach the game in the same
    // frame.
    Finger(0, InputKind::Press, point);
    run.Frame();
    Finger(0, InputKind::Release, point);
    run.Frame();
}

void Player::Hold(Point point, double seconds)
{
    Finger(0, InputKind::Press, point);
    // At least one step, so that the finger is down for a frame even with 0 seconds.
    run.Run(std::max(seconds, run.Chosen().Step));
    Finger(0, InputKind::Release, point);
    run.Frame();
}

void Player::Drag(Point from, Point to, double seconds)
{
    Finger(0, InputKind::Press, from);
    run.Frame();
    // Half a second at a step of 0.0166667 gives 30 moves. The last one has a share of 1 and so
    // ends exactly at the target; a duration of 0 still makes one move.
    const auto frames = std::max(1L, std::lround(seconds / run.Chosen().Step));
    for (long i = 1; i <= frames; ++i)
    {
        Finger(0, InputKind::Move, Between(from, to, static_cast<double>(i) / static_cast<double>(frames)));
        run.Frame();
    }
    Finger(0, InputKind::Release, to);
    run.Frame();
}

void Player::Pinch(double factor, double seconds)
{
    const Point middle(Screen::Width() / 2, Screen::Height() / 2);
    // The wider end of the movement is 35 percent of the shorter side from the middle, so both
    // fingers stay on the screen. At 1280x720 that is 252 pixels: a factor of 2 goes from 126 to
    // 252, a factor of 0.5 from 252 to 126.
    const double widest = std::min(Screen::Width(), Screen::Height()) * 0.35;
    const double from = widest / std::max(factor, 1.0);
    const auto spread = [&](InputKind kind, double radius) {
        const Point offset(radius, 0);
        Finger(0, kind, middle - offset);
        Finger(1, kind, middle + offset);
        run.Frame();
    };

    spread(InputKind::Press, from);
    const auto frames = std::max(1L, std::lround(seconds / run.Chosen().Step));
    for (long i = 1; i <= frames; ++i)
        spread(InputKind::Move, from * (1 + (factor - 1) * static_cast<double>(i) / static_cast<double>(frames)));
    spread(InputKind::Release, from * factor);
}

void Player::Wheel(double notches, Point point)
{
    // The pointer arrives a frame before the wheel turns, so that the game already knows what lies
    // under it.
    Finger(InputEvent::Mouse, InputKind::Move, point);
    run.Frame();
    InputEvent event;
    event.Kind = InputKind::Wheel;
    event.Position = Turned(point);
    event.Wheel = static_cast<float>(notches);
    Input::Feed(event);
    run.Frame();
}

void Player::PressKey(Key key, bool control)
{
    InputEvent event;
    event.Key = key;
    event.Control = control;
    for (const InputKind kind : {InputKind::KeyDown, InputKind::KeyUp})
    {
        event.Kind = kind;
        Input::Feed(event);
        run.Frame();
    }
}

void Player::Type(std::string_view text)
{
    if (!Input::IsTyping()) throw std::runtime_error("no text field has the focus");
    InputEvent event;
    event.Kind = InputKind::Text;
    for (std::size_t i = 0; i < text.size();)
    {
        // A keystroke each, as a person's keyboard sends them.
        std::size_t end = i + 1;
        while (end < text.size() && (static_cast<unsigned char>(text[end]) & 0xC0) == 0x80) ++end;
        // Bytes of the form 10xxxxxx continue a UTF-8 character, so "é", the bytes C3 A9, goes out
        // as one event and is not torn apart.
        event.Text = text.substr(i, end - i);
        Input::Feed(event);
        i = end;
    }
    run.Frame();
}

// ---- Eyes

std::vector<VisibleText> Player::Texts() { return VisibleTexts(); }

bool Player::Sees(std::string_view part)
{
    return std::ranges::any_of(VisibleTexts(),
                               [&](const VisibleText& text) { return text.Text.find(part) != std::string::npos; });
}

void Player::Press(std::string_view caption, int number)
{
    // Pages that a component draws itself come last and lie above all documents.
    std::vector<VisibleText> inDocuments;
    for (const UiDocument* document : UiDocument::FrontToBack())
        if (document->IsActive()) document->CollectTexts(inDocuments);

    const std::vector<VisibleText> texts = VisibleTexts();
    int found = 0;
    for (std::size_t i = 0; i < texts.size(); ++i)
    {
        const VisibleText& text = texts[i];
        if (!text.IsControl() || !text.IsEnabled || text.Text.find(caption) == std::string::npos) continue;
        // Of inDocuments just the size counts: a text with a lower index comes from a document and
        // may be covered by another one. Both lists must therefore be taken without a frame in
        // between.
        if (i < inDocuments.size() && !IsWithinReach(text)) continue;
        if (++found == number) return Tap(Middle(text.Control));
    }
    throw std::runtime_error(found == 0 ? "no control that can be pressed says \"" + std::string(caption) + "\""
                                        : "only " + std::to_string(found) + " controls say so");
}

std::optional<Player::Point> Player::Sight(const Vector3& place)
{
    const Camera* camera = Camera::Main();
    if (!camera) throw std::runtime_error("there is no camera");
    const Vector3 point = camera->ToScreen(place);
    const Vector2 pixel(point.x, point.y);
    const Rect screen{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    // A place behind the camera also gets screen coordinates, but its depth is not positive.
    if (point.z <= 0 || !screen.Contains(pixel)) return {};
    for (const UiDocument* document : UiDocument::FrontToBack())
        if (document->IsActive() && document->Pick(document->PointAt(pixel))) return {};
    // The game's interface also keeps the space around its buttons.
    const Vantreth::VantrethGame* game = Vantreth::VantrethGame::Instance();
    if (game && game->Hud && game->Hud->IsPointerOverUi(pixel.x, pixel.y)) return {};
    // The camera counts y from the bottom; Tap and the other hands expect it from the top.
    return Turned(pixel);
}
