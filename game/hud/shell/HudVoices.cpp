#include "game/hud/shell/HudVoices.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Text.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/BeginnerTutorialSystem.h"

#include <cmath>

namespace Vantreth
{
using namespace HudWidgets;

// ---- The toast

void HudVoices::CreateToast(Element& root)
{
    toastPanel = &root.Add<Element>();
    // Grows upwards from its lower edge with its text.
    toastPanel->SetAbsolute().SetLeft(Percent(50)).SetShiftX(-0.5f).SetBottom(104).SetWidth(520).SetMinHeight(42);
    toastPanel->SetPaddings({14, 10, 14, 10}).SetAlignItems(Align::Center).SetJustifyCenter();
    toastPanel->SetBackground(HudColors::PanelColor).SetPickable(false).SetDisplayed(false);
    ApplyPremiumPanelStyle(toastPanel);
    toastLabel = &toastPanel->Add(CreateLabel("", 16, VantrethPalette::Cream, true));
    toastLabel->SetTextAlignment(TextAlignment::MiddleCenter);
}

void VantrethHud::ShowToast(std::string_view message)
{
    if (IsBlank(message)) return;
    voices->toastUntil = Time::Unscaled() + HudVoices::ToastSeconds;
    if (voices->toastLabel)
    {
        voices->toastLabel->SetText(message);
        voices->toastPanel->SetDisplayed(true);
        // Above whatever page the player acted on.
        voices->toastPanel->BringToFront();
    }
    Said.Raise(std::string(message));
}

void HudVoices::KeepToastInFront()
{
    if (toastPanel && toastPanel->IsDisplayed()) toastPanel->BringToFront();
}

bool HudVoices::ShouldShowUnhousedSleepToast(int stage, double now, double nextAllowedAt)
{
    return stage >= 3 && std::isfinite(now) && now >= std::max(0.0, nextAllowedAt);
}

bool VantrethHud::TryShowUnhousedSleepToast(const SettlerAgent* resident)
{
    if (!resident) return false;
    const double now = Time::Unscaled();
    if (!HudVoices::ShouldShowUnhousedSleepToast(ColonyProgression::CurrentStage(game), now,
                                                 voices->nextUnhousedSleepToastAt))
        return false;
    voices->nextUnhousedSleepToastAt = now + HudVoices::UnhousedSleepToastCooldownSeconds;
    ShowToast(resident->DisplayName + " needs a Shelter or protected bed before sleeping.");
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

void VantrethHud::ShowAmbientUpdate(std::string_view message)
{
    const BeginnerTutorialSystem* tutorial = game ? game->Tutorial.Get() : nullptr;
    if (tutorial && !tutorial->IsComplete()) return voices->HideAmbientUpdate();

    const std::string line = HudVoices::CompactAmbientUpdateText(message);
    if (line.empty()) return;
    voices->ambientUpdateUntil = Time::Unscaled() + HudVoices::AmbientUpdateVisibleSeconds;
    SetTextIfChanged(voices->ambientUpdateLabel, line);
    SetDisplay(voices->ambientUpdatePanel, true);
    Said.Raise(line);
}

void HudVoices::HideAmbientUpdate() { SetDisplay(ambientUpdatePanel, false); }

void HudVoices::RetireExpired()
{
    const double now = Time::Unscaled();
    if (now >= toastUntil) SetDisplay(toastPanel, false);
    if (now >= ambientUpdateUntil) SetDisplay(ambientUpdatePanel, false);
}

// ---- What came in

bool HudVoices::ShouldCoalesceResourceGain(double previousGainAt, double currentTime, int existingAmount)
{
    return previousGainAt <= currentTime && currentTime - previousGainAt <= ResourceGainCoalesceSeconds &&
           existingAmount > 0;
}

void VantrethHud::ShowResourceGain(ResourceKind kind, int amount)
{
    const auto index = static_cast<std::size_t>(kind);
    if (amount <= 0 || index >= voices->resourceGainPulses.size()) return;
    const double now = Time::Unscaled();
    HudVoices::ResourceGainPulse& pulse = voices->resourceGainPulses[index];
    const bool goesOn = HudVoices::ShouldCoalesceResourceGain(pulse.LastGainAt, now, pulse.Amount);
    pulse.Amount = goesOn ? ToInt(static_cast<double>(pulse.Amount) + amount) : amount;
    pulse.LastGainAt = now;
    pulse.VisibleUntil = now + HudVoices::ResourceGainVisibleSeconds;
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
