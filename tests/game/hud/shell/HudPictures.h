#pragma once

#include "tests/game/hud/shell/HudFixture.h"
#include "tests/game/hud/shell/HudLook.h"

#include <functional>
#include <string>

namespace Vantreth
{
// Every face of the interface of somebody who is signed in, or about to be.
class HudPictures : public HudFixture
{
protected:
    // The colony opens although the account is not in order.
    void OpenUnready(const std::function<void()>& prepare = {});
    void Look(const std::string& name, const std::function<void()>& before = {})
    {
        LookAt(*game->Hud, *this, name, before);
    }
};
}
