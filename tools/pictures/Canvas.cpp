/*
 * Works on pictures in linear light, several rows at a time, and turns them into JPEG bytes.
 * AddGlow shrinks the picture, blurs the small copy at two radii and mixes both back through
 * Sample. Save comes last, because its tone curve and rounding leave values that can no longer be
 * averaged as light.
 */
#include "tools/pictures/Canvas.h"

#include "engine/math/Numbers.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>

#include <atomic>
#include <cstdint>
#include <thread>

namespace Pictures
{
namespace
{
// Bends bright light softly towards white instead of cutting it.
float Develop(float light)
{
    // The curve gives 0 for 0 and about 0.80 for 1. For very large light it nears 2.51 / 2.43, a
    // little over 1, hence the clamp.
    const float x = std::max(0.0f, light);
    return Engine::Clamp01((x * (2.51f * x + 0.03f)) / (x * (2.43f * x + 0.59f) + 0.14f));
}

float ToDisplay(float light) { return std::pow(Develop(light), 1 / 2.2f); }
}

float Chance(int x, int y, int which)
{
    // Unsigned arithmetic wraps on overflow, so negative places work too. The 24 bits kept below
    // fit a float exactly, and the quotient stays under 1.
    std::uint32_t hash = x * 374761393u + y * 668265263u + which * 2246822519u;
    hash = (hash ^ (hash >> 13)) * 1274126177u;
    return static_cast<float>((hash ^ (hash >> 16)) & 0xFFFFFF) / (1 << 24);
}

void ForRows(int rows, const std::function<void(int row)>& work)
{
    // The shared counter hands each row to one helper, so the work may write its own row without a
    // lock. The join must come before the return, as the helpers hold references to locals.
    std::atomic<int> next = 0;
    std::vector<std::thread> helpers;
    const unsigned count = std::max(1u, std::thread::hardware_concurrency() / 2);
    for (unsigned i = 0; i < count; ++i)
        helpers.emplace_back([&] {
            for (int row = next++; row < rows; row = next++) work(row);
        });
    for (std::thread& helper : helpers) helper.join();
}

Vector3 Canvas::Sample(float x, float y) const
{
    // Pixel centres lie at half steps. The upper limit keeps left + 1 inside: with Width 4 and x =
    // 1, 3.5 becomes 2.999, which mixes pixels 2 and 3.
    const float column = std::clamp(x * Width - 0.5f, 0.0f, Width - 1.001f);
    const float row = std::clamp(y * Height - 0.5f, 0.0f, Height - 1.001f);
    const int left = static_cast<int>(column), top = static_cast<int>(row);
    const float across = column - left, down = row - top;
    return (At(left, top) * (1 - across) + At(left + 1, top) * across) * (1 - down) +
           (At(left, top + 1) * (1 - across) + At(left + 1, top + 1) * across) * down;
}

Canvas Canvas::Smaller(int factor) const
{
    Canvas result(Width / factor, Height / factor);
    ForRows(result.Height, [&](int y) {
        for (int x = 0; x < result.Width; ++x)
        {
            Vector3 sum(0);
            for (int i = 0; i < factor * factor; ++i) sum += At(x * factor + i % factor, y * factor + i / factor);
            result.At(x, y) = sum / static_cast<float>(factor * factor);
        }
    });
    return result;
}

Canvas Canvas::Blurred(int radius) const
{
    Canvas across(Width, Height), result(Width, Height);
    const auto blur = [&](const Canvas& from, Canvas& to, int stepX, int stepY) {
        ForRows(Height, [&](int y) {
            for (int x = 0; x < Width; ++x)
            {
                Vector3 sum(0);
                float weights = 0;
                for (int i = -radius; i <= radius; ++i)
                {
                    // The radius must be at least 1, as its square divides here.
                    const float weight = std::exp(-4.0f * i * i / (radius * radius));
                    sum += from.At(std::clamp(x + i * stepX, 0, Width - 1), std::clamp(y + i * stepY, 0, Height - 1)) *
                           weight;
                    weights += weight;
                }
                to.At(x, y) = sum / weights;
            }
        });
    };
    // Two passes in one direction each replace a square one: radius 26 reads 53 + 53 pixels
    // instead of 53 * 53. The second pass needs the first one finished.
    blur(*this, across, 1, 0);
    blur(across, result, 0, 1);
    return result;
}

void Canvas::AddGlow(float strength)
{
    // A width of 1920 gives 480 here, and radii of 4 and 26. The near radius reaches 1 only from a
    // width of 400.
    const Canvas small = Smaller(4);
    const Canvas near = small.Blurred(small.Width / 100), far = small.Blurred(small.Width / 18);
    ForRows(Height, [&](int y) {
        for (int x = 0; x < Width; ++x)
        {
            const float across = (x + 0.5f) / Width, down = (y + 0.5f) / Height;
            const Vector3 glow = near.Sample(across, down) * 0.5f + far.Sample(across, down) * 0.5f;
            At(x, y) = At(x, y) * (1 - strength) + glow * strength;
        }
    });
}

bool Canvas::Save(const std::string& path, float exposure) const
{
    std::vector<std::uint8_t> bytes(static_cast<std::size_t>(Width) * Height * 3);
    ForRows(Height, [&](int y) {
        for (int x = 0; x < Width; ++x)
        {
            const Vector2 fromCenter((x + 0.5f) / Width - 0.5f, (y + 0.5f) / Height - 0.5f);
            const float shade = 1 - 0.55f * Engine::SmoothStep(glm::dot(fromCenter, fromCenter) * 1.5f);
            const Vector3 light = At(x, y) * exposure * shade;
            for (int i = 0; i < 3; ++i)
            {
                // Even colours would show steps without a little grain.
                const float value = ToDisplay(light[i]) * 255 + (Chance(x, y) - 0.5f) * 1.6f;
                // Adding 0.5 rounds to the nearest level; the clamp has to come before the cast to
                // a byte.
                bytes[(static_cast<std::size_t>(y) * Width + x) * 3 + i] =
                    static_cast<std::uint8_t>(std::clamp(value + 0.5f, 0.0f, 255.0f));
            }
        }
    });
    return stbi_write_jpg(path.c_str(), Width, Height, 3, bytes.data(), 92) != 0;
}
}
