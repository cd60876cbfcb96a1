/*
 * Turns the words of a script into touches, mouse events and keys. Most commands leave the gesture
 * to play.Hands; UseButton and UseFinger instead send a single event through Feed, so that other
 * commands can run between down and up. Commands for the world first ask ColonyPlayer::SightOf for
 * a point on the screen and fail if it has none. Reading a word uses it up, so a handler must read
 * in the order that its row in the table names them.
 */
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/drive/Commands.h"
#include "tests/drive/play/ColonyPlayer.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// ---- On the screen

Answer Tap(Play& play)
{
    play.Hands.Tap(play.Words.Point());
    return {};
}

Answer Double(Play& play)
{
    // The point is read once and used twice; reading it again would take the next words.
    const Player::Point point = play.Words.Point();
    play.Hands.Tap(point);
    play.Hands.Tap(point);
    return {};
}

Answer Hold(Play& play)
{
    // Read on a line of its own: the order in which the arguments of one call are worked out is
    // not fixed, and point and seconds could change places.
    const Player::Point point = play.Words.Point();
    play.Hands.Hold(point, play.Words.Seconds());
    return {};
}

Player::Point NextControl(Play& play)
{
    const std::string caption = play.Words.Text();
    const int number = play.Words.HasMore() ? play.Words.Whole() : 1;
    std::optional<Player::Point> point;
    // The control may still be on its way, so frames are played for up to SecondsBetweenPresses.
    // The condition itself stores the point, which is thus from the moment the wait ended. When it
    // fails, CanPress tells too few matches from none.
    if (!play.Run.Until([&] { return (point = Player::FindControl(caption, number)).has_value(); },
                        Player::SecondsBetweenPresses))
        Fail(Player::CanPress(caption) ? "fewer than " + std::to_string(number) + " controls say so"
                                       : "no control that can be pressed says \"" + caption + "\"");
    return *point;
}

Answer Press(Play& play)
{
    play.Hands.Tap(NextControl(play));
    return {};
}

Answer PressTwice(Play& play)
{
    // Looked up only once: the second tap goes to the same place even if the first has changed the
    // screen.
    const Player::Point point = NextControl(play);
    for (int i = 0; i < 2; ++i) play.Hands.Tap(point);
    return {};
}

// Answers with what it was, for whoever looks for the one that has upset the game.
Answer PressAny(Play& play)
{
    const std::vector<Player::Point> points = Player::FindControls("");
    const int number = play.Words.Whole();
    if (number < 1) Fail("they are counted from 1");
    // Must stand before the remainder below, which cannot be taken by 0. An empty screen is an
    // answer here and no failure, so a run of random presses can go on.
    if (points.empty()) return {"nothing can be pressed", {}};
    // Counted round: with 5 controls, number 7 gives (7 - 1) % 5 = 1, the second one. Numbers
    // below 1 were refused above because they would wrap to a huge index.
    const Player::Point point = points[static_cast<std::size_t>(number - 1) % points.size()];
    // Found before the tap, which may change the screen. The default stays where no control with a
    // caption covers the point; if several do, the last one is named.
    std::string caption = "a field";
    for (const VisibleText& text : Player::Texts())
        if (text.IsControl() && text.Control.Contains(point) && !text.Text.empty()) caption = text.Text;
    play.Hands.Tap(point);
    // The text is typed only if the tap has given a field the focus; on a button it is left
    // unread.
    if (play.Words.HasMore() && Input::IsTyping()) play.Hands.Type(play.Words.Text());
    return {AsRow(caption), {}};
}

Answer Drag(Play& play)
{
    // Declarations in one statement are worked out from left to right, so the first point is the
    // start and the second the end.
    const Player::Point from = play.Words.Point(), to = play.Words.Point();
    play.Hands.Drag(from, to, play.Words.Seconds());
    return {};
}

