#pragma once

#include "engine/core/Handle.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>
#include <vector>

namespace Engine
{
class ScrollView;
}

// Everybody who lives here, with how they are and why they do what they do. From here the player takes command of
// somebody, or opens a profile or routine.
namespace Vantreth
{
class HudRosterPage final : public HudPage
{
public:
    explicit HudRosterPage(VantrethHud& hud) : HudPage(hud, HudOverlay::ResidentRoster) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;
    void Reshape() override;

private:
    struct Card
    {
        Handle<SettlerAgent> Resident;
        Label* Title;
        Label* Details;
        StableButton* Select;
        StableButton* Profile;
    };
    void BuildCards();
    void AddCard(SettlerAgent& resident, bool isLeft);
    void RefreshCard(const Card& card) const;
    std::string SummaryText(std::size_t residents) const;
    std::string PartnerText(const SettlerAgent& resident) const;

    void Command(SettlerAgent* resident);
    void OpenProfile(SettlerAgent* resident);
    void OpenRoutine(SettlerAgent* resident);

    Label* title = nullptr;
    Label* summary = nullptr;
    ScrollView* list = nullptr;
    std::vector<Card> cards;
};
}
