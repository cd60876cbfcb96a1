// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/buildings/models/MobileAtmosphericVfx.h"

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED ParticleSystem* MobileAtmosphericVfx::CreateSmokePlume(SceneObject&, std::string_view, const Vector3&, bool)
{
    return nullptr;
}
}
