#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The bonds between residents, pair by pair.
namespace Vantreth
{
class SettlerAgent;

class ResidentRelationshipSystem : public Component
{
public:
    // With whom the resident spends its social time, or none.
    virtual SettlerAgent* GetPartner(const SettlerAgent&) const { return nullptr; }
    virtual std::string GetSummary(const SettlerAgent&) const { return "No partner"; }
    // Both 0..100, and what the two together are called.
    virtual float GetBond(const SettlerAgent&, const SettlerAgent&) const { return 0; }
    virtual float GetTension(const SettlerAgent&, const SettlerAgent&) const { return 0; }
    virtual std::string StateName(float /*bond*/, float /*tension*/, bool /*conflict*/) const { return {}; }
    virtual int ResolvedConflictsLifetime() const { return 0; }
    // What good company nearby does for somebody's work.
    virtual float GetNearbyTeamworkMultiplier(const SettlerAgent&, float /*range*/) const { return 1; }
    // Mood points from the resident's connections, and a short phrase for them.
    virtual float GetConnectionMoodModifier(const SettlerAgent&) const { return 0; }
    virtual std::string GetConnectionMoodReason(const SettlerAgent&) const { return {}; }
    virtual bool HasUnresolvedConflict(const SettlerAgent&, const SettlerAgent&) const { return false; }

    virtual void RecordConversation(SettlerAgent&, SettlerAgent&, float) {}
    virtual void RecordSharedMeal(SettlerAgent&, SettlerAgent&, float) {}
    virtual void RecordCareGift(SettlerAgent&, SettlerAgent&, float) {}
    // One brought down what had struck the other. The threat is named in lower case.
    virtual void RecordRescue(SettlerAgent* /*rescuer*/, SettlerAgent* /*protectedResident*/,
                              const std::string& /*threatName*/)
    {}
    // Either may be missing.
    virtual void EstablishFamilyBond(SettlerAgent*, SettlerAgent*, float) {}

    virtual bool TryMendConflict(SettlerAgent&, std::string&) { return false; }
    virtual bool CyclePartner(SettlerAgent&, std::string&) { return false; }
};
}
