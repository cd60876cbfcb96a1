#include "game/hud/panels/HudWelfarePage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr std::array<Color, 3> Accents = {Hex("75A58A"), VantrethPalette::Gold, Hex("B66A5F")};

std::string WorkPace(float multiplier)
{
    const int percent = RoundToInt((multiplier - 1) * 100);
    return percent == 0 ? "normal work pace" : Fill("{0}{1}% work pace", percent > 0 ? "+" : "", percent);
}
}

void HudWelfarePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 21, 26, 20});
    card.Add(CreateLabel("COLONY WELFARE", 25, VantrethPalette::Cream, true));
    summary = &HudCards::AddText(card, "Resident wellbeing and the shared food reserve.", 14, HudColors::MutedText,
                                 false, 35, 4);
    // Beside it stands the button.
    summary->SetHeight(Automatic).SetMinHeight(35).SetMargin(Side::Right, 130);
    morale = &card.Add(CreateLabel("MORALE STEADY • 50%", 14, VantrethPalette::Gold, true));
    morale->SetMargin(Side::Top, 4);

    approval = &AddBar(card, 11, 6, VantrethPalette::Gold);
    AddCloseButton(card, "CLOSE", 120, 26, 18);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(322).SetMargin(Side::Top, 15).SetShrink(0);
    for (std::size_t i = 0; i < policies.size(); ++i)
    {
        const RationDefinition& ration = ColonyWelfareSystem::Rations()[i];
        Element& choice = HudCards::AddAccentCard(row, Accents[i], 298, 322, i + 1 < policies.size() ? 17 : 0);
        HudCards::AddText(choice, ToUpper(ration.Name), 18, VantrethPalette::Cream, true, 24);
        HudCards::AddText(choice, ration.Description, 16, HudColors::MutedText, false, 68, 9);
        HudCards::AddText(choice, ration.Effect, 14, Accents[i], true, 55, 10);
        policies[i] = &HudCards::AddAction(choice, "SET RATION POLICY");
        policies[i]->Clicked.Subscribe(hud, [this, index = static_cast<int>(i)] { SetPolicy(index); });
    }
    StackUpright(row);
}

void HudWelfarePage::Open() { Show(HudClears::Everything); }

void HudWelfarePage::Refresh()
{
    const VantrethGame& game = *hud.Game();
    const ColonyWelfareSystem* welfare = game.Welfare;
    if (!welfare || !hud.IsTimeForTexts()) return;

    const auto stock = [&](ResourceKind kind) { return game.Inventory ? game.Inventory->Get(kind) : 0; };
    SetTextIfChanged(
        summary,
        Fill("{0} resident{0:|s}  •  {1} food  •  {2} water stored  •  {3}/{4} housed  •  {5} meal{5:|s} at current "
             "portions\n",
             welfare->ResidentCount(), stock(ResourceKind::Food), stock(ResourceKind::Water),
             game.Residents->HousedResidentCount(), game.Settlers().size(), welfare->EstimatedMealsRemaining()) +
            Fill("LIFE QUALITY  comfort {0}%  •  social {1}%  •  safety {2}%  •  {3} need{3:s|} care",
                 RoundToInt(welfare->AverageComfort()), RoundToInt(welfare->AverageSocialNeed()),
                 RoundToInt(welfare->AverageSafety()), welfare->ResidentsNeedingCare()));
    SetTextIfChanged(morale, Fill("MORALE {0}  •  {1}%  •  {2}", welfare->MoraleName(), RoundToInt(welfare->Approval()),
                                  WorkPace(welfare->WorkSpeedMultiplier())));
    SetPercentWidthIfChanged(approval, std::clamp(welfare->Approval(), 0.0f, 100.0f));

    for (std::size_t i = 0; i < policies.size(); ++i)
    {
        const bool isActive = ColonyWelfareSystem::Rations()[i].Policy == welfare->CurrentDefinition().Policy;
        SetTextIfChanged(policies[i], isActive ? "ACTIVE POLICY" : "SET RATION POLICY");
        SetEnabledIfChanged(policies[i], !isActive);
        SetButtonColors(policies[i], isActive ? VantrethPalette::Gold : HudColors::ButtonColor,
                        isActive ? VantrethPalette::Ink : VantrethPalette::Cream);
    }
}

void HudWelfarePage::SetPolicy(int index)
{
    if (!hud.Game()->Welfare) return;
    std::string message;
    hud.Game()->Welfare->TrySetPolicy(index, message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
    hud.QueueHardInterfaceRefresh();
}
}
