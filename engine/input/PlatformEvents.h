#pragma once

// Reads what the platform has to say, between two frames: fingers, mouse and keys go to Input, the window's size to
// Screen, and pause, focus, low memory and quit to the Application.
namespace Engine
{
// A paused program waits here for the next event instead of turning round and round.
void PumpPlatformEvents();
}
