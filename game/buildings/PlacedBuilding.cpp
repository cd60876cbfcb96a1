/*
 * Keeps a building's record and its looks in step. Configure takes the record, puts its facing and
 * condition in order, adds shadow, collider and, for defenses, a damage marker, and then lets two
 * refreshes show the state. The getters clamp what the record holds and give neutral answers
 * without one, whereas MoveTo and SetCondition need a record. Whoever changes construction values
 * in the record has to call RefreshConstructionVisual afterwards, as nothing here watches them.
 */
#include "game/buildings/PlacedBuilding.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/ConstructionSite.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/Heights.h"
#include "game/world/WorldTile.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr float LowestCondition = 10;
}

// Both are defined here because the header only declares ConstructionSite, and the unique_ptr
// needs the full type to delete it.
PlacedBuilding::PlacedBuilding() = default;
PlacedBuilding::~PlacedBuilding() = default;

void PlacedBuilding::Configure(BuildingSystem&, std::shared_ptr<BuildingSaveData> data, WorldTile* tile)
{
    Data = std::move(data);
    Tile = tile;
    // Data has to be set first, since this also writes the normalized facing back into the record.
    ApplyFacing(Data->FacingQuarterTurns);
    // Written as a negation so that NaN, too, counts as missing and becomes 100, like zero and
    // negative values.
    if (!(Data->Condition > 0)) Data->Condition = 100;

    completedModel = Object().Child("Completed Model");
    if (completedModel) completedModel->SetLocalPosition({0, -Heights::BuildingDepth, 0});
    CreateContactShadow();
    Object().Add<BoxCollider>().Set({0, 0.48f, 0}, GetColliderSize(Kind()));
    // The marker must exist before RefreshConditionVisual, which does nothing without it.
    if (BuildingSystem::IsDefense(Kind())) CreateDamageMarker();

    RefreshConditionVisual();
    RefreshConstructionVisual();
}

// ---- Views of the record

BuildingKind PlacedBuilding::Kind() const { return Data ? Data->Kind : BuildingKind::Shelter; }

int PlacedBuilding::FacingQuarterTurns() const
{
    return Data ? BuildingSystem::NormalizeFacing(Data->FacingQuarterTurns) : 0;
}
const char* PlacedBuilding::FacingName() const { return BuildingSystem::FacingName(FacingQuarterTurns()); }

float PlacedBuilding::Condition() const { return Data ? std::clamp(Data->Condition, 0.0f, 100.0f) : 0; }

bool PlacedBuilding::IsComplete() const { return BuildingSystem::IsConstructionComplete(Data.get()); }

float PlacedBuilding::ConstructionProgress() const
{
    // A complete building answers 1 whatever progress its record holds.
    if (IsComplete()) return 1;
    return Data ? std::clamp(Data->ConstructionProgress, 0.0f, 1.0f) : 0;
}

int PlacedBuilding::DeliveredMaterials() const
{
    return Data ? CappedSum(Data->DeliveredWood, Data->DeliveredStone) : 0;
}
int PlacedBuilding::ReservedMaterials() const { return Data ? CappedSum(Data->ReservedWood, Data->ReservedStone) : 0; }
// ---- Its place

void PlacedBuilding::ApplyFacing(int quarterTurns)
{
    const int facing = BuildingSystem::NormalizeFacing(quarterTurns);
    if (Data) Data->FacingQuarterTurns = facing;
    Object().SetRotation(FromEuler(0, 90.0f * static_cast<float>(facing), 0));
}

void PlacedBuilding::MoveTo(WorldTile* destination, const Vector3& position, int facingQuarterTurns)
{
    Tile = destination;
    // The record keeps the tile and the offset from it: a building at x = 5.3 on a tile at 5
    // stores 0.3. Height is not recorded. The destination must not be null.
    const Vector3 offset = position - destination->Object().Position();
    Data->X = destination->Grid().X;
    Data->Z = destination->Grid().Z;
    Data->UsesFreePosition = true;
    Data->PositionOffsetX = offset.x;
    Data->PositionOffsetZ = offset.z;
    Object().SetPosition(position);
    ApplyFacing(facingQuarterTurns);
}

// ---- Condition

void PlacedBuilding::SetCondition(float condition)
{
    Data->Condition = std::clamp(condition, LowestCondition, 100.0f);
    RefreshConditionVisual();
}

