#include "game/hud/shell/HudVoices.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Text.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/Lesson.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr double WarningSeconds = 8;
// From the lower edge.
constexpr float ToastBelowPage = 6;

constexpr int LettersReadInASecond = 25;
constexpr std::size_t MostWaitingUpdates = 4;
}

void HudVoices::Build(Element& root)
{
    CreateAmbientUpdate(root);
    CreateToast(root);
}

void HudVoices::Refresh()
{
    KeepWarning();
    const double now = Time::Unscaled();
    // A report that was there before a page has opened makes way for it.
    if (isReport && hud.IsAnyPageOpen()) toastUntil = std::min(toastUntil, now);
    if (now >= toastUntil) SetDisplay(toastPanel, false);
    // The dock is out of reach behind a page, whose lowest buttons are not.
    toastPanel->SetBottom(hud.IsAnyPageOpen() ? ToastBelowPage : hud.Find<HudLayoutPass>()->AboveDock());
    if (now - ambientUpdateSince >= AmbientUpdateVisibleSeconds || !hud.IsTutorialComplete())
        SetDisplay(ambientUpdatePanel, false);
    ShowNextAmbientUpdate();
    if (ambientUpdatePanel->IsDisplayed()) PlaceAmbientUpdate();
}

// ---- The toast

void HudVoices::CreateToast(Element& root)
{
    toastPanel = &root.Add<Element>();
    toastPanel->SetName("Toast");
    // Grows upwards from its lower edge with its text.
    toastPanel->SetAbsolute()
        .SetLeft(Percent(50))
        .SetShiftX(-0.5f)
        .SetBottom(hud.Find<HudLayoutPass>()->AboveDock())
        .SetWidth(520)
        .SetMinHeight(42);
    toastPanel->SetPaddings({14, 10, 14, 9}).SetAlignItems(Align::Center).SetJustifyCenter();
    toastPanel->SetBackground(HudColors::ToastColor).SetPickable(false).SetDisplayed(false);
    ApplyPremiumPanelStyle(toastPanel);
    toastPanel->SetBorder(Side::Bottom, 2).SetBorderColor(Side::Bottom, VantrethPalette::Gold);
    toastLabel = &toastPanel->Add(CreateLabel("", 16, VantrethPalette::Cream, true));
    toastLabel->SetTextAlignment(TextAlignment::MiddleCenter);
}

void HudVoices::ShowToast(std::string_view message)
{
    if (IsBlank(message)) return;
    KeepToastFor(LengthOf(message));
    toastText = message;
    addedToToast.clear();
    isReport = false;
    if (toastLabel)
    {
        toastLabel->SetText(message);
        toastPanel->SetDisplayed(true);
        // Above whatever page the player acted on.
        toastPanel->BringToFront();
    }
    hud.Said.Raise(std::string(message));
}

void HudVoices::KeepToastFor(int letters)
{
    toastUntil = Time::Unscaled() +
                 std::clamp(static_cast<double>(letters) / LettersReadInASecond, ToastSeconds, LongestToastSeconds);
}

void HudVoices::AddToToast(std::string_view message)
{
    if (!IsToastShown() || toastText == message) return ShowToast(message);
    addedToToast = message;
    KeepToastFor(LengthOf(toastText) + LengthOf(message));
    SetTextIfChanged(toastLabel, ToastLines());
    hud.Said.Raise(addedToToast);
}

std::string HudVoices::ToastLines() const
{
    const bool isBelowWarning = Time::Unscaled() < warningUntil && toastText != warning;
    return (isBelowWarning ? warning + "\n" : "") + toastText + (addedToToast.empty() ? "" : "\n" + addedToToast);
}

void HudVoices::ShowWarning(std::string_view message)
{
    ShowToast(message);
    const double now = Time::Unscaled();
    if (now >= warningUntil) warning.clear();
    // Whoever asks again reads it once.
    if (warning.find(toastText) == std::string::npos) warning += (warning.empty() ? "" : "\n") + toastText;
    toastText = warning;
    warningUntil = now + WarningSeconds;
    KeepWarning();
}

void HudVoices::KeepWarning()
{
    if (Time::Unscaled() >= warningUntil) return;
    toastUntil = std::max(toastUntil, warningUntil);
    SetTextIfChanged(toastLabel, ToastLines());
}

