#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <vector>

namespace Engine
{
class ScrollView;
}

// The page on which the player chooses what to build, one category at a time. A card names a kind, says what it is good
// for and what it costs; a tap on it closes the page, and the next one in the world places the building. Categories and
// cards arrive with the colony's stages.
namespace Vantreth
{
enum class BuildingKind : int;

enum class BuildingCategory
{
    Resources,
    Buildings,
    Defenses
};

class HudBuildMenu final : public HudPage
{
public:
    explicit HudBuildMenu(VantrethHud& hud) : HudPage(hud, HudOverlay::BuildingMenu) {}

    void Build(Element& root) override;
    // Where the player left it.
    void Open() override;
    void OpenOn(BuildingCategory category);
    void Refresh() override;
    void Reshape() override;

    static bool IsUnlocked(BuildingCategory category, int storyStage);
    // The kinds on its cards, from left to right.
    static std::vector<BuildingKind> Offers(BuildingCategory category, int storyStage);

private:
    void ShowCategory(BuildingCategory category);
    void AddCard(Element& column, BuildingKind kind, float cardWidth);
    std::size_t CountRows(int storyStage) const;
    void Choose(BuildingKind kind);

    Label* title = nullptr;
    Label* subtitle = nullptr;
    Label* tip = nullptr;
    Element* frame = nullptr;
    // In the order of BuildingCategory.
    std::array<StableButton*, 3> tabs{};
    ScrollView* cards = nullptr;
    BuildingCategory shown = BuildingCategory::Resources;
};
}
