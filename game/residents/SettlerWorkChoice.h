#pragma once

// What a resident does when nobody tells it anything, and what it says while there is nothing. Made where it is needed
// and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct SettlerState;
enum class BuildingKind : int;

struct SettlerWorkChoice
{
    explicit SettlerWorkChoice(SettlerAgent& resident);

    const char* GetIdleActivity() const;

    // ---- True: it has begun. Jobs that the player has marked, then its priorities, or its duty
    bool TryStartPlannedWork();
    void TryStartFocusedJob();

    bool TryClaimJob();
    bool TryStartConstruction();
    bool TryStartConstructionOfKind(BuildingKind kind);
    bool TryStartGuidedShelterConstruction();
    bool TryStartRoofConstruction();
    bool TryStartCarcassHarvest();

    SettlerAgent& resident;
    SettlerState& state;
    VantrethGame& game;
};
}
