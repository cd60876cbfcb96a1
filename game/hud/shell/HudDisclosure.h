#pragma once

#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"

// Shows the interface piece by piece. A new colony starts with a bare screen; as the colony grows, counters, buttons
// and panels appear with what they are for.
namespace Vantreth
{
struct HudDisclosure
{
    explicit HudDisclosure(VantrethHud& hud) : hud(hud) {}

    // Every frame.
    void RefreshProgressiveDisclosure();

    int StoryStage() const;
    // 8 and complete without a tutorial.
    int TutorialStage() const;
    bool IsTutorialComplete() const;
    bool HasFrontierPriority() const { return false; }
    float SelectedResidentPanelHeight() const;

private:
    VantrethHud& hud;
    int lastObservedTutorialStageForSelection = HudStages::NoStage;
};
}