void HudVoices::ShowReport(std::string_view message)
{
    const double now = Time::Unscaled();
    // A page is read in peace, and its lowest buttons stay free.
    if (now < toastUntil || now < nextReportAt || hud.IsAnyPageOpen()) return;
    nextReportAt = now + SecondsBetweenReports;
    ShowToast(message);
    isReport = true;
}

void HudVoices::ShowNews(std::string_view message)
{
    if (IsToastShown()) ShowAmbientUpdate(message);
    else ShowToast(message);
}

void HudVoices::KeepToastInFront()
{
    if (toastPanel && toastPanel->IsDisplayed()) toastPanel->BringToFront();
}

bool HudVoices::ShouldShowUnhousedSleepToast(int stage, double now, double nextAllowedAt)
{
    return stage >= StageOf(Lesson::Wood) && std::isfinite(now) && now >= std::max(0.0, nextAllowedAt);
}

bool HudVoices::TryShowUnhousedSleepToast(const SettlerAgent* resident)
{
    if (!resident) return false;
    const double now = Time::Unscaled();
    if (!ShouldShowUnhousedSleepToast(hud.StoryStage(), now, nextUnhousedSleepToastAt)) return false;
    nextUnhousedSleepToastAt = now + UnhousedSleepToastCooldownSeconds;
    const ResidentHousingSystem* housing = hud.Game()->Housing;
    ShowToast(resident->DisplayName() + (housing && housing->IsHoused(*resident)
                                             ? " cannot reach the assigned bed. Move it, or open a gate or path."
                                             : " needs a Shelter or protected bed before sleeping."));
    return true;
}

// ---- The ambient line

void HudVoices::CreateAmbientUpdate(Element& root)
{
    ambientUpdatePanel = &root.Add<Element>();
    ambientUpdatePanel->SetName("AmbientUpdateTicker");
    ambientUpdatePanel->SetAbsolute().SetSize(AmbientUpdatePanelWidth, AmbientUpdatePanelHeight);
    ambientUpdatePanel->SetPaddings({10, 0, 10, 0}).SetAlignItems(Align::Center).SetJustifyCenter();
    ambientUpdatePanel->SetBackground(HudColors::PanelColor.WithAlpha(0.9f)).SetPickable(false).SetDisplayed(false);
    ApplyPremiumPanelStyle(ambientUpdatePanel);
    ambientUpdatePanel->SetBorder(Side::Bottom, 2).SetBorderColor(Side::Bottom, VantrethPalette::Gold);
    ambientUpdateLabel = &ambientUpdatePanel->Add(CreateLabel("", 12, VantrethPalette::Cream, false));
    ambientUpdateLabel->SetShrinksToFit().SetEllipsis();
    ambientUpdateLabel->SetSingleLine().SetWidth(Percent(100)).SetTextAlignment(TextAlignment::MiddleCenter);
}

void HudVoices::PlaceAmbientUpdate()
{
    if (!ambientUpdatePanel) return;
    const HudLayoutPass& layout = *hud.Find<HudLayoutPass>();
    const HudLayout::TopPlaces places = layout.PlacesBelowResourceBar();
    const float zoom = layout.SmallTextZoom();
    // Larger to both sides.
    const float left = places.AmbientLeft - (zoom - 1) * AmbientUpdatePanelWidth / 2;
    ambientUpdatePanel->SetZoom(zoom).SetLeft(left / zoom).SetTop(places.AmbientTop / zoom);
}

std::string HudVoices::CompactAmbientUpdateText(std::string_view message)
{
    if (IsBlank(message)) return {};
    std::string line = Trim(Replace(Replace(message, "\r", " "), "\n", " "));
    while (line.find("  ") != std::string::npos) line = Replace(line, "  ", " ");
    if (LengthOf(line) <= AmbientUpdateMaxCharacters) return line;
    std::string cut = CutToLength(line, AmbientUpdateMaxCharacters - 3);
    while (!cut.empty() && cut.back() == ' ') cut.pop_back();
    return cut + "...";
}

void HudVoices::ShowAmbientUpdate(std::string_view message)
{
    if (!hud.IsTutorialComplete()) return SetDisplay(ambientUpdatePanel, false);

    std::string line = CompactAmbientUpdateText(message);
    if (line.empty()) return;
    ambientUpdates.push_back(std::move(line));
    if (ambientUpdates.size() > MostWaitingUpdates) ambientUpdates.pop_front();
    ShowNextAmbientUpdate();
}

