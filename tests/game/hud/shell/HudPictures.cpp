#include "tests/game/hud/shell/HudPictures.h"

#include "tests/support/SmallColony.h"

namespace Vantreth
{
void HudPictures::OpenUnready(const std::function<void()>& prepare)
{
    PlayOn("phone");
    if (prepare) prepare();
    SmallColony::Boot(*game);
    Until([&] { return game->BootstrapComplete(); });
    Play(5);
}
}
