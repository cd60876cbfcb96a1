#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/visitors/VisitorAgent.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

#include <random>
#include <utility>

// Taps on a real town, with the interface before it.
namespace Vantreth
{
namespace
{
struct TownTapsTest : testing::Test, PlayedPages
{
    static constexpr float UsualView = VantrethCameraController::EstablishedWorldZoom;
    static constexpr float WidestView = VantrethCameraController::MaximumZoom;

    void LookAt(const Vector3& place, float zoom)
    {
        Game->CameraController->SetWorldFrame(place, zoom, 45);
        Frames();
    }
    static Point OnScreen(const Vector3& place)
    {
        const Vector3 position = Camera::Main()->ToScreen(place);
        return {position.x, static_cast<float>(Screen::Height()) - position.y};
    }
    // Where the ground lies that is seen there.
    static Vector3 GroundAt(Point point)
    {
        const Ray ray = Camera::Main()->ScreenRay({point.x, static_cast<float>(Screen::Height()) - point.y});
        return ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y);
    }
    void Click(Point point, int finger)
    {
        Player::Touch(point, finger);
        Lift(point, finger);
    }
};

// Beside the guarded square the town takes the tap, on its corners neither did.
TEST_F(TownTapsTest, TheWholeGuardedSquareMeansWhomTheFirstTapSelected)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    ada.SetUpdating(false);
    for (const int finger : {0, InputEvent::Mouse})
        for (const Vector2& aside :
             {Vector2(0, 0), Vector2(29, 29), Vector2(-29, 29), Vector2(29, -29), Vector2(-40, 0)})
        {
            LookAt(ada.Object().Position(), UsualView);
            const Point place = OnScreen(ada.InteractionPresentationWorldPosition());
            Click(place, finger);
            ASSERT_EQ(hud.SelectedSettler(), &ada);
            Click(place + aside, finger);
            EXPECT_TRUE(hud.IsSelectedResidentInspectionActive()) << finger << ": " << aside.x << ' ' << aside.y;
            Game->Inspection->ExitFocusedInspectionToWorld();
            hud.SelectSettler(nullptr);
            Play(2);
        }
}

TEST_F(TownTapsTest, WhoeverDrawsTheMapBetweenTwoTapsMeansNoCloseUp)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& ada = Resident(0);
    ada.SetUpdating(false);
    for (const bool hasMouse : {false, true})
    {
        HasMouse = hasMouse;
        LookAt(ada.Object().Position(), UsualView);
        const Point place = OnScreen(ada.InteractionPresentationWorldPosition());
        Tap(place);
        ASSERT_EQ(hud.SelectedSettler(), &ada);
        Drag(place, place + Point(0, 150), 0.1);
        Tap(place);
        EXPECT_FALSE(hud.IsSelectedResidentInspectionActive()) << hasMouse;
        hud.SelectSettler(nullptr);
        Play(1);
    }
}

// The page has closed, and the land lies below the finger.
TEST_F(TownTapsTest, ASecondTapThatSlipsLeavesTheCloseUpButWhoeverDrawsEndsIt)
{
    VantrethHud& hud = OpenHud();
    for (const bool hasMouse : {false, true})
    {
        HasMouse = hasMouse;
        hud.Open(HudOverlay::ResidentRoster);
        Play(1);
        const Point button = *FindControl("SELECT / COMMAND");
        Tap(button);
        Play(0.2);
        Drag(button, button + Point(25, 0), 0.1);
        EXPECT_TRUE(hud.IsSelectedResidentInspectionActive()) << hasMouse;
        Drag(button, button + Point(100, 0), 0.1);
        EXPECT_FALSE(hud.IsSelectedResidentInspectionActive()) << hasMouse;
        hud.SelectSettler(nullptr);
        Play(1);
    }
}

