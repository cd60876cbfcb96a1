#pragma once

// Never saved: every start of the colony begins with clear skies.
namespace Vantreth
{
enum class WeatherKind : int
{
    Clear = 0,
    LightRain = 1,
    ColdSnap = 2,
    Heatwave = 3,
    HeavyFog = 4
};
}
