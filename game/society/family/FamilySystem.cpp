#include "game/society/family/FamilySystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <numeric>
#include <utility>

namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;

// Before it a child had no needs, and later ones had another look.
constexpr int VersionWithNeeds = 50;
constexpr int VersionWithPresentLook = 56;

constexpr const char* FounderNames[] = {"Ada", "Rowan"};
}

// ---- Saved values

void FamilySystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    const auto natural = [](auto value) { return std::max<decltype(value)>(0, value); };

    game = &owner;
    stage = loaded.FamilyStage >= Bonding && loaded.FamilyStage <= Adult ? loaded.FamilyStage : Bonding;
    stageStartedUnix = natural(loaded.FamilyStageStartedUnix);
    nextStageUnix = natural(loaded.FamilyNextStageUnix);
    childName = loaded.ChildName;
    isNameConfirmed = loaded.ChildNameConfirmed;
    childAppearanceSeed = loaded.ChildAppearanceSeed;
    if (loaded.Version < VersionWithPresentLook)
    {
        isNameConfirmed = stage > Expecting && !IsBlank(childName);
        if (stage > Partners) childAppearanceSeed = ChildSeed();
    }

    if (loaded.Version < VersionWithNeeds) child = LegacyChildhood(stage);
    else
    {
        const auto need = [](float value) { return std::clamp(value, 0.0f, 100.0f); };
        child = {need(loaded.ChildNutrition),
                 need(loaded.ChildComfort),
                 need(loaded.ChildLearning),
                 need(loaded.ChildFamilyBond),
                 natural(loaded.ChildLastNeedsUnix),
                 natural(loaded.ChildNextCareUnix),
                 natural(loaded.ChildCareActionsLifetime),
                 {natural(loaded.ChildFeedActions), natural(loaded.ChildComfortActions),
                  natural(loaded.ChildPlayActions), natural(loaded.ChildTeachActions)},
                 natural(loaded.ChildDevelopmentTotal),
                 natural(loaded.ChildDevelopmentAssessments)};
        const int known = std::accumulate(child.CareByKind.begin(), child.CareByKind.end(), 0, CappedSum);
        child.CareActions = std::max(child.CareActions, known);
    }

    if (stage > Partners && IsBlank(childName)) SuggestNameAndLook();
    if (stage == Adult) isNameConfirmed = true;
}

void FamilySystem::Capture(VantrethSaveData& record) const
{
    record.FamilyStage = stage;
    record.FamilyStageStartedUnix = stageStartedUnix;
    record.FamilyNextStageUnix = nextStageUnix;
    record.ChildName = childName;
    record.ChildNameConfirmed = isNameConfirmed;
    record.ChildAppearanceSeed = childAppearanceSeed;
    record.ChildNutrition = child.Nutrition;
    record.ChildComfort = child.Comfort;
    record.ChildLearning = child.Learning;
    record.ChildFamilyBond = child.FamilyBond;
    record.ChildLastNeedsUnix = child.LastNeedsUnix;
    record.ChildNextCareUnix = child.NextCareUnix;
    record.ChildCareActionsLifetime = child.CareActions;
    record.ChildFeedActions = child.CareByKind[0];
    record.ChildComfortActions = child.CareByKind[1];
    record.ChildPlayActions = child.CareByKind[2];
    record.ChildTeachActions = child.CareByKind[3];
    record.ChildDevelopmentTotal = child.DevelopmentTotal;
    record.ChildDevelopmentAssessments = child.DevelopmentAssessments;
}

FamilySystem::Childhood FamilySystem::LegacyChildhood(FamilyLifeStage stage)
{
    Childhood childhood;
    if (stage < Baby) return childhood;
    childhood.FamilyBond = 48;
    childhood.Learning = stage == Baby ? 0 : stage == Toddler ? 12 : stage == Child ? 34 : 60;
    childhood.LastNeedsUnix = stage == Adult ? 0 : Time::Utc();
    return childhood;
}

// ---- Who belongs to it

