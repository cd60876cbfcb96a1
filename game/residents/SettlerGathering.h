#pragma once

#include "game/residents/Activity.h"

#include <string>

// A resident at a tree or a stone: finding a place beside it, and working it unit by unit. Made where it is needed and
// kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct GatherJob;
struct SettlerSaveData;
struct SettlerState;
enum class ResourceKind : int;

// Seconds of work at normal pace for each stroke. The swing of the figure keeps to it.
constexpr float GatherDuration = 2.75f;

struct SettlerGathering
{
    explicit SettlerGathering(SettlerAgent& resident);

    // Whether there is a place for what it would bring home.
    bool CanBeginStoredResourceWork(ResourceKind kind, Saying& reason) const;
    // A way to a tile beside it, or nothing.
    bool BeginJob(GatherJob* job);
    // What the player wants gathered waits for others. What it has chosen itself it remembers.
    void LeaveGatherJob();

    bool IsResourceWorkSpotValid() const;
    bool IsAtResourceWorkSpot() const;
    // One frame of the work.
    void Gather();

    SettlerAgent& resident;
    SettlerState& state;
    SettlerSaveData& record;
    VantrethGame& game;
};
}
