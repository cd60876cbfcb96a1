#include "game/residents/GatherJobBoard.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/ResourceNode.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Vantreth
{
bool GatherJobBoard::Queue(ResourceNode* node, std::string& message)
{
    if (!node || node->IsDepleted()) return Refuse(message, "That resource is already gone.");
    GatherJob& job = JobFor(*node);
    if (std::exchange(job.IsMarked, true)) return Refuse(message, "Already marked for gathering.");
    message = node->Kind() == ResourceKind::Wood ? "Tree marked. A settler is on the way."
                                                 : "Stone marked. A settler is on the way.";
    return true;
}

GatherJob* GatherJobBoard::Choose(ResourceNode& node, SettlerAgent& settler)
{
    GatherJob& job = JobFor(node);
    job.ClaimedBy = &settler;
    return &job;
}

GatherJob* GatherJobBoard::Send(ResourceNode* node, SettlerAgent& settler, std::string& message)
{
    if (!node || node->IsDepleted())
    {
        message = "That resource is already gone.";
        return nullptr;
    }
    const bool isWood = node->Kind() == ResourceKind::Wood;
    GatherJob& job = JobFor(*node);
    const SettlerAgent* const worker = job.ClaimedBy;
    if (worker && worker != &settler && worker == job.SentThere)
    {
        message = Fill("{0} is already assigned to {1}.", isWood ? "Tree" : "Stone", worker->DisplayName());
        return nullptr;
    }
    job.ClaimedBy = &settler;
    job.SentThere = &settler;
    message = Fill("{0} assigned to gather {1}.", settler.DisplayName(), isWood ? "wood" : "stone");
    return &job;
}

bool GatherJobBoard::HasSent(const SettlerAgent& settler) const
{
    return std::ranges::any_of(jobs, [&](const auto& job) { return job->SentThere == &settler; });
}

GatherJob* GatherJobBoard::Resume(SettlerAgent& settler)
{
    const auto job =
        std::ranges::find_if(jobs, [&](const auto& one) { return one->SentThere == &settler && one->Target; });
    if (job == jobs.end()) return nullptr;
    (*job)->ClaimedBy = &settler;
    return job->get();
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

void GatherJobBoard::Leave(GatherJob* job)
{
    if (!job) return;
    job->ClaimedBy = nullptr;
    if (!job->IsWanted()) Complete(job);
}

void GatherJobBoard::Complete(GatherJob* job)
{
    if (!job) return;
    if (job->Target) job->Target->SetQueued(false);
    std::erase_if(jobs, [job](const auto& other) { return other.get() == job; });
}

void GatherJobBoard::EndDuty(const SettlerAgent& settler)
{
    const auto job = std::ranges::find_if(jobs, [&](const auto& one) { return one->SentThere == &settler; });
    if (job == jobs.end()) return;
    (*job)->SentThere = nullptr;
    if (!(*job)->IsWanted() && !(*job)->ClaimedBy) Complete(job->get());
}

bool GatherJobBoard::IsWanted(const ResourceNode& node) const
{
    return node.IsQueued() &&
           std::ranges::any_of(jobs, [&](const auto& job) { return job->Target == &node && job->IsWanted(); });
}

GatherJob& GatherJobBoard::JobFor(ResourceNode& node)
{
    const auto known = std::ranges::find_if(jobs, [&](const auto& job) { return job->Target == &node; });
    if (known != jobs.end()) return **known;
    GatherJob& job = *jobs.emplace_back(std::make_unique<GatherJob>());
    job.Target = &node;
    node.SetQueued(true);
    return job;
}
}
