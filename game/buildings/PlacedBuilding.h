#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/buildings/BuildingKind.h"

#include <memory>
#include <string>

// One building of the colony, blueprint or finished, with its record. The record is shared with the colony's list, from
// which each save takes copies: whoever changes it changes what the next save holds.
namespace Vantreth
{
class BuildingSystem;
class ConstructionSite;
class WorldTile;
struct BuildingSaveData;

class PlacedBuilding : public Component
{
public:
    PlacedBuilding();
    ~PlacedBuilding() override;

    // Once, after its finished model was made below "Completed Model".
    void Configure(BuildingSystem& owner, std::shared_ptr<BuildingSaveData> data, WorldTile* tile);

    std::shared_ptr<BuildingSaveData> Data;
    // The anchor tile.
    Handle<WorldTile> Tile;

    BuildingKind Kind() const;
    int FacingQuarterTurns() const;
    const char* FacingName() const;
    // 0..100. Only defenses wear; a sound one needs no repair.
    float Condition() const;
    static constexpr float SoundCondition = 99;
    // A record without a start of construction never was a blueprint.
    bool IsComplete() const;
    bool IsBlueprint() const { return !IsComplete(); }
    // 0..1.
    float ConstructionProgress() const;
    int DeliveredMaterials() const;
    int ReservedMaterials() const;

    // Width, height and depth; width and depth.
    static Vector3 GetColliderSize(BuildingKind kind);
    static Vector2 GetFootprint(BuildingKind kind);

    void ApplyFacing(int quarterTurns);
    void MoveTo(WorldTile* destination, const Vector3& position, int facingQuarterTurns);
    // The ring on the ground.
    void SetSelected(bool selected);
    void SetCondition(float condition);
    // Whether the hit took effect.
    bool ApplyDamage(float amount);
    // Brings the site in line with the record.
    void RefreshConstructionVisual();

private:
    void CreateContactShadow();
    void CreateDamageMarker();
    void RefreshConditionVisual();

    // Parts of this building, which end with it. Those that it does not need are none.
    SceneObject* completedModel = nullptr;
    SceneObject* selectionRing = nullptr;
    SceneObject* damageMarker = nullptr;
    // Of blueprints only.
    std::unique_ptr<ConstructionSite> site;
};
}