TEST_F(TownTapsTest, ADoubleTapOnAHouseMovesNothing)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    const Vector3 house = Building(0).Object().Position();
    LookAt(house, UsualView);
    hud.SelectBuilding(&Building(0));
    Play(0.3);
    const Rect button = Find("MOVE\n")->Control;
    const Point underMove(button.X + button.Width / 2, button.Y + button.Height / 2);
    // So far down that its card opens under the finger.
    const Vector3 focus = house + house - GroundAt(underMove);
    for (const int finger : {0, InputEvent::Mouse})
    {
        hud.SelectBuilding(nullptr);
        Play(0.6);
        LookAt(focus, UsualView);
        for (int i = 0; i < 2; ++i)
        {
            Click(underMove, finger);
            EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
            Play(0.3);
        }
        EXPECT_FALSE(Game->Buildings->MovingBuilding()) << finger;
    }
}

TEST_F(TownTapsTest, WhoeverHasJustTappedAHouseCanDrawTheMapFromThere)
{
    Build(BuildingKind::Shelter, {30, 26});
    Build(BuildingKind::Well, {30, 32});
    VantrethHud& hud = OpenHud();
    const Vector3 house = Building(0).Object().Position();
    const auto focus = [] { return Camera::Main()->Object().Position(); };
    for (const bool hasMouse : {false, true})
        for (const double pause : {0.1, 0.2, 0.4})
        {
            SCOPED_TRACE(testing::Message() << hasMouse << ' ' << pause);
            HasMouse = hasMouse;
            hud.SelectBuilding(nullptr);
            Play(1);
            LookAt(house, UsualView);
            const Point point = OnScreen(house);
            Tap(point);
            ASSERT_EQ(hud.SelectedBuilding(), &Building(0));
            for (const float way : {120, -120, 40})
            {
                Play(pause);
                const Vector3 before = focus();
                Drag(point, point + Point(way, 0), 0.1);
                EXPECT_GT(glm::length(focus() - before), std::abs(way) * 0.01f) << way;
            }
            // Then the next tap there counts, whatever lies there now.
            LookAt(house, UsualView);
            Drag(point, point + point - OnScreen(Building(1).Object().Position()), 0.1);
            Tap(point);
            EXPECT_EQ(hud.SelectedBuilding(), &Building(1));
        }

    // So do two fingers and the wheel.
    for (const bool hasWheel : {false, true})
    {
        hud.SelectBuilding(nullptr);
        Play(1);
        LookAt(house, UsualView);
        const Point point = OnScreen(house);
        Click(point, hasWheel ? InputEvent::Mouse : 0);
        if (hasWheel) Wheel(1, point);
        else
        {
            Player::Touch(point);
            Player::Touch(point + Point(60, 0), 1);
            Move(point + Point(120, 0), 1);
            Lift(point + Point(120, 0), 1);
            Lift(point);
        }
        EXPECT_LT(Camera::Main()->Size, UsualView - 0.5f) << hasWheel;
    }
}

TEST_F(TownTapsTest, ADoubleTapOnACardOfTheBuildMenuPlacesNothingButALineCanBeDrawnFromThere)
{
    OpenHud();
    SetStock(ResourceKind::Wood, 100);
    SetStock(ResourceKind::Stone, 100);
    const auto& buildings = Game->Buildings->PlacedBuildings();
    for (const bool hasMouse : {false, true})
        for (const float slip : {0, 25})
        {
            SCOPED_TRACE(testing::Message() << hasMouse << ' ' << slip);
            HasMouse = hasMouse;
            Press("BUILD");
            Play(1);
            const Point card = *FindControl("WATER WELL");
            Tap(card);
            ASSERT_TRUE(Game->Buildings->SelectedBuilding());
            Play(0.2);
            Drag(card, card + Point(slip, 0), 0.1);
            EXPECT_TRUE(Game->Buildings->SelectedBuilding());
            EXPECT_TRUE(buildings.empty());
            Game->Buildings->Cancel();
            Play(0.6);
        }

    Press("BUILD");
    Play(1);
    Press("DEFENSE");
    Play(1);
    const Point card = *FindControl("WOODEN WALL");
    Tap(card);
    Drag(card, card + Point(200, 0), 0.2);
    EXPECT_GT(buildings.size(), 2u);
}

