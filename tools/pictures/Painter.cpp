/*
 * Turns triangles into a lit picture without a graphics card. Painter first draws the scene as
 * seen from the sun, once close and once wide, and from straight above; these maps answer later
 * questions about shadow and open sky. For a picture, Sight finds the front face at each pixel,
 * then the colour is lit, covered by water, dimmed by haze and overlaid with puffs, in that order.
 * With water, Paint makes a mirrored picture first and the main pass reads from it. ForRows
 * callbacks write just their own rows, so rows don't depend on one another.
 */
#include "tools/pictures/Painter.h"

#include "engine/math/Noise.h"
#include "engine/math/Numbers.h"

#include <array>
#include <cstdint>

namespace Pictures
{
using Engine::Clamp01;
using Engine::Normalized;

namespace
{
constexpr int NoFace = -1;

// How points of the world come onto a plane. Nearer points have the larger closeness, which is even across a face.
struct Projection
{
    // The three axes have length 1 and stand at right angles, so ToView needs no more than three
    // dot products.
    Vector3 Eye, Right, Up, Forward;
    // Half the width and height at distance 1, or of the whole picture when it has no perspective.
    float HalfWidth, HalfHeight;
    bool IsParallel;

    static Projection From(const View& view, float aspect)
    {
        Projection result;
        result.Eye = view.Eye;
        result.Forward = Normalized(view.Target - view.Eye);
        // A view straight up or down would leave this axis without length.
        result.Right = Normalized(glm::cross(Vector3(0, 1, 0), result.Forward));
        result.Up = glm::cross(result.Forward, result.Right);
        // Dividing by 360 instead of 180 gives half the angle: a field of 50 degrees becomes the
        // tangent of 25, about 0.466.
        result.HalfHeight = std::tan(view.FieldOfViewDegrees / 360 * 3.14159265f);
        result.HalfWidth = result.HalfHeight * aspect;
        result.IsParallel = false;
        return result;
    }

    static Projection Along(const Vector3& direction, const Vector3& center, float half)
    {
        Projection result;
        result.Forward = direction;
        // The map from above looks straight down, where the usual upright axis is parallel to the
        // direction and the cross product would vanish.
        const Vector3 upright = std::abs(direction.y) > 0.99f ? Vector3(0, 0, 1) : Vector3(0, 1, 0);
        result.Right = Normalized(glm::cross(upright, direction));
        result.Up = glm::cross(direction, result.Right);
        result.Eye = center;
        result.HalfWidth = result.HalfHeight = half;
        result.IsParallel = true;
        return result;
    }

    // The same picture in still water.
    Projection Mirrored(float level) const
    {
        // An eye at 7.5 over water at 0 moves to -7.5 and its axes are flipped. A point in the
        // reflection then lands on the same x and y as in the main picture, so PaintWater can read
        // the mirror at its own pixel.
        Projection result = *this;
        result.Eye.y = 2 * level - Eye.y;
        for (Vector3* axis : {&result.Right, &result.Up, &result.Forward}) axis->y = -axis->y;
        return result;
    }

