#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/residents/ResidentRoutine.h"
#include "game/residents/SettlerPerkKind.h"
#include "game/save/SettlerSaveData.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// One adult resident: who it is, how it feels, what it does and how it is seen. The root creates all of them and keeps
// the list; they live as long as the colony.
//
// One source file for each topic: a reader who looks for a rule finds the file by its name. What only these files read,
// timers, claims, ways and the pieces of the figure's plate, stands in SettlerState.h.
namespace Vantreth
{
class PlacedBuilding;
class RaiderAgent;
class ResourceNode;
class SettlerVisualRig;
class VantrethGame;
class WildlifeAgent;
class WildlifeCarcass;
class WorldTile;
struct Activity;
struct MealExperience;
struct SettlerState;

class SettlerAgent final : public Component
{
public:
    SettlerAgent();
    ~SettlerAgent() override;

    // Once, right after it was added and stands in its place. The record may come from a save or describe a newcomer;
    // whatever is wrong in it is brought into its limits.
    void Configure(VantrethGame& owner, const SettlerSaveData& saved);
    // All that a save keeps of it.
    SettlerSaveData Capture() const;

    void OnUpdate() override;

    // ---- Its values. Only the resident's own source files write them: everybody else asks and adds.
    SettlerSaveData Record;

    const std::string& SettlerId() const { return Record.Id; }
    const std::string& DisplayName() const { return Record.DisplayName; }
    int AppearanceSeed() const { return Record.AppearanceSeed; }
    const std::string& HomeBuildingId() const { return Record.HomeBuildingId; }
    int HomeSlotIndex() const { return Record.HomeSlotIndex; }
    // 0 for founders and for all who joined the colony, 1 for the founders' grown child.
    int Generation() const { return Record.Generation; }
    const std::vector<ResidentMemorySaveData>& Memories() const { return Record.Memories; }
    bool RoutineCustomized() const { return Record.RoutineCustomized; }

    // ---- Needs, each 0..100 and better the higher it is. Hunger is fullness
    float Health() const { return Record.Health; }
    float Warmth() const { return Record.Warmth; }
    float Trust() const { return Record.Trust; }
    float Happiness() const { return Record.Happiness; }
    float Hunger() const { return Record.Hunger; }
    float Thirst() const { return Record.Thirst; }
    float Energy() const { return Record.Energy; }
    float Comfort() const { return Record.Comfort; }
    float SocialNeed() const { return Record.SocialNeed; }
    float Safety() const { return Record.Safety; }

    void AddTrust(float amount);
    void AddHappiness(float amount);
    void AddHunger(float amount);
    void AddEnergy(float amount);
    void AddThirst(float amount);
    void AddComfort(float amount);
    void AddSocialNeed(float amount);
    void AddSafety(float amount);

    // ---- Words for how it feels
    std::string ComfortStatus() const;
    std::string SocialStatus() const;
    std::string SafetyStatus() const;
    std::string WarmthStatus() const;
    std::string LifeQualitySummary() const;
    std::string HealthCondition() const;
    // No healthier than this, or so ill, it needs care before anything else.
    static constexpr float PoorHealth = 42;
    bool NeedsMedicalCare() const;
    float MemoryMoodModifier() const;
    std::string RecentMemoryMoodReason() const;
    float MoodScore() const;
    std::string MoodName() const;
    std::string MoodReasonSummary() const;

    // ---- Illness
    bool IsIll() const { return Record.Illness != IllnessKind::None; }
    float IllnessSeverity() const { return Record.IllnessSeverity; }
    bool HasIllnessProtection() const;
    int IllnessProtectionRemainingSeconds() const;
    std::string IllnessName() const;
    bool StartIllness(IllnessKind illness, float severity, bool announce);
    void RestoreHealth(float amount);
    bool ApplyClinicTreatment(std::string& treatedCondition);
    // How much severity the rest took away.
    float ReceiveSupportedRest();

    // ---- Meals, memories and tastes
    // The mood is -20..20 and fades within twenty minutes. Only the six newest are kept.
    void RecordMemory(const std::string& title, const std::string& detail, int mood);
    void RecordMealExperience(const MealExperience& experience);
    std::string LatestMemoryTitle() const;
    std::string LatestMemorySummary() const;
    std::string LastMealSummary() const;
    std::string PreferenceSummary() const;
    int TopicPreferenceIndex() const;
    std::string FavoriteTopic() const;
    int MealPreferenceIndex() const;
    std::string ComfortMeal() const;

