#include "game/hud/panels/HudFamilyPage.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color CareColor = Hex("77B3A0");

Element& AddColumn(Element& row, std::string_view heading, float width, const Color& edge)
{
    Element& column = ApplyCardStyle(row.Add<Element>());
    column.SetSize(width, 390).SetPaddings({18, 14, 18, 0}).SetShrink(0);
    column.SetBorder(Side::Top, 7).SetBorderColor(Side::Top, edge);
    column.Add(CreateLabel(heading, 18, VantrethPalette::Cream, true));
    return column;
}

void SetMeter(Label* caption, Element* fill, std::string_view text, float percent)
{
    SetTextIfChanged(caption, text);
    SetPercentWidthIfChanged(fill, std::clamp(percent, 0.0f, 100.0f));
}
}

// ---- Building

void HudFamilyPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 21, 26, 20});
    card.Add(CreateLabel("FAMILY LEGACY & CARE", 25, VantrethPalette::Cream, true));
    AddCloseButton(card, "CLOSE", 120, 26, 18);
    viewChild = &card.Add(CreateButton("VIEW CHILD", 164, 44));
    viewChild->SetAbsolute().SetRight(156).SetTop(18);
    viewChild->Clicked.Subscribe(hud, [this] { ViewChild(); });

    summary = &card.Add(CreateLabel("The colony's first family story is beginning.", 14, HudColors::MutedText, false));
    summary->SetShrinksToFit();
    // Below the buttons in the corner.
    summary->SetHeight(44).SetMargin(Side::Top, 12);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(390).SetMargin(Side::Top, 2).SetShrink(0);
    Element& growth = AddColumn(row, "GROWTH & DEVELOPMENT", 445, VantrethPalette::Gold);
    growth.SetMargin(Side::Right, 18);
    BuildGrowth(growth);
    BuildCare(AddColumn(row, "DIRECT FAMILY CARE", 465, CareColor));
    StackUpright(row);
}

void HudFamilyPage::BuildGrowth(Element& column)
{
    column.Children().back()->SetMargin(Side::Bottom, 8);
    meters[Growth] = AddMeter(column, "GROWTH", VantrethPalette::Gold);
    meters[Development] = AddMeter(column, "OVERALL DEVELOPMENT", CareColor);
    meters[Nutrition] = AddMeter(column, "NUTRITION", Hex("D9945C"));
    meters[Comfort] = AddMeter(column, "COMFORT", Hex("E7C778"));
    meters[Learning] = AddMeter(column, "LEARNING", Hex("86A9D2"));
    meters[Bond] = AddMeter(column, "FAMILY BOND", Hex("D88E9D"));
}

HudFamilyPage::Meter HudFamilyPage::AddMeter(Element& column, std::string_view caption, const Color& color)
{
    Element& block = column.Add<Element>();
    block.SetHeight(49).SetMargin(Side::Top, 4).SetShrink(0);
    Label& label = block.Add(CreateLabel(caption, 14, VantrethPalette::Cream, true));
    label.SetHeight(22);
    return {&label, &AddBar(block, 9, 3, color)};
}

void HudFamilyPage::BuildCare(Element& column)
{
    guidance = &column.Add(
        CreateLabel("Choose a caregiver and the kind of support this child needs.", 14, HudColors::MutedText, false));
    guidance->SetShrinksToFit();
    guidance->SetHeight(42).SetMargin(Side::Top, 5);
    caregiver = &column.Add(CreateButton("CAREGIVER\nAda", 429, 46));
    caregiver->SetWidth(Automatic).SetMargin(Side::Top, 4);
    caregiver->Clicked.Subscribe(hud, [this] { ChooseNextCaregiver(); });

    static_assert(std::tuple_size_v<decltype(careButtons)> == ChildCareActionCount);
    Element* row = nullptr;
    for (std::size_t i = 0; i < ChildCareActionCount; ++i)
    {
        const bool isFirst = i % 2 == 0;
        if (isFirst)
        {
            row = &column.Add<Element>();
            row->SetRow().SetHeight(60).SetMargin(Side::Top, 9).SetShrink(0);
        }
        careButtons[i] = &row->Add(CreateButton("FAMILY CARE", 210, 60));
        careButtons[i]->SetMargin(Side::Right, isFirst ? 9.0f : 0.0f).SetGrow(1);
        careButtons[i]->Clicked.Subscribe(hud, [this, i] { Care(static_cast<ChildCareAction>(i)); });
    }

    history = &column.Add(CreateLabel("No care moments have been recorded yet.", 14, HudColors::MutedText, false));
    history->SetShrinksToFit();
    history->SetHeight(70).SetMargin(Side::Top, 10);
}

// ---- Showing

void HudFamilyPage::Open()
{
    if (!hud.Game()->Family) return;
    const auto& residents = hud.Game()->Settlers();
    const auto selected = std::ranges::find(residents, hud.SelectedSettler(), &Handle<SettlerAgent>::Get);
    if (hud.SelectedSettler() && selected != residents.end())
        caregiverIndex = static_cast<std::size_t>(selected - residents.begin());
    Show(HudClears::Placement);
}

void HudFamilyPage::Refresh()
{
    const FamilySystem* family = hud.Game()->Family;
    if (!family || !hud.IsTimeForTexts()) return;
    SetTextIfChanged(summary, family->StatusText() + "\n" + StoryLine(*family));
    const bool canView = family->HasYoungChild() && family->YoungResidentTransform();
    SetTextIfChanged(viewChild, canView ? "VIEW " + ToUpper(family->ChildDisplayName()) : "VIEW CHILD");
    SetButtonOpen(viewChild, canView);
    RefreshMeters(*family);
    RefreshCare(*family);
    SetTextIfChanged(history, History(*family));
}

