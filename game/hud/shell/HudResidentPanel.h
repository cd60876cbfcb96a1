#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>
#include <vector>

// The card of the selected resident: how it is, what it does, the one hint that matters most now, and what can be asked
// of it. The first page has at most six actions, those that fit the colony and the resident's needs; later a second one
// has all duties, family and company.
namespace Vantreth
{
class SettlerAgent;

class HudResidentPanel final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;
    // With a golden edge: the lesson is about what stands here.
    void SetHighlighted(bool isHighlighted) { HudWidgets::SetTopEdge(panel, isHighlighted); }
    // The actions' states at once.
    void RefreshActions();

    void SetSelectedDuty(SettlerWorkFocus duty);

private:
    StableButton& AddButton(Element& page, const char* caption);
    StableButton* AddAction(Element& page, const char* caption, void (HudResidentPanel::*act)());
    StableButton* AddDuty(const char* caption, SettlerWorkFocus duty);
    void BuildBasicPage();
    void BuildJobsPage();

    void RefreshReadout(const SettlerAgent& resident);
    std::string Hint(const SettlerAgent& resident) const;
    bool TellsOfBlockedLoad(const SettlerAgent& resident) const;
    bool IsAwaitingWoodOrder(const SettlerAgent& resident) const;
    void ArrangeBasicPage(const SettlerAgent* resident);
    void RefreshSocialActions(const SettlerAgent& resident);
    SettlerAgent* Opponent(const SettlerAgent& resident) const;
    void RefreshCare(const SettlerAgent& resident);
    void RefreshHome(const SettlerAgent& resident);
    void RefreshJobEntry(const SettlerAgent& resident);
    void RefreshAdvancedHome(const SettlerAgent& resident);
    void RefreshDuties(const SettlerAgent& resident);
    void RefreshFamily(const SettlerAgent& resident);

    void HandleHeader();
    void HandleHint();
    void HandleTalk();
    void HandleFood();
    void HandleCare();
    void HandleHome();
    void HandleJobs();
    void OpenJobs();
    void HandleMeal();
    void HandleFamily();
    void HandlePartner();
    void OpenProfile();
    void OpenHomes();
    void OpenPlanner();
    void BackToBasic();

    HudShown<std::string> shownName;
    HudShown<int, std::string> shownHealth;
    HudShown<std::string, std::string, bool, int, bool> shownTalk;
    HudShown<std::string, bool, bool> shownFood;
    std::string talkCaption, foodCaption;

    Element* panel = nullptr;
    Label* name = nullptr;
    Label* health = nullptr;
    Element* healthFill = nullptr;
    Label* details = nullptr;
    Label* hint = nullptr;
    StableButton* header = nullptr;

    Element* basicPage = nullptr;
    StableButton* talk = nullptr;
    StableButton* food = nullptr;
    StableButton* care = nullptr;
    StableButton* home = nullptr;
    StableButton* jobs = nullptr;
    StableButton* more = nullptr;
    StableButton* gear = nullptr;

    struct Duty
    {
        SettlerWorkFocus Focus;
        StableButton* Button;
    };
    Element* jobsPage = nullptr;
    std::vector<Duty> duties;
    StableButton* advancedHome = nullptr;
    StableButton* family = nullptr;
    StableButton* partner = nullptr;
};
}
