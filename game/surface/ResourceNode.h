#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/root/ResourceKind.h"
#include "game/surface/SeasonKind.h"

#include <glm/gtc/quaternion.hpp>

// One tree or one stone outcrop that residents harvest unit by unit. The world grid makes it, keeps it under its tile's
// id and destroys it when it is used up; a node never removes itself.
namespace Vantreth
{
class WorldTile;

class ResourceNode final : public Component
{
public:
    static constexpr int VisualRevision = 273;

    void Configure(int id, ResourceKind kind, int amount, WorldTile& tile);

    // The id of its tile.
    int Id() const { return id; }
    ResourceKind Kind() const { return kind; }
    int Remaining() const { return remaining; }
    bool IsDepleted() const { return remaining <= 0; }
    WorldTile* Tile() const { return tile; }

    // How many of the wanted units there were.
    int Harvest(int amount);

    // Marked for gathering: kept by the gather job board. Shows the gold marker.
    bool IsQueued() const { return isQueued; }
    void SetQueued(bool queued);

    // Lean or squash, with flying chips, for a worker who stands there and has just taken a unit.
    void PulseWorkImpact(const Vector3& workerPosition);

    void ApplySeasonVisuals(SeasonKind season);

private:
    int id = 0;
    ResourceKind kind = ResourceKind::Wood;
    int remaining = 0;
    int initialAmount = 1;
    Handle<WorldTile> tile;
    bool isQueued = false;

    Vector3 configuredScale{1, 1, 1};
    Vector3 restingScale{1, 1, 1};
    glm::quat restingRotation{1, 0, 0, 0};
};
}
