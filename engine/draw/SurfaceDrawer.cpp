#include "engine/draw/SurfaceDrawer.h"

#include "engine/core/Time.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/Light.h"
#include "engine/draw/MeshOnDevice.h"
#include "engine/draw/Quality.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
const char* const LightSource =
#include "assets/shaders/Light.glsl"
    ;
const char* const SurfaceVertices =
#include "assets/shaders/Surface.vert"
    ;
const char* const SurfacePixels =
#include "assets/shaders/Surface.frag"
    ;
const char* const LitGroundPixels =
#include "assets/shaders/LitGround.frag"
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

constexpr int InstanceUnit = 0;
constexpr int MaterialUnit = 1;
constexpr int PictureUnit = 2;
constexpr int ShadowUnit = 3;
constexpr int GrainUnit = 4;

// Contact shadows lie a hair above a ground that is not quite level.
constexpr float ShadowReach = 0.1f;
// Between what throws a shadow and what receives it.
constexpr float ShadowGap = 0.02f;

// What is smaller is left out of the picture and of the shadow map.
constexpr float SmallestPixels = 1;
constexpr float SmallestShadowPixels = 3;
}

void SetView(DeviceProgram& program, const View& view, float towardsViewer)
{
    const auto row = [&](const Vector3& axis, float half) {
        return Vector4(axis / half, -glm::dot(axis, view.Position) / half);
    };
    program.Set("viewX", row(view.Right, view.HalfWidth));
    program.Set("viewY", row(view.Up, view.HalfHeight));
    const float half = std::max(view.Far - view.Near, 1e-3f) / 2;
    program.Set("viewZ", row(view.Forward, half) - Vector4(0, 0, 0, (view.Near + towardsViewer) / half + 1));
}

namespace
{
DeviceProgram SurfaceProgramOf(const char* name, bool hasShadows, const std::string& definitions)
{
    return {name, SurfaceVertices, SurfacePixels, (hasShadows ? "#define SHADOWS\n" : "") + definitions + LightSource};
}
}

// Where the sun's shadows lie on the land, their edges need every pixel.
SurfacePrograms::SurfacePrograms(bool hasShadows)
    : Plain(SurfaceProgramOf("Surface", hasShadows, "")),
      Textured(SurfaceProgramOf("Textured", hasShadows, "#define TEXTURED\n")),
      Ground("Ground", SurfaceVertices, hasShadows ? SurfacePixels : LitGroundPixels,
             std::string("#define GROUND\n#define ONE_MATERIAL\n") +
                 (hasShadows ? "#define SHADOWS\n" : "#define LIT_AT_CORNERS\n") + LightSource),
      Water(SurfaceProgramOf("Water", hasShadows, "#define WATER\n#define ONE_MATERIAL\n"))
{}

SurfaceDrawer::SurfaceDrawer()
    : softShadow("SoftShadow", SurfaceVertices, ShadowPixels,
                 std::string("#define TEXTURED\n#define SOFT_SHADOW\n") + LightSource),
      sun("Sun", SunVertices, SunPixels)
{}

DeviceProgram* SurfaceDrawer::ProgramFor(const InstanceRun& run, bool hasShadows)
{
    SurfacePrograms& programs = hasShadows ? shaded : lit;
    switch (run.Program)
    {
    case SurfaceProgram::Plain:
    case SurfaceProgram::Rooted: return run.Texture ? &programs.Textured : &programs.Plain;
    case SurfaceProgram::Ground: return &programs.Ground;
    case SurfaceProgram::Water: return &programs.Water;
    case SurfaceProgram::SoftShadow: return &softShadow;
    case SurfaceProgram::Blended: break;
    }
    return nullptr;
}

// The way back from a pixel and its depth, 0..1, to the world.
void SurfaceDrawer::SetWayBack(DeviceProgram& program, const View& view) const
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

