#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "game/Engine.h"
#include "game/look/VantrethPalette.h"

#include <memory>
#include <optional>
#include <string_view>
#include <tuple>

// The small vocabulary of the interface in play: its colours, the few kinds of surface, text and button that every
// screen part is made of, and the setters through which a refresh may write in every frame. Lengths are units of the
// 1280 × 720 canvas.
namespace Vantreth
{
class SettlerAgent;
enum class SettlerWorkFocus : int;

// The colours of the interface, beside those of the palette.
struct HudColors
{
    static constexpr Color PanelColor{0.045f, 0.078f, 0.069f, 0.93f};
    static constexpr Color FocusedResidentPanelColor{0.045f, 0.075f, 0.067f, 1};
    static constexpr Color CardColor{0.075f, 0.135f, 0.113f, 0.97f};
    // Stands out from every page and card.
    static constexpr Color ToastColor{0.112f, 0.176f, 0.152f, 1};
    // What is not filled of a bar.
    static constexpr Color TrackColor{0.02f, 0.035f, 0.03f, 1};
    static constexpr Color ButtonColor{0.105f, 0.205f, 0.165f, 1};
    static constexpr Color MutedText{0.71f, 0.77f, 0.72f, 1};
    static constexpr Color HudEdgeColor{0.46f, 0.58f, 0.48f, 0.72f};
    static constexpr Color ButtonEdgeColor{0.39f, 0.53f, 0.43f, 0.86f};
    static constexpr Color LockedButtonColor{0.06f, 0.1f, 0.085f, 1};
    // Faded, but it says what the button waits for.
    static constexpr Color LockedText{0.71f, 0.77f, 0.72f, 0.65f};
    static constexpr Color LockedEdgeColor{0.39f, 0.53f, 0.43f, 0.3f};
    // Around everything that is gold.
    static constexpr Color WarmEdgeColor{1, 0.9f, 0.62f, 0.92f};
    static constexpr Color Transparent{0, 0, 0, 0};
};

constexpr float MinimumPrimaryTouchTarget = 44;

// The button of the interface. Its hit area may be larger than what is drawn, so that a small one still fits a thumb.
// The caption takes colour and size from the button and belongs to it.
class StableButton final : public Element
{
public:
    StableButton(std::string_view text, float width, float height);

    // Raised with a soft tap; never while the button or anything around it is disabled.
    Event<> Clicked;

    Label& Caption() const { return caption; }

    // One edge with a colour and width of its own, whatever state the button takes; a width of 0 hides it.
    void SetAccentEdge(Side side, float width, const Color& color);
    // All others.
    void SetEdgeColor(const Color& color);

    void EnsureTouchTarget(float visualWidth, float visualHeight, float minimumSize);
    bool Contains(const Vector2& point) const override;

private:
    Label& caption;
    std::optional<Side> accentEdge;
    float touchExpansionX = 0;
    float touchExpansionY = 0;
};

// A text that can be tapped. It may also answer a little above and below itself, as far as nothing else stands there.
class TappableLabel final : public Label
{
public:
    using Label::Label;

    void SetRoom(float above, float below);
    bool Contains(const Vector2& point) const override;

private:
    float roomAbove = 0;
    float roomBelow = 0;
};

// What a text was composed from, so that it is composed anew only when one of these values has changed:
//
//     if (shownPrice.Changes(wood, stone)) SetTextIfChanged(priceLabel, Fill("{0} wood, {1} stone", wood, stone));
template <class... Values>
class HudShown
{
public:
    // True at the first call. From now on these values are the shown ones.
    bool Changes(const Values&... now)
    {
        if (values && *values == std::tie(now...)) return false;
        values.emplace(now...);
        return true;
    }

private:
    std::optional<std::tuple<Values...>> values;
};

namespace HudWidgets
{
// ---- Kinds of element

// The surface of every panel: one edge colour, soft corners, and nothing of its content outside.
void ApplyPremiumPanelStyle(Element* panel);
// Golden for what the player should look at, else the thin edge of every panel.
void SetTopEdge(Element* panel, bool isGolden);
// A card inside a page: another ground, with the corners of a button.
Element& ApplyCardStyle(Element& card);
// A bar that fills from the left. Returns its filled part, whose width tells the share.
Element& AddBar(Element& parent, float height, float gap, const Color& color);
Element& CreateAbsolutePanel(Element& root, float left, float top, float width, float height, const Color& color);
// The same with the distance from the right edge.
Element& CreateRightPanel(Element& root, float right, float top, float width, float height, const Color& color);

std::unique_ptr<Label> CreateLabel(std::string_view text, float size, const Color& color, bool bold);
std::unique_ptr<StableButton> CreateButton(std::string_view text, float width, float height);
// The small kind of the action panels.
std::unique_ptr<StableButton> CreateActionButton(std::string_view text);
// For a button that must fit a thumb, with the size as drawn.
void EnsurePrimaryTouchTarget(StableButton* button, float visualWidth, float visualHeight);

// ---- Setters for every frame. They pass over a missing element and write only what differs by more than the noise of
// rounding.

void SetTextIfChanged(Label* label, std::string_view value);
void SetTextIfChanged(StableButton* button, std::string_view value);
void SetPercentWidthIfChanged(Element* element, float percent);
void SetPixelWidthIfChanged(Element* element, float width);
void SetPixelHeightIfChanged(Element* element, float height);
void SetFontSizeIfChanged(Element* element, float size);
void SetPaddingTopIfChanged(Element* element, float padding);
void SetBackgroundColorIfChanged(Element* element, const Color& color);
void SetPanelBackground(Element* panel, const Color& color);
void SetEnabledIfChanged(Element* element, bool enabled);
void SetDisplay(Element* element, bool visible);

// The state of a button: gold with ink for what is chosen or ready, the button colour with cream or muted text for the
// rest. A gold button gets a warm edge. An accent edge stays as it is.
void SetButtonColors(StableButton* button, const Color& background, const Color& foreground);
// Faded and disabled: the one look of what cannot be pressed now.
void SetButtonLocked(StableButton* button);
// What can be pressed, golden if it is what to do next; locked otherwise.
void SetButtonOpen(StableButton* button, bool isOpen, bool isGolden = false);
// One of several pages or categories, of which one is selected. A locked one cannot be pressed.
void SetTabState(StableButton* tab, bool selected, bool locked = false);
// Gold for the duty that the selected resident keeps to.
void SetDutyButtonState(StableButton* button, const SettlerAgent* selected, SettlerWorkFocus focus);
}
}
