#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerGathering.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/world/RoofRoomSystem.h"

#include <algorithm>

// Words for how a resident feels and who it is, and where it is seen.
namespace Vantreth
{
namespace
{
// The first row whose value is reached.
struct Word
{
    float From;
    const char* Text;
};
template <std::size_t Count>
const char* WordFor(float value, const Word (&words)[Count])
{
    for (const Word& word : words)
        if (value >= word.From) return word.Text;
    return words[Count - 1].Text;
}

constexpr Word ComfortWords[] = {
    {82, "At home"}, {62, "Comfortable"}, {40, "Bare necessities"}, {20, "Uncomfortable"}, {0, "Miserable"}};
constexpr Word SocialWords[] = {
    {82, "Connected"}, {60, "Socially steady"}, {38, "Needs company"}, {18, "Lonely"}, {0, "Isolated"}};
constexpr Word SafetyWords[] = {{82, "Secure"}, {60, "Protected"}, {38, "Watchful"}, {18, "Afraid"}, {0, "Terrified"}};
constexpr Word WarmthWords[] = {{78, "Cozy"}, {55, "Comfortable"}, {35, "Chilly"}, {16, "Cold"}, {0, "Freezing"}};
constexpr Word MoodWords[] = {{85, "Inspired"}, {68, "Content"}, {48, "Uneasy"}, {28, "Distressed"}, {0, "Miserable"}};
}

// ---- How it feels

std::string SettlerAgent::ComfortStatus() const { return WordFor(Comfort(), ComfortWords); }
std::string SettlerAgent::SocialStatus() const { return WordFor(SocialNeed(), SocialWords); }
std::string SettlerAgent::SafetyStatus() const { return WordFor(Safety(), SafetyWords); }
std::string SettlerAgent::WarmthStatus() const { return WordFor(Record.Warmth, WarmthWords); }
std::string SettlerAgent::MoodName() const { return WordFor(MoodScore(), MoodWords); }

std::string SettlerAgent::LifeQualitySummary() const
{
    return Fill("Comfort {0}% {1}  -  Social {2}% {3}  -  Safety {4}% {5}", RoundToInt(Comfort()), ComfortStatus(),
                RoundToInt(SocialNeed()), SocialStatus(), RoundToInt(Safety()), SafetyStatus());
}

std::string SettlerAgent::HealthCondition() const
{
    if (Record.Health <= 20) return "Critical injuries";
    if (Record.Health <= PoorHealth) return "Serious injuries";
    if (!IsIll())
        return Record.Health < 70       ? "Recovering from injuries"
               : HasIllnessProtection() ? "Healthy - clinic protected"
                                        : "Healthy";
    return (Record.IllnessSeverity < 35   ? "Mild "
            : Record.IllnessSeverity < 70 ? "Sick - "
                                          : "Severe ") +
           IllnessName();
}

bool SettlerAgent::NeedsMedicalCare() const
{
    return Record.Health <= PoorHealth || (IsIll() && Record.IllnessSeverity >= 45);
}

bool SettlerAgent::HasIllnessProtection() const { return IllnessProtectionRemainingSeconds() > 0; }

int SettlerAgent::IllnessProtectionRemainingSeconds() const
{
    const std::int64_t left = CappedTimeDifference(Record.IllnessProtectionEndsUnix, Time::Utc());
    // A longer one comes from a clock that was set back since, and is over.
    return IsIll() || left > ClinicProtectionSeconds ? 0 : static_cast<int>(std::max<std::int64_t>(0, left));
}

std::string SettlerAgent::IllnessName() const
{
    constexpr const char* Names[] = {"Healthy", "Exposure Chill", "Fever", "Wound Infection"};
    return RowOf(Names, Record.Illness);
}

float SettlerAgent::MoodScore() const
{
    const SettlerSaveData& own = Record;
    float score = 0.24f * own.Happiness + 0.12f * own.Health + 0.11f * own.Hunger + 0.11f * own.Thirst +
                  0.08f * own.Energy + 0.07f * own.Warmth + 0.05f * own.Trust + 0.08f * own.Comfort +
                  0.07f * own.SocialNeed + 0.07f * own.Safety + MemoryMoodModifier();
    if (const VantrethGame* game = state->Game)
    {
        if (game->Relationships) score += game->Relationships->GetConnectionMoodModifier(*this);
        if (game->Residents->IsResidentHoused(this)) score += 2;
        if (game->RoofRooms && game->RoofRooms->IsEnclosedAt(SelectionPresentationWorldPosition())) score += 3;
    }
    if (IsIll()) score -= 5 + 17 * Clamp01(own.IllnessSeverity / 100);
    return std::clamp(score, 0.0f, 100.0f);
}

std::string SettlerAgent::MoodReasonSummary() const
{
    const VantrethGame* game = state->Game;
    std::vector<std::string> reasons;
    if (IsIll()) reasons.push_back(HealthCondition());
    if (game && !game->Residents->IsResidentHoused(this)) reasons.emplace_back("no shelter bed");
    const struct
    {
        float Need;
        float Below;
        const char* Reason;
    } lacks[] = {
        {Record.Warmth, 45, "cold"},           {Record.Thirst, 38, "thirsty"},      {Record.Hunger, 38, "hungry"},
        {Record.Energy, 35, "exhausted"},      {Record.Safety, 34, "feels unsafe"}, {Record.SocialNeed, 34, "lonely"},
        {Record.Comfort, 34, "uncomfortable"},
    };
    for (const auto& lack : lacks)
        if (lack.Need < lack.Below) reasons.emplace_back(lack.Reason);

    if (reasons.size() > 1) return reasons[0] + " and " + reasons[1];
    if (!reasons.empty()) return reasons[0];
    if (std::string memory = RecentMemoryMoodReason(); !memory.empty()) return memory;
    if (game && game->Relationships)
        if (std::string company = game->Relationships->GetConnectionMoodReason(*this); !IsBlank(company))
            return company;
    return Record.Happiness >= 85 ? "high spirits" : "needs are steady";
}

// ---- Who it is

std::string SettlerAgent::LineageSummary() const
{
    if (Generation() <= 0) return "Founding generation";
    const auto nameOf = [this](const std::string& parentId) -> std::string {
        if (IsBlank(parentId)) return "the colony";
        if (const VantrethGame* game = state->Game)
            for (const Handle<SettlerAgent>& resident : game->Settlers())
                if (resident && resident->SettlerId() == parentId) return resident->DisplayName();
        return parentId == "ada" ? "Ada" : parentId == "rowan" ? "Rowan" : "the colony";
    };
    return Fill("Generation {0}  -  child of {1} and {2}", Generation(), nameOf(Record.ParentOneId),
                nameOf(Record.ParentTwoId));
}

std::string SettlerAgent::AppearanceSummary() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->AppearanceSummary() : "A distinct frontier look";
}

