#include "game/hud/shell/HudFounderSummary.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudResidentTexts.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float PanelWidth = 344;
// From here on a tap on a name also leads the camera to the resident.
constexpr int FullSummaryStage = ColonyProgression::EstablishedColonyStage;
constexpr float CompactLineHeight = 28;
constexpr float FounderGap = 12;
}

void HudFounderSummary::Build(Element& root)
{
    panel = &CreateRightPanel(root, 20, 88, PanelWidth, HudStages::FullResidentSummaryHeight, HudColors::PanelColor);
    // The last name answers below the edge, too.
    panel->SetPadding(Side::Left, 20).SetPadding(Side::Right, 20).SetClips(false);

    header = &AddLine("COLONY RESIDENTS", "Open the resident roster", 13);
    header->SetSingleLine().OnClick([this] { hud.Open(HudOverlay::ResidentRoster); });

    founders[0] = &AddFounder(0, "Ada");
    founders[1] = &AddFounder(1, "Rowan");

    bondStatus = &panel->Add(CreateLabel("Bond", 13, HudColors::MutedText, false));
    bondStatus->SetMargin(Side::Top, 6).SetHeight(19).SetSingleLine().SetClips();
    familyStatus = &panel->Add(CreateLabel("Family", 12, HudColors::MutedText, false));
    familyStatus->SetShrinksToFit();
    familyStatus->SetMargin(Side::Top, 3).SetHeight(17).SetSingleLine().SetClips();

    actions = &panel->Add<Element>();
    actions->SetRow().SetMargin(Side::Top, 5).SetHeight(34).SetShrink(0).SetPickable(false);
    rosterButton = &actions->Add(CreateButton("RESIDENTS  2\nOpen roster", 164, 34));
    EnsurePrimaryTouchTarget(rosterButton, 164, 34);
    rosterButton->SetFontSize(12);
    rosterButton->Clicked.Subscribe(hud, [this] { hud.Open(HudOverlay::ResidentRoster); });
    welfareButton = &actions->Add(CreateButton("MORALE\nSTEADY 50%", 100, 34));
    EnsurePrimaryTouchTarget(welfareButton, 100, 34);
    welfareButton->Caption().SetShrinksToFit();
    welfareButton->SetMargin(Side::Left, 8).SetGrow(1).SetFontSize(12);
    welfareButton->Clicked.Subscribe(hud, [this] { hud.Open(HudOverlay::Welfare); });

    HudDisclosure& disclosure = *hud.Find<HudDisclosure>();
    disclosure.Add(HudControl::FounderSummary, *panel);
    disclosure.Add(HudControl::RosterButton, *rosterButton);
    disclosure.Add(HudControl::MoraleButton, *welfareButton);
}

Label& HudFounderSummary::AddLine(const char* text, const std::string& tooltip, float size)
{
    TappableLabel& line = panel->Add<TappableLabel>(text);
    line.SetPickable(true).SetTooltip(tooltip).SetFontSize(size).SetClips();
    return line;
}

Label& HudFounderSummary::AddFounder(std::size_t number, const char* name)
{
    Label& line = AddLine(name, std::string("Select ") + name, 16);
    line.SetName(number == 0 ? "FounderStatusPrimary" : "FounderStatusSecondary").SetTextColor(VantrethPalette::Cream);
    // "Talking things through with Rowan" is as much as people do at once.
    line.SetShrinksToFit();
    line.OnClick(Once([this, number] { HandleFounderPressed(number); }));
    return line;
}

void HudFounderSummary::Refresh()
{
    hud.Find<HudLayoutPass>()->PlaceRightCard(*panel, 88);
    const int stage = hud.StoryStage();
    const bool isSelected = hud.SelectedSettler() || hud.SelectedBuilding();
    const bool compact = HudStages::ShouldCompactResidentSummary(stage, isSelected);
    if (shownArrangement.Changes(compact, stage)) Arrange(compact);
    if (!isSelected && hud.IsTimeForTexts()) RefreshTexts(compact);
}

