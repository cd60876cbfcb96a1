#pragma once

#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <memory>
#include <string>

// Which of the store's boosts run, and how long they still do. Nothing of it takes a tap.
namespace Engine
{
class Texture;
}

namespace Vantreth
{
class HudBoostBadges final : public HudPanel
{
public:
    using HudPanel::HudPanel;

    void Build(Element& root) override;
    void Refresh() override;

private:
    struct Badge
    {
        Element* Root = nullptr;
        Label* Time = nullptr;
        HudShown<std::string> ShownTime = {};
    };

    Element* dock = nullptr;
    std::array<Badge, 3> badges;
    std::array<std::shared_ptr<Texture>, 3> icons;
};
}
