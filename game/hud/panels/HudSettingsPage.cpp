#include "game/hud/panels/HudSettingsPage.h"

#include "engine/core/Application.h"
#include "engine/data/Preferences.h"
#include "engine/draw/Quality.h"
#include "engine/input/Device.h"
#include "engine/text/Format.h"
#include "engine/ui/ScrollView.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr int ModeCount = 3;
constexpr int LowMemoryMobileThresholdMb = 4096;
constexpr int LowCoreMobileThreshold = 4;

constexpr std::array<int, ModeCount> FrameRates = {30, 45, 60};

struct GraphicsMode
{
    float ShadowDistance;
    bool HasShadows;
    int PixelLights;
    int ShadowResolution;
    int ShadowCascades;
    float DetailBias;
    bool HasAnisotropicFilter;
};
constexpr std::array<GraphicsMode, ModeCount> GraphicsModes = {{
    {12, false, 1, 512, 1, 0.7f, false},
    {24, true, 2, 1024, 2, 1.0f, true},
    {36, true, 4, 2048, 2, 1.3f, true},
}};

int ReadMode(const char* key, int otherwise)
{
    return std::clamp(Preferences::GetInteger(key, otherwise), 0, ModeCount - 1);
}

void Store(const char* key, int value)
{
    Preferences::SetInteger(key, value);
    Preferences::Flush();
}

const char* OnOrOff(bool isOn) { return isOn ? "ON" : "OFF"; }
}

struct HudSettingsPage::Row
{
    const char* Name;
    const char* Description;
    const char* (HudSettingsPage::*Caption)() const;
    void (HudSettingsPage::*Change)();
    // Golden while it is on.
    bool HudSettingsPage::*Switch = nullptr;
};

const std::array<HudSettingsPage::Row, 6> HudSettingsPage::Rows = {{
    {"AMBIENCE", "Wind and world atmosphere", &HudSettingsPage::AmbienceCaption, &HudSettingsPage::ChangeAmbience},
    {"SOUND EFFECTS", "Building, gathering, social and combat cues", &HudSettingsPage::EffectsCaption,
     &HudSettingsPage::ChangeEffects},
    {"PERFORMANCE", "Choose battery life or smoother camera movement", &HudSettingsPage::PerformanceCaption,
     &HudSettingsPage::ChangePerformance},
    {"GRAPHICS", "Choose less detail, or a richer frontier with sun shadows", &HudSettingsPage::GraphicsCaption,
     &HudSettingsPage::ChangeGraphics},
    {"KEEP SCREEN AWAKE", "Prevent sleep while tending the colony", &HudSettingsPage::AwakeCaption,
     &HudSettingsPage::ChangeAwake, &HudSettingsPage::keepScreenAwake},
    {"CRITICAL ALERT PAUSE", "Pause simulation when a new life-threatening problem appears",
     &HudSettingsPage::CriticalPauseCaption, &HudSettingsPage::ChangeCriticalPause,
     &HudSettingsPage::pauseOnCriticalAlert},
}};

// ---- The page

void HudSettingsPage::Build(Element& root)
{
    LoadPreferences();

    Element& card = CreateFrame(root);
    card.SetPaddings({28, 24, 28, 24});
    card.Add(CreateLabel("GAME OPTIONS", 26, VantrethPalette::Cream, true));
    HudCards::AddText(card, Fill("Mobile profile  -  save format {0}  -  changes are kept on this device", SaveVersion),
                      14, HudColors::MutedText, false, 36, 5);
    AddCloseButton(card, "CLOSE", 120, 28, 22);
    // On the whole screen of a desk nothing else shows the way out. A phone has its own.
    if (!Device::Current().IsMobile)
    {
        StableButton& quit = card.Add(CreateButton("QUIT GAME", 110, 44));
        quit.SetAbsolute().SetRight(158).SetTop(22);
        quit.Clicked.Subscribe(hud, [] { Application::RequestQuit(); });
    }

    ScrollView& scroll = card.Add<ScrollView>();
    scroll.SetName("OptionsRowsScroll").SetHeight(462).SetMargin(Side::Top, 12).SetShrink(0).SetClips();
    for (std::size_t i = 0; i < Rows.size(); ++i) buttons[i] = &CreateSettingRow(scroll.Content(), Rows[i]);

    HudCards::AddText(card,
                      "Progress autosaves locally. Purchases are optional, the game contains no advertising, and "
                      "online features now have their own Account menu.",
                      14, HudColors::MutedText, false, 56, 8);
}

StableButton& HudSettingsPage::CreateSettingRow(Element& parent, const Row& row)
{
    Element& line = ApplyCardStyle(parent.Add<Element>());
    line.SetHeight(70).SetMargin(Side::Bottom, 7).SetPaddings({18, 12, 12, 0}).SetShrink(0);
    HudCards::AddText(line, row.Name, 15, VantrethPalette::Cream, true, 20).SetWidth(430);
    HudCards::AddText(line, row.Description, 14, HudColors::MutedText, false, 20, 3).SetWidth(430);

    StableButton& button = line.Add(CreateButton("", 205, 44));
    button.Caption().SetShrinksToFit();
    button.SetAbsolute().SetRight(13).SetTop(13);
    button.Clicked.Subscribe(hud, [this, change = row.Change] {
        (this->*change)();
        Refresh();
    });
    return button;
}

