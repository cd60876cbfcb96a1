#pragma once

#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudWidgets.h"

#include <array>

// What the player chooses for this device: how loud, how smooth and how rich the game is, and when it sleeps or pauses.
// The choices count from the moment the interface is built, whether or not the page is ever opened. What has never been
// changed follows the device and is not stored.
namespace Vantreth
{
class HudSettingsPage final : public HudPage
{
public:
    static constexpr const char* PerformancePreference = "vantreth.settings.performance";
    static constexpr const char* GraphicsPreference = "vantreth.settings.graphics";
    static constexpr const char* AwakePreference = "vantreth.settings.keep_awake";
    static constexpr const char* CriticalPausePreference = "vantreth.settings.pause_on_critical";

    explicit HudSettingsPage(VantrethHud& hud) : HudPage(hud, HudOverlay::Settings) {}

    void Build(Element& root) override;
    void Open() override;
    void Refresh() override;

    // Whether a new critical alert stops the time.
    bool PausesOnCriticalAlert() const { return pauseOnCriticalAlert; }

    // 0 saves the battery, 2 is the smoothest and the richest.
    static int ResolveDefaultPerformanceMode(bool mobile, int systemMemoryMb, int processorCount);
    static int ResolveDefaultGraphicsMode(bool mobile, int systemMemoryMb, int processorCount);
    static bool IsLowerCapabilityMobile(int systemMemoryMb, int processorCount);

private:
    struct Row;
    static const std::array<Row, 6> Rows;

    StableButton& CreateSettingRow(Element& parent, const Row& row);
    void LoadPreferences();
    void ApplyMobilePreferences() const;

    const char* AmbienceCaption() const;
    const char* EffectsCaption() const;
    const char* PerformanceCaption() const;
    const char* GraphicsCaption() const;
    const char* AwakeCaption() const;
    const char* CriticalPauseCaption() const;
    void ChangeAmbience();
    void ChangeEffects();
    void ChangePerformance();
    void ChangeGraphics();
    void ChangeAwake();
    void ChangeCriticalPause();

    std::array<StableButton*, 6> buttons{};
    int performanceMode = 1;
    int graphicsMode = 1;
    bool keepScreenAwake = false;
    bool pauseOnCriticalAlert = true;
};
}
