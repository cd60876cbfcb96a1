#pragma once

#include "engine/draw/Camera.h"

// For the folder engine/draw only.
namespace Engine
{
// What the sun must see so that its shadows cover everything in the camera's view. It moves by whole pixels of the
// shadow map, else the edges of all shadows would crawl while the view moves.
View SunViewFor(const View& camera, const Vector3& toSun, int mapSize);
}