    // ---- Company
    float SocialBondMultiplier() const;
    bool CanSocialize() const;
    bool CanJoinAmbientSocial() const;
    int SocialCooldownSeconds() const;
    float ConversationCompatibility(const SettlerAgent* other) const;
    float MealCompatibility(const SettlerAgent* other) const;
    // Stops whatever it does. The next moment of this kind comes after the cooldown at the earliest.
    void BeginSocial(const Activity& activity, const Vector3& faceTarget, float duration, float cooldown);
    void SetSocialPartner(const std::string& settlerId);
    bool CanPerformFamilyCare() const;
    bool BeginFamilyCare(const Activity& activity, const std::string& memoryTitle, const std::string& memoryDetail,
                         float happinessGain, int experienceGain, std::string& message);

    // ---- Who it is: trait, experience, perks, equipment, name, family
    const std::string& TraitName() const;
    const std::string& TraitBonus() const;
    static int SpecialtyFromSeed(int seed);
    static std::string TraitNameFor(int specialty);
    static std::string TraitBonusFor(int specialty);
    int Level() const { return Record.Level; }
    int Experience() const { return Record.Experience; }
    int SkillPoints() const { return Record.SkillPoints; }
    int ExperienceToNextLevel() const;
    void AddExperience(int amount);
    bool TryUpgradePerk(SettlerPerkKind perk, std::string& message);
    int PerkRank(SettlerPerkKind perk) const;
    static std::string PerkName(SettlerPerkKind perk);
    bool HasHuntingBow() const { return Record.HasHuntingBow; }
    bool HasIronSword() const { return Record.HasIronSword; }
    bool HasPaddedArmor() const { return Record.HasPaddedArmor; }
    bool TryToggleHuntingBow(std::string& message);
    bool TryToggleIronSword(std::string& message);
    bool TryTogglePaddedArmor(std::string& message);
    std::string WeaponName() const;
    std::string LoadoutSummary() const;
    bool CanChangeName() const { return !Record.NameChangeUsed; }
    bool TryRename(const std::string& requestedName, std::string& message);
    static bool TryNormalizeResidentName(const std::string& requestedName, std::string& normalized,
                                         std::string& message);
    std::string LineageSummary() const;
    std::string AppearanceSummary() const;
    std::string PortraitIdentitySummary() const;

    // ---- Its day, and the duty that it keeps to until told otherwise
    // A duty that this build does not know counts as none; it stays in the record.
    SettlerWorkFocus WorkFocus() const
    {
        return IsKnownDuty(Record.WorkFocus) ? Record.WorkFocus : SettlerWorkFocus::None;
    }
    void SetWorkFocus(SettlerWorkFocus focus);
    static int ScheduleSlotForTime(float timeOfDay);
    int CurrentScheduleSlot() const;
    ResidentScheduleMode GetScheduleBlock(int slot) const;
    ResidentScheduleMode CurrentScheduleMode() const { return GetScheduleBlock(CurrentScheduleSlot()); }
    std::string CurrentScheduleSummary() const;
    static std::string ScheduleSlotLabel(int slot);
    static std::string ScheduleModeName(ResidentScheduleMode mode);
    static std::string JobName(ResidentJobKind kind);
    static std::string PriorityName(int priority);
    int GetJobPriority(ResidentJobKind kind) const;
    void CycleScheduleBlock(int slot);
    void CycleJobPriority(ResidentJobKind kind);
    void ApplyRoutineTemplate(ResidentRoutineTemplate routine);
    static std::array<int, ScheduleSlotCount> ScheduleForTemplate(ResidentRoutineTemplate routine);
    static std::array<int, JobPriorityCount> DefaultPriorities();

    // ---- What it is fit for
    // Away from the colony: on an expedition, or captured.
    bool IsOnExpedition() const;
    bool IsCaptured() const { return Record.IsCaptured; }
    bool CanAcceptRoutineWorkOrder() const;
    bool CanAcceptHuntOrder() const;
    static bool CanSafelyPerformRoutineWork(float health, bool isIll, float illnessSeverity);
    static bool CanSafelyHunt(float health, bool isIll, float illnessSeverity);
    std::string UnsafeWorkReason(bool hunting) const;
    bool CanRequestShelterWarmthRest() const;
    // Why it works, or why not, for its page.
    std::string WorkReadinessReason() const;

