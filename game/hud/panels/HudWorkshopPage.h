#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <vector>

// The crafted stock, the workshop's queue, and everything that can be made. Whatever the player reserves is paid at
// once; the page closes, since now the residents are at work.
namespace Vantreth
{
class HudWorkshopPage final : public HudPage
{
public:
    explicit HudWorkshopPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Production) {}

    void Build(Element& root) override;
    // Only while there is a finished workshop.
    void Open() override;
    void Refresh() override;

private:
    void AddRecipe(Element& grid, int index);
    bool HasWorkshop() const;
    void Reserve(int index);

    Label* summary = nullptr;
    Label* queue = nullptr;
    // How many it makes, research decides.
    Label* ingots = nullptr;
    // In the order of the recipes.
    std::vector<StableButton*> recipes;
};
}
