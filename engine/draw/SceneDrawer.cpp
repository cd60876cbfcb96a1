#include "engine/draw/SceneDrawer.h"

#include "engine/core/Time.h"
#include "engine/draw/ActiveList.h"
#include "engine/draw/BlendedQuads.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshOnDevice.h"
#include "engine/draw/Quality.h"
#include "engine/draw/SunView.h"
#include "engine/draw/TextQuads.h"
#include "engine/input/Screen.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <string>

namespace Engine
{
namespace
{
const char* const SurfaceVertices =
#include "assets/shaders/Surface.vert"
    ;
const char* const SurfacePixels =
#include "assets/shaders/Surface.frag"
    ;
const char* const ShadowPixels =
#include "assets/shaders/SoftShadow.frag"
    ;
const char* const SunVertices =
#include "assets/shaders/Shadow.vert"
    ;
const char* const SunPixels =
#include "assets/shaders/Shadow.frag"
    ;
const char* const BlendedVertices =
#include "assets/shaders/Blended.vert"
    ;
const char* const BlendedPixels =
#include "assets/shaders/Blended.frag"
    ;

constexpr int InstanceUnit = 0;
constexpr int MaterialUnit = 1;
constexpr int PictureUnit = 2;
constexpr int ShadowUnit = 3;

constexpr std::size_t MostLights = 8;

// Sky and sun together light a level ground at noon to about its own colour.
constexpr float AmbientShare = 0.74f;
constexpr float SunShare = 0.72f;

// Fires are there to be seen at night; by day they only warm the ground.
constexpr float SmallLightShare = 0.36f;

// Contact shadows lie a hair above a ground that is not quite level.
constexpr float ShadowReach = 0.1f;
// Between what throws a shadow and what receives it.
constexpr float ShadowGap = 0.02f;

// What is smaller is left out of the picture and of the shadow map.
constexpr float SmallestPixels = 1;
constexpr float SmallestShadowPixels = 3;

// Texts stand before their own plate.
constexpr float TextReach = 0.01f;

Vector3 Light3(const Color& color, float factor) { return Vector3(color.R, color.G, color.B) * factor; }

// What one picture needs to know about the scene as a whole.
struct Lighting
{
    Vector3 ToSun{0, 1, 0};
    Vector3 Sun{0, 0, 0};
    Vector3 Ambient = Light3(Surroundings::AmbientLight, AmbientShare);
    std::array<Vector4, MostLights> Places;
    std::array<Vector4, MostLights> Colors;
    int Count = 0;
    bool HasShadows = false;
    View SunView;

    explicit Lighting(const View& view);
};

Lighting::Lighting(const View& view)
{
    bool hasSun = false;
    std::array<float, MostLights> strengths{};
    for (const Light* light : ActiveList<Light>::All())
    {
        if (!light->IsActive() || light->Intensity <= 0) continue;
        const Affine& world = light->Object().World();
        if (light->Kind == LightKind::Sun)
        {
            if (hasSun) continue;
            hasSun = true;
            ToSun = -glm::normalize(world.Z);
            Sun = Light3(light->Color, light->Intensity * SunShare);
            HasShadows = light->CastsShadows && Quality::ShowsSunShadows() && ToSun.y > 0.1f;
            if (HasShadows) SunView = SunViewFor(view, ToSun, Quality::ShadowResolution);
            continue;
        }
        if (Quality::PixelLights < 2 || light->Range <= 0 || !view.Meets(world.Position, light->Range)) continue;
        // Where a view holds more than fit, the strongest stay.
        std::size_t place = Count;
        if (Count < static_cast<int>(MostLights)) ++Count;
        else
        {
            place = std::min_element(strengths.begin(), strengths.end()) - strengths.begin();
            if (strengths[place] >= light->Intensity * light->Range) continue;
        }
        strengths[place] = light->Intensity * light->Range;
        Places[place] = Vector4(world.Position, light->Range);
        Colors[place] = Vector4(Light3(light->Color, light->Intensity * SmallLightShare), 0);
    }
}

// The programs for all kinds of surfaces, with or without shadows of the sun on them.
struct SurfacePrograms
{
    explicit SurfacePrograms(const std::string& definitions)
        : Plain("Surface", SurfaceVertices, SurfacePixels, definitions),
          Textured("Textured", SurfaceVertices, SurfacePixels, definitions + "#define TEXTURED\n"),
          Ground("Ground", SurfaceVertices, SurfacePixels, definitions + "#define GROUND\n#define ONE_MATERIAL\n"),
          Water("Water", SurfaceVertices, SurfacePixels, definitions + "#define WATER\n#define ONE_MATERIAL\n")
    {}

