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
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"

// How a resident lets go: whatever it has claimed goes back to its owner, or nobody else could ever have it.
namespace Vantreth
{
void SettlerAgent::CancelCurrentWork()
{
    SettlerState& own = *state;
    own.FamilyCareActivity.clear();
    own.FamilyCareUntil = 0;
    own.CombatTarget = nullptr;
    own.RaiderTarget = nullptr;
    if (WildlifeCarcass* carcass = own.HarvestTarget) carcass->Release(this);
    own.HarvestTarget = nullptr;

    own.WarmingUntil = 0;
    own.SleepingUntil = 0;
    own.ScheduledSleepActive = false;
    own.SleepVisualOffsetWorld = Vector3(0);

    own.EndWalk();
    LeaveGatherJob();
    ReleaseWorkplaces();
}

void SettlerState::EndWalk()
{
    ManualMove = SeekingWarmth = SeekingSleep = false;
    Path.clear();
    PathIndex = 0;
}

void SettlerAgent::ReleaseWorkplaces()
{
    SettlerState& own = *state;
    const VantrethGame* game = own.Game;
    if (!game) return;

    if (PlacedBuilding* site = own.Construction.Target; site && game->Buildings)
        game->Buildings->ReleaseConstruction(site, this);
    if (PlacedBuilding* plot = own.Farm.Target; plot && game->Agriculture) game->Agriculture->ReleaseWork(plot, this);
    if (PlacedBuilding* site = own.Extraction.Target; site && game->Extraction)
        game->Extraction->ReleaseWork(site, this);
    if (PlacedBuilding* well = own.Well.Target; well && game->Hydration) game->Hydration->ReleaseWork(well, this);

    // These have one worker in the whole colony, whom they keep when the building is demolished.
    if (game->Production) game->Production->ReleaseWork(this);
    if (game->Research) game->Research->ReleaseWork(this);
    if (game->Cooking) game->Cooking->ReleaseWork(this);

    for (SiteClaim* claim :
         {&own.Construction, &own.Farm, &own.Workshop, &own.Research, &own.Kitchen, &own.Extraction, &own.Well})
        claim->Target = nullptr;

    if (own.RoofPlanId && game->World) game->World->ReleaseRoofPlan(*own.RoofPlanId, this);
    own.RoofPlanId.reset();
}

void SettlerAgent::LeaveGatherJob()
{
    SettlerState& own = *state;
    GatherJobBoard* board = own.Game ? own.Game->JobBoard.Get() : nullptr;
    if (GatherJob* job = own.CurrentJob; job && board)
    {
        board->Release(job, false);
        const SettlerWorkFocus duty = WorkFocus();
        if (duty == SettlerWorkFocus::Wood || duty == SettlerWorkFocus::Stone)
        {
            // One at a time, or marked trees would pile up that no duty ever takes.
            GatherJob* forgotten = own.InterruptedJob;
            if (forgotten && forgotten != job && !forgotten->ClaimedBy) board->Release(forgotten, true);
            own.InterruptedJob = job;
        }
    }
    own.CurrentJob = nullptr;
    own.ResourceWorkGrid.reset();
}
}
