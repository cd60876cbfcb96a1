#include "game/residents/SettlerAgent.h"

#include "game/save/SettlerSaveData.h"

namespace Vantreth
{
void SettlerAgent::Configure(VantrethGame&, const SettlerSaveData& record)
{
    SettlerId = record.Id;
    DisplayName = record.DisplayName;
    AppearanceSeed = record.AppearanceSeed;
    HomeBuildingId = record.HomeBuildingId;
    Generation = record.Generation;
    Object().SetName("Settler_" + DisplayName);
}
}
