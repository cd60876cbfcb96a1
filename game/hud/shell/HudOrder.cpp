/*
 * Offers one constant table of functions, each of which makes one part of the interface. The
 * entries are instances of the New template and share one signature, so a caller can walk the
 * table without knowing the concrete types. Nothing is made until an entry is called with a hud.
 * Position carries meaning here: swapping two lines still compiles but changes what is refreshed
 * first and what lies on top.
 */
#include "game/hud/shell/HudOrder.h"

#include "game/hud/panels/HudAlertPage.h"
#include "game/hud/panels/HudBeaconPage.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/panels/HudEventPage.h"
#include "game/hud/panels/HudExpeditionPage.h"
#include "game/hud/panels/HudFamilyPage.h"
#include "game/hud/panels/HudFarmPage.h"
#include "game/hud/panels/HudFrontierPage.h"
#include "game/hud/panels/HudGuildAidPage.h"
#include "game/hud/panels/HudHomesPage.h"
#include "game/hud/panels/HudNameEditor.h"
#include "game/hud/panels/HudOnlinePages.h"
#include "game/hud/panels/HudPlannerPage.h"
#include "game/hud/panels/HudProfilePage.h"
#include "game/hud/panels/HudRequestsPage.h"
#include "game/hud/panels/HudResearchPage.h"
#include "game/hud/panels/HudReturnReport.h"
#include "game/hud/panels/HudRosterPage.h"
#include "game/hud/panels/HudServicesPage.h"
#include "game/hud/panels/HudSettingsPage.h"
#include "game/hud/panels/HudStockpilePage.h"
#include "game/hud/panels/HudStorePage.h"
#include "game/hud/panels/HudTradePage.h"
#include "game/hud/panels/HudVisitorPage.h"
#include "game/hud/panels/HudWelfarePage.h"
#include "game/hud/panels/HudWorkshopPage.h"
#include "game/hud/shell/HudBoostBadges.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudBuildingPanel.h"
#include "game/hud/shell/HudCoach.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudFounderSummary.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudQuestGuide.h"
#include "game/hud/shell/HudQuestPanel.h"
#include "game/hud/shell/HudResidentPanel.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/HudStatusButton.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudTrailWatch.h"
#include "game/hud/shell/HudVoices.h"

namespace Vantreth
{
namespace
{
// Wraps a constructor in a plain function, because a constructor has no address that a table could
// hold. Panel has to derive from HudPanel and accept the hud; otherwise its line in the table does
// not compile. The caller owns what is returned.
template <class Panel>
std::unique_ptr<HudPanel> New(VantrethHud& hud)
{
    return std::make_unique<Panel>(hud);
}
}

std::span<const HudOrder::Maker> HudOrder::Makers()
{
    // The layout pass leads so that later parts read the new size and orientation in the same
    // round; one refreshed before it would still place itself by the old screen. Its own refresh
    // looks up HudPageStack, which stands further down, so the parts must have been made before
    // the first refresh begins.
    static constexpr Maker Table[] = {
        // ---- What the others build upon
        New<HudLayoutPass>,
        New<HudDisclosure>,
        New<HudPageStack>,
        New<HudTimeControl>,

        // ---- Always on the screen, a later one above an earlier one
        New<HudResourceBar>,
        New<HudQuestPanel>,
        New<HudFounderSummary>,
        New<HudResidentPanel>,
        New<HudBuildingPanel>,
        New<HudBottomBar>,
        New<HudTrailWatch>,
        New<HudBuildDock>,
        New<HudStatusButton>,
        New<HudBoostBadges>,
        New<HudCoach>,
        New<HudQuestGuide>,
        New<HudVoices>,

        // ---- Pages
        New<HudBuildMenu>,
        New<HudStorePage>,
        New<HudRequestsPage>,
        New<HudBeaconPage>,
        New<HudTradePage>,
        New<HudGuildAidPage>,
        New<HudVisitorPage>,
        New<HudFrontierPage>,
        New<HudResearchPage>,
        New<HudWorkshopPage>,
        New<HudFarmPage>,
        New<HudFamilyPage>,
        New<HudWelfarePage>,
        New<HudServicesPage>,
        New<HudEventPage>,
        New<HudExpeditionPage>,
        New<HudRosterPage>,
        New<HudHomesPage>,
        New<HudPlannerPage>,
        New<HudProfilePage>,
        New<HudNameEditor>,
        New<HudChroniclePage>,
        New<HudReturnReport>,
        New<HudSettingsPage>,
        New<HudOnlinePages>,
        New<HudAlertPage>,
        New<HudStockpilePage>,
    };
    // The span only refers to the table. Static storage keeps that alive after the return, so a
    // caller may hold on to the span.
    return Table;
}
}
