/*
 * Boots a whole game on an offscreen display and judges it by the pixels it draws: whether labels
 * stay on their plates and whether a resident can be seen. The tests place the camera and their
 * figures, let game time pass, read a picture and probe it where the camera says a point must be.
 * Screen points count y from the bottom while picture rows count from the top, so probes turn y
 * round. Residents are recognised by their red shirts. The same pictures can be saved for a person
 * to look at.
 */
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/input/WorldInputController.h"
#include "game/residents/ColonyResidents.h"
#include "game/save/VantrethSaveService.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/DensestWood.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

using namespace Vantreth;
using Pulse = ContextualOrderPulse;

namespace
{
// The real colony, drawn. Set VANTRETH_PICTURES to a folder to see what the test sees.
struct OrderPicturesTest : testing::Test, PlayedGame
{
    // The order matters: the display is open before the game is built, and the record is saved
    // before the boot that is to start from it. The fixed seed gives the same land each time,
    // which the tile numbers in the tests depend on.
    OrderPicturesTest()
    {
        Display::Open(DisplayMode::Offscreen, 1280, 720);
        Display::DrawOnlyWhenRead(true);
        VantrethSaveData record;
        record.Seed = 12345;
        // Nobody can be selected before the welcome.
        record.TutorialStage = BeginnerTutorialSystem::CompleteStage;
        VantrethSaveService::Save(record);
        Game = &SmallColony::CreateRoot();
        SmallColony::Boot(*Game);
        Play(1);
        // The HUD would cover the world in the pictures. Its object is switched off, yet the tests
        // still call it to select residents.
        Game->Hud->Object().SetActive(false);
    }
    // The game goes first, with a frame for it while the display is still open. The drawing mode
    // is shared by the whole program, so it is set back for tests that follow.
    ~OrderPicturesTest() override
    {
        Game->Object().Destroy();
        Frame();
        Display::DrawOnlyWhenRead(false);
        Display::Close();
    }

    // Runs a frame before reading, so the picture shows the latest state of the game.
    Picture Look()
    {
        Frame();
        return Display::Read();
    }
    static void Keep(const Picture& picture, const std::string& name)
    {
        // Without the variable nothing is written, and the checks do not depend on it.
        if (const char* folder = std::getenv("VANTRETH_PICTURES"))
            picture.Save(std::string(folder) + "/" + name + ".png");
    }

    void LookAt(const Vector3& position, float zoom)
    {
        Game->CameraController->SetWorldFrame(position, zoom, 45);
        Frame();
    }
    static Vector2 OnScreen(const Vector3& point) { return Vector2(Camera::Main()->ToScreen(point)); }

    // Somebody in red.
    SettlerAgent& AddFigure(const std::string& name, const Vector3& position)
    {
        // The newcomer is taken from the end of the list, so this holds as long as the recruiting
        // succeeds; the message that would explain a refusal is not looked at.
        std::string message;
        Game->Residents->RecruitVisitor(1, name, 5, 50, position, message);
        return *Game->Settlers().back();
    }

    // Below the light stripe, whether it stands or sits.
    static Vector3 ShirtOf(const SettlerAgent& resident)
    {
        // Takes the middle of the torso's drawn bounds, which follow the body as its pose changes,
        // and goes 0.06 down from there.
        return resident.Object().Find("Human Torso")->Get<MeshRenderer>()->Bounds().Center() - Vector3(0, 0.06f, 0);
    }

    VantrethGame* Game = nullptr;
};

// Cuts of many pictures in one.
struct Sheet
{
    static constexpr int Columns = 4;

    explicit Sheet(std::size_t count)
    {
        // Rows are rounded up: 14 cuts need (14 + 3) / 4 = 4 rows, a sheet of 1280 x 960. Pixels
        // have four bytes and start at zero, so places left over stay empty.
        Whole.Width = Columns * CutWidth;
        Whole.Height = (static_cast<int>(count) + Columns - 1) / Columns * CutHeight;
        Whole.Pixels.resize(static_cast<std::size_t>(Whole.Width * Whole.Height * 4));
    }
    // From the bottom left of the picture.
    void Add(const Picture& picture, const Vector2& center)
    {
        // Near an edge the cut is pushed inwards instead of shrinking: a centre at x = 100 would
        // start at -60 and starts at 0. The picture must be at least as large as one cut.
        const int left = std::clamp(static_cast<int>(center.x) - CutWidth / 2, 0, picture.Width - CutWidth);
        const int top =
            std::clamp(picture.Height - static_cast<int>(center.y) - CutHeight / 2, 0, picture.Height - CutHeight);
        // Copies row by row, as both pictures store whole lines one after another. With five cuts
        // already there, the next goes to column 1 of row 1, that is to x = 320 and y = 240.
        for (int y = 0; y < CutHeight; ++y)
            std::copy_n(&picture.Pixels[static_cast<std::size_t>(((top + y) * picture.Width + left) * 4)], CutWidth * 4,
                        &Whole.Pixels[static_cast<std::size_t>(
                            ((added / Columns * CutHeight + y) * Whole.Width + added % Columns * CutWidth) * 4)]);
        // The sheet does not grow, so no more cuts may be added than its constructor was told of.
        ++added;
    }

