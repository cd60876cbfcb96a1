#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResidentHousingSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ChronicleCategory.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>

// Roofs over single tiles, from the plan to the finished roof.
namespace Vantreth
{
namespace
{
// The last thousandth is not worth another swing of the hammer.
constexpr float Complete = 0.999f;

// Only under its roof a bedroll becomes a place to sleep. Who moves in, as a sentence after a blank.
std::string MoveIntoBedrolls(const VantrethGame& game, const WorldTile* tile)
{
    std::string news;
    if (!game.Buildings || !game.Housing) return news;
    for (const PlacedBuilding* bedroll : game.Buildings->FinishedBuildings(BuildingKind::Bedroll))
    {
        if (!bedroll || bedroll->Tile != tile) continue;
        const std::string sentence = game.Housing->OnHousingCompleted(*bedroll->Data);
        if (!sentence.empty()) news += " " + sentence;
    }
    return news;
}
}

// ---- Saving

void WorldGrid::RestoreRoofs(const VantrethSaveData& loaded)
{
    const auto dryTile = [this](int id) {
        WorldTile* tile = GetTile(FromTileId(id));
        return tile && !tile->IsWater() ? tile : nullptr;
    };
    for (const int id : loaded.RoofZoneIds)
        if (WorldTile* tile = dryTile(id); tile && roofZoneIds.Add(id)) CreateRoofVisual(*tile, id);

    for (const RoofPlanSaveData& saved : loaded.RoofPlans)
    {
        WorldTile* tile = dryTile(saved.Id);
        if (!tile || tile->Resource() || HasBuiltRoof(saved.Id)) continue;
        const RoofPlanSaveData plan{saved.Id, Clamp01(saved.Work), {}};
        if (roofPlans.Add(saved.Id, plan)) CreateRoofPlanVisual(*tile, plan);
    }
}

std::vector<RoofPlanSaveData> WorldGrid::CaptureRoofPlans() const
{
    std::vector<RoofPlanSaveData> captured;
    for (const auto& [id, plan] : roofPlans) captured.push_back({id, Clamp01(plan.Work), {}});
    return captured;
}

// ---- Questions

bool WorldGrid::IsRoofedAt(const Vector3& position) const
{
    const GridPosition grid = WorldToGrid(position);
    return TileMap::Contains(grid) && HasBuiltRoof(ToTileId(grid));
}

bool WorldGrid::TryGetRoofPlan(const WorldTile* tile, RoofPlanSaveData& plan) const
{
    const RoofPlanSaveData* found = tile ? roofPlans.Find(ToTileId(tile->Grid())) : nullptr;
    if (found) plan = *found;
    return found;
}

bool WorldGrid::IsReachableFor(const SettlerAgent* builder, const WorldTile* tile) const
{
    return tile && (!builder || HasWay(builder->Object().Position(), tile->Grid()));
}

bool WorldGrid::TryFindRoofApproach(int planId, const SettlerAgent* builder, WorldTile*& approachTile) const
{
    approachTile = nullptr;
    if (!roofPlans.Contains(planId)) return false;

    // Below the roof itself, if there is room. Both numbers may be anything, so their sum needs more room than they
    // have.
    std::array<GridPosition, 9> sides{};
    std::ranges::copy(SidesFrom(builder ? std::int64_t{planId} + builder->AppearanceSeed() : 0), sides.begin() + 1);
    approachTile = FindSide(FromTileId(planId), sides, builder);
    return approachTile;
}

// ---- Orders

bool WorldGrid::TryPlanRoof(WorldTile& tile)
{
    const int id = ToTileId(tile.Grid());
    if (tile.IsWater() || tile.Resource() || HasBuiltRoof(id) || roofPlans.Contains(id)) return false;
    if (!game->Inventory->Spend(RoofWoodCost, 0, 0, 0, 0)) return false;

    const RoofPlanSaveData plan{id, 0, {}};
    roofPlans.Add(id, plan);
    CreateRoofPlanVisual(tile, plan);
    game->RequestSave();
    return true;
}

bool WorldGrid::CanAssignRoofPlan(const WorldTile* tile, const SettlerAgent* builder, RoofPlanSaveData& plan,
                                  std::string& message) const
{
    if (!builder) return Refuse(message, "Select a resident first.");
    if (!TryGetRoofPlan(tile, plan)) return Refuse(message, "Tap a planned roof tile.");
    // Whoever has only chosen it hands it over.
    const auto isAtIt = [&](const SettlerAgent* other) {
        return other && other != builder && other->SettlerId() == plan.AssignedBuilderId && other->IsBuildingByOrder();
    };
    if (std::ranges::any_of(game->Settlers(), isAtIt))
        return Refuse(message, "Another resident is already building that roof.");
    WorldTile* approach = nullptr;
    if (!TryFindRoofApproach(plan.Id, builder, approach))
        return Refuse(message, "{0} cannot reach that roof plan.", builder->DisplayName());

    message = "Roof order ready.";
    return true;
}

bool WorldGrid::TryAssignRoofPlan(const WorldTile* tile, const SettlerAgent* builder, std::string& message)
{
    RoofPlanSaveData plan;
    if (!CanAssignRoofPlan(tile, builder, plan, message)) return false;

    roofPlans.Find(plan.Id)->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    message = builder->DisplayName() + " will carry the reserved timber and build the roof.";
    return true;
}

bool WorldGrid::TryClaimRoofPlan(const SettlerAgent* builder, int planId)
{
    RoofPlanSaveData* plan = roofPlans.Find(planId);
    WorldTile* approach = nullptr;
    if (!plan || (!plan->AssignedBuilderId.empty() && plan->AssignedBuilderId != builder->SettlerId()) ||
        !TryFindRoofApproach(planId, builder, approach))
        return false;
    plan->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    return true;
}

bool WorldGrid::TryClaimClosestRoofPlan(const SettlerAgent* builder, int& planId, WorldTile*& approachTile)
{
    planId = -1;
    approachTile = nullptr;
    if (!builder || roofPlans.IsEmpty()) return false;

    float nearest = 0;
    for (const auto& [id, plan] : roofPlans)
    {
        const bool isFree = plan.AssignedBuilderId.empty() || plan.AssignedBuilderId == builder->SettlerId();
        WorldTile* approach = nullptr;
        if (!isFree || !TryFindRoofApproach(id, builder, approach)) continue;
        const Vector3 way = approach->Object().Position() - builder->Object().Position();
        const float distance = glm::dot(way, way);
        if (approachTile && distance >= nearest) continue;
        nearest = distance;
        planId = id;
        approachTile = approach;
    }
    if (!approachTile) return false;

    roofPlans.Find(planId)->AssignedBuilderId = builder->SettlerId();
    game->RequestSave();
    return true;
}

void WorldGrid::ReleaseRoofPlan(int planId, const SettlerAgent* builder)
{
    RoofPlanSaveData* plan = roofPlans.Find(planId);
    if (!builder || !plan || plan->AssignedBuilderId != builder->SettlerId()) return;

    plan->AssignedBuilderId.clear();
    game->RequestSave();
}

// ---- Work

bool WorldGrid::ContributeRoofWork(int planId, const SettlerAgent* builder, float effort, bool& completed)
{
    completed = false;
    RoofPlanSaveData* plan = roofPlans.Find(planId);
    if (!(effort > 0) || !builder || !plan || plan->AssignedBuilderId != builder->SettlerId()) return false;

    const float before = plan->Work;
    plan->Work = Clamp01(before + effort / RoofBuildDuration);
    if (PlanksAt(before) != PlanksAt(plan->Work)) RefreshRoofPlanVisual(planId);
    if (FloorToInt(before * 10) != FloorToInt(plan->Work * 10)) game->RequestSave();
    if (plan->Work < Complete) return true;

    completed = true;
    CompleteRoof(planId, *builder);
    return true;
}

void WorldGrid::CompleteRoof(int planId, const SettlerAgent& builder)
{
    RemoveRoofPlanVisual(planId);
    roofPlans.Remove(planId);
    if (WorldTile* tile = GetTile(FromTileId(planId)))
    {
        roofZoneIds.Add(planId);
        CreateRoofVisual(*tile, planId);
    }

    if (game->RoofRooms) game->RoofRooms->Invalidate();
    const std::string news = MoveIntoBedrolls(*game, GetTile(FromTileId(planId)));
    if (game->Quests) game->Quests->NotifyZoneChanged();
    const std::size_t count = roofZoneIds.Count();
    if (game->Chronicle && (count == 1 || count % 4 == 0))
        game->Chronicle->Record("A Roofline Extended",
                                Fill("{0} completed weather cover for {1} colony tile{2}", builder.DisplayName(), count,
                                     count == 1 ? "." : "s."),
                                ChronicleCategory::Building, true);
    const std::string report = builder.DisplayName() + " completed a roof tile.";
    if (news.empty()) game->Report(report);
    else game->Say(report + news);
    game->RequestSave();
}
}
