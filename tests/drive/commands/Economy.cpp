/*
 * Tells a script how the colony's stores, homes and people are doing. The three commands ask the
 * systems of the open colony and put their own summaries into an answer: a headline first, then
 * rows. They play no frame and give no order, so several in a row describe the same moment.
 */
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "tests/drive/Commands.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
Answer ListStockpiles(Play&)
{
    const VantrethGame& game = OpenColony();
    const ColonyLogisticsSystem& logistics = *game.Logistics;
    // The headline stands even if there is no finished stockpile, for instance "12/40 stored, 3
    // loose". Loose goods are given beside the stored sum, and the rows below follow the
    // stockpiles one by one.
    Answer answer{
        Fill("{0}/{1} stored, {2} loose", logistics.TotalStored(), logistics.TotalCapacity(), logistics.LooseStorage()),
        {}};
    // Only finished stockpiles are listed; one still being built does not appear.
    for (const PlacedBuilding* stockpile : game.Buildings->FinishedBuildings(BuildingKind::Stockpile))
    {
        const BuildingSaveData& data = *stockpile->Data;
        answer.Rows.push_back(Fill("level {0} at {1},{2}: ", data.StockpileLevel, data.X, data.Z) +
                              AsRow(logistics.StoredSummary(data)) + "; accepts " + logistics.FilterSummary(data) +
                              "; " + logistics.LastDeliverySummary(data));
    }
    return answer;
}

Answer ListHomes(Play&)
{
    const ResidentHousingSystem& housing = *OpenColony().Housing;
    Answer answer{housing.Summary(), {}};
    // Empty places are listed as well: a slot without an occupant says "nobody", so free room can
    // be read from the rows.
    for (const ResidentHousingSlot& slot : housing.Slots())
        answer.Rows.push_back(housing.SlotLabel(slot) + ": " +
                              (slot.Occupant ? slot.Occupant->DisplayName() : "nobody"));
    return answer;
}

Answer TellWelfare(Play&)
{
    const VantrethGame& game = OpenColony();
    const ColonyWelfareSystem& welfare = *game.Welfare;
    // The outer braces hold the headline, the inner ones the rows: meals, cooking, pantry and
    // hearth, in this order. Approval is rounded, so 71.6 reads as 72.
    return {Fill("approval {0}, {1}", RoundToInt(welfare.Approval()), welfare.MoraleName()),
            {Fill("{0}, {1} meals left", welfare.CurrentDefinition().Name, welfare.EstimatedMealsRemaining()),
             game.Cooking->Status(), game.Cooking->PantrySummary(), "hearth " + game.Warmth->FuelCountdown()}};
}

constexpr Command Rows[] = {
    {"stockpiles", "", "lists what lies where", ListStockpiles},
    {"homes", "", "lists all sleeping places and who has them", ListHomes},
    {"welfare", "", "tells how content the colony is, what there is to eat and how long the hearth burns", TellWelfare},
};
const TablePart<Command> economy("Economy", Rows);
}
