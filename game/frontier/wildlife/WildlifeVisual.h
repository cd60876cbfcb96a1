#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

// What is seen of a living animal: its body and how it moves, the shadow, the bar of its health, and what warns of a
// predator. It stands on the animal's own object, which keeps its height for its whole life; whatever is drawn follows
// the ground. It also makes the collider for taps.
namespace Engine
{
class SeededRandom;
}

namespace Vantreth
{
class WorldGrid;

// What an animal does in this frame.
struct WildlifeMotion
{
    bool IsWalking = false;
    // It flees from somebody or hunts somebody.
    bool HasTarget = false;
    // A blow is coming: 0 at the beginning of the wind-up, 1 when it lands. Below 0 without one.
    float WindUp = -1;
    // 0..1.
    float Health = 1;
};

class WildlifeVisual final : public Component
{
public:
    // Once. The speed is that of its walk, in units a second. Size and coat are drawn from the animal's own generator,
    // whose sequence decides about its behaviour afterwards: the number of draws must never change.
    void Configure(const WorldGrid* world, WildlifeKind kind, int appearanceSeed, float speed, SeededRandom& random);
    // In every frame of the animal.
    void Show(const WildlifeMotion& motion);
};
}
