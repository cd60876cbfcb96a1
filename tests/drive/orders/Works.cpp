/*
 * Adds four orders that hand a recipe, a discovery, a crop or the replanting switch straight to
 * the economy systems, without a touch on the screen. The numbered ones pass their number on as an
 * int, and the system's own answer decides whether the order is done.
 */
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
bool Craft(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Production->TryQueue(static_cast<int>(values.Number()), sentence);
}

bool Discover(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Research->TryUnlock(static_cast<int>(values.Number()), sentence);
}

bool Grow(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Agriculture->TrySelectCrop(static_cast<int>(values.Number()), sentence);
}

bool Replant(VantrethGame& game, Arguments&, std::string& sentence)
{
    // A switch has no outcome to refuse, so this order is done whichever way replanting now
    // stands.
    game.Agriculture->ToggleAutoReplant(sentence);
    return true;
}

constexpr Order Rows[] = {
    {"recipe", "NUMBER", "reserves a Workshop project by its place in the table", Craft},
    {"research", "NUMBER", "starts a discovery by its place in the table", Discover},
    {"crop", "NUMBER", "chooses what farms grow next: 0 roots, 1 grain, 2 herbs", Grow},
    {"replant", "", "switches whether harvested plots are reserved again", Replant},
};
const TablePart<Order> works("Works", Rows);
}
