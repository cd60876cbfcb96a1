/*
 * Covers the dangers outside the colony, with orders that act on them and commands that list them.
 * An order gets the game and its words and leaves a sentence; a command fetches the open colony
 * itself and returns rows. Hunt resolves a resident and a kind and then picks the prey, while the
 * other orders pass straight to one system. The lists skip empty entries and end with a summary,
 * so they have a row even when nothing is about.
 */
#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/Orders.h"

#include <limits>

using namespace Vantreth;

namespace
{
// The nearest animal of this kind.
bool Hunt(VantrethGame& game, Arguments& values, std::string& sentence)
{
    SettlerAgent& hunter = ResidentNamed(values.Text());
    const std::string name = values.Text();
    const std::optional<WildlifeKind> kind = WildlifeNames.Find(name);
    if (!kind) Fail("there is no animal \"" + name + "\"");
    WildlifeAgent* prey = nullptr;
    // Starts at infinity, so that the first animal of the right kind is nearer than nothing.
    float nearest = std::numeric_limits<float>::infinity();
    for (WildlifeAgent* animal : game.Wildlife->Animals())
    {
        if (!animal || animal->Kind != *kind) continue;
        const float distance = glm::distance(animal->Object().Position(), hunter.Object().Position());
        // An equal distance does not replace the earlier find: with deer at 12, 7 and 7, the
        // second one is hunted.
        if (distance >= nearest) continue;
        nearest = distance;
        prey = animal;
    }
    // The prey is still null if no animal of this kind is about, and TryHunt receives it like
    // that.
    return hunter.TryHunt(prey, sentence);
}

// Rally and Defend call methods of the same name on different systems: Threats is for the
// predators, Raiders for the raiders.
bool Rally(VantrethGame& game, Arguments&, std::string& sentence) { return game.Threats->RallyResidents(sentence); }
bool Defend(VantrethGame& game, Arguments&, std::string& sentence) { return game.Raiders->RallyResidents(sentence); }
bool Rescue(VantrethGame& game, Arguments&, std::string& sentence) { return game.Raiders->TryRescueCaptive(sentence); }

constexpr Order Rows[] = {
    {"hunt", "NAME KIND", "sends a resident after the nearest animal of a kind: hunt Ada Deer", Hunt},
    {"rally", "", "sends everybody who is fit against the predators inside", Rally},
    {"defend", "", "sends everybody who is fit against the raiders inside", Defend},
    {"rescue", "", "brings the first captive home", Rescue},
};
const TablePart<Order> frontier("Frontier", Rows);

Answer ListAnimals(Play&)
{
    const VantrethGame& game = OpenColony();
    Answer answer;
    // Animals come first with their tile, then carcasses, which are listed without one. Health is
    // rounded, so 41.6 is shown as 42.
    for (const WildlifeAgent* animal : game.Wildlife->Animals())
    {
        if (!animal) continue;
        const GridPosition tile = WorldGrid::WorldToGrid(animal->Object().Position());
        answer.Rows.push_back(
            Fill("{0} at {1},{2}, health {3}", animal->DisplayName, tile.X, tile.Z, RoundToInt(animal->Health())));
    }
    for (const WildlifeCarcass* carcass : game.Wildlife->Carcasses())
        if (carcass)
            answer.Rows.push_back(Fill("{0}, {1} food, fresh for {2} s", carcass->DisplayName(), carcass->FoodYield,
                                       carcass->FreshnessSeconds()));
    answer.Rows.push_back(Fill("frontier: {0}, {1}", game.Threats->RiskName(), game.Threats->Countdown()));
    return answer;
}

Answer ListRaiders(Play&)
{
    const RaiderIncursionSystem& system = *OpenColony().Raiders;
    Answer answer;
    for (const RaiderAgent* raider : system.Raiders())
    {
        if (!raider) continue;
        const GridPosition tile = WorldGrid::WorldToGrid(raider->Object().Position());
        // The last placeholder is filled by an empty text unless the raider retreats, so the row
        // needs no second format.
        answer.Rows.push_back(Fill("{0} at {1},{2}, health {3}{4}", raider->DisplayName, tile.X, tile.Z,
                                   RoundToInt(raider->Health()), raider->IsRetreating ? ", retreats" : ""));
    }
    answer.Rows.push_back(Fill("raids: {0}, {1}. {2}", system.StatusName(), system.Countdown(), system.LastOutcome()));
    return answer;
}

// These rows are of type Command and not Order, as their functions take a Play and return an
// Answer. They need a table of their own.
constexpr Command Commands[] = {
    {"raiders", "", "lists all raiders, when the next ones come and how the last raid ended", ListRaiders},
    {"animals", "", "lists all animals and carcasses, and what the frontier threatens with", ListAnimals}};
const TablePart<Command> animals("Frontier", Commands);
}
