#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// What two residents have been through together.
namespace Vantreth
{
struct ResidentRelationshipSaveData
{
    std::string FirstSettlerId;
    std::string SecondSettlerId;
    float Bond = 0;
    float Tension = 0;
    int Conversations = 0;
    int SharedMeals = 0;
    int Favors = 0;
    int Disagreements = 0;
    int Apologies = 0;
    int Rescues = 0;
    int Celebrations = 0;
    bool UnresolvedConflict = false;
    std::int64_t ConflictStartedUnix = 0;
    std::string LastMoment;
    int LastImpact = 0;
    std::int64_t LastInteractionUnix = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
