/*
 * Keeps a light in the active list while it is enabled, and sets the starting values of ambient
 * light and fog.
 */
#include "engine/draw/Light.h"

#include "engine/draw/ActiveList.h"

namespace Engine
{
Color Surroundings::AmbientLight{0.5f, 0.5f, 0.5f};
bool Surroundings::HasFog = false;
Color Surroundings::FogColor{0.5f, 0.5f, 0.5f};
float Surroundings::FogDensity = 0.01f;

void Light::OnEnabled() { ActiveList<Light>::Add(*this); }
void Light::OnDisabled() { ActiveList<Light>::Remove(*this); }
}
