#include "game/residents/GatherJobBoard.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/ResourceNode.h"

#include <limits>

namespace Vantreth
{
bool GatherJobBoard::CanQueue(const ResourceNode* node, std::string& message)
{
    if (!node || node->IsDepleted()) return Refuse(message, "That resource is already gone.");
    if (node->IsQueued()) return Refuse(message, "Already marked for gathering.");
    message.clear();
    return true;
}

bool GatherJobBoard::Queue(ResourceNode* node, std::string& message)
{
    if (!CanQueue(node, message)) return false;
    Add(*node, nullptr);
    message = node->Kind() == ResourceKind::Wood ? "Tree marked. A settler is on the way."
                                                 : "Stone marked. A settler is on the way.";
    return true;
}

GatherJob* GatherJobBoard::Assign(ResourceNode* node, SettlerAgent* settler, std::string& message)
{
    if (!settler)
    {
        message = "Select a settler first.";
        return nullptr;
    }
    if (!CanQueue(node, message)) return nullptr;
    GatherJob& job = Add(*node, settler);
    message =
        settler->DisplayName() + " assigned to gather " + (node->Kind() == ResourceKind::Wood ? "wood." : "stone.");
    return &job;
}

GatherJob* GatherJobBoard::ClaimClosest(SettlerAgent& settler)
{
    std::erase_if(jobs, [](const auto& job) { return !job->Target || job->Target->IsDepleted(); });

    // From the newest to the oldest: between equally near jobs the newest wins.
    GatherJob* closest = nullptr;
    GatherJob* closestOfAll = nullptr;
    float shortest = std::numeric_limits<float>::infinity(), shortestOfAll = shortest;
    for (auto job = jobs.rbegin(); job != jobs.rend(); ++job)
    {
        if ((*job)->ClaimedBy) continue;
        const Vector3 way = (*job)->Target->Object().Position() - settler.Object().Position();
        const float distance = glm::dot(way, way);
        if (distance < shortestOfAll)
        {
            shortestOfAll = distance;
            closestOfAll = job->get();
        }
        if (distance >= shortest || !settler.CanBeginGathering(*(*job)->Target)) continue;
        shortest = distance;
        closest = job->get();
    }
    if (!closest) closest = closestOfAll;
    if (closest) closest->ClaimedBy = &settler;
    return closest;
}

void GatherJobBoard::Release(GatherJob* job, bool cancel)
{
    if (!job) return;
    if (cancel) Complete(job);
    else job->ClaimedBy = nullptr;
}

void GatherJobBoard::Complete(GatherJob* job)
{
    if (!job) return;
    if (job->Target) job->Target->SetQueued(false);
    std::erase_if(jobs, [job](const auto& other) { return other.get() == job; });
}

GatherJob& GatherJobBoard::Add(ResourceNode& node, SettlerAgent* settler)
{
    GatherJob& job = *jobs.emplace_back(std::make_unique<GatherJob>());
    job.Target = &node;
    job.ClaimedBy = settler;
    node.SetQueued(true);
    return job;
}
}
