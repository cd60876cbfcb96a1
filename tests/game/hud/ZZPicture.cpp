#include "engine/draw/Display.h"
#include "engine/draw/Picture.h"
#include "engine/input/Screen.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/ResourceInventory.h"
#include "tests/game/root/BootedColony.h"
namespace Vantreth {
class ZZ : public BootedColony {};
TEST_F(ZZ, Picture)
{
    const int w = std::atoi(getenv("W") ? getenv("W") : "1280"), h = std::atoi(getenv("H") ? getenv("H") : "720");
    ASSERT_TRUE(Display::Open(DisplayMode::Offscreen, w, h, "x"));
    Screen::SetSize(w, h);
    VantrethGame::CreateRuntime();
    if (!getenv("GATE")) Scene::First<VantrethOnlineSystem>()->Object().Destroy();
    VantrethGame& game = Open();
    Run(5.5);
    game.Hud->ShowResourceGain(ResourceKind::Wood, 3);
    game.Hud->ShowToast("Tap anywhere on dry land to move it. The structure can clear a tree or stone at the exact spot, finds nearby ground for other blockers, never overlaps another build, and faces the settlement automatically.");
    game.Hud->ShowAmbientUpdate("Ada is happy about the first trees of the season, and so is Rowan.");
    Run(0.3);
    if (getenv("BARE")) { game.Hud->Object().SetActive(false); Run(0.2); }
    Display::Read().Save(getenv("OUT") ? getenv("OUT") : "/tmp/hud.png");
    game.Hud->UpdateRequiredAccountGate();
    Run(0.5);
    Display::Close();
}
}
