#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

// The journal of optional tasks: a small golden button, and the current task with its progress and reward. It folds
// away whenever the player is sent to act in the world.
namespace Vantreth
{
enum class DeliveryFailureKind : int;

class HudQuestPanel final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    bool IsOpen() const { return panel && panel->IsDisplayed(); }
    void Hide() { HudWidgets::SetDisplay(panel, false); }
    // Shown and captioned by the guide that it starts.
    StableButton* GuideButton() const { return guide; }

private:
    void Toggle();

    Element* panel = nullptr;
    StableButton* tasks = nullptr;
    Label* chapter = nullptr;
    Label* title = nullptr;
    Label* description = nullptr;
    Element* progress = nullptr;
    Label* reward = nullptr;
    StableButton* guide = nullptr;
    HudShown<int, int, DeliveryFailureKind, std::string, std::string> shownTask;
};
}