    Picture Whole;

private:
    static constexpr int CutWidth = 320, CutHeight = 240;
    int added = 0;
};
}

TEST_F(OrderPicturesTest, EveryLabelStaysOnItsPlateNearAndFar)
{
    // Relies on the seeded land: these two tiles must carry a tree and a stone, as their resources
    // are used unchecked.
    SceneObject& tree = Game->World->GetTile({33, 30})->Resource()->Object();
    SceneObject& stone = Game->World->GetTile({27, 30})->Resource()->Object();
    SceneObject& ground = Game->World->GetTile({30, 30})->Object();
    SceneObject& inWood = DensestWood(*Game->World).Object();
    SceneObject& resident = AddFigure("Mira", Game->World->GetStandingPosition({30, 28})).Object();
    struct Case
    {
        SceneObject& Target;
        ContextualOrderKind Order;
        const char* Text;
        float Height;
        bool IsGuide = false;
    };
    using Kind = ContextualOrderKind;
    const Case cases[] = {
        {ground, Kind::Move, "MOVE HERE", 0.95f},
        {tree, Kind::Work, "WOOD DUTY", 2.25f},
        {stone, Kind::Work, "STONE DUTY", 1.2f},
        {ground, Kind::Work, "BUILD ORDER", 1.25f},
        {ground, Kind::Hunt, "HUNT ORDER", 1.25f},
        {ground, Kind::Hunt, "COLLECT GAME", 1.25f},
        {tree, Kind::Blocked, "STORAGE NEEDED", 2.25f},
        {ground, Kind::Blocked, "NO ROUTE", 1.25f},
        {stone, Kind::Blocked, "ORDER BLOCKED", 1.25f},
        {ground, Kind::Blocked, "SELECT RESIDENT", 1.25f},
        {tree, Kind::Work, "tap tree", 2.25f, true},
        {ground, Kind::Hunt, "hunt in progress", 1.25f, true},
        // Behind many crowns.
        {inWood, Kind::Move, "MOVE HERE", 0.95f},
        {inWood, Kind::Work, "WOOD DUTY", 2.25f},
    };

    // From close by to far away, because label and plate are checked for size on the screen, not
    // in the world.
    for (const float zoom : {2.5f, 7.15f, 16.0f})
    {
        Sheet sheet(std::size(cases));
        for (const Case& test : cases)
        {
            LookAt(test.Target.Position(), zoom);
            (test.IsGuide ? Pulse::ShowGuide : Pulse::ShowLabeledConfirmation)(&test.Target, test.Order, &resident,
                                                                               test.Text, test.Height);
            // Lets the label finish appearing before it is judged.
            Play(0.4);
            const Picture picture = Look();
            ASSERT_FALSE(picture.IsEmpty());

            // Letters are light, the plate is dark: its sides are free but for a mote that drifts by.
            const SceneObject& plate = *Scene::Find("Guide Target Label Back");
            const Vector2 center = OnScreen(plate.Position());
            // Half the plate in pixels, from its middle to its corner, drawn in a little so that
            // the probes stay clear of the blurred rim. The plate is larger on the screen at zoom
            // 2.5, and so is the margin.
            const Vector2 side =
                OnScreen(plate.World().Point({0.5f, 0.5f, 0})) - center - Vector2(zoom > 5 ? 1.5f : 2.5f);
            const auto isLight = [&](float x, float y) {
                // Green alone tells letters from plate; the line turns y round for the picture.
                return picture.At(static_cast<int>(center.x + x), picture.Height - static_cast<int>(center.y + y)).G >
                       90;
            };
            // "light" counts bright pixels in the two outermost columns, where letters that run
            // over would show. "letters" counts those in between and proves that the text is drawn
            // at all, even behind the crowns.
            int light = 0, letters = 0;
            for (float y = -side.y; y <= side.y; ++y)
            {
                for (const float x : {-side.x, side.x}) light += isLight(x, y);
                for (float x = 1 - side.x; x < side.x; ++x) letters += isLight(x, y);
            }
            EXPECT_LE(light, 2) << test.Text << " at zoom " << zoom;
            EXPECT_GT(letters, 50) << test.Text << " at zoom " << zoom;
            // The cut is centred 60 pixels below the plate, so that the target is in it as well.
            sheet.Add(picture, center - Vector2(0, 60));
        }
        // The name keeps the whole part of the zoom: 2.5 gives "orders-2".
        Keep(sheet.Whole, "orders-" + std::to_string(static_cast<int>(zoom)));
    }

    // Lines up five short answers on a diagonal, from (-2, 2) to (2, -2) around the tile. Nothing
    // is asserted here; the picture is for the eye.
    LookAt(ground.Position(), 2.5f);
    for (int kind = 0; kind < 5; ++kind)
        Pulse::Show(ground.Position() + Vector3(static_cast<float>(kind - 2), 0, static_cast<float>(2 - kind)),
                    ContextualOrderKind{kind}, resident.Position());
    Play(0.3);
    Keep(Look(), "order-answers");
}