std::string SettlerAgent::PortraitIdentitySummary() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->PortraitIdentitySummary() : "Unique frontier resident";
}

// ---- Where it is seen

bool SettlerAgent::IsSleeping() const { return state->Pause.Is == ResidentPause::Kind::Sleep && state->Pause.IsOn(); }

bool SettlerAgent::IsSleepingInAssignedShelter() const { return IsSleeping() && !state->Bed.IsBedroll; }

Vector3 SettlerAgent::SelectionPresentationWorldPosition() const
{
    return Object().Position() + (IsSleeping() ? state->Bed.BodyOffset : Vector3(0));
}

Vector3 SettlerAgent::InteractionPresentationWorldPosition() const
{
    const SettlerVisualRig* rig = VisualRig();
    return rig ? rig->InteractionWorldPosition() : SelectionPresentationWorldPosition();
}

bool SettlerAgent::IsTraversingPath() const
{
    return state->Way.IsUnderWay() && Time::Scale() > 0 && !IsOnExpedition() && !IsSleeping();
}

bool SettlerAgent::IsAttackPresentationActive() const { return Time::Scaled() < state->CombatAttackPresentationUntil; }

float SettlerAgent::NaturalHarvestCycleProgress() const
{
    const Activity& activity = state->CurrentActivity;
    const bool isWorking = (activity.Is == Doing::Chopping || activity.Is == Doing::Mining) && !activity.IsOnTheWay;
    if (!GatherTarget() || !isWorking) return 0;
    return Clamp01(state->GatherTimer / GatherDuration);
}

float SettlerAgent::NaturalHarvestImpactAge() const
{
    return static_cast<float>(std::max(0.0, Time::Scaled() - state->LastNaturalHarvestImpactAt));
}
}
