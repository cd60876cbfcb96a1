#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <string>

// The selected resident as a person: how it feels and why, its one change of name, its perks and its gear.
namespace Vantreth
{
enum class SettlerPerkKind : int;

class HudProfilePage final : public HudPage
{
public:
    explicit HudProfilePage(VantrethHud& hud) : HudPage(hud, HudOverlay::ResidentProfile) {}

    void Build(Element& root) override;
    // For the selected resident; nothing happens without one.
    void Open() override;
    void Refresh() override;
    void Reshape() override;

private:
    void BuildHeader(Element& card);
    void BuildPerks(Element& card);
    void BuildGear(Element& card);
    void RefreshTexts(const SettlerAgent& resident);
    void RefreshPerks(const SettlerAgent& resident);
    void RefreshGear(const SettlerAgent& resident);

    void ViewCharacter();
    void Upgrade(SettlerPerkKind perk);
    void ToggleGear(std::size_t piece);
    // The answer takes the place of the page.
    void CloseWith(const std::string& message);

    Label* name = nullptr;
    Label* progress = nullptr;
    Label* memory = nullptr;
    StableButton* rename = nullptr;
    StableButton* view = nullptr;
    // In the order of SettlerPerkKind.
    std::array<Label*, 3> ranks{};
    std::array<StableButton*, 3> upgrades{};
    std::array<StableButton*, 3> gear{};
};
}
