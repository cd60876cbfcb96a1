#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The figure of the founders' child as long as it is young. Its floating name is the child object "Family Label".
namespace Vantreth
{
class YoungResidentAgent : public Component
{
public:
    std::string DisplayName;
    // "Baby", "Toddler", "Child" or "Teen".
    virtual std::string StageName() const { return {}; }

    // For its body and its face.
    virtual bool IsMoving() const { return false; }
    virtual bool IsDistressed() const { return false; }
    virtual bool IsContent() const { return true; }
};
}
