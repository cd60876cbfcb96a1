#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <vector>

// The claims between trees and stones and the residents who gather them. A node with a job is marked queued, so that
// no other search offers it, and a claimed job is given to nobody else. Every start of the colony begins with an empty
// board.
namespace Vantreth
{
class ResourceNode;
class SettlerAgent;

// Held by its worker through a handle: it reads as none once the job has left the board.
struct GatherJob final : HandleTarget
{
    Handle<ResourceNode> Target;
    // None while the job waits.
    Handle<SettlerAgent> ClaimedBy;
};

class GatherJobBoard final : public Component
{
public:
    static bool CanQueue(const ResourceNode* node, std::string& message);

    // A waiting job for the next free resident.
    bool Queue(ResourceNode* node, std::string& message);

    // A job for this resident at once; none when it is refused.
    GatherJob* Assign(ResourceNode* node, SettlerAgent* settler, std::string& message);

    // The nearest waiting job that this resident can begin, now claimed. If there is none, the nearest of all, which
    // tells what is missing.
    GatherJob* ClaimClosest(SettlerAgent& settler);

    // The resident stops. The job waits for another one, unless it is cancelled.
    void Release(GatherJob* job, bool cancel);
    void Complete(GatherJob* job);

    const std::vector<std::unique_ptr<GatherJob>>& Jobs() const { return jobs; }

private:
    GatherJob& Add(ResourceNode& node, SettlerAgent* settler);

    // The newest last.
    std::vector<std::unique_ptr<GatherJob>> jobs;
};
}
