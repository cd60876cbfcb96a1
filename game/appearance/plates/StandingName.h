#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <vector>

// A name above somebody who is no resident, or a sign above something. It never moves aside: the plates of residents
// keep clear of it. It belongs on the object of its text; without a text it stands for a bar.
namespace Vantreth
{
class StandingName final : public Component
{
public:
    static const std::vector<StandingName*>& All() { return all; }

    // What belongs to it around its text on each side, in units of its object.
    Vector2 Margin{0};

    // Half its width and half its height on the picture, in units of the world.
    Vector2 HalfSize() const;
    // Two may stand together. Then the one who came later has its name above the other's, and all names stand above the
    // bars: so far above this place.
    float FindLift(const Vector3& place) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static std::vector<StandingName*> all;
};
}
