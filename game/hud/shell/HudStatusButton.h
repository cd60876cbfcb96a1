#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

// The button that names the colony's most urgent trouble. In the first hour it acts on it at once; later it opens the
// alert center. A full storage turns it into the way to the stockpile.
namespace Vantreth
{
struct ColonyAlertEntry;

class HudStatusButton final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

private:
    bool LeadsToStorage() const;
    // Whether it treats the resident of this alert itself.
    bool TreatsDirectly(const ColonyAlertEntry& alert) const;
    std::string Caption() const;
    void HandlePressed();

    StableButton* button = nullptr;
};
}
