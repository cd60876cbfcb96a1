#include "game/hud/shell/HudOrder.h"

#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOnlinePages.h"
#include "game/hud/shell/HudOverlays.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/HudVoices.h"

namespace Vantreth
{
void HudOrder::CreateInterface(VantrethHud& hud, Element& root)
{
    struct Builder
    {
        const char* Part;
        void (*Build)(VantrethHud&, Element&) = nullptr;
    };
    constexpr Builder Builders[] = {
        {"top resources", [](VantrethHud& hud, Element& root) { hud.resourceBar->CreateTopResources(root); }},
        {"quest panel"},
        {"alert button"},
        {"founder panel"},
        {"resident's actions"},
        {"building's actions"},
        {"stockpile management"},
        {"bottom bar", [](VantrethHud& hud, Element& root) { hud.bottomBar->CreateBottomBar(root); }},
        {"boost badges"},
        {"first-hour coach"},
        {"store button"},
        {"settings button"},
        {"account button", [](VantrethHud& hud, Element& root) { hud.bottomBar->CreateNetworkButton(root); }},
        {"ambient line", [](VantrethHud& hud, Element& root) { hud.voices->CreateAmbientUpdate(root); }},
        {"toast", [](VantrethHud& hud, Element& root) { hud.voices->CreateToast(root); }},
        {"trail watch button"},
        {"building menu"},
        {"store"},
        {"request board"},
        {"beacon network"},
        {"trade caravan"},
        {"guild aid board"},
        {"visitor"},
        {"frontier"},
        {"research"},
        {"production"},
        {"agriculture"},
        {"family"},
        {"welfare"},
        {"services"},
        {"colony event"},
        {"expedition"},
        {"resident roster"},
        {"housing"},
        {"resident planner"},
        {"resident profile"},
        {"name editor"},
        {"chronicle"},
        {"return report"},
        {"settings"},
        {"online pages", [](VantrethHud& hud, Element& root) { hud.onlinePages->CreateOnlinePanel(root); }},
        {"alert center"},
    };
    static_assert(std::size(Builders) == 42);
    hud.overlays->CreateMarginShade(root);
    for (const Builder& builder : Builders)
        if (builder.Build) builder.Build(hud, root);
    hud.overlays->ContainOverlayChildren();
}

std::span<const HudOrder::Refresher> HudOrder::Refreshers()
{
    using enum HudOverlay;
    static constexpr Refresher Table[] = {
        {"counters", [](VantrethHud& hud) { hud.resourceBar->RefreshCounters(); }},
        {"disclosure", [](VantrethHud& hud) { hud.disclosure->RefreshProgressiveDisclosure(); }},
        {"request board"},
        {"beacon network"},
        {"trade caravan", nullptr, Trade},
        {"guild aid"},
        {"visitor watch"},
        {"frontier", nullptr, Frontier},
        {"research"},
        {"production", nullptr, Production},
        {"agriculture", nullptr, Agriculture},
        {"family", nullptr, Family},
        {"welfare", nullptr, Welfare},
        {"services", nullptr, Services},
        {"alert center"},
        {"stockpile management"},
        {"colony event"},
        {"expedition", nullptr, Expedition},
        {"resident roster"},
        {"housing"},
        {"resident planner"},
        {"resident profile"},
        {"name editor"},
        {"chronicle", nullptr, Chronicle},
        {"daily gift"},
        {"boost badges"},
        {"child naming"},
        {"season line", [](VantrethHud& hud) { hud.bottomBar->RefreshHelpLine(); }},
        {"quest"},
        {"founder lines"},
        {"founder bond"},
        {"summary header"},
        {"family line"},
        {"roster button"},
        {"morale button"},
        {"selected resident"},
        {"selected building"},
        {"territory button"},
        {"build menu buttons"},
        {"duty buttons"},
        {"family button"},
        {"social button"},
        {"online pages", [](VantrethHud& hud) { hud.onlinePages->ShowNews(); }},
        {"voices", [](VantrethHud& hud) { hud.voices->RetireExpired(); }},
    };
    static_assert(std::size(Table) == 44);
    return Table;
}

void HudOrder::Refresh(VantrethHud& hud)
{
    for (const Refresher& row : Refreshers())
        if (row.Refresh && (!row.OnlyWhileOpen || hud.overlays->IsOpen(*row.OnlyWhileOpen))) row.Refresh(hud);
}
}