    Vector3 ToView(const Vector3& point) const
    {
        const Vector3 offset = point - Eye;
        return {glm::dot(offset, Right), glm::dot(offset, Up), glm::dot(offset, Forward)};
    }
    // x and y are 0..1 from the top left corner, z is the closeness.
    Vector3 ToPlane(const Vector3& inView) const
    {
        // With perspective, 1 / z changes evenly across the picture while z doesn't, so Fill can
        // blend it between corners. The point must lie in front of the eye, which the cut in Draw
        // ensures for faces.
        const float scale = IsParallel ? 1 : 1 / inView.z;
        return {0.5f + 0.5f * inView.x * scale / HalfWidth, 0.5f - 0.5f * inView.y * scale / HalfHeight,
                IsParallel ? -inView.z : scale};
    }
    Vector3 Ray(float x, float y) const
    {
        // Undoes ToPlane for views with perspective; the middle, 0.5 and 0.5, gives Forward.
        return Normalized(Forward + Right * ((2 * x - 1) * HalfWidth) + Up * ((1 - 2 * y) * HalfHeight));
    }
};

// Which face is in front at each pixel, and how close it is.
class Sight
{
public:
    // Pixels start as far away as can be: 0 with perspective, where closeness is 1 / z, but -1e9
    // without, where closeness can be negative.
    Sight(const Shapes& shapes, const Projection& projection, int width, int height, float lowest)
        : Width(width), Height(height), projection(projection),
          closeness(static_cast<std::size_t>(width) * height, projection.IsParallel ? -1e9f : 0),
          face(closeness.size(), NoFace)
    {
        constexpr int Bands = 24;
        // A band goes through all faces but fills its own rows alone, so no two bands write the
        // same pixel. The end of one band is the start of the next: at height 1000 the first two
        // are 0 to 41 and 41 to 83.
        ForRows(Bands, [&](int band) {
            const int top = height * band / Bands, bottom = height * (band + 1) / Bands;
            const auto& faces = shapes.Faces();
            for (std::size_t i = 0; i < faces.size(); ++i) Draw(faces[i], static_cast<int>(i), top, bottom, lowest);
        });
    }

    const int Width;
    const int Height;
    int FaceAt(int x, int y) const { return face[static_cast<std::size_t>(y) * Width + x]; }
    float ClosenessAt(int x, int y) const { return closeness[static_cast<std::size_t>(y) * Width + x]; }

private:
    void Draw(const Face& shape, int index, int top, int bottom, float lowest)
    {
        // Only what lies above the water and in front of the eye; a cut triangle has up to five corners.
        std::array<Vector3, 8> corners{shape.A, shape.B, shape.C};
        int count = 3;
        // Keeps the part of the polygon where distance is not negative. An edge from 1 to -3 is
        // split at a quarter of its length. One cut adds at most one corner, and when nothing is
        // left the count is 0 and the loops below do nothing.
        const auto cut = [&](auto distance) {
            std::array<Vector3, 8> kept;
            int keptCount = 0;
            for (int i = 0; i < count; ++i)
            {
                const Vector3 from = corners[i], to = corners[(i + 1) % count];
                const float a = distance(from), b = distance(to);
                if (a >= 0) kept[keptCount++] = from;
                if ((a >= 0) != (b >= 0)) kept[keptCount++] = from + (to - from) * (a / (a - b));
            }
            corners = kept;
            count = keptCount;
        };
        // Must come before ToView, since the water level is a height in the world.
        if (std::min({shape.A.y, shape.B.y, shape.C.y}) < lowest)
            cut([&](const Vector3& point) { return point.y - lowest; });
        for (int i = 0; i < count; ++i) corners[i] = projection.ToView(corners[i]);
        constexpr float Nearest = 0.05f;
        // Keeps ToPlane from dividing by zero or by a depth behind the eye. A parallel view has no
        // such point.
        if (!projection.IsParallel) cut([&](const Vector3& point) { return point.z - Nearest; });
        for (int i = 0; i < count; ++i)
        {
            corners[i] = projection.ToPlane(corners[i]);
            corners[i].x *= Width;
            corners[i].y *= Height;
        }
        // The cut shape is still convex, so a fan from its first corner covers it.
        for (int i = 2; i < count; ++i) Fill(corners[0], corners[i - 1], corners[i], index, top, bottom);
    }

