/*
 * Runs whole frames of the scene and checks the pictures and the drawing counts that come out. One
 * test draws a large scene and saves it to be looked at; the others share a fixture with a camera
 * straight above the origin, place a few things and look at chosen pixels. Time, the scene, the
 * surroundings and the display are shared by the whole process, so the clock is driven by hand,
 * and the scene and the clock are reset at the end.
 */
#include "engine/core/Scene.h"
#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Quality.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Rotation.h"
#include "tests/engine/draw/PictureFixture.h"
#include "tests/support/DrawingScene.h"

#include <filesystem>

using namespace Engine;

namespace
{
// Follows the system's link to the running program, so the place does not depend on the working
// directory.
std::string BesideTheProgram(const char* name)
{
    return std::filesystem::read_symlink("/proc/self/exe").parent_path() / name;
}
}

// A picture to look at: drawing-scene.png beside the test program.
TEST(DrawingSceneTest, ShowsEveryKindOfThingAtOnce)
{
    // Comes before the display opens and is read after it closes, so messages from both ends
    // count.
    LogCapture log;
    // Smoke and flames need a while to rise, but not in full size.
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 64, 36));
    ManualClock clock;
    Time::Restart(&clock);
    DrawingScene::Build();
    Quality::ShadowDistance = 36;
    const auto runFrame = [&] {
        clock.Advance(1.0 / 30);
        Application::RunFrame();
    };
    // 90 frames of a thirtieth of a second are three seconds of smoke, drawn at 64 by 36 to save
    // time.
    for (int frame = 0; frame < 90; ++frame)
    {
        runFrame();
        Display::Present();
    }
    Display::Resize(1280, 720);
    runFrame();
    const Picture picture = Display::Read();
    EXPECT_TRUE(picture.Save(BesideTheProgram("drawing-scene.png")));
    Display::Present();
    const DrawCounts counts = Display::Counts();
    EXPECT_LT(counts.Calls, 60);

    // The same moment again, drawn only because somebody looks.
    Display::DrawOnlyWhenRead(true);
    // The clock is not advanced, so the picture must be the same to the last pixel.
    Application::RunFrame();
    EXPECT_TRUE(Display::Read().Pixels == picture.Pixels);
    Display::Present();
    EXPECT_EQ(Display::Counts().Calls, counts.Calls);
    Display::DrawOnlyWhenRead(false);
    Quality::ShadowDistance = 24;
    Scene::Current().Clear();
    // Lets go of the local clock before it is destroyed.
    Time::Restart();
    Display::Close();
    for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.Text;
}

namespace
{
// Looks down at the origin from above: north is up, one unit is ten pixels.
struct SceneTest : PictureFixture
{
    // The view is ten units wide on 100 pixels, so a point at x and z lies at pixel 50 + 10x, 50 -
    // 10z: x 2 and z 3 give 70, 20. The height y does not move it.
    SceneTest() : PictureFixture(100, 100)
    {
        Time::Restart(&clock);
        SceneObject& eye = SceneObject::Create("Eye");
        eye.SetTag(Camera::MainTag);
        eye.SetLocal({0, 20, 0}, FromEuler(90, 0, 0), Vector3(1));
        camera = &eye.Add<Camera>();
        camera->Size = 5;
        camera->ClearColor = Color(0, 0, 0.5f);
        Surroundings::AmbientLight = Color::White();
        Surroundings::HasFog = false;
        for (Material* material : {&red, &green})
        {
            // Their own light alone, so that a pixel shows exactly their colour.
            material->SetColor("_EmissionColor", material->MainColor());
            material->SetFloat("_EmissionStrength", 1);
            // Comes last, since the glow above is taken from the main colour.
            material->SetMainColor(Color::Black());
        }
    }
    // Runs before the members and the base are destroyed, so the renderers go while their
    // materials, the clock and the display still exist.
    ~SceneTest() override
    {
        Scene::Current().Clear();
        Time::Restart();
    }

    MeshRenderer& Box(float x, float y, float z, Material& material)
    {
        MeshRenderer& box = MeshRenderer::Create("Box", nullptr, Mesh::Cube(), material);
        box.Object().SetLocalPosition({x, y, z});
        return box;
    }

    // Reads before presenting, and presents so that the display's counts are those of this frame.
    // Tests that look at counts must call this first.
    Picture Show()
    {
        clock.Advance(1.0 / 60);
        Application::RunFrame();
        Picture picture = Display::Read();
        Display::Present();
        return picture;
    }

    const Color Red{1, 0, 0}, Green{0, 1, 0}, Background{0, 0, 0.5f};
    Material red{"Red", Shader::LowPoly, Red};
    Material green{"Green", Shader::LowPoly, Green};
    ManualClock clock;
    Camera* camera = nullptr;
};
}

