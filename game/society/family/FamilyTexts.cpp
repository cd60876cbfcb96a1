#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

#include <algorithm>

// What the panels say about the family.
namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;
constexpr std::int64_t Minute = 60, Hour = 3600, Day = 86400;
}

const char* FamilySystem::StageName(FamilyLifeStage stage)
{
    constexpr const char* Names[] = {"Bonding", "Partners", "Expecting", "Baby", "Toddler", "Child", "Teen", "Adult"};
    return Names[static_cast<std::size_t>(stage)];
}

float FamilySystem::GrowthProgress() const
{
    if (stage < Expecting) return 0;
    if (stage == Adult) return 1;
    if (stageStartedUnix >= nextStageUnix) return 0;
    const auto gone = static_cast<double>(CappedTimeDifference(Time::Utc(), stageStartedUnix));
    return Clamp01(static_cast<float>(gone / static_cast<double>(nextStageUnix - stageStartedUnix)));
}

std::string FamilySystem::FormatRemaining() const
{
    const std::int64_t left = std::max<std::int64_t>(0, CappedTimeDifference(nextStageUnix, Time::Utc()));
    if (left >= Day)
        return left % Day >= Hour ? Fill("{0}d {1}h", left / Day, left % Day / Hour) : Fill("{0}d", left / Day);
    if (left >= Hour)
        return left % Hour >= Minute ? Fill("{0}h {1}m", left / Hour, left % Hour / Minute) : Fill("{0}h", left / Hour);
    return left >= Minute ? Fill("{0}m", (left + Minute - 1) / Minute) : Fill("{0}s", left);
}

std::string FamilySystem::StatusText() const
{
    const auto development = [this] { return Fill("{0} {1}%", DevelopmentName(), RoundToInt(DevelopmentScore())); };
    switch (stage)
    {
    case Bonding:
        return FounderBond() >= PartnerBond ? "Family: Ready to become partners"
                                            : Fill("Family: Build bond to 60%  ({0}%)", FloorToInt(FounderBond()));
    case Partners: return "Family: Partners  -  ready to plan";
    case Expecting: return "Family: Expecting  -  " + FormatRemaining();
    case Adult: return Fill("Family: {0}  -  Adult  -  {1}", ChildDisplayName(), development());
    default: return Fill("Family: {0}  -  {1}  -  {2}", ChildDisplayName(), StageName(stage), development());
    }
}

std::string FamilySystem::ActionText() const
{
    switch (stage)
    {
    case Bonding:
        return FounderBond() >= PartnerBond ? "BECOME PARTNERS\nChoose together" : "FAMILY LOCKED\nNeed 60% bond";
    case Partners: return Fill("PLAN FAMILY\n{0} food", FamilyFoodCost);
    case Expecting: return "FAMILY PREP\n" + FormatRemaining();
    case Adult: return "FAMILY LEGACY\nOpen history";
    default: return Fill("FAMILY CARE\n{0}  -  {1}", StageName(stage), DevelopmentName());
    }
}

std::string FamilySystem::GrowthGuidance() const
{
    const std::string name = ChildDisplayName();
    if (stage < Expecting) return "Build trust, shelter, and a stable food reserve.";
    if (stage == Expecting) return "Keep a shelter and food reserve ready for the new arrival.";
    if (stage == Adult) return name + "'s upbringing became permanent adult strengths.";

    if (!HasFamilyHome()) return "A safe family shelter is the most urgent need.";
    if (child.Nutrition < 48) return name + " needs a proper meal.";
    if (child.Comfort < 48) return name + " needs comfort and reassurance.";
    if (stage >= Child && child.Learning < 45) return name + " would benefit from a lesson.";
    if (child.FamilyBond < 55) return Fill("Shared time will strengthen {0}'s family bond.", name);
    return name + " is receiving steady care from the colony.";
}
}
