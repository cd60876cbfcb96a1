#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <string>

// The kitchen and the clinic side by side: what is cooked and how much of it, the communal supper, and care for whoever
// needs it most. It also opens without either building, and then says what to build. It stays open after each order.
namespace Vantreth
{
class VantrethGame;

class HudServicesPage final : public HudPage
{
public:
    explicit HudServicesPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Services) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

private:
    void BuildKitchen(Element& row);
    void BuildClinic(Element& row);
    void RefreshKitchen();
    void RefreshSupper(bool hasKitchen);
    void RefreshClinic();
    // Gives the order and shows its answer. Menu and target step on with each tap; whoever taps twice treats one
    // patient.
    using Order = void (*)(VantrethGame&, std::string& message);
    StableButton* AddOrder(Element& section, const char* caption, float height, float gap, Order order,
                           bool isMeantOnce = false);
    bool HasSystems() const;

    Label* summary = nullptr;
    Label* stock = nullptr;
    StableButton* menu = nullptr;
    StableButton* cooking = nullptr;
    StableButton* target = nullptr;
    StableButton* supper = nullptr;
    Label* patientLabel = nullptr;
    StableButton* treatment = nullptr;
    StableButton* rest = nullptr;
};
}
