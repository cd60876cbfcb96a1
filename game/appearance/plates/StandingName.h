#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <span>
#include <vector>

namespace Vantreth
{
// What a name or a bar takes on the picture, in units of the world.
struct PlaceOnPicture
{
    float Middle = 0, HalfWidth = 0, Bottom = 0, Top = 0;

    // How much further up it lies on none of the others; so much at least.
    float FindLift(std::span<const PlaceOnPicture> others, float least = 0) const;
};

// A name above somebody who is no resident, or a sign above something. It never moves aside: the plates of residents
// keep clear of it. It belongs on the object of its text; without a text it stands for a bar.
class StandingName final : public Component
{
public:
    static const std::vector<StandingName*>& All() { return all; }

    // What belongs to it around its text on each side, in units of its object.
    Vector2 Margin{0};

    // Half its width and half its height on the picture, in units of the world.
    Vector2 HalfSize() const;
    // What it takes while its middle is there, as this eye sees it.
    PlaceOnPicture PlaceAt(const Vector3& middle, const SceneObject& eye) const;
    // Two may stand together. Then the one who came later has its name above the other's, and all names stand above the
    // bars: so far above this place.
    float FindLift(const Vector3& place) const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static std::vector<StandingName*> all;
};
}
