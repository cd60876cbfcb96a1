#include "game/hud/shell/VantrethHud.h"

// Operations of the HUD that show nothing yet. Each moves into the source file of the part that gives it its meaning.
namespace Vantreth
{
bool VantrethHud::TryOpenStorageRecovery() { return false; }
}
