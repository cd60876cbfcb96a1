#pragma once

// Smooth noise over the plane that really fills 0..1. Terrain is computed from it anew at every start, so it must give
// the same bits on every build and processor, for ever: additions and multiplications in single precision, nothing
// else. Sound for coordinates up to about 10,000 either way.
namespace Engine
{
float Noise(float x, float y);
}
