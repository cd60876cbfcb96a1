/*
 * Follows the shown land through harvesting, seasons, hours and waves, by stepping frames of a
 * ShownWorld and reading its nodes, meshes or pictures. Tests that judge pixels open an offscreen
 * display; those that only need meshes use a counting one. Where an inner block surrounds the
 * world, it makes sure that the world is gone before the display closes. Pictures hold four bytes
 * for each pixel, with red, green and blue first.
 */
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "engine/draw/MeshRenderer.h"
#include "game/surface/WaterSurfaceVisual.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Vantreth;

namespace
{
// Looks for the text anywhere in the names of the parts drawn for this node, so "Fresh" also finds
// a longer name.
bool Shows(const ResourceNode& node, std::string_view part)
{
    return std::ranges::any_of(node.Object().GetAll<MeshRenderer>(), [&](const MeshRenderer* renderer) {
        return renderer->Object().Name().find(part) != std::string::npos;
    });
}

// Nothing else has its green.
bool IsLilyPad(const PackedColor& color) { return color.R == 0x4F && color.G == 0x79 && color.B == 0x5D; }
}

// The whole life of what a colony lives on, as residents go about it.
TEST(LivingWorld, ATreeAndAStoneAreWorkedUntilTheyAreGoneAndOthersGrowElsewhere)
{
    ShownWorld shown(12345);
    WorldGrid& world = shown.World();
    const std::size_t atFirst = world.ActiveResourceNodes().Count();
    for (const GridPosition place : {GridPosition{33, 30}, {27, 30}})
    {
        ResourceNode* node = world.GetTile(place)->Resource();
        ASSERT_TRUE(node);
        // The worker stands 0.8 beside the node, which gives the impact a side to come from.
        const Vector3 worker = node->Object().Position() + Vector3(0.8f, 0, 0);
        node->SetQueued(true);
        EXPECT_TRUE(Shows(*node, "GatherMarker"));
        // Read before the first harvest, because Remaining() is what the harvest uses up.
        const int units = node->Remaining();
        for (int taken = 1; taken <= units; ++taken)
        {
            EXPECT_EQ(node->Harvest(1), 1);
            node->PulseWorkImpact(worker);
            shown.RunFrame(0.1);
            EXPECT_TRUE(Shows(*node, "Flying")) << taken;
            // Fresh traces appear only while something is left: with three units, after the first
            // and the second but not after the third.
            EXPECT_EQ(Shows(*node, "Fresh"), taken < units) << taken;
            // Half a second later the flying pieces must be gone, or the next round could mistake
            // them for its own.
            for (int i = 0; i < 5; ++i) shown.RunFrame(0.1);
            EXPECT_FALSE(Shows(*node, "Flying")) << taken;
        }
        EXPECT_TRUE(node->IsDepleted());
        node->SetQueued(false);
        // Harvesting the last unit is not enough: the world has to be told before its count of
        // active nodes is checked.
        world.MarkResourceDepleted(node);
    }
    EXPECT_EQ(world.ActiveResourceNodes().Count(), atFirst - 2);

    // 100 s of game time bring the count back to the old number, while both old tiles must stay
    // empty.
    for (int i = 0; i < 1000; ++i) shown.RunFrame(0.1);
    EXPECT_EQ(world.ActiveResourceNodes().Count(), atFirst);
    EXPECT_FALSE(world.GetTile({33, 30})->Resource());
    EXPECT_FALSE(world.GetTile({27, 30})->Resource());
}

