#include "game/hud/shell/VantrethHud.h"

// Operations of the HUD that show nothing yet. Each moves into the source file of the part that gives it its meaning.
namespace Vantreth
{
void VantrethHud::CycleResidentSelection() {}
void VantrethHud::RefreshResidentControlPage() {}
void VantrethHud::FinishBuildingMove() {}
void VantrethHud::HideQuestForWorldFocus() {}
void VantrethHud::BeginAlertBuildingPlacement(BuildingKind) {}
bool VantrethHud::TryFocusExistingBuildingPlan(BuildingKind) { return false; }
bool VantrethHud::TryOpenStorageRecovery() { return false; }
}
