#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>

// Who founded the colony and how they are: two names with what they do, the bond between them and their family. It
// stands while nothing is selected; in the first hour it is small and shows the names alone.
namespace Vantreth
{
class HudFounderSummary final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;
    // With a golden edge: the lesson is about what stands here.
    void SetHighlighted(bool isHighlighted) { HudWidgets::SetTopEdge(panel, isHighlighted); }

    static std::string HeaderText(int storyStage, float founderBond, bool compact);
    static std::string BondText(float founderBond);

private:
    Label& AddLine(const char* text, const std::string& tooltip, float size);
    Label& AddFounder(std::size_t number, const char* name);
    void Arrange(bool compact);
    void RefreshTexts(bool compact);
    void HandleFounderPressed(std::size_t number);

    Element* panel = nullptr;
    Label* header = nullptr;
    Label* founders[2] = {};
    Label* bondStatus = nullptr;
    Label* familyStatus = nullptr;
    Element* actions = nullptr;
    StableButton* rosterButton = nullptr;
    StableButton* welfareButton = nullptr;
    HudShown<bool, int> shownArrangement;
    HudShown<int, int, bool> shownHeader;
    // Name and activity.
    HudShown<std::string, std::string, bool> shownFounders[2];
    HudShown<std::size_t> shownRoster;
    HudShown<std::string, int> shownMorale;
};
}
