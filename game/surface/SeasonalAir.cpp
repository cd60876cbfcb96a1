#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/WeatherSystem.h"

#include <algorithm>
#include <cmath>

// Rain and the drifting motes of the seasons: fixed pools of small parts that are put back to the top, or the edge, of
// what the camera sees.
namespace Vantreth
{
namespace
{
constexpr float SeasonalMoteReferenceZoom = 7;
constexpr float MinimumSeasonalMoteZoomScale = 0.48f;
// From the camera: there, what floats a few units above the ground is in the middle of the picture.
constexpr float AnchorDistance = 26;
constexpr float LowestMote = 0.18f;
constexpr float HighestSummerMote = 4;

struct AirStyle
{
    int Count;
    Color Even, Odd;
    Vector3 Size;
};

// In the order of SeasonKind.
constexpr AirStyle Styles[] = {
    {20, Hex("E9B8C1"), Hex("F1D7CA"), {0.036f, 0.012f, 0.068f}},
    {16, Hex("EED576"), Hex("D0DB92"), {0.02f, 0.008f, 0.028f}},
    {24, Hex("D1843F"), Hex("B85734"), {0.045f, 0.014f, 0.078f}},
    {22, Hex("E8F0F1"), Hex("C8DDE2"), {0.03f, 0.01f, 0.052f}},
};

const AirStyle& StyleOf(SeasonKind season)
{
    return Styles[static_cast<int>(IsKnown(season) ? season : SeasonKind::Winter)];
}

Color MoteColor(SeasonKind season, int index)
{
    const AirStyle& style = StyleOf(season);
    return (season == SeasonKind::Summer ? index & 2 : index & 1) != 0 ? style.Odd : style.Even;
}

Vector3 MoteVelocity(SeasonKind season, int index, double time)
{
    const double angle = 0.73 * index + 1.4 * time;
    const auto sine = [&](double factor) { return static_cast<float>(std::sin(factor * angle)); };
    const auto cosine = [&](double factor) { return static_cast<float>(std::cos(factor * angle)); };
    switch (season)
    {
    case SeasonKind::Spring: return {0.22f * sine(1) - 0.08f, -0.2f, 0.15f * cosine(0.7)};
    case SeasonKind::Summer: return {0.12f * sine(1), 0.075f, 0.1f * cosine(1)};
    case SeasonKind::Autumn: return {0.34f * sine(1) - 0.2f, -0.42f, 0.22f * cosine(0.66)};
    default: return {0.16f * sine(0.6) - 0.05f, -0.31f, 0.12f * cosine(0.5)};
    }
}

// A bent diamond with two sides.
Mesh& SeasonalMoteMesh()
{
    static Mesh mesh = [] {
        MeshShape shape;
        shape.Positions = {{0, 0, 0.52f}, {0.48f, 0.035f, 0.06f}, {0, 0, -0.52f}, {-0.48f, -0.025f, 0.04f},
                           {0, 0.12f, 0}, {0, -0.06f, 0}};
        shape.Triangles = {0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4, 1, 0, 5, 2, 1, 5, 3, 2, 5, 0, 3, 5};
        return Mesh("Vantreth Curved Seasonal Petal", std::move(shape));
    }();
    return mesh;
}

// A drop and its companions, so that few moving parts make a whole shower. All offsets are in widths of a drop: seen
// from farther away drops are drawn wider, and the shower spreads with them.
constexpr int DropsTogether = 30;
constexpr float ShowerReach = 340;
constexpr float ShowerHeight = 14;

Mesh& RainMesh()
{
    static Mesh mesh = [] {
        SeededRandom random(42);
        const auto range = [&](float reach) { return (2 * static_cast<float>(random.NextDouble()) - 1) * reach; };
        const Mesh& cube = Mesh::Cube();
        MeshShape shape;
        for (int i = 0; i < DropsTogether; ++i)
        {
            const float x = i == 0 ? 0 : range(ShowerReach);
            const float y = i == 0 ? 0 : range(ShowerHeight);
            const float z = i == 0 ? 0 : range(ShowerReach);
            const float length = 1.2f + range(0.6f);
            const auto first = static_cast<std::uint32_t>(shape.Positions.size());
            for (const Vector3& position : cube.Positions())
                shape.Positions.push_back(position * Vector3(1, length, 1) + Vector3(x, y, z));
            for (const std::uint32_t corner : cube.Triangles()) shape.Triangles.push_back(first + corner);
        }
        // Water shows the sky, whatever side is seen.
        shape.Normals.assign(shape.Positions.size(), Vector3(0, 1, 0));
        return Mesh("Vantreth Rain", std::move(shape));
    }();
    return mesh;
}

// Never thinner than a pixel and a half, else they would blink, and longer where more of the sky is seen.
Vector3 RainDropScale(const Camera& camera)
{
    constexpr float width = 0.012f, length = 0.2f, leastPixels = 1.5f, longerFromZoom = 7;
    const float shown = std::max(width, leastPixels / camera.View().PixelsPerUnit);
    return {shown, length * std::max(1.0f, camera.Size / longerFromZoom), shown};
}

// How many times as large as usual the shower must be to fall everywhere in the picture.
float RainSpread(const Camera* camera) { return camera ? std::max(1.0f, camera->View().HalfWidth / 10) : 1; }

bool IsFarFrom(const Vector3& anchor, const Vector3& position, float reachX, float reachZ)
{
    return std::abs(position.x - anchor.x) > reachX || std::abs(position.z - anchor.z) > reachZ;
}
}

Vector3 WeatherSystem::Anchor() const
{
    if (!colonyCamera) return Vector3(0);
    const SceneObject& view = colonyCamera->Object();
    const Vector3 point = view.Position() + view.Forward() * AnchorDistance;
    return {point.x, 0, point.z};
}

float WeatherSystem::Zoom() const { return colonyCamera ? colonyCamera->Size : SeasonalMoteReferenceZoom; }

// ---- Rain

void WeatherSystem::CreateRain()
{
    rainRoot = &SceneObject::Create("Rain Field", &Object());
    Material& material = VantrethPalette::Material("RainDrop", Hex("86B2BE"));
    for (int i = 0; i < RainDropCount; ++i)
    {
        MeshRenderer& drop = MeshRenderer::Create("Rain Drop", rainRoot, RainMesh(), material);
        drop.SetShadows(false, false);
        ResetRainDrop(drop.Object(), true);
        rainDrops.push_back(&drop.Object());
    }
    rainRoot->SetActive(false);
}

void WeatherSystem::ResetRainDrop(SceneObject& drop, bool isNew)
{
    const Vector3 anchor = Anchor();
    const float spread = RainSpread(colonyCamera);
    const float x = random.Range(-10, 10) * spread;
    const float height = isNew ? random.Range(0.5f, 9) : random.Range(7, 11);
    const float z = random.Range(-8, 8) * spread;
    drop.SetPosition({anchor.x + x, height, anchor.z + z});
    drop.SetRotation(FromEuler(0, 0, -6));
}

void WeatherSystem::MoveRain()
{
    if (!colonyCamera) return;
    const Vector3 anchor = Anchor(), scale = RainDropScale(*colonyCamera);
    const float reach = 12 * RainSpread(colonyCamera);
    const Vector3 step = Vector3(-0.9f, -8.5f, -0.25f) * static_cast<float>(Time::ScaledStep());
    for (SceneObject* drop : rainDrops)
    {
        const Vector3 position = drop->Position() + step;
        drop->SetLocal(position, drop->LocalRotation(), scale);
        if (position.y < 0.2f || IsFarFrom(anchor, position, reach, reach)) ResetRainDrop(*drop, false);
    }
}

// ---- The air of the season

int WeatherSystem::ActiveSeasonMoteCount(SeasonKind season) { return StyleOf(season).Count; }

Vector3 WeatherSystem::SeasonMoteScale(SeasonKind season, int index, float orthographicSize)
{
    const float zoom = std::isfinite(orthographicSize)
                           ? std::clamp(std::max(orthographicSize, 0.01f) / SeasonalMoteReferenceZoom,
                                        MinimumSeasonalMoteZoomScale, 1.0f)
                           : 1;
    return StyleOf(season).Size * (zoom * (0.88f + static_cast<float>(index % 5) * 0.035f));
}

void WeatherSystem::CreateSeasonMotes()
{
    SceneObject& root = SceneObject::Create("Seasonal Air", &Object());
    Material& material = VantrethPalette::Material("SeasonalMote", Hex("D9A24F"));
    for (int i = 0; i < TotalSeasonMoteBudget; ++i)
    {
        MeshRenderer& mote = MeshRenderer::Create("Season Mote", &root, SeasonalMoteMesh(), material);
        mote.SetShadows(false, false);
        ResetSeasonMote(mote.Object(), true);
        seasonMotes.push_back(&mote);
    }
    RefreshSeasonStyle();
}

void WeatherSystem::ResetSeasonMote(SceneObject& mote, bool isNew)
{
    const bool isSummer = visibleSeason == SeasonKind::Summer;
    const Vector3 anchor = Anchor();
    const float x = random.Range(-10, 10);
    const float height = random.Range(isNew ? 0.25f : isSummer ? 0.35f : 3, isSummer ? 3.6f : 8.5f);
    const float z = random.Range(-8.5f, 8.5f);
    const float pitch = random.Range(0, 360);
    const float yaw = random.Range(0, 360);
    const float roll = random.Range(0, 360);
    mote.SetPosition({anchor.x + x, height, anchor.z + z});
    mote.SetRotation(FromEuler(pitch, yaw, roll));
}

SeasonKind WeatherSystem::SeasonInTheAir() const
{
    return current == WeatherKind::ColdSnap ? SeasonKind::Winter : game->Seasons->Current();
}

void WeatherSystem::RefreshSeasonStyle()
{
    if (!game || !game->Seasons) return;
    visibleSeason = SeasonInTheAir();
    for (int i = 0; i < TotalSeasonMoteBudget; ++i)
    {
        MeshRenderer& mote = *seasonMotes[static_cast<std::size_t>(i)];
        mote.SetColor(MoteColor(visibleSeason, i));
        mote.Object().SetActive(i < ActiveSeasonMoteCount(visibleSeason));
        mote.Object().SetLocalScale(SeasonMoteScale(visibleSeason, i, Zoom()));
        ResetSeasonMote(mote.Object(), true);
    }
}

void WeatherSystem::MoveSeasonMotes()
{
    if (!colonyCamera || !game->Seasons) return;
    if (SeasonInTheAir() != visibleSeason) RefreshSeasonStyle();

    const Vector3 anchor = Anchor();
    const float step = static_cast<float>(Time::ScaledStep());
    for (int i = 0; i < ActiveSeasonMoteCount(visibleSeason); ++i)
    {
        SceneObject& mote = seasonMotes[static_cast<std::size_t>(i)]->Object();
        const Vector3 position = mote.Position() + MoteVelocity(visibleSeason, i, Time::Scaled()) * step;
        const Quaternion turn = FromEuler(32 * step, (20 + 8 * static_cast<float>(i % 5)) * step, 48 * step);
        mote.SetLocal(position, mote.LocalRotation() * turn, SeasonMoteScale(visibleSeason, i, Zoom()));
        const bool isOut =
            visibleSeason == SeasonKind::Summer ? position.y > HighestSummerMote : position.y < LowestMote;
        if (isOut || IsFarFrom(anchor, position, 12, 11)) ResetSeasonMote(mote, false);
    }
}
}