void SurfaceDrawer::SetLighting(DeviceProgram& program, const View& view, const SceneLighting& lighting) const
{
    program.Set("instances", InstanceUnit);
    program.Set("materials", MaterialUnit);
    program.Set("picture", PictureUnit);
    const float fog = Surroundings::HasFog ? Surroundings::FogDensity : 0;
    program.Set("fog", Vector4(fog, view.Near, view.Far - view.Near, ShareBetween(0.011f, 0.0135f, fog)));
    program.Set("fogColor", ToLight(Surroundings::FogColor, 1));
    program.Set("ambientLight", lighting.Ambient);
    program.Set("sunLight", lighting.Sun);
    program.Set("sunMirrored", lighting.Sun * 0.7f);
    program.Set("toSun", lighting.ToSun);
    program.Set("sunDraws", lighting.SunDraws());
    program.Set("toViewer", -view.Forward);
    program.Set("halfway", Normalized(lighting.ToSun - view.Forward));
    program.Set("closeness", ShareBetween(110, 260, view.PixelsPerUnit));
    program.Set("grain", GrainUnit);
    grain.Bind(GrainUnit);
    // Waves go on during a pause. Whole turns are dropped, so that they stay smooth after hours.
    program.Set("seconds", static_cast<float>(std::fmod(Time::Unscaled(), 20 * 3.14159265358979)));
    if (lighting.HasShadows) SetShadows(program, lighting.SunView);
    program.Set("lightCount", lighting.Count);
    program.Set("lightsAtOnce", Quality::PixelLights);
    if (lighting.Count == 0) return;
    program.Set("lightPlaces[0]", &lighting.Places[0].x, lighting.Count);
    program.Set("lightColors[0]", &lighting.Colors[0].x, lighting.Count);
}

void SurfaceDrawer::SetShadows(DeviceProgram& program, const View& sunView) const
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

void SurfaceDrawer::DrawShadowMap(const View& sunView)
{
    if (!sun.Use()) return;
    shadowMap.Begin(Quality::ShadowResolution);
    SetView(sun, sunView);
    sun.Set("instances", InstanceUnit);
    SceneInstances::Current().Instances.Bind(InstanceUnit);
    for (const InstanceRun& run : shadowRuns)
    {
        // The land and the water throw none, nor do the small things on them.
        if (run.Program != SurfaceProgram::Plain && run.Program != SurfaceProgram::Rooted) continue;
        if (run.Count == 1 && !SceneInstances::Current().Owner(visible[run.First]).CastsShadows()) continue;
        MeshOnDevice& mesh = run.Mesh->OnDevice();
        mesh.Bind(*run.Mesh);
        mesh.FeedRows(rows, run.First);
        DrawState{.TestsDepth = true, .WritesDepth = true, .HidesBackFaces = !run.Mesh->IsTwoSided()}.Apply();
        mesh.Draw(run.Count);
    }
    GraphicsDevice::ReturnToTarget();
}

void SurfaceDrawer::SendVisible()
{
    if (!rows.IsLost() && visible == sent) return;
    rows.Send(visible.data(), visible.size() * sizeof(std::uint32_t));
    sent = visible;
}

void SurfaceDrawer::DrawSurfaces(const View& view, const SceneLighting& lighting)
{
    SceneInstances& scene = SceneInstances::Current();
    DeviceProgram* current = nullptr;
    for (const InstanceRun& run : runs)
    {
        DeviceProgram* program = ProgramFor(run, lighting.HasShadows);
        if (!program) continue;
        if (program != current)
        {
            current = program->Use() ? program : nullptr;
            if (!current) continue;
            SetView(*program, view, run.Program == SurfaceProgram::SoftShadow ? ShadowReach : 0);
            SetWayBack(*program, view);
            SetLighting(*program, view, lighting);
            scene.Instances.Bind(InstanceUnit);
            scene.Materials.Bind(MaterialUnit);
        }
        if (run.Texture && !DeviceTextures::Bind(run.Texture, PictureUnit, view.PixelsPerUnit)) continue;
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

void SurfaceDrawer::Draw(const View& view, const SceneLighting& lighting)
{
    SceneInstances& scene = SceneInstances::Current();
    scene.Update();
    runs.clear();
    shadowRuns.clear();
    visible.clear();
    scene.Collect(view, SmallestPixels, runs, visible);
    if (lighting.HasShadows) scene.Collect(lighting.SunView, SmallestShadowPixels, shadowRuns, visible);
    grain.Send();
    scene.Instances.Send();
    scene.Materials.Send();
    SendVisible();

    if (lighting.HasShadows) DrawShadowMap(lighting.SunView);
    DrawSurfaces(view, lighting);
}
}
