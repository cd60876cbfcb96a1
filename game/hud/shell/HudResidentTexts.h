#pragma once

#include <string>

// What the interface says about a resident wherever it shows one.
namespace Vantreth
{
enum class SettlerWorkFocus : int;

namespace HudResidentTexts
{
// "Ready" for whoever has nothing to do.
std::string ActivityCaption(const std::string& activity);
// In capitals, and short enough for a button.
std::string CompactName(const std::string& displayName);
// "Farming", "Water".
std::string DutyWord(SettlerWorkFocus duty);

// ---- The actions of the resident's card
std::string Talk(const std::string& name, const std::string& partner, bool canTalk, int cooldownSeconds);
std::string Quarrel(const std::string& opponent, bool canMend, int cooldownSeconds);
std::string GiveFood(const std::string& name, bool canGiveFood, bool preparedServing);
std::string WarmthRecovery(float warmth);
std::string JobEntry(SettlerWorkFocus duty);

// ---- Its read-out
std::string Details(int storyStage, const std::string& activity, float fed, float quenched, float rested,
                    const std::string& home, SettlerWorkFocus duty);
// In the lesson of wood a tree may glow for this resident.
std::string OrderHint(int storyStage, SettlerWorkFocus duty, bool hasGlowingTree);
std::string WarmthHint(const std::string& name);
std::string DeliveryHint(const std::string& reason);
std::string PortraitHint(const std::string& identity);
}
}
