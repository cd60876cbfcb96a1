/*
 * Turns a list of quads into device calls. The whole list goes into one buffer first; then the
 * batches are drawn in list order, which keeps back to front, and a batch finds its part of the
 * buffer by an offset. Two programs share one shader source, and the cheaper one serves batches
 * without borders and round corners. Texture, clip and vertex feed are set batch by batch, the
 * program and its values when the program changes.
 */
#include "engine/draw/QuadDrawer.h"

#include "engine/draw/DeviceTextures.h"
#include "engine/draw/GraphicsDevice.h"

#include <algorithm>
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

bool IsPlain(const Quad& quad)
{
    // A width or radius of zero or less counts as none, so a border colour without a width still
    // leaves a quad plain.
    return quad.CornerRadius <= 0 &&
           std::all_of(quad.BorderWidths.begin(), quad.BorderWidths.end(), [](float width) { return width <= 0; });
}

struct QuadDrawer
{
    DeviceProgram Full{"Quad", VertexSource, FragmentSource};
    // Without borders and round corners, as nearly everything that fills the screen: far less work for each pixel.
    DeviceProgram Plain{"PlainQuad", VertexSource, FragmentSource, "#define PLAIN\n"};
    DeviceBuffer Instances;
    DeviceVertices Vertices;

    void Draw(const QuadList& list, const Vector2& targetSize);
};

void QuadDrawer::Draw(const QuadList& list, const Vector2& targetSize)
{
    if (list.Quads().empty()) return;
    DeviceProgram* current = nullptr;
    DrawState{.Blends = true}.Apply();
    Instances.Send(list.Quads().data(), list.Quads().size() * sizeof(Quad));
    Vertices.Bind();

    for (const QuadBatch& batch : list.Batches())
    {
        // Texture 0 means that the batch holds boxes alone and needs no picture. A texture that
        // cannot be bound costs its own batch, not those after it.
        if (batch.Texture != 0 && !DeviceTextures::Bind(batch.Texture, 0)) continue;
        const auto first = list.Quads().begin() + batch.First;
        // One quad with a border or a round corner sends its whole batch to Full.
        DeviceProgram& program = std::all_of(first, first + batch.Count, IsPlain) ? Plain : Full;
        if (&program != current)
        {
            if (!program.Use()) return;
            program.Set("targetSize", targetSize);
            program.Set("picture", 0);
            current = &program;
        }
        GraphicsDevice::SetClip(batch.Clip);
        using Kind = VertexInput::Kind;
        // With First 10, reading starts ten quads into the buffer.
        Vertices.Feed(Instances,
                      {{0, Kind::Float, 4, offsetof(Quad, Box)},
                       {1, Kind::Float, 4, offsetof(Quad, Source)},
                       {2, Kind::Float, 4, offsetof(Quad, BorderWidths)},
                       {3, Kind::Bits, 4, offsetof(Quad, BorderColors)},
                       {4, Kind::Share, 4, offsetof(Quad, Fill)},
                       {5, Kind::Float, 1, offsetof(Quad, CornerRadius)},
                       {6, Kind::Bits, 1, offsetof(Quad, Kind)}},
                      sizeof(Quad), batch.First * sizeof(Quad), true);
        DeviceProgram::DrawQuads(batch.Count);
    }
    GraphicsDevice::ClearClip();
}
}

void DrawQuads(const QuadList& list, int targetWidth, int targetHeight)
{
    // Never destroyed: the context may be gone before static variables are.
    static QuadDrawer& drawer = *new QuadDrawer;
    drawer.Draw(list, Vector2(targetWidth, targetHeight));
}
}
