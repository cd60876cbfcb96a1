#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>
#include <string>

// The colony's place in the wider frontier: on the left its guild, with the ways to the aid board and the merchant, on
// the right the factions that raid it. It also writes on the button that leads here what the raiders are up to.
namespace Vantreth
{
class BeaconNetworkSystem;
class RaiderIncursionSystem;

class HudBeaconPage final : public HudPage
{
public:
    explicit HudBeaconPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Beacon) {}

    void Build(Element& root) override;
    void Open() override;
    void Watch() override;
    void Refresh() override;

private:
    struct Faction
    {
        Label* Text;
        Label* Level;
    };
    void BuildGuild(Element& row);
    void BuildRaiders(Element& row);
    void BuildFaction(Element& column, int index);

    void RefreshGuild(const BeaconNetworkSystem& guild);
    void RefreshRally(const BeaconNetworkSystem& guild);
    void RefreshCaravan();
    void RefreshRaiders(const RaiderIncursionSystem& raiders);

    void SupportGuild();
    void OpenAid();
    void JoinRally();
    void OpenCaravan();
    void Defend();

    Label* guildName = nullptr;
    Label* guildDetails = nullptr;
    Label* project = nullptr;
    Element* projectBar = nullptr;
    StableButton* guildButton = nullptr;
    StableButton* aidButton = nullptr;
    StableButton* rallyButton = nullptr;
    StableButton* caravanButton = nullptr;

    Label* raidStatus = nullptr;
    Label* raidRecord = nullptr;
    StableButton* defenseButton = nullptr;
    // In the order of RaiderFactionKind.
    std::array<Faction, 4> factions{};
    // Raiders, captives, and the time to the next raid once it is announced.
    HudShown<int, int, std::string> shownDanger;
};
}