    void Fill(const Vector3& a, const Vector3& b, const Vector3& c, int index, int top, int bottom)
    {
        const int left = std::max(0, static_cast<int>(std::min({a.x, b.x, c.x})));
        const int right = std::min(Width - 1, static_cast<int>(std::max({a.x, b.x, c.x})));
        const int first = std::max(top, static_cast<int>(std::min({a.y, b.y, c.y})));
        const int last = std::min(bottom - 1, static_cast<int>(std::max({a.y, b.y, c.y})));
        // Twice the area, with a sign that depends on the winding. Dividing by it makes the shares
        // positive inside for both windings, which the mirrored view needs because it reverses
        // them. Faces seen edge-on have no area and are dropped.
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (left > right || first > last || area == 0) return;
        for (int y = first; y <= last; ++y)
        {
            for (int x = left; x <= right; ++x)
            {
                const float px = x + 0.5f, py = y + 0.5f;
                const float shareB = ((px - a.x) * (c.y - a.y) - (py - a.y) * (c.x - a.x)) / area;
                const float shareC = ((b.x - a.x) * (py - a.y) - (b.y - a.y) * (px - a.x)) / area;
                if (shareB < 0 || shareC < 0 || shareB + shareC > 1) continue;
                const float close = a.z + (b.z - a.z) * shareB + (c.z - a.z) * shareC;
                const std::size_t pixel = static_cast<std::size_t>(y) * Width + x;
                // On a tie the face that came first stays, so the result follows the order in
                // Shapes.
                if (close <= closeness[pixel]) continue;
                closeness[pixel] = close;
                face[pixel] = index;
            }
        }
    }

    const Projection projection;
    // Must be declared before face, which takes its size from it.
    std::vector<float> closeness;
    std::vector<int> face;
};

// A height below all scenes, for passes that must not cut at the water.
constexpr float Everything = -1e9f;

// What a far light sees is lit; the rest lies in its shadow.
class Shade
{
public:
    // The direction runs from the light towards the scene and must have length 1. A texel is the
    // side of one map pixel in the world: about 0.04 for a half of 130 at size 6144, about 0.52
    // for 1600.
    Shade(const Shapes& shapes, const Vector3& direction, const Vector3& center, float half, int size)
        : projection(Projection::Along(direction, center, half)), sight(shapes, projection, size, size, Everything),
          texel(2 * half / size)
    {}

    bool Covers(const Vector3& point) const
    {
        // The margin of one percent keeps the samples around a point inside the map.
        const Vector3 at = projection.ToPlane(projection.ToView(point));
        return at.x > 0.01f && at.x < 0.99f && at.y > 0.01f && at.y < 0.99f;
    }
    // 0 in full shadow, 1 in full light.
    float LightAt(const Vector3& point, const Vector3& normal, int softness) const
    {
        // The step along the normal, together with the tolerance in the comparison below, keeps a
        // face from casting a shadow on itself through the coarse map pixels. With a zero normal
        // the tolerance alone remains.
        const Vector3 at = projection.ToPlane(projection.ToView(point + normal * (texel * 1.5f)));
        const int x = static_cast<int>(at.x * sight.Width), y = static_cast<int>(at.y * sight.Height);
        int lit = 0, all = 0;
        // A softness of 2 averages 25 samples, and 0 takes a single one. Samples off the map count
        // as lit.
        for (int dy = -softness; dy <= softness; ++dy)
        {
            for (int dx = -softness; dx <= softness; ++dx, ++all)
            {
                if (x + dx < 0 || y + dy < 0 || x + dx >= sight.Width || y + dy >= sight.Height) ++lit;
                else lit += at.z > sight.ClosenessAt(x + dx, y + dy) - texel * 1.5f;
            }
        }
        return static_cast<float>(lit) / all;
    }
    // From straight above: how high the scene reaches at this place.
    float HeightAt(const Vector3& point) const
    {
        const Vector3 at = projection.ToPlane(projection.ToView(point));
        const int x = std::clamp(static_cast<int>(at.x * sight.Width), 0, sight.Width - 1);
        const int y = std::clamp(static_cast<int>(at.y * sight.Height), 0, sight.Height - 1);
        // Holds for a map that looks straight down, where closeness is the height above the eye.
        // An empty pixel gives a huge negative height, which OpenSky takes as nothing in the way.
        return projection.Eye.y + sight.ClosenessAt(x, y);
    }

private:
    const Projection projection;
    const Sight sight;
    const float texel;
};

// Builds its maps once and uses them for both the mirrored and the main picture. It keeps
// references to the shapes and the air, so both must outlive it.
class Painter
{
public:
    Painter(const Shapes& shapes, const View& view, const Air& air)
        : shapes(shapes), air(air), focus(view.Eye + Normalized(view.Target - view.Eye) * 90.0f),
          nearShade(shapes, -air.ToSun, focus, 130, 6144), farShade(shapes, -air.ToSun, focus, 1600, 6144),
          above(shapes, {0, -1, 0}, focus, 130, 4096)
    {}

