#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/LabourSite.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"

// What a resident has claimed, and how it lets go: all of it goes back to its owner, or nobody else could ever have it.
namespace Vantreth
{
void WorkplaceClaim::Begin(double nextPathTime)
{
    End();
    NextPathTime = nextPathTime;
    // Or it would speak of the work before, where the number in both texts is the same.
    WorkText.Forget();
}

void WorkplaceClaim::End()
{
    Site = nullptr;
    Building = nullptr;
    RoofPlanId.reset();
}

void SettlerWorkplace::CancelCurrentWork()
{
    state.CombatTarget = nullptr;
    state.RaiderTarget = nullptr;
    if (WildlifeCarcass* carcass = state.HarvestTarget) carcass->Release(&resident);
    state.HarvestTarget = nullptr;

    // A break goes on, and so does whoever lies on the ground.
    if (!state.Pause.IsBreak() && !state.Pause.IsCompany()) state.EndPause();
    state.Bed = {};
    state.Way.End();
    ReleaseAllWork();
}

void SettlerWorkplace::DropEverythingForOrder()
{
    CancelCurrentWork();
    state.EndPauses();
}

void SettlerWorkplace::ReleaseAllWork()
{
    SettlerGathering(resident).LeaveGatherJob();
    ReleaseWorkplaces();
}

void SettlerWorkplace::ReleaseWorkplaces()
{
    WorkplaceClaim& claim = state.Workplace;
    if (claim.Site) claim.Site->Release(game, claim.Building, resident);
    else if (claim.Building && game.Buildings) game.Buildings->ReleaseConstruction(claim.Building, &resident);
    else if (claim.RoofPlanId && game.World) game.World->ReleaseRoofPlan(*claim.RoofPlanId, &resident);
    claim.End();
}

void SettlerGathering::LeaveGatherJob()
{
    // Somebody else may have been sent there meanwhile.
    if (GatherJob* job = state.CurrentJob; job && game.JobBoard && job->ClaimedBy == &resident)
    {
        if (!job->IsWanted()) state.LeftTree = job->Target;
        game.JobBoard->Leave(job);
    }
    state.CurrentJob = nullptr;
    state.ResourceWorkGrid.reset();
}
}
