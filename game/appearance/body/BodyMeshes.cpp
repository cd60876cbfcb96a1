#include "game/appearance/body/BodyMeshes.h"

#include "engine/math/Numbers.h"
#include "game/appearance/body/Loft.h"

#include <array>
#include <cmath>
#include <numbers>
#include <span>

namespace Vantreth
{
namespace
{
// Widths as a tailor takes them: from side to side.
struct Measure
{
    float Height, Width, Depth;
};

std::vector<LoftRing> Rings(std::span<const Measure> measures)
{
    std::vector<LoftRing> rings;
    for (const Measure& of : measures) rings.push_back({of.Height, of.Width / 2, of.Depth / 2});
    return rings;
}

constexpr Measure Pelvis[] = {{-0.5f, 0.66f, 0.72f},  {-0.38f, 0.72f, 0.8f}, {-0.22f, 0.84f, 0.9f},
                              {-0.04f, 0.96f, 0.98f}, {0.14f, 1, 1},         {0.3f, 0.96f, 0.96f},
                              {0.43f, 0.88f, 0.88f},  {0.5f, 0.8f, 0.8f}};

// Above the shoulders it runs on up to the neck.
constexpr Measure Torso[] = {{-0.5f, 0.68f, 0.76f},  {-0.4f, 0.65f, 0.75f}, {-0.27f, 0.68f, 0.77f},
                             {-0.12f, 0.73f, 0.81f}, {0.04f, 0.8f, 0.86f},  {0.19f, 0.88f, 0.92f},
                             {0.31f, 0.96f, 0.97f},  {0.39f, 1, 0.98f},     {0.45f, 0.93f, 0.91f},
                             {0.48f, 0.74f, 0.76f},  {0.5f, 0.62f, 0.62f},  {0.53f, 0.3f, 0.42f}};

constexpr Measure Waistband[] = {{-0.5f, 0.94f, 0.94f}, {0, 1, 1}, {0.5f, 0.93f, 0.94f}};

constexpr Measure LimbMeasures[] = {{-0.59f, 0, 0},         {-0.575f, 0.28f, 0.28f}, {-0.535f, 0.52f, 0.52f},
                                    {-0.48f, 0.67f, 0.67f}, {-0.42f, 0.72f, 0.72f},  {-0.18f, 0.79f, 0.79f},
                                    {0.2f, 0.91f, 0.91f},   {0.4f, 0.99f, 0.99f},    {0.48f, 0.92f, 0.92f},
                                    {0.55f, 0.7f, 0.7f},    {0.585f, 0.4f, 0.4f},    {0.6f, 0, 0}};

// The same below a joint: boot or hand covers its lower end.
constexpr Measure LowerLimbMeasures[] = {
    {-0.5f, 0.72f, 0.72f}, {-0.18f, 0.79f, 0.79f}, {0.2f, 0.91f, 0.91f}, {0.4f, 0.99f, 0.99f},
    {0.48f, 0.92f, 0.92f}, {0.55f, 0.7f, 0.7f},    {0.585f, 0.4f, 0.4f}, {0.6f, 0, 0}};

constexpr Measure SleeveMeasures[] = {{-0.47f, 0.74f, 0.74f},
                                      {-0.485f, 0.9f, 0.9f},
                                      {-0.46f, 0.96f, 0.96f},
                                      {-0.4f, 0.94f, 0.94f},
                                      {-0.37f, 0.87f, 0.87f},
                                      {0.1f, 0.95f, 0.95f},
                                      {0.36f, 1, 1},
                                      {0.46f, 0.94f, 0.94f},
                                      {0.54f, 0.72f, 0.72f},
                                      {0.585f, 0.4f, 0.4f},
                                      {0.6f, 0, 0}};

constexpr Measure HairMeasures[] = {{-0.5f, 0, 0},          {-0.47f, 0.4f, 0.4f}, {-0.4f, 0.62f, 0.62f},
                                    {-0.18f, 0.79f, 0.79f}, {0.2f, 0.95f, 0.95f}, {0.36f, 0.92f, 0.92f},
                                    {0.46f, 0.6f, 0.6f},    {0.5f, 0, 0}};

constexpr std::array<float, 10> HeadHeights{-1, -0.96f, -0.76f, -0.52f, -0.18f, 0.2f, 0.54f, 0.8f, 0.97f, 1};
constexpr std::array<float, 10> HeadRadii{0, 0.22f, 0.56f, 0.83f, 1, 0.99f, 0.89f, 0.61f, 0.22f, 0};
// The jaw is flatter.
constexpr float HeadDepth = 0.94f, JawDepth = 0.84f;

constexpr LoftRing Boot[] = {{-1, 0.31f, 0.375f, 0, 0.62f},    {-0.7f, 0.41f, 0.5f, 0, 0.43f},
                             {-0.35f, 0.51f, 0.46f, 0, 0.21f}, {0, 0.49f, 0.39f, 0, 0.05f},
                             {0.55f, 0.41f, 0.34f, 0, -0.01f}, {1, 0.35f, 0.31f, 0, -0.02f}};

// The plaits alternate from side to side.
constexpr LoftRing Braid[] = {{-0.5f, 0.09f, 0.0738f, 0, 0},       {-0.43f, 0.29f, 0.2378f, -0.014f, 0},
                              {-0.28f, 0.41f, 0.3362f, 0.024f, 0}, {-0.12f, 0.37f, 0.3034f, -0.03f, 0},
                              {0.04f, 0.47f, 0.3854f, 0.038f, 0},  {0.2f, 0.42f, 0.3444f, -0.04f, 0},
                              {0.36f, 0.5f, 0.41f, 0.045f, 0},     {0.5f, 0.45f, 0.369f, 0, 0}};

template <std::size_t Count>
Mesh& MakeOnce(std::string_view name, const Measure (&measures)[Count], int segments)
{
    return Loft::Make(name, Rings(measures), segments);
}

// ---- Hair that lies on the head

float HeadRadiusAt(float height)
{
    for (std::size_t i = 1; i < HeadHeights.size(); ++i)
        if (height <= HeadHeights[i])
            return Blend(HeadRadii[i - 1], HeadRadii[i], ShareBetween(HeadHeights[i - 1], HeadHeights[i], height));
    return 0;
}

// Where hair ends, from the middle of the forehead round to the nape.
float HairlineAt(float angle)
{
    constexpr Vector2 Line[] = {{0, 0.56f}, {28, 0.54f}, {48, 0.42f},  {62, 0.12f},  {72, -0.02f},
                                {82, 0.2f}, {98, 0.2f},  {112, -0.2f}, {135, -0.5f}, {180, -0.58f}};
    for (std::size_t i = 1; i < std::size(Line); ++i)
        if (angle <= Line[i].x)
            return Blend(Line[i - 1].y, Line[i].y, SmoothStep(ShareBetween(Line[i - 1].x, Line[i].x, angle)));
    return Line[std::size(Line) - 1].y;
}

MeshShape HairCapShape(int segments, int rows)
{
    constexpr float Thickness = 0.1f;
    MeshShape shape;
    shape.Positions.emplace_back(0, 1 + Thickness, 0);
    const auto count = static_cast<std::uint32_t>(segments);
    for (int row = 1; row <= rows; ++row)
        for (int segment = 0; segment < segments; ++segment)
        {
            const float turn = static_cast<float>(segment) / static_cast<float>(segments);
            const float angle = turn * 2 * std::numbers::pi_v<float>;
            const float line = HairlineAt(180 - std::abs(turn * 360 - 180));
            // The last row lies under the skin, so that no edge stands off.
            const float share = static_cast<float>(std::min(row, rows - 1)) / static_cast<float>(rows - 1);
            const float height = std::cos(share * std::acos(line));
            const float rise = row == rows ? -0.06f : Thickness * std::sqrt(1 - 0.75f * share * share * share);
            const float radius = HeadRadiusAt(height) + rise * std::sqrt(std::max(0.0f, 1 - height * height));
            shape.Positions.emplace_back(std::sin(angle) * radius, height + rise * height,
                                         std::cos(angle) * radius * HeadDepth);
        }
    for (std::uint32_t i = 0; i < count; ++i)
        shape.Triangles.insert(shape.Triangles.end(), {0, 1 + i, 1 + (i + 1) % count});
    for (std::uint32_t row = 0; row + 1 < static_cast<std::uint32_t>(rows); ++row)
        for (std::uint32_t i = 0; i < count; ++i)
        {
            const std::uint32_t a = 1 + row * count + i, b = 1 + row * count + (i + 1) % count;
            shape.Triangles.insert(shape.Triangles.end(), {a, a + count, b, b, a + count, b + count});
        }
    return shape;
}

// ---- A strip that bends around the chest

MeshShape ChestBandShape(std::uint32_t columns)
{
    MeshShape shape;
    for (std::uint32_t column = 0; column < columns; ++column)
    {
        const float u = static_cast<float>(column) / static_cast<float>(columns - 1) * 2 - 1;
        const float rise = 0.055f - 0.11f * std::abs(u), front = 0.525f - 0.19f * u * u;
        for (const float z : {front, front - 0.085f})
            for (const float y : {rise + 0.5f, rise - 0.5f}) shape.Positions.emplace_back(u / 2, y, z);
    }
    const auto face = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c, std::uint32_t d) {
        shape.Triangles.insert(shape.Triangles.end(), {a, b, c, c, b, d});
    };
    for (std::uint32_t p = 0; p < 4 * (columns - 1); p += 4)
    {
        face(p + 1, p + 5, p, p + 4);
        face(p + 2, p + 6, p + 3, p + 7);
        face(p, p + 4, p + 2, p + 6);
        face(p + 3, p + 7, p + 1, p + 5);
    }
    face(0, 2, 1, 3);
    face(4 * columns - 3, 4 * columns - 1, 4 * columns - 4, 4 * columns - 2);
    return shape;
}
}

