#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerBody.h"
#include "game/residents/SettlerState.h"
#include "game/residents/SettlerWalk.h"
#include "game/residents/SettlerWorkplace.h"
#include "game/root/VantrethGame.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <iterator>
#include <optional>
#include <vector>

// Whom a resident is with: in a talk, in the evening, or while the stores have no room or plenty of everything.
namespace Vantreth
{
namespace
{
// So many wait together, so long at one place.
constexpr int CompanySize = 3;
constexpr int CompanySeconds = 30;
// From the middle of their tile, where each has room to sit.
constexpr Vector3 CompanySeats[CompanySize] = {{0, 0, 0.4f}, {0.35f, 0, -0.2f}, {-0.35f, 0, -0.2f}};

void Face(SceneObject& body, const Vector3& place)
{
    const Vector3 way = place - body.Position();
    const Vector3 direction(way.x, 0, way.z);
    if (glm::dot(direction, direction) > 0.01f) body.SetRotation(LookRotation(direction));
}

// With nothing beside it, not even a gate. So nobody sits in a door, in a gate or right before one. What stands at a
// corner does not count, or hardly any place of a closely built town would do.
bool IsOpenGround(const VantrethGame& game, GridPosition tile)
{
    constexpr GridPosition Places[] = {{0, 0}, {1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    return std::ranges::none_of(Places, [&](GridPosition offset) {
        const GridPosition place{tile.X + offset.X, tile.Z + offset.Z};
        return game.World->Map().Has(place, TileMap::ClosedToWorkers) || game.Buildings->HasGateAt(place);
    });
}

// Beside this building, at each turn elsewhere. Only from close by it keeps off the cold.
std::optional<GridPosition> FindMeetingPlace(const VantrethGame& game, const PlacedBuilding& building, int turn,
                                             const Vector3& from)
{
    constexpr int Reach = 3, Width = 2 * Reach + 1, Count = Width * Width, Stride = 18;
    constexpr int SquaredReaches[] = {5, 2 * Reach * Reach};
    const GridPosition middle = building.Tile->Grid();
    for (const int squaredReach : SquaredReaches)
        for (int i = 0; i < Count; ++i)
        {
            const int place = (turn * Stride + i) % Count, x = place % Width - Reach, z = place / Width - Reach;
            const GridPosition tile{middle.X + x, middle.Z + z};
            if (x * x + z * z <= squaredReach && IsOpenGround(game, tile) && game.World->HasWay(from, tile))
                return tile;
        }
    return {};
}
}

void SettlerBody::SeekCompany()
{
    if (state.Way.For == ResidentWay::Purpose::Company && state.Way.IsUnderWay())
    {
        // Whatever it says there, it says on its way.
        SettlerWalk(resident).MoveAlongPath(state.CurrentActivity.Is, state.CurrentActivity.Text);
        state.CurrentActivity.IsOnTheWay = state.Way.IsUnderWay();
        if (!state.Way.IsUnderWay())
            Face(resident.Object(),
                 game.World->GetStandingPosition(WorldGrid::WorldToGrid(resident.Object().Position())));
        return;
    }
    // Whoever crafts or cooks says what its duty waits for, though it would help elsewhere if there were room. Whoever
    // farms stays near its fields.
    const Doing doing = state.CurrentActivity.Is;
    const bool waits = doing == Doing::LackingRoom || doing == Doing::HavingPlenty || doing == Doing::Recreation ||
                       (doing == Doing::WaitingSeated && resident.WorkFocus() != SettlerWorkFocus::Farming);
    if (!waits || Time::Scaled() < state.NextMeetingTime) return;

    // One after the other, or the whole colony would set out at once.
    constexpr int SecondsApart = 2;
    const auto& residents = game.Settlers();
    const int number = static_cast<int>(std::find(residents.begin(), residents.end(), &resident) - residents.begin());
    const int turn = (static_cast<int>(Time::Scaled()) + number * SecondsApart) / CompanySeconds;
    state.NextMeetingTime = (turn + 1) * CompanySeconds - number * SecondsApart;

    std::vector<Handle<PlacedBuilding>> places = game.Buildings->FinishedBuildings(BuildingKind::Shelter);
    if (game.Warmth && game.Warmth->IsFueled())
        std::ranges::copy(game.Buildings->FinishedBuildings(BuildingKind::Hearth), std::back_inserter(places));
    if (places.empty()) return;
    const int meeting = number / CompanySize + turn;
    const PlacedBuilding* const place = places[static_cast<std::size_t>(meeting) % places.size()];
    if (!place) return;
    const std::optional<GridPosition> tile = FindMeetingPlace(game, *place, meeting, resident.Object().Position());
    if (!tile || !SettlerWalk(resident).TakeWayTo(*tile, ResidentWay::Purpose::Company)) return;
    const Vector3 seat = game.World->GetStandingPosition(*tile) + CompanySeats[number % CompanySize];
    if (state.Way.Points.empty()) state.Way.Points.push_back(seat);
    else state.Way.Points.back() = seat;
}

void SettlerBody::KeepCompany(ResidentPause::Kind kind, const Activity& activity, const Vector3& faceTarget,
                              float duration, float cooldown)
{
    SettlerWorkplace(resident).CancelCurrentWork();
    state.Begin(kind, duration, activity);
    state.NextSocialTime = std::max(state.NextSocialTime, Time::Scaled() + cooldown);
    resident.AddComfort(std::max(0.45f * duration, 1.0f));
    resident.AddSocialNeed(std::max(3.5f * duration, 10.0f));

    Face(resident.Object(), faceTarget);
}

void SettlerAgent::BeginSocial(const Activity& activity, const Vector3& faceTarget, float duration, float cooldown)
{
    SettlerBody(*this).KeepCompany(ResidentPause::Kind::Talk, activity, faceTarget, duration, cooldown);
}

bool SettlerAgent::CanSocialize() const { return Time::Scaled() >= state->NextSocialTime; }

int SettlerAgent::SocialCooldownSeconds() const
{
    return std::max(0, CeilToInt(state->NextSocialTime - Time::Scaled()));
}
}
