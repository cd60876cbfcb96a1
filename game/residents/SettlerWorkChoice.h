#pragma once

#include "game/residents/Activity.h"

// What a resident does when nobody tells it anything, and what it says while there is nothing. Made where it is needed
// and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class PlacedBuilding;
class VantrethGame;
class WildlifeCarcass;
struct LabourSite;
struct SettlerState;
enum class BuildingKind : int;

// From one search for what its own body waits for to the next.
constexpr double ErrandSeconds = 1.5;

struct SettlerWorkChoice
{
    explicit SettlerWorkChoice(SettlerAgent& resident);

    // When to search again if that is due in so many seconds, give or take half of them. Everybody has moments of its
    // own: those who get up together would go on searching together, and each time make one long frame of it.
    double NextSearch(double seconds) const;
    Saying GetIdleActivity() const;
    // What it would do now if some Stockpile took what that yields. Without text if that is not the reason.
    Saying WhatStoresRefuse() const;

    // ---- True: it has begun. A plan that nobody builds, jobs that the player has marked, then its priorities; or its
    // duty, and building or marked jobs while that has nothing to do. Whoever crafts or cooks works by its priorities
    // then. Otherwise it says what it waits for, until its next search
    bool TryStartPlannedWork();
    bool TryStartFocusedJob();

    // ---- What its own body waits for, whatever its duty: one load of water or one field while it is thirsty or hungry
    // and nothing is stored
    bool LacksFoodOrWater() const;
    bool TryFetchFoodOrWater();

    // The nearest such workplace with work to do. Whether there is room for what it yields is asked before.
    bool TryStart(const LabourSite& site);
    // What the player has told it, after whatever came between. No new order: it is not protected from anything again.
    // True as well if that is over: then its routine says what comes next.
    bool TryGoOnWithOrder();
    bool TryClaimJob();
    // Between two loads, and before anything else that it could begin: a hunt, if it finds nothing to eat, or a plan
    // that nobody builds. For that it leaves its duty only where nobody is without one, and if it fells or mines.
    bool TryStartWhatComesFirst();
    // Any plan or roof. With full stores, or with a load that finds no room, a Stockpile first
    bool TryBuild();
    bool TryStartConstruction();
    bool TryStartConstructionOfKind(BuildingKind kind);
    bool TryStartGuidedShelterConstruction();
    bool TryStartRoofConstruction();
    bool TryStartCarcassHarvest();

    SettlerAgent& resident;
    SettlerState& state;
    VantrethGame& game;

private:
    bool TryBegin(PlacedBuilding* plan);
    bool TryBeginRoof(int plan);
    bool TryDress(WildlifeCarcass* carcass);
    bool TryStartDuty();
    bool TryBuildForDuty();
    bool TryHuntForItself();
    bool TryBuildWhatNobodyBuilds();
    bool TryFetchWhatIsShort();
    bool TryMakeRoom();
    bool IsBuilderMissing() const;
    bool LeavesPlansToOthers() const;
    bool IsThirstyInVain() const;
    bool IsHungryInVain() const;
    bool IsShutIn() const;
    bool CannotPayForRoom() const;
    Saying WhyThereIsNoWork() const;
    void TellWhatDutyWaitsFor();
};
}
