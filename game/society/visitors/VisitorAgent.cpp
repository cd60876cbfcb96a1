#include "game/society/visitors/VisitorAgent.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/NameTag.h"
#include "game/buildings/BuildingSystem.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"
#include "game/society/visitors/RingWalk.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/Heights.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <optional>

namespace Vantreth
{
namespace
{
constexpr float MoveSpeed = 1.48f;
constexpr float TurnsPerSecond = 9;
constexpr WalkerRules Stroll{0.025f, TurnsPerSecond, 0, 0};
constexpr Color TraderGold = Hex("E6BC58");
// The middle of the cart.
constexpr Vector3 BehindTrader(0, 0, -0.74f);

// Right beside the cart nobody sees a survivor, and a finger meets only one of the two.
bool IsBesideTheOther(const VantrethGame& game, GridPosition tile, bool isTrader)
{
    const VisitorAgent* survivor = game.Visitors ? game.Visitors->ActiveAgent() : nullptr;
    const VisitorAgent* trader = game.Trade ? game.Trade->Trader() : nullptr;
    const VisitorAgent* other = isTrader ? survivor : trader;
    if (!other) return false;
    const GridPosition place = other->Place();
    return std::max(std::abs(tile.X - place.X), std::abs(tile.Z - place.Z)) <= 1;
}

// It takes as much ground as a rock, and from its middle to a trunk beside its corner it is so far.
bool HasRoomForCart(const VantrethGame& game, const Vector3& place)
{
    constexpr float NearestTrunk = 0.8f;
    const WorldGrid& world = *game.World;
    const GridPosition tile = WorldGrid::WorldToGrid(place);
    const auto stands = [&](GridPosition offset) {
        const WorldTile* beside = world.GetTile({tile.X + offset.X, tile.Z + offset.Z});
        const ResourceNode* node = beside ? beside->Resource() : nullptr;
        return node && GroundDistance(place, node->DrawnPosition()) < NearestTrunk;
    };
    return IsFreeForStrangers(world, tile) && !IsBesideTheOther(game, tile, true) &&
           std::ranges::none_of(WorldGrid::ResourceWorkOffsets, stands) &&
           !(game.Buildings && game.Buildings->WouldNaturalResourceOverlapAnyBuilding(place, ResourceKind::Stone));
}

Quaternion TowardsColony(const Vector3& place, const Quaternion& otherwise)
{
    const Vector3 way = WorldGrid::CenterWorld() - place;
    const Vector3 ahead(way.x, 0, way.z);
    return glm::dot(ahead, ahead) > 0.01f ? LookRotation(ahead) : otherwise;
}

// Towards the colony, or as near to that as the cart has room behind its trader.
std::optional<Quaternion> FaceWithCart(const VantrethGame& game, const Vector3& place)
{
    const Quaternion toColony = TowardsColony(place, Quaternion(1, 0, 0, 0));
    for (const float turn : {0.0f, 45.0f, -45.0f, 90.0f, -90.0f, 135.0f, -135.0f, 180.0f})
        if (const Quaternion turned = FromEuler(0, turn, 0) * toColony;
            HasRoomForCart(game, place + turned * BehindTrader))
            return turned;
    return std::nullopt;
}

bool CanWaitAt(const VantrethGame& game, GridPosition tile, bool isTrader)
{
    const bool isGateway = game.Buildings && game.Buildings->HasGateAt(tile);
    return !isGateway && !IsBesideTheOther(game, tile, isTrader) &&
           (!isTrader || FaceWithCart(game, game.World->GetStandingPosition(tile)));
}
}

VisitorAgent::VisitorAgent() : walker(Stroll) {}

void VisitorAgent::Configure(VantrethGame& owner, const std::string& name, int seed, const Vector3& arrivalDestination,
                             const std::string& role)
{
    game = &owner;
    displayName = name;
    appearanceSeed = seed;
    IsTrader = role == TraderRole;
    Object().SetName(role + "_" + name);

    body = &Object().Add<SettlerVisualRig>();
    body->Configure(nullptr, seed);
    body->ConfigureExternalPresentation(false, 0);
    body->SetSelected(true);
    if (IsTrader) BuildTraderPresentation();

    const WorldGrid* world = owner.World;
    hasArrived = !world || !TakeWay(WorldGrid::WorldToGrid(arrivalDestination));
    FrontierWalker::Face(Object(), arrivalDestination);
    // The pointer above the head has its place below the name.
    constexpr float HeadClearance = 0.3f;
    label =
        &NameTag::Create(Object(), role + " Label", displayName + "\n" + role,
                         {IsTrader ? TraderGold : VantrethPalette::Gold, 0.06f, body->WorldHeight() + HeadClearance})
             .Object();

    // A body brings one that fits it closely; a finger needs more.
    CapsuleCollider* touch = Object().Get<CapsuleCollider>();
    if (!touch) touch = &Object().Add<CapsuleCollider>();
    touch->Set({0, 0.82f, 0}, 1.55f, 0.32f);
}

void VisitorAgent::OnUpdate()
{
    if (!game) return;
    // It would fill a close-up of somebody or something else.
    const VantrethCameraController* camera = game->CameraController;
    label->SetActive(!game->Inspection->IsResidentInspectionActive() && !(camera && camera->IsInspectionViewActive()));
    if (!walker.IsWalking()) LookAround();
    hasArrived = !walker.IsWalking();
    if (hasArrived)
    {
        body->SetExternalMovement(false);
        if (AngleBetween(Object().Rotation(), facing) >= 0.1f)
            Object().SetRotation(
                Blend(Object().Rotation(), facing, TurnsPerSecond * static_cast<float>(Time::ScaledStep())));
        return;
    }
    const Vector3 before = Object().Position();
    walker.Follow(Object(), MoveSpeed);
    StandOnGround();
    body->SetExternalMovement(walker.IsWalking());
    SpinTraderCart(GroundDistance(before, Object().Position()));
}

// A cart would drive through the corners of houses.
bool VisitorAgent::TakeWay(GridPosition goal)
{
    return IsTrader ? walker.TakeWideWay(*game->World, Object(), goal) : walker.TakeWay(*game->World, Object(), goal);
}

// The colony may build where it waits, or where its cart stands.
void VisitorAgent::LookAround()
{
    if (Time::Scaled() < nextLook) return;
    nextLook = Time::Scaled() + 1;
    const Vector3 place = Object().Position();
    facing = TowardsColony(place, Object().Rotation());
    const WorldGrid* world = game->World;
    if (!world) return;
    if (IsTrader) facing = FaceWithCart(*game, place).value_or(facing);

    const auto hasRoom = [&](GridPosition tile) {
        return world->HasWay(place, tile) && CanWaitAt(*game, tile, IsTrader);
    };
    const GridPosition here = WorldGrid::WorldToGrid(place);
    const bool isBuiltOver = world->Map().Has(here, TileMap::Closed | TileMap::Low);
    if (!isBuiltOver && hasRoom(here)) return;
    const GridPosition next = FindWaitingTile(*world, here, 1, 4, 0, hasRoom);
    if (isBuiltOver || hasRoom(next)) TakeWay(next);
}

GridPosition VisitorAgent::FindPlace(const VantrethGame& game, bool isTrader, GridPosition middle, int nearest,
                                     int farthest, int start)
{
    return FindWaitingTile(*game.World, middle, nearest, farthest, start,
                           [&](GridPosition tile) { return CanWaitAt(game, tile, isTrader); });
}

GridPosition VisitorAgent::Place() const
{
    return WorldGrid::WorldToGrid(walker.IsWalking() ? walker.Ahead().back() : Object().Position());
}

// The land rises and falls between the middles of two tiles, too.
void VisitorAgent::StandOnGround()
{
    if (!game->World) return;
    Vector3 place = Object().Position();
    place.y = game->World->GetTerrainSurfaceHeight(place) + Heights::Standing;
    Object().SetPosition(place);
}
}
