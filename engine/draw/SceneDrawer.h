#pragma once

// Draws what the main camera sees: surfaces, soft shadows, see-through things and texts, in this order.
//
// For the folder engine/draw only.
namespace Engine
{
// Clears the target first, to the camera's colour or, without one, to black. Particles go on by so many seconds.
void DrawScene(float seconds);
}