Answer DragView(Play& play)
{
    const Player::Point from = play.Words.Point(), to = play.Words.Point();
    play.Hands.DragView(from, to, play.Words.Seconds());
    return {};
}

Answer PointAt(Play& play)
{
    play.Hands.Move(play.Words.Point(), InputEvent::Mouse);
    return {};
}

Answer Pinch(Play& play)
{
    const double factor = play.Words.Number();
    // The factor is a ratio: above 1 the fingers move apart, below 1 together, and 0 or less has
    // no meaning.
    if (factor <= 0) Fail("the factor must be above 0");
    play.Hands.Pinch(factor, play.Words.Seconds());
    return {};
}

Answer Wheel(Play& play)
{
    const double notches = play.Words.Number();
    play.Hands.Wheel(notches, play.Words.Point());
    return {};
}

Answer PressKey(Play& play)
{
    const Key key = KeyByName(play.Words.Text());
    if (key == Key::None) Fail("there is no such key");
    bool control = false, shift = false;
    double seconds = 0;
    while (play.Words.HasMore())
    {
        // The extras may come in any order. "for" takes the following word as well, so "for 2"
        // counts as one extra.
        const std::string& word = play.Words.Text();
        if (word == "control") control = true;
        else if (word == "shift") shift = true;
        else if (word == "for") seconds = play.Words.Seconds();
        else Fail("a key can only be pressed with control or shift");
    }
    // Without "for" the seconds stay 0, which means a single press.
    if (seconds > 0) play.Hands.HoldKey(key, seconds);
    else play.Hands.PressKey(key, control, shift);
    return {};
}

Answer Feed(Play& play, InputEvent event, Player::Point point)
{
    // Scripts count from the top, input events from the bottom: on a screen 720 high, y = 100
    // becomes 620.
    event.Position = Vector2(point.x, static_cast<float>(Screen::Height()) - point.y);
    Input::Feed(event);
    // One frame lets the game take in this event before the next command sends another.
    play.Run.Frame();
    return {};
}

// One half of a click, for whatever may come between.
Answer UseButton(Play& play)
{
    const std::string name = play.Words.Text(), way = play.Words.Text();
    // Both words are checked here, so that the choices below can treat whatever is left as "up"
    // and "left".
    if ((name != "left" && name != "right" && name != "middle") || (way != "down" && way != "up"))
        Fail("left, right or middle can go down or up");
    InputEvent event;
    event.Kind = way == "down" ? InputKind::Press : InputKind::Release;
    event.Button = name == "right" ? MouseButton::Right : name == "middle" ? MouseButton::Middle : MouseButton::Left;
    return Feed(play, event, play.Words.Point());
}

// One part of a drag, for whatever may come between.
Answer UseFinger(Play& play)
{
    const std::string way = play.Words.Text();
    if (way != "down" && way != "to" && way != "up") Fail("a finger can go down, to a place or up");
    InputEvent event;
    event.Kind = way == "down" ? InputKind::Press : way == "to" ? InputKind::Move : InputKind::Release;
    // The place comes before the finger's number in the script, so it must be read first.
    const Player::Point point = play.Words.Point();
    // Without a number it is finger 0. A gesture has to name the same finger in its down, to and
    // up, and a second finger needs another number.
    event.Finger = play.Words.HasMore() ? play.Words.Whole() : 0;
    if (event.Finger < 0) Fail("fingers are counted from 0");
    return Feed(play, event, point);
}

Answer Type(Play& play)
{
    play.Hands.Type(play.Words.Text());
    return {};
}

// ---- In the world

void TapPlace(Play& play, const Vector3& place)
{
    // There is no point if the place cannot be reached on the screen as the view stands; the view
    // is not moved for it.
    const std::optional<Player::Point> point = ColonyPlayer::SightOf(place);
    if (!point) Fail("it cannot be touched from here");
    play.Hands.Tap(*point);
}

