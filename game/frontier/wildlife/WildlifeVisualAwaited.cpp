// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "engine/pick/Collider.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeVisual.h"

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void WildlifeVisual::Configure(const WorldGrid*, WildlifeKind, int, float, SeededRandom&)
{
    Object().Add<CapsuleCollider>().Set({0, 0.28f, 0}, 0.9f, 0.4f);
}
AWAITED void WildlifeVisual::Show(const WildlifeMotion&) {}

AWAITED void WildlifeCarcass::CreateVisual() { Object().Add<CapsuleCollider>().Set({0, 0.2f, 0}, 1, 0.3f); }
AWAITED void WildlifeCarcass::AnimateVisual() {}
}
