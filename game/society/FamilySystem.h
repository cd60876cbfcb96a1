#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/society/FamilyLifeStage.h"

#include <string>

// The founders' family: from their bond to a grown child.
namespace Vantreth
{
class SettlerAgent;

class FamilySystem : public Component
{
public:
    // How well the child's upbringing goes: "Steady".
    virtual std::string DevelopmentName() const { return {}; }
    virtual FamilyLifeStage Stage() const { return {}; }
    // Where the family stands, in a line.
    virtual std::string StatusText() const { return {}; }
    // The next step that the founders can take together, and whether they can.
    virtual std::string ActionText() const { return {}; }
    virtual bool IsActionAvailable() const { return false; }
    virtual void TryAction() {}
    virtual int ChildCareActionsLifetime() const { return 0; }
    virtual void OnResidentRenamed(const SettlerAgent&) {}
    // The young child's figure, or none.
    virtual SceneObject* YoungResidentTransform() const { return nullptr; }
};
}
