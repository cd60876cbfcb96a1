#pragma once

#include "game/hud/shell/HudPage.h"

#include <string>

// The survivor at the gate, whom the player wins over by talk and food, then asks to stay or sends on. Without one it
// tells when the next comes. From here scouts leave, too.
namespace Vantreth
{
class SettlerAgent;
class VisitorSystem;

class HudVisitorPage final : public HudPage
{
public:
    explicit HudVisitorPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Visitor) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

private:
    void OnClosed() override;
    void RefreshVisitor(const VisitorSystem& visitors);
    void RefreshQuietTrail(const VisitorSystem* visitors);
    void RefreshActions(const VisitorSystem* visitors);
    // Each ends the visit of this page, whatever the answer.
    void Act(bool (VisitorSystem::*act)(std::string& message));

    // When the page was opened: the player may want to send them out.
    Handle<SettlerAgent> selected;
    // Whoever talks comes back for the next word.
    bool comesBack = false;

    Label* name = nullptr;
    Label* details = nullptr;
    Label* window = nullptr;
    Label* trust = nullptr;
    Element* trustBar = nullptr;
    StableButton* talk = nullptr;
    StableButton* food = nullptr;
    StableButton* invite = nullptr;
    StableButton* sendAway = nullptr;
};
}