void HudFounderSummary::Arrange(bool compact)
{
    panel->SetHeight(HudStages::ResidentSummaryHeight(hud.StoryStage(), compact));
    const float padding = compact ? 8 : 13;
    const float headerHeight = compact ? 16 : 20;
    panel->SetPadding(Side::Top, padding);
    header->SetHeight(headerHeight).SetFontSize(compact ? 12 : 13);
    header->SetTextColor(compact ? VantrethPalette::Gold : HudColors::MutedText);
    // In the first hour there is no roster yet, and the line belongs to the first name.
    header->SetPickable(!compact);
    static_cast<TappableLabel*>(header)->SetRoom(padding, FounderGap);
    for (std::size_t i = 0; i < 2; ++i)
    {
        auto& name = static_cast<TappableLabel&>(*founders[i]);
        name.SetMargin(Side::Top, compact ? 0 : i == 0 ? FounderGap : 5);
        name.SetHeight(compact ? CompactLineHeight : MinimumPrimaryTouchTarget).SetSingleLine(compact);
        name.SetTextAlignment(compact ? TextAlignment::MiddleLeft : TextAlignment::UpperLeft);
        if (compact) name.SetEllipsis();
        name.SetRoom(compact && i == 0 ? headerHeight : 0,
                     compact && i == 1 ? MinimumPrimaryTouchTarget - CompactLineHeight : 0);
    }
    for (Element* line : {static_cast<Element*>(bondStatus), static_cast<Element*>(familyStatus), actions})
        SetDisplay(line, !compact);
}

void HudFounderSummary::RefreshTexts(bool compact)
{
    const VantrethGame& game = *hud.Game();
    const auto& residents = game.Settlers();
    if (shownHeader.Changes(hud.StoryStage(), static_cast<int>(game.FounderBond()), compact))
    {
        SetTextIfChanged(header, HeaderText(hud.StoryStage(), game.FounderBond(), compact));
        SetTextIfChanged(bondStatus, BondText(game.FounderBond()));
    }
    for (std::size_t i = 0; i < 2 && residents.size() >= 2; ++i)
    {
        const SettlerAgent* founder = residents[i];
        if (!founder) continue;
        const std::string activity = founder->PresentedActivity();
        if (!shownFounders[i].Changes(founder->DisplayName(), activity, compact)) continue;
        std::string caption = HudResidentTexts::ActivityCaption(activity);
        // One line has no room for what people talk about.
        if (compact) caption = caption.substr(0, caption.find(" about "));
        SetTextIfChanged(founders[i], founder->DisplayName() + "  -  " + caption);
    }
    if (compact) return;

    SetTextIfChanged(familyStatus, game.Family ? game.Family->StatusText() : "");
    if (shownRoster.Changes(residents.size()))
        SetTextIfChanged(rosterButton, Fill("RESIDENTS  {0}\nOpen roster", residents.size()));
    if (!game.Welfare) return;
    const std::string morale = game.Welfare->MoraleName();
    const int approval = RoundToInt(game.Welfare->Approval());
    if (shownMorale.Changes(morale, approval))
        SetTextIfChanged(welfareButton, Fill("MORALE\n{0} {1}%", morale, approval));
}

std::string HudFounderSummary::HeaderText(int storyStage, float founderBond, bool compact)
{
    if (!compact) return "COLONY RESIDENTS";
    if (storyStage <= 0) return "SETTLERS  -  READY FOR YOUR FIRST STEP";
    return Fill("SETTLERS  -  BOND {0}%  -  TAP A NAME", std::clamp(static_cast<int>(founderBond), 0, 100));
}

std::string HudFounderSummary::BondText(float founderBond)
{
    const char* words = founderBond < 25   ? "New companions"
                        : founderBond < 60 ? "Growing trust"
                        : founderBond < 90 ? "Deep affection"
                                           : "Devoted";
    return Fill("Bond: {0}  {1}%", words, static_cast<int>(founderBond));
}

void HudFounderSummary::HandleFounderPressed(std::size_t number)
{
    const auto& residents = hud.Game()->Settlers();
    if (number >= residents.size()) return;
    const Handle<SettlerAgent> founder = residents[number];
    hud.SelectSettler(founder);
    if (hud.StoryStage() >= FullSummaryStage) hud.Game()->Inspection->FocusCameraOn(founder);
}
}
