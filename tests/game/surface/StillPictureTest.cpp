#include "engine/draw/Camera.h"
#include "engine/draw/Display.h"
#include "tests/game/surface/ShownWorld.h"

#include <gtest/gtest.h>

using namespace Vantreth;

// Nothing may blink when the view creeps: with time held and the camera moved by a hundredth of a pixel, no small block
// of pixels changes as a whole.
TEST(StillPicture, KeepsStillWhileTheCameraCreeps)
{
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, 960, 540));
    {
        ShownWorld world(12345);
        const Vector2 focus = world.FindVariedPlace();
        Time::SetScale(0);
        for (const SeasonKind season : {SeasonKind::Summer, SeasonKind::Winter})
            for (const float zoom : {3.0f, 7.15f, 17.0f})
            {
                world.SetSeason(season);
                world.LookAt(focus.x, focus.y, zoom);
                world.RunFrame(0);
                const Picture before = world.Take(0);
                SceneObject& view = world.View().Object();
                view.SetPosition(view.Position() +
                                 view.Right() * (0.01f * 2 * zoom / static_cast<float>(before.Height)));
                const Picture after = world.Take(0);

                int blinking = 0;
                for (int top = 0; top + 4 <= before.Height; top += 4)
                    for (int left = 0; left + 4 <= before.Width; left += 4)
                    {
                        int changed = 0;
                        for (int i = 0; i < 16; ++i)
                        {
                            const PackedColor a = before.At(left + i % 4, top + i / 4),
                                              b = after.At(left + i % 4, top + i / 4);
                            changed += std::max({std::abs(a.R - b.R), std::abs(a.G - b.G), std::abs(a.B - b.B)}) > 8;
                        }
                        blinking += changed > 8;
                    }
                EXPECT_EQ(blinking, 0) << "season " << static_cast<int>(season) << ", zoom " << zoom;
            }
    }
    Display::Close();
}