    Canvas Paint(const Projection& projection, int width, int height, const Canvas* mirror) const
    {
        Canvas canvas(width, height);
        // The mirrored pass, which gets no mirror itself, leaves out what lies under water, or it
        // would show in the reflection. The main pass keeps it, to be seen through the surface.
        const Sight sight(shapes, projection, width, height, mirror ? Everything : air.WaterLevel.value_or(Everything));
        const Canvas beams = PaintBeams(projection, sight).Blurred(3);
        ForRows(height, [&](int y) {
            for (int x = 0; x < width; ++x)
            {
                const float across = (x + 0.5f) / width, down = (y + 0.5f) / height;
                const Vector3 ray = projection.Ray(across, down);
                const int face = sight.FaceAt(x, y);
                // Closeness measures depth along Forward, so the slant of the ray is divided out:
                // depth 10 at a cosine of 0.8 is a distance of 12.5. Sky gets a very large
                // distance and so passes through haze as well.
                float distance =
                    face == NoFace ? 1e5f : 1 / (sight.ClosenessAt(x, y) * glm::dot(ray, projection.Forward));
                Vector3 light =
                    face == NoFace ? air.Sky(ray) : LightOf(shapes.Faces()[face], projection.Eye + ray * distance, ray);
                // Water must come first: it shortens the distance, so that haze and puffs count
                // just as far as the surface.
                if (mirror) PaintWater(projection, ray, across, down, *mirror, light, distance);
                light = ThroughHaze(light, projection.Eye, ray, distance, beams.Sample(across, down).x);
                canvas.At(x, y) = ThroughPuffs(light, projection.Eye, ray, distance);
            }
        });
        return canvas;
    }

private:
    float SunAt(const Vector3& point, const Vector3& normal, int softness) const
    {
        // The close map is finer and is asked first. Beyond both maps a point counts as lit.
        if (nearShade.Covers(point)) return nearShade.LightAt(point, normal, softness);
        return farShade.Covers(point) ? farShade.LightAt(point, normal, softness) : 1;
    }

    // The share of the sky that is open above a point.
    float OpenSky(const Vector3& point) const
    {
        if (!above.Covers(point)) return 1;
        float hidden = 0;
        constexpr int Directions = 8;
        // Looks for the steepest rise in eight directions and turns it into the sine of its angle:
        // a slope of 1 hides about 0.71 of that side. Since the sum is scaled by 0.85, some sky
        // light remains even in a deep hole.
        for (int i = 0; i < Directions; ++i)
        {
            const float angle = 6.2831853f * (i + 0.3f) / Directions;
            float steepest = 0;
            for (const float away : {0.35f, 1.0f, 2.6f})
            {
                const Vector3 there = point + Vector3(std::cos(angle), 0, std::sin(angle)) * away;
                steepest = std::max(steepest, (above.HeightAt(there) - point.y - 0.05f) / away);
            }
            hidden += steepest / std::sqrt(1 + steepest * steepest);
        }
        return 1 - 0.85f * hidden / Directions;
    }

