/*
 * Draws one picture through the main camera. The target is cleared, then surfaces, blended quads
 * and texts are drawn from the same view; the lighting worked out for it serves the first two.
 * Surfaces have to come first, since the blended pass gathers from their runs and visible rows.
 * Blended quads and texts take turns in one instance buffer with one layout, so a pass has to draw
 * before the next one sends.
 */
#include "engine/draw/SceneDrawer.h"

#include "engine/draw/BlendedQuads.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/SurfaceDrawer.h"
#include "engine/draw/TextQuads.h"

#include <cstddef>

namespace Engine
{
namespace
{
const char* const BlendedVertices =
#include "assets/shaders/Blended.vert"
    ;
const char* const BlendedPixels =
#include "assets/shaders/Blended.frag"
    ;

// Texts stand before their own plate.
constexpr float TextReach = 0.01f;

class SceneDrawer
{
public:
    void Draw(float seconds);

private:
    void DrawBlended(const View& view, const SceneLighting& lighting, float seconds);
    void DrawTexts(const View& view);
    void FeedQuads(int first);

    SurfaceDrawer surfaces;
    BlendedQuads quads;
    TextQuads letters;
    DeviceProgram blended{"Blended", BlendedVertices, BlendedPixels};
    DeviceProgram text{"Text", BlendedVertices, BlendedPixels, "#define TEXT\n"};
    DeviceBuffer quadInstances;
    DeviceVertices quadVertices;
};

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

void SceneDrawer::DrawBlended(const View& view, const SceneLighting& lighting, float seconds)
{
    // Gathering comes before the early return, so it gets the seconds even when the program cannot
    // be used.
    quads.Gather(view, surfaces.Runs(), surfaces.Visible(), seconds);
    const std::vector<BlendedQuad>& sorted = quads.Sorted();
    if (sorted.empty() || !blended.Use()) return;
    SetView(blended, view);
    blended.Set("skyLight", lighting.OnSmoke());
    DrawState{.TestsDepth = true, .Blends = true}.Apply();
    quadInstances.Send(sorted.data(), sorted.size() * sizeof(BlendedQuad));
    quadVertices.Bind();
    FeedQuads(0);
    // No texture changes between these quads, so one call draws them in their sorted order.
    DeviceProgram::DrawQuads(static_cast<int>(sorted.size()));
}

void SceneDrawer::DrawTexts(const View& view)
{
    letters.Gather(view);
    if (letters.Quads().empty() || !text.Use()) return;
    SetView(text, view, TextReach);
    text.Set("picture", 0);
    DrawState{.TestsDepth = true, .Blends = true}.Apply();
    quadInstances.Send(letters.Quads().data(), letters.Quads().size() * sizeof(BlendedQuad));
    quadVertices.Bind();
    for (const TextRun& run : letters.Runs())
    {
        // A page that cannot be bound costs its own run; the others are still drawn.
        if (!DeviceTextures::Bind(run.Page, 0)) continue;
        // The buffer holds the quads of all runs; moving the start picks this run without sending
        // again.
        FeedQuads(run.First);
        DeviceProgram::DrawQuads(run.Count);
    }
}

void SceneDrawer::Draw(float seconds)
{
    const Camera* camera = Camera::Main();
    // Comes before the camera is checked, so that a scene without one shows black and not what was
    // there before. Alpha is forced to 1, whatever the camera's colour holds.
    GraphicsDevice::Clear(camera ? camera->ClearColor.WithAlpha(1) : Color::Black());
    if (!camera) return;

    const View view = camera->View();
    const SceneLighting lighting(view);
    surfaces.Draw(view, lighting);
    DrawBlended(view, lighting, seconds);
    DrawTexts(view);
}
}

void DrawScene(float seconds)
{
    // Never destroyed: the context may be gone before static variables are.
    static SceneDrawer& drawer = *new SceneDrawer;
    drawer.Draw(seconds);
}
}
