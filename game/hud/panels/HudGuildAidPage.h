#pragma once

#include "game/hud/shell/HudPage.h"

#include <array>

// The board on which the camps of the guild help each other: three calls to answer, an endeavour that all share, and
// supplies to ask for. The beacon's page leads here.
namespace Vantreth
{
class BeaconNetworkSystem;

class HudGuildAidPage final : public HudPage
{
public:
    explicit HudGuildAidPage(VantrethHud& hud) : HudPage(hud, HudOverlay::GuildAid) {}

    void Build(Element& root) override;
    void Open() override;
    // Calls and endeavours come and go by the clock, whoever looks.
    void Watch() override;
    void Refresh() override;
    void Reshape() override;

private:
    using Order = bool (BeaconNetworkSystem::*)(std::string& message);
    struct Call
    {
        Label* Text;
        StableButton* Action;
    };
    void BuildCall(Element& list, int index);
    void BuildEndeavour(Element& card);
    void RefreshCall(const BeaconNetworkSystem& guild, int index);
    void RefreshEndeavour(const BeaconNetworkSystem& guild);
    void RefreshSupplies(const BeaconNetworkSystem& guild);
    void SendAid(int index);
    void Give(Order order);
    void ShowAnswer(const std::string& message);

    Label* summary = nullptr;
    Element* strip = nullptr;
    std::array<Call, 3> calls{};
    Label* endeavour = nullptr;
    StableButton* endeavourButton = nullptr;
    StableButton* suppliesButton = nullptr;
};
}
