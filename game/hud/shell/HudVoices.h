#pragma once

#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/VantrethHud.h"

#include <array>
#include <optional>
#include <string>
#include <string_view>

// What the interface tells in passing, in three voices that never stand in for each other: the toast answers the
// player, the ambient line tells colony news and is silent during the tutorial, and a pulse at a counter sums up what
// has just come in. All of it runs on unscaled time.
namespace Vantreth
{
struct HudVoices
{
    static constexpr double ToastSeconds = 3.2;
    static constexpr double ResourceGainCoalesceSeconds = 1.15;
    static constexpr double ResourceGainVisibleSeconds = 1.8;
    // The line below a counter that glows.
    static constexpr float GlowEdge = 3;
    static constexpr double UnhousedSleepToastCooldownSeconds = 75;
    static constexpr double AmbientUpdateVisibleSeconds = 4.2;
    static constexpr int AmbientUpdateMaxCharacters = 88;
    static constexpr float AmbientUpdatePanelWidth = 460;
    static constexpr float AmbientUpdatePanelHeight = 34;
    static constexpr float AmbientUpdatePanelTop = 78;

    struct ResourceGainPulse
    {
        int Amount = 0;
        double LastGainAt = 0;
        double VisibleUntil = 0;
    };

    explicit HudVoices(VantrethHud& hud) : hud(hud) {}

    void CreateAmbientUpdate(Element& root);
    void CreateToast(Element& root);

    // The gain to print after the counter, 0 for none.
    int RecentResourceGain(ResourceKind kind);
    // Lights a counter in the colour of what came in last.
    void RefreshResourceGainStyle(Label* label, ResourceKind primary, std::optional<ResourceKind> secondary = {});
    // At the end of every frame.
    void RetireExpired();
    void HideAmbientUpdate();
    // Above an overlay that has just come to the front.
    void KeepToastInFront();

    static bool ShouldShowUnhousedSleepToast(int stage, double now, double nextAllowedAt);
    static bool ShouldCoalesceResourceGain(double previousGainAt, double currentTime, int existingAmount);
    static Color ResourceGainColor(ResourceKind kind);
    // One short line.
    static std::string CompactAmbientUpdateText(std::string_view message);

    Element* toastPanel = nullptr;
    Label* toastLabel = nullptr;
    double toastUntil = 0;
    Element* ambientUpdatePanel = nullptr;
    Label* ambientUpdateLabel = nullptr;
    double ambientUpdateUntil = 0;
    double nextUnhousedSleepToastAt = 0;
    std::array<ResourceGainPulse, ResourceKindCount> resourceGainPulses;

private:
    const ResourceGainPulse* ActiveResourceGain(ResourceKind kind) const;

    VantrethHud& hud;
};
}
