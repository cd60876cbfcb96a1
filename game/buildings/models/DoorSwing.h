#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

// How doors and gates swing open for friends who come near, and shut behind the last one. They do so in real time, so
// that nobody stands before a shut door while the game is paused. Doors know residents only. A gate also opens for the
// child, for strangers who are welcome, and for prey that runs through it; raiders and predators open nothing.
namespace Vantreth
{
class VantrethGame;

class DoorSwing
{
public:
    // From shut to open so many times a second, for whoever comes so near to the doorway.
    DoorSwing(float speed, float reach, bool isGate) : speed(speed), reach(reach), isGate(isGate) {}

    // Once a frame. True if the door has moved.
    bool Advance(const Vector3& doorway);
    float Degrees() const;
    bool IsOpen() const { return openAmount >= 0.92f; }

private:
    bool IsFriendNear(const Vector3& doorway) const;
    bool IsGuestNear(const VantrethGame& game, const Vector3& doorway) const;

    float speed;
    float reach;
    bool isGate;
    float openAmount = 0;
    bool friendIsNear = false;
    double nextCheck = 0;
};
}
