#pragma once

#include "engine/draw/GraphicsDevice.h"

// Soft specks without a direction that keep surfaces from looking like plastic. The picture repeats without a seam;
// reading it costs a pixel far less than working the specks out.
//
// For the folder engine/draw only.
namespace Engine
{
class Grain
{
public:
    // Once for each device.
    void Send();
    void Bind(int unit) const { texture.Bind(unit); }

private:
    DeviceTexture texture;
};
}
