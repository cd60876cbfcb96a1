#include "game/hud/shell/VantrethHud.h"

// Operations of the HUD that show nothing yet. Each moves into the source file of the part that gives it its meaning.
namespace Vantreth
{
void VantrethHud::RefreshResidentControlPage() {}
void VantrethHud::FinishBuildingMove() {}
void VantrethHud::HideQuestForWorldFocus() {}
bool VantrethHud::TryOpenStorageRecovery() { return false; }
}
