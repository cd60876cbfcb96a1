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
constexpr Measure Torso[] = {{-0.52f, 0.66f, 0.72f}, {-0.515f, 0.74f, 0.82f}, {-0.49f, 0.755f, 0.83f},
                             {-0.39f, 0.68f, 0.77f}, {-0.27f, 0.69f, 0.77f},  {-0.12f, 0.73f, 0.81f},
                             {0.04f, 0.8f, 0.86f},   {0.19f, 0.88f, 0.92f},   {0.29f, 0.96f, 0.96f},
                             {0.36f, 0.985f, 0.96f}, {0.41f, 0.94f, 0.92f},   {0.45f, 0.82f, 0.83f},
                             {0.48f, 0.62f, 0.68f},  {0.51f, 0.4f, 0.5f},     {0.53f, 0.26f, 0.38f}};

constexpr Measure Waistband[] = {{-0.5f, 0.94f, 0.94f}, {0, 1, 1}, {0.5f, 0.93f, 0.94f}};

constexpr Measure TunicMeasures[] = {
    {-0.5f, 0.86f, 0.86f}, {-0.49f, 0.98f, 0.98f}, {-0.4f, 1, 1}, {0.1f, 0.9f, 0.92f}, {0.5f, 0.8f, 0.82f}};

constexpr Measure WrapMeasures[] = {{-0.5f, 0.8f, 0.8f},   {-0.34f, 0.97f, 0.97f}, {-0.1f, 1, 1},
                                    {0.14f, 0.93f, 0.93f}, {0.34f, 0.8f, 0.8f},    {0.48f, 0.62f, 0.62f},
                                    {0.5f, 0.5f, 0.5f}};

constexpr Measure PackMeasures[] = {{-0.5f, 0.8f, 0.7f}, {-0.46f, 0.94f, 0.9f}, {-0.36f, 1, 1},    {0.2f, 0.96f, 0.92f},
                                    {0.4f, 0.9f, 0.82f}, {0.47f, 0.8f, 0.68f},  {0.5f, 0.6f, 0.5f}};

