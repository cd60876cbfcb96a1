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
template <class Panel>
std::unique_ptr<HudPanel> New(VantrethHud& hud)
{
    return std::make_unique<Panel>(hud);
}
}

std::span<const HudOrder::Row> HudOrder::Rows()
{
    static constexpr Row Table[] = {
        // ---- What the others build upon
        {"layout", New<HudLayoutPass>},
        {"disclosure", New<HudDisclosure>},
        {"page stack", New<HudPageStack>},
        {"time control", New<HudTimeControl>},

        // ---- Always on the screen, a later one above an earlier one
        {"resource bar", New<HudResourceBar>},
        {"quest panel", New<HudQuestPanel>},
        {"founder summary", New<HudFounderSummary>},
        {"resident's actions", New<HudResidentPanel>},
        {"building's actions", New<HudBuildingPanel>},
        {"bottom bar", New<HudBottomBar>},
        {"trail watch", New<HudTrailWatch>},
        {"build dock", New<HudBuildDock>},
        {"status button", New<HudStatusButton>},
        {"boost badges", New<HudBoostBadges>},
        {"first-hour coach", New<HudCoach>},
        {"quest guide", New<HudQuestGuide>},
        {"voices", New<HudVoices>},

        // ---- Pages
        {"building menu", New<HudBuildMenu>},
        {"store", New<HudStorePage>},
        {"request board", New<HudRequestsPage>},
        {"beacon network", New<HudBeaconPage>},
        {"trade caravan", New<HudTradePage>},
        {"guild aid board", New<HudGuildAidPage>},
        {"visitor", New<HudVisitorPage>},
        {"frontier", New<HudFrontierPage>},
        {"research", New<HudResearchPage>},
        {"production", New<HudWorkshopPage>},
        {"agriculture", New<HudFarmPage>},
        {"family", New<HudFamilyPage>},
        {"welfare", New<HudWelfarePage>},
        {"services", New<HudServicesPage>},
        {"colony event", New<HudEventPage>},
        {"expedition", New<HudExpeditionPage>},
        {"resident roster", New<HudRosterPage>},
        {"housing", New<HudHomesPage>},
        {"resident planner", New<HudPlannerPage>},
        {"resident profile", New<HudProfilePage>},
        {"name editor", New<HudNameEditor>},
        {"chronicle", New<HudChroniclePage>},
        {"return report", New<HudReturnReport>},
        {"settings", New<HudSettingsPage>},
        {"online pages", New<HudOnlinePages>},
        {"alert center", New<HudAlertPage>},
        {"stockpile management", New<HudStockpilePage>},
    };
    return Table;
}
}
