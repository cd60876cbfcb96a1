#include "game/appearance/motion/Beds.h"

#include "engine/math/Rotation.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
namespace
{
// On the left side.
constexpr float Tilt = 89;

Quaternion LyingTurn(float yaw) { return FromEuler(0, yaw, 0) * FromEuler(0, 0, Tilt); }
}

void FindBed(SettlerVisualRig::Fields& fields)
{
    const SettlerAgent& sleeper = *fields.agent;
    const SettlerState& state = SettlerState::Of(sleeper);
    fields.bed = nullptr;
    fields.isBedInShelter = false;
    if (!state.Game || !state.Game->Buildings) return;

    const PlacedBuilding* home = state.Game->Buildings->FindPlacedBuilding(sleeper.HomeBuildingId());
    const BuildingKind kind = state.Bed.IsBedroll ? BuildingKind::Bedroll : BuildingKind::Shelter;
    if (!home || home->Kind() != kind || !home->IsComplete()) return;
    fields.bed = home->Object().Child("Completed Model");
    fields.isBedInShelter = kind == BuildingKind::Shelter;
}

Berth BerthOf(const SettlerVisualRig::Fields& fields)
{
    const SceneObject* const bed = fields.bed;
    if (!bed) return {{0, 0, 0.25f}, LyingTurn(90), SettlerVisualRig::Fields::GroundHeight, 1};

    const SceneObject& figure = *fields.modelRoot->Parent();
    const Quaternion turn = glm::conjugate(figure.Rotation()) * bed->Rotation();
    const auto place = [&](const Vector3& inBed) { return figure.PointToLocal(bed->PointToWorld(inBed)); };
    if (fields.isBedInShelter)
    {
        const bool isRightBerth = fields.agent && fields.agent->HomeSlotIndex() % 2 != 0;
        const Vector3 head = place({isRightBerth ? 0.2f : -0.16f, 0.205f, -0.19f});
        return {head, turn * LyingTurn(-90), head.y, 0.72f};
    }
    const Vector3 pillow = place({0.02f, 0.205f, -0.29f});
    return {pillow, turn * LyingTurn(-90), pillow.y, 1};
}
}