TEST_F(TownTapsTest, QuickTapsSetOneWallAfterTheOther)
{
    OpenHud();
    SetStock(ResourceKind::Wood, 200);
    const auto count = [this] { return Game->Buildings->PlacedBuildings().size(); };
    const auto place = [this](GridPosition tile) { return OnScreen(Game->World->GetStandingPosition(tile)); };
    const struct
    {
        float Zoom;
        int Finger;
        int Row;
    } cases[] = {{UsualView, 0, 22}, {WidestView, 0, 28}, {UsualView, InputEvent::Mouse, 34}};
    for (const auto& [zoom, finger, row] : cases)
    {
        std::size_t expected = count();
        LookAt(Game->World->GetStandingPosition({30, row + 1}), zoom);
        Game->Buildings->Select(BuildingKind::WoodenWall);
        for (int x = 28; x < 33; ++x)
            for (const double pause : {0.4, 0.0})
            {
                Click(place({x, row}), finger);
                Play(pause);
            }
        EXPECT_EQ(count(), expected += 5) << row << ": each double tap counts once";

        // The last of them begins a line.
        Player::Touch(place({32, row}), finger);
        Move(place({32, row + 3}), finger);
        Lift(place({32, row + 3}), finger);
        EXPECT_EQ(count(), expected += 3) << row;
        Game->Buildings->Cancel();
    }
}

// The child lives behind it.
TEST_F(TownTapsTest, TheFamilysHouseCanBeTappedAndSoCanTheChild)
{
    Build(BuildingKind::Shelter, {30, 26});
    Record.FamilyStage = FamilyLifeStage::Baby;
    Record.FamilyStageStartedUnix = Record.ChildLastNeedsUnix = Clock.UtcSeconds();
    Record.FamilyNextStageUnix = Clock.UtcSeconds() + 1800;
    Record.ChildName = "Lyra";
    Record.ChildNameConfirmed = true;
    VantrethHud& hud = OpenHud();
    const Vector3 house = Building(0).Object().Position();
    const Vector3 child = Game->Family->YoungResidentTransform()->Position() + Vector3(0, 0.5f, 0);
    for (const float zoom : {UsualView, 12.0f, WidestView})
    {
        int met = 0;
        for (float x = -0.4f; x <= 0.4f; x += 0.2f)
            for (float y = 0.1f; y <= 1.0f; y += 0.15f)
            {
                LookAt(house, zoom);
                Tap(OnScreen(house + Camera::Main()->Object().Right() * x + Vector3(0, y, 0)));
                if (hud.SelectedBuilding()) ++met;
                hud.SelectBuilding(nullptr);
                hud.Close(HudOverlay::Family);
                Play(0.6);
            }
        EXPECT_GT(met, 30) << "of 35 at " << zoom;
        LookAt(house, zoom);
        Tap(OnScreen(child));
        EXPECT_TRUE(hud.IsOpen(HudOverlay::Family)) << zoom;
        hud.Close(HudOverlay::Family);
        Play(0.6);
    }

    // Two taps lead back from its close-up, and the second one means nothing that lies there then.
    LookAt(house + Camera::Main()->Object().Right() * 3.0f, UsualView);
    const Point point = OnScreen(house);
    Game->Inspection->FocusCameraOn(Game->Family->YoungResidentTransform(), "Lyra");
    Play(1);
    Tap(point);
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive());
    Play(0.4);
    Tap(point);
    EXPECT_FALSE(hud.SelectedBuilding());
    Play(0.6);
    Tap(point);
    EXPECT_TRUE(hud.SelectedBuilding());
}

TEST_F(TownTapsTest, WhileOneThumbRestsOnABarTheOtherTapsAndDrawsTheLand)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    LookAt(Building(0).Object().Position(), UsualView);
    const Point house = OnScreen(Building(0).Object().Position());
    const Rect bar = Find("WOOD")->Box;
    Player::Touch({bar.X, bar.Y}, 1);
    Play(0.3);
    Tap(house);
    EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
    const Vector3 before = Camera::Main()->Object().Position();
    Drag(house, house + Point(120, 0), 0.2);
    EXPECT_GT(glm::length(Camera::Main()->Object().Position() - before), 1);
    Lift({bar.X, bar.Y}, 1);
}

