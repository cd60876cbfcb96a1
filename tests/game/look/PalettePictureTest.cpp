/*
 * Renders sixteen palette materials as labelled balls on a lit ground, saves the frame for a
 * person to look at, and then checks it by machine. One table of keys and tints drives both
 * halves: the first loop places a ball for each entry, and the second works out the same positions
 * again to sample the finished picture. The two loops must therefore agree on the layout, and the
 * frame has to run before the display is read.
 */
#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "tests/engine/draw/PictureFixture.h"

#include <filesystem>

using namespace Vantreth;

namespace
{
struct Sample
{
    const char* Key;
    Color Tint;
};

// One of each group of surfaces that the palette tells apart.
constexpr Sample Samples[] = {
    {"PaletteTerrainSurface", VantrethPalette::TerrainGrass},
    {"PaletteWater", VantrethPalette::Water},
    {"PaletteTreeLeaves", VantrethPalette::Pine},
    {"PaletteStoneFaceted", VantrethPalette::Stone},
    {"PaletteSoil", VantrethPalette::Soil},
    {"PaletteDeer", Hex("9A6A45")},
    {"PaletteSkinDetailed", Hex("B97A56")},
    {"PaletteHairDetailed", Hex("4B3022")},
    {"PaletteJacketDetailed", VantrethPalette::Rowan},
    {"PaletteAnimalEye", Hex("1D1A18")},
    {"PaletteIronBlade", Hex("8E9A9C")},
    {"PaletteShelterRoof", Hex("70483C")},
    {"PaletteWindowGlass", Hex("8FC1C9")},
    {"PaletteLantern", VantrethPalette::Gold},
    {"PaletteHearthFlame", Hex("E56C32")},
    {"PaletteThreatAlert", Hex("D96058")},
};

struct PalettePictureTest : PictureFixture
{
    PalettePictureTest() : PictureFixture(1280, 720) {}
    // A derived destructor runs before its base's, so the scene is emptied while the picture
    // fixture still exists.
    ~PalettePictureTest() override { Scene::Current().Clear(); }
};
}

// A picture to look at: palette.png beside the test program.
TEST_F(PalettePictureTest, GroupsOfSurfacesAreToldApartAtAGlance)
{
    Light& sun = SceneObject::Create("Sun").Add<Light>();
    sun.Kind = LightKind::Sun;
    sun.Color = Hex("FFE2B8");
    sun.Intensity = 0.91f;
    sun.Object().SetLocalRotation(FromEuler(52, -34, 0));
    Surroundings::AmbientLight = Hex("7F967C");

    SceneObject& eye = SceneObject::Create("Eye");
    eye.SetTag(Camera::MainTag);
    eye.SetLocalRotation(FromEuler(52, 0, 0));
    // Backing away along its own line of sight keeps the eye aimed at the origin, the centre of
    // the grid.
    eye.SetLocalPosition(eye.Forward() * -20.0f);
    Camera& camera = eye.Add<Camera>();
    camera.Size = 2.4f;
    camera.ClearColor = Hex("9EB2AD");

    MeshRenderer& ground = MeshRenderer::Create("Ground", nullptr, Mesh::Quad(),
                                                VantrethPalette::Material("PaletteGround", Hex("A9AFA0")));
    ground.Object().SetLocal({0, 0, 0}, FromEuler(90, 0, 0), Vector3(20));
    ground.SetShadows(false, true);

    for (int i = 0; i < static_cast<int>(std::size(Samples)); ++i)
    {
        const Sample& sample = Samples[i];
        SceneObject& place = SceneObject::Create(sample.Key);
        // Eight columns in two rows, centred on the origin: entry 10 has column 2, so it lands at
        // x -1.5 and z -1.3.
        place.SetLocalPosition({static_cast<float>(i % 8) - 3.5f, 0, i < 8 ? 1.3f : -1.3f});
        MeshRenderer& ball =
            MeshRenderer::Create("Ball", &place, Mesh::Sphere(), VantrethPalette::Material(sample.Key, sample.Tint));
        // The lift is half the scale, so a sphere of unit diameter just touches the ground.
        ball.Object().SetLocal({0, 0.36f, 0}, glm::quat(1, 0, 0, 0), Vector3(0.72f));
        VantrethVisualUtility::CreateSoftShadow(&place, {0, 0.016f, 0}, {0.95f, 0.95f});
        WorldText& name = SceneObject::Create("Name", &place).Add<WorldText>();
        // The same 52 degree tilt as the eye turns the label square to the view.
        name.Object().SetLocal({0, 0.05f, -0.8f}, FromEuler(52, 0, 0), Vector3(1));
        // Drops the seven letters of "Palette", so "PaletteWater" reads "Water"; each key in the
        // table needs that prefix.
        name.Text = std::string(sample.Key).substr(7);
        name.FontSize = 1.3f;
        name.Color = VantrethPalette::Ink;
        name.LargestWidth = 0.95f;
    }
    Application::RunFrame();
    const Picture picture = Display::Read();
    // On Linux this link names the running program, so the picture's place does not depend on the
    // working directory.
    picture.Save(std::filesystem::read_symlink("/proc/self/exe").parent_path() / "palette.png");

    // No two balls show the same colour in their middle.
    std::vector<PackedColor> seen;
    for (int i = 0; i < static_cast<int>(std::size(Samples)); ++i)
    {
        const Vector3 middle = camera.ToScreen({static_cast<float>(i % 8) - 3.5f, 0.36f, i < 8 ? 1.3f : -1.3f});
        // Screen height is counted from the bottom and picture rows from the top, so a y of 500
        // becomes row 220. The 720 must match the height given to the fixture.
        const PackedColor color = picture.At(static_cast<int>(middle.x), 720 - static_cast<int>(middle.y));
        // The three channel differences are added up: 4, 4 and 4 make 12 and fail, while 5, 4 and
        // 4 pass.
        for (const PackedColor& other : seen)
            EXPECT_GT(std::abs(color.R - other.R) + std::abs(color.G - other.G) + std::abs(color.B - other.B), 12)
                << Samples[i].Key;
        seen.push_back(color);
    }
}
