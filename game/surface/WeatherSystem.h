#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The colony's weather. All that it shows stands below its object.
namespace Vantreth
{
class WeatherSystem : public Component
{};
}