bool PlacedBuilding::ApplyDamage(float amount)
{
    // Damage never brings a building below 10: at 15, a hit of 20 leaves 10, and the next one
    // returns false. NaN and amounts of zero or less are refused. Without a record Condition is 0,
    // so this also returns before SetCondition would use Data.
    if (!(amount > 0) || Condition() <= LowestCondition) return false;
    SetCondition(Condition() - amount);
    return true;
}

// ---- What is seen of it beside its model

void PlacedBuilding::CreateContactShadow()
{
    if (!completedModel) return;
    constexpr float aboveGround = 0.015f;
    // Wide enough to show around the building; a fire throws none around itself.
    const bool isFire = Kind() == BuildingKind::Hearth;
    const float spread = isFire ? 0.9f : 1.9f;
    const Vector2 footprint = GetFootprint(Kind());
    // As a child of the finished model the shadow disappears with it while the building is a
    // blueprint. A footprint of 1 by 1 gives 1.824 by 1.71, for a hearth 0.864 by 0.81, which
    // stays under it.
    VantrethVisualUtility::CreateSoftShadow(
        completedModel, {0, aboveGround, 0},
        spread * Vector2(std::max(0.42f, 0.96f * footprint.x), std::max(0.32f, 0.9f * footprint.y)),
        isFire ? 0 : GetColliderSize(Kind()).y);
}

void PlacedBuilding::SetSelected(bool selected)
{
    // The ring is made at the first selection and only switched from then on, so buildings that
    // are never selected have none.
    if (selected && !selectionRing)
    {
        constexpr float margin = 0.25f;
        const Vector2 footprint = GetFootprint(Kind());
        MeshRenderer& ring = MeshRenderer::Create("BuildingSelection", &Object(), Mesh::Cylinder(),
                                                  VantrethPalette::Material("SelectedBuilding", VantrethPalette::Gold));
        ring.Object().SetLocal({0, -0.12f, 0}, FromEuler(0, 0, 0),
                               {footprint.x + margin, 0.012f, footprint.y + margin});
        selectionRing = &ring.Object();
    }
    if (selectionRing) selectionRing->SetActive(selected);
}

void PlacedBuilding::CreateDamageMarker()
{
    // On a tower it lies across the top of the roof, which would hide it anywhere else.
    const float height = Kind() == BuildingKind::GuardTower ? 1.76f : Kind() == BuildingKind::SpikeTrap ? 0.28f : 0.72f;
    damageMarker = &SceneObject::Create("DefenseDamageMarker", &Object());
    // Lowered by the same depth as the finished model, so the heights above are measured like the
    // model's own.
    damageMarker->SetLocalPosition({0, height - Heights::BuildingDepth, 0});
    Engine::Material& material = VantrethPalette::Material("DefenseDamage", Hex("4D3028"));
    for (const float side : {1.0f, -1.0f})
        MeshRenderer::Create("CrackedBrace", damageMarker, Mesh::Cube(), material)
            .Object()
            .SetLocal({0, 0, 0}, FromEuler(0, 34 * side, 18 * side), {side > 0 ? 0.58f : 0.52f, 0.07f, 0.09f});
}

void PlacedBuilding::RefreshConditionVisual()
{
    if (!damageMarker) return;
    const float condition = Condition();
    damageMarker->SetActive(condition < SoundCondition);
    // The marker grows with the damage, from about 0.73 at condition 98 to 1.13 at 10.
    damageMarker->SetLocalScale(Vector3(0.72f + 0.46f * (1 - condition / 100)));
}

void PlacedBuilding::RefreshConstructionVisual()
{
    const bool isComplete = IsComplete();
    if (completedModel) completedModel->SetActive(isComplete);
    if (isComplete)
    {
        // Ending the site removes all its parts; a later refresh of an incomplete record would
        // build a new one.
        site.reset();
        return;
    }
    if (!site) site = std::make_unique<ConstructionSite>(Object(), Kind());
    const int reserved = ReservedMaterials();
    // Nothing reserved counts as fully supplied, which also avoids dividing by zero. The casts
    // keep the fraction: 3 of 8 is 0.375, where whole numbers would give 0.
    site->Show(ConstructionProgress(),
               reserved > 0 ? Clamp01(static_cast<float>(DeliveredMaterials()) / static_cast<float>(reserved)) : 1);
}
}
