/*
 * Answers one command with a line of text for each living handle among the open colony's settlers.
 * ListResidents walks the handles, RowFor turns a resident into a line, and LoadOf supplies its
 * last part. Nothing here changes the colony.
 */
#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/Commands.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// Food takes precedence: a resident who carries food is described by that alone, and the resource
// summary is used only at zero.
std::string LoadOf(const SettlerAgent& resident)
{
    if (resident.CarriedGameFood() > 0)
        return Fill("{0} food from {1}", resident.CarriedGameFood(), resident.CarriedGameName());
    return resident.CarriedResourceSummary();
}

std::string RowFor(const SettlerAgent& resident)
{
    const GridPosition tile = WorldGrid::WorldToGrid(resident.Object().Position());
    // Hunger and Thirst are printed as fed and quenched, so the numbers read as how well a need is
    // met.
    const std::string needs =
        Fill("fed {0}, quenched {1}, warm {2}, rested {3}, happy {4}, ", RoundToInt(resident.Hunger()),
             RoundToInt(resident.Thirst()), RoundToInt(resident.Warmth()), RoundToInt(resident.Energy()),
             RoundToInt(resident.Happiness())) +
        Fill("comfort {0}, company {1}, safety {2}", RoundToInt(resident.Comfort()), RoundToInt(resident.SocialNeed()),
             RoundToInt(resident.Safety()));
    return Fill("{0} at {1},{2}: {3}; duty {4}; health {5}; ", resident.DisplayName(), tile.X, tile.Z,
                AsRow(resident.CurrentActivity()), DutyName(resident.WorkFocus()), RoundToInt(resident.Health())) +
           needs + "; " + LoadOf(resident);
}

Answer ListResidents(Play&)
{
    Answer answer;
    // A handle can be empty, so it is tested before it is dereferenced.
    for (const Handle<SettlerAgent>& resident : OpenColony().Settlers())
        if (resident) answer.Rows.push_back(RowFor(*resident));
    return answer;
}

constexpr Command Rows[] = {
    {"residents", "", "lists everybody with tile, activity, duty, health, needs and load", ListResidents},
};
const TablePart<Command> residents("Residents", Rows);
}
