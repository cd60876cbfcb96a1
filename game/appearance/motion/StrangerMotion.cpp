#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/motion/AnimationChoice.h"
#include "game/appearance/motion/Figures.h"
#include "game/appearance/motion/LivingFace.h"
#include "game/appearance/motion/Portrait.h"
#include "game/appearance/tools/CarriedProps.h"
#include "game/society/family/YoungResidentAgent.h"

#include <algorithm>
#include <cmath>

// Figures without a resident: others tell what they do.
namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

namespace
{
constexpr double StrikeSeconds = 0.72;

float Wave(double angle) { return static_cast<float>(std::sin(angle)); }

void Finish(Fields& fields, const FigureClock& clock, bool isWalking, float breath, float pace)
{
    PlaceOnGround(fields);
    Breathe(fields, clock.Phase, breath, pace);
    UpdateContactShadow(fields, clock, isWalking, false);
}

// Whatever the arm does, the point looks ahead: over the shoulder of whoever carries it, and level in a fight.
void AimSpear(const Fields& fields, bool strikes, float seconds)
{
    const float aside = strikes ? -Poses::SpearTurn : 4, above = fields.lean + (strikes ? 3 : 38);
    const Vector3 ahead = FromEuler(-above, aside, 0) * Vector3(0, 0, 1);
    const Quaternion hand = fields.rightArm->LocalRotation() * fields.rightElbow->LocalRotation();
    Ease(fields.spearTool, glm::conjugate(hand) * FromTo({0, 1, 0}, ahead), 1 - std::exp(-18 * seconds));
}

bool IsFocused(const Fields& fields) { return Time::Unscaled() < fields.focusedInspectionUntil; }
}

void UpdateStranger(Fields& fields)
{
    const FigureClock clock(fields);
    const bool travels = FollowObject(fields);
    const bool strikes = fields.externalCombatant && Time::Scaled() < fields.externalAttackUntil;
    const bool walks = travels && fields.externalMoving && !strikes;

    Stance stance;
    stance.IsCalm = !fields.externalCombatant && !walks;
    stance.InPortrait = stance.IsCalm && IsFocused(fields);
    const float strike = 1 - Clamp01(static_cast<float>((fields.externalAttackUntil - Time::Scaled()) / StrikeSeconds));
    stance.Pose = stance.InPortrait ? PortraitStance(fields, clock.RealPhase)
                  : strikes
                      ? Poses::Fighting(fields.externalWeaponStyle == 0 ? HeldWeapon::Sword : HeldWeapon::Spear, strike)
                  : walks ? StepPose(fields)
                          : Poses::Idle(clock.Phase);
    stance.Head = {1.2f * Wave(1.15 * clock.Phase) - 0.5f * fields.lean, 2 * Wave(0.7 * clock.Phase), 0};
    Settle(fields, clock, stance);
    if (fields.spearTool && fields.spearTool->IsActive()) AimSpear(fields, strikes, clock.Seconds);
    const SceneObject* const spear = fields.externalWeaponStyle == 1 && strikes ? fields.spearTool : nullptr;
    HoldWithBothHands(fields, spear, spear ? PlaceOnShaft(fields, *spear) : Vector3(0), clock.Seconds);
    Finish(fields, clock, walks, 0.008f, 2);
    ChooseAnimation(fields, {.IsMoving = walks, .Strikes = strikes});

    Mood mood;
    mood.InPortrait = stance.InPortrait;
    MoveFace(fields, clock, mood);
}

void UpdateChild(Fields& fields)
{
    const FigureClock clock(fields);
    const auto* const child = fields.modelRoot->Parent()->Get<YoungResidentAgent>();
    const bool walks = FollowObject(fields);
    const bool isToddler = fields.visualStage == FamilyLifeStage::Toddler;

    Stance stance;
    stance.IsCalm = !walks;
    stance.InPortrait = stance.IsCalm && IsFocused(fields);
    stance.Pose = stance.InPortrait ? PortraitStance(fields, clock.RealPhase)
                  : walks           ? StepPose(fields)
                                    : Poses::Idle(clock.Phase);
    // The smaller, the more there is to see.
    const float curiosity = isToddler ? 5.8f : fields.visualStage == FamilyLifeStage::Child ? 4.8f : 3.4f;
    stance.Head = {2.2f * Wave(1.4 * clock.Phase), curiosity * Wave(0.75 * clock.Phase), 0};
    Settle(fields, clock, stance);
    Finish(fields, clock, walks, 0.011f, 2.3f);
    ChooseAnimation(fields, {.IsMoving = walks});

    Mood mood;
    mood.IsWorried = child && child->IsDistressed();
    mood.IsCheerful = !child || child->IsContent();
    mood.InPortrait = stance.InPortrait;
    mood.BlinkPeriod = 4.1;
    mood.BlinkSeconds = 0.12;
    MoveFace(fields, clock, mood);
}

// ---- What their owners tell

void SettlerVisualRig::ConfigureExternalPresentation(bool combatant, int weaponStyle)
{
    fields->externalPresentation = true;
    fields->externalCombatant = combatant;
    fields->externalWeaponStyle = weaponStyle & 1;
    fields->externalMoving = false;
    fields->externalAttackUntil = 0;
    if (!combatant) return;
    BuildWeapons(*fields);
    fields->swordTool->SetActive(fields->externalWeaponStyle == 0);
    fields->shieldTool->SetActive(fields->externalWeaponStyle == 0);
    fields->spearTool->SetActive(fields->externalWeaponStyle == 1);
}

void SettlerVisualRig::SetExternalMovement(bool moving) { fields->externalMoving = moving; }

void SettlerVisualRig::TriggerExternalAttack(double seconds)
{
    constexpr double ShortestStrike = 0.18;
    if (!fields->externalCombatant) return;
    fields->externalAttackUntil =
        std::max(fields->externalAttackUntil, Time::Scaled() + std::max(seconds, ShortestStrike));
}
}
