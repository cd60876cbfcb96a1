/*
 * Chooses a building kind by name for the next tap on the land, and reports whether a kind is
 * selected afterwards.
 */
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
bool SelectKind(VantrethGame& game, Arguments& values, std::string& sentence)
{
    const std::string name = values.Text();
    const std::optional<BuildingKind> kind = BuildingKindNames.Find(name);
    if (!kind) Fail("there is no building \"" + name + "\"");
    game.Buildings->Select(*kind);
    // The outcome is read back after Select. If no kind is selected by then, the sentence says so
    // and the order counts as not done.
    const bool isSelected = game.Buildings->SelectedBuilding().has_value();
    sentence = BuildingSystem::DisplayName(*kind) + (isSelected ? " selected." : " no longer selected.");
    return isSelected;
}

constexpr Order Rows[] = {
    {"build", "KIND", "chooses what the next tap on the land places: build Shelter", SelectKind},
};
const TablePart<Order> buildings("Buildings", Rows);
}
