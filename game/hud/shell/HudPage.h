#pragma once

#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudPanel.h"
#include "game/hud/shell/HudWidgets.h"

#include <optional>
#include <string_view>
#include <utility>
#include <vector>

namespace Vantreth
{
// What a page clears away as it opens, since it would hide it or stand in its way.
enum class HudClears
{
    Nothing,
    Placement,
    Building,
    PlacementAndBuilding,
    // Placement, building and resident.
    Everything
};

// A part that is not always on the screen: a dimmed layer over the whole interface with one card on it. Here stand the
// frame that all pages share and the steps to open and close one. While a page is open the world takes no taps; a tap
// on the dimmed layer closes nothing.
//
//     FerryPage::FerryPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Ferry) {}
//
//     void FerryPage::Build(Element& root)
//     {
//         Element& card = CreateFrame(root);
//         card.Add(CreateLabel("FERRY", 25, VantrethPalette::Cream, true));
//         AddCloseButton(card, "CLOSE", 120, 22, 18);
//     }
//
//     void FerryPage::Open()
//     {
//         if (!hud.Game()->Ferry->IsMoored()) return hud.ShowToast("The ferry is on the water.");
//         Show(HudClears::Everything);
//     }
class HudPage : public HudPanel
{
public:
    HudPage(VantrethHud& hud, HudOverlay kind);

    // Refuses with a toast, or ends with Show.
    virtual void Open() = 0;
    // For the close button, and for a button that has ended the purpose of its page.
    void Close();
    // The same for a page that hands over to the next one: nothing blinks.
    void Hide();
    // The page's own way out, for whoever presses Escape.
    virtual void Leave() { Close(); }
    bool IsOpen() const { return isOpen; }

    // Every frame, also while the page is closed: for the caption of the button that leads here, or a clock that goes
    // on. Everything else belongs into Refresh.
    virtual void Watch() {}
    void Update() final;

    HudOverlay Kind() const { return kind; }
    Element& Layer() const { return *layer; }
    // How much the layer dims what lies behind it.
    float Dimming() const;
    // As wide as the upright screen, or in its own size.
    void FitTo(const std::optional<Vector2>& uprightScreen);

protected:
    // In Build: the layer and its empty card, hidden.
    Element& CreateFrame(Element& root);
    // At the card's upper right corner.
    StableButton& AddCloseButton(Element& card, std::string_view caption, float width, float right, float top);

    // In Build, for pages whose letters would be small on an upright phone: there they are narrower and as high as
    // their content. Of the row's children so many stand side by side, the others below them. Once more after the
    // children have changed.
    void StackUpright(Element& row, int inALine = 1);
    bool IsNarrow() const { return isNarrow; }
    // After that has changed, and once before the page is first shown: whatever else depends on it.
    virtual void Reshape() {}

    // Clears away, shows the page in front of all others, and refreshes it.
    void Show(HudClears clears);
    // As long as somebody needs to see that an offer has made way for another one. Until then a tap still means the old
    // one, and must not buy the new one.
    static constexpr double SecondsToNotice = 0.5;
    // False, with a toast that says why, while the player must not leave.
    virtual bool MayClose() { return true; }
    // The page's own steps, however it was closed.
    virtual void OnClosed() {}

private:
    HudOverlay kind;
    Element* layer = nullptr;
    bool isOpen = false;

    bool isNarrow = false;

    // What stands in several lines on a narrow page, and how it was built.
    struct Stack
    {
        Element* Row;
        int InALine;
        BoxStyle Box;
        std::vector<BoxStyle> Children;
        // Theirs, where each stands alone in its line.
        std::vector<std::pair<Label*, BoxStyle>> Texts;
    };
    std::vector<Stack> stacks;

    void Arrange(const Stack& stack) const;
};
}
