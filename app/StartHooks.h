#pragma once

#include "engine/core/Application.h"
#include "game/online/VantrethLoadingScreen.h"
#include "game/root/VantrethGame.h"

// What makes Vantreth out of the engine: the opening before the first picture, the root before the first scene.
inline void AddStartHooks()
{
    Engine::Application::BeforeFirstPicture(Vantreth::VantrethLoadingScreen::CreateBeforeSplashScreen);
    Engine::Application::BeforeFirstScene(Vantreth::VantrethGame::CreateRuntime);
}
