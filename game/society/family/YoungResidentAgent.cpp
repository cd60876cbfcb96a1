#include "game/society/family/YoungResidentAgent.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/math/Rotation.h"
#include "engine/text/Text.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;

struct Gait
{
    float Speed;
    // In tiles from its home.
    int Reach;
};
constexpr Gait GaitOf(FamilyLifeStage stage)
{
    return stage == Toddler ? Gait{0.58f, 1} : stage == Child ? Gait{0.82f, 2} : Gait{1.05f, 3};
}

constexpr float BeastDistance = 8;
constexpr float ArrivedSquared = 0.025f;
// Of the points on a way that are looked at.
constexpr float WayStep = 0.1f;
constexpr float ShoulderWidth = 0.12f;

bool IsFree(const WorldGrid& world, GridPosition grid)
{
    const WorldTile* tile = world.GetTile(grid);
    return tile && tile->IsBuildable();
}

// It walks straight on, so nothing may stand on the way, nor where its shoulders pass. What has appeared where it
// stands holds it back no longer.
bool IsWayFree(const WorldGrid& world, const Vector3& from, const Vector3& to)
{
    const Vector3 way(to.x - from.x, 0, to.z - from.z);
    const Vector3 ahead = Normalized(way);
    const Vector3 shoulder = Vector3(-ahead.z, 0, ahead.x) * ShoulderWidth;
    const int steps = CeilToInt(glm::length(way) / WayStep);
    const GridPosition start = WorldGrid::WorldToGrid(from);
    for (int i = 1; i <= steps; ++i)
        for (const float side : {-1.0f, 0.0f, 1.0f})
        {
            const float share = static_cast<float>(i) / static_cast<float>(steps);
            const GridPosition grid = WorldGrid::WorldToGrid(from + way * share + shoulder * side);
            if (grid != start && !IsFree(world, grid)) return false;
        }
    return true;
}
}

void YoungResidentAgent::Configure(VantrethGame& owner, const std::string& displayName, FamilyLifeStage lifeStage,
                                   float visualScale)
{
    game = &owner;
    DisplayName = IsBlank(displayName) ? "Young resident" : displayName;
    stage = lifeStage;
    ageScale = std::clamp(visualScale, 0.3f, 1.0f);
    target = Object().Position();
    nextDecision = Time::Scaled() + Random::Range(2.0f, 4.0f);
    ShowFeelings();
}

const FamilySystem* YoungResidentAgent::Family() const { return game ? game->Family.Get() : nullptr; }
std::string YoungResidentAgent::StageName() const { return FamilySystem::StageName(stage); }

bool YoungResidentAgent::IsDistressed() const
{
    const FamilySystem* family = Family();
    return family && (family->ChildNutrition() < 42 || family->ChildComfort() < 42 || family->ChildFamilyBond() < 35);
}

bool YoungResidentAgent::IsContent() const
{
    const FamilySystem* family = Family();
    return !family ||
           (family->ChildNutrition() >= 68 && family->ChildComfort() >= 68 && family->ChildFamilyBond() >= 52);
}

void YoungResidentAgent::OnUpdate()
{
    const FamilySystem* family = Family();
    if (!family || family->Stage() != stage) return;

    if (stage == Baby) return LieAtHome();
    if (Time::Scaled() >= nextDecision || (!isMoving && !HasRoom())) ChooseSafeTarget();
    isMoving = !HasArrived();
    for (; !isMoving && !wayHome.empty(); isMoving = !HasArrived())
    {
        target = wayHome.front();
        wayHome.erase(wayHome.begin());
    }
    if (isMoving) WalkTo(WayToTarget());
}

Vector3 YoungResidentAgent::WayToTarget() const
{
    const Vector3 way = target - Object().Position();
    return {way.x, 0, way.z};
}
bool YoungResidentAgent::HasArrived() const { return glm::dot(WayToTarget(), WayToTarget()) <= ArrivedSquared; }

// Something may grow or be built where it is.
bool YoungResidentAgent::HasRoom() const
{
    return !game->World || IsFree(*game->World, WorldGrid::WorldToGrid(Object().Position()));
}

void YoungResidentAgent::LieAtHome()
{
    const double now = Time::Scaled();
    if (now >= nextDecision || !HasRoom())
    {
        // Its home may have moved.
        nextDecision = now + Random::Range(4.0f, 8.0f);
        target = Family()->FamilyHomePosition();
        ShowFeelings();
    }
    Object().SetPosition(target + Vector3(0, static_cast<float>(std::sin(1.8 * now)) * 0.008f, 0));
}

// Older ones have a face that moves by itself.
void YoungResidentAgent::ShowFeelings()
{
    const float smile = IsDistressed() ? -30.0f : IsContent() ? 24.0f : 0.0f;
    if (SceneObject* left = Object().Find("Left Mouth")) left->SetLocalRotation(FromEuler(0, 0, -smile));
    if (SceneObject* right = Object().Find("Right Mouth")) right->SetLocalRotation(FromEuler(0, 0, smile));
}

void YoungResidentAgent::WalkTo(const Vector3& way)
{
    const auto seconds = static_cast<float>(Time::ScaledStep());
    Vector3 place = Object().Position() + MoveTowards(Vector3(0), way, GaitOf(stage).Speed * seconds);
    place.y = target.y + ageScale * static_cast<float>(std::abs(std::sin(6 * Time::Scaled()))) * 0.012f;
    Object().SetPosition(place);
    Object().SetRotation(Blend(Object().Rotation(), LookRotation(way), 7 * seconds));
}

// ---- Where it goes

bool YoungResidentAgent::IsSafe(const Vector3& place) const
{
    const WildlifeAgent* beast = game->Wildlife ? game->Wildlife->FindNearestHostile(place) : nullptr;
    return !beast || glm::distance(beast->Object().Position(), place) >= BeastDistance;
}

void YoungResidentAgent::ChooseSafeTarget()
{
    nextDecision = Time::Scaled() + Random::Range(4.0f, 8.0f);
    target = game->Family->FamilyHomePosition();
    wayHome.clear();
    if (!game->World) return;

    const WorldGrid& world = *game->World;
    const GridPosition home = WorldGrid::WorldToGrid(target);
    const int reach = GaitOf(stage).Reach;
    constexpr int Places = 16;
    const int start = Random::Range(0, Places);
    for (int i = 0; i < Places; ++i)
    {
        const int place = (start + i) % Places;
        const GridPosition grid{home.X + std::clamp(place % 5 - 2, -reach, reach),
                                home.Z + std::clamp(place / 5 - 1, -reach, reach)};
        if (!IsFree(world, grid)) continue;
        const Vector3 candidate = world.GetStandingPosition(grid);
        if (!IsSafe(candidate) || !IsWayFree(world, Object().Position(), candidate)) continue;
        target = candidate;
        return;
    }
    // Home, then, around all that stands between if there is such a way.
    wayHome = world.FindPath(Object().Position(), home, true);
    if (wayHome.empty()) wayHome = world.FindPath(Object().Position(), home);
    if (!wayHome.empty()) target = Object().Position();
}
}