TEST_F(SceneTest, ShowsWhatIsOnAndNothingElse)
{
    MeshRenderer& low = Box(2, 0, 3, red);
    MeshRenderer& high = Box(2, 1, 3, green);
    MeshRenderer& other = Box(-2, 0, 0, red);
    // Pixel 70, 20 is where low and high lie above each other, and 30, 50 is where other lies.
    const auto expect = [&](const Color& atTwo, const Color& atOther) {
        const Picture picture = Show();
        ExpectPixel(picture, 70, 20, atTwo);
        ExpectPixel(picture, 30, 50, atOther);
    };
    expect(Green, Red);
    high.SetEnabled(false);
    other.SetSuppressed(true);
    expect(Red, Background);
    // The owner's switch and that of the cleared view are independent.
    other.SetEnabled(false);
    other.SetSuppressed(false);
    high.SetEnabled(true);
    expect(Green, Background);
    other.SetEnabled(true);
    other.SetMaterial(&green);
    high.Object().SetActive(false);
    // Now above other, so its red hides the green that other has just been given.
    low.Object().SetLocalPosition({-2, 5, 0});
    expect(Background, Red);
    low.Object().Destroy();
    expect(Background, Green);
    green.SetColor("_EmissionColor", Color(1, 1, 0));
    expect(Background, Color(1, 1, 0));
    // Without a camera not even the background colour is drawn.
    camera->Object().SetActive(false);
    ExpectPixel(Show(), 50, 50, Color::Black());
}

TEST_F(SceneTest, PaintLetsTheMainColourThroughByItsAlpha)
{
    Material painted("Painted"), plain("Plain");
    painted.SetFloat("_VertexColorStrength", Material::PaintedOver);
    const struct
    {
        // The paint is added whole and the main colour by what the alpha leaves: half-clear paint
        // of 0.3 green over 0.8 red gives 0.4 red and still 0.3 green.
        Color Paint, Seen;
    } cases[] = {{{0, 0, 0, 0}, {0.8f, 0, 0}}, {{0, 0.6f, 0}, {0, 0.6f, 0}}, {{0, 0.3f, 0, 0.5f}, {0.4f, 0.3f, 0}}};
    for (const auto& [paint, seen] : cases)
    {
        const Mesh& cube = Mesh::Cube();
        Mesh mesh("Painted", {cube.Positions(), cube.Triangles(), std::vector(24, paint), {}, cube.Normals()});
        MeshRenderer& left = Box(-2, 0, 0, painted);
        left.SetMesh(&mesh);
        left.SetColor({0.8f, 0, 0});
        // A plain box in the expected colour stands in the same light, so the test needs no
        // numbers for the lighting.
        Box(2, 0, 0, plain).SetColor(seen);
        const Picture picture = Show();
        const PackedColor shown = picture.At(30, 50), expected = picture.At(70, 50);
        EXPECT_NEAR(shown.R, expected.R, 2);
        EXPECT_NEAR(shown.G, expected.G, 2);
        // The mesh ends with this round, and the next round puts its boxes in the same places.
        for (MeshRenderer* box : Scene::All<MeshRenderer>()) box->Object().Destroy();
    }
}

TEST_F(SceneTest, SmokeDarkensWithTheSky)
{
    Material smoke("Smoke", Shader::Smoke, Color(0.8f, 0.8f, 0.8f));
    SceneObject& puff = MeshRenderer::Create("Puff", nullptr, Mesh::Quad(), smoke).Object();
    puff.SetLocal({0, 0, 0}, FromEuler(90, 0, 0), Vector3(4));
    camera->ClearColor = Color::Black();
    Light& sun = SceneObject::Create("Sun").Add<Light>();
    sun.Kind = LightKind::Sun;
    sun.Object().SetRotation(FromEuler(60, 0, 0));
    ExpectPixel(Show(), 50, 50, Color(0.8f, 0.8f, 0.8f));
    // The smoke keeps its own colour and only the light changes: 0.8 is 204 of 255 under the sun
    // and must fall below 80 without it.
    sun.Intensity = 0;
    Surroundings::AmbientLight = Color(0.4f, 0.4f, 0.4f);
    EXPECT_LT(Show().At(50, 50).R, 80);
}

