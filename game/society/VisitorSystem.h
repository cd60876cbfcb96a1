#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/society/VisitorSpecialty.h"

#include <string>

// Survivors who come to the gate, one at a time. It answers here for a gate at which nobody waits.
namespace Vantreth
{
class VisitorAgent;

class VisitorSystem : public Component
{
public:
    // The waiting survivor's figure, or none.
    virtual VisitorAgent* ActiveAgent() const { return nullptr; }

    virtual bool VisitorsUnlocked() const { return false; }
    virtual bool HasActiveVisitor() const { return false; }
    virtual std::string VisitorName() const { return {}; }
    virtual VisitorSpecialty Specialty() const { return {}; }
    // 0..100.
    virtual float Trust() const { return 0; }
    virtual bool CanInvite() const { return false; }
    // How long the survivor still waits, and how long it takes until the next one comes.
    virtual std::string TimeRemaining() const { return {}; }
    virtual std::string ArrivalCountdown() const { return {}; }

    virtual bool TryTalk(std::string& /*message*/) { return false; }
    virtual bool TryOfferFood(std::string& /*message*/) { return false; }
    virtual bool TryInvite(std::string& /*message*/) { return false; }
    virtual bool SendAway(std::string& /*message*/) { return false; }
};
}
