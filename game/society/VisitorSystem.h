#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// Survivors who come to the gate, one at a time.
namespace Vantreth
{
class VisitorAgent;

class VisitorSystem : public Component
{
public:
    // The waiting survivor's figure, or none.
    virtual VisitorAgent* ActiveAgent() const { return nullptr; }
};
}