TEST_F(TownTapsTest, WhileOneThumbRestsOnTheLandTheOtherTapsIt)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 100);
    SettlerAgent& ada = Resident(0);
    ada.SetUpdating(false);
    LookAt(Building(0).Object().Position(), UsualView);
    const Point house = OnScreen(Building(0).Object().Position());
    const Point thumb = OnScreen(Game->World->GetStandingPosition({32, 30}));
    const auto rest = [&] {
        Player::Touch(thumb, 1);
        Play(0.5);
    };

    // Both at once mean nothing.
    Player::Touch(thumb, 1);
    Tap(house);
    Lift(thumb, 1);
    EXPECT_FALSE(hud.SelectedBuilding());

    rest();
    Tap(house);
    EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
    // Then the thumb itself can draw.
    const Vector3 before = Camera::Main()->Object().Position();
    for (const float way : {60, 120}) Move(thumb + Point(way, 0), 1);
    EXPECT_GT(glm::length(Camera::Main()->Object().Position() - before), 1);
    Play(0.6);
    LookAt(ada.Object().Position(), UsualView);
    const Point person = OnScreen(ada.InteractionPresentationWorldPosition());
    Tap(person);
    EXPECT_EQ(hud.SelectedSettler(), &ada);
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
    Tap(person);
    Move(thumb, 1);
    EXPECT_TRUE(hud.IsSelectedResidentInspectionActive());
    said.clear();
    Lift(thumb, 1);
    EXPECT_EQ(said, "");
    Game->Inspection->ExitFocusedInspectionToWorld();
    hud.SelectSettler(nullptr);
    Play(2);

    // Each wall counts, and none is built where they zoom.
    LookAt(Game->World->GetStandingPosition({30, 32}), UsualView);
    Game->Buildings->Select(BuildingKind::WoodenWall);
    rest();
    for (int x = 28; x < 31; ++x) Tap(OnScreen(Game->World->GetStandingPosition({x, 34})));
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 4u);
    const Point apart = glm::normalize(house - thumb);
    Player::Touch(house);
    for (const float way : {10, 30, 60, 90}) Move(house + apart * way);
    Lift(house + apart * 90.0f);
    EXPECT_NEAR(Camera::Main()->Size, UsualView - 60 * 0.018f, 0.01f);
    Lift(thumb, 1);
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 4u);
}

TEST_F(TownTapsTest, AThumbThatRestsOnTheLandOrdersAndBuildsNothingWhenItIsLifted)
{
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 100);
    SetStock(ResourceKind::Stone, 100);
    SettlerAgent& ada = Resident(0);
    ada.SetUpdating(false);
    hud.SelectSettler(&ada);
    const Point land = OnScreen(Game->World->GetStandingPosition({30, 30}));
    said.clear();
    Player::Touch(land, 1);
    Press("TASKS\n");
    Lift(land, 1);
    EXPECT_EQ(said, "");

    Player::Touch(land, 1);
    Press("BUILD");
    Play(1);
    Press("WATER WELL");
    Play(0.6);
    EXPECT_TRUE(Game->Buildings->SelectedBuilding());
    Lift(land, 1);
    EXPECT_TRUE(Game->Buildings->PlacedBuildings().empty());
    Tap(land);
    EXPECT_EQ(Game->Buildings->PlacedBuildings().size(), 1u);
}

TEST_F(TownTapsTest, AThumbThatHasDrawnTheLandHoldsNoViewThatTheOtherCallsFor)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    const Point land = OnScreen(Game->World->GetStandingPosition({30, 30}));
    Player::Touch(land, 1);
    Move(land + Point(60, 0), 1);
    Press("SELECTED");
    Play(0.5);
    Move(land + Point(62, 0), 1);
    EXPECT_TRUE(hud.IsSelectedResidentInspectionActive());
    Lift(land + Point(62, 0), 1);
}

