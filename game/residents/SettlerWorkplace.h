#pragma once

// Where a resident works, from the claim to the last stroke: fields, workshops and wells, blueprints and planned roofs.
// Whoever drops what it does comes through here, so that every claim goes back to its owner. Made where it is needed
// and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
struct LabourSite;
struct SettlerState;
struct WorkSite;

struct SettlerWorkplace
{
    explicit SettlerWorkplace(SettlerAgent& resident);

    // ---- Beginning: a way and a target, or nothing. What was held before goes back to its owner. If this fails,
    // whoever has claimed the work gives it back
    bool BeginConstruction(PlacedBuilding* blueprint);
    bool BeginRoofConstruction(int planId);
    bool BeginSiteWork(const LabourSite& site, const WorkSite& place);

    // ---- One frame of each work
    void UpdateConstruction();
    void UpdateRoofConstruction();
    void UpdateSiteWork();

    // ---- Letting go
    void CancelCurrentWork();
    void DropEverythingForOrder();
    // Only the places where it works and the roof that it builds.
    void ReleaseWorkplaces();
    void ReleaseAllWork();

    SettlerAgent& resident;
    SettlerState& state;
    VantrethGame& game;
};
}
