#include "engine/draw/QuadDrawer.h"

#include "engine/draw/Device.h"
#include "engine/draw/DeviceTextures.h"

#include <cstddef>

namespace Engine
{
namespace
{
const char* const VertexSource =
#include "assets/shaders/Quad.vert"
    ;
const char* const FragmentSource =
#include "assets/shaders/Quad.frag"
    ;

struct QuadDrawer
{
    DeviceProgram Program{"Quad", VertexSource, FragmentSource};
    DeviceBuffer Instances;
    DeviceVertices Vertices;

    void Draw(const QuadList& list, const Vector2& targetSize);
};

void QuadDrawer::Draw(const QuadList& list, const Vector2& targetSize)
{
    if (list.Quads().empty() || !Program.Use()) return;
    Program.Set("targetSize", targetSize);
    Program.Set("picture", 0);
    DrawState{.Blends = true}.Apply();
    Instances.Send(list.Quads().data(), list.Quads().size() * sizeof(Quad));
    Vertices.Bind();

    for (const QuadBatch& batch : list.Batches())
    {
        if (batch.Texture != 0 && !DeviceTextures::Bind(batch.Texture, 0)) continue;
        Device::SetClip(batch.Clip);
        using Kind = VertexInput::Kind;
        Vertices.Feed(Instances,
                      {{0, Kind::Float, 4, offsetof(Quad, Box)},
                       {1, Kind::Float, 4, offsetof(Quad, Source)},
                       {2, Kind::Float, 4, offsetof(Quad, BorderWidths)},
                       {3, Kind::Bits, 4, offsetof(Quad, BorderColors)},
                       {4, Kind::Share, 4, offsetof(Quad, Fill)},
                       {5, Kind::Float, 1, offsetof(Quad, CornerRadius)},
                       {6, Kind::Bits, 1, offsetof(Quad, Kind)}},
                      sizeof(Quad), batch.First * sizeof(Quad), true);
        DeviceProgram::Draw(Shape::TriangleStrip, 4, batch.Count);
    }
    Device::ClearClip();
}
}

void DrawQuads(const QuadList& list, int targetWidth, int targetHeight)
{
    // Never destroyed: the context may be gone before static variables are.
    static QuadDrawer& drawer = *new QuadDrawer;
    drawer.Draw(list, Vector2(targetWidth, targetHeight));
}
}
