/*
 * Adds the order "expand" to the table of orders; it counts as done only when the unlocked radius
 * has grown, whatever the game has said.
 */
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
bool Expand(VantrethGame& game, Arguments&, std::string& sentence)
{
    const int before = game.World->UnlockRadius();
    sentence = SaidDuring(game, [&] { game.TryExpandTerritory(); });
    return game.World->UnlockRadius() > before;
}

constexpr Order Rows[] = {{"expand", "", "secures more land around the colony", Expand}};
const TablePart<Order> territory("Territory", Rows);
}
