#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerPresentation.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/residents/BedRest.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerLoads.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"

#include <algorithm>

// What others do for a resident, and to it: they feed and heal it, give it a home, take it along or carry it off.
namespace Vantreth
{
namespace
{
constexpr double FamilyCareSeconds = 6;

void Add(float& need, float amount) { need = std::clamp(need + amount, 0.0f, 100.0f); }
}

void SettlerAgent::AddTrust(float amount) { Add(Record.Trust, amount); }
void SettlerAgent::AddHappiness(float amount) { Add(Record.Happiness, amount); }
void SettlerAgent::AddHunger(float amount) { Add(Record.Hunger, amount); }
void SettlerAgent::AddEnergy(float amount) { Add(Record.Energy, amount); }
void SettlerAgent::AddThirst(float amount) { Add(Record.Thirst, amount); }
void SettlerAgent::AddComfort(float amount) { Add(Record.Comfort, amount); }
void SettlerAgent::AddSocialNeed(float amount) { Add(Record.SocialNeed, amount); }
void SettlerAgent::AddSafety(float amount) { Add(Record.Safety, amount); }

// ---- Health and illness

void SettlerAgent::RestoreHealth(float amount)
{
    Record.Health = std::clamp(Record.Health + std::max(0.0f, amount), 1.0f, 100.0f);
    SettlerPresentation(*this).RefreshHealthVisual(true);
    state->Game->RequestSave();
}

bool SettlerAgent::ApplyClinicTreatment(std::string& treatedCondition)
{
    treatedCondition.clear();
    if (!IsIll()) return false;
    treatedCondition = IllnessName();
    SettlerBody(*this).EndIllness(ClinicProtectionSeconds, 180);
    RecordMemory("Medicine and Care", "The Field Clinic cured the " + ToLower(treatedCondition) + ".", 8);
    state->Game->RequestSave();
    return true;
}

float SettlerAgent::ReceiveSupportedRest()
{
    if (!IsIll()) return 0;
    const float before = Record.IllnessSeverity;
    Record.IllnessSeverity = std::max(1.0f, before - (Record.Illness == IllnessKind::WoundInfection ? 10 : 18));
    RecordMemory("Supported Rest", "The colony made time for recovery from the " + ToLower(IllnessName()) + ".", 4);
    state->Game->RequestSave();
    return before - Record.IllnessSeverity;
}

bool SettlerAgent::StartIllness(IllnessKind illness, float severity, bool announce)
{
    if (illness == IllnessKind::None || IsIll()) return false;
    Record.Illness = illness;
    Record.IllnessSeverity = std::clamp(severity, 8.0f, 100.0f);
    Record.IllnessStartedUnix = Time::Utc();
    Record.IllnessProtectionEndsUnix = 0;
    SettlerPresentation(*this).RefreshIllnessVisual();
    state->Game->RequestSave();
    if (!announce) return true;

    VantrethGame& game = *state->Game;
    const std::string& name = DisplayName();
    const std::string condition = ToLower(IllnessName());
    const char* article = Record.Illness == IllnessKind::ExposureChill ? "an" : "a";
    RecordMemory("Fell Ill", IllnessName() + " interrupted the usual rhythm of colony life.", -8);
    game.Say(Fill("{0} is ill: {1}. Rest, warmth, food, and water help.", name, condition));
    if (game.Chronicle)
        game.Chronicle->Record(name + " Fell Ill",
                               Fill("{0} fell ill with {1} {2} and needs rest, warmth, clean water, or Clinic care.",
                                    name, article, condition),
                               ChronicleCategory::Community, true);
    return true;
}

std::string SendToBed(SettlerAgent& patient)
{
    SettlerState& state = SettlerState::Of(patient);
    state.IsSentToBed = true;
    state.IsRallied = false;
    const bool isAsleep = patient.IsSleeping();
    const bool isFighting = patient.HasCombatTarget() && !patient.ActiveHuntTarget();
    if (isFighting || (!isAsleep && CarriesDeliverableLoad(patient)))
    {
        state.EndPauses();
        ResidentHousingSystem* housing = state.Game->Housing;
        WorldTile* bedside = nullptr;
        bool isShelter = false;
        return Fill("{0} after {1}",
                    housing && housing->TryFindRestTile(patient, bedside, isShelter) ? "goes to bed" : "rests",
                    isFighting ? "the fight" : "storing " + LoadInWords(patient));
    }
    SettlerWorkplace(patient).DropEverythingForOrder();
    if (!SettlerBody(patient).RestAsPatient()) return "rests on the spot";
    return isAsleep ? "sleeps on" : "goes to bed";
}

bool KeepsToItsBed(const SettlerAgent& resident) { return SettlerState::Of(resident).KeepsToItsBed(); }

bool IsBoundForBed(const SettlerAgent& resident)
{
    const SettlerState& state = SettlerState::Of(resident);
    return state.IsSentToBed || resident.IsSleeping() || state.Way.Walk() == ResidentWay::Purpose::Bed;
}

// ---- Family, company, home

bool SettlerAgent::BeginFamilyCare(const Activity& activity, const std::string& memoryTitle,
                                   const std::string& memoryDetail, float happinessGain, int experienceGain,
                                   std::string& message)
{
    if (!CanPerformFamilyCare())
        return Refuse(message, "{0} must be safe, healthy, and free of carried supplies first.", DisplayName());

    SettlerWorkplace(*this).CancelCurrentWork();
    state->Begin(ResidentPause::Kind::FamilyCare, FamilyCareSeconds, activity);
    state->RoutineWaitsUntil = state->Pause.Until;
    AddHappiness(happinessGain);
    AddExperience(experienceGain);
    RecordMemory(IsBlank(memoryTitle) ? "Family Time" : memoryTitle, memoryDetail, RoundToInt(happinessGain));
    message = activity.Text + ".";
    state->Game->RequestSave();
    return true;
}

void SettlerAgent::SetSocialPartner(const std::string& settlerId)
{
    Record.SocialPartnerId = settlerId;
    if (state->Game) state->Game->RequestSave();
}

void SettlerAgent::SetHomeAssignment(const std::string& buildingId, int slotIndex)
{
    Record.HomeBuildingId = buildingId;
    Record.HomeSlotIndex = IsBlank(buildingId) ? -1 : std::max(0, slotIndex);
}

void SettlerAgent::ClearHomeAssignment() { SetHomeAssignment({}, -1); }

// ---- Away

void SettlerAgent::SetOnExpedition(bool away)
{
    state->IsOnExpedition = away;
    state->IsSentToBed = false;
    if (away)
    {
        SettlerWorkplace(*this).CancelCurrentWork();
        state->EndWalkOrder();
        SetSelected(false);
        state->Does(Doing::Other, "Away on expedition");
        Object().SetActive(false);
        return;
    }
    Object().SetActive(true);
    const SettlerWorkFocus duty = WorkFocus();
    if (duty == SettlerWorkFocus::None) state->GoesTo(Doing::Other, "Returning from expedition");
    else if (duty == SettlerWorkFocus::Farming) state->GoesTo(Doing::FarmingDuty, "Returning to farm duty");
    else state->GoesTo(OnDuty(duty), Fill("Returning to {0} duty", DutyName(duty)));
    state->NextJobCheck = 0;
}

void SettlerAgent::SetCaptured(const std::string& factionId, std::int64_t capturedUnix)
{
    if (Record.IsCaptured) return;
    state->IsOnExpedition = false;
    Record.IsCaptured = true;
    Record.CapturedByFactionId = factionId;
    Record.CapturedUnix = capturedUnix;
    SettlerWorkplace(*this).CancelCurrentWork();
    state->EndWalkOrder();
    SetSelected(false);
    state->Does(Doing::Other, "Captured by " + CapturedByFactionName());
    AddHappiness(-16);
    AddSafety(-30);
    RecordMemory("Taken From Home", "Captured during an attack by " + CapturedByFactionName() + ".", -18);
    Object().SetActive(false);
}

void SettlerAgent::ReleaseFromCapture(const Vector3& returnPosition, const std::string& factionName)
{
    Record.IsCaptured = false;
    Record.CapturedByFactionId.clear();
    Record.CapturedUnix = 0;
    Object().SetPosition(returnPosition);
    Object().SetActive(true);
    state->Does(Doing::Recovering, "Recovering after rescue");
    Record.Health = std::max(Record.Health, 38.0f);
    AddHappiness(10);
    AddSafety(18);
    RecordMemory("Brought Home", "The colony organized a rescue from " + factionName + ".", 20);
    SettlerPresentation(*this).RefreshHealthVisual(true);
    state->NextJobCheck = Time::Scaled() + 8;
}

std::string SettlerAgent::CapturedByFactionName() const
{
    const auto faction = RaiderFactionNames.Find(Record.CapturedByFactionId);
    return faction ? RaiderIncursionSystem::FactionName(*faction) : "an unknown faction";
}
}
