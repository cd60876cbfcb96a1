#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <vector>

// The claims between trees and stones and the residents who gather them. A node with a job is marked queued, so that
// no other search offers it, and a claimed job is given to nobody else. What nobody wants any more leaves the board
// together with whoever has gathered there. Every start of the colony begins with an empty board.
namespace Vantreth
{
class ResourceNode;
class SettlerAgent;
class VantrethGame;

// Held by its worker through a handle: it reads as none once the job has left the board.
struct GatherJob final : HandleTarget
{
    Handle<ResourceNode> Target;
    // None while the job waits.
    Handle<SettlerAgent> ClaimedBy;
    // The player wants it gathered, by anybody.
    bool IsMarked = false;
    // The player has sent this one there, for as long as its duty lasts.
    Handle<SettlerAgent> SentThere;

    bool IsWanted() const { return IsMarked || SentThere; }
};

class GatherJobBoard final : public Component
{
public:
    // For the next free resident, also if somebody is at it already.
    bool Queue(ResourceNode* node, std::string& message);

    // For this resident, which has chosen it itself.
    GatherJob* Choose(ResourceNode& node, SettlerAgent& settler);
    // For this resident, which the player sends there. Whoever has only chosen it makes way. None if it is refused.
    GatherJob* Send(ResourceNode* node, SettlerAgent& settler, std::string& message);
    // Whether its duty has begun with a tree or a stone of the player's choice, which is still there.
    bool HasSent(const SettlerAgent& settler) const;
    // Where the player has sent it, now claimed again. Whoever has gone on there meanwhile makes way.
    GatherJob* Resume(SettlerAgent& settler);

    // The nearest waiting job that this resident can begin, now claimed. If there is none, the nearest of all, which
    // tells what is missing.
    GatherJob* ClaimClosest(SettlerAgent& settler);

    // Its worker stops. What the player wants waits for another one.
    void Leave(GatherJob* job);
    void Complete(GatherJob* job);
    // Nobody is sent there any more.
    void EndDuty(const SettlerAgent& settler);

    // Whether the player has marked it or sent somebody there.
    bool IsWanted(const ResourceNode& node) const;

    const std::vector<std::unique_ptr<GatherJob>>& Jobs() const { return jobs; }

private:
    GatherJob& JobFor(ResourceNode& node);

    // The newest last.
    std::vector<std::unique_ptr<GatherJob>> jobs;
};

// The player marks it, and hears what keeps everybody from coming.
bool TryMark(const VantrethGame& game, ResourceNode* node, std::string& message);
}
