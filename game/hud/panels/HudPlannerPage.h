#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/residents/ResidentRoutine.h"

#include <array>

// The selected resident's day: what it does in each block of three hours, and which work comes first.
namespace Vantreth
{
class HudPlannerPage final : public HudPage
{
public:
    explicit HudPlannerPage(VantrethHud& hud) : HudPage(hud, HudOverlay::ResidentPlanner) {}

    void Build(Element& root) override;
    // For the selected resident; nothing happens without one.
    void Open() override;
    void Refresh() override;
    void Reshape() override;

private:
    void BuildSchedule(Element& card);
    void BuildPriorities(Element& card);
    void RefreshSchedule(const SettlerAgent& resident);
    void RefreshPriorities(const SettlerAgent& resident);
    // Passes over whoever is away.
    void ShowNextResident();
    // One change to the selected resident's routine, shown at once.
    template <class Change>
    void Plan(StableButton& button, Change change);

    Label* name = nullptr;
    Label* summary = nullptr;
    Label* reason = nullptr;
    std::array<StableButton*, ScheduleSlotCount> blocks{};
    std::array<StableButton*, JobPriorityCount> priorities{};
};
}
