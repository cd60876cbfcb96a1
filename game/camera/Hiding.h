#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

namespace Engine
{
class Renderer;
}

namespace Vantreth
{
// Whether one cannot see a point because of this very surface, exactly: the box around a slanted roof is mostly air.
// The way leads from the point towards the viewer and ends nowhere. Whoever asks for many surfaces rules out by their
// boxes what lies aside.
bool Hides(const Renderer& surface, const Vector3& point, const Vector3& wayToViewer);
}