Mesh& BodyMeshes::HumanPelvis()
{
    static Mesh& mesh = MakeOnce("Vantreth Smooth Integrated Human Pelvis", Pelvis, 16);
    return mesh;
}

Mesh& BodyMeshes::HumanTorso()
{
    static Mesh& mesh = MakeOnce("Vantreth Smooth Integrated Human Torso", Torso, 18);
    return mesh;
}

Mesh& BodyMeshes::FittedWaistband()
{
    static Mesh& mesh = MakeOnce("Vantreth Fitted Garment Waistband", Waistband, 18);
    return mesh;
}

Mesh& BodyMeshes::Limb()
{
    static Mesh& mesh = MakeOnce("Vantreth Seamless Human Limb", LimbMeasures, 12);
    return mesh;
}

Mesh& BodyMeshes::LowerLimb()
{
    static Mesh& mesh = MakeOnce("Vantreth Seamless Lower Limb", LowerLimbMeasures, 12);
    return mesh;
}

Mesh& BodyMeshes::Sleeve()
{
    static Mesh& mesh = MakeOnce("Vantreth Hemmed Sleeve", SleeveMeasures, 12);
    return mesh;
}

Mesh& BodyMeshes::HairDetail()
{
    static Mesh& mesh = MakeOnce("Vantreth Capped Tapered Hair Detail", HairMeasures, 12);
    return mesh;
}

