#include "game/hud/shell/HudOverlays.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
struct Frame
{
    HudOverlay Kind;
    const char* LayerName;
    const char* CardName;
    float Alpha;
    float Width;
    float Height;
    bool IsPremium;
    // Whether a button inside may close it without further steps.
    bool ClosesFromInside;
};

using enum HudOverlay;

constexpr Frame Frames[] = {
    {BuildingMenu, "", "BuildingMenuModal", 0.66f, 960, 620, true, true},
    {Store, "", "", 0.65f, 840, 610, true, true},
    {Requests, "RequestBoardOverlay", "", 0.66f, 920, 475, false, true},
    {Beacon, "BeaconNetworkOverlay", "", 0.68f, 1040, 520, false, true},
    {Trade, "TradeCaravanOverlay", "", 0.68f, 1040, 520, false, true},
    {GuildAid, "GuildAidOverlay", "", 0.68f, 1000, 540, false, true},
    {Visitor, "VisitorOverlay", "", 0.68f, 800, 480, false, true},
    {Frontier, "FrontierOverlay", "", 0.70f, 800, 480, false, true},
    {Research, "ResearchOverlay", "", 0.68f, 1050, 580, true, true},
    {Production, "ProductionOverlay", "", 0.68f, 1000, 540, true, true},
    {Agriculture, "AgricultureOverlay", "", 0.70f, 980, 490, true, true},
    {Family, "FamilyLegacyOverlay", "", 0.72f, 980, 530, false, true},
    {Welfare, "WelfareOverlay", "", 0.70f, 980, 500, false, true},
    {Services, "ColonyServicesOverlay", "", 0.70f, 920, 570, false, true},
    {ColonyEvent, "ColonyEventOverlay", "", 0.70f, 820, 490, false, true},
    {Expedition, "ExpeditionOverlay", "", 0.70f, 900, 520, false, true},
    {ResidentRoster, "ResidentRosterOverlay", "", 0.70f, 1040, 590, false, false},
    {Housing, "ResidentHousingOverlay", "", 0.72f, 1040, 590, false, false},
    {ResidentPlanner, "ResidentPlannerOverlay", "", 0.72f, 1100, 590, false, false},
    {ResidentProfile, "ResidentProfileOverlay", "ResidentProfileModal", 0.70f, 890, 680, true, true},
    {NameEditor, "ResidentNameEditorOverlay", "", 0.84f, 700, 335, false, true},
    {Chronicle, "ColonyChronicleOverlay", "", 0.70f, 940, 560, false, true},
    {ReturnReport, "ReturnReportOverlay", "", 0.76f, 720, 430, false, false},
    {Settings, "SettingsOverlay", "", 0.68f, 760, 635, false, false},
    {Online, "VantrethOnlineOverlay", "", 0.72f, 1080, 650, false, false},
    {Alerts, "ColonyAlertOverlay", "", 0.72f, 1070, 610, false, false},
    {Stockpile, "StockpileManagementOverlay", "", 0.70f, 900, 510, false, true},
};

constexpr bool IsInOrder()
{
    for (std::size_t i = 0; i < std::size(Frames); ++i)
        if (static_cast<std::size_t>(Frames[i].Kind) != i) return false;
    return std::size(Frames) == static_cast<std::size_t>(Count);
}
static_assert(IsInOrder(), "The frames follow the order of HudOverlay.");

// The name editor keeps clear of the keyboard on the screen.
constexpr float NameEditorTop = 24;
}

void HudOverlays::CreateMarginShade(Element& root)
{
    marginShade = &root.Add<Element>();
    marginShade->SetAbsolute().SetPickable(false).SetDisplayed(false);
}

void HudOverlays::FitMarginShade(const HudLayout::Insets& insets)
{
    if (!marginShade) return;
    marginShade->SetLeft(-insets.Left).SetTop(-insets.Top).SetRight(-insets.Right).SetBottom(-insets.Bottom);
    // A frame around the usable screen.
    marginShade->SetBorder(Side::Left, insets.Left).SetBorder(Side::Top, insets.Top);
    marginShade->SetBorder(Side::Right, insets.Right).SetBorder(Side::Bottom, insets.Bottom);
}

void HudOverlays::RefreshMarginShade()
{
    if (!marginShade) return;
    float alpha = 0;
    for (const Frame& frame : Frames)
        if (IsOpen(frame.Kind)) alpha = std::max(alpha, frame.Alpha);
    marginShade->SetBorderColors(Color::Black().WithAlpha(alpha)).SetDisplayed(alpha > 0);
}

Element& HudOverlays::CreateFrame(HudOverlay kind, Element& root)
{
    const Frame& frame = Frames[static_cast<std::size_t>(kind)];
    Element& layer = root.Add<Element>();
    layer.SetName(frame.LayerName).Fill().SetBackground(Color::Black().WithAlpha(frame.Alpha)).SetDisplayed(false);
    layer.SetAlignItems(Align::Center);
    if (kind == NameEditor) layer.SetPadding(Side::Top, NameEditorTop);
    else layer.SetJustifyCenter();
    states[static_cast<std::size_t>(kind)].Layer = &layer;

    Element& card = layer.Add<Element>();
    card.SetName(frame.CardName).SetSize(frame.Width, frame.Height).SetBackground(HudColors::PanelColor);
    if (frame.IsPremium) ApplyPremiumPanelStyle(&card);
    return card;
}

StableButton& HudOverlays::AddCloseButton(Element& card, std::string_view caption, float width, float right, float top,
                                          std::function<void()> close)
{
    StableButton& button = card.Add(CreateButton(caption, width, 44));
    button.SetAbsolute().SetRight(right).SetTop(top);
    button.Clicked.Subscribe(hud, std::move(close));
    return button;
}

void HudOverlays::ContainOverlayChildren()
{
    for (const State& state : states)
        if (state.Layer)
            for (const auto& card : state.Layer->Children()) card->SetClips();
}

bool HudOverlays::Show(HudOverlay kind)
{
    State& state = states[static_cast<std::size_t>(kind)];
    if (!state.Layer) return false;
    state.IsOpen = true;
    SetDisplay(state.Layer, true);
    RefreshMarginShade();
    return true;
}

void HudOverlays::Close(HudOverlay kind)
{
    State& state = states[static_cast<std::size_t>(kind)];
    state.IsOpen = false;
    SetDisplay(state.Layer, false);
    RefreshMarginShade();
    hud.QueueHardInterfaceRefresh();
}

void HudOverlays::RefreshOverlayGeometry(HudOverlay kind)
{
    if (Frames[static_cast<std::size_t>(kind)].ClosesFromInside) Close(kind);
}

bool HudOverlays::IsAnyOpen() const
{
    return std::any_of(states.begin(), states.end(), [](const State& state) { return state.IsOpen; });
}
}
