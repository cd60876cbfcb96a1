#include "game/hud/shell/HudResidentTexts.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/residents/SettlerWorkFocus.h"
#include "game/root/ColonyProgression.h"
#include "game/society/story/Lesson.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
using namespace Engine;

namespace
{
constexpr int LongestButtonName = 12;
// On one line with what else a button says.
constexpr int LongestNameInSentence = 7;
constexpr int LongestIdentity = 48;
constexpr int GuidedStages = ColonyProgression::EstablishedColonyStage;

constexpr const char* LessonHints[] = {
    "BEGIN THE TUTORIAL\nUse the bottom guide.",
    "MEET YOUR RESIDENT\nHealth and current activity stay visible here.",
    "BUILD A STOCKPILE\nUse the bottom guide.",
    "TAP A TREE\nStarts continuous Wood Duty.",
    "BUILD A SHELTER\nUse the bottom guide.",
    "TALK OR GIVE FOOD\nEither choice creates trust and a memory.",
    "TRY THE TIME BUTTON\nNormal, faster, and paused play are always available.",
    "OPEN OPTIONAL TASKS\nTasks give rewards but never block normal play.",
};
static_assert(std::size(LessonHints) == StageOf(Lesson::Over));

int RoundUp(float value) { return ToInt(std::ceil(value)); }
}

std::string HudResidentTexts::ActivityCaption(const std::string& activity)
{
    const std::string trimmed = Trim(activity);
    const bool isIdle = trimmed.empty() || EqualIgnoringCase(trimmed, "Waiting") ||
                        EqualIgnoringCase(trimmed, "No priority work available");
    return isIdle ? "Ready" : trimmed;
}

std::string HudResidentTexts::CompactName(const std::string& displayName)
{
    if (IsBlank(displayName)) return "RESIDENT";
    const std::string name = ToUpper(Trim(displayName));
    if (LengthOf(name) <= LongestButtonName) return name;
    const std::string firstName = name.substr(0, name.find(' '));
    return LengthOf(firstName) <= LongestButtonName ? firstName : CutToLength(name, 10) + "..";
}

std::string HudResidentTexts::DutyWord(SettlerWorkFocus duty)
{
    std::string word = DutyName(duty);
    word[0] = static_cast<char>(word[0] - 'a' + 'A');
    return word;
}

std::string HudResidentTexts::Talk(const std::string& name, const std::string& partner, bool canTalk,
                                   int cooldownSeconds)
{
    if (!canTalk) return Fill("TALK IN {0}s\nGive them space", std::max(1, cooldownSeconds));
    return IsBlank(partner) ? Fill("LISTEN TO {0}\nFree - Build trust", CompactName(name))
                            : Fill("TALK TO {0}\nFree - Build bond", CompactName(partner));
}

std::string HudResidentTexts::Quarrel(const std::string& opponent, bool canMend, int cooldownSeconds)
{
    return Fill("QUARREL: {0}\n", CompactName(opponent)) +
           (canMend ? "Tap to mend" : Fill("Ready in {0}s", std::max(1, cooldownSeconds)));
}

std::string HudResidentTexts::GiveFood(const std::string& name, bool canGiveFood, bool preparedServing)
{
    if (!canGiveFood) return "GIVE FOOD LOCKED\nNeed 1 food";
    // Whose card it is stands above.
    const std::string who = CompactName(name);
    return (LengthOf(who) > LongestNameInSentence ? "GIVE FOOD\n" : Fill("GIVE {0} FOOD\n", who)) +
           (preparedServing ? "Prepared meal - Trust" : "1 food - Build trust");
}

std::string HudResidentTexts::WarmthRecovery(float warmth)
{
    return Fill("REST IN SHELTER\nWarmth {0}% - Recover", RoundUp(warmth));
}

std::string HudResidentTexts::JobEntry(SettlerWorkFocus duty)
{
    if (duty == SettlerWorkFocus::None) return "JOBS & MORE\nDuties - gear - home";
    return Fill("STOP {0} DUTY\nReturn to flexible work", ToUpper(DutyWord(duty)));
}

std::string HudResidentTexts::Details(int storyStage, const std::string& activity, float fed, float quenched,
                                      float rested, const std::string& home, SettlerWorkFocus duty)
{
    const std::string caption = ActivityCaption(activity);
    const std::string work = duty == SettlerWorkFocus::None ? "Free to choose work" : DutyWord(duty) + " Duty";
    if (storyStage < GuidedStages) return caption + "  -  " + work;
    return Fill("{0}\nFood {1}%  -  Water {2}%  -  Energy {3}%\nHome: {4}  -  {5}", caption, RoundUp(fed),
                RoundUp(quenched), RoundUp(rested), IsBlank(home) ? "Needs a home" : Trim(home), work);
}

std::string HudResidentTexts::OrderHint(int storyStage, SettlerWorkFocus duty, bool hasGlowingTree)
{
    if (hasGlowingTree) return "TAP THE GLOWING TREE\nStarts continuous Wood Duty.";
    const bool isTaught = storyStage >= StageOf(Lesson::Over);
    const bool isOnDuty = isTaught ? duty != SettlerWorkFocus::None
                                   : storyStage == StageOf(Lesson::Wood) && duty == SettlerWorkFocus::Wood;
    if (isOnDuty)
        return ToUpper(DutyWord(duty)) + " DUTY ACTIVE - BREAKS AUTO\nTap a new target or use STOP DUTY below.";
    return isTaught ? "SELECTED - TAP A TARGET\nGround: move  -  tree/rock: gather  -  animal: hunt"
                    : LessonHints[std::max(0, storyStage)];
}

std::string HudResidentTexts::WarmthHint(const std::string& name)
{
    return CompactName(name) +
           " IS COLD  -  REST IN SHELTER BELOW\nShelter sleep restores safe warmth; a Hearth restores full comfort.";
}

std::string HudResidentTexts::DeliveryHint(const std::string& reason)
{
    return "DELIVERY BLOCKED - TAP HERE TO FIX\n" + (IsBlank(reason) ? "Storage needs attention" : Trim(reason));
}

std::string HudResidentTexts::PortraitHint(const std::string& identity)
{
    const std::string text = IsBlank(identity) ? "UNIQUE FRONTIER RESIDENT" : ToUpper(Trim(identity));
    return Trim(CutToLength(text, LongestIdentity)) + "\nCLOSE OR DRAG TO RETURN - JOB CONTINUES";
}
}
