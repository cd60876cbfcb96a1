#include "game/hud/panels/HudFarmPage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/AgricultureSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr std::array<Color, 3> Accents = {Hex("D9945C"), VantrethPalette::Gold, Hex("75A58A")};
}

void HudFarmPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 21, 26, 20});
    card.Add(CreateLabel("FARM MANAGEMENT", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "No farm plots", 14, HudColors::MutedText, false, 38, 4);
    // Beside it stand the buttons.
    summary->SetHeight(Automatic).SetMinHeight(38).SetMargin(Side::Right, 288);
    cycle = &card.Add(CreateLabel("Choose what the colony should grow next.", 14, VantrethPalette::Gold, true));
    cycle->SetMargin(Side::Top, 3);

    replant = &card.Add(CreateButton("AUTO-REPLANT\nON", 150, 44));
    replant->SetAbsolute().SetRight(156).SetTop(18);
    replant->Clicked.Subscribe(hud, [this] {
        Give([](AgricultureSystem& farms, std::string& message) { farms.ToggleAutoReplant(message); });
    });
    AddCloseButton(card, "CLOSE", 120, 26, 18);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(330).SetMargin(Side::Top, 17).SetShrink(0);
    for (std::size_t i = 0; i < crops.size(); ++i)
    {
        const CropDefinition& crop = AgricultureSystem::Crops()[i];
        Element& choice = HudCards::AddAccentCard(row, Accents[i], 298, 330, i + 1 < crops.size() ? 17 : 0);
        HudCards::AddText(choice, ToUpper(crop.Name), 19, VantrethPalette::Cream, true, 25);
        HudCards::AddText(choice, crop.Description, 16, HudColors::MutedText, false, 65, 8);
        HudCards::AddText(choice, crop.Output, 16, Accents[i], true, 42, 8);
        HudCards::AddText(choice, Fill("Harvest cycle: {0}s", crop.DurationSeconds), 16, VantrethPalette::Cream, false,
                          32, 8);
        crops[i] = &HudCards::AddAction(choice, "PLANT THIS CROP");
        crops[i]->Clicked.Subscribe(hud, [this, index = static_cast<int>(i)] {
            Give([index](AgricultureSystem& farms, std::string& message) { farms.TrySelectCrop(index, message); });
        });
    }
    StackUpright(row);
}

void HudFarmPage::Open()
{
    const BuildingSystem* buildings = hud.Game()->Buildings;
    if (!buildings || !buildings->HasBuilding(BuildingKind::Farm))
        return hud.ShowToast("Build and select a Farm Plot to manage crops.");
    Show(HudClears::Building);
}

void HudFarmPage::Refresh()
{
    const AgricultureSystem* farms = hud.Game()->Agriculture;
    if (!farms || !hud.IsTimeForTexts()) return;

    const int plots = farms->FarmCount();
    SetTextIfChanged(summary,
                     Fill("{0} farm plot{0:|s}  -  {1} harvest{1:|s} completed  -  {2} food grown\n", plots,
                          farms->HarvestsCompleted(), farms->FoodHarvestedLifetime()) +
                         Fill("{0} planting  •  {1} growing  •  {2} ready  •  {3} fallow", farms->PlantingCount(),
                              farms->GrowingCount(), farms->ReadyCount(), farms->FallowCount()));
    const SeasonSystem* seasons = hud.Game()->Seasons;
    if (plots == 0) SetTextIfChanged(cycle, "Build a Farm Plot on grass or fertile soil.");
    else if (seasons)
        SetTextIfChanged(cycle,
                         Fill("{0}  -  {1}  -  {2} yield {3}%", farms->CurrentDefinition().Name, farms->Countdown(),
                              seasons->DisplayName(), RoundToInt(seasons->FarmYieldMultiplier() * 100)));

    const bool replants = farms->AutoReplant();
    SetTextIfChanged(replant, replants ? "AUTO-REPLANT\nON" : "AUTO-REPLANT\nOFF");
    SetButtonColors(replant, replants ? VantrethPalette::Gold : HudColors::ButtonColor,
                    replants ? VantrethPalette::Ink : VantrethPalette::Cream);
    RefreshCrops(*farms);
}

void HudFarmPage::RefreshCrops(const AgricultureSystem& farms)
{
    const bool hasPlots = farms.FarmCount() > 0;
    const bool hasFallow = farms.FallowCount() > 0;
    for (std::size_t i = 0; i < crops.size(); ++i)
    {
        const bool isChosen = AgricultureSystem::Crops()[i].Kind == farms.CurrentCrop();
        const bool isPossible = hasPlots && (!isChosen || hasFallow);
        if (!isChosen) SetTextIfChanged(crops[i], "SELECT / QUEUE CROP");
        else SetTextIfChanged(crops[i], hasFallow ? "QUEUE FALLOW PLOTS" : "PREFERRED • " + farms.Countdown());
        if (isPossible || !isChosen)
        {
            SetButtonOpen(crops[i], isPossible, isChosen);
            continue;
        }
        // Golden, though there is nothing to press.
        SetEnabledIfChanged(crops[i], false);
        SetButtonColors(crops[i], VantrethPalette::Gold, VantrethPalette::Ink);
    }
}

template <class Order>
void HudFarmPage::Give(Order order)
{
    if (!hud.Game()->Agriculture) return;
    std::string message;
    order(*hud.Game()->Agriculture, message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
    hud.QueueHardInterfaceRefresh();
}
}
