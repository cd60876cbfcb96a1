#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/society/FamilyLifeStage.h"

#include <array>
#include <cstdint>
#include <string>

// The founders' family, the one of its colony: from their bond to a grown child who works beside them. The child lives
// by the real clock, also while nobody plays, and what it went without in its young years shows in the adult.
//
// One source file for each topic: FamilyGrowth (the stages, and the needs on the way), FamilyTexts, ChildCare,
// ChildNaming, YoungChildFigure.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct VantrethSaveData;

enum class ChildCareAction : int
{
    Feed,
    Comfort,
    Play,
    Teach
};
constexpr std::size_t ChildCareActionCount = 4;

class FamilySystem final : public Component
{
public:
    static constexpr std::int64_t CareCooldownSeconds = 120;
    // Of the founders, before they become partners.
    static constexpr float PartnerBond = 60;
    static constexpr int FamilyFoodCost = 8;
    static constexpr int FeedFoodCost = 2;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;
    // Once the colony is open: all that has happened since it was last saved, told in one sentence. Whoever comes of
    // age needs a colony to join.
    void CatchUp();

    // ---- Where the family stands
    FamilyLifeStage Stage() const { return stage; }
    bool HasYoungChild() const { return IsYoung(stage); }
    bool HasFamilyHome() const;
    static bool IsYoung(FamilyLifeStage stage)
    {
        return stage >= FamilyLifeStage::Baby && stage <= FamilyLifeStage::Teen;
    }
    static const char* StageName(FamilyLifeStage stage);
    // Seconds of real time; 0 for a stage that ends with a decision, or never.
    static std::int64_t DurationFor(FamilyLifeStage stage);
    // 0..1 of the present stage.
    float GrowthProgress() const;
    // The next step that the founders can take together, each with a toast.
    void TryAction();

    // ---- The child. Its needs are 0..100, and better the higher they are
    float ChildNutrition() const { return child.Nutrition; }
    float ChildComfort() const { return child.Comfort; }
    float ChildLearning() const { return child.Learning; }
    float ChildFamilyBond() const { return child.FamilyBond; }
    int ChildAppearanceSeed() const { return childAppearanceSeed; }
    // How the present stage goes, and how its whole upbringing does: "Steady".
    float CurrentDevelopmentScore() const;
    float DevelopmentScore() const;
    std::string DevelopmentName() const;

    // ---- Its name. The player gives it at birth; until then there is only a suggestion
    const std::string& ChildName() const { return childName; }
    bool ChildNameConfirmed() const { return isNameConfirmed; }
    bool NeedsChildName() const { return stage > FamilyLifeStage::Expecting && !isNameConfirmed; }
    std::string ChildDisplayName() const;
    std::string SuggestedChildName(int offset) const;
    bool TryConfirmChildName(const std::string& requestedName, std::string& message);
    void OnResidentRenamed(const SettlerAgent& resident);

    // ---- Care by an adult. One pause follows every moment, whichever it was
    bool CanCare(ChildCareAction action, const SettlerAgent* caregiver, std::string& reason) const;
    bool TryCare(ChildCareAction action, SettlerAgent* caregiver, std::string& message);
    std::int64_t CareCooldownRemaining() const;
    std::string CareCooldownText() const;
    std::string CareHistorySummary() const;
    std::string CareButtonText(ChildCareAction action) const;
    int ChildCareActionsLifetime() const { return child.CareActions; }

    // ---- Texts for the panels
    // Of the first or second parent.
    std::string FounderName(std::size_t index) const;
    std::string StatusText() const;
    std::string ActionText() const;
    bool IsActionAvailable() const;
    std::string GrowthGuidance() const;
    std::string FormatRemaining() const;

    // ---- The young child's figure, or none
    SceneObject* YoungResidentTransform() const { return youngChildVisual; }
    // Beside the first shelter.
    Vector3 FamilyHomePosition() const;

private:
    // All that begins anew with a child.
    struct Childhood
    {
        float Nutrition = 82;
        float Comfort = 80;
        float Learning = 0;
        float FamilyBond = 30;
        // The needs have fallen up to this moment; 0 before they begin to.
        std::int64_t LastNeedsUnix = 0;
        std::int64_t NextCareUnix = 0;
        int CareActions = 0;
        std::array<int, ChildCareActionCount> CareByKind{};
        float DevelopmentTotal = 0;
        int DevelopmentAssessments = 0;
    };

    const SettlerAgent* Founder(std::size_t index) const;
    float FounderBond() const;
    std::int64_t FamilySeed() const;
    int ChildSeed() const;
    void SuggestNameAndLook();

    void BecomePartners();
    void PlanFamily();
    void SetStage(FamilyLifeStage next);
    // A newborn without a name. It neither grows nor lacks anything.
    bool WaitsForName() const { return stage == FamilyLifeStage::Baby && !isNameConfirmed; }
    void CatchUpGrowth(std::int64_t now);
    void EndStage(std::int64_t boundary);
    void ApplyNeedsThrough(std::int64_t now);
    void ComeOfAge();
    void AnnounceGrowth();
    // Whoever was never named keeps what it was called by.
    void SettleOnSuggestedName();
    static Childhood LegacyChildhood(FamilyLifeStage stage);

    void RefreshYoungChildVisual();
    void DestroyYoungChildVisual();

    void Remember(const std::string& title, const std::string& detail) const;
    void LetQuestsLook() const;

    Handle<VantrethGame> game;
    Handle<SceneObject> youngChildVisual;
    double nextNeedsRefresh = 0;

    FamilyLifeStage stage = FamilyLifeStage::Bonding;
    std::int64_t stageStartedUnix = 0;
    // 0 without a timer.
    std::int64_t nextStageUnix = 0;
    std::string childName;
    bool isNameConfirmed = false;
    int childAppearanceSeed = 0;
    Childhood child;
};
}
