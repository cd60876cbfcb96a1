#pragma once

#include "game/hud/shell/HudOverlay.h"
#include "tests/game/hud/shell/HudLook.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

#include <functional>
#include <string>

namespace Vantreth
{
// Every page in each of its states, most of them in a colony that was played for months: with its long names and large
// numbers. Nobody moves and nobody attacks, unless a test wants it.
struct PagePictures : testing::Test, PlayedPages
{
    PagePictures();

    // A colony in its first days instead, on open ground.
    void BeginAnew();
    // From the record, before the colony opens.
    void Remove(BuildingKind kind);

    VantrethHud& OpenHud();
    // Systems of the open colony, as if it had been saved like this.
    template <class System>
    void Change(System& system, const std::function<void(VantrethSaveData& record)>& change)
    {
        VantrethSaveData record;
        system.Capture(record);
        change(record);
        system.Configure(*Game, record);
        Play(0.5);
    }

    void Look(const std::string& name, const std::function<void()>& before = {})
    {
        LookAt(*Game->Hud, *this, name, before);
    }
    // Opened, looked at and closed again.
    void LookAtPage(HudOverlay page, const std::string& name);
    // For Look: the list in the middle of the screen, at its end.
    void ScrollToEnd();

private:
    const VantrethSaveData firstDays = Record;
};
}
