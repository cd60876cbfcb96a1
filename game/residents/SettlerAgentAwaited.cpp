// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/residents/SettlerAgent.h"

#include "game/residents/SettlerState.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED SettlerSaveData SettlerAgent::Capture() const { return {}; }
AWAITED void SettlerAgent::OnUpdate() {}
AWAITED void SettlerAgent::AddThirst(float) {}
AWAITED void SettlerAgent::AddWarmth(float) {}
AWAITED void SettlerAgent::AddComfort(float) {}
AWAITED void SettlerAgent::AddSocialNeed(float) {}
AWAITED void SettlerAgent::AddSafety(float) {}
AWAITED std::string SettlerAgent::ComfortStatus() const { return {}; }
AWAITED std::string SettlerAgent::SocialStatus() const { return {}; }
AWAITED std::string SettlerAgent::SafetyStatus() const { return {}; }
AWAITED std::string SettlerAgent::WarmthStatus() const { return {}; }
AWAITED std::string SettlerAgent::LifeQualitySummary() const { return {}; }
AWAITED std::string SettlerAgent::HealthCondition() const { return {}; }
AWAITED float SettlerAgent::MemoryMoodModifier() const { return {}; }
AWAITED std::string SettlerAgent::RecentMemoryMoodReason() const { return {}; }
AWAITED float SettlerAgent::MoodScore() const { return {}; }
AWAITED std::string SettlerAgent::MoodName() const { return {}; }
AWAITED std::string SettlerAgent::MoodReasonSummary() const { return {}; }
AWAITED bool SettlerAgent::HasIllnessProtection() const { return {}; }
AWAITED int SettlerAgent::IllnessProtectionRemainingSeconds() const { return {}; }
AWAITED std::string SettlerAgent::IllnessName() const { return {}; }
AWAITED bool SettlerAgent::StartIllness(IllnessKind, float, bool) { return {}; }
AWAITED void SettlerAgent::RestoreHealth(float) {}
AWAITED bool SettlerAgent::ApplyClinicTreatment(std::string&) { return {}; }
AWAITED float SettlerAgent::ReceiveSupportedRest() { return {}; }
AWAITED void SettlerAgent::RecordMealExperience(const MealExperience&) {}
AWAITED std::string SettlerAgent::LatestMemoryTitle() const { return {}; }
AWAITED std::string SettlerAgent::LatestMemorySummary() const { return {}; }
AWAITED std::string SettlerAgent::LastMealSummary() const { return {}; }
AWAITED std::string SettlerAgent::PreferenceSummary() const { return {}; }
AWAITED int SettlerAgent::MealPreferenceIndex() const { return {}; }
AWAITED bool SettlerAgent::CanJoinAmbientSocial() const { return {}; }
AWAITED void SettlerAgent::SetSocialPartner(const std::string&) {}
AWAITED bool SettlerAgent::CanPerformFamilyCare() const { return {}; }
AWAITED bool SettlerAgent::BeginFamilyCare(const std::string&, const std::string&, const std::string&,
                                           const std::string&, float, int, std::string&)
{
    return {};
}
AWAITED const std::string& SettlerAgent::TraitName() const
{
    static const std::remove_cvref_t<const std::string&> none{};
    return none;
}
AWAITED const std::string& SettlerAgent::TraitBonus() const
{
    static const std::remove_cvref_t<const std::string&> none{};
    return none;
}
AWAITED int SettlerAgent::SpecialtyFromSeed(int) { return {}; }
AWAITED std::string SettlerAgent::TraitNameFor(int) { return {}; }
AWAITED std::string SettlerAgent::TraitBonusFor(int) { return {}; }
AWAITED int SettlerAgent::ExperienceToNextLevel() const { return {}; }
AWAITED void SettlerAgent::AddExperience(int) {}
AWAITED bool SettlerAgent::TryUpgradePerk(SettlerPerkKind, std::string&) { return {}; }
AWAITED int SettlerAgent::PerkRank(SettlerPerkKind) const { return {}; }
AWAITED std::string SettlerAgent::PerkName(SettlerPerkKind) { return {}; }
AWAITED bool SettlerAgent::TryToggleHuntingBow(std::string&) { return {}; }
AWAITED bool SettlerAgent::TryToggleIronSword(std::string&) { return {}; }
AWAITED bool SettlerAgent::TryTogglePaddedArmor(std::string&) { return {}; }
AWAITED std::string SettlerAgent::WeaponName() const { return {}; }
AWAITED std::string SettlerAgent::LoadoutSummary() const { return {}; }
AWAITED bool SettlerAgent::TryRename(const std::string&, std::string&) { return {}; }
AWAITED bool SettlerAgent::TryNormalizeResidentName(const std::string&, std::string&, std::string&) { return {}; }
AWAITED std::string SettlerAgent::LineageSummary() const { return {}; }
AWAITED std::string SettlerAgent::AppearanceSummary() const { return {}; }
AWAITED std::string SettlerAgent::PortraitIdentitySummary() const { return {}; }
AWAITED void SettlerAgent::SetWorkFocus(SettlerWorkFocus) {}
AWAITED int SettlerAgent::ScheduleSlotForTime(float) { return {}; }
AWAITED int SettlerAgent::CurrentScheduleSlot() const { return {}; }
AWAITED ResidentScheduleMode SettlerAgent::GetScheduleBlock(int) const { return {}; }
AWAITED std::string SettlerAgent::CurrentScheduleSummary() const { return {}; }
AWAITED std::string SettlerAgent::ScheduleSlotLabel(int) { return {}; }
AWAITED std::string SettlerAgent::ScheduleModeName(ResidentScheduleMode) { return {}; }
AWAITED std::string SettlerAgent::JobName(ResidentJobKind) { return {}; }
AWAITED std::string SettlerAgent::PriorityName(int) { return {}; }
AWAITED int SettlerAgent::GetJobPriority(ResidentJobKind) const { return {}; }
AWAITED void SettlerAgent::CycleScheduleBlock(int) {}
AWAITED void SettlerAgent::CycleJobPriority(ResidentJobKind) {}
AWAITED void SettlerAgent::ApplyRoutineTemplate(ResidentRoutineTemplate) {}
AWAITED bool SettlerAgent::IsOnExpedition() const { return {}; }
AWAITED bool SettlerAgent::CanAcceptRoutineWorkOrder() const { return {}; }
AWAITED bool SettlerAgent::CanAcceptHuntOrder() const { return {}; }
AWAITED std::string SettlerAgent::UnsafeWorkReason(bool) const { return {}; }
AWAITED bool SettlerAgent::CanRequestShelterWarmthRest() const { return {}; }
AWAITED std::string SettlerAgent::PresentedActivity() const { return {}; }
AWAITED bool SettlerAgent::HasCombatTarget() const { return {}; }
AWAITED WildlifeAgent* SettlerAgent::ActiveHuntTarget() const { return {}; }
AWAITED bool SettlerAgent::IsFieldDressing() const { return {}; }
AWAITED bool SettlerAgent::IsReturningGame() const { return {}; }
AWAITED bool SettlerAgent::IsReturningCrop() const { return {}; }
AWAITED bool SettlerAgent::IsReturningResource() const { return {}; }
AWAITED bool SettlerAgent::IsBuildingRoof() const { return {}; }
AWAITED bool SettlerAgent::IsResearchClaimActive() const { return {}; }
AWAITED PlacedBuilding* SettlerAgent::ConstructionTarget() const { return {}; }
AWAITED ResourceNode* SettlerAgent::GatherTarget() const { return {}; }
AWAITED bool SettlerAgent::ShouldPresentFullStorageIdle() const { return {}; }
AWAITED float SettlerAgent::GetWorkPace() const { return 1; }
AWAITED std::string SettlerAgent::CarriedGameName() const { return {}; }
AWAITED std::string SettlerAgent::CarriedResourceSummary() const { return {}; }
AWAITED bool SettlerAgent::HasBlockedResourceDelivery() const { return {}; }
AWAITED std::string SettlerAgent::ResourceDeliveryFailureText() const { return {}; }
AWAITED std::string SettlerAgent::GameDeliveryFailureText() const { return {}; }
AWAITED bool SettlerAgent::TryDefendAgainst(RaiderAgent*, std::string&) { return {}; }
AWAITED bool SettlerAgent::TryRequestShelterWarmthRest(std::string&) { return {}; }
AWAITED bool SettlerAgent::CanReachWildlife(const WildlifeAgent*, WorldTile*&) const { return {}; }
AWAITED void SettlerAgent::TakeDamage(float, WildlifeAgent*) {}
AWAITED void SettlerAgent::TakeRaiderDamage(float, RaiderAgent*) {}
AWAITED void SettlerAgent::SetOnExpedition(bool) {}
AWAITED void SettlerAgent::SetCaptured(const std::string&, std::int64_t) {}
AWAITED void SettlerAgent::ReleaseFromCapture(const Vector3&, const std::string&) {}
AWAITED std::string SettlerAgent::CapturedByFactionName() const { return {}; }
AWAITED void SettlerAgent::SetHomeAssignment(const std::string&, int) {}
AWAITED void SettlerAgent::ClearHomeAssignment() {}
AWAITED Vector3 SettlerAgent::StatusLabelAnchor() const { return {}; }
AWAITED Vector3 SettlerAgent::SleepVisualOffsetLocal() const { return {}; }
AWAITED SettlerVisualRig* SettlerAgent::VisualRig() const { return {}; }
AWAITED void SettlerAgent::SetSelected(bool) {}
AWAITED bool SettlerAgent::IsSelected() const { return {}; }
AWAITED bool SettlerAgent::IsFocusedInspectionActive() const { return {}; }
AWAITED void SettlerAgent::SetWeaponReadiedPresentation(bool) {}
AWAITED bool SettlerAgent::IsTraversingPath() const { return {}; }
AWAITED bool SettlerAgent::IsAttackPresentationActive() const { return {}; }
AWAITED float SettlerAgent::NaturalHarvestCycleProgress() const { return {}; }
AWAITED float SettlerAgent::NaturalHarvestImpactAge() const { return {}; }
AWAITED void SettlerAgent::UpdateNeeds() {}
AWAITED void SettlerAgent::UpdateLifeQuality(bool, bool, RoofCoverageKind, float) {}
AWAITED void SettlerAgent::UpdateIllness() {}
AWAITED void SettlerAgent::ApplyBeginnerSurvivalFloors() {}
AWAITED bool SettlerAgent::TryApplyScheduledBlock(ResidentScheduleMode, int) { return {}; }
AWAITED bool SettlerAgent::TryStartGuidedShelterConstruction() { return {}; }
AWAITED void SettlerAgent::CancelCurrentWork() {}
AWAITED void SettlerAgent::ReplacePersistentDutyAfterAcceptedDirectOrder() {}
AWAITED bool SettlerAgent::TryBeginRest(bool, int, bool) { return {}; }
AWAITED void SettlerAgent::StartHappinessBreak(bool) {}
AWAITED bool SettlerAgent::TryBeginWarmup() { return {}; }
AWAITED bool SettlerAgent::TryMoveTo(WorldTile*, std::string&) { return {}; }
AWAITED void SettlerAgent::MoveAlongPath(const char*) {}
AWAITED bool SettlerAgent::FaceResource(const ResourceNode&) { return {}; }
AWAITED void SettlerAgent::ApplyResidentSeparation() {}
AWAITED Vector3 SettlerAgent::CalculateResidentSeparationVelocity() const { return {}; }
AWAITED void SettlerAgent::ConformToTerrainSurface() {}
AWAITED bool SettlerAgent::TryStartPlannedWork() { return {}; }
AWAITED void SettlerAgent::TryStartFocusedJob() {}
AWAITED bool SettlerAgent::TryClaimJob() { return {}; }
AWAITED bool SettlerAgent::TryStartConstruction() { return {}; }
AWAITED bool SettlerAgent::TryStartRoofConstruction() { return {}; }
AWAITED bool SettlerAgent::TryStartCarcassHarvest() { return {}; }
AWAITED bool SettlerAgent::TryStartFarmWork() { return {}; }
AWAITED bool SettlerAgent::TryStartWorkshopWork() { return {}; }
AWAITED bool SettlerAgent::TryStartResearchWork() { return {}; }
AWAITED bool SettlerAgent::TryStartKitchenWork() { return {}; }
AWAITED bool SettlerAgent::TryStartWellWork() { return {}; }
AWAITED bool SettlerAgent::TryStartExtractionWork(ResourceKind) { return {}; }
AWAITED bool SettlerAgent::TryStartPriorityResource(ResourceKind) { return {}; }
AWAITED bool SettlerAgent::TryStartPriorityHunt(int) { return {}; }
AWAITED bool SettlerAgent::TryAssignResource(ResourceNode*, std::string&) { return {}; }
AWAITED bool SettlerAgent::CanBeginStoredResourceWork(ResourceKind, std::string&) const { return {}; }
AWAITED bool SettlerAgent::CanBeginNonHostileHunt(std::string&) const { return {}; }
AWAITED bool SettlerAgent::TryFindReachableWildlifeTile(const Vector3&, WorldTile*&) const { return {}; }
AWAITED bool SettlerAgent::BeginJob(GatherJob*) { return {}; }
AWAITED bool SettlerAgent::BeginConstruction(PlacedBuilding*) { return {}; }
AWAITED bool SettlerAgent::BeginRoofConstruction(int) { return {}; }
AWAITED bool SettlerAgent::BeginCarcassHarvest(WildlifeCarcass*) { return {}; }
AWAITED bool SettlerAgent::BeginFarmWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::BeginWorkshopWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::BeginResearchWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::BeginKitchenWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::BeginExtractionWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::BeginWellWork(PlacedBuilding*, WorldTile*) { return {}; }
AWAITED bool SettlerAgent::IsResourceWorkSpotValid() const { return {}; }
AWAITED bool SettlerAgent::IsAtResourceWorkSpot() const { return {}; }
AWAITED void SettlerAgent::Gather() {}
AWAITED void SettlerAgent::UpdateConstruction() {}
AWAITED void SettlerAgent::UpdateRoofConstruction() {}
AWAITED void SettlerAgent::UpdateFarmWork() {}
AWAITED void SettlerAgent::UpdateWorkshopWork() {}
AWAITED void SettlerAgent::UpdateResearchWork() {}
AWAITED void SettlerAgent::UpdateKitchenWork() {}
AWAITED void SettlerAgent::UpdateExtractionWork() {}
AWAITED void SettlerAgent::UpdateWellWork() {}
AWAITED void SettlerAgent::UpdateCombat() {}
AWAITED void SettlerAgent::UpdateRaiderCombat() {}
AWAITED void SettlerAgent::UpdateCarcassHarvest() {}
AWAITED bool SettlerAgent::BeginResourceDelivery() { return {}; }
AWAITED void SettlerAgent::UpdateResourceDelivery() {}
AWAITED bool SettlerAgent::BeginGameDelivery() { return {}; }
AWAITED void SettlerAgent::UpdateGameDelivery() {}
AWAITED void SettlerAgent::BeginFarmHarvestDelivery(int, const std::string&) {}
AWAITED void SettlerAgent::ConfigureTrait(int) {}
AWAITED void SettlerAgent::RefreshSocialBondMultiplier() {}
AWAITED float SettlerAgent::WeaponDamage() const { return {}; }
AWAITED float SettlerAgent::WeaponAttackRange() const { return {}; }
AWAITED float SettlerAgent::WeaponAttackCooldown() const { return {}; }
AWAITED void SettlerAgent::CreateVisual() {}
AWAITED void SettlerAgent::RefreshEquipmentVisuals() {}
AWAITED void SettlerAgent::RefreshNameLabel() {}
AWAITED void SettlerAgent::RefreshSelectedActivityVisual(bool) {}
AWAITED void SettlerAgent::RefreshHealthVisual(bool) {}
AWAITED void SettlerAgent::RefreshWorldStatusVisibility(bool) {}
AWAITED void SettlerAgent::RefreshIllnessVisual() {}
}