TEST_F(SceneTest, LeavesOutOnlyWhatLiesWhollyOutsideTheView)
{
    // Neighbours on the map: in the middle, across each edge, and just beyond.
    for (const float place : {0.0f, 5.4f, -5.4f, 5.6f, -5.6f})
    {
        Box(place, 0, 0, red);
        if (place != 0) Box(0, 0, place, red);
    }
    const Picture picture = Show();
    for (const auto& [x, y] : {std::pair{50, 50}, {99, 50}, {0, 50}, {50, 0}, {50, 99}})
        ExpectPixel(picture, x, y, Red);
    ExpectPixel(picture, 80, 50, Background);
    // The view ends at 5 and a cube reaches half a unit, so one at 5.4 still shows and one at 5.6
    // does not. All nine count, because the sphere around a cube has a radius of about 0.87 and
    // reaches from 5.6 back to 4.73. From 6.5 it reaches only to 5.63.
    EXPECT_EQ(Display::Counts().Instances, 9);
    // By its sphere, a cube counts a little longer than it is seen.
    for (int i = 0; i < 4; ++i) Box(6.5f, 0, static_cast<float>(i), red);
    Show();
    EXPECT_EQ(Display::Counts().Instances, 9);
}

TEST_F(SceneTest, OwnedAndVanishedPartsAreSafe)
{
    MeshRenderer& box = Box(0, 0, 0, red);
    {
        Material fleeting("Fleeting", Shader::LowPoly, Green);
        auto mesh =
            std::make_unique<Mesh>("Fleeting", MeshShape{{{-1, 0, -1}, {-1, 0, 1}, {1, 0, 1}}, {0, 1, 2}, {}, {}, {}});
        box.SetMesh(mesh.get());
        box.SetMaterial(&fleeting);
        // Draws once while both exist, so that they vanish after having been in use.
        Show();
    }
    // The pixel lies inside the lost triangle, so the background there means that a box without
    // its mesh draws nothing.
    ExpectPixel(Show(), 45, 45, Background);
    box.SetMesh(&Mesh::Cube());
    // What has lost its material is meant to be noticed.
    ExpectPixel(Show(), 50, 50, Color(1, 0, 1));
}

TEST_F(SceneTest, SendsOnlyWhatHasChanged)
{
    std::vector<MeshRenderer*> boxes;
    for (int i = 0; i < 1000; ++i)
        boxes.push_back(&Box(static_cast<float>(i % 40) * 0.2f - 4, 0, static_cast<float>(i / 40) * 0.2f - 2.5f, red));
    const auto sent = [&] {
        Show();
        return Display::Counts().BytesSent;
    };
    // This call draws the frame that the two counts below belong to.
    EXPECT_GT(sent(), 64000);
    EXPECT_EQ(Display::Counts().Calls, 1);
    EXPECT_EQ(Display::Counts().Instances, 1000);
    EXPECT_EQ(sent(), 0);

    for (MeshRenderer* box : boxes) box->SetSuppressed(true);
    // Switched off and on again between two frames, the boxes end as they were, and nothing may be
    // sent.
    for (MeshRenderer* box : boxes) box->SetSuppressed(false);
    EXPECT_EQ(sent(), 0);

    boxes[7]->Object().SetLocalPosition({0, 3, 0});
    EXPECT_LT(sent(), 5000);
    EXPECT_EQ(Display::Counts().Instances, 1000);

    for (int i = 0; i < 500; ++i) boxes[i]->SetSuppressed(true);
    sent();
    EXPECT_EQ(Display::Counts().Instances, 500);

    // The view moves away from all of them, and no call is left.
    camera->Object().SetLocalPosition({30, 20, 0});
    sent();
    EXPECT_EQ(Display::Counts().Calls, 0);
}

TEST_F(SceneTest, SeeThroughThingsGoByOrderThenByDistance)
{
    const auto line = [&](float height, const Color& color) -> LineRenderer& {
        LineRenderer& added = SceneObject::Create("Line").Add<LineRenderer>();
        added.Start = {{-2, height, 0}, 1, color};
        added.Finish = {{2, height, 0}, 1, color};
        return added;
    };
    LineRenderer& near = line(3, Red);
    line(1, Green);
    Picture picture = Show();
    ExpectPixel(picture, 50, 50, Red);
    // Round ends reach half a width further.
    ExpectPixel(picture, 26, 50, Red);
    ExpectPixel(picture, 25, 45, Background);
    // A lower order is drawn earlier, so the green line covers the red one although it lies
    // beneath it.
    near.SetSortingOrder(-1);
    ExpectPixel(Show(), 50, 50, Green);
    // Its top at 2.5 is above the green line, which is drawn later but must stay hidden behind a
    // solid thing.
    Box(0, 2, 0, red);
    ExpectPixel(Show(), 50, 50, Red);
}