TEST(LivingWorld, SeasonsAndHoursAreToldApartAtAGlance)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 480, 270));
    {
        ShownWorld world(12345);
        struct Moment
        {
            const char* Name;
            SeasonKind Season;
            float Time;
        };
        constexpr Moment moments[] = {{"summer noon", SeasonKind::Summer, 0.42f},
                                      {"autumn noon", SeasonKind::Autumn, 0.42f},
                                      {"winter noon", SeasonKind::Winter, 0.42f},
                                      {"summer evening", SeasonKind::Summer, 0.64f},
                                      {"summer night", SeasonKind::Summer, 0.85f}};
        std::vector<Picture> pictures;
        for (const Moment& moment : moments)
        {
            world.SetSeason(moment.Season);
            world.SetTimeOfDay(moment.Time);
            pictures.push_back(world.Take());
        }
        for (std::size_t a = 0; a < pictures.size(); ++a)
            for (std::size_t b = 0; b < a; ++b)
            {
                const std::size_t bytes = pictures[a].Pixels.size();
                double difference = 0;
                for (std::size_t i = 0; i < bytes; ++i)
                    difference += std::abs(pictures[a].Pixels[i] - pictures[b].Pixels[i]);
                // The mean is taken over all bytes, the fourth of each pixel included. If that one
                // is equal everywhere, the colours themselves must differ by more than 9.3 on
                // average.
                EXPECT_GT(difference / static_cast<double>(bytes), 7) << moments[a].Name << ", " << moments[b].Name;
            }
    }
    Display::Close();
}

TEST(LivingWorld, NeitherShoresNorGrassGlareInAnySeason)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 480, 270));
    {
        ShownWorld world(12345);
        const Vector2 place = world.FindVariedPlace();
        world.LookAt(place.x, place.y, 9);
        world.SetTimeOfDay(0.42f);
        for (const SeasonKind season : {SeasonKind::Summer, SeasonKind::Winter})
        {
            world.SetSeason(season);
            const Picture picture = world.Take();
            int turquoise = 0, lime = 0;
            for (std::size_t i = 0; i < picture.Pixels.size(); i += 4)
            {
                const int red = picture.Pixels[i], green = picture.Pixels[i + 1], blue = picture.Pixels[i + 2];
                // Green and blue must both be bright and well above red: with red at 100 both have
                // to exceed 160, with red at 80 the floor of 150 applies.
                if (std::min(green, blue) > std::max(150, red + 60)) ++turquoise;
                if (green > std::max(150, blue + 45)) ++lime;
            }
            // The picture has 129600 pixels, so less than a thousandth of it may glare.
            EXPECT_LT(turquoise, 100);
            // In summer meadows may.
            EXPECT_TRUE(season == SeasonKind::Summer || lime < 20) << lime;
        }
    }
    Display::Close();
}

TEST(LivingWorld, LiliesAndGlintsLieOnTheWaterAndNeverOnTheBank)
{
    Display::Open(DisplayMode::Counting, 1280, 720);
    for (const int seed : {12345, 777, 42})
    {
        ShownWorld shown(seed);
        // The size of the glints is checked in pixels below, so the view has to be set, and a
        // frame run, before they are measured.
        shown.LookAt(0, 0, 17);
        shown.RunFrame(0.1);
        // The ground must lie more than 0.01 below the place, or the thing would touch the bank.
        const auto expectWater = [&](const Vector3& place) {
            EXPECT_LT(shown.World().GetTerrainSurfaceHeight(place), place.y - 0.01f) << place.x << ", " << place.z;
        };
        int glints = 0, crossing = 0, pads = 0;
        for (const MeshRenderer* renderer : shown.World().Object().GetAll<MeshRenderer>())
        {
            const Mesh& mesh = *renderer->Mesh();
            // Colours and positions share an index, so the colour picks out the corners of the
            // pads. Therefore pads counts corners, not leaves.
            for (std::size_t i = 0; i < mesh.Colors().size(); ++i)
            {
                if (!IsLilyPad(mesh.Colors()[i])) continue;
                expectWater(mesh.Positions()[i]);
                ++pads;
            }
            const SceneObject* parent = renderer->Object().Parent();
            if (!parent || parent->Name() != "Water Glint") continue;
            // Counts drawn parts whose parent is a glint, so a glint with two ripples counts
            // twice.
            ++glints;
            // Turns the x axis with the glint: a z above 0.7 means more than about 44 degrees away
            // from it. Some must lie like this, but not all.
            crossing += std::abs((parent->LocalRotation() * Vector3(1, 0, 0)).z) > 0.7f;
            // The glint's own position is tested, not the corners of its ripples.
            expectWater(parent->Position());
            // Its thinner ripple, in pixels.
            EXPECT_GE(parent->LocalScale().z * 0.014f * shown.View().View().PixelsPerUnit, 1.49f);
        }
        EXPECT_GT(glints, 5);
        EXPECT_GT(crossing, 0) << "each glint lies its own way";
        EXPECT_LT(crossing, glints);
        EXPECT_GT(pads, 0);
    }
    Display::Close();
}

