#pragma once

#include "engine/core/Time.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudPanel.h"

#include <array>
#include <deque>
#include <optional>
#include <string>
#include <string_view>

namespace Vantreth
{
class SettlerAgent;

// What the interface tells in passing, in three voices that never stand in for each other: the toast answers the
// player, the ambient line tells colony news and is silent during the tutorial, and a pulse at a counter sums up what
// has just come in. All of it runs on unscaled time.
class HudVoices final : public HudPanel
{
public:
    static constexpr double ToastSeconds = 3.2;
    // Thirty people at work finish something every second.
    static constexpr double SecondsBetweenReports = 10;
    static constexpr double LongestToastSeconds = 8;
    static constexpr double ResourceGainCoalesceSeconds = 1.15;
    static constexpr double ResourceGainVisibleSeconds = 1.8;
    // The line below a counter that glows.
    static constexpr float GlowEdge = 3;
    static constexpr double UnhousedSleepToastCooldownSeconds = 75;
    static constexpr double AmbientUpdateVisibleSeconds = 4.2;
    // Before the next one may take its place.
    static constexpr double AmbientUpdateReadingSeconds = 2.4;
    static constexpr int AmbientUpdateMaxCharacters = 88;
    static constexpr float AmbientUpdatePanelWidth = 460;
    static constexpr float AmbientUpdatePanelHeight = 34;

    using HudPanel::HudPanel;

    void Build(Element& root) override;
    // Retires whatever has been shown long enough.
    void Refresh() override;

    // ---- What the game tells, through VantrethHud
    void ShowToast(std::string_view message);
    void ShowReport(std::string_view message);
    // A report gives way to whoever asks.
    bool IsToastShown() const { return Time::Unscaled() < toastUntil && !isReport; }
    const std::string& ToastText() const { return toastText; }
    // Several at once follow each other.
    void ShowAmbientUpdate(std::string_view message);
    void ShowResourceGain(ResourceKind kind, int amount);
    // Of what comes by itself: a toast, but on the ambient line while another toast is being read.
    void ShowNews(std::string_view message);
    bool TryShowUnhousedSleepToast(const SettlerAgent* resident);
    // Of play that is lost, or may be: stays long enough to be read. Toasts that come meanwhile stand below it.
    void ShowWarning(std::string_view message);
    // Below the toast that is being read, which stays as long as both take to read.
    void AddToToast(std::string_view message);

    // Above a page that has just come to the front.
    void KeepToastInFront();

    // ---- For the counters
    // The gain to print after the number, 0 for none.
    int RecentResourceGain(ResourceKind kind);
    // Lights a counter in the colour of what came in last.
    void RefreshResourceGainStyle(Label* label, ResourceKind primary, std::optional<ResourceKind> secondary = {});

    static bool ShouldShowUnhousedSleepToast(int stage, double now, double nextAllowedAt);
    static bool ShouldCoalesceResourceGain(double previousGainAt, double currentTime, int existingAmount);
    static Color ResourceGainColor(ResourceKind kind);
    // One short line.
    static std::string CompactAmbientUpdateText(std::string_view message);

private:
    struct ResourceGainPulse
    {
        int Amount = 0;
        double LastGainAt = 0;
        double VisibleUntil = 0;
    };

    void CreateAmbientUpdate(Element& root);
    void PlaceAmbientUpdate();
    void ShowNextAmbientUpdate();
    void CreateToast(Element& root);
    const ResourceGainPulse* ActiveResourceGain(ResourceKind kind) const;
    void KeepWarning();
    void KeepToastFor(int letters);
    // One below the other: the warning, the toast, and what was added to it.
    std::string ToastLines() const;

    Element* toastPanel = nullptr;
    Label* toastLabel = nullptr;
    std::string toastText;
    std::string addedToToast;
    double toastUntil = 0;
    bool isReport = false;
    double nextReportAt = 0;
    Element* ambientUpdatePanel = nullptr;
    Label* ambientUpdateLabel = nullptr;
    double ambientUpdateSince = -AmbientUpdateVisibleSeconds;
    std::deque<std::string> ambientUpdates;
    double nextUnhousedSleepToastAt = 0;
    std::array<ResourceGainPulse, ResourceKindCount> resourceGainPulses;
    std::string warning;
    double warningUntil = 0;
};
}
