#include "engine/core/Time.h"
#include "game/appearance/tools/CarriedProps.h"

#include <algorithm>

namespace Vantreth
{
void SettlerVisualRig::OnUpdate() {}

void SettlerVisualRig::SetSelected(bool selected)
{
    fields->inspectionSelected = selected;
    if (!selected) EndFocusedInspection();
    if (SceneObject* ring = fields->selectionRing) ring->SetActive(selected);
}

void SettlerVisualRig::BeginFocusedInspection(double seconds)
{
    fields->focusedInspectionUntil = Time::Unscaled() + std::max(seconds, 0.0);
}

void SettlerVisualRig::EndFocusedInspection() { fields->focusedInspectionUntil = 0; }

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
    if (!fields->externalCombatant) return;
    fields->externalAttackUntil = std::max(fields->externalAttackUntil, Time::Scaled() + std::max(seconds, 0.18));
}
}