Answer TapTile(Play& play)
{
    const VantrethGame& game = OpenColony();
    const int x = play.Words.Whole(), z = play.Words.Whole();
    const WorldTile* tile = game.World->GetTile({x, z});
    // The numbers come straight from the script and may lie outside the map, so the tile has to be
    // tested before its object is used.
    if (!tile) Fail("the map has no such tile");
    TapPlace(play, tile->Object().Position());
    return {};
}

Answer TapResident(Play& play)
{
    TapPlace(play, ResidentNamed(play.Words.Text()).InteractionPresentationWorldPosition());
    return {};
}

Answer TapObject(Play& play)
{
    const std::string name = play.Words.Text();
    // Of many the first in reach. The beginning of a name is enough where none is just so: trees are numbered.
    const SceneObject* whole = Scene::Find(name);
    std::vector<const SceneObject*> objects;
    // A group has no component of its own.
    if (whole && whole->IsActive()) objects.push_back(whole);
    // Objects are reached through their components, so one with several is listed several times.
    // That does no harm, as the search below stops at the first that can be touched.
    for (const Component* component : Scene::All<Component>())
    {
        const SceneObject& object = component->Object();
        if (whole ? object.Name() == name : object.Name().starts_with(name)) objects.push_back(&object);
    }
    for (const SceneObject* object : objects)
    {
        const std::optional<Player::Point> point = ColonyPlayer::SightOf(*object);
        if (!point) continue;
        play.Hands.Tap(*point);
        return {};
    }
    // Reached only when nothing was tapped: either no name matched, or no match had a point on the
    // screen.
    Fail(objects.empty() ? "there is no such object" : "it cannot be touched from here");
}

Answer TapGuided(Play& play)
{
    SceneObject* target = nullptr;
    ContextualOrderKind kind{};
    // Fills in target and kind together; only the target is needed here, and it is valid only if
    // the call says yes.
    if (!ContextualOrderPulse::TryGetActiveGuideTarget(target, kind)) Fail("the guide points at nothing");
    const std::optional<Player::Point> point = ColonyPlayer::SightOf(*target);
    if (!point) Fail("it cannot be touched from here");
    play.Hands.Tap(*point);
    return {};
}

constexpr Command Rows[] = {
    {"tap", "X Y", "touches the screen, in pixels from the top left corner", Tap},
    {"double", "X Y", "touches it twice", Double},
    {"hold", "X Y SECONDS", "touches it for so long", Hold},
    {"press", "\"TEXT\" [N]", "taps the N-th control whose caption contains TEXT", Press},
    {"twice", "\"TEXT\" [N]", "taps it twice, as some do with every button", PressTwice},
    {"any", "N [\"TEXT\"]", "taps the N-th control of all, counted round, and types TEXT if that is a field", PressAny},
    {"tile", "X Z", "taps a tile of the map", TapTile},
    {"resident", "\"NAME\"", "taps a resident", TapResident},
    {"object", "\"NAME\"", "taps an object of the scene whose name is or begins like this", TapObject},
    {"guided", "", "taps what the guide points at in the world", TapGuided},
    {"drag", "X1 Y1 X2 Y2 SECONDS", "draws a finger over the screen", Drag},
    {"point", "X Y", "moves the mouse there", PointAt},
    {"pan", "X1 Y1 X2 Y2 SECONDS", "draws the view along with the mouse's right button", DragView},
    {"pinch", "FACTOR SECONDS", "moves two fingers apart, or together below 1", Pinch},
    {"wheel", "NOTCHES X Y", "turns the mouse's wheel there", Wheel},
    {"button", "left|right|middle down|up X Y", "presses a button of the mouse, or lets it go", UseButton},
    {"finger", "down|to|up X Y [N]", "puts a finger down, moves it there, or lifts it; others have other numbers",
     UseFinger},
    {"key", "NAME [control] [shift] [for SECONDS]", "presses a key", PressKey},
    {"type", "\"TEXT\"", "types into the field that has the focus", Type},
};
const TablePart<Command> hands("Hands", Rows);
}
