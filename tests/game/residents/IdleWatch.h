#pragma once

#include "game/Engine.h"
#include "game/world/GridPosition.h"

#include <map>
#include <set>
#include <string>
#include <vector>

// Looks on while a colony is left alone, and names whoever does nothing sensible:
//
//     stands still         awake on one tile for two minutes without work, break or talk
//     starves beside food  a need below 15 for five minutes, and something could help
//     flips                two activities in turn for a minute
//     leaves things undone a paid plan or a marked tree within reach that nobody touches for two minutes, while
//                          somebody is free
//     leaves a plan lying  nobody builds for a minute of working time, while somebody who may build gathers or idles
//
// What a resident says excuses it only if it is true. So the watch finds out by itself what there would be to do, and
// asks none of those who choose the work.
namespace Vantreth
{
class PlacedBuilding;
class ResourceNode;
class SettlerAgent;
class VantrethGame;
enum class BuildingKind : int;
enum class ResourceKind : int;

class IdleWatch
{
public:
    // How often to look, in seconds of the colony.
    static constexpr double LookSeconds = 0.5;

    explicit IdleWatch(VantrethGame& game) : game(game) {}

    void Look();

    // A line for each: who, what, where, when, and what it says.
    const std::vector<std::string>& Findings() const { return findings; }
    // What everybody does and how it feels, whether it is sensible or not.
    std::string TellAll() const;

private:
    // What was seen of somebody so far. Times are readings of the scaled clock.
    struct Watched
    {
        GridPosition Anchor;
        double WorkDone = -1;
        const void* Workplace = nullptr;
        double StillSince = 0;
        // By need.
        double LowSince[6] = {};
        // How often it has become severely ill without having been well.
        int Relapses = 0;
        double WorkedIllSeconds = 0;
        bool IsSeverelyIll = false;
        std::string Activity;
        std::string ActivityBefore;
        double InTurnSince = 0;
        int Turns = 0;
        bool IsReported[9] = {};
    };
    struct Undone
    {
        double WorkDone = -1;
        double Since = 0;
    };

    void LookAt(SettlerAgent& resident);
    void LookForStandstill(SettlerAgent& resident, Watched& watched);
    void LookForNeeds(SettlerAgent& resident, Watched& watched);
    void LookForTurns(SettlerAgent& resident, Watched& watched);
    void LookForUndone();
    template <class Test>
    void LookForUndone(const std::string& name, GridPosition tile, double workDone, bool isTouched, Test canCome);
    void LookForFallowFields();
    void LookForBuilders();
    std::string Tell(const SettlerAgent& resident) const;
    void Report(const SettlerAgent& resident, const std::string& what);

    // What its hands have done so far, as a number that changes with every stroke.
    double WorkDoneBy(const SettlerAgent& resident) const;
    double WorkDoneAt(const PlacedBuilding& building) const;
    // Asleep, at the fire, on a break, in company or away.
    bool IsAtRest(const SettlerAgent& resident) const;
    // Nothing keeps it from beginning something new.
    bool IsFree(const SettlerAgent& resident) const;
    bool CanBuildItsHome(const SettlerAgent& resident) const;
    bool IsBuilding(const SettlerAgent& resident) const;
    // It gathers or idles, and its duty and its priorities let it build.
    bool CouldBuild(const SettlerAgent& resident) const;
    bool IsWorkingHour(const SettlerAgent& resident) const;
    // The reason why it stands there, if it is a true one. Otherwise what it could do.
    bool IsExcused(const SettlerAgent& resident, std::string& missed) const;
    // Empty if there is nothing.
    std::string FindWork(const SettlerAgent& resident) const;
    std::string FindSiteWork(const SettlerAgent& resident) const;
    bool Lacks(const SettlerAgent& resident, int need) const;
    std::string FindHelp(const SettlerAgent& resident, int need) const;
    bool HasFreeBed(const SettlerAgent& resident) const;

    template <class Test>
    const PlacedBuilding* FindReachable(const SettlerAgent& resident, BuildingKind kind, Test test) const;
    const PlacedBuilding* FindReachable(const SettlerAgent& resident, BuildingKind kind) const;
    bool CanReach(const SettlerAgent& resident, GridPosition tile) const;
    bool CanReach(const SettlerAgent& resident, const ResourceNode& node) const;
    bool CanBringHome(const SettlerAgent& resident, ResourceKind kind) const;
    bool CanGather(const SettlerAgent& resident, ResourceKind kind) const;
    const PlacedBuilding* FindRipeField(const SettlerAgent& resident) const;
    const PlacedBuilding* FindReadyWell(const SettlerAgent& resident) const;

    VantrethGame& game;
    std::map<std::string, Watched> people;
    std::map<std::string, Undone> plans;
    std::set<std::string> reported;
    double fallowSince = 0;
    double unbuiltSeconds = 0;
    std::vector<std::string> findings;
};
}
