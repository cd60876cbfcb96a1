#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudStages.h"

#include <array>
#include <optional>

namespace Vantreth
{
// The elements that rules beyond their own part depend on: when they are shown, what makes room for them, and which
// places of the screen are theirs.
enum class HudControl
{
    BuildButton,
    TasksButton,
    StoreButton,
    ExpansionButton,
    RequestsButton,
    BeaconButton,
    ResearchButton,
    MetalCounter,
    EmberCounter,
    GoldCounter,
    StorageReadout,
    RosterButton,
    ResidentHeaderButton,
    MoraleButton,

    // Shown and hidden by their own parts.
    ResourceBar,
    StatusButton,
    TrailWatchButton,
    QuestPanel,
    FounderSummary,
    ResidentPanel,
    BuildingPanel,
    Count
};

// Shows the interface piece by piece. A new colony starts with a bare screen; as the colony grows, counters, buttons
// and panels appear with what they are for.
//
// Whoever builds one of the controls above hands it over in Build, and never shows or hides it again:
//
//     hud.Find<HudDisclosure>()->Add(HudControl::StoreButton, button);
class HudDisclosure final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Refresh() override;

    void Add(HudControl control, Element& element) { controls[static_cast<std::size_t>(control)] = &element; }
    // None until its part has been built.
    Element* Find(HudControl control) const { return controls[static_cast<std::size_t>(control)]; }
    bool IsShown(HudControl control) const;

    bool HasFrontierPriority() const;
    // All three are read alike wherever the selected resident is shown: each stands for a button of its card.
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
    std::array<Element*, static_cast<std::size_t>(HudControl::Count)> controls{};
    std::optional<Lesson> lastLesson;
};
}