// The whole picture changes its mean colour by a few levels at most while a hundredth of the day passes.
TEST(LivingWorld, DawnAndDuskComeSlowly)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 240, 135));
    {
        ShownWorld world(12345);
        for (const SeasonKind season : {SeasonKind::Spring, SeasonKind::Autumn, SeasonKind::Winter})
        {
            world.SetSeason(season);
            Vector3 before(0);
            for (int hour = 0; hour < 100; ++hour)
            {
                world.SetTimeOfDay(static_cast<float>(hour) / 100);
                const Picture picture = world.Take();
                Vector3 mean(0);
                for (std::size_t i = 0; i < picture.Pixels.size(); i += 4)
                    mean += Vector3(picture.Pixels[i], picture.Pixels[i + 1], picture.Pixels[i + 2]);
                // The sum runs over a quarter as many pixels as there are bytes, hence the 4.
                mean *= 4.0f / static_cast<float>(picture.Pixels.size());
                const Vector3 change = glm::abs(mean - before);
                // The first picture of a season has nothing before it; its change is measured from
                // black and is skipped.
                if (hour > 0)
                {
                    EXPECT_LE(std::max({change.x, change.y, change.z}), 12) << "season " << int(season) << ", " << hour;
                }
                before = mean;
            }
        }
    }
    Display::Close();
}

// Also after another land and all seasons have been shown.
TEST(LivingWorld, TheSameSeedGivesTheSamePictureAfterReopening)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 480, 270));
    // The world lives only within this call, so anything carried from one picture to the next
    // comes from what is shared outside it.
    const auto take = [](int seed, SeasonKind season) {
        ShownWorld world(seed);
        world.SetSeason(season);
        return world.Take();
    };
    const Picture first = take(12345, SeasonKind::Spring);
    // The picture is dropped; what counts is that another seed and winter have passed through the
    // shared materials and the display.
    take(777, SeasonKind::Winter);
    const Picture again = take(12345, SeasonKind::Spring);
    int different = 0;
    // Counts single bytes, and lets a difference of up to 2 levels pass.
    for (std::size_t i = 0; i < first.Pixels.size(); ++i) different += std::abs(first.Pixels[i] - again.Pixels[i]) > 2;
    EXPECT_EQ(different, 0);
    Display::Close();
}

TEST(LivingWorld, WavesAreWhereTheyWouldBeWhenADisplayComesLater)
{
    const auto wavesOf = [](DisplayMode atFirst) {
        Display::Open(atFirst, 320, 180);
        ShownWorld shown(12345);
        const Mesh& water = *Scene::First<WaterSurfaceVisual>()->Object().Get<MeshRenderer>()->Mesh();
        // A copy, because water refers to the live mesh, whose positions change with the frames.
        const std::vector<Vector3> atRest = water.Positions();
        for (int frame = 0; frame < 30; ++frame) shown.RunFrame(0.05);
        // Without a display the waves must not be worked out at all, and with one they must have
        // moved.
        EXPECT_EQ(water.Positions() == atRest, atFirst == DisplayMode::None);
        Display::Open(DisplayMode::Counting, 320, 180);
        // One frame has to bring the waves from rest to where 1.5 s of frames would have taken
        // them. That works only if they follow from the time and are not added up frame by frame.
        shown.RunFrame(0.01);
        const std::vector<Vector3> waves = water.Positions();
        Display::Close();
        return waves;
    };
    EXPECT_TRUE(wavesOf(DisplayMode::None) == wavesOf(DisplayMode::Counting));
}
