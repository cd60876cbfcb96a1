/*
 * Draws three icons from flat polygons and returns them as pictures with transparency. Each
 * function fills shapes into a Drawing from back to front, as a later fill replaces what lies
 * under it. The drawing keeps many samples for each pixel, and Develop averages them at the end,
 * which is where the smooth edges come from. Light and shade are painted by hand, with Shaded
 * variants of one base colour.
 */
#include "tools/pictures/Icons.h"

#include "game/look/VantrethPalette.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

namespace Pictures
{
using Engine::Color;
using Engine::Vector2;
using Vantreth::Hex;

namespace
{
using Outline = std::vector<Vector2>;

// Degrees run clockwise from the top, because y grows downwards. Around (24, 24) with radius 10, 0
// degrees gives (24, 14) and 90 gives (34, 24).
Vector2 OnCircle(const Vector2& center, float radius, float degrees)
{
    const float angle = degrees / 180 * std::numbers::pi_v<float>;
    return center + Vector2(std::sin(angle), -std::cos(angle)) * radius;
}

Color Shaded(const Color& color, float light)
{
    // Below 1 the light darkens by multiplying; above 1 it moves each part towards white. A part
    // of 0.5 becomes 0.56 at 1.12, and 2 would give full white.
    const auto shade = [=](float part) { return light < 1 ? part * light : part + (1 - part) * (light - 1); };
    return {shade(color.R), shade(color.G), shade(color.B), color.A};
}

// Shapes on a transparent square of 48 units, the later ones above the earlier.
class Drawing
{
public:
    // Sets samples outright without mixing colours. The outline needs at least one point, as the
    // bounds start from it; parts outside the square are cut off.
    void Fill(const Outline& outline, const Color& color)
    {
        Vector2 least = outline[0], greatest = outline[0];
        for (const Vector2& point : outline)
        {
            least = glm::min(least, point);
            greatest = glm::max(greatest, point);
        }
        const auto sample = [](float unit) {
            return std::clamp(static_cast<int>(std::floor(unit * SamplesPerUnit)), 0, Samples);
        };
        // The upper bounds are exclusive, and the extra unit makes sure that the last samples of
        // the outline are visited.
        for (int y = sample(least.y); y < sample(greatest.y + 1); ++y)
            for (int x = sample(least.x); x < sample(greatest.x + 1); ++x)
                if (Holds(outline, Vector2(x + 0.5f, y + 0.5f) / static_cast<float>(SamplesPerUnit)))
                    samples[static_cast<std::size_t>(y * Samples + x)] = color;
    }

    // A bar with straight ends.
    void Bar(const Vector2& from, const Vector2& to, float width, const Color& color)
    {
        // Both ends must differ, since a line without length has no direction.
        const Vector2 along = glm::normalize(to - from);
        const Vector2 side = Vector2(-along.y, along.x) * (width / 2);
        Fill({from + side, to + side, to - side, from - side}, color);
    }

    // The empty surroundings take the colour of the rim: else a drawing that is scaled gets a fringe.
    Engine::Picture Develop(const Color& rim) const
    {
        Engine::Picture picture;
        picture.Width = picture.Height = Units * PixelsPerUnit;
        // Each pixel gathers 8 by 8 samples. The samples per unit must be a multiple of the pixels
        // per unit, or some would be left out.
        constexpr int Share = SamplesPerUnit / PixelsPerUnit;
        for (int y = 0; y < picture.Height; ++y)
            for (int x = 0; x < picture.Width; ++x)
            {
                float red = 0, green = 0, blue = 0, cover = 0;
                for (int i = 0; i < Share * Share; ++i)
                {
                    const Color& sample =
                        samples[static_cast<std::size_t>((y * Share + i / Share) * Samples + x * Share + i % Share)];
                    // Weighting by alpha keeps empty samples from darkening the rim. With 16 of 64
                    // samples in opaque gold, the pixel stays pure gold and its alpha is 0.25,
                    // stored as 64.
                    red += sample.R * sample.A;
                    green += sample.G * sample.A;
                    blue += sample.B * sample.A;
                    cover += sample.A;
                }
                const Color mean = cover > 0 ? Color(red / cover, green / cover, blue / cover) : rim;
                for (const float part : {mean.R, mean.G, mean.B, cover / (Share * Share)})
                    picture.Pixels.push_back(static_cast<std::uint8_t>(std::lround(part * 255)));
            }
        return picture;
    }

private:
    static constexpr int Units = 48;
    static constexpr int PixelsPerUnit = 2;
    static constexpr int SamplesPerUnit = 16;
    static constexpr int Samples = Units * SamplesPerUnit;

