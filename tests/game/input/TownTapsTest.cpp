#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/visitors/VisitorAgent.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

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
