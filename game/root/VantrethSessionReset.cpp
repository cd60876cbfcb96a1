#include "game/root/VantrethSessionReset.h"

#include "engine/core/Scene.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/online/VantrethStartupAccountScreen.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
namespace
{
template <class Screen>
void DestroyAll()
{
    for (Screen* screen : Scene::All<Screen>(true)) screen->Object().Destroy();
}
}

bool VantrethSessionReset::resetInProgress = false;

void VantrethSessionReset::ReturnToLogin(VantrethGame* currentGame)
{
    if (resetInProgress) return;
    resetInProgress = true;
    auto& reset = SceneObject::Create("Vantreth Account Reset").Add<VantrethSessionReset>();
    reset.StartRoutine(reset.RebuildRuntime(currentGame));
}

Routine VantrethSessionReset::RebuildRuntime(Handle<VantrethGame> currentGame)
{
    DestroyAll<VantrethStartupAccountScreen>();
    DestroyAll<VantrethLoadingScreen>();
    if (currentGame) currentGame->Object().Destroy();
    co_await NextFrame();

    VantrethLoadingScreen::SkipOpeningCinematicOnce();
    VantrethGame::CreateRuntime();
    Object().Destroy();
}
}