    // ---- What it does. Its kind chooses pose and props, the sentence is for cards
    const Activity& WhatItDoes() const;
    const std::string& CurrentActivity() const;
    // The same without texts that would only flicker.
    const Activity& WhatItShows() const;
    std::string PresentedActivity() const;
    bool HasCombatTarget() const;
    // It builds what the player has sent it to.
    bool IsBuildingByOrder() const;
    // It has just been brought down, and cannot defend itself for a moment.
    bool IsDown() const;
    bool HasActiveHuntOrder() const { return ActiveHuntTarget() != nullptr; }
    // The prey that the player has sent it after.
    WildlifeAgent* ActiveHuntTarget() const;
    bool IsFieldDressing() const;
    bool IsReturningCrop() const;
    bool IsResearchClaimActive() const;
    // The blueprint that it builds, or none.
    PlacedBuilding* ConstructionTarget() const;
    // The tree or stone that it works, or none.
    ResourceNode* GatherTarget() const;
    // Whatever it works on or fights at this moment: a tree, building, carcass or opponent. None for all others.
    const SceneObject* WorkObject() const;
    bool ShouldPresentFullStorageIdle() const;
    float GetWorkPace() const;
    // Whether it could bring home what stands there: for the search of work, which asks about many.
    bool CanBeginGathering(const ResourceNode& node) const;

    // ---- What it carries
    int CarriedGameFood() const { return Record.CarriedGameFood; }
    std::string CarriedGameName() const;
    ResourceKind CarriedResourceKind() const { return Record.CarriedResourceKind; }
    int CarriedResourceAmount() const { return Record.CarriedResourceAmount; }
    int ResourceCarryCapacity() const { return Record.IndustryRank + 4; }
    std::string CarriedResourceSummary() const;
    // No stockpile takes what it holds, food or goods.
    bool HasBlockedResourceDelivery() const;
    // One would, but there is no way to it. More room would not help.
    bool IsCutOffFromStorage() const;
    std::string ResourceDeliveryFailureText() const;
    // The same with the load and what helps: "Ada holds 4 wood, and storage is full. Tap STORAGE to make room."
    std::string BlockedLoadText() const;

    // ---- Direct orders. Each answers with a sentence for the player; a refused one may end the walk
    // Whoever can't take this very tree or rock is on duty all the same, and looks for another one.
    bool TryAssignContinuousResource(ResourceNode* node, std::string& message);
    bool TryAssignConstruction(PlacedBuilding* blueprint, std::string& message);
    bool TryAssignRoofPlan(WorldTile* tile, std::string& message);
    bool TryHunt(WildlifeAgent* animal, std::string& message);
    bool TryHarvestCarcass(WildlifeCarcass* carcass, std::string& message);
    bool TryMoveByPlayer(WorldTile* tile, std::string& message);
    bool TryDefendAgainst(RaiderAgent* raider, std::string& message);
    // Against the nearest predator that it can reach, and then the next, while a tiger is inside. Any other order ends
    // that.
    bool TryDefendAgainstPredators(std::string& message);
    // After its attacker has fallen, or on coming home: whether it has turned to one near by or of the present raid.
    bool TryFightOn();
    bool TryRequestShelterWarmthRest(std::string& message);
    bool CanReachWildlife(const WildlifeAgent* animal, WorldTile*& approach) const;

    // ---- What happens to it
    void TakeDamage(float amount, WildlifeAgent* attacker);
    void TakeRaiderDamage(float amount, RaiderAgent* attacker);
    void SetOnExpedition(bool away);
    void SetCaptured(const std::string& factionId, std::int64_t capturedUnix);
    void ReleaseFromCapture(const Vector3& returnPosition, const std::string& factionName);
    std::string CapturedByFactionName() const;
    void SetHomeAssignment(const std::string& buildingId, int slotIndex);
    void ClearHomeAssignment();

    // ---- How it is seen: a sleeper lies in its bed, not where its object stands
    bool IsSleeping() const;
    bool IsSleepingInAssignedShelter() const;
    Vector3 InteractionPresentationWorldPosition() const;
    Vector3 SelectionPresentationWorldPosition() const;
    float SelectionRevealHeight() const { return IsSleeping() ? 0.24f : 0.56f; }
    SettlerVisualRig* VisualRig() const;
    // Ring, gold name and activity line.
    void SetSelected(bool selected);
    bool IsSelected() const;
    // The portrait pose: faces the camera, without its status label.
    void BeginVisualInspection(double seconds);
    void EndVisualInspection();
    bool IsFocusedInspectionActive() const;
    // The bow and the sword on its back, which are away while one is in its hand.
    void SetWeaponReadiedPresentation(bool readied);

    // ---- For the figure: where in its movement the work is
    bool IsTraversingPath() const;
    bool IsAttackPresentationActive() const;
    // 0..1 of one swing of axe or pickaxe.
    float NaturalHarvestCycleProgress() const;
    // Seconds since the tool last hit.
    float NaturalHarvestImpactAge() const;

private:
    // All its source files and their tests reach the state through SettlerState::Of.
    friend struct SettlerState;

    std::unique_ptr<SettlerState> state;
};
}
