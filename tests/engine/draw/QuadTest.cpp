/*
 * Draws lists of flat quads and checks single pixels, or what the drawing cost. A test fills a
 * QuadList, hands it to the display and reads the picture before presenting it; the counts are
 * taken after presenting.
 */
#include "tests/engine/draw/PictureFixture.h"

using namespace Engine;

namespace
{
struct QuadTest : PictureFixture
{
    QuadTest() : PictureFixture(64, 48) {}
};

const Color Red(1, 0, 0), Green(0, 1, 0), Blue(0, 0, 1), Yellow(1, 1, 0);
}

TEST_F(QuadTest, BoxesHaveTheirBordersInsideAndRoundCorners)
{
    QuadList list;
    Quad& box = list.AddBox({10, 10, 40, 30}, Color(1, 1, 1, 0.5f));
    // Left, top, right, bottom. The box spans 10 to 50 across and 10 to 40 down, so the red border
    // takes columns 10 and 11, and column 12 already shows the half-clear white over black.
    box.BorderWidths = {2, 4, 6, 8};
    box.BorderColors = {Red, Green, Blue, Yellow};
    list.AddBox({0, 0, 8, 8}, Color::White()).CornerRadius = 4;
    Display::Draw(list);
    const Picture picture = Display::Read();

    ExpectPixel(picture, 9, 25, Color::Black());
    ExpectPixel(picture, 11, 25, Red);
    ExpectPixel(picture, 30, 13, Green);
    ExpectPixel(picture, 44, 25, Blue);
    ExpectPixel(picture, 30, 33, Yellow);
    ExpectPixel(picture, 12, 25, Color(0.5f, 0.5f, 0.5f));
    ExpectPixel(picture, 49, 39, Yellow);
    ExpectPixel(picture, 50, 39, Color::Black());
    ExpectPixel(picture, 0, 0, Color::Black());
    // The radius is half the box, which makes a circle. Its edge is only nearly full at the top,
    // hence the wider tolerance.
    ExpectPixel(picture, 4, 0, Color::White(), 12);
}

TEST_F(QuadTest, TexturesShowTheirUpperRowsAboveAndFollowPartUpdates)
{
    Texture icon(2, 2, TextureFormat::Rgba, TextureFilter::Point);
    const std::uint8_t pixels[] = {255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 255, 255, 255, 255, 0, 255};
    icon.Update(pixels);
    Texture glyphs(4, 1, TextureFormat::Mask, TextureFilter::Point);

    const auto draw = [&] {
        QuadList list;
        // Cuts the image at column 30, so its yellow quarter shows at 25 but not at 35.
        list.SetClip({0, 0, 30, 48});
        list.AddImage(icon, {0, 0, 40, 40});
        list.ClearClip();
        // The part starts at 0.5 and is 0.25 wide, which is the third of four texels, the one
        // updated below.
        list.AddImage(glyphs, {40, 0, 20, 20}, {0.5f, 0, 0.25f, 1}, Red);
        Display::Draw(list);
        Picture picture = Display::Read();
        Display::Present();
        return picture;
    };

    Picture picture = draw();
    ExpectPixel(picture, 5, 5, Red);
    ExpectPixel(picture, 25, 5, Green);
    ExpectPixel(picture, 5, 25, Blue);
    ExpectPixel(picture, 25, 25, Yellow);
    ExpectPixel(picture, 35, 25, Color::Black());
    ExpectPixel(picture, 50, 10, Color::Black());

    const std::uint8_t half = 128;
    glyphs.Update(2, 0, 1, 1, &half);
    picture = draw();
    ExpectPixel(picture, 50, 10, Color(0.5f, 0, 0));
}

TEST_F(QuadTest, TheSameListCostsTheSameWithoutGraphics)
{
    Texture icon(2, 2);
    QuadList list;
    list.AddBox({0, 0, 10, 10}, Red);
    list.AddImage(icon, {0, 0, 10, 10});
    list.AddBox({0, 0, 10, 10}, Red);
    list.SetClip({0, 0, 5, 5});
    list.AddBox({0, 0, 10, 10}, Red);

    const auto cost = [&](DisplayMode mode) {
        // The list and the texture were made under the fixture's display and have to stay usable
        // when another is opened.
        Display::Open(mode, 64, 48);
        Display::Draw(list);
        Display::Present();
        const DrawCounts& counts = Display::Counts();
        return std::tuple(counts.Calls, counts.Instances, counts.BytesSent);
    };
    EXPECT_EQ(cost(DisplayMode::Offscreen), std::tuple(2, 4, 4 * sizeof(Quad) + 16));
    EXPECT_EQ(cost(DisplayMode::Counting), cost(DisplayMode::Offscreen));
}
