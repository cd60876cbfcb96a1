#pragma once

#include "engine/core/Component.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/RaiderFactionKind.h"

// What is seen of a raider: a person's body in the colours of its faction, a bar of its health and the faction's name.
// It stands on the raider's own object, which keeps its height for its whole life; whatever is drawn follows the
// ground.
namespace Vantreth
{
class SettlerVisualRig;
class WorldGrid;

// What a raider does in this frame.
struct RaiderMotion
{
    // How far a blow is on its way, 0..1.
    float WindUp = 0;
    // 0..1.
    float Health = 1;
    // Names of those who stand close together would hide each other.
    bool ShowsName = true;
};

class RaiderVisual final : public Component
{
public:
    // Red for a faction that this build does not know.
    static Color FactionColor(RaiderFactionKind faction);

    // Once. It is seen beside its object, by so much.
    void Configure(const WorldGrid* world, RaiderFactionKind faction, int appearanceSeed,
                   const Vector3& aside = Vector3(0));
    // In every frame of the raider.
    void Show(const RaiderMotion& motion);
    // On the picture, in units of the world.
    float NameWidth() const;
    // Swings its weapon.
    void Strike();

private:
    void DressUp(RaiderFactionKind faction);
    void CreateStatus(RaiderFactionKind faction);

    Handle<const WorldGrid> world;
    Handle<SceneObject> figure;
    Handle<SettlerVisualRig> rig;
    Handle<SceneObject> status;
    Handle<SceneObject> healthFill;
    Handle<SceneObject> nameLabel;
    Vector3 aside{0, 0, 0};
    Vector3 lastPosition{0, 0, 0};
    float shownHealth = -1;
};
}
