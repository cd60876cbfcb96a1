#include "game/hud/shell/HudBoostBadges.h"

#include "engine/draw/Texture.h"
#include "engine/draw/TextureAssets.h"
#include "engine/text/Format.h"
#include "engine/ui/Image.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <iterator>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
struct Boost
{
    const char* ProductId;
    const char* Name;
    Color Accent;
    const char* Icon;
};
constexpr Boost Boosts[] = {
    {"boost_harvest", "HARVEST SURGE", Hex("E2B64A"), "UI/BoostIcons/harvest-surge"},
    {"boost_workshop", "WORKSHOP MOMENTUM", Hex("D98D4E"), "UI/BoostIcons/workshop-momentum"},
    {"boost_frontier", "FRONTIER WARD", Hex("69BBDD"), "UI/BoostIcons/frontier-ward"},
};
}

void HudBoostBadges::Build(Element& root)
{
    dock = &root.Add<Element>();
    dock->SetName("ActiveBoostBadgeDock").SetPickable(false).SetDisplayed(false);
    dock->SetAbsolute().SetRight(20).SetBottom(104).SetWidth(238).SetAlignItems(Align::End);
    for (std::size_t i = 0; i < badges.size(); ++i)
    {
        const Boost& boost = Boosts[i];
        Element& badge = dock->Add<Element>();
        badge.SetName(Fill("ActiveBoostBadge{0}", i)).SetPickable(false).SetDisplayed(false);
        badge.SetRow().SetAlignItems(Align::Center).SetSize(238, 62).SetMargin(Side::Top, 6);
        badge.SetPaddings({7, 6, 10, 6}).SetClips().SetCornerRadius(10);
        badge.SetBackground({0.035f, 0.07f, 0.062f, 0.97f});
        badge.SetBorders(1).SetBorderColors(HudColors::HudEdgeColor);
        badge.SetBorder(Side::Left, 4).SetBorderColor(Side::Left, boost.Accent);

        Image& icon = badge.Add<Image>();
        icons[i] = FindTexture(boost.Icon);
        icon.SetTexture(icons[i].get());
        icon.SetSize(48, 48).SetShrink(0).SetMargin(Side::Right, 8).SetPickable(false);
        Element& texts = badge.Add<Element>();
        texts.SetGrow(1).SetHeight(46).SetJustifyCenter().SetClips().SetPickable(false);
        Label& name = texts.Add(CreateLabel(boost.Name, 12, boost.Accent, true));
        name.SetShrinksToFit();
        name.SetHeight(20).SetSingleLine();
        Label& time = texts.Add(CreateLabel("ACTIVE  •  --", 12, VantrethPalette::Cream, true));
        time.SetHeight(22).SetSingleLine();
        badges[i] = {&badge, &time};
    }
}

void HudBoostBadges::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    const ColonyStoreSystem* store = hud.Game()->Store;
    bool isAnyActive = false;
    for (std::size_t i = 0; i < badges.size(); ++i)
    {
        const bool isActive = store && store->IsBoostActive(Boosts[i].ProductId);
        isAnyActive |= isActive;
        SetDisplay(badges[i].Root, isActive);
        if (!isActive) continue;
        const std::string left = store->BoostTimeRemaining(Boosts[i].ProductId);
        if (badges[i].ShownTime.Changes(left)) SetTextIfChanged(badges[i].Time, "ACTIVE  •  " + left);
    }
    SetDisplay(dock, isAnyActive);
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    // Upright a toast is as wide as the room beside them, and up to so high.
    dock->SetBottom(layout.AboveDock() + (layout.IsUpright() ? 108 : 0));
    // The cards of the selection stand at the right.
    const bool isCardShown = hud.SelectedSettler() || hud.SelectedBuilding();
    if (isCardShown) dock->SetRight({}).SetLeft(20);
    else dock->SetLeft({}).SetRight(20);
}
}
