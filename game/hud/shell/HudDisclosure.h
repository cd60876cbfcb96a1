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

    int CurrentGameplayUnlockStage() const;
    // 8 and complete without a tutorial.
    int TutorialStage() const;
    bool IsTutorialComplete() const;
    bool HasFrontierPriority() const;
    // All three are read alike wherever the selected resident is shown.
    struct ResidentNeeds
    {
        bool Care = false;
        bool Home = false;
        bool Warmth = false;
    };
    ResidentNeeds SelectedResidentNeeds() const;
    float SelectedResidentPanelHeight() const;
    float FounderSummaryHeight() const;

private:
    VantrethHud& hud;
    int lastObservedTutorialStageForSelection = HudStages::NoStage;
};
}