TEST_F(SceneTest, WordsHaveAnEdgeThatCoversNoLetter)
{
    camera->ClearColor = Color::White();
    SceneObject& object = SceneObject::Create("Words");
    object.SetLocalRotation(camera->Object().Rotation());
    WorldText& words = object.Add<WorldText>();
    words.Text = "HILL";
    words.Color = Color::White();
    words.FontSize = 20;
    // Draws a new frame at each call, so a change to the words shows in the next count.
    const auto count = [&](auto test) {
        const Picture picture = Show();
        int found = 0;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x) found += test(picture.At(x, y));
        return found;
    };
    const auto isDark = [](PackedColor pixel) { return pixel.R < 60; };
    EXPECT_EQ(count(isDark), 0);
    words.EdgeColor = Color::Black();
    const int around = count(isDark);
    EXPECT_GT(around, 60);

    // The letters alone, and with their edges: as many pixels are theirs.
    const auto isRed = [](PackedColor pixel) { return pixel.R > 200 && pixel.G < 60; };
    words.Color = Color(1, 0, 0);
    const int letters = count(isRed);
    EXPECT_GT(letters, 40);
    words.EdgeColor = Color(0, 0, 0, 0);
    // The same number with the edge and without it means that the edge lies outside the letters
    // and takes nothing from them.
    EXPECT_NEAR(count(isRed), letters, 2);
}

TEST_F(SceneTest, ASoftShadowReachesAwayFromTheSun)
{
    Material gray{"Gray", Shader::LowPoly, Color(0.5f, 0.5f, 0.5f)};
    Material dark{"Dark", Shader::SoftShadow, Color(0, 0, 0, 1)};
    const auto lay = [](float height, float size, Material& material) -> MeshRenderer& {
        MeshRenderer& patch = MeshRenderer::Create("Patch", nullptr, Mesh::Quad(), material);
        patch.Object().SetLocal({0, height, 0}, FromEuler(90, 0, 0), Vector3(size, size, 1));
        return patch;
    };
    lay(0, 10, gray);
    // Slightly above the ground, so that the two do not lie at the same depth.
    MeshRenderer& shadow = lay(0.01f, 2, dark);
    Light& sun = SceneObject::Create("Sun").Add<Light>();
    sun.Kind = LightKind::Sun;
    // It stands in the west, on the left.
    sun.Object().SetLocalRotation(FromEuler(45, 90, 0));

    const auto brightness = [](const Picture& picture, int x) { return static_cast<int>(picture.At(x, 50).G); };
    const Picture tall = Show();
    EXPECT_LT(brightness(tall, 50), brightness(tall, 90));
    // The patch ends at x 1, which is pixel 60. Darkness at 62 is therefore the part that reaches
    // east, while 38, as far out on the sunny side, must match the open ground at 90.
    EXPECT_LT(brightness(tall, 62), brightness(tall, 90) - 20);
    EXPECT_EQ(brightness(tall, 38), brightness(tall, 90));
    // What is flat has its shadow below itself.
    shadow.Object().SetLocalScale({2, 2, 0});
    const Picture flat = Show();
    EXPECT_EQ(brightness(flat, 62), brightness(flat, 90));
    EXPECT_EQ(brightness(flat, 45), brightness(flat, 55));
}

// Or a hard band would lie across the roots of every tree.
TEST_F(SceneTest, ASoftShadowStaysOffWhatGrowsThroughIt)
{
    Material root{"Root", Shader::Rooted, Color::Black()};
    root.SetColor("_EmissionColor", Red);
    root.SetFloat("_EmissionStrength", 1);
    Material dark{"Dark", Shader::SoftShadow, Color(0, 0, 0, 1)};
    const auto lay = [](float height, float size, Material& material) {
        MeshRenderer& patch = MeshRenderer::Create("Patch", nullptr, Mesh::Quad(), material);
        patch.Object().SetLocal({0, height, 0}, FromEuler(90, 0, 0), Vector3(size, size, 1));
    };
    lay(0, 10, green);
    lay(0.01f, 6, dark);
    // Lies above the shadow and ends at pixel 55, so 50 shows the root in its full red and 62 the
    // darkened ground.
    lay(0.05f, 1, root);
    const Picture picture = Show();
    ExpectPixel(picture, 50, 50, Red);
    EXPECT_LT(picture.At(62, 50).G, 100);
}

TEST_F(SceneTest, DenseFogLiesLow)
{
    Surroundings::HasFog = true;
    Surroundings::FogColor = Color::White();
    Box(-1, 0, 0, red);
    Box(1, 3, 0, red);
    // The boxes are pure red, so any green in their pixels comes from the white fog. The low one
    // is seen at 40, the high one at 60.
    const auto whiteness = [&](float density, int x) {
        Surroundings::FogDensity = density;
        return static_cast<int>(Show().At(x, 50).G);
    };
    EXPECT_NEAR(whiteness(0.01f, 40), whiteness(0.01f, 60), 10);
    // A little more density must set the two apart, which distance alone would not do: their tops
    // are only three units apart in depth.
    EXPECT_GT(whiteness(0.0135f, 40), whiteness(0.0135f, 60) + 50);
}