std::string HudFamilyPage::StoryLine(const FamilySystem& family) const
{
    using enum FamilyLifeStage;
    switch (family.Stage())
    {
    case Bonding:
        return Fill("{0} and {1} are building trust. Reach 60% bond and provide a shelter before they become partners.",
                    family.FounderName(0), family.FounderName(1));
    case Partners:
        return Fill("{0} and {1} are partners. A shelter and eight food let them choose when to begin a family.",
                    family.FounderName(0), family.FounderName(1));
    case Expecting: return "A child is expected soon. Prepare shelter, food, and a caregiver for the first days.";
    case Adult:
        return family.ChildDisplayName() +
               " is now an adult. Their upbringing remains part of their skills, memories, and family bonds.";
    default:
        return Fill("{0} is in the {1} stage. Direct care changes the adult they will become.",
                    family.ChildDisplayName(), ToLower(FamilySystem::StageName(family.Stage())));
    }
}

void HudFamilyPage::RefreshMeters(const FamilySystem& family) const
{
    const auto show = [this](Measure measure, std::string_view name, float percent) {
        SetMeter(meters[measure].Caption, meters[measure].Fill, Fill("{0} - {1}%", name, RoundToInt(percent)), percent);
    };
    const FamilyLifeStage stage = family.Stage();
    if (stage == FamilyLifeStage::Adult) SetMeter(meters[Growth].Caption, meters[Growth].Fill, "GROWTH - ADULT", 100);
    else if (stage < FamilyLifeStage::Expecting)
        SetMeter(meters[Growth].Caption, meters[Growth].Fill, "GROWTH - NOT STARTED", 0);
    else if (!family.ChildNameConfirmed()) show(Growth, "GROWTH", family.GrowthProgress() * 100);
    else
    {
        const float percent = family.GrowthProgress() * 100;
        SetMeter(meters[Growth].Caption, meters[Growth].Fill,
                 Fill("GROWTH - {0}%  -  {1} left", RoundToInt(percent), family.FormatRemaining()), percent);
    }

    const float development = family.DevelopmentScore();
    SetMeter(meters[Development].Caption, meters[Development].Fill,
             Fill("OVERALL - {0} {1}%", ToUpper(family.DevelopmentName()), RoundToInt(development)), development);
    show(Nutrition, "NUTRITION", family.ChildNutrition());
    show(Comfort, "COMFORT", family.ChildComfort());
    show(Learning, "LEARNING", family.ChildLearning());
    show(Bond, "FAMILY BOND", family.ChildFamilyBond());
}

void HudFamilyPage::RefreshCare(const FamilySystem& family)
{
    const SettlerAgent* who = Caregiver();
    SetTextIfChanged(caregiver,
                     who ? Fill("CAREGIVER  {0}\nTap to choose another resident", ToUpper(who->DisplayName()))
                         : "CAREGIVER\nNo adult available");
    SetButtonOpen(caregiver, family.HasYoungChild() && hud.Game()->Settlers().size() > 1);

    std::string advice = family.GrowthGuidance();
    // What stands in the way of all care.
    if (std::string reason; family.HasYoungChild() && family.CareCooldownRemaining() > 0)
        advice += Fill("  Next focused family time in {0}.", family.CareCooldownText());
    else if (family.HasYoungChild() && !family.CanCare(ChildCareAction::Comfort, who, reason)) advice += "  " + reason;
    SetTextIfChanged(guidance, advice);

    for (std::size_t i = 0; i < careButtons.size(); ++i)
    {
        const auto action = static_cast<ChildCareAction>(i);
        std::string reason;
        const bool isPossible = family.CanCare(action, who, reason);
        SetTextIfChanged(careButtons[i], family.CareButtonText(action));
        SetButtonOpen(careButtons[i], isPossible, true);
    }
}

std::string HudFamilyPage::History(const FamilySystem& family) const
{
    std::string text = Fill("{0}\nUpbringing: {1} {2}%", family.CareHistorySummary(), family.DevelopmentName(),
                            RoundToInt(family.DevelopmentScore()));
    if (family.Stage() != FamilyLifeStage::Adult) return text;
    const SettlerAgent* grown = hud.Game()->Residents->GrownChild(family.ChildName(), family.ChildAppearanceSeed());
    return grown ? text + "\n" + grown->LineageSummary() : text;
}

// ---- What the player does

SettlerAgent* HudFamilyPage::Caregiver()
{
    const auto& residents = hud.Game()->Settlers();
    if (residents.empty()) return nullptr;
    caregiverIndex = std::min(caregiverIndex, residents.size() - 1);
    return residents[caregiverIndex];
}

void HudFamilyPage::ChooseNextCaregiver()
{
    const auto& residents = hud.Game()->Settlers();
    for (std::size_t step = 1; step <= residents.size(); ++step)
    {
        const std::size_t next = (caregiverIndex + step) % residents.size();
        if (!residents[next]) continue;
        caregiverIndex = next;
        break;
    }
    hud.AskForTexts();
    Refresh();
}

void HudFamilyPage::Care(ChildCareAction action)
{
    FamilySystem* family = hud.Game()->Family;
    if (!family) return;
    std::string message;
    family->TryCare(action, Caregiver(), message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
}

void HudFamilyPage::ViewChild()
{
    const FamilySystem* family = hud.Game()->Family;
    SceneObject* child = family ? family->YoungResidentTransform() : nullptr;
    if (!child) return hud.ShowToast("The young resident will appear here after birth.");
    const std::string name = family->ChildDisplayName();
    Close();
    // The tap that leads back would send its parent there.
    hud.SelectSettler(nullptr);
    hud.Game()->Inspection->FocusCameraOn(child, name);
}
}