Mesh& BodyMeshes::TaperedHead()
{
    static Mesh& mesh = []() -> Mesh& {
        std::vector<LoftRing> rings;
        for (std::size_t i = 0; i < HeadHeights.size(); ++i)
            rings.push_back({HeadHeights[i], HeadRadii[i], HeadRadii[i] * (i < 3 ? JawDepth : HeadDepth)});
        return Loft::Make("Vantreth Tapered Character Head", rings, 18);
    }();
    return mesh;
}

Mesh& BodyMeshes::HairCap()
{
    static Mesh& mesh = []() -> Mesh& {
        const auto make = [](int segments, int rows) {
            return std::make_unique<Mesh>("Vantreth Fitted Hair Cap", HairCapShape(segments, rows));
        };
        Mesh& cap = *make(36, 10).release();
        cap.SetSimpler({make(24, 6), make(14, 4), make(10, 3)});
        return cap;
    }();
    return mesh;
}

Mesh& BodyMeshes::WorkBoot()
{
    static Mesh& mesh = Loft::Make("Vantreth One Piece Work Boot", {std::begin(Boot), std::end(Boot)}, 12);
    return mesh;
}

Mesh& BodyMeshes::ContinuousBraid()
{
    static Mesh& mesh = Loft::Make("Vantreth Continuous Tapered Braid", {std::begin(Braid), std::end(Braid)}, 10);
    return mesh;
}

Mesh& BodyMeshes::CurvedChestBand()
{
    static Mesh& mesh = []() -> Mesh& {
        const auto make = [](std::uint32_t columns) {
            return std::make_unique<Mesh>("Vantreth Curved Garment Chest Ribbon", ChestBandShape(columns));
        };
        Mesh& band = *make(13).release();
        band.SetSimpler({make(9), make(7), make(5)});
        return band;
    }();
    return mesh;
}
}
