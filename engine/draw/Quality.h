#pragma once

// What the player trades for speed. Everything can be set and read at any time; some values are only kept, since
// nothing depends on them here.
namespace Engine
{
struct Quality
{
    // Frames a second; whoever runs the frames keeps to it.
    static int FrameRate;
    // Lights that reach one spot, the sun included.
    static int PixelLights;
    // The sun's shadows need both: the switch, and a distance of the detailed setting.
    static bool HasShadows;
    static float ShadowDistance;
    static int ShadowResolution;
    static int ShadowCascades;
    static float DetailBias;
    static bool HasAnisotropicFilter;
    static int MultiSampling;
    // Whoever holds the window keeps to these two.
    static bool LetsDeviceSleep;
    static bool IsFullScreen;

    static constexpr float DetailedShadowDistance = 32;
    static bool ShowsSunShadows() { return HasShadows && ShadowDistance > DetailedShadowDistance; }
};
}