float FamilySystem::FounderBond() const { return game ? game->FounderBond() : 0; }

bool FamilySystem::HasFamilyHome() const
{
    return game && game->Buildings && game->Buildings->HasBuilding(BuildingKind::Shelter);
}

const SettlerAgent* FamilySystem::Founder(std::size_t index) const
{
    return game && index < game->Settlers().size() ? game->Settlers()[index].Get() : nullptr;
}

std::string FamilySystem::FounderName(std::size_t index) const
{
    const SettlerAgent* founder = Founder(index);
    return founder && !IsBlank(founder->DisplayName()) ? founder->DisplayName() : FounderNames[index];
}

std::int64_t FamilySystem::FamilySeed() const
{
    const std::uint32_t seed = game && game->World ? static_cast<std::uint32_t>(game->World->Seed()) : 0;
    return Absolute(static_cast<std::int32_t>(seed * 31u + 7919u));
}

// It takes after its parents; while the colony is being loaded they are not there yet.
int FamilySystem::ChildSeed() const
{
    const int seed = static_cast<std::int32_t>(static_cast<std::uint32_t>(FamilySeed()) + 4409u);
    const SettlerAgent *first = Founder(0), *second = Founder(1);
    if (!first || !second) return seed;
    return SettlerVisualRig::InheritedChildAppearanceSeed(seed, first->AppearanceSeed(), second->AppearanceSeed());
}

void FamilySystem::SuggestNameAndLook()
{
    childName = SuggestedChildName(0);
    childAppearanceSeed = ChildSeed();
}

// ---- What the founders decide

void FamilySystem::TryAction()
{
    if (!game) return;
    if (stage > Partners)
    {
        if (game->Hud) game->Hud->OpenFamily();
        return;
    }
    for (const std::size_t index : {0, 1})
        if (const SettlerAgent* founder = Founder(index); founder && founder->IsOnExpedition())
            return game->Say(founder->DisplayName() + " is not in the colony.");
    if (stage == Bonding) BecomePartners();
    else PlanFamily();
}

void FamilySystem::BecomePartners()
{
    if (FounderBond() < PartnerBond) return game->Say("Their bond must reach 60% before they become partners.");
    if (!HasFamilyHome()) return game->Say("They need a shelter before making a life together.");

    const std::string names = FounderName(0) + " and " + FounderName(1);
    SetStage(Partners);
    Remember("Partners", names + " chose to build their future together.");
    game->Say(names + " chose to become partners.");
    game->RequestSave();
}

void FamilySystem::PlanFamily()
{
    if (!HasFamilyHome()) return game->Say("A safe shelter is needed before planning a family.");
    if (!game->Inventory->Spend(0, 0, FamilyFoodCost, 0, 0))
        return game->Say(Fill("Planning a family requires {0} food in storage.", FamilyFoodCost));

    if (childName.empty()) SuggestNameAndLook();
    isNameConfirmed = false;
    child = {};
    child.Nutrition = 84;
    child.Comfort = 82;
    child.FamilyBond = 32;
    SetStage(Expecting);
    Remember("A New Generation",
             Fill("{0} and {1} began preparing to welcome a child.", FounderName(0), FounderName(1)));
    game->Say("A new generation is beginning. You will name the child at birth.");
    game->RequestSave();
}

void FamilySystem::SetStage(FamilyLifeStage next)
{
    const std::int64_t duration = DurationFor(next);
    stage = next;
    stageStartedUnix = Time::Utc();
    nextStageUnix = duration > 0 ? stageStartedUnix + duration : 0;
    RefreshYoungChildVisual();
    LetQuestsLook();
}

bool FamilySystem::IsActionAvailable() const { return game && (stage > Bonding || FounderBond() >= PartnerBond); }

// ---- Telling others

void FamilySystem::Remember(const std::string& title, const std::string& detail) const
{
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Family, true);
}

void FamilySystem::LetQuestsLook() const
{
    if (game->Quests) game->Quests->ReconcileProgress();
}
}
