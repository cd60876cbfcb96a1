/*
 * Builds the texts, accent cards and action buttons that pages put together, and colours those
 * buttons by whether their action is ready, lacking something or done.
 */
#include "game/hud/panels/HudCards.h"

namespace Vantreth
{
using namespace HudWidgets;

Label& HudCards::AddText(Element& card, std::string_view text, float size, const Color& color, bool bold, float height,
                         float gap)
{
    Label& label = card.Add(CreateLabel(text, size, color, bold));
    label.SetShrinksToFit();
    label.SetHeight(height).SetMargin(Side::Top, gap).SetShrink(0);
    return label;
}

Element& HudCards::AddAccentCard(Element& row, const Color& accent, float width, float height, float gap)
{
    Element& card = ApplyCardStyle(row.Add<Element>());
    card.SetSize(width, height).SetMargin(Side::Right, gap).SetPaddings(16).SetShrink(0);
    card.SetBorder(Side::Top, 8).SetBorderColor(Side::Top, accent);
    return card;
}

StableButton& HudCards::AddAction(Element& card, std::string_view caption, float height)
{
    // An empty element that grows takes up the free height and so pushes the button to the foot of
    // the card.
    card.Add<Element>().SetGrow(1);
    StableButton& button = card.Add(CreateButton(caption, 0, height));
    button.SetWidth(Automatic);
    return button;
}

void HudCards::ShowAsReady(StableButton* button, bool isReady) { SetButtonOpen(button, isReady, true); }

void HudCards::ShowAsReadyOrDone(StableButton* button, bool isReady, bool isDone)
{
    // Done wins over ready: a button with both set is disabled and muted, and the ready colours
    // are not applied at all.
    if (!isDone) return ShowAsReady(button, isReady);
    constexpr Color doneColor{0.14f, 0.18f, 0.16f, 1};
    SetEnabledIfChanged(button, false);
    SetButtonColors(button, doneColor, HudColors::MutedText);
}
}
