#pragma once

#include "tests/support/ShownWorld.h"

// How the land is looked at, in the sheets and in a single picture.
constexpr float DefaultZoom = 7.15f;
constexpr float Noon = 0.42f;

struct Moment
{
    const char* Name;
    Vantreth::SeasonKind Season;
    float Time;
    Vantreth::WeatherKind Weather = Vantreth::WeatherKind::Clear;
};

void Show(Vantreth::ShownWorld& shown, const Moment& moment);
