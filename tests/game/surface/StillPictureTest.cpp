/*
 * Compares successive pictures of the same place to find pixels that blink. StillPicture runs each
 * test twice, for the bare land and for a town: Record() supplies the saved data for the
 * ShownWorld, then Settle() adds what the world still lacks and returns the point to look at. One
 * test holds time and creeps the camera, the other lets time run and looks for blocks that change
 * for a single picture.
 */
#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "game/buildings/BuildingSystem.h"
#include "tests/support/FullColony.h"
#include "tests/support/ShownWorld.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
// The largest difference among red, green and blue. The channels are not summed, and the fourth
// one is ignored.
int Difference(const PackedColor& a, const PackedColor& b)
{
    return std::max({std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)});
}

// How many blocks of 4 x 4 pixels show something for one picture only.
int CountFlashes(const Picture& before, const Picture& now, const Picture& after)
{
    int flashes = 0;
    // Only whole blocks are looked at: of 270 rows, 67 blocks cover 268 and the last two are left
    // out.
    for (int top = 0; top + 4 <= now.Height; top += 4)
        for (int left = 0; left + 4 <= now.Width; left += 4)
        {
            int changed = 0;
            for (int i = 0; i < 16; ++i)
            {
                const int x = left + i % 4, y = top + i / 4;
                const PackedColor a = before.At(x, y), b = now.At(x, y), c = after.At(x, y);
                // The pixel must leave its colour and come back: 100, 120, 103 counts, but 100,
                // 120, 118 does not, because that is a lasting change such as an edge moving on.
                changed += Difference(a, b) > 12 && Difference(b, c) > 12 && Difference(a, c) < 8;
            }
            // At least 5 of the 16 pixels have to flash together.
            flashes += changed > 4;
        }
    return flashes;
}

// The wild land, and a town within its wall.
class StillPicture : public testing::TestWithParam<bool>
{
protected:
    static VantrethSaveData Record()
    {
        VantrethSaveData land;
        land.Seed = 12345;
        return GetParam() ? FullColony() : land;
    }
    static Vector2 Settle(const ShownWorld& world)
    {
        if (!GetParam()) return world.FindVariedPlace();
        VantrethGame& game = world.Game();
        // The buildings are put up only here, after the world exists, under the game object and
        // from the same colony that Record() returned.
        game.Buildings = &SceneObject::Create("Building System", &game.Object()).Add<BuildingSystem>();
        game.Buildings->Configure(game, FullColony());
        return {0.5f, 0.5f};
    }
};

INSTANTIATE_TEST_SUITE_P(Places, StillPicture, testing::Bool(),
                         [](const auto& place) { return place.param ? "Town" : "Land"; });
}

// Nothing may blink when the view creeps: with time held and the camera moved by a hundredth of a pixel, no small block
// of pixels changes as a whole.
TEST_P(StillPicture, KeepsStillWhileTheCameraCreeps)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 960, 540));
    {
        ShownWorld world(Record());
        const Vector2 focus = Settle(world);
        // Held for the whole test, and the frames have no length either, so wind and waves cannot
        // be the cause of a difference.
        Time::SetScale(0);
        for (const SeasonKind season : {SeasonKind::Summer, SeasonKind::Winter})
            for (const float zoom : {3.0f, 7.15f, 17.0f})
            {
                world.SetSeason(season);
                world.LookAt(focus.x, focus.y, zoom);
                world.RunFrame(0);
                const Picture before = world.Take(0);
                SceneObject& view = world.View().Object();
                // The picture is 2 * zoom units high, so one pixel is 2 * zoom / Height. At zoom
                // 17 and 540 rows that is 0.063 units, and the camera moves by 0.00063.
                view.SetPosition(view.Position() +
                                 view.Right() * (0.01f * 2 * zoom / static_cast<float>(before.Height)));
                const Picture after = world.Take(0);

                int blinking = 0;
                for (int top = 0; top + 4 <= before.Height; top += 4)
                    for (int left = 0; left + 4 <= before.Width; left += 4)
                    {
                        int changed = 0;
                        for (int i = 0; i < 16; ++i)
                            changed += Difference(before.At(left + i % 4, top + i / 4),
                                                  after.At(left + i % 4, top + i / 4)) > 8;
                        // More than half of the block has to change, so a thin edge crossing it is
                        // not enough.
                        blinking += changed > 8;
                    }
                EXPECT_EQ(blinking, 0) << "season " << static_cast<int>(season) << ", zoom " << zoom;
            }
    }
    Display::Close();
}

// Two seconds of looking on, with wind, waves and petals: at rest, while the view glides and while it turns.
TEST_P(StillPicture, NothingFlashesWhileTheViewRestsGlidesOrTurns)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 480, 270));
    {
        ShownWorld world(Record());
        const Vector2 focus = Settle(world);
        struct Movement
        {
            const char* Name;
            float Glide, Turn;
        };
        // By the last of the 60 pictures the glide has covered 0.236 units and the turn 2.95
        // degrees, less than a pixel's width of glide from one picture to the next.
        for (const float zoom : {7.15f, 17.0f})
            for (const Movement& movement : {Movement{"rest", 0, 0}, {"glide", 0.004f, 0}, {"turn", 0, 0.05f}})
            {
                Picture before, now;
                int flashes = 0;
                for (int i = 0; i < 60; ++i)
                {
                    const float step = static_cast<float>(i);
                    world.LookAt(focus.x + movement.Glide * step, focus.y, zoom, 45 + movement.Turn * step);
                    Picture after = world.Take();
                    // Three pictures are needed, so the first two only fill before and now.
                    // Counting has to come before the moves below, which empty now and after.
                    if (i >= 2) flashes += CountFlashes(before, now, after);
                    before = std::move(now);
                    now = std::move(after);
                }
                // A twig may pass between two pixels now and then.
                EXPECT_LE(flashes, 6) << movement.Name << ", zoom " << zoom;
            }
    }
    Display::Close();
}
