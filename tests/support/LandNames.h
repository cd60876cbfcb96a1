#pragma once

#include "engine/text/EnumNames.h"
#include "game/surface/SeasonKind.h"
#include "game/surface/WeatherKind.h"

// What command lines and scripts call seasons and weather.
namespace Vantreth
{
constexpr auto SeasonNames = Engine::NamesOf<SeasonKind>({"Spring", "Summer", "Autumn", "Winter"});
constexpr auto WeatherNames = Engine::NamesOf<WeatherKind>({"Clear", "LightRain", "ColdSnap", "Heatwave", "HeavyFog"});
}
