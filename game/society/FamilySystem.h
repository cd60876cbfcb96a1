#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"

#include <string>

// The founders' family: from their bond to a grown child.
namespace Vantreth
{
class FamilySystem : public Component
{
public:
    // How well the child's upbringing goes: "Steady".
    virtual std::string DevelopmentName() const { return {}; }
    // The young child's figure, or none.
    virtual SceneObject* YoungResidentTransform() const { return nullptr; }
};
}