    // Counts the edges that a line from the point to the right crosses: an odd number means
    // inside. The outline closes itself, as j starts at the last point.
    static bool Holds(const Outline& outline, const Vector2& point)
    {
        bool isInside = false;
        for (std::size_t i = 0, j = outline.size() - 1; i < outline.size(); j = i++)
        {
            const Vector2 &a = outline[i], &b = outline[j];
            // Treating one end of an edge as outside counts a shared corner once. It also skips
            // level edges, for which the division would be by zero.
            if ((a.y > point.y) != (b.y > point.y) && point.x < (b.x - a.x) * (point.y - a.y) / (b.y - a.y) + a.x)
                isInside = !isInside;
        }
        return isInside;
    }

    std::vector<Color> samples = std::vector<Color>(static_cast<std::size_t>(Samples * Samples), Color(0, 0, 0, 0));
};

// One grain, from its foot to its tip: a lit and a shaded half.
void DrawGrain(Drawing& drawing, const Vector2& foot, float length, float degrees, const Color& color)
{
    const Vector2 tip = OnCircle(foot, length, degrees);
    // The widest place lies just below the middle, with 0.3 of the length to each side. For an
    // upright grain side points to the right, so the left half is the lit one.
    const Vector2 middle = foot + (tip - foot) * 0.45f;
    const Vector2 side = Vector2(-(tip - foot).y, (tip - foot).x) * 0.3f;
    drawing.Fill({foot, middle - side, tip}, Shaded(color, 1.12f));
    drawing.Fill({foot, middle + side, tip}, Shaded(color, 0.74f));
}

void DrawEar(Drawing& drawing, const Vector2& band, float degrees, float length, const Color& color)
{
    const Vector2 top = OnCircle(band, length, degrees);
    drawing.Bar(band, top, 1.8f, Shaded(color, 0.72f));
    for (int pair = 0; pair < 4; ++pair)
    {
        // The four pairs sit at 0.42, 0.59, 0.76 and 0.93 of the stalk, each over the one below.
        // The single grain at the tip comes last and covers where the top pair meets.
        const Vector2 foot = band + (top - band) * (0.42f + 0.17f * static_cast<float>(pair));
        DrawGrain(drawing, foot, 9, degrees - 36, color);
        DrawGrain(drawing, foot, 9, degrees + 36, color);
    }
    DrawGrain(drawing, top - (top - band) * 0.06f, 9.5f, degrees, color);
}
}

Engine::Picture DrawHarvestSurge()
{
    Drawing drawing;
    const Color gold = Hex("F0BD3F");
    const Vector2 band(24, 36.5f);
    // The stalks spread below the band as the ears do above it.
    for (const float degrees : {-150.0f, -166.0f, 180.0f, 166.0f, 150.0f})
        drawing.Bar(band, OnCircle(band, 10.5f, degrees), 2.4f, Shaded(gold, 0.75f));
    // The outer ears are drawn first and slightly darker, so the middle one stands in front. The
    // ribbon follows and hides where stalks and ears meet.
    DrawEar(drawing, band, -37, 26, Shaded(gold, 0.94f));
    DrawEar(drawing, band, 37, 26, Shaded(gold, 0.94f));
    DrawEar(drawing, band, 0, 27.5f, gold);
    drawing.Fill({{18, 34}, {30, 34}, {29.5f, 39}, {18.5f, 39}}, Hex("B5543F"));
    drawing.Fill({{18, 34}, {30, 34}, {29.9f, 35.6f}, {18.1f, 35.6f}}, Hex("D97A5C"));
    return drawing.Develop(gold);
}

Engine::Picture DrawWorkshopMomentum()
{
    Drawing drawing;
    const Color copper = Hex("D98D4E");
    const Vector2 center(24, 24);
    constexpr int Teeth = 8;
    for (int tooth = 0; tooth < Teeth; ++tooth)
    {
        // The cosine peaks at 315 degrees, the upper left: the tooth there gets 1.2 and the
        // opposite one 0.7.
        const float middle = 360.0f / Teeth * static_cast<float>(tooth);
        // Lit from the upper left.
        const Color color = Shaded(copper, 0.95f + 0.25f * std::cos((middle + 45) / 180 * std::numbers::pi_v<float>));
        // Each tooth brings its own piece of the ring. Eight pieces need 22.5 degrees to either
        // side; 22.6 makes them overlap a little, so no thin gaps show. Inside a radius of 7.5 the
        // wheel stays open.
        drawing.Fill({OnCircle(center, 7.5f, middle - 22.6f), OnCircle(center, 17.5f, middle - 22.6f),
                      OnCircle(center, 17.2f, middle - 13), OnCircle(center, 22.5f, middle - 9),
                      OnCircle(center, 22.5f, middle + 9), OnCircle(center, 17.2f, middle + 13),
                      OnCircle(center, 17.5f, middle + 22.6f), OnCircle(center, 7.5f, middle + 22.6f)},
                     color);
    }
    // The hammer, with a dark gap around it.
    const Vector2 foot(11, 41), neck(30, 16);
    const Vector2 along = glm::normalize(neck - foot), side(-along.y, along.x);
    // The length is measured across the handle and the width along it, both from the middle. The
    // last two values choose a part of the length: -1 is the end at the upper left, 1 the one at
    // the lower right.
    const auto head = [&](float length, float width, const Color& color, float from, float to) {
        const Vector2 middle = neck + along * 1.5f;
        drawing.Fill({middle + side * (length * from) + along * width, middle + side * (length * to) + along * width,
                      middle + side * (length * to) - along * width, middle + side * (length * from) - along * width},
                     color);
    };
    const Color gap = Hex("2A1A10");
    // The dark shapes are larger than the hammer by 1.6 on each side and go first, which leaves an
    // even border between hammer and wheel.
    drawing.Bar(foot - along * 1.6f, neck, 7.2f, gap);
    head(12.1f, 6.4f, gap, -1, 1);
    drawing.Bar(foot, neck, 4, Hex("B98A5E"));
    // Moved aside by 1 with a width of 2, this strip covers exactly one half of the handle.
    drawing.Bar(foot - side * 1.0f, neck - side * 1.0f, 2, Hex("8F6642"));
    const Color steel = Hex("E4E9E6");
    // The head is drawn after the handle to cover its upper end, and then both of its ends are
    // darkened.
    head(10.5f, 4.8f, steel, -1, 1);
    head(10.5f, 4.8f, Shaded(steel, 0.78f), -1, -0.62f);
    head(10.5f, 4.8f, Shaded(steel, 0.9f), 0.62f, 1);
    return drawing.Develop(copper);
}

Engine::Picture DrawFrontierWard()
{
    Drawing drawing;
    const Color blue = Hex("69BBDD");
    const Vector2 center(24, 22);
    // Scales the outline about the centre. At 0.84 the top point moves from y = 2 to 5.2, so the
    // pale shape beneath shows as a rim.
    const auto shield = [&](float size) {
        Outline outline{{24, 2},  {32, 6},        {43, 7.5f}, {42, 23},  {36.5f, 35.5f},
                        {24, 46}, {11.5f, 35.5f}, {6, 23},    {5, 7.5f}, {16, 6}};
        for (Vector2& point : outline) point = center + (point - center) * size;
        return outline;
    };
    drawing.Fill(shield(1), Hex("D5EEF7"));
    // Facets about the middle, lit from the upper left.
    const Outline field = shield(0.84f);
    // One light for each edge of the outline, in the same order, so both lists must keep the same
    // length. The brightest, 1.06, belongs to the facet at the upper left, and 0.5 to the one at
    // the lower right.
    constexpr float Lights[] = {0.82f, 0.74f, 0.62f, 0.55f, 0.5f, 0.62f, 0.8f, 0.92f, 1.06f, 0.98f};
    for (std::size_t i = 0; i < field.size(); ++i)
        drawing.Fill({center, field[i], field[(i + 1) % field.size()]}, Shaded(blue, Lights[i]));
    constexpr int Rays = 4;
    for (int ray = 0; ray < Rays; ++ray)
    {
        const float degrees = 360.0f / Rays * static_cast<float>(ray);
        // Upright rays reach 13 and level ones 10. Each has a light and a dark half that meet on
        // its axis, and neighbouring rays share the inner corner at radius 4.
        const Vector2 tip = OnCircle(center, ray % 2 ? 10 : 13, degrees);
        drawing.Fill({center, OnCircle(center, 4, degrees - 45), tip}, Hex("FFF6E2"));
        drawing.Fill({center, OnCircle(center, 4, degrees + 45), tip}, Hex("E6D3AC"));
    }
    return drawing.Develop(Hex("D5EEF7"));
}
}
