#pragma once

#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Texture.h"

// The device's copies of the program's textures, brought up to date when they are used.
//
// For the folder engine/draw only.
namespace Engine
{
class DeviceTextures
{
public:
    // False when the texture is gone. Where many texels of a pattern fall on one pixel of the view, a smaller copy of
    // it is shown.
    static bool Bind(TextureId id, int unit, float pixelsPerUnit = 1e6f);
    // Frees the copies of textures that are gone.
    static void Trim();
};
}
