#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/residents/Activity.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

// What an adult does for the child: food, comfort, play and lessons.
namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;

struct CareRow
{
    FamilyLifeStage From;
    const char* TooEarly;
    float Nutrition, Comfort, Learning, FamilyBond;
    // What the caregiver has of it.
    float Happiness;
    int Experience;
    // {0} is the child, in the memory's detail the caregiver and {1} the child.
    Doing Kind;
    Pattern Activity;
    const char* MemoryTitle;
    Pattern MemoryDetail;
    const char* Button;
    const char* TooEarlyButton;
};
constexpr CareRow Care[] = {
    {Baby, "", 30, 4, 0, 3, 3, 2, Doing::Eating, "Sharing a meal with {0}", "A Family Meal",
     "{0} made sure {1} was well fed.", "FEED\n2 food  -  nutrition", ""},
    {Baby, "", 0, 26, 0, 6, 5, 2, Doing::Other, "Comforting {0}", "A Quiet Reassurance",
     "{0} helped {1} feel safe and loved.", "COMFORT\nSafety and family bond", ""},
    {Toddler, "Play unlocks during the toddler stage.", 0, 18, 6, 7, 7, 3, Doing::Other, "Playing with {0}",
     "Time to Play", "{0} and {1} shared a joyful break.", "PLAY TOGETHER\nJoy, learning, and bond",
     "PLAY TOGETHER\nFrom the toddler stage on"},
    {Child, "Lessons unlock during childhood.", 0, 3, 22, 5, 4, 5, Doing::Other, "Teaching {0}", "Passing Knowledge On",
     "{0} taught {1} a practical colony lesson.", "TEACH\nLearning and future skills",
     "TEACH\nFrom the child stage on"},
};
static_assert(std::size(Care) == ChildCareActionCount && FamilySystem::FeedFoodCost == 2);
const CareRow& RowOf(ChildCareAction action) { return Care[static_cast<std::size_t>(action)]; }
}

std::string FamilySystem::CareButtonText(ChildCareAction action) const
{
    const CareRow& care = RowOf(action);
    return HasYoungChild() && stage < care.From ? care.TooEarlyButton : care.Button;
}

std::int64_t FamilySystem::CareCooldownRemaining() const
{
    const std::int64_t left = CappedTimeDifference(child.NextCareUnix, Time::Utc());
    // One that seems longer began before the clock was put back.
    return left > CareCooldownSeconds ? 0 : std::max<std::int64_t>(0, left);
}

std::string FamilySystem::CareCooldownText() const
{
    const std::int64_t left = CareCooldownRemaining();
    return left < 60 ? Fill("{0}s", left) : Fill("{0}m", left / 60 + (left % 60 > 0 ? 1 : 0));
}

std::string FamilySystem::CareHistorySummary() const
{
    const auto& [meals, comfort, play, lessons] = child.CareByKind;
    return Fill("{0} care moment{0:|s}  -  {1} meal{1:|s}  -  {2} comfort  -  {3} play  -  {4} lesson{4:|s}",
                child.CareActions, meals, comfort, play, lessons);
}

bool FamilySystem::CanCare(ChildCareAction action, const SettlerAgent* caregiver, std::string& reason) const
{
    if (stage == Expecting) return Refuse(reason, "Care actions unlock after the baby arrives.");
    if (!HasYoungChild()) return Refuse(reason, "This generation has already grown up.");
    if (!isNameConfirmed) return Refuse(reason, "Name the newborn before beginning family care.");
    if (!caregiver) return Refuse(reason, "Choose an adult caregiver.");
    if (!caregiver->CanPerformFamilyCare())
        return Refuse(reason, "{0} is unavailable for family care.", caregiver->DisplayName());
    if (CareCooldownRemaining() > 0) return Refuse(reason, "Family time available in {0}.", CareCooldownText());
    if (action == ChildCareAction::Feed && !game->Inventory->CanAfford(0, 0, FeedFoodCost, 0, 0))
        return Refuse(reason, "A proper meal needs {0} food.", FeedFoodCost);
    if (stage < RowOf(action).From) return Refuse(reason, "{0}", RowOf(action).TooEarly);
    reason = "Ready";
    return true;
}

bool FamilySystem::TryCare(ChildCareAction action, SettlerAgent* caregiver, std::string& message)
{
    const std::int64_t now = Time::Utc();
    // Whatever is given comes on top of what is left by now.
    ApplyNeedsThrough(now);
    if (!CanCare(action, caregiver, message)) return false;

    const CareRow& care = RowOf(action);
    const std::string name = caregiver->DisplayName();
    std::string ignored;
    if (!caregiver->BeginFamilyCare({care.Kind, Fill(care.Activity, childName)}, care.MemoryTitle,
                                    Fill(care.MemoryDetail, name, childName), care.Happiness, care.Experience, ignored))
        return Refuse(message, "{0} could not begin family care.", name);
    if (action == ChildCareAction::Feed) game->Inventory->Spend(0, 0, FeedFoodCost, 0, 0);

    const auto raise = [](float& need, float gain) { need = std::min(100.0f, need + gain); };
    raise(child.Nutrition, care.Nutrition);
    raise(child.Comfort, care.Comfort);
    raise(child.Learning, care.Learning);
    raise(child.FamilyBond, care.FamilyBond);
    int& count = child.CareByKind[static_cast<std::size_t>(action)];
    count = CappedSum(count, 1);
    child.CareActions = CappedSum(child.CareActions, 1);
    child.LastNeedsUnix = now;
    child.NextCareUnix = now + CareCooldownSeconds;
    message = Fill("{0} cared for {1}. {2} {3}%.", name, childName, DevelopmentName(), RoundToInt(DevelopmentScore()));

    if (child.CareActions == 1)
        Remember("The First Care", Fill("{0} gave {1} the family's first direct care.", name, childName));
    if (child.CareActions == 8)
        Remember("Raised Together",
                 childName + " has now received eight remembered moments of food, comfort, play, or teaching.");
    if (game->Audio) game->Audio->PlaySocial();
    LetQuestsLook();
    game->RequestSave();
    return true;
}
}
