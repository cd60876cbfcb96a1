#include "game/hud/panels/HudFrontierPage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/HudAlarm.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// The bar never looks calm while an attack is announced.
constexpr int LeastPressureOfWarning = 70;

const char* Explain(const FrontierThreatSystem& threats)
{
    if (threats.HasActiveThreat())
        return "Predators have crossed the boundary. Rally residents or let perimeter towers and traps engage them.";
    if (threats.HasWarning())
        return "Scouts found fresh tracks at the edge. The next attack is close—finish the perimeter now.";
    if (threats.TerritoryTier() <= 0)
        return "The whole map is open to explore and build. Securing land widens renewable regrowth and awakens "
               "dangerous wildlife.";
    return "The frontier is quiet for now. A wider secured range attracts stronger and more frequent predator packs.";
}
}

// ---- Building

void HudFrontierPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({28, 22, 28, 22});
    card.Add(CreateLabel("FRONTIER WATCH", 25, VantrethPalette::Cream, true));
    // It ends before the close button.
    card.Add(CreateLabel("Travel and building are open everywhere. Secured territory widens regrowth—and draws "
                         "predators.",
                         14, HudColors::MutedText, false))
        .SetWidth(610)
        .SetMargin(Side::Top, 4);
    AddCloseButton(card, "CLOSE", 120, 28, 20);

    Element& block = ApplyCardStyle(card.Add<Element>());
    block.SetHeight(342).SetMargin(Side::Top, 18).SetPaddings({22, 18, 22, 22}).SetShrink(0);
    status = &block.Add(CreateLabel("SHELTERED", 24, VantrethPalette::Gold, true));
    details = &HudCards::AddText(block, "The first boundary is naturally protected.", 16, VantrethPalette::Cream, false,
                                 58, 8);
    pressure = &AddBar(block, 14, 14, VantrethPalette::Gold);
    metrics =
        &HudCards::AddText(block,
                           "Territory tier 0  •  Predators 0  •  Predator defense 0\nNext incursion: none before you "
                           "secure land",
                           14, HudColors::MutedText, false, 52, 14);
    BuildActions(block);
}

void HudFrontierPage::BuildActions(Element& block)
{
    block.Add<Element>().SetGrow(1);
    Element& row = block.Add<Element>();
    row.SetRow().SetShrink(0);
    const auto addButton = [&row](const char* caption, float gap) -> StableButton* {
        StableButton& button = row.Add(CreateButton(caption, 218, 58));
        button.SetMargin(Side::Right, gap).SetGrow(1);
        return &button;
    };
    rallyButton = addButton("RALLY RESIDENTS\nNo active threat", 10);
    rallyButton->Clicked.Subscribe(hud, [this] { Rally(); });
    repairButton = addButton("REPAIR ALL\nPerimeter ready", 10);
    repairButton->Clicked.Subscribe(hud, [this] { RepairAll(); });
    addButton("BUILD DEFENSES\nWalls • Towers • Traps", 0)->Clicked.Subscribe(hud, [this] { BuildDefenses(); });
}

// ---- Showing

void HudFrontierPage::Open()
{
    if (hud.Game()->Threats) Show(HudClears::Everything);
}

void HudFrontierPage::Refresh()
{
    const FrontierThreatSystem* threats = hud.Game()->Threats;
    const BuildingSystem* buildings = hud.Game()->Buildings;
    if (!threats || !buildings || !hud.IsTimeForTexts()) return;

    SetTextIfChanged(status, threats->RiskName());
    SetTextIfChanged(details, Explain(*threats));
    const bool isUnderAttack = threats->HasActiveThreat() && threats->TerritoryTier() > 0;
    SetTextIfChanged(metrics, Fill("Territory tier {0}  •  Predators {1}  •  Predator defense {2}\n",
                                   threats->TerritoryTier(), threats->HostileCount(), threats->DefenseScore()) +
                                  Fill("Condition {0}%  •  Repairs needed {1}  •  {4}{2}  •  Attacks faced {3}",
                                       RoundToInt(buildings->AverageDefenseCondition()),
                                       buildings->DamagedDefenseCount(), threats->Countdown(),
                                       threats->IncursionsStarted(), isUnderAttack ? "" : "Next incursion: "));

    const int least = threats->HasActiveThreat() ? 100 : threats->HasWarning() ? LeastPressureOfWarning : 0;
    SetPercentWidthIfChanged(pressure, static_cast<float>(std::clamp(threats->Pressure(), least, 100)));
    RefreshRally(*threats);
    RefreshRepair();
}

void HudFrontierPage::RefreshRally(const FrontierThreatSystem& threats)
{
    SetTextIfChanged(rallyButton, threats.HasActiveThreat() ? Fill("RALLY RESIDENTS\nDefend against {0} predator{0:|s}",
                                                                   threats.HostileCount())
                                                            : "RALLY RESIDENTS\nNo active threat");
    HudCards::ShowAsReady(rallyButton, threats.HasActiveThreat());
}

void HudFrontierPage::RefreshRepair()
{
    const BuildingSystem& buildings = *hud.Game()->Buildings;
    const int damaged = buildings.DamagedDefenseCount();
    if (damaged <= 0)
    {
        SetTextIfChanged(repairButton, buildings.AverageDefenseCondition() > 0 ? "PERIMETER READY\nFull condition"
                                                                               : "REPAIR ALL\nNo defenses yet");
        return HudCards::ShowAsReady(repairButton, false);
    }
    int wood = 0, stone = 0;
    buildings.GetAllDefenseRepairCost(wood, stone);
    SetTextIfChanged(repairButton,
                     Fill("REPAIR ALL  {0}\n{1} wood", damaged, wood) + (stone > 0 ? Fill(" + {0} stone", stone) : ""));
    // Also a colony that can't pay may ask; the answer says what is missing.
    SetEnabledIfChanged(repairButton, true);
    const ResourceInventory* inventory = hud.Game()->Inventory.get();
    const bool canPay = inventory && inventory->CanAfford(wood, stone, 0, 0, 0);
    SetButtonColors(repairButton, canPay ? VantrethPalette::Gold : HudColors::ButtonColor,
                    canPay ? VantrethPalette::Ink : VantrethPalette::Cream);
}

// ---- Answers. The page closes after the first two, so that the player watches what happens

void HudFrontierPage::Rally()
{
    Close();
    HudAlarm::RallyAgainstPredators(hud);
}

void HudFrontierPage::RepairAll()
{
    BuildingSystem* buildings = hud.Game()->Buildings;
    if (!buildings) return;
    std::string message;
    buildings->TryRepairAllDefenses(message);
    hud.ShowToast(message);
    Close();
}

void HudFrontierPage::BuildDefenses()
{
    Hide();
    hud.Find<HudBuildMenu>()->OpenOn(BuildingCategory::Defenses);
}
}
