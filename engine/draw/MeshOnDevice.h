#pragma once

#include "engine/draw/Device.h"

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
    void Draw(int instances) const { DeviceProgram::DrawIndexed(indexCount, areIndicesLarge, instances); }

private:
    void SendPositions(const Mesh& mesh);
    void SendColors(const Mesh& mesh);
    void SendRest(const Mesh& mesh);

    DeviceBuffer positions;
    DeviceBuffer surface;
    DeviceBuffer colors;
    DeviceBuffer indices{DeviceBuffer::Use::Indices};
    DeviceVertices vertices;
    int indexCount = 0;
    bool areIndicesLarge = false;
};
}
