#pragma once

#include "game/hud/shell/HudPanel.h"

#include <string>

// The golden button below the current task. It names the one action that leads on and does as much of it as it can: it
// starts a placement or shows the plan that stands already, picks somebody fit and points the target out, or opens a
// full stockpile.
namespace Vantreth
{
class HudQuestGuide final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

    static std::string Caption(int questStage, bool storageBlocked, bool followsExistingPlan);

private:
    // As many sites stand as the task asks for, but they are not finished.
    bool HasEnoughPlans() const;
    void Guide();
    void GuideToDuty();
    void GuideToPrey();
};
}