TEST_F(OrderPicturesTest, ACloseUpShowsItsResidentInTheWoodAndAtTheCoast)
{
    const std::pair<const char*, const WorldTile*> cases[] = {{"wood", &DensestWood(*Game->World)},
                                                              {"coast", &FarthestShore(*Game->World)}};
    for (const auto& [name, tile] : cases)
    {
        SettlerAgent& resident = AddFigure(name, tile->Object().Position() + Vector3(0.45f, 0, 0.45f));
        // This size of 7 is what the camera must come back to at the end of the round.
        LookAt(tile->Object().Position(), 7);
        Game->Hud->SelectSettler(&resident);
        Game->Inspection->FocusCameraOn(&resident);
        const auto look = [&](const char* moment) {
            const Picture picture = Look();
            Keep(picture, std::string("close-up-") + name + "-" + moment);
            const Vector2 body = OnScreen(ShirtOf(resident));
            // The picture is 1280 wide, so 640 is its middle: the close-up has to hold the
            // resident there.
            EXPECT_NEAR(body.x, 640, 30) << name;
            const PackedColor color = picture.At(static_cast<int>(body.x), picture.Height - static_cast<int>(body.y));
            // Red must be more than twice the green. Leaves or ground in front of the shirt would
            // not pass, so this proves that the body is really visible.
            EXPECT_GT(color.R, 2 * color.G) << name << ", " << moment;
        };
        Play(2);
        look("near");
        // A tap on the resident itself must not end the close-up.
        Game->WorldInput->Tap(OnScreen(resident.Object().Position() + Vector3(0, 0.55f, 0)));
        Play(1);
        look("tapped");
        // A moderate step outwards keeps the close-up and shows more around the resident; the
        // stronger one below leaves it. The second round needs that too, as it starts from the
        // normal view.
        Game->CameraController->Zoom(-0.5f);
        Play(1);
        look("wide");
        Game->CameraController->Zoom(-0.9f);
        Play(2);
        Keep(Look(), std::string("close-up-") + name + "-left");
        EXPECT_EQ(Camera::Main()->Size, 7);
    }
}

TEST_F(OrderPicturesTest, AResidentCanBeSeenBehindATreeAndInACloseUp)
{
    const Vector3 tree = Game->World->GetTile({33, 30})->Resource()->Object().Position();
    // Stands half a unit behind the tree in x and z, near enough for the crown to cover the shirt.
    SettlerAgent& resident = AddFigure("Mira", tree + Vector3(0.5f, 0, 0.5f));
    LookAt(tree, 5);
    const auto isSeen = [&](const char* name) {
        const Picture picture = Look();
        Keep(picture, name);
        const Vector2 body = OnScreen(ShirtOf(resident));
        const PackedColor color = picture.At(static_cast<int>(body.x), picture.Height - static_cast<int>(body.y));
        // A red of 180 with a green of 60 passes, 180 against 120; a leaf with 60 and 110 does
        // not.
        return color.R > 2 * color.G;
    };

    // Must fail at first, or the later checks would prove nothing about being seen through the
    // tree.
    EXPECT_FALSE(isSeen("resident-hidden"));
    Game->Hud->SelectSettler(&resident);
    Play(0.3);
    EXPECT_TRUE(isSeen("resident-selected"));
    Game->Inspection->FocusCameraOn(&resident);
    Play(0.5);
    // Looks half a second after the start as well, so that the resident does not vanish while the
    // camera is still on its way.
    EXPECT_TRUE(isSeen("resident-close-up-begins"));
    Play(2);
    EXPECT_TRUE(isSeen("resident-close-up"));
    // Both selection and close-up can reveal the resident, so both are ended before the tree may
    // hide it again.
    Game->Hud->SelectSettler(nullptr);
    Game->Inspection->ExitFocusedInspectionToWorld();
    Play(2);
    EXPECT_FALSE(isSeen("resident-after-close-up"));
}
