#pragma once

#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/QuadList.h"
#include "engine/math/Affine.h"

#include <cstdint>
#include <vector>

// Where each renderer stands and how it differs from its neighbours: one row each, resident on the device. A draw only
// names the rows that it wants, so what stands still is sent once.
//
// For the folder engine/draw only.
namespace Engine
{
struct InstanceRow
{
    enum Flag : std::uint32_t
    {
        CastsShadows = 1,
        ReceivesShadows = 2
    };

    // The placement, each coordinate's factors together.
    Vector4 X, Y, Z;
    PackedColor Color;
    std::uint32_t Material = 0;
    std::uint32_t Flags = 0;
    float VertexColorStrength = 0;

    void SetPlacement(const Affine& world)
    {
        X = Vector4(world.X.x, world.Y.x, world.Z.x, world.Position.x);
        Y = Vector4(world.X.y, world.Y.y, world.Z.y, world.Position.y);
        Z = Vector4(world.X.z, world.Y.z, world.Z.z, world.Position.z);
    }
};

class InstanceTable
{
public:
    // For writing; the row is sent before the next draw.
    InstanceRow& Change(std::uint32_t row)
    {
        changed[row / 64] |= std::uint64_t(1) << (row % 64);
        return rows[row];
    }
    const InstanceRow& Row(std::uint32_t row) const { return rows[row]; }

    int Count() const { return static_cast<int>(rows.size()); }
    void Grow()
    {
        rows.emplace_back();
        changed.resize((rows.size() + 63) / 64);
    }

    void Send();
    void Bind(int unit) const { texture.Bind(unit); }

private:
    void SendRange(std::uint32_t first, std::uint32_t end);

    std::vector<InstanceRow> rows;
    std::vector<std::uint64_t> changed;
    DeviceTexture texture;
    int lines = 0;
};
}