    DeviceProgram Plain;
    DeviceProgram Textured;
    DeviceProgram Ground;
    DeviceProgram Water;
};

class SceneDrawer
{
public:
    void Draw();

private:
    DeviceProgram* ProgramFor(const InstanceRun& run, bool hasShadows);
    void SetView(DeviceProgram& program, const View& view, float towardsViewer = 0) const;
    void SetWayBack(DeviceProgram& program, const View& view) const;
    void SetLighting(DeviceProgram& program, const View& view, const Lighting& lighting) const;
    void SetShadows(DeviceProgram& program, const View& sunView) const;
    void DrawShadowMap(const View& sunView);
    void SendVisible();
    void DrawSurfaces(const View& view, const Lighting& lighting);
    void DrawBlended(const View& view);
    void DrawTexts(const View& view);
    void FeedQuads(int first);

    SurfacePrograms lit{""};
    SurfacePrograms shaded{"#define SHADOWS\n"};
    DeviceProgram sun{"Sun", SunVertices, SunPixels};
    DeviceProgram softShadow{"SoftShadow", SurfaceVertices, ShadowPixels, "#define TEXTURED\n"};
    DeviceProgram blended{"Blended", BlendedVertices, BlendedPixels};
    DeviceProgram text{"Text", BlendedVertices, BlendedPixels, "#define TEXT\n"};

