#include "game/appearance/SettlerPresentation.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Rotation.h"
#include "game/appearance/DoingLooks.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/appearance/plates/ResidentStatusLabel.h"
#include "game/appearance/tools/PropAttachment.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/SettlerState.h"

#include <cmath>

// What is seen of a resident: its body, the equipment that it owns and the plate above its head.
namespace Vantreth
{
namespace
{
constexpr double SelectedActivitySeconds = 0.12;

// Only one resident is selected at a time.
Handle<SettlerAgent> selectedResident;

SceneObject& StowWeapon(const char* name, SceneObject& model, const Vector3& place, float tilt, const char* path,
                        const char* visual, float length)
{
    SceneObject& weapon = CreatePivot(name, model, place);
    // Flat on the back.
    weapon.SetLocalRotation(FromEuler(0, 0, tilt) * FromEuler(0, 90, 0));
    AttachImportedEquipmentProp(weapon, path, visual, length, 0.5f);
    return weapon;
}

// A padded vest over whatever it wears; it breathes with the chest.
SceneObject& CreateArmor(SceneObject& torso)
{
    SceneObject& armor = CreatePivot("Padded Armor", torso, Vector3(0));
    CreatePart("Chest Guard", armor, BodyMeshes::HumanTorso(), {0, 0.05f, 0}, {1.08f, 0.82f, 1.12f},
               VantrethPalette::Material("SettlerPaddedArmor", Hex("755941")));
    Material& leather = VantrethPalette::Material("SettlerArmorBand", Hex("B7905E"));
    // Each lies close around the vest at its height.
    for (const Vector3& band : {Vector3(0.765f, -0.18f, 0.885f), {0.85f, 0.03f, 0.965f}, {1.0f, 0.24f, 1.07f}})
        CreatePart("Armor Band", armor, BodyMeshes::FittedWaistband(), {0, band.y, 0}, {band.x, 0.05f, band.z},
                   leather);
    return armor;
}

void CreateEquipment(const SettlerAgent& resident, SettlerState& state)
{
    const SettlerVisualRig::Fields& figure = resident.VisualRig()->Inside();
    const float depth = figure.torsoBaseScale.z;
    const bool hasBackpack = SettlerLook::Of(resident.AppearanceSeed(), FamilyLifeStage::Adult).Accessory == 2;
    // Close to a vest, or to the backpack.
    const Vector3 back(0, figure.hipHeight + 0.6f * figure.torsoHeight, -(hasBackpack ? 0.87f : 0.5f) * depth - 0.016f);
    state.StowedBow = &StowWeapon("Hunting Bow", *figure.modelRoot, back, -35,
                                  "Settlers/Tools/ModularWeapons/Bow_Wooden", "Stowed Textured Hunting Bow", 0.72f);
    state.StowedSword = &StowWeapon("Iron Sword", *figure.modelRoot, back - Vector3(0, 0, 0.008f), 35,
                                    "Settlers/Tools/ModularWeapons/Sword", "Stowed Textured Iron Sword", 0.68f);
    state.Armor = &CreateArmor(*figure.torso);
}

// While somebody else is looked at from near, only those in danger keep their plates.
bool ShouldShowWorldStatusOverlay(const SettlerAgent& resident, bool hasUrgentHealth)
{
    constexpr float NearZoom = 4.2f;
    if (resident.IsFocusedInspectionActive()) return false;
    if (!selectedResident || resident.IsSelected() || hasUrgentHealth) return true;
    const Camera* const camera = Camera::Main();
    return !camera || !std::isfinite(camera->Size) || camera->Size > NearZoom;
}
}

SettlerPresentation::SettlerPresentation(SettlerAgent& resident) : resident(resident), state(SettlerState::Of(resident))
{}

void SettlerPresentation::CreateVisual()
{
    resident.Object().Add<SettlerVisualRig>().Configure(&resident, resident.AppearanceSeed());
    CreateEquipment(resident, state);
    RefreshEquipmentVisuals();

    ResidentStatusLabel& label =
        SceneObject::Create("Resident Status Label", &resident.Object()).Add<ResidentStatusLabel>();
    label.Configure(resident);
    state.StatusLabel = &label;
    RefreshHealthVisual(true);
    RefreshIllnessVisual();
}

SettlerVisualRig* SettlerAgent::VisualRig() const { return Object().Get<SettlerVisualRig>(); }

// ---- Equipment

void SettlerPresentation::RefreshEquipmentVisuals()
{
    resident.SetWeaponReadiedPresentation(false);
    if (SceneObject* const armor = state.Armor) armor->SetActive(resident.HasPaddedArmor());
}

void SettlerAgent::SetWeaponReadiedPresentation(bool readied)
{
    if (SceneObject* const bow = state->StowedBow) bow->SetActive(HasHuntingBow() && !readied);
    if (SceneObject* const sword = state->StowedSword) sword->SetActive(HasIronSword() && !readied);
}

// ---- The player's attention

bool SettlerAgent::IsSelected() const { return state->IsSelected; }

void SettlerAgent::SetSelected(bool selected)
{
    state->IsSelected = selected;
    if (selected) selectedResident = this;
    else if (selectedResident == this) selectedResident = nullptr;
    if (SettlerVisualRig* const rig = VisualRig()) rig->SetSelected(selected);
    if (ResidentStatusLabel* const label = state->StatusLabel) label->Plate.SetSelected(selected);
    SettlerPresentation presentation(*this);
    presentation.RefreshSelectedActivityVisual(true);
    presentation.RefreshHealthVisual(true);
    presentation.RefreshWorldStatusVisibility();
    presentation.RefreshIllnessVisual();
}

void SettlerAgent::BeginVisualInspection(double seconds)
{
    if (SettlerVisualRig* const rig = VisualRig()) rig->BeginFocusedInspection(seconds);
    SettlerPresentation(*this).RefreshWorldStatusVisibility();
}

void SettlerAgent::EndVisualInspection()
{
    if (SettlerVisualRig* const rig = VisualRig()) rig->EndFocusedInspection();
    SettlerPresentation(*this).RefreshWorldStatusVisibility();
}

bool SettlerAgent::IsFocusedInspectionActive() const
{
    const SettlerVisualRig* const rig = VisualRig();
    return rig && rig->IsFocusedInspectionActive();
}

// ---- The plate

void SettlerPresentation::RefreshNameLabel()
{
    if (ResidentStatusLabel* const label = state.StatusLabel) label->Plate.SetName(resident.DisplayName());
}

void SettlerPresentation::RefreshSelectedActivityVisual(bool force)
{
    ResidentStatusLabel* const label = state.StatusLabel;
    if (!label || !resident.IsSelected()) return;
    if (!force && Time::Unscaled() < state.NextSelectedActivityRefresh) return;
    state.NextSelectedActivityRefresh = Time::Unscaled() + SelectedActivitySeconds;
    label->Plate.ShowActivity(PlateOf(resident.WhatItShows()));
}

void SettlerPresentation::RefreshHealthVisual(bool force)
{
    constexpr float Unhurt = 99.5f;
    if (ResidentStatusLabel* const label = state.StatusLabel)
        label->Plate.ShowHealth(resident.Health(),
                                resident.IsSelected() || resident.IsIll() || resident.Health() < Unhurt, force);
}

void SettlerPresentation::RefreshIllnessVisual()
{
    if (ResidentStatusLabel* const label = state.StatusLabel)
        label->Plate.ShowIllness(resident.IsIll() && !resident.IsSelected());
}

void SettlerPresentation::RefreshWorldStatusVisibility()
{
    constexpr float UrgentHealth = 30;
    if (ResidentStatusLabel* const label = state.StatusLabel)
        label->Object().SetActive(
            ShouldShowWorldStatusOverlay(resident, resident.IsIll() || resident.Health() < UrgentHealth));
}
}
