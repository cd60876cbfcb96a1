#include "game/surface/GroundPattern.h"

#include "engine/draw/Texture.h"
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "engine/math/Vector.h"

#include <array>
#include <cmath>
#include <memory>
#include <numbers>
#include <vector>

namespace Vantreth
{
namespace
{
constexpr int Size = GroundPattern::Size;

// Values around a half that go on beyond every edge.
class Layer
{
public:
    explicit Layer(float value) { values.assign(static_cast<std::size_t>(Size) * Size, value); }

    float& At(int x, int y) { return values[static_cast<std::size_t>((y & (Size - 1)) * Size + (x & (Size - 1)))]; }

    // A soft round dab.
    void Dab(const Vector2& place, float radius, float value)
    {
        const int left = FloorToInt(place.x - radius), right = CeilToInt(place.x + radius);
        const int top = FloorToInt(place.y - radius), bottom = CeilToInt(place.y + radius);
        for (int y = top; y <= bottom; ++y)
            for (int x = left; x <= right; ++x)
            {
                const float dx = static_cast<float>(x) - place.x, dy = static_cast<float>(y) - place.y;
                const float share = Clamp01(radius + 0.5f - std::sqrt(dx * dx + dy * dy));
                float& here = At(x, y);
                here += (value - here) * share;
            }
    }

    std::uint8_t Byte(int index) const
    {
        return static_cast<std::uint8_t>(Clamp01(values[static_cast<std::size_t>(index)]) * 255 + 0.5f);
    }

private:
    std::vector<float> values;
};

// Tufts whose blades fan out, each turned its own way: the land is seen from all sides.
Layer PaintGrass(SeededRandom& random)
{
    Layer grass(0.42f);
    for (int i = 0; i < 1500; ++i)
    {
        const float x = random.Range(0, Size), y = random.Range(0, Size);
        const float light = random.Range(0.46f, 0.66f), size = random.Range(8, 18);
        const float turn = random.Range(0, 2 * std::numbers::pi_v<float>);
        for (float lean = -0.9f; lean <= 0.9f; lean += 0.45f)
        {
            float angle = turn + lean + random.Range(-0.2f, 0.2f);
            const float length = size * random.Range(0.7f, 1), tip = light + random.Range(-0.06f, 0.06f);
            const float bend = lean * 0.06f;
            Vector2 place(x, y);
            for (float along = 0; along < length; along += 1)
            {
                const float share = along / length;
                grass.Dab(place, 2.2f * (1 - share), Blend(0.37f, tip, share));
                place += Vector2(std::cos(angle), std::sin(angle));
                angle += bend;
            }
        }
    }
    return grass;
}

// Pebbles of many sizes, each lit from one side.
Layer PaintGravel(SeededRandom& random)
{
    Layer gravel(0.46f);
    for (int i = 0; i < 1500; ++i)
    {
        const float x = random.Range(0, Size), y = random.Range(0, Size);
        const float size = random.Range(0, 1), radius = 1.4f + 5.5f * size * size * size;
        const float value = random.Range(0.44f, 0.6f);
        gravel.Dab({x - 0.7f, y - 0.7f}, radius + 0.5f, 0.34f);
        gravel.Dab({x, y}, radius, value);
        gravel.Dab({x + radius * 0.25f, y + radius * 0.25f}, radius * 0.55f, value + 0.08f);
    }
    return gravel;
}

Layer PaintClouds(SeededRandom& random)
{
    Layer clouds(0);
    float strength = 0.52f;
    for (int cells = 8; cells <= 64; cells *= 2, strength *= 0.5f)
    {
        std::vector<float> corners(static_cast<std::size_t>(cells * cells));
        for (float& corner : corners) corner = static_cast<float>(random.NextDouble());
        const int step = Size / cells;
        const auto corner = [&](int x, int y) {
            return corners[static_cast<std::size_t>(y % cells * cells + x % cells)];
        };
        for (int y = 0; y < Size; ++y)
            for (int x = 0; x < Size; ++x)
            {
                const int column = x / step, row = y / step;
                const float across = SmoothStep(static_cast<float>(x % step) / static_cast<float>(step));
                const float along = SmoothStep(static_cast<float>(y % step) / static_cast<float>(step));
                clouds.At(x, y) +=
                    strength * Blend(Blend(corner(column, row), corner(column + 1, row), across),
                                     Blend(corner(column, row + 1), corner(column + 1, row + 1), across), along);
            }
    }
    return clouds;
}

struct Painting
{
    SeededRandom Random{1};
    std::vector<Layer> Layers;
    std::unique_ptr<Texture> Picture;
};
Painting& ThePainting()
{
    static Painting painting;
    return painting;
}
}

void GroundPattern::PaintNext()
{
    constexpr Layer (*painters[])(SeededRandom&) = {PaintGrass, PaintGravel, PaintClouds};
    Painting& painting = ThePainting();
    if (painting.Picture) return;
    painting.Layers.push_back(painters[painting.Layers.size()](painting.Random));
    if (painting.Layers.size() < std::size(painters)) return;

    std::vector<std::uint8_t> pixels;
    pixels.reserve(static_cast<std::size_t>(Size) * Size * 4);
    for (int i = 0; i < Size * Size; ++i)
    {
        for (const Layer& layer : painting.Layers) pixels.push_back(layer.Byte(i));
        pixels.push_back(0);
    }
    painting.Layers.clear();
    painting.Picture = std::make_unique<Texture>(Size, Size, TextureFormat::Rgba, TextureFilter::Pattern);
    painting.Picture->Update(pixels.data());
}

const Engine::Texture& GroundPattern::Picture()
{
    while (!ThePainting().Picture) PaintNext();
    return *ThePainting().Picture;
}
}
