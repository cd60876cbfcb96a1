#include "game/hud/shell/HudOrder.h"

#include "game/hud/shell/HudBottomBar.h"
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
    for (const Builder& builder : Builders)
        if (builder.Build) builder.Build(hud, root);
    hud.overlays->ContainOverlayChildren();
}

void HudOrder::RefreshPanels(VantrethHud& hud)
{
    struct Refresher
    {
        const char* Part;
        void (*Refresh)(VantrethHud&) = nullptr;
    };
    constexpr Refresher Refreshers[] = {
        {"request board"},
        {"beacon network"},
        {"trade caravan"},
        {"guild aid"},
        {"visitor watch"},
        {"frontier"},
        {"research"},
        {"production"},
        {"agriculture"},
        {"family"},
        {"welfare"},
        {"services"},
        {"alert center"},
        {"stockpile management"},
        {"colony event"},
        {"expedition"},
        {"resident roster"},
        {"housing"},
        {"resident planner"},
        {"resident profile"},
        {"name editor"},
        {"chronicle"},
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
    };
    static_assert(std::size(Refreshers) == 40);
    for (const Refresher& refresher : Refreshers)
        if (refresher.Refresh) refresher.Refresh(hud);
    hud.onlinePages->ShowNews();
    hud.voices->RetireExpired();
}
}