void HudVoices::ShowNextAmbientUpdate()
{
    const double now = Time::Unscaled();
    if (ambientUpdates.empty() || now - ambientUpdateSince < AmbientUpdateReadingSeconds) return;
    ambientUpdateSince = now;
    const std::string line = std::move(ambientUpdates.front());
    ambientUpdates.pop_front();
    SetTextIfChanged(ambientUpdateLabel, line);
    SetDisplay(ambientUpdatePanel, true);
    PlaceAmbientUpdate();
    hud.Said.Raise(line);
}

// ---- What came in

bool HudVoices::ShouldCoalesceResourceGain(double previousGainAt, double currentTime, int existingAmount)
{
    return previousGainAt <= currentTime && currentTime - previousGainAt <= ResourceGainCoalesceSeconds &&
           existingAmount > 0;
}

void HudVoices::ShowResourceGain(ResourceKind kind, int amount)
{
    const auto index = static_cast<std::size_t>(kind);
    if (amount <= 0 || index >= resourceGainPulses.size()) return;
    const double now = Time::Unscaled();
    ResourceGainPulse& pulse = resourceGainPulses[index];
    const bool goesOn = ShouldCoalesceResourceGain(pulse.LastGainAt, now, pulse.Amount);
    pulse.Amount = goesOn ? ToInt(static_cast<double>(pulse.Amount) + amount) : amount;
    pulse.LastGainAt = now;
    pulse.VisibleUntil = now + ResourceGainVisibleSeconds;
}

int HudVoices::RecentResourceGain(ResourceKind kind)
{
    ResourceGainPulse& pulse = resourceGainPulses[static_cast<std::size_t>(kind)];
    if (Time::Unscaled() >= pulse.VisibleUntil) pulse.Amount = 0;
    return pulse.Amount;
}

const HudVoices::ResourceGainPulse* HudVoices::ActiveResourceGain(ResourceKind kind) const
{
    const ResourceGainPulse& pulse = resourceGainPulses[static_cast<std::size_t>(kind)];
    return pulse.Amount > 0 && Time::Unscaled() < pulse.VisibleUntil ? &pulse : nullptr;
}

Color HudVoices::ResourceGainColor(ResourceKind kind)
{
    switch (kind)
    {
    case ResourceKind::Wood: return Hex("D69B57");
    case ResourceKind::Stone: return Hex("AEB8B5");
    case ResourceKind::Food: return Hex("79BC72");
    case ResourceKind::IronOre: return Hex("C29A72");
    case ResourceKind::Iron: return Hex("A4BBC0");
    case ResourceKind::Embers: return Hex("E77C43");
    case ResourceKind::Water: return Hex("65BFD0");
    case ResourceKind::Gold: return VantrethPalette::Gold;
    }
    return VantrethPalette::Cream;
}

void HudVoices::RefreshResourceGainStyle(Label* label, ResourceKind primary, std::optional<ResourceKind> secondary)
{
    if (!label) return;
    const ResourceGainPulse* pulse = ActiveResourceGain(primary);
    ResourceKind kind = primary;
    const ResourceGainPulse* other = secondary ? ActiveResourceGain(*secondary) : nullptr;
    if (other && (!pulse || other->LastGainAt > pulse->LastGainAt))
    {
        pulse = other;
        kind = *secondary;
    }

    if (pulse)
    {
        const double left = (pulse->VisibleUntil - Time::Unscaled()) / ResourceGainVisibleSeconds;
        const Color color = ResourceGainColor(kind);
        label->SetBackground(color.WithAlpha(0.10f + 0.17f * Clamp01(static_cast<float>(left))));
        label->SetBorder(Side::Bottom, GlowEdge)
            .SetPadding(Side::Bottom, 0)
            .SetBorderColor(Side::Bottom, color)
            .SetCornerRadius(5);
    }
    else
    {
        label->SetBackground(HudColors::Transparent);
        label->SetBorder(Side::Bottom, 0)
            .SetPadding(Side::Bottom, GlowEdge)
            .SetBorderColor(Side::Bottom, HudColors::Transparent);
    }
    label->SetTextColor(VantrethPalette::Cream);
}
}
