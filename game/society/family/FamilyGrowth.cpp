#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/Upbringing.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

#include <algorithm>

// How the child grows. A stage begins where the last one ended, however late anybody looks, and its needs are judged at
// its end.
namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;

struct StageRow
{
    std::int64_t Duration;
    // How fast needs fall.
    float NeedFactor;
    // What it has learned by itself when it gets there, and what is enough to know.
    float LeastLearning;
    float EnoughLearning;
};
constexpr StageRow Rows[] = {
    {0, 0, 0, 0},            // Bonding
    {0, 0, 0, 0},            // Partners
    {2'700, 0, 0, 0},        // Expecting
    {21'600, 1.15f, 0, 0},   // Baby
    {43'200, 1.0f, 8, 25},   // Toddler
    {86'400, 0.82f, 22, 60}, // Child
    {86'400, 0.68f, 42, 85}, // Teen
    {0, 0, 0, 0},            // Adult
};
static_assert(std::size(Rows) == static_cast<std::size_t>(Adult) + 1);
constexpr const StageRow& RowOf(FamilyLifeStage stage) { return Rows[static_cast<std::size_t>(stage)]; }

// A longer absence costs no more than this.
constexpr std::int64_t LongestNeglectSeconds = 21'600;
}

std::int64_t FamilySystem::DurationFor(FamilyLifeStage stage) { return RowOf(stage).Duration; }

void FamilySystem::CatchUp()
{
    if (!game) return;
    const std::int64_t now = Time::Utc();
    if (DurationFor(stage) > 0 && nextStageUnix <= 0)
    {
        stageStartedUnix = now;
        nextStageUnix = now + DurationFor(stage);
    }
    CatchUpGrowth(now);
    ApplyNeedsThrough(now);
}

void FamilySystem::OnUpdate()
{
    if (!game || !game->BootstrapComplete()) return;
    if (stage != Expecting && !(HasYoungChild() && isNameConfirmed)) return;

    const std::int64_t now = Time::Utc();
    // No stage lasts longer than that, even where the clock was set back.
    stageStartedUnix = std::min(stageStartedUnix, now);
    child.LastNeedsUnix = std::min(child.LastNeedsUnix, now);
    nextStageUnix = std::min(nextStageUnix, now + DurationFor(stage));
    if (nextStageUnix > 0 && now >= nextStageUnix) CatchUpGrowth(now);
    if (!HasYoungChild() || !isNameConfirmed || Time::Scaled() < nextNeedsRefresh) return;
    nextNeedsRefresh = Time::Scaled() + 1;
    ApplyNeedsThrough(now);
}

void FamilySystem::CatchUpGrowth(std::int64_t now)
{
    bool hasGrown = false;
    while (DurationFor(stage) > 0 && nextStageUnix > 0 && now >= nextStageUnix && !WaitsForName())
    {
        EndStage(nextStageUnix);
        hasGrown = true;
    }
    ApplyNeedsThrough(now);
    if (stage == Adult) ComeOfAge();
    RefreshYoungChildVisual();
    if (hasGrown) AnnounceGrowth();
}

void FamilySystem::EndStage(std::int64_t boundary)
{
    if (HasYoungChild())
    {
        ApplyNeedsThrough(boundary);
        child.DevelopmentTotal += CurrentDevelopmentScore();
        child.DevelopmentAssessments = CappedSum(child.DevelopmentAssessments, 1);
    }
    stage = static_cast<FamilyLifeStage>(static_cast<int>(stage) + 1);
    stageStartedUnix = boundary;
    nextStageUnix = stage == Adult ? 0 : CappedTimeSum(boundary, DurationFor(stage));
    child.Learning = std::max(child.Learning, RowOf(stage).LeastLearning);
    if (stage != Baby) return;
    child.LastNeedsUnix = boundary;
    if (IsBlank(childName)) childName = SuggestedChildName(0);
}

void FamilySystem::ApplyNeedsThrough(std::int64_t now)
{
    if (!HasYoungChild() || WaitsForName()) return;
    if (child.LastNeedsUnix <= 0) child.LastNeedsUnix = now;
    const std::int64_t elapsed = CappedTimeDifference(now, child.LastNeedsUnix);
    if (elapsed <= 0) return;

    const float seconds = static_cast<float>(std::min(elapsed, LongestNeglectSeconds));
    const float factor = RowOf(stage).NeedFactor;
    const auto fall = [seconds](float& need, float perSecond) { need = std::max(0.0f, need - seconds * perSecond); };
    fall(child.FamilyBond, 0.00004f);
    fall(child.Nutrition, 0.00042f * factor);
    fall(child.Comfort, 0.00035f * factor * (HasFamilyHome() ? 0.72f : 1.65f));
    child.LastNeedsUnix = now;
}

// ---- How well it goes

float FamilySystem::CurrentDevelopmentScore() const
{
    if (stage == Adult)
        return child.DevelopmentAssessments > 0
                   ? std::clamp(child.DevelopmentTotal / static_cast<float>(child.DevelopmentAssessments), 0.0f, 100.0f)
                   : 0;
    if (!HasYoungChild()) return 0;
    const float enough = RowOf(stage).EnoughLearning;
    const float readiness = enough > 0 ? std::clamp(child.Learning / enough * 100, 0.0f, 100.0f) : 100;
    return std::clamp(child.Nutrition * 0.35f + child.Comfort * 0.3f + readiness * 0.2f + child.FamilyBond * 0.15f,
                      0.0f, 100.0f);
}

float FamilySystem::DevelopmentScore() const
{
    const float current = CurrentDevelopmentScore();
    if (stage == Adult || child.DevelopmentAssessments <= 0) return current;
    const float count = static_cast<float>(child.DevelopmentAssessments) + 1;
    return std::clamp((child.DevelopmentTotal + current) / count, 0.0f, 100.0f);
}

std::string FamilySystem::DevelopmentName() const
{
    const float score = DevelopmentScore();
    return score >= 86   ? "Flourishing"
           : score >= 70 ? "Thriving"
           : score >= 52 ? "Steady"
           : score >= 34 ? "Needs Support"
                         : "Struggling";
}

// ---- At the end of a stage

// Asked at every start: the colony knows its grown child and takes it only once.
void FamilySystem::ComeOfAge()
{
    if (!isNameConfirmed) SettleOnSuggestedName();
    game->Residents->SpawnAdultChild(
        childName, childAppearanceSeed,
        {DevelopmentScore(), child.Nutrition, child.Comfort, child.Learning, child.FamilyBond, child.CareActions});
}

void FamilySystem::AnnounceGrowth()
{
    if (WaitsForName())
    {
        game->Say("A baby has been born. Choose a name to begin this new chapter.");
        return game->RequestSave();
    }
    std::string title = childName + " Grew";
    std::string detail = Fill("{0} has grown into the {1} stage.", childName, ToLower(StageName(stage)));
    if (stage == Baby)
    {
        title = childName + " Was Born";
        detail = childName + " has been born. Direct family care is now available.";
    }
    else if (stage == Adult)
    {
        title = childName + " Came of Age";
        detail = Fill("{0} grew into an adult. Upbringing: {1}.", childName, DevelopmentName());
    }
    Remember(title, detail);
    game->Say(detail);
    LetQuestsLook();
    game->RequestSave();
}
}
