#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <string>

// What can be read in the chronicle. All views share one card with six entries.
namespace Vantreth
{
class ResidentRelationshipSystem;

enum class HudChronicleView
{
    Colony,
    // Of the selected resident; the colony's while nobody is selected.
    Memories,
    Wildlife,
    Bonds,
    Legacy
};

// The colony's story, to be read only. Whoever leads here names the view:
//
//     Hide();
//     hud.Find<HudChroniclePage>()->OpenAt(HudChronicleView::Bonds);
class HudChroniclePage final : public HudPage
{
public:
    explicit HudChroniclePage(VantrethHud& hud) : HudPage(hud, HudOverlay::Chronicle) {}

    void Build(Element& root) override;
    // As it was left.
    void Open() override;
    void OpenAt(HudChronicleView wanted);
    void Refresh() override;

private:
    struct Entry
    {
        Element* Box = nullptr;
        Label* Headline = nullptr;
        Label* Detail = nullptr;
    };

    HudChronicleView ShownView() const;
    void SwitchView();
    void SetHead(const std::string& title, const std::string& text);
    void SetEntry(std::size_t place, const std::string& headline, const std::string& detail);
    void HideEntriesFrom(std::size_t place);

    void RefreshColonyChronicle();
    void RefreshPersonalMemories(const SettlerAgent& resident);
    void RefreshWildlifeFieldGuide();
    void RefreshSocialBonds();
    void RefreshColonyLegacy();

    HudChronicleView view = HudChronicleView::Colony;
    Label* titleLabel = nullptr;
    Label* summary = nullptr;
    StableButton* modeButton = nullptr;
    std::array<Entry, 6> slots{};
    // The overview of all bonds is costly.
    double nextBondsAt = 0;
};
}
