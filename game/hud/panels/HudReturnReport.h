#pragma once

#include "game/hud/shell/HudPage.h"

#include <string>
#include <string_view>

// Greets whoever comes back to an established colony after some time. It promises nothing that did not happen: without
// the player nobody has worked.
namespace Vantreth
{
class HudReturnReport final : public HudPage
{
public:
    explicit HudReturnReport(VantrethHud& hud) : HudPage(hud, HudOverlay::ReturnReport) {}

    void Build(Element& root) override;
    // Only for somebody who has been away.
    void Open() override;
    void Refresh() override;
    void Leave() override { ReturnToColony(); }

    static const char* ReturnReportPrimaryText();
    static std::string ReturnReportExpeditionText(bool hasActiveExpedition, bool isReady, std::string_view countdown);

private:
    std::string StatusText() const;
    void ReturnToColony();

    Label* greeting = nullptr;
    Label* status = nullptr;
};
}
