#pragma once

#include "game/world/GridPosition.h"
#include "tests/support/ShownWorld.h"

// How the land is looked at, in the sheets and in a single picture.
constexpr float DefaultZoom = 7.15f;
constexpr float WidestZoom = 17;
constexpr float Dawn = 0.2f, Noon = 0.42f, Dusk = 0.64f, Night = 0.85f;

struct Moment
{
    const char* Name;
    Vantreth::SeasonKind Season;
    float Time;
    Vantreth::WeatherKind Weather = Vantreth::WeatherKind::Clear;
};

// All seasons at all hours, rain and fog.
inline constexpr Moment SpringNoon{"spring-noon", Vantreth::SeasonKind::Spring, Noon};
inline constexpr Moment Moments[] = {
    {"spring-dawn", Vantreth::SeasonKind::Spring, Dawn},
    SpringNoon,
    {"spring-dusk", Vantreth::SeasonKind::Spring, Dusk},
    {"spring-night", Vantreth::SeasonKind::Spring, Night},
    {"summer-dawn", Vantreth::SeasonKind::Summer, Dawn},
    {"summer-noon", Vantreth::SeasonKind::Summer, Noon},
    {"summer-dusk", Vantreth::SeasonKind::Summer, Dusk},
    {"summer-night", Vantreth::SeasonKind::Summer, Night},
    {"autumn-dawn", Vantreth::SeasonKind::Autumn, Dawn},
    {"autumn-noon", Vantreth::SeasonKind::Autumn, Noon},
    {"autumn-dusk", Vantreth::SeasonKind::Autumn, Dusk},
    {"autumn-night", Vantreth::SeasonKind::Autumn, Night},
    {"winter-dawn", Vantreth::SeasonKind::Winter, Dawn},
    {"winter-noon", Vantreth::SeasonKind::Winter, Noon},
    {"winter-dusk", Vantreth::SeasonKind::Winter, Dusk},
    {"winter-night", Vantreth::SeasonKind::Winter, Night},
    {"rain", Vantreth::SeasonKind::Spring, Noon, Vantreth::WeatherKind::LightRain},
    {"heavy-fog", Vantreth::SeasonKind::Summer, Noon, Vantreth::WeatherKind::HeavyFog},
};

void Show(Vantreth::ShownWorld& shown, const Moment& moment);

// The middle of a place that is nearly all rock, or of one at the edge of a wood.
Vantreth::GridPosition FindRock(const Vantreth::WorldGrid& world);
Vantreth::GridPosition FindEdgeOfWood(const Vantreth::WorldGrid& world);
// Nobody ends a walk inside a tree or a stone, or right behind one.
void MakeRoomAt(Vantreth::WorldGrid& world, const Vantreth::Vector3& place);
