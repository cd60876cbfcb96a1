#pragma once

#include "game/hud/shell/HudWidgets.h"

#include <string_view>

// What the cards of a page are made of, so that those on which the player chooses something look like one family.
namespace Vantreth
{
struct HudCards
{
    // A line of a card or page with a room of its own, into which it shrinks.
    static Label& AddText(Element& card, std::string_view text, float size, const Color& color, bool bold, float height,
                          float gap = 0);
    // In a row of them, with a coloured upper edge. The last one has no gap behind it.
    static Element& AddAccentCard(Element& row, const Color& accent, float width, float height, float gap);
    // What can be done with the card, at its foot and as wide as its texts.
    static StableButton& AddAction(Element& card, std::string_view caption, float height = 45);
    // Gold for what can be done now. Only while it can be done, the button takes taps.
    static void ShowAsReady(StableButton* button, bool isReady);
    // The same where what has been done stays on the page: it steps back behind what only lacks goods.
    static void ShowAsReadyOrDone(StableButton* button, bool isReady, bool isDone);
};
}
