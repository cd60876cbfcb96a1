/*
 * Builds the styled panels, cards, bars, labels and buttons of the interface, and holds the
 * setters that bring them up to date while playing. The creators give an element its look once.
 * After that a refresh goes through the setters, most of which compare the known value with the
 * wanted one and write only a real difference. Button states run from SetTabState through
 * SetButtonOpen to either SetButtonColors or SetButtonLocked, and both end in SetEdgeColor, which
 * leaves a button's accent edge alone. Hit areas are kept apart from the drawn size, in the
 * Contains overrides.
 */
#include "game/hud/shell/HudWidgets.h"

#include "game/residents/SettlerAgent.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
StableButton::StableButton(std::string_view text, float width, float height) : caption(Add<Label>(text))
{
    SetSize(width, height).SetShrink(0).SetClips();
    SetBackground(HudColors::ButtonColor).SetBorderColors(HudColors::ButtonEdgeColor).SetCornerRadius(7);
    SetBorders(1).SetBorder(Side::Bottom, 2);
    SetTextColor(VantrethPalette::Cream).SetFontSize(14).SetBold().SetTextAlignment(TextAlignment::MiddleCenter);

    caption.SetShrinksToFit();
    // Taken out of the flow and stretched over the whole button, so a longer text cannot change
    // the button's size. It is not pickable, so a tap on the text reaches the button itself.
    caption.SetPickable(false).SetAbsolute().SetLeft(0).SetTop(0).SetSize(Percent(100), Percent(100));
    caption.SetClips().SetPaddings({6, 3, 6, 3});

    // Without an audio instance only the sound is left out; Clicked is raised all the same.
    OnClick([this] {
        if (VantrethAudio* audio = VantrethAudio::Instance()) audio->PlayUiTap();
        Clicked.Raise();
    });
}

// Only one side is remembered. After a second call with another side, the first keeps its width
// but takes the colour of the next SetEdgeColor.
void StableButton::SetAccentEdge(Side side, float width, const Color& color)
{
    accentEdge = side;
    SetBorder(side, width).SetBorderColor(side, color);
}

// While no accent is set, the empty optional equals no side, so all four are coloured.
void StableButton::SetEdgeColor(const Color& color)
{
    for (const Side side : {Side::Left, Side::Top, Side::Right, Side::Bottom})
        if (side != accentEdge) SetBorderColor(side, color);
}

// Spreads what is missing evenly over both sides. A button drawn 118 × 33 with a minimum of 44
// gets 0 across and (44 - 33) / 2 = 5.5 above and below. The sizes are those passed in, not the
// laid out ones, so a button drawn in another size later needs another call.
void StableButton::EnsureTouchTarget(float visualWidth, float visualHeight, float minimumSize)
{
    touchExpansionX = std::max(0.0f, (minimumSize - std::max(0.0f, visualWidth)) / 2);
    touchExpansionY = std::max(0.0f, (minimumSize - std::max(0.0f, visualHeight)) / 2);
}

// The point counts from the button's own top left corner. With 5.5 of expansion a height of 33
// answers from y = -5.5 to just under 38.5.
bool StableButton::Contains(const Vector2& point) const
{
    return point.x >= -touchExpansionX && point.x < ResolvedWidth() + touchExpansionX && point.y >= -touchExpansionY &&
           point.y < ResolvedHeight() + touchExpansionY;
}

void TappableLabel::SetRoom(float above, float below)
{
    roomAbove = above;
    roomBelow = below;
}

// Grows only up and down: with 4 above and 6 below, a label 20 high answers from y = -4 to just
// under 30.
bool TappableLabel::Contains(const Vector2& point) const
{
    return point.x >= 0 && point.x < ResolvedWidth() && point.y >= -roomAbove && point.y < ResolvedHeight() + roomBelow;
}