    std::vector<InstanceRun> runs;
    std::vector<InstanceRun> shadowRuns;
    std::vector<std::uint32_t> visible;
    DeviceDepthMap shadowMap;
    std::vector<std::uint32_t> sent;
    DeviceBuffer rows;
    BlendedQuads quads;
    TextQuads letters;
    DeviceBuffer quadInstances;
    DeviceVertices quadVertices;
};

DeviceProgram* SceneDrawer::ProgramFor(const InstanceRun& run, bool hasShadows)
{
    SurfacePrograms& programs = hasShadows ? shaded : lit;
    switch (run.Program)
    {
    case SurfaceProgram::Plain: return run.Texture ? &programs.Textured : &programs.Plain;
    case SurfaceProgram::Ground: return &programs.Ground;
    case SurfaceProgram::Water: return &programs.Water;
    case SurfaceProgram::SoftShadow: return &softShadow;
    case SurfaceProgram::Blended: break;
    }
    return nullptr;
}

void SceneDrawer::SetView(DeviceProgram& program, const View& view, float towardsViewer) const
{
    const auto row = [&](const Vector3& axis, float half) {
        return Vector4(axis / half, -glm::dot(axis, view.Position) / half);
    };
    program.Set("viewX", row(view.Right, view.HalfWidth));
    program.Set("viewY", row(view.Up, view.HalfHeight));
    const float half = std::max(view.Far - view.Near, 1e-3f) / 2;
    program.Set("viewZ", row(view.Forward, half) - Vector4(0, 0, 0, (view.Near + towardsViewer) / half + 1));
}

// The way back from a pixel and its depth, 0..1, to the world.
void SceneDrawer::SetWayBack(DeviceProgram& program, const View& view) const
{
    const Vector3 across = view.Right * (2 * view.HalfWidth / static_cast<float>(Screen::Width()));
    const Vector3 up = view.Up * (2 * view.HalfHeight / static_cast<float>(Screen::Height()));
    const Vector3 deep = view.Forward * (view.Far - view.Near);
    const Vector3 corner =
        view.Position - view.Right * view.HalfWidth - view.Up * view.HalfHeight + view.Forward * view.Near;
    program.Set("worldX", Vector4(across.x, up.x, deep.x, corner.x));
    program.Set("worldY", Vector4(across.y, up.y, deep.y, corner.y));
    program.Set("worldZ", Vector4(across.z, up.z, deep.z, corner.z));
}

void SceneDrawer::SetLighting(DeviceProgram& program, const View& view, const Lighting& lighting) const
{
    program.Set("instances", InstanceUnit);
    program.Set("materials", MaterialUnit);
    program.Set("picture", PictureUnit);
    program.Set("fog",
                Vector4(Surroundings::HasFog ? Surroundings::FogDensity : 0, view.Near, view.Far - view.Near, 0));
    program.Set("fogColor", Light3(Surroundings::FogColor, 1));
    program.Set("ambientLight", lighting.Ambient);
    program.Set("sunLight", lighting.Sun);
    program.Set("toSun", lighting.ToSun);
    program.Set("toViewer", -view.Forward);
    // Waves go on during a pause. Whole turns are dropped, so that they stay smooth after hours.
    program.Set("seconds", static_cast<float>(std::fmod(Time::Unscaled(), 20 * 3.14159265358979)));
    if (lighting.HasShadows) SetShadows(program, lighting.SunView);
    program.Set("lightCount", lighting.Count);
    program.Set("lightsAtOnce", Quality::PixelLights);
    if (lighting.Count == 0) return;
    program.Set("lightPlaces[0]", &lighting.Places[0].x, lighting.Count);
    program.Set("lightColors[0]", &lighting.Colors[0].x, lighting.Count);
}

void SceneDrawer::SetShadows(DeviceProgram& program, const View& sunView) const
{
    // To 0..1 across the map and down to its depths, a hair before what is there.
    const auto row = [&](const Vector3& axis, float half) {
        return Vector4(axis, -glm::dot(axis, sunView.Position)) * (0.5f / half) + Vector4(0, 0, 0, 0.5f);
    };
    program.Set("shadowX", row(sunView.Right, sunView.HalfWidth));
    program.Set("shadowY", row(sunView.Up, sunView.HalfHeight));
    program.Set("shadowZ",
                Vector4(sunView.Forward, -glm::dot(sunView.Forward, sunView.Position) - ShadowGap) / sunView.Far);
    program.Set("shadowTexel", 1.0f / static_cast<float>(Quality::ShadowResolution));
    program.Set("shadowMap", ShadowUnit);
    shadowMap.Bind(ShadowUnit);
}

void SceneDrawer::DrawShadowMap(const View& sunView)
{
    if (!sun.Use()) return;
    shadowMap.Begin(Quality::ShadowResolution);
    SetView(sun, sunView);
    sun.Set("instances", InstanceUnit);
    SceneInstances::Current().Instances.Bind(InstanceUnit);
    for (const InstanceRun& run : shadowRuns)
    {
        // The land and the water throw none.
        if (run.Program != SurfaceProgram::Plain) continue;
        MeshOnDevice& mesh = run.Mesh->OnDevice();
        mesh.Bind(*run.Mesh);
        mesh.FeedRows(rows, run.First);
        DrawState{.TestsDepth = true, .WritesDepth = true, .HidesBackFaces = !run.Mesh->IsTwoSided()}.Apply();
        mesh.Draw(run.Count);
    }
    Device::ReturnToTarget();
}

void SceneDrawer::SendVisible()
{
    if (!rows.IsLost() && visible == sent) return;
    rows.Send(visible.data(), visible.size() * sizeof(std::uint32_t));
    sent = visible;
}

void SceneDrawer::DrawSurfaces(const View& view, const Lighting& lighting)
{
    SceneInstances& scene = SceneInstances::Current();
    DeviceProgram* current = nullptr;
    for (const InstanceRun& run : runs)
    {
        DeviceProgram* program = ProgramFor(run, lighting.HasShadows);
        if (!program) continue;
        if (program != current)
        {
            current = program;
            if (!program->Use()) continue;
            SetView(*program, view, run.Program == SurfaceProgram::SoftShadow ? ShadowReach : 0);
            SetWayBack(*program, view);
            SetLighting(*program, view, lighting);
            scene.Instances.Bind(InstanceUnit);
            scene.Materials.Bind(MaterialUnit);
        }
        if (run.Texture && !DeviceTextures::Bind(run.Texture, PictureUnit)) continue;
        if (run.Material)
            program->Set("settings[0]", scene.Materials.ValuesOf(run.Material).Numbers.data(), SurfaceValues::Texels);

        MeshOnDevice& mesh = run.Mesh->OnDevice();
        mesh.Bind(*run.Mesh);
        mesh.FeedRows(rows, run.First);
        if (run.Program == SurfaceProgram::SoftShadow) DrawState{.TestsDepth = true, .Blends = true}.Apply();
        else DrawState{.TestsDepth = true, .WritesDepth = true, .HidesBackFaces = !run.Mesh->IsTwoSided()}.Apply();
        if (run.Count == 1 && mesh.HasPieces())
            mesh.DrawPieces(view, scene.Owner(visible[static_cast<std::size_t>(run.First)]).Object().World());
        else mesh.Draw(run.Count);
    }
}

void SceneDrawer::FeedQuads(int first)
{
    using Kind = VertexInput::Kind;
    quadVertices.Feed(quadInstances,
                      {{0, Kind::Float, 3, offsetof(BlendedQuad, Center)},
                       {1, Kind::Float, 3, offsetof(BlendedQuad, Sideways)},
                       {2, Kind::Float, 3, offsetof(BlendedQuad, Upward)},
                       {3, Kind::Share, 4, offsetof(BlendedQuad, StartColor)},
                       {4, Kind::Share, 4, offsetof(BlendedQuad, EndColor)},
                       {5, Kind::Float, 4, offsetof(BlendedQuad, Shape)},
                       {6, Kind::Bits, 1, offsetof(BlendedQuad, Look)}},
                      sizeof(BlendedQuad), first * sizeof(BlendedQuad), true);
}

void SceneDrawer::DrawBlended(const View& view)
{
    quads.Gather(view, runs, visible, static_cast<float>(Time::UnscaledStep()));
    const std::vector<BlendedQuad>& sorted = quads.Sorted();
    if (sorted.empty() || !blended.Use()) return;
    SetView(blended, view);
    DrawState{.TestsDepth = true, .Blends = true}.Apply();
    quadInstances.Send(sorted.data(), sorted.size() * sizeof(BlendedQuad));
    quadVertices.Bind();
    FeedQuads(0);
    DeviceProgram::Draw(Shape::TriangleStrip, 4, static_cast<int>(sorted.size()));
}

void SceneDrawer::DrawTexts(const View& view)
{
    letters.Gather(view);
    if (letters.Quads().empty() || !text.Use()) return;
    SetView(text, view, TextReach);
    text.Set("picture", PictureUnit);
    DrawState{.TestsDepth = true, .Blends = true}.Apply();
    quadInstances.Send(letters.Quads().data(), letters.Quads().size() * sizeof(BlendedQuad));
    quadVertices.Bind();
    for (const TextRun& run : letters.Runs())
    {
        if (!DeviceTextures::Bind(run.Page, PictureUnit)) continue;
        FeedQuads(run.First);
        DeviceProgram::Draw(Shape::TriangleStrip, 4, run.Count);
    }
}

void SceneDrawer::Draw()
{
    const Camera* camera = Camera::Main();
    Device::Clear(camera ? camera->ClearColor.WithAlpha(1) : Color::Black());
    if (!camera) return;

    SceneInstances& scene = SceneInstances::Current();
    scene.Update();
    const View view = camera->View();
    const Lighting lighting(view);
    runs.clear();
    shadowRuns.clear();
    visible.clear();
    scene.Collect(view, SmallestPixels, runs, visible);
    if (lighting.HasShadows) scene.Collect(lighting.SunView, SmallestShadowPixels, shadowRuns, visible);
    scene.Instances.Send();
    scene.Materials.Send();
    SendVisible();

    if (lighting.HasShadows) DrawShadowMap(lighting.SunView);
    DrawSurfaces(view, lighting);
    DrawBlended(view);
    DrawTexts(view);
}
}

void DrawScene()
{
    // Never destroyed: the context may be gone before static variables are.
    static SceneDrawer& drawer = *new SceneDrawer;
    drawer.Draw();
}
}
