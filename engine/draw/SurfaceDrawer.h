#pragma once

#include "engine/draw/Grain.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/SceneInstances.h"
#include "engine/draw/SceneLighting.h"

#include <string>
#include <vector>

// Draws what mesh renderers show: first the shadows of the sun into a map of their own, then the surfaces themselves,
// then the soft patches under things.
//
// For the folder engine/draw only.
namespace Engine
{
// How a program gets from the world to the picture, optionally somewhat nearer to the viewer.
void SetView(DeviceProgram& program, const View& view, float towardsViewer = 0);

// The programs for all kinds of surfaces, with or without shadows of the sun on them.
struct SurfacePrograms
{
    explicit SurfacePrograms(bool hasShadows);

    DeviceProgram Plain;
    DeviceProgram Textured;
    DeviceProgram Ground;
    DeviceProgram Water;
};

class SurfaceDrawer
{
public:
    SurfaceDrawer();

    void Draw(const View& view, const SceneLighting& lighting);

    // Of the last picture; see-through surfaces are for others to draw.
    const std::vector<InstanceRun>& Runs() const { return runs; }
    const std::vector<std::uint32_t>& Visible() const { return visible; }

private:
    DeviceProgram* ProgramFor(const InstanceRun& run, bool hasShadows);
    void SetWayBack(DeviceProgram& program, const View& view) const;
    void SetLighting(DeviceProgram& program, const View& view, const SceneLighting& lighting) const;
    void SetShadows(DeviceProgram& program, const View& sunView) const;
    void SendVisible();
    void DrawShadowMap(const View& sunView);
    void DrawSurfaces(const View& view, const SceneLighting& lighting);

    SurfacePrograms lit{false};
    SurfacePrograms shaded{true};
    DeviceProgram softShadow;
    DeviceProgram sun;

    std::vector<InstanceRun> runs;
    std::vector<InstanceRun> shadowRuns;
    std::vector<std::uint32_t> visible;
    std::vector<std::uint32_t> sent;
    DeviceBuffer rows;
    DeviceDepthMap shadowMap;
    Grain grain;
};
}