    Vector3 LightOf(const Face& face, const Vector3& point, const Vector3& ray) const
    {
        if (face.Kind == Matter::Glow) return face.Color;
        Vector3 normal = Normalized(glm::cross(face.B - face.A, face.C - face.A));
        // Faces have two sides, so the winding in Shapes doesn't matter for the light.
        if (glm::dot(normal, ray) > 0) normal = -normal;

        const float toSun = glm::dot(normal, air.ToSun);
        float sun = std::max(0.0f, toSun);
        // Light shines through leaves: 1 when facing the sun, 0.15 edge-on and 0.6 when lit from
        // straight behind.
        if (face.Kind == Matter::Leaf) sun = std::max(sun, 0.0f) * 0.85f + 0.15f + 0.45f * std::max(0.0f, -toSun);
        const float shade = sun > 0 ? SunAt(point, normal, 2) : 0;
        const float open = OpenSky(point);
        Vector3 light = air.Sun * (sun * shade);
        light += Engine::Blend(air.FromGround, air.FromSky, normal.y * 0.5f + 0.5f) * open;
        for (const Lamp& lamp : air.Lamps)
        {
            const Vector3 way = lamp.Place - point;
            const float squared = glm::dot(way, way);
            const float facing = std::max(0.0f, glm::dot(normal, way) / std::sqrt(squared)) * 0.8f + 0.2f;
            // The added 0.6 limits the brightness close to a lamp. Lamps cast no shadows, as no
            // map is asked here.
            light += lamp.Light * (facing / (squared + 0.6f));
        }
        return face.Color * light;
    }

    void PaintWater(const Projection& projection, const Vector3& ray, float across, float down, const Canvas& mirror,
                    Vector3& light, float& distance) const
    {
        if (!air.WaterLevel || ray.y >= 0) return;
        const float toWater = (*air.WaterLevel - projection.Eye.y) / ray.y;
        // The surface counts only if it lies ahead and nearer than the face already found.
        if (toWater < 0 || toWater >= distance) return;

        const Vector3 point = projection.Eye + ray * toWater;
        // The two layers together range from 0 to 1.5, so taking off 0.75 below lets the ripples
        // bend both ways.
        const auto wave = [&](float x, float z) {
            return Engine::Noise(x * 0.9f, z * 0.35f) + 0.5f * Engine::Noise(x * 2.3f + 40, z * 0.9f);
        };
        // Ripples weaken with distance, to half at 25, or far water would dissolve into noise.
        const float calm = air.Ripples / (1 + toWater * 0.04f);
        const float bendX = (wave(point.x + 900, point.z + 900) - 0.75f) * 0.02f * calm;
        const float bendY = (wave(point.x + 1400, point.z + 700) - 0.75f) * 0.07f * calm;
        // Depth straight down, not along the ray: 10 further at a fall of 0.1 is 1 deep. From 1.25
        // on, the bottom is hidden by the water colour.
        const float depth = (distance - toWater) * -ray.y;
        // Straight down 5 percent is reflected, and at a grazing look nearly everything.
        const float mirrored = 0.05f + 0.95f * std::pow(1 - Clamp01(-ray.y), 4.0f);
        const Vector3 below = Engine::Blend(light * 0.5f, air.WaterColor, Clamp01(depth * 0.8f));
        light = Engine::Blend(below, mirror.Sample(across + bendX, down + bendY), mirrored);
        distance = toWater;
    }

    float HazeBetween(const Vector3& eye, const Vector3& ray, float distance) const
    {
        // Haze thins out exponentially with height, and this is its exact mean along the ray
        // relative to the eye. A climb of one HazeHeight gives about 0.63; a level ray would be 0
        // / 0 and takes 1 instead.
        const float climb = ray.y * distance / air.HazeHeight;
        const float mean = std::abs(climb) < 1e-3f ? 1 : (1 - std::exp(-std::min(climb, 60.0f))) / climb;
        return air.Haze * distance * std::exp(-eye.y / air.HazeHeight) * std::max(0.0f, mean);
    }

    Vector3 ThroughHaze(const Vector3& light, const Vector3& eye, const Vector3& ray, float distance,
                        float openToSun) const
    {
        const float clear = std::exp(-HazeBetween(eye, ray, distance));
        const float toSun = std::max(0.0f, glm::dot(ray, air.ToSun));
        // Beams are strongest towards the sun, 2.5, and fall to 0.25 at right angles and beyond.
        const float glow = 0.25f + 0.75f * std::pow(toSun, 6.0f) + 1.5f * std::pow(toSun, 60.0f);
        return light * clear + (air.HazeColor + air.Beams * (glow * openToSun)) * (1 - clear);
    }

