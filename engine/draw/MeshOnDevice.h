#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/GraphicsDevice.h"

#include <vector>

// The device's copy of a mesh. Positions and colours are kept apart, since each may change alone.
//
// For the folder engine/draw only.
namespace Engine
{
class Mesh;

class MeshOnDevice
{
public:
    bool PositionsChanged = true;
    bool ColorsChanged = true;

    // Brings the copy up to date and binds it for drawing.
    void Bind(const Mesh& mesh);
    // Which row of the instance table each instance reads, from this place of the list on.
    void FeedRows(const DeviceBuffer& rows, int first);
    void Draw(int instances) const { DeviceProgram::DrawIndexed(0, indexCount, areIndicesLarge, instances); }
    // A single large surface: only the pieces that the view meets.
    void DrawPieces(const View& view, const Affine& placement) const;
    bool HasPieces() const { return !pieces.empty(); }

private:
    // Triangles that lie together on the ground, one after another in the list.
    struct Piece
    {
        int First = 0;
        int Count = 0;
        Bounds Box;
    };

    std::vector<std::uint32_t> SortIntoPieces(const Mesh& mesh);
    void SendPositions(const Mesh& mesh);
    void SendColors(const Mesh& mesh);
    void SendRest(const Mesh& mesh);

    DeviceBuffer positions;
    DeviceBuffer surface;
    DeviceBuffer colors;
    DeviceBuffer indices{DeviceBuffer::Use::Indices};
    DeviceVertices vertices;
    std::vector<Piece> pieces;
    int indexCount = 0;
    bool areIndicesLarge = false;
};
}
