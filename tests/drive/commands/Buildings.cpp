/*
 * Lets a script list the colony's buildings and wait until one is finished. Both commands look at
 * the building system of the open colony and change nothing in it themselves; the waiting one lets
 * frames pass until its building is complete, is gone, or the time is up.
 */
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "tests/drive/Commands.h"

using namespace Vantreth;

namespace
{
BuildingKind Kind(Arguments& values)
{
    const std::string name = values.Text();
    const std::optional<BuildingKind> kind = BuildingKindNames.Find(name);
    if (!kind) Fail("there is no building \"" + name + "\"");
    return *kind;
}

// The newest of its kind.
PlacedBuilding& Newest(const BuildingSystem& town, BuildingKind kind)
{
    // The last match wins, so "newest" rests on PlacedBuildings() keeping the order in which
    // buildings were placed. Its entries can be null and are passed over.
    PlacedBuilding* newest = nullptr;
    for (PlacedBuilding* building : town.PlacedBuildings())
        if (building && building->Kind() == kind) newest = building;
    if (!newest) Fail("the town has no " + BuildingSystem::DisplayName(kind));
    return *newest;
}

Answer List(Play&)
{
    Answer answer;
    for (const PlacedBuilding* building : OpenColony().Buildings->PlacedBuildings())
    {
        if (!building) continue;
        // Progress is a share of 1: 0.456 becomes 45.6 and is shown as "plan, 46%".
        const std::string state = building->IsComplete()
                                      ? Fill("condition {0}", RoundToInt(building->Condition()))
                                      : Fill("plan, {0}%", RoundToInt(building->ConstructionProgress() * 100));
        answer.Rows.push_back(Fill("{0} at {1},{2} facing {3}, {4}", BuildingSystem::DisplayName(building->Kind()),
                                   building->Data->X, building->Data->Z, building->FacingName(), state));
    }
    return answer;
}

Answer AwaitFinished(Play& play)
{
    const BuildingKind kind = Kind(play.Words);
    // The building is chosen once, before the wait, so one placed later is not waited for. It may
    // also go away while frames are played: the handle then turns empty, which ends the wait
    // early, and the second test of site makes that a failure.
    const Handle<PlacedBuilding> site = &Newest(*OpenColony().Buildings, kind);
    if (!play.Run.Until([&] { return !site || site->IsComplete(); }, play.Words.Seconds()) || !site)
        Fail("the " + BuildingSystem::DisplayName(kind) + " is not finished");
    return {};
}

constexpr Command Rows[] = {
    {"finished", "KIND SECONDS", "plays until the newest building of a kind stands", AwaitFinished},
    {"buildings", "", "lists the town: kind, tile, facing and state", List}};
const TablePart<Command> buildings("Buildings", Rows);
}