    // How much of the haze in front of each place the sun reaches.
    Canvas PaintBeams(const Projection& projection, const Sight& sight) const
    {
        Canvas beams(sight.Width / 4, sight.Height / 4);
        ForRows(beams.Height, [&](int y) {
            for (int x = 0; x < beams.Width; ++x)
            {
                const Vector3 ray = projection.Ray((x + 0.5f) / beams.Width, (y + 0.5f) / beams.Height);
                // One ray stands for a block of 4 by 4 pixels and takes its depth near the middle.
                // Sky has closeness 0 and ends at 600.
                const float close = sight.ClosenessAt(x * 4 + 2, y * 4 + 2);
                const float end = std::min(600.0f, close > 0 ? 1 / (close * glm::dot(ray, projection.Forward)) : 600);
                constexpr int Steps = 40;
                float lit = 0, all = 1e-6f;
                for (int i = 0; i < Steps; ++i)
                {
                    // Neighbouring pixels shift their steps by up to 0.35, which breaks up
                    // stripes; the blur in Paint then smooths the pattern.
                    const float share = (i + 0.5f + 0.35f * ((x * 7 + y * 3) % 5 - 2) / 2.0f) / Steps;
                    // Squaring crowds the steps near the eye, with the middle one at a quarter of
                    // the way. The weight below grows with share because the steps grow longer
                    // with it.
                    const float distance = end * share * share;
                    const Vector3 point = projection.Eye + ray * distance;
                    const float weight = share * std::exp(-std::max(0.0f, point.y) / air.HazeHeight);
                    lit += weight * SunAt(point, Vector3(0), 0);
                    all += weight;
                }
                beams.At(x, y) = Vector3(lit / all);
            }
        });
        return beams;
    }

    Vector3 ThroughPuffs(Vector3 light, const Vector3& eye, const Vector3& ray, float distance) const
    {
        // Puffs are laid over each other in list order, so later ones cover earlier ones whatever
        // their distance.
        for (const Puff& puff : air.Puffs)
        {
            const Vector3 way = puff.Center - eye;
            const float along = glm::dot(way, ray);
            if (along < 0 || along > distance + puff.Radius) continue;
            const Vector3 off = eye + ray * along - puff.Center;
            const float inside = 1 - glm::dot(off, off) / (puff.Radius * puff.Radius);
            if (inside <= 0) continue;
            const float swirl = Engine::Noise(off.x / puff.Radius * 2 + puff.Center.x + 500,
                                              off.y / puff.Radius * 2 + puff.Center.y * 1.7f + 500);
            // Fades the puff where it meets a surface instead of cutting it: half remains if the
            // surface passes through its centre.
            const float hidden = Clamp01((distance - along) / puff.Radius + 0.5f);
            const float cover = 1 - std::exp(-puff.Density * inside * inside * hidden * (0.3f + 1.4f * swirl));
            light = Engine::Blend(light, puff.Color, cover);
        }
        return light;
    }

    const Shapes& shapes;
    const Air& air;
    // Must stay before the maps, whose construction uses it.
    const Vector3 focus;
    const Shade nearShade;
    const Shade farShade;
    const Shade above;
};
}

Canvas Paint(const Shapes& shapes, const View& view, const Air& air, int width, int height)
{
    const Painter painter(shapes, view, air);
    const Projection projection = Projection::From(view, static_cast<float>(width) / height);
    if (!air.WaterLevel) return painter.Paint(projection, width, height, nullptr);
    // Half the size saves three quarters of the pixels.
    const Canvas mirror = painter.Paint(projection.Mirrored(*air.WaterLevel), width / 2, height / 2, nullptr);
    return painter.Paint(projection, width, height, &mirror);
}
}
