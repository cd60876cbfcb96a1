#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// The end of a sign-out: destroys the start-up screens and the whole root, and one frame later lets a fresh root boot
// at the login screen. It lives on an object of its own, since the caller's routine belongs to the tree that goes.
namespace Vantreth
{
class VantrethGame;

class VantrethSessionReset : public Component
{
public:
    // Ignored while a reset is under way.
    static void ReturnToLogin(VantrethGame* currentGame);

    void OnDestroyed() override { resetInProgress = false; }

private:
    Routine RebuildRuntime(Handle<VantrethGame> currentGame);

    static bool resetInProgress;
};
}