namespace HudWidgets
{
namespace
{
bool Differs(float known, float wanted, float tolerance)
{
    // Written so that "not a number" differs.
    return !(std::abs(known - wanted) <= tolerance);
}

bool AreEqual(const Color& a, const Color& b)
{
    const float r = a.R - b.R, g = a.G - b.G, blue = a.B - b.B, alpha = a.A - b.A;
    // The squared distance over all four channels, which saves the root: colours are equal when
    // less than 0.00001 apart. A single step of 1/255 in one channel is far above that and gets
    // written.
    return r * r + g * g + blue * blue + alpha * alpha < 1e-10f;
}
}

// Writes all four edges, so SetTopEdge has to come after it.
void ApplyPremiumPanelStyle(Element* panel)
{
    if (!panel) return;
    panel->SetBorders(1).SetBorderColors(HudColors::HudEdgeColor).SetCornerRadius(9).SetClips();
}

void SetTopEdge(Element* panel, bool isGolden)
{
    panel->SetBorder(Side::Top, isGolden ? 5.0f : 1.0f);
    panel->SetBorderColor(Side::Top, isGolden ? VantrethPalette::Gold : HudColors::HudEdgeColor);
}

Element& ApplyCardStyle(Element& card) { return card.SetBackground(HudColors::CardColor).SetCornerRadius(7); }

// A radius of half the height rounds the ends fully. The filled part starts at 0 percent, ready
// for SetPercentWidthIfChanged, and belongs to the track, which belongs to the parent.
Element& AddBar(Element& parent, float height, float gap, const Color& color)
{
    Element& track = parent.Add<Element>();
    track.SetHeight(height).SetMargin(Side::Top, gap).SetShrink(0).SetPickable(false);
    track.SetBackground(HudColors::TrackColor).SetCornerRadius(height / 2);
    Element& filled = track.Add<Element>();
    filled.SetSize(Percent(0), height).SetBackground(color).SetCornerRadius(height / 2).SetPickable(false);
    return filled;
}

Element& CreateAbsolutePanel(Element& root, float left, float top, float width, float height, const Color& color)
{
    Element& panel = root.Add<Element>();
    panel.SetAbsolute().SetLeft(left).SetTop(top).SetSize(width, height).SetBackground(color);
    ApplyPremiumPanelStyle(&panel);
    return panel;
}

// Only the right distance is set, so the panel stays at that edge when the root changes its width.
Element& CreateRightPanel(Element& root, float right, float top, float width, float height, const Color& color)
{
    Element& panel = root.Add<Element>();
    panel.SetAbsolute().SetRight(right).SetTop(top).SetSize(width, height).SetBackground(color);
    ApplyPremiumPanelStyle(&panel);
    return panel;
}

std::unique_ptr<Label> CreateLabel(std::string_view text, float size, const Color& color, bool bold)
{
    auto label = std::make_unique<Label>(text);
    label->SetPickable(false).SetShrink(0).SetFontSize(size).SetTextColor(color).SetBold(bold).SetSingleLine(false);
    return label;
}

std::unique_ptr<StableButton> CreateButton(std::string_view text, float width, float height)
{
    return std::make_unique<StableButton>(text, width, height);
}

std::unique_ptr<StableButton> CreateActionButton(std::string_view text)
{
    auto button = CreateButton(text, 118, 33);
    button->SetMargin(Side::Right, 4).SetMargin(Side::Bottom, 3).SetFontSize(10);
    return button;
}

void EnsurePrimaryTouchTarget(StableButton* button, float visualWidth, float visualHeight)
{
    if (button) button->EnsureTouchTarget(visualWidth, visualHeight, MinimumPrimaryTouchTarget);
}

void SetTextIfChanged(Label* label, std::string_view value)
{
    if (label && label->Text() != value) label->SetText(value);
}

void SetTextIfChanged(StableButton* button, std::string_view value)
{
    if (button) SetTextIfChanged(&button->Caption(), value);
}

// Compares with the width last asked for, not the laid out one, since a width in pixels must be
// replaced even if it looks the same. Small steps are not lost: from 40, a wish for 40.03 is
// passed over, but 40.06 is written.
void SetPercentWidthIfChanged(Element* element, float percent)
{
    if (!element) return;
    const Length& known = element->OwnBox().Width;
    if (!known.IsPercent() || Differs(known.Value, percent, 0.05f)) element->SetWidth(Percent(percent));
}

// Compares with the laid out width, so where the layout holds the element at another size, each
// call writes again.
void SetPixelWidthIfChanged(Element* element, float width)
{
    if (element && Differs(element->ResolvedWidth(), width, 0.1f)) element->SetWidth(width);
}

void SetPixelHeightIfChanged(Element* element, float height)
{
    if (element && Differs(element->ResolvedHeight(), height, 0.1f)) element->SetHeight(height);
}

void SetFontSizeIfChanged(Element* element, float size)
{
    if (element && Differs(element->ResolvedFontSize(), size, 0.05f)) element->SetFontSize(size);
}

void SetPaddingTopIfChanged(Element* element, float padding)
{
    if (element && Differs(element->ResolvedPadding(Side::Top), padding, 0.05f))
        element->SetPadding(Side::Top, padding);
}

void SetBackgroundColorIfChanged(Element* element, const Color& color)
{
    if (element && !AreEqual(element->OwnPaint().Background, color)) element->SetBackground(color);
}

void SetPanelBackground(Element* panel, const Color& color) { SetBackgroundColorIfChanged(panel, color); }

void SetEnabledIfChanged(Element* element, bool enabled)
{
    if (element && element->IsEnabled() != enabled) element->SetEnabled(enabled);
}

void SetDisplay(Element* element, bool visible)
{
    if (element) element->SetDisplayed(visible);
}

// Leaves the enabled state alone; a locked button comes back through SetButtonOpen. The warm edge
// depends on the background being the palette's gold, not on the text colour.
void SetButtonColors(StableButton* button, const Color& background, const Color& foreground)
{
    if (!button) return;
    SetBackgroundColorIfChanged(button, background);
    if (!AreEqual(button->ResolvedTextColor(), foreground)) button->SetTextColor(foreground);
    const bool isGold = AreEqual(background, VantrethPalette::Gold);
    button->SetEdgeColor(isGold ? HudColors::WarmEdgeColor : HudColors::ButtonEdgeColor);
}

void SetButtonLocked(StableButton* button)
{
    if (!button) return;
    SetEnabledIfChanged(button, false);
    button->SetBackground(HudColors::LockedButtonColor).SetTextColor(HudColors::LockedText);
    button->SetEdgeColor(HudColors::LockedEdgeColor);
}

// Undoes all that SetButtonLocked writes: enabled state, background, text and edge. A golden wish
// is ignored while the button is not open.
void SetButtonOpen(StableButton* button, bool isOpen, bool isGolden)
{
    if (!isOpen) return SetButtonLocked(button);
    SetEnabledIfChanged(button, true);
    SetButtonColors(button, isGolden ? VantrethPalette::Gold : HudColors::ButtonColor,
                    isGolden ? VantrethPalette::Ink : VantrethPalette::Cream);
}

// Locked wins over selected: a tab that is both is faded, not gold.
void SetTabState(StableButton* tab, bool selected, bool locked) { SetButtonOpen(tab, !locked, selected); }

// Without a selected resident the button keeps the colours it had.
void SetDutyButtonState(StableButton* button, const SettlerAgent* selected, SettlerWorkFocus focus)
{
    if (!button || !selected) return;
    if (selected->WorkFocus() == focus) SetButtonColors(button, VantrethPalette::Gold, VantrethPalette::Ink);
    else SetButtonColors(button, HudColors::ButtonColor, VantrethPalette::Cream);
}
}
}
