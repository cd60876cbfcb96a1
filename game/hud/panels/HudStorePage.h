#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace Engine
{
class ScrollView;
}

// The colony's store: three settlers a day, boosts and supplies, each granted at once and without payment, and the
// daily gift. It opens on the tab that was shown last.
namespace Vantreth
{
class HudStorePage final : public HudPage
{
public:
    explicit HudStorePage(VantrethHud& hud) : HudPage(hud, HudOverlay::Store) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

private:
    enum Category
    {
        Settlers,
        Boosts,
        Resources,
        CategoryCount
    };
    struct Offer
    {
        std::string Name;
        std::string Description;
        std::string Bonus;
        // Only shown.
        std::string Price;
        std::string Note;
        std::string ProductId;
        Color Accent;
        // Blank for whatever is not a settler.
        std::string Badge;
    };

    std::vector<Offer> Offers(Category category) const;
    std::string SettlersSubtitle() const;
    void ShowCategory(Category category);
    void AddCard(const Offer& offer, bool isLast);
    void RefreshGift();
    void Purchase(const std::string& productId);
    void ClaimGift();

    Label* subtitle = nullptr;
    StableButton* gift = nullptr;
    std::array<StableButton*, CategoryCount> tabs{};
    ScrollView* cards = nullptr;
    Category shown = Settlers;
    // Of the settlers' cards; -1 while there were none to show.
    std::int64_t shownRosterDay = -1;
    double replacedAt = 0;
};
}
