/*
 * Lets the player enlarge a finished stockpile, step its priority on and switch resources in its
 * filter. All three orders find the stockpile by number through StockpileFrom. The upgrade works
 * on the placed building, the other two on its save data.
 */
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceKind.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "tests/drive/Orders.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// The number is a place in the list of finished stockpiles, counted from 1, and not a lasting id.
// Number 1 gives index 0; 0 or a number beyond the list fails. The reference outlives the local
// vector, which holds only pointers.
PlacedBuilding& StockpileFrom(VantrethGame& game, Arguments& values)
{
    const std::vector<PlacedBuilding*> stockpiles = game.Buildings->FinishedBuildings(BuildingKind::Stockpile);
    const int number = values.Whole();
    if (number < 1 || number > std::ssize(stockpiles)) Fail("there is no finished stockpile " + std::to_string(number));
    return *stockpiles[number - 1];
}

bool Upgrade(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Logistics->TryUpgradeStockpile(&StockpileFrom(game, values), sentence);
}

bool ChangePriority(VantrethGame& game, Arguments& values, std::string& sentence)
{
    constexpr const char* Names[] = {"low", "normal", "high", "critical"};
    BuildingSaveData& stockpile = *StockpileFrom(game, values).Data;
    game.Logistics->CyclePriority(stockpile);
    // Read after the cycle, so it names the new priority. The value serves as an index, so the
    // names must keep the order of the enum: 2 gives high.
    sentence = Names[static_cast<int>(stockpile.StockpilePriority)];
    return true;
}

bool ChangeFilter(VantrethGame& game, Arguments& values, std::string& sentence)
{
    BuildingSaveData& stockpile = *StockpileFrom(game, values).Data;
    const std::string name = values.Text();
    // Tries each kind from 0 up and compares its short name exactly. A name with a space has to be
    // quoted to arrive as one word.
    for (int kind = 0; kind < ResourceKindCount; ++kind)
        if (ColonyLogisticsSystem::ShortName(static_cast<ResourceKind>(kind)) == name)
        {
            game.Logistics->ToggleFilter(stockpile, static_cast<ResourceKind>(kind));
            sentence = ColonyLogisticsSystem::FilterSummary(stockpile);
            return true;
        }
    Fail("there is no resource \"" + name + "\"");
}

constexpr Order Rows[] = {
    {"stockpile-upgrade", "NUMBER", "makes a stockpile larger", Upgrade},
    {"stockpile-priority", "NUMBER", "changes which stockpile is filled first", ChangePriority},
    {"stockpile-filter", "NUMBER RESOURCE", "accepts a resource or no longer: stockpile-filter 1 \"iron ore\"",
     ChangeFilter},
};
const TablePart<Order> stockpiles("Stockpiles", Rows);
}
