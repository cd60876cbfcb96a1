#include "game/hud/shell/HudPage.h"

#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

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
};

using enum HudOverlay;

constexpr Frame Frames[] = {
    {BuildingMenu, "", "BuildingMenuModal", 0.66f, 960, 620},
    {Store, "", "", 0.65f, 840, 610},
    {Requests, "RequestBoardOverlay", "", 0.66f, 920, 475},
    {Beacon, "BeaconNetworkOverlay", "", 0.68f, 1040, 520},
    {Trade, "TradeCaravanOverlay", "", 0.68f, 1040, 520},
    {GuildAid, "GuildAidOverlay", "", 0.68f, 1000, 540},
    {Visitor, "VisitorOverlay", "", 0.68f, 800, 480},
    {Frontier, "FrontierOverlay", "", 0.70f, 800, 480},
    {Research, "ResearchOverlay", "", 0.68f, 1050, 580},
    {Production, "ProductionOverlay", "", 0.68f, 1000, 580},
    {Agriculture, "AgricultureOverlay", "", 0.70f, 980, 490},
    {Family, "FamilyLegacyOverlay", "", 0.72f, 980, 530},
    {Welfare, "WelfareOverlay", "", 0.70f, 980, 500},
    {Services, "ColonyServicesOverlay", "", 0.70f, 920, 570},
    {ColonyEvent, "ColonyEventOverlay", "", 0.70f, 820, 490},
    {Expedition, "ExpeditionOverlay", "", 0.70f, 900, 520},
    {ResidentRoster, "ResidentRosterOverlay", "", 0.70f, 1040, 590},
    {Housing, "ResidentHousingOverlay", "", 0.72f, 1040, 590},
    {ResidentPlanner, "ResidentPlannerOverlay", "", 0.72f, 1100, 590},
    {ResidentProfile, "ResidentProfileOverlay", "ResidentProfileModal", 0.70f, 890, 680},
    {NameEditor, "ResidentNameEditorOverlay", "", 0.84f, 700, 335},
    {Chronicle, "ColonyChronicleOverlay", "", 0.70f, 940, 560},
    {ReturnReport, "ReturnReportOverlay", "", 0.76f, 720, 430},
    {Settings, "SettingsOverlay", "", 0.68f, 760, 635},
    {Online, "VantrethOnlineOverlay", "", 0.72f, 1080, 650},
    {Alerts, "ColonyAlertOverlay", "", 0.72f, 1070, 610},
    {Stockpile, "StockpileManagementOverlay", "", 0.70f, 900, 510},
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

HudPage::HudPage(VantrethHud& hud, HudOverlay kind) : HudPanel(hud), kind(kind)
{
    hud.Find<HudPageStack>()->Add(*this);
}

float HudPage::Dimming() const { return Frames[static_cast<std::size_t>(kind)].Alpha; }

// ---- On an upright screen

void HudPage::FitTo(const std::optional<Vector2>& uprightScreen)
{
    if (!layer) return;
    // A tablet has no room for so many lines, and larger letters.
    constexpr float Margin = 10, NarrowWidth = 726, WidestToRead = 850, HeightOfPhones = 1.66f;
    const Frame& frame = Frames[static_cast<std::size_t>(kind)];
    isNarrow = uprightScreen && frame.Width > WidestToRead && uprightScreen->y > HeightOfPhones * uprightScreen->x;
    const float width = isNarrow ? NarrowWidth : frame.Width;
    layer->SetZoom(uprightScreen ? uprightScreen->x / (width + 2 * Margin) : 1);
    // The edge lies around the measured size.
    layer->Children().front()->SetSize(width + 2, isNarrow ? Automatic : Length(frame.Height + 2));
    for (const Stack& stack : stacks) Arrange(stack);
    Reshape();
}

void HudPage::StackUpright(Element& row, int inALine)
{
    std::erase_if(stacks, [&](const Stack& stack) { return stack.Row == &row; });
    Stack& stack = stacks.emplace_back(&row, inALine, row.OwnBox());
    for (const auto& child : row.Children())
    {
        stack.Children.push_back(child->OwnBox());
        if (inALine > 1) continue;
        for (const auto& part : child->Children())
            if (Label* text = dynamic_cast<Label*>(part.get()); text && text->OwnPaint().Background.A == 0)
                stack.Texts.emplace_back(text, text->OwnBox());
    }
    if (isNarrow) Arrange(stack);
}

void HudPage::Arrange(const Stack& stack) const
{
    const int count = static_cast<int>(stack.Children.size()), inALine = stack.InALine;
    stack.Row->SetHeight(isNarrow ? Automatic : stack.Box.Height).SetWrap(isNarrow || stack.Box.Wraps);
    for (int i = 0; i < count; ++i)
    {
        Element& child = *stack.Row->Children()[static_cast<std::size_t>(i)];
        const BoxStyle& box = stack.Children[static_cast<std::size_t>(i)];
        child.SetWidth(box.Width).SetHeight(box.Height).SetMargins(box.Margins).SetGrow(box.Grow);
        child.SetPaddings(box.Paddings);
        if (!isNarrow) continue;
        // The others in the line leave room for the gaps and share what remains.
        const float gap = stack.Children.front().Margins[static_cast<int>(Side::Right)];
        if (inALine == 1) child.SetHeight(Automatic);
        // Cards as high as their row leave what remains free below.
        if (inALine == 1 && child.OwnPaint().Background.A > 0)
            child.SetPadding(Side::Bottom, std::max(12.0f, box.Paddings[static_cast<int>(Side::Bottom)]));
        child.SetWidth(Percent((100 - 3.0f * static_cast<float>(inALine - 1)) / static_cast<float>(inALine)));
        child.SetGrow(1).SetMargin(Side::Right, i % inALine == inALine - 1 || i == count - 1 ? 0 : gap);
        child.SetMargin(Side::Bottom, i / inALine == (count - 1) / inALine ? 0 : gap);
    }
    // Wide lines are fewer ones.
    for (const auto& [text, box] : stack.Texts)
    {
        text->SetHeight(isNarrow ? Automatic : box.Height);
        text->SetMargin(Side::Bottom, isNarrow ? 6 : box.Margins[static_cast<int>(Side::Bottom)]);
    }
}

void HudPage::Update()
{
    Watch();
    if (isOpen) Refresh();
}

// ---- Building

Element& HudPage::CreateFrame(Element& root)
{
    const Frame& frame = Frames[static_cast<std::size_t>(kind)];
    layer = &root.Add<Element>();
    layer->SetName(frame.LayerName).Fill().SetBackground(Color::Black().WithAlpha(frame.Alpha)).SetDisplayed(false);
    layer->SetAlignItems(Align::Center);
    if (kind == NameEditor) layer->SetPadding(Side::Top, NameEditorTop);
    else layer->SetJustifyCenter();

    Element& card = layer->Add<Element>();
    // Nothing shines through, or the town's names lie between the page's lines.
    card.SetName(frame.CardName);
    card.SetBackground(HudColors::PanelColor.WithAlpha(1));
    ApplyPremiumPanelStyle(&card);
    return card;
}

StableButton& HudPage::AddCloseButton(Element& card, std::string_view caption, float width, float right, float top)
{
    StableButton& button = card.Add(CreateButton(caption, width, 44));
    button.SetAbsolute().SetRight(right).SetTop(top);
    button.Clicked.Subscribe(hud, [this] { Close(); });
    return button;
}

// ---- Opening and closing

void HudPage::Show(HudClears clears)
{
    using enum HudClears;
    BuildingSystem* buildings = hud.Game()->Buildings;
    if (buildings && (clears == Placement || clears == PlacementAndBuilding || clears == Everything))
        buildings->Cancel();
    if (clears == Building || clears == PlacementAndBuilding) hud.SelectBuilding(nullptr);
    if (clears == Everything) hud.SelectSettler(nullptr);

    isOpen = true;
    SetDisplay(layer, true);
    hud.Find<HudPageStack>()->BringToFront(*this);
    hud.GuardTappedSpot();
    hud.AskForTexts();
    Refresh();
}

void HudPage::Close()
{
    if (!isOpen) return;
    Hide();
    if (!isOpen) hud.QueueHardInterfaceRefresh();
}

void HudPage::Hide()
{
    if (!isOpen || !MayClose()) return;
    isOpen = false;
    SetDisplay(layer, false);
    hud.Find<HudPageStack>()->RefreshMarginShade();
    hud.GuardTappedSpot();
    OnClosed();
}
}