TEST_F(TownTapsTest, WithOneOfTwoFingersOnAButtonTheOtherDrawsTheLand)
{
    VantrethHud& hud = OpenHud();
    const Point places[] = {*FindControl("BUILD"), OnScreen(Game->World->GetStandingPosition({30, 30}))};
    for (const int first : {0, 1})
    {
        SCOPED_TRACE(first);
        for (const int finger : {first, 1 - first}) Player::Touch(places[finger], finger);
        const Vector3 before = Camera::Main()->Object().Position();
        for (const float way : {30, 60, 90, 120}) Move(places[1] + Point(way, 0), 1);
        EXPECT_GT(glm::length(Camera::Main()->Object().Position() - before), 1);
        Lift(places[0], 0);
        Lift(places[1] + Point(120, 0), 1);
        EXPECT_FALSE(hud.IsAnyPageOpen());
    }
}

TEST_F(TownTapsTest, HoweverFingersHaveComeAndGoneTheTownCanBeTapped)
{
    Build(BuildingKind::Shelter, {30, 26});
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 100);
    const Vector3 house = Building(0).Object().Position();
    LookAt(house, UsualView);
    const Rect bar = Find("WOOD")->Box;
    const Point places[] = {OnScreen(house),
                            OnScreen(house + Vector3(3, 0, 0)),
                            OnScreen(house - Vector3(3, 0, 0)),
                            {bar.X, bar.Y},
                            *FindControl("BUILD"),
                            {640, 360}};
    std::mt19937 random(58);
    const auto draw = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    std::optional<Point> fingers[3];
    for (int step = 0; step < 1500; ++step)
    {
        const int number = draw(3);
        std::optional<Point>& finger = fingers[number];
        if (!finger) Player::Touch(*(finger = places[draw(6)]), number);
        else if (draw(2)) Move(*finger += Point(draw(81) - 40, draw(81) - 40), number);
        else Lift(*std::exchange(finger, std::nullopt), number);
        if (draw(50) == 0) PressKey(Key::Escape);
    }
    for (int number = 0; number < 3; ++number)
        if (fingers[number]) Lift(*fingers[number], number);
    while (hud.LeaveFrontPage()) Play(0.1);
    Game->Buildings->Cancel();
    hud.SelectSettler(nullptr);
    Play(2);
    EXPECT_FALSE(Game->WorldInput->IsPlacementContactActive());
    LookAt(house, UsualView);
    Tap(OnScreen(house));
    EXPECT_EQ(hud.SelectedBuilding(), &Building(0));
}

TEST_F(TownTapsTest, ATradersCartOpensItsPageUnlessSomebodySitsInIt)
{
    for (const int x : {24, 28, 32}) Build(BuildingKind::Shelter, {x, 24});
    VantrethHud& hud = OpenHud();
    ASSERT_TRUE(Until([this] { return Game->Trade->Trader()->HasArrived(); }, 60));
    Play(2);
    const SceneObject& trader = Game->Trade->Trader()->Object();
    for (const char* part : {"Cart Chassis", "Rolled Trade Canvas", "Left Cart Wheel 1", "Right Cart Wheel 2"})
        for (const float zoom : {UsualView, WidestView})
        {
            const Vector3 place = trader.Find(part)->Position();
            LookAt(place, zoom);
            Tap(OnScreen(place));
            EXPECT_TRUE(hud.IsOpen(HudOverlay::Trade)) << part << ' ' << zoom;
            hud.Close(HudOverlay::Trade);
            Play(1);
        }

    SettlerAgent& ada = Resident(0);
    ada.SetUpdating(false);
    const Vector3 cart = trader.Find("Cart Chassis")->Position();
    ada.Object().SetPosition({cart.x, trader.Position().y, cart.z});
    Tap(OnScreen(ada.InteractionPresentationWorldPosition()));
    EXPECT_EQ(hud.SelectedSettler(), &ada);
}
}
}