void HudSettingsPage::Open() { Show(HudClears::Everything); }

void HudSettingsPage::Refresh()
{
    for (std::size_t i = 0; i < Rows.size(); ++i)
    {
        const Row& row = Rows[i];
        SetTextIfChanged(buttons[i], (this->*row.Caption)());
        if (!row.Switch) continue;
        const bool isOn = this->*row.Switch;
        SetButtonColors(buttons[i], isOn ? VantrethPalette::Gold : HudColors::ButtonColor,
                        isOn ? VantrethPalette::Ink : VantrethPalette::Cream);
    }
}

// ---- The choices

bool HudSettingsPage::IsLowerCapabilityMobile(int systemMemoryMb, int processorCount)
{
    return (systemMemoryMb > 0 && systemMemoryMb < LowMemoryMobileThresholdMb) ||
           (processorCount > 0 && processorCount <= LowCoreMobileThreshold);
}

int HudSettingsPage::ResolveDefaultPerformanceMode(bool mobile, int systemMemoryMb, int processorCount)
{
    if (!mobile) return 2;
    return IsLowerCapabilityMobile(systemMemoryMb, processorCount) ? 0 : 1;
}

int HudSettingsPage::ResolveDefaultGraphicsMode(bool mobile, int systemMemoryMb, int processorCount)
{
    return mobile && IsLowerCapabilityMobile(systemMemoryMb, processorCount) ? 0 : 1;
}

void HudSettingsPage::LoadPreferences()
{
    const Device& device = Device::Current();
    performanceMode = ReadMode(PerformancePreference,
                               ResolveDefaultPerformanceMode(device.IsMobile, device.MemoryMb, device.Processors));
    graphicsMode =
        ReadMode(GraphicsPreference, ResolveDefaultGraphicsMode(device.IsMobile, device.MemoryMb, device.Processors));
    keepScreenAwake = Preferences::GetInteger(AwakePreference, 0) != 0;
    pauseOnCriticalAlert = Preferences::GetInteger(CriticalPausePreference, 1) != 0;
    ApplyMobilePreferences();
}

void HudSettingsPage::ApplyMobilePreferences() const
{
    const GraphicsMode& graphics = GraphicsModes[static_cast<std::size_t>(graphicsMode)];
    Quality::FrameRate = FrameRates[static_cast<std::size_t>(performanceMode)];
    Quality::ShadowDistance = graphics.ShadowDistance;
    Quality::HasShadows = graphics.HasShadows;
    Quality::PixelLights = graphics.PixelLights;
    Quality::ShadowResolution = graphics.ShadowResolution;
    Quality::ShadowCascades = graphics.ShadowCascades;
    Quality::DetailBias = graphics.DetailBias;
    Quality::HasAnisotropicFilter = graphics.HasAnisotropicFilter;
    Quality::MultiSampling = 0;
    Quality::LetsDeviceSleep = !keepScreenAwake;
}

const char* HudSettingsPage::AmbienceCaption() const
{
    const VantrethAudio* audio = hud.Game()->Audio;
    return audio ? audio->AmbienceLabel() : "UNAVAILABLE";
}

const char* HudSettingsPage::EffectsCaption() const
{
    const VantrethAudio* audio = hud.Game()->Audio;
    return audio ? audio->EffectsLabel() : "UNAVAILABLE";
}

const char* HudSettingsPage::PerformanceCaption() const
{
    constexpr const char* captions[] = {"BATTERY  30 FPS", "BALANCED  45 FPS", "SMOOTH  60 FPS"};
    return captions[performanceMode];
}

const char* HudSettingsPage::GraphicsCaption() const
{
    constexpr const char* captions[] = {"ECO  LESS DETAIL", "BALANCED DETAIL", "DETAILED FRONTIER"};
    return captions[graphicsMode];
}

const char* HudSettingsPage::AwakeCaption() const { return OnOrOff(keepScreenAwake); }
const char* HudSettingsPage::CriticalPauseCaption() const { return OnOrOff(pauseOnCriticalAlert); }

void HudSettingsPage::ChangeAmbience()
{
    if (VantrethAudio* audio = hud.Game()->Audio) audio->CycleAmbienceLevel();
}

void HudSettingsPage::ChangeEffects()
{
    if (VantrethAudio* audio = hud.Game()->Audio) audio->CycleEffectsLevel();
}

void HudSettingsPage::ChangePerformance()
{
    performanceMode = (performanceMode + 1) % ModeCount;
    Store(PerformancePreference, performanceMode);
    ApplyMobilePreferences();
}

void HudSettingsPage::ChangeGraphics()
{
    graphicsMode = (graphicsMode + 1) % ModeCount;
    Store(GraphicsPreference, graphicsMode);
    ApplyMobilePreferences();
}

void HudSettingsPage::ChangeAwake()
{
    keepScreenAwake = !keepScreenAwake;
    Store(AwakePreference, keepScreenAwake);
    ApplyMobilePreferences();
}

void HudSettingsPage::ChangeCriticalPause()
{
    pauseOnCriticalAlert = !pauseOnCriticalAlert;
    Store(CriticalPausePreference, pauseOnCriticalAlert);
}
}
