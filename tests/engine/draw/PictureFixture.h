/*
 * Opens an offscreen display of the given size around each test and closes it afterwards, turning
 * whatever was logged meanwhile into failures.
 */
#pragma once

#include "engine/core/Log.h"
#include "engine/draw/Display.h"

#include <gtest/gtest.h>

// Tests that draw for real, look at pixels and expect a log without errors.
namespace Engine
{
class PictureFixture : public testing::Test
{
protected:
    PictureFixture(int width, int height) : opened(Display::Open(DisplayMode::Offscreen, width, height)) {}
    ~PictureFixture() override
    {
        for (const LogCapture::Line& line : log.Lines()) ADD_FAILURE() << line.Text;
        Display::Close();
    }
    // A constructor cannot end a test, so the result of opening is checked here.
    void SetUp() override { ASSERT_TRUE(opened); }

    static void ExpectPixel(const Picture& picture, int x, int y, const Color& expected, int tolerance = 2)
    {
        const PackedColor actual = picture.At(x, y), wanted = expected;
        const auto isNear = [&](int a, int b) { return std::abs(a - b) <= tolerance; };
        EXPECT_TRUE(isNear(actual.R, wanted.R) && isNear(actual.G, wanted.G) && isNear(actual.B, wanted.B))
            << "at " << x << ", " << y << ": " << int(actual.R) << " " << int(actual.G) << " " << int(actual.B)
            << " instead of " << int(wanted.R) << " " << int(wanted.G) << " " << int(wanted.B);
    }

    // Must stand before opened: members are set up in this order, and the log has to listen while
    // the display opens.
    LogCapture log;
    bool opened;
};
}
