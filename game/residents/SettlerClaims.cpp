#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"

// How a resident lets go: whatever it has claimed goes back to its owner, or nobody else could ever have it.
namespace Vantreth
{
void SettlerWorkplace::CancelCurrentWork()
{
    state.FamilyCareActivity.clear();
    state.FamilyCareUntil = 0;
    state.CombatTarget = nullptr;
    state.RaiderTarget = nullptr;
    if (WildlifeCarcass* carcass = state.HarvestTarget) carcass->Release(&resident);
    state.HarvestTarget = nullptr;

    state.WarmingUntil = 0;
    state.SleepingUntil = 0;
    state.ScheduledSleepActive = false;
    state.SleepVisualOffsetWorld = Vector3(0);

    state.EndWalk();
    LeaveGatherJob();
    ReleaseWorkplaces();
}

void SettlerState::EndWalk()
{
    ManualMove = SeekingWarmth = SeekingSleep = false;
    Path.clear();
    PathIndex = 0;
}

void SettlerWorkplace::ReleaseWorkplaces()
{
    if (PlacedBuilding* site = state.Construction.Target; site && game.Buildings)
        game.Buildings->ReleaseConstruction(site, &resident);
    if (PlacedBuilding* plot = state.Farm.Target; plot && game.Agriculture)
        game.Agriculture->ReleaseWork(plot, &resident);
    if (PlacedBuilding* site = state.Extraction.Target; site && game.Extraction)
        game.Extraction->ReleaseWork(site, &resident);
    if (PlacedBuilding* well = state.Well.Target; well && game.Hydration) game.Hydration->ReleaseWork(well, &resident);

    // These have one worker in the whole colony, whom they keep when the building is demolished.
    if (game.Production) game.Production->ReleaseWork(&resident);
    if (game.Research) game.Research->ReleaseWork(&resident);
    if (game.Cooking) game.Cooking->ReleaseWork(&resident);

    for (SiteClaim* claim : {&state.Construction, &state.Farm, &state.Workshop, &state.Research, &state.Kitchen,
                             &state.Extraction, &state.Well})
        claim->Target = nullptr;

    if (state.RoofPlanId && game.World) game.World->ReleaseRoofPlan(*state.RoofPlanId, &resident);
    state.RoofPlanId.reset();
}

void SettlerWorkplace::LeaveGatherJob()
{
    GatherJobBoard* board = game.JobBoard;
    if (GatherJob* job = state.CurrentJob; job && board)
    {
        board->Release(job, false);
        const SettlerWorkFocus duty = resident.WorkFocus();
        if (duty == SettlerWorkFocus::Wood || duty == SettlerWorkFocus::Stone)
        {
            // One at a time, or marked trees would pile up that no duty ever takes.
            GatherJob* forgotten = state.InterruptedJob;
            if (forgotten && forgotten != job && !forgotten->ClaimedBy) board->Release(forgotten, true);
            state.InterruptedJob = job;
        }
    }
    state.CurrentJob = nullptr;
    state.ResourceWorkGrid.reset();
}
}