// Boot, hand or the next limb covers its lower end.
constexpr Measure LimbMeasures[] = {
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

constexpr Measure LockMeasures[] = {{-0.5f, 0, 0},       {-0.44f, 0.34f, 0.5f}, {-0.3f, 0.72f, 0.85f}, {-0.06f, 1, 1},
                                    {0.2f, 0.86f, 0.8f}, {0.4f, 0.42f, 0.4f},   {0.5f, 0, 0}};

// Half widths; the jaw is flatter than the rest.
constexpr Vector2 HeadProfile[] = {{-1, 0},         {-0.96f, 0.27f}, {-0.88f, 0.46f}, {-0.76f, 0.63f},
                                   {-0.62f, 0.77f}, {-0.46f, 0.88f}, {-0.28f, 0.96f}, {-0.08f, 1},
                                   {0.14f, 0.995f}, {0.34f, 0.955f}, {0.54f, 0.87f},  {0.7f, 0.74f},
                                   {0.83f, 0.575f}, {0.93f, 0.37f},  {0.98f, 0.2f},   {1, 0}};
constexpr float HeadDepth = 0.94f, JawDepth = 0.84f;

// With a flat sole.
constexpr LoftRing Boot[] = {
    {-1, 0.4f, 0.6f, 0, 0.3f},       {-0.9f, 0.47f, 0.67f, 0, 0.3f},   {-0.62f, 0.5f, 0.66f, 0, 0.29f},
    {-0.36f, 0.49f, 0.56f, 0, 0.2f}, {-0.1f, 0.46f, 0.42f, 0, 0.06f},  {0.3f, 0.42f, 0.36f, 0, 0},
    {0.8f, 0.4f, 0.37f, 0, -0.01f},  {0.86f, 0.45f, 0.42f, 0, -0.01f}, {1, 0.44f, 0.41f, 0, -0.01f}};

// The plaits alternate from side to side.
constexpr LoftRing Braid[] = {{-0.5f, 0, 0},
                              {-0.46f, 0.2f, 0.17f},
                              {-0.38f, 0.33f, 0.27f, 0.02f},
                              {-0.31f, 0.23f, 0.2f},
                              {-0.21f, 0.4f, 0.33f, -0.03f},
                              {-0.13f, 0.29f, 0.25f},
                              {-0.03f, 0.45f, 0.38f, 0.035f},
                              {0.06f, 0.33f, 0.28f},
                              {0.16f, 0.49f, 0.41f, -0.04f},
                              {0.26f, 0.36f, 0.3f},
                              {0.36f, 0.5f, 0.41f, 0.045f},
                              {0.46f, 0.38f, 0.32f},
                              {0.5f, 0, 0}};

template <std::size_t Count>
Mesh& MakeOnce(std::string_view name, const Measure (&measures)[Count], int segments)
{
    return Loft::Make(name, Rings(measures), segments);
}

template <std::size_t Count>
Mesh& MakeBand(std::string_view name, const Measure (&measures)[Count], int segments, float softness = Loft::Round)
{
    return Loft::Make(name, Rings(measures), segments, softness, true);
}

float HeadRadiusAt(float height)
{
    for (std::size_t i = 1; i < std::size(HeadProfile); ++i)
        if (height <= HeadProfile[i].x)
            return Blend(HeadProfile[i - 1].y, HeadProfile[i].y,
                         ShareBetween(HeadProfile[i - 1].x, HeadProfile[i].x, height));
    return 0;
}

float HeadDepthAt(float height) { return Blend(JawDepth, HeadDepth, ShareBetween(-0.76f, -0.52f, height)); }

// ---- Hair that lies on the head, and beards

// Degrees round from the middle of the face, and the height where the hair ends there.
constexpr Vector2 Hairline[] = {{0, 0.54f},  {22, 0.58f}, {46, 0.46f},   {62, 0.14f},   {72, -0.04f},
                                {82, 0.18f}, {98, 0.18f}, {112, -0.24f}, {135, -0.56f}, {180, -0.66f}};
constexpr Vector2 BeardLine[] = {{0, -0.5f}, {22, -0.5f}, {40, -0.4f}, {58, -0.24f}, {76, 0}, {180, 0}};

float LineAt(std::span<const Vector2> line, float degrees)
{
    for (std::size_t i = 1; i < line.size(); ++i)
        if (degrees <= line[i].x)
            return Blend(line[i - 1].y, line[i].y, SmoothStep(ShareBetween(line[i - 1].x, line[i].x, degrees)));
    return line.back().y;
}

struct Cover
{
    std::span<const Vector2> Line;
    // 1 grows down from the crown, -1 up from under the chin.
    float Pole = 1;
    float Thickness = 0.1f;
    // Added at the back of the head; a beard ends before it.
    float BackThickness = 0.06f;
    float Strands = 0;
};

// The last row lies under the skin, so that no edge stands off.
MeshShape CoverShape(const Cover& cover, int segments, int rows)
{
    MeshShape shape;
    shape.Positions.emplace_back(0, cover.Pole * (1 + cover.Thickness), 0);
    const auto count = static_cast<std::uint32_t>(segments);
    for (int row = 1; row <= rows; ++row)
        for (int segment = 0; segment < segments; ++segment)
        {
            const float turn = static_cast<float>(segment) / static_cast<float>(segments);
            const float angle = turn * 2 * std::numbers::pi_v<float>;
            const float line = LineAt(cover.Line, 180 - std::abs(turn * 360 - 180));
            const float share = static_cast<float>(std::min(row, rows - 1)) / static_cast<float>(rows - 1);
            const float height = cover.Pole * std::cos(share * std::acos(cover.Pole * line));
            const float thickness = cover.Thickness + cover.BackThickness * (0.5f - std::cos(angle) / 2) +
                                    cover.Strands * share * std::cos(angle * 12);
            const float rise = row == rows ? -0.06f : thickness * std::sqrt(1 - 0.75f * share * share * share);
            const float round = std::sqrt(std::max(0.0f, 1 - height * height));
            const float radius = std::max(HeadRadiusAt(height), height > 0 ? round : 0) + rise * round;
            shape.Positions.emplace_back(std::sin(angle) * radius, height + rise * height,
                                         std::cos(angle) * radius * HeadDepthAt(height));
        }
    const auto add = [&](std::uint32_t a, std::uint32_t b, std::uint32_t c) {
        if (cover.Pole < 0) std::swap(b, c);
        shape.Triangles.insert(shape.Triangles.end(), {a, b, c});
    };
    for (std::uint32_t i = 0; i < count; ++i) add(0, 1 + i, 1 + (i + 1) % count);
    for (std::uint32_t row = 0; row + 1 < static_cast<std::uint32_t>(rows); ++row)
        for (std::uint32_t i = 0; i < count; ++i)
        {
            const std::uint32_t a = 1 + row * count + i, b = 1 + row * count + (i + 1) % count;
            add(a, a + count, b);
            add(b, a + count, b + count);
        }
    return shape;
}

// As fine as a close-up needs it, and three simpler ones.
Mesh& MakeCover(const char* name, const Cover& cover, int rows)
{
    Cover smooth = cover;
    smooth.Strands = 0;
    const auto make = [&](const Cover& shape, int segments, int rowCount) {
        return std::make_unique<Mesh>(name, CoverShape(shape, segments, rowCount));
    };
    Mesh& mesh = *make(cover, 48, rows).release();
    mesh.SetSimpler({make(cover, 48, rows - 2), make(smooth, 16, 5), make(smooth, 10, 3)});
    return mesh;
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
    static Mesh& mesh = MakeBand("Vantreth Fitted Garment Waistband", Waistband, 18);
    return mesh;
}

Mesh& BodyMeshes::TunicHem()
{
    static Mesh& mesh = MakeBand("Vantreth Falling Tunic Hem", TunicMeasures, 18);
    return mesh;
}

Mesh& BodyMeshes::SoftWrap()
{
    static Mesh& mesh = MakeBand("Vantreth Soft Neck Wrap", WrapMeasures, 16);
    return mesh;
}

Mesh& BodyMeshes::Strap()
{
    static Mesh& mesh = MakeBand("Vantreth Shoulder Strap", Waistband, 20, 0.6f);
    return mesh;
}

Mesh& BodyMeshes::Pack()
{
    static Mesh& mesh = Loft::Make("Vantreth Soft Pack", Rings(PackMeasures), 20, 0.45f);
    return mesh;
}

Mesh& BodyMeshes::Limb()
{
    static Mesh& mesh = MakeOnce("Vantreth Seamless Human Limb", LimbMeasures, 12);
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

Mesh& BodyMeshes::HairLock()
{
    static Mesh& mesh = MakeOnce("Vantreth Grown Hair Lock", LockMeasures, 12);
    return mesh;
}

Mesh& BodyMeshes::TaperedHead()
{
    static Mesh& mesh = []() -> Mesh& {
        std::vector<LoftRing> rings;
        for (const Vector2& at : HeadProfile) rings.push_back({at.x, at.y, at.y * HeadDepthAt(at.x)});
        return Loft::Make("Vantreth Tapered Character Head", rings, 24);
    }();
    return mesh;
}

Vector3 BodyMeshes::HeadSkin(float degrees, float height)
{
    const float radius = HeadRadiusAt(height), angle = degrees * std::numbers::pi_v<float> / 180;
    return {-std::sin(angle) * radius, height, std::cos(angle) * radius * HeadDepthAt(height)};
}

float BodyMeshes::FaceDepth(float x, float height)
{
    const float radius = HeadRadiusAt(height);
    return std::sqrt(std::max(0.0f, radius * radius - x * x)) * HeadDepthAt(height);
}

Mesh& BodyMeshes::HairCap()
{
    static Mesh& mesh = MakeCover("Vantreth Fitted Hair Cap", {.Line = Hairline, .Strands = 0.022f}, 10);
    return mesh;
}

Mesh& BodyMeshes::FaceLens()
{
    static Mesh& mesh = []() -> Mesh& {
        // The middle, a ring halfway up if it is looked at from near, and the rim.
        const auto make = [](std::uint32_t sides, bool isDomed) {
            MeshShape shape;
            const auto ring = [&](float radius, float height) {
                for (std::uint32_t i = 0; i < sides; ++i)
                {
                    const float angle =
                        2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(sides);
                    shape.Positions.emplace_back(radius * std::sin(angle), radius * std::cos(angle), height);
                }
            };
            shape.Positions.emplace_back(0, 0, 0.5f);
            if (isDomed) ring(0.32f, 0.38f);
            ring(0.5f, 0);
            for (std::uint32_t i = 0; i < sides; ++i)
            {
                const std::uint32_t here = 1 + i, next = 1 + (i + 1) % sides;
                shape.Triangles.insert(shape.Triangles.end(), {0, next, here});
                if (isDomed)
                    shape.Triangles.insert(shape.Triangles.end(),
                                           {here, next, here + sides, next, next + sides, here + sides});
            }
            return std::make_unique<Mesh>("Vantreth Face Lens", std::move(shape));
        };
        // Never destroyed, as all meshes of bodies.
        Mesh& lens = *make(20, true).release();
        lens.SetSimpler({make(16, true), make(12, false), make(10, false)});
        return lens;
    }();
    return mesh;
}

Mesh& BodyMeshes::JawBeard()
{
    static Mesh& mesh =
        MakeCover("Vantreth Short Jaw Beard",
                  {.Line = BeardLine, .Pole = -1, .Thickness = 0.07f, .BackThickness = -0.14f, .Strands = 0.012f}, 8);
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
}
