#pragma once

#include "game/buildings/PlacementPreviewState.h"
#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>

// The button that opens the building menu. While something is placed or moved it becomes a dock that says what lies
// under the finger, and cancels; the cards step back meanwhile.
namespace Vantreth
{
enum class BuildingKind : int;

class HudBuildDock final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    // The bottom bar puts it first.
    void AddButton(Element& bar);
    void Refresh() override;

    // Whether the next tap in the world places this kind. Choosing the one that is being placed ends it.
    bool BeginPlacement(BuildingKind kind);

    // What the footprint's colour means, or the beginning of what the stock lacks when that alone is in the way.
    static std::string DockText(BuildingKind kind, bool moving, PlacementPreviewState state, int obstacles,
                                bool isTouching, const std::string& shortage);
    // "Needs 8 wood and 8 stone. Gather more, then place it." if the preview is red because the stock can't pay; empty
    // otherwise.
    std::string Shortage() const;
    static std::string PlacementStartText(BuildingKind kind);

private:
    void RefreshButton();
    void RefreshCards();
    void HandlePressed();

    StableButton* buildMenuButton = nullptr;
    HudShown<BuildingKind, bool, PlacementPreviewState, int, bool, std::string> shownPlacement;
    bool isDock = false;
};
}
