#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <vector>

// A name above somebody who is no resident. It never moves aside: the plates of residents keep clear of it. It belongs
// on the object of its text.
namespace Vantreth
{
class StandingName final : public Component
{
public:
    static const std::vector<StandingName*>& All() { return all; }

    // Half its width and half its height on the picture, in units of the world.
    Vector2 HalfSize() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static std::vector<StandingName*> all;
};
}
