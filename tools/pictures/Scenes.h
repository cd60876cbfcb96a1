#pragma once

#include "tools/pictures/Canvas.h"

// The pictures of the opening. In all of them the lower left is calm, since the words stand there.
namespace Pictures
{
// A ruined city at night, dark but for the light that appeared in the sky.
Canvas PaintNight(int width, int height);
// Two survivors on a ridge, walking into the first dawn.
Canvas PaintFirstDawn(int width, int height);
// A green valley in the morning, with the first camp.
Canvas PaintFirstCamp(int width, int height);
}
