#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

// How doors and gates swing open for friends who come near, and shut behind the last one. They do so in real time, so
// that nobody stands before a shut door while the game is paused. Raiders and animals open nothing.
namespace Vantreth
{
class DoorSwing
{
public:
    // From shut to open so many times a second, for whoever comes so near to the doorway.
    DoorSwing(float speed, float reach, bool opensForVisitors)
        : speed(speed), reach(reach), opensForVisitors(opensForVisitors)
    {}

    // Once a frame. True if the door has moved.
    bool Advance(const Vector3& doorway);
    float Degrees() const;
    bool IsOpen() const { return openAmount >= 0.92f; }

private:
    bool IsFriendNear(const Vector3& doorway) const;

    float speed;
    float reach;
    bool opensForVisitors;
    float openAmount = 0;
    bool friendIsNear = false;
    double nextCheck = 0;
};
}
